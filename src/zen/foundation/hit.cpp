#include "foundation/side.h"

#include <zen/outline.h>

namespace {

float lineTolerance = 8;

// The tolerance widens the box around the segment by its full value, but the line only by its square root.
bool isOnSegment(const Zen2dPoint& p, const Zen2dPoint& a, const Zen2dPoint& b, float tolerance)
{
    const long long reach = ZenTruncate(tolerance);
    if (p.x < std::min(a.x, b.x) - reach || p.x > std::max(a.x, b.x) + reach || p.y < std::min(a.y, b.y) - reach ||
        p.y > std::max(a.y, b.y) + reach)
        return false;
    const double dx = static_cast<double>(b.x) - a.x, dy = static_cast<double>(b.y) - a.y;
    const double side = static_cast<double>(ZenSideOfLine(p, a, b));
    return side * side <= tolerance * (dx * dx + dy * dy);
}

} // namespace

void ZenSetDeltaLine(float tolerance)
{
    lineTolerance = tolerance;
}

float ZenGetDeltaLine()
{
    return lineTolerance;
}

unsigned long ZenPointInLine(const Zen2dPoint& p, const Zen2dPoint& a, const Zen2dPoint& b)
{
    return isOnSegment(p, a, b, lineTolerance);
}

int ZenPointInPolyline(const Zen2dPoint& p, unsigned int n, Zen2dPoint* points)
{
    for (unsigned int i = 1; i < n; ++i)
        if (isOnSegment(p, points[i - 1], points[i], lineTolerance))
            return static_cast<int>(i - 1);
    return -1;
}

// The upper end belongs to an edge and the lower end does not, so that a ray through a corner meets one edge only.
unsigned long ZenIntersectHorizontal(const Zen2dPoint& p, const Zen2dPoint& a, const Zen2dPoint& b)
{
    if (b.y <= a.y)
        return b.y <= p.y && p.y < a.y && ZenSideOfLine(p, a, b) > 0;
    return a.y <= p.y && p.y < b.y && ZenSideOfLine(p, a, b) <= 0;
}

int ZenPointInPolygon(const Zen2dPoint& p, unsigned int n, Zen2dPoint* points)
{
    bool inside = false;
    for (unsigned int i = 0; i < n; ++i) {
        const Zen2dPoint &a = points[i ? i - 1 : n - 1], &b = points[i]; // begins with the closing edge
        if (p.y < std::min(a.y, b.y) || p.y > std::max(a.y, b.y))
            continue;
        if (isOnSegment(p, a, b, 0))
            return static_cast<int>(i);
        inside ^= ZenIntersectHorizontal(p, a, b) != 0;
    }
    return inside ? static_cast<int>(n) : -1;
}

int ZenPointInBezier(const Zen2dPoint& p, unsigned int n, Zen2dPoint* control)
{
    if (n < 3)
        return ZenPointInPolyline(p, n, control);
    unsigned int count;
    Zen2dPoint* points = ZenCreateOpenBezier(n, control, count);
    return ZenPointInPolyline(p, count, points);
}

int ZenPointInFilledBezier(const Zen2dPoint& p, unsigned int n, Zen2dPoint* control)
{
    if (n < 3)
        return ZenPointInPolygon(p, n, control);
    unsigned int count;
    Zen2dPoint* points = ZenCreateClosedBezier(n, control, count);
    return ZenPointInPolygon(p, count, points);
}
