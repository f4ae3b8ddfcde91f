// An actor knows the links that start and end at it, the latest first.

#include "stage/later.h"

#include <algorithm>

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

// A link from a damaged file may have no ends.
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

void ZenCast::addLink(ZenLinkImage* link)
{
    if (!link)
        return;
    addTo(link->from(), m_fromKey, link);
    addTo(link->to(), m_toKey, link);
}

void ZenCast::removeLink(ZenLinkImage* link)
{
    if (!link)
        return;
    removeFrom(link->from(), m_fromKey, link);
    removeFrom(link->to(), m_toKey, link);
}

std::vector<ZenLinkImage*> ZenCast::followersOf(const ZenActor* actor) const
{
    std::vector<ZenLinkImage*> followers;
    if (!chain(actor, m_fromKey) && !chain(actor, m_toKey)) // as with most actors
        return followers;
    const auto addLinksOf = [&](const ZenActor* end, unsigned long walk) {
        for (const ZenKey* key : {m_fromKey, m_toKey})
            for (const ZenLink* cell = chain(end, key); cell; cell = cell->next)
                if (auto* const link = static_cast<ZenLinkImage*>(cell->value); link->isNewTo(walk))
                    followers.push_back(link);
    };
    static unsigned long walks = 0;
    const unsigned long walk = ++walks;
    addLinksOf(actor, walk);
    std::size_t next = 0;
    for (int level = 1; level < ZenLinkImage::mostLevels; ++level)
        for (const std::size_t end = followers.size(); next < end; ++next)
            addLinksOf(followers[next], walk);
    return followers;
}

// Links that end at a removed link are removed as well. All of them are invalidated first, while their ends still
// exist. The hooks of other windows are called last.
void ZenCast::removeLinks(ZenActor* actor, unsigned long del)
{
    if (!chain(actor, m_fromKey) && !chain(actor, m_toKey))
        return;
    std::vector<ZenActor*> ends{actor};
    for (std::size_t i = 0; i < ends.size(); ++i)
        for (const ZenKey* key : {m_fromKey, m_toKey})
            while (ZenLinkImage* const link = linkAt(ends[i], key, 0)) {
                removeLink(link);
                if (linkAt(ends[i], key, 0) == link) // the link has other ends by now
                    removeFrom(ends[i], key, link);
                ends.push_back(link);
            }

    ZenLater others;
    beginDrawing();
    for (std::size_t i = 1; i < ends.size() && !m_dying; ++i)
        invalidate(ends[i], 0);
    for (; ends.size() > 1; ends.pop_back()) {
        ZenActor* const link = ends.back();
        ZenCast* const home = link->home();
        if (home && home != this) {
            others.hold(home);
            home->remove(link, del);
        } else if (link != actor) {
            clean(link, del);
        }
    }
    flushDrawing(1);
}

unsigned int ZenCast::fromLinksCardinal(ZenActor* actor) const
{
    return length(actor, m_fromKey);
}

unsigned int ZenCast::toLinksCardinal(ZenActor* actor) const
{
    return length(actor, m_toKey);
}

ZenLinkImage* ZenCast::linkFrom(ZenActor* actor, unsigned int index) const
{
    return linkAt(actor, m_fromKey, index);
}

ZenLinkImage* ZenCast::linkTo(ZenActor* actor, unsigned int index) const
{
    return linkAt(actor, m_toKey, index);
}
