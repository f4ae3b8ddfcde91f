/*
 * Converts between Cartesian and spherical or homogeneous coordinates, and does the arithmetic of
 * flat rectangles and axis-parallel boxes. These are stored as an origin with sizes, so the
 * methods first work out the far edges. Both edges belong to the shape, so one without size still
 * contains a point.
 */
#include <zen/geometry3d.h>

#include "foundation/angle3d.h"
#include "foundation/mapping3d.h"
#include "foundation/tiny3d.h"

#include <algorithm>
#include <cmath>
#include <numbers>

void Zen3dVector::setSpherical(const double& theta, const double& phi, const float& rho)
{
    // rho is copied before x is written, since it may refer to a member of this vector.
    const double azimuth = ZenToRadians(theta), polar = ZenToRadians(phi), length = rho;
    const float flat = static_cast<float>(std::sin(polar) * length);
    x = flat * static_cast<float>(std::cos(azimuth));
    y = flat * static_cast<float>(std::sin(azimuth));
    z = static_cast<float>(std::cos(polar) * length);
}

void Zen3dVector::getSpherical(double& theta, double& phi, float& rho) const
{
    using std::numbers::pi;

    double azimuth = 0;
    if (std::fabs(x) > kTiny) {
        // atan() covers only -90 to 90 degrees, so the signs choose the quadrant: (-1, -1, 0)
        // gives 45 + 180 = 225, (1, -1, 0) gives -45 + 360 = 315.
        azimuth = std::atan(static_cast<double>(y / x));
        if (x < 0)
            azimuth += pi;
        else if (y < 0)
            azimuth += 2 * pi;
    } else if (std::fabs(y) > kTiny) {
        azimuth = y < 0 ? 1.5 * pi : 0.5 * pi;
    }

    const float whole = length(), flat = std::sqrt(x * x + y * y);
    double polar = whole > kTiny ? std::asin(static_cast<double>(flat / whole)) : 0;
    if (z < 0)
        polar = pi - polar;

    theta = ZenToDegrees(azimuth);
    phi = ZenToDegrees(polar);
    rho = whole;
}

Zen3dPoint Zen4dPoint::to3dPoint() const
{
    // With w = 0 the point lands far away instead of at infinity: x = 2 gives 2 / 1e-6 = 2000000.
    const float divisor = std::fabs(w) < kTiny ? 1e-6f : w;
    return {x / divisor, y / divisor, z / divisor};
}

unsigned long Zen3dRect::contains(const float& px, const float& py) const
{
    return x <= px && px <= x + w && y <= py && py <= y + h;
}

unsigned long Zen3dRect::contains(const Zen3dRect& r) const
{
    return contains(r.x, r.y) && contains(r.x + r.w, r.y + r.h);
}

Zen3dRect& Zen3dRect::extendBy(const float& px, const float& py)
{
    return extendBy(Zen3dRect(px, py, 0, 0));
}

Zen3dRect& Zen3dRect::extendBy(const Zen3dRect& r)
{
    // A rectangle without size counts as a point: (0, 0, 0, 0) extended by (5, 5) is (0, 0, 5, 5).
    const float left = std::min(x, r.x), low = std::min(y, r.y);
    const float right = std::max(x + w, r.x + r.w), high = std::max(y + h, r.y + r.h);
    return *this = Zen3dRect(left, low, right - left, high - low);
}

Zen3dRect& Zen3dRect::intersection(const Zen3dRect& r)
{
    const float left = std::max(x, r.x), low = std::max(y, r.y);
    const float right = std::min(x + w, r.x + r.w), high = std::min(y + h, r.y + r.h);
    // Without overlap the size is 0, not negative: 0 to 10 with 20 to 30 gives x = 20 and w = 0.
    return *this = Zen3dRect(left, low, std::max(right - left, 0.0f), std::max(high - low, 0.0f));
}

Zen3dRect Zen3dRect::square(unsigned long inside) const
{
    // 10 x 4 at (0, 0) gives side 4 at (3, 0) inside, else side 10 at (0, -3).
    const float side = inside ? std::min(w, h) : std::max(w, h);
    return {x + w * 0.5f - side * 0.5f, y + h * 0.5f - side * 0.5f, side, side};
}

unsigned long Zen3dVolume::contains(const Zen3dPoint& p) const
{
    const Zen3dPoint far = corner();
    return origin.x <= p.x && p.x <= far.x && origin.y <= p.y && p.y <= far.y && origin.z <= p.z && p.z <= far.z;
}

unsigned long Zen3dVolume::contains(const Zen3dVolume& v) const
{
    return contains(v.origin) && contains(v.corner()); // these two corners have all coordinates of the others
}

void Zen3dVolume::getVertex(Zen3dPoint* corners, const Zen3dMatrix& matrix) const
{
    // The caller provides room for 8 points. Entries i and i + 4 differ only in z before the
    // mapping.
    const Zen3dPoint a = origin, b = corner();
    const Zen3dPoint own[8] = {{a.x, a.y, a.z}, {a.x, b.y, a.z}, {b.x, b.y, a.z}, {b.x, a.y, a.z},
                               {a.x, a.y, b.z}, {a.x, b.y, b.z}, {b.x, b.y, b.z}, {b.x, a.y, b.z}};
    ZenMapPoints(matrix, own, corners, 8);
}
