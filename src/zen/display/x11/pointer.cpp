/*
 * Moves and reads the pointer, with positions relative to the default root window. The shorter
 * queryPointer() and ZenIsHeld() both go through the full one, so each call waits for an answer
 * from the server.
 */
#include "display/dispatch.h"
#include "display/state.h"
#include "display/x11/modifiers.h"

#include <X11/Xlib.h>

void ZenDirector::movePointer(Zen2dPoint& position) const
{
    const Window root = DefaultRootWindow(m_state->display);
    XWarpPointer(m_state->display, root, root, 0, 0, 0, 0, position.x, position.y);
}

void ZenDirector::translatePointer(Zen2dPoint& displacement) const
{
    // Without a destination window, the server moves the pointer by this offset from where it is.
    XWarpPointer(m_state->display, None, None, 0, 0, 0, 0, displacement.x, displacement.y);
}

void ZenDirector::queryPointer(long& x, long& y, unsigned short& modifiers) const
{
    Window root, child;
    int rootX, rootY, windowX, windowY;
    unsigned int state;
    XQueryPointer(m_state->display, DefaultRootWindow(m_state->display), &root, &child, &rootX, &rootY, &windowX,
                  &windowY, &state);
    x = rootX;
    y = rootY;
    modifiers = ZenModifiersOf(state);
}

Zen2dPoint ZenDirector::queryPointer() const
{
    long x, y;
    unsigned short modifiers;
    queryPointer(x, y, modifiers);
    return {static_cast<int>(x), static_cast<int>(y)};
}

bool ZenIsHeld(const ZenDirector* director, unsigned short buttons)
{
    long x, y;
    unsigned short modifiers;
    director->queryPointer(x, y, modifiers);
    // True when at least one of the given buttons is down.
    return modifiers & buttons;
}
