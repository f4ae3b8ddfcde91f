// Which actor gets an event. Accelerators get the events that no actor uses.

#include "display/dispatch.h"
#include "display/key_codes.h"
#include "stage/outlive.h"

#include <zen/accelerator.h>
#include <zen/cast.h>
#include <zen/role.h>
#include <zen/watch.h>

#include <algorithm>
#include <utility>

bool ZenCast::canReceive(ZenActor* actor) const
{
    return actor && actor->isSensitive() && isVisible(actor);
}

// The topmost actor at the place of the event. If this actor takes no input, the result is null, because it still
// covers the actors below.
ZenActor* ZenCast::receiverAt(const ZenEvent& event, ZenScene* scene, unsigned long withRole) const
{
    ZenActor* const actor = actorAt(event, scene, withRole);
    return canReceive(actor) ? actor : nullptr;
}

// A deleted scene is not in the list any longer.
bool ZenCast::hears(ZenScene* scene) const
{
    const std::vector<ZenScene*> all = scenes();
    return std::find(all.begin(), all.end(), scene) != all.end();
}

// Afterwards, the actor and this cast may be deleted.
unsigned long ZenCast::offerTo(ZenActor* actor, const ZenEvent& event, ZenScene* scene)
{
    ZenRole* const role = actor ? actor->getRole() : nullptr;
    return role ? offer(role, actor, event, scene) : 0;
}

unsigned long ZenCast::dispatch(const ZenEvent& event, ZenScene* scene)
{
    if (m_inputActor) {
        offerTo(m_inputActor, event, scene);
        return 1;
    }
    // The mouse wheel does not move the focus, so a drag of the actor with the focus goes on.
    if (ZenIsOfWheel(event) && event.type != ZenButtonDragged)
        return offerTo(receiverAt(event, scene, 1), event, scene);
    // While a key is held down, the server repeats its press, but not its release.
    const bool pressesTab = event.type == ZenKeyDown && event.code == ZenTabKey;
    const bool repeatsTab = std::exchange(m_tabIsHeld, pressesTab) && pressesTab;
    if (pressesTab)
        m_tabGoesBack = event.modifiers & ZenShiftModifier;
    if (m_handlesFocus && (repeatsTab || (event.type == ZenKeyUp && event.code == ZenTabKey))) {
        const bool back = m_tabGoesBack || event.modifiers & ZenShiftModifier;
        m_tabGoesBack = back && repeatsTab;
        if (back)
            moveFocusBefore();
        else
            moveFocusAfter();
        return 1;
    }

    const bool withoutFocus = !m_handlesFocus && !m_focusActor;
    switch (event.type) {
    case ZenKeyUp:
    case ZenKeyDown:
        return dispatchKey(event, scene);
    case ZenButtonDown:
        return withoutFocus ? dispatchWithoutFocus(event, scene) : dispatchPress(event, scene);
    case ZenButtonUp:
    case ZenButtonDragged:
        return withoutFocus ? dispatchWithoutFocus(event, scene) : offerTo(m_focusActor, event, scene);
    case ZenMultiClick:
        return offerTo(receiverAt(event, scene, 1), event, scene);
    case ZenPointerMoved:
        return dispatchMotion(event, scene);
    case ZenUnmapped: // the actor closes its menus and ends its drag
        return offerTo(withoutFocus ? m_pressActor : m_focusActor, event, scene);
    default:
        return 0;
    }
}

// The release of a key belongs to the actor that got its press, wherever the focus and the pointer are by then.
unsigned long ZenCast::dispatchKey(const ZenEvent& event, ZenScene* scene)
{
    ZenActor* target = std::exchange(m_keyActor, nullptr);
    if (!target || event.type == ZenKeyDown)
        target = m_focusActor ? m_focusActor : receiverAt(event, scene, m_handlesFocus);
    if (event.type == ZenKeyDown) {
        if (!canReceive(target)) // made insensitive or hidden since it got the focus
            return 0;
        m_keyActor = target;
    }
    return offerTo(target, event, scene);
}

unsigned long ZenCast::dispatchPress(const ZenEvent& event, ZenScene* scene)
{
    ZenActor* const pressed = m_handlesFocus ? receiverAt(event, scene, 1) : m_focusActor;
    if (!canReceive(pressed) || !pressed->getRole()) {
        setFocus(nullptr);
        return 0;
    }
    const ZenCast* const home = pressed->home();
    const auto focus = [=, this] { setFocus(pressed); };
    const bool isHere = ZenOutlive(this, pressed, focus) && pressed->home() == home; // otherwise, it gets no release
    return isHere && hears(scene) ? offerTo(pressed, event, scene) : 0;
}

unsigned long ZenCast::dispatchMotion(const ZenEvent& event, ZenScene* scene)
{
    const ZenWatch<ZenCast> exists(this);
    const ZenWatch<ZenActor> before(m_pointerActor);
    m_pointerActor = receiverAt(event, scene, 1); // becomes null if this actor leaves
    setHighlighted({event.x, event.y}, m_pointerActor);
    if (!exists || !hears(scene))
        return 0;

    if (before.get() == m_pointerActor) {
        const ZenRole* const role = m_pointerActor ? m_pointerActor->getRole() : nullptr;
        return role && role->allowPointerMoved() ? offerTo(m_pointerActor, event, scene) : 0;
    }
    ZenEvent crossing = event;
    crossing.type = ZenLeaveActor;
    offerTo(before.get(), crossing, scene);
    crossing.type = ZenEnterActor;
    return exists && hears(scene) ? offerTo(m_pointerActor, crossing, scene) : 0;
}

// The actor that got the first press gets all events until the release.
unsigned long ZenCast::dispatchWithoutFocus(const ZenEvent& event, ZenScene* scene)
{
    ZenActor* target;
    switch (event.type) {
    case ZenButtonUp:
    case ZenButtonDragged:
        target = m_pressActor;
        break;
    case ZenButtonDown:
    case ZenMultiClick:
        target = actorAt(event, scene, 0);
        break;
    default:
        return 0;
    }
    if (event.type == ZenButtonDown && !(event.modifiers & ZenAnyButton))
        m_pressActor = target;
    return target && target->isSensitive() ? offerTo(target, event, scene) : 0;
}

unsigned long ZenCast::dispatchToAccelerators(const ZenEvent& event, ZenScene* scene)
{
    for (const ZenLink* link = m_accelerators.first; link; link = link->next) {
        auto* const accelerator = static_cast<ZenAccelerator*>(link->value);
        if (accelerator->match(event)) {
            offer(accelerator, event, scene);
            return 1;
        }
    }
    return 0;
}

void ZenCast::add(ZenAccelerator* accelerator)
{
    m_accelerators.append(accelerator);
}

unsigned long ZenCast::remove(ZenAccelerator* accelerator)
{
    return m_accelerators.remove(accelerator);
}

void ZenCast::removeAccelerators(unsigned long del)
{
    while (m_accelerators.first) {
        auto* const accelerator = static_cast<ZenAccelerator*>(m_accelerators.first->value);
        remove(accelerator);
        if (del)
            delete accelerator;
    }
}

void ZenCast::deleteAccelerators(ZenEventType type, unsigned short code, unsigned short modifiers)
{
    std::vector<ZenAccelerator*> meant;
    for (const ZenLink* link = m_accelerators.first; link; link = link->next) {
        auto* const accelerator = static_cast<ZenAccelerator*>(link->value);
        if (accelerator->type() == type && (!code || accelerator->code() == code) &&
            (!modifiers || accelerator->modifiers() == modifiers))
            meant.push_back(accelerator);
    }
    for (ZenAccelerator* accelerator : meant)
        if (remove(accelerator))
            delete accelerator;
}

unsigned long ZenCast::callCallback(ZenActor* actor) const
{
    return m_callbacks.callCallback(actor);
}
