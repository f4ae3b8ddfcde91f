#pragma once

#include <zen/geometry3d.h>

// The vector scaled to a length of 1. A vector of length 0 stays as it is.
inline Zen3dVector ZenUnitVector(const Zen3dVector& v)
{
    const float length = v.length();
    return length == 0 ? v : Zen3dVector(v.x / length, v.y / length, v.z / length);
}
