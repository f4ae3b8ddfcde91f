#include "scene3d/hits.h"
#include "scene3d/nearest_hit.h"
#include "scene3d/painted.h"

#include <algorithm>
#include <limits>

bool ZenWanted::operator()(const ZenActor* actor) const
{
    return actor->isVisible() && (!withRole || actor->getRole()) && (!highlights || actor->isHighlightAllowed()) &&
           (!className || actor->isSubtypeOf(className));
}

void ZenHits::add(const ZenTheaterLayer& layer)
{
    for (unsigned int i = 0; i < layer.count(); ++i) {
        ZenActor* const actor = layer.actor(i);
        if (actor->isSelectable() && m_wanted(actor) && actor->contains3d(m_point, m_scene))
            m_hits.push_back(
                {actor, m_scene->director()->pick3dRecord(), ZenDepthOfHit(m_scene, actor), orderOf(actor, layer)});
    }
}

// When an actor is drawn: depending on the type of transparency, transparent actors come after the others.
float ZenHits::orderOf(const ZenActor* actor, const ZenTheaterLayer& layer) const
{
    const ZenTransparencyType type = m_scene->transparencyType();
    if (type < ZenTransparencyInLayers)
        return 0;
    const bool isOpaque = ZenIsOpaque(*actor);
    if (type == ZenTransparencyInLayers)
        return static_cast<float>(2 * layer.number() + !isOpaque);
    return isOpaque ? -std::numeric_limits<float>::max() : -ZenDepthOfMiddle(*m_scene, *actor);
}

// Finds the visible actor as OpenGL does: an actor without a depth test covers all actors that were drawn before, and
// leaves no depth that later actors could be behind.
ZenActor* ZenHits::seen()
{
    std::stable_sort(m_hits.begin(), m_hits.end(), [](const Hit& a, const Hit& b) { return a.order < b.order; });
    const Hit* seen = nullptr;
    float nearest = std::numeric_limits<float>::max();
    for (const Hit& hit : m_hits) {
        const bool asksForDepth = m_scene->hasDepthTest() && hit.actor->hasZBuffer();
        if (asksForDepth && hit.depth > nearest)
            continue;
        seen = &hit;
        if (asksForDepth)
            nearest = hit.depth;
    }
    if (!seen)
        return nullptr;
    ZenRecord(m_scene, seen->record);
    return seen->actor;
}
