#pragma once

#include <vector>

class ZenBitmap;
class ZenCanvas;
class ZenColor;

// The pixel value that a colour has in the canvas's bitmaps.
unsigned long ZenPixelOf(const ZenColor& color, const ZenCanvas& canvas);

// The colour that stands for one of a picture file, with components from 0 to 65535: one that is near enough, or one of
// its own.
ZenColor* ZenMatchColor(const ZenCanvas& canvas, unsigned int red, unsigned int green, unsigned int blue);

// Finds colours for the entries of a palette when a pixel first has them.
class ZenPaletteColors {
public:
    struct Entry {
        unsigned int red = 0, green = 0, blue = 0; // to 65535
    };

    ZenPaletteColors(const ZenCanvas& canvas, std::vector<Entry> entries);
    unsigned long pixel(unsigned int index); // an entry that there is none of is black
    void keepOn(ZenBitmap& bitmap) const;    // as long as the bitmap shows them

private:
    const ZenCanvas& m_canvas;
    std::vector<Entry> m_entries;
    std::vector<ZenColor*> m_colors;
};

// A bitmap of the canvas with these pixel values, the top row first.
ZenBitmap* ZenMakeBitmap(ZenCanvas* canvas, unsigned long width, unsigned long height,
                         const std::vector<unsigned long>& pixels, unsigned long depth);
unsigned long ZenColorDepth(const ZenCanvas& canvas); // of a bitmap in colour
