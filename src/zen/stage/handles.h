#pragma once

#include <zen/actor.h>
#include <zen/dragger.h>

constexpr int kHandleReach = 4; // from its middle to its sides

// The square around a vertex by which it is dragged.
inline Zen2dRect ZenHandleAt(const Zen2dPoint& vertex)
{
    return Zen2dRect(vertex.x, vertex.y, 0, 0).grown(kHandleReach);
}

// Of the vertices of an actor, the first one whose handle holds the point; -1 when none does.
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

// The sides of an actor that are seen at these sides of it in the window, where all may be mirrored or turned.
ZenPosition ZenSidesShownAt(ZenPosition sides, const Zen2dMatrix* matrix);

// The box once these sides of it were dragged to a point. One that passes the opposite side turns it over.
Zen2dRect ZenDragSides(const Zen2dRect& box, ZenPosition sides, const Zen2dPoint& to);
