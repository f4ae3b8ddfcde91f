/*
 * Converts between the pointer and the coordinates of a 3D polyline, and draws the ghost of an
 * edit. placeInSpace() goes from the screen to the polyline and seenInSpace() goes back, so their
 * steps mirror each other.
 */
#include "editing3d/gesture3d.h"

#include <zen/pick.h>
#include <zen/polyline3d.h>
#include <zen/polyline_producers.h>

long ZenEditPolylineProducer::getCutIndex(Zen3dPolyline* polyline, const Zen2dPoint& point) const
{
    // A hit between points 2 and 3 has second at 3 and gives 2; a miss gives -1.
    const bool isHit = ZenPick3dPolyline(point, polyline->count(), polyline->points(), scene(), polyline, 0);
    return isHit ? director()->pick3dRecord().second - 1 : -1; // a part has the index of the point where it begins
}

Zen3dPoint ZenEditPolylineProducer::placeInSpace(const ZenEvent& event, const ZenActor* polyline, float depth) const
{
    Zen3dPoint place = theater()->snapToGrid(event.x, event.y, scene(), polyline->isInvariant());
    // The pointer has no depth of its own, so the caller's replaces whatever the grid left in z.
    // This must come before fromScreen(), which needs all three coordinates.
    place.z = depth;
    scene()->fromScreen(polyline).apply(place);
    Zen3dMatrix toLocal;
    if (polyline->to3dWorld() && polyline->to3dWorld()->inverse(toLocal))
        toLocal.apply(place);
    return place;
}

// At the depth where the line was picked last.
Zen3dPoint ZenEditPolylineProducer::placeOnLine(const ZenEvent& event, const ZenActor* polyline) const
{
    // Valid only right after a pick of this line, as the next pick overwrites the record.
    Zen3dPoint place = director()->pick3dRecord().point;
    scene()->toScreen(polyline).apply(place);
    return placeInSpace(event, polyline, place.z);
}

Zen3dPoint ZenEditPolylineProducer::seenInSpace(Zen3dPoint place) const
{
    const ZenActor* const polyline = m_current.get();
    if (polyline->to3dWorld())
        polyline->to3dWorld()->apply(place);
    scene()->toScreen(polyline).apply(place);
    return place;
}

void ZenEditPolylineProducer::expose3d(const Zen2dRegion*)
{
    if (!isEditing() || live || !scene())
        return;
    for (std::size_t i = 1; i < m_outline.size(); ++i)
        scene()->lineGhost(m_outline[i - 1], m_outline[i], 0);
}
