/*
 * Computes places, ghost boxes and the final translation for moving the selected actors. Start and
 * current place are kept in world coordinates; placeBoxes() turns their difference into screen
 * boxes, which expose3d() draws. Actors that ignore the camera get a translation of their own.
 */
#include "editing3d/gesture3d.h"

#include <zen/select_producers.h>

#include <cmath>

// The place under the pointer, at the depth of the actor that was pressed.
Zen3dPoint ZenMoveProducer::placeInWorld(const ZenEvent& event)
{
    // The depth is measured until the drag begins and then stays fixed, so the actor keeps its
    // distance from the viewer. m_actor must be set by then.
    if (!m_dragging)
        m_depth = ZenDepthUnder({event.x, event.y}, m_actor.get(), scene());
    Zen3dPoint place = theater()->snapToGrid(event.x, event.y, scene(), 0);
    place.z = m_depth;
    toWorld(0)->apply(place);
    return place;
}

void ZenMoveProducer::placeBoxes()
{
    Zen3dPoint from = m_start.inWorld, to = m_current.inWorld;
    toScene(0)->apply(from);
    toScene(0)->apply(to);
    m_boxes.clear();
    // Cut to whole pixels: from 100.2 to 103.9 the boxes move by 3. Below one pixel the list stays
    // empty and no ghost appears.
    const Zen3dVector moved(std::trunc(to.x - from.x), std::trunc(to.y - from.y), 0);
    if (moved == Zen3dVector())
        return;
    for (const ZenActor* actor : theater()->selectionList()) {
        std::array<Zen3dPoint, 8>& box = m_boxes.emplace_back();
        actor->bbox3d(1).getVertex(box.data(), scene()->toScreen(actor));
        for (Zen3dPoint& corner : box)
            corner = corner + moved;
    }
}

void ZenMoveProducer::expose3d(const Zen2dRegion*)
{
    if (!direct && m_dragging && scene())
        for (const std::array<Zen3dPoint, 8>& box : m_boxes)
            scene()->boxGhost(box.data(), 0);
}

void ZenMoveProducer::activate3d(const Zen3dPoint& from, const Zen3dPoint& to)
{
    const auto seenStill = [this](Zen3dPoint place) { // in the coordinates of invariant actors
        toScene(0)->apply(place);
        toWorld(1)->apply(place);
        return place;
    };
    // The difference is taken after converting both ends, as a translation within the matrices
    // then cancels out.
    struct Ways {
        Zen3dVector way, still;
    } ways{to - from, seenStill(to) - seenStill(from)};
    ZenTheater* const theater = this->theater();
    // Lives to the end of the function, so all translations fall within one bracket.
    const ZenBracket bracket(theater);
    theater->applyToSelections(
        [](ZenActor* actor, void* data) {
            const Ways& all = *static_cast<const Ways*>(data);
            const Zen3dVector& d = actor->isInvariant() ? all.still : all.way;
            actor->translate(d.x, d.y, d.z, 1);
        },
        &ways);
}
