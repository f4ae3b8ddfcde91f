/*
 * Tests whether a point lies on an elliptical arc or in its sector, and computes the arc's
 * bounding box. The three functions build an Arc, which brings the angles into a common form and
 * answers questions about them. Angles are in degrees and grow counterclockwise from the right,
 * while y grows downwards.
 */
#include "foundation/side.h"

#include <zen/outline.h>

#include <numbers>

namespace {

constexpr double kTurn = 360;

double withinOneTurn(double degrees)
{
    // fmod keeps the sign, so -30 stays -30 and becomes 330 below.
    const double rest = std::fmod(degrees, kTurn);
    const double positive = rest < 0 ? rest + kTurn : rest;
    return positive < kTurn ? positive : 0; // a tiny negative rest plus a turn is rounded to a whole turn
}

// Angles may come from files.
float finiteOrZero(float degrees)
{
    return std::isfinite(degrees) ? degrees : 0;
}

class Arc {
public:
    // The radii are whole numbers, rounded down: a width of 11 gives 5.
    Arc(const Zen2dRect& ellipse, float first, float last) : m_rx(ellipse.w / 2), m_ry(ellipse.h / 2)
    {
        const Zen2dRect quarter(ellipse.x, ellipse.y, m_rx, m_ry);
        m_centre = {quarter.right(), quarter.bottom()};

        first = finiteOrZero(first);
        last = finiteOrZero(last);
        m_from = withinOneTurn(first);
        // The end moves by the same whole turns as the start, so it may exceed 360: from -30 to 45
        // becomes 330 to 405.
        m_to = last - (first - m_from);
        m_extent = last - first;
    }

    double dx(const Zen2dPoint& p) const { return static_cast<double>(p.x) - m_centre.x; } // from the centre
    double dy(const Zen2dPoint& p) const { return static_cast<double>(p.y) - m_centre.y; }
    unsigned int rx() const { return m_rx; }
    unsigned int ry() const { return m_ry; }
    Zen2dPoint start() const { return at(m_from); }
    Zen2dPoint end() const { return at(m_to); }

    bool passes(double degrees) const // `degrees` lies within the first turn
    {
        // The second test is for an arc that runs on into the next turn: with 330 to 480, 90 is
        // passed because 480 exceeds 450.
        return (m_from <= degrees && degrees <= m_to) || m_to > degrees + kTurn;
    }

    // Whether the line from the centre through p meets the arc. The end of the arc is not part of it.
    bool spans(const Zen2dPoint& p) const
    {
        // After a full turn, start and end coincide, and their sides would tell nothing.
        if (m_extent >= kTurn)
            return true;
        const bool pastStart = ZenSideOfLine(p, m_centre, start()) >= 0;
        const bool pastEnd = ZenSideOfLine(p, m_centre, end()) >= 0;
        // Less than half a turn is where both conditions overlap. A longer arc needs just one:
        // from 0 to 270, a point at 225 is not past the start, but it is before the end.
        return m_extent >= kTurn / 2 ? pastStart || !pastEnd : pastStart && !pastEnd;
    }

private:
    Zen2dPoint at(double degrees) const
    {
        const double angle = withinOneTurn(degrees) * std::numbers::pi / 180;
        const long long dx = ZenTruncate(std::cos(angle) * m_rx), dy = ZenTruncate(std::sin(angle) * m_ry);
        // The sine is subtracted because y grows downwards.
        return {static_cast<int>(m_centre.x + dx), static_cast<int>(m_centre.y - dy)};
    }

    unsigned int m_rx, m_ry;
    Zen2dPoint m_centre;
    double m_from, m_to; // m_from lies within the first turn
    float m_extent;
};

} // namespace

unsigned long ZenPointInArc(const Zen2dPoint& p, const Zen2dRect& ellipse, float from, float to)
{
    if (!ellipse.contains(p) || ellipse.h == 0)
        return 0;
    const Arc arc(ellipse, from, to);
    if (arc.ry() > 0) { // without a height, the outline fills the rectangle
        // With radii 20 and 10, a point 10 above the centre is stretched to a distance of 20,
        // which matches the horizontal radius.
        const double distance = std::hypot(arc.dx(p), arc.dy(p) * arc.rx() / arc.ry()); // stretched to a circle
        if (std::fabs(distance - arc.rx()) > ZenGetDeltaLine())
            return 0;
    }
    return arc.spans(p);
}

unsigned long ZenPointInFilledArc(const Zen2dPoint& p, const Zen2dRect& ellipse, float from, float to, ZenArcMode)
{
    if (!ellipse.contains(p) || ellipse.h == 0)
        return 0;
    const Arc arc(ellipse, from, to);
    const double dx = arc.dx(p), dy = arc.dy(p);
    // The tolerance widens the ellipse, but the rectangle test above still limits it.
    const float rx = arc.rx() + ZenGetDeltaLine(), ry = arc.ry() + ZenGetDeltaLine();
    const double a = std::trunc(rx * rx), b = std::trunc(ry * ry);
    // The ellipse equation is multiplied by both squares, so a zero radius causes no division.
    return b * dx * dx + a * dy * dy <= a * b && arc.spans(p);
}

void ZenComputeArcBBox(const Zen2dRect& ellipse, float from, float to, Zen2dRect& box)
{
    const Arc arc(ellipse, from, to);
    const Zen2dPoint start = arc.start(), end = arc.end();
    // Where the arc passes an extreme point, the ellipse sets that side; elsewhere, the ends do.
    // In a 20 by 20 ellipse at the origin, 0 to 90 gives left 10, top 0, right 20 and bottom 10.
    const int left = arc.passes(180) ? ellipse.x : std::min(start.x, end.x);
    const int top = arc.passes(90) ? ellipse.y : std::min(start.y, end.y);
    const int right = arc.passes(360) ? ellipse.right() : std::max(start.x, end.x);
    const int bottom = arc.passes(270) ? ellipse.bottom() : std::max(start.y, end.y);
    // Unsigned subtraction also holds a width that is too large for an int.
    const unsigned int w = static_cast<unsigned int>(right) - left, h = static_cast<unsigned int>(bottom) - top;
    box = Zen2dRect(left, top, std::max(w, 1u), std::max(h, 1u));
}
