// Who gets a press, its drag and its release. Mostly the view to which the server sends them. But an open list or menu
// bar holds the pointer, and so does a dialog. Then a press passes three stations:
//
// 1. The list or the bar is asked (`closesBeside`). If the press lies beside it, it closes, before anybody hears of the
//    press.
// 2. The view at that place gets the press, as if the list had never been open, and holds the pointer until the release
//    (`pressed`). In a dialog, this is also the way to the windows inside it.
// 3. Quick users have gone on by then, and the server has sent all that to the window that held the pointer. It is
//    still in the queue, and is addressed anew there, after the press and after its release: see sendOn().

#include "display/dialogs.h"
#include "display/dispatch.h"
#include "display/manager.h"
#include "display/state.h"
#include "display/x11/route.h"
#include "display/x11/typing.h"

#include <zen/cast.h>
#include <zen/view.h>
#include <zen/watch.h>

#include <utility>
#include <vector>

#include <X11/Xlib.h>

namespace {

bool isIn(const ZenView* view, const ZenView* window)
{
    while (view && view != window)
        view = view->parent();
    return view;
}

// The view that gets a press while no list or menu bar holds the pointer. Null when nobody here answers.
ZenView* pressedAt(const ZenDirector* director, const Zen2dPoint& place)
{
    ZenView* const dialog = ZenModalDialog(director);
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

// The server sends the drag, the release and the next clicks of quick users to the window that holds the pointer, too.
// Now they go to the view that was pressed, and to those that are clicked next. With a holder, only what was sent
// there.
void sendOn(const ZenDirector* director, ZenView* pressed, const ZenView* holder = nullptr)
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
        const ZenView* const addressee = ZenViewOf(director, button.window);
        if ((event.type != ButtonPress && !isDown) || !addressee || (holder && addressee != holder))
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
    if (view != ZenModalDialog(director) || view != ZenReceiverOf(view) || !cast || cast->inputActor() ||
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
    bool isNext = false; // the last release is still to come
    if (!(press.modifiers & ZenAnyButton))
        isNext = ZenEndHold(director);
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
        ZenHoldUntilRelease(pressed);
        press = passedTo(pressed, press);
    }
    if (!ZenIsOfWheel(press))
        ZenNoteClick(ZenReceiverOf(pressed));
    give(pressed, press);
}

} // namespace

void ZenHoldUntilRelease(ZenView* view)
{
    if (ZenIsHeld(view->director(), ZenAnyButton))
        view->grab(view->cursor());
    view->director()->state().pressed = view;
    sendOn(view->director(), view);
}

bool ZenEndHold(const ZenDirector* director)
{
    ZenView* const pressed = director->state().pressed.get();
    director->state().pressed = nullptr;
    if (pressed)
        pressed->unGrab();
    return pressed;
}

void ZenDeliverInput(ZenView* view, const ZenEvent& event)
{
    if (ZenIsKey(event.type))
        return ZenDeliverKey(view, event);
    if (event.type == ZenButtonDown || event.type == ZenMultiClick)
        return deliverPress(view, event);
    ZenDirector* const director = view->director();
    ZenView* const pressed = director->state().pressed.get();
    if (!pressed || (event.type != ZenButtonDragged && event.type != ZenButtonUp))
        return give(view, event);
    if (event.type == ZenButtonUp && !(event.modifiers & ZenAnyButton) && !ZenIsHeld(director, ZenAnyButton)) {
        ZenEndHold(director);
        sendOn(director, pressed, pressed);
    }
    give(pressed, passedTo(pressed, event)); // recordings may have the release where the server had sent it
}
