/*
 * Computes the three points of an arrow head on a segment: the tip, then the two corners of the
 * foot. The fraction tells how far along the segment the tip lies. Segments parallel to an axis
 * are handled with Reach, others with a unit direction. The size comes from two globals that
 * ZenSetArrowDelta() changes for later calls.
 */
#include <zen/outline.h>

int Zenarrow_deltax = 8;
int Zenarrow_deltay = 4;

namespace {

int moved(int start, double distance)
{
    return ZenRound(start + std::round(distance));
}

// For a segment parallel to an axis: the distances from its start to the tip and to the foot of the arrow head.
struct Reach {
    // The length is signed, and the foot lies on the side of the start: with fraction 1, 100 gives
    // 100 and 92, and -100 gives -100 and -92.
    Reach(double length, float fraction) :
        tip(static_cast<float>(length) * fraction),
        foot(static_cast<float>(length < 0 ? length + Zenarrow_deltax : length - Zenarrow_deltax) * fraction)
    {
    }

    float tip, foot;
};

} // namespace

void ZenSetArrowDelta(unsigned long length, unsigned long halfWidth)
{
    Zenarrow_deltax = static_cast<int>(length);
    Zenarrow_deltay = static_cast<int>(halfWidth);
}

void ZenComputeArrow(const Zen2dPoint& from, const Zen2dPoint& to, float fraction, Zen2dPoint* head)
{
    const double dx = static_cast<double>(to.x) - from.x, dy = static_cast<double>(to.y) - from.y;
    const int halfWidth = Zenarrow_deltay;
    const auto [x, y] = from; // a copy: `from` may lie in `head`
    // A segment without length also ends up here, so the last branch does not divide by zero.
    if (dy == 0) {
        const Reach reach(dx, fraction);
        const int foot = moved(x, reach.foot);
        head[0] = {moved(x, reach.tip), y};
        head[1] = {foot, moved(y, -halfWidth)};
        head[2] = {foot, moved(y, halfWidth)};
    } else if (dx == 0) {
        const Reach reach(dy, fraction);
        const int foot = moved(y, reach.foot);
        head[0] = {x, moved(y, reach.tip)};
        head[1] = {moved(x, halfWidth), foot};
        head[2] = {moved(x, -halfWidth), foot};
    } else {
        const float length = static_cast<float>(std::hypot(dx, dy));
        const float ux = static_cast<float>(dx) / length, uy = static_cast<float>(dy) / length;
        const double footX = x + static_cast<double>((length - Zenarrow_deltax) * ux * fraction);
        const double footY = y + static_cast<double>((length - Zenarrow_deltax) * uy * fraction);
        // Swapping the direction's parts gives the way across. From (0, 0) to (30, 40) with
        // fraction 1 and the initial size, the foot is (25.2, 33.6), the way across (3, 2) and the
        // corners (22, 36) and (28, 32).
        const int acrossX = ZenRound(halfWidth * uy), acrossY = ZenRound(halfWidth * ux);
        head[0] = {moved(x, length * ux * fraction), moved(y, length * uy * fraction)};
        head[1] = {ZenRound(footX - acrossX), ZenRound(footY + acrossY)};
        head[2] = {ZenRound(footX + acrossX), ZenRound(footY - acrossY)};
    }
}
