#include <zen/role.h>
#include <zen/stage.h>

static zeninitZenButtonRole buttonRegistration;
static zeninitZenToggleRole toggleRegistration;

namespace {

bool isActivationKey(const ZenEvent& event)
{
    return event.code == ' ' || event.code == '\r';
}

bool isUnderPointer(const ZenActor* actor, const ZenEvent& event, const ZenStage* stage)
{
    return actor->contains2d({event.x, event.y}, stage->transformer());
}

} // namespace

ZenPressRole::ZenPressRole(unsigned short buttons) : ZenRole(buttons) {}

ZenPressRole::~ZenPressRole() = default;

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

bool ZenPressRole::follow(ZenActor* actor, bool inside)
{
    if (isArmed(actor) == inside)
        return false;
    if (inside)
        arm(actor);
    else
        disarm();
    return true;
}

unsigned long ZenButtonRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    switch (event.type) {
    case ZenButtonDown:
        if (!(event.code & buttons))
            return 0;
        arm(actor);
        return 1;
    case ZenButtonDragged:
        if (!(event.code & buttons))
            return 0;
        follow(actor, isUnderPointer(actor, event, stage));
        return 1;
    case ZenKeyDown:
        if (!isActivationKey(event))
            return 0;
        arm(actor);
        return 1;
    case ZenButtonUp:
        if (!(event.code & buttons))
            return 0;
        if (isArmed(actor)) {
            disarm();
            validate(actor, stage);
        }
        return 1;
    case ZenKeyUp:
        if (!isArmed(actor))
            return 0;
        disarm();
        validate(actor, stage);
        return 1;
    case ZenFocusOut: // whatever is released now goes to another actor
        if (isArmed(actor))
            disarm();
        return 0;
    default:
        return 0;
    }
}

const char* ZenButtonRole::className() const
{
    return "Button";
}

unsigned long ZenToggleRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    switch (event.type) {
    case ZenButtonDown:
        if (!(event.code & buttons))
            return 0;
        arm(actor);
        return 1;
    case ZenButtonDragged:
        return event.code & buttons && follow(actor, isUnderPointer(actor, event, stage));
    case ZenButtonUp:
        if (!(event.code & buttons) || !isArmed(actor))
            return 0;
        m_armed = nullptr; // stays inverted
        validate(actor, stage);
        return 1;
    case ZenKeyDown:
        if (!isActivationKey(event))
            return 0;
        actor->invert();
        validate(actor, stage);
        return 1;
    case ZenFocusOut:
        if (isArmed(actor))
            disarm();
        return 0;
    default:
        return 0;
    }
}

const char* ZenToggleRole::className() const
{
    return "Toggle";
}
