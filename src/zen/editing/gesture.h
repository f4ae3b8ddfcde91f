#pragma once

#include "foundation/place.h"
#include "stage/bracket.h"

#include <zen/event.h>
#include <zen/producer.h>
#include <zen/stage.h>
#include <zen/watch.h>

class Zen3dDragger;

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

// The keys that somebody holds: neither the keyboard's state, as Num Lock, nor other buttons.
inline int ZenHeldWith(const ZenEvent& event)
{
    constexpr int buttons = 0xff;
    return event.modifiers & ~(ZenMod2Modifier | buttons);
}

inline Zen2dRect ZenSpanned(const Zen2dPoint& corner, const Zen2dPoint& opposite)
{
    return Zen2dRect(corner.x, corner.y, 0, 0).extendBy(opposite);
}

inline void ZenSelectAlone(ZenCast* cast, ZenActor* actor)
{
    const ZenBracket bracket(cast);
    cast->deSelect();
    actor->setSelected(1);
}

// To one of the modes that a mode is made of.
inline unsigned long ZenPass(ZenProducer* part, const ZenEvent& event)
{
    return part->scene() ? part->input3d(event) : part->input2d(event);
}

// The handle under the pointer, if its actor may be changed by it. The dragger is anybody's: the next search refills
// it.
struct ZenGrabbed {
    ZenActor* actor = nullptr;
    ZenPosition position = ZenNowhere;
    long index = -1;
    Zen3dDragger* dragger = nullptr; // in a scene

    explicit operator bool() const { return actor != nullptr; }
};

ZenGrabbed ZenGrab(const ZenProducer* producer, const ZenEvent& event, const char* className);

ZenCursor* ZenCursorOn(const ZenGrabbed& handle, ZenDirector* director);
