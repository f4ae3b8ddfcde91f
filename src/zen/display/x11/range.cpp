/*
 * Cuts shapes to a square range of coordinates that fit the 16 bits of X. Rectangles are clamped
 * edge by edge, while segments and polygons pass the four borders in turn, each border working on
 * what the one before has left.
 */
#include "display/x11/range.h"

#include <zen/rounding.h>

#include <array>
#include <limits>

// One of the four borders of the range.
struct ZenXRange::Border {
    int Zen2dPoint::*across;
    int Zen2dPoint::*along;
    int position;
    bool isLeast;

    bool holds(const Zen2dPoint& p) const { return isLeast ? p.*across >= position : p.*across <= position; }

    // Only for points on different sides of the border, or the divisor may be zero. From (0, 0) to
    // (32766, 100), the border x = 16383 is crossed halfway, at y = 50.
    Zen2dPoint crossedBy(const Zen2dPoint& a, const Zen2dPoint& b) const
    {
        const double fraction = (position - double(a.*across)) / (double(b.*across) - a.*across);
        Zen2dPoint crossing;
        crossing.*across = position;
        crossing.*along = ZenRound(a.*along + fraction * (double(b.*along) - a.*along));
        return crossing;
    }

    static std::array<Border, 4> all(int most)
    {
        return {{{&Zen2dPoint::x, &Zen2dPoint::y, kLeast, true},
                 {&Zen2dPoint::x, &Zen2dPoint::y, most, false},
                 {&Zen2dPoint::y, &Zen2dPoint::x, kLeast, true},
                 {&Zen2dPoint::y, &Zen2dPoint::x, most, false}}};
    }
};

// No screen is wider than half of what X can count, so this range is enough for windows. Larger canvases are bitmaps.
ZenXRange::ZenXRange(const ZenCanvas& canvas) :
    m_most(static_cast<int>(std::clamp<unsigned long>(2 * std::max(canvas.width(), canvas.height()), 16383,
                                                      std::numeric_limits<short>::max())))
{
}

bool ZenXRange::holds(const Zen2dRect& r) const
{
    // The corner is tested first, so the differences cannot be negative, and no sum can overflow.
    return holds(static_cast<const Zen2dPoint&>(r)) && r.w <= static_cast<unsigned int>(m_most - r.x) &&
           r.h <= static_cast<unsigned int>(m_most - r.y);
}

Zen2dRect ZenXRange::cut(const Zen2dRect& rect) const
{
    if (holds(rect))
        return rect;
    const auto within = [this](long long position) {
        return static_cast<int>(std::clamp<long long>(position, kLeast, m_most));
    };
    const int left = within(rect.x), top = within(rect.y);
    // The far edges are summed in 64 bits. With x = -20000 and w = 30000, left is -16384 and the
    // width 26384. A rectangle wholly outside ends with no width or height.
    return Zen2dRect(left, top, within(0ll + rect.x + rect.w) - left, within(0ll + rect.y + rect.h) - top);
}

bool ZenXRange::cut(Zen2dPoint& from, Zen2dPoint& to) const
{
    for (const Border& border : Border::all(m_most)) {
        const bool hasFrom = border.holds(from), hasTo = border.holds(to);
        // May also happen at a later border, for a segment that passes a corner outside; its ends
        // may have been moved by then.
        if (!hasFrom && !hasTo)
            return false;
        if (!hasFrom)
            from = border.crossedBy(from, to);
        else if (!hasTo)
            to = border.crossedBy(from, to);
    }
    return true;
}

void ZenXRange::cut(std::vector<Zen2dPoint>& polygon) const
{
    std::vector<Zen2dPoint> kept;
    for (const Border& border : Border::all(m_most)) {
        kept.clear();
        for (std::size_t i = 0; i < polygon.size(); ++i) {
            // The point before the first is the last, which closes the polygon.
            const Zen2dPoint& from = polygon[i ? i - 1 : polygon.size() - 1];
            const Zen2dPoint& to = polygon[i];
            // The crossing goes in before the point itself, to keep the order of the outline.
            if (border.holds(from) != border.holds(to))
                kept.push_back(border.crossedBy(from, to));
            if (border.holds(to))
                kept.push_back(to);
        }
        polygon.swap(kept);
    }
}
