/*
 * Moves the selected actors with the mouse, in a stage or in a scene. input() hands a press, the
 * drags and the release to press(), drag() and release(), which share m_start and m_current as the
 * two ends of the move. With direct set, the drags move the actors step by step; otherwise the
 * release moves them once, and until then only an outline or boxes follow the pointer.
 */
#include "editing/gesture.h"

#include <zen/select_producers.h>

#include <utility>

ZenMoveProducer::ZenMoveProducer(ZenStage* stage, ZenProducer* previous) : ZenProducer(stage, previous) {}
ZenMoveProducer::ZenMoveProducer(ZenScene* scene, ZenProducer* previous) : ZenProducer(scene, previous) {}

unsigned long ZenMoveProducer::input(const ZenEvent& event)
{
    const ZenFeedbackScope scope;
    if (m_dragging && !isHere(m_actor.get()))
        abort();
    if (!(event.code & buttons))
        return 0;
    switch (event.type) {
    case ZenButtonDown:
        return press(event);
    case ZenButtonDragged:
        if (!m_dragging)
            return 0;
        drag(event);
        return 1;
    case ZenButtonUp: {
        const bool isUsed = m_dragging && scene(); // in a stage, accelerators get the release as well
        if (m_dragging)
            release();
        return isUsed;
    }
    default:
        return 0;
    }
}

unsigned long ZenMoveProducer::press(const ZenEvent& event)
{
    abort(); // in case the last release was lost
    ZenActor* const actor = actorUnder(event);
    if (!actor) {
        cast()->deSelect();
        return 0;
    }
    if (ZenHeldWith(event) == ZenShiftModifier) {
        actor->setSelected(1);
        return 1;
    }
    // Must be read before ZenSelectAlone() below changes the selection. release() uses it to tell
    // a click on an already selected actor, which deselects, from the click that selected it.
    m_wasSelected = actor->isSelected() && event.count < 2; // a double click does not deselect
    if (actor->isMoveable()) {
        m_actor = actor;
        m_start = m_current = placeUnder(event);
        m_dragging = true;
    }
    if (!actor->isSelected())
        ZenSelectAlone(cast(), actor);
    return 1;
}

ZenPointedPlace ZenMoveProducer::placeUnder(const ZenEvent& event)
{
    return stage() ? ZenPointedPlace{ZenPointedOnGrid(stage(), event), {}} : ZenPointedPlace{{}, placeInWorld(event)};
}

void ZenMoveProducer::drag(const ZenEvent& event)
{
    {
        const ZenFeedbackChange change(this);
        m_current = placeUnder(event);
        if (!direct && scene()) {
            placeBoxes();
        } else if (!direct) {
            const Zen2dMatrix there = ZenShownMoved(stage(), m_start.onStage, m_current.onStage);
            m_outline = stage()->bboxSelections(&there);
        }
    }
    // std::exchange() makes the current place the next start, so places 10, 14 and 20 give steps
    // of 4 and 6, not 4 and 10. m_dragging is tested last because an abort() during the feedback
    // ends the move.
    if (direct && ZenShowFeedback(this) && m_dragging)
        move(std::exchange(m_start, m_current), m_current);
}

void ZenMoveProducer::release()
{
    if (!ZenFinish(this) || direct)
        return;
    if (m_current != m_start)
        move(m_start, m_current);
    else if (m_wasSelected)
        cast()->deSelect();
}

void ZenMoveProducer::move(const ZenPointedPlace& from, const ZenPointedPlace& to)
{
    if (from == to)
        return;
    if (stage())
        activate2d(ZenBetween(from.onStage, to.onStage));
    else
        activate3d(from.inWorld, to.inWorld);
}

void ZenMoveProducer::expose2d(const Zen2dRegion* region)
{
    // m_outline is set by drag() only, so after a press it may still hold the outline of an
    // earlier gesture.
    if (direct || !m_dragging || m_current == m_start)
        return;
    const ZenDrawingScope drawing(stage(), region);
    stage()->rectangle(stage()->ghostMakeUp(), m_outline, 0, nullptr);
}

void ZenMoveProducer::abort()
{
    const ZenFeedbackScope scope;
    // Comes before the state is cleared, as expose2d() draws only while m_dragging is set.
    expose();
    m_boxes.clear();
    m_dragging = false;
}

const char* ZenMoveProducer::className() const
{
    return "Move";
}

void ZenMoveProducer::activate2d(const Zen2dPoint& delta)
{
    Zen2dMatrix move(delta);
    const ZenBracket bracket(stage());
    stage()->applyToSelections(
        [](ZenActor* actor, void* matrix) {
            actor->apply2d(*static_cast<const Zen2dMatrix*>(matrix));
            ZenUpdateStageAttachment(actor);
        },
        &move);
}
