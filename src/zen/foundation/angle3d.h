#pragma once

#include <numbers>

// 3D angles are in degrees, except inside a computation. Radians are rounded to single precision, so that equal angles
// always have the same sine and cosine.

inline float ZenToRadians(double degrees)
{
    return static_cast<float>(degrees * (std::numbers::pi / 180));
}

inline double ZenToDegrees(double radians)
{
    return radians * (180 / std::numbers::pi);
}
