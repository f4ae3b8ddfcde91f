#pragma once

#include <zen/director.h>
#include <zen/scene.h>
#include <zen/theater_layer.h>

#include <vector>

// Which actors a search is about: with a role, of a class, of those that are highlighted, if that is asked.
struct ZenWanted {
    bool operator()(const ZenActor* actor) const;

    unsigned long withRole = 0;
    const char* className = nullptr;
    unsigned long highlights = 0;
};

// All that lies under a point of a scene. The layers come in the order in which they are drawn.
class ZenHits {
public:
    ZenHits(const Zen2dPoint& point, const ZenScene* scene, const ZenWanted& wanted) :
        m_point(point), m_scene(scene), m_wanted(wanted)
    {
    }

    void add(const ZenTheaterLayer& layer);
    ZenActor* seen(); // which covers the others there; the director records where it is hit

private:
    struct Hit {
        ZenActor* actor;
        ZenPick3d record;
        float depth, turn; // when it is drawn
    };

    float turnOf(const ZenActor* actor, const ZenTheaterLayer& layer) const;

    const Zen2dPoint m_point;
    const ZenScene* const m_scene;
    const ZenWanted m_wanted;
    std::vector<Hit> m_hits;
};
