/*
 * Draws the rubber rectangle of a drag and selects the actors inside it. The general producer does
 * nothing with the finished rectangle, while the selecting one replaces the selection.
 */
#include "editing3d/gesture3d.h"
#include "scene3d/painted.h"
#include "stage/cast_actions.h"

#include <zen/select_producers.h>

#include <algorithm>
#include <iterator>

namespace {

// Actors that are too near or too far are not drawn, though they may lie inside the rectangle.
bool isWithinDepth(const ZenScene& scene, const ZenActor& actor)
{
    Zen3dPoint corners[8];
    actor.bbox3d(1).getVertex(corners, scene.toScreen(&actor));
    const auto [nearest, farthest] = std::minmax_element(
        std::begin(corners), std::end(corners), [](const Zen3dPoint& a, const Zen3dPoint& b) { return a.z < b.z; });
    // The visible depth runs from 0 to 1, and it is enough to overlap it. Corners from -0.2 to 0.3
    // count, those from 1.1 to 1.5 do not.
    return nearest->z <= 1 && farthest->z >= 0;
}

} // namespace

void ZenRectangleProducer::expose3d(const Zen2dRegion*)
{
    if (m_dragging && m_current != m_start && scene())
        ghost3d(ZenSpanned(m_start, m_current));
}

void ZenRectangleProducer::ghost3d(const Zen2dRect& rect)
{
    scene()->rectangleGhost(rect, 0, 0);
}

void ZenRectangleProducer::activate3d(const Zen2dRect&) {}

void ZenSelectRectangleProducer::activate3d(const Zen2dRect& rect)
{
    ZenTheater* const theater = this->theater();
    const ZenScene* const scene = this->scene();
    const Zen2dRegion region(rect);
    const ZenBracket bracket(theater);
    // Comes first, so the rectangle replaces the old selection and an empty one clears it.
    theater->deSelect();
    ZenSelectThose(theater, [&](const ZenActor* actor) {
        return ZenIsShownIn(*scene, *actor) && isWithinDepth(*scene, *actor) &&
               actor->inside3d(region, &scene->toScreen(actor));
    });
}
