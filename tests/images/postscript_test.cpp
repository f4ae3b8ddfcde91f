/*
 * Draws the same things into a bitmap and into a PostScript document and checks that both look
 * alike. The heart is difference, which runs a drawing on both canvases, lets Ghostscript render
 * the page and counts the pixels whose brightness is far apart. Most drawings stand in tables,
 * each with a label for the failure message. Further tests read the PostScript text itself, and
 * check what happens without an open document or on a full disk. A document is complete only after
 * finished has been called.
 */
#include "display/fixture.h"

#include "display/pixels.h"

#include <support/folder.h>
#include <support/locale.h>

#include <zen/canvas.h>
#include <zen/cursor.h>
#include <zen/font.h>
#include <zen/line_style.h>
#include <zen/makeup.h>
#include <zen/pattern.h>
#include <zen/postscript.h>

#include <gmock/gmock.h>

#include <cmath>
#include <cstdlib>
#include <functional>
#include <sstream>

namespace {

// These sizes serve the bitmap, the page and the renderer alike, so pixels can be compared one by
// one.
constexpr unsigned int kWidth = 200, kHeight = 150;

class PostScriptTest : public DisplayTest {
protected:
    PostScriptTest() :
        icon(new ZenBitmap(director->rootCanvas(), 16, 8, 1)),
        picture(new ZenBitmap(director->rootCanvas(), 30, 20, 24))
    {
        // Eight rows of two bytes. The fourth row differs from the others, so a picture that is
        // upside down does not look the same.
        const unsigned char half[] = {0xFF, 0x00, 0xFF, 0x00, 0xFF, 0x00, 0xFF, 0x0F,
                                      0xFF, 0x00, 0xFF, 0x00, 0xFF, 0x00, 0xFF, 0x00};
        icon->setBits({0, 0, 16, 8}, half, sizeof half, 8, 0);
        picture->rectangle(look("white"), {0, 0, 30, 20}, 1, nullptr);
        // The grey square in one corner shows how the picture is turned, and which part of it was
        // drawn.
        picture->rectangle(look("#666666"), {0, 0, 10, 10}, 1, nullptr);
    }

    ZenMakeUp* look(const char* color)
    {
        return director->makeUpForeground(director->defaultMakeUp(), director->color(color, 0));
    }

    // Returns how much of the page differs from the window, in percent.
    double difference(const std::function<void(ZenCanvas&)>& draw)
    {
        ZenBitmap screen(director->rootCanvas(), kWidth, kHeight, 24);
        // Paper is white from the start; the bitmap has to be painted first.
        screen.rectangle(look("white"), {0, 0, kWidth, kHeight}, 1, nullptr);
        draw(screen);
        ZenPSCanvas paper(director.get(), kWidth, kHeight);
        const std::string file = folder.path() + "/page.ps", image = folder.path() + "/page.ppm";
        paper.init(file.c_str(), nullptr);
        draw(paper);
        // Ghostscript reads the file next, so the document has to be closed by now.
        paper.finished();
        // At 72 dots per inch one PostScript unit is one pixel, and -g cuts the page to the size
        // of the bitmap.
        const std::string render = "gs -q -dSAFER -dBATCH -dNOPAUSE -sDEVICE=ppmraw -r72 -g" + std::to_string(kWidth) +
                                   "x" + std::to_string(kHeight) + " -sOutputFile=" + image + " " + file;
        // If the renderer is missing or rejects the page, the result is 100, which is more than
        // any drawing is allowed.
        if (std::system(render.c_str()) != 0)
            return 100;
        const std::string page = folder.read("page.ppm");
        // The header varies in length, so the pixels are counted back from the end: 200 x 150 x 3
        // bytes.
        const auto* printed = reinterpret_cast<const unsigned char*>(page.data() + page.size() - kWidth * kHeight * 3);
        const ZenPixels shown(screen, {0, 0, kWidth, kHeight});
        int different = 0;
        for (unsigned int y = 0; y < kHeight; ++y) {
            for (unsigned int x = 0; x < kWidth; ++x) {
                unsigned char r, g, b;
                shown.rgb(x, y, r, g, b);
                // The document is printed in shades of grey, so the colour on the screen is
                // weighted to a brightness first, and one channel of the printed pixel is enough.
                const double grey = 0.3 * r + 0.59 * g + 0.11 * b;
                // The limit of 60 lets softened edges pass, while #666666 against white, 102
                // against 255, counts as different.
                different += std::fabs(grey - printed[(y * kWidth + x) * 3]) > 60;
            }
        }
        // One percent stands for 300 of the 30000 pixels.
        return 100.0 * different / (kWidth * kHeight);
    }

    test::Folder folder;
    ZenBitmap *icon, *picture; // belong to the director
};

TEST_F(PostScriptTest, PaperShowsWhatTheWindowShows)
{
    const Zen2dPoint triangle[] = {{20, 20}, {120, 30}, {60, 110}};
    // The curve drawings take the first three, five or six points. Four make up a cubic curve, so
    // these numbers cover too few points and one or two left over.
    const Zen2dPoint curve[] = {{10, 140}, {10, 10}, {190, 10}, {190, 140}, {100, 100}, {60, 140}};
    // The larger matrix doubles and then moves, so (10, 10) lands on (40, 30). The stretched one
    // turns and scales both directions differently, which shows if they are mixed up.
    const Zen2dMatrix quarter(0, -1, 1, 0, 150, 20), larger(2, 0, 0, 2, 20, 10), stretched(0, -1.5f, 0.8f, 0, 180, 10);
    ZenMakeUp* black = director->defaultMakeUp();
    ZenMakeUp* stripes = director->makeUpPattern(black, director->pattern("horiz"));
    ZenMakeUp* stippled = director->makeUpFillStyle(stripes, ZenFillStippled);
    ZenMakeUp* tiled = director->makeUpFillStyle(director->makeUpColorPattern(black, picture), ZenFillTiled);
    const unsigned char dashes[] = {20, 10};
    // Dashes of 20 and gaps of 10 divide the line of 180 pixels into six equal parts.
    ZenMakeUp* dashed =
        director->makeUpLineWidth(director->makeUpLineStyle(black, director->lineStyle(2, dashes, 0, 0)), 20);
    std::vector<Zen2dPoint> raster;
    // Makes 1600 points in a square. Enlarged, they lie two pixels apart, so the gaps between them
    // are tested as well.
    for (int i = 0; i < 40 * 40; ++i)
        raster.emplace_back(i % 40, i / 40);
    const Zen2dRegion clip(Zen2dRect(50, 50, 40, 40));
    auto* masked = new ZenBitmap(director->rootCanvas(), 16, 8, 24);
    masked->rectangle(look("#666666"), {0, 0, 16, 8}, 1, nullptr);
    // The icon now decides which pixels of the grey bitmap are drawn, so its odd row shows up
    // there too.
    masked->setMask(icon);

    // The allowed share differs because edges, thin lines and curves are not rendered alike;
    // pictures that lie on whole pixels get much less room.
    const struct {
        const char* what;
        std::function<void(ZenCanvas&)> draw;
        double allowed; // percent
    } drawings[] = {
        {"a filled triangle", [&](ZenCanvas& c) { c.polyLine(black, 3, triangle, 1, nullptr); }, 1},
        {"its outline", [&](ZenCanvas& c) { c.polyLine(black, 3, triangle, 0, nullptr); }, 2.5},
        {"a mapped triangle", [&](ZenCanvas& c) { c.polyLine(black, 3, triangle, 1, &stretched); }, 1},
        {"a dashed line",
         [&](ZenCanvas& c) {
             c.line(dashed, {10, 75}, {190, 75}, nullptr);
         },
         1},
        {"mapped points",
         [&](ZenCanvas& c) { c.points(black, static_cast<unsigned int>(raster.size()), raster.data(), &larger); }, 0.1},
        {"a quarter of a pie",
         [&](ZenCanvas& c) {
             // The two angles are start and end, in degrees: from 45 to 135 is a quarter.
             c.arc(black, {40, 20, 100, 100}, 45, 135, 1, nullptr);
         },
         1},
        {"three quarters, clockwise",
         [&](ZenCanvas& c) {
             // A smaller end angle turns the other way: from 90 down to -180 are 270 degrees.
             c.arc(black, {40, 20, 100, 100}, 90, -180, 1, nullptr);
         },
         1},
        {"a mapped one",
         [&](ZenCanvas& c) {
             c.arc(black, {5, 5, 60, 40}, 0, 90, 1, &larger);
         },
         1},
        {"two turns",
         [&](ZenCanvas& c) {
             // More than a full turn has to give a whole disc.
             c.arc(black, {40, 20, 100, 100}, 0, 720, 1, nullptr);
         },
         1},
        {"its arc",
         [&](ZenCanvas& c) {
             c.arc(director->makeUpLineWidth(black, 5), {40, 20, 100, 100}, 90, 180, 0, nullptr);
         },
         1},
        {"a curve", [&](ZenCanvas& c) { c.bezier(black, 5, curve, 1, nullptr); }, 3},
        {"one that leads back to its start in a curve", [&](ZenCanvas& c) { c.bezier(black, 3, curve, 1, nullptr); },
         1},
        {"a mapped one, with two more points", [&](ZenCanvas& c) { c.bezier(black, 6, curve, 1, &stretched); }, 3},
        {"a mapped rectangle",
         [&](ZenCanvas& c) {
             c.rectangle(look("#777777"), {10, 10, 50, 30}, 1, &larger);
         },
         1},
        {"a picture",
         [&](ZenCanvas& c) {
             c.bitblit(black, picture, {0, 0, 30, 20}, {60, 70}, 0, nullptr);
         },
         0.5},
        {"a part of it",
         [&](ZenCanvas& c) {
             c.bitblit(black, picture, {5, 5, 10, 10}, {60, 70}, 0, nullptr);
         },
         0.5},
        {"a picture with a mask, and a part of it",
         [&](ZenCanvas& c) {
             c.bitblit(black, masked, {0, 0, 16, 8}, {60, 70}, 0, nullptr);
             c.bitblit(black, masked, {4, 5, 12, 3}, {20, 20}, 0, nullptr);
         },
         0.1},
        {"an enlarged one", [&](ZenCanvas& c) { c.bitblit(black, larger, masked, 0, nullptr); }, 0.1},
        {"a turned picture", [&](ZenCanvas& c) { c.bitblit(black, quarter, picture, 0, nullptr); }, 0.5},
        {"an icon",
         [&](ZenCanvas& c) {
             c.bitblit(black, icon, {0, 0, 16, 8}, {20, 20}, 1, nullptr);
         },
         0.2},
        {"an icon on its ground",
         [&](ZenCanvas& c) {
             // The drawing colour is white like the page, so only the ground can be seen, which is
             // painted because the flag before the matrix is 0.
             c.bitblit(look("white"), icon, {0, 0, 16, 8}, {20, 20}, 0, nullptr);
         },
         0.2},
        {"an enlarged icon", [&](ZenCanvas& c) { c.bitblit(black, larger, icon, 1, nullptr); }, 0.5},
        {"stripes",
         [&](ZenCanvas& c) {
             c.rectangle(stripes, {20, 20, 100, 100}, 1, nullptr);
         },
         1},
        {"stripes on what is there",
         [&](ZenCanvas& c) {
             c.rectangle(stippled, {20, 20, 100, 100}, 1, nullptr);
         },
         1},
        {"tiles",
         [&](ZenCanvas& c) {
             // The area begins on a multiple of the tile size and holds three by five whole tiles
             // of 30 x 20.
             c.rectangle(tiled, {30, 20, 90, 100}, 1, nullptr);
         },
         1},
        {"a page that is turned and stretched",
         [&](ZenCanvas& c) {
             auto* paper = dynamic_cast<ZenPSCanvas*>(&c);
             // The document gets the matrix for the whole page, the bitmap gets it with the
             // drawing; both have to look alike. The matrix is set before anything is drawn.
             if (paper)
                 paper->setTransformer(stretched);
             c.polyLine(black, 3, triangle, 1, paper ? nullptr : &stretched);
         },
         1},
        {"only what a drawing may cover",
         [&](ZenCanvas& c) {
             c.prepare(&clip);
             c.rectangle(black, {0, 0, 200, 100}, 1, nullptr);
             c.end();
             // This square lies outside the clip and appears only if end has lifted the limit. Its
             // 400 pixels are 1.3 percent, above the allowed 0.5.
             c.rectangle(black, {0, 0, 20, 20}, 1, nullptr);
         },
         0.5},
        {"only what a clip shows, twice",
         [&](ZenCanvas& c) {
             for (int i = 0; i < 2; ++i) {
                 // The second round sets a clip while one is still in force, and must neither fail
                 // nor shrink the area.
                 c.setClip(&clip);
                 c.rectangle(black, {0, 0, 200, 100}, 1, nullptr);
             }
             c.setClip(nullptr);
             // Taking away a clip that is already gone must do no harm; the square drawn next has
             // to be visible.
             c.setClip(nullptr);
             c.rectangle(black, {0, 0, 20, 20}, 1, nullptr);
         },
         0.5},
    };
    for (const auto& drawing : drawings)
        EXPECT_LE(difference(drawing.draw), drawing.allowed) << drawing.what;
}

TEST_F(PostScriptTest, TextStandsWhereTheWindowShowsIt)
{
    // Printed letters look a little different, so the test only compares their places, as bars in a coarse grid.
    ZenMakeUp* bold = director->makeUpFont(director->defaultMakeUp(), director->font("%courier-24-B"));
    const Zen2dMatrix quarter(0, -1, 1, 0, 150, 20), down(Zen2dPoint(0, 50));
    const struct {
        const char* what;
        std::function<void(ZenCanvas&)> draw;
    } texts[] = {
        {"from the left",
         [&](ZenCanvas& c) {
             // Parentheses delimit strings in PostScript, so they have to be escaped to appear in
             // the text.
             c.string(bold, {10, 60}, "HH(H)", 0, ZenLeft, -1, nullptr);
         }},
        {"centred",
         [&](ZenCanvas& c) {
             c.string(bold, {100, 60}, "HHHH", 0, ZenCentre, -1, nullptr);
         }},
        {"to the right",
         [&](ZenCanvas& c) {
             // The last letter lies outside ASCII. As the text ends at the given place, a wrong
             // width for it would shift all the letters.
             c.string(bold, {190, 60}, "HHHH\xC9", 0, ZenRight, -1, nullptr);
         }},
        {"moved",
         [&](ZenCanvas& c) {
             c.string(bold, {10, 60}, "HHHH", 0, ZenLeft, -1, &down);
         }},
        {"turned", [&](ZenCanvas& c) { c.string(bold, quarter, "HHHH", 0, nullptr); }},
    };
    for (const auto& text : texts)
        EXPECT_LE(difference(text.draw), 3) << text.what;
}

TEST_F(PostScriptTest, AttributesAreWrittenWhenTheyChange)
{
    auto* out = new std::stringbuf;
    // A stream does not delete its buffer, so this pointer owns it and the text can still be read
    // after finished. It is declared before the canvas and therefore outlives it.
    const std::unique_ptr<std::stringbuf> text(out);
    ZenPSCanvas canvas(director.get(), 0, 0);
    const Zen2dRect box(10, 20, 100, 50);
    auto* const document = new std::ostream(out);
    document->imbue(test::ownLocale()); // printers do not understand numbers of this locale
    canvas.init(document, &box);
    const std::string start = text->str();
    // PostScript counts upwards from the bottom of a page that is 842 high. The box from 20 to 70
    // below the top therefore reaches from 772 to 822.
    EXPECT_TRUE(
        start.starts_with("%!PS-Adobe-2.0 EPSF-2.0\n%%Creator: Zen Dump module\n%%BoundingBox: 10 772 110 822\n"));
    const Zen2dRect high(0, 0, 100, 1000); // higher than the page
    auto* other = new std::stringbuf;
    const std::unique_ptr<std::stringbuf> otherText(other);
    ZenPSCanvas(director.get(), 0, 0).init(new std::ostream(other), &high);
    // A box of 1000 reaches below the page: 842 - 1000 is -158.
    EXPECT_THAT(otherText->str(), testing::HasSubstr("%%BoundingBox: 0 -158 100 842\n"));
    EXPECT_TRUE(start.ends_with("%%BeginPageSetup\n 0 842 t 1 -1 scale\n/Courier findfont sf\n%%EndPageSetup\n"));

    // The first point occurs twice but is written only once.
    const Zen2dPoint line[] = {{0, 0}, {0, 0}, {10, 5}};
    ZenMakeUp* red = director->makeUpFont(look("red"), director->font("%times-14-BI"));
    canvas.polyLine(red, 3, line, 0, nullptr);
    canvas.polyLine(director->makeUpLineWidth(red, 3), 3, line, 0, nullptr);
    // The first line writes each attribute, the second only the width that changed. Red has a
    // brightness of 76 out of 255, which is 0.298039.
    EXPECT_EQ(text->str().substr(start.size()),
              "0.298039 setgray\n/Times-BoldItalic findfont 14 scalefont sf\n[] 0 setdash\n0 slw\nn 0 0 mt 10 5 lt s\n"
              "3 slw\n\nn 0 0 mt 10 5 lt s\n");
    canvas.push(director->font("fixed"));
    EXPECT_THAT(text->str(), testing::HasSubstr("/Helvetica findfont  12 scalefont sf\n"));
    canvas.newPage();
    // Measured after the page has begun, so that only the output of the next line is looked at.
    const std::size_t first = text->str().size();
    canvas.polyLine(red, 3, line, 0, nullptr);
    EXPECT_TRUE(text->str().substr(first).starts_with("0.298039 setgray\n/Times-BoldItalic"))
        << "the printer forgets them with each page";
    canvas.finished();
    EXPECT_TRUE(text->str().ends_with("showpage\n%%Trailer\n%%Pages: 2\n%%EOF\n"));
}

TEST_F(PostScriptTest, WithoutADocumentNothingIsDrawn)
{
    // One canvas goes through all the cases, so their order matters: each starts from the state
    // that the one before has left.
    ZenPSCanvas canvas(director.get(), 0, 0);
    const std::string before = folder.path() + "/before.ps";
    const struct {
        const char* what;
        std::function<void()> prepare;
    } cases[] = {
        {"not yet", [] {}},
        {"no longer", [&] { canvas.init(before.c_str(), nullptr), canvas.finished(); }},
        {"not in the one before, when a file cannot be opened",
         [&] { canvas.init(before.c_str(), nullptr), canvas.init("/no/such/folder/page.ps", nullptr); }},
    };
    for (const auto& c : cases) {
        // Runs before the capture, so messages about opening files are not part of the comparison.
        c.prepare();
        testing::internal::CaptureStdout();
        // Two drawings are made but one message is expected: it is not repeated until init has
        // been called again.
        for (int i = 0; i < 2; ++i)
            canvas.rectangle(director->defaultMakeUp(), {1, 2, 3, 4}, 1, nullptr);
        EXPECT_EQ(testing::internal::GetCapturedStdout(), "ZenPSCanvas::setCurrentMakeUp: file not opened\n") << c.what;
    }
}

TEST_F(PostScriptTest, AFullDiskIsReported)
{
    ZenPSCanvas canvas(director.get(), 0, 0);
    canvas.init("/dev/full", nullptr);
    canvas.rectangle(director->defaultMakeUp(), {1, 2, 3, 4}, 1, nullptr);
    // Opening the device and drawing succeed quietly or not, but the report has to come from
    // finished, so the capture starts only here.
    testing::internal::CaptureStdout();
    canvas.finished();
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "ZenPSCanvas::finished: the document could not be written\n");
}

} // namespace
