/*
 * Mixes red, green and blue with the weights 30, 59 and 11 into one grey byte, rounding down:
 * (255, 0, 0) gives 76. Channels count from 0 to 255, and a ZenRGB, whose channels run from 0 to
 * 1, is scaled to that first.
 */
#pragma once

#include <zen/color.h>

// The brightness of a colour, as the eye sees it.
constexpr unsigned char ToGrey(unsigned short red, unsigned short green, unsigned short blue)
{
    const double grey = ((red * 30) / 255.0 + (green * 59) / 255.0 + (blue * 11) / 255.0) / 100 * 255;
    return static_cast<unsigned char>(static_cast<int>(grey));
}

inline unsigned char ToGrey(const ZenRGB& color)
{
    const auto byte = [](float channel) { return static_cast<unsigned char>(channel * 255.0f); };
    return ToGrey(byte(color.red), byte(color.green), byte(color.blue));
}
