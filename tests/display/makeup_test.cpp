/*
 * Checks makeups, the sets of attributes that drawing calls take: how one is derived from another,
 * how long they and their colors live, and what they do to pixels. Deriving leaves the given
 * makeup alone and returns a shared one, so the tests can compare pointers. Modes, masks and
 * overwriting are instead set on the makeup itself. The painting tests mostly draw on a small
 * black canvas and compare it with a string of one character per pixel, with a dot for black.
 */
#include "display/state.h"
#include "drawing.h"

#include <zen/font.h>
#include <zen/line_style.h>
#include <zen/texture.h>
#include <zen/view.h>

#include <support/screen.h>

#include <gmock/gmock.h>

#include <X11/Xlib.h>

namespace {

class MakeUpTest : public DrawingTest {
protected:
    ZenColor* color(const char* name) { return director->color(name, 0); }
    const ZenMakeUp* plain() { return director->defaultMakeUp(); }
    // Hides the base class's version with one argument, which is why the tests call that one by
    // its qualified name.
    ZenMakeUp* paint(const char* foreground, const char* background)
    {
        return director->makeUpBackground(DrawingTest::paint(foreground), color(background));
    }

    // Returns how a filled rectangle of 4 x 1 pixels looks on black.
    std::string filled(const ZenMakeUp* makeUp)
    {
        const auto canvas = black(4, 1);
        canvas->rectangle(makeUp, Zen2dRect(0, 0, 4, 1), 1, nullptr);
        return picture(*canvas);
    }

    // Checks that a derived makeup has the new value, and that deriving the old value gives the first makeup again.
    template<class Argument, class Value, class Given>
    void checkDerivation(ZenMakeUp* (ZenDirector::*derive)(const ZenMakeUp*, Argument),
                         Value (ZenMakeUp::*attribute)() const, Given given)
    {
        // Converts a literal to the attribute's own type, so that both sides of the comparison
        // have the same type.
        const Value value = given;
        ZenMakeUp* changed = (director.get()->*derive)(plain(), value);
        EXPECT_EQ((changed->*attribute)(), value);
        EXPECT_NE(changed, plain());
        // The pointers are equal only because the director looks for an existing makeup with the
        // same attributes before it makes one.
        EXPECT_EQ((director.get()->*derive)(changed, (plain()->*attribute)()), plain());
    }
};

} // namespace

TEST_F(MakeUpTest, EachDerivationChangesOneAttribute)
{
    const unsigned char dashes[] = {3, 5};
    // The makeups keep the line style and the bitmap, and delete them.
    ZenLineStyle* dashed = director->lineStyle(2, dashes, 0, 0xAAAA);
    ZenBitmap* tile = black(2, 2).release();
    ZenVectorialFont* broad = director->vfont("Stencil.bez");
    ASSERT_TRUE(broad);

    // Each value has to differ from that of the default makeup, or the derived makeup would be the
    // default one itself.
    checkDerivation(&ZenDirector::makeUpBackground, &ZenMakeUp::background, color("red"));
    checkDerivation(&ZenDirector::makeUpForeground, &ZenMakeUp::foreground, color("red"));
    checkDerivation(&ZenDirector::makeUpLineStyle, &ZenMakeUp::lineStyle, dashed);
    checkDerivation(&ZenDirector::makeUpLineWidth, &ZenMakeUp::lineWidth, 7);
    checkDerivation(&ZenDirector::makeUpPattern, &ZenMakeUp::pattern, director->pattern("gray"));
    checkDerivation(&ZenDirector::makeUpFont, &ZenMakeUp::font, director->font("fixed"));
    checkDerivation(&ZenDirector::makeUpColorPattern, &ZenMakeUp::colorPattern, tile);
    checkDerivation(&ZenDirector::makeUpFillStyle, &ZenMakeUp::fillStyle, ZenFillTiled);
    checkDerivation(&ZenDirector::makeUpArcMode, &ZenMakeUp::arcMode, ZenArcChord);
    checkDerivation(&ZenDirector::makeUpFillRule, &ZenMakeUp::fillRule, ZenFillWinding);
    checkDerivation(&ZenDirector::makeUpVectorialFont, &ZenMakeUp::vfont, broad);
    checkDerivation(&ZenDirector::makeUpDistinguish, &ZenMakeUp::distinguish, 1);
    checkDerivation(&ZenDirector::makeUpSmooth, &ZenMakeUp::smooth, 0);
    checkDerivation(&ZenDirector::makeUpCull, &ZenMakeUp::cull, ZenCullNone);
    checkDerivation(&ZenDirector::makeUpFrontStyle, &ZenMakeUp::frontStyle, ZenFaceLines);
    checkDerivation(&ZenDirector::makeUpBackStyle, &ZenMakeUp::backStyle, ZenFaceLines);
    checkDerivation(&ZenDirector::makeUpMarkerType, &ZenMakeUp::markerType, ZenMarkerCross);
    checkDerivation(&ZenDirector::makeUpMarkerScale, &ZenMakeUp::markerScale, 5);
    checkDerivation(&ZenDirector::makeUpTexture, &ZenMakeUp::texture, director->defaultTexture());
}

TEST_F(MakeUpTest, AMakeUpCarriesNoMoreAttributesThanItNeeds)
{
    // The fill rule needs only a flat makeup and culling needs a solid one. Only a makeup with
    // both becomes a total one.
    ZenMakeUp* flat = director->makeUpFillRule(plain(), ZenFillWinding);
    ZenMakeUp* solid = director->makeUpCull(plain(), ZenCullNone);
    EXPECT_TRUE(dynamic_cast<const Zen2dMakeUp*>(plain()));
    EXPECT_FALSE(dynamic_cast<ZenTotalMakeUp*>(flat));
    EXPECT_TRUE(dynamic_cast<Zen3dMakeUp*>(solid));
    EXPECT_TRUE(dynamic_cast<ZenTotalMakeUp*>(director->makeUpCull(flat, ZenCullNone)));
}

TEST_F(MakeUpTest, ADyingMakeUpTakesAlongWhatNobodyElseUses)
{
    ZenMakeUp* makeUp = DrawingTest::paint("#123456");
    // Holds the makeup while its descendant comes and goes.
    makeUp->use();
    // A copy, because the color and its name are gone by the time of the last lookup.
    const std::string name = makeUp->foreground()->name();
    const unsigned long count = director->state().makeUps.count();
    // The derived makeup dies at once. It shares the foreground, which must survive because the
    // first makeup still uses it.
    director->makeUpLineWidth(makeUp, 3)->release();
    EXPECT_EQ(director->state().colors.get(name.c_str()), makeUp->foreground());
    makeUp->release();
    EXPECT_EQ(director->state().colors.get(name.c_str()), nullptr);
    // The count was taken with the first makeup alive, so one less means that both are gone.
    EXPECT_EQ(director->state().makeUps.count(), count - 1);
    EXPECT_EQ(filled(DrawingTest::paint("red")), "rrrr\n");
}

TEST_F(MakeUpTest, APatternFillsWithTheBackgroundOrLetsThrough)
{
    const ZenMakeUp* makeUp = paint("red", "blue");
    ZenBitmap* tile = black(2, 1).release(); // the makeups delete it
    // Colors the left pixel only. The tile "g." repeated over four pixels gives "g.g.".
    tile->points(DrawingTest::paint("green"), 1, std::array{Zen2dPoint(0, 0)}.data(), nullptr);
    const struct {
        const char* pattern;
        ZenFillStyle style;
        const char* looks;
    } fills[] = {
        {"solid", ZenFillSolid, "rrrr\n"},
        {"vert", ZenFillSolid, "brbr\n"},
        {"vert", ZenFillStippled, ".r.r\n"},
        {"vert", ZenFillTiled, "g.g.\n"},
    };
    for (const auto& [pattern, style, looks] : fills) {
        // The solid style paints the gaps of "vert" in the background color, giving "brbr". The
        // stippled style leaves them as they were, giving ".r.r". The tiled style takes its colors
        // from the tile and ignores foreground and background.
        ZenMakeUp* fill = director->makeUpPattern(makeUp, director->pattern(pattern));
        fill = director->makeUpColorPattern(director->makeUpFillStyle(fill, style), tile);
        EXPECT_EQ(filled(fill), looks) << pattern << ' ' << style;
    }
}

TEST_F(MakeUpTest, XorPaintsTheForegroundOnTheBackgroundAndTakesItAwayAgain)
{
    ZenMakeUp* usedBefore = paint("red", "blue");
    // Gives this makeup its server-side counterpart before the mode changes, while the other is
    // first used when XOR is already set. The mode has to reach both.
    usedBefore->internal(director->rootCanvas());
    ZenMakeUp* usedAfter = paint("green", "blue");
    for (ZenMakeUp* makeUp : {usedBefore, usedAfter}) {
        const auto canvas = black(2, 1);
        canvas->rectangle(DrawingTest::paint("blue"), Zen2dRect(0, 0, 2, 1), 1, nullptr);
        makeUp->setMode(ZenDrawXor);
        // The value painted must be foreground ^ background. On blue, (red ^ blue) ^ blue leaves
        // red, and painting once more gives red ^ (red ^ blue), which is blue again.
        canvas->rectangle(makeUp, Zen2dRect(0, 0, 1, 1), 1, nullptr);
        EXPECT_EQ(picture(*canvas), makeUp == usedBefore ? "rb\n" : "gb\n");
        canvas->rectangle(makeUp, Zen2dRect(0, 0, 1, 1), 1, nullptr);
        EXPECT_EQ(picture(*canvas), "bb\n");
        makeUp->setMode(ZenDrawCopy);
        EXPECT_EQ(filled(makeUp), makeUp == usedBefore ? "rrrr\n" : "gggg\n");
    }
}

TEST_F(MakeUpTest, ThePlaneMaskLimitsWhatIsPainted)
{
    ZenMakeUp* makeUp = DrawingTest::paint("white");
    // White sets all planes, so what appears on black is the mask itself. The second mask replaces
    // the first on a makeup already in use; adding to it would paint a mixture of red and blue.
    makeUp->setPlaneMask(static_cast<unsigned int>(color("red")->index(director->rootCanvas())));
    EXPECT_EQ(filled(makeUp), "rrrr\n");
    makeUp->setPlaneMask(static_cast<unsigned int>(color("blue")->index(director->rootCanvas())));
    EXPECT_EQ(filled(makeUp), "bbbb\n");
}

TEST_F(MakeUpTest, OverwritingReachesChildWindows)
{
    ZenView* parent = new ZenView(director.get(), Zen2dRect(0, 0, 50, 50), "Parent", ZenOverrideRedirect, 1);
    // Covers the parent completely, so whatever the parent paints is cut off unless the makeup
    // overwrites children.
    ZenView* child = new ZenView(parent, Zen2dRect(0, 0, 50, 50), 0, 1);
    // Drawing into a window that isn't viewable yet would be lost.
    ASSERT_TRUE(waitUntil([=] { return child->isViewable(); }));
    ZenMakeUp* makeUp = DrawingTest::paint("red");
    const auto painted = [&] {
        parent->rectangle(makeUp, Zen2dRect(0, 0, 50, 50), 1, nullptr);
        // Waits until the server has drawn the rectangle, before the pixel is read.
        XSync(director->display(), False);
        return test::Screen().pixel(child->drawable(), 10, 10);
    };
    EXPECT_NE(painted(), (test::Rgb{255, 0, 0}));
    makeUp->setOverwrite(1);
    EXPECT_EQ(painted(), (test::Rgb{255, 0, 0}));
}

TEST_F(MakeUpTest, LinesWithoutUsableDashesAreDrawnAllTheSame)
{
    testing::internal::CaptureStdout();
    // X refuses both an empty list of dashes and a dash of length 0, so neither may be sent. The
    // errors would show up in the captured output.
    const unsigned char dashes[] = {2, 0};
    for (const unsigned short count : {0, 2}) {
        const ZenMakeUp* makeUp =
            director->makeUpLineStyle(DrawingTest::paint("red"), director->lineStyle(count, dashes, 0, 0xFFFF));
        const auto canvas = black(3, 1);
        canvas->line(makeUp, Zen2dPoint(0, 0), Zen2dPoint(2, 0), nullptr);
        EXPECT_EQ(picture(*canvas).front(), 'r') << count;
    }
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "") << "errors of the X server";
}

TEST_F(MakeUpTest, MarkersHaveEightSizes)
{
    // From scale 1 on the size is 2 * (scale + 1), so 7 gives 16. Scale 0 is drawn like 1.
    const unsigned int sizes[] = {4, 4, 6, 8, 10, 12, 14, 16};
    for (unsigned short scale = 0; scale < 8; ++scale)
        EXPECT_EQ(director->makeUpMarkerScale(plain(), scale)->markerSize(),
                  Zen2dRect(0, 0, sizes[scale], sizes[scale]));
    testing::internal::CaptureStdout();
    // The first scale out of range gives an empty rectangle and a message.
    EXPECT_EQ(director->makeUpMarkerScale(plain(), 8)->markerSize(), Zen2dRect(0, 0, 0, 0));
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "ZenMakeUp::markerSize : Marker scale unknown.\n");
}
