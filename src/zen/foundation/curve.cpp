#include "foundation/scratch_array.h"

#include <zen/outline.h>

#include <span>

namespace {

// An array of its own: the arrays of zen/scratch.h often hold the caller's control points.
constinit ZenScratchArray<Zen2dPoint> flattened;

struct Vertex {
    Vertex(double x, double y) : x(x), y(y) {}
    Vertex(const Zen2dPoint& p) : x(p.x), y(p.y) {}

    double x, y;
};

Vertex middle(const Vertex& a, const Vertex& b)
{
    return {(a.x + b.x) / 2, (a.y + b.y) / 2};
}

// Whether b lies within one pixel of the line from a to c.
bool isFlat(const Vertex& a, const Vertex& b, const Vertex& c)
{
    const double dx = c.x - a.x, dy = c.y - a.y;
    const double side = (b.x - a.x) * dy - (b.y - a.y) * dx;
    return side * side <= dx * dx + dy * dy;
}

class Flattening {
public:
    // Flattens a chain of curves with four control points each. The last point of a curve is the first of the next
    // curve. Returns the one to three points that remain, beginning with the end of the last curve.
    std::span<const Zen2dPoint> addPieces(std::span<const Zen2dPoint> control)
    {
        for (; control.size() > 3; control = control.subspan(3))
            addCurve(control[0], control[1], control[2], control[3]);
        return control;
    }

    void addCurve(Vertex p0, Vertex p1, Vertex p2, const Vertex& p3)
    {
        for (;;) {
            const Vertex left1 = middle(p0, p1), centre = middle(p1, p2), right2 = middle(p2, p3);
            const Vertex left2 = middle(left1, centre), right1 = middle(centre, right2);
            const Vertex half = middle(left2, right1);
            if (isFlat(p0, left2, half))
                addLine(p0, half);
            else
                addCurve(p0, left1, left2, half);
            if (isFlat(half, right2, p3))
                return addLine(half, p3);
            p0 = half;
            p1 = right1;
            p2 = right2;
        }
    }

    void addLine(const Vertex& from, const Vertex& to)
    {
        if (m_count == 0)
            add(from);
        add(to);
    }

    unsigned int count() const { return m_count; }

private:
    void add(const Vertex& p)
    {
        flattened.get(m_count + 2)[m_count] = {ZenRound(static_cast<float>(p.x)), ZenRound(static_cast<float>(p.y))};
        ++m_count;
    }

    unsigned int m_count = 0;
};

} // namespace

Zen2dPoint* ZenCreateOpenBezier(unsigned int n, const Zen2dPoint* control, unsigned int& count)
{
    Flattening curve;
    const std::span<const Zen2dPoint> rest = curve.addPieces({control, n});
    if (rest.size() == 2)
        curve.addLine(rest[0], rest[1]);
    else if (rest.size() == 3)
        curve.addCurve(rest[0], rest[1], rest[1], rest[2]);
    count = curve.count();
    return flattened.get(count);
}

Zen2dPoint* ZenCreateClosedBezier(unsigned int n, const Zen2dPoint* control, unsigned int& count)
{
    Flattening curve;
    const std::span<const Zen2dPoint> rest = curve.addPieces({control, n});
    if (n == 2)
        curve.addLine(rest[0], rest[1]);
    else if (n > 1 && rest.size() == 1)
        curve.addLine(rest[0], control[0]);
    else if (rest.size() == 2)
        curve.addCurve(rest[0], rest[1], rest[1], control[0]);
    else if (rest.size() == 3)
        curve.addCurve(rest[0], rest[1], rest[2], control[0]);
    count = curve.count();
    return flattened.get(count);
}
