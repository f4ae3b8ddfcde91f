#include <zen/role.h>
#include <zen/stage.h>

static zeninitZenButtonRole buttonRegistration;
static zeninitZenToggleRole toggleRegistration;

namespace {

bool isActivationKey(const ZenEvent& event)
{
    return event.code == ' ' || event.code == '\r';
}

// Whether the release will go to another actor. Without a focus, keys go where the pointer is.
bool losesRelease(const ZenActor* actor, const ZenEvent& event, const ZenStage* stage)
{
    return event.type == ZenFocusOut || (event.type == ZenLeaveActor && stage->getFocus() != actor);
}

} // namespace

ZenPressRole::ZenPressRole(unsigned short buttons, AfterRelease look) : ZenRole(buttons), m_look(look) {}

void ZenPressRole::validate(ZenActor* actor, ZenStage* stage)
{
    stage->callCallback(actor);
}

void ZenPressRole::arm(ZenActor* actor)
{
    if (isArmed(actor)) // held keys repeat
        return;
    disarm();
    m_armed = actor;
    actor->invert();
}

void ZenPressRole::disarm()
{
    ZenActor* const actor = m_armed.get();
    m_armed = nullptr;
    if (actor)
        actor->invert();
}

unsigned long ZenPressRole::release(ZenActor* actor, ZenStage* stage)
{
    if (!isArmed(actor))
        return 0;
    if (m_look == AfterRelease::Restored)
        disarm();
    m_armed = nullptr;
    validate(actor, stage);
    return 1;
}

unsigned long ZenPressRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (event.type == ZenMultiClick)
        return input2d(actor, asPress(event), stage);
    if (isArmed(actor) && losesRelease(actor, event, stage))
        disarm();
    if (!answersTo(event))
        return 0;
    switch (event.type) {
    case ZenButtonDown:
        arm(actor);
        return 1;
    case ZenButtonUp:
        return release(actor, stage);
    default: {
        const bool isInside = actor->contains2d({event.x, event.y}, stage->transformer());
        if (isInside == isArmed(actor))
            return 0;
        isInside ? arm(actor) : disarm();
        return 1;
    }
    }
}

unsigned long ZenButtonRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (event.type == ZenKeyUp)
        return release(actor, stage);
    if (event.type == ZenKeyDown && isActivationKey(event)) {
        arm(actor);
        return 1;
    }
    return ZenPressRole::input2d(actor, event, stage) || answersTo(event);
}

const char* ZenButtonRole::className() const
{
    return "Button";
}

unsigned long ZenToggleRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (event.type == ZenKeyDown && isActivationKey(event)) {
        actor->invert();
        validate(actor, stage);
        return 1;
    }
    return ZenPressRole::input2d(actor, event, stage);
}

const char* ZenToggleRole::className() const
{
    return "Toggle";
}
