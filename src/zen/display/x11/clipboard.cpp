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
    if (length == 0)
        return nullptr;
    text.assign(bytes, length);
    XFree(bytes);
    return text.data();
}
