/*
 * Checks how text is drawn by comparing pictures: a canvas becomes a string with one character for
 * each pixel, and two ways of drawing the same text must give equal strings. Sizes are taken from
 * the default font instead of being written down. Since two blank pictures are equal too, several
 * tests also require that something differs or has ink.
 */
#include "drawing.h"

#include "display/x11/cursor_shapes.h"

#include <zen/font.h>

#include <support/folder.h>

#include <clocale>
#include <cstdlib>

namespace {

class TextTest : public DrawingTest {
protected:
    // The locale belongs to the whole process and would otherwise leak into later tests.
    ~TextTest() override { std::setlocale(LC_ALL, "C"); }

    // Returns the box around all pixels that have ink.
    static Zen2dRect ink(const ZenCanvas& canvas)
    {
        const std::string pixels = picture(canvas);
        Zen2dRect box;
        // Each row ends with a line break, so it takes width() + 1 characters. On a canvas 60
        // wide, character 701 is x = 30 in row 11, as 701 = 11 * 61 + 30.
        for (unsigned int i = 0, width = canvas.width() + 1; i < pixels.size(); ++i)
            if (pixels[i] != '.' && pixels[i] != '\n')
                box.extendBy(Zen2dRect(i % width, i / width, 1, 1));
        return box;
    }

    std::string drawn(const char* text, ZenPosition position = ZenLeft, int x = 0, int mnemonic = -1)
    {
        const auto canvas = black(60, 24);
        canvas->string(paint("red"), {x, 15}, text, 0, position, mnemonic, nullptr);
        return picture(*canvas);
    }
};

} // namespace

TEST_F(TextTest, AccentedLettersShowInEveryLocale)
{
    const test::Folder folder; // for a locale with letters that the default font lacks, which few machines have
    const std::string own = folder.path() + "/de_DE@euro";
    ASSERT_EQ(std::system(("localedef -i de_DE -f ISO-8859-15 " + own).c_str()), 0);
    // Lets setlocale find the locale that was just compiled into the folder.
    setenv("LOCPATH", folder.path().c_str(), 1);
    const std::string expected = drawn("\xe9t\xe9");
    for (const char* locale : {"C", "C.UTF-8", "de_DE@euro"}) {
        SCOPED_TRACE(locale);
        ASSERT_TRUE(std::setlocale(LC_ALL, locale));
        // Each locale gets a new start(), because the expected picture was drawn before the locale
        // changed.
        start();
        EXPECT_EQ(drawn("\xe9t\xe9"), expected);
        EXPECT_NE(drawn("t"), expected);
        const ZenRasterFont* const font = director->defaultFont(); // Courier
        EXPECT_EQ(font->bbox("\xe9t\xe9", 0, 0).w, 3 * font->bbox("t", 0, 0).w);
    }
    unsetenv("LOCPATH");
}

TEST_F(TextTest, ThePointIsAnEndOrTheMiddle)
{
    const int width = director->defaultFont()->bbox("words", 0, 0).w;
    const std::string expected = drawn("words", ZenLeft, 4);
    EXPECT_EQ(drawn("words", ZenRight, 4 + width), expected);
    EXPECT_EQ(drawn("words", ZenCentre, 4 + width / 2), expected);
    EXPECT_NE(drawn("words", ZenLeft, 5), expected);
}

TEST_F(TextTest, OfAVeryLongLineBothEndsCanBeShown)
{
    const int letter = director->defaultFont()->bbox("i", 0, 0).w;
    for (const int length : {10'000, 1'000'000}) {
        SCOPED_TRACE(length);
        const std::string text(length, 'i');
        const auto end = black(60, 24);
        // Puts the last two letters at x = 0. With a letter 6 wide and 10,000 of them the text
        // starts at -59,988, which the 16-bit coordinates of the X protocol cannot hold.
        end->string(paint("red"), {(2 - length) * letter, 15}, text.c_str(), 0, ZenLeft, -1, nullptr);
        EXPECT_EQ(picture(*end), drawn("ii"));
        EXPECT_EQ(drawn(text.c_str()), drawn(text.substr(0, 60).c_str()));
    }
}

TEST_F(TextTest, TheMnemonicIsUnderlined)
{
    const auto marked = black(60, 24);
    // The text is blank, so the underline is the only ink. Mnemonics count from 1: the third
    // letter starts two letters after x = 10. Numbers 0 and 6 match no letter of a five-letter
    // word.
    marked->string(paint("red"), {10, 10}, "     ", 0, ZenLeft, 3, nullptr);
    const int letter = director->defaultFont()->bbox(" ", 1, 0).w;
    ASSERT_GT(director->defaultFont()->extents().bottom(), 2);
    EXPECT_EQ(ink(*marked), Zen2dRect(10 + 2 * letter, 11, letter + 1, 3));

    EXPECT_EQ(drawn("words", ZenLeft, 0, 6), drawn("words"));
    EXPECT_EQ(drawn("words", ZenLeft, 0, 0), drawn("words"));
}

TEST_F(TextTest, TextIsTurnedThroughAMatrix)
{
    const ZenRasterFont* font = director->defaultFont();
    const Zen2dRect extent = font->bbox("Tip", 0, 0);
    const auto upright = black(60, 60), turned = black(60, 60);
    upright->string(paint("red"), {0, -extent.y}, "Tip", 0, ZenLeft, -1, nullptr);
    turned->string(paint("red"), Zen2dMatrix(0, -1, 1, 0, 60, 0), "Tip", 0, nullptr);

    const std::string before = picture(*upright), after = picture(*turned);
    std::string expected = after;
    for (int y = 0; y < 60; ++y)
        for (int x = 0; x < 60; ++x)
            expected[x * 61 + 59 - y] = before[y * 61 + x];
    EXPECT_EQ(after, expected);
    EXPECT_GT(ink(*upright).w, 10u);
}

TEST_F(TextTest, TurnedTextMayBeLongerThanAnyWindow)
{
    const auto turned = [this](int length) {
        const auto canvas = black(60, 60);
        canvas->string(paint("red"), Zen2dMatrix({5, 5}, 30), std::string(length, 'x').c_str(), 0, nullptr);
        return picture(*canvas);
    };
    testing::internal::CaptureStdout();
    EXPECT_EQ(turned(6000), turned(20));
    EXPECT_EQ(turned(65536), turned(20)); // no bitmap can be so wide
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "") << "errors of the X server";
}

TEST(CursorShape, IsTheGlyphOfItsName)
{
    // These are the glyph numbers of the standard X cursor font; an unknown name gives -1.
    EXPECT_EQ(CursorShape("x_cursor"), 0);
    EXPECT_EQ(CursorShape("xterm"), 152);
    EXPECT_EQ(CursorShape("default"), CursorShape("left_ptr"));
    EXPECT_EQ(CursorShape("left_ptr"), 68);
    EXPECT_EQ(CursorShape("Arrow"), -1);
}
