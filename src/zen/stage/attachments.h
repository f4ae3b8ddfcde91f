#pragma once

#include <zen/attributes.h>

class Zen2dRect;
class ZenActor;

// Between a side of an actor in a stage and that side of the window, measured as a resize does: however the view is
// scrolled and zoomed, it changes no distance. Below 0 when the actor sticks out.
long ZenGapBeside(const ZenActor* actor, ZenPosition side);

// Where an actor belongs after its window has grown by these factors. It was at `old`; `rect` starts out as that and
// gets the result; `window` is the new window, at the origin.
void _ZenResizeByAttachments_(ZenActor* actor, float sx, float sy, const Zen2dRect& old, Zen2dRect& rect,
                              const Zen2dRect& window);
