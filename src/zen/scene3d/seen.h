#pragma once

#include <zen/geometry2d.h>
#include <zen/geometry3d.h>

#include <algorithm>

// Pixels of a scene's window. Places close to the plane of the viewer's eye may be mapped any distance away: they are
// limited to kFar.

constexpr int kFar = 1 << 24; // beyond every window, but small enough to calculate with
constexpr Zen2dRect kEverywhere(-kFar, -kFar, 2u * kFar, 2u * kFar);

inline int ZenPixel(float value)
{
    constexpr auto limit = static_cast<float>(kFar);
    return ZenTruncate(std::clamp(value, -limit, limit));
}

inline Zen2dPoint ZenPixelOf(const Zen3dPoint& seen)
{
    return {ZenPixel(seen.x), ZenPixel(seen.y)};
}

// The rectangle that a box covers, after mapping by the matrix if there is one. kEverywhere when a part of the box is
// behind the viewer.
Zen2dRect ZenCovered(const Zen3dVolume& box, const Zen3dMatrix* matrix);
