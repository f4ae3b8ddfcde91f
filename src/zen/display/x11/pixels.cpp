/*
 * Reads a rectangle of a canvas back from the X server and turns its pixels into 8-bit colours.
 * The constructor fetches the image once, and value() and rgb() then work on that copy, so they
 * need a rectangle that is neither empty nor outside the canvas. rgb() decodes by the visual's
 * masks or, without a red mask, through a palette.
 */
#include "display/pixels.h"
#include "display/whole.h"
#include "display/x11/expected_error.h"

#include <zen/director.h>

#include <X11/Xproto.h>
#include <X11/Xutil.h>

namespace {

// The mask is also the largest value of its channel, so no shift is needed: 0x8000 under the mask
// 0xF800 gives 131.6, rounded to 132. The mask must not be zero.
unsigned char channel(unsigned long pixel, unsigned long mask)
{
    return static_cast<unsigned char>((pixel & mask) * 255.0 / mask + 0.5);
}

std::vector<std::array<unsigned char, 3>> paletteOf(const ZenCanvas& canvas)
{
    std::vector<XColor> cells(static_cast<const Visual*>(canvas.visual())->map_entries);
    for (std::size_t i = 0; i < cells.size(); ++i)
        cells[i].pixel = i;
    XQueryColors(canvas.director()->display(), canvas.colormap(), cells.data(), static_cast<int>(cells.size()));
    std::vector<std::array<unsigned char, 3>> palette;
    for (const XColor& cell : cells)
        palette.push_back({static_cast<unsigned char>(cell.red >> 8), static_cast<unsigned char>(cell.green >> 8),
                           static_cast<unsigned char>(cell.blue >> 8)});
    return palette;
}

} // namespace

ZenPixels::ZenPixels(const ZenCanvas& canvas, const Zen2dRect& rect) : m_canvas(canvas)
{
    if (!canvas.drawable() || rect.w == 0 || rect.h == 0 || !ZenWholeOf(canvas).contains(rect))
        return;
    const ZenExpectedError refusal(X_GetImage); // the server does not read windows that are hidden or beyond the screen
    m_image =
        XGetImage(canvas.director()->display(), canvas.drawable(), rect.x, rect.y, rect.w, rect.h, AllPlanes, ZPixmap);
}

ZenPixels::~ZenPixels()
{
    if (m_image)
        XDestroyImage(m_image);
}

unsigned long ZenPixels::value(unsigned int x, unsigned int y) const
{
    return XGetPixel(m_image, x, y);
}

void ZenPixels::rgb(unsigned int x, unsigned int y, unsigned char& red, unsigned char& green, unsigned char& blue) const
{
    const unsigned long pixel = value(x, y);
    const auto* visual = static_cast<const Visual*>(m_canvas.visual());
    if (visual->red_mask) {
        red = channel(pixel, visual->red_mask);
        green = channel(pixel, visual->green_mask);
        blue = channel(pixel, visual->blue_mask);
        return;
    }
    // Asked once per object, since each query waits for the server.
    if (m_palette.empty())
        m_palette = paletteOf(m_canvas);
    // The modulo keeps pixel values beyond the colormap inside the palette.
    const std::array<unsigned char, 3>& color = m_palette[pixel % m_palette.size()];
    red = color[0];
    green = color[1];
    blue = color[2];
}
