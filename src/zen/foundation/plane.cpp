/*
 * Builds planes with a normal of length 1 and tells on which side of them points and segments lie.
 * valueAt() yields the signed distance of a point, and SideOfValue() counts distances within kTiny
 * as on the plane. The side tests and lineIntersection() share both, so they agree about which
 * points touch.
 */
#include <zen/geometry3d.h>

#include "foundation/tiny3d.h"

#include <cmath>

namespace {

ZenPlaneSide SideOfValue(const float& value)
{
    return value < -kTiny ? ZenNegativeSide : value > kTiny ? ZenPositiveSide : ZenOnPlane;
}

float valueAt(const Zen3dPlane& plane, const Zen3dPoint& p)
{
    return plane.normal.dot(Zen3dVector(p)) + plane.d;
}

} // namespace

Zen3dPlane::Zen3dPlane(const Zen3dVector& normal, float d) : normal(normal), d(d)
{
    const float length = normal.length();
    if (length == 0)
        return;
    this->normal = normal * (1 / length);
    // d shrinks with the normal, so the plane stays in place: (0, 0, 2) with -4 becomes (0, 0, 1)
    // with -2.
    this->d = d / length;
}

void Zen3dPlane::build(const Zen3dPoint& p1, const Zen3dPoint& p2, const Zen3dPoint& p3)
{
    normal = (p2 - p1).cross(p3 - p1);
    const float length = normal.length();
    if (length != 0)
        normal = normal * (1 / length);
    d = -p1.x * normal.x - p1.y * normal.y - p1.z * normal.z;
}

unsigned long Zen3dPlane::whichSide(const Zen3dPoint& p) const
{
    return SideOfValue(valueAt(*this, p));
}

unsigned long Zen3dPlane::whichSide(const Zen3dPoint& p, const Zen3dPoint& q) const
{
    const unsigned long from = whichSide(p), to = whichSide(q);
    if (from == to || to == ZenOnPlane)
        return from;
    if (from == ZenOnPlane)
        return to;
    return from == ZenPositiveSide ? ZenPositiveToNegative : ZenNegativeToPositive;
}

unsigned long Zen3dPlane::lineIntersection(Zen3dPoint& out, const Zen3dPoint& p, const Zen3dPoint& q) const
{
    const float value = valueAt(*this, p);
    const unsigned long from = SideOfValue(value), to = whichSide(q);
    // `out` is left unchanged whenever the result is ZenOnPlane.
    if (from == ZenOnPlane || from == to)
        return ZenOnPlane;
    if (to == ZenOnPlane) {
        out = q;
        return from;
    }
    const Zen3dVector path = q - p;
    const float slope = normal.dot(path);
    if (std::fabs(slope) < kTiny)
        return ZenOnPlane;
    // With a value of 3 at p and -1 at q, the slope is -4 and the point lies 3/4 along the path.
    out = p + path * (-value / slope);
    return from;
}
