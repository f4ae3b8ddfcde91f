#pragma once

#include <zen/role.h>

class ZenView;

// What dragging out of windows and out of scenes has in common: from the press to the release, a picture of the actor
// follows the pointer over the whole screen. When an actor changes, the picture is drawn anew at the next motion.
// Positions are those of the top left corner of the actor in that picture, on the screen.
class ZenDragDropRole : public ZenRole {
public:
    virtual void checkPosition(Zen2dPoint& position); // may change the position

    ZenWatch<ZenActor> dragged; // dragged in place of the pressed actor; null: the pressed actor itself

protected:
    ZenDragDropRole();

    using Show = std::function<void(ZenGhost& ghost, ZenActor* pressed, const Zen2dPoint& position)>;

    bool begins(const ZenEvent& event) const;
    // The pressed actor hears the events. The box is that of the dragged one, in the window.
    void begin(ZenActor* pressed, ZenActor* actor, const Zen2dRect& box, ZenView* window, const ZenEvent& event,
               const Show& show);
    unsigned long goOn(ZenActor* pressed, const ZenEvent& event);
    virtual void drop(ZenActor* actor, const Zen2dPoint& position, const Zen2dPoint& pointer) = 0; // outside its window

    void toggleGhost(ZenActor* actor, const Zen2dPoint& position, const Show& show); // for ghost()
    static bool endMarks(bool isDropped);                                 // of the drag; gives back what it gets
    static bool isSeenAt(const Zen2dPoint& point, const ZenView* window); // a point of the screen

private:
    bool isDragging() const { return m_actor && m_window; } // false once the actor or the window is gone
    void follow(ZenActor* pressed, const ZenEvent& event);
    void release();
    void stop();

    ZenWatch<ZenActor> m_actor;
    ZenWatch<ZenView> m_window;
    unsigned short m_button = 0;     // that is held
    Zen2dPoint m_position, m_offset; // the offset leads from the corner to the pointer
    Show m_show;
};

// "DragDrop2d": the actor can be dragged out of its window and dropped on another one. A derived role says what a drop
// does. It has a className() of its own and is registered like every role:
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
//
// Nothing is dropped while the actor's upper left corner is over its own window, not even on a window inside it: a
// palette needs an inner stage of its own. For drops into a 3D view, `target` is the stage around the view. doIt()
// finds the view whose window()->globalBBox() contains the director's queryPointer(), and the line of sight there with
// currentCamera()->spawnRay().
//
// To drop on one of several windows, or elsewhere in the same one, leave `target` null, override input2d(), and act on
// ZenButtonUp once this class has had it. The director's view() tells which window lies there, below the picture, and
// checkPosition() has got the place of the picture.
class Zen2dDragDropRole : public ZenDragDropRole {
public:
    Zen2dDragDropRole();

    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    const char* className() const override;

    // The position is on the screen. May delete target and actor.
    virtual void doIt(ZenStage* target, ZenActor* actor, const Zen2dPoint& position);

    // Marks a place; a second time takes the mark away. A drag that ends without a drop hides the marks that were made
    // during it, but they still have to be taken away.
    void ghost(ZenStage* stage, ZenActor* actor, const Zen2dPoint& position);
    unsigned long inTarget(const Zen2dPoint& point) const; // a point of the screen

    ZenWatch<ZenStage> target; // the only stage that takes drops
    long ghostMode = 0;        // what follows the pointer: 0 the actor, 1 its outline, else nothing

private:
    void drop(ZenActor* actor, const Zen2dPoint& position, const Zen2dPoint& pointer) override;
    Show showing(ZenStage* stage, ZenActor* actor) const;
};

using zeninitZen2dDragDropRole = ZenRoleRegistration<Zen2dDragDropRole>;
