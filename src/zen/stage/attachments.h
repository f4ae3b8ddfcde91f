#pragma once

class Zen2dRect;
class ZenActor;

// Where an actor belongs after its window has grown by these factors. It was at `old`; `rect` starts out as that and
// gets the result; `window` is the new window, at the origin.
void _ZenResizeByAttachments_(ZenActor* actor, float sx, float sy, const Zen2dRect& old, Zen2dRect& rect,
                              const Zen2dRect& window);
