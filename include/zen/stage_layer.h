#pragma once

#include <zen/geometry2d.h>

#include <vector>

class ZenActor;
class ZenCanvas;
class ZenStage;

// One layer of a stage: actors in the order in which they are drawn, the last one on top.
class ZenStageLayer {
public:
    ZenStageLayer(ZenStage* stage, unsigned short number);
    ~ZenStageLayer(); // deletes its actors
    ZenStageLayer(const ZenStageLayer&) = delete;
    ZenStageLayer& operator=(const ZenStageLayer&) = delete;

    void append(ZenActor* actor); // on top
    void insert(ZenActor* actor); // below all others
    unsigned long remove(ZenActor* actor);
    long position(const ZenActor* actor) const; // -1 when it is not here
    unsigned long pop(ZenActor* actor);         // changes places with the top one
    unsigned long push(ZenActor* actor);        // changes places with the bottom one
    void empty(unsigned long del);
    void apply(void (*function)(ZenActor*, void*), void* data);

    void draw(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion* region) const; // null: all of them

    // The topmost one under the point. With a role, and of a class, if that is asked.
    ZenActor* contains(const Zen2dPoint& point, const Zen2dMatrix* matrix, unsigned long withRole,
                       const char* className) const;
    ZenActor* containsDragger(const Zen2dPoint& point, const Zen2dMatrix* matrix, unsigned long withRole,
                              const char* className) const; // the selected one whose handle is under the point

    unsigned int count() const { return static_cast<unsigned int>(m_actors.size()); }
    ZenActor* actor(unsigned int index) const { return m_actors[index]; }
    unsigned int capacity() const { return static_cast<unsigned int>(m_actors.capacity()); }
    unsigned short number() const { return m_number; }
    unsigned long isVisible() const { return m_visible; }
    void setVisible(unsigned long visible); // does not redraw

private:
    friend class ZenStage;

    void init();
    void grow();
    template<class Test>
    ZenActor* topmost(unsigned long withRole, const char* className, Test test) const;

    ZenStage* m_stage;
    std::vector<ZenActor*> m_actors;
    unsigned long m_visible = 1;
    unsigned short m_number;
};
