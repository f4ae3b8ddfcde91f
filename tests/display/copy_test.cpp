/*
 * Checks what bitblit does when one bitmap is copied to another: in parts, under a clip, through a
 * mask, in a drawing mode, and turned or zoomed by a matrix. The fixture builds the sources,
 * bits() from rows of characters and quarters() from four coloured squares. The tests copy them
 * onto small black or yellow canvases and compare the pictures letter by letter. Some canvases are
 * drawn on again without being cleared, so the order of the calls matters there.
 */
#include "drawing.h"

#include <zen/cursor.h>
#include <zen/line_style.h>
#include <zen/pattern.h>

namespace {

class CopyTest : public DrawingTest {
protected:
    // From rows of '#' and anything else.
    std::unique_ptr<ZenBitmap> bits(std::initializer_list<const char*> rows)
    {
        // The first row sets the width for the others, so there must be at least one row and none
        // may be shorter. Each row becomes a single byte with its highest bit at the left, which
        // allows eight columns: "#..#" is 0x90.
        const std::string first = *rows.begin();
        std::string data;
        for (const char* row : rows) {
            unsigned char byte = 0;
            for (size_t x = 0; x < first.size(); ++x)
                byte |= row[x] == '#' ? 0x80 >> x : 0;
            data += static_cast<char>(byte);
        }
        auto bitmap = std::make_unique<ZenBitmap>(director->rootCanvas(), first.size(), rows.size(), 1);
        bitmap->setBits(Zen2dRect(0, 0, first.size(), rows.size()), reinterpret_cast<const unsigned char*>(data.data()),
                        data.size(), 8, 0);
        return bitmap;
    }

    // Four colours in a square of 4 x 4.
    std::unique_ptr<ZenBitmap> quarters()
    {
        auto bitmap = black(4, 4);
        const char* colors[] = {"red", "green", "blue", "white"};
        // i % 2 picks the column and i / 2 the row: 1 is green at (2, 0), and 2 is blue at (0, 2).
        for (int i = 0; i < 4; ++i)
            bitmap->rectangle(paint(colors[i]), Zen2dRect(i % 2 * 2, i / 2 * 2, 2, 2), 1, nullptr);
        return bitmap;
    }
};

} // namespace

TEST_F(CopyTest, APartGoesToItsPlace)
{
    const auto source = quarters(), canvas = black(6, 4);
    canvas->bitblit(paint("red"), source.get(), Zen2dRect(1, 1, 2, 2), {3, 0}, 0, nullptr);
    const Zen2dMatrix moved(Zen2dPoint(0, 2));
    // The column holds red, red, blue, blue. Moved down by two, its blue half falls below the
    // canvas.
    canvas->bitblit(paint("red"), source.get(), Zen2dRect(0, 0, 1, 4), {0, 0}, 0, &moved);
    EXPECT_EQ(picture(*canvas), rows({"...rg.", "...bw.", "r.....", "r....."}));
}

TEST_F(CopyTest, APartThatIsCutOffLeavesTheRestInPlace)
{
    const auto source = quarters(), canvas = black(6, 4);
    // The part starts two columns and one row before the source, so the source's pixel (0, 0) has
    // to land on (2, 1). Cutting the part without moving the target would put it at (0, 0).
    canvas->bitblit(paint("red"), source.get(), Zen2dRect(-2, -1, 4, 4), {0, 0}, 0, nullptr);
    EXPECT_EQ(picture(*canvas), rows({"......", "..rr..", "..rr..", "..bb.."}));
}

TEST_F(CopyTest, WhatCannotBeCopiedIsReported)
{
    const auto source = quarters(), canvas = black(4, 4);
    testing::internal::CaptureStdout();
    // The report shows the part after it was cut to the source, which is why its width is 0 and
    // not 2.
    canvas->bitblit(paint("red"), source.get(), Zen2dRect(10, 0, 2, 2), {0, 0}, 0, nullptr);
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "## Region outside size of the pixmap.<0, 0, 4, 4> - <10, 0, 0, 2>\n");
    EXPECT_EQ(picture(*canvas), rows({"....", "....", "....", "...."}));

    testing::internal::CaptureStdout();
    bits({"#"})->bitblit(paint("red"), source.get(), Zen2dRect(0, 0, 1, 1), {0, 0}, 0, nullptr);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "## Error can't copy pixmap's with different depth.\n");
}

TEST_F(CopyTest, AOneBitPictureIsPaintedInsideTheClip)
{
    const auto icon = bits({"####", "#..#", "####"});
    const Zen2dRect area(0, 0, 6, 4);

    const auto canvas = black(6, 4);
    Zen2dRegion clip(Zen2dRect(0, 0, 3, 4));
    canvas->setClip(&clip);
    canvas->bitblit(paint("red"), icon.get(), Zen2dRect(0, 0, 4, 3), {1, 1}, 0, nullptr);
    EXPECT_EQ(picture(*canvas), rows({"......", ".rr...", ".r....", ".rr..."}));
    canvas->rectangle(paint("red"), area, 1, nullptr); // the clip is still set, and the makeup fills solidly again
    EXPECT_EQ(picture(*canvas), rows({"rrr...", "rrr...", "rrr...", "rrr..."}));

    // The makeup fills with a picture that has a clip of its own.
    const auto dotted = black(6, 4);
    dotted->setClip(&clip);
    // release() hands the picture over, so this scope no longer deletes it. The tiles are laid
    // from the corner of the canvas and not from that of the icon: the icon's first pixel at (1,
    // 1) shows the tile's pixel (1, 1), which is red.
    ZenMakeUp* tiled =
        director->makeUpFillStyle(director->makeUpColorPattern(paint("red"), quarters().release()), ZenFillTiled);
    dotted->bitblit(tiled, icon.get(), Zen2dRect(0, 0, 4, 3), {1, 1}, 0, nullptr);
    EXPECT_EQ(picture(*dotted), rows({"......", ".rg...", ".b....", ".bw..."}));
    dotted->rectangle(tiled, area, 1, nullptr);
    EXPECT_EQ(picture(*dotted), rows({"rrg...", "rrg...", "bbw...", "bbw..."}));
}

TEST_F(CopyTest, AMaskedPictureShowsWhatIsUnderItsHoles)
{
    ZenBitmap* mask = bits({"####", "#..#", "#..#", "####"}).release();
    const auto source = quarters();
    source->setMask(mask);
    EXPECT_EQ(picture(*source), rows({"rrgg", "r..g", "b..w", "bbww"}));
    source->rectangle(paint("cyan"), Zen2dRect(1, 1, 2, 2), 1, nullptr); // the holes of the mask hide this rectangle

    // Both modes must give the same picture. If And were applied to the colours as well, blue on
    // yellow would turn black, since the two share no bits.
    for (const ZenDrawMode mode : {ZenDrawCopy, ZenDrawAnd}) {
        const auto canvas = black(5, 4);
        canvas->rectangle(paint("yellow"), Zen2dRect(0, 0, 5, 4), 1, nullptr);
        const Zen2dRegion clip(Zen2dRect(0, 0, 4, 4));
        canvas->setClip(&clip);
        ZenMakeUp* makeUp = paint("red");
        makeUp->setMode(mode);
        canvas->bitblit(makeUp, source.get(), Zen2dRect(0, 0, 4, 4), {1, 0}, 0, nullptr);
        makeUp->setMode(ZenDrawCopy);
        EXPECT_EQ(picture(*canvas), rows({"yrrgy", "yryyy", "ybyyy", "ybbwy"})) << mode;
    }
}

TEST_F(CopyTest, APictureIsTurnedThroughAMatrix)
{
    const auto source = black(4, 2);
    source->rectangle(paint("red"), Zen2dRect(0, 0, 4, 1), 1, nullptr);
    source->rectangle(paint("green"), Zen2dRect(0, 1, 3, 1), 1, nullptr);
    source->rectangle(paint("blue"), Zen2dRect(3, 1, 1, 1), 1, nullptr);

    // A quarter turn about the origin, then to the right.
    const Zen2dMatrix quarterTurn(0, -1, 1, 0, 3, 0);
    const auto canvas = black(4, 4);
    canvas->bitblit(paint("red"), quarterTurn, source.get(), 0, nullptr);
    EXPECT_EQ(picture(*canvas), rows({".gr.", ".gr.", ".gr.", ".br."}));

    const Zen2dRegion part(Zen2dRect(2, 1, 1, 2));
    const auto partly = black(4, 4);
    partly->bitblit(paint("red"), quarterTurn, source.get(), 0, &part);
    EXPECT_EQ(picture(*partly), rows({"....", "..r.", "..r.", "...."}));

    const auto larger = black(8, 4);
    larger->bitblit(paint("red"), Zen2dMatrix(2, 2), source.get(), 0, nullptr);
    EXPECT_EQ(picture(*larger), rows({"rrrrrrrr", "rrrrrrrr", "ggggggbb", "ggggggbb"}));

    const auto untouched = black(2, 1);
    // This matrix has no inverse, so no pixel can be traced back to the source and nothing is
    // drawn.
    untouched->bitblit(paint("red"), Zen2dMatrix(0, 0, 0, 0, 0, 0), source.get(), 0, nullptr);
    EXPECT_EQ(picture(*untouched), rows({".."}));
}

TEST_F(CopyTest, PicturesSideBySideLookLikeOneWhenTurnedOrZoomed)
{
    const auto whole = quarters();
    // With halves the seams fall on 2 * 2.75 + 15 = 20.5 and 2 * 2.25 + 15 = 19.5, exactly on
    // pixel centres, where two neighbours could both claim a pixel or both leave it out.
    const Zen2dMatrix uneven(2.7f, 3.3f), halves(2.75f, 2.25f), diagonal(2, -2, 2, 2, 0, 0);
    const std::pair<const Zen2dMatrix&, float> views[] = {{uneven, 0},   {uneven, 30}, {uneven, 45},
                                                          {uneven, 200}, {halves, 0},  {diagonal, 0}};
    for (const auto& [zoom, degrees] : views) {
        // A copy, so that the compose calls leave the matrix in the list alone. They turn it about
        // the origin and then move it towards the middle, which brings negative coordinates onto
        // the canvas.
        Zen2dMatrix view = zoom;
        view.compose(Zen2dMatrix(Zen2dPoint(), degrees));
        view.compose(Zen2dMatrix(Zen2dPoint(15, 15)));
        const auto expected = black(30, 30), canvas = black(30, 30);
        expected->bitblit(paint("red"), view, whole.get(), 0, nullptr);
        for (const Zen2dPoint& corner : {Zen2dPoint(0, 0), Zen2dPoint(2, 0), Zen2dPoint(0, 2), Zen2dPoint(2, 2)}) {
            const auto quarter = black(2, 2);
            quarter->bitblit(paint("red"), whole.get(), Zen2dRect(corner.x, corner.y, 2, 2), {0, 0}, 0, nullptr);
            Zen2dMatrix place(corner);
            // The piece goes to its corner first and only then through the view. In the other
            // order the corner would be neither turned nor zoomed.
            place.compose(view);
            canvas->bitblit(paint("red"), place, quarter.get(), 0, nullptr);
        }
        EXPECT_EQ(picture(*canvas), picture(*expected)) << (&zoom == &uneven ? "turned by " : "at halves, ") << degrees;
    }
}

TEST_F(CopyTest, ThinPicturesCanBeSeenAtAnyZoom)
{
    const auto dot = black(1, 1);
    dot->rectangle(paint("red"), Zen2dRect(0, 0, 1, 1), 1, nullptr);
    for (const float zoom : {0.9f, 0.5f, 0.3f})
        for (int x = 1; x < 5; ++x) {
            const Zen2dMatrix view(zoom, 1);
            Zen2dPoint corner(x, 0);
            Zen2dMatrix place(corner);
            place.compose(view);
            // Changes corner to the pixel where the dot must appear, so place has to be built
            // before. Zoomed by 0.3, the dot at x = 2 spans 0.6 to 0.9 and contains no pixel
            // centre, yet it must not vanish.
            view.apply(corner);
            const Zen2dRegion part(Zen2dRect(corner.x, 0, 1, 1)); // as when only this pixel is drawn again
            const auto canvas = black(5, 1), expected = black(5, 1);
            canvas->bitblit(paint("red"), place, dot.get(), 0, &part);
            expected->rectangle(paint("red"), part.box, 1, nullptr);
            EXPECT_EQ(picture(*canvas), picture(*expected)) << "at " << x << ", zoomed by " << zoom;
        }
}

TEST_F(CopyTest, OneBitAndMaskedPicturesKeepTheirHolesWhenTurned)
{
    // Maps (x, y) to (2 - y, x), so the icon's full first row becomes the right column and its
    // lone second pixel the upper left one.
    const Zen2dMatrix quarterTurn(0, -1, 1, 0, 2, 0);
    const auto icon = bits({"###", "#.."});
    const auto painted = black(2, 3);
    painted->rectangle(paint("yellow"), Zen2dRect(0, 0, 2, 3), 1, nullptr);
    painted->bitblit(paint("red"), quarterTurn, icon.get(), 1, nullptr);
    EXPECT_EQ(picture(*painted), rows({"rr", "yr", "yr"}));

    const auto opaque = black(2, 3);
    ZenMakeUp* redOnBlue = director->makeUpBackground(paint("red"), director->color("blue", 0));
    // With 0 instead of 1 as the argument after the picture, the zeros of the icon are painted in
    // the background colour and no longer left out.
    opaque->bitblit(redOnBlue, quarterTurn, icon.get(), 0, nullptr);
    EXPECT_EQ(picture(*opaque), rows({"rr", "br", "br"}));

    const auto source = black(3, 2);
    source->rectangle(paint("green"), Zen2dRect(0, 0, 3, 2), 1, nullptr);
    source->setMask(bits({"###", "#.."}).release());
    const auto masked = black(2, 3);
    masked->rectangle(paint("yellow"), Zen2dRect(0, 0, 2, 3), 1, nullptr);
    masked->bitblit(paint("red"), quarterTurn, source.get(), 1, nullptr);
    EXPECT_EQ(picture(*masked), rows({"gg", "yg", "yg"}));
}

TEST_F(CopyTest, ATurnedMaskedPictureInXorIsTakenAwayByTheNext)
{
    const auto source = black(3, 2);
    source->rectangle(paint("green"), Zen2dRect(0, 0, 3, 2), 1, nullptr);
    source->setMask(bits({"###", "#.."}).release());
    const auto canvas = black(2, 3);
    canvas->rectangle(paint("yellow"), Zen2dRect(0, 0, 2, 3), 1, nullptr);

    ZenMakeUp* ghost = paint("white");
    ghost->setMode(ZenDrawXor);
    const Zen2dMatrix quarterTurn(0, -1, 1, 0, 2, 0);
    // The canvas is not cleared between the rounds. Green xor yellow is red, and a second green
    // brings the yellow back; the pixels under the holes stay yellow in both.
    for (const char* looks : {"rr\nyr\nyr\n", "yy\nyy\nyy\n"}) {
        canvas->bitblit(ghost, quarterTurn, source.get(), 1, nullptr);
        EXPECT_EQ(picture(*canvas), looks);
    }
}
