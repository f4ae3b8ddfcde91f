// Texts in double quotes.

#include "foundation/lexis.h"

#include <cstring>
#include <ostream>
#include <string_view>

namespace {

constexpr int kEnd = std::char_traits<char>::eof();
constexpr char kMnemonicMarker = '\027'; // precedes the mnemonic of a label

const char* escapeOf(char character)
{
    switch (character) {
    case '\\':
        return "\\\\";
    case '"':
        return "\\\"";
    case '\n':
        return "\\n";
    case '\r':
        return "\\r";
    case kMnemonicMarker: // editors do not show this character
        return "\\027";
    default:
        return nullptr;
    }
}

bool takeIf(std::streambuf& in, char expected)
{
    if (in.sgetc() != static_cast<unsigned char>(expected))
        return false;
    in.sbumpc();
    return true;
}

// Reads what follows a backslash. Unknown escapes stay as they are, but the digits of an unfinished number are lost.
void readEscape(std::streambuf& in, std::string& text)
{
    if (takeIf(in, 'n'))
        text += '\n';
    else if (takeIf(in, 'r'))
        text += '\r';
    else if (takeIf(in, '\\'))
        text += '\\';
    else if (takeIf(in, '"'))
        text += '"';
    else if (takeIf(in, '0') && takeIf(in, '2') && takeIf(in, '7'))
        text += kMnemonicMarker;
    else
        text += '\\';
}

} // namespace

void ZenWriteString(std::ostream& out, const char* text, unsigned int length, unsigned long endWithNul)
{
    const std::string_view characters =
        !text || !*text ? std::string_view() : std::string_view(text, length ? length : std::strlen(text));
    std::string quoted = "\"";
    for (const char character : characters) {
        if (const char* escape = escapeOf(character))
            quoted += escape;
        else
            quoted += character;
    }
    quoted += '"';
    if (endWithNul)
        quoted += '\0';
    out.write(quoted.data(), static_cast<std::streamsize>(quoted.size()));
}

char* ZenReadString(std::istream& in)
{
    static std::string& text = *new std::string; // never destroyed: static finalisers may still read
    text.clear();
    const char opening = ZenReadSeparator(in); // a quote, or whatever stands there
    if (in.fail() || opening == '}')
        return text.data();

    const int last = ZenReadBuffer(in, [](std::streambuf& buffer) {
        int next;
        while ((next = buffer.sbumpc()) != '"' && next != kEnd && text.size() < kLongestText) {
            if (next == '\\')
                readEscape(buffer, text);
            else
                text += static_cast<char>(next);
        }
        return next;
    });
    if (last == kEnd) {
        in.setstate(std::ios::eofbit);
    } else if (last != '"') { // too long
        std::string().swap(text);
        in.setstate(std::ios::failbit);
    }
    return text.data();
}
