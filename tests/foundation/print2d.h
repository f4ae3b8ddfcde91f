/*
 * Writes points and rectangles as tuples for GoogleTest, which finds PrintTo by argument-dependent
 * lookup in the types' own namespace.
 */
#pragma once

#include <zen/geometry2d.h>

#include <ostream>

// How failures show the 2D values.

inline void PrintTo(const Zen2dPoint& p, std::ostream* out)
{
    *out << "(" << p.x << ", " << p.y << ")";
}

inline void PrintTo(const Zen2dRect& r, std::ostream* out)
{
    *out << "(" << r.x << ", " << r.y << ", " << r.w << ", " << r.h << ")";
}
