#include "display/state.h"

#include <X11/Xlib.h>

#include <cstring>

// The value belongs to Xlib and is valid as long as the display is open.
const char* ZenDirector::resource(const char* name, const char* fallback) const
{
    char* value = XGetDefault(m_state->display, m_state->applicationName.c_str(), name);
    if (!value)
        value = XGetDefault(m_state->display, "Zen", name);
    if (!value)
        return fallback;

    char* end = value + std::strlen(value);
    while (end > value && end[-1] == ' ')
        --end;
    *end = '\0';
    return *value ? value : fallback;
}
