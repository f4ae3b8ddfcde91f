#pragma once

#include <ios>
#include <locale>

// Files have the number format of the C locale, whatever the program has set. A stream gets its own format back at the
// end.
class ZenClassicFormat {
public:
    explicit ZenClassicFormat(std::ios& stream) :
        m_stream(stream), m_locale(stream.imbue(std::locale::classic())),
        m_flags(stream.flags(std::ios::dec | std::ios::skipws)), m_precision(stream.precision(6)),
        m_fill(stream.fill(' '))
    {
        stream.width(0);
    }
    ~ZenClassicFormat()
    {
        m_stream.fill(m_fill);
        m_stream.precision(m_precision);
        m_stream.flags(m_flags);
        m_stream.imbue(m_locale);
    }
    ZenClassicFormat(const ZenClassicFormat&) = delete;
    ZenClassicFormat& operator=(const ZenClassicFormat&) = delete;

private:
    std::ios& m_stream;
    std::locale m_locale;
    std::ios::fmtflags m_flags;
    std::streamsize m_precision;
    char m_fill;
};
