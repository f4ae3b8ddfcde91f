/*
 * Draws the actors of one layer and finds the one at a point. The order of the actors is their
 * stacking order: drawing runs forward, so later actors cover earlier ones, and searching runs
 * backward, so the first match is the uppermost. Both searches share one loop and differ only in
 * their test. A hidden layer finds nothing, while drawing does not ask whether the layer is
 * visible.
 */
#include "stage/frames.h"

#include <zen/stage.h>
#include <zen/stage_layer.h>

#include <algorithm>

ZenStageLayer::ZenStageLayer(ZenStage* stage, unsigned short number) : ZenLayer(stage, number), m_stage(stage) {}

ZenStageLayer::~ZenStageLayer()
{
    // Here the object is still a ZenStageLayer, so virtual calls from close() reach this class.
    // From the base destructor they would not.
    close();
}

// Drawing an actor may add and remove actors, so the loop looks at the size each time.
void ZenStageLayer::draw(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion* region) const
{
    const std::vector<ZenActor*>& all = actors();
    // An index stays usable when the vector reallocates, an iterator would not.
    for (std::size_t i = 0; i < all.size(); ++i) {
        const ZenActor* const actor = all[i];
        if (!actor || !actor->isVisible() || (region && !actor->intersects2d(*region, matrix)))
            continue;
        if (actor->isSelected())
            actor->draggerDraw2d(canvas, matrix);
        actor->draw2d(canvas, matrix);
    }
}

// The role and the class are looked up last, because this takes longer than the test.
template<class Test>
ZenActor* ZenStageLayer::topmost(unsigned long withRole, const char* className, Test test) const
{
    if (!m_visible)
        return nullptr;
    const std::vector<ZenActor*>& all = actors();
    // The test comes before the decrement: three actors give 2, 1, 0, and an empty layer ends at
    // once instead of wrapping around.
    for (std::size_t i = all.size(); i-- > 0;) {
        ZenActor* const actor = all[i];
        if (actor->isVisible() && test(actor) && (!withRole || actor->getRole()) &&
            (!className || actor->isSubtypeOf(className)))
            return actor;
    }
    return nullptr;
}

ZenActor* ZenStageLayer::contains(const Zen2dPoint& point, const Zen2dMatrix* matrix, unsigned long withRole,
                                  const char* className) const
{
    return topmost(withRole, className,
                   [&](const ZenActor* actor) { return actor->isSelectable() && actor->contains2d(point, matrix); });
}

ZenActor* ZenStageLayer::containsDragger(const Zen2dPoint& point, const Zen2dMatrix* matrix, unsigned long withRole,
                                         const char* className) const
{
    return topmost(withRole, className, [&](const ZenActor* actor) {
        if (!actor->isSelected())
            return false;
        Zen2dRegion handles;
        actor->draggerRegions2d(handles, matrix);
        return handles.contains(point) != 0;
    });
}

void ZenStageLayer::setVisible(unsigned long visible)
{
    m_visible = visible;
    m_stage->m_bufferIsBehind = true;
    ZenArrangeFrames(m_stage, {});
}
