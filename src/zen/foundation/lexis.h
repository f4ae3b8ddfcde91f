#pragma once

#include <charconv>
#include <exception>
#include <istream>
#include <string>

// Whatever takes characters from a stream's buffer goes through this. The buffer throws for a folder and for a disk
// that fails: to those who read, the text ends there.
template<class Read>
int ZenReadBuffer(std::istream& in, Read read)
{
    constexpr int end = std::char_traits<char>::eof();
    if (!in.good())
        return end;
    try {
        return read(*in.rdbuf());
    } catch (const std::exception&) {
        in.setstate(std::ios::badbit);
        return end;
    }
}

// The smallest pieces of the text format. They work on the stream's buffer: what a file says is read the same in every
// locale, and a word may have any length.

char ZenSkipToItem(std::istream& in);      // over blanks, TABs, line ends and comments; what comes next, or 0
char ZenReadSeparator(std::istream& in);   // the next character that is no white space; 0 at the end
std::string ZenReadWord(std::istream& in); // up to the next white space; empty at the end
void ZenSkipLine(std::istream& in);        // with its end
std::string ZenReadNumeral(std::istream& in, bool real); // up to where it is no longer one

// Fails the stream, and leaves the value alone, where there is no number of this type.
template<class Number>
bool ZenReadNumber(std::istream& in, Number& value)
{
    const std::string numeral = ZenReadNumeral(in, std::is_floating_point_v<Number>);
    const char* const end = numeral.data() + numeral.size();
    Number number{};
    const auto [stop, error] = std::from_chars(numeral.data(), end, number);
    const bool isTiny = error == std::errc::result_out_of_range && numeral.find('-', 1) != std::string::npos;
    if (stop != end || (error != std::errc() && !isTiny)) {
        in.setstate(std::ios::failbit);
        return false;
    }
    value = number; // 0 when it is too small for the type
    return true;
}

// Numbers, and whatever else is made of them.
template<class... Values>
std::istream& ZenReadValues(std::istream& in, Values&... values)
{
    const auto read = [&in](auto& value) {
        if constexpr (std::is_arithmetic_v<std::remove_reference_t<decltype(value)>>)
            ZenReadNumber(in, value);
        else
            in >> value;
    };
    (read(values), ...);
    return in;
}

// Applications have these from zen/stream.h.
void ZenWriteString(std::ostream& out, const char* text, unsigned int length, unsigned long endWithNul);
char* ZenReadString(std::istream& in);

// Names of resources are words, for they stood in files so before anybody had names that are none: empty, with white
// space or like the word for no name, "None". Those are quoted.
void ZenWriteName(std::ostream& out, const char* name);
std::string ZenReadName(std::istream& in); // empty for none
