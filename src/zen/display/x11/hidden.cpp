#include "display/hidden.h"

#include <zen/director.h>

#include <X11/Xlib.h>

namespace {

struct Exposures {
    Window window;
    unsigned int count = 0;
};

Bool countExposure(Display*, XEvent* xevent, XPointer data)
{
    auto& exposures = *reinterpret_cast<Exposures*>(data);
    exposures.count += xevent->type == Expose && xevent->xexpose.window == exposures.window;
    return False; // the event stays in the queue
}

} // namespace

// Looks only at the windows: a window manager may show a preview of a minimised one, which has to stay up to date.
bool ZenIsHiddenByOthers(const ZenView* view)
{
    const ZenView* outermost = view;
    while (outermost->parent())
        outermost = outermost->parent();
    if (outermost->isTopLevel())
        return false;
    XWindowAttributes attributes;
    return !XGetWindowAttributes(view->director()->display(), view->drawable(), &attributes) ||
           attributes.map_state != IsViewable;
}

unsigned int ZenUnreadExposures(const ZenView* view)
{
    Exposures exposures{view->drawable()};
    XEvent none;
    XCheckIfEvent(view->director()->display(), &none, countExposure, reinterpret_cast<XPointer>(&exposures));
    return exposures.count;
}
