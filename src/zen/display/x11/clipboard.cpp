#include "display/state.h"

#include <zen/report.h>

#include <algorithm>
#include <cstring>

#include <X11/Xlib.h>

namespace {

constexpr long kRequestWords = 8; // the size of a request that stores text, without the text

}

unsigned long ZenDirector::setClipboard(const char* text, int length) const
{
    if (!text)
        return 0;
    Display* const display = m_state->display;
    if (!length)
        length = static_cast<int>(std::strlen(text));
    const long words = std::max(XExtendedMaxRequestSize(display), XMaxRequestSize(display));
    if (length > 4 * (words - kRequestWords))
        return ZenError("ZenDirector::setClipboard : %d bytes are too many for the X server.\n", length);
    XStoreBytes(display, text, length);
    return 1;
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
