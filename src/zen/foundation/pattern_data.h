#pragma once

#include <array>
#include <cstddef>
#include <span>

// 16 x 16 one-bit patterns: 16 rows of two bytes, high byte first, followed by zeros up to the 256 bytes that a pattern
// of this size copies.
using ZenPatternData = std::array<char, 256>;

void ZenFillPattern(ZenPatternData& data, std::span<const unsigned short> rows); // repeated until there are 16

// The result of each overload stays valid until its next call.
char* MakeData(unsigned short weave);                                           // two rows in turn
char* MakeData(unsigned int rows);                                              // high half, low half, in turn
char* MakeData(unsigned int first, unsigned int second);                        // eight bytes, an 8 x 8 tile
char* MakeData(unsigned short, unsigned short, unsigned short, unsigned short); // four rows, repeated
