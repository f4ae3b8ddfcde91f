/*
 * Checks bitmaps as stores of pixels: how locks end their life, how a mask is attached, how raw
 * bytes go in and come out, and how colours are held. Bytes written with setBits are read back
 * through values() as numbers or through picture() as one letter per pixel. Reports go to standard
 * output, so the tests capture it around the call in question.
 */
#include "drawing.h"

#include "display/state.h"

#include <zen/view.h>

#include <algorithm>
#include <array>
#include <cstdlib>

namespace {

using BitmapTest = DrawingTest;

// Gives the pixel values row after row, with a space behind each and no mark between rows. A
// bitmap that cannot be read gives an empty string.
std::string values(const ZenBitmap& bitmap)
{
    const ZenPixels pixels(bitmap, Zen2dRect(0, 0, bitmap.width(), bitmap.height()));
    std::string text;
    for (unsigned int y = 0; pixels && y < bitmap.height(); ++y)
        for (unsigned int x = 0; x < bitmap.width(); ++x)
            text += std::to_string(pixels.value(x, y)) + " ";
    return text;
}

} // namespace

TEST_F(BitmapTest, TheLastUnlockDeletesIt)
{
    // Looks up the address alone, so it can also be asked about a bitmap that is already deleted.
    const auto isListed = [this](const ZenBitmap* bitmap) { return director->state().bitmaps.contains(bitmap); };
    auto* mask = new ZenBitmap(director->rootCanvas(), 2, 2, 1);
    auto* bitmap = new ZenBitmap(director->rootCanvas(), 2, 2, director->depth());
    bitmap->lock();
    bitmap->setMask(mask);
    bitmap->lock();
    // Locks are shared with the mask: one lock before setMask and one after it make two on the
    // mask, and the next unLock takes one back.
    EXPECT_EQ(mask->locks(), 2u);
    bitmap->unLock();
    EXPECT_TRUE(isListed(bitmap));
    EXPECT_EQ(mask->locks(), 1u);
    bitmap->unLock();
    EXPECT_FALSE(isListed(bitmap));
    // The mask outlives its bitmap here and goes only with an unLock of its own.
    EXPECT_TRUE(isListed(mask));
    mask->unLock();
    EXPECT_FALSE(isListed(mask));
}

TEST_F(BitmapTest, AMaskIsSetOnce)
{
    ZenBitmap bitmap(director->rootCanvas(), 2, 2, director->depth());
    ZenBitmap first(director->rootCanvas(), 2, 2, 1), second(director->rootCanvas(), 2, 2, 1);
    testing::internal::CaptureStdout();
    // Naming the bitmap itself is ignored without a report and does not count as the one mask, so
    // first can still be set.
    bitmap.setMask(&bitmap);
    bitmap.setMask(&first);
    bitmap.setMask(&first);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "");
    testing::internal::CaptureStdout();
    bitmap.setMask(&second);
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "ZenBitmap::setMask : Can't initialize transparent mask twice. \n");
    EXPECT_EQ(bitmap.mask(), &first);
}

TEST_F(BitmapTest, TakesBitsInEitherOrder)
{
    // Ten pixels need two bytes a row. Highest bit first, 0xa0 0x40 reads as 10100000 01, and the
    // last six bits are padding.
    const std::array<unsigned char, 4> rows = {0xa0, 0x40, 0x80, 0x00};
    ZenBitmap bitmap(director->rootCanvas(), 10, 2, 1);
    bitmap.setBits(Zen2dRect(0, 0, 10, 2), rows.data(), rows.size(), 8, 0);
    EXPECT_EQ(values(bitmap), "1 0 1 0 0 0 0 0 0 1 1 0 0 0 0 0 0 0 0 0 ");
    // Lowest bit first, 0xa0 gives 00000101, and the set bit of 0x40 falls on x = 14, beyond the
    // width.
    bitmap.setBits(Zen2dRect(0, 0, 10, 2), rows.data(), rows.size(), 16, 1);
    EXPECT_EQ(values(bitmap), "0 0 0 0 0 1 0 1 0 0 0 0 0 0 0 0 0 1 0 0 ");
}

TEST_F(BitmapTest, TakesPixelsWithTheHighestByteFirst)
{
    // Four pixels of four bytes, an unused one and then red, green and blue. Despite the name they
    // are red, green, blue and white.
    const std::array<unsigned char, 16> red = {0, 0xff, 0, 0, 0, 0, 0xff, 0, 0, 0, 0, 0xff, 0, 0xff, 0xff, 0xff};
    const auto bitmap = black(3, 2);
    bitmap->setBits(Zen2dRect(1, 0, 2, 2), red.data(), red.size(), 32, 0);
    EXPECT_EQ(picture(*bitmap), rows({".rg", ".bw"}));

    testing::internal::CaptureStdout();
    bitmap->setBits(Zen2dRect(0, 0, 3, 2), red.data(), red.size(), 32, 0);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "ZenBitmap::setBits : 16 bytes do not make 3 x 2 pixels.\n");
    bitmap->setBits(Zen2dRect(0, 0, 3, 0), red.data(), red.size(), 32, 0);
    EXPECT_EQ(picture(*bitmap), rows({".rg", ".bw"}));
}

TEST_F(BitmapTest, GivesItsBitsOnlyForWhatItHas)
{
    const auto bitmap = black(4, 4);
    bitmap->rectangle(paint("white"), Zen2dRect(0, 0, 4, 4), 1, nullptr);
    unsigned long size = 0;
    unsigned char* bits = bitmap->getBits(size, Zen2dRect(1, 1, 2, 3));
    ASSERT_TRUE(bits);
    ASSERT_EQ(size, 2u * 3 * 4);
    EXPECT_GE(std::count(bits, bits + 4, 255), 3) << "white, with a byte that nobody uses";
    std::free(bits);

    for (const Zen2dRect& outside : {Zen2dRect(-1, 0, 2, 2), Zen2dRect(3, 0, 2, 2), Zen2dRect(0, 0, 0, 0)}) {
        // A value other than 0 shows that a refused call resets the size too.
        size = 1;
        EXPECT_FALSE(bitmap->getBits(size, outside));
        EXPECT_EQ(size, 0u);
    }
}

TEST_F(BitmapTest, AHiddenWindowHasNoPixels)
{
    ZenView view(director.get(), Zen2dRect(0, 0, 10, 10), "hidden", ZenOverrideRedirect, 0);
    testing::internal::CaptureStdout();
    EXPECT_FALSE(ZenPixels(view, Zen2dRect(0, 0, 10, 10)));
    const auto canvas = black(2, 1);
    canvas->bitblit(paint("red"), Zen2dMatrix(2, 2), &view, 0, nullptr);
    EXPECT_EQ(picture(*canvas), rows({".."}));
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "");
}

TEST_F(BitmapTest, KeepsTheColoursThatItUses)
{
    ZenColor* color = director->color(0.25f, 0.5f, 0.75f, 0);
    const long uses = color->uses();
    {
        ZenBitmap bitmap(director->rootCanvas(), 1, 1, director->depth());
        // One use belongs to the test and one to the bitmap, which gives its own back when it is
        // destroyed.
        color->use();
        bitmap.useColor(color);
        EXPECT_EQ(color->uses(), uses + 2);
    }
    EXPECT_EQ(color->uses(), uses + 1);
    color->release();
}

TEST_F(BitmapTest, ColoursAreReadFromAColormap)
{
    start(8);
    const auto bitmap = black(3, 1);
    bitmap->points(paint("red"), 1, std::array{Zen2dPoint(1, 0)}.data(), nullptr);
    bitmap->points(paint("cyan"), 1, std::array{Zen2dPoint(2, 0)}.data(), nullptr);
    EXPECT_EQ(picture(*bitmap), rows({".rc"}));
}
