/*
 * Keeps a segment as two end points and uses them directly for drawing, picking, the box and the
 * stream. A change of the ends runs between beginDrawing and flushDrawing, with takeAPicture after
 * the new values are set. A selected line also offers its ends as handles, and a hit on one of
 * them starts a dragger.
 */
#include "scene3d/handle.h"

#include <zen/line3d.h>
#include <zen/pick.h>
#include <zen/scene.h>
#include <zen/stream.h>

static const zeninitZen3dLine registration("Zen3dLine", "Zen3dActor");

Zen3dLine::Zen3dLine(ZenDirector* director, const Zen3dPoint& from, const Zen3dPoint& to, ZenMakeUp* makeUp) :
    ZenActorClass(director, makeUp), m_from(from), m_to(to)
{
}

Zen3dLine::Zen3dLine(const Zen3dLine& other) : ZenActorClass(other), m_from(other.m_from), m_to(other.m_to) {}

Zen3dLine::Zen3dLine(ZenIStream& in) : ZenActorClass(in)
{
    in >> m_from >> m_to;
}

// Leaves the container here, while virtual calls still reach this class; in a base destructor they
// no longer would.
Zen3dLine::~Zen3dLine()
{
    leaveContainer();
}

void Zen3dLine::write(ZenOStream& out) const
{
    Zen3dActor::write(out);
    out.writeComments("Zen3dLine class", 1);
    out << m_from << m_to;
}

void Zen3dLine::setLine(const Zen3dPoint& from, const Zen3dPoint& to)
{
    const Zen3dPoint end = to; // a copy: `to` may be m_from, which changes first
    beginDrawing(1);
    m_from = from;
    m_to = end;
    takeAPicture();
    flushDrawing(1);
}

void Zen3dLine::draw3d(const ZenScene* scene) const
{
    scene->line(makeUp(), m_from, m_to);
}

Zen3dVolume Zen3dLine::bbox3d(unsigned long inWorld) const
{
    return Zen3dActor::inWorld(Zen3dVolume(m_from, {}).extendBy(m_to), inWorld);
}

unsigned long Zen3dLine::contains3d(const Zen2dPoint& point, const ZenScene* scene) const
{
    return ZenPick3dLine(point, m_from, m_to, scene, this);
}

Zen3dPoint* Zen3dLine::draggerVertex3d(unsigned int& count, unsigned long inWorld) const
{
    // All lines share this array, so the result holds only until the next call.
    static Zen3dPoint ends[2];
    ends[0] = m_from;
    ends[1] = m_to;
    if (inWorld && to3dWorld())
        for (Zen3dPoint& end : ends)
            to3dWorld()->apply(end);
    count = 2;
    return ends;
}

void Zen3dLine::draggerDraw3d(const ZenScene* scene) const
{
    unsigned int count = 0;
    const Zen3dPoint* const ends = draggerVertex3d(count, 0);
    scene->markers(scene->makeUp(), count, ends, nullptr);
}

Zen3dDragger* Zen3dLine::dragger3d(const Zen2dPoint& point, const Zen3dMatrix* toScreen, const Zen3dMatrix* fromScreen)
{
    unsigned int count = 0;
    const Zen3dPoint* const ends = isSelected() ? draggerVertex3d(count, 1) : nullptr;
    // The count stays 0 for a line that is not selected.
    if (count != 2)
        return nullptr;
    const ZenHandleSearch search(ZenHandleMakeUp(this), point, toScreen, fromScreen);
    // m_to is tried first and wins where both handles lie under the pointer. The dragger gets
    // position 2 for it and 1 for m_from, and the other end as well.
    const int hit = search.hits(ends[1], ends[0]) ? 1 : search.hits(ends[0], ends[1]) ? 0 : -1;
    if (hit < 0)
        return nullptr;
    return search.grab(get3dLineDragger(), ZenPosition(hit + 1), 2, ends[hit], ends[1 - hit]);
}
