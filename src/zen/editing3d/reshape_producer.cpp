/*
 * Scales an actor by dragging one of its handles. grasp() stores the actor's matrix and its
 * inverse in a grip, followInSpace() moves the grip's point, and compute3d() derives scale and
 * translation from it in local coordinates. reshapeInSpace() applies them, on release or during
 * the drag if direct is set. Otherwise placeGhost() prepares the screen points that expose3d()
 * draws, and the same points must be drawn again to erase them. Points of polylines are left to
 * m_editPolyline, which shares scene and theater.
 */
#include "editing/reshape_grip.h"
#include "editing3d/gesture3d.h"
#include "scene3d/handle.h"

#include <zen/makeup.h>
#include <zen/outline.h>
#include <zen/polyline_producers.h>
#include <zen/report.h>

#include <cmath>

void ZenReshapeProducer::setTheater(ZenTheater* theater)
{
    ZenProducer::setTheater(theater);
    // The inner producer needs the same theater, or its edits would go to another one.
    m_editPolyline->setTheater(theater);
}

void ZenReshapeProducer::setScene(ZenScene* scene)
{
    ZenProducer::setScene(scene);
    m_editPolyline->setScene(scene);
}

void ZenReshapeProducer::grasp(const ZenEvent& event, Zen3dDragger* dragger)
{
    m_grip = std::make_unique<Grip>(dragger);
    // The matrix at the press stays the base of the whole gesture, even while a direct drag
    // changes the actor.
    m_grip->base = ZenMatrixOf(m_actor.get());
    m_grip->base.inverse(m_grip->toLocal);
    m_grip->point = dragger->vertex;
    m_grip->toLocal.apply(m_grip->point);
    m_grip->dragger->onButtonDown({event.x, event.y}, scene());
    if (!direct)
        placeGhost();
    expose();
}

void ZenReshapeProducer::followInSpace(const ZenEvent& event)
{
    if (event.type == ZenButtonUp) {
        m_grip->dragger->onButtonUp();
        if (direct)
            return stop();
        // Called for the scale and translation it leaves in the grip. The release brings no new
        // point; the one from the last drag counts.
        compute3d();
        // stop() ends the gesture and its grip, so the values are copied and the actor is watched
        // from here on.
        const Grip last = *m_grip;
        const ZenWatch<ZenActor> actor(m_actor);
        stop();
        if (ZenShowFeedback(this) && isHere(actor.get()))
            reshapeInSpace(actor.get(), last);
        return;
    }
    const ZenBracket changes(theater());
    // Erases the old ghost before placeGhost() overwrites its points.
    expose();
    m_grip->dragger->onButtonDragged({event.x, event.y}, m_grip->point);
    // The dragger delivers the point in world coordinates, but compute3d() works in local ones.
    m_grip->toLocal.apply(m_grip->point);
    if (direct) {
        compute3d();
        // Showing feedback may end the gesture or remove the actor, so both are checked again.
        if (ZenShowFeedback(this) && m_grip && isHere(m_actor.get()))
            reshapeInSpace(m_actor.get(), *m_grip);
        return;
    }
    placeGhost();
    expose();
}

// Ignores a size of almost 0, from which the actor could not grow again.
void ZenReshapeProducer::reshapeInSpace(ZenActor* actor, const Grip& grip)
{
    constexpr float nothing = 1e-4f;
    if (std::fabs(grip.scale.x) < nothing || std::fabs(grip.scale.y) < nothing || std::fabs(grip.scale.z) < nothing)
        return;
    const ZenBracket bracket(theater());
    activate3d(actor, grip.scale.x, grip.scale.y, grip.scale.z, grip.translation, grip.base);
}

void ZenReshapeProducer::activate3d(ZenActor* actor, const float& sx, const float& sy, const float& sz,
                                    const Zen3dPoint& translation, const Zen3dMatrix& base)
{
    Zen3dMatrix change;
    change.scale(sx, sy, sz, 0).translate(translation.x, translation.y, translation.z, 1);
    // Built on the matrix from the press, so the steps of a direct drag do not pile up: a scale of
    // 2 followed by 3 ends at 3, not 6.
    change = base * change;
    const ZenContentsBracket bracket(theater());
    actor->to3dWorld(&change);
}

Zen3dVolume ZenReshapeProducer::compute3d()
{
    ZenActor* const actor = m_actor.get();
    if (!actor || !m_grip) {
        ZenError("ZenReshapeProducer::compute3d : Internal error (1).\n");
        return {};
    }
    Grip& grip = *m_grip;
    Zen3dPoint fixed;
    // Gets the point that stays in place, in world coordinates like the dragged one. Without it
    // the grip keeps its former values.
    if (!grip.dragger->userVertex(fixed, 1))
        return {};
    grip.toLocal.apply(fixed);

    const Zen3dVolume box = actor->bbox3d(0);
    Zen3dPoint low = fixed, high = grip.point;
    // The handle of a face moves this face only. It is drawn a little away from the face.
    if (m_handle & ZenCentre && !actor->isSubtypeOf("Zen3dLine")) {
        // The order must match the handles of the faces, which follow the 8 corners: side i
        // belongs to handles[8 + i].
        constexpr struct {
            int position;
            float Zen3dPoint::*axis;
            bool isHigh;
        } sides[] = {{ZenLeft, &Zen3dPoint::x, false},   {ZenRight, &Zen3dPoint::x, true},
                     {ZenBottom, &Zen3dPoint::y, false}, {ZenTop, &Zen3dPoint::y, true},
                     {ZenBack, &Zen3dPoint::z, false},   {ZenFront, &Zen3dPoint::z, true}};
        unsigned int count = 0;
        const Zen3dPoint* const handles = actor->draggerVertex3d(count, 0);
        if (count != kBoxHandles) {
            ZenError("ZenReshapeProducer::compute3d : Internal error (2).\n");
            return {};
        }
        low = box.origin;
        high = box.corner();
        bool isKnown = false;
        for (std::size_t i = 0; i < std::size(sides); ++i) {
            if (m_handle != (ZenCentre | sides[i].position))
                continue;
            Zen3dPoint& corner = sides[i].isHigh ? high : low; // GCC 12 copies the point within a larger expression
            // Adds only the way from the handle to the grip, so the gap between face and handle
            // does not count. With a right face at 10, its handle at 12 and the grip at 15, the
            // face goes to 13.
            corner.*sides[i].axis += grip.point.*sides[i].axis - handles[8 + i].*sides[i].axis;
            isKnown = true;
        }
        if (!isKnown) {
            ZenError("ZenReshapeProducer::compute3d : Internal error (4).\n");
            return {};
        }
    }
    // The grip may have passed the fixed point, so low and high need not be in order. Values of 5
    // and 2 span 2 to 5.
    const Zen3dVolume volume = Zen3dVolume(low, {}).extendBy(high);
    const Zen3dMatrix change = ZenCompute3dMatrix(box, volume, 0, 0, 0);
    grip.translation = {};
    // The origin ends up at the translation, since scaling leaves it where it is.
    change.apply(grip.translation);
    grip.scale = {change.m[0][0], change.m[1][1], change.m[2][2]};
    return volume;
}

void ZenReshapeProducer::placeGhost()
{
    // Must come first, as it also brings the grip's scale and translation up to date.
    const Zen3dVolume volume = compute3d();
    std::vector<Zen3dPoint>& ghost = m_grip->ghost;
    if (m_actor->isSubtypeOf("Zen3dLine")) {
        // A line has no box; its ghost joins the fixed end to the dragged one.
        ghost = {{}, m_grip->point};
        m_grip->dragger->userVertex(ghost[0], 1);
        m_grip->toLocal.apply(ghost[0]);
    } else {
        ghost.resize(kBoxHandles);
        ZenPlaceBoxHandles(volume, ghost.data());
    }
    for (Zen3dPoint& point : ghost) {
        // Local to world, then world to screen. The results are stored, so erasing does not depend
        // on where the actor is by then.
        m_grip->base.apply(point);
        scene()->toScreen(m_actor.get()).apply(point);
    }
}

void ZenReshapeProducer::expose3d(const Zen2dRegion* region)
{
    // Comes before the checks below, because a point may be dragged while this producer holds no
    // grip.
    m_editPolyline->expose3d(region);
    if (direct || !m_grip || !scene())
        return;
    const std::vector<Zen3dPoint>& ghost = m_grip->ghost;
    const bool isBox = ghost.size() == kBoxHandles;
    if (isBox)
        scene()->boxGhost(ghost.data(), 0);
    // In a box, the pairs 8-9, 10-11 and 12-13 join the handles of opposite faces. A line has the
    // single pair 0-1.
    for (std::size_t i = isBox ? 8 : 0; i + 1 < ghost.size(); i += 2)
        scene()->lineGhost(ghost[i].to2dPoint(), ghost[i + 1].to2dPoint(), 0);
    const int size = director()->defaultMakeUp()->markerScale() + 1;
    for (const Zen3dPoint& point : ghost) {
        const Zen2dPoint place = point.to2dPoint();
        // Centred on the point: a marker scale of 3 gives a size of 4 and a square of 8 by 8.
        scene()->rectangleGhost(Zen2dRect(place.x - size, place.y - size, 2 * size, 2 * size), 1, 0);
    }
}
