#pragma once

#include <array>
#include <functional>
#include <vector>

class ZenBitmap;
class ZenCanvas;
class ZenColor;

// The pixel value of a colour in bitmaps for this canvas.
unsigned long ZenPixelOf(const ZenColor& color, const ZenCanvas& canvas);

// Finds the colours of a palette. An entry gets its colour when the first pixel uses the entry.
class ZenPaletteColors {
public:
    struct Entry {
        unsigned int red = 0, green = 0, blue = 0; // from 0 to 65535
    };

    ZenPaletteColors(const ZenCanvas& canvas, const std::vector<Entry>& entries); // missing entries are black
    unsigned long pixel(unsigned char index)
    {
        const Match& match = m_matches[index];
        return match.color ? match.pixel : find(index);
    }
    void keepOn(ZenBitmap& bitmap) const; // keeps the colours while the bitmap exists

private:
    struct Match {
        Entry entry;
        ZenColor* color = nullptr; // null until the entry is used
        unsigned long pixel = 0;
    };

    unsigned long find(unsigned char index);

    const ZenCanvas& m_canvas;
    std::array<Match, 256> m_matches;
};

// Makes a bitmap for the canvas. `fill` gets the number of each row, from the top down, and writes the row's pixel
// values.
ZenBitmap* ZenMakeBitmap(ZenCanvas* canvas, unsigned long width, unsigned long height, unsigned long depth,
                         const std::function<void(unsigned long row, unsigned long* pixels)>& fill);
unsigned long ZenColorDepth(const ZenCanvas& canvas); // the depth of colour bitmaps for this canvas
