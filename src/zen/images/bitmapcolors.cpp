/*
 * Matches palette entries to colours of the display and packs a whole array of pixel values into a
 * bitmap. pixel() matches an entry at its first use and remembers the colour, but asks
 * ZenPixelOf() for the value at each call. The tables of entries and colours share their index and
 * grow on demand. keepOn() passes on just the colours found so far, so it belongs after the last
 * pixel().
 */
#include "images/bitmapcolors.h"

#include "images/grey.h"

#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/director.h>

// A display in colour has no pixel values for one-bit bitmaps: there, what is light is 1.
unsigned long ZenPixelOf(const ZenColor& color, const ZenCanvas& canvas)
{
    if (canvas.depth() == 1 && canvas.director()->depth() != 1)
        return ToGrey(color.rgb()) >= 128;
    return color.index(&canvas);
}

ZenColor* ZenMatchColor(const ZenCanvas& canvas, unsigned int red, unsigned int green, unsigned int blue)
{
    constexpr unsigned int nearEnough = 30000; // half the sum of the squared differences
    ZenDirector* director = canvas.director();
    unsigned int distance = 0;
    ZenColor* nearest = director->nearestColor(static_cast<unsigned short>(red), static_cast<unsigned short>(green),
                                               static_cast<unsigned short>(blue), &distance);
    if (nearest && distance <= nearEnough)
        return nearest;
    const auto channel = [](unsigned int bits) { return static_cast<float>(bits / 65535.0); };
    ZenColor* own = director->color(channel(red), channel(green), channel(blue), 0);
    // Without a colour of its own, the entry gets the nearest one even though that was too far off
    // above; the background is the last resort.
    return own ? own : nearest ? nearest : director->defaultBackground();
}

ZenPaletteColors::ZenPaletteColors(const ZenCanvas& canvas, std::vector<Entry> entries) :
    m_canvas(canvas), m_entries(std::move(entries))
{
}

unsigned long ZenPaletteColors::pixel(unsigned int index)
{
    // With 4 entries, index 9 grows the table to 10, and the added ones are black by default.
    if (index >= m_entries.size())
        m_entries.resize(index + 1);
    if (index >= m_colors.size())
        m_colors.resize(index + 1);
    // This reference is taken after the resizing, which could move the elements and leave it
    // dangling.
    ZenColor*& color = m_colors[index];
    if (!color)
        color = ZenMatchColor(m_canvas, m_entries[index].red, m_entries[index].green, m_entries[index].blue);
    return ZenPixelOf(*color, m_canvas);
}

void ZenPaletteColors::keepOn(ZenBitmap& bitmap) const
{
    for (ZenColor* color : m_colors)
        if (color)
            bitmap.useColor(color);
}

unsigned long ZenColorDepth(const ZenCanvas& canvas)
{
    return canvas.depth() == 1 ? 1 : canvas.depth() <= 8 ? 8 : canvas.depth();
}

ZenBitmap* ZenMakeBitmap(ZenCanvas* canvas, unsigned long width, unsigned long height,
                         const std::vector<unsigned long>& pixels, unsigned long depth)
{
    const unsigned long rowSize = depth == 1 ? (width + 7) / 8 : depth <= 8 ? width : width * 4;
    std::vector<unsigned char> bytes(rowSize * height);
    const unsigned long* pixel = pixels.data();
    for (unsigned long row = 0; row < height; ++row) {
        unsigned char* to = bytes.data() + row * rowSize;
        // The source pointer runs on from row to row without padding, so the array must hold width
        // times height values.
        for (unsigned long column = 0; column < width; ++column, ++pixel) {
            if (depth == 1) {
                if (*pixel & 1)
                    to[column / 8] = static_cast<unsigned char>(to[column / 8] | 0x80 >> column % 8);
            } else if (depth <= 8) {
                to[column] = static_cast<unsigned char>(*pixel);
            } else {
                // Four bytes per pixel, the highest first; only this branch moves the target
                // pointer, the others index by column.
                for (int shift = 24; shift >= 0; shift -= 8)
                    *to++ = static_cast<unsigned char>(*pixel >> shift);
            }
        }
    }
    auto* bitmap = new ZenBitmap(canvas, width, height, depth);
    bitmap->setBits({0, 0, static_cast<unsigned int>(width), static_cast<unsigned int>(height)}, bytes.data(),
                    bytes.size(), 8, 0);
    return bitmap;
}
