// The exchange between views and the window manager.

#include "display/manager.h"
#include "display/state.h"

#include <zen/loop.h>
#include <zen/view.h>

#include <algorithm>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/Xutil.h>
#include <unistd.h>

namespace {

// Reads up to `most` items of a property that the window manager has set on a window. None when the property has
// another form.
std::vector<long> propertyOf(Display* display, Window window, const char* name, Atom type, long most)
{
    const Atom property = XInternAtom(display, name, False);
    const Atom wanted = type ? type : property;
    Atom found = None;
    int format;
    unsigned long count = 0, rest;
    unsigned char* data = nullptr;
    XGetWindowProperty(display, window, property, 0, most, False, wanted, &found, &format, &count, &rest, &data);
    std::vector<long> values;
    const long* const items = reinterpret_cast<const long*>(data); // this is how Xlib stores 32-bit items
    if (data && found == wanted && format == 32)
        values.assign(items, items + count);
    if (data)
        XFree(data);
    return values;
}

// The state that the window manager has given a window. WithdrawnState when no window manager manages the window.
long CheckWinMgrState(Display* display, Window window)
{
    const std::vector<long> state = propertyOf(display, window, "WM_STATE", None, 1);
    return state.empty() ? WithdrawnState : state.front();
}

// Whether the user has made the window as large as the screen. When it is hidden, it gets its own size back.
bool isMaximised(Display* display, Window window)
{
    const std::vector<long> states = propertyOf(display, window, "_NET_WM_STATE", XA_ATOM, 32);
    return std::any_of(states.begin(), states.end(), [=](long state) {
        for (const char* name :
             {"_NET_WM_STATE_MAXIMIZED_HORZ", "_NET_WM_STATE_MAXIMIZED_VERT", "_NET_WM_STATE_FULLSCREEN"})
            if (static_cast<Atom>(state) == XInternAtom(display, name, False))
                return true;
        return false;
    });
}

Window parentOf(Display* display, Window window)
{
    Window root, parent = None, *children = nullptr;
    unsigned int count;
    if (XQueryTree(display, window, &root, &parent, &children, &count))
        XFree(children);
    return parent == root ? None : parent;
}

int mapStateOf(Display* display, Window window)
{
    XWindowAttributes attributes;
    return XGetWindowAttributes(display, window, &attributes) ? attributes.map_state : IsUnmapped;
}

// Whether a window manager is to answer. The application itself may have told it to leave the window alone.
bool hasManager(Display* display, Window window)
{
    XWindowAttributes root, own;
    return XGetWindowAttributes(display, window, &own) && !own.override_redirect &&
           XGetWindowAttributes(display, DefaultRootWindow(display), &root) &&
           root.all_event_masks & SubstructureRedirectMask;
}

// Asks the window manager to bring a minimised window back. Some window managers leave minimised windows mapped for
// previews, so that mapping them again has no effect.
void activate(const ZenView& view)
{
    Display* const display = view.director()->display();
    XEvent request{};
    request.xclient.type = ClientMessage;
    request.xclient.window = view.drawable();
    request.xclient.message_type = XInternAtom(display, "_NET_ACTIVE_WINDOW", False);
    request.xclient.format = 32;
    request.xclient.data.l[0] = 1; // the request comes from an application
    request.xclient.data.l[1] = view.director()->lastEvent()->time;
    XSendEvent(display, DefaultRootWindow(display), False, SubstructureRedirectMask | SubstructureNotifyMask, &request);
}

XSizeHints sizeHints(const ZenView& view)
{
    XSizeHints hints{};
    hints.flags = USPosition | PSize;
    hints.x = view.position().x;
    hints.y = view.position().y;
    hints.width = static_cast<int>(view.width());
    hints.height = static_cast<int>(view.height());
    return hints;
}

// Needs no WM_STATE, which some window managers set only after the window has appeared in its frame.
std::optional<ZenFrameWidths> frameWidths(const ZenView& view)
{
    Display* const display = view.director()->display();
    const std::vector<long> widths = propertyOf(display, view.drawable(), "_NET_FRAME_EXTENTS", XA_CARDINAL, 4);
    if (widths.size() == 4)
        return ZenFrameWidths{int(widths[0]), int(widths[1]), int(widths[2]), int(widths[3])};

    Window frame = view.drawable(), root;
    while (const Window around = parentOf(display, frame))
        frame = around;
    int x, y;
    unsigned int width, height, border, depth;
    if (!XGetGeometry(display, frame, &root, &x, &y, &width, &height, &border, &depth))
        return {};
    const Zen2dRect inside = view.globalBBox();
    return ZenFrameWidths{inside.x - x, x + int(width + 2 * border) - inside.right(), inside.y - y,
                          y + int(height + 2 * border) - inside.bottom()};
}

} // namespace

unsigned long ZenManagedWindow(const ZenView* view)
{
    Display* const display = view->director()->display();
    for (Window window = view->drawable(); window; window = parentOf(display, window))
        if (CheckWinMgrState(display, window) != WithdrawnState)
            return window;
    return view->drawable();
}

std::optional<ZenFrameWidths> ZenFrameAround(const ZenView* view)
{
    if (!view->isShown() || CheckWinMgrState(view->director()->display(), view->drawable()) == WithdrawnState)
        return {};
    return frameWidths(*view);
}

bool ZenHasKeys(const ZenView* view)
{
    Display* const display = view->director()->display();
    Window window;
    int revert;
    XGetInputFocus(display, &window, &revert);
    if (window == PointerRoot)
        return false;
    while (window && window != view->drawable())
        window = parentOf(display, window);
    return window;
}

void ZenTakeKeys(const ZenView* view)
{
    XSetInputFocus(view->director()->display(), view->drawable(), RevertToPointerRoot, CurrentTime);
}

void ZenView::introduceToManager(const char* title)
{
    Display* const display = m_director->display();
    m_title = title ? title : "";
    XTextProperty name{reinterpret_cast<unsigned char*>(m_title.data()), XA_STRING, 8, m_title.size()};
    XSizeHints size = sizeHints(*this);
    XWMHints hints{};
    hints.flags = InputHint | StateHint;
    hints.input = True;
    hints.initial_state = NormalState;
    XClassHint classHint{m_title.data(), m_title.data()};
    XSetWMProperties(display, m_drawable, &name, &name, nullptr, 0, &size, &hints, &classHint);
    if (m_properties & ZenTransient)
        XSetTransientForHint(display, m_drawable, DefaultRootWindow(display));
    Atom closing = XInternAtom(display, "WM_DELETE_WINDOW", False);
    XSetWMProtocols(display, m_drawable, &closing, 1);
}

void ZenView::sendSizeHints()
{
    XSizeHints hints = sizeHints(*this);
    if (m_movedInFrame) {
        hints.flags |= PWinGravity;
        hints.win_gravity = StaticGravity;
    }
    XSetWMNormalHints(m_director->display(), m_drawable, &hints);
}

void ZenView::setColormapWindows(unsigned long topWindow)
{
    Window windows[] = {m_drawable, topWindow};
    XSetWMColormapWindows(m_director->display(), topWindow, windows, 2);
}

void ZenView::noteFrameCorner()
{
    if (!m_topLevel || !m_shown || !m_drawable || m_frameCorner || m_properties & ZenOverrideRedirect)
        return;
    const auto frame = ZenFrameAround(this);
    if (!frame || isMaximised(m_director->display(), m_drawable))
        return;
    const Zen2dPoint inside = m_movedInFrame ? m_position : globalBBox(); // the manager may not have moved it yet
    m_frameCorner = Zen2dPoint(inside.x - frame->left, inside.y - frame->top);
}

void ZenView::hide()
{
    noteFrameCorner();
    const bool wasShown = std::exchange(m_shown, 0);
    if (!m_drawable)
        return;
    if (wasShown)
        awaitManager(true);
    requestMapped(false);
    Display* const display = m_director->display();
    if (m_parent) {
        XUnmapWindow(display, m_drawable);
        return;
    }
    endUse();
    XWithdrawWindow(display, m_drawable, DefaultScreen(display));
}

// A window manager may lose a window that comes back, or goes again, before it has answered the last request. Its mark
// on the window tells when it has.
void ZenView::awaitManager(bool hasWindow)
{
    constexpr unsigned int longest = 250, untilSeen = 50; // milliseconds
    // Unsigned, because the clock may be set back, or wrap around.
    const auto isWithin = [](unsigned int time, int start) { return unsigned(ZenGetTime()) - unsigned(start) < time; };
    const std::optional<int> before = std::exchange(m_changedAt, ZenGetTime());
    if (!m_topLevel || m_properties & ZenOverrideRedirect || !before || !isWithin(longest, *before))
        return;
    Display* const display = m_director->display();
    while (isWithin(longest, *before) && isManaged() != hasWindow && hasManager(display, m_drawable) &&
           ZenManagedWindow(this) == m_drawable) // another program may have taken it into its own window
        usleep(1000);
    // Some mark a window before they show it. On another desktop, or rolled up, it may never be seen.
    const int marked = ZenGetTime();
    while (hasWindow && isWithin(untilSeen, marked) && CheckWinMgrState(display, m_drawable) == NormalState &&
           mapStateOf(display, m_drawable) == IsUnmapped)
        usleep(1000);
}

void ZenView::show()
{
    m_director->suspendBalloonTimer(); // the actor that the balloon explains may be covered now
    const bool wasShown = std::exchange(m_shown, 1);
    if (!m_drawable)
        return;
    if (!wasShown)
        awaitManager(false);
    Display* const display = m_director->display();
    if (m_frameCorner && !wasShown) { // window managers differ in where they put a hidden window back
        m_movedInFrame = false;
        sendSizeHints();
        XMoveWindow(display, m_drawable, m_frameCorner->x, m_frameCorner->y);
    }
    if (wasShown && mapStateOf(display, m_drawable) != IsUnmapped && isIconified())
        activate(*this);
    requestMapped(true);
    if (!wasShown) {
        m_openRequest = XNextRequest(display);
        m_isOpening = true;
    }
    XMapWindow(display, m_drawable);
}

// Without its title, a window can't be moved by hand.
void ZenView::bringTitleOnScreen()
{
    const auto frame = frameWidths(*this);
    Zen2dRect inside = globalBBox();
    if (!frame || frame->top <= 0 || inside.y >= frame->top)
        return;
    inside.y = frame->top;
    configure(inside);
}

unsigned long ZenView::isViewable() const
{
    const ZenView* top = this;
    while (top->m_parent)
        top = top->m_parent;
    return m_drawable && mapStateOf(m_director->display(), m_drawable) == IsViewable && !top->isIconified();
}

void ZenView::iconify()
{
    if (!m_drawable)
        return;
    Display* const display = m_director->display();
    XIconifyWindow(display, m_drawable, DefaultScreen(display));
}

bool ZenView::isManaged() const
{
    return CheckWinMgrState(m_director->display(), m_drawable) != WithdrawnState;
}

unsigned long ZenView::isIconified() const
{
    return m_drawable && CheckWinMgrState(m_director->display(), m_drawable) == IconicState;
}

void ZenView::setTitle(const char* title)
{
    m_title = title ? title : "";
    if (m_drawable)
        XStoreName(m_director->display(), m_drawable, m_title.c_str());
}

void ZenView::setIconTitle(const char* title)
{
    if (m_drawable)
        XSetIconName(m_director->display(), m_drawable, title);
}

void ZenView::iconBitmap(ZenBitmap* icon, ZenBitmap* mask)
{
    const ZenUse<ZenBitmap> keepsMask(mask); // `mask` may be the present icon
    m_iconBitmap = icon;
    m_iconMask = mask;
    if (!icon)
        return;

    Display* const display = m_director->display();
    XWMHints hints{};
    if (XWMHints* set = XGetWMHints(display, m_drawable)) { // keeps the other hints, such as the one for input
        hints = *set;
        XFree(set);
    }
    hints.flags |= IconPixmapHint;
    hints.icon_pixmap = icon->drawable();
    hints.flags &= ~IconMaskHint;
    if (mask) {
        hints.flags |= IconMaskHint;
        hints.icon_mask = mask->drawable();
    }
    XSetWMHints(display, m_drawable, &hints);
}
