/*
 * Keeps a run of connected points together with m_box, which is stored and not computed on
 * request. So each change of the points must be followed by computeBBox and then takeAPicture, all
 * between beginDrawing and flushDrawing. computeBBox passes its result to setBox, which opens a
 * drawing pair of its own, so these pairs are nested. Drawing, picking and handles read the points
 * directly.
 */
#include "foundation/scratch_array.h"
#include "scene3d/handle.h"
#include "stream/read_points.h"

#include <zen/pick.h>
#include <zen/polyline3d.h>
#include <zen/report.h>
#include <zen/scene.h>

#include <algorithm>

static const zeninitZen3dPolyline registration("Zen3dPolyline", "Zen3dActor");

// One static array serves all callers, so a result must be used before the next request.
Zen3dPoint* ZenAlloc3dPolylineDraggerPoints(unsigned int count)
{
    static constinit ZenScratchArray<Zen3dPoint> points;
    return points.get(count);
}

Zen3dPolyline::Zen3dPolyline(ZenDirector* director, unsigned int count, Zen3dPoint* points, unsigned long copy,
                             ZenMakeUp* makeUp) :
    ZenActorClass(director, makeUp)
{
    if (count == 0)
        ZenError("Zen3dPolyline : Polyline with 0 points\n");
    // `copy` is the opposite of the flag that `take` expects, which setPoints passes on unchanged.
    // A count of 0 is reported, but the object is still built.
    m_points.take(count, points, !copy);
    Zen3dPolyline::computeBBox();
}

Zen3dPolyline::Zen3dPolyline(const Zen3dPolyline& other) : ZenActorClass(other), m_points(other.m_points)
{
    Zen3dPolyline::computeBBox();
}

Zen3dPolyline::Zen3dPolyline(ZenIStream& in) : ZenActorClass(in)
{
    m_points.own(ZenReadPointList<Zen3dPoint>(in));
    Zen3dPolyline::computeBBox();
}

Zen3dPolyline::~Zen3dPolyline()
{
    leaveContainer();
}

void Zen3dPolyline::write(ZenOStream& out) const
{
    Zen3dActor::write(out);
    ZenWritePointList(out, m_points);
}

void Zen3dPolyline::setPoints(unsigned int count, Zen3dPoint* points, unsigned long keepArray)
{
    beginDrawing(1);
    m_points.take(count, points, keepArray);
    computeBBox();
    takeAPicture();
    flushDrawing(1);
}

void Zen3dPolyline::setPoint(unsigned int index, const Zen3dPoint& point)
{
    if (index >= count())
        return;
    beginDrawing(1);
    m_points[index] = point;
    computeBBox();
    takeAPicture();
    flushDrawing(1);
}

void Zen3dPolyline::add(const Zen3dPoint& point, int position)
{
    beginDrawing(1);
    // The old box can only be extended if the point went to the end and others were there before.
    // The first point needs a new box, or the origin of the empty one would stay inside.
    m_appends = m_points.insert(point, position) && count() > 1;
    computeBBox();
    m_appends = false;
    takeAPicture();
    flushDrawing(1);
}

void Zen3dPolyline::setBox(const Zen3dVolume& box)
{
    beginDrawing(1);
    m_box = box;
    dropPictures();
    flushDrawing(1);
}

void Zen3dPolyline::computeBBox()
{
    Zen3dVolume box = m_appends ? m_box : Zen3dVolume();
    // Starts at a point of the line, since a default origin would otherwise count as part of it.
    // When a third point is appended, the loop below visits only number 2.
    if (!m_appends && count())
        box.origin = m_points[0];
    for (unsigned int next = m_appends ? count() - 1 : 0; next < count(); ++next)
        box.extendBy(m_points[next]);
    setBox(box);
}

void Zen3dPolyline::draw3d(const ZenScene* scene) const
{
    scene->polyLine(makeUp(), count(), points(), 0, nullptr);
}

Zen3dVolume Zen3dPolyline::bbox3d(unsigned long inWorld) const
{
    return Zen3dActor::inWorld(m_box, inWorld);
}

unsigned long Zen3dPolyline::contains3d(const Zen2dPoint& point, const ZenScene* scene) const
{
    // The test of the base class comes first and spares the walk along the segments when it fails.
    return ZenActor::contains3d(point, scene) && ZenPick3dPolyline(point, count(), points(), scene, this, 0);
}

Zen3dPoint* Zen3dPolyline::draggerVertex3d(unsigned int& count, unsigned long inWorld) const
{
    count = m_points.size();
    // Here the caller gets the actor's own points, not a copy: writing to them would change the
    // line without renewing m_box.
    if (!inWorld || !to3dWorld())
        return points();
    Zen3dPoint* const handles = ZenAlloc3dPolylineDraggerPoints(count);
    std::copy(m_points.begin(), m_points.end(), handles);
    for (unsigned int i = 0; i < count; ++i)
        to3dWorld()->apply(handles[i]);
    return handles;
}

void Zen3dPolyline::draggerDraw3d(const ZenScene* scene) const
{
    unsigned int count = 0;
    const Zen3dPoint* const handles = draggerVertex3d(count, 0);
    if (count)
        scene->markers(scene->makeUp(), count, handles, nullptr);
}

Zen3dDragger* Zen3dPolyline::dragger3d(const Zen2dPoint& point, const Zen3dMatrix* toScreen,
                                       const Zen3dMatrix* fromScreen)
{
    if (!isSelected())
        return nullptr;
    unsigned int count = 0;
    const Zen3dPoint* const handles = draggerVertex3d(count, 1);
    const ZenHandleSearch search(ZenHandleMakeUp(this), point, toScreen, fromScreen);
    // Where handles overlap, the one with the lowest number wins, and that number goes to the
    // dragger.
    for (unsigned int i = 0; i < count; ++i)
        if (search.hits(handles[i]))
            return search.grab(getDefault3dDragger(), ZenCross, i, handles[i]);
    return nullptr;
}
