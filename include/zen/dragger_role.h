#pragma once

#include <zen/dragger.h>
#include <zen/role.h>

// "Dragger": drags a handle of an actor in a scene, which the actor returns from userDragger3d(). A derived role says
// what the drag changes, see ZenColorWheelRole.
class Zen3dDraggerRole : public ZenRole {
public:
    unsigned long input3d(ZenActor* actor, const ZenEvent& event, ZenTheater* theater, ZenScene* scene) override;
    const char* className() const override;

    // The point comes from the dragger. It is in the world, or for a Zen3dPlaneDragger in the actor's coordinates.
    virtual void ghost3d(const Zen3dPoint& point, const long& index, const ZenActor* actor,
                         const ZenScene* scene) const;
    virtual void activate3d(const Zen3dPoint& point, const long& index, ZenActor* actor) const;

    unsigned long live = 1; // 0: a square follows the pointer, and activate3d() is called once, at the release

private:
    void press(ZenActor* actor, const ZenEvent& event, ZenScene* scene);
    void showGhost(ZenActor* actor, ZenScene* scene);
    void stop(ZenScene* scene);
    bool isDragging(const ZenActor* actor, const ZenScene* scene) const;

    Zen3dDragger* m_dragger = nullptr; // of the drag under way; it uses matrices of the scene
    ZenWatch<ZenActor> m_actor, m_scene;
    long m_index = -1;
    Zen3dPoint m_point;
    ZenGhost m_ghost;
};

using zeninitZen3dDraggerRole = ZenRoleRegistration<Zen3dDraggerRole>;
