#include "editing3d/gesture3d.h"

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
    struct Area {
        const Zen2dRegion region;
        const ZenScene* const scene;
    } wanted{Zen2dRegion(rect), scene()};
    ZenTheater* const theater = this->theater();
    const ZenBracket bracket(theater);
    theater->deSelect();
    theater->apply(
        [](ZenActor* actor, void* data) {
            const Area& area = *static_cast<const Area*>(data);
            if (!actor->isSelected() && actor->inside3d(area.region, &area.scene->toScreen(actor)))
                actor->setSelected(1);
        },
        &wanted);
}
