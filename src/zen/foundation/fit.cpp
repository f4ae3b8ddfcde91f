/*
 * Computes the matrix that carries one box onto another, in the plane by scale and offset and in
 * space by a scale and turn about the box's centre, with a scale of 1 along a side too thin to
 * divide by.
 */
#include "foundation/tiny3d.h"

#include <zen/outline.h>

namespace {

float ratio(unsigned int to, unsigned int from)
{
    return from ? static_cast<float>(to) / static_cast<float>(from) : 1;
}

float ratio(float to, float from)
{
    return std::fabs(from) < kTiny ? 1 : to / from;
}

Zen3dPoint centre(const Zen3dVolume& volume)
{
    return volume.origin + volume.size * 0.5F;
}

} // namespace

Zen2dMatrix ZenCompute2dMatrix(const Zen2dRect& from, const Zen2dRect& to)
{
    const float sx = ratio(to.w, from.w), sy = ratio(to.h, from.h);
    // The near edge must land on its target: with x going from 10 to 50 and a scale of 2, x0 is 50
    // - 2 * 10 = 30.
    const double x0 = to.x - static_cast<double>(sx) * from.x, y0 = to.y - static_cast<double>(sy) * from.y;
    return {sx, 0, 0, sy, static_cast<float>(x0), static_cast<float>(y0)};
}

Zen3dMatrix ZenCompute3dMatrix(const Zen3dVolume& from, const Zen3dVolume& to, const double ax, const double ay,
                               const double az)
{
    Zen3dMatrix matrix;
    matrix.build(centre(from), centre(to) - centre(from), ax, ay, az,
                 {ratio(to.size.x, from.size.x), ratio(to.size.y, from.size.y), ratio(to.size.z, from.size.z)});
    return matrix;
}
