#pragma once

#include <numbers>

// Angles of the 3D side are in degrees outside of a computation. Before their sine and cosine is taken they pass
// through single precision, so that equal angles turn equally however they were computed.

inline float ZenToRadians(double degrees)
{
    return static_cast<float>(degrees * (std::numbers::pi / 180));
}

inline double ZenToDegrees(double radians)
{
    return radians * (180 / std::numbers::pi);
}
