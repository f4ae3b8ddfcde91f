// An actor knows the links that start and end at it, the latest first.

#include <zen/link_image.h>
#include <zen/stage.h>

namespace {

ZenLink* chain(const ZenActor* actor, const ZenKey* key)
{
    return static_cast<ZenLink*>(actor->getUserProperty(key));
}

unsigned int length(const ZenActor* actor, const ZenKey* key)
{
    const ZenLink* const links = chain(actor, key);
    return links ? links->length() : 0;
}

ZenLinkImage* linkAt(const ZenActor* actor, const ZenKey* key, unsigned int index)
{
    const ZenLink* const links = chain(actor, key);
    return links ? static_cast<ZenLinkImage*>((*links)[index]) : nullptr;
}

// A link from a damaged file has no ends.
void addTo(ZenActor* end, const ZenKey* key, ZenLinkImage* link)
{
    if (end)
        end->setUserProperty(key, new ZenLink(link, chain(end, key)));
}

void removeFrom(ZenActor* end, const ZenKey* key, ZenLinkImage* link)
{
    if (ZenLink* const links = end ? chain(end, key) : nullptr)
        end->setUserProperty(key, links->remove(link));
}

} // namespace

void ZenStage::addLink(ZenLinkImage* link)
{
    if (!link)
        return;
    addTo(link->from(), m_fromKey, link);
    addTo(link->to(), m_toKey, link);
}

void ZenStage::removeLink(ZenLinkImage* link)
{
    if (!link)
        return;
    removeFrom(link->from(), m_fromKey, link);
    removeFrom(link->to(), m_toKey, link);
}

void ZenStage::removeLinks(ZenActor* actor, unsigned long del)
{
    if (!chain(actor, m_fromKey) && !chain(actor, m_toKey))
        return;
    beginDrawing();
    removeLinks(actor, m_fromKey, del);
    removeLinks(actor, m_toKey, del);
    flushDrawing(1);
}

// Each is asked for anew: with a link go those that end at it, and one from the actor to itself stands in both chains.
void ZenStage::removeLinks(ZenActor* actor, const ZenKey* key, unsigned long del)
{
    while (ZenLinkImage* const link = linkAt(actor, key, 0)) {
        removeFrom(actor, key, link);
        removeLink(link);
        if (link == actor)
            continue;
        removeLinks(link, del);
        ZenStage* const stage = link->getStage();
        (stage ? stage : this)->clean(link, del);
    }
    actor->removeUserProperty(key);
}

unsigned int ZenStage::fromLinksCardinal(ZenActor* actor) const
{
    return length(actor, m_fromKey);
}

unsigned int ZenStage::toLinksCardinal(ZenActor* actor) const
{
    return length(actor, m_toKey);
}

ZenLinkImage* ZenStage::linkFrom(ZenActor* actor, unsigned int index) const
{
    return linkAt(actor, m_fromKey, index);
}

ZenLinkImage* ZenStage::linkTo(ZenActor* actor, unsigned int index) const
{
    return linkAt(actor, m_toKey, index);
}
