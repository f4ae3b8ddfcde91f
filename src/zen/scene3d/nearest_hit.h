#pragma once

#include <zen/director.h>
#include <zen/scene.h>

#include <optional>

inline void ZenRecord(const ZenScene* scene, const ZenPick3d& hit)
{
    scene->director()->setPick3dRecord(scene, hit.type, hit.actor, hit.polygon, &hit.point, hit.first, hit.second);
}

// The depth on the screen of the hit that the director recorded last. `actor` is null when no actor was hit.
inline float ZenDepthOfHit(const ZenScene* scene, const ZenActor* actor)
{
    Zen3dPoint place = scene->director()->pick3dRecord().point;
    (actor ? scene->toScreen(actor) : scene->worldToScreen()).apply(place);
    return place.z;
}

// The director records hits one after the other. This finds the hit that is nearest to the viewer, of equally near hits
// the first, and at the end has the director record it again.
class ZenNearestHit {
public:
    explicit ZenNearestHit(const ZenScene* scene) : m_scene(scene) {}
    ~ZenNearestHit()
    {
        if (m_best)
            ZenRecord(m_scene, *m_best);
    }
    ZenNearestHit(const ZenNearestHit&) = delete;
    ZenNearestHit& operator=(const ZenNearestHit&) = delete;

    // Looks at the hit that was recorded last. True when no hit before was as near.
    bool take(const ZenActor* actor)
    {
        const float depth = ZenDepthOfHit(m_scene, actor);
        if (m_best && !(depth < m_depth))
            return false;
        m_best = m_scene->director()->pick3dRecord();
        m_depth = depth;
        return true;
    }

    explicit operator bool() const { return m_best.has_value(); }

private:
    const ZenScene* const m_scene;
    std::optional<ZenPick3d> m_best;
    float m_depth = 0;
};

// Whether the point hits the polygon as this makeup draws it: its corners, its edges or its area.
unsigned long ZenPickAs(const ZenPolygon& polygon, const ZenMakeUp& makeUp, const Zen2dPoint& point,
                        const ZenScene* scene, const ZenActor* actor);
