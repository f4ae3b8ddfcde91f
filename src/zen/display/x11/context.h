#pragma once

#include <zen/canvas.h>
#include <zen/director.h>

#include <X11/Xlib.h>

void ZenPutClip(const ZenCanvas& canvas, GC context);

// The contexts of makeups only fit drawables with the depth of windows. One-bit bitmaps share this context, which draws
// the shapes of the makeup in ones. The context is valid until the next call.
GC ZenOneBitContext(const ZenCanvas& canvas, const ZenMakeUp& makeUp);

// A new X graphics context for a few requests, free of clips, modes and colours that others have set.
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
