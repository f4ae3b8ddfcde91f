#pragma once

#include <zen/actor.h>
#include <zen/cast.h>
#include <zen/watch.h>

// Whether both are still there after a change: hooks that hear of it, or of its redraw, may delete them. Where the
// order is free, what tells them comes last, and nobody has to ask.
template<class Change>
[[nodiscard]] bool ZenOutlive(ZenCast* cast, ZenActor* actor, Change change)
{
    const ZenWatch<ZenCast> castExists(cast);
    const ZenWatch<ZenActor> actorExists(actor);
    change();
    return castExists && actorExists;
}
