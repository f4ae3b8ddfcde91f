/*
 * Places points around a middle, in the plane at right angles to the chosen axis.
 */
#pragma once

#include <zen/scene.h>

#include <array>
#include <cmath>
#include <numbers>

// The points of a circle around an axis. The last point equals the first.
using ZenCircle = std::array<Zen3dPoint, 25>;

inline ZenCircle ZenCircleAbout(ZenPosition axis, const Zen3dPoint& c, float radius)
{
    ZenCircle circle;
    for (std::size_t i = 0; i < circle.size(); ++i) {
        // The 25 points make 24 steps of 15 degrees, so i = 6 lies at 90.
        const double angle = 2 * std::numbers::pi * static_cast<double>(i) / (circle.size() - 1);
        const auto u = static_cast<float>(std::cos(angle)) * radius, v = static_cast<float>(std::sin(angle)) * radius;
        circle[i] = c + (axis == ZenAboutX   ? Zen3dVector(0, u, v)
                         : axis == ZenAboutY ? Zen3dVector(v, 0, u)
                                             : Zen3dVector(u, v, 0));
    }
    return circle;
}
