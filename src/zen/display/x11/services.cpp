/*
 * Passes a director's requests on to Xlib: flushing, synchronizing, polling, ringing and reading
 * colours. It also makes graphics contexts for drawables 1 and 8 bits deep, on first use, and
 * keeps them in the director's state for later calls.
 */
#include "display/channels.h"
#include "display/state.h"

#include <zen/canvas.h>

#include <X11/Xlib.h>

#include <algorithm>

namespace {

// It serves all drawables of the screen that have the depth of the one it is made for.
_XGC* makeContext(const ZenCanvas* rootCanvas, unsigned int depth)
{
    Display* display = rootCanvas->director()->display();
    // XCreateGC() takes the depth from a drawable, so a pixmap of one pixel supplies it; the
    // context stays valid after the pixmap is freed.
    const Pixmap pixmap = XCreatePixmap(display, rootCanvas->drawable(), 1, 1, depth);
    const GC context = XCreateGC(display, pixmap, 0, nullptr);
    XFreePixmap(display, pixmap);
    return context;
}

} // namespace

_XGC* ZenDirector::defaultDepth1MakeUp(const ZenCanvas*)
{
    if (!m_state->depth1Context)
        m_state->depth1Context = makeContext(rootCanvas(), 1);
    return m_state->depth1Context;
}

_XGC* ZenDirector::defaultDepth8MakeUp(const ZenCanvas*)
{
    if (!m_state->depth8Context)
        m_state->depth8Context = makeContext(rootCanvas(), 8);
    return m_state->depth8Context;
}

void ZenDirector::flush()
{
    XFlush(m_state->display);
}

void ZenDirector::synchronize(int on)
{
    XSynchronize(m_state->display, on);
}

int ZenDirector::hasEvents() const
{
    return XPending(m_state->display);
}

void ZenDirector::bell(int percent) const
{
    // XBell() answers a percentage outside this range with a BadValue error, so 150 becomes 100.
    XBell(m_state->display, std::clamp(percent, -100, 100));
}

void ZenDirector::indexToRGB(unsigned int index, float& red, float& green, float& blue) const
{
    XColor color{};
    color.pixel = index;
    XQueryColor(m_state->display, m_state->colormap, &color);
    red = ZenChannelOf(color.red);
    green = ZenChannelOf(color.green);
    blue = ZenChannelOf(color.blue);
}
