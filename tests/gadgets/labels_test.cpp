/*
 * Checks where labels put their lines of text and their bitmaps. Most tests draw on a canvas that
 * shows nothing and only notes the point, alignment and mnemonic of what reaches it, and they
 * compare these notes with places computed from the rectangle and the measures of the default
 * font. Where clipping matters, the text goes to real canvases instead, and their pictures are
 * compared as strings. The last test cuts texts into lines and needs no canvas.
 */
#include "display/drawing.h"

#include <zen/font.h>
#include <zen/relief.h>

#include <gmock/gmock.h>

#include <ostream>

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Text {
    std::string text;
    Zen2dPoint point;
    ZenPosition alignment;
    int mnemonic;

    // ElementsAre and EXPECT_EQ compare with this, so a line matches only if its text, point,
    // alignment and mnemonic are all equal.
    bool operator==(const Text&) const = default;
};

// The test library finds this by the type of its argument and prints both sides of a failed
// comparison with it. It has to stay in the namespace of Text to be found.
std::ostream& operator<<(std::ostream& out, const Text& text)
{
    return out << '"' << text.text << "\" at " << text.point.x << ", " << text.point.y << ", aligned " << text.alignment
               << ", mnemonic " << text.mnemonic;
}

// Remembers the texts and bitmaps that are drawn on it.
class Page : public ZenCanvas {
public:
    explicit Page(ZenDirector* director) : ZenCanvas(director, 300, 300, nullptr) {}

    // The text is taken by its length, because a line cut out of a longer text need not end with a
    // zero.
    void string(const ZenMakeUp*, const Zen2dPoint& point, const char* text, int length, ZenPosition alignment,
                int mnemonic, const Zen2dMatrix*) const override
    {
        texts.push_back({std::string(text, length), point, alignment, mnemonic});
    }
    // Keeps only the target point. Since this override would hide the other overloads of the base
    // class, the using declarations below bring them back.
    void bitblit(const ZenMakeUp*, const ZenCanvas*, const Zen2dRect&, const Zen2dPoint& point, unsigned long,
                 const Zen2dMatrix*) const override
    {
        bitmaps.push_back(point);
    }
    using ZenCanvas::bitblit;
    using ZenCanvas::string;

    // The overridden methods are const, so these lists can grow only because they are mutable.
    mutable std::vector<Text> texts;
    mutable std::vector<Zen2dPoint> bitmaps;
};

class LabelsTest : public DrawingTest {
protected:
    long width(const char* text) const { return director->defaultFont()->bbox(text, 0, 0).w; }

    // Draws on a fresh page and returns its notes. A length of 0 means the whole text: "word"
    // arrives complete with 0, but as "wor" with 3.
    std::vector<Text> write(const Zen2dRect& rect, const char* text, ZenPosition alignment, unsigned long mnemonics = 0,
                            int length = 0)
    {
        Page page(director.get());
        page.clipString(director->defaultMakeUp(), rect, text, length, alignment, mnemonics, nullptr);
        return page.texts;
    }

    // Builds the expected entry. x is the left edge, the middle or the right edge of the text,
    // depending on the alignment, and y is the baseline. A mnemonic of -1 means that no letter is
    // underlined.
    Text line(std::string text, long x, long y, ZenPosition alignment, int mnemonic = -1) const
    {
        return {std::move(text), Zen2dPoint(int(x), int(y)), alignment, mnemonic};
    }

    // The comma operator calls bbox first and drops its result, so that the extents are read after
    // a measurement. The descent is declared later and is therefore initialised later, which puts
    // it after the measurement too.
    const int height = int((director->defaultFont()->bbox("", 0, 0), director->defaultFont()->extents().h));
    const int descent = director->defaultFont()->extents().bottom();
};

} // namespace

TEST_F(LabelsTest, ALineStandsAtItsSideOfTheRectangle)
{
    const Zen2dRect rect(10, 20, 200, 60);
    // The line is centred in the height, and the baseline lies above its lower edge by the
    // descent. With a height of 14 and a descent of 3 this is 20 + 37 - 3 = 54.
    const int baseline = 20 + (60 + height) / 2 - descent;
    EXPECT_THAT(write(rect, "word", ZenLeft), ElementsAre(line("word", 10, baseline, ZenLeft)));
    EXPECT_THAT(write(rect, "word", ZenRight), ElementsAre(line("word", 210, baseline, ZenRight)));
    EXPECT_THAT(write(rect, "word", ZenCentre), ElementsAre(line("word", 110, baseline, ZenCentre)));
    // The position with the value 5 has to reach the canvas as ZenCentre, at the middle of the
    // rectangle.
    EXPECT_THAT(write(rect, "word", ZenPosition(5)), ElementsAre(line("word", 110, baseline, ZenCentre)));
    EXPECT_THAT(write(rect, "word", ZenLeft, 0, 3), ElementsAre(line("wor", 10, baseline, ZenLeft)));
    // A rectangle without height must not even lead to a call of string().
    EXPECT_THAT(write({10, 20, 200, 0}, "word", ZenLeft), IsEmpty());
}

TEST_F(LabelsTest, SeveralLinesStandBelowEachOther)
{
    // The three lines are centred as one block, and the first baseline is one line below its top.
    // With a height of 14 and a descent of 3 it is 20 + 24 + 14 - 3 = 55. The empty second line is
    // not drawn but keeps its room, so the third stands two heights lower, at 83.
    const int baseline = 20 + (90 - 3 * height) / 2 + height - descent;
    EXPECT_THAT(write({10, 20, 200, 90}, "one\n\nthree", ZenRight),
                ElementsAre(line("one", 210, baseline, ZenRight), line("three", 210, baseline + 2 * height, ZenRight)));

    // A text that does not fit begins at the top left.
    const int top = 20 + height - descent;
    // The widest line starts at the left edge, 10, although it is centred. Its middle is therefore
    // half its width further on, and the short line is centred on the same middle.
    const long middle = 10 + width("a long line") / 2;
    EXPECT_THAT(write({10, 20, 5, 5}, "a long line\nb", ZenCentre),
                ElementsAre(line("a long line", middle, top, ZenCentre), line("b", middle, top + height, ZenCentre)));
}

TEST_F(LabelsTest, ANewlineAtTheEndBeginsNoLine)
{
    const Zen2dRect rect(0, 0, 200, 60);
    EXPECT_THAT(write(rect, "word\n", ZenLeft), write(rect, "word", ZenLeft));
    EXPECT_THAT(write(rect, "two\nlines\n", ZenLeft), write(rect, "two\nlines", ZenLeft));
    EXPECT_THAT(write(rect, "\n", ZenLeft), IsEmpty());
}

TEST_F(LabelsTest, AMarkedLetterIsUnderlinedInEachLine)
{
    const Zen2dRect rect(0, 0, 200, 60);
    // The marks are characters with the octal code 27. The first one in a line is removed and
    // gives the place of the letter behind it, counted from 1: in "Save as" the a is the sixth. A
    // second mark in the same line stays in the text.
    const std::vector<Text> lines = write(rect, "\27Save\nSave \27as\27", ZenLeft, 1);
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_EQ(lines[0].text, "Save");
    EXPECT_EQ(lines[0].mnemonic, 1);
    EXPECT_EQ(lines[1].text, "Save as\27");
    EXPECT_EQ(lines[1].mnemonic, 6);

    // Without mnemonics the mark is an ordinary character and stays where it is.
    const std::vector<Text> plain = write(rect, "\27Save", ZenLeft, 0);
    ASSERT_EQ(plain.size(), 1u);
    EXPECT_EQ(plain[0].text, "\27Save");
    EXPECT_EQ(plain[0].mnemonic, -1);
}

TEST_F(LabelsTest, NothingLeavesTheRectangle)
{
    const Zen2dRect rect(4, 3, 7, 6);
    const auto square = black(20, 20);
    square->rectangle(paint("green"), {0, 0, 20, 20}, 1, nullptr);
    const std::string blank = picture(*black(16, 12));

    for (const ZenPosition alignment : {ZenLeft, ZenCentre, ZenRight}) {
        const auto canvas = black(16, 12);
        canvas->clipString(paint("white"), rect, "MMMM\nMMMM", 0, alignment, 0, nullptr);
        canvas->clipString(paint("white"), rect, "MMMM", 0, alignment, 0, nullptr);
        // Something must have been drawn, or the comparison after the rectangle is blackened would
        // hold for an empty canvas as well.
        EXPECT_NE(picture(*canvas), blank);
        // Blackening the rectangle removes what was allowed. Whatever remains was drawn outside.
        canvas->rectangle(paint("black"), rect, 1, nullptr);
        EXPECT_EQ(picture(*canvas), blank) << "text aligned " << alignment;

        canvas->clipBitmap(paint("white"), rect, square.get(), alignment, 0, nullptr);
        // The square has one colour and is larger than the rectangle, so the rectangle must be
        // full whichever part of the square is shown.
        EXPECT_EQ(picture(*canvas, rect), picture(*square, {0, 0, 7, 6}));
        canvas->rectangle(paint("black"), rect, 1, nullptr);
        EXPECT_EQ(picture(*canvas), blank) << "bitmap aligned " << alignment;
    }
}

TEST_F(LabelsTest, TheClipIsRespectedAndKept)
{
    const Zen2dRegion clip(Zen2dRect(0, 0, 8, 12)), elsewhere(Zen2dRect(0, 0, 2, 2));
    // A clip can be set in two ways, and clipString has to leave both the clip and the prepared
    // state as it found them. Both rectangles have their middle at y = 6, so the text stands at
    // the same height in each.
    for (const bool prepared : {false, true})
        for (const Zen2dRect& rect :
             {Zen2dRect(4, 3, 7, 6), Zen2dRect(4, -14, 100, 40)}) { // too small, and large enough
            const auto canvas = black(16, 12);
            prepared ? canvas->prepare(&clip) : canvas->setClip(&clip);
            canvas->clipString(paint("white"), rect, "MMMM", 0, ZenLeft, 0, nullptr);
            ASSERT_TRUE(canvas->getClip());
            EXPECT_EQ(canvas->getClip()->box, clip.box);
            EXPECT_EQ(canvas->isPrepared(), prepared);
            // The clip ends at x = 8 while the text starts at 4, so the columns from 8 on must
            // stay black even if the rectangle reaches further.
            EXPECT_EQ(picture(*canvas, {8, 0, 8, 12}), picture(*black(8, 12)));
            EXPECT_NE(picture(*canvas), picture(*black(16, 12)));

            // This clip does not touch the rectangle of the next text. If the rectangle replaced
            // the clip instead of being cut by it, the green text would appear.
            canvas->setClip(&elsewhere);
            const std::string before = picture(*canvas);
            canvas->clipString(paint("green"), {4, 3, 7, 6}, "MMMM", 0, ZenLeft, 0, nullptr);
            EXPECT_EQ(picture(*canvas), before);
        }
}

TEST_F(LabelsTest, TextAndBitmapStandSideBySide)
{
    const int w = int(width("word")), h = height;
    const Zen2dRect rect(100, 50, 101, 81); // the middle is at 150, 90
    const ZenBitmap bitmap(director->rootCanvas(), 10, 8, director->depth());
    const int text = 90 - h / 2, picture = 90 - 4, left = 150 - w / 2; // the places of centred contents

    // The points are the top left corners of the text and the bitmap. A centred pair has a gap of
    // 3, half of the 6 given as spacing, hence w + 13 for text, gap and a bitmap of 10. With w =
    // 30 the text starts at 150 - 21 = 129 and the bitmap at 162. Pairs aligned to an edge keep
    // the full 6, and textEdge tells whether the text or the bitmap touches the edge of the
    // rectangle, which ends at 201 and 131.
    const struct {
        const char* what;
        ZenPosition placement, alignment;
        unsigned long textEdge;
        Zen2dPoint text, bitmap;
    } pairs[] = {
        {"one over the other", ZenCentre, ZenCentre, 0, {left, text}, {145, picture}},
        {"text left", ZenLeft, ZenCentre, 0, {150 - (w + 13) / 2, text}, {150 - (w + 13) / 2 + w + 3, picture}},
        {"text left, at its edge", ZenLeft, ZenLeft, 1, {100, text}, {100 + w + 6, picture}},
        {"text left, at the bitmap's edge", ZenLeft, ZenLeft, 0, {201 - 10 - 6 - w, text}, {191, picture}},
        {"text right", ZenRight, ZenCentre, 0, {150 - (w + 13) / 2 + 13, text}, {150 - (w + 13) / 2, picture}},
        {"text right, at its edge", ZenRight, ZenLeft, 1, {201 - w, text}, {201 - w - 16, picture}},
        {"text right, at the bitmap's edge", ZenRight, ZenLeft, 0, {116, text}, {100, picture}},
        {"text above", ZenTop, ZenCentre, 0, {left, 90 - (h + 11) / 2}, {145, 90 - (h + 11) / 2 + h + 3}},
        {"text above, at its edge", ZenTop, ZenLeft, 1, {left, 50}, {145, 50 + h + 6}},
        {"text above, at the bitmap's edge", ZenTop, ZenLeft, 0, {left, 131 - 8 - 6 - h}, {145, 123}},
        {"text below", ZenBottom, ZenCentre, 0, {left, 90 - (h + 11) / 2 + 11}, {145, 90 - (h + 11) / 2}},
        {"text below, at its edge", ZenBottom, ZenLeft, 1, {left, 131 - h}, {145, 131 - h - 14}},
        {"text below, at the bitmap's edge", ZenBottom, ZenLeft, 0, {left, 64}, {145, 50}},
    };
    for (const auto& pair : pairs) {
        Page page(director.get());
        page.clipStringBitmap(director->defaultMakeUp(), rect, "word", &bitmap, 0, 0, pair.placement, pair.alignment,
                              pair.textEdge, 6, 0, nullptr);
        ASSERT_EQ(page.texts.size(), 1u) << pair.what;
        // The table holds the left edge, but a centred line reaches string() with its middle, half
        // a width further right.
        const int x = pair.text.x + (pair.alignment == ZenCentre ? w / 2 : 0);
        EXPECT_EQ(page.texts[0], line("word", x, pair.text.y + h - descent, pair.alignment)) << pair.what;
        EXPECT_THAT(page.bitmaps, ElementsAre(pair.bitmap)) << pair.what;
    }
}

TEST_F(LabelsTest, TextOrBitmapAloneIsAlignedByThePlacement)
{
    const Zen2dRect rect(100, 50, 100, 80);
    const ZenBitmap bitmap(director->rootCanvas(), 10, 8, director->depth());
    Page page(director.get());
    // An empty text counts as none. The bitmap then follows the placement, not the alignment: x is
    // 200 - 10 = 190 and y is 50 + (80 - 8) / 2 = 86.
    page.clipStringBitmap(director->defaultMakeUp(), rect, "", &bitmap, 0, 0, ZenRight, ZenCentre, 1, 6, 0, nullptr);
    EXPECT_THAT(page.bitmaps, ElementsAre(Zen2dPoint(190, 86)));
    EXPECT_THAT(page.texts, IsEmpty());

    page.clipStringBitmap(director->defaultMakeUp(), rect, "word", nullptr, 0, 0, ZenRight, ZenCentre, 1, 6, 0,
                          nullptr);
    EXPECT_THAT(page.texts, ElementsAre(line("word", 200, 50 + (80 + height) / 2 - descent, ZenRight)));
    page.clipStringBitmap(director->defaultMakeUp(), rect, nullptr, nullptr, 0, 0, ZenRight, ZenCentre, 1, 6, 0,
                          nullptr);
    // The page collects over all three calls, so the sum stays at one text and one bitmap if the
    // last call draws nothing.
    EXPECT_EQ(page.texts.size() + page.bitmaps.size(), 2u);
}

TEST(LabelLines, ATextIsCutAtItsNewlines)
{
    // A newline ends a line, and one at the very end opens no further line. An empty text still
    // gives one empty line.
    const struct {
        const char* text;
        std::vector<std::string> lines;
    } texts[] = {{"", {""}},
                 {"word", {"word"}},
                 {"word\n", {"word"}},
                 {"one\n\nthree", {"one", "", "three"}},
                 {"one\n\n", {"one", ""}},
                 {"\nsecond", {"", "second"}}};
    for (const auto& [text, lines] : texts) {
        unsigned int count;
        char** const cut = ZenTextToLabels(text, count);
        // Strings are built from the pointers so that contents are compared, not addresses.
        EXPECT_EQ(std::vector<std::string>(cut, cut + count), lines);
    }
}
