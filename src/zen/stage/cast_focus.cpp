// Which actor has the focus, and which actor is highlighted.

#include "display/dispatch.h"

#include <zen/cast.h>
#include <zen/watch.h>

#include <algorithm>
#include <compare>
#include <vector>

ZenActor* ZenCast::getFocus() const
{
    return m_focusActor;
}

// Both actors are told before the focus moves. In answer they may move the focus elsewhere, and delete each other.
void ZenCast::setFocus(ZenActor* actor)
{
    if (!m_handlesFocus || (actor && !canReceive(actor)))
        return;
    if (actor && actor->getRole()) // an actor without one is only marked
        ZenTypeIn(views());
    if (actor == m_focusActor)
        return;
    const ZenWatch<ZenCast> exists(this);
    ZenActor* const focus = m_focusActor;
    const ZenWatch<ZenActor> before(focus), next(actor);
    const ZenCast* const home = actor ? actor->home() : nullptr;
    const auto isTaken = [&] { return m_focusActor && m_focusActor != focus; };
    const auto isWanted = [&] { return next && next->home() == home && !isTaken(); };
    const auto send = [&](ZenEventType type, const ZenWatch<ZenActor>& to, ZenScene* scene) {
        ZenEvent event;
        event.type = type;
        if (exists && to && hears(scene))
            offerTo(to.get(), event, scene);
    };

    beginDrawing();
    if (before)
        invalidateFocus(before.get());
    if (next)
        invalidateFocus(next.get());
    for (ZenScene* scene : scenes()) {
        send(ZenFocusOut, before, scene);
        if (!exists || !isWanted())
            continue;
        send(ZenFocusIn, next, scene);
        if (exists && isTaken())
            send(ZenFocusOut, next, scene);
    }
    if (!exists)
        return;
    if (!isTaken())
        m_focusActor = isWanted() ? next.get() : nullptr;
    flushDrawing(1);
}

void ZenCast::moveFocusAfter()
{
    moveFocus(1);
}

void ZenCast::moveFocusBefore()
{
    moveFocus(-1);
}

// The focus moves in reading order. Of two actors at the same place, the upper one comes first.
void ZenCast::moveFocus(int step)
{
    struct Stop {
        ReadingPlace place;
        long depth;
        ZenActor* actor;
        auto operator<=>(const Stop&) const = default;
    };
    std::vector<Stop> stops;
    long depth = 0;
    for (ZenActor* actor : contents()) {
        --depth;
        if (actor == m_focusActor || (actor->getRole() && canReceive(actor)))
            stops.push_back({readingPlace(actor), depth, actor});
    }
    if (stops.empty())
        return;
    std::sort(stops.begin(), stops.end(), [](const Stop& a, const Stop& b) { return a < b; });
    const auto isFocus = [this](const Stop& stop) { return stop.actor == m_focusActor; };
    const auto focus = std::find_if(stops.begin(), stops.end(), isFocus) - stops.begin();
    const auto count = std::ssize(stops);
    setFocus(stops[focus == count ? 0 : (focus + count + step) % count].actor);
}

ZenActor* ZenCast::getHighlighted() const
{
    return m_highlightedActor;
}

// Only one stage and one theater of a director show a highlight at a time.
void ZenCast::setHighlighted(const Zen2dPoint& pointer, ZenActor* next)
{
    const ZenWatch<ZenCast> exists(this);
    const ZenWatch<ZenActor> wanted(next);
    if (ZenCast* const showing = highlighted(); showing && showing != this)
        showing->setHighlighted(pointer, nullptr);
    next = wanted.get();
    if (!exists || !m_handlesHighlight || (next && !canReceive(next)))
        return;
    recordHighlight(next);
    ZenActor* const before = m_highlightedActor;
    m_highlightedActor = next; // becomes null if `next` is deleted
    if (before && before != next)
        before->setHighlighted(0, pointer, 1);
    if (exists && next && m_highlightedActor == next)
        next->setHighlighted(1, pointer, 1);
}
