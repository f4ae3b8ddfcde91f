#pragma once

#include "foundation/place.h"

#include <zen/event.h>
#include <zen/grid.h>
#include <zen/stage.h>

// Where the pointer is among the actors.
inline Zen2dPoint ZenPointed(const ZenStage* stage, const ZenEvent& event)
{
    return ZenTransformedBack(Zen2dPoint(event.x, event.y), stage->transformer());
}

// The nearest point of the grid. Places among the actors do not go through ZenStage::snapToGrid(), which ends at a
// pixel: in a stage that is zoomed out, each pixel stands for several places.
inline Zen2dPoint ZenOnGrid(const ZenStage* stage, const Zen2dPoint& place)
{
    return stage->grid() ? stage->grid()->snap(place) : place;
}

inline Zen2dPoint ZenPointedOnGrid(const ZenStage* stage, const ZenEvent& event)
{
    return ZenOnGrid(stage, ZenPointed(stage, event));
}

// Shows actors where they will be after a move from one place to another.
inline Zen2dMatrix ZenShownMoved(const ZenStage* stage, const Zen2dPoint& from, const Zen2dPoint& to)
{
    Zen2dMatrix matrix(ZenBetween(from, to));
    if (stage->transformer())
        matrix.compose(*stage->transformer());
    return matrix;
}
