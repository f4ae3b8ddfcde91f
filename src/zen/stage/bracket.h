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
    explicit ZenBracket(ZenActor* actor) : ZenBracket(actor->getStage()) // redraws the actor with its links
    {
        m_actor = actor;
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
        if (m_cast && m_actor && m_cast.get() == m_actor->getStage())
            m_cast->invalidate(m_actor.get(), 1);
    }

    ZenWatch<ZenCast> m_cast;
    ZenWatch<ZenActor> m_actor;
};

// A bracket around changes of an actor, which may be deleted or move to another cast meanwhile. It is the actor's own:
// a label in a scene, for one, places its characters only once, when the last such bracket ends.
class ZenActorBracket {
public:
    explicit ZenActorBracket(ZenActor* actor) : m_cast(actor->home()), m_actor(actor) { actor->beginDrawing(0); }
    ~ZenActorBracket()
    {
        ZenCast* const now = m_actor ? m_actor->home() : nullptr;
        const bool hasLeft = now != m_cast.get() && !ZenForgetUpdateDrawing();
        if (hasLeft && now)
            now->beginDrawing(); // which the actor ends
        if (m_actor)
            m_actor->flushDrawing(0);
        if (hasLeft && m_cast)
            m_cast->flushAtOnce();
    }
    ZenActorBracket(const ZenActorBracket&) = delete;
    ZenActorBracket& operator=(const ZenActorBracket&) = delete;

private:
    ZenWatch<ZenCast> m_cast;
    ZenWatch<ZenActor> m_actor;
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
