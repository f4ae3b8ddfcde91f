#pragma once

#include "foundation/place.h"

#include <zen/event.h>
#include <zen/stage.h>

// What producers ask of an event and of the window in which they work.

// Where the pointer is, in the coordinates of the actors.
inline Zen2dPoint ZenPointed(const ZenStage* stage, const ZenEvent& event)
{
    return ZenTransformedBack(Zen2dPoint(event.x, event.y), stage->transformer());
}

inline Zen2dPoint ZenPointedOnGrid(const ZenStage* stage, const ZenEvent& event)
{
    return ZenTransformedBack(stage->snapToGrid({event.x, event.y}), stage->transformer());
}

// Num Lock is the keyboard's state and no key that somebody holds.
inline int ZenHeldWith(const ZenEvent& event)
{
    return event.modifiers & ~ZenMod2Modifier;
}

// A gesture ends with its actor, which may be deleted or taken away while it lasts.
inline bool ZenIsOn(const ZenStage* stage, const ZenActor* actor)
{
    return actor && actor->getStage() == stage;
}

inline Zen2dRect ZenSpanned(const Zen2dPoint& corner, const Zen2dPoint& opposite)
{
    return Zen2dRect(corner.x, corner.y, 0, 0).extendBy(opposite);
}

inline void ZenSelectAlone(ZenCast* cast, ZenActor* actor)
{
    cast->beginDrawing();
    cast->deSelect();
    actor->setSelected(1);
    cast->flushDrawing(1);
}

// Closes a step of a drag. What changed appears at once, without a moment of bare background.
void ZenFlushDragging(ZenStage* stage);
