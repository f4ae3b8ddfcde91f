/*
 * Draws text, a bitmap or both inside a rectangle and cuts off what does not fit. The matrix maps
 * the rectangle first, while text and bitmap keep their own size. clipStringBitmap() finds a place
 * for each of the two, cuts both boxes to the area and hands them to clipBitmap() and
 * clipString(), which draw through drawInside().
 */
#include "display/clip_scope.h"
#include "foundation/place.h"
#include "foundation/scratch_array.h"
#include "gadgets/label_text.h"

#include <zen/canvas.h>
#include <zen/font.h>
#include <zen/makeup.h>

#include <cstring>

namespace {

ZenPosition horizontal(ZenPosition alignment)
{
    return alignment == ZenLeft || alignment == ZenRight ? alignment : ZenCentre;
}

// Draws something of this width and height, and clips it to an area if it does not fit.
template<class Draw>
void drawInside(ZenCanvas& canvas, const Zen2dRect& area, long width, long height, Draw draw)
{
    // A clip is set only when something sticks out or the canvas is not prepared yet.
    if (width <= area.w && height <= area.h && canvas.isPrepared())
        return draw();
    const ZenClipScope inner(&canvas, area);
    if (!inner)
        return;
    // The drawing scope gets the address of this region, so the region is declared first and
    // outlives it.
    const Zen2dRegion clip = inner.clip();
    const ZenDrawingScope drawing(&canvas, &clip);
    draw();
}

void drawLine(const ZenCanvas& canvas, const ZenMakeUp* makeUp, const Zen2dPoint& point, std::string_view line,
              ZenPosition alignment, unsigned long mnemonics)
{
    static constinit ZenScratchArray<char> withoutMarker;

    const std::size_t marker = mnemonics ? line.find(ZenRasterFont::kMnemonicMarker) : line.npos;
    int mnemonic = -1;
    // In a line of 6 characters with the marker at index 2, 2 and then 3 characters are copied.
    // The length becomes 5 and mnemonic 3, the place of the marked character counted from 1. No
    // zero ends the copy, so its length must go with it.
    if (marker != line.npos) {
        char* const copy = withoutMarker.get(line.size());
        std::memcpy(copy, line.data(), marker);
        std::memcpy(copy + marker, line.data() + marker + 1, line.size() - marker - 1);
        line = {copy, line.size() - 1};
        mnemonic = static_cast<int>(marker) + 1;
    }
    if (!line.empty())
        canvas.string(makeUp, point, line.data(), static_cast<int>(line.size()), alignment, mnemonic, nullptr);
}

struct Places {
    long first, second;
};

// The starts of two things that stand side by side in a length of `room` pixels, which begins at `start`.
Places sideBySide(long start, long room, long first, long second, long gap, bool centred, bool atFirstEdge)
{
    // With start 0, room 100, lengths 30 and 20 and gap 4, the starts are 23 and 57 when centred,
    // 0 and 38 at the first edge, 42 and 80 at the other. The centred pair stands one gap apart,
    // the others two.
    const long middle = start + room / 2;
    if (centred) {
        const long begin = middle - (first + gap + second) / 2;
        return {begin, begin + first + gap};
    }
    if (atFirstEdge)
        return {start, start + first + 2 * gap};
    const long end = start + room - second;
    return {end - 2 * gap - first, end};
}

} // namespace

void ZenCanvas::clipString(const ZenMakeUp* makeUp, const Zen2dRect& rect, const char* text, int length,
                           ZenPosition alignment, unsigned long mnemonic, const Zen2dMatrix* matrix)
{
    const Zen2dRect area = ZenTransformed(rect, matrix);
    if (area.w == 0 || area.h == 0)
        return;
    const ZenLabelText label(makeUp->font(), text, length, mnemonic);
    const long width = area.w, height = area.h;
    const bool oneLine = label.count() == 1;
    alignment = horizontal(alignment);

    // If a single line is too long, its middle is shown. If several lines are too wide or too high, their beginning is
    // shown.
    long x = area.x;
    // x is the point that the alignment refers to. In a width of 100, the middle of several
    // centred lines is at 50 if they are 60 wide, but at 70 if they are 140 wide, so that the
    // widest begins at the left edge.
    if (alignment == ZenRight)
        x += width;
    else if (alignment == ZenCentre)
        x += oneLine ? width / 2 : std::max((width - label.width()) / 2, 0l) + label.width() / 2;
    long baseline = area.y - label.descent();
    if (oneLine)
        baseline += (height + label.lineHeight()) / 2;
    else
        baseline += std::max((height - label.height()) / 2, 0l) + label.lineHeight();

    drawInside(*this, area, label.width(), label.height(), [&] {
        label.forEachLine([&](std::string_view line) {
            drawLine(*this, makeUp, ZenPlace(x, baseline), line, alignment, mnemonic);
            // Moves on after an empty line too. The variable is shared by the lines, so
            // drawInside() must not call the function twice.
            baseline += label.lineHeight();
        });
    });
}

void ZenCanvas::clipBitmap(const ZenMakeUp* makeUp, const Zen2dRect& rect, const ZenBitmap* bitmap,
                           ZenPosition alignment, unsigned long transparent, const Zen2dMatrix* matrix)
{
    const Zen2dRect area = ZenTransformed(rect, matrix);
    if (area.w == 0 || area.h == 0)
        return;
    const long width = static_cast<long>(bitmap->width()), height = static_cast<long>(bitmap->height());
    long x = area.x;
    alignment = horizontal(alignment);
    if (alignment == ZenRight)
        x += area.w - width;
    else if (alignment == ZenCentre)
        x += area.w / 2 - width / 2;
    // A bitmap 50 high in an area 30 high starts 10 above it, so both ends are cut equally.
    const long y = area.y + (area.h - height) / 2;

    drawInside(*this, area, width, height, [&] {
        bitblit(makeUp, bitmap, {0, 0, static_cast<unsigned int>(width), static_cast<unsigned int>(height)},
                ZenPlace(x, y), transparent, nullptr);
    });
}

void ZenCanvas::clipStringBitmap(const ZenMakeUp* makeUp, const Zen2dRect& rect, const char* text,
                                 const ZenBitmap* bitmap, int length, unsigned long transparent, ZenPosition placement,
                                 ZenPosition alignment, unsigned long textEdge, unsigned short space,
                                 unsigned long mnemonic, const Zen2dMatrix* matrix)
{
    const bool hasText = text && *text;
    // With only one of the two, placement serves as its alignment.
    if (!bitmap) {
        if (hasText)
            clipString(makeUp, rect, text, length, placement, mnemonic, matrix);
        return;
    }
    if (!hasText) {
        clipBitmap(makeUp, rect, bitmap, placement, transparent, matrix);
        return;
    }
    const Zen2dRect area = ZenTransformed(rect, matrix);
    if (area.w == 0 || area.h == 0)
        return;

    const ZenLabelText label(makeUp->font(), text, length, mnemonic);
    const long textWidth = label.width(), textHeight = label.height();
    const long bitmapWidth = static_cast<long>(bitmap->width()), bitmapHeight = static_cast<long>(bitmap->height());
    // Adding in long keeps a negative area.x negative, whatever the type of the width.
    const long middleX = long(area.x) + area.w / 2, middleY = long(area.y) + area.h / 2;
    long textX = middleX - textWidth / 2, textY = middleY - textHeight / 2;
    long bitmapX = middleX - bitmapWidth / 2, bitmapY = middleY - bitmapHeight / 2;

    // sideBySide() doubles the gap at an edge, so a space of 5 gives 4 pixels there and 2 in a
    // centred pair.
    const long gap = space / 2;
    const bool centred = alignment == ZenCentre;
    // placement tells where the text goes relative to the bitmap. Unless the pair is centred, a
    // nonzero textEdge puts it against the edge on the text's side, and 0 against the edge on the
    // bitmap's side; hence !textEdge where the bitmap comes first.
    switch (placement) {
    case ZenCentre:
        break;
    case ZenLeft: {
        const Places x = sideBySide(area.x, area.w, textWidth, bitmapWidth, gap, centred, textEdge);
        textX = x.first, bitmapX = x.second;
        break;
    }
    case ZenTop: {
        const Places y = sideBySide(area.y, area.h, textHeight, bitmapHeight, gap, centred, textEdge);
        textY = y.first, bitmapY = y.second;
        break;
    }
    case ZenBottom: {
        const Places y = sideBySide(area.y, area.h, bitmapHeight, textHeight, gap, centred, !textEdge);
        bitmapY = y.first, textY = y.second;
        break;
    }
    default: {
        const Places x = sideBySide(area.x, area.w, bitmapWidth, textWidth, gap, centred, !textEdge);
        bitmapX = x.first, textX = x.second;
        break;
    }
    }

    const auto visible = [&area](long x, long y, long width, long height) {
        const Zen2dPoint origin = ZenPlace(x, y);
        return Zen2dRect(origin.x, origin.y, static_cast<unsigned int>(width), static_cast<unsigned int>(height))
            .intersection(area);
    };
    // The boxes are already mapped, so no matrix is passed on. The bitmap is drawn first, so that
    // text placed over it stays on top.
    clipBitmap(makeUp, visible(bitmapX, bitmapY, bitmapWidth, bitmapHeight), bitmap, ZenCentre, transparent, nullptr);
    clipString(makeUp, visible(textX, textY, textWidth, textHeight), text, length, alignment, mnemonic, nullptr);
}
