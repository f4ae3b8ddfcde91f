// Finds bitmaps by name: those that were read before, and files in the formats that the library knows.

#include <zen/bitmap_file.h>
#include <zen/canvas.h>
#include <zen/director.h>

#include <string>

namespace {

// The picture that replaces an unreadable file: a sheet with a question mark.
constexpr const char* kUnknown = "ZenUnknownBitmap";
constexpr unsigned long kUnknownSize = 20;
constexpr unsigned char kUnknownBits[] = {0x00, 0x00, 0x00, 0xFF, 0x3F, 0x00, 0x01, 0x60, 0x00, 0xE1, 0xA3, 0x00,
                                          0x11, 0x26, 0x01, 0xC9, 0x2C, 0x02, 0x69, 0xE9, 0x07, 0x31, 0xC9, 0x0F,
                                          0x81, 0x0C, 0x0C, 0x41, 0x06, 0x0C, 0x21, 0x03, 0x0C, 0xA1, 0x01, 0x0C,
                                          0xC1, 0x01, 0x0C, 0xC1, 0x01, 0x0C, 0x21, 0x03, 0x0C, 0xA1, 0x03, 0x0C,
                                          0xC1, 0x01, 0x0C, 0x01, 0x00, 0x0C, 0xFF, 0xFF, 0x0F, 0xFE, 0xFF, 0x0F};

} // namespace

ZenBitmap* ZenDirector::readBitmap(ZenCanvas* canvas, const char* name)
{
    if (ZenBitmap* known = bitmap(name))
        return known;
    const std::string wanted = name ? name : ""; // a copy: `name` may be a search result, which the readers replace
    if (ZenBitmap* read = readAsciiBitmap(canvas, wanted.c_str()))
        return read;
    // A new format goes before XPM, whose reader reports files that are in no format at all.
    for (const auto reader :
         {ZenReadDIBBitmap, static_cast<ZenBitmap* (*)(ZenCanvas*, const char*)>(ZenReadGIFBitmap), ZenReadXPM2Bitmap})
        if (ZenBitmap* read = reader(canvas, wanted.c_str()))
            return read;

    if (ZenBitmap* unknown = bitmap(kUnknown))
        return unknown;
    auto* unknown = new ZenBitmap(canvas, kUnknownSize, kUnknownSize, 1);
    unknown->setBits({0, 0, kUnknownSize, kUnknownSize}, kUnknownBits, sizeof kUnknownBits, 8, 1);
    unknown->setName(kUnknown);
    return unknown;
}
