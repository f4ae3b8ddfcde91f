/*
 * Checks how colours, cursors, patterns and fonts become server resources, and when these are
 * shared, freed or refused. A resource object is independent of any window until index() or
 * internal() is called with a canvas, which creates its realisation there; hasInternal() only
 * looks whether there is one. Failures are printed to standard output, so several tests capture it
 * and compare the text, where an empty capture means that nothing was reported.
 */
#include "fixture.h"

#include "display/colors/channels.h"
#include "display/pixels.h"

#include <zen/color.h>
#include <zen/cursor.h>
#include <zen/font.h>
#include <zen/pattern.h>
#include <zen/view.h>

#include <cmath>

#include <X11/Xlib.h>

class ResourceTest : public DisplayTest {
protected:
    // Each call opens another window, so two calls in one test give two canvases to compare.
    ZenView* openView(unsigned int properties = 0)
    {
        return new ZenView(director.get(), {0, 0, 60, 60}, "View", properties, 0);
    }
};

TEST(Channel, ComesBackAsItWasGiven)
{
    // Turned into a float, a value may land just below the exact fraction, and simply cutting off
    // the product with 65535 could then give one less. All 65536 values are tried, and the first
    // failure ends the test.
    for (unsigned int bits = 0; bits <= 0xFFFF; ++bits)
        ASSERT_EQ(ZenChannelBits(static_cast<float>(bits / 65535.0)), bits);
}

TEST_F(ResourceTest, ColoursAreNamedAfterTheirChannels)
{
    const struct {
        float red, green, blue;
        const char* name;
    } cases[] = {
        {1, 0.5f, 0, "#FFFF7FFF0000"},
        {2, -1, NAN, "#FFFF00000000"},
    };
    for (const auto& [red, green, blue, name] : cases) {
        const ZenColor* color = new ZenColor(director.get(), red, green, blue, 0);
        EXPECT_STREQ(color->name(), name);
        delete color;
    }
}

// The library computes most pixel values without asking the server.
TEST_F(ResourceTest, PixelsAreThoseOfTheServer)
{
    const ZenCanvas* const root = director->rootCanvas();
    for (int i = 0; i <= 1000; i += 7) {
        const ZenColor* const color = director->color(i / 1000.0f, 1 - i / 1000.0f, 0.5f, 0);
        XColor cell{};
        cell.red = ZenChannelBits(color->red());
        cell.green = ZenChannelBits(color->green());
        cell.blue = ZenChannelBits(color->blue());
        // The server's own answer for the same three channels is the reference. Red rises while
        // green falls, so the pixels differ in more than one channel.
        ASSERT_TRUE(XAllocColor(director->display(), root->colormap(), &cell));
        EXPECT_EQ(color->index(root), cell.pixel) << color->name();
    }
}

TEST_F(ResourceTest, ColoursAreSharedBy2dWindowsAndSeparateIn3dOnes)
{
    ZenColor* color = director->color("orchid", 0);
    ZenView* scene = openView(Zen3dView);
    const unsigned long pixel = color->index(openView());
    // This window is new and the colour was never asked for in it. It already has its realisation
    // because 2D windows share one, made by the index() call above.
    EXPECT_TRUE(color->hasInternal(openView()));
    EXPECT_TRUE(color->hasInternal(director->rootCanvas()));
    EXPECT_EQ(color->index(openView()), pixel);

    EXPECT_FALSE(color->hasInternal(scene));
    color->index(scene);
    EXPECT_TRUE(color->hasInternal(scene));
}

// The test's X server reports what is freed twice, and the sanitizers report the use of a dead window.
TEST_F(ResourceTest, AWindowTakesItsOwnRealisationsAlong)
{
    ZenView* scene = openView(Zen3dView);
    ZenColor* plain = director->color(0.25f, 0.5f, 0.75f, 0);
    plain->index(scene);
    // Has the same three values as the plain colour, so two objects hold realisations of one tint
    // in the same window.
    ZenColor* sameTint = director->material({}, {0.25f, 0.5f, 0.75f}, {}, {}, 0.5f, 1);
    sameTint->index(scene);
    director->cursor("gumby")->internal(scene);
    director->pattern("gray")->internal(scene);
    director->defaultFont()->internal(scene);

    testing::internal::CaptureStdout();
    // The window goes first, and its realisations with it. The colours and then the director are
    // deleted afterwards and must not free those again, which the server would report on standard
    // output.
    delete scene;
    delete plain;
    delete sameTint;
    director.reset();
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "");
}

TEST_F(ResourceTest, AColourThatFoundNoCellGetsTheNextFreeOne)
{
    start(8);
    std::vector<ZenColor*> colors;
    testing::internal::CaptureStdout();
    std::string report;
    for (int i = 0; i < 300 && report.empty(); ++i) {
        // The remainder and the quotient by 20 give red and green, so all 300 colours differ.
        // Eight bits distinguish only 256 pixels, so the cells run out before the loop does.
        colors.push_back(director->color(i % 20 / 20.0f, i / 20 / 20.0f, 0.5f, 0));
        colors.back()->index(director->rootCanvas());
        report = testing::internal::GetCapturedStdout();
        // Reading the capture also ends it, so it is started anew for the next colour. The one
        // left open after the loop is closed below.
        testing::internal::CaptureStdout();
    }
    testing::internal::GetCapturedStdout();
    ZenColor* last = colors.back();
    EXPECT_EQ(report, std::string("ZenCanvas::make2dColor : Can't create color ") + last->name() +
                          " \n (too many colors allocated) \n");
    EXPECT_FALSE(last->hasInternal(director->rootCanvas()));

    const unsigned long cell = colors.front()->index(director->rootCanvas());
    // Deleting the first colour frees its cell. The failure was not remembered as a result, so
    // asking the last colour again makes it try once more, and it gets that very cell.
    delete colors.front();
    EXPECT_EQ(last->index(director->rootCanvas()), cell);
}

TEST_F(ResourceTest, PatternsBecomeStipples)
{
    // The highest bit of a byte is its leftmost pixel, and each row starts on a new byte. At a
    // width of 10 a row takes two bytes, so the second row begins with the third byte.
    const unsigned char bits[128] = {0x81, 0x40, 0x22};
    const struct {
        unsigned long width, height;
        std::vector<Zen2dPoint> set;
    } cases[] = {
        {16, 1, {{0, 0}, {7, 0}, {9, 0}}},
        {8, 16, {{0, 0}, {7, 0}, {1, 1}, {2, 2}, {6, 2}}},
        {10, 2, {{0, 0}, {7, 0}, {9, 0}, {2, 1}, {6, 1}}},
    };
    for (const auto& [width, height, set] : cases) {
        SCOPED_TRACE(width);
        // All three cases use one name, so a pattern must not be taken for an earlier one of
        // another size.
        const ZenPattern* pattern = director->pattern("Test", width, height, bits);
        const ZenBitmap* stipple = static_cast<const ZenBitmap*>(pattern->internal(openView()));
        EXPECT_EQ(stipple->depth(), 1);
        const ZenPixels pixels(*stipple, Zen2dRect(0, 0, width, height));
        ASSERT_TRUE(pixels);
        std::vector<Zen2dPoint> found;
        // Goes through the pixels row by row. The expected sets are compared in order and have to
        // be listed in the same way.
        for (int y = 0; y < int(height); ++y)
            for (int x = 0; x < int(width); ++x)
                if (pixels.value(x, y))
                    found.emplace_back(x, y);
        EXPECT_EQ(found, set);
    }
}

TEST_F(ResourceTest, TheWaitingCursorServesEveryWindow)
{
    const ZenCursor* waiting = director->cursor("wait");
    EXPECT_TRUE(waiting->internal(openView()));
    // Unlike a colour, a cursor is the same in 2D and 3D windows.
    EXPECT_EQ(waiting->internal(openView(Zen3dView)), waiting->internal(openView()));
}

TEST_F(ResourceTest, ACursorWithoutAShapeIsReported)
{
    ZenCursor cursor(director.get(), "mousetrap");
    testing::internal::CaptureStdout();
    EXPECT_FALSE(cursor.internal(director->rootCanvas()));
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "ZenCanvas::makeCursor : Can't create cursor mousetrap\n");
    // A new name gives the cursor another try: the failure under the old one must not stick.
    cursor.setName("mouse");
    EXPECT_TRUE(cursor.internal(director->rootCanvas()));
}
