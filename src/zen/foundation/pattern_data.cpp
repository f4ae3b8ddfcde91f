/*
 * Expands short lists of rows into full patterns. The MakeData() overloads unpack their arguments
 * into rows and pass them through fill() to ZenFillPattern(), which can also be called directly
 * with a buffer of the caller's. It writes only the first 32 bytes and leaves the others as they
 * were.
 */
#include "foundation/pattern_data.h"

// `rows` must not be empty, since its size is the divisor below.
void ZenFillPattern(ZenPatternData& data, std::span<const unsigned short> rows)
{
    for (std::size_t i = 0; i < 16; ++i) {
        data[2 * i] = static_cast<char>(rows[i % rows.size()] >> 8);
        data[2 * i + 1] = static_cast<char>(rows[i % rows.size()]);
    }
}

namespace {

template<std::size_t N>
char* fill(ZenPatternData& data, const unsigned short (&rows)[N])
{
    ZenFillPattern(data, rows);
    return data.data();
}

unsigned short twice(unsigned int byte)
{
    // Multiplying by 0x101 puts the byte into both halves: 0x3C becomes 0x3C3C. The mask lets
    // callers pass shifted values uncut.
    return static_cast<unsigned short>((byte & 0xFF) * 0x101);
}

} // namespace

char* MakeData(unsigned short weave)
{
    static ZenPatternData data;
    const unsigned int even = (weave >> 12 & 0xF) | (weave & 0xF0);
    const unsigned int odd = (weave >> 8 & 0xF) | (weave & 0xF) << 4;
    return fill(data, {twice(even), twice(odd)});
}

char* MakeData(unsigned int rows)
{
    static ZenPatternData data;
    return fill(data, {static_cast<unsigned short>(rows >> 16), static_cast<unsigned short>(rows)});
}

char* MakeData(unsigned int first, unsigned int second)
{
    static ZenPatternData data;
    return fill(data, {twice(first >> 24), twice(first >> 16), twice(first >> 8), twice(first), //
                       twice(second >> 24), twice(second >> 16), twice(second >> 8), twice(second)});
}

char* MakeData(unsigned short row0, unsigned short row1, unsigned short row2, unsigned short row3)
{
    static ZenPatternData data;
    return fill(data, {row0, row1, row2, row3});
}
