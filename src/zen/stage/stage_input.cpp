// How a stage gets its events.

#include "display/dispatch.h"
#include "display/state.h"

#include <zen/accelerator.h>
#include <zen/director.h>
#include <zen/producer.h>
#include <zen/role.h>
#include <zen/stage.h>
#include <zen/theater.h>
#include <zen/watch.h>

#include <vector>

namespace {

// Inner windows appear and vanish with their parent, but the server does not say so.
void tellInnerWindows(const ZenView& window, const ZenEvent& event)
{
    // The views are gathered before the first one is told, because a handler may delete windows or
    // change the list of children. A watch tests false once its view is gone.
    std::vector<ZenWatch<ZenView>> inner;
    for (const ZenLink* link = window.children().first; link; link = link->next)
        if (auto* const view = static_cast<ZenView*>(link->value); view->isMapped())
            inner.emplace_back(view);
    for (const ZenWatch<ZenView>& view : inner)
        if (view)
            view->handleInput(event);
}

} // namespace

void ZenStage::handleInput(const ZenEvent& event)
{
    if (event.type == ZenLeaveWindow)
        director()->suspendBalloonTimer();
    else if (ZenIsInput(event.type))
        director()->runBalloonTimer(this, event);

    // Each call from here on may run handlers that delete this stage, so the watch is asked again
    // before a member is used.
    const ZenWatch<ZenView> exists(this);
    callInput(event);
    if (exists && m_producer)
        m_producer->watchButtons(event);
    if (exists && (event.type == ZenMapped || event.type == ZenUnmapped))
        tellInnerWindows(*this, event);
    if (!exists)
        return;
    // Decided once, before the event is handed out, because the handlers may change the producer
    // or the input actor. If there is an input actor, events go to the actors even though a
    // producer is attached.
    const bool edits = m_producer && !inputActor(); // such as a menu bar with a label that has started the mode
    // Accelerators get the event only if the producer or the actors returned 0 for it.
    const bool isUsed =
        (edits ? m_producer->input2d(event) : dispatchToActors(event)) || (exists && dispatchToAccelerators(event));
    if (!exists)
        return;
    director()->state().inputWasUsed = isUsed;

    // In this mode dispatchToActors is not called, so the highlight has to follow the pointer
    // here.
    if (edits && event.type == ZenPointerMoved)
        setHighlighted(Zen2dPoint(event.x, event.y), receiverAt(event, nullptr, 0));
    if (!exists)
        return;
    // The highlighted stage may be another one than this. Its cursor is reset first, because
    // ZenEndHighlight then ends the highlight by which it is found.
    if (ZenStage* const left = event.type == ZenLeaveWindow ? director()->highlightedStage() : nullptr)
        left->setCursor(nullptr);
    ZenEndHighlight(director(), event);
}

void ZenEndHighlight(ZenDirector* director, const ZenEvent& event)
{
    const ZenWatch<ZenDirector> exists(director);
    if (ZenStage* const stage = event.type == ZenLeaveWindow ? director->highlightedStage() : nullptr)
        stage->setHighlighted({event.rootX, event.rootY}, nullptr);
    // Ending the highlight of the stage may have deleted the director, which is needed again
    // below.
    if (!exists || !ZenIsInput(event.type))
        return;
    if (ZenTheater* const theater = director->highlightedTheater()) // input in a stage ends the highlight in scenes
        theater->setHighlighted({event.x, event.y}, nullptr);
}

unsigned long ZenStage::dispatchToActors(const ZenEvent& event)
{
    return dispatch(event, nullptr);
}

unsigned long ZenStage::dispatchToAccelerators(const ZenEvent& event)
{
    return ZenCast::dispatchToAccelerators(event, nullptr);
}

ZenActor* ZenStage::actorAt(const ZenEvent& event, ZenScene*, unsigned long withRole) const
{
    return contains({event.x, event.y}, nullptr, withRole, nullptr);
}

unsigned long ZenStage::offer(ZenRole* role, ZenActor* actor, const ZenEvent& event, ZenScene*)
{
    return role->input2d(actor, event, this);
}

void ZenStage::offer(ZenAccelerator* accelerator, const ZenEvent& event, ZenScene*)
{
    accelerator->input2d(this, event);
}

// The row comes before the column, as in moveFocus: a box at x 50, y 10 gives {10, 50}.
ZenCast::ReadingPlace ZenStage::readingPlace(const ZenActor* actor) const
{
    const Zen2dRect box = actor->bbox2d(nullptr);
    return {double(box.y), double(box.x)};
}

ZenCast* ZenStage::highlighted() const
{
    return director()->highlightedStage();
}

void ZenStage::recordHighlight(bool here)
{
    // The director keeps both highlights in one call, so the theater is passed back unchanged.
    director()->setHighlighted(here ? this : nullptr, director()->highlightedTheater());
}
