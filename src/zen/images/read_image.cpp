// Reads picture files in the portable formats P1 to P6 and in the library's own formats V1 to V8. The own formats may
// have alpha, and begin with the bottom row, as images in memory do.

#include "display/picture_file.h"
#include "display/state.h"

#include <zen/image.h>
#include <zen/report.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <memory>

namespace {

// Bits and Numbers are decimal text, RawBits packs eight samples into a byte, and RawBytes has one
// byte for each sample.
enum class Samples { Bits, RawBits, Numbers, RawBytes };

// `perPixel` counts samples in the file, while `type` also serves as the number of bytes for each
// pixel in memory. They differ for P2 and P5, whose single grey sample fills three bytes.
struct Format {
    char family, digit;
    Samples samples;
    int perPixel; // samples for each pixel in the file
    ZenImageType type;

    bool hasMaximum() const { return samples == Samples::Numbers || samples == Samples::RawBytes; }
    // A text sample takes at least a digit and the character behind it, which number() needs even
    // after the last digit: 10 pixels of P3 need 2 * 30 = 60 bytes. The header and the padding of
    // packed rows are not counted.
    std::size_t leastSize(long pixels) const // the least number of bytes that the file needs
    {
        const std::size_t count = static_cast<std::size_t>(pixels * perPixel);
        return samples == Samples::RawBits ? count / 8 : samples == Samples::RawBytes ? count : 2 * count;
    }
};

constexpr Format kFormats[] = {
    {'P', '1', Samples::Bits, 1, ZenLuminance},         {'P', '2', Samples::Numbers, 1, ZenColorImage},
    {'P', '3', Samples::Numbers, 3, ZenColorImage},     {'P', '4', Samples::RawBits, 1, ZenLuminance},
    {'P', '5', Samples::RawBytes, 1, ZenColorImage},    {'P', '6', Samples::RawBytes, 3, ZenColorImage},
    {'V', '1', Samples::Bits, 1, ZenLuminance},         {'V', '2', Samples::Bits, 2, ZenLuminanceAlpha},
    {'V', '3', Samples::Numbers, 3, ZenColorImage},     {'V', '4', Samples::RawBits, 1, ZenLuminance},
    {'V', '5', Samples::RawBits, 2, ZenLuminanceAlpha}, {'V', '6', Samples::RawBytes, 3, ZenColorImage},
    {'V', '7', Samples::Numbers, 4, ZenColorAlpha},     {'V', '8', Samples::RawBytes, 4, ZenColorAlpha},
};

// Reads a file in blocks. What stands between numbers is skipped, and comments go from '#' to the end of the line.
class Reader {
public:
    explicit Reader(std::istream& in) : m_in(in) {}

    // The cast keeps the byte 0xFF apart from EOF: it comes out as 255, not as -1.
    int next() { return m_next != m_end || fill() ? static_cast<unsigned char>(*m_next++) : EOF; }

    long number() // -1 at the end of the file, even directly behind a digit, and where no number is near
    {
        constexpr int farthest = 1 << 20; // without the comments
        int character = next(), skipped = 0;
        for (bool isComment = false; character != EOF && (isComment || !isDigit(character)); character = next()) {
            isComment = character == '#' || (isComment && character != '\n');
            if (!isComment && ++skipped > farthest)
                return -1;
        }
        constexpr long most = 1l << 40; // far beyond any sensible value
        long value = 0;
        // The character behind the last digit is consumed too. In the raw formats this is the
        // separator between the header and the samples, so the next read begins with the first
        // sample.
        for (; isDigit(character); character = next())
            value = std::min(value * 10 + (character - '0'), most);
        return character == EOF ? -1 : value;
    }

    void bytes(unsigned char* to, std::size_t count) // fewer where the file ends
    {
        do {
            const std::size_t part = std::min(count, static_cast<std::size_t>(m_end - m_next));
            to = std::copy_n(m_next, part, to);
            m_next += part;
            count -= part;
        } while (count && fill());
    }
    int byte() { return std::max(next(), 0); }

private:
    static bool isDigit(int character) { return character >= '0' && character <= '9'; }

    // A short last block sets the fail state of the stream, but gcount() still tells how much of
    // it can be used. Therefore image() tests bad() and not fail().
    bool fill()
    {
        m_in.read(m_block.data(), static_cast<std::streamsize>(m_block.size()));
        m_next = m_block.data();
        m_end = m_next + m_in.gcount();
        return m_next != m_end;
    }

    std::istream& m_in;
    std::array<char, 1 << 14> m_block;
    const char *m_next = nullptr, *m_end = nullptr;
};

// With a maximum of 15, sample 8 becomes 8 * 256 / 16 = 128; with 255, samples stay as they are.
// Adding 1 also keeps the divisor above 0 when the header gives a maximum of 0.
unsigned char scaled(long sample, long maximum)
{
    return static_cast<unsigned char>((sample & 0xFF) * 256 / (maximum + 1));
}

// Reads the samples. Those that the file lacks stay 0.
void readSamples(Reader& in, const Format& format, unsigned long width, unsigned long height, long maximum,
                 unsigned char* pixels)
{
    const unsigned long perRow = width * static_cast<unsigned long>(format.perPixel);
    const unsigned long count = perRow * height;
    const int copies = format.type == ZenColorImage && format.perPixel == 1 ? 3 : 1; // grey becomes red, green and blue

    switch (format.samples) {
    case Samples::Bits:
        for (unsigned long i = 0; i < count; ++i) {
            // A value other than 0 and 1, or the end of the file, stops the reading; image() still
            // uses the pixels read so far.
            const long bit = in.number();
            if (bit < 0 || bit > 1) {
                ZenError("ZenDirector::image : bad values.\n");
                return;
            }
            *pixels++ = bit ? 255 : 0;
        }
        break;
    case Samples::RawBits:
        for (unsigned long row = 0; row < height; ++row) {
            int byte = 0;
            for (unsigned long i = 0; i < perRow; ++i) {
                // Each row begins with a fresh byte, and its high bit is the leftmost sample: 0xA0
                // gives 255, 0, 255 and five zeros.
                if (i % 8 == 0)
                    byte = in.byte();
                *pixels++ = byte >> (7 - i % 8) & 1 ? 255 : 0;
            }
            // A row in the file is as long as `perPixel` separately padded rows of bits. V5 with
            // width 9 has 18 bits in 3 bytes, but (9 + 7) / 8 * 2 = 4 bytes in the file, so one is
            // skipped.
            for (unsigned long read = (perRow + 7) / 8, all = (width + 7) / 8 * format.perPixel; read < all; ++read)
                in.byte();
        }
        break;
    case Samples::Numbers:
        for (unsigned long i = 0; i < count; ++i) {
            const long sample = in.number();
            if (sample < 0 || sample > maximum) {
                ZenError(copies == 1 ? "ZenDirector::image : bad value.\n" : "ZenDirector::image : bad values.\n");
                return;
            }
            pixels = std::fill_n(pixels, copies, scaled(sample, maximum));
        }
        break;
    case Samples::RawBytes:
        // Here scaled() would change nothing, so whole blocks can be copied. Grey cannot go this
        // way, as each byte is written three times.
        if (maximum == 255 && copies == 1)
            return in.bytes(pixels, count);
        for (unsigned long i = 0; i < count; ++i)
            pixels = std::fill_n(pixels, copies, scaled(in.byte(), maximum));
        break;
    }
}

// The height must be at least 1, since `height - 1` is unsigned. Of 5 rows, 0 and 4, then 1 and 3
// change places, and row 2 stays.
void turnUpsideDown(unsigned char* pixels, std::size_t rowSize, unsigned long height)
{
    for (unsigned long low = 0, high = height - 1; low < high; ++low, --high)
        std::swap_ranges(pixels + low * rowSize, pixels + (low + 1) * rowSize, pixels + high * rowSize);
}

} // namespace

ZenImage* ZenDirector::image(const char* name, unsigned long mipmap) const
{
    if (!name)
        return defaultImage();
    if (ZenImage* known = m_state->images.find(name))
        return known;
    const auto refuse = [this](int) { return defaultImage(); };
    ZenPictureFile file(*this, name);
    if (!file.isFound())
        return defaultImage();
    const auto refuseUnreadable = [&] {
        return refuse(ZenError("ZenDirector::image : Couldn't open file %s.\n", file.path.c_str()));
    };
    Reader in(file.in);
    const int family = in.next(), digit = in.next();
    // This comes after the first reads, as bad() cannot show a failed read earlier, and before the
    // format test, which would take EOF for an unknown format.
    if (!file.in.is_open() || file.in.bad())
        return refuseUnreadable();
    if ((family != 'P' && family != 'V') || digit < '1' || digit > '8')
        return refuse(ZenError("ZenDirector::image : Unknown bitmap format. (1)\n"));
    const Format* format = std::find_if(std::begin(kFormats), std::end(kFormats),
                                        [=](const Format& f) { return f.family == family && f.digit == digit; });
    if (format == std::end(kFormats))
        return refuse(ZenError("ZenDirector::image : Unknown bitmap format. (2)\n"));

    const long width = in.number(), height = in.number();
    const long maximum = format->hasMaximum() ? in.number() : 1;
    // The order matters: width and height are multiplied after they have passed the size test, and
    // the file's size is compared before memory is taken for the pixels.
    if (!ZenIsPictureSize(width, height) || maximum < 0 ||
        !ZenHasEnoughData(file.size, format->leastSize(width * height)))
        return refuse(ZenError("ZenDirector::image : bad format.\n"));

    const auto columns = static_cast<unsigned long>(width), rows = static_cast<unsigned long>(height);
    const std::size_t rowSize = columns * format->type;
    auto pixels = std::make_unique<unsigned char[]>(rowSize * rows);
    readSamples(in, *format, columns, rows, maximum, pixels.get());
    // A read error discards the picture. A file that merely ends early does not set bad() and
    // keeps the zeros from make_unique.
    if (file.in.bad())
        return refuseUnreadable();
    if (family == 'P')
        turnUpsideDown(pixels.get(), rowSize, rows);
    auto* image = new ZenImage(const_cast<ZenDirector*>(this), file.name.c_str(), format->type, columns, rows,
                               pixels.release(), mipmap);
    image->m_fromFile = 1;
    return image;
}
