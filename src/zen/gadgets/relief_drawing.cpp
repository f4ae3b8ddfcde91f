/*
 * Builds bevelled rectangles and diamonds out of filled shapes. The matrix is applied once, to the
 * rectangle, and the shapes are then drawn without one, so the thickness of the bevels is not
 * scaled. Later shapes paint over earlier ones, and the optional outline comes last.
 */
#include "foundation/place.h"

#include <zen/canvas.h>

namespace {

constexpr unsigned long kFilled = 1, kOutline = 0;

} // namespace

void ZenCanvas::reliefRectangle(const ZenMakeUp* outline, const ZenMakeUp* face, const ZenMakeUp* light,
                                const ZenMakeUp* dark, const Zen2dRect& rect, unsigned short thickness,
                                unsigned long border, const Zen2dMatrix* matrix) const
{
    const Zen2dRect box = ZenTransformed(rect, matrix);
    const unsigned int bevels = 2u * thickness;
    // Opposite bevels take twice the thickness from each side. With thickness 3, a box 6 wide has
    // no room for a face and is filled flat, without bevels or border; at 7 the face is 1 wide.
    if (bevels == 0 || bevels >= box.w || bevels >= box.h) {
        rectangle(face, box, kFilled, nullptr);
        return;
    }
    const long left = box.x, top = box.y, right = left + box.w, bottom = top + box.h, t = thickness;
    const auto side = [&](const ZenMakeUp* makeUp, long x) {
        const Zen2dPoint corner = ZenPlace(x, top);
        rectangle(makeUp, {corner.x, corner.y, thickness, box.h}, kFilled, nullptr);
    };
    // For each row of a polygon, the server tests the whole clip. So only the upper and lower bevels, which have
    // slanted corners, are polygons.
    const Zen2dPoint above[] = {ZenPlace(left, top), ZenPlace(right, top), ZenPlace(right - t, top + t),
                                ZenPlace(left, top + t)};
    const Zen2dPoint below[] = {ZenPlace(left + t, bottom - t), ZenPlace(right, bottom - t), ZenPlace(right, bottom),
                                ZenPlace(left, bottom)};
    // The sides cover the full height, and the polygons then cut the slanted corners into them. At
    // the top right, the dark side remains visible below the diagonal; at the bottom left, the
    // light side remains above it.
    side(light, left);
    side(dark, right - t);
    polyLine(light, 4, above, kFilled, nullptr);
    polyLine(dark, 4, below, kFilled, nullptr);
    const Zen2dPoint inner = ZenPlace(left + t, top + t);
    rectangle(face, {inner.x, inner.y, box.w - bevels, box.h - bevels}, kFilled, nullptr);
    if (border)
        rectangle(outline, box, kOutline, nullptr);
}

void ZenCanvas::reliefDiamond(const ZenMakeUp* outline, const ZenMakeUp* face, const ZenMakeUp* light,
                              const ZenMakeUp* dark, const Zen2dRect& rect, unsigned short thickness,
                              unsigned long border, const Zen2dMatrix* matrix) const
{
    const Zen2dRect box = ZenTransformed(rect, matrix);
    const long x = box.x, y = box.y, t = thickness;
    const long middleX = x + box.w / 2, middleY = y + box.h / 2;
    const Zen2dPoint left = ZenPlace(x, middleY), top = ZenPlace(middleX, y);
    const Zen2dPoint right = ZenPlace(x + box.w, middleY), bottom = ZenPlace(middleX, y + box.h);
    const Zen2dPoint innerLeft = ZenPlace(x + t, middleY), innerTop = ZenPlace(middleX, y + t);
    const Zen2dPoint innerRight = ZenPlace(x + box.w - t, middleY), innerBottom = ZenPlace(middleX, y + box.h - t);

    // Each bevel is a band with six corners, which runs along two outer edges and returns along
    // the inner ones.
    const Zen2dPoint lit[] = {left, top, right, innerRight, innerTop, innerLeft};
    const Zen2dPoint shaded[] = {left, innerLeft, innerBottom, innerRight, right, bottom};
    const Zen2dPoint inner[] = {innerLeft, innerTop, innerRight, innerBottom};
    polyLine(light, 6, lit, kFilled, nullptr);
    polyLine(dark, 6, shaded, kFilled, nullptr);
    polyLine(face, 4, inner, kFilled, nullptr);
    if (border) {
        // The first corner is repeated to close the outline.
        const Zen2dPoint edges[] = {left, top, right, bottom, left};
        polyLine(outline, 5, edges, kOutline, nullptr);
    }
}
