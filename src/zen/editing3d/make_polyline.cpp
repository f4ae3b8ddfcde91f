/*
 * Builds a polyline from clicks. The first press of button 1 only stores a point, the second
 * creates the line from both, and later ones add to it; button 2 or 3 adds a last point and ends
 * the work. In between, a ghost runs from the last point to the pointer. It is computed from
 * m_last3d and m_current3d, so expose3d() must erase it before either changes.
 */
#include "editing3d/gesture3d.h"

#include <zen/polyline.h>
#include <zen/polyline_producers.h>
#include <zen/report.h>
#include <zen/spline_path3d.h>

ZenMakePolylineProducer::ZenMakePolylineProducer(ZenScene* scene, ZenProducer* previous, unsigned long filled,
                                                 unsigned int layer) :
    ZenProducer(scene, previous),
    filled(filled), layer(layer)
{
}

Zen3dPoint ZenMakePolylineProducer::placeUnder(const ZenEvent& event) const
{
    Zen3dPoint place = theater()->snapToGrid(event.x, event.y, scene(), 0);
    toWorld(0)->apply(place);
    return place;
}

unsigned long ZenMakePolylineProducer::input3d(const ZenEvent& event)
{
    if (!theater())
        return 0;
    // m_hasLine remembers that a line was made, even when m_line3d no longer leads to it. A line
    // taken out of the theater thus ends the work.
    if (m_hasLine && !ZenIsIn(theater(), m_line3d.get()))
        abort();

    const Zen3dPoint point = placeUnder(event);
    switch (event.type) {
    case ZenButtonDown:
        if (event.code == ZenButton1) {
            expose3d(nullptr);
            // With both equal, expose3d() draws nothing until the pointer moves.
            m_last3d = m_current3d = point;
            if (m_inProgress) {
                addPoint(point, -1);
            } else {
                m_first3d = point;
                m_inProgress = true;
            }
            return 1;
        }
        if (!m_inProgress || (event.code != ZenButton2 && event.code != ZenButton3))
            return 0;
        // Must come before m_inProgress is cleared, or expose3d() would return early and leave the
        // ghost on the screen.
        expose3d(nullptr);
        m_inProgress = false;
        {
            // Adding a point may destroy this producer, so letGo() is called only if it still
            // exists.
            const ZenWatch<ZenProducer> exists(this);
            // After a single click there is no line yet, and ending then creates none.
            if (m_line3d)
                addPoint(point, -1);
            if (exists)
                letGo();
        }
        return 1;
    case ZenPointerMoved:
    case ZenButtonDragged:
        if (!m_inProgress)
            return 0;
        expose3d(nullptr);
        m_current3d = point;
        expose3d(nullptr);
        return 1;
    default:
        return 0;
    }
}

void ZenMakePolylineProducer::expose3d(const Zen2dRegion*)
{
    if (!m_inProgress || m_current3d == m_last3d || !scene())
        return;
    Zen3dPoint from = m_last3d, to = m_current3d;
    // Works on copies, because the members have to stay in world coordinates.
    toScene(0)->apply(from);
    toScene(0)->apply(to);
    scene()->lineGhost(from.to2dPoint(), to.to2dPoint(), 0);
}

void ZenMakePolylineProducer::addPoint(const Zen3dPoint& point, int position)
{
    if (m_line3d)
        return m_line3d->add(point, position);
    // Clicks at A, B and C come here twice: B creates the line from A and B, and C is added to it
    // above.
    Zen3dPoint points[] = {m_first3d, point};
    Zen3dPolyline* const line = makeLine3d(2, points);
    line->lightOn(0);
    // Set before append(), so that whatever append() sets off finds the line already known.
    m_line3d = line;
    m_hasLine = true;
    theater()->append(line, layer);
}

Zen3dPolyline* ZenMakePolylineProducer::makeLine3d(unsigned int count, Zen3dPoint* points) const
{
    return new Zen3dPolyline(director(), count, points, 1, nullptr);
}

const char* ZenMakeSplinePathProducer::className() const
{
    return "MakeSplinePath";
}

Zen3dPolyline* ZenMakeSplinePathProducer::makeLine3d(unsigned int count, Zen3dPoint* points) const
{
    return new Zen3dSplinePath(director(), count, points, 1, nullptr);
}

ZenMakePolylineRectangleProducer::ZenMakePolylineRectangleProducer(ZenScene* scene, ZenProducer* previous,
                                                                   unsigned long filled, unsigned short layer) :
    ZenRectangleProducer(scene, previous),
    filled(filled), layer(layer)
{
}

void ZenMakePolylineRectangleProducer::activate3d(const Zen2dRect&)
{
    ZenError("ZenMakePolylineRectangleProducer::activate3d: Not implemented.\n");
}
