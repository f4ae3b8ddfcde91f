#pragma once

#include "editing/gesture.h"
#include "foundation/middle3d.h"

#include <zen/director.h>
#include <zen/dragger.h>
#include <zen/pick.h>
#include <zen/producer.h>
#include <zen/scene.h>
#include <zen/theater.h>

// What producers ask about a scene.

// The depth, on the screen, of the actor's point under the pointer. If the pointer is only on a handle, the depth of
// the actor's middle.
inline float ZenDepthUnder(const Zen2dPoint& pointer, const ZenActor* actor, const ZenScene* scene)
{
    Zen3dPoint place = ZenMiddleOf(actor->bbox3d(1));
    if (actor->contains3d(pointer, scene))
        place = scene->director()->pick3dRecord().point;
    scene->toScreen(actor).apply(place);
    return place.z;
}

inline Zen3dMatrix ZenMatrixOf(const ZenActor* actor)
{
    return actor->to3dWorld() ? *actor->to3dWorld() : Zen3dMatrix();
}
