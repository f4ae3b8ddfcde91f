#include "editing3d/gesture3d.h"
#include "scene3d/painted.h"
#include "stage/cast_actions.h"

#include <zen/select_producers.h>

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
    theater->deSelect();
    ZenSelectThose(theater, [&](const ZenActor* actor) {
        return ZenIsShownIn(*scene, *actor) && actor->inside3d(region, &scene->toScreen(actor));
    });
}
