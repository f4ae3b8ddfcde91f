#include "display/state.h"

#include <X11/Xlib.h>

#include <cstring>

void ZenDirector::setClipboard(const char* text, int length) const
{
    XStoreBytes(m_state->display, text, length ? length : static_cast<int>(std::strlen(text)));
}

char* ZenDirector::getClipboard(int& length) const
{
    static std::string text;
    char* bytes = XFetchBytes(m_state->display, &length);
    text.assign(bytes ? bytes : "", length);
    if (bytes)
        XFree(bytes);
    return text.empty() ? nullptr : text.data();
}
