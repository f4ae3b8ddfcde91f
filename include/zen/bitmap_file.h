#pragma once

#include <zen/image.h>

#include <iosfwd>
#include <memory>
#include <vector>

class ZenBitmap;
class ZenCanvas;
class ZenPaletteColors;

// Readers for one format each. They look for the file along the director's search path, and return null when it is
// missing or has another format. ZenDirector::readBitmap() tries all formats.
ZenBitmap* ZenReadXPM2Bitmap(ZenCanvas* canvas, const char* file); // XPM, and the older XPM2
ZenBitmap* ZenReadDIBBitmap(ZenCanvas* canvas, const char* file);  // BMP
ZenBitmap* ZenReadGIFBitmap(ZenCanvas* canvas, const char* file);
ZenBitmap* ZenReadGIFBitmap(ZenCanvas* canvas, std::istream& in);
// Writes XPM2, with 89 colours at most. Few other programs read this format: for them, ZenDirector::writeImage() writes
// PNM files.
unsigned long ZenSaveXPM2Bitmap(ZenBitmap* bitmap, const char* file);

// Resamples pixels. A null target is allocated with new[] and belongs to the caller.
unsigned char* ZenScaleImage(ZenImageType type, unsigned long fromWidth, unsigned long fromHeight,
                             const unsigned char* from, unsigned long toWidth, unsigned long toHeight,
                             unsigned char* to);
// Writes tex0.ppm, tex1.ppm and so on for the name "tex", each half as large as the one before, down to one pixel.
unsigned long ZenWriteMipmapsPPM(const ZenImage* image, const char* baseName);

// The first picture of a GIF file, in pixel values of the canvas. The size is 0 x 0 when the file is damaged; with
// report 1 the reason is printed.
class ZenGifFile {
public:
    ZenGifFile(std::istream& in, ZenCanvas* canvas, unsigned long report);
    ~ZenGifFile();

    unsigned long version() const { return m_version; } // 87 or 89; 0 for another kind of file
    unsigned long width() const { return m_width; }
    unsigned long height() const { return m_height; }
    unsigned long pixel(unsigned long column, unsigned long row) const; // from the top left corner
    unsigned long isTransparent() const { return m_isTransparent; }
    unsigned long specialPixel() const;         // of transparent places, or else of the background
    void keepColorsOn(ZenBitmap& bitmap) const; // as long as the bitmap shows them

private:
    void readExtension(std::istream& in);
    void readPicture(std::istream& in);
    unsigned long pixelOf(unsigned int index) const;
    void error(const char* message) const;

    unsigned long m_report;
    unsigned long m_version = 0;
    unsigned long m_width = 0, m_height = 0;
    unsigned long m_isTransparent = 0;
    unsigned int m_specialIndex = 0;
    bool m_hasColors = false;
    std::vector<unsigned char> m_indices; // into the colours
    std::unique_ptr<ZenPaletteColors> m_colors;
};
