// Device-independent bitmaps: BMP files.

#include "images/bitmapcolors.h"
#include "images/contents.h"
#include "images/limits.h"

#include <zen/bitmapfile.h>
#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/report.h>

#include <fstream>
#include <string>

namespace {

// A file with numbers whose lowest byte comes first. What lies behind its end reads as 0.
class Bytes {
public:
    explicit Bytes(std::istream& in) : m_text(ZenContentsOf(in)) {}

    unsigned int byte(std::size_t place) const
    {
        return place < m_text.size() ? static_cast<unsigned char>(m_text[place]) : 0;
    }
    unsigned int number(std::size_t place, int size) const
    {
        unsigned int value = 0;
        for (int i = size; i-- > 0;)
            value = value << 8 | byte(place + static_cast<std::size_t>(i));
        return value;
    }

private:
    std::string m_text;
};

struct Header {
    int width = 0, height = 0; // a negative height: the top row comes first
    unsigned int bitsPerPixel = 0, compression = 0, colorsUsed = 0, headerSize = 0;
    std::size_t data = 0;

    explicit Header(const Bytes& file) : headerSize(file.number(14, 4)), data(file.number(10, 4))
    {
        if (headerSize == 12) {
            width = static_cast<int>(file.number(18, 2));
            height = static_cast<int>(file.number(20, 2));
            bitsPerPixel = file.number(24, 2);
        } else if (headerSize == 40) {
            width = static_cast<int>(file.number(18, 4));
            height = static_cast<int>(file.number(22, 4));
            bitsPerPixel = file.number(28, 2);
            compression = file.number(30, 4);
            colorsUsed = file.number(46, 2);
        }
    }
};

std::vector<ZenPaletteColors::Entry> readPalette(const Bytes& file, const Header& header)
{
    const std::size_t entrySize = header.headerSize == 12 ? 3 : 4;
    std::vector<ZenPaletteColors::Entry> palette(header.colorsUsed ? header.colorsUsed : 1u << header.bitsPerPixel);
    std::size_t place = 14 + header.headerSize;
    for (ZenPaletteColors::Entry& entry : palette) {
        entry = {file.byte(place + 2) << 8, file.byte(place + 1) << 8, file.byte(place) << 8};
        place += entrySize;
    }
    return palette;
}

} // namespace

ZenBitmap* ZenReadDIBBitmap(ZenCanvas* canvas, const char* name)
{
    const char* path = canvas->director()->findInPath(name);
    if (!path)
        return nullptr;
    std::ifstream in(path, std::ios::binary);
    const Bytes file(in);
    const Header header(file);
    const unsigned int bits = header.bitsPerPixel;
    const long height = std::labs(header.height);
    if (file.byte(0) != 'B' || file.byte(1) != 'M' || !isPictureSize(header.width, height))
        return nullptr;
    if (bits == 16 || bits == 24 || bits == 32) {
        ZenError("DIB: Format not implemented (16, 24, 32).\n");
        return nullptr;
    }
    if ((bits == 4 || bits == 8) && (header.compression == 1 || header.compression == 2)) {
        ZenError("DIB: Format not implemented (BI_RLE4, BI_RLE8).\n");
        return nullptr;
    }
    if (bits != 1 && (header.compression || (bits != 4 && bits != 8)))
        return nullptr;

    const auto columns = static_cast<unsigned long>(header.width), rows = static_cast<unsigned long>(height);
    const std::size_t rowSize = (columns * bits + 31) / 32 * 4;
    ZenPaletteColors colors(*canvas, bits == 1 ? std::vector<ZenPaletteColors::Entry>() : readPalette(file, header));
    std::vector<unsigned long> pixels;
    pixels.reserve(columns * rows);
    for (unsigned long row = 0; row < rows; ++row) {
        const std::size_t start = header.data + (header.height > 0 ? rows - 1 - row : row) * rowSize;
        for (unsigned long column = 0; column < columns; ++column) {
            const std::size_t bit = column * bits;
            const unsigned int index = file.byte(start + bit / 8) >> (8 - bits - bit % 8) & ((1u << bits) - 1);
            pixels.push_back(bits == 1 ? index : colors.pixel(index));
        }
    }
    ZenBitmap* bitmap = ZenMakeBitmap(canvas, columns, rows, pixels, bits == 1 ? 1 : ZenColorDepth(*canvas));
    colors.keepOn(*bitmap);
    bitmap->setName(name);
    return bitmap;
}
