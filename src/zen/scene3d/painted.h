#pragma once

#include <zen/makeup.h>
#include <zen/scene.h>

#include <algorithm>

// What a scene may paint of an actor. The lines that mark it there as selected, highlighted or focused can be wider
// than its own.
inline Zen2dRect ZenPaintedIn(const ZenScene& scene, const ZenActor& actor)
{
    Zen2dRegion covered;
    actor.bboxToScene(covered, &scene.toScreen(&actor), 1);
    const int width =
        std::max({scene.makeUp()->lineWidth(), scene.focusMakeUp()->lineWidth(), scene.highlightMakeUp()->lineWidth()});
    return width > 1 ? covered.box.grown(width) : covered.box;
}
