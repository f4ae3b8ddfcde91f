#pragma once

#include <zen/geometry2d.h>

// Places in a rectangle are summed up in long, where even those of a damaged file do not overflow.
inline Zen2dPoint ZenPlace(long x, long y)
{
    return {static_cast<int>(x), static_cast<int>(y)};
}

inline Zen2dPoint ZenBetween(const Zen2dPoint& from, const Zen2dPoint& to)
{
    return ZenPlace(long(to.x) - from.x, long(to.y) - from.y);
}

// Between the coordinates of actors and those of the window. The matrix leads to the window; null is the identity.

template<class Shape> // a point or a rectangle
Shape ZenTransformed(Shape shape, const Zen2dMatrix* matrix)
{
    if (matrix)
        matrix->apply(shape);
    return shape;
}

template<class Shape>
Shape ZenTransformedBack(Shape shape, const Zen2dMatrix* matrix)
{
    if (matrix)
        matrix->inverse(shape);
    return shape;
}

// What a part of the window shows, also when the matrix turns: then two opposite corners are not enough.
inline Zen2dRect ZenAreaShownIn(const Zen2dRect& part, const Zen2dMatrix* matrix)
{
    const Zen2dPoint first = ZenTransformedBack<Zen2dPoint>(part, matrix);
    Zen2dRect area(first.x, first.y, 0, 0);
    for (const Zen2dPoint& corner :
         {Zen2dPoint(part.right(), part.y), Zen2dPoint(part.x, part.bottom()), Zen2dPoint(part.right(), part.bottom())})
        area.extendBy(ZenTransformedBack(corner, matrix));
    return area;
}

// For lines that are drawn from corner to corner: the last row and column lie on the far edges.
inline Zen2dRect ZenWithFarEdges(const Zen2dRect& rect)
{
    return {rect.x, rect.y, rect.w + 1, rect.h + 1};
}

inline Zen2dPoint ZenCentreOf(const Zen2dRect& rect)
{
    return ZenPlace(rect.x + long(rect.w / 2), rect.y + long(rect.h / 2));
}
