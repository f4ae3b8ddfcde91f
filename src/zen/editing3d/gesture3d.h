#pragma once

#include "editing/gesture.h"

#include <zen/director.h>
#include <zen/dragger.h>
#include <zen/pick.h>
#include <zen/producer.h>
#include <zen/scene.h>
#include <zen/theater.h>

// What producers ask of a scene.

inline bool ZenIsIn(const ZenTheater* theater, const ZenActor* actor)
{
    return theater && actor && actor->getTheater() == theater;
}

// The dragger for the handle under the pointer, if its actor may be changed by it. It is anybody's: the next search
// refills it.
struct ZenGrabbed {
    ZenActor* actor = nullptr;
    Zen3dDragger* dragger = nullptr;

    explicit operator bool() const { return dragger != nullptr; }
};

inline ZenGrabbed ZenGrab(const ZenProducer& producer, const ZenEvent& event, const char* className)
{
    const Zen2dPoint pointer(event.x, event.y);
    const ZenScene* const scene = producer.scene();
    ZenActor* const actor = producer.theater()->containsDragger(pointer, scene, 0, className);
    if (!actor || !actor->isSelected() || !actor->isResizeable())
        return {};
    return {actor, actor->dragger3d(pointer, &scene->toScreen(actor), &scene->fromScreen(actor))};
}

// On the screen: of the place of the actor that is pressed, or of its middle where that is only a handle.
inline float ZenDepthUnder(const Zen2dPoint& pointer, const ZenActor* actor, const ZenScene* scene)
{
    const Zen3dVolume box = actor->bbox3d(1);
    Zen3dPoint place = box.origin + box.size * 0.5f;
    if (actor->contains3d(pointer, scene))
        place = scene->director()->pick3dRecord().point;
    scene->toScreen(actor).apply(place);
    return place.z;
}

inline Zen3dMatrix ZenMatrixOf(const ZenActor* actor)
{
    return actor->to3dWorld() ? *actor->to3dWorld() : Zen3dMatrix();
}

inline void ZenShowGrip(const ZenProducer& producer, bool isThere)
{
    producer.scene()->setCursor(isThere ? producer.director()->cursor("arrow") : nullptr);
}
