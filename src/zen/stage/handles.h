#pragma once

#include <zen/actor.h>
#include <zen/dragger.h>

constexpr int kHandleReach = 4; // from the middle of a handle to its sides

// The handle of a vertex is a square around it.
inline Zen2dRect ZenHandleAt(const Zen2dPoint& vertex)
{
    return Zen2dRect(vertex.x, vertex.y, 0, 0).grown(kHandleReach);
}

// The index of the first vertex whose handle contains the point, or -1.
inline long ZenHandleUnder(const Zen2dPoint& point, const Zen2dPoint* vertices, unsigned int count)
{
    for (unsigned int i = 0; i < count; ++i)
        if (ZenHandleAt(vertices[i]).contains(point))
            return i;
    return -1;
}

inline Zen2dDragger* ZenHandOut(const Zen2dMatrix* matrix, ZenPosition position, long index, const Zen2dPoint& vertex)
{
    Zen2dDragger* const dragger = ZenActor::_default2dDragger;
    dragger->matrix = matrix;
    dragger->position = position;
    dragger->index = index;
    dragger->vertex = vertex;
    return dragger;
}

// The matrix of a window may mirror or turn an actor. Returns the sides of the actor that the window shows at `sides`.
ZenPosition ZenSidesShownAt(ZenPosition sides, const Zen2dMatrix* matrix);

// The box after `sides` were dragged to a point, which may lie beyond the opposite side.
Zen2dRect ZenDragSides(const Zen2dRect& box, ZenPosition sides, const Zen2dPoint& to);
