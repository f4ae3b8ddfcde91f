#include "display/hidden.h"
#include "display/state.h"

#include <zen/director.h>

#include <X11/Xlib.h>
#include <poll.h>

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

struct Exposures {
    Window window;
    unsigned int count = 0;
};

Bool countExposure(Display*, XEvent* xevent, XPointer data)
{
    auto& exposures = *reinterpret_cast<Exposures*>(data);
    exposures.count += xevent->type == Expose && xevent->xexpose.window == exposures.window;
    return False;
}

// Whether the user has opened a minimised window again, but the program has not read the event yet: it may draw all
// through a long calculation. Thousands of events may be waiting by then, so they are searched again only when there
// may be others.
bool isReopened(const ZenView& view)
{
    if (!view.isShown())
        return false;
    Display* const display = view.director()->display();
    const auto present = [&] {
        return std::tuple(view.drawable(), XNextRequest(display), XEventsQueued(display, QueuedAlready));
    };
    auto& last = view.director()->state().openingSearch;
    pollfd server{ConnectionNumber(display), POLLIN, 0};
    if (last.circumstances != present() || poll(&server, 1, 0) != 0) {
        Opening opening{view.drawable()};
        XEvent none;
        XCheckIfEvent(display, &none, follow, reinterpret_cast<XPointer>(&opening));
        last = {present(), opening.isOpen};
    }
    return last.isOpen;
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

unsigned int ZenUnreadExposures(const ZenView* view)
{
    Exposures exposures{view->drawable()};
    XEvent none;
    XCheckIfEvent(view->director()->display(), &none, countExposure, reinterpret_cast<XPointer>(&exposures));
    return exposures.count;
}
