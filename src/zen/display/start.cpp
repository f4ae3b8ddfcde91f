/*
 * Brings a director up, either by opening a display by name or with one that the caller has
 * opened. Both constructors make the state first, because the later steps store their results
 * there.
 */
#include "display/state.h"

#include <cstdlib>

ZenDirector::ZenDirector(const char* applicationName, const char* displayName, int argc, char** argv)
{
    initSlots();
    systemInit(applicationName, displayName, argc, argv);
}

ZenDirector::ZenDirector(void* display, const char* applicationName)
{
    initSlots();
    m_state->display = static_cast<_XDisplay*>(display);
    systemInit(applicationName, nullptr, 0, nullptr);
}

void ZenDirector::initSlots()
{
    m_state = std::make_unique<ZenDirectorState>(this);
}

// The part of start-up that needs the open display and the root canvas.
void ZenDirector::init()
{
    initPath();
    initDatabase();
    initDefaultFonts();
    initDefaultColors();
    initDefaultPatterns();
    initDefaultLineStyles();
    initDefaultCursors();
    initDefaultMakeUps();
    // Only the presence of the variable counts, so an empty value turns this on, too.
    m_state->redrawsWhole = std::getenv("ZENDONOTOPTIMIZE") != nullptr;
}

void ZenExit(int status)
{
    std::exit(status);
}
