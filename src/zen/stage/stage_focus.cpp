// Which actor has the keyboard.

#include <zen/director.h>
#include <zen/role.h>
#include <zen/stage.h>
#include <zen/watch.h>

#include <algorithm>
#include <compare>
#include <vector>

namespace {

void send(ZenEventType type, ZenActor* actor, ZenStage* stage)
{
    ZenRole* const role = actor->getRole();
    if (!role)
        return;
    ZenEvent event;
    event.type = type;
    role->input2d(actor, event, stage);
}

} // namespace

ZenActor* ZenStage::getFocus() const
{
    return m_focusActor;
}

// Both are told before the focus moves. What they do then may take it elsewhere, and delete one another.
void ZenStage::setFocus(ZenActor* actor)
{
    if (!m_handlesFocus || actor == m_focusActor || (actor && !takesInput(actor)))
        return;
    const ZenWatch<ZenView> exists(this);
    const ZenWatch<ZenActor> next(actor);
    const ZenStage* const home = actor ? actor->getStage() : nullptr;
    ZenActor* const before = m_focusActor;
    const auto isTaken = [&] { return m_focusActor && m_focusActor != before; };
    const auto isWanted = [&] { return next && next->getStage() == home && !isTaken(); };

    beginDrawing();
    if (before) {
        invalidateFocusFrame(before);
        send(ZenFocusOut, before, this);
    }
    if (exists && isWanted()) {
        invalidateFocusFrame(next.get());
        send(ZenFocusIn, next.get(), this);
        if (exists && next && isTaken())
            send(ZenFocusOut, next.get(), this);
    }
    if (!exists)
        return;
    if (!isTaken())
        m_focusActor = isWanted() ? next.get() : nullptr;
    flushDrawing(1);
}

void ZenStage::moveFocusAfter()
{
    moveFocus(1);
}

void ZenStage::moveFocusBefore()
{
    moveFocus(-1);
}

// In the order of reading. Of two actors at the same point the upper one comes first.
void ZenStage::moveFocus(int step)
{
    struct Stop {
        int y, x;
        long depth;
        ZenActor* actor;
        auto operator<=>(const Stop&) const = default;
    };
    std::vector<Stop> stops;
    long depth = 0;
    for (ZenActor* actor : contents()) {
        --depth;
        if (actor != m_focusActor && (!actor->getRole() || !takesInput(actor)))
            continue;
        const Zen2dRect box = actor->bbox2d(nullptr);
        stops.push_back({box.y, box.x, depth, actor});
    }
    if (stops.empty())
        return;
    std::sort(stops.begin(), stops.end());
    const auto isFocus = [this](const Stop& stop) { return stop.actor == m_focusActor; };
    const auto focus = std::find_if(stops.begin(), stops.end(), isFocus) - stops.begin();
    const auto count = std::ssize(stops);
    setFocus(stops[focus == count ? 0 : (focus + count + step) % count].actor);
}

// After a change of who shows it.
void ZenStage::redrawFocus()
{
    if (!m_focusActor)
        return;
    beginDrawing();
    invalidateFocusFrame(m_focusActor);
    flushDrawing(1);
}

void ZenStage::invalidateFocusFrame(const ZenActor* actor)
{
    Zen2dRegion frame;
    actor->computeFocusRegion2d(frame, transformer());
    for (unsigned short i = 0; i < frame.count; ++i)
        invalidateFramed(frame.rectangle(i));
}

// The frame lies one pixel outside its actor, where a redraw also goes. That may be all there is to see: at the edge of
// the window, or around a level line.
void ZenStage::invalidateFramed(const Zen2dRect& rect)
{
    const bool isSeen = rect.w && rect.h && rect.intersects(drawnArea());
    invalidate(isSeen ? rect : rect.grown(1));
}

void ZenStage::drawFocus(ZenCanvas* canvas, const Zen2dMatrix* matrix)
{
    if (m_focusActor && !m_producer && isVisible(m_focusActor))
        m_focusActor->drawFocus2d(canvas, canvas->director()->defaultMakeUp(), matrix);
}
