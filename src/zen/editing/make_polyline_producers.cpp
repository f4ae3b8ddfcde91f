/*
 * Lets the user make a polyline press by press, and a rectangular one by pulling out a rectangle.
 * The first press with button 1 only stores a point; the second creates the line and appends it to
 * the stage or theater, and later presses extend that same line. Between presses a ghost runs from
 * m_last to m_current. Button 2 or 3 ends the line, after which the mode lets go of it but leaves
 * it in place.
 */
#include "editing/gesture.h"

#include <zen/polyline.h>
#include <zen/polyline3d.h>
#include <zen/polyline_producers.h>

#include <cstdlib>

namespace {

constexpr int kSamePlace = 6; // presses closer than this, in pixels, are at the same place

// Both distances have to be small: points 5 apart in x and in y are close, points 6 apart in x
// alone are not.
bool areClose(const Zen2dPoint& a, const Zen2dPoint& b)
{
    return std::abs(0l + a.x - b.x) < kSamePlace && std::abs(0l + a.y - b.y) < kSamePlace;
}

} // namespace

ZenMakePolylineProducer::ZenMakePolylineProducer(ZenStage* stage, ZenProducer* previous, unsigned long filled,
                                                 unsigned int layer) :
    ZenProducer(stage, previous),
    filled(filled), layer(layer)
{
}

ZenMakePolylineProducer::ZenMakePolylineProducer(ZenScene* scene, ZenProducer* previous, unsigned long filled,
                                                 unsigned int layer) :
    ZenProducer(scene, previous),
    filled(filled), layer(layer)
{
}

ZenMakePolylineProducer::~ZenMakePolylineProducer()
{
    letGo();
}

Zen2dPolyline* ZenMakePolylineProducer::line() const
{
    return dynamic_cast<Zen2dPolyline*>(m_line.get());
}

Zen3dPolyline* ZenMakePolylineProducer::line3d() const
{
    return dynamic_cast<Zen3dPolyline*>(m_line.get());
}

unsigned long ZenMakePolylineProducer::input(const ZenEvent& event)
{
    const ZenFeedbackScope scope;
    // The pointer alone cannot tell a line that was deleted from one that was not yet made, as it
    // is null in both cases. m_hasLine makes the difference, and a lost line ends the mode's work.
    if (m_hasLine && !isHere(m_line.get()))
        abort();

    switch (event.type) {
    case ZenButtonDown: {
        // Button 1 can start a line, but the other two count only while one is in progress; before
        // that their presses are left to others.
        if (event.code != ZenButton1 && (!m_inProgress || (event.code != ZenButton2 && event.code != ZenButton3)))
            return 0;
        if (event.count > 1) // the first press of the double click has placed the point
            return 1;
        {
            // The ghost has to be gone before the line gets its new point. The block ends first,
            // so that ZenShowFeedback() can bring the window up to date without it.
            const ZenFeedbackChange change(this);
            m_current = m_last; // draws nothing
        }
        if (ZenShowFeedback(this))
            event.code == ZenButton1 ? place(placeUnder(event)) : finish(event);
        return 1;
    }
    case ZenPointerMoved:
    case ZenButtonDragged: {
        if (!m_inProgress)
            return 0;
        const ZenFeedbackChange change(this);
        m_current = placeUnder(event);
        return 1;
    }
    default:
        return 0;
    }
}

ZenPointedPlace ZenMakePolylineProducer::placeUnder(const ZenEvent& event) const
{
    return stage() ? ZenPointedPlace{ZenPointedOnGrid(stage(), event), {}} : ZenPointedPlace{{}, placeInWorld(event)};
}

void ZenMakePolylineProducer::place(const ZenPointedPlace& point)
{
    // For presses at A, B and C, A is only kept in m_first, B creates the line from A to B, and C
    // is added to it. The ghost then starts from the newest point, with no length yet.
    m_last = m_current = point;
    if (m_inProgress)
        return add(point);
    m_first = point;
    m_inProgress = true;
}

void ZenMakePolylineProducer::finish(const ZenEvent& event)
{
    m_inProgress = false;
    const ZenWatch<ZenProducer> exists(this);
    // The comparison is made in the window, so the last point is transformed first. If it is at
    // (100, 100) and the snapped pointer at (104, 97), the press ends the line without another
    // point. In a scene the final press does add its point.
    const bool isOnLast =
        stage() && areClose(stage()->snapToGrid({event.x, event.y}), ZenTransformed(m_last.onStage, toStage()));
    // After a single press there is no line yet, so ending the mode then creates nothing.
    if (m_line && !isOnLast)
        add(placeUnder(event));
    if (exists)
        letGo();
}

// Deletes a line that was removed from its stage or theater, because nobody else owns such a line.
void ZenMakePolylineProducer::letGo()
{
    ZenActor* const line = m_line.get();
    m_line = nullptr;
    m_hasLine = false;
    if (line && !line->getStage() && !line->getTheater())
        delete line;
}

void ZenMakePolylineProducer::expose2d(const Zen2dRegion* region)
{
    if (!m_inProgress || m_current == m_last)
        return;
    const ZenDrawingScope drawing(stage(), region);
    stage()->line(stage()->ghostMakeUp(), m_last.onStage, m_current.onStage, toStage());
    // A filled line also shows the edge that would close it. While there is just one point this
    // edge would coincide with the first ghost line, and drawing the same line twice would erase
    // it.
    if (filled && m_last != m_first)
        stage()->line(stage()->ghostMakeUp(), m_first.onStage, m_current.onStage, toStage());
}

void ZenMakePolylineProducer::abort()
{
    const ZenFeedbackScope scope;
    // This must precede init(), because expose2d draws nothing once m_inProgress is false and the
    // ghost would stay.
    expose();
    init();
}

void ZenMakePolylineProducer::init()
{
    m_inProgress = false;
    letGo();
}

const char* ZenMakePolylineProducer::className() const
{
    return "MakePolyline";
}

void ZenMakePolylineProducer::add(const ZenPointedPlace& point)
{
    if (stage())
        addPoint(point.onStage, -1);
    else
        addPoint(point.inWorld, -1);
}

void ZenMakePolylineProducer::addPoint(const Zen2dPoint& point, int position)
{
    if (Zen2dPolyline* const line = this->line())
        return line->add(point, position);
    // The first point has waited in m_first until now, since a line is created with two points.
    // The position does not matter here.
    Zen2dPoint points[] = {m_first.onStage, point};
    show(new Zen2dPolyline(director(), 2, points, 1, filled, nullptr));
}

void ZenMakePolylineProducer::addPoint(const Zen3dPoint& point, int position)
{
    if (Zen3dPolyline* const line = line3d())
        return line->add(point, position);
    Zen3dPoint points[] = {m_first.inWorld, point};
    Zen3dPolyline* const line = makeLine3d(2, points);
    line->lightOn(0);
    show(line);
}

void ZenMakePolylineProducer::show(ZenActor* line)
{
    // The line is recorded before it is appended, so that input() notices at the next event if it
    // has since been removed or deleted.
    m_line = line;
    m_hasLine = true;
    cast()->append(line, layer);
}

ZenMakePolylineRectangleProducer::ZenMakePolylineRectangleProducer(ZenStage* stage, ZenProducer* previous,
                                                                   unsigned long filled, unsigned short layer) :
    ZenRectangleProducer(stage, previous),
    filled(filled), layer(layer)
{
}

const char* ZenMakePolylineRectangleProducer::className() const
{
    return "MakeRectanglePolyline";
}

void ZenMakePolylineRectangleProducer::ghost2d(const ZenMakeUp* makeUp, const Zen2dRect& rect)
{
    stage()->rectangle(makeUp, rect, filled, nullptr);
}

void ZenMakePolylineRectangleProducer::activate2d(const Zen2dRect& rect)
{
    // One side may be zero: 40 by 0 still makes a polyline.
    if (rect.w || rect.h) // a mere click makes no polyline
        stage()->append(new Zen2dPolyline(director(), rect, filled, nullptr), layer);
}
