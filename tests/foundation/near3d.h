/*
 * Lets test failures show 3D values as numbers and supplies a matcher for results that carry
 * rounding errors. GoogleTest finds the PrintTo overloads by the type of the argument, and the
 * ones for points and volumes build on that for vectors.
 */
#pragma once

#include <zen/geometry3d.h>

#include <gmock/gmock.h>

#include <cmath>
#include <ostream>

// How failures show the 3D values.

inline void PrintTo(const Zen3dVector& v, std::ostream* out)
{
    *out << "(" << v.x << ", " << v.y << ", " << v.z << ")";
}

inline void PrintTo(const Zen3dPoint& p, std::ostream* out)
{
    PrintTo(Zen3dVector(p), out);
}

inline void PrintTo(const Zen4dPoint& p, std::ostream* out)
{
    *out << "(" << p.x << ", " << p.y << ", " << p.z << ", " << p.w << ")";
}

inline void PrintTo(const Zen3dRect& r, std::ostream* out)
{
    *out << "(" << r.x << ", " << r.y << ", " << r.w << ", " << r.h << ")";
}

inline void PrintTo(const Zen3dVolume& v, std::ostream* out)
{
    PrintTo(v.origin, out);
    PrintTo(v.size, out);
}

// Matches a point or vector that differs by rounding only.
MATCHER_P3(IsNear, x, y, z, "")
{
    // The tolerance grows with the expected values but does not fall below 1e-5, so zeros can be
    // matched too. For (3, 1, 2) it is 7e-5. A NaN fails every comparison and so does not match.
    const double tolerance = 1e-5 * (1 + std::fabs(x) + std::fabs(y) + std::fabs(z));
    return std::fabs(arg.x - x) < tolerance && std::fabs(arg.y - y) < tolerance && std::fabs(arg.z - z) < tolerance;
}
