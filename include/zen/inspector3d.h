#pragma once

#include <zen/stage.h>

#include <memory>

class ZenSelectProducer;

// A window in which 3D actors are looked at from all sides, and edited:
//
//     auto* const inspector = new Zen3dInspector(director, {100, 100, 400, 400}, "Shapes", 0, 1);
//     inspector->init(1, 10);
//     inspector->theater()->append(actor, 0);
class Zen3dInspector : public ZenStage {
public:
    using ZenStage::ZenStage;
    ~Zen3dInspector() override;

    // Fills the window, up to a border in pixels, with a scene and its world. With producers the first button selects,
    // moves, resizes and turns actors, and the others turn the view.
    virtual void init(unsigned long withProducers, unsigned int border);

    ZenScene* scene() const { return m_scene; } // null before init(), like the other two
    ZenTheater* theater() const { return m_theater.get(); }
    ZenSelectProducer* selectProducer() const { return m_selectProducer; }

private:
    ZenScene* m_scene = nullptr;
    std::unique_ptr<ZenTheater> m_theater;
    ZenSelectProducer* m_selectProducer = nullptr;
};
