// Device-independent bitmaps: BMP files.

#include "display/picture_file.h"
#include "images/bitmap_colors.h"

#include <zen/bitmap_file.h>
#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/report.h>

namespace {

// This makes 1078 bytes. The pixels are read separately, from the place that the header gives.
constexpr std::size_t kLongestHead = 14 + 40 + 4 * 256; // both headers and the palette

// A part of the file. The lowest byte of a number comes first. Bytes behind the end of the part read as 0.
class Bytes {
public:
    explicit Bytes(std::string text) : m_text(std::move(text)) {}

    unsigned int byte(std::size_t place) const
    {
        return place < m_text.size() ? static_cast<unsigned char>(m_text[place]) : 0;
    }
    // Goes from the last byte down to the first, so that the first ends up lowest: the bytes 36 04
    // give 0x0436, which is 1078.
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
    int width = 0, height = 0; // when the height is negative, the top row comes first
    unsigned int bitsPerPixel = 0, compression = 0, colorsUsed = 0, headerSize = 0;
    std::size_t data = 0;

    explicit Header(const Bytes& file) : headerSize(file.number(14, 4)), data(file.number(10, 4))
    {
        // The size of the second header tells its layout: 12 has two-byte sizes, 40 has four-byte
        // ones, whose cast to int lets a height come out negative. Any other size leaves
        // bitsPerPixel at 0, which isSupported() rejects.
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
    // An entry is stored as blue, green, red, with a fourth, unused byte after the longer header.
    // When the header gives no count, the depth decides: 4 bits make 16 entries. The shift relies
    // on isSupported() having limited the depth to 8 bits.
    const std::size_t entrySize = header.headerSize == 12 ? 3 : 4;
    std::vector<ZenPaletteColors::Entry> palette(header.colorsUsed ? header.colorsUsed : 1u << header.bitsPerPixel);
    std::size_t place = 14 + header.headerSize;
    for (ZenPaletteColors::Entry& entry : palette) {
        // Moves a byte to the upper half of the 16-bit range: 0x80 becomes 0x8000.
        entry = {file.byte(place + 2) << 8, file.byte(place + 1) << 8, file.byte(place) << 8};
        place += entrySize;
    }
    return palette;
}

bool isSupported(const Header& header)
{
    switch (header.bitsPerPixel) {
    case 1:
        return true;
    case 4:
    case 8:
        if (header.compression == 1 || header.compression == 2)
            ZenError("DIB: Format not implemented (BI_RLE4, BI_RLE8).\n");
        return header.compression == 0;
    case 16:
    case 24:
    case 32:
        return ZenError("DIB: Format not implemented (16, 24, 32).\n");
    default:
        return false;
    }
}

} // namespace

ZenBitmap* ZenReadDIBBitmap(ZenCanvas* canvas, const char* name)
{
    ZenPictureFile picture(*canvas->director(), name);
    std::string text;
    if (!picture.read(text, kLongestHead) || !text.starts_with("BM"))
        return nullptr;
    const Bytes head(std::move(text));
    const Header header(head);
    const long height = std::labs(header.height);
    if (!ZenIsBitmapSize(header.width, height) || !isSupported(header))
        return nullptr;

    const unsigned int bits = header.bitsPerPixel;
    const auto columns = static_cast<unsigned long>(header.width), rows = static_cast<unsigned long>(height);
    // Rows are padded to a multiple of 4 bytes: 10 pixels of 4 bits are 40 bits, which take 8
    // bytes.
    const std::size_t rowSize = (columns * bits + 31) / 32 * 4;
    // A small file can end before the longest head is read. The stream state is cleared because
    // seekg() does nothing on a failed stream.
    picture.in.clear();
    picture.in.seekg(static_cast<std::streamoff>(header.data));
    picture.read(text, rowSize * rows);
    if (!ZenHasEnoughData(text.size(), rowSize * rows))
        return nullptr;
    const Bytes data(std::move(text));
    ZenPaletteColors colors(*canvas, readPalette(head, header));
    const auto fill = [&](unsigned long row, unsigned long* pixels) {
        // With a positive height the bottom row comes first in the file: of 3 rows, row 0 starts
        // at 2 * rowSize.
        const std::size_t start = (header.height > 0 ? rows - 1 - row : row) * rowSize;
        for (unsigned long column = 0; column < columns; ++column) {
            const std::size_t bit = column * bits;
            // The leftmost pixel has the highest bits. At 4 bits, column 2 is the upper half of
            // byte 1 (shift 4) and column 3 the lower half (shift 0).
            const unsigned int index = data.byte(start + bit / 8) >> (8 - bits - bit % 8) & ((1u << bits) - 1);
            // One-bit pixels go into the bitmap as they are, without the palette, so keepOn() then
            // has no colours to pass on.
            pixels[column] = bits == 1 ? index : colors.pixel(static_cast<unsigned char>(index));
        }
    };
    ZenBitmap* bitmap = ZenMakeBitmap(canvas, columns, rows, bits == 1 ? 1 : ZenColorDepth(*canvas), fill);
    // Colours are matched while the bitmap is being filled, so they can be handed over only now.
    colors.keepOn(*bitmap);
    bitmap->setName(picture.name.c_str());
    return bitmap;
}
