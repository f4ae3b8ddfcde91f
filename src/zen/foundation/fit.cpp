#include <zen/outline.h>

namespace {

float ratio(unsigned int to, unsigned int from)
{
    return from ? static_cast<float>(to) / static_cast<float>(from) : 1;
}

} // namespace

Zen2dMatrix ZenCompute2dMatrix(const Zen2dRect& from, const Zen2dRect& to)
{
    const float sx = ratio(to.w, from.w), sy = ratio(to.h, from.h);
    const double x0 = to.x - static_cast<double>(sx) * from.x, y0 = to.y - static_cast<double>(sy) * from.y;
    return {sx, 0, 0, sy, static_cast<float>(x0), static_cast<float>(y0)};
}
