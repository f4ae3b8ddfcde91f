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

inline ZenCast* ZenCastOf(const ZenProducer* producer)
{
    return producer->stage() ? static_cast<ZenCast*>(producer->stage()) : producer->theater();
}

// Erases the feedback of a mode, and draws it again when the change ends. Feedback may change actors, such as a label
// that shows a measure: these are drawn afterwards, without pieces of the old feedback. End the change before the
// gesture changes actors itself: the application may then open a dialog, and the window behind it must be complete.
// Hooks may have deleted the mode by then.
class ZenFeedbackChange {
public:
    explicit ZenFeedbackChange(ZenProducer* producer) : m_bracket(ZenCastOf(producer)), m_producer(producer) { draw(); }
    ~ZenFeedbackChange() { draw(); }
    ZenFeedbackChange(const ZenFeedbackChange&) = delete;
    ZenFeedbackChange& operator=(const ZenFeedbackChange&) = delete;

private:
    void draw()
    {
        if (m_producer && m_producer->stage())
            m_producer->expose2d(nullptr);
        else if (m_producer && m_producer->scene())
            m_producer->expose3d(nullptr);
    }

    ZenBracket m_bracket;
    ZenWatch<ZenProducer> m_producer;
};

inline void ZenAbort(ZenProducer* producer)
{
    const ZenBracket changes(ZenCastOf(producer)); // as above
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
