#pragma once

#include "stage/outlive.h"

#include <zen/event.h>
#include <zen/scroll_bar.h>
#include <zen/stage.h>
#include <zen/watch.h>

#include <functional>

class ZenTimer;

// The arrow of a scroll bar while a mouse button holds it down. The arrow looks pressed and moves the thumb again and
// again, ever faster, until the button is released or the bar or its stage is deleted.
class ZenHeldArrow {
public:
    using Changed = std::function<void(ZenStage*, ZenScrollBar*)>; // may delete the stage and the bar

    ~ZenHeldArrow() { release(); }

    // Also moves the thumb once.
    void press(ZenStage* stage, ZenScrollBar* bar, ZenScrollBar::Part arrow, Changed changed);
    void release();

private:
    class Repeat;

    ZenWatch<ZenTimer> m_repeat; // a closing director deletes the timer
    bool m_isHeld = false;
};

template<class Gadget, class Value>
bool ZenMoveTo(ZenStage* stage, Gadget* gadget, Value value)
{
    return ZenOutlive(stage, gadget, [&] { gadget->setValue(value); });
}

// The direction in which an arrow key moves a value: -1 or 1, or 0 for a key that does not fit the orientation.
int ZenKeyStep(const ZenEvent& event, ZenPosition orientation);

// Moves the value of a bar by `step` pages. Returns whether the value has changed, and the bar and its stage still
// exist.
bool ZenMoveByKey(ZenStage* stage, ZenScrollBar* bar, int step);
