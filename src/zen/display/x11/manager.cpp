// What views and the window manager tell each other.

#include "display/state.h"

#include <zen/view.h>

#include <cstring>
#include <string>

#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/Xutil.h>

namespace {

// The state that the window manager gives a window: WithdrawnState when it does not manage it.
long CheckWinMgrState(Display* display, Window window)
{
    const Atom property = XInternAtom(display, "WM_STATE", False);
    Atom type = None;
    int format;
    unsigned long count = 0, rest;
    unsigned char* data = nullptr;
    XGetWindowProperty(display, window, property, 0, 1, False, property, &type, &format, &count, &rest, &data);
    long state = WithdrawnState;
    if (data && type == property && format == 32 && count == 1)
        std::memcpy(&state, data, sizeof state); // Xlib stores 32-bit items as longs
    if (data)
        XFree(data);
    return state;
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

void ZenView::introduceToManager(const char* title)
{
    Display* const display = m_director->display();
    std::string text = title ? title : "";
    XTextProperty name{reinterpret_cast<unsigned char*>(text.data()), XA_STRING, 8, text.size()};
    XSizeHints size = sizeHints(*this);
    XWMHints hints{};
    hints.flags = InputHint | StateHint;
    hints.input = True;
    hints.initial_state = NormalState;
    XClassHint classHint{text.data(), text.data()};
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
    if (m_parent)
        XUnmapWindow(display, m_drawable);
    else
        XWithdrawWindow(display, m_drawable, DefaultScreen(display));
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

void ZenView::setTopMost(ZenView* other)
{
    if (m_drawable && other && other->drawable())
        XSetTransientForHint(m_director->display(), m_drawable, other->drawable());
}

void ZenView::setTitle(const char* title)
{
    XStoreName(m_director->display(), m_drawable, title);
}

void ZenView::setIconTitle(const char* title)
{
    XSetIconName(m_director->display(), m_drawable, title);
}

void ZenView::iconBitmap(ZenBitmap* icon, ZenBitmap* mask)
{
    const ZenUse<ZenBitmap> keepsMask(mask); // which may be the present icon
    m_iconBitmap = icon;
    m_iconMask = mask;
    if (!icon)
        return;

    Display* const display = m_director->display();
    XWMHints hints{};
    if (XWMHints* set = XGetWMHints(display, m_drawable)) { // the others, such as the one for input, stay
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
