#pragma once

#include <zen/canvas.h>

#include <X11/Xlib.h>

#include <vector>

// Pixels of a drawable on their way to a canvas.
struct ZenTransfer {
    const ZenCanvas& canvas;
    GC context; // of the makeup, with the canvas's clip
    Drawable source;
    unsigned int depth; // of the source
    Zen2dPoint from;
    Zen2dRect to;

    void copy() const;                                          // draws one-bit pixels in the makeup's two colours
    void copyWithin(const std::vector<Zen2dRect>& shape) const; // parts of the canvas, from top to bottom
    void stencil() const; // fills the shape of a one-bit source as the makeup says
    void copyThrough(Pixmap mask) const;
};
