#pragma once

#include <zen/event.h>

#include <functional>

class ZenDirector;
class ZenView;

// The mouse buttons among an event's modifiers.
constexpr unsigned short ZenAnyButton = ZenButton1 | ZenButton2 | ZenButton3 | ZenButton4;

// Keys, buttons and motion. That the pointer enters or leaves a window also follows from what windows do.
inline bool ZenIsUserInput(ZenEventType type)
{
    switch (type) {
    case ZenKeyUp:
    case ZenKeyDown:
    case ZenButtonDown:
    case ZenButtonUp:
    case ZenPointerMoved:
    case ZenButtonDragged:
    case ZenMultiClick:
        return true;
    default:
        return false;
    }
}

// With the place of the pointer. Windows that open or vanish somewhere are no input.
inline bool ZenIsInput(ZenEventType type)
{
    return ZenIsUserInput(type) || type == ZenEnterWindow || type == ZenLeaveWindow;
}

// A wheel that is turned presses the fourth button, or one behind it. That is no click.
inline bool ZenIsOfWheel(const ZenEvent& event)
{
    switch (event.type) {
    case ZenButtonDown:
    case ZenButtonUp:
    case ZenButtonDragged:
    case ZenMultiClick:
        return !(event.code & (ZenButton1 | ZenButton2 | ZenButton3));
    default:
        return false;
    }
}

// Gives input to the view that holds the director's grab, in that view's coordinates, or else to its own view. Either
// may be gone afterwards.
void ZenDeliverInput(ZenView* view, const ZenEvent& event);

// Gives a key to the actor that has the focus in this view. False when there is none, when it has no use for the key,
// or when the view that the pointer is in shows the same actors.
bool ZenOfferToFocus(ZenView* view, const ZenView* pointed, const ZenEvent& key);

// A press came to a window that held the pointer, and has let it go: gives it to the one of the program's that it fell
// on, with all that follows until the release.
void ZenPassPress(ZenDirector* director, const ZenEvent& press);
void ZenForgetPassedPress(); // somebody else holds the pointer now

// A dialog opens: what is typed before it is on the screen is for it. A quick typist does not wait.
void ZenExpectKeys(ZenView* dialog);

// The application decides whether a window closes, and may ask the user first. The window is not asked again meanwhile:
// the second answer would be about a window that is gone.
enum class ZenDecision { Asked, Taken }; // by the window manager, by a callback
void ZenDecideOnce(ZenView* view, ZenDecision step, const std::function<void()>& decide);

// One pass of the event loop, which waits no longer than this.
void ZenServeFor(int milliseconds);

// One pass of a nested loop: plays the next recorded event, or waits until the display has something to read, 10 ms at
// most, and handles it. Nothing else is served.
void ZenServeDisplay(ZenDirector* director);
