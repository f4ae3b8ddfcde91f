// The curve of a spline path, measured by its length.

#include "foundation/unit3d.h"

#include <zen/spline_path3d.h>

#include <algorithm>
#include <cmath>

namespace {

constexpr int kMostSteps = 32;
constexpr float kTolerance = 1e-6f;

} // namespace

// Each segment is measured on its own: a few samples over a whole long path would miss its bends.
Zen3dCurvePath::Zen3dCurvePath(Zen3dSplinePath* path) :
    m_path(path), m_tmax(std::nextafter(static_cast<float>(path->count() - 2), 0.f)), m_marks{{m_tmin, 0}}
{
    // Marks divide the time range evenly, and each one holds the length from the start of the path
    // up to it. For part 1, std::lerp() returns exactly m_tmax, so the last mark ends the range.
    const unsigned int segments = path->count() - 1;
    for (unsigned int i = 1; i <= segments; ++i) {
        const float part = static_cast<float>(i) / static_cast<float>(segments), t = std::lerp(m_tmin, m_tmax, part);
        m_marks.push_back({t, totalLength() + lengthBetween(m_marks.back().t, t)});
    }
}

Zen3dVector Zen3dCurvePath::timeDerivative(int order, float t)
{
    return static_cast<Zen3dVector>(m_path->splinePoint(order, way(t)));
}

Zen3dVector Zen3dCurvePath::derivative(int order, float s)
{
    // The length s only chooses the place. The derivative is still by time, so its size depends on
    // the speed there.
    return timeDerivative(order, inverseLength(s));
}

Zen3dPoint Zen3dCurvePath::position(float s)
{
    return m_path->splinePoint(way(inverseLength(s)));
}

float Zen3dCurvePath::speed(float t)
{
    return timeDerivative(1, t).length();
}

float Zen3dCurvePath::length(float t)
{
    // The search leaves out the first and the last mark, so next[-1] and next always exist. With
    // marks at times 0, 1 and 2, a time of 1.5 takes the length at 1 and measures only from 1 to
    // 1.5. Times outside the range use the first or last segment.
    const auto isBefore = [](float time, const Mark& mark) { return time < mark.t; };
    const auto next = std::upper_bound(m_marks.begin() + 1, m_marks.end() - 1, t, isBefore);
    return next[-1].length + lengthBetween(next[-1].t, t);
}

// Applies the trapezoidal rule with ever smaller steps, and combines the results so that their errors cancel each
// other.
float Zen3dCurvePath::lengthBetween(float from, float to)
{
    constexpr int rows = 5;
    // With a speed of t * t from 0 to 1, the first value is 0.5. The midpoint adds 0.25, which
    // makes it (0.5 + 0.25) / 2 = 0.375, and the first combination gives (4 * 0.375 - 0.5) / 3 =
    // 1/3, the exact length.
    float step = to - from, row[rows] = {(speed(to) + speed(from)) * step / 2};
    for (int k = 1; k < rows; ++k, step /= 2) {
        float sum = 0;
        for (int j = 0; j < 1 << (k - 1); ++j)
            sum += speed(from + step * (static_cast<float>(j) + 0.5f));
        float before = row[0], power = 4;
        row[0] = (row[0] + step * sum) / 2;
        for (int m = 1; m <= k; ++m, power *= 4) {
            const float better = (power * row[m - 1] - before) / (power - 1);
            before = row[m];
            row[m] = better;
        }
    }
    return row[rows - 1];
}

float Zen3dCurvePath::inverseLength(float s)
{
    // Remembers the last answer, because position() and several derivatives are often wanted at
    // the same s and each search measures many lengths.
    if (s != m_time.s)
        m_time = {s, findTime(s)};
    return m_time.value;
}

// Uses Newton's method, and halves the interval where a step would leave it.
float Zen3dCurvePath::findTime(float s)
{
    if (!(s > 0 && totalLength() > 0)) // also true when a length is NaN
        return m_tmin;
    if (s >= totalLength())
        return m_tmax;
    const auto isBefore = [](float length, const Mark& mark) { return length < mark.length; };
    const auto next = std::upper_bound(m_marks.begin() + 1, m_marks.end() - 1, s, isBefore);
    const Mark start = next[-1];
    // Here start.length <= s < next->length, so the divisor is above 0. The first guess assumes an
    // even speed within the segment.
    float low = start.t, high = next->t, t = std::lerp(low, high, (s - start.length) / (next->length - start.length));
    for (int i = 0; i < kMostSteps; ++i) {
        const float error = lengthBetween(start.t, t) - (s - start.length);
        if (std::fabs(error) < kTolerance)
            break;
        (error > 0 ? high : low) = t;
        const float before = t;
        // The speed is the derivative of the length by time. Where it is 0, the step gives
        // infinity or NaN; the test below is written so that NaN fails it too, and the interval is
        // halved instead.
        t -= error / speed(t);
        if (!(t > low && t < high))
            t = (low + high) / 2;
        if (std::fabs(t - before) < kTolerance * t) // a float can hardly be more exact
            break;
    }
    return t;
}

Zen3dVector Zen3dCurvePath::tangent(float s)
{
    if (s != m_tangent.s)
        m_tangent = {s, ZenUnitVector(derivative(1, s))};
    return m_tangent.value;
}

Zen3dVector Zen3dCurvePath::normal(float s)
{
    if (s != m_normal.s) {
        const Zen3dVector d1 = derivative(1, s), d2 = derivative(2, s);
        // Takes from d2 its part along the path and turns the rest round, so the normal points
        // away from the inside of the bend. For d1 = (2, 0, 0) and d2 = (1, 3, 0), the difference
        // is (0, 12, 0) and the normal (0, -1, 0).
        m_normal = {s, -ZenUnitVector(d2 * d1.dot(d1) - d1 * d1.dot(d2))};
    }
    return m_normal.value;
}

Zen3dVector Zen3dCurvePath::binormal(float s)
{
    if (s != m_binormal.s)
        m_binormal = {s, tangent(s).cross(normal(s))};
    return m_binormal.value;
}

float Zen3dCurvePath::curvature(float s)
{
    const Zen3dVector d1 = derivative(1, s), d2 = derivative(2, s);
    const float cube = std::pow(d1.dot(d1), 1.5f), bend = d1.cross(d2).length();
    if (!(cube > 0))
        return 0;
    // The sign comes from x and y alone: a turn to the left there is negative. For d1 = (1, 0, 0)
    // and d2 = (0, 2, 0) the result is -2.
    return (d1.x * d2.y <= d1.y * d2.x ? bend : -bend) / cube;
}

float Zen3dCurvePath::torsion(float s)
{
    const Zen3dVector across = derivative(1, s).cross(derivative(2, s));
    const float square = across.dot(across);
    // On a straight piece the cross product is 0, and so is the answer, without a division.
    return square > 0 ? across.dot(derivative(3, s)) / square : 0;
}
