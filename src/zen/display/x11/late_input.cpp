// What the user does while the program is busy. The server sends it to whom it belongs to by then: clicks to the window
// that holds the pointer, keys to the one that has the keyboard. When its turn comes, an earlier click may have closed
// a list or answered a question. Then it belongs to others, as if the user had waited.

#include "display/dialogs.h"
#include "display/dispatch.h"
#include "display/state.h"
#include "display/x11/route.h"

#include <zen/loop.h>
#include <zen/view.h>

#include <X11/Xlib.h>

namespace {

constexpr unsigned int kButtons = Button1Mask | Button2Mask | Button3Mask | Button4Mask | Button5Mask;

template<class InputEvent>
void lead(InputEvent& event, const ZenView* view)
{
    if (view && view->drawable() == event.window)
        return;
    const Zen2dRect place = view ? view->globalBBox() : Zen2dRect();
    event.window = view ? view->drawable() : None;
    event.x = event.x_root - place.x;
    event.y = event.y_root - place.y;
}

// Programs address their own events themselves.
template<class InputEvent>
bool isOfUser(const InputEvent& event)
{
    return event.serial && !event.send_event;
}

// Whether the server has sent the event to a window only because it held the pointer.
template<class InputEvent>
bool isFromHold(const ZenDirector* director, const InputEvent& event)
{
    return director->state().holds.heldAt(event.serial, event.window);
}

// Who gets a press now. Not a window that has opened since, such as a question that the first half of a double click
// has led to: nobody has read it yet. The second half belongs to the first.
ZenView* pressedBy(const ZenDirector* director, const XButtonEvent& press)
{
    const ZenView* const dialog = ZenModalDialog(director);
    ZenView* const holder = ZenPointerHolder(director);
    if (holder && holder != dialog)
        return holder;
    const Zen2dPoint place(press.x_root, press.y_root);
    ZenView* const pressed = ZenPressedAt(director, place);
    if (!pressed || !ZenWindowOf(pressed)->wasShownAfter(press.serial))
        return pressed;
    ZenView* const last = pressed == dialog ? nullptr : ZenViewOf(director, director->lastEvent()->window);
    return last && ZenWindowOf(last)->isMapped() && last->globalBBox().contains(place) ? last : nullptr;
}

void leadPress(const ZenDirector* director, XButtonEvent& press)
{
    ZenEndHold(director); // if the program has taken the last release itself
    if (!isOfUser(press))
        return;
    ZenDirectorState& state = director->state();
    if (!isFromHold(director, press)) {
        state.tookKeys.window = nullptr; // the server has sent the next keys where this click has led them
        return;
    }
    const ZenView* const holder = ZenPointerHolder(director);
    ZenView* const pressed = pressedBy(director, press);
    if (pressed && pressed == holder && pressed->drawable() == press.window)
        return;
    lead(press, pressed);
    if (pressed && pressed != holder)
        ZenTakePress(pressed, press.time, press.button > Button3);
    state.pressed.view = pressed; // the release, too, may be addressed to another window
}

// The view that was pressed gets all until the release. What was sent elsewhere is in the queue already, so motions can
// be skipped without waiting for the server.
void leadDrag(const ZenDirector* director, XEvent& event)
{
    ZenView* const pressed = director->state().pressed.view.get();
    if (!pressed || pressed->drawable() == event.xany.window)
        return;
    if (event.type == MotionNotify && kro_compress_drag_events)
        ZenSkipToLast(director, event);
    lead(event.xbutton, pressed); // a motion has the same fields
}

ZenView* lastUsed(const ZenDirectorState& state)
{
    ZenView* const window = state.usedWindows.empty() ? nullptr : state.usedWindows.back().get();
    return window && window->isMapped() ? window : nullptr;
}

// A key goes to the window that was clicked before it was typed. If that is hidden by now, or deleted like that of a
// dialog, it goes to the one that is used instead.
void leadKey(const ZenDirector* director, XKeyEvent& key)
{
    const ZenDirectorState& state = director->state();
    ZenView* const view = ZenViewOf(director, key.window);
    const bool isLed = view ? key.type == KeyPress : isFromHold(director, key); // a release goes to whom the press went
    if (!isLed || !isOfUser(key))
        return;
    ZenView* window = view ? ZenWindowOf(view) : nullptr;
    if (state.tookKeys.window && key.serial < state.tookKeys.request)
        window = state.tookKeys.window.get();
    else if (window && window->isMapped())
        return;
    if (!window || !window->isMapped())
        window = lastUsed(state);
    if (!window)
        return;
    const ZenView* const inner = ZenViewIn(window, Zen2dPoint(key.x_root, key.y_root));
    lead(key, inner ? inner : window);
}

} // namespace

void ZenLeadLateInput(const ZenDirector* director, XEvent& event)
{
    switch (event.type) {
    case KeyPress:
    case KeyRelease:
        return leadKey(director, event.xkey);
    case ButtonPress:
        return event.xbutton.state & kButtons ? leadDrag(director, event) : leadPress(director, event.xbutton);
    case MotionNotify:
        return event.xmotion.state & kButtons ? leadDrag(director, event) : void();
    case ButtonRelease:
        return leadDrag(director, event);
    default:
        return;
    }
}
