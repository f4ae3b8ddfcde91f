#pragma once

#include "foundation/middle3d.h"

#include <zen/makeup.h>
#include <zen/scene.h>
#include <zen/theater.h>
#include <zen/theater_layer.h>

#include <algorithm>

// The rectangle in which a scene may paint an actor. The lines that show an actor as selected, highlighted or focused
// can be wider than the actor's own lines.
inline Zen2dRect ZenPaintedIn(const ZenScene& scene, const ZenActor& actor)
{
    Zen2dRegion covered;
    actor.bboxToScene(covered, &scene.toScreen(&actor), 1);
    const int width =
        std::max({scene.makeUp()->lineWidth(), scene.focusMakeUp()->lineWidth(), scene.highlightMakeUp()->lineWidth()});
    return width > 1 ? covered.box.grown(width) : covered.box;
}

inline float ZenDepthOfMiddle(const ZenScene& scene, const ZenActor& actor)
{
    Zen3dPoint middle = ZenMiddleOf(actor.bbox3d(1));
    scene.toScreen(&actor).apply(middle);
    return middle.z;
}

inline bool ZenIsOpaque(const ZenActor& actor)
{
    return actor.makeUp()->foreground()->transparency() == 1;
}

// Each scene may hide other layers.
inline bool ZenIsShownIn(const ZenScene& scene, const ZenActor& actor)
{
    const ZenTheaterLayer* const layer = actor.isVisible() ? scene.getTheater()->getLayer(&actor) : nullptr;
    return layer && layer->isVisible(&scene);
}
