#pragma once

#include "stage/bracket.h"
#include "stage/feedback.h"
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

void ZenDrawFeedback(ZenProducer* producer); // draws the feedback without a clip

inline ZenCast* ZenCastOf(const ZenProducer* producer)
{
    return producer->stage() ? static_cast<ZenCast*>(producer->stage()) : producer->theater();
}

// Erases the feedback of a mode, and draws it again when the change ends.
class ZenFeedbackChange {
public:
    explicit ZenFeedbackChange(ZenProducer* producer) : m_producer(producer) { ZenDrawFeedback(m_producer); }
    ~ZenFeedbackChange() { ZenDrawFeedback(m_producer); }
    ZenFeedbackChange(const ZenFeedbackChange&) = delete;
    ZenFeedbackChange& operator=(const ZenFeedbackChange&) = delete;

private:
    ZenProducer* m_producer;
};

// Call this before a gesture changes actors: the application may then open a dialog, and the windows behind it must be
// complete. Draws what the feedback has changed. False if hooks have deleted the mode or taken it out of its window.
[[nodiscard]] inline bool ZenShowFeedback(ZenProducer* producer)
{
    const ZenWatch<ZenProducer> exists(producer);
    ZenFeedbackScope::redraw();
    return exists && ZenCastOf(producer);
}

// Calls abort(). What this changes is drawn afterwards.
inline void ZenAbort(ZenProducer* producer)
{
    const ZenFeedbackScope scope;
    const ZenBracket changes(ZenCastOf(producer));
    producer->abort();
}

// The same for a gesture that is complete and now changes actors.
[[nodiscard]] inline bool ZenFinish(ZenProducer* producer)
{
    const ZenWatch<ZenProducer> exists(producer);
    ZenAbort(producer);
    return exists && ZenShowFeedback(producer);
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
