#include "editing/gesture.h"

#include <zen/select_producers.h>

namespace {

Zen2dPoint displacement(const Zen2dPoint& from, const Zen2dPoint& to)
{
    return ZenPlace(0l + to.x - from.x, 0l + to.y - from.y);
}

} // namespace

ZenMoveProducer::ZenMoveProducer(ZenStage* stage, ZenProducer* previous) : ZenProducer(stage, previous) {}

unsigned long ZenMoveProducer::input2d(const ZenEvent& event)
{
    if (m_dragging && !ZenIsOn(stage(), m_actor.get()))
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
    case ZenButtonUp:
        if (m_dragging)
            release();
        return 0;
    default:
        return 0;
    }
}

unsigned long ZenMoveProducer::press(const ZenEvent& event)
{
    abort(); // in case the last release was lost
    ZenActor* const actor = stage()->contains({event.x, event.y}, toStage(), 0, nullptr);
    if (!actor) {
        stage()->deSelect();
        return 0;
    }
    if (ZenHeldWith(event) == ZenShiftModifier) {
        actor->setSelected(1);
        return 1;
    }
    m_wasSelected = actor->isSelected();
    if (actor->isMoveable()) {
        m_actor = actor;
        m_dragging = true;
        m_start = m_current = ZenPointedOnGrid(stage(), event);
    }
    if (!m_wasSelected)
        ZenSelectAlone(stage(), actor);
    return 1;
}

void ZenMoveProducer::drag(const ZenEvent& event)
{
    expose2d(nullptr);
    m_current = ZenPointedOnGrid(stage(), event);
    if (!direct) {
        m_outline = stage()->bboxSelections(toStage());
        expose2d(nullptr);
        return;
    }
    const Zen2dPoint step = displacement(m_start, m_current);
    m_start = m_current;
    if (step != Zen2dPoint())
        activate2d(step);
}

void ZenMoveProducer::release()
{
    abort();
    if (direct)
        return;
    const Zen2dPoint moved = displacement(m_start, m_current);
    if (moved != Zen2dPoint())
        activate2d(moved);
    else if (m_wasSelected)
        stage()->deSelect();
}

void ZenMoveProducer::expose2d(const Zen2dRegion* region)
{
    if (direct || !m_dragging)
        return;
    const Zen2dPoint moved = displacement(ZenTransformed(m_start, toStage()), ZenTransformed(m_current, toStage()));
    if (moved == Zen2dPoint())
        return;
    const ZenDrawingScope drawing(stage(), region);
    const Zen2dMatrix there(moved);
    stage()->rectangle(stage()->ghostMakeUp(), ZenTransformed(m_outline, &there), 0, nullptr);
}

void ZenMoveProducer::abort()
{
    scene() ? expose3d(nullptr) : expose2d(nullptr);
    m_dragging = false;
}

const char* ZenMoveProducer::className() const
{
    return "Move";
}

void ZenMoveProducer::activate2d(const Zen2dPoint& delta)
{
    ZenStage* const stage = this->stage();
    const ZenWatch<ZenView> exists(stage);
    Zen2dMatrix move(delta);
    stage->beginDrawing();
    stage->applyToSelections(
        [](ZenActor* actor, void* matrix) {
            actor->apply2d(*static_cast<const Zen2dMatrix*>(matrix));
            ZenUpdateStageAttachment(actor);
        },
        &move);
    if (exists)
        ZenFlushDragging(stage);
}
