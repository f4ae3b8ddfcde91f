/*
 * Draws a smooth curve through the points of a polyline, together with the polyline itself.
 * initSpace() turns the points into one cubic segment per gap, then renews the curve path and the
 * box; it has to run after each change of the points. The lines to be drawn are computed on first
 * need by drawnCurve() and kept until the points or the span size change. splinePoint() goes by
 * segments, whereas position(), tangent() and their relatives go by length along the curve. With
 * fewer than four points there are no segments, and only the polyline remains.
 */
#include "scene3d/nearest_hit.h"

#include <zen/director.h>
#include <zen/pick.h>
#include <zen/report.h>
#include <zen/scene.h>
#include <zen/spline_path3d.h>
#include <zen/stream.h>

#include <algorithm>
#include <cmath>

static const zeninitZen3dSplinePath registration("Zen3dSplinePath", "Zen3dPolyline");

Zen3dSplinePath::Zen3dSplinePath(ZenDirector* director, unsigned int count, Zen3dPoint* points, unsigned long copy,
                                 ZenMakeUp* makeUp) :
    ZenActorClass(director, count, points, copy, makeUp),
    m_polylineMakeUp(this->director()->makeUpLineStyle(this->makeUp(), this->director()->lineStyle("dash")))
{
    Zen3dSplinePath::initSpace();
}

Zen3dSplinePath::Zen3dSplinePath(const Zen3dSplinePath& other) :
    ZenActorClass(other), m_spanSize(other.m_spanSize), m_polylineMakeUp(other.m_polylineMakeUp)
{
    // Segments and curve path are computed anew instead of being copied, since the curve path is
    // made with a pointer to its own actor.
    Zen3dSplinePath::initSpace();
}

Zen3dSplinePath::Zen3dSplinePath(ZenIStream& in) : ZenActorClass(in)
{
    in >> m_spanSize >> m_polylineMakeUp;
    constexpr unsigned int mostLines = 1u << 20; // for the whole curve, since a file may ask for any number
    // The limit is shared among the points: 1024 points allow 1048576 / 1024 = 1024 lines for each
    // segment. The inner max() avoids a division by zero without points, and the outer one keeps
    // the limit at 1 or more.
    if (const unsigned int most = std::max(mostLines / std::max(count(), 1u), 1u); m_spanSize > most) {
        ZenError("Zen3dSplinePath: ZenIStream : Bad key (%u %s). \n", m_spanSize, "uiData");
        m_spanSize = most;
    }
    m_spanSize = std::max(m_spanSize, 1u);
    if (!m_polylineMakeUp)
        m_polylineMakeUp = makeUp();
    Zen3dSplinePath::initSpace();
}

Zen3dSplinePath::~Zen3dSplinePath()
{
    leaveContainer();
}

void Zen3dSplinePath::write(ZenOStream& out) const
{
    Zen3dPolyline::write(out);
    out << m_spanSize << m_polylineMakeUp;
}

void Zen3dSplinePath::setPoints(unsigned int count, Zen3dPoint* points, unsigned long keepArray)
{
    beginDrawing(1);
    Zen3dPolyline::setPoints(count, points, keepArray);
    // The segments depend on the new points, so this follows the change in the base class. The
    // same order holds in setPoint() and add().
    initSpace();
    flushDrawing(1);
}

void Zen3dSplinePath::setPoint(unsigned int index, const Zen3dPoint& point)
{
    if (index >= count())
        return;
    beginDrawing(1);
    Zen3dPolyline::setPoint(index, point);
    initSpace();
    flushDrawing(1);
}

void Zen3dSplinePath::add(const Zen3dPoint& point, int position)
{
    beginDrawing(1);
    Zen3dPolyline::add(point, position);
    initSpace();
    flushDrawing(1);
}

void Zen3dSplinePath::setSpanSize(unsigned int lines)
{
    if (lines == m_spanSize)
        return;
    beginDrawing(1);
    // At least one line is needed per segment, so 0 becomes 1. Only the drawn lines depend on this
    // number; the segments and the box stay valid.
    m_spanSize = std::max(lines, 1u);
    m_drawnCurve.clear();
    takeAPicture();
    flushDrawing(1);
}

void Zen3dSplinePath::setPolylineMakeUp(ZenMakeUp* makeUp)
{
    if (!makeUp || makeUp == m_polylineMakeUp)
        return;
    beginDrawing(0);
    m_polylineMakeUp = makeUp;
    takeAPicture();
    flushDrawing(0);
}

// Computes a natural cubic spline: segments meet with the same slope and the same bend, and the ends are straight.
void Zen3dSplinePath::initSpace()
{
    const unsigned int n = count();
    // The old path and lines are dropped even if there are too few points for new ones, so nothing
    // of the former curve survives.
    m_segments.assign(n < 4 ? 0 : n - 1, {});
    m_curve.reset();
    m_drawnCurve.clear();
    if (m_segments.empty())
        return computeBBox();
    const auto at = [this](unsigned int i) { return static_cast<Zen3dVector>(points()[i]); };

    // The bends of the inner points solve a tridiagonal system.
    std::vector<float> factors(n);
    // Holds the squared coefficient of each segment, which is half its second derivative. The
    // first and last entries stay 0, which makes the ends straight.
    std::vector<Zen3dVector> bends(n);
    // Row i reads bends[i-1] + 4 * bends[i] + bends[i+1] = 3 * (next - 2 * this + previous). For x
    // values 0, 1, 0, 1 the right sides are -6 and 6. The forward pass gives -6 / 4 = -1.5, then
    // (6 + 1.5) / 3.75 = 2.
    float diagonal = 4;
    for (unsigned int i = 1; i + 1 < n; ++i) {
        if (i > 1) {
            factors[i - 1] = 1 / diagonal;
            diagonal = 4 - factors[i - 1];
        }
        const Zen3dVector bend = (at(i + 1) - at(i) * 2 + at(i - 1)) * 3;
        bends[i] = (bend - bends[i - 1]) * (1 / diagonal);
    }
    // The last inner bend is already final, so this starts one before it. In the example above,
    // the first becomes -1.5 - 2 * 0.25 = -2.
    for (unsigned int i = n - 2; --i > 0;)
        bends[i] = bends[i] - bends[i + 1] * factors[i];

    // The first segment of that example has the coefficients 0, 5/3, 0 and -2/3, and so runs from
    // 0 to 5/3 - 2/3 = 1.
    for (unsigned int i = 0; i + 1 < n; ++i)
        m_segments[i] = {at(i), (at(i + 1) - at(i)) - (bends[i] * 2 + bends[i + 1]) * (1 / 3.f), bends[i],
                         (bends[i + 1] - bends[i]) * (1 / 3.f)};
    m_curve = std::make_unique<Zen3dCurvePath>(this);
    computeBBox();
}

// The extremes of each coordinate are at the ends of the segment, or where the slope of this coordinate is 0.
void Zen3dSplinePath::Segment::include(Zen3dVolume& box) const
{
    for (float Zen3dVector::*const axis : {&Zen3dVector::x, &Zen3dVector::y, &Zen3dVector::z}) {
        // The slope is p * f * f + 2 * q * f + r. A negative value under the root is raised to 0;
        // the place found then is no extreme but still a point of the curve, so the box does not
        // grow beyond it.
        const float p = 3 * d.*axis, q = c.*axis, r = b.*axis, root = std::sqrt(std::max(q * q - p * r, 0.f));
        // Giving the root the sign of q avoids subtracting nearly equal numbers. The second
        // solution follows from the product of both, r / p.
        const float sum = -q - std::copysign(root, q);
        for (const float f : {sum / p, r / sum})
            if (f > 0 && f < 1)
                box.extendBy(Zen3dPoint(at(f)));
    }
}

void Zen3dSplinePath::computeBBox()
{
    Zen3dPolyline::computeBBox();
    if (m_segments.empty())
        return;
    // The base class must have computed its box first. It holds the points, which are the ends of
    // the segments, so only the bulges between them are added.
    Zen3dVolume box = Zen3dPolyline::bbox3d(0);
    for (const Segment& segment : m_segments)
        segment.include(box);
    setBox(box);
}

Zen3dPoint Zen3dSplinePath::splinePoint(float way) const
{
    if (m_segments.empty())
        return {};
    // Written as a negation so that NaN is refused too.
    if (!(way >= 0 && way <= 1)) {
        ZenError("Zen3dSplinePath::splinePoint : arguments must be in range [0,1]. (%f)\n", static_cast<double>(way));
        return {};
    }
    // With four segments, 0.6 gives place 2.4: segment 2, at 0.4 of its way.
    const float place = way / (1 / static_cast<float>(m_segments.size()));
    const auto i = static_cast<unsigned int>(place);
    if (std::fabs(static_cast<double>(way) - 1) < 1e-6 || i >= m_segments.size())
        return points()[count() - 1];
    return Zen3dPoint(m_segments[i].at(place - static_cast<float>(i)));
}

Zen3dPoint Zen3dSplinePath::splinePoint(int derivative, float way) const
{
    if (derivative == 0)
        return splinePoint(way);
    if (!(way >= 0 && way <= 1)) {
        ZenError("Zen3dSplinePath::splinePoint : second argument must be in range [0,1]. (%f)\n",
                 static_cast<double>(way));
        return {};
    }
    if (derivative < 0 || derivative > 3) {
        ZenError("Zen3dSplinePath::splinePoint : first argument must be in range [0,3]. (%d)\n", derivative);
        return {};
    }
    if (m_segments.empty())
        return {};
    const float place = way / (1 / static_cast<float>(m_segments.size()));
    // At the end of the way the last segment is used with f = 1, since there is no segment after
    // it.
    const auto i = std::min(static_cast<std::size_t>(place), m_segments.size() - 1);
    const float f = place - static_cast<float>(i);
    const Segment& s = m_segments[i];
    // These are derivatives by f, which runs from 0 to 1 within each segment, and not by way. The
    // third is constant within a segment and may jump at the next one.
    return Zen3dPoint(derivative == 1   ? (s.d * 3 * f + s.c * 2) * f + s.b
                      : derivative == 2 ? s.d * 6 * f + s.c * 2
                                        : s.d * 6);
}

// Fills the cache although it is const. Three segments with a span size of 8 give 24 lines and 25
// points, at equal distances along the curve, so the points of the polyline need not be among
// them.
const std::vector<Zen3dPoint>& Zen3dSplinePath::drawnCurve() const
{
    if (!m_drawnCurve.empty() || m_segments.empty())
        return m_drawnCurve;
    const std::size_t lines = m_spanSize * m_segments.size();
    for (std::size_t i = 0; i < lines; ++i)
        m_drawnCurve.push_back(position(static_cast<float>(i) / static_cast<float>(lines)));
    m_drawnCurve.push_back(position(1));
    return m_drawnCurve;
}

void Zen3dSplinePath::draw3d(const ZenScene* scene) const
{
    scene->polyLine(m_polylineMakeUp, count(), points(), 0, nullptr);
    const std::vector<Zen3dPoint>& curve = drawnCurve();
    if (!curve.empty())
        scene->polyLine(makeUp(), static_cast<unsigned int>(curve.size()), curve.data(), 0, nullptr);
}

unsigned long Zen3dSplinePath::contains3d(const Zen2dPoint& point, const ZenScene* scene) const
{
    if (!ZenActor::contains3d(point, scene))
        return 0;
    ZenNearestHit nearest(scene);
    // Both the polyline and the curve are tested, since either may be the nearer one.
    if (ZenPick3dPolyline(point, count(), points(), scene, this, 0))
        nearest.take(this);
    const std::vector<Zen3dPoint>& curve = drawnCurve();
    if (ZenPick3dPolyline(point, static_cast<unsigned int>(curve.size()), curve.data(), scene, this, 1))
        nearest.take(this);
    return nearest ? 1 : 0;
}

// Takes a share of the total length. If three segments are 1, 1 and 8 long, position(0.5) lies at
// length 5 in the last one, while splinePoint(0.5) lies halfway through the second.
Zen3dPoint Zen3dSplinePath::position(float part) const
{
    return m_curve ? m_curve->position(part * m_curve->totalLength()) : Zen3dPoint();
}

Zen3dVector Zen3dSplinePath::tangent(float part) const
{
    return m_curve ? m_curve->tangent(part * m_curve->totalLength()) : Zen3dVector();
}

Zen3dVector Zen3dSplinePath::normal(float part) const
{
    return m_curve ? m_curve->normal(part * m_curve->totalLength()) : Zen3dVector();
}

Zen3dVector Zen3dSplinePath::binormal(float part) const
{
    return m_curve ? m_curve->binormal(part * m_curve->totalLength()) : Zen3dVector();
}

float Zen3dSplinePath::curvature(float part) const
{
    return m_curve ? m_curve->curvature(part * m_curve->totalLength()) : 0;
}

float Zen3dSplinePath::torsion(float part) const
{
    return m_curve ? m_curve->torsion(part * m_curve->totalLength()) : 0;
}
