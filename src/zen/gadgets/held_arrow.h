#pragma once

#include "stage/outlive.h"

#include <zen/event.h>
#include <zen/scroll_bar.h>
#include <zen/stage.h>
#include <zen/watch.h>

#include <functional>

class ZenTimer;

// The arrow of a bar while a button holds it down: it looks pressed, and steps again and again, ever faster. It ends
// when the button is up, also if nobody hears of that, and with the bar or its stage.
class ZenHeldArrow {
public:
    using Changed = std::function<void(ZenStage*, ZenScrollBar*)>; // may delete all of them

    ~ZenHeldArrow() { release(); }

    void press(ZenStage* stage, ZenScrollBar* bar, ZenScrollBar::Part arrow, Changed changed); // and steps once
    void release();

private:
    class Repeat;

    ZenWatch<ZenTimer> m_repeat; // which a closing director deletes
    bool m_isHeld = false;
};

// A release may go to another window, as when a callback opens a dialog.
bool ZenIsHeld(const ZenDirector* director, unsigned short button);

template<class Gadget, class Value>
bool ZenMoveTo(ZenStage* stage, Gadget* gadget, Value value)
{
    return ZenOutlive(stage, gadget, [&] { gadget->setValue(value); });
}

// Where an arrow key moves a value: -1, 1 or, if it is not one for this orientation, 0.
int ZenKeyStep(const ZenEvent& event, ZenPosition orientation);
