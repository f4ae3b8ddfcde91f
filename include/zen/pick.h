#pragma once

#include <zen/attributes.h>
#include <zen/geometry3d.h>

class ZenActor;
class ZenScene;

// A line between two points of an actor, for its contains3d(): 1 when it lies under the point of the window. The
// director then knows where.
unsigned long ZenPick3dLine(const Zen2dPoint& point, const Zen3dPoint& a, const Zen3dPoint& b, const ZenScene* scene,
                            const ZenActor* actor);

// The same for an open line through several points; the director also keeps the number that is given with it.
unsigned long ZenPick3dPolyline(const Zen2dPoint& point, unsigned int count, const Zen3dPoint* points,
                                const ZenScene* scene, const ZenActor* actor, long number);

// The same for whoever keeps the hit: the end that is hit, or 0 for the line, and -1 for nothing. The place is in the
// world, to which the matrix maps the ends, if there is one.
long ZenCloseTo(Zen3dPoint& place, const Zen2dPoint& point, const Zen3dPoint& a, const Zen3dPoint& b,
                const ZenScene* scene, const Zen3dMatrix* toWorld, const ZenFaceStyle& style,
                const unsigned long& invariant);
