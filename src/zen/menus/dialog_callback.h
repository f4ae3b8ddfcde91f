#pragma once

#include <zen/actor.h>
#include <zen/loop.h>
#include <zen/stage.h>

// Calls an operation of the dialog that contains the actor.
template<class Dialog, auto operation>
class ZenDialogCallback : public ZenCallback {
public:
    unsigned long activate(ZenActor* actor) override
    {
        if (auto* const dialog = dynamic_cast<Dialog*>(actor->getStage()))
            (dialog->*operation)();
        return 1;
    }
};

// The actor of a layout with this name, or null if it is not of this class.
template<class Actor>
Actor* ZenFindActor(const ZenStage* stage, const char* name)
{
    return dynamic_cast<Actor*>(stage->object(name));
}
