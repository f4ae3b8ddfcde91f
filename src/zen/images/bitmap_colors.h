#pragma once

#include <array>
#include <functional>
#include <vector>

class ZenBitmap;
class ZenCanvas;
class ZenColor;

// The pixel value that a colour has in the canvas's bitmaps.
unsigned long ZenPixelOf(const ZenColor& color, const ZenCanvas& canvas);

// Finds colours for the entries of a palette when a pixel first has them.
class ZenPaletteColors {
public:
    struct Entry {
        unsigned int red = 0, green = 0, blue = 0; // to 65535
    };

    ZenPaletteColors(const ZenCanvas& canvas, const std::vector<Entry>& entries); // those that are missing are black
    unsigned long pixel(unsigned char index)
    {
        const Match& match = m_matches[index];
        return match.color ? match.pixel : find(index);
    }
    void keepOn(ZenBitmap& bitmap) const; // as long as the bitmap shows them

private:
    struct Match {
        Entry entry;
        ZenColor* color = nullptr; // not yet looked for
        unsigned long pixel = 0;
    };

    unsigned long find(unsigned char index);

    const ZenCanvas& m_canvas;
    std::array<Match, 256> m_matches;
};

// A bitmap of the canvas. The function gives the pixel values of each row, from the top down.
ZenBitmap* ZenMakeBitmap(ZenCanvas* canvas, unsigned long width, unsigned long height, unsigned long depth,
                         const std::function<void(unsigned long row, unsigned long* pixels)>& fill);
unsigned long ZenColorDepth(const ZenCanvas& canvas); // of a bitmap in colour
