#pragma once

#include <zen/attributes.h>
#include <zen/geometry3d.h>

class ZenActor;
class ZenScene;

// For contains3d() of actors that draw lines: 1 when the line between two points of the actor lies under the point of
// the window. The place is then in the director's pick3dRecord().
unsigned long ZenPick3dLine(const Zen2dPoint& point, const Zen3dPoint& a, const Zen3dPoint& b, const ZenScene* scene,
                            const ZenActor* actor);

// The same for an open line through several points. The record also gets the number of the line.
unsigned long ZenPick3dPolyline(const Zen2dPoint& point, unsigned int count, const Zen3dPoint* points,
                                const ZenScene* scene, const ZenActor* actor, long number);

// The same without a record. Returns the number of the end that is hit, 0 for the rest of the line, and -1 for nothing.
// The place is in the world; the matrix, if there is one, maps the two ends there.
long ZenCloseTo(Zen3dPoint& place, const Zen2dPoint& point, const Zen3dPoint& a, const Zen3dPoint& b,
                const ZenScene* scene, const Zen3dMatrix* toWorld, const ZenFaceStyle& style,
                const unsigned long& invariant);
