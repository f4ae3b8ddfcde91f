#pragma once

#include <charconv>
#include <exception>
#include <istream>
#include <string>
#include <string_view>

// All readers take characters from a stream's buffer through this function. The buffer throws for a folder and for a
// failing disk: readers see the end of the text there.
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

// The words and numbers of the text format. These functions read the stream's buffer directly, so that a file reads the
// same in every locale.

// A file of another kind may have no white space, and a damaged text no end. Reading fails there, before it has taken
// the memory for the whole file.
constexpr std::size_t kLongestWord = 1 << 16, kLongestText = 1 << 28;

// Whether the next character is a "}", the end of a record. Words, separators and texts are never taken from there:
// what a record lacks must not cost the next one. After very many questions in a row, reading fails: a damaged count
// would let some readers ask for ever.
bool ZenIsRecordEnd(std::istream& in);

char ZenSkipToItem(std::istream& in);      // over white space and comments; returns the next character, or 0
char ZenReadSeparator(std::istream& in);   // the next character that is no white space; 0 at the end
char ZenReadEnd(std::istream& in);         // the same, and also takes the end of a record
std::string ZenReadWord(std::istream& in); // up to the next white space; empty at the end
std::string ZenReadLine(std::istream& in); // without its end
void ZenSkipLine(std::istream& in);        // of any length, together with its end
bool ZenSkipText(std::istream& in, std::string_view text); // if it comes next: otherwise what begins alike is skipped
std::string ZenReadNumeral(std::istream& in, bool real);   // up to the first character that no number has there

// Where no number of this type stands, the stream fails and the value stays as it was.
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
    value = number; // 0 when the number is too small for its type
    return true;
}

// Reads numbers, and values that are made of numbers.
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

// zen/stream.h offers these two to applications.
void ZenWriteString(std::ostream& out, const char* text, unsigned int length, unsigned long endWithNul);
char* ZenReadString(std::istream& in);

// Resource names are written as plain words, and a missing name as "None". Names that would not be read back that way
// are quoted: empty ones, those with white space, and the name "None" itself.
void ZenWriteName(std::ostream& out, const char* name);
std::string ZenReadName(std::istream& in); // empty for a missing name
