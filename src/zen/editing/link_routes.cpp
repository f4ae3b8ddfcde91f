/*
 * Computes where links run between two boxes: straight, with one bend, or with two bends and an
 * arrow head. Symmetry keeps the number of cases small. ZenBentRoute may exchange the boxes and
 * reverse the result, and ZenTwiceBentRoute may exchange x and y, so that leaveSideways handles
 * just the routes that start and end horizontally.
 */
#include "editing/link_routes.h"
#include "foundation/place.h"

#include <zen/outline.h>
#include <zen/scratch.h>

#include <cstdlib>
#include <utility>

namespace {

// The middles of the sides of a box.
Zen2dPoint leftOf(const Zen2dRect& box)
{
    return {box.x, ZenCentreOf(box).y};
}

Zen2dPoint rightOf(const Zen2dRect& box)
{
    return {box.right(), ZenCentreOf(box).y};
}

Zen2dPoint topOf(const Zen2dRect& box)
{
    return {ZenCentreOf(box).x, box.y};
}

Zen2dPoint bottomOf(const Zen2dRect& box)
{
    return {ZenCentreOf(box).x, box.bottom()};
}

// Boxes that merely touch do not overlap: with a from 0 to 10 and b from 10 to 20, the first
// comparison is 10 < 10.
bool overlapAcross(const Zen2dRect& a, const Zen2dRect& b)
{
    return b.x < a.right() && a.x < b.right();
}

bool overlapDown(const Zen2dRect& a, const Zen2dRect& b)
{
    return b.y < a.bottom() && a.y < b.bottom();
}

Zen2dPoint* leaveSideways(const Zen2dRect& from, const Zen2dRect& to)
{
    Zen2dPoint* const points = ZenAllocLinkPoints(7);
    const bool isToTheRight = to.x >= from.right() && !overlapDown(from, to);
    const Zen2dPoint start = isToTheRight ? rightOf(from) : leftOf(from);
    const Zen2dPoint end = isToTheRight ? leftOf(to) : rightOf(to);
    // The bends lie halfway: ends at x 10 and 50 put both at 30. The sum is formed as a long
    // before it is halved.
    const int middle = static_cast<int>((0l + start.x + end.x) / 2);
    points[0] = start;
    points[1] = {middle, start.y};
    points[2] = {middle, end.y};
    points[3] = end;

    // The tip of the head is at the end of the route. For a route to the left the length is
    // negative, which puts the other two corners to the right of the tip.
    const long length = end.x >= start.x ? Zenarrow_deltax : -Zenarrow_deltax;
    const long halfWidth = end.x >= start.x ? Zenarrow_deltay : -Zenarrow_deltay;
    points[4] = ZenPlace(end.x - length, end.y - halfWidth);
    points[5] = ZenPlace(end.x - length, end.y + halfWidth);
    points[6] = end;
    return points;
}

Zen2dRect turned(const Zen2dRect& rect) // across becomes down
{
    return {rect.y, rect.x, rect.h, rect.w};
}

} // namespace

// Joins the middles of the two sides that face each other, or the centres of boxes that overlap.
Zen2dPoint* ZenStraightRoute(const Zen2dRect& from, const Zen2dRect& to)
{
    Zen2dPoint* const points = ZenAllocLinkPoints(2);
    Zen2dPoint &start = points[0], &end = points[1];
    // Both points start at the centres, and a case below moves one coordinate of each, so the line
    // may be slanted. From a box at (0, 0) to one at (30, 20), both 10 by 10, it runs from (10, 5)
    // to (30, 25).
    start = ZenCentreOf(from);
    end = ZenCentreOf(to);
    if (to.x >= from.right()) {
        start.x = from.right();
        end.x = to.x;
    } else if (from.x >= to.right()) {
        start.x = from.x;
        end.x = to.right();
    } else if (from.y >= end.y) {
        start.y = from.y;
        end.y = to.bottom();
    } else if (to.y >= from.bottom()) {
        start.y = from.bottom();
        end.y = to.y;
    }
    return points;
}

// Computes the route from the left box to the right box, and reverses it for a link in the other direction.
Zen2dPoint* ZenBentRoute(const Zen2dRect& from, const Zen2dRect& to, bool vertical)
{
    const bool isBackwards = to.x < from.right() || overlapDown(from, to);
    const Zen2dRect &left = isBackwards ? to : from, &right = isBackwards ? from : to;
    const bool isUpwards = right.y < left.bottom();

    Zen2dPoint* const points = ZenAllocLinkPoints(3);
    // With a left box at (0, 0) of 10 by 10 and a right box at (30, 40) of 20 by 20, the vertical
    // route goes from (5, 10) down to (5, 50) and across to (30, 50).
    if (vertical) {
        points[0] = isUpwards ? topOf(left) : bottomOf(left);
        points[2] = leftOf(right);
        points[1] = {points[0].x, points[2].y};
    } else {
        points[0] = rightOf(left);
        points[2] = isUpwards ? bottomOf(right) : topOf(right);
        points[1] = {points[2].x, points[0].y};
    }
    if (isBackwards)
        std::swap(points[0], points[2]);
    return points;
}

bool ZenAreInLine(const Zen2dRect& from, const Zen2dRect& to)
{
    const Zen2dPoint start = ZenCentreOf(from), end = ZenCentreOf(to);
    // The centres are compared too, because two boxes without width at the same x do not count as
    // overlapping.
    return overlapAcross(from, to) || overlapDown(from, to) || start.x == end.x || start.y == end.y;
}

// The part between the two bends runs along the longer distance.
Zen2dPoint* ZenTwiceBentRoute(const Zen2dRect& from, const Zen2dRect& to)
{
    const Zen2dPoint start = ZenCentreOf(from), end = ZenCentreOf(to);
    if (std::llabs(0ll + start.y - end.y) >= std::llabs(0ll + start.x - end.x))
        return leaveSideways(from, to);
    // The boxes are turned, routed sideways and turned back. All seven points must be exchanged,
    // since the last three are the arrow head.
    Zen2dPoint* const points = leaveSideways(turned(from), turned(to));
    for (int i = 0; i < 7; ++i)
        std::swap(points[i].x, points[i].y);
    return points;
}
