#pragma once

#include <zen/canvas.h>

#include <X11/Xlib.h>

// Whether a pixel value consists of a byte for each channel. Such values are computed here, because asking the server
// for each colour takes far longer.
inline bool ZenHasPlainPixels(const ZenCanvas& canvas)
{
    const auto* const visual = static_cast<const Visual*>(canvas.visual());
    const auto isByte = [](unsigned long mask) { return mask && mask / (mask & -mask) == 255; };
    return visual && visual->c_class == TrueColor && (canvas.depth() == 24 || canvas.depth() == 32) &&
           isByte(visual->red_mask) && isByte(visual->green_mask) && isByte(visual->blue_mask);
}

inline unsigned long ZenPlainPixel(const ZenCanvas& canvas, unsigned char red, unsigned char green, unsigned char blue)
{
    const auto& visual = *static_cast<const Visual*>(canvas.visual());
    const unsigned long masks[] = {visual.red_mask, visual.green_mask, visual.blue_mask};
    const unsigned long opaque = canvas.depth() == 32 ? 0xFFFFFFFF & ~(masks[0] | masks[1] | masks[2]) : 0;
    return red * (masks[0] & -masks[0]) | green * (masks[1] & -masks[1]) | blue * (masks[2] & -masks[2]) | opaque;
}

// Whether a picture was made for windows of another depth, where its colours have other pixel values.
inline bool ZenHasOtherPixels(const ZenCanvas& source, const ZenCanvas& canvas)
{
    return source.depth() != 1 && source.depth() != canvas.depth() && ZenHasPlainPixels(canvas);
}
