#pragma once

#include <zen/role.h>

// "DragDrop2d": the actor can be dragged out of its window and dropped on another one. What that does is up to a
// derived role with its own className(), which is registered like every role:
//
//     class ToTheTrash : public Zen2dDragDropRole {
//         const char* className() const override { return "ToTheTrash"; }
//         void doIt(ZenStage*, ZenActor* actor, const Zen2dPoint&) override { delete actor; }
//     };
//     ...
//     ToTheTrash* const role = new ToTheTrash;
//     ZenRegisterRoleInstance(role);
//     role->target = trash; // a stage
//     actor->setRole("ToTheTrash");
class Zen2dDragDropRole : public ZenRole {
public:
    Zen2dDragDropRole();

    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    const char* className() const override;

    // The position is that of the top left corner of the actor's box, on the screen.
    virtual void doIt(ZenStage* target, ZenActor* actor, const Zen2dPoint& position); // may delete each of them
    virtual void checkPosition(Zen2dPoint& position);                                 // may change it

    void ghost(ZenStage* stage, ZenActor* actor, const Zen2dPoint& position); // a second time erases it
    unsigned long inTarget(const Zen2dPoint& point) const;                    // a point of the screen

    ZenWatch<ZenActor> dragged; // in place of the actor that is pressed; null: that one
    ZenWatch<ZenStage> target;  // the only one that takes drops
    long ghostMode = 0;         // what follows the pointer: 0 the actor, 1 its outline, else nothing

private:
    bool isDragging() const;
    void begin(ZenActor* actor, const ZenEvent& event, ZenStage* stage);
    void follow(const ZenEvent& event);
    void drop();
    void stop();
    void drawGhost(const ZenStage* stage, ZenActor* actor, const Zen2dPoint& position) const;

    ZenWatch<ZenActor> m_actor; // under way
    ZenWatch<ZenStage> m_source;
    Zen2dPoint m_position, m_offset; // of the pointer, from the corner
    ZenGhost m_ghost;
};

using zeninitZen2dDragDropRole = ZenRoleRegistration<Zen2dDragDropRole>;
