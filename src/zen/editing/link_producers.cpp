/*
 * Lets the user pull a link from one actor to another. A press stores the first actor and the
 * anchor, dragging moves a ghost line and keeps in m_to the actor that would be the other end, and
 * the release creates the link through activate2d or activate3d. The ghost is drawn in
 * exclusive-or mode on a stage, so drawing it again at the same points erases it. The last two
 * modes make other kinds of link on a stage with their own activate2d.
 */
#include "editing/gesture.h"

#include <zen/director.h>
#include <zen/link_image.h>
#include <zen/link_image3d.h>
#include <zen/link_producers.h>
#include <zen/makeup.h>
#include <zen/scene.h>
#include <zen/theater.h>

ZenMakeLinkProducer::ZenMakeLinkProducer(ZenStage* stage, ZenProducer* previous) : ZenProducer(stage, previous) {}
ZenMakeLinkProducer::ZenMakeLinkProducer(ZenScene* scene, ZenProducer* previous) : ZenProducer(scene, previous) {}

unsigned long ZenMakeLinkProducer::input(const ZenEvent& event)
{
    const ZenFeedbackScope scope;
    if (m_isLinking && !isHere(m_from.get()))
        abort();
    if (event.code != button)
        return 0;

    switch (event.type) {
    case ZenButtonDown: {
        ZenActor* const actor = linkableUnder(event);
        if (!actor || !acceptFrom(actor))
            return 0;
        // This also clears m_from and both points through init(), so it has to come before the new
        // values are stored.
        abort(); // in case the last release was lost
        m_isLinking = true;
        m_from = actor;
        m_anchor = m_current = {event.x, event.y};
        actor->setSelected(1);
        return 1;
    }
    case ZenButtonDragged:
        if (!m_isLinking)
            return 0;
        drag(event);
        return 1;
    case ZenButtonUp:
        if (m_isLinking)
            release();
        return 1;
    default:
        return 0;
    }
}

ZenActor* ZenMakeLinkProducer::linkableUnder(const ZenEvent& event) const
{
    ZenActor* const actor = actorUnder(event);
    return actor && !cast()->isLink(actor) ? actor : nullptr;
}

// The actor at which a release would end the link is shown as selected.
void ZenMakeLinkProducer::drag(const ZenEvent& event)
{
    const ZenBracket bracket(cast());
    {
        // The old ghost is erased here and the new one appears when this block ends. The point
        // must change between the two, or the old line would stay on the screen.
        const ZenFeedbackChange change(this);
        m_current = {event.x, event.y};
    }
    ZenActor* next = linkableUnder(event);
    // The first actor cannot be the other end too, and acceptTo is not asked about it.
    if (next == m_from.get() || (next && !acceptTo(next)))
        next = nullptr;
    ZenActor* const before = m_to.get();
    m_to = next;
    if (next == before)
        return;
    if (next)
        next->setSelected(1);
    if (before)
        before->setSelected(0);
}

void ZenMakeLinkProducer::release()
{
    // ZenFinish() calls abort(), which clears m_from and m_to, so the actors are kept in watches
    // of their own. If the pointer was over no acceptable actor, the second is null: no link is
    // made, but the previous mode is still called.
    const ZenWatch<ZenActor> from(m_from), to(m_to);
    const ZenWatch<ZenProducer> self(this);
    if (!ZenFinish(this) || !isHere(from.get()))
        return;
    {
        const ZenBracket bracket(cast());
        from->setSelected(0);
        if (to) {
            to->setSelected(0);
            if (stage())
                activate2d(from.get(), to.get());
            else
                activate3d(from.get(), to.get());
        }
    }
    if (self)
        callPrevious();
}

void ZenMakeLinkProducer::expose2d(const Zen2dRegion* region)
{
    if (m_current == m_anchor)
        return;
    ZenMakeUp* const makeUp = director()->defaultMakeUp();
    const ZenDrawingScope drawing(stage(), region);
    makeUp->setMode(ZenDrawXor);
    ghost2d(makeUp, m_current, m_anchor);
    // The make-up is the default one of the director, so its mode must not stay exclusive-or for
    // other drawing.
    makeUp->setMode(ZenDrawCopy);
}

void ZenMakeLinkProducer::expose3d(const Zen2dRegion*)
{
    if (m_current != m_anchor && scene())
        ghost3d(m_current, m_anchor);
}

void ZenMakeLinkProducer::abort()
{
    const ZenFeedbackScope scope;
    // The ghost must be erased while its points are known. After init() they are equal, and
    // expose2d would draw nothing.
    expose();
    init();
}

void ZenMakeLinkProducer::init()
{
    m_isLinking = false;
    m_from = m_to = nullptr;
    m_anchor = m_current = {};
}

const char* ZenMakeLinkProducer::className() const
{
    return "MakeLink";
}

void ZenMakeLinkProducer::ghost2d(ZenMakeUp* makeUp, const Zen2dPoint& from, const Zen2dPoint& to)
{
    stage()->line(makeUp, from, to, nullptr);
}

void ZenMakeLinkProducer::activate2d(ZenActor* from, ZenActor* to)
{
    stage()->append(new ZenLinkImage(director(), from, to, oriented, position, nullptr), layer);
}

void ZenMakeLinkProducer::ghost3d(const Zen2dPoint& from, const Zen2dPoint& to)
{
    scene()->lineGhost(from, to, 0);
}

void ZenMakeLinkProducer::activate3d(ZenActor* from, ZenActor* to)
{
    theater()->append(new Zen3dLinkImage(director(), from, to, oriented, position, nullptr), layer);
}

unsigned long ZenMakeLinkProducer::acceptFrom(ZenActor*)
{
    return 1;
}

unsigned long ZenMakeLinkProducer::acceptTo(ZenActor*)
{
    return 1;
}

const char* ZenMakeOneLinkProducer::className() const
{
    return "MakeOneLink";
}

// Besides the values that the other links take, this kind also needs the orientation.
void ZenMakeOneLinkProducer::activate2d(ZenActor* from, ZenActor* to)
{
    stage()->append(new ZenOneLinkImage(director(), from, to, oriented, orientation, position, nullptr), layer);
}

const char* ZenMakeDoubleLinkProducer::className() const
{
    return "MakeDoubleLink";
}

void ZenMakeDoubleLinkProducer::activate2d(ZenActor* from, ZenActor* to)
{
    stage()->append(new ZenDoubleLinkImage(director(), from, to, oriented, position, nullptr), layer);
}
