#include "display/state.h"

#include <zen/canvas.h>

#include <X11/Xlib.h>

#include <algorithm>

namespace {

_XGC* bitmapContext(std::vector<ZenDirectorState::BitmapContext>& contexts, const ZenCanvas* canvas, unsigned int depth)
{
    const ZenDirector* director = canvas->director();
    if (canvas->sharesRootResources())
        canvas = director->rootCanvas();
    for (const ZenDirectorState::BitmapContext& known : contexts)
        if (known.canvas == canvas)
            return known.context;

    // A graphics context serves all drawables that have the depth of the one it was made for.
    Display* display = director->display();
    const Pixmap pixmap = XCreatePixmap(display, canvas->drawable(), 1, 1, depth);
    contexts.push_back({canvas, XCreateGC(display, pixmap, 0, nullptr)});
    XFreePixmap(display, pixmap);
    return contexts.back().context;
}

} // namespace

_XGC* ZenDirector::defaultDepth1MakeUp(const ZenCanvas* canvas)
{
    return bitmapContext(m_state->depth1Contexts, canvas, 1);
}

_XGC* ZenDirector::defaultDepth8MakeUp(const ZenCanvas* canvas)
{
    return bitmapContext(m_state->depth8Contexts, canvas, 8);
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
    XBell(m_state->display, std::clamp(percent, -100, 100));
}

void ZenDirector::indexToRGB(unsigned int index, float& red, float& green, float& blue) const
{
    XColor color{};
    color.pixel = index;
    XQueryColor(m_state->display, m_state->colormap, &color);
    red = color.red / 65535.0f;
    green = color.green / 65535.0f;
    blue = color.blue / 65535.0f;
}
