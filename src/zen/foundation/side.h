#pragma once

#include <zen/geometry2d.h>

// The product of two differences between coordinates may need more than 64 bits.
__extension__ typedef __int128 ZenWideInteger;

// Tells on which side of the line from a to b a point lies, as seen on the screen: above 0 on the left, 0 on the line.
inline ZenWideInteger ZenSideOfLine(const Zen2dPoint& p, const Zen2dPoint& a, const Zen2dPoint& b)
{
    const long long dx = static_cast<long long>(b.x) - a.x, dy = static_cast<long long>(b.y) - a.y;
    const long long px = static_cast<long long>(p.x) - a.x, py = static_cast<long long>(p.y) - a.y;
    return static_cast<ZenWideInteger>(px) * dy - static_cast<ZenWideInteger>(py) * dx;
}
