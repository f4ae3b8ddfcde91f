#pragma once

#include <zen/canvas.h>

#include <X11/Xlib.h>

// Pixels of a drawable on their way to a canvas.
struct ZenTransfer {
    const ZenCanvas& canvas;
    GC context; // of the makeup, with the canvas's clip
    Drawable source;
    unsigned int depth; // of the source
    Zen2dPoint from;
    Zen2dRect to;

    void copy() const;    // one-bit pixels come in the makeup's two colours
    void stencil() const; // fills as the makeup says where the one-bit source is set
    void copyThrough(Pixmap mask) const;
};
