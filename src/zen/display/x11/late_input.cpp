// What the user does while the program is busy. The server sends it to whom it belongs to by then: clicks to the window
// that holds the pointer, keys to the one that has the keyboard. When its turn comes, an earlier click may have closed
// a list or answered a question. Then it belongs to others, as if the user had waited.

#include "display/dialogs.h"
#include "display/dispatch.h"
#include "display/state.h"
#include "display/x11/route.h"

#include <zen/view.h>

#include <algorithm>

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

// Whether the server has sent the event to a window only because it held the pointer. Later events have higher numbers.
template<class InputEvent>
bool isFromHold(ZenDirectorState& state, const InputEvent& event)
{
    std::erase_if(state.holds, [&](const auto& hold) { return hold.end <= event.serial; });
    return std::any_of(state.holds.begin(), state.holds.end(),
                       [&](const auto& hold) { return hold.window == event.window; });
}

// Who gets a press now. Not a window that has opened since, such as a question that the first half of a double click
// has led to: nobody has read it yet. The second half belongs to the first.
ZenView* pressedBy(const ZenDirector* director, const XButtonEvent& press)
{
    const auto isSeen = [&](ZenView* view) { return !ZenWindowOf(view)->wasShownAfter(press.serial); };
    if (ZenView* const holder = ZenHolderOf(director))
        return holder != ZenModalDialog(director) || isSeen(holder) ? holder : nullptr;
    const Zen2dPoint place(press.x_root, press.y_root);
    ZenView* const top = director->view(place);
    if (!top || isSeen(top))
        return top;
    ZenView* const last = ZenViewOf(director, director->lastEvent()->window);
    return last && ZenWindowOf(last)->isMapped() && last->globalBBox().contains(place) ? last : nullptr;
}

void leadPress(const ZenDirector* director, XButtonEvent& press)
{
    ZenDirectorState& state = director->state();
    if (!isFromHold(state, press)) {
        state.typing.since = 0; // the server has sent the next keys where this click has led them
        return;
    }
    ZenView* const pressed = pressedBy(director, press);
    lead(press, pressed);
    if (pressed != ZenHolderOf(director))
        state.pressed = pressed;
}

// The view that was pressed gets all until the release. ZenRecordAndDeliver() leads the drag and the release, so that
// motions can be skipped before, but for a window that is deleted by now.
void leadDrag(const ZenDirector* director, XButtonEvent& event)
{
    ZenDirectorState& state = director->state();
    if (!state.pressed)
        return;
    if (event.type == ButtonPress || (!ZenViewOf(director, event.window) && isFromHold(state, event)))
        lead(event, state.pressed.get());
}

ZenView* lastUsed(const ZenDirectorState& state)
{
    ZenView* const window = state.usedWindows.empty() ? nullptr : state.usedWindows.back().get();
    return window && window->isMapped() ? window : nullptr;
}

// Only for a window that is deleted by now, such as that of a dialog. ZenLateAddresseeOf() leads the other keys.
void leadKey(const ZenDirector* director, XKeyEvent& key)
{
    if (!ZenViewOf(director, key.window) && isFromHold(director->state(), key))
        lead(key, lastUsed(director->state()));
}

} // namespace

void ZenLeadLateInput(const ZenDirector* director, XEvent& event)
{
    if (!event.xany.serial) // made by the application
        return;
    switch (event.type) {
    case KeyPress:
    case KeyRelease:
        return leadKey(director, event.xkey);
    case ButtonPress:
        return event.xbutton.state & kButtons ? leadDrag(director, event.xbutton) : leadPress(director, event.xbutton);
    case MotionNotify:
        if (!(event.xmotion.state & kButtons))
            return;
        [[fallthrough]];
    case ButtonRelease:
        return leadDrag(director, event.xbutton); // a motion has the same fields
    default:
        return;
    }
}

ZenView* ZenLateAddresseeOf(ZenView* view, const XEvent& xevent)
{
    const XKeyEvent& key = xevent.xkey;
    const ZenDirectorState& state = view->director()->state();
    ZenView* window = ZenWindowOf(view);
    const bool isLate = state.typing.window && key.serial < state.typing.since;
    if (!key.serial || (!isLate && window->isMapped()))
        return view;
    if (isLate)
        window = state.typing.window.get();
    if (!window->isMapped())
        window = lastUsed(state);
    if (!window)
        return view;
    ZenView* const inner = ZenViewIn(window, Zen2dPoint(key.x_root, key.y_root));
    return inner ? inner : window;
}
