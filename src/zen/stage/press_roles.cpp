/*
 * Arms an actor when it is pressed and validates it when it is released, in a stage or in the
 * scene of a theater. m_armed is the pressed actor, which is shown inverted; leaving it with the
 * pointer disarms it and coming back arms it again. Buttons and toggles pass through the same
 * input, but add keys in different ways: a button waits for the key to be released, a toggle acts
 * when it is pressed.
 */
#include "display/key_codes.h"
#include "stage/outlive.h"

#include <zen/role.h>
#include <zen/scene.h>
#include <zen/stage.h>
#include <zen/theater.h>

static zeninitZenButtonRole buttonRegistration;
static zeninitZenToggleRole toggleRegistration;

ZenPressRole::ZenPressRole(unsigned short buttons, AfterRelease look) : ZenRole(buttons), m_look(look) {}

void ZenPressRole::validate(ZenActor* actor, ZenStage* stage)
{
    stage->callCallback(actor);
}

void ZenPressRole::validate(ZenActor* actor, ZenTheater* theater, ZenScene*)
{
    theater->callCallback(actor);
}

void ZenPressRole::arm(ZenActor* actor)
{
    if (isArmed(actor)) // held keys repeat
        return;
    // Disarming the previous actor redraws it, and its hooks may delete this one, so the watch
    // must start before.
    const ZenWatch<ZenActor> exists(actor);
    disarm();
    m_armed = exists.get();
    if (exists)
        actor->invert();
}

void ZenPressRole::disarm()
{
    ZenActor* const actor = m_armed.get();
    // Cleared before the redraw, so that hooks find nothing armed and a second disarm cannot
    // invert the actor again.
    m_armed = nullptr;
    if (actor)
        actor->invert();
}

// Inverting an actor redraws it, and so calls hooks, which may delete anything.
void ZenPressRole::invertAndValidate(ZenActor* actor, const Place& place, bool inverts)
{
    ZenCast* const cast = place.stage ? static_cast<ZenCast*>(place.stage) : place.theater;
    // ZenOutlive watches only the cast and the actor, so the scene needs its own watch.
    const ZenWatch<ZenActor> scene(place.scene);
    if ((inverts && !ZenOutlive(cast, actor, [=] { actor->invert(); })) || (place.scene && !scene))
        return;
    if (place.stage)
        validate(actor, place.stage);
    else
        validate(actor, place.theater, place.scene);
}

unsigned long ZenPressRole::release(ZenActor* actor, const Place& place)
{
    if (!isArmed(actor))
        return 0;
    // The actor is still inverted here. If it is to be restored, it is inverted once more;
    // otherwise it keeps the new look.
    m_armed = nullptr;
    invertAndValidate(actor, place, m_look == AfterRelease::Restored);
    return 1;
}

unsigned long ZenPressRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    return input(actor, event.type == ZenMultiClick ? asPress(event) : event, {stage, nullptr, nullptr});
}

unsigned long ZenPressRole::input3d(ZenActor* actor, const ZenEvent& event, ZenTheater* theater, ZenScene* scene)
{
    return input(actor, event.type == ZenMultiClick ? asPress(event) : event, {nullptr, theater, scene});
}

unsigned long ZenPressRole::input(ZenActor* actor, const ZenEvent& event, const Place& place)
{
    const ZenCast* const cast = place.stage ? static_cast<const ZenCast*>(place.stage) : place.theater;
    // Without the focus, keys go where the pointer is.
    const bool losesKeys = event.type == ZenLeaveActor && cast->getFocus() != actor;
    // The release would not arrive here any more, so the actor must not stay pressed.
    if (isArmed(actor) && (losesRelease(event) || losesKeys))
        disarm();
    if (!answersTo(event))
        return 0;
    switch (event.type) {
    case ZenButtonDown:
        arm(actor);
        return 1;
    case ZenButtonUp:
        return release(actor, place);
    default: {
        const Zen2dPoint pointer(event.x, event.y);
        const bool isInside = place.stage ? actor->contains2d(pointer, place.stage->transformer())
                                          : actor->contains3d(pointer, place.scene);
        // Only crossing the border changes anything; motion that stays inside or outside is left
        // to others.
        if (isInside == isArmed(actor))
            return 0;
        isInside ? arm(actor) : disarm();
        return 1;
    }
    }
}

unsigned long ZenButtonRole::input(ZenActor* actor, const ZenEvent& event, const Place& place)
{
    // Does nothing unless the actor is armed, so a key that was pressed elsewhere does not
    // validate it.
    if (event.type == ZenKeyUp)
        return release(actor, place);
    if (ZenPressesButton(event)) {
        arm(actor);
        return 1;
    }
    // Events for this role are used up even if they changed nothing.
    return ZenPressRole::input(actor, event, place) || answersTo(event);
}

const char* ZenButtonRole::className() const
{
    return "Button";
}

// In a scene, a toggle keeps clicks from the accelerators, and keys as well while the pointer is over the scene.
unsigned long ZenToggleRole::input(ZenActor* actor, const ZenEvent& event, const Place& place)
{
    const bool isKey = (event.type == ZenKeyDown || event.type == ZenKeyUp) && place.scene &&
                       place.scene->viewRect().contains(Zen2dPoint(event.x, event.y));
    // Worked out before the input, because validating may delete the scene.
    const bool keeps = place.theater && (isKey || answersTo(event));
    if (ZenPressesButton(event)) {
        invertAndValidate(actor, place, true);
        return 1;
    }
    return ZenPressRole::input(actor, event, place) || keeps;
}

const char* ZenToggleRole::className() const
{
    return "Toggle";
}
