#pragma once

#include <algorithm>
#include <string>

// Colours come from files and computations, so channels are limited to the range from 0 to 1. NaN becomes 0.
inline float ZenLimitChannel(float channel)
{
    return channel > 0 ? std::min(channel, 1.0f) : 0;
}

// Conversions to and from the 16 bits of the X server. Both calculate in single precision: in double precision, cutting
// off the fraction would make half of the server's values smaller by one.
inline unsigned short ZenChannelBits(float channel)
{
    return static_cast<unsigned short>(ZenLimitChannel(channel) * 65535.0f);
}
constexpr float ZenChannelOf(unsigned int bits)
{
    return static_cast<float>(bits) / 65535.0f;
}

std::string ZenChannelName(float red, float green, float blue); // the name that finds a colour: "#FFFF7FFF0000"
