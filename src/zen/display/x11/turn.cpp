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

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <vector>

namespace {

// A canvas that was drawn through a matrix, as far as it lies in an area of another one.
struct Turned {
    Pixmap pixmap = None;         // of the area's size, 0 where the picture is not; whoever asked for it frees it
    std::vector<Zen2dRect> shape; // the parts of the area that the picture covers
};

// The pixmap gets the depth and the colours of `canvas` if pixel values can be computed for it, otherwise those of the
// source. It is None when the source cannot be read.
Turned turn(const ZenCanvas& source, const Zen2dMatrix& matrix, const Zen2dRect& area, const ZenCanvas& canvas)
{
    Turned turned;
    Zen2dRect part = ZenAreaShownIn(area.grown(1), &matrix).grown(1); // because corners are rounded
    part.intersection(ZenWholeOf(source));
    const ZenPixels pixels(source, part);
    if (!pixels)
        return turned;

    const ZenDirector& director = *source.director();
    Display* display = director.display();
    const ZenCanvas& like = ZenHasOtherPixels(source, canvas) ? canvas : source;
    XImage* image = XCreateImage(display, nullptr, like.depth(), ZPixmap, 0, nullptr, area.w, area.h, 32, 0);
    if (!image)
        return turned;
    image->data = static_cast<char*>(std::calloc(image->bytes_per_line, area.h));
    if (!image->data) {
        XDestroyImage(image);
        return turned;
    }
    const auto pixelAt = [&](unsigned int x, unsigned int y) {
        if (&like == &source)
            return pixels.value(x, y);
        unsigned char red, green, blue;
        pixels.rgb(x, y, red, green, blue);
        return ZenPlainPixel(like, red, green, blue);
    };

    // Each pixel gets the colour of the source pixel below its middle. A middle on an edge belongs to the picture on
    // its left or above it, as in the boxes of actors, so the point lies a little beside the middle: farther than
    // rounding moves an edge, and not in the direction of diagonal ones.
    constexpr double kAcross = 0.5 - 1.0 / 256, kDown = 0.5 - 1.0 / 400;
    float m11, m12, m21, m22, x0, y0;
    matrix.getValues(m11, m12, m21, m22, x0, y0);
    const double determinant = double(m11) * m22 - double(m12) * m21;
    const double u1 = m22 / determinant, u2 = -m12 / determinant, v1 = -m21 / determinant, v2 = m11 / determinant;
    // A picture covers at least one pixel, as the outline of a thin rectangle does.
    const double width = std::max({double(source.width()), std::fabs(u1), std::fabs(u2)});
    const double height = std::max({double(source.height()), std::fabs(v1), std::fabs(v2)});
    const auto pixelBelow = [](double place, unsigned int size) {
        return static_cast<unsigned int>(std::clamp(place, 0.0, size - 1.0));
    };
    for (unsigned int j = 0; j < area.h; ++j) {
        const double y = area.y + (j + kDown) - y0;
        Zen2dRect row(area.x, area.y + int(j), 0, 1);
        for (unsigned int i = 0; i < area.w; ++i) {
            const double x = area.x + (i + kAcross) - x0;
            const double u = u1 * x + u2 * y, v = v1 * x + v2 * y;
            if (!(u >= 0 && u < width && v >= 0 && v < height))
                continue;
            XPutPixel(image, i, j, pixelAt(pixelBelow(u - part.x, part.w), pixelBelow(v - part.y, part.h)));
            if (row.w++ == 0)
                row.x = area.x + int(i);
        }
        if (!turned.shape.empty() && turned.shape.back().x == row.x && turned.shape.back().w == row.w)
            ++turned.shape.back().h;
        else if (row.w)
            turned.shape.push_back(row);
    }

    turned.pixmap = XCreatePixmap(display, source.drawable(), area.w, area.h, like.depth());
    XPutImage(display, turned.pixmap, ZenScratchContext(director, turned.pixmap), image, 0, 0, 0, 0, area.w, area.h);
    XDestroyImage(image);
    return turned;
}

} // namespace

void ZenCanvas::bitblit(const ZenMakeUp* makeUp, const Zen2dMatrix& matrix, const ZenCanvas* source,
                        unsigned long transparent, const Zen2dRegion* region) const
{
    const GC context = testClip(makeUp);
    if (!context || matrix.isBad())
        return;
    Zen2dRect box = ZenAreaInWindow(ZenWholeOf(*source), &matrix).grown(1); // because corners are rounded
    box.intersection(ZenWholeOf(*this));
    if (region)
        box.intersection(region->box);
    if (const Zen2dRegion* clip = getClip())
        box.intersection(clip->box);
    if (box.w == 0 || box.h == 0)
        return;

    const Turned turned = turn(*source, matrix, box, *this);
    if (!turned.pixmap)
        return;

    const ZenBitmap* mask = source->isABitmap() ? static_cast<const ZenBitmap*>(source)->mask() : nullptr;
    const unsigned int depth = ZenHasOtherPixels(*source, *this) ? m_depth : source->depth();
    const ZenTransfer transfer{*this, context, turned.pixmap, depth, Zen2dPoint(), box};
    if (mask && mask->depth() == 1 && depth == m_depth) {
        if (const Pixmap turnedMask = turn(*mask, matrix, box, *mask).pixmap) {
            transfer.copyThrough(turnedMask);
            XFreePixmap(m_director->display(), turnedMask);
        }
    } else if (!transparent) {
        transfer.copyWithin(turned.shape); // without the corners beside a turned picture
    } else if (source->depth() == 1) {
        transfer.stencil();
    }
    XFreePixmap(m_director->display(), turned.pixmap);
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
