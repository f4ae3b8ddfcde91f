#pragma once

#include <zen/geometry2d.h>

inline Zen2dRect ZenTransformed(Zen2dRect rect, const Zen2dMatrix* matrix)
{
    if (matrix)
        matrix->apply(rect);
    return rect;
}

// Places in a rectangle are summed up in long, where even those of a damaged file do not overflow.
inline Zen2dPoint ZenPlace(long x, long y)
{
    return {static_cast<int>(x), static_cast<int>(y)};
}
