#pragma once

#include <zen/actor.h>
#include <zen/outline.h>

// Moves and scales an actor to fit a rectangle. An actor without a size cannot be scaled, so it gets a size of a few
// pixels first.
inline void ZenFitActor(ZenActor* actor, const Zen2dRect& rect)
{
    for (bool hasSize = false; !hasSize;) {
        const Zen2dRect box = actor->bbox2d(nullptr);
        if (box == rect)
            return;
        hasSize = box.w && box.h;
        actor->apply2d(ZenCompute2dMatrix(box, rect));
        const Zen2dRect now = actor->bbox2d(nullptr);
        hasSize |= !now.w || !now.h; // this actor never gets a size
    }
}
