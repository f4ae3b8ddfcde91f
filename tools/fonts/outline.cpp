#include "outline.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double kGap = 1.1;
constexpr double kDot = 1.9;

// One of many points along a stroke. Its place is a whole number where two curves of the stroke meet.
struct Sample {
    double place;
    Point point, direction;
    double length; // of the stroke, from its start to here
};

std::vector<Sample> sample(const Stroke& stroke)
{
    constexpr int perCurve = 400;
    std::vector<Sample> samples;
    for (std::size_t i = 0; i < stroke.size(); ++i)
        for (int k = 0; k < perCurve; ++k) {
            const double t = (k + 0.5) / perCurve;
            const Point point = stroke[i].at(t);
            const double length = samples.empty() ? 0 : samples.back().length + std::abs(point - samples.back().point);
            samples.push_back({i + t, point, stroke[i].direction(t), length});
        }
    return samples;
}

// Returns the curve moved to its left by a distance, or to its right by a negative one.
Curve shifted(const Curve& curve, double distance)
{
    const Point left(0, distance);
    const Point start = curve.p[0] + curve.direction(0) * left, end = curve.p[3] + curve.direction(1) * left;
    const double growth = std::abs(end - start) / std::abs(curve.p[3] - curve.p[0]);
    return {{start, start + growth * (curve.p[1] - curve.p[0]), end + growth * (curve.p[2] - curve.p[3]), end},
            curve.isLine};
}

// Continues an edge round the corner of its stroke. A point that would stick out at the top or the bottom is cut level.
void turnCorner(Stroke& edge, Curve& next, Point corner, Point from, Point to, double distance)
{
    const Point tip = corner + (from + to) * Point(0, distance) / (1 + (from * std::conj(to)).real());
    const double rise = tip.imag() - corner.imag();
    const bool isOutside = cross(from, to) * distance < 0;
    if (!isOutside || std::abs(rise) < kHalfPen + 0.01) {
        edge.back().moveEnd(tip);
        next.moveStart(tip);
        return;
    }
    const double level = corner.imag() + std::copysign(kHalfPen, rise);
    const auto cut = [=](Point p, Point along) { return p + along * ((level - p.imag()) / along.imag()); };
    edge.back().moveEnd(cut(edge.back().p[3], from));
    next.moveStart(cut(next.p[0], to));
    edge.push_back(straight(edge.back().p[3], next.p[0]));
}

Stroke edgeOf(const Stroke& stroke, double from, double to, double distance)
{
    Stroke edge;
    Point direction;
    for (std::size_t i = static_cast<std::size_t>(from); i < stroke.size() && i < to; ++i) {
        const double start = std::max(from - i, 0.0), end = std::min(to - i, 1.0);
        if (end - start < 1e-4)
            continue;
        const Curve whole = stroke[i].part(start, end);
        const int count = whole.isLine ? 1 : 2; // two halves can be moved aside more exactly than a whole curve
        for (double k = 0; k < count; ++k) {
            const Curve piece = whole.part(k / count, (k + 1) / count);
            Curve next = shifted(piece, distance);
            if (!edge.empty() && std::abs(piece.direction(0) - direction) > 0.1)
                turnCorner(edge, next, piece.p[0], direction, piece.direction(0), distance);
            edge.push_back(next);
            direction = piece.direction(1);
        }
    }
    return edge;
}

// At a free end of a straight stroke, the outline goes on for half the pen's width. The end is cut level unless the
// stroke is rather flat.
Point freeEnd(Point edge, Point middle, Point outwards)
{
    if (std::abs(outwards.imag()) < 0.6)
        return edge + outwards * kHalfPen;
    const double level = middle.imag() + std::copysign(kHalfPen, outwards.imag());
    return edge + outwards * ((level - edge.imag()) / outwards.imag());
}

// The parts of a stroke that do not touch the lines drawn before.
class Remains {
public:
    Remains(const Stroke& stroke, const std::vector<Sample>& drawn) :
        m_stroke(stroke), m_samples(sample(stroke)), m_drawn(drawn), m_last(static_cast<int>(m_samples.size()) - 1)
    {
    }

    void addTo(std::vector<Stroke>& outlines) const
    {
        for (int i = 0; i <= m_last; ++i) {
            const int first = i;
            while (i <= m_last && isFree(i, 0))
                ++i;
            if (i > first && m_samples[i - 1].length - m_samples[first].length > kHalfPen / 2) // leaves out tiny pieces
                outlines.push_back(outlineAround((first + i) / 2));
        }
    }

private:
    bool isFree(int i, double side) const
    {
        constexpr double nearby = 20; // a stroke does not meet itself within this length, where it only bends
        const auto& [place, point, direction, length] = m_samples[i];
        const Point p = point + direction * Point(0, side);
        const auto isFar = [p](const Sample& other) { return std::abs(other.point - p) >= kHalfPen + kGap; };
        if (!std::all_of(m_drawn.begin(), m_drawn.end(), isFar))
            return false;
        const double total = m_samples.back().length;
        if (std::abs(m_stroke.front().p[0] - m_stroke.back().p[3]) < 0.01) // a ring is opened on two sides
            return std::min({length, std::abs(length - total / 2), total - length}) > kGap / 2;
        const auto end = std::find_if(m_samples.begin(), m_samples.end(),
                                      [=, l = length](const Sample& other) { return other.length > l - nearby; });
        return std::all_of(m_samples.begin(), end, isFar);
    }

    int reach(int i, double side, int step) const // returns how far this edge is free
    {
        while (i + step >= 0 && i + step <= m_last && isFree(i + step, side))
            i += step;
        return i;
    }

    Stroke edgeAround(int middle, double side) const
    {
        const int first = reach(middle, side, -1), last = reach(middle, side, 1);
        Stroke edge = edgeOf(m_stroke, first == 0 ? 0 : m_samples[first].place,
                             last == m_last ? static_cast<double>(m_stroke.size()) : m_samples[last].place, side);
        const Curve &front = m_stroke.front(), &back = m_stroke.back();
        if (first == 0 && front.isLine)
            edge.front().moveStart(freeEnd(edge.front().p[0], front.p[0], -front.direction(0)));
        if (last == m_last && back.isLine)
            edge.back().moveEnd(freeEnd(edge.back().p[3], back.p[3], back.direction(1)));
        return edge;
    }

    Stroke outlineAround(int middle) const
    {
        Stroke outline = edgeAround(middle, -kHalfPen), back = edgeAround(middle, kHalfPen);
        std::reverse(back.begin(), back.end());
        for (Curve& curve : back)
            std::reverse(curve.p.begin(), curve.p.end());
        outline.push_back(straight(outline.back().p[3], back.front().p[0]));
        outline.insert(outline.end(), back.begin(), back.end());
        outline.push_back(straight(outline.back().p[3], outline.front().p[0]));
        return outline;
    }

    const Stroke& m_stroke;
    std::vector<Sample> m_samples;
    const std::vector<Sample>& m_drawn;
    int m_last;
};

} // namespace

std::vector<Stroke> outlinesOf(const Letter& letter)
{
    std::vector<Stroke> outlines;
    std::vector<Sample> drawn;
    for (Stroke stroke : letter.strokes) {
        Remains(stroke, drawn).addTo(outlines);
        if (stroke.front().isLine) // free ends go on for half the pen's width
            stroke.front().moveStart(stroke.front().p[0] - kHalfPen * stroke.front().direction(0));
        if (stroke.back().isLine)
            stroke.back().moveEnd(stroke.back().p[3] + kHalfPen * stroke.back().direction(1));
        const std::vector<Sample> samples = sample(stroke);
        drawn.insert(drawn.end(), samples.begin(), samples.end());
    }
    for (const Point& dot : letter.dots)
        addEllipse(outlines.emplace_back(), dot, kDot, kDot, 90, 450);
    return outlines;
}
