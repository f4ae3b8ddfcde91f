/*
 * Gathers one callback list per event of a view, typed by the arguments that its call() takes.
 */
#pragma once

#include "display/callbacks.h"

#include <zen/view.h>

// The callbacks of a view.
struct ZenViewHandlers {
    ZenCallbackList<ZenView*, const Zen2dRegion*> expose;
    ZenCallbackList<ZenView*, const Zen2dRect&, const Zen2dRect&> resize;
    ZenCallbackList<ZenView*, const ZenEvent&> input;
    ZenCallbackList<ZenView*> quit;
    ZenCallbackList<ZenView*> destroy;
};
