#pragma once

#include <algorithm>
#include <string>

// Colours come from files and computations, so channels are limited to the range from 0 to 1. What is not a number
// becomes 0.
inline float ZenLimitChannel(float channel)
{
    return channel > 0 ? std::min(channel, 1.0f) : 0;
}

// Conversions to and from the 16 bits of the X server. They cut off instead of rounding; only in single precision does
// n / 65535 become n again.
inline unsigned short ZenChannelBits(float channel)
{
    return static_cast<unsigned short>(ZenLimitChannel(channel) * 65535.0f);
}
constexpr float ZenChannelOf(unsigned int bits)
{
    return static_cast<float>(bits) / 65535.0f;
}

std::string ZenChannelName(float red, float green, float blue); // the name that finds a colour: "#FFFF7FFF0000"
