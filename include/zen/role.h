#pragma once

#include <zen/event.h>
#include <zen/geometry3d.h>
#include <zen/ghost.h>
#include <zen/watch.h>

class ZenActor;
class ZenScene;
class ZenStage;
class ZenTheater;

// How actors behave. All actors with a role share one object, so its members describe the one interaction that is under
// way. A registered role lives as long as the program. Any other role is deleted by the first director that closes with
// an actor that has the role.
class ZenRole {
public:
    explicit ZenRole(unsigned short buttons = ZenButton1); // the buttons that the role answers to
    virtual ~ZenRole();                                    // actors that have the role lose it
    ZenRole(const ZenRole&) = delete;
    ZenRole& operator=(const ZenRole&) = delete;

    virtual unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage); // 1 when it used the event
    virtual unsigned long input3d(ZenActor* actor, const ZenEvent& event, ZenTheater* theater, ZenScene* scene);
    virtual const char* className() const = 0;       // its name in the registry
    virtual unsigned long allowPointerMoved() const; // 1: also gets motion over the same actor

    unsigned short buttons;

protected:
    bool answersTo(const ZenEvent& event) const; // a press, a drag or a release of one of its buttons

    // True when the actor will not get the release of a button that is held.
    static bool losesRelease(const ZenEvent& event) { return event.type == ZenFocusOut || event.type == ZenUnmapped; }

    // Quick second and third presses come as ZenMultiClick. A role that handles them like any other press passes
    // asPress(event) to its input2d(). The result is a press whatever the event was, so only pass a ZenMultiClick.
    static ZenEvent asPress(const ZenEvent& multiClick);
};

int ZenRegisterRoleInstance(ZenRole* role);
ZenRole* ZenGetRole(const char* name); // null when there is none

// Makes the shared object of a role when the program or library that defines it is loaded. In one source file:
// static ZenRoleRegistration<MyRole> registration;
template<class Role>
class ZenRoleRegistration {
public:
    ZenRoleRegistration()
    {
        if (_counter > 0)
            return;
        ++_counter;
        ZenRegisterRoleInstance(new Role);
    }

    static inline int _counter = 0;
};

// What buttons and toggles have in common. A press arms the actor, and leaving the actor disarms it. The release of an
// armed actor calls the callback. Armed actors are shown inverted.
class ZenPressRole : public ZenRole {
public:
    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    unsigned long input3d(ZenActor* actor, const ZenEvent& event, ZenTheater* theater, ZenScene* scene) override;

    virtual void validate(ZenActor* actor, ZenStage* stage); // calls the callback
    virtual void validate(ZenActor* actor, ZenTheater* theater, ZenScene* scene);

protected:
    enum class AfterRelease { Restored, Inverted };
    ZenPressRole(unsigned short buttons, AfterRelease look);

    // Where an event happened: in a stage, or in a theater that a scene shows.
    struct Place {
        ZenStage* stage = nullptr;
        ZenTheater* theater = nullptr;
        ZenScene* scene = nullptr;
    };
    virtual unsigned long input(ZenActor* actor, const ZenEvent& event, const Place& place);

    void arm(ZenActor* actor);
    void disarm();
    unsigned long release(ZenActor* actor, const Place& place); // 0 when it is not armed

    void invertAndValidate(ZenActor* actor, const Place& place, bool inverts); // stops when a hook deletes one of them

private:
    bool isArmed(const ZenActor* actor) const { return actor && m_armed.get() == actor; }

    ZenWatch<ZenActor> m_armed;
    AfterRelease m_look;
};

// "Button": a press and a release on the actor call its callback, as do space and return.
class ZenButtonRole : public ZenPressRole {
public:
    explicit ZenButtonRole(unsigned short buttons = ZenButton1) : ZenPressRole(buttons, AfterRelease::Restored) {}
    const char* className() const override;

protected:
    unsigned long input(ZenActor* actor, const ZenEvent& event, const Place& place) override;
};

// "Toggle": like a button, but each time the actor is inverted, and stays so.
class ZenToggleRole : public ZenPressRole {
public:
    explicit ZenToggleRole(unsigned short buttons = ZenButton1) : ZenPressRole(buttons, AfterRelease::Inverted) {}
    const char* className() const override;

protected:
    unsigned long input(ZenActor* actor, const ZenEvent& event, const Place& place) override;
};

// "Move": drags the actor, or only its outline until the release.
class ZenMoveRole : public ZenRole {
public:
    explicit ZenMoveRole(unsigned short buttons = ZenButton1);
    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    unsigned long input3d(ZenActor* actor, const ZenEvent& event, ZenTheater* theater, ZenScene* scene) override;
    const char* className() const override;

    virtual void validate2d(ZenActor* actor, ZenStage* stage, const Zen2dPoint& delta); // moves it
    virtual void validate3d(ZenActor* actor, ZenTheater* theater, ZenScene* scene, const Zen3dPoint& from,
                            const Zen3dPoint& to);
    virtual void ghost2d(ZenStage* stage, ZenActor* actor); // draws or erases the outline
    virtual void ghost3d(ZenTheater* theater, ZenScene* scene, ZenActor* actor);

    unsigned long direct = 1; // 0: drags the outline

protected:
    bool concerns(const ZenActor* actor, const ZenEvent& event);
    void stop();

    ZenWatch<ZenActor> m_moving;
    Zen2dPoint m_start, m_current;     // in the stage's coordinates
    Zen3dPoint m_start3d, m_current3d; // in the world
    float m_depth = 0;                 // of what was pressed, on the screen
    ZenGhost m_ghost;
};

// "Reshape": resizes the actor around its centre, with the middle button.
class ZenReshapeRole : public ZenRole {
public:
    explicit ZenReshapeRole(unsigned short buttons = ZenButton2);
    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    unsigned long input3d(ZenActor* actor, const ZenEvent& event, ZenTheater* theater, ZenScene* scene) override;
    const char* className() const override;

    virtual void validate2d(ZenActor* actor, ZenStage* stage, const Zen2dRect& rect); // resizes it
    virtual void validate3d(ZenActor* actor, ZenTheater* theater, ZenScene* scene, const Zen3dVolume& volume);
    virtual void ghost2d(const Zen2dRect& rect, ZenStage* stage); // draws or erases a rectangle of the window
    virtual void ghost3d(const Zen3dVolume& volume, ZenTheater* theater, ZenScene* scene, ZenActor* actor);

protected:
    bool concerns(const ZenActor* actor, const ZenEvent& event);
    void stop();

    ZenWatch<ZenActor> m_reshaping;
    Zen2dRect m_new;      // in the stage's coordinates
    Zen3dVolume m_volume; // in the world
    ZenGhost m_ghost;
};

using zeninitZenButtonRole = ZenRoleRegistration<ZenButtonRole>;
using zeninitZenToggleRole = ZenRoleRegistration<ZenToggleRole>;
using zeninitZenMoveRole = ZenRoleRegistration<ZenMoveRole>;
using zeninitZenReshapeRole = ZenRoleRegistration<ZenReshapeRole>;
