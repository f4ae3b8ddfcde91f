#pragma once

#include <zen/actor.h>
#include <zen/cast.h>
#include <zen/watch.h>

// Makes a change and returns whether the cast and the actor still exist. Hooks that are told of the change, or of its
// redraw, may delete them. Where the order is free, make such a change last instead.
template<class Change>
[[nodiscard]] bool ZenOutlive(ZenCast* cast, ZenActor* actor, Change change)
{
    const ZenWatch<ZenCast> castExists(cast);
    const ZenWatch<ZenActor> actorExists(actor);
    change();
    return castExists && actorExists;
}
