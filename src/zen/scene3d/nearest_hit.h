#pragma once

#include <zen/director.h>
#include <zen/scene.h>

#include <optional>

inline void ZenRecord(const ZenScene* scene, const ZenPick3d& hit)
{
    scene->director()->setPick3dRecord(scene, hit.type, hit.actor, hit.polygon, &hit.point, hit.first, hit.second);
}

// On the screen, of the hit recorded last: of this actor, or of none.
inline float ZenDepthOfHit(const ZenScene* scene, const ZenActor* actor)
{
    Zen3dPoint place = scene->director()->pick3dRecord().point;
    (actor ? scene->toScreen(actor) : scene->worldToScreen()).apply(place);
    return place.z;
}

// Of several hits, which the director records one after the other, the nearest to the viewer. Of equal ones the first.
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

    // Whether the hit recorded last, of this actor or of none, is the nearest so far.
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

// Whether the polygon lies under the point as it is drawn with this makeup.
unsigned long ZenPickAs(const ZenPolygon& polygon, const ZenMakeUp& makeUp, const Zen2dPoint& point,
                        const ZenScene* scene, const ZenActor* actor);
