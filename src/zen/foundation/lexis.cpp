#include "foundation/lexis.h"

#include <algorithm>
#include <ostream>
#include <string_view>

namespace {

constexpr int kEnd = std::char_traits<char>::eof();

// Characters are classified as in the C locale, whatever locale the program has set.

bool isSpace(int character)
{
    return character == ' ' || (character >= '\t' && character <= '\r');
}

bool isDigit(int character)
{
    return character >= '0' && character <= '9';
}

bool isLetter(int character)
{
    return (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z');
}

// Whole numbers look like "-12"; real ones also like "1.5e-3", "inf" and "nan".
bool continuesNumeral(const std::string& numeral, int next, bool real)
{
    const char last = numeral.empty() ? '\0' : numeral.back();
    const bool isExponent = real && (last == 'e' || last == 'E');
    if (next == '+' || next == '-')
        return numeral.empty() || isExponent;
    if (isDigit(next))
        return true;
    if (!real)
        return false;
    return next == '.' || next == 'e' || next == 'E' || (isLetter(next) && !isDigit(last) && last != '.');
}

// Skips characters while `take` is true for them, and returns the next one.
template<class Take>
int skipWhile(std::istream& in, Take take)
{
    return ZenReadBuffer(in, [&](std::streambuf& buffer) {
        int next = buffer.sgetc();
        while (next != kEnd && take(next))
            next = buffer.snextc();
        return next;
    });
}

int takeOne(std::istream& in)
{
    return ZenReadBuffer(in, [](std::streambuf& buffer) { return buffer.sbumpc(); });
}

} // namespace

char ZenSkipToItem(std::istream& in)
{
    const auto isBlank = [](int c) { return c == ' ' || c == '\t' || c == '\n'; };
    int next;
    while ((next = skipWhile(in, isBlank)) == '%')
        skipWhile(in, [](int c) { return c != '\n'; });
    return next == kEnd ? '\0' : static_cast<char>(next);
}

char ZenReadSeparator(std::istream& in)
{
    skipWhile(in, isSpace);
    const int separator = takeOne(in);
    if (separator != kEnd)
        return static_cast<char>(separator);
    in.setstate(std::ios::eofbit | std::ios::failbit);
    return 0;
}

std::string ZenReadWord(std::istream& in)
{
    std::string word;
    skipWhile(in, isSpace);
    const int next = skipWhile(in, [&](int c) {
        if (isSpace(c))
            return false;
        word += static_cast<char>(c);
        return true;
    });
    if (next == kEnd)
        in.setstate(word.empty() ? std::ios::eofbit | std::ios::failbit : std::ios::eofbit);
    return word;
}

void ZenWriteName(std::ostream& out, const char* name)
{
    const std::string_view text = name ? name : "None";
    const bool isWord = !text.empty() && text.front() != '"' && (!name || text != "None") &&
                        std::none_of(text.begin(), text.end(), isSpace);
    if (isWord)
        out << text;
    else
        ZenWriteString(out, name, 0, 0);
}

std::string ZenReadName(std::istream& in)
{
    if (skipWhile(in, isSpace) == '"')
        return ZenReadString(in);
    std::string word = ZenReadWord(in);
    return word == "None" ? std::string() : word;
}

void ZenSkipLine(std::istream& in)
{
    skipWhile(in, [](int c) { return c != '\n'; });
    if (takeOne(in) == kEnd)
        in.setstate(std::ios::eofbit);
}

std::string ZenReadNumeral(std::istream& in, bool real)
{
    std::string numeral;
    skipWhile(in, isSpace);
    const int next = skipWhile(in, [&](int c) {
        const bool belongs = continuesNumeral(numeral, c, real);
        if (belongs)
            numeral += static_cast<char>(c);
        return belongs;
    });
    if (next == kEnd)
        in.setstate(std::ios::eofbit);
    if (numeral.starts_with('+'))
        numeral.erase(0, 1); // std::from_chars() accepts no plus sign
    return numeral;
}
