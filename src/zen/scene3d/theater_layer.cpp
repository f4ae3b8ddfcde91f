#include "scene3d/nearest_hit.h"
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

void ZenTheaterLayer::append(const ZenScene* scene, unsigned long flags)
{
    m_scenes[scene] = flags;
}

void ZenTheaterLayer::remove(const ZenScene* scene)
{
    m_scenes.erase(scene);
}

unsigned long ZenTheaterLayer::flagsOf(const ZenScene* scene) const
{
    const auto found = m_scenes.find(scene);
    return found == m_scenes.end() ? 0 : found->second;
}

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

// An actor may bring others along while it is drawn, or take them away.
template<class Draw>
void ZenTheaterLayer::forEachSeen(const ZenScene* scene, const Zen2dRegion* region, Draw draw) const
{
    const std::vector<ZenActor*>& all = actors();
    for (std::size_t i = 0; i < all.size(); ++i) {
        ZenActor* const actor = all[i];
        if (!actor || !actor->isVisible())
            continue;
        if (!region || ZenPaintedIn(*scene, *actor).intersects(region->box))
            draw(actor);
    }
}

void ZenTheaterLayer::draw(ZenScene* scene, const Zen2dRegion* region) const
{
    forEachSeen(scene, region, [=](ZenActor* actor) { actor->render3d(scene); });
}

void ZenTheaterLayer::drawTransparency(ZenScene* scene, const Zen2dRegion* region, unsigned long opaque,
                                       std::vector<ZenActor*>* transparent) const
{
    forEachSeen(scene, region, [=](ZenActor* actor) {
        const bool isOpaque = actor->makeUp()->foreground()->transparency() == 1;
        if (isOpaque == (opaque != 0))
            actor->render3d(scene);
        if (!isOpaque && transparent)
            transparent->push_back(actor);
    });
}

namespace {

bool isWanted(const ZenActor* actor, unsigned long withRole, const char* className, unsigned long highlights)
{
    return actor->isVisible() && (!withRole || actor->getRole()) && (!highlights || actor->isHighlightAllowed()) &&
           (!className || actor->isSubtypeOf(className));
}

} // namespace

ZenActor* ZenTheaterLayer::contains(const Zen2dPoint& point, const ZenScene* scene, unsigned long withRole,
                                    const char* className, unsigned long highlights) const
{
    const std::vector<ZenActor*>& all = actors();
    ZenActor* best = nullptr;
    ZenNearestHit nearest(scene);
    for (std::size_t i = all.size(); i-- > 0;) {
        ZenActor* const actor = all[i];
        if (!actor->isSelectable() || !isWanted(actor, withRole, className, highlights))
            continue;
        if (actor->isSelected()) {
            Zen2dRegion handles;
            actor->draggerRegions3d(handles, &scene->toScreen(actor));
            if (handles.contains(point))
                return actor;
        }
        if (!actor->contains3d(point, scene) || !nearest.take(actor))
            continue;
        best = actor;
        if (!scene->hasDepthTest()) // what is drawn last covers the others
            break;
    }
    return best;
}

ZenActor* ZenTheaterLayer::containsDragger(const Zen2dPoint& point, const ZenScene* scene, unsigned long withRole,
                                           const char* className, unsigned long highlights) const
{
    const std::vector<ZenActor*>& all = actors();
    for (std::size_t i = all.size(); i-- > 0;) {
        ZenActor* const actor = all[i];
        if (!actor->isSelected() || !isWanted(actor, withRole, className, highlights))
            continue;
        Zen2dRegion handles;
        actor->draggerRegions3d(handles, &scene->toScreen(actor));
        if (handles.contains(point))
            return actor;
    }
    return nullptr;
}
