#include "display/state.h"
#include "display/x11/expected_error.h"

#include <zen/report.h>

#include <algorithm>
#include <cstring>
#include <map>

#include <X11/Xlib.h>
#include <X11/Xproto.h>

namespace {

constexpr long kRequestWords = 8; // the size of a request that stores text, without the text

// A text that the server has refused. It counts until another program's takes the place of what is in the cut buffer.
struct Refused {
    std::string text, inBuffer;
};

// All directors of a server have the same clipboard.
std::optional<Refused>& refusedBy(Display* display)
{
    static auto* const all = new std::map<std::string, std::optional<Refused>>;
    return (*all)[DisplayString(display)];
}

std::string cutBuffer(Display* display)
{
    int length = 0;
    char* const bytes = XFetchBytes(display, &length);
    std::string text(bytes ? bytes : "", static_cast<std::size_t>(length));
    if (bytes)
        XFree(bytes);
    return text;
}

// False when the server doesn't trust the program, for example over `ssh -X`.
bool store(Display* display, const char* text, int length)
{
    XSync(display, False); // earlier errors are reported as usual
    const ZenExpectedError refusal(X_ChangeProperty);
    XStoreBytes(display, text, length);
    XSync(display, False);
    return !refusal.hasOccurred();
}

} // namespace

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
    std::optional<Refused>& refused = refusedBy(display);
    refused.reset();
    if (!store(display, text, length))
        refused = {std::string(text, static_cast<std::size_t>(length)), cutBuffer(display)};
    return 1;
}

char* ZenDirector::getClipboard(int& length) const
{
    static std::string text;
    text = cutBuffer(m_state->display);
    std::optional<Refused>& refused = refusedBy(m_state->display);
    if (refused && refused->inBuffer != text)
        refused.reset();
    if (refused)
        text = refused->text;
    length = static_cast<int>(text.size());
    return text.empty() ? nullptr : text.data();
}
