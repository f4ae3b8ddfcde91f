#pragma once

#include "foundation/classic_format.h"

#include <zen/stream.h>

#include <algorithm>
#include <charconv>
#include <limits>
#include <ostream>
#include <string_view>
#include <type_traits>
#include <utility>

// A line of a record, indented and in the number format of files. The line is collected and written in one piece,
// because each insertion into a stream costs more than formatting a number.
class ZenLine {
public:
    explicit ZenLine(const ZenOStream& out) : m_out(out.out()) { *this << out.tabulation(); }
    ~ZenLine() noexcept(false) { flush(); } // the program may have asked its stream to throw when the disk is full
    ZenLine(const ZenLine&) = delete;
    ZenLine& operator=(const ZenLine&) = delete;

    ZenLine& operator<<(char character) { return *this << std::string_view(&character, 1); }
    ZenLine& operator<<(const char* text) { return *this << std::string_view(text); }
    ZenLine& operator<<(std::string_view text)
    {
        makeRoom(text.size());
        if (text.size() > sizeof m_text)
            m_out.write(text.data(), static_cast<std::streamsize>(text.size()));
        else
            m_end = std::copy(text.begin(), text.end(), m_end);
        return *this;
    }
    template<class Number>
    requires std::is_arithmetic_v<Number> ZenLine& operator<<(Number number)
    {
        makeRoom(kLongestNumber);
        if constexpr (std::is_floating_point_v<Number>)
            m_end = std::to_chars(m_end, std::end(m_text), number, std::chars_format::general, digits<Number>()).ptr;
        else
            m_end = std::to_chars(m_end, std::end(m_text), number).ptr;
        return *this;
    }

private:
    static constexpr std::size_t kLongestNumber = 24;

    // As many as the stream has, but none that say nothing about a number of this type.
    template<class Number>
    int digits() const
    {
        constexpr std::streamsize most = std::numeric_limits<Number>::max_digits10;
        return static_cast<int>(std::clamp(m_out.precision(), kFewestDigits, most));
    }

    void makeRoom(std::size_t size)
    {
        if (static_cast<std::size_t>(std::end(m_text) - m_end) < size)
            flush();
    }
    void flush()
    {
        if (const std::streamsize size = std::exchange(m_end, m_text) - m_text) // none is left when this throws
            m_out.write(m_text, size);
    }

    std::ostream& m_out;
    char m_text[160];
    char* m_end = m_text;
};
