#pragma once

#include <clocale>
#include <string>

// Sets the C locale while the object exists. Xlib makes fonts and input methods for the current locale, and takes the
// characters of the C locale as Latin-1.
class ZenPlainLocale {
public:
    ZenPlainLocale() { std::setlocale(LC_CTYPE, "C"); }
    ~ZenPlainLocale() { std::setlocale(LC_CTYPE, m_before.c_str()); }
    ZenPlainLocale(const ZenPlainLocale&) = delete;
    ZenPlainLocale& operator=(const ZenPlainLocale&) = delete;

private:
    const std::string m_before = std::setlocale(LC_CTYPE, nullptr);
};
