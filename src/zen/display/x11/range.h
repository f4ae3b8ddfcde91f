#pragma once

#include <zen/canvas.h>

#include <X11/Xlib.h>

#include <vector>

// For what lies inside the range below.
inline XPoint ZenToX(const Zen2dPoint& p)
{
    return {static_cast<short>(p.x), static_cast<short>(p.y)};
}
inline XRectangle ZenToX(const Zen2dRect& r)
{
    return {static_cast<short>(r.x), static_cast<short>(r.y), static_cast<unsigned short>(r.w),
            static_cast<unsigned short>(r.h)};
}

// X has 16-bit coordinates, and adds to them the place of the window on the screen. What is zoomed far in goes beyond.
// This range can always be passed on, and holds whatever can be seen of a canvas: the rest is cut off.
class ZenXRange {
public:
    explicit ZenXRange(const ZenCanvas& canvas);

    bool holds(const Zen2dPoint& p) const { return kLeast <= p.x && p.x <= m_most && kLeast <= p.y && p.y <= m_most; }
    bool holds(const Zen2dRect& r) const;

    // Keep what lies inside. Of a segment that may be nothing: false.
    Zen2dRect cut(const Zen2dRect& rect) const;
    bool cut(Zen2dPoint& from, Zen2dPoint& to) const;
    void cut(std::vector<Zen2dPoint>& polygon) const;

private:
    struct Border;

    static constexpr int kLeast = -16384;

    int m_most;
};
