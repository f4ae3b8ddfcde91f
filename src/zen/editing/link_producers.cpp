#include "editing/gesture.h"

#include <zen/director.h>
#include <zen/link_image.h>
#include <zen/link_producers.h>
#include <zen/makeup.h>

ZenMakeLinkProducer::ZenMakeLinkProducer(ZenStage* stage, ZenProducer* previous) : ZenProducer(stage, previous) {}

unsigned long ZenMakeLinkProducer::input2d(const ZenEvent& event)
{
    if (m_isLinking && !ZenIsOn(stage(), m_from.get()))
        abort();
    if (event.code != button)
        return 0;

    switch (event.type) {
    case ZenButtonDown: {
        ZenActor* const actor = linkableUnder(event);
        if (!actor || !acceptFrom(actor))
            return 0;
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
    ZenActor* const actor = stage()->contains({event.x, event.y}, toStage(), 0, nullptr);
    return actor && !stage()->isLink(actor) ? actor : nullptr;
}

// The actor where a release would end the link shows as selected.
void ZenMakeLinkProducer::drag(const ZenEvent& event)
{
    expose2d(nullptr);
    m_current = {event.x, event.y};
    expose2d(nullptr);

    ZenActor* next = linkableUnder(event);
    if (next == m_from.get() || (next && !acceptTo(next)))
        next = nullptr;
    ZenActor* const before = m_to.get();
    m_to = next;
    if (next == before)
        return;
    ZenStage* const stage = this->stage();
    stage->beginDrawing();
    if (next)
        next->setSelected(1);
    if (before)
        before->setSelected(0);
    stage->flushDrawing(1);
}

void ZenMakeLinkProducer::release()
{
    ZenActor *const from = m_from.get(), *const to = m_to.get();
    abort();
    ZenStage* const stage = this->stage();
    const ZenWatch<ZenView> window(stage);
    const ZenWatch<ZenProducer> self(this);
    stage->beginDrawing();
    from->setSelected(0);
    if (to) {
        to->setSelected(0);
        activate2d(from, to);
    }
    if (window)
        stage->flushDrawing(1);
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
    makeUp->setMode(ZenDrawCopy);
}

void ZenMakeLinkProducer::abort()
{
    expose2d(nullptr);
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
