#pragma once

#include <zen/role.h>

// "DragDrop3d": the actor can be dragged out of its scene and dropped on one that shows the target theater. What that
// does is up to a derived role with its own className(), see Zen2dDragDropRole. The third button is left to the view.
class Zen3dDragDropRole : public ZenRole {
public:
    unsigned long input3d(ZenActor* actor, const ZenEvent& event, ZenTheater* theater, ZenScene* scene) override;
    const char* className() const override;

    // The position is that of the top left corner of the actor's box, on the screen.
    virtual void doIt(ZenTheater* target, const ZenScene* scene, ZenActor* actor, const Zen2dPoint& position);
    virtual void checkPosition(Zen2dPoint& position); // may change it

    void ghost(ZenTheater* theater, ZenScene* scene, ZenActor* actor, const Zen2dPoint& position); // again erases it
    ZenScene* inTarget(const Zen2dPoint& point) const; // the scene that shows the target at a point of the screen

    ZenWatch<ZenActor> dragged;  // in place of the actor that is pressed; null: that one
    ZenWatch<ZenTheater> target; // the only one that takes drops
    unsigned long noLabel = 0;   // 1: the outline does not say what the actor is

private:
    bool isDragging() const { return m_actor && m_scene; }
    void begin(ZenActor* actor, const ZenEvent& event, ZenScene* scene);
    void follow(const ZenEvent& event);
    void drop();
    void stop();

    ZenWatch<ZenActor> m_actor, m_scene; // under way
    Zen2dPoint m_position, m_offset;     // of the pointer, from the corner
    ZenGhost m_ghost;
};

using zeninitZen3dDragDropRole = ZenRoleRegistration<Zen3dDragDropRole>;
