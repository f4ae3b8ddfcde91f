/*
 * Copies pixels from one drawable to another on the X server. ZenCanvas::bitblit cuts the wanted
 * area to the source and to the range of the canvas, then hands a ZenTransfer to one of three
 * ways: a plain copy, a stencil for one-bit sources, or a copy through a mask. The transfers
 * borrow the graphics context of the makeup, so each one that changes its clip, fill or function
 * puts these back before it returns. Sources whose pixels differ in kind go to the bitblit that
 * takes a matrix.
 */
#include "display/whole.h"
#include "display/x11/context.h"
#include "display/x11/plain_pixels.h"
#include "display/x11/range.h"
#include "display/x11/transfer.h"
#include "foundation/place.h"

#include <zen/makeup.h>
#include <zen/pattern.h>
#include <zen/report.h>

namespace {

// Draws through a clip that has replaced the canvas's own on the context: `draw` is called for each part inside the
// canvas's clip, which then returns.
template<class Draw>
void drawThroughClip(const ZenTransfer& transfer, Draw draw)
{
    // A context has one clip only, so while a mask or shape occupies it, the canvas's clip is
    // applied by hand: each of its rectangles is cut with the target and drawn separately. Empty
    // cuts are skipped.
    if (const Zen2dRegion* clip = transfer.canvas.getClip()) {
        for (unsigned short i = 0; i < clip->count; ++i) {
            Zen2dRect part = transfer.to;
            part.intersection(clip->rectangle(i));
            if (part.w && part.h)
                draw(part);
        }
    } else {
        draw(transfer.to);
    }
    // Puts the canvas's clip back in place of the mask or shape, which later drawing with this
    // context would otherwise still obey.
    ZenPutClip(transfer.canvas, transfer.context);
}

// The mask has the coordinates of the source. Its origin is placed so that its pixel at `from`
// falls on `to`: with from.x 10 and to.x 110 the origin is 100.
template<class Draw>
void drawThrough(const ZenTransfer& transfer, Pixmap mask, Draw draw)
{
    XGCValues values;
    values.clip_mask = mask;
    values.clip_x_origin = transfer.to.x - transfer.from.x;
    values.clip_y_origin = transfer.to.y - transfer.from.y;
    XChangeGC(transfer.canvas.director()->display(), transfer.context, GCClipMask | GCClipXOrigin | GCClipYOrigin,
              &values);
    drawThroughClip(transfer, draw);
}

// A one-bit bitmap that lives as long as the director.
Pixmap solidStipple(const ZenCanvas& canvas)
{
    // Null or None at any step gives None, and stencil then leaves the stipple out of its last
    // change.
    const ZenPattern* solid = canvas.director()->defaultPattern();
    const auto* bitmap = solid ? static_cast<const ZenBitmap*>(solid->internal(&canvas)) : nullptr;
    return bitmap ? bitmap->drawable() : None;
}

} // namespace

void ZenTransfer::copy() const
{
    Display* display = canvas.director()->display();
    if (depth == canvas.depth())
        XCopyArea(display, source, canvas.drawable(), context, from.x, from.y, to.w, to.h, to.x, to.y);
    else
        XCopyPlane(display, source, canvas.drawable(), context, from.x, from.y, to.w, to.h, to.x, to.y, 1);
}

void ZenTransfer::copyWithin(const std::vector<Zen2dRect>& shape) const
{
    std::vector<XRectangle> parts;
    for (const Zen2dRect& part : shape)
        parts.push_back(ZenToX(part));
    // YXBanded is a promise to the server: the caller must pass the rectangles sorted by y, then
    // x, with those of one band equal in y and height.
    XSetClipRectangles(canvas.director()->display(), context, 0, 0, parts.data(), static_cast<int>(parts.size()),
                       YXBanded);
    drawThroughClip(*this, [&](const Zen2dRect& part) {
        // Moves the start in the source as far as the part lies inside the target: with from.x 10,
        // to.x 100 and part.x 120 it is 30.
        const Zen2dPoint start(from.x + part.x - to.x, from.y + part.y - to.y);
        ZenTransfer{canvas, context, source, depth, start, part}.copy();
    });
}

void ZenTransfer::stencil() const
{
    Display* display = canvas.director()->display();
    XGCValues values;
    XGetGCValues(display, context, GCFillStyle, &values);
    // A pattern already occupies the fill style, so the source becomes the clip mask and the
    // pattern shows through its ones.
    if (values.fill_style != FillSolid) {
        drawThrough(*this, source, [&](const Zen2dRect& part) {
            XFillRectangle(display, canvas.drawable(), context, part.x, part.y, part.w, part.h);
        });
        return;
    }
    // Used as a stipple, the source is far cheaper for the server than as a clip mask, and the clip can stay.
    values.fill_style = FillStippled;
    values.stipple = source;
    // Aligns the stipple with the target in the same way as the clip origin in drawThrough.
    values.ts_x_origin = to.x - from.x;
    values.ts_y_origin = to.y - from.y;
    constexpr unsigned long changed = GCFillStyle | GCStipple | GCTileStipXOrigin | GCTileStipYOrigin;
    XChangeGC(display, context, changed, &values);
    XFillRectangle(display, canvas.drawable(), context, to.x, to.y, to.w, to.h);

    // The context must not keep the source as its stipple. A new bitmap could get the number of the deleted source, and
    // Xlib would then not send the new stipple.
    values.fill_style = FillSolid;
    values.stipple = solidStipple(canvas);
    values.ts_x_origin = values.ts_y_origin = 0;
    // Returns to the solid fill found on entry. None is no valid stipple, so that bit is dropped
    // when there is no solid bitmap.
    XChangeGC(display, context, values.stipple ? changed : changed & ~GCStipple, &values);
}

void ZenTransfer::copyThrough(Pixmap mask) const
{
    Display* display = canvas.director()->display();
    XGCValues values;
    XGetGCValues(display, context, GCFunction, &values);
    // Other functions give way to a plain copy while the mask is in use. The old one stays in
    // `values` and is set again at the end.
    if (values.function != GXxor) // a second copy by exclusive or removes the first
        XSetFunction(display, context, GXcopy);
    drawThrough(*this, mask, [&](const Zen2dRect& part) {
        XCopyArea(display, source, canvas.drawable(), context, from.x + part.x - to.x, from.y + part.y - to.y, part.w,
                  part.h, part.x, part.y);
    });
    XSetFunction(display, context, values.function);
}

void ZenCanvas::bitblit(const ZenMakeUp* makeUp, const ZenCanvas* source, const Zen2dRect& rect,
                        const Zen2dPoint& point, unsigned long transparent, const Zen2dMatrix* matrix) const
{
    // A shallower source is allowed, such as one bit onto 8; 24 bits onto 8 are refused.
    if (m_depth < source->depth()) {
        ZenError("## Error can't copy pixmap's with different depth.\n");
        return;
    }
    const Zen2dRect bounds = ZenWholeOf(*source);
    Zen2dRect part = rect;
    part.intersection(bounds);
    if (part.w == 0 || part.h == 0) {
        ZenError("## Region outside size of the pixmap.");
        ZenPrint("<%d, %d, %d, %d>", bounds.x, bounds.y, bounds.w, bounds.h);
        ZenPrint(" - ");
        ZenPrint("<%d, %d, %d, %d>", part.x, part.y, part.w, part.h);
        ZenPrint("\n");
        return;
    }
    const GC context = testClip(makeUp);
    if (!context || !source->drawable())
        return;

    // Cutting off the left or the upper edge does not move the rest.
    const Zen2dPoint to = ZenTransformed(point, matrix);
    // If rect.x is -5 and the source begins at 0, part.x is 0. With to.x 100 the area then starts
    // at 105, where that pixel would have been anyway.
    const Zen2dRect whole(to.x + part.x - rect.x, to.y + part.y - rect.y, part.w, part.h);
    const Zen2dRect visible = ZenXRange(*this).cut(whole);
    if (visible.w == 0 || visible.h == 0)
        return;
    // What the cut takes off at the left or top is skipped in the source too: if it moves the left
    // edge by 40, from.x grows by 40.
    const Zen2dPoint from(part.x + visible.x - whole.x, part.y + visible.y - whole.y);
    if (ZenHasOtherPixels(*source, *this)) {
        // The matrix is a mere shift from `from` to the visible corner, and the region keeps the
        // other bitblit inside the visible area.
        const Zen2dRegion area(visible);
        return bitblit(makeUp, Zen2dMatrix(Zen2dPoint(visible.x - from.x, visible.y - from.y)), source, transparent,
                       &area);
    }
    const ZenTransfer transfer{*this, context, source->drawable(), source->depth(), from, visible};

    const ZenBitmap* mask = source->isABitmap() ? static_cast<const ZenBitmap*>(source)->mask() : nullptr;
    // X accepts only one-bit bitmaps as clip masks.
    if (mask && mask->depth() != 1)
        mask = nullptr;
    // Exclusive or copies the whole rectangle, even with a mask, and so does an opaque source
    // deeper than one bit. A one-bit source is a stencil even if `transparent` is 0, and a mask
    // counts without that flag too.
    if (makeUp->mode() == ZenDrawXor || (!transparent && !mask && source->depth() != 1))
        transfer.copy();
    else if (source->depth() == 1)
        transfer.stencil();
    else if (mask && source->depth() == m_depth)
        transfer.copyThrough(mask->drawable());
}
