/*
 * Turns palette entries into colours of the display, and rows of pixel values into a bitmap. The
 * first use of an entry goes through find(), which stores the matched colour with its pixel value;
 * later pixels take the stored value. ZenMakeBitmap() asks its callback for one row at a time and
 * packs it by depth. keepOn() belongs after the filling, because entries have no colour before a
 * pixel uses them.
 */
#include "images/bitmap_colors.h"

#include "display/colors/channels.h"
#include "display/whole.h"
#include "images/grey.h"

#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/director.h>

#include <algorithm>

namespace {

// Whether the display has room for the colour. If it has none, a colour without other uses is deleted.
bool takesColor(const ZenCanvas& canvas, ZenColor& color)
{
    // The result of index() is dropped: the call is there so that hasInternal() can tell
    // afterwards whether the colour got a place.
    color.use();
    color.index(&canvas);
    const bool taken = color.hasInternal(&canvas);
    taken ? color.releaseKeeping() : color.release();
    return taken;
}

// Finds a known colour that is near enough, or makes a new one.
ZenColor* matchColor(const ZenCanvas& canvas, const ZenPaletteColors::Entry& entry)
{
    constexpr unsigned int nearEnough = 30000; // half the sum of the squared differences
    ZenDirector& director = *canvas.director();
    const auto nearest = [&](unsigned int& distance) {
        return director.nearestColor(static_cast<unsigned short>(entry.red), static_cast<unsigned short>(entry.green),
                                     static_cast<unsigned short>(entry.blue), &distance);
    };
    unsigned int distance = 0;
    ZenColor* known = nearest(distance);
    if (known && distance <= nearEnough)
        return known;
    ZenColor* own = director.color(ZenChannelOf(entry.red), ZenChannelOf(entry.green), ZenChannelOf(entry.blue), 0);
    if (takesColor(canvas, *own))
        return own;
    // The new colour may be deleted by now, so it is not touched again. The nearest known one is
    // taken at any distance.
    known = nearest(distance);
    return known ? known : director.defaultBackground();
}

} // namespace

// One-bit bitmaps on a colour display have no pixel values for colours: light colours become 1 and dark ones 0.
unsigned long ZenPixelOf(const ZenColor& color, const ZenCanvas& canvas)
{
    if (canvas.depth() == 1 && canvas.director()->depth() != 1)
        return ToGrey(color.rgb()) >= 128;
    return color.index(&canvas);
}

ZenPaletteColors::ZenPaletteColors(const ZenCanvas& canvas, const std::vector<Entry>& entries) : m_canvas(canvas)
{
    // Entries beyond the 256 that a one-byte index can reach are dropped.
    for (std::size_t i = 0; i < std::min(entries.size(), m_matches.size()); ++i)
        m_matches[i].entry = entries[i];
}

unsigned long ZenPaletteColors::find(unsigned char index)
{
    Match& match = m_matches[index];
    match.color = matchColor(m_canvas, match.entry);
    match.pixel = ZenPixelOf(*match.color, m_canvas);
    return match.pixel;
}

void ZenPaletteColors::keepOn(ZenBitmap& bitmap) const
{
    for (const Match& match : m_matches)
        if (match.color)
            bitmap.useColor(match.color);
}

unsigned long ZenColorDepth(const ZenCanvas& canvas)
{
    return canvas.depth() == 1 ? 1 : canvas.depth() <= 8 ? 8 : canvas.depth();
}

ZenBitmap* ZenMakeBitmap(ZenCanvas* canvas, unsigned long width, unsigned long height, unsigned long depth,
                         const std::function<void(unsigned long row, unsigned long* pixels)>& fill)
{
    // A row of 10 pixels takes 2 bytes at depth 1, 10 at depth 8 and 40 at depth 24.
    const unsigned long rowSize = depth == 1 ? (width + 7) / 8 : depth <= 8 ? width : width * 4;
    std::vector<unsigned char> bytes(rowSize * height);
    std::vector<unsigned long> pixels(width);
    for (unsigned long row = 0; row < height; ++row) {
        // The row buffer is reused, so the callback must write every column, or values of the row
        // above remain.
        fill(row, pixels.data());
        unsigned char* to = bytes.data() + row * rowSize;
        for (unsigned long column = 0; column < width; ++column) {
            const unsigned long pixel = pixels[column];
            if (depth == 1) {
                // The leftmost pixel is the highest bit: column 10 sets 0x20 in byte 1.
                if (pixel & 1)
                    to[column / 8] = static_cast<unsigned char>(to[column / 8] | 0x80 >> column % 8);
            } else if (depth <= 8) {
                to[column] = static_cast<unsigned char>(pixel);
            } else {
                // The highest byte goes first: 0x00FF8040 is stored as 00 FF 80 40.
                for (int shift = 24; shift >= 0; shift -= 8)
                    *to++ = static_cast<unsigned char>(pixel >> shift);
            }
        }
    }
    auto* bitmap = new ZenBitmap(canvas, width, height, depth);
    bitmap->setBits(ZenWholeOf(*bitmap), bytes.data(), bytes.size(), 8, 0);
    return bitmap;
}
