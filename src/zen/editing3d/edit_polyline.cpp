/*
 * Drags, inserts and removes single points of a 3D polyline. A press finds a handle, after first
 * cutting the line if a cut button is down, and keeps the polyline, the index and the screen
 * depth. Drags turn the pointer into a place in the polyline's own coordinates, and follow3d()
 * stores it with the outline to draw. The point is written on release, or during the drag if live
 * is set. expose3d() has to run before and after follow3d(), as drawing the same ghost again
 * erases it.
 */
#include "editing3d/gesture3d.h"

#include <zen/pick.h>
#include <zen/polyline.h>
#include <zen/polyline3d.h>
#include <zen/polyline_producers.h>
#include <zen/report.h>

namespace {

constexpr const char* kPolyline = "Zen3dPolyline";

}

ZenEditPolylineProducer::ZenEditPolylineProducer(ZenScene* scene, ZenProducer* previous) : ZenProducer(scene, previous)
{
}

unsigned long ZenEditPolylineProducer::input3d(const ZenEvent& event)
{
    if (!theater())
        return 0;
    // The polyline may have left the theater since the press, and the code below would still write
    // to it.
    if (isEditing() && !ZenIsIn(theater(), m_current3d.get()))
        stop();

    switch (event.type) {
    case ZenButtonDown:
        stop(); // in case the last release was lost
        return press3d(event);
    case ZenButtonDragged:
        if (!isEditing())
            return 0;
        expose3d(nullptr);
        follow3d(placeUnder(event, m_current3d.get(), m_depth));
        expose3d(nullptr);
        if (live)
            activate3d(m_current3d.get(), m_index, m_point3d);
        return 1;
    case ZenButtonUp: {
        if (!isEditing())
            return 0;
        // Polyline and index are copied first because stop() ends the edit that holds them.
        Zen3dPolyline* const polyline = m_current3d.get();
        const long index = m_index;
        stop();
        // With live set, the last drag has written this point already.
        if (!live)
            activate3d(polyline, index, m_point3d);
        return 1;
    }
    case ZenPointerMoved:
        stop();
        return showPlace3d(event);
    case ZenKeyDown:
        return event.code == removeKey ? removeUnder3d(event) : 0;
    default:
        return 0;
    }
}

// A new point is dragged at once by its handle.
unsigned long ZenEditPolylineProducer::press3d(const ZenEvent& event)
{
    // cut3d() changes the theater's contents, and what follows from that may destroy this
    // producer. No member may be read after it until this watch has been asked.
    const ZenWatch<ZenProducer> exists(this);
    if (event.code & cutButtons) {
        Zen3dPolyline* const polyline = polyline3dUnder(event);
        if (!polyline)
            return 0;
        if (polyline->isSelected() && polyline->isResizeable()) {
            const long part = getCutIndex(polyline, {event.x, event.y});
            if (part == -1)
                return 0;
            // getCutIndex() has just filled the pick record, so it must be read before another
            // pick. Only the depth is taken from it; x and y come from the pointer.
            Zen3dPoint place = director()->pick3dRecord().point; // on the line
            scene()->toScreen(polyline).apply(place);
            cut3d(polyline, part, placeUnder(event, polyline, place.z));
        }
    }
    // The cut has used up the event even if nothing is left to grab with, hence 1.
    if (!exists || !theater())
        return 1;
    const ZenGrabbed grabbed =
        event.code & (moveButtons | cutButtons) ? ZenGrab(*this, event, kPolyline) : ZenGrabbed();
    if (!grabbed)
        return 0;
    const long index = grabbed.dragger->index;
    if (index >= static_cast<long>(static_cast<const Zen3dPolyline*>(grabbed.actor)->count()))
        return ZenError("ZenEditPolylineProducer::expose3d : Internal error.\n");
    if (index < 0)
        return 0;
    m_current3d = static_cast<Zen3dPolyline*>(grabbed.actor);
    m_index = index;
    // Later drags keep this depth, so the point moves in a plane parallel to the screen.
    m_depth = grabbed.dragger->depth;
    // Starts from the stored point and not from the pointer, so a release without a drag writes
    // the same point back.
    follow3d(m_current3d->points()[m_index]);
    scene()->setCursor(director()->positionToCursor(ZenCross));
    expose3d(nullptr);
    return 1;
}

unsigned long ZenEditPolylineProducer::showPlace3d(const ZenEvent& event)
{
    // A handle wins over the line it lies on, and the line is then not searched for at all.
    const bool isOnHandle = bool(ZenGrab(*this, event, kPolyline));
    const Zen3dPolyline* const polyline = isOnHandle ? nullptr : polyline3dUnder(event);
    const bool isOnLine = polyline && polyline->isSelected();
    scene()->setCursor(isOnHandle ? director()->positionToCursor(ZenCross)
                       : isOnLine ? director()->positionToCursor(ZenDotBox)
                                  : nullptr);
    return isOnHandle || isOnLine;
}

unsigned long ZenEditPolylineProducer::removeUnder3d(const ZenEvent& event)
{
    const ZenGrabbed grabbed = ZenGrab(*this, event, kPolyline);
    if (!grabbed)
        return 0;
    const long index = grabbed.dragger->index;
    // Ends a drag under way, whose index would no longer fit once a point is gone.
    abort();
    remove3d(static_cast<Zen3dPolyline*>(grabbed.actor), index);
    return 1;
}

Zen3dPolyline* ZenEditPolylineProducer::polyline3dUnder(const ZenEvent& event) const
{
    // The cast relies on kPolyline limiting the search to this class.
    return static_cast<Zen3dPolyline*>(theater()->contains({event.x, event.y}, scene(), 0, kPolyline, 0));
}

long ZenEditPolylineProducer::getCutIndex(Zen3dPolyline* polyline, const Zen2dPoint& point) const
{
    // If the hit part runs from point 2 to point 3, second is 3 and the result is 2. cut3d() then
    // inserts at 3, between the two.
    const bool isHit = ZenPick3dPolyline(point, polyline->count(), polyline->points(), scene(), polyline, 0);
    return isHit ? director()->pick3dRecord().second - 1 : -1; // known by where the part ends
}

Zen3dPoint ZenEditPolylineProducer::placeUnder(const ZenEvent& event, const Zen3dPolyline* polyline, float depth) const
{
    // Undoes what follow3d() does to a point, in reverse order: first screen to world, then world
    // to local. Without a matrix, or with one that has no inverse, the place stays in world
    // coordinates.
    Zen3dPoint place = theater()->snapToGrid(event.x, event.y, scene(), polyline->isInvariant());
    place.z = depth;
    scene()->fromScreen(polyline).apply(place);
    Zen3dMatrix toLocal;
    if (polyline->to3dWorld() && polyline->to3dWorld()->inverse(toLocal))
        toLocal.apply(place);
    return place;
}

// Remembers what the outline looks like: others may change the polyline before it is erased.
void ZenEditPolylineProducer::follow3d(const Zen3dPoint& point)
{
    const Zen3dPolyline* const polyline = m_current3d.get();
    m_point3d = point;
    m_outline.clear();
    const auto add = [&](Zen3dPoint place) {
        if (polyline->to3dWorld())
            polyline->to3dWorld()->apply(place);
        scene()->toScreen(polyline).apply(place);
        m_outline.push_back(place.to2dPoint());
    };
    // An inner point gives two lines and an end point one. With 5 points, index 2 yields the
    // places 1, 2 and 3, and index 0 yields 0 and 1.
    if (m_index > 0)
        add(polyline->points()[m_index - 1]);
    add(point);
    if (m_index + 1 < static_cast<long>(polyline->count()))
        add(polyline->points()[m_index + 1]);
}

void ZenEditPolylineProducer::expose3d(const Zen2dRegion*)
{
    if (!isEditing() || live || !scene())
        return;
    for (std::size_t i = 1; i < m_outline.size(); ++i)
        scene()->lineGhost(m_outline[i - 1], m_outline[i], 0);
}

template<class Change>
void ZenEditPolylineProducer::change3d(Change change)
{
    // Theater and watch are locals because change() may destroy the producer as well as the
    // theater. The watch is asked twice, since flushing can have effects of its own.
    ZenTheater* const theater = this->theater();
    const ZenWatch<ZenCast> exists(theater);
    theater->beginDrawing();
    change();
    if (exists)
        theater->flushDrawing(1);
    if (exists)
        theater->contentsChanged();
}

void ZenEditPolylineProducer::activate3d(Zen3dPolyline* polyline, long index, const Zen3dPoint& point)
{
    // The polyline may have lost points since the index was taken.
    if (index >= 0 && index < static_cast<long>(polyline->count()))
        change3d([&] { polyline->setPoint(static_cast<unsigned int>(index), point); });
}

void ZenEditPolylineProducer::cut3d(Zen3dPolyline* polyline, long cutIndex, const Zen3dPoint& point)
{
    if (cutIndex >= 0 && cutIndex < static_cast<long>(polyline->count()))
        change3d([&] { polyline->add(point, static_cast<int>(cutIndex + 1)); });
}

void ZenEditPolylineProducer::remove3d(Zen3dPolyline* polyline, long index)
{
    // Works on a copy, which setPoints() then puts in place of the old points as one change.
    // Removing index 1 of 4 leaves the old points 0, 2 and 3.
    std::vector<Zen3dPoint> points(polyline->points(), polyline->points() + polyline->count());
    if (index < 0 || index >= static_cast<long>(points.size()))
        return;
    // A line of two points keeps both, and the bell tells the user so.
    if (points.size() == 2)
        return director()->bell(0);
    points.erase(points.begin() + index);
    change3d([&] { polyline->setPoints(static_cast<unsigned int>(points.size()), points.data(), 0); });
}
