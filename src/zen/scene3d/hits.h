#pragma once

#include <zen/director.h>
#include <zen/scene.h>
#include <zen/theater_layer.h>

#include <vector>

// The actors that a search considers: all, or only actors with a role, of a class, or that may be highlighted.
struct ZenWanted {
    bool operator()(const ZenActor* actor) const;

    unsigned long withRole = 0;
    const char* className = nullptr;
    unsigned long highlights = 0;
};

// Collects the actors under a point of a scene. Layers must be added in the order in which they are drawn.
class ZenHits {
public:
    ZenHits(const Zen2dPoint& point, const ZenScene* scene, const ZenWanted& wanted) :
        m_point(point), m_scene(scene), m_wanted(wanted)
    {
    }

    void add(const ZenTheaterLayer& layer);
    ZenActor* seen(); // the actor that covers the others, or null; the director records where it was hit

private:
    struct Hit {
        ZenActor* actor;
        ZenPick3d record;
        float depth, order; // the lower the order, the earlier the actor is drawn
    };

    float orderOf(const ZenActor* actor, const ZenTheaterLayer& layer) const;

    const Zen2dPoint m_point;
    const ZenScene* const m_scene;
    const ZenWanted m_wanted;
    std::vector<Hit> m_hits;
};
