// Who gets the events of a stage.

#include <zen/accelerator.h>
#include <zen/director.h>
#include <zen/producer.h>
#include <zen/role.h>
#include <zen/stage.h>
#include <zen/watch.h>

#include <utility>

namespace {

constexpr unsigned short kTab = 9;
constexpr unsigned short kButtons = ZenButton1 | ZenButton2 | ZenButton3 | ZenButton4;

Zen2dPoint pointerOf(const ZenEvent& event)
{
    return {event.x, event.y};
}

// The actor may be gone afterwards, and the stage with it.
unsigned long offer(ZenStage* stage, ZenActor* actor, const ZenEvent& event)
{
    ZenRole* const role = actor ? actor->getRole() : nullptr;
    return role ? role->input2d(actor, event, stage) : 0;
}

} // namespace

void ZenStage::handleInput(const ZenEvent& event)
{
    if (event.type == ZenLeaveWindow)
        director()->suspendBalloonTimer();
    else
        director()->runBalloonTimer(this, event);

    const ZenWatch<ZenView> exists(this);
    callInput(event);
    if (!exists)
        return;
    const bool edits = m_producer;
    if (!(edits ? m_producer->input2d(event) : dispatchToActors(event)) && exists)
        dispatchToAccelerators(event);
    if (!exists)
        return;

    if (edits && event.type == ZenPointerMoved)
        setHighlighted(pointerOf(event), receiverAt(event, 0));
    if (event.type != ZenLeaveWindow || !exists)
        return;
    if (ZenStage* const highlighted = director()->highlightedStage()) {
        highlighted->setCursor(nullptr);
        highlighted->setHighlighted({event.rootX, event.rootY}, nullptr);
    }
}

bool ZenStage::takesInput(ZenActor* actor) const
{
    return actor && actor->isSensitive() && isVisible(actor);
}

// The one on top, unless it takes no input: it still covers those below.
ZenActor* ZenStage::receiverAt(const ZenEvent& event, unsigned long withRole) const
{
    ZenActor* const actor = contains(pointerOf(event), nullptr, withRole, nullptr);
    return takesInput(actor) ? actor : nullptr;
}

unsigned long ZenStage::dispatchToActors(const ZenEvent& event)
{
    if (m_inputActor) {
        offer(this, m_inputActor, event);
        return 1;
    }
    if (event.type == ZenKeyDown && event.code == kTab)
        m_tabGoesBack = event.modifiers & ZenShiftModifier;
    if (event.type == ZenKeyUp && event.code == kTab && m_handlesFocus) {
        if (std::exchange(m_tabGoesBack, false) || event.modifiers & ZenShiftModifier)
            moveFocusBefore();
        else
            moveFocusAfter();
        return 1;
    }

    const bool withoutFocus = !m_handlesFocus && !m_focusActor;
    switch (event.type) {
    case ZenKeyDown:
        if (m_focusActor && !takesInput(m_focusActor)) // put to sleep or hidden since it got the focus
            return 0;
        [[fallthrough]];
    case ZenKeyUp:
        if (withoutFocus)
            return nofocusDispatch(event);
        return offer(this, m_focusActor ? m_focusActor : receiverAt(event, 1), event);
    case ZenButtonDown:
        return withoutFocus ? nofocusDispatch(event) : dispatchPress(event);
    case ZenButtonUp:
    case ZenButtonDragged:
        return withoutFocus ? nofocusDispatch(event) : offer(this, m_focusActor, event);
    case ZenMultiClick:
        return offer(this, receiverAt(event, 1), event);
    case ZenPointerMoved:
        return dispatchMotion(event);
    default:
        return 0;
    }
}

unsigned long ZenStage::dispatchPress(const ZenEvent& event)
{
    ZenActor* const pressed = m_handlesFocus ? receiverAt(event, 1) : m_focusActor;
    if (!takesInput(pressed) || !pressed->getRole()) {
        setFocus(nullptr);
        return 0;
    }
    const ZenWatch<ZenView> exists(this);
    const ZenWatch<ZenActor> target(pressed);
    setFocus(pressed);
    return exists ? offer(this, target.get(), event) : 0;
}

unsigned long ZenStage::dispatchMotion(const ZenEvent& event)
{
    const ZenWatch<ZenView> exists(this);
    const ZenWatch<ZenActor> before(m_pointerActor);
    m_pointerActor = receiverAt(event, 1); // from now on null when that one leaves the stage
    setHighlighted(pointerOf(event), m_pointerActor);
    if (!exists)
        return 0;

    if (before.get() == m_pointerActor) {
        const ZenRole* const role = m_pointerActor ? m_pointerActor->getRole() : nullptr;
        return role && role->allowPointerMoved() ? offer(this, m_pointerActor, event) : 0;
    }
    ZenEvent crossing = event;
    crossing.type = ZenLeaveActor;
    offer(this, before.get(), crossing);
    crossing.type = ZenEnterActor;
    return exists ? offer(this, m_pointerActor, crossing) : 0;
}

// Without focus, who got the first press also gets what follows until the release.
unsigned long ZenStage::nofocusDispatch(const ZenEvent& event)
{
    ZenActor* target;
    switch (event.type) {
    case ZenButtonUp:
    case ZenButtonDragged:
        target = m_pressActor;
        break;
    case ZenKeyUp:
    case ZenKeyDown:
    case ZenButtonDown:
    case ZenMultiClick:
        target = contains(pointerOf(event), nullptr, 0, nullptr);
        break;
    default:
        return 0;
    }
    if (event.type == ZenButtonDown && !(event.modifiers & kButtons))
        m_pressActor = target;
    return target && target->isSensitive() ? offer(this, target, event) : 0;
}

unsigned long ZenStage::dispatchToAccelerators(const ZenEvent& event)
{
    for (const ZenLink* link = m_accelerators.first; link; link = link->next) {
        auto* const accelerator = static_cast<ZenAccelerator*>(link->value);
        if (accelerator->match(event)) {
            accelerator->input2d(this, event);
            return 1;
        }
    }
    return 0;
}
