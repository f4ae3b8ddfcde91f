// Who gets a press, its drag and its release. Mostly the view to which the server sends them. But an open list or menu
// bar holds the pointer, and so does a dialog. Then a press passes two stations:
//
// 1. The list or the bar is asked (`closesBeside`). If the press lies beside it, it closes, before anybody hears of the
//    press.
// 2. The view at that place gets the press, as if the list had never been open, and holds the pointer until the release
//    (`pressed`). In a dialog, this is also the way to the windows inside it.
//
// A late press, which late_input.cpp leads to its view, holds the pointer there in the same way.
//
// The server takes the pointer from a window that vanishes. A modal dialog then takes it back as soon as no button is
// down, so that the other windows stay closed to the user, and a drag that is under way goes on.

#include "display/dialogs.h"
#include "display/dispatch.h"
#include "display/manager.h"
#include "display/state.h"
#include "display/x11/route.h"
#include "display/x11/typing.h"

#include <zen/cast.h>
#include <zen/player.h>
#include <zen/view.h>
#include <zen/watch.h>

#include <utility>

#include <X11/Xlib.h>

namespace {

bool isIn(const ZenView* view, const ZenView* window)
{
    while (view && view != window)
        view = view->parent();
    return view;
}

// Notes the hold also when the application has overridden grab(), and takes the pointer in its own way.
bool takePointer(ZenView* view, ZenCursor* cursor)
{
    ZenPointerHolds& holds = view->director()->state().holds;
    const ZenPointerHolds before = holds;
    const unsigned long request = XNextRequest(view->director()->display());
    holds.end(request);
    if (!view->grab(cursor)) {
        holds = before;
        return false;
    }
    if (!holds.holder())
        holds.begin(view->drawable(), request);
    return true;
}

// Whether the keyboard belongs to another program, or follows the pointer into one.
bool isTypingElsewhere(const ZenDirector* director)
{
    Display* const display = director->display();
    Window keyboard, root, pointed;
    int revert, x, y, inX, inY;
    unsigned int modifiers;
    XGetInputFocus(display, &keyboard, &revert);
    if (keyboard != PointerRoot)
        return keyboard != None && !ZenViewOf(director, keyboard);
    return XQueryPointer(display, DefaultRootWindow(display), &root, &pointed, &x, &y, &inX, &inY, &modifiers) &&
           pointed && !director->view(Zen2dPoint(x, y));
}

// The window manager has not seen a press that was sent elsewhere, and would leave the keyboard in another window.
// Without one, the keyboard belongs to no window. Windows that it does not manage never get the keyboard by a click.
// Nor does one whose user has gone on since: the server compares the times. Those of recordings mean nothing to it.
void takeKeys(ZenView* pressed, unsigned long time)
{
    Display* const display = pressed->director()->display();
    Window keyboard;
    int revert;
    XGetInputFocus(display, &keyboard, &revert);
    ZenView* const window = ZenWindowOf(pressed);
    if (keyboard == PointerRoot || keyboard == None || window->properties() & ZenOverrideRedirect)
        return;
    const unsigned long request = XNextRequest(display);
    XSetInputFocus(display, window->drawable(), RevertToPointerRoot, ZenGetWorkingEventPlayer() ? CurrentTime : time);
    XGetInputFocus(display, &keyboard, &revert);
    if (keyboard == window->drawable())
        pressed->director()->state().tookKeys = {ZenWatch(window), request};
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
    if (closes) { // the press goes where the server would have sent it if nobody had held the pointer
        view = ZenPressedAt(director, Zen2dPoint(press.rootX, press.rootY));
        if (!view) {
            director->lastEvent()->window = 0; // nobody answers to the release either
            return;
        }
        press = passedTo(view, press);
        press.type = ZenButtonDown; // the press before it was for the list
        press.count = 0;
        *director->lastEvent() = press;
    }
    ZenView* const pressed = pressedIn(view, press);
    if (closes || pressed != view) {
        if (!pressed->isSensitive())
            return;
        ZenTakePress(pressed, press.time, ZenIsOfWheel(press));
        press = passedTo(pressed, press);
    } else if (view == ZenModalDialog(director) && !ZenIsOfWheel(press) && !ZenHasKeys(view) &&
               isIn(director->view(Zen2dPoint(press.rootX, press.rootY)), view)) {
        takeKeys(view, press.time); // the window manager may have given them to another window meanwhile
    }
    if (!ZenIsOfWheel(press))
        ZenNoteClick(ZenReceiverOf(pressed));
    give(pressed, press);
}

} // namespace

ZenView* ZenPointerHolder(const ZenDirector* director)
{
    return ZenViewOf(director, director->state().holds.holder());
}

void ZenLosePointer(const ZenView* vanished, unsigned long request)
{
    if (!isIn(ZenPointerHolder(vanished->director()), vanished))
        return;
    ZenDirectorState& state = vanished->director()->state();
    state.pressed.isHolding = false;
    state.holds.end(request);
}

// Window managers give the keys to the window that is clicked or that the pointer enters, but they notice neither for a
// window that holds the pointer.
bool ZenHoldInput(ZenView* dialog)
{
    if (!takePointer(dialog, nullptr))
        return false;
    ZenTakeKeys(dialog);
    return true;
}

void ZenRegainInput(const ZenDirector* director)
{
    ZenDirectorState& state = director->state();
    ZenView* const dialog = ZenModalDialog(director);
    if (!dialog || state.holds.holder() || !dialog->isMapped() || ZenIsHeld(director, ZenAnyButton))
        return;
    const ZenDirectorState::Pressed pressed = state.pressed; // its release may still be in the queue
    if (takePointer(dialog, nullptr) && !ZenHasKeys(dialog) && !isTypingElsewhere(director))
        ZenTakeKeys(dialog);
    state.pressed = pressed;
}

ZenView* ZenPressedAt(const ZenDirector* director, const Zen2dPoint& place)
{
    ZenView* const dialog = ZenModalDialog(director);
    ZenView* const view = dialog && dialog->isMapped() ? dialog : director->view(place);
    return view && view->isSensitive() ? view : nullptr;
}

void ZenTakePress(ZenView* view, unsigned long time, bool isOfWheel)
{
    if (!isOfWheel)
        takeKeys(view, time);
    ZenHoldUntilRelease(view);
}

void ZenHoldUntilRelease(ZenView* view)
{
    const bool isHolding = ZenIsHeld(view->director(), ZenAnyButton) && takePointer(view, view->cursor());
    view->director()->state().pressed = {ZenWatch(view), isHolding};
}

void ZenEndHold(const ZenDirector* director)
{
    ZenHideDragged();
    const auto pressed = std::exchange(director->state().pressed, ZenDirectorState::Pressed());
    if (!pressed.isHolding || !pressed.view)
        return;
    director->state().holds.end(XNextRequest(director->display()));
    pressed.view->unGrab();
    ZenRegainInput(director); // before anybody hears of the release, and takes the pointer in its own way
}

void ZenDeliverInput(ZenView* view, const ZenEvent& event)
{
    if (ZenIsKey(event.type))
        return ZenDeliverKey(view, event);
    if (event.type == ZenButtonDown || event.type == ZenMultiClick)
        return deliverPress(view, event);
    ZenView* const pressed = view->director()->state().pressed.view.get();
    if (event.type == ZenButtonUp && !(event.modifiers & ZenAnyButton))
        ZenEndHold(view->director());
    const bool isOfPress = event.type == ZenButtonDragged || event.type == ZenButtonUp;
    if (pressed && isOfPress) // old recordings have it where the server had sent it
        give(pressed, passedTo(pressed, event));
    else
        give(view, event);
}
