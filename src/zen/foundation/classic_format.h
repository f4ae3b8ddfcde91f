#pragma once

#include <ios>
#include <locale>
#include <streambuf>

constexpr std::streamsize kFewestDigits = 6; // of a real number in a file

// Gives a stream the number format of the C locale, which all files have. The destructor restores the stream's own
// format.
class ZenClassicFormat {
public:
    explicit ZenClassicFormat(std::ios& stream, std::streamsize digits = kFewestDigits) :
        m_stream(stream), m_locale(imbue(std::locale::classic())),
        m_flags(stream.flags(std::ios::dec | std::ios::skipws)), m_precision(stream.precision(digits)),
        m_fill(stream.fill(' '))
    {
        stream.width(0);
    }
    ~ZenClassicFormat()
    {
        m_stream.fill(m_fill);
        m_stream.precision(m_precision);
        m_stream.flags(m_flags);
        imbue(m_locale);
    }
    ZenClassicFormat(const ZenClassicFormat&) = delete;
    ZenClassicFormat& operator=(const ZenClassicFormat&) = delete;

private:
    // A file stream that cannot be flushed keeps its locale: after a change it would throw when it is closed.
    std::locale imbue(const std::locale& locale)
    {
        const bool isSound = m_stream.rdbuf() && m_stream.rdbuf()->pubsync() == 0;
        return isSound ? m_stream.imbue(locale) : m_stream.getloc();
    }

    std::ios& m_stream;
    std::locale m_locale;
    std::ios::fmtflags m_flags;
    std::streamsize m_precision;
    char m_fill;
};
