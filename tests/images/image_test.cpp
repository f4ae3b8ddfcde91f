/*
 * Reads, writes and scales images and checks their bytes, which are kept with the bottom row
 * first. The read method stores a string as a file in a temporary folder, loads it through the
 * director and hands back the printed messages; pixelsOf copies the result into numbers that can
 * be compared. The tests on saving go the other way, from pixels in memory to a file, and then
 * look at the file or load it again. Textures are checked for sharing and for their matrix.
 */
#include "display/fixture.h"

#include <support/folder.h>

#include <zen/bitmap_file.h>

#include <gmock/gmock.h>

#include <filesystem>
#include <numeric>

using testing::ElementsAre;
using testing::ElementsAreArray;

namespace {

class ImageTest : public DisplayTest {
protected:
    ImageTest() { director->prependToPath(folder.path().c_str()); }

    // The type of an image is also its number of bytes for each pixel, from 1 to 4, and so gives
    // the length of the data. The numbers are widened to int so that a failure prints them as
    // numbers and not as characters.
    std::vector<int> pixelsOf(const ZenImage* image) const
    {
        return {image->pixels(), image->pixels() + image->width() * image->height() * image->type()};
    }

    // Reads a picture file with these contents, and notes what the library prints.
    const ZenImage* read(const std::string& contents, std::string* said = nullptr)
    {
        // A new name for each call keeps an image loaded before from being returned again.
        const std::string name = "picture" + std::to_string(++m_count);
        folder.write(name, contents);
        // The output is captured even if the caller does not ask for it, which keeps the expected
        // messages out of the test log.
        testing::internal::CaptureStdout();
        const ZenImage* image = director->image(name.c_str(), 0);
        const std::string output = testing::internal::GetCapturedStdout();
        if (said)
            *said = output;
        return image;
    }

    test::Folder folder;

private:
    int m_count = 0;
};

// The digits in the comments of the grey pictures must not be taken for sizes, not even two
// million of them.
TEST_F(ImageTest, PicturesOfEveryFormatAreRead)
{
    // In the bit formats a 1 becomes 255. The grey formats P2 and P5 yield colour images with each
    // value three times. In the last case the maximum is 1, and the value 1 becomes 128, not 255.
    // A byte missing at the end counts as 0.
    const struct {
        const char* what;
        std::string contents;
        ZenImageType type;
        std::vector<int> pixels; // begins with the bottom row
    } pictures[] = {
        {"bits as text, the top row first", "P1 2 2 1 0 0 1 ", ZenLuminance, {0, 255, 255, 0}},
        {"the bottom row first", "V1 2 2 1 0 0 1 ", ZenLuminance, {255, 0, 0, 255}},
        {"grey", "P2\n# a comment 7\n2 1\n255\n0 255\n", ZenColorImage, {0, 0, 0, 255, 255, 255}},
        {"a long comment", "P2\n#" + std::string(2 << 20, '7') + "\n1 1\n255\n0\n", ZenColorImage, {0, 0, 0}},
        {"colours", "P3 1 2 255 1 2 3 4 5 6\n", ZenColorImage, {4, 5, 6, 1, 2, 3}},
        {"bits of ten columns",
         std::string("P4 10 1\n\xA0\x40", 10),
         ZenLuminance,
         {255, 0, 255, 0, 0, 0, 0, 0, 0, 255}},
        {"grey bytes, one missing", "P5 3 1 255\n\x05\x06", ZenColorImage, {5, 5, 5, 6, 6, 6, 0, 0, 0}},
        {"colour bytes", "P6 1 1 255\n\x01\x02\x03", ZenColorImage, {1, 2, 3}},
        {"luminance and alpha", "V2 1 1 1 0 ", ZenLuminanceAlpha, {255, 0}},
        {"the same in bits", "V5 2 1\n\x60", ZenLuminanceAlpha, {0, 255, 255, 0}},
        {"with alpha", "V7 1 1 255 9 8 7 6 ", ZenColorAlpha, {9, 8, 7, 6}},
        {"few shades", "P2 1 1 1 1 ", ZenColorImage, {128, 128, 128}},
    };
    for (const auto& picture : pictures) {
        const ZenImage* image = read(picture.contents);
        EXPECT_EQ(image->type(), picture.type) << picture.what;
        EXPECT_THAT(pixelsOf(image), ElementsAreArray(picture.pixels)) << picture.what;
    }
}

TEST_F(ImageTest, DamagedPicturesAreRefusedOrFilledWithBlack)
{
    // A refused picture is replaced by the default image, while wrong values only cause a message.
    // The sides 4294967296 and 4294967297 have a product that wraps to 4294967296 in 64 bits, so
    // checking the product alone is not enough. The greatest maximum is there because one more
    // would wrap to 0 in 32 bits.
    const struct {
        const char* what;
        std::string contents, message;
        bool refused;
    } pictures[] = {
        {"empty", "", "ZenDirector::image : Unknown bitmap format. (1)\n", true},
        {"another format", "GIF89a", "ZenDirector::image : Unknown bitmap format. (1)\n", true},
        {"no such portable format", "P7 1 1 1 1 ", "ZenDirector::image : Unknown bitmap format. (2)\n", true},
        {"no maximum", "P3 1 1", "ZenDirector::image : bad format.\n", true},
        {"no height", "P1 7 0 ", "ZenDirector::image : bad format.\n", true},
        {"more pixels than there can be", "P6 4294967295 4294967295 255\n", "ZenDirector::image : bad format.\n", true},
        {"a product that wraps", "P6 4294967296 4294967297 255\n", "ZenDirector::image : bad format.\n", true},
        {"a few bytes for millions of pixels", "P6 8000 8000 255 x", "ZenDirector::image : bad format.\n", true},
        {"an endless number", "P1 " + std::string(5000, '9') + " 1 1 ", "ZenDirector::image : bad format.\n", true},
        {"a value too large", "P2 2 1 9 5 10 ", "ZenDirector::image : bad values.\n", false},
        {"nothing behind the last number", "P3 1 1 255 1 2 3", "ZenDirector::image : bad value.\n", false},
        {"the greatest maximum", "P2 1 1 4294967295 7 ", "", false},
    };
    for (const auto& picture : pictures) {
        std::string said;
        const ZenImage* image = read(picture.contents, &said);
        EXPECT_EQ(said, picture.message) << picture.what;
        // Comparing the pointer is enough, since a refusal yields the very object that
        // defaultImage returns.
        EXPECT_EQ(image == director->defaultImage(), picture.refused) << picture.what;
    }
}

TEST_F(ImageTest, EveryTypeSurvivesItsOwnFormat)
{
    // The loop needs the four types to be consecutive numbers, and also uses them as bytes for
    // each pixel.
    for (int type = ZenLuminance; type <= ZenColorAlpha; ++type) {
        for (const unsigned long raw : {0ul, 1ul}) {
            // Eleven columns are no multiple of eight, so rows packed as bits end within a byte.
            std::vector<unsigned char> pixels(11 * 3 * static_cast<std::size_t>(type));
            // Starting at 100, the values reach 231 at most and do not repeat, so a swapped byte
            // is noticed.
            std::iota(pixels.begin(), pixels.end(), static_cast<unsigned char>(100));
            if (type <= ZenLuminanceAlpha) // these types are tested with black and white alone
                for (unsigned char& pixel : pixels)
                    pixel = pixel % 3 ? 255 : 0;
            const ZenImage* image = director->image(ZenImageType(type), 11, 3, pixels.data(), "drawn", 0);
            const std::string name = "saved" + std::to_string(type) + std::to_string(raw);
            // With 0 as the last argument the file keeps the type of the image, including alpha;
            // raw chooses between numbers as text and bytes.
            ASSERT_EQ(director->writeImage((folder.path() + "/" + name).c_str(), image, raw, 0), 1u);
            const ZenImage* again = director->image(name.c_str(), 0);
            EXPECT_EQ(again->type(), type);
            EXPECT_THAT(pixelsOf(again), ElementsAreArray(pixels)) << "type " << type << " raw " << raw;
        }
    }
}

TEST_F(ImageTest, ALargePictureComesBackWhole)
{
    std::vector<unsigned char> pixels(200 * 150 * 3); // takes more text than the library writes at once
    // The values start again at 0 after 255. A row has 600 bytes, so each row starts 88 further on
    // than the last, and neighbouring rows differ.
    std::iota(pixels.begin(), pixels.end(), static_cast<unsigned char>(0));
    const ZenImage* image = director->image(ZenColorImage, 200, 150, pixels.data(), "drawn", 0);
    ASSERT_EQ(director->writeImage((folder.path() + "/large").c_str(), image, 0, 0), 1u);
    EXPECT_THAT(pixelsOf(director->image("large", 0)), ElementsAreArray(pixels));
}

// The final 1 asks for a portable format: luminance becomes P1, and colours with alpha become P6
// without the two 9s. The grey rows are stored bottom first but written top first, which is why 0
// 255 / 255 0 in memory appears as 1 0 / 0 1.
TEST_F(ImageTest, PortableFilesAreWhatOthersExpect)
{
    const unsigned char grey[] = {0, 255, 255, 0}, colors[] = {1, 2, 3, 9, 4, 5, 6, 9};
    const std::string file = folder.path() + "/out";
    director->writeImage(file.c_str(), director->image(ZenLuminance, 2, 2, grey, nullptr, 0), 0, 1);
    EXPECT_EQ(folder.read("out"), "P1\n# Generated by QuendorZentor\n2 2\n1 0 0 1 \n");
    director->writeImage(file.c_str(), director->image(ZenColorAlpha, 2, 1, colors, nullptr, 0), 1, 1);
    EXPECT_EQ(folder.read("out"), "P6\n# Generated by QuendorZentor\n2 1\n255\n\x01\x02\x03\x04\x05\x06\n");
}

// Both opening the device and handing over the first text may succeed, so the result has to depend
// on whether the writing worked.
TEST_F(ImageTest, AFullDiskIsNoSuccess)
{
    std::vector<unsigned char> pixels(100000);
    EXPECT_EQ(
        director->writeImage("/dev/full", director->image(ZenLuminance, 1000, 100, pixels.data(), nullptr, 0), 0, 0),
        0u);
}

// Needs no display, since the scaling works on plain arrays.
TEST(Scaling, PicturesKeepTheirLook)
{
    // Half size takes the mean: 101 / 4 gives 25. The large area adds up 2 to the power of 25
    // ones, more than a float can count in single steps. For 3 to 4 columns the places are 0,
    // 0.75, 1.5 and 2.25; the first three are blended to 0, 75 and 150, and the last has no
    // neighbour and stays 200. Growing by a whole factor repeats pixels instead.
    const struct {
        const char* what;
        unsigned long width, height;
        std::vector<unsigned char> from;
        unsigned long toWidth, toHeight;
        std::vector<unsigned char> to;
    } cases[] = {
        {"the same size", 2, 2, {10, 20, 30, 41}, 2, 2, {10, 20, 30, 41}},
        {"half", 2, 2, {10, 20, 30, 41}, 1, 1, {25}},
        {"a large dark area", 8192, 4096, std::vector<unsigned char>(8192 * 4096, 1), 1, 1, {1}},
        {"nothing behind the end", 57, 1, std::vector<unsigned char>(57, 9), 7, 1, std::vector<unsigned char>(7, 9)},
        {"larger in one direction", 1, 2, {10, 20}, 1, 4, {10, 10, 20, 20}},
        {"blended", 3, 1, {0, 100, 200}, 4, 2, {0, 75, 150, 200, 0, 75, 150, 200}},
        {"twice as large", 2, 1, {0, 100}, 4, 2, {0, 0, 100, 100, 0, 0, 100, 100}},
    };
    for (const auto& c : cases) {
        // The target gets its size from the expected result, so toWidth times toHeight must match
        // the length of that list.
        std::vector<unsigned char> to(c.to.size());
        ZenScaleImage(ZenLuminance, c.width, c.height, c.from.data(), c.toWidth, c.toHeight, to.data());
        EXPECT_EQ(to, c.to) << c.what;
    }
}

// The sides 100 and 60 become 128 and 64. Halving 128 down to 1 takes seven steps, so the files
// are numbered 0 to 7; the shorter side stays at 1 once it gets there. For 5 by 6 the sides are 4
// and 8, as 6 lies in the middle and goes up.
TEST_F(ImageTest, MipmapsGoDownToOnePixel)
{
    std::vector<unsigned char> pixels(100 * 60 * 3, 7);
    ZenWriteMipmapsPPM(director->image(ZenColorImage, 100, 60, pixels.data(), nullptr, 0),
                       (folder.path() + "/tex").c_str());
    EXPECT_TRUE(folder.read("tex0.ppm").starts_with("P3\n128 64\n255\n7 7 7"));
    EXPECT_EQ(folder.read("tex7.ppm"), "P3\n1 1\n255\n7 7 7 \n\n");
    EXPECT_FALSE(folder.has("tex8.ppm"));
    ZenWriteMipmapsPPM(director->image(ZenColorImage, 5, 6, pixels.data(), nullptr, 0), (folder.path() + "/s").c_str());
    EXPECT_TRUE(folder.read("s0.ppm").starts_with("P3\n4 8\n")) << "the nearest powers of two";
}

TEST_F(ImageTest, AMipmapThatCannotBeWrittenIsNoSuccess)
{
    const unsigned char pixels[2 * 2 * 3] = {};
    const ZenImage* image = director->image(ZenColorImage, 2, 2, pixels, nullptr, 0);
    const std::string name = folder.path() + "/tex";
    // The first call shows that the name works, so the failure that follows comes from the
    // replaced file alone.
    EXPECT_EQ(ZenWriteMipmapsPPM(image, name.c_str()), 1u);
    std::filesystem::remove(name + "0.ppm");
    // Only the largest picture goes to the full device. The smaller one can still be written, but
    // the result has to be 0 all the same.
    std::filesystem::create_symlink("/dev/full", name + "0.ppm");
    EXPECT_EQ(ZenWriteMipmapsPPM(image, name.c_str()), 0u);
    EXPECT_EQ(ZenWriteMipmapsPPM(image, "/no/such/folder/tex"), 0u);
    EXPECT_EQ(ZenWriteMipmapsPPM(image, nullptr), 0u);
}

TEST_F(ImageTest, EqualTexturesAreOneAndKeepTheirImage)
{
    ZenTexture* texture = director->defaultTexture();
    ZenTexture* turned = director->textureRotation(texture, 90);
    turned->use();
    EXPECT_NE(turned, texture);
    // An angle this close to 90 has to find the existing texture instead of making another.
    EXPECT_EQ(director->textureRotation(texture, 90.0000001), turned);
    EXPECT_EQ(director->textureIdentity(turned), director->textureIdentity(texture));
    // The identity texture holds the image too, but counts as one more only if it is not the
    // default texture itself.
    EXPECT_EQ(director->defaultImage()->uses(), 3 + (director->textureIdentity(turned) != texture));

    ZenTexture* centred = director->textureCenter(turned, 0.5f, 0.5f);
    // Seen from the centre, the point is at (-0.25, -0.5). A quarter turn takes it to (0.5,
    // -0.25), which is (1, 0.25) after moving back.
    Zen3dPoint corner(0.25f, 0, 0);
    centred->matrix().apply(corner);
    EXPECT_NEAR(corner.x, 1, 1e-6);
    EXPECT_NEAR(corner.y, 0.25, 1e-6);
}

} // namespace
