/*
 * Unpacks a few row values into a buffer of 256 bytes, of which fill() writes the first 32 and the
 * rest stay 0. Each MakeData() overload splits its arguments into 2, 4 or 8 rows, and fill()
 * cycles through them. Each overload also has its own static buffer, so its next call overwrites
 * the earlier result but leaves those of the other overloads alone.
 */
#include "foundation/pattern.h"

#include <cstddef>

namespace {

constexpr std::size_t kPatternBytes = 256;

// Repeats the rows given until there are 16.
template<std::size_t N>
char* fill(char (&data)[kPatternBytes], const unsigned short (&rows)[N])
{
    for (std::size_t i = 0; i < 16; ++i) {
        data[2 * i] = static_cast<char>(rows[i % N] >> 8);
        data[2 * i + 1] = static_cast<char>(rows[i % N]);
    }
    return data;
}

unsigned short twice(unsigned int byte)
{
    return static_cast<unsigned short>((byte & 0xFF) * 0x101);
}

} // namespace

char* MakeData(unsigned short weave)
{
    static char data[kPatternBytes];
    // The nibbles interleave: 0xABCD gives 0xCA for even rows and 0xDB for odd ones.
    const unsigned int even = (weave >> 12 & 0xF) | (weave & 0xF0);
    const unsigned int odd = (weave >> 8 & 0xF) | (weave & 0xF) << 4;
    return fill(data, {twice(even), twice(odd)});
}

char* MakeData(unsigned int rows)
{
    static char data[kPatternBytes];
    return fill(data, {static_cast<unsigned short>(rows >> 16), static_cast<unsigned short>(rows)});
}

char* MakeData(unsigned int first, unsigned int second)
{
    static char data[kPatternBytes];
    return fill(data, {twice(first >> 24), twice(first >> 16), twice(first >> 8), twice(first), //
                       twice(second >> 24), twice(second >> 16), twice(second >> 8), twice(second)});
}

char* MakeData(unsigned short row0, unsigned short row1, unsigned short row2, unsigned short row3)
{
    static char data[kPatternBytes];
    return fill(data, {row0, row1, row2, row3});
}
