#pragma once

#include <zen/geometry2d.h>
#include <zen/rounding.h>

// Bars and sliders are computed as if they lay, and turned for those that stand. Turning twice gives the same again.
class ZenLengthwise {
public:
    explicit ZenLengthwise(bool vertical) : m_vertical(vertical) {}

    Zen2dRect operator()(const Zen2dRect& r) const { return m_vertical ? Zen2dRect(r.y, r.x, r.h, r.w) : r; }
    Zen2dPoint operator()(const Zen2dPoint& p) const { return m_vertical ? Zen2dPoint(p.y, p.x) : p; }

private:
    bool m_vertical;
};

// The value that stands at this distance from the start of a length, which begins with min and ends with max.
inline long ZenValueAt(long distance, long length, long min, long max)
{
    if (length <= 0)
        return min;
    const float share = static_cast<float>(distance) / static_cast<float>(length);
    return ZenTruncate(share * static_cast<float>(max - min) + static_cast<float>(min));
}

// A side less its two bevels, or whatever else takes room at both ends.
inline unsigned int ZenWithout(unsigned int side, long ends)
{
    return side > 2 * ends ? static_cast<unsigned int>(side - 2 * ends) : 0;
}
