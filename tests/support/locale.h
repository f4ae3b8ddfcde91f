#pragma once

#include <locale>
#include <string>

namespace test {

// The locale of an application that writes one million as 1.000.000,00.
inline std::locale ownLocale()
{
    struct Thousands : std::numpunct<char> {
        char do_thousands_sep() const override { return '.'; }
        char do_decimal_point() const override { return ','; }
        std::string do_grouping() const override { return "\3"; }
    };
    return {std::locale::classic(), new Thousands};
}

} // namespace test
