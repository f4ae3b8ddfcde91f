/*
 * Keeps the flags of the scenes that one layer of a theater is shown in, draws the layer's actors
 * and finds the actor at a point. Both ways of drawing go through forEachSeen, which leaves out
 * hidden actors and those outside the region. A search tries the handles of selected actors first
 * and only then asks ZenHits about the actors themselves.
 */
#include "scene3d/handle.h"
#include "scene3d/hits.h"
#include "scene3d/painted.h"

#include <zen/makeup.h>
#include <zen/scene.h>
#include <zen/theater.h>
#include <zen/theater_layer.h>

ZenTheaterLayer::ZenTheaterLayer(ZenTheater* theater, unsigned short number) : ZenLayer(theater, number) {}

ZenTheaterLayer::~ZenTheaterLayer()
{
    close();
}

// Appending a scene that is already here replaces its flags.
void ZenTheaterLayer::append(const ZenScene* scene, unsigned long flags)
{
    m_scenes[scene] = flags;
}

void ZenTheaterLayer::remove(const ZenScene* scene)
{
    m_scenes.erase(scene);
}

// A scene that was never appended has no flags set, so it counts as neither visible nor
// selectable.
unsigned long ZenTheaterLayer::flagsOf(const ZenScene* scene) const
{
    const auto found = m_scenes.find(scene);
    return found == m_scenes.end() ? 0 : found->second;
}

// Changes only the one flag, and does nothing for an unknown scene, so that setting a flag cannot
// append a scene by accident.
void ZenTheaterLayer::setFlag(const ZenScene* scene, Flag flag, unsigned long on)
{
    if (const auto found = m_scenes.find(scene); found != m_scenes.end())
        found->second = on ? found->second | flag : found->second & ~static_cast<unsigned long>(flag);
}

void ZenTheaterLayer::setVisible(const ZenScene* scene, unsigned long on)
{
    setFlag(scene, Visible, on);
}

void ZenTheaterLayer::setSelectable(const ZenScene* scene, unsigned long on)
{
    setFlag(scene, Selectable, on);
}

// Drawing an actor may add other actors to the layer, or remove them.
template<class Draw>
void ZenTheaterLayer::forEachSeen(const ZenScene* scene, const Zen2dRegion* region, Draw draw) const
{
    const std::vector<ZenActor*>& all = actors();
    // An index, with the size read again at each turn, still works when the vector grows and moves
    // its storage; an iterator would not.
    for (std::size_t i = 0; i < all.size(); ++i) {
        ZenActor* const actor = all[i];
        if (!actor || !actor->isVisible())
            continue;
        // A null region means that the whole scene is drawn, so no actor is left out for its
        // place.
        if (!region || ZenPaintedIn(*scene, *actor).intersects(region->box))
            draw(actor);
    }
}

void ZenTheaterLayer::draw(ZenScene* scene, const Zen2dRegion* region) const
{
    forEachSeen(scene, region, [=](ZenActor* actor) { actor->render3d(scene); });
}

// With opaque set, opaque actors are drawn and the others only collected, so that the caller can
// draw them later. With 0 the transparent ones are drawn, and collected too if a list is given.
void ZenTheaterLayer::drawTransparency(ZenScene* scene, const Zen2dRegion* region, unsigned long opaque,
                                       std::vector<ZenActor*>* transparent) const
{
    forEachSeen(scene, region, [=](ZenActor* actor) {
        const bool isOpaque = ZenIsOpaque(*actor);
        if (isOpaque == (opaque != 0))
            actor->render3d(scene);
        if (!isOpaque && transparent)
            transparent->push_back(actor);
    });
}

ZenActor* ZenTheaterLayer::contains(const Zen2dPoint& point, const ZenScene* scene, unsigned long withRole,
                                    const char* className, unsigned long highlights) const
{
    ZenActor* const grabbed = containsDragger(point, scene, withRole, className, highlights);
    if (grabbed && grabbed->isSelectable())
        return grabbed;
    ZenHits hits(point, scene, {withRole, className, highlights});
    hits.add(*this);
    return hits.seen();
}

ZenActor* ZenTheaterLayer::containsDragger(const Zen2dPoint& point, const ZenScene* scene, unsigned long withRole,
                                           const char* className, unsigned long highlights) const
{
    const ZenWanted isWanted{withRole, className, highlights};
    const std::vector<ZenActor*>& all = actors();
    // Runs backwards, so the actor drawn last wins. The test before the decrement ends the loop at
    // 0 without wrapping, also for an empty layer.
    for (std::size_t i = all.size(); i-- > 0;)
        if (all[i]->isSelected() && isWanted(all[i]) && ZenHasHandleAt(all[i], point, scene))
            return all[i];
    return nullptr;
}
