#pragma once

#include <zen/director.h>
#include <zen/stage.h>

#include <X11/Xlib.h>

// Takes the pointer in its own way, of which the library does not hear.
struct TakingStage : ZenStage {
    using ZenStage::ZenStage;
    unsigned long grab(ZenCursor*) override
    {
        return XGrabPointer(director()->display(), drawable(), False, ButtonPressMask | ButtonReleaseMask,
                            GrabModeAsync, GrabModeAsync, None, None, CurrentTime) == GrabSuccess;
    }
    void unGrab() override { XUngrabPointer(director()->display(), CurrentTime); }
};
