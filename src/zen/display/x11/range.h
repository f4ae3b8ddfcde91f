#pragma once

#include <zen/canvas.h>

#include <X11/Xlib.h>

#include <vector>

// Only for shapes inside the range below.
inline XPoint ZenToX(const Zen2dPoint& p)
{
    return {static_cast<short>(p.x), static_cast<short>(p.y)};
}
inline XRectangle ZenToX(const Zen2dRect& r)
{
    return {static_cast<short>(r.x), static_cast<short>(r.y), static_cast<unsigned short>(r.w),
            static_cast<unsigned short>(r.h)};
}

// X has 16-bit coordinates, to which it adds the position of the window on the screen. Shapes that are zoomed far in
// reach beyond. This range is always safe and contains all that can be seen of a canvas; what lies outside is cut off.
class ZenXRange {
public:
    explicit ZenXRange(const ZenCanvas& canvas);

    bool holds(const Zen2dPoint& p) const { return kLeast <= p.x && p.x <= m_most && kLeast <= p.y && p.y <= m_most; }
    bool holds(const Zen2dRect& r) const;

    // Cut off what lies outside. False when nothing remains of a segment.
    Zen2dRect cut(const Zen2dRect& rect) const;
    bool cut(Zen2dPoint& from, Zen2dPoint& to) const;
    void cut(std::vector<Zen2dPoint>& polygon) const;

private:
    struct Border;

    static constexpr int kLeast = -16384;

    int m_most;
};
