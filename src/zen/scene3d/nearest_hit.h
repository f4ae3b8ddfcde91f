#pragma once

#include <zen/director.h>
#include <zen/scene.h>

#include <optional>

// Of several hits, which the director records one after the other, the nearest to the viewer. Of equal ones the first.
class ZenNearestHit {
public:
    explicit ZenNearestHit(const ZenScene* scene) : m_scene(scene) {}
    ~ZenNearestHit()
    {
        if (m_best)
            m_scene->director()->setPick3dRecord(m_scene, m_best->type, m_best->actor, m_best->polygon, &m_best->point,
                                                 m_best->first, m_best->second);
    }
    ZenNearestHit(const ZenNearestHit&) = delete;
    ZenNearestHit& operator=(const ZenNearestHit&) = delete;

    // Whether the hit recorded last, of this actor or of none, is the nearest so far.
    bool take(const ZenActor* actor)
    {
        const ZenPick3d& hit = m_scene->director()->pick3dRecord();
        Zen3dPoint place = hit.point;
        (actor ? m_scene->toScreen(actor) : m_scene->worldToScreen()).apply(place);
        if (m_best && !(place.z < m_depth))
            return false;
        m_best = hit;
        m_depth = place.z;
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
