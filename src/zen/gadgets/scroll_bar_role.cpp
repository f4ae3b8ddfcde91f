/*
 * Turns pointer and key events on a scroll bar into moves of its value and reports the moves
 * through the stage's callback. input2d sorts the events and hands a button press to press, which
 * starts a held arrow, grips the thumb or jumps to the place pressed. m_dragsThumb and m_grip
 * carry a thumb drag from the press to the later events, until the button goes up or any button
 * goes down.
 */
#include "display/dispatch.h"
#include "gadgets/held_arrow.h"
#include "gadgets/lengthwise.h"

#include <zen/stage.h>
#include <zen/timer.h>

static const zeninitZenSBRole registration;

ZenSBRole::ZenSBRole() : m_arrow(std::make_unique<ZenHeldArrow>()) {}

ZenSBRole::~ZenSBRole() = default;

const char* ZenSBRole::className() const
{
    return "ScrollBar";
}

void ZenSBRole::drag(ZenStage* stage, ZenScrollBar* bar)
{
    valueChanged(stage, bar);
}

void ZenSBRole::valueChanged(ZenStage* stage, ZenScrollBar* bar)
{
    stage->callCallback(bar);
}

void ZenSBRole::press(ZenScrollBar* bar, const Zen2dPoint& point, ZenStage* stage)
{
    Zen2dRect firstArrow, trough, secondArrow, thumb;
    bar->computeBBox(firstArrow, trough, secondArrow, thumb, stage->transformer());
    if (firstArrow.contains(point) || secondArrow.contains(point)) {
        const auto arrow = firstArrow.contains(point) ? ZenScrollBar::FirstArrow : ZenScrollBar::SecondArrow;
        if (!bar->isAtEnd(arrow))
            m_arrow->press(stage, bar, arrow, [this](ZenStage* at, ZenScrollBar* moved) { valueChanged(at, moved); });
    } else if (thumb.contains(point)) {
        m_dragsThumb = true;
        // Keeps the distance from the pointer to the thumb's origin, so that the thumb doesn't
        // jump when a drag starts. Pressed at x 46 on a thumb at 40, the grip is -6, and a pointer
        // at 60 later asks for the value at 54.
        m_grip = {thumb.x - point.x, thumb.y - point.y};
    } else {
        if (ZenMoveTo(stage, bar, bar->positionToValue(point, stage->transformer())))
            valueChanged(stage, bar);
    }
}

unsigned long ZenSBRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (!actor->isSubtypeOf("ZenScrollBar") || ZenIsOfWheel(event))
        return 0;
    if (event.type == ZenMultiClick)
        return input2d(actor, asPress(event), stage);
    auto* const bar = static_cast<ZenScrollBar*>(actor);
    if (event.type == ZenKeyDown) {
        const int step = ZenKeyStep(event, bar->position());
        if (ZenMoveByKey(stage, bar, step))
            valueChanged(stage, bar);
        return step != 0;
    }
    if (event.type == ZenButtonDown) { // of any button
        m_dragsThumb = false;
        // A false result from ZenOutlive ends the call here, before bar is used again.
        if (!ZenOutlive(stage, bar, [this] { m_arrow->release(); }))
            return 1;
    }
    if (!answersTo(event))
        return 0;

    const Zen2dPoint point(event.x, event.y);
    if (event.type == ZenButtonDown) {
        press(bar, point, stage);
    } else if (event.type == ZenButtonUp) {
        m_dragsThumb = false;
        m_arrow->release();
    } else if (m_dragsThumb) {
        const long before = bar->value();
        const long value = bar->positionToValue({point.x + m_grip.x, point.y + m_grip.y}, stage->transformer());
        if (ZenMoveTo(stage, bar, value) && value != before)
            drag(stage, bar);
    }
    return 1;
}
