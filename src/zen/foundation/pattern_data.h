#pragma once

#include <array>
#include <cstddef>
#include <span>

// A one-bit pattern of 16 x 16 pixels: 16 rows of two bytes, high byte first. The rest is 0: a pattern of this size
// copies 256 bytes.
using ZenPatternData = std::array<char, 256>;

void ZenFillPattern(ZenPatternData& data, std::span<const unsigned short> rows); // repeated until there are 16

// A result is valid until the next call of the same overload.
char* MakeData(unsigned short weave);                    // two rows in turn
char* MakeData(unsigned int rows);                       // two rows in turn: the high half, the low half
char* MakeData(unsigned int first, unsigned int second); // eight bytes, an 8 x 8 tile
char* MakeData(unsigned short, unsigned short, unsigned short, unsigned short); // four rows, repeated
