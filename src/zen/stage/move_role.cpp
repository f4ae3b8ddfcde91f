/*
 * Lets the user drag an actor with a button. A press stores the start, and motion either moves a
 * ghost or, if direct is set, the actor itself. Without direct, the release applies the whole move
 * at once. m_moving is the actor being dragged; motion and release for another actor are ignored.
 */
#include "stage/bracket.h"
#include "stage/pointed.h"

#include <zen/makeup.h>
#include <zen/role.h>
#include <zen/stage.h>

static zeninitZenMoveRole registration;

ZenMoveRole::ZenMoveRole(unsigned short buttons) : ZenRole(buttons) {}

unsigned long ZenMoveRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (event.type == ZenMultiClick)
        return input2d(actor, asPress(event), stage);
    if (!concerns(actor, event))
        return 0;
    // The event is used up although the actor stays where it is.
    if (!actor->isMoveable())
        return 1;
    if (event.type != ZenButtonDown && m_moving.get() != actor)
        return 0;

    if (event.type == ZenButtonUp) {
        // The ghost must go while the actor is still in its old place, because erasing draws the
        // same picture again.
        stop();
        if (!direct && m_current != m_start)
            validate2d(actor, stage, ZenBetween(m_start, m_current));
        return 1;
    }

    const Zen2dPoint point = ZenPointedOnGrid(stage, event);
    if (event.type == ZenButtonDown) {
        m_moving = actor;
        m_start = m_current = point;
    } else if (direct) {
        // The start follows the pointer, so each delta is one step: from 10 to 13 to 17 gives 3,
        // then 4.
        const Zen2dPoint delta = ZenBetween(m_start, point);
        m_start = m_current = point;
        validate2d(actor, stage, delta);
    } else {
        // Hidden before m_current changes, since the ghost's place depends on it.
        m_ghost.hide();
        m_current = point;
        m_ghost.show(stage, actor, [=, this] { ghost2d(stage, actor); });
    }
    return 1;
}

bool ZenMoveRole::concerns(const ZenActor* actor, const ZenEvent& event)
{
    if (losesRelease(event) && m_moving.get() == actor)
        stop();
    return answersTo(event);
}

void ZenMoveRole::stop()
{
    m_ghost.hide();
    m_moving = nullptr;
}

const char* ZenMoveRole::className() const
{
    return "Move";
}

void ZenMoveRole::validate2d(ZenActor* actor, ZenStage* stage, const Zen2dPoint& delta)
{
    const ZenContentsBracket bracket(stage);
    actor->apply2d(Zen2dMatrix(delta));
}

// The ghost is drawn by exclusive or, so drawing it a second time erases it.
void ZenMoveRole::ghost2d(ZenStage* stage, ZenActor* actor)
{
    if (!direct && m_moving && m_start != m_current)
        m_ghost.drawActor(stage, actor, ZenShownMoved(stage, m_start, m_current));
}
