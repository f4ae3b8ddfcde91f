/*
 * Keeps a list of points, open or filled, together with the box around them, and draws, stores,
 * transforms and hit-tests it. Each change of the points is followed by a new m_box, found by
 * fitBox() or, in apply2d(), by transforming the old one. m_extent is the exact extent of the
 * points and m_box the same at least one unit wide and high. Handles sit on the points:
 * draggerVertex2d() supplies their places both for drawing and for finding the one under the
 * pointer.
 */
#include "foundation/place.h"
#include "foundation/scratch_array.h"
#include "stage/handles.h"
#include "stream/read_points.h"

#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/makeup.h>
#include <zen/outline.h>
#include <zen/polyline.h>
#include <zen/report.h>
#include <zen/scratch.h>
#include <zen/stream.h>

#include <algorithm>

static zeninitZen2dPolyline registration("Zen2dPolyline", "ZenActor");

namespace {

Zen2dRect neverFlat(const Zen2dRect& box) // a horizontal or vertical line is visible, too
{
    return {box.x, box.y, std::max(box.w, 1u), std::max(box.h, 1u)};
}

// Scaling and shifting leave m12 and m21 at 0, and then an upright box stays an upright box.
// Otherwise it has to be found anew.
bool turns(const Zen2dMatrix& matrix) // or shears
{
    float m11, m12, m21, m22;
    matrix.getValues(m11, m12, m21, m22);
    return m12 != 0 || m21 != 0;
}

} // namespace

Zen2dPoint* ZenAllocPolylineDraggerPoints(unsigned int count)
{
    // One static array serves all calls, so do not rely on earlier points after asking for new
    // ones.
    static constinit ZenScratchArray<Zen2dPoint> points;
    return points.get(count);
}

Zen2dPolyline::Zen2dPolyline(ZenDirector* director, unsigned int count, Zen2dPoint* points, unsigned long copy,
                             unsigned long filled, ZenMakeUp* makeUp) :
    ZenActorClass(director, makeUp),
    m_filled(filled)
{
    if (count == 0)
        ZenError("Zen2dPolyline : Polyline with 0 points\n");
    // The last argument means "keep the caller's array", the opposite of copy.
    m_points.take(count, points, !copy);
    fitBox();
}

// An open polyline repeats its first corner at the end; a filled polyline is closed anyway.
Zen2dPolyline::Zen2dPolyline(ZenDirector* director, const Zen2dRect& rect, unsigned long filled, ZenMakeUp* makeUp) :
    ZenActorClass(director, makeUp), m_box(rect), m_extent(rect), m_filled(filled)
{
    Zen2dPoint corners[] = {rect, {rect.right(), rect.y}, {rect.right(), rect.bottom()}, {rect.x, rect.bottom()}, rect};
    // The 0 asks for a copy, which is needed because corners ends with this constructor.
    m_points.take(filled ? 4 : 5, corners, 0);
}

Zen2dPolyline::Zen2dPolyline(const Zen2dPolyline& other) :
    ZenActorClass(other), m_points(other.m_points), m_box(other.m_box), m_extent(other.m_extent),
    m_filled(other.m_filled)
{
}

Zen2dPolyline::Zen2dPolyline(ZenIStream& in) : ZenActorClass(in), m_filled(0)
{
    in >> m_filled;
    m_points.own(ZenReadPointList<Zen2dPoint>(in));
    fitBox();
}

Zen2dPolyline::~Zen2dPolyline()
{
    // Called here, while the points still exist and virtual calls still reach this class.
    leaveContainer();
}

void Zen2dPolyline::write(ZenOStream& out) const
{
    // The stream constructor reads in this same order: base class, m_filled, points. The box is
    // not written, since fitBox() derives it from the points.
    ZenActor::write(out);
    out << m_filled;
    ZenWritePointList(out, m_points);
}

void Zen2dPolyline::setPoints(unsigned int count, Zen2dPoint* points, unsigned long keepArray)
{
    beginDrawing(1);
    m_points.take(count, points, keepArray);
    computeBBox();
    flushDrawing(1);
}

void Zen2dPolyline::setPoint(unsigned int index, const Zen2dPoint& point)
{
    // A negative index arrives as a huge unsigned number and is ignored here as well.
    if (index >= m_points.size())
        return;
    beginDrawing(1);
    m_points[index] = point;
    computeBBox();
    flushDrawing(1);
}

void Zen2dPolyline::add(const Zen2dPoint& point, int position)
{
    beginDrawing(1);
    // m_appends is a hint for the one fitBox() inside computeBBox(). It is reset at once, because
    // after any other change all points have to be looked at.
    m_appends = m_points.insert(point, position);
    computeBBox();
    m_appends = false;
    flushDrawing(1);
}

void Zen2dPolyline::computeBBox()
{
    beginDrawing(1);
    fitBox();
    flushDrawing(1);
}

// A polyline without points has an empty box. After a point was appended, only this point is looked at, unless
// apply2d() has rounded the box.
void Zen2dPolyline::fitBox()
{
    if (m_points.size() == 0) {
        m_box = {};
        return;
    }
    // With a sixth point appended, next starts at 5 and only that point extends m_extent. If m_box
    // no longer matches m_extent, because apply2d() transformed the box alone, the loop starts
    // again at 0.
    unsigned int next = m_appends && m_box == neverFlat(m_extent) ? m_points.size() - 1 : 0;
    // Starts at the first point, because an extent starting at the origin would always include the
    // origin.
    if (next == 0)
        m_extent = {m_points[0].x, m_points[0].y, 0, 0};
    for (; next < m_points.size(); ++next)
        m_extent.extendBy(m_points[next]);
    m_box = neverFlat(m_extent);
}

void Zen2dPolyline::apply2d(const Zen2dMatrix& matrix)
{
    beginDrawing(1);
    for (Zen2dPoint& point : m_points)
        matrix.apply(point);
    // A turned box would be too large: a diagonal from 0,0 to 10,10 turned by 45 degrees becomes
    // an upright line, but its turned box is about 14 wide. Without a turn, transforming the box
    // is enough; m_extent then stays behind, which fitBox() notices.
    if (turns(matrix))
        fitBox();
    else
        matrix.apply(m_box);
    flushDrawing(1);
}

Zen2dRect Zen2dPolyline::bbox2d(const Zen2dMatrix* matrix) const
{
    return ZenTransformed(m_box, matrix);
}

// Also covers what a turned window shows. An open polyline paints the right and bottom edges of its box, too, and its
// sharp corners reach far beyond the box.
Zen2dRect Zen2dPolyline::paintedBox(const Zen2dMatrix* matrix) const
{
    // How far a sharp corner reaches beyond the edge of the line, in line widths.
    constexpr int reach = 5;
    const int width = makeUp()->lineWidth();
    Zen2dRect box = ZenActor::paintedBox(matrix);
    if (matrix && turns(*matrix))
        box.extendBy(ZenAreaInWindow(m_box, matrix).grown(kHandleReach + width / 2));
    if (m_filled || m_points.size() == 0)
        return box;
    // Two points form no corner, so nothing is added for them. From three points on, a line width
    // of 2 adds 10.
    return ZenWithFarEdges(box).grown(m_points.size() > 2 ? reach * width : 0);
}

void Zen2dPolyline::draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    canvas->polyLine(makeUp(), count(), points(), m_filled, matrix);
}

int Zen2dPolyline::partUnder(const Zen2dPoint& point, const Zen2dMatrix* matrix) const
{
    Zen2dPoint* points = m_points.data();
    if (matrix) {
        // The transformed points go to a separate array, so m_points keeps its own coordinates.
        points = ZenAllocPoints(count());
        std::transform(m_points.begin(), m_points.end(), points,
                       [matrix](const Zen2dPoint& p) { return ZenTransformed(p, matrix); });
    }
    return m_filled ? ZenPointInPolygon(point, count(), points) : ZenPointInPolyline(point, count(), points);
}

unsigned long Zen2dPolyline::contains2d(const Zen2dPoint& point, const Zen2dMatrix* matrix) const
{
    // The handles count as part of a selected polyline, although they reach beyond the line.
    // partUnder() gives a negative number for a miss, and 0 is a valid hit.
    return dragger2d(point, matrix) || partUnder(point, matrix) >= 0;
}

Zen2dPoint* Zen2dPolyline::draggerVertex2d(unsigned int& count, const Zen2dMatrix* matrix) const
{
    count = m_points.size();
    // Without a matrix the caller gets the polyline's own points, not a copy, and must not write
    // to them. With one, the points are in the shared array, which the next call fills again.
    if (!matrix)
        return points();
    Zen2dPoint* const vertices = ZenAllocPolylineDraggerPoints(count);
    std::transform(m_points.begin(), m_points.end(), vertices,
                   [matrix](const Zen2dPoint& p) { return ZenTransformed(p, matrix); });
    return vertices;
}

Zen2dDragger* Zen2dPolyline::dragger2d(const Zen2dPoint& point, const Zen2dMatrix* matrix) const
{
    if (!isSelected())
        return nullptr;
    unsigned int count;
    const Zen2dPoint* const vertices = draggerVertex2d(count, matrix);
    const long index = ZenHandleUnder(point, vertices, count);
    return index < 0 ? nullptr : ZenHandOut(matrix, ZenCross, index, vertices[index]);
}

// The handles of a filled polyline have to stand out from its area.
void Zen2dPolyline::draggerDraw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    if (makeUp()->mode() == ZenDrawXor || makeUp()->mode() == ZenDrawEquivalence)
        return;
    unsigned int count;
    const Zen2dPoint* const vertices = draggerVertex2d(count, matrix);
    const auto draw = [&](const ZenMakeUp* makeUp, unsigned long filled) {
        for (unsigned int i = 0; i < count; ++i)
            canvas->rectangle(makeUp, ZenHandleAt(vertices[i]), filled, nullptr);
    };
    const ZenMakeUp* const usual = director()->defaultMakeUp();
    const bool isInUsualColour = makeUp()->foreground() == usual->foreground();
    // An open polyline gets solid handles in its own colour. A filled one in another colour than
    // the usual gets solid handles with a frame in the usual colour, and one in the usual colour
    // gets frames only.
    if (!m_filled || !isInUsualColour)
        draw(makeUp(), 1);
    if (m_filled)
        draw(isInUsualColour ? makeUp() : usual, 0);
}
