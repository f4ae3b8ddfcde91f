#pragma once

#include <zen/geometry2d.h>
#include <zen/layer.h>

class ZenCanvas;
class ZenStage;

// A layer of a stage.
class ZenStageLayer : public ZenLayer {
public:
    ZenStageLayer(ZenStage* stage, unsigned short number);
    ~ZenStageLayer() override; // deletes its actors

    void draw(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion* region) const; // null: all of them

    // The topmost actor under the point. With withRole 1 only actors with a role are found, with a class name only
    // those of this class.
    ZenActor* contains(const Zen2dPoint& point, const Zen2dMatrix* matrix, unsigned long withRole,
                       const char* className) const;
    ZenActor* containsDragger(const Zen2dPoint& point, const Zen2dMatrix* matrix, unsigned long withRole,
                              const char* className) const; // the selected one whose handle is under the point

    unsigned long isVisible() const { return m_visible; }
    void setVisible(unsigned long visible); // does not redraw

private:
    template<class Test>
    ZenActor* topmost(unsigned long withRole, const char* className, Test test) const;

    ZenStage* m_stage;
    unsigned long m_visible = 1;
};
