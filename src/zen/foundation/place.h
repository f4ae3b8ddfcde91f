#pragma once

#include <zen/geometry2d.h>
#include <zen/scratch.h>

// Coordinates are added up as long, because those of a damaged file may overflow an int.
inline Zen2dPoint ZenPlace(long x, long y)
{
    return {static_cast<int>(x), static_cast<int>(y)};
}

inline Zen2dPoint ZenBetween(const Zen2dPoint& from, const Zen2dPoint& to)
{
    return ZenPlace(long(to.x) - from.x, long(to.y) - from.y);
}

// Conversions between the coordinates of actors and those of their window. The matrix leads from actors to the window;
// null is the identity.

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

// Without a matrix, these are the points themselves; otherwise copies that are valid until the next ZenAllocPoints().
inline const Zen2dPoint* ZenTransformedPoints(unsigned int count, const Zen2dPoint* points, const Zen2dMatrix* matrix)
{
    if (!matrix)
        return points;
    Zen2dPoint* const transformed = ZenAllocPoints(count);
    for (unsigned int i = 0; i < count; ++i)
        transformed[i] = ZenTransformed(points[i], matrix);
    return transformed;
}

// The box around the four moved corners of a rectangle. Two opposite corners are not enough when `move` turns the
// rectangle.
template<class Move>
Zen2dRect ZenAroundCorners(const Zen2dRect& rect, Move move)
{
    const Zen2dPoint first = move(Zen2dPoint(rect));
    Zen2dRect area(first.x, first.y, 0, 0);
    for (const Zen2dPoint& corner :
         {Zen2dPoint(rect.right(), rect.y), Zen2dPoint(rect.x, rect.bottom()), Zen2dPoint(rect.right(), rect.bottom())})
        area.extendBy(move(corner));
    return area;
}

// The area of the drawing that a part of the window shows.
inline Zen2dRect ZenAreaShownIn(const Zen2dRect& part, const Zen2dMatrix* matrix)
{
    return ZenAroundCorners(part, [matrix](const Zen2dPoint& corner) { return ZenTransformedBack(corner, matrix); });
}

// The part of the window that shows an area of the drawing.
inline Zen2dRect ZenAreaInWindow(const Zen2dRect& place, const Zen2dMatrix* matrix)
{
    return ZenAroundCorners(place, [matrix](const Zen2dPoint& corner) { return ZenTransformed(corner, matrix); });
}

// Outlines are drawn from corner to corner, so their last row and column lie just outside the rectangle.
inline Zen2dRect ZenWithFarEdges(const Zen2dRect& rect)
{
    return {rect.x, rect.y, rect.w + 1, rect.h + 1};
}

inline Zen2dPoint ZenCentreOf(const Zen2dRect& rect)
{
    return ZenPlace(rect.x + long(rect.w / 2), rect.y + long(rect.h / 2));
}
