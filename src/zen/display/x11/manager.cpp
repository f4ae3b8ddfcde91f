// The exchange between views and the window manager.

#include "display/manager.h"
#include "display/state.h"

#include <zen/view.h>

#include <array>
#include <cstring>
#include <optional>
#include <string>
#include <utility>

#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/Xutil.h>

namespace {

// Reads a property that the window manager has set on a window. Nothing when the property has another form.
template<std::size_t size>
std::optional<std::array<long, size>> propertyOf(Display* display, Window window, const char* name, Atom type)
{
    const Atom property = XInternAtom(display, name, False);
    const Atom wanted = type ? type : property;
    Atom found = None;
    int format;
    unsigned long count = 0, rest;
    unsigned char* data = nullptr;
    XGetWindowProperty(display, window, property, 0, size, False, wanted, &found, &format, &count, &rest, &data);
    std::optional<std::array<long, size>> values;
    if (data && found == wanted && format == 32 && count == size)
        std::memcpy(values.emplace().data(), data, size * sizeof(long)); // Xlib stores 32-bit items as longs
    if (data)
        XFree(data);
    return values;
}

// The state that the window manager has given a window. WithdrawnState when no window manager manages the window.
long CheckWinMgrState(Display* display, Window window)
{
    const auto state = propertyOf<1>(display, window, "WM_STATE", None);
    return state ? state->front() : WithdrawnState;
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
    Display* const display = view->director()->display();
    const Window window = view->drawable();
    if (CheckWinMgrState(display, window) == WithdrawnState)
        return {};
    if (const auto widths = propertyOf<4>(display, window, "_NET_FRAME_EXTENTS", XA_CARDINAL)) {
        const auto [left, right, top, bottom] = *widths;
        return ZenFrameWidths{int(left), int(right), int(top), int(bottom)};
    }

    Window frame = window, root;
    while (const Window around = parentOf(display, frame))
        frame = around;
    int x, y;
    unsigned int width, height, border, depth;
    if (!XGetGeometry(display, frame, &root, &x, &y, &width, &height, &border, &depth))
        return {};
    const Zen2dRect inside = view->globalBBox();
    return ZenFrameWidths{inside.x - x, x + int(width + 2 * border) - inside.right(), inside.y - y,
                          y + int(height + 2 * border) - inside.bottom()};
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

void ZenView::hide()
{
    m_shown = 0;
    if (!m_drawable)
        return;
    requestMapped(false);
    Display* const display = m_director->display();
    if (m_parent) {
        XUnmapWindow(display, m_drawable);
        return;
    }
    endUse();
    if (const auto frame = m_movedInFrame ? ZenFrameAround(this) : std::nullopt) {
        const Zen2dPoint inside = globalBBox();
        m_frameCorner = Zen2dPoint(inside.x - frame->left, inside.y - frame->top);
    }
    XWithdrawWindow(display, m_drawable, DefaultScreen(display));
}

void ZenView::show()
{
    m_director->suspendBalloonTimer(); // the actor that the balloon explains may be covered now
    const bool wasShown = std::exchange(m_shown, 1);
    if (!m_drawable)
        return;
    Display* const display = m_director->display();
    if (m_frameCorner) { // window managers differ in where they put a hidden window back
        m_movedInFrame = false;
        sendSizeHints();
        XMoveWindow(display, m_drawable, m_frameCorner->x, m_frameCorner->y);
        m_frameCorner.reset();
    }
    if (wasShown && mapStateOf(display, m_drawable) != IsUnmapped && isIconified())
        activate(*this);
    requestMapped(true);
    XMapWindow(display, m_drawable);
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
