#pragma once

#include <zen/geometry2d.h>
#include <zen/geometry3d.h>

#include <algorithm>

// Pixels of a scene's window. What lies close to the plane of the eye may be any distance away.

constexpr int kFar = 1 << 24; // beyond every window, and the size of all still fits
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

// Where a box lies, by a matrix or as it is; everywhere when part of it is behind the viewer.
Zen2dRect ZenCovered(const Zen3dVolume& box, const Zen3dMatrix* matrix);
