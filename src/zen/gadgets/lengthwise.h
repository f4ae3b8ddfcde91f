#pragma once

#include "stage/outlive.h"

#include <zen/event.h>
#include <zen/geometry2d.h>
#include <zen/rounding.h>

class ZenScrollBar;

// Bars and sliders are computed as if they were horizontal. For vertical ones, this class exchanges x and y; doing so
// twice gives the original again.
class ZenLengthwise {
public:
    explicit ZenLengthwise(bool vertical) : m_vertical(vertical) {}

    Zen2dRect operator()(const Zen2dRect& r) const { return m_vertical ? Zen2dRect(r.y, r.x, r.h, r.w) : r; }
    Zen2dPoint operator()(const Zen2dPoint& p) const { return m_vertical ? Zen2dPoint(p.y, p.x) : p; }

private:
    bool m_vertical;
};

// The value at a distance from the start of a scale, which runs from `min` to `max` over this length.
inline long ZenValueAt(long distance, long length, long min, long max)
{
    if (length <= 0)
        return min;
    const float share = static_cast<float>(distance) / static_cast<float>(length);
    return ZenTruncate(share * static_cast<float>(max - min) + static_cast<float>(min));
}

// The length that remains of a side after taking `ends`, for example a bevel, away from both ends.
inline unsigned int ZenWithout(unsigned int side, long ends)
{
    return side > 2 * ends ? static_cast<unsigned int>(side - 2 * ends) : 0;
}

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
