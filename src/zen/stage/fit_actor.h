#pragma once

#include <zen/actor.h>
#include <zen/outline.h>

// Brings an actor onto a rectangle. One without a size cannot be scaled: it gets its first pixels before that.
inline void ZenFitActor(ZenActor* actor, const Zen2dRect& rect)
{
    for (bool hasSize = false; !hasSize;) {
        const Zen2dRect box = actor->bbox2d(nullptr);
        if (box == rect)
            return;
        hasSize = box.w && box.h;
        actor->apply2d(ZenCompute2dMatrix(box, rect));
        const Zen2dRect now = actor->bbox2d(nullptr);
        hasSize |= !now.w || !now.h; // it never gets one
    }
}
