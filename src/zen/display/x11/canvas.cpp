/*
 * Draws lines, points, arcs, rectangles and curves into X drawables. The basic drawing methods
 * first ask testClip() for a graphics context that carries the current clip, and draw nothing
 * without one. They then apply the matrix and hand the shape to Xlib, cutting or dropping what
 * exceeds the range of X coordinates. A clip is set by prepare() or setClip(), and its serial
 * number tells whether a context has it already. The scratch arrays are shared by all canvases.
 */
#include "display/state.h"
#include "display/x11/context.h"
#include "display/x11/range.h"
#include "foundation/place.h"
#include "foundation/scratch_array.h"

#include <zen/canvas.h>
#include <zen/cursor.h>
#include <zen/font.h>
#include <zen/line_style.h>
#include <zen/makeup.h>
#include <zen/outline.h>
#include <zen/pattern.h>
#include <zen/report.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <numbers>

namespace {

// One counter for all canvases, so that contexts used by several of them can tell their clips
// apart. 0 stands for no clip.
unsigned long lastClipSerial = 0;

// Filled anew by each user. That is why polyLine() gives drawCut() a vector of its own and not the
// array it got from here.
constinit ZenScratchArray<XPoint> xPoints;
constinit ZenScratchArray<XRectangle> xRectangles;

template<class Resources>
void dropRealisations(const ZenCanvas* canvas, const Resources& resources)
{
    for (auto* resource : resources)
        resource->remove(canvas);
}

// Fewer than two points draw nothing, which drawCut() relies on when it has no run yet.
void drawLines(Display* display, Drawable drawable, GC context, XPoint* points, unsigned int count)
{
    if (count == 2) // Xlib joins single lines that follow each other into one request
        XDrawLine(display, drawable, context, points[0].x, points[0].y, points[1].x, points[1].y);
    else if (count > 2)
        XDrawLines(display, drawable, context, points, static_cast<int>(count), CoordModeOrigin);
}

// Leaves out the last pixel of a closed outline. Under a clip of several rectangles, the server draws the first pixel
// again as the last one, and two drawings by exclusive or cancel each other out.
class ClosedOutline {
public:
    ClosedOutline(Display* display, GC context, const ZenMakeUp& makeUp) :
        m_display(display), m_context(makeUp.mode() == ZenDrawCopy ? nullptr : context)
    {
        setCap(CapNotLast);
    }
    // Contexts are taken to have CapButt at all other times.
    ~ClosedOutline() { setCap(CapButt); }
    ClosedOutline(const ClosedOutline&) = delete;
    ClosedOutline& operator=(const ClosedOutline&) = delete;

private:
    void setCap(int style)
    {
        XGCValues values;
        values.cap_style = style;
        if (m_context)
            XChangeGC(m_display, m_context, GCCapStyle, &values);
    }

    Display* m_display;
    GC m_context;
};

// Draws lines and polygons whose coordinates are too large for X.
void drawCut(const ZenCanvas& canvas, GC context, std::vector<Zen2dPoint> points, unsigned long filled)
{
    Display* display = canvas.director()->display();
    const ZenXRange range(canvas);
    if (filled) {
        // Cutting may change the number of corners, so the array is sized afterwards.
        range.cut(points);
        XPoint* corners = xPoints.get(points.size());
        std::transform(points.begin(), points.end(), corners, [](const Zen2dPoint& p) { return ZenToX(p); });
        if (points.size() > 2)
            XFillPolygon(display, canvas.drawable(), context, corners, static_cast<int>(points.size()), Complex,
                         CoordModeOrigin);
        return;
    }
    XPoint* run = xPoints.get(points.size());
    unsigned int length = 0;
    for (std::size_t i = 1; i < points.size(); ++i) {
        Zen2dPoint from = points[i - 1], to = points[i];
        if (!range.cut(from, to))
            continue;
        // Take A and C inside the range and B outside. The first line is cut to A-B', the second
        // to B"-C. As B" is not B, the run A-B' is drawn and a new one starts at B", so no line
        // joins the two along the edge.
        if (length == 0 || from != points[i - 1]) { // the line comes back into the range
            drawLines(display, canvas.drawable(), context, run, length);
            run[0] = ZenToX(from);
            length = 1;
        }
        run[length++] = ZenToX(to);
    }
    drawLines(display, canvas.drawable(), context, run, length);
}

// The points of an arc, dense enough for its size. Angles are those of the X server: on an ellipse, they are measured
// on the circle from which the ellipse was squeezed.
std::vector<Zen2dPoint> arcPoints(const Zen2dRect& ellipse, int start, int extent, bool toCentre)
{
    const double radiusX = ellipse.w / 2.0, radiusY = ellipse.h / 2.0;
    const double x = ellipse.x + radiusX, y = ellipse.y + radiusY;
    constexpr double unit = std::numbers::pi / (180 * 64);
    const double step = 2 / std::sqrt(std::max(radiusX, radiusY)); // at most half a pixel away from the curve
    // At least 1, so the division by count below holds even for an empty arc. A radius of 10000
    // has a step of 0.02, and a full turn gets 315 lines.
    const int count = 1 + static_cast<int>(std::abs(extent) * unit / step);

    std::vector<Zen2dPoint> points;
    points.reserve(count + 2);
    for (int i = 0; i <= count; ++i) {
        const double angle = (start + double(extent) * i / count) * unit;
        // Angles run counterclockwise while y grows downwards, hence the minus.
        points.emplace_back(ZenRound(x + radiusX * std::cos(angle)), ZenRound(y - radiusY * std::sin(angle)));
    }
    if (toCentre)
        points.emplace_back(ZenRound(x), ZenRound(y));
    return points;
}

} // namespace

// Gives the context the clip of the canvas and the origin of its patterns. Both must be set each
// time, because the context may still have those of another canvas.
void ZenPutClip(const ZenCanvas& canvas, GC context)
{
    Display* display = canvas.director()->display();
    const auto& part = canvas.director()->state().drawnPart;
    // When the canvas holds only a part of a drawing that begins at (100, 40), the origin (-100,
    // -40) makes patterns continue as they would in the whole.
    if (part.canvas == &canvas)
        XSetTSOrigin(display, context, -part.origin.x, -part.origin.y);
    else
        XSetTSOrigin(display, context, 0, 0);
    const Zen2dRegion* clip = canvas.getClip();
    if (!clip) {
        XSetClipMask(display, context, None);
        return;
    }
    const ZenXRange range(canvas);
    XRectangle* rectangles = xRectangles.get(clip->count);
    // XRectangle has only 16 bits for each number, so larger rectangles are cut to the range
    // first.
    for (unsigned short i = 0; i < clip->count; ++i)
        rectangles[i] = ZenToX(range.cut(clip->rectangle(i)));
    XSetClipRectangles(display, context, 0, 0, rectangles, clip->count, Unsorted);
}

ZenCanvas::ZenCanvas(ZenDirector* director, unsigned long width, unsigned long height, void* drawable) :
    m_width(std::max(width, 1ul)), m_height(std::max(height, 1ul)),
    m_drawable(reinterpret_cast<unsigned long>(drawable)), m_director(director)
{
    ZenCanvas::initializeVisual();
}

ZenCanvas::~ZenCanvas()
{
    // With shared root resources there are no realisations of its own to drop, and an orphaned
    // bitmap has no director to ask for the lists.
    if (m_sharesRootResources || !m_director)
        return;
    const ZenDirectorState& state = m_director->state();
    dropRealisations(this, state.makeUps.makeUps());
    dropRealisations(this, state.fonts.objects());
    dropRealisations(this, state.vectorialFonts.objects());
    dropRealisations(this, state.lineStyles);
    dropRealisations(this, state.patterns);
    dropRealisations(this, state.cursors);
    for (const auto& [cell, color] : state.colorIndex.all())
        color->remove(this);
}

void ZenCanvas::initializeVisual()
{
    unsigned int size;
    m_colormap = m_director->defaultColormap(size);
    m_visual = m_director->defaultVisual();
    m_depth = m_director->depth();
    // Whoever changes the visual or the colormap afterwards must clear this, as ZenBitmap does.
    m_sharesRootResources = 1;
}

void ZenCanvas::setName(const char* name)
{
    m_name = name;
}

// A region without rectangles or with an empty box means no clip at all, so drawing goes
// everywhere and not nowhere. Each real clip gets a new serial, even if it equals the one before.
void ZenCanvas::setClip(const Zen2dRegion* region)
{
    if (region && region->count && region->box.w && region->box.h) {
        m_clip = *region;
        m_clipSerial = ++lastClipSerial;
    } else {
        m_clip.count = 0;
        m_clip.box = Zen2dRect();
        m_clipSerial = 0;
    }
}

void ZenCanvas::getClip(Zen2dRegion& region) const
{
    region = m_clip;
}

const Zen2dRegion* ZenCanvas::getClip() const
{
    return m_clip.count ? &m_clip : nullptr;
}

// Opens a drawing that end() must close. A second call without end() is reported, but its clip
// still takes effect.
void ZenCanvas::prepare(const Zen2dRegion* clip)
{
    setClip(clip);
    if (m_prepared)
        ZenError(" ZenCanvas::prepare must call ::end after ::before\n");
    m_prepared = 1;
}

void ZenCanvas::end()
{
    setClip(nullptr);
    if (!m_prepared)
        ZenError("ZenCanvas::end must call ::before before ::end \n");
    m_prepared = 0;
}

// Finds the context for a make-up on this canvas and brings its clip up to date. Null means that
// nothing can be drawn.
_XGC* ZenCanvas::testClip(const ZenMakeUp* makeUp) const
{
    if (!m_drawable)
        return nullptr;
    // A context fits only drawables of its own depth. This one keeps no record of its clip, so the
    // clip is sent every time.
    if (m_depth == 1 && m_director->depth() != 1) {
        const GC context = ZenOneBitContext(*this, *makeUp);
        if (context)
            ZenPutClip(*this, context);
        return context;
    }
    const ZenCanvas* key = ZenMakeUp::keyOf(this);
    auto* realisation = makeUp->realisation(key);
    if (!realisation) {
        // Makes the realisation at first use, after which it has to be looked up again.
        makeUp->internal(this);
        realisation = makeUp->realisation(key);
        if (!realisation)
            return nullptr;
    }
    const GC context = static_cast<GC>(realisation->handle);
    // After a clip with serial 7, the first drawing sends it and notes the 7; later ones with this
    // context skip the request until the serial differs.
    if (realisation->clip != m_clipSerial) {
        ZenPutClip(*this, context);
        realisation->clip = m_clipSerial;
    }
    return context;
}

void ZenCanvas::line(const ZenMakeUp* makeUp, const Zen2dPoint& from, const Zen2dPoint& to,
                     const Zen2dMatrix* matrix) const
{
    const Zen2dPoint points[] = {from, to};
    polyLine(makeUp, 2, points, 0, matrix);
}

void ZenCanvas::polyLine(const ZenMakeUp* makeUp, const unsigned int count, const Zen2dPoint* points,
                         unsigned long filled, const Zen2dMatrix* matrix) const
{
    const GC context = testClip(makeUp);
    if (!context)
        return;
    const ZenXRange range(*this);
    XPoint* distinct = xPoints.get(count);
    unsigned int length = 0;
    bool fits = true;
    Zen2dPoint last;
    for (unsigned int i = 0; i < count; ++i) {
        const Zen2dPoint p = ZenTransformed(points[i], matrix);
        // Neighbouring points may fall together once transformed. Comparing them before the
        // conversion to 16 bits keeps far points distinct that would look equal afterwards.
        if (length && p == last)
            continue;
        fits = fits && range.holds(p);
        distinct[length++] = ZenToX(p);
        last = p;
    }
    // Points that all coincide leave no trace, not even a dot.
    if (length < 2)
        return;
    if (!fits) {
        std::vector<Zen2dPoint> transformed;
        // The points are transformed again because the array above holds only 16 bits of each
        // coordinate.
        for (unsigned int i = 0; i < count; ++i)
            transformed.push_back(ZenTransformed(points[i], matrix));
        transformed.erase(std::unique(transformed.begin(), transformed.end()), transformed.end());
        drawCut(*this, context, std::move(transformed), filled);
    } else if (filled) {
        XFillPolygon(m_director->display(), m_drawable, context, distinct, static_cast<int>(length), Complex,
                     CoordModeOrigin);
    } else if (length > 2 && distinct[0].x == distinct[length - 1].x && distinct[0].y == distinct[length - 1].y) {
        const ClosedOutline closed(m_director->display(), context, *makeUp);
        drawLines(m_director->display(), m_drawable, context, distinct, length);
    } else {
        drawLines(m_director->display(), m_drawable, context, distinct, length);
    }
}

void ZenCanvas::points(const ZenMakeUp* makeUp, const unsigned int count, const Zen2dPoint* points,
                       const Zen2dMatrix* matrix) const
{
    const GC context = testClip(makeUp);
    if (!context)
        return;
    const ZenXRange range(*this);
    XPoint* visible = xPoints.get(count);
    int length = 0;
    for (unsigned int i = 0; i < count; ++i) {
        const Zen2dPoint p = ZenTransformed(points[i], matrix);
        // Points beyond the range are left out, as their converted coordinates could land
        // somewhere visible.
        if (range.holds(p))
            visible[length++] = ZenToX(p);
    }
    if (length)
        XDrawPoints(m_director->display(), m_drawable, context, visible, length, CoordModeOrigin);
}

void ZenCanvas::arc(const ZenMakeUp* makeUp, const Zen2dRect& ellipse, const float from, const float to,
                    unsigned long filled, const Zen2dMatrix* matrix) const
{
    const GC context = testClip(makeUp);
    if (!context)
        return;
    Zen2dRect rect = ZenTransformed(ellipse, matrix);
    rect.w = std::max(rect.w, 2u);
    rect.h = std::max(rect.h, 2u);

    // Angles are in 64ths of a degree. X takes little more than one turn.
    constexpr int turn = 360 * 64;
    // `to` is an angle, not an extent: from 30 to 90 degrees gives begin 1920 and length 3840.
    // Both ends are cut to whole units before subtracting, so an arc that starts where another
    // ends meets it exactly.
    const double begin = std::trunc(from * 64.0), length = std::trunc(to * 64.0) - begin;
    // A start of 450 degrees is 28800 units and becomes 5760, or 90 degrees.
    const int start = static_cast<int>(std::fmod(begin, turn));
    const int extent = static_cast<int>(std::clamp<double>(length, -turn, turn));

    const ZenXRange range(*this);
    if (const Zen2dRect visible = range.cut(rect); visible.w == 0 || visible.h == 0)
        return;
    if (!range.holds(rect)) {
        // Only a filled slice needs the centre as a corner. Otherwise the polygon closes along the
        // chord, and a full turn closes by itself.
        const bool isPie = filled && std::abs(extent) < turn && makeUp->arcMode() == ZenArcPieSlice;
        drawCut(*this, context, arcPoints(rect, start, extent, isPie), filled);
    } else if (filled) {
        XFillArc(m_director->display(), m_drawable, context, rect.x, rect.y, rect.w, rect.h, start, extent);
    } else {
        XDrawArc(m_director->display(), m_drawable, context, rect.x, rect.y, rect.w, rect.h, start, extent);
    }
}

void ZenCanvas::rectangle(const ZenMakeUp* makeUp, const Zen2dRect& rect, unsigned long filled,
                          const Zen2dMatrix* matrix) const
{
    const GC context = testClip(makeUp);
    if (!context)
        return;
    Zen2dRect area = ZenTransformed(rect, matrix);
    if (!filled) {
        // An outline of no width still shows as a line, whereas an empty filled rectangle draws
        // nothing.
        area.w = std::max(area.w, 1u);
        area.h = std::max(area.h, 1u);
    }
    area = ZenXRange(*this).cut(area);
    if (area.w == 0 || area.h == 0)
        return;
    // X leaves gaps in thin outlines that enclose nothing, so these are filled.
    if (filled || ((area.w == 1 || area.h == 1) && makeUp->lineWidth() < 2)) {
        XFillRectangle(m_director->display(), m_drawable, context, area.x, area.y, area.w, area.h);
        return;
    }
    const ClosedOutline closed(m_director->display(), context, *makeUp);
    // X draws an outline one pixel wider and higher than it is told. With x 5 and width 10,
    // passing 9 covers the pixels 5 to 14, the same as the filled rectangle.
    XDrawRectangle(m_director->display(), m_drawable, context, area.x, area.y, area.w - 1, area.h - 1);
}

void ZenCanvas::bezier(const ZenMakeUp* makeUp, unsigned int count, const Zen2dPoint* control, unsigned long filled,
                       const Zen2dMatrix* matrix) const
{
    // Two points or fewer make no curve. The matrix is passed on here, since nothing has been
    // transformed yet.
    if (count < 3) {
        polyLine(makeUp, count, control, filled, matrix);
        return;
    }
    control = ZenTransformedPoints(count, control, matrix);
    unsigned int length;
    const Zen2dPoint* curve =
        filled ? ZenCreateClosedBezier(count, control, length) : ZenCreateOpenBezier(count, control, length);
    // The control points went through the matrix already, so passing it again would apply it
    // twice.
    polyLine(makeUp, length, curve, filled, nullptr);
}

unsigned long ZenCanvas::isABitmap() const
{
    return 0;
}

unsigned long ZenCanvas::isPrintDevice()
{
    return 0;
}

const char* ZenCanvas::className() const
{
    return "ZenCanvas";
}
