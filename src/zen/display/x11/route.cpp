// From X events to the handlers of views.

#include "display/x11/route.h"
#include "display/dialogs.h"
#include "display/dispatch.h"
#include "display/manager.h"
#include "display/state.h"
#include "display/x11/keys.h"
#include "display/x11/typing.h"
#include "foundation/place.h"

#include <zen/cast.h>
#include <zen/loop.h>
#include <zen/player.h>
#include <zen/view.h>
#include <zen/watch.h>

#include <utility>
#include <vector>

#include <X11/Xlib.h>

unsigned long kro_compress_drag_events = 1;

namespace {

unsigned long skipsFast = 1;

ZenView* viewOf(const ZenDirector* director, unsigned long window)
{
    return static_cast<ZenView*>(director->state().views.get(reinterpret_cast<void*>(window)));
}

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

bool isIn(const ZenView* view, const ZenView* window)
{
    while (view && view != window)
        view = view->parent();
    return view;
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

// Replaces `last` by the last event of this type that can be reached. Returns 0 when there is none.
unsigned long skipToLast(int type, const ZenView* view, XEvent& last)
{
    unsigned long skipped = 0;
    const auto takeLater = [&] {
        Later search{type, view->drawable()};
        return XCheckIfEvent(view->director()->display(), &last, isLater, reinterpret_cast<XPointer>(&search));
    };
    while (takeLater())
        skipped = 1;
    return skipped;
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

bool isKey(const ZenEvent& event)
{
    return event.type == ZenKeyDown || event.type == ZenKeyUp;
}

// Whether the event belongs to a click whose press has closed a menu. The pointer is then over another window, where
// nothing was pressed.
bool endsClickOnMenu(const ZenDirector* director, const ZenEvent& event)
{
    if (event.type != ZenButtonDragged && event.type != ZenButtonUp)
        return false;
    const ZenView* const pressed = viewOf(director, director->lastEvent()->window);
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

// The view that gets a press while no list or menu bar holds the pointer. Null when nobody here answers.
ZenView* pressedAt(const ZenDirector* director, const Zen2dPoint& place)
{
    ZenView* const dialog = ZenPointerHolder(director);
    ZenView* const view = dialog ? dialog : director->view(place);
    return view && view->isSensitive() ? view : nullptr;
}

// The window manager has not seen a press that was sent elsewhere, and would leave the keyboard in another window.
// Without one, the keyboard belongs to no window. Windows that it does not manage never get the keyboard by a click.
void takeKeys(ZenView* pressed)
{
    Window keyboard;
    int revert;
    XGetInputFocus(pressed->director()->display(), &keyboard, &revert);
    const ZenView* const window = ZenWindowOf(pressed);
    if (keyboard != PointerRoot && keyboard != None && !(window->properties() & ZenOverrideRedirect))
        ZenTakeKeys(window);
}

// After a press that the server had sent to the window that held the pointer, it has sent the drag, the release and the
// next clicks of quick users there, too. Now they go to the view that was pressed, and to those that are clicked next.
void sendOn(const ZenDirector* director, ZenView* pressed)
{
    constexpr unsigned int kButtons = Button1Mask | Button2Mask | Button3Mask | Button4Mask | Button5Mask;
    Display* const display = director->display();
    XSync(display, False); // all of them are here now
    std::vector<XEvent> events(static_cast<std::size_t>(XEventsQueued(display, QueuedAlready)));
    for (XEvent& event : events)
        XNextEvent(display, &event);
    for (XEvent& event : events) {
        XButtonEvent& button = event.xbutton; // a motion has the same fields
        const bool isDown = event.type == ButtonRelease || (event.type == MotionNotify && button.state & kButtons);
        if ((event.type != ButtonPress && !isDown) || !viewOf(director, button.window))
            continue;
        if (event.type == ButtonPress && !(button.state & kButtons)) {
            pressed = pressedAt(director, Zen2dPoint(button.x_root, button.y_root));
            if (pressed && button.button <= Button3) // turning the wheel leaves the keyboard where it is
                takeKeys(pressed);
        }
        const Zen2dRect place = pressed ? pressed->globalBBox() : Zen2dRect();
        button.window = pressed ? pressed->drawable() : None;
        button.x = button.x_root - place.x;
        button.y = button.y_root - place.y;
    }
    for (auto event = events.rbegin(); event != events.rend(); ++event)
        XPutBackEvent(display, &*event);
}

// Ends what ZenHoldPointer() has begun. Returns whether there was anything to end.
bool endHold(const ZenDirector* director)
{
    ZenView* const pressed = director->state().pressed.get();
    director->state().pressed = nullptr;
    if (pressed)
        pressed->unGrab();
    return pressed;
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

void ZenRecordAndDeliver(ZenView* view, ZenEvent& event)
{
    if (ZenRecordingEvents())
        ZenAddEventRecord(view, event);
    ZenDeliverInput(view, event);
}

void ZenViewManageEvent(ZenView* view, _XEvent* xevent)
{
    if (xevent->type == ConfigureNotify) // dragging a border sends more sizes than a full window can follow
        skipToLast(ConfigureNotify, view, *xevent);
    if (xevent->type == KeyRelease && !view->director()->state().ownsDisplay && isRepeated(xevent->xkey))
        return;
    if (ZenReleaseHeldKey(view->director(), *xevent))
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

    if (isKey(event)) {
        ZenView* const addressee = ZenAddresseeOf(view, *xevent, event);
        if (!addressee)
            return;
        if (addressee != view)
            event = ZenSeenFrom(addressee, event);
        view = addressee;
    }
    if (!view->isSensitive() || endsClickOnMenu(view->director(), event)) {
        if (event.type == ZenButtonUp) // the press may have made the view insensitive
            endHold(view->director());
        return;
    }
    if (event.type == ZenPointerMoved || event.type == ZenButtonDragged)
        ZenFastSkipMotionEvents(view, event);
    ZenRecordAndDeliver(view, event);
}

void ZenEndGesture(ZenDirector* director)
{
    if (!ZenIsHeld(director, ZenAnyButton))
        return;
    ZenEvent event;
    event.window = director->lastEvent()->window;
    const ZenWatch<ZenView> pressed(viewOf(director, event.window));
    for (const ZenEventType type : {ZenUnmapped, ZenMapped}) { // as if the window had been hidden for a moment
        event.type = type;
        if (pressed)
            pressed->handleInput(event);
    }
}

void ZenHoldPointer(ZenView* view)
{
    if (ZenIsHeld(view->director(), ZenAnyButton))
        view->grab(view->cursor());
    view->director()->state().pressed = view;
    sendOn(view->director(), view);
}

namespace {

ZenEvent passedTo(const ZenView* view, const ZenEvent& event)
{
    ZenEvent passed = ZenSeenFrom(view, event);
    passed.window = view->drawable();
    return passed;
}

void give(ZenView* view, const ZenEvent& event)
{
    ZenView* const receiver = ZenReceiverOf(view);
    if (receiver != view && ZenIsInput(event.type)) // other events concern only the window itself
        receiver->handleInput(ZenSeenFrom(receiver, event));
    else
        view->handleInput(event);
}

// Whether the press has closed a list or a menu bar, whose hooks may open another one, or close the director.
bool closesList(ZenDirector* director, const ZenEvent& press)
{
    const auto closes = std::exchange(director->state().closesBeside, nullptr);
    const bool hasClosed = closes && closes(press);
    if (!hasClosed)
        director->state().closesBeside = closes;
    return hasClosed;
}

// A dialog that holds the pointer gets the presses on the windows inside it, too. A drag and an actor that takes all
// input need them there.
ZenView* pressedIn(ZenView* view, const ZenEvent& press)
{
    const ZenDirector* const director = view->director();
    const auto* const cast = dynamic_cast<const ZenCast*>(view);
    if (view != ZenPointerHolder(director) || view != ZenReceiverOf(view) || !cast || cast->inputActor() ||
        press.modifiers & ZenAnyButton)
        return view;
    ZenView* const pressed = director->view(Zen2dPoint(press.rootX, press.rootY));
    return isIn(pressed, view) ? pressed : view;
}

void deliverPress(ZenView* view, ZenEvent press)
{
    ZenDirector* const director = view->director();
    const ZenWatch<ZenDirector> exists(director);
    const bool closes = !ZenIsOfWheel(press) && closesList(director, press);
    if (!exists)
        return;
    const bool isNext = !(press.modifiers & ZenAnyButton) && endHold(director); // the last release is still to come
    if (closes || isNext) { // the press goes where the server would have sent it if nobody had held the pointer
        view = pressedAt(director, Zen2dPoint(press.rootX, press.rootY));
        if (!view) {
            director->lastEvent()->window = 0; // nobody answers to the release either
            return sendOn(director, nullptr);
        }
        press = passedTo(view, press);
        if (closes) { // the press before it was for the list
            press.type = ZenButtonDown;
            press.count = 0;
        }
        *director->lastEvent() = press;
    }
    ZenView* const pressed = pressedIn(view, press);
    if (closes || isNext || pressed != view) {
        if (!pressed->isSensitive())
            return;
        if (!ZenIsOfWheel(press))
            takeKeys(pressed);
        ZenHoldPointer(pressed);
        press = passedTo(pressed, press);
    }
    if (!ZenIsOfWheel(press))
        ZenNoteClick(ZenReceiverOf(pressed));
    give(pressed, press);
}

} // namespace

void ZenDeliverInput(ZenView* view, const ZenEvent& event)
{
    if (isKey(event))
        return ZenDeliverKey(view, event);
    if (event.type == ZenButtonDown || event.type == ZenMultiClick)
        return deliverPress(view, event);
    ZenDirector* const director = view->director();
    ZenView* const pressed = director->state().pressed.get();
    if (!pressed || (event.type != ZenButtonDragged && event.type != ZenButtonUp))
        return give(view, event);
    if (event.type == ZenButtonUp && !(event.modifiers & ZenAnyButton) && !ZenIsHeld(director, ZenAnyButton))
        endHold(director);
    give(pressed, passedTo(pressed, event)); // recordings may have the release where the server had sent it
}

unsigned long ZenInstanceDispatchEvent(const ZenDirector* director, _XEvent* xevent)
{
    ZenView* const view = viewOf(director, xevent->xany.window);
    if (!view) {
        if (xevent->type == ButtonPress && !xevent->xany.window) // from sendOn(): nobody answers to the release either
            director->lastEvent()->window = 0;
        return 0;
    }
    ZenViewManageEvent(view, xevent);
    return 1;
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
    if (!skipToLast(MotionNotify, view, last))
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
