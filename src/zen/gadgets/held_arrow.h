#pragma once

#include <zen/scroll_bar.h>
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
