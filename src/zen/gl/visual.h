#pragma once

#include <memory>

#include <X11/Xlib.h>
#include <X11/Xutil.h>

class ZenDirector;

struct ZenFreeVisual {
    void operator()(XVisualInfo* visual) const { XFree(visual); }
};
using ZenGlVisual = std::unique_ptr<XVisualInfo, ZenFreeVisual>;

// The visual of all that is drawn in 3D. Null where the server has none, which is said once.
ZenGlVisual ZenChooseGlVisual(const ZenDirector& director);
