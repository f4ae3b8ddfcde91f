#include "display/dispatch.h"
#include "display/x11/keys.h"
#include "display/x11/modifiers.h"

#include <zen/director.h>

#include <cstdlib>
#include <cstring>

namespace {

unsigned short codeOfButton(unsigned int button)
{
    return button >= Button1 && button <= Button4 ? static_cast<unsigned short>(1 << (button - Button1)) : 0;
}

// The button that drags: the last one pressed, if it is still held, otherwise the highest of the first three.
unsigned short draggingButton(unsigned short modifiers, const ZenEvent& lastPress)
{
    if (modifiers & lastPress.code)
        return lastPress.code;
    for (const ZenModifier button : {ZenButton3, ZenButton2, ZenButton1})
        if (modifiers & button)
            return button;
    return 0;
}

// Takes over the values that key, button, motion and crossing events have in common.
template<class PointerEvent>
void takePointer(const PointerEvent& xevent, ZenEvent& event)
{
    event.time = static_cast<unsigned int>(xevent.time);
    event.x = xevent.x;
    event.y = xevent.y;
    event.rootX = xevent.x_root;
    event.rootY = xevent.y_root;
    event.modifiers = ZenModifiersOf(xevent.state);
}

template<class AreaEvent>
void takeArea(const AreaEvent& xevent, ZenEvent& event)
{
    event.x = xevent.x;
    event.y = xevent.y;
    event.width = static_cast<unsigned int>(xevent.width);
    event.height = static_cast<unsigned int>(xevent.height);
}

// The hand may move a little during a double click. A press farther away is meant for something else.
bool isNearby(const ZenEvent& a, const ZenEvent& b)
{
    constexpr int kReach = 4;
    return std::abs(a.x - b.x) <= kReach && std::abs(a.y - b.y) <= kReach;
}

// Counts quick presses of one button at one place. The second and the third are multiple clicks, the fourth is a first
// press again.
void countClicks(ZenDirector* director, ZenEvent& press)
{
    ZenEvent& last = *director->lastEvent();
    const bool isNext = press.code == last.code && press.time - last.time < director->getDoubleClickPeriod() &&
                        press.window == last.window && press.modifiers == last.modifiers && isNearby(press, last);
    if (isNext && (last.type == ZenButtonDown || (last.type == ZenMultiClick && last.count == 2))) {
        press.count = last.type == ZenButtonDown ? 2 : 3;
        press.type = ZenMultiClick;
    }
    last = press;
}

void takeClientMessage(const XClientMessageEvent& message, ZenEvent& event)
{
    if (static_cast<Atom>(message.data.l[0]) == XInternAtom(message.display, "WM_DELETE_WINDOW", False)) {
        event.type = ZenQuit;
        return;
    }
    event.type = ZenClientMessage;
    static_assert(sizeof event.data == sizeof message.data.b);
    memccpy(event.data, message.data.b, '\0', sizeof event.data);
}

} // namespace

void ZenInstanceDecodeEvent(ZenDirector* director, _XEvent* xevent, ZenEvent& event)
{
    event = {};
    event.window = xevent->xany.window;

    switch (xevent->type) {
    case KeyPress:
    case KeyRelease:
        event.type = xevent->type == KeyPress ? ZenKeyDown : ZenKeyUp;
        takePointer(xevent->xkey, event);
        ParseKey(director, &xevent->xkey, event);
        break;
    case ButtonPress:
        event.type = ZenButtonDown;
        takePointer(xevent->xbutton, event);
        event.code = codeOfButton(xevent->xbutton.button);
        countClicks(director, event);
        break;
    case ButtonRelease:
        event.type = ZenButtonUp;
        takePointer(xevent->xbutton, event);
        event.code = codeOfButton(xevent->xbutton.button);
        event.modifiers &= static_cast<unsigned short>(~event.code); // X tells the state before the release
        break;
    case EnterNotify:
    case LeaveNotify:
        event.type = xevent->type == EnterNotify ? ZenEnterWindow : ZenLeaveWindow;
        takePointer(xevent->xcrossing, event);
        break;
    case MotionNotify:
        takePointer(xevent->xmotion, event);
        event.type = event.modifiers & ZenAnyButton ? ZenButtonDragged : ZenPointerMoved;
        event.code = draggingButton(event.modifiers, *director->lastEvent());
        break;
    case Expose:
        event.type = ZenExpose;
        takeArea(xevent->xexpose, event);
        event.count = static_cast<unsigned short>(xevent->xexpose.count);
        break;
    case GraphicsExpose:
        event.type = ZenExpose;
        takeArea(xevent->xgraphicsexpose, event);
        event.count = static_cast<unsigned short>(xevent->xgraphicsexpose.count);
        break;
    case ConfigureNotify: {
        const XConfigureEvent& configure = xevent->xconfigure;
        event.type = ZenConfigure;
        takeArea(configure, event);
        event.code = configure.send_event != 0;
        // Configure events from the window manager have the place on the screen, those from the server the place inside
        // the frame.
        Window child;
        if (!configure.send_event)
            XTranslateCoordinates(configure.display, configure.window, DefaultRootWindow(configure.display), 0, 0,
                                  &event.rootX, &event.rootY, &child);
        break;
    }
    case FocusIn:
        event.type = ZenFocusIn;
        break;
    case FocusOut:
        event.type = ZenFocusOut;
        break;
    case DestroyNotify:
        event.type = ZenDestroy;
        break;
    case ClientMessage:
        takeClientMessage(xevent->xclient, event);
        break;
    case VisibilityNotify:
        event.type = ZenVisibilityChanged;
        event.code = static_cast<unsigned short>(xevent->xvisibility.state);
        break;
    case UnmapNotify:
        event.type = ZenUnmapped;
        event.code = 1;
        break;
    case MapNotify:
        event.type = ZenMapped;
        break;
    default:
        event.type = ZenOtherEvent;
    }
}
