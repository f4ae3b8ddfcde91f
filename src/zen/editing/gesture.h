#pragma once

#include "stage/bracket.h"
#include "stage/pointed.h"

#include <zen/event.h>
#include <zen/producer.h>
#include <zen/stage.h>
#include <zen/theater.h>
#include <zen/watch.h>

class Zen3dDragger;

// What producers ask about an event and its window.

// The modifier keys that are held down, without Num Lock and the mouse buttons.
inline int ZenHeldWith(const ZenEvent& event)
{
    constexpr int buttons = 0xff;
    return event.modifiers & ~(ZenMod2Modifier | buttons);
}

inline Zen2dRect ZenSpanned(const Zen2dPoint& corner, const Zen2dPoint& opposite)
{
    return Zen2dRect(corner.x, corner.y, 0, 0).extendBy(opposite);
}

// Feedback may change actors, such as a label that shows a measure. A bracket around each change of the feedback has
// them drawn afterwards, without pieces of the old one. It ends before the gesture changes actors itself: then the
// application may ask something, and its window must show all behind the dialog.
inline void ZenAbort(ZenProducer* producer)
{
    ZenStage* const stage = producer->stage();
    const ZenBracket changes(stage ? static_cast<ZenCast*>(stage) : producer->theater());
    producer->abort();
}

inline void ZenSelectAlone(ZenCast* cast, ZenActor* actor)
{
    const ZenBracket bracket(cast);
    cast->deSelect();
    actor->setSelected(1);
}

// Passes an event on to a producer that is part of another producer.
inline unsigned long ZenPass(ZenProducer* part, const ZenEvent& event)
{
    return part->scene() ? part->input3d(event) : part->input2d(event);
}

// The handle under the pointer, if the user may change the actor with it. All searches share one dragger: the next
// search changes it.
struct ZenGrabbed {
    ZenActor* actor = nullptr;
    ZenPosition position = ZenNowhere;
    long index = -1;
    Zen3dDragger* dragger = nullptr; // in a scene

    explicit operator bool() const { return actor != nullptr; }
};

ZenGrabbed ZenGrab(const ZenProducer* producer, const ZenEvent& event, const char* className);

ZenCursor* ZenCursorOn(const ZenGrabbed& handle, ZenDirector* director);
