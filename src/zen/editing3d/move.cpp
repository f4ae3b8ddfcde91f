/*
 * Selects the actor under the pointer and moves the whole selection with it. A press stores the
 * depth and the start, and drags update the current place. With direct set, drags move the actors
 * at once; otherwise they show boxes, and the release makes the move. Places are in world
 * coordinates, while the boxes are kept as screen points so that the same ones can be drawn again
 * to erase them.
 */
#include "editing3d/gesture3d.h"

#include <zen/select_producers.h>

#include <cmath>

ZenMoveProducer::ZenMoveProducer(ZenScene* scene, ZenProducer* previous) : ZenProducer(scene, previous) {}

unsigned long ZenMoveProducer::input3d(const ZenEvent& event)
{
    if (m_dragging && !ZenIsIn(theater(), m_actor.get()))
        abort();
    if (!(event.code & buttons) || !theater())
        return 0;
    if (event.type == ZenButtonDown)
        return press3d(event);
    if (!m_dragging || (event.type != ZenButtonDragged && event.type != ZenButtonUp))
        return 0;
    if (event.type == ZenButtonDragged)
        drag3d(event);
    else
        release3d();
    return 1;
}

// At the depth of what was pressed.
Zen3dPoint ZenMoveProducer::placeUnder(const ZenEvent& event) const
{
    Zen3dPoint place = theater()->snapToGrid(event.x, event.y, scene(), 0);
    // Without a fixed depth, the same pointer movement would give different distances in a
    // perspective view.
    place.z = m_depth;
    toWorld(0)->apply(place);
    return place;
}

unsigned long ZenMoveProducer::press3d(const ZenEvent& event)
{
    abort(); // in case the last release was lost
    m_boxes.clear();
    ZenActor* const actor = theater()->contains({event.x, event.y}, scene(), 0, nullptr, 0);
    if (!actor) {
        theater()->deSelect();
        return 0;
    }
    if (ZenHeldWith(event) == ZenShiftModifier) {
        actor->setSelected(1);
        return 1;
    }
    // Taken before the selection changes below, because release3d() needs the state from before
    // the press.
    m_wasSelected = actor->isSelected();
    // An actor that cannot be moved is still selected, but no drag begins.
    if (actor->isMoveable()) {
        m_actor = actor;
        m_dragging = true;
        // Has to come before placeUnder(), which uses this depth.
        m_depth = ZenDepthUnder({event.x, event.y}, actor, scene());
        m_start3d = m_current3d = placeUnder(event);
    }
    if (!m_wasSelected)
        ZenSelectAlone(theater(), actor);
    return 1;
}

void ZenMoveProducer::drag3d(const ZenEvent& event)
{
    if (direct) {
        // The start moves along, so only the newest step is applied. Places 10, 13 and 17 give
        // moves of 3 and 4.
        const Zen3dPoint before = m_start3d;
        m_start3d = m_current3d = placeUnder(event);
        if (m_current3d != before)
            activate3d(before, m_current3d);
        return;
    }
    // Erases the old boxes, so it must run before m_boxes is cleared.
    expose3d(nullptr);
    m_current3d = placeUnder(event);
    Zen3dPoint from = m_start3d, to = m_current3d;
    toScene(0)->apply(from);
    toScene(0)->apply(to);
    m_boxes.clear();
    // Whole pixels only: 3.7 becomes 3 and -0.6 becomes 0. The ghost thus stays away until the
    // move reaches one pixel.
    const Zen3dVector moved(std::trunc(to.x - from.x), std::trunc(to.y - from.y), 0);
    if (moved == Zen3dVector())
        return;
    for (const ZenActor* actor : theater()->selectionList()) {
        std::array<Zen3dPoint, 8>& box = m_boxes.emplace_back();
        actor->bbox3d(1).getVertex(box.data(), scene()->toScreen(actor));
        for (Zen3dPoint& corner : box)
            corner = corner + moved;
    }
    expose3d(nullptr);
}

void ZenMoveProducer::release3d()
{
    abort();
    if (direct)
        return;
    // A click without movement on an actor that was already selected clears the selection.
    if (m_current3d != m_start3d)
        activate3d(m_start3d, m_current3d);
    else if (m_wasSelected)
        theater()->deSelect();
}

void ZenMoveProducer::expose3d(const Zen2dRegion*)
{
    if (!direct && m_dragging && scene())
        for (const std::array<Zen3dPoint, 8>& box : m_boxes)
            scene()->boxGhost(box.data(), 0);
}

void ZenMoveProducer::activate3d(const Zen3dPoint& from, const Zen3dPoint& to)
{
    const auto seenStill = [this](Zen3dPoint place) { // where actors are that no camera moves
        toScene(0)->apply(place);
        toWorld(1)->apply(place);
        return place;
    };
    // Both ends are converted before they are subtracted. Converting the difference itself would
    // add any translation in the matrices to it.
    struct Ways {
        Zen3dVector way, still;
    } ways{to - from, seenStill(to) - seenStill(from)};
    ZenTheater* const theater = this->theater();
    // Moving the actors may destroy the theater, so it is flushed only if it still exists.
    const ZenWatch<ZenCast> exists(theater);
    theater->beginDrawing();
    theater->applyToSelections(
        [](ZenActor* actor, void* data) {
            const Ways& all = *static_cast<const Ways*>(data);
            const Zen3dVector& d = actor->isInvariant() ? all.still : all.way;
            actor->translate(d.x, d.y, d.z, 1);
        },
        &ways);
    if (exists)
        theater->flushDrawing(1);
}
