#include "foundation/lexis.h"

#include <algorithm>
#include <ostream>

namespace {

constexpr int kEnd = std::char_traits<char>::eof();

// Characters are classified as in the C locale, whatever locale the program has set.

// A lambda, because skipWhile() would call a function for each character.
constexpr auto isSpace = [](int character) { return character == ' ' || (character >= '\t' && character <= '\r'); };

bool isDigit(int character)
{
    return character >= '0' && character <= '9';
}

bool isLetter(int character)
{
    return (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z');
}

// Whether a number goes on behind `last`, which is 0 at its begin. Whole numbers look like "-12"; real ones also like
// "1.5e-3", "inf" and "nan".
bool continuesNumeral(char last, int next, bool real)
{
    if (next == '+' || next == '-')
        return !last || (real && (last == 'e' || last == 'E'));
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

// Takes characters while belongs(the last one, the next one) is true. Where there are too many, the result is empty.
template<class Belongs>
std::string readWhile(std::istream& in, Belongs belongs)
{
    std::string taken(15, '\0'); // grows in steps: to add single characters takes twice as long
    std::size_t size = 0;
    const int next = skipWhile(in, [&](int c) {
        if (size == kLongestWord || !belongs(size ? taken[size - 1] : '\0', c))
            return false;
        if (size == taken.size())
            taken.resize(std::min(2 * size, kLongestWord));
        taken[size++] = static_cast<char>(c);
        return true;
    });
    if (next == kEnd) {
        in.setstate(size ? std::ios::eofbit : std::ios::eofbit | std::ios::failbit);
    } else if (size == kLongestWord) {
        in.setstate(std::ios::failbit);
        size = 0;
    }
    taken.erase(size);
    return taken;
}

std::string readWord(std::istream& in)
{
    return readWhile(in, [](char, int next) { return !isSpace(next); });
}

int takeOne(std::istream& in)
{
    return ZenReadBuffer(in, [](std::streambuf& buffer) { return buffer.sbumpc(); });
}

const int kEndsFound = std::ios_base::xalloc(); // in a row

} // namespace

char ZenSkipToItem(std::istream& in)
{
    const auto isBlank = [](int c) { return c == ' ' || c == '\t' || c == '\n'; };
    int next;
    while ((next = skipWhile(in, isBlank)) == '%')
        skipWhile(in, [](int c) { return c != '\n'; });
    return next == kEnd ? '\0' : static_cast<char>(next);
}

bool ZenIsRecordEnd(std::istream& in)
{
    constexpr long most = 1 << 16;
    const bool isEnd = skipWhile(in, isSpace) == '}';
    long& found = in.iword(kEndsFound);
    found = isEnd ? found + 1 : 0;
    if (found > most)
        in.setstate(std::ios::failbit);
    return isEnd;
}

char ZenReadSeparator(std::istream& in)
{
    return ZenIsRecordEnd(in) ? '}' : ZenReadEnd(in);
}

char ZenReadEnd(std::istream& in)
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
    return ZenIsRecordEnd(in) ? "}" : readWord(in);
}

std::string ZenReadLine(std::istream& in)
{
    std::string line = readWhile(in, [](char, int next) { return next != '\n'; });
    takeOne(in);
    return line;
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
    std::string word = readWord(in); // a name may begin with any character
    return word == "None" ? std::string() : word;
}

void ZenSkipLine(std::istream& in)
{
    skipWhile(in, [](int c) { return c != '\n'; });
    if (takeOne(in) == kEnd)
        in.setstate(std::ios::eofbit);
}

bool ZenSkipText(std::istream& in, std::string_view text)
{
    skipWhile(in, [&](int c) {
        const bool isNext = !text.empty() && text.front() == c;
        text.remove_prefix(isNext);
        return isNext;
    });
    return text.empty();
}

std::string ZenReadNumeral(std::istream& in, bool real)
{
    skipWhile(in, isSpace);
    std::string numeral = readWhile(in, [real](char last, int next) { return continuesNumeral(last, next, real); });
    if (numeral.starts_with('+'))
        numeral.erase(0, 1); // std::from_chars() accepts no plus sign
    return numeral;
}
