#pragma once

#include <zen/canvas.h>
#include <zen/director.h>

#include <X11/Xlib.h>

void ZenPutClip(const ZenCanvas& canvas, GC context);

// The contexts of makeups have the depth of the windows. One-bit bitmaps share this one: it draws the shapes of the
// makeup in ones, until the next call.
GC ZenOneBitContext(const ZenCanvas& canvas, const ZenMakeUp& makeUp);

// An X graphics context for a few requests: no clip, mode or colour that somebody else left is in its way.
class ZenScratchContext {
public:
    ZenScratchContext(const ZenDirector& director, Drawable drawable) :
        m_display(director.display()), m_context(XCreateGC(m_display, drawable, 0, nullptr))
    {
    }
    ~ZenScratchContext() { XFreeGC(m_display, m_context); }
    ZenScratchContext(const ZenScratchContext&) = delete;
    ZenScratchContext& operator=(const ZenScratchContext&) = delete;
    operator GC() const { return m_context; }

private:
    Display* m_display;
    GC m_context;
};
