/*
 * Builds small BMP, GIF and XPM files as strings and checks which pixels the library makes of
 * them, or that it turns them down. The read method writes such a string into a temporary folder
 * on the director's search path and asks the director for it by name; hex then turns the bitmap
 * into text that one line can compare. A refused file shows by the name of the substitute bitmap,
 * which refuses looks for. Where messages are expected, standard output is captured, and one
 * capture has to end before the next begins.
 */
#include "display/fixture.h"

#include "display/pixels.h"

#include <support/folder.h>

#include <zen/bitmap_file.h>
#include <zen/canvas.h>
#include <zen/makeup.h>

#include <gmock/gmock.h>

#include <cstdio>
#include <cstring>
#include <filesystem>
#include <sstream>

#include <sys/stat.h>

namespace {

// A one-bit bitmap gives bare digits such as "101/", since its raw pixel values are printed; any
// other depth gives six hex digits and a space for each pixel. A slash ends each row, the top row
// comes first.
std::string hex(const ZenBitmap* bitmap) // returns the colours of all pixels: "FF0000 000000 / ..."
{
    const auto width = static_cast<unsigned int>(bitmap->width()), height = static_cast<unsigned int>(bitmap->height());
    const ZenPixels pixels(*bitmap, {0, 0, width, height});
    std::string text;
    for (unsigned int y = 0; y < height; ++y) {
        for (unsigned int x = 0; x < width; ++x) {
            // Eight bytes are just enough for six hex digits, the space and the closing null.
            char pixel[8];
            if (bitmap->depth() == 1) {
                std::snprintf(pixel, sizeof pixel, "%lu", pixels.value(x, y));
            } else {
                unsigned char r, g, b;
                pixels.rgb(x, y, r, g, b);
                std::snprintf(pixel, sizeof pixel, "%02X%02X%02X ", r, g, b);
            }
            text += pixel;
        }
        text += "/";
    }
    return text;
}

class BitmapFileTest : public DisplayTest {
protected:
    // With the folder in front of the search path, tests can name their files without a directory.
    BitmapFileTest() { director->prependToPath(folder.path().c_str()); }

    // The counter gives each call in a test a new file name, so no picture is mistaken for one
    // read earlier. The returned bitmap must carry either that name or the name of the substitute;
    // a failed check here does not stop the test.
    ZenBitmap* read(const std::string& contents)
    {
        const std::string name = "picture" + std::to_string(++m_count);
        folder.write(name, contents);
        ZenBitmap* bitmap = director->readBitmap(director->rootCanvas(), name.c_str());
        EXPECT_TRUE(std::string(bitmap->name()) == name || std::string(bitmap->name()) == "ZenUnknownBitmap");
        return bitmap;
    }
    bool refuses(const std::string& contents) { return std::string(read(contents)->name()) == "ZenUnknownBitmap"; }

    test::Folder folder;

private:
    int m_count = 0;
};

// Writes the lowest byte first, as BMP and GIF files want it: number(258, 2) gives the bytes 2 and
// 1. Once the value is used up only zeros follow, so number(0, 12) also serves to fill twelve
// bytes.
std::string number(unsigned int value, int size)
{
    std::string bytes;
    for (; size-- > 0; value >>= 8)
        bytes += static_cast<char>(value);
    return bytes;
}

// Puts a file header of 14 bytes and an information header of 40 before the palette, so the pixels
// start at 54 plus four bytes for each colour, at 62 for two colours. The caller has to pad each
// row to a multiple of four bytes. A negative height keeps its bit pattern through the cast, and
// means that the top row comes first.
std::string bmp(int width, int height, unsigned int bits, const std::string& palette, const std::string& pixels,
                unsigned int compression = 0)
{
    const auto used = static_cast<unsigned int>(palette.size() / 4);
    return "BM" + number(0, 8) + number(54 + 4 * used, 4) + number(40, 4) +
           number(static_cast<unsigned int>(width), 4) + number(static_cast<unsigned int>(height), 4) + number(1, 2) +
           number(bits, 2) + number(compression, 4) + number(0, 12) + number(used, 4) + number(0, 4) + palette + pixels;
}

// The length is given because the text contains null bytes, at which the string would otherwise
// end. Entry 0 is red and entry 1 green.
const std::string kRedGreen("\0\0\xFF\0\0\xFF\0\0", 8); // a colour begins with its blue byte

TEST_F(BitmapFileTest, BmpPicturesHaveTheirColours)
{
    // Rows are stored from the bottom up. The first four bytes are the indices 0 0 1 and one byte
    // of padding, which is the lower row: red, red, green.
    EXPECT_EQ(hex(read(bmp(3, 2, 8, kRedGreen, std::string("\0\0\1\0\1\1\1\0", 8)))),
              "00FF00 00FF00 00FF00 /FF0000 FF0000 00FF00 /");
    // The same bytes with a height of -2 come out with the rows exchanged.
    EXPECT_EQ(hex(read(bmp(3, -2, 8, kRedGreen, std::string("\0\0\1\0\1\1\1\0", 8)))),
              "FF0000 FF0000 00FF00 /00FF00 00FF00 00FF00 /");
    // With four bits a pixel the high half of a byte comes first: 0x01 0x10 holds the indices 0,
    // 1, 1 and an unused 0.
    EXPECT_EQ(hex(read(bmp(3, 1, 4, kRedGreen, std::string("\x01\x10\0\0", 4)))), "FF0000 00FF00 00FF00 /");
    // The highest bit is the leftmost pixel, so 0xA0 0x40 begins with 1010000001. The result has a
    // depth of one, hence the digits instead of colours.
    EXPECT_EQ(hex(read(bmp(10, 1, 1, kRedGreen, std::string("\xA0\x40\0\0", 4)))), "1010000001/");
}

TEST_F(BitmapFileTest, DamagedBmpPicturesAreRefusedOrBlack)
{
    testing::internal::CaptureStdout();
    EXPECT_TRUE(refuses(bmp(1, 1, 24, "", "abcd")));
    EXPECT_TRUE(refuses(bmp(1, 1, 8, kRedGreen, "abcd", 1)));
    // Each side fits into an int, but their product is 2 to the power of 60.
    EXPECT_TRUE(refuses(bmp(1 << 30, 1 << 30, 8, kRedGreen, "")));
    EXPECT_TRUE(refuses(bmp(0, 5, 8, kRedGreen, "")));
    EXPECT_TRUE(refuses(bmp(32768, 1, 8, kRedGreen, ""))) << "a side longer than those of the X server";
    EXPECT_TRUE(refuses("BM"));
    const std::string said = testing::internal::GetCapturedStdout();
    EXPECT_THAT(said, testing::HasSubstr("DIB: Format not implemented (16, 24, 32).\n"));
    EXPECT_THAT(said, testing::HasSubstr("DIB: Format not implemented (BI_RLE4, BI_RLE8).\n"));
    // Index 1 is green; 200 lies outside the two colours and becomes black. The row also lacks its
    // two bytes of padding.
    EXPECT_EQ(hex(read(bmp(2, 1, 8, kRedGreen, "\x1\xC8"))), "00FF00 000000 /") << "an index beyond the palette";
    // The only byte belongs to the bottom row. The row above has no data and shows index 0, which
    // is red in this palette.
    EXPECT_EQ(hex(read(bmp(1, 2, 8, kRedGreen, "\x1"))), "FF0000 /00FF00 /") << "a missing row";
}

// The global colour table is announced with the size for two colours, so colors must be empty or
// six bytes long. The flags belong to the picture itself: 0x40 stores the rows in turns, 0x80
// announces colours of its own. A short comment block stands before the picture, so the reader has
// to step over it each time.
std::string gif(unsigned int width, unsigned int height, const std::string& colors, unsigned int flags,
                unsigned int minimumSize, const std::string& data, const std::string& ownColors = "")
{
    const unsigned int global = colors.empty() ? 0 : 0x80;
    std::string contents = "GIF89a" + number(width, 2) + number(height, 2) + number(global, 1) + number(0, 2) + colors +
                           "!\xFE" + number(2, 1) + "hi" + number(0, 1) + "," + number(0, 4) + number(width, 2) +
                           number(height, 2) + number(flags, 1) + ownColors + number(minimumSize, 1);
    // The length of a block is a single byte, so data is cut into pieces of at most 255 bytes; a
    // length of zero ends the list.
    for (std::size_t start = 0; start < data.size(); start += 255) {
        const std::string block = data.substr(start, 255);
        contents += number(static_cast<unsigned int>(block.size()), 1) + block;
    }
    return contents + number(0, 1) + ";";
}

// Writes each pixel as a code of its own, for a minimum size of 8. The codes get longer as the reader's table grows.
std::string codes(const std::vector<unsigned int>& pixels)
{
    // For a minimum size of 8, the values 0 to 255 are pixels, and the next two codes are
    // reserved. Codes therefore start with nine bits.
    constexpr unsigned int clear = 256, end = 257;
    std::string data;
    unsigned int buffer = 0, bits = 0, size = 9, known = end;
    const auto put = [&](unsigned int code) {
        // Codes are packed from the lowest bit upwards. At most seven bits are left over from
        // before, so a code of twelve bits always fits into the buffer.
        buffer |= code << bits;
        for (bits += size; bits >= 8; bits -= 8, buffer >>= 8)
            data += static_cast<char>(buffer);
        // Follows the table of the reader, which gains an entry with each code. After 255 pixels
        // known reaches 512 and the size goes from 9 to 10 bits. At 4096 entries the table is full
        // and the size stays at 12.
        if (known < 4096 && ++known == 1u << size && size < 12)
            ++size;
    };
    put(clear);
    // The clear code was counted like any other, but it empties the table. Without this the codes
    // would get longer one pixel too early.
    known = end;
    for (const unsigned int pixel : pixels)
        put(pixel);
    put(end);
    // The last, partly filled byte still has to be written, or the end code could be cut off.
    return data + static_cast<char>(buffer);
}

// In the picture with a minimum size of 2, the bytes 0x84 0x0B hold the three-bit codes 4, 0, 6
// and 5, lowest bits first. Code 6 is used in the very step that defines it.
TEST_F(BitmapFileTest, GifPicturesHaveTheirColours)
{
    const std::string redGreen("\xFF\0\0\0\xFF\0", 6);
    EXPECT_EQ(hex(read(gif(2, 2, redGreen, 0, 8, codes({0, 1, 1, 0})))), "FF0000 00FF00 /00FF00 FF0000 /");
    EXPECT_EQ(hex(read(gif(2, 1, "", 0, 8, codes({15, 20})))), "FFFFFF 800000 /") << "without colours of its own";
    // With a minimum size of 2, the codes are: clear, 0, the code that is just being defined (0 0), end.
    EXPECT_EQ(hex(read(gif(3, 1, redGreen, 0, 2, "\x84\x0B"))), "FF0000 FF0000 FF0000 /");
    // The first pass fills rows 0 and 8, the next row 4, then rows 2 and 6, and the last the odd
    // rows. The two leading zeros thus colour the first and the last row.
    EXPECT_EQ(hex(read(gif(1, 9, redGreen, 0x40, 8, codes({0, 0, 1, 1, 1, 1, 1, 1, 1})))),
              "FF0000 /00FF00 /00FF00 /00FF00 /00FF00 /00FF00 /00FF00 /00FF00 /FF0000 /")
        << "rows in turns";
    // No row 4 exists here, so the second pass is empty: the data goes to rows 0, 2 and 1.
    EXPECT_EQ(hex(read(gif(1, 3, redGreen, 0x40, 8, codes({0, 0, 1})))), "FF0000 /00FF00 /FF0000 /") << "a few of them";
    // The flags 0x81 announce four colours of three bytes, which are the twelve bytes that stand
    // before the codes.
    EXPECT_EQ(hex(read(gif(2, 1, redGreen, 0x81, 8, codes({0, 1}), std::string(12, 'x')))), "FF0000 00FF00 /")
        << "behind colours for this picture alone";
}

// The table is full after 3839 of the 6000 pixels, and no clear code follows, so the rest must be
// read with twelve-bit codes and an unchanged table. The two colours are 0 and 1 as pixel values,
// which lets the test compare values with indices.
TEST_F(BitmapFileTest, AGifPictureGoesOnWhenItsTableOfCodesIsFull)
{
    constexpr unsigned int width = 100, height = 60;
    std::vector<unsigned int> all(width * height);
    for (unsigned int i = 0; i < all.size(); ++i)
        all[i] = i / 7 % 2;
    const ZenBitmap* bitmap = read(gif(width, height, std::string("\0\0\0\0\0\x1", 6), 0, 8, codes(all)));
    // Stops the test if the picture was refused, before pixels outside a smaller bitmap are asked
    // for.
    ASSERT_EQ(bitmap->height(), height);
    const ZenPixels pixels(*bitmap, {0, 0, width, height});
    for (unsigned int i = 0; i < all.size(); ++i)
        ASSERT_EQ(pixels.value(i % width, i / width), all[i]) << "pixel " << i;
}

TEST_F(BitmapFileTest, WhenTheDisplayHasNoColoursLeftTheNearestOnesAreTaken)
{
    start(8);
    std::string palette, pixels;
    for (int i = 0; i < 256; ++i) {
        // Blue and green are 255 - i and red is i, so red and green add up to 255 in each shade.
        // The check below relies on this sum: a near shade stays close to it, while black would
        // give 0.
        palette += {char(255 - i), char(255 - i), char(i), '\0'}; // from cyan to red
        pixels += char(i);
    }
    folder.write("shades", bmp(256, 1, 8, palette, pixels));
    testing::internal::CaptureStdout();
    const ZenBitmap* bitmap = ZenReadDIBBitmap(director->rootCanvas(), (folder.path() + "/shades").c_str());
    EXPECT_THAT(testing::internal::GetCapturedStdout(), testing::HasSubstr("too many colors allocated"));
    const ZenPixels shown(*bitmap, {0, 0, 256, 1});
    for (unsigned int i = 0; i < 256; ++i) {
        unsigned char r, g, b;
        shown.rgb(i, 0, r, g, b);
        EXPECT_GE(r + g, 250) << "shade " << i;
    }
}

TEST_F(BitmapFileTest, AGifFileSaysWhatIsTransparent)
{
    // The control block says that a transparent index is given, and that it is 1, the green entry.
    const std::string colors("\xFF\0\0\0\xFF\0", 6), control("!\xF9\x4\x1\0\0\x1\0", 8);
    std::string contents = gif(1, 1, colors, 0, 8, codes({0}));
    // The block goes behind the 13 bytes of the header and the global colours. The first stream
    // has copied the contents before insert changes them.
    std::istringstream opaque(contents), transparent(contents.insert(13 + colors.size(), control));
    const ZenGifFile one(opaque, director->rootCanvas(), 0), other(transparent, director->rootCanvas(), 0);
    EXPECT_EQ(one.version(), 89u);
    EXPECT_EQ(one.isTransparent(), 0u);
    EXPECT_EQ(one.specialPixel(), 0xFF0000u) << "the background";
    EXPECT_EQ(other.isTransparent(), 1u);
    EXPECT_EQ(other.specialPixel(), 0x00FF00u);
}

// Mostly a test that nothing crashes: read checks only that some bitmap with a proper name comes
// back. The picture has 1200 pixels but codes for 100, so even the undamaged file ends early.
TEST_F(BitmapFileTest, DamagedGifPicturesDoNoHarm)
{
    const std::string whole =
        gif(40, 30, std::string("\xFF\0\0\0\xFF\0", 6), 0x40, 8, codes(std::vector<unsigned int>(100, 1)));
    for (std::size_t length = 0; length < whole.size(); ++length)
        read(whole.substr(0, length));
    // Starts behind the six bytes of the signature, so that each damaged file is still taken for a
    // GIF file.
    for (std::size_t place = 6; place < whole.size(); ++place) {
        std::string damaged = whole;
        damaged[place] = static_cast<char>(~damaged[place]);
        read(damaged);
    }
    EXPECT_TRUE(refuses("GIF88a"));
    EXPECT_TRUE(refuses(gif(1, 32768, "", 0, 8, "")));
    EXPECT_TRUE(refuses("GIF89a" + std::string(7, '\0') + ";"));
}

// The numbers are width, height, colours and characters for each pixel. A space is a valid pixel
// character here, and the x in the second row is not defined; it shows as the first colour, red.
constexpr const char* kXpm =
    "/* XPM */\nstatic char* a[] = {\n/* size */ \"3 2 2 1\",\n\". c red\",\n\"  c #00F m white\",\n"
    "\". .\", \"x  \" };\n";

// With no characters for a pixel, as in the last case, the rows are empty and the only colour
// fills the picture.
TEST_F(BitmapFileTest, XpmPicturesAreReadInBothForms)
{
    constexpr const char* expected = "FF0000 0000FF FF0000 /FF0000 0000FF 0000FF /";
    EXPECT_EQ(hex(read(kXpm)), expected);
    EXPECT_EQ(hex(read("! XPM2\n! size\n3 2 2 1\n. c red\n  c #00F m white\n. .\nx  \n")), expected);
    EXPECT_EQ(hex(read("! XPM2\n1 1 1 2\nab s nowhere c red\nab\n")), "000000 /") << "a symbolic name comes first";
    EXPECT_EQ(hex(read("/* XPM */\n{\"2 2 1 0\", \" c red\", \"\", \"\"}")), "FF0000 FF0000 /FF0000 FF0000 /");
}

TEST_F(BitmapFileTest, InAOneBitBitmapLightColoursAreSet)
{
    ZenBitmap oneBit(director->rootCanvas(), 1, 1, 1);
    folder.write("colours", "! XPM2\n5 1 5 1\nk c black\nb c blue\nr c red\ny c yellow\nw c white\nkbryw\n");
    // The bitmap passed as canvas has a depth of one, and the result follows it: black, blue and
    // red become 0, yellow and white 1.
    EXPECT_EQ(hex(ZenReadXPM2Bitmap(&oneBit, "colours")), "00011/");
}

TEST_F(BitmapFileTest, DamagedXpmPicturesAreRefused)
{
    testing::internal::CaptureStdout();
    EXPECT_TRUE(refuses("/* XPX */"));
    EXPECT_TRUE(refuses("! XPM2\n3 2 2\n"));
    EXPECT_TRUE(refuses("! XPM2\n99999999999999999999 1 1 1\n"));
    EXPECT_TRUE(refuses("! XPM2\n32768 1 1 1\na c red\na\n"));
    // A colour is a single word, so "blue" is taken for the next key and named in the message.
    EXPECT_TRUE(refuses("! XPM2\n1 1 1 1\na c light blue\na\n"));
    EXPECT_THAT(testing::internal::GetCapturedStdout(),
                testing::HasSubstr("XPM: Bad image description header.\nXPM: Bad image description header.\n"
                                   "XPM: Bad image description header.\nXPM: Bad image colors description. (blue)\n"));
    for (std::size_t length = 0; length < std::strlen(kXpm); ++length) {
        testing::internal::CaptureStdout();
        read(std::string(kXpm, length));
        testing::internal::GetCapturedStdout();
    }
}

TEST_F(BitmapFileTest, WhatCannotBeReadIsNoPicture)
{
    // A folder, and a file that fails like a broken disk.
    for (const std::string name : {folder.path().c_str(), "/proc/self/mem"}) {
        testing::internal::CaptureStdout();
        EXPECT_EQ(director->image(name.c_str(), 0), director->defaultImage());
        EXPECT_STREQ(director->readBitmap(director->rootCanvas(), name.c_str())->name(), "ZenUnknownBitmap");
        // The whole output is compared, so the attempts with the other formats have to stay
        // silent.
        EXPECT_EQ(testing::internal::GetCapturedStdout(),
                  "ZenDirector::image : Couldn't open file " + name + ".\nXPM: couldn't open " + name + ".\n");
    }
}

// Each header asks for 64 million pixels, or claims them with hardly any data behind it.
TEST_F(BitmapFileTest, AFewBytesGetNoRoomForMillionsOfPixels)
{
    testing::internal::CaptureStdout();
    EXPECT_TRUE(refuses(bmp(8000, 8000, 8, kRedGreen, "x")));
    EXPECT_TRUE(refuses(gif(8000, 8000, "", 0, 8, codes({1, 2, 3}))));
    EXPECT_TRUE(refuses("! XPM2\n8000 8000 1 1\na c red\na\n"));
    EXPECT_TRUE(refuses("! XPM2\n8000 8000 1 0\n c red\n")) << "one colour needs no characters";
    EXPECT_TRUE(refuses("#define a_width 8000\n#define a_height 8000\nstatic char a_bits[] = {0};\n"));
    testing::internal::GetCapturedStdout();
}

TEST_F(BitmapFileTest, NoMoreIsReadThanAPictureNeeds)
{
    const std::string file = folder.path() + "/large";
    // True if each of the four readers turns the file down; the chain stops at the first one that
    // accepts it.
    const auto refusedByAll = [&] {
        testing::internal::CaptureStdout();
        const bool refused = director->image(file.c_str(), 0) == director->defaultImage() &&
                             ZenReadXPM2Bitmap(director->rootCanvas(), file.c_str()) == nullptr &&
                             director->readAsciiBitmap(director->rootCanvas(), file.c_str()) == nullptr &&
                             ZenReadDIBBitmap(director->rootCanvas(), file.c_str()) == nullptr;
        testing::internal::GetCapturedStdout();
        return refused;
    };
    constexpr std::uintmax_t moreThanThereIsMemory = 1ull << 40;
    for (const char* start : {"", "P7", "BM"}) {
        folder.write("large", start);
        // The file grows by a hole that reads as zeros and hardly takes space on the disk. A
        // reader that wanted the whole file would run out of memory.
        std::filesystem::resize_file(file, moreThanThereIsMemory);
        EXPECT_TRUE(refusedByAll()) << start;
    }
    // A pipe cannot be made under a name that is still taken.
    std::filesystem::remove(file);
    ASSERT_EQ(mkfifo(file.c_str(), 0600), 0);
    // An ordinary open for reading would wait for a writer, and the test would hang.
    EXPECT_TRUE(refusedByAll()) << "a pipe into which nobody will ever write";

    folder.write("picture", "P6 1 1 255 abc");
    std::filesystem::resize_file(folder.path() + "/picture", moreThanThereIsMemory);
    EXPECT_EQ(director->image("picture", 0)->width(), 1u);
}

// The relative folder makes the search return a relative name that already contains the folder.
// That name has to work as it stands and has to be the name of the picture. Each result is copied
// into a string before the search runs again.
TEST_F(BitmapFileTest, TheResultOfASearchNamesAPicture)
{
    folder.write("picture.xpm", kXpm);
    folder.write("picture.ppm", "P3 1 1 255 1 2 3 ");
    director->setPath((std::filesystem::relative(folder.path()).string() + ":.").c_str());
    const std::string bitmap = director->findInPath("picture.xpm");
    EXPECT_EQ(director->readBitmap(director->rootCanvas(), director->findInPath("picture.xpm"))->name(), bitmap);
    const std::string image = director->findInPath("picture.ppm");
    EXPECT_EQ(director->image(director->findInPath("picture.ppm"), 0)->name(), image);
}

TEST_F(BitmapFileTest, WhatIsSavedIsReadAgain)
{
    ZenBitmap drawn(director->rootCanvas(), 20, 10, 24);
    ZenMakeUp* makeUp = director->makeUpForeground(director->defaultMakeUp(), director->color("#123456", 0));
    drawn.rectangle(director->defaultMakeUp(), {0, 0, 20, 10}, 1, nullptr);
    drawn.rectangle(makeUp, {3, 2, 5, 5}, 1, nullptr);
    const std::string file = folder.path() + "/saved.xpm";
    EXPECT_EQ(ZenSaveXPM2Bitmap(&drawn, file.c_str()), 1u);
    // The colours are numbered as they are met from the top left, so black gets the space. Each
    // channel is written with four digits by doubling its byte: 12 becomes 1212.
    EXPECT_TRUE(folder.read("saved.xpm").starts_with("! XPM2  \n20 10 2 1\n  c #000000000000\n. c #121234345656\n"));
    EXPECT_EQ(hex(director->readBitmap(director->rootCanvas(), "saved.xpm")), hex(&drawn));
    // This device can be opened, but each write to it fails as on a full disk.
    EXPECT_EQ(ZenSaveXPM2Bitmap(&drawn, "/dev/full"), 0u);

    ZenBitmap colourful(director->rootCanvas(), 89, 89, 24); // each row begins with a colour of its own
    for (int i = 0; i < 89; ++i) {
        // Red grows by one step of 255 with each row, so no two rows share a colour.
        ZenMakeUp* const shade =
            director->makeUpForeground(makeUp, director->color(static_cast<float>(i) / 255, 0.2f, 0, 0));
        colourful.rectangle(shade, {0, i, 89, 1}, 1, nullptr);
    }
    ZenSaveXPM2Bitmap(&colourful, (folder.path() + "/colourful.xpm").c_str());
    EXPECT_EQ(hex(director->readBitmap(director->rootCanvas(), "colourful.xpm")), hex(&colourful));
}

} // namespace
