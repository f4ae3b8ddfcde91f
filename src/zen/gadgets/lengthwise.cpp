/*
 * Maps an arrow key to a signed step along one axis, and applies such a step to a scroll bar in
 * pages.
 */
#include "gadgets/lengthwise.h"

#include <zen/scroll_bar.h>
#include <zen/stage.h>

int ZenKeyStep(const ZenEvent& event, ZenPosition orientation)
{
    const bool vertical = orientation == ZenVertical, horizontal = orientation == ZenHorizontal;
    switch (event.code) {
    case ZenKeyUpArrow:
        return vertical ? -1 : 0;
    case ZenKeyDownArrow:
        return vertical ? 1 : 0;
    case ZenKeyLeftArrow:
        return horizontal ? -1 : 0;
    case ZenKeyRightArrow:
        return horizontal ? 1 : 0;
    default:
        return 0;
    }
}

bool ZenMoveByKey(ZenStage* stage, ZenScrollBar* bar, int step)
{
    const long before = bar->value();
    // The value may be read again only after ZenMoveTo() has confirmed that the bar still exists.
    return step && ZenMoveTo(stage, bar, before + step * bar->pageIncrement()) && bar->value() != before;
}
