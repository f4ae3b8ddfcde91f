#include "display/hidden.h"

#include <zen/director.h>

#include <X11/Xlib.h>

namespace {

struct Opening {
    Window window;
    bool isOpen = false;
};

Bool follow(Display*, XEvent* xevent, XPointer data)
{
    auto& opening = *reinterpret_cast<Opening*>(data);
    if (xevent->type == MapNotify && xevent->xmap.window == opening.window)
        opening.isOpen = true;
    else if (xevent->type == UnmapNotify && xevent->xunmap.window == opening.window)
        opening.isOpen = false;
    return False; // the event stays in the queue
}

// Whether the user has opened a minimised window again, but the program has not read the event yet: it may draw all
// through a long calculation.
bool isReopened(const ZenView& view)
{
    if (!view.isShown())
        return false;
    Opening opening{view.drawable()};
    XEvent none;
    XCheckIfEvent(view.director()->display(), &none, follow, reinterpret_cast<XPointer>(&opening));
    return opening.isOpen;
}

} // namespace

bool ZenIsHidden(const ZenView* view)
{
    while (view && (view->isMapped() || isReopened(*view)))
        view = view->parent();
    return view;
}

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
