/*
 * Decodes the first picture of a GIF stream into palette indices and turns it into a canvas
 * bitmap. The ZenGifFile constructor reads strictly forward: signature, screen header, palette,
 * extensions, then the first image block. There readPicture() joins the data blocks, and Decoder
 * expands them. The width is set only once decoding has succeeded, so ZenReadGIFBitmap() takes a
 * zero width as failure. After that, pixel() looks up the colour of each index while the bitmap is
 * filled.
 */
#include "display/picture_file.h"
#include "images/bitmap_colors.h"

#include <zen/bitmap_file.h>
#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/report.h>

#include <algorithm>
#include <array>
#include <cstdint>
#include <new>

namespace {

// The palette for files that have none.
constexpr unsigned char kColors[16][3] = {{0, 0, 0},       {0, 0, 128},     {0, 128, 0},     {0, 128, 128},
                                          {128, 0, 0},     {128, 0, 128},   {128, 128, 0},   {200, 200, 200},
                                          {100, 100, 100}, {100, 100, 255}, {100, 255, 100}, {100, 255, 255},
                                          {255, 100, 100}, {255, 100, 255}, {255, 255, 100}, {255, 255, 255}};

// Codes have at most 12 bits, so they run from 0 to 4095. The value 4096 is thus free to mean "no
// previous code" as well.
constexpr unsigned int kMostCodes = 4096;

// Turns the codes of the compressed data into pixels.
class Decoder {
public:
    // Keeps a reference to `data`, which must outlive the decoder. With a minimum size of 2, codes
    // 0 to 3 are pixels, 4 is the clear code, 5 the end code, 6 the first free one, and reading
    // starts with 3 bits. The minimum size must be from 1 to 11, or the codes would outgrow the
    // tables.
    Decoder(const std::string& data, unsigned int minimumSize) :
        m_data(data), m_minimumSize(minimumSize), m_clear(1u << minimumSize)
    {
        reset();
    }

    // Decodes until there are `count` pixels or the data ends.
    std::vector<unsigned char> decode(std::size_t count)
    {
        std::vector<unsigned char> pixels;  // takes only as much memory as the data needs
        unsigned int previous = kMostCodes; // no previous code
        unsigned char first = 0;            // the first pixel of the previous code
        while (pixels.size() < count) {
            const unsigned int code = readCode();
            if (code == m_clear) {
                reset();
                previous = kMostCodes;
                continue;
            }
            // A code above m_free has not been defined yet. Right after a clear code only plain
            // pixel values make sense, because a table entry would need a previous code.
            if (code == m_clear + 1 || code > m_free || (previous == kMostCodes && code >= m_clear))
                break; // the end code, or damaged data
            m_stack.clear();
            unsigned int current = code;
            // Such a code stands for the previous string followed by that string's own first
            // pixel. With a minimum size of 2, the codes 1, 6 give 1 and then 1 1: code 6 is still
            // free when it is read.
            if (code == m_free) { // the code that this step will define
                m_stack.push_back(first);
                current = previous;
            }
            // Follows the chain from the last pixel back to the first. It ends because each
            // entry's prefix is an older entry or a plain pixel value.
            for (; current >= m_clear; current = m_prefix[current])
                m_stack.push_back(m_suffix[current]);
            first = static_cast<unsigned char>(current);
            m_stack.push_back(first);
            // The last string may run past the end of the picture, so only the missing pixels are
            // taken. The stack holds the string backwards, hence the reverse iterators.
            const std::size_t missing = std::min(m_stack.size(), count - pixels.size());
            pixels.insert(pixels.end(), m_stack.rbegin(), m_stack.rbegin() + static_cast<std::ptrdiff_t>(missing));
            // The first code after a clear defines nothing. Once the table is full it stays as it
            // is, and decoding goes on with it until a clear code comes.
            if (previous != kMostCodes && m_free < kMostCodes)
                add(previous, first);
            previous = code;
        }
        return pixels;
    }

private:
    // The tables need no clearing: decode() rejects codes above m_free, so old entries are not
    // reached before they are written again.
    void reset()
    {
        m_size = m_minimumSize + 1;
        m_free = m_clear + 2;
    }

    void add(unsigned int prefix, unsigned char suffix)
    {
        m_prefix[m_free] = static_cast<std::uint16_t>(prefix);
        m_suffix[m_free] = suffix;
        // The width grows as soon as the next free number needs another bit. With 3 bits, adding
        // entry 7 makes m_free 8, so the next code is read with 4 bits. At 12 bits it stops
        // growing.
        if (++m_free == 1u << m_size && m_size < 12)
            ++m_size;
    }

    unsigned int readCode() // returns the end code when the data ends
    {
        // Codes are packed from the lowest bit up. At 3 bits, the byte 0x8C gives code 4, then
        // code 1, and leaves two bits for the next code. At most 11 bits wait here before a byte
        // is added, so the 32-bit buffer cannot overflow.
        while (m_bits < m_size) {
            if (m_next == m_data.size())
                return m_clear + 1;
            // Without the inner cast, a byte from 0x80 up could be negative and would set all the
            // higher bits of the buffer.
            m_buffer |= static_cast<std::uint32_t>(static_cast<unsigned char>(m_data[m_next++])) << m_bits;
            m_bits += 8;
        }
        const unsigned int code = m_buffer & ((1u << m_size) - 1);
        m_buffer >>= m_size;
        m_bits -= m_size;
        return code;
    }

    const std::string& m_data;
    std::size_t m_next = 0;
    std::uint32_t m_buffer = 0;
    unsigned int m_bits = 0;
    const unsigned int m_minimumSize, m_clear;
    unsigned int m_size, m_free;
    std::array<std::uint16_t, kMostCodes> m_prefix;
    std::array<unsigned char, kMostCodes> m_suffix;
    std::vector<unsigned char> m_stack;
};

// The end of the stream reads as 0, which ends block lists and the loop over extensions. Callers
// that must tell the two apart check the stream.
unsigned int readByte(std::istream& in)
{
    const int byte = in.get();
    return byte == EOF ? 0 : static_cast<unsigned int>(byte);
}

unsigned int readNumber(std::istream& in)
{
    // The low byte comes first: 0x40, 0x01 is 320. It is read in a statement of its own because
    // the operands of | have no fixed order.
    const unsigned int low = readByte(in);
    return readByte(in) << 8 | low;
}

bool readBlock(std::istream& in, std::string& block) // false for the empty block, which is the last
{
    block.resize(readByte(in));
    in.read(block.data(), static_cast<std::streamsize>(block.size()));
    // A stream that ends inside a block still delivers the bytes that were there. The next call
    // then finds the end and returns false.
    block.resize(static_cast<std::size_t>(in.gcount()));
    return !block.empty();
}

std::vector<ZenPaletteColors::Entry> readColors(std::istream& in, std::size_t count)
{
    std::vector<ZenPaletteColors::Entry> colors(count);
    for (ZenPaletteColors::Entry& color : colors) {
        // Multiplying by 257 spreads a byte over 16 bits, so that 255 becomes 65535 and 0 stays 0.
        color.red = readByte(in) * 257;
        color.green = readByte(in) * 257;
        color.blue = readByte(in) * 257;
    }
    return colors;
}

std::vector<ZenPaletteColors::Entry> ownColors()
{
    std::vector<ZenPaletteColors::Entry> colors;
    for (const auto& color : kColors)
        colors.push_back({color[0] * 257u, color[1] * 257u, color[2] * 257u});
    return colors;
}

// Puts interlaced rows in order. The file has every eighth row first, then the rows between these in three finer
// passes.
std::vector<unsigned char> sorted(const std::vector<unsigned char>& pixels, unsigned long width, unsigned long height)
{
    // With 10 rows the file order is 0, 8, then 4, then 2, 6, then 1, 3, 5, 7, 9. Each row occurs
    // once, so `from` moves through exactly width * height pixels, and the input must have that
    // many.
    constexpr struct {
        unsigned long first, step;
    } passes[] = {{0, 8}, {4, 8}, {2, 4}, {1, 2}};
    std::vector<unsigned char> result(pixels.size());
    const unsigned char* from = pixels.data();
    for (const auto& pass : passes)
        for (unsigned long row = pass.first; row < height; row += pass.step, from += width)
            std::copy_n(from, width, result.data() + row * width);
    return result;
}

} // namespace

ZenGifFile::ZenGifFile(std::istream& in, ZenCanvas* canvas, unsigned long report) : m_report(report)
{
    // The zeros make a stream that is too short fail the comparison below. The view gets an
    // explicit size because the array has no terminator.
    char signature[6] = {};
    in.read(signature, sizeof signature);
    const std::string_view kind(signature, sizeof signature);
    if (kind != "GIF87a" && kind != "GIF89a") {
        error("not a GIF file");
        return;
    }
    m_version = kind == "GIF87a" ? 87 : 89;

    // Skips the size of the whole screen. The bitmap gets the size of the picture itself.
    in.ignore(4);
    const unsigned int flags = readByte(in);
    // This is the background index, and it stays in use unless an extension names a transparent
    // one.
    m_specialIndex = readByte(in);
    in.ignore(1);
    m_hasColors = flags & 0x80;
    // The low three bits give the number of colours: 0 means 2, and 7 means 256.
    m_colors =
        std::make_unique<ZenPaletteColors>(*canvas, m_hasColors ? readColors(in, 2u << (flags & 7)) : ownColors());

    unsigned int block;
    while ((block = readByte(in)) == '!')
        readExtension(in);
    if (block == ',')
        readPicture(in);
    else
        error(block == ';' ? "no image data found in GIF file" : "Unknown block type found in file.");
}

ZenGifFile::~ZenGifFile() = default;

void ZenGifFile::readExtension(std::istream& in)
{
    // The labels that need treatment of their own. Any other extension is just a list of blocks to
    // be skipped.
    constexpr unsigned int plainText = 0x01, oneBlock = 0x52, graphicControl = 0xF9;
    const unsigned int label = readByte(in);
    if (label == oneBlock || label == plainText)
        in.ignore(readByte(in));
    if (label == oneBlock)
        return;
    std::string data;
    // Reads on up to the empty block even when nothing in the data is wanted, since the next block
    // type follows directly after it.
    for (bool isFirst = true; readBlock(in, data); isFirst = false) {
        // Bit 0 of the first byte says that there is a transparent colour, and the fourth byte is
        // its index.
        if (isFirst && label == graphicControl && data.size() >= 4 && data[0] & 1) {
            m_isTransparent = 1;
            m_specialIndex = static_cast<unsigned char>(data[3]);
        }
    }
}

void ZenGifFile::readPicture(std::istream& in)
{
    in.ignore(4);
    const unsigned long width = readNumber(in), height = readNumber(in);
    const unsigned int flags = readByte(in);
    if (flags & 0x80)
        in.ignore(3 * (2l << (flags & 7))); // skips a palette for this picture alone
    const unsigned int minimumSize = readByte(in);
    // A header cut short shows in the stream state, since the missing bytes were read as 0. The
    // size is checked before the product below is used for anything.
    if (!in || !ZenIsBitmapSize(static_cast<long>(width), static_cast<long>(height)) || minimumSize < 1 ||
        minimumSize > 11)
        return error("bad format");
    const std::size_t count = width * height;
    std::string data;
    try {
        constexpr std::size_t most = 3; // bytes: a pixel takes at most two codes of 12 bits
        // Stops soon after the limit, so a long file cannot use up the memory for a small picture.
        // For 10 by 10 pixels that is after 300 bytes, plus at most the rest of one block.
        for (std::string block; data.size() <= most * count && readBlock(in, block);)
            data += block;
    } catch (const std::bad_alloc&) {
        ZenError("## Zentor : Out of memory.\n");
        ZenExit(1);
    }
    // Only a read error counts here. A stream that merely ended may still have brought enough
    // data, which is decided after decoding.
    if (in.bad())
        return error("bad format");
    try {
        m_indices = Decoder(data, minimumSize).decode(count);
        if (!ZenHasEnoughData(m_indices.size(), count))
            return error("bad format");
        // Pixels that the data did not supply get index 0. From here on the vector has exactly
        // `count` entries, on which sorted() and pixel() rely.
        m_indices.resize(count);
    } catch (const std::bad_alloc&) {
        return error("not enough memory for 'data'");
    }
    m_width = width;
    m_height = height;
    if (flags & 0x40)
        m_indices = sorted(m_indices, width, height);
}

// The indices are stored row by row from the top. The position is not checked, so it must lie
// inside the picture.
unsigned long ZenGifFile::pixel(unsigned long column, unsigned long row) const
{
    return pixelOf(m_indices[row * m_width + column]);
}

unsigned long ZenGifFile::pixelOf(unsigned int index) const
{
    // The built-in palette has only 16 entries, so larger indices wrap around: 35 takes colour 3.
    return m_colors->pixel(static_cast<unsigned char>(m_hasColors ? index : index % std::size(kColors)));
}

unsigned long ZenGifFile::specialPixel() const
{
    // There is no palette when the signature was wrong, and the result is then 0.
    return m_colors ? pixelOf(m_specialIndex) : 0;
}

void ZenGifFile::keepColorsOn(ZenBitmap& bitmap) const
{
    if (m_colors)
        m_colors->keepOn(bitmap);
}

void ZenGifFile::error(const char* message) const
{
    if (m_report)
        ZenError("ZenGifFile() - %s", message);
}

ZenBitmap* ZenReadGIFBitmap(ZenCanvas* canvas, std::istream& in)
{
    // The report flag is 0, so a bad file prints no message from ZenGifFile and shows only as a
    // null result.
    const ZenGifFile file(in, canvas, 0);
    if (!file.width())
        return nullptr;
    // Writes one whole row of width() pixel values.
    const auto fill = [&file](unsigned long row, unsigned long* pixels) {
        for (unsigned long column = 0; column < file.width(); ++column)
            pixels[column] = file.pixel(column, row);
    };
    ZenBitmap* bitmap = ZenMakeBitmap(canvas, file.width(), file.height(), ZenColorDepth(*canvas), fill);
    // This has to happen while `file`, which holds the palette, still exists.
    file.keepColorsOn(*bitmap);
    return bitmap;
}

ZenBitmap* ZenReadGIFBitmap(ZenCanvas* canvas, const char* name)
{
    ZenPictureFile file(*canvas->director(), name);
    ZenBitmap* bitmap = ZenReadGIFBitmap(canvas, file.in);
    // Null from the stream version is passed on as it is.
    if (bitmap)
        bitmap->setName(file.name.c_str());
    return bitmap;
}
