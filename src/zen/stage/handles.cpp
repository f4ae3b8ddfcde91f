/*
 * Helps to drag the sides of an actor, by finding which sides a window shows where and by
 * computing the box that results.
 */
#include "stage/handles.h"

#include <cstdlib>

ZenPosition ZenSidesShownAt(ZenPosition sides, const Zen2dMatrix* matrix)
{
    Zen2dMatrix back;
    // Without an inverse the sides stay as they are.
    if (!matrix || !matrix->computeInverse(back))
        return sides;
    constexpr int far = 1 << 12; // long enough to turn a direction in whole numbers
    constexpr struct {
        ZenPosition side;
        int x, y;
    } directions[] = {{ZenLeft, -far, 0}, {ZenRight, far, 0}, {ZenTop, 0, -far}, {ZenBottom, 0, far}};
    int shown = ZenNowhere;
    for (const auto& each : directions) {
        if (!(sides & each.side))
            continue;
        Zen2dPoint way(each.x, each.y);
        // Turns the direction without shifting it. If the window mirrors left and right, (-4096,
        // 0) becomes (4096, 0), so ZenLeft yields ZenRight.
        back.deltaApply(way);
        shown |=
            std::abs(way.x) >= std::abs(way.y) ? (way.x < 0 ? ZenLeft : ZenRight) : (way.y < 0 ? ZenTop : ZenBottom);
    }
    return static_cast<ZenPosition>(shown);
}

Zen2dRect ZenDragSides(const Zen2dRect& box, ZenPosition sides, const Zen2dPoint& to)
{
    Zen2dPoint first = box, second(box.right(), box.bottom());
    if (sides & (ZenLeft | ZenRight))
        (sides & ZenLeft ? first : second).x = to.x;
    if (sides & (ZenTop | ZenBottom))
        (sides & ZenTop ? first : second).y = to.y;
    // Puts crossed corners in order: a left side dragged from 0 to 15, past a right side at 10,
    // gives a box from 10 to 15.
    return Zen2dRect(first.x, first.y, 0, 0).extendBy(second);
}
