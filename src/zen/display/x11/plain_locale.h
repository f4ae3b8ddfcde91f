#pragma once

#include <clocale>
#include <string>

// Xlib makes what has to do with text for the locale of the process. As long as one of these exists, that is the C
// locale, whose characters are Latin-1 to Xlib.
class ZenPlainLocale {
public:
    ZenPlainLocale() { std::setlocale(LC_CTYPE, "C"); }
    ~ZenPlainLocale() { std::setlocale(LC_CTYPE, m_before.c_str()); }
    ZenPlainLocale(const ZenPlainLocale&) = delete;
    ZenPlainLocale& operator=(const ZenPlainLocale&) = delete;

private:
    const std::string m_before = std::setlocale(LC_CTYPE, nullptr);
};
