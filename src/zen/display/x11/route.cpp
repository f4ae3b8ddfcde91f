// From X events to the handlers of views.

#include "display/x11/route.h"
#include "display/dispatch.h"
#include "display/state.h"
#include "display/x11/keys.h"
#include "display/x11/typing.h"
#include "foundation/place.h"

#include <zen/loop.h>
#include <zen/player.h>
#include <zen/view.h>
#include <zen/watch.h>

#include <X11/Xlib.h>

unsigned long kro_compress_drag_events = 1;

namespace {

unsigned long skipsFast = 1;

// The new place of a window, in its parent or on the screen. For a framed window, the server tells the place inside the
// frame, so the place on the screen is used.
Zen2dRect placeOf(const ZenView* view, const ZenEvent& event, const XConfigureEvent& configure)
{
    Zen2dRect place(event.x, event.y, event.width, event.height);
    if (view->isTopLevel() && !configure.send_event) {
        const int border = static_cast<int>(view->borderWidth());
        place.x = event.rootX - border;
        place.y = event.rootY - border;
    }
    return place;
}

struct Later {
    int type;
    Window window;
    bool otherInput = false; // whether other input comes before the event
};

// Finds a later event of the same type. Motions and sizes may be skipped up to the next press, key or crossing. Other
// events between them, such as exposures, mostly come from the application's own drawing.
Bool isLater(Display*, XEvent* xevent, XPointer data)
{
    auto& search = *reinterpret_cast<Later*>(data);
    if (search.otherInput)
        return False;
    if (xevent->type == search.type && xevent->xany.window == search.window)
        return True;
    search.otherInput = xevent->type >= KeyPress && xevent->type <= FocusOut;
    return False;
}

struct Repetition {
    const XKeyEvent& release;
    bool follows = false;
};

Bool findRepetition(Display*, XEvent* xevent, XPointer data)
{
    auto& search = *reinterpret_cast<Repetition*>(data);
    const XKeyEvent& press = xevent->xkey;
    search.follows |= press.type == KeyPress && press.window == search.release.window &&
                      press.keycode == search.release.keycode && press.time == search.release.time;
    return False;
}

// Whether a release belongs to a held key that repeats. The server sends such releases only on connections that the
// application has opened: on its own connections the library turns them off.
bool isRepeated(const XKeyEvent& release)
{
    XSync(release.display, False); // the release and the next press are sent together
    Repetition search{release};
    XEvent none;
    XCheckIfEvent(release.display, &none, findRepetition, reinterpret_cast<XPointer>(&search));
    return search.follows;
}

// Whether the event belongs to a click whose press has closed a menu. The pointer is then over another window, where
// nothing was pressed.
bool endsClickOnMenu(const ZenDirector* director, const ZenEvent& event)
{
    if (event.type != ZenButtonDragged && event.type != ZenButtonUp)
        return false;
    const ZenView* const pressed = ZenViewOf(director, director->lastEvent()->window);
    return !pressed || (pressed->isAMenu() && !pressed->isShown());
}

void followMapping(ZenView* view, const XEvent& xevent)
{
    const bool mapped = xevent.type == MapNotify;
    if (!mapped && !(xevent.type == UnmapNotify && xevent.xunmap.window == view->drawable()))
        return;
    view->noteMapped(mapped, xevent.xany.serial);
    ZenWatch<ZenView>& opening = view->director()->state().opening;
    if (mapped && view == opening.get()) // from now on, the server knows who gets the keys
        opening = nullptr;
}

struct LaterExposure {
    const ZenView* view;
    bool isLast = false; // whether an event comes before the exposure that the view must handle first
};

// Finds a later exposure, up to the next change of size: exposures behind the change may lie outside the view's old
// size. It also stops where the window, or one around it, comes back on the screen: until the view knows that, it draws
// nothing.
Bool isLaterExposure(Display*, XEvent* xevent, XPointer data)
{
    auto& search = *reinterpret_cast<LaterExposure*>(data);
    const bool isHere = xevent->xany.window == search.view->drawable();
    if (xevent->type == MapNotify)
        for (const ZenView* around = search.view; around; around = around->parent())
            search.isLast |= xevent->xany.window == around->drawable();
    search.isLast |= isHere && xevent->type == ConfigureNotify;
    return isHere && !search.isLast && (xevent->type == Expose || xevent->type == GraphicsExpose);
}

} // namespace

ZenView* ZenViewOf(const ZenDirector* director, unsigned long window)
{
    return static_cast<ZenView*>(director->state().views.get(reinterpret_cast<void*>(window)));
}

ZenView* ZenWindowOf(ZenView* view)
{
    while (view->parent())
        view = view->parent();
    return view;
}

ZenView* ZenReceiverOf(ZenView* view)
{
    ZenView* const grabbing = view->director()->grabView();
    return grabbing ? grabbing : view;
}

ZenEvent ZenSeenFrom(const ZenView* view, const ZenEvent& event)
{
    ZenEvent translated = event;
    const Zen2dRect place = view->globalBBox();
    const Zen2dPoint position = ZenPlace(long(event.rootX) - place.x, long(event.rootY) - place.y);
    translated.x = position.x;
    translated.y = position.y;
    return translated;
}

bool ZenSkipToLast(const ZenDirector* director, XEvent& event)
{
    bool hasSkipped = false;
    const auto takeLater = [&] {
        Later search{event.type, event.xany.window};
        return XCheckIfEvent(director->display(), &event, isLater, reinterpret_cast<XPointer>(&search));
    };
    while (takeLater())
        hasSkipped = true;
    return hasSkipped;
}

void ZenRecordAndDeliver(ZenView* view, ZenEvent& event)
{
    if (ZenRecordingEvents())
        ZenAddEventRecord(view, event);
    ZenDeliverInput(view, event);
}

void ZenEndGesture(ZenDirector* director)
{
    if (!ZenIsHeld(director, ZenAnyButton))
        return;
    ZenEvent event;
    event.window = director->lastEvent()->window;
    const ZenWatch<ZenView> pressed(ZenViewOf(director, event.window));
    for (const ZenEventType type : {ZenUnmapped, ZenMapped}) { // as if the window had been hidden for a moment
        event.type = type;
        if (pressed)
            pressed->handleInput(event);
    }
}

namespace {

void handle(ZenView* view, XEvent* xevent)
{
    if (xevent->type == ConfigureNotify) // dragging a border sends more sizes than a full window can follow
        ZenSkipToLast(view->director(), *xevent);
    if (xevent->type == KeyRelease && !view->director()->state().ownsDisplay && isRepeated(xevent->xkey))
        return;
    if (xevent->type == KeyPress && ZenComposeKey(view->director(), xevent->xkey))
        return;
    followMapping(view, *xevent);
    ZenEvent event;
    ZenInstanceDecodeEvent(view->director(), xevent, event);

    // The handlers may delete the view, so nothing follows them.
    switch (event.type) {
    case ZenOtherEvent:
        return;
    case ZenQuit:
        return ZenDecideOnce(view, ZenDecision::Asked, [=] { view->handleQuit(); });
    case ZenConfigure:
        return view->handleResize(view->bbox(), placeOf(view, event, xevent->xconfigure));
    case ZenExpose: {
        Zen2dRegion region;
        ZenCompressExposures(view, region, event, xevent);
        return view->handleExpose(&region);
    }
    case ZenDestroy:
        return view->windowDestroyed();
    default:
        break;
    }

    if (ZenIsKey(event.type)) {
        ZenView* const addressee = ZenAddresseeOf(view, *xevent, event);
        if (!addressee)
            return;
        if (addressee != view)
            event = ZenSeenFrom(addressee, event);
        view = addressee;
    }
    if (!view->isSensitive() || endsClickOnMenu(view->director(), event)) {
        if (event.type == ZenButtonUp) // the press may have made the view insensitive
            ZenEndHold(view->director());
        return;
    }
    if (event.type == ZenPointerMoved || event.type == ZenButtonDragged)
        ZenFastSkipMotionEvents(view, event);
    ZenRecordAndDeliver(view, event);
}

// Gives an event of the view to whom it belongs to. Without a view, the window is the application's own, or that of a
// dialog that is deleted by now. Returns 0 when the event belongs to nobody here.
unsigned long manage(const ZenDirector* director, ZenView* view, XEvent* xevent)
{
    const XAnyEvent sent = xevent->xany;
    if (!view && !director->state().holds.heldAt(sent.serial, sent.window))
        return 0;
    ZenRegainInput(director);
    if (ZenReleaseHeldKey(director, *xevent))
        return 1;
    ZenLeadLateInput(director, *xevent);
    if (xevent->xany.window != sent.window)
        view = ZenViewOf(director, xevent->xany.window);
    if (!view) {
        if (xevent->type == ButtonPress)
            director->lastEvent()->window = 0; // nobody answers to the release either
        return 0;
    }
    handle(view, xevent);
    return 1;
}

} // namespace

void ZenViewManageEvent(ZenView* view, _XEvent* xevent)
{
    manage(view->director(), view, xevent);
}

unsigned long ZenInstanceDispatchEvent(const ZenDirector* director, _XEvent* xevent)
{
    return manage(director, ZenViewOf(director, xevent->xany.window), xevent);
}

unsigned long ZenDispatchEvent(_XEvent* xevent)
{
    const ZenDirector* addressee = nullptr;
    const ZenList* directors = ZenGetAllDirectors();
    for (const ZenLink* link = directors ? directors->first : nullptr; link; link = link->next) {
        const auto* director = static_cast<const ZenDirector*>(link->value);
        if (director->display() == xevent->xany.display)
            addressee = director;
    }
    return addressee ? ZenInstanceDispatchEvent(addressee, xevent) : 1;
}

unsigned long ZenFastSkipMotionEvents()
{
    return skipsFast;
}

void ZenFastSkipMotionEvents(unsigned long fast)
{
    skipsFast = fast;
}

unsigned long ZenFastSkipMotionEvents(ZenView* view, ZenEvent& event)
{
    if (!kro_compress_drag_events)
        return 0;
    // Waiting for the server keeps the drawing close to the pointer during a drag.
    XSync(view->director()->display(), False);

    XEvent last;
    last.type = MotionNotify;
    last.xany.window = view->drawable();
    if (!ZenSkipToLast(view->director(), last))
        return 0;
    ZenInstanceDecodeEvent(view->director(), &last, event);
    return 1;
}

unsigned long ZenSkipMotionEvents(ZenView* view, ZenEvent& event, _XEvent* xevent)
{
    if (skipsFast)
        return ZenFastSkipMotionEvents(view, event);
    if (!kro_compress_drag_events || xevent->type != MotionNotify)
        return 0;

    Display* display = view->director()->display();
    const XMotionEvent first = xevent->xmotion;
    unsigned long skipped = 0;
    while (XPending(display)) {
        XEvent next;
        XPeekEvent(display, &next);
        if (next.type != MotionNotify || next.xmotion.window != first.window ||
            next.xmotion.subwindow != first.subwindow)
            break;
        XNextEvent(display, xevent);
        skipped = 1;
    }
    if (skipped)
        ZenInstanceDecodeEvent(view->director(), xevent, event);
    return skipped;
}

void ZenCompressExposures(ZenView* view, Zen2dRegion& region, ZenEvent& event, _XEvent*)
{
    const auto add = [&] { region.extendBy(Zen2dRect(event.x, event.y, event.width, event.height)); };
    add();
    Display* display = view->director()->display();
    if (event.count) // the server sends all exposures of a window together: after this, all are here
        XSync(display, False);
    XEvent next;
    const auto takeLaterExposure = [&] {
        LaterExposure search{view};
        return XCheckIfEvent(display, &next, isLaterExposure, reinterpret_cast<XPointer>(&search));
    };
    while (takeLaterExposure()) {
        ZenInstanceDecodeEvent(view->director(), &next, event);
        add();
    }
}
