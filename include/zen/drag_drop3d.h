#pragma once

#include <zen/drag_drop.h>

// "DragDrop3d": the actor can be dragged out of its scene and dropped on a scene that shows the target theater. A
// derived role says what a drop does, see Zen2dDragDropRole. The third button does not drag: it is left for turning the
// view.
class Zen3dDragDropRole : public ZenDragDropRole {
public:
    unsigned long input3d(ZenActor* actor, const ZenEvent& event, ZenTheater* theater, ZenScene* scene) override;
    const char* className() const override;

    // The position is on the screen.
    virtual void doIt(ZenTheater* target, const ZenScene* scene, ZenActor* actor, const Zen2dPoint& position);

    // Shows the outline, as ghost() of Zen2dDragDropRole shows the actor.
    void ghost(ZenTheater* theater, ZenScene* scene, ZenActor* actor, const Zen2dPoint& position);
    ZenScene* inTarget(const Zen2dPoint& point) const; // the scene that shows the target at a point of the screen

    ZenWatch<ZenTheater> target; // the only theater that takes drops
    unsigned long noLabel = 0;   // 1: the outline does not say what the actor is

private:
    void drop(ZenActor* actor, const Zen2dPoint& position, const Zen2dPoint& pointer) override;
    Show showing(ZenScene* scene, ZenActor* actor) const;
};

using zeninitZen3dDragDropRole = ZenRoleRegistration<Zen3dDragDropRole>;
