// Images. Those from files are saved by the file's name, all others with their pixels.

#include "display/picture_file.h"
#include "display/state.h"
#include "stream/items.h"
#include "stream/line.h"
#include "stream/named_files.h"

#include <zen/director.h>
#include <zen/image.h>
#include <zen/report.h>
#include <zen/table.h>

#include <vector>

namespace {

// Reads a number: "0x12" is hexadecimal, "012" octal and "12" decimal.
bool readPixel(std::istream& in, unsigned long& pixel)
{
    // The prefix has to be skipped by hand, as std::from_chars does not accept "0x". With these
    // rules "0x12" is 18, "012" is 10 and "12" is 12.
    const std::string word = ZenReadWord(in);
    const char *first = word.data(), *const last = first + word.size();
    int base = 10;
    if (word.starts_with("0x") || word.starts_with("0X")) {
        base = 16;
        first += 2;
    } else if (word.starts_with('0')) {
        base = 8;
    }
    const auto [end, error] = std::from_chars(first, last, pixel, base);
    // The whole word must be a number. In "08" the octal digits end before the 8, so the word is
    // refused.
    if (error == std::errc() && end == last)
        return true;
    in.setstate(std::ios::failbit);
    return false;
}

// Takes memory pixel by pixel, since a damaged text may announce any count. Empty when pixels are missing.
std::vector<unsigned char> readPixels(std::istream& in, unsigned long count, unsigned long type)
{
    std::vector<unsigned char> pixels;
    for (unsigned long i = 0, pixel; i < count; ++i) {
        if (!readPixel(in, pixel))
            return {};
        // The type is also the number of bytes in a pixel, and the highest byte comes first:
        // 0xff8000 with type 3 gives ff, 80, 00. Type 0 adds nothing, so the result stays empty.
        for (unsigned long byte = type; byte-- > 0;)
            pixels.push_back(static_cast<unsigned char>(pixel >> 8 * byte));
    }
    return pixels;
}

ZenImage* readNamed(ZenIStream& in)
{
    ZenDirector& director = *in.director();
    const std::string name = ZenReadString(in.in());
    // The default image is saved without pixels, only with its mipmap number. This number is read
    // just to get past it, and the director's own image is returned.
    if (!name.empty() && name == director.defaultImage()->name()) {
        unsigned long mipmap;
        in >> mipmap;
        return director.defaultImage();
    }
    auto image = std::make_unique<ZenImage>(in);
    if (!name.empty())
        image->setName(name.c_str());
    // The name is set before this search, so that the new image is complete when compared. If an
    // equal one is known, that one is returned and the new one is destroyed on the way out.
    if (ZenImage* const known = director.state().images.equalTo(*image))
        return known;
    director.addImage(image.get());
    // From here on the image belongs to the director, so the local owner lets go of it.
    return image.release();
}

ZenImage* readFile(ZenIStream& in, ZenMissingImage& missing)
{
    const std::string name = ZenReadString(in.in());
    if (name.empty()) {
        ZenError("ZenIStream: ZenImage : Bad image file name.\n");
        return nullptr;
    }
    unsigned long mipmap = 0;
    in >> mipmap;
    ZenDirector& director = *in.director();
    ZenImage* const image = ZenMayRead(director, name) ? director.image(name.c_str(), mipmap) : nullptr;
    if (image && image != director.defaultImage())
        return image;
    // The default image stands in for one that could not be had. The key and the mipmap number are
    // noted in `missing`, so that the caller can still tell which file was meant.
    missing = {ZenGetKey(name.c_str(), 1), mipmap};
    return director.defaultImage();
}

// Leaves the block open and indented, so each call needs a matching end().
void begin(ZenOStream& out, const char* tag, const char* name)
{
    ZenLine(out) << "image  {\n";
    out.deeper();
    ZenLine(out) << tag;
    ZenWriteString(out.out(), name, 0, 0);
    out.out() << '\n';
}

void end(ZenOStream& out)
{
    out.shallower();
    ZenLine(out) << "}\n";
}

} // namespace

// The size starts at 0 and is set only when all pixels have been read. Each early return therefore
// leaves an image without pixels, never one whose size promises more than it holds.
ZenImage::ZenImage(ZenIStream& in) :
    ZenResource(in.director(), nullptr), m_width(0), m_height(0), m_type(ZenColorImage), m_mipmap(0)
{
    constexpr const char* key = "imageData";
    in >> m_mipmap;
    if (ZenIsLacking(in))
        return;
    const std::string word = ZenReadWord(in.in());
    if (word != key) {
        ZenError("ZenImage::ZenImage : Bad key (%s %s).\n", word.c_str(), key);
        return;
    }
    long width = 0, height = 0, type = 0;
    ZenReadNumber(in.in(), width) && ZenReadNumber(in.in(), height) && ZenReadNumber(in.in(), type);
    if (!ZenIsPictureSize(width, height))
        return;
    if (type < ZenLuminance || type > ZenColorAlpha)
        type = 0; // the pixels are read and dropped
    const auto columns = static_cast<unsigned long>(width), rows = static_cast<unsigned long>(height);
    const std::vector<unsigned char> pixels = readPixels(in.in(), columns * rows, static_cast<unsigned long>(type));
    // This is also the way out for an unknown type: its pixels have been passed over, so the
    // closing brace can still be found.
    if (pixels.empty())
        return;
    m_pixels = std::make_unique_for_overwrite<unsigned char[]>(pixels.size());
    std::copy(pixels.begin(), pixels.end(), m_pixels.get());
    m_width = columns;
    m_height = rows;
    m_type = static_cast<ZenImageType>(type);
}

void ZenImage::write(ZenOStream& out) const
{
    constexpr unsigned long mostPerLine = 6;
    out << m_mipmap;
    ZenLine(out) << "imageData\t" << m_width << ' ' << m_height << ' ' << static_cast<int>(m_type) << '\n';
    out.deeper();
    {
        ZenLine line(out);
        const unsigned char* next = m_pixels.get();
        // Images narrower than 6 pixels get one row per line, and wider ones break after every 6
        // pixels wherever the row ends. With a width of 0 the count is 0 too, so the division by
        // `perLine` below is not reached.
        const unsigned long perLine = std::min(m_width, mostPerLine), count = m_width * m_height;
        for (unsigned long i = 1; i <= count; ++i) {
            line << "0x";
            // Each byte becomes two digits, highest byte first, as readPixels() expects. A pixel
            // of the bytes ff, 80, 00 is written as 0xff8000.
            for (int byte = 0; byte < m_type; ++byte, ++next)
                line << "0123456789abcdef"[*next >> 4] << "0123456789abcdef"[*next & 15];
            line << ' ';
            if (i % perLine == 0)
                line << '\n' << out.tabulation();
        }
        line << '\n';
    }
    out.shallower();
}

ZenOStream& ZenOStream::operator<<(const ZenImage* image)
{
    if (!image)
        return *this;
    const char* const name = image->name();
    // An image from a file is saved as a reference, so its pixels are not in the text.
    if (image->fromFile() && name && *name) {
        ZenWriteImageFile(*this, name, image->mipmap());
        return *this;
    }
    begin(*this, "name\t", name);
    // readNamed() reads nothing but this number when it meets the name of the default image, so no
    // pixels may follow here.
    if (image == image->director()->defaultImage())
        *this << image->mipmap();
    else
        image->write(*this);
    end(*this);
    return *this;
}

// Needs no image, only a name and a number, so it can also write a reference to a file that was
// not loaded. The order is the one readFile() reads.
void ZenWriteImageFile(ZenOStream& out, const char* name, unsigned long mipmap)
{
    begin(out, "fileName\t", name);
    out << mipmap;
    end(out);
}

ZenIStream& ZenIStream::operator>>(ZenImage*& image)
{
    // What is noted here about a missing file is dropped. Callers who need it use ZenReadImage()
    // directly.
    ZenMissingImage missing;
    image = ZenReadImage(*this, missing);
    return *this;
}

ZenImage* ZenReadImage(ZenIStream& in, ZenMissingImage& missing)
{
    if (ZenIsLacking(in))
        return nullptr;
    std::string word = ZenReadWord(in.in());
    if (word != "image") {
        ZenError("ZenIStream: Definition error (Image %s)\n", word.c_str());
        return nullptr;
    }
    if (ZenReadSeparator(in.in()) != '{') {
        ZenError("%s\n", "ZenIStream : ZenImage : bad begin separator.");
        return nullptr;
    }
    in.nextItem();
    word = ZenReadWord(in.in());
    ZenImage* image = nullptr;
    if (word == "name")
        image = readNamed(in);
    else if (word == "fileName")
        image = readFile(in, missing);
    else
        ZenError("ZenIStream: ZenImage : Bad format (name %s)\n", word.c_str());
    if (!image) {
        // Without an image the rest of the block is passed over, so that reading can go on behind
        // it.
        ZenSkipEnd(in);
        return nullptr;
    }
    in.nextItem();
    // A wrong end is only reported. The image is complete by then and is still returned.
    if (ZenReadEnd(in.in()) != '}')
        ZenError("%s\n", "## ZenIStream: ZenImage :  Bad end separator.");
    return image;
}
