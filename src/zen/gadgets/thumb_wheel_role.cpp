/*
 * Lets the user turn a thumb wheel by keys, by its arrows or by dragging its face. A press decides
 * between the last two: on an arrow, m_arrow takes over, and elsewhere m_turns is set and
 * m_lastPosition remembers the start. Changes of the value are reported through valueChanged().
 */
#include "display/dispatch.h"
#include "gadgets/held_arrow.h"
#include "gadgets/lengthwise.h"

#include <zen/stage.h>
#include <zen/thumb_wheel.h>
#include <zen/timer.h>

#include <utility>

static const zeninitZenThumbWheelRole registration;

ZenThumbWheelRole::ZenThumbWheelRole() : m_arrow(std::make_unique<ZenHeldArrow>()) {}

// Defaulted here, where ZenHeldArrow is a complete type, as std::unique_ptr needs to delete it.
ZenThumbWheelRole::~ZenThumbWheelRole() = default;

const char* ZenThumbWheelRole::className() const
{
    return "ThumbWheel";
}

void ZenThumbWheelRole::drag(ZenStage* stage, ZenThumbWheel* wheel)
{
    valueChanged(stage, wheel);
}

void ZenThumbWheelRole::valueChanged(ZenStage* stage, ZenThumbWheel* wheel)
{
    stage->callCallback(wheel);
}

unsigned long ZenThumbWheelRole::handleKey(ZenThumbWheel* wheel, const ZenEvent& event, ZenStage* stage)
{
    switch (event.code) {
    case 'x':
    case 'X':
        wheel->arrows(!wheel->arrows());
        return 1;
    case 'c':
    case 'C':
        wheel->wrap(!wheel->wrap());
        return 1;
    }
    const int step = ZenKeyStep(event, wheel->position());
    if (ZenMoveByKey(stage, wheel, step))
        valueChanged(stage, wheel);
    // A key with a step counts as handled even if the wheel could not move.
    return step != 0;
}

void ZenThumbWheelRole::press(ZenThumbWheel* wheel, const Zen2dPoint& point, ZenStage* stage)
{
    Zen2dRect firstArrow, trough, secondArrow, thumb;
    wheel->computeBBox(firstArrow, trough, secondArrow, thumb, stage->transformer());
    const bool isFirst = firstArrow.contains(point);
    if (wheel->arrows() && (isFirst || secondArrow.contains(point))) {
        m_arrow->press(stage, wheel, isFirst ? ZenScrollBar::FirstArrow : ZenScrollBar::SecondArrow,
                       [this](ZenStage* at, ZenScrollBar* bar) { valueChanged(at, static_cast<ZenThumbWheel*>(bar)); });
        return;
    }
    // Set only for presses beside the arrows, so a drag that began on an arrow does not turn the
    // wheel.
    m_turns = true;
    m_lastPosition = wheel->positionToValue(point, stage->transformer());
}

unsigned long ZenThumbWheelRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (!actor->isSubtypeOf("ZenThumbWheel") || ZenIsOfWheel(event))
        return 0;
    if (event.type == ZenMultiClick)
        return input2d(actor, asPress(event), stage);
    auto* const wheel = static_cast<ZenThumbWheel*>(actor);
    if (event.type == ZenKeyDown)
        return handleKey(wheel, event, stage);
    // This precedes answersTo(), so a press of another button also ends a turn or a held arrow. If
    // the wheel does not outlive the release, it must not be touched again.
    if (event.type == ZenButtonDown) { // of any button
        m_turns = false;
        if (!ZenOutlive(stage, wheel, [this] { m_arrow->release(); }))
            return 1;
    }
    if (!answersTo(event))
        return 0;

    const Zen2dPoint point(event.x, event.y);
    if (event.type == ZenButtonDown) {
        press(wheel, point, stage);
    } else if (event.type == ZenButtonUp) {
        m_turns = false;
        m_arrow->release();
    } else {
        if (!m_turns)
            return 0;
        const long position = wheel->positionToValue(point, stage->transformer());
        // The wheel moves by the distance since the last event: value 350, last position 100 and
        // new position 130 ask for 380. The position is stored even if the value stops at an end,
        // so turning back takes effect at once.
        if (ZenMoveTo(stage, wheel, wheel->value() + position - std::exchange(m_lastPosition, position)))
            valueChanged(stage, wheel);
    }
    return 1;
}
