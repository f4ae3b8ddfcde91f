/*
 * Supplies places, the ghost line and the new actor for drawing a polyline or a spline path point
 * by point. Points are kept in world coordinates and converted to the scene only when the ghost is
 * drawn. The two makeLine3d() methods take the same arguments and differ only in the class they
 * create.
 */
#include "editing3d/gesture3d.h"

#include <zen/polyline.h>
#include <zen/polyline_producers.h>
#include <zen/report.h>
#include <zen/spline_path3d.h>

Zen3dPoint ZenMakePolylineProducer::placeInWorld(const ZenEvent& event) const
{
    Zen3dPoint place = theater()->snapToGrid(event.x, event.y, scene(), 0);
    toWorld(0)->apply(place);
    return place;
}

void ZenMakePolylineProducer::expose3d(const Zen2dRegion*)
{
    // Equal places would give a ghost of no length, so nothing is drawn before the pointer leaves
    // the last point.
    if (!m_inProgress || m_current == m_last || !scene())
        return;
    // Copies, since apply() changes its argument and the members must stay in world coordinates.
    Zen3dPoint from = m_last.inWorld, to = m_current.inWorld;
    toScene(0)->apply(from);
    toScene(0)->apply(to);
    scene()->lineGhost(from.to2dPoint(), to.to2dPoint(), 0);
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
