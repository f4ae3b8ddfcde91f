#include "display/pixels.h"
#include "display/whole.h"
#include "display/x11/context.h"
#include "display/x11/latin1.h"
#include "display/x11/plain_pixels.h"
#include "display/x11/transfer.h"
#include "foundation/place.h"

#include <zen/color.h>
#include <zen/font.h>
#include <zen/makeup.h>

#include <X11/Xutil.h>

#include <cstdlib>
#include <cstring>

namespace {

// Draws a canvas through a matrix into a new pixmap, which the caller frees. The pixmap gets the depth and the colours
// of `canvas` if pixel values can be computed for it, otherwise those of the source. Outside the image it is 0 in
// one-bit pixmaps, and the default background colour in others. None when the source cannot be read.
Pixmap TransformBitmap(const ZenCanvas& source, const Zen2dMatrix& matrix, unsigned int width, unsigned int height,
                       const ZenCanvas& canvas)
{
    Zen2dMatrix inverse;
    matrix.computeInverse(inverse);
    Zen2dRect part = ZenAreaInWindow(Zen2dRect(0, 0, width, height), &inverse).grown(1); // because corners are rounded
    part.intersection(ZenWholeOf(source));
    const ZenPixels pixels(source, part);
    if (!pixels)
        return None;

    const ZenDirector& director = *source.director();
    Display* display = director.display();
    const ZenCanvas& like = ZenHasOtherPixels(source, canvas) ? canvas : source;
    XImage* image = XCreateImage(display, nullptr, like.depth(), ZPixmap, 0, nullptr, width, height, 32, 0);
    if (!image)
        return None;
    image->data = static_cast<char*>(std::malloc(std::size_t(image->bytes_per_line) * height));
    if (!image->data) {
        XDestroyImage(image);
        return None;
    }
    const unsigned long outside = source.depth() == 1 ? 0 : director.defaultBackground()->index(&like);
    const auto pixelAt = [&](unsigned int x, unsigned int y) {
        if (&like == &source)
            return pixels.value(x, y);
        unsigned char red, green, blue;
        pixels.rgb(x, y, red, green, blue);
        return ZenPlainPixel(like, red, green, blue);
    };

    // Each pixel gets the colour of the source pixel below its middle.
    float m11, m12, m21, m22, x0, y0;
    inverse.getValues(m11, m12, m21, m22, x0, y0);
    for (unsigned int j = 0; j < height; ++j) {
        double u = m11 * 0.5 + m12 * (j + 0.5) + x0 - part.x;
        double v = m21 * 0.5 + m22 * (j + 0.5) + y0 - part.y;
        for (unsigned int i = 0; i < width; ++i, u += m11, v += m21) {
            const bool inside = u >= 0 && u < part.w && v >= 0 && v < part.h;
            XPutPixel(image, i, j, inside ? pixelAt(unsigned(u), unsigned(v)) : outside);
        }
    }

    const Pixmap pixmap = XCreatePixmap(display, source.drawable(), width, height, like.depth());
    XPutImage(display, pixmap, ZenScratchContext(director, pixmap), image, 0, 0, 0, 0, width, height);
    XDestroyImage(image);
    return pixmap;
}

} // namespace

void ZenCanvas::bitblit(const ZenMakeUp* makeUp, const Zen2dMatrix& matrix, const ZenCanvas* source,
                        unsigned long transparent, const Zen2dRegion* region) const
{
    const GC context = testClip(makeUp);
    if (!context || matrix.isBad())
        return;
    Zen2dRect box = ZenAreaInWindow(ZenWholeOf(*source), &matrix);
    box.intersection(ZenWholeOf(*this));
    if (region)
        box.intersection(region->box);
    if (const Zen2dRegion* clip = getClip())
        box.intersection(clip->box);
    if (box.w == 0 || box.h == 0)
        return;

    Zen2dPoint origin;
    matrix.apply(origin);
    Zen2dMatrix toBox = matrix;
    toBox.setValues(float(origin.x - box.x), float(origin.y - box.y));
    const Pixmap turned = TransformBitmap(*source, toBox, box.w, box.h, *this);
    if (!turned)
        return;

    const ZenBitmap* mask = source->isABitmap() ? static_cast<const ZenBitmap*>(source)->mask() : nullptr;
    const unsigned int depth = ZenHasOtherPixels(*source, *this) ? m_depth : source->depth();
    const ZenTransfer transfer{*this, context, turned, depth, Zen2dPoint(), box};
    if (mask && mask->depth() == 1 && depth == m_depth) {
        if (const Pixmap turnedMask = TransformBitmap(*mask, toBox, box.w, box.h, *mask)) {
            transfer.copyThrough(turnedMask);
            XFreePixmap(m_director->display(), turnedMask);
        }
    } else if (!transparent) {
        transfer.copy();
    } else if (source->depth() == 1) {
        transfer.stencil();
    }
    XFreePixmap(m_director->display(), turned);
}

void ZenCanvas::string(const ZenMakeUp* makeUp, const Zen2dMatrix& matrix, const char* text, int length,
                       const Zen2dRegion* region) const
{
    const ZenRasterFont* font = makeUp->font();
    if (!m_drawable || !font)
        return;
    if (length < 1)
        length = static_cast<int>(std::strlen(text));
    constexpr long kWidestBitmap = 32767;
    Zen2dRect extent = font->bbox(text, length, 1);
    while (extent.w > kWidestBitmap) {
        length = static_cast<int>(length * kWidestBitmap / extent.w);
        extent = font->bbox(text, length, 1);
    }
    if (extent.w == 0 || extent.h == 0)
        return;

    const ZenBitmap written(this, extent.w, extent.h, 1);
    Display* display = m_director->display();
    {
        const ZenScratchContext context(*m_director, written.drawable());
        XSetForeground(display, context, 0);
        XFillRectangle(display, written.drawable(), context, 0, 0, extent.w, extent.h);
        XSetForeground(display, context, 1);
        ZenDrawLatin1(display, written.drawable(), context, static_cast<XFontSet>(font->internal(this)), 0, -extent.y,
                      text, length);
    }
    bitblit(makeUp, matrix, &written, 1, region);
}
