#pragma once

#include <zen/attributes.h>

class Zen2dRect;
class ZenActor;

// The distance between a side of an actor and the same side of its window. Scrolling and zooming the stage do not
// change this distance. It is negative if the actor reaches beyond the window.
long ZenGapBeside(const ZenActor* actor, ZenPosition side);

// Computes the place of an actor after its window has grown by these factors. `old` is the place before; `rect` begins
// as a copy of `old` and receives the result; `window` is the new window, at the origin.
void _ZenResizeByAttachments_(ZenActor* actor, float sx, float sy, const Zen2dRect& old, Zen2dRect& rect,
                              const Zen2dRect& window);
