#pragma once

#include <algorithm>
#include <string>

// Colours come from files and computations: what is outside 0 to 1 is taken as the nearer end, no number at all as 0.
inline float ZenLimitChannel(float channel)
{
    return channel > 0 ? std::min(channel, 1.0f) : 0;
}

// The 16 bits of the X server, and back. They are cut off, not rounded; that n / 65535 gives n again takes single
// precision.
inline unsigned short ZenChannelBits(float channel)
{
    return static_cast<unsigned short>(ZenLimitChannel(channel) * 65535.0f);
}
constexpr float ZenChannelOf(unsigned int bits)
{
    return static_cast<float>(bits) / 65535.0f;
}

std::string ZenChannelName(float red, float green, float blue); // by which colours are filed: "#FFFF7FFF0000"
