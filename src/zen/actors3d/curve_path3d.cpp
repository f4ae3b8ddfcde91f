// The curve of a spline path, measured by its length.

#include <zen/spline_path3d.h>

#include <cmath>

namespace {

constexpr int kMostSteps = 32;
constexpr float kTolerance = 1e-6f;

Zen3dVector normalised(const Zen3dVector& vector)
{
    const float length = vector.length();
    return length > 0 ? vector * (1 / length) : vector;
}

} // namespace

Zen3dCurvePath::Zen3dCurvePath(Zen3dSplinePath* path) :
    m_path(path), m_tmax(std::nextafter(static_cast<float>(path->count() - 2), 0.f)), m_totalLength(length(m_tmax))
{
}

Zen3dVector Zen3dCurvePath::timeDerivative(int order, float t)
{
    return static_cast<Zen3dVector>(m_path->splinePoint(order, way(t)));
}

Zen3dVector Zen3dCurvePath::derivative(int order, float s)
{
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

// By the trapezoidal rule with ever smaller steps, whose errors cancel each other.
float Zen3dCurvePath::length(float t)
{
    constexpr int rows = 5;
    float step = t - m_tmin, row[rows] = {(speed(t) + speed(m_tmin)) * step / 2};
    for (int k = 1; k < rows; ++k, step /= 2) {
        float sum = 0;
        for (int j = 0; j < 1 << (k - 1); ++j)
            sum += speed(m_tmin + step * (static_cast<float>(j) + 0.5f));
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
    if (s != m_time.s)
        m_time = {s, findTime(s)};
    return m_time.value;
}

float Zen3dCurvePath::findTime(float s)
{
    if (m_totalLength == 0 || s <= 0)
        return m_tmin;
    if (s >= m_totalLength)
        return m_tmax;
    const float part = s / m_totalLength;
    float t = (1 - part) * m_tmin + part * m_tmax;
    for (int i = 0; i < kMostSteps && t >= m_tmin && t <= m_tmax; ++i) {
        const float error = length(t) - s;
        if (std::fabs(error) < kTolerance)
            return t;
        t -= error / speed(t);
    }

    float low = m_tmin, high = m_tmax, lowError = -s;
    for (int i = 0; i < kMostSteps; ++i) {
        t = (low + high) / 2;
        const float error = length(t) - s;
        if (std::fabs(error) < kTolerance)
            break;
        if (error * lowError >= 0) {
            low = t;
            lowError = error;
        } else {
            high = t;
        }
    }
    return t;
}

Zen3dVector Zen3dCurvePath::tangent(float s)
{
    if (s != m_tangent.s)
        m_tangent = {s, normalised(derivative(1, s))};
    return m_tangent.value;
}

Zen3dVector Zen3dCurvePath::normal(float s)
{
    if (s != m_normal.s) {
        const Zen3dVector d1 = derivative(1, s), d2 = derivative(2, s);
        m_normal = {s, -normalised(d2 * d1.dot(d1) - d1 * d1.dot(d2))};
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
    return (d1.x * d2.y <= d1.y * d2.x ? bend : -bend) / cube;
}

float Zen3dCurvePath::torsion(float s)
{
    const Zen3dVector across = derivative(1, s).cross(derivative(2, s));
    const float square = across.dot(across);
    return square > 0 ? across.dot(derivative(3, s)) / square : 0;
}
