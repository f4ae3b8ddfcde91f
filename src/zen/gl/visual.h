#pragma once

#include <memory>

#include <X11/Xlib.h>
#include <X11/Xutil.h>

class ZenDirector;

struct ZenFreeVisual {
    void operator()(XVisualInfo* visual) const { XFree(visual); }
};
using ZenGlVisual = std::unique_ptr<XVisualInfo, ZenFreeVisual>;

// The visual of all 3D windows. Null when the server has none, which is reported once.
ZenGlVisual ZenChooseGlVisual(const ZenDirector& director);
