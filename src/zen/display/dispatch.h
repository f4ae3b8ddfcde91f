#pragma once

#include <zen/event.h>

#include <functional>
#include <vector>

class ZenDirector;
class ZenView;

// The mouse buttons among an event's modifiers.
constexpr unsigned short ZenAnyButton = ZenButton1 | ZenButton2 | ZenButton3 | ZenButton4;

inline bool ZenIsKey(ZenEventType type)
{
    return type == ZenKeyDown || type == ZenKeyUp;
}

// Keys, buttons and motion. Crossings do not count: the pointer also enters a window that opens below it.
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

// User input and crossings: all events that have the place of the pointer.
inline bool ZenIsInput(ZenEventType type)
{
    return ZenIsUserInput(type) || type == ZenEnterWindow || type == ZenLeaveWindow;
}

// Turning a wheel presses the fourth button or a higher one. Such a press is not a click.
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

// Whether one of these buttons is down now. Events alone do not tell: if a callback opens a dialog, the dialog gets the
// release.
bool ZenIsHeld(const ZenDirector* director, unsigned short buttons);

// Gives input to whom it belongs to: to `view`, unless another one takes all input, such as an open menu. A press
// beside an open list closes the list and goes to the view at that place. All these views may be deleted afterwards.
void ZenDeliverInput(ZenView* view, const ZenEvent& event);

// There are two kinds of grab. ZenView::grab() takes the pointer: the server sends its holder what the user does with
// the mouse, wherever that is, also over other programs. So an open list learns of a press beside it.
// ZenDirector::grab() takes the input of this program: ZenReceiverOf() gets the keys, too, whichever window the server
// sends them to. So an open menu can be used with the arrow keys.

// The view that holds the pointer, or null.
ZenView* ZenPointerHolder(const ZenDirector* director);

// After a press, the view holds the pointer until the release. The server sees to that only where nobody held the
// pointer before, such as an open list.
void ZenHoldUntilRelease(ZenView* view);
void ZenEndHold(const ZenDirector* director); // at the release, or at the next press if the release was lost

// Takes away what the user drags to another window. Whoever shows it may not hear of the release.
void ZenHideDragged();

// Gives a dialog the pointer and the keys. False while it isn't on the screen, or another program has the pointer.
bool ZenHoldInput(ZenView* dialog);

// While nobody holds the pointer, a modal dialog takes the input again, but not in the middle of a drag.
void ZenRegainInput(const ZenDirector* director);

// For an event that a window with 2D actors got: nothing is highlighted in scenes then, nor in the window that the
// pointer has left.
void ZenEndHighlight(ZenDirector* director, const ZenEvent& event);

// Gives a key to the actor that has the focus in `view`. False when there is no such actor, when the actor has no use
// for the key, or when `pointed`, the view under the pointer, shows the same actors.
bool ZenOfferToFocus(ZenView* view, const ZenView* pointed, const ZenEvent& key);

// Keys go first to the view that shows the new focus. Where several do, it is one in the window that was used last.
void ZenTypeIn(const std::vector<ZenView*>& views);

// For a click that opens a menu: keys go on to where they went before it.
void ZenGoOnTyping(ZenView* clicked);

// Sends keys to a dialog even before the dialog is on the screen, since quick typists do not wait.
void ZenExpectKeys(ZenView* dialog);

// Ends what the user is dragging, before a dialog takes the input: the release will not come to where the drag began.
void ZenEndGesture(ZenDirector* director);

// Calls `decide`, in which the application decides whether a window closes. The application may ask the user there, so
// further requests to close the window are ignored until `decide` returns.
enum class ZenDecision { Asked, Taken }; // the window manager has asked; a callback is deciding
void ZenDecideOnce(ZenView* view, ZenDecision step, const std::function<void()>& decide);

// One pass of the event loop, which waits no longer than this.
void ZenServeFor(int milliseconds);

// One pass of a nested loop: plays the next recorded event, or waits at most 10 ms for events from the X server and
// handles them. Once `waits()` is false, clicks and keys belong to whoever waits for the end of the loop. Timers and
// other descriptors are not served.
void ZenServeDisplay(ZenDirector* director, const std::function<bool()>& waits);
