#pragma once

#include <zen/actor.h>
#include <zen/stage.h>
#include <zen/watch.h>

// Delays drawing until the bracket ends, and then shows all changes at once, without a moment of bare background. The
// actor and its window may be deleted meanwhile. Without a window, or while one is drawn, the bracket does nothing.
class ZenBracket {
public:
    explicit ZenBracket(ZenCast* cast) : m_cast(ZenForgetUpdateDrawing() ? nullptr : cast)
    {
        if (m_cast)
            m_cast->beginDrawing();
    }
    // Redraws the actor, and with `links` 1 also those that begin or end there.
    explicit ZenBracket(ZenActor* actor, unsigned long links = 1) : ZenBracket(actor->home())
    {
        m_actor = actor;
        m_links = links;
        invalidate();
    }
    ~ZenBracket()
    {
        invalidate();
        if (m_cast)
            m_cast->flushAtOnce();
    }
    ZenBracket(const ZenBracket&) = delete;
    ZenBracket& operator=(const ZenBracket&) = delete;

private:
    void invalidate()
    {
        if (m_cast && m_actor && m_cast.get() == m_actor->home())
            m_cast->invalidate(m_actor.get(), m_links);
    }

    ZenWatch<ZenCast> m_cast;
    ZenWatch<ZenActor> m_actor;
    unsigned long m_links = 0;
};

// A bracket around a change of what a cast contains. Hooks hear of the change when the bracket ends.
class ZenContentsBracket : public ZenBracket {
public:
    explicit ZenContentsBracket(ZenCast* cast) : ZenBracket(cast), m_changed(cast) {}
    ~ZenContentsBracket()
    {
        if (m_changed)
            m_changed->contentsChanged();
    }

private:
    ZenWatch<ZenCast> m_changed;
};
