#pragma once

#include <zen/event.h>
#include <zen/geometry3d.h>
#include <zen/watch.h>

class ZenActor;
class ZenScene;
class ZenStage;
class ZenTheater;

// How actors behave. One object of a role serves all actors that have it, so what it remembers belongs to the one
// interaction that is under way.
class ZenRole {
public:
    explicit ZenRole(unsigned short buttons = ZenButton1); // those that it answers to
    virtual ~ZenRole();                                    // no actor has it any longer
    ZenRole(const ZenRole&) = delete;
    ZenRole& operator=(const ZenRole&) = delete;

    virtual unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage); // 1 when it used the event
    virtual unsigned long input3d(ZenActor* actor, const ZenEvent& event, ZenTheater* theater, ZenScene* scene);
    virtual const char* className() const = 0;       // its name in the registry
    virtual unsigned long allowPointerMoved() const; // 1: also gets motion over the same actor

    unsigned short buttons;
};

int ZenRegisterRoleInstance(ZenRole* role);
ZenRole* ZenGetRole(const char* name); // null when there is none

// Makes the shared object of a role when the program or library that defines it is loaded. In one source file:
// static zeninitMyRole registration;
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

// What buttons and toggles have in common.
class ZenPressRole : public ZenRole {
public:
    explicit ZenPressRole(unsigned short buttons = ZenButton1);
    ~ZenPressRole() override;

    virtual void validate(ZenActor* actor, ZenStage* stage);

protected:
    // An armed actor is shown inverted until it is disarmed.
    bool isArmed(const ZenActor* actor) const { return actor && m_armed.get() == actor; }
    void arm(ZenActor* actor);
    void disarm();
    bool follow(ZenActor* actor, bool inside); // the pointer; whether that changed anything

    ZenWatch<ZenActor> m_armed;
};

// "Button": a press and a release on the actor call its callback, as do space and return.
class ZenButtonRole : public ZenPressRole {
public:
    using ZenPressRole::ZenPressRole;
    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    const char* className() const override;
};

// "Toggle": each of them also inverts the actor, which stays so.
class ZenToggleRole : public ZenPressRole {
public:
    using ZenPressRole::ZenPressRole;
    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    const char* className() const override;
};

// "Move": drags the actor, or only its outline until the release.
class ZenMoveRole : public ZenRole {
public:
    using ZenRole::ZenRole;
    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    const char* className() const override;

    virtual void validate2d(ZenActor* actor, ZenStage* stage, const Zen2dPoint& delta);
    virtual void ghost2d(ZenStage* stage, ZenActor* actor);

    unsigned long direct = 1; // 0: the outline

protected:
    unsigned long m_moving = 0;
    Zen2dPoint m_start, m_current; // in the stage's coordinates
};

// "Reshape": resizes the actor around its centre, with the middle button.
class ZenReshapeRole : public ZenRole {
public:
    explicit ZenReshapeRole(unsigned short buttons = ZenButton2);
    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    const char* className() const override;

    virtual void validate2d(ZenActor* actor, ZenStage* stage, const Zen2dRect& rect);
    virtual void ghost2d(const Zen2dRect& rect, ZenStage* stage); // a rectangle of the window

protected:
    unsigned long m_reshaping = 0;
    Zen2dRect m_new;   // in the stage's coordinates
    Zen2dRect m_ghost; // in the window
};

using zeninitZenButtonRole = ZenRoleRegistration<ZenButtonRole>;
using zeninitZenToggleRole = ZenRoleRegistration<ZenToggleRole>;
using zeninitZenMoveRole = ZenRoleRegistration<ZenMoveRole>;
using zeninitZenReshapeRole = ZenRoleRegistration<ZenReshapeRole>;
