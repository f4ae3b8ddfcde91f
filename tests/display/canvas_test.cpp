/*
 * Compares drawings with rows of letters, one per pixel: shapes on small canvases, shapes with
 * coordinates beyond what X can send, clips and one-bit bitmaps. The two tables hold a name, a
 * function that draws and the rows to expect. Entries of the first table get a new canvas each;
 * those of the second share a bitmap and a window, which are painted black before every entry.
 * One-bit canvases have no colours to name, so bits() shows them as 0 and 1.
 */
#include "drawing.h"

#include <zen/cursor.h>
#include <zen/line_style.h>
#include <zen/pattern.h>
#include <zen/view.h>

#include <X11/Xlib.h>

#include <functional>

namespace {

using CanvasTest = DrawingTest;

struct Shape {
    const char* name;
    // Gets canvas and make-up from the test, because the tables are set up before any test has a
    // director.
    std::function<void(const ZenCanvas&, const ZenMakeUp*)> draw;
    // The list does not own its array. The array lasts here because the tables are initialised
    // with braces at namespace scope; a Shape filled in another way could keep a list whose array
    // is gone.
    std::initializer_list<const char*> expected;
};

// Each is drawn on a canvas of 8 x 6 pixels.
const Shape shapes[] = {
    {"equal points draw nothing",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) {
         const Zen2dPoint points[] = {{3, 3}, {3, 3}, {3, 3}, {3, 3}, {3, 3}};
         canvas.polyLine(red, 5, points, 0, nullptr);
     },
     {"........", "........", "........", "........", "........", "........"}},
    {"an open line, with points that repeat",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) {
         // Repeated points add nothing to the line, and its last point is part of it: the column
         // at x = 6 reaches down to y = 4.
         const Zen2dPoint points[] = {{1, 1}, {1, 1}, {6, 1}, {6, 1}, {6, 4}};
         canvas.polyLine(red, 5, points, 0, nullptr);
     },
     {"........", ".rrrrrr.", "......r.", "......r.", "......r.", "........"}},
    {"a filled polygon",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) {
         // A filled shape leaves out its right and lower edges: from 1 to 5 it covers the columns
         // 1 to 4, and from 1 to 3 the rows 1 and 2.
         const Zen2dPoint points[] = {{1, 1}, {5, 1}, {5, 3}, {1, 3}};
         canvas.polyLine(red, 4, points, 1, nullptr);
     },
     {"........", ".rrrr...", ".rrrr...", "........", "........", "........"}},
    {"a polygon of a scaled drawing",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) {
         const Zen2dPoint points[] = {{1, 0}, {3, 0}, {3, 2}, {1, 2}};
         const Zen2dMatrix twice(2, 2);
         canvas.polyLine(red, 4, points, 1, &twice);
     },
     {"..rrrr..", "..rrrr..", "..rrrr..", "..rrrr..", "........", "........"}},
    {"points, also those of a scaled drawing",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) {
         // The matrix moves a point but does not enlarge it: (3, 2) becomes the single pixel (6,
         // 4).
         const Zen2dPoint points[] = {{0, 0}, {1, 1}, {3, 2}};
         const Zen2dMatrix twice(2, 2);
         canvas.points(red, 3, points, &twice);
     },
     {"r.......", "........", "..r.....", "........", "......r.", "........"}},
    {"an outline as wide and as high as its rectangle",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) { canvas.rectangle(red, Zen2dRect(1, 1, 6, 4), 0, nullptr); },
     {"........", ".rrrrrr.", ".r....r.", ".r....r.", ".rrrrrr.", "........"}},
    {"an outline without a width",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) { canvas.rectangle(red, Zen2dRect(2, 1, 0, 3), 0, nullptr); },
     {"........", "..r.....", "..r.....", "..r.....", "........", "........"}},
    {"an outline of one pixel",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) { canvas.rectangle(red, Zen2dRect(2, 1, 1, 1), 0, nullptr); },
     {"........", "..r.....", "........", "........", "........", "........"}},
    {"a filled rectangle through a matrix",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) {
         const Zen2dMatrix twice(2, 2);
         canvas.rectangle(red, Zen2dRect(1, 1, 2, 1), 1, &twice);
     },
     {"........", "........", "..rrrr..", "..rrrr..", "........", "........"}},
    {"the quarter of a circle at its right top",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) {
         // The angles are the start and the end in degrees, against the clock from the right: from
         // (6, 5) up to (1, 0) around the centre (1, 5).
         canvas.arc(red, Zen2dRect(-4, 0, 10, 10), 0, 90, 0, nullptr);
     },
     {".rrr....", "....r...", ".....r..", "......r.", "......r.", "......r."}},
    {"the smallest circle",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) { canvas.arc(red, Zen2dRect(2, 2, 1, 1), 0, 360, 1, nullptr); },
     {"........", "........", "...r....", "..rr....", "........", "........"}},
    {"a curve that is flat",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) {
         const Zen2dPoint control[] = {{1, 2}, {2, 2}, {4, 2}, {6, 2}};
         canvas.bezier(red, 4, control, 0, nullptr);
     },
     {"........", "........", ".rrrrrr.", "........", "........", "........"}},
    {"a flat one of a scaled drawing",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) {
         const Zen2dPoint control[] = {{0, 1}, {1, 1}, {2, 1}, {3, 1}};
         const Zen2dMatrix twice(2, 2);
         canvas.bezier(red, 4, control, 0, &twice);
     },
     {"........", "........", "rrrrrrr.", "........", "........", "........"}},
    {"a curve with too few points for one",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) {
         // A cubic curve needs four points; the two here are joined by a straight line.
         const Zen2dPoint control[] = {{1, 2}, {4, 2}};
         canvas.bezier(red, 2, control, 0, nullptr);
     },
     {"........", "........", ".rrrr...", "........", "........", "........"}},
};

// The same drawings, with coordinates that are too large for X. The canvas shows 8 x 6 pixels of them.
const Shape hugeShapes[] = {
    {"a line from corner to corner",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) {
         // X sends coordinates as signed 16-bit numbers, in which 100000 would arrive as -31072.
         // The line has to be cut to the range first, and without a change of its slope.
         canvas.line(red, {-100000, -100000}, {100000, 100000}, nullptr);
     },
     {"r.......", ".r......", "..r.....", "...r....", "....r...", ".....r.."}},
    {"a line that leaves and comes back",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) {
         const Zen2dPoint points[] = {{0, 1}, {70000, 1}, {70000, 4}, {-70000, 4}};
         canvas.polyLine(red, 4, points, 0, nullptr);
     },
     {"........", "rrrrrrrr", "........", "........", "rrrrrrrr", "........"}},
    {"a line beside the canvas",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) {
         // 65538 is 65536 + 2, so cut down to 16 bits the line would show up in column 2.
         canvas.line(red, {65538, 0}, {65538, 5}, nullptr);
     },
     {"........", "........", "........", "........", "........", "........"}},
    {"a polygon around a part of it",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) {
         const Zen2dPoint points[] = {{-90000, 2}, {90000, 2}, {90000, 90000}, {-90000, 90000}};
         canvas.polyLine(red, 4, points, 1, nullptr);
     },
     {"........", "........", "rrrrrrrr", "rrrrrrrr", "rrrrrrrr", "rrrrrrrr"}},
    {"a rectangle that begins in the middle",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) {
         canvas.rectangle(red, Zen2dRect(4, -70000, 100000, 100000), 1, nullptr);
     },
     {"....rrrr", "....rrrr", "....rrrr", "....rrrr", "....rrrr", "....rrrr"}},
    {"its outline",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) {
         // Cutting the outline to what X can take must not add a side at the right or at the
         // bottom, where the real sides are far outside.
         canvas.rectangle(red, Zen2dRect(4, 2, 100000, 100000), 0, nullptr);
     },
     {"........", "........", "....rrrr", "....r...", "....r...", "....r..."}},
    {"points",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) {
         // In 16 bits the first and the last point would become (1, 1) and (3, 3), both on the
         // canvas.
         const Zen2dPoint points[] = {{65537, 1}, {2, 2}, {3, -65533}};
         canvas.points(red, 3, points, nullptr);
     },
     {"........", "........", "..r.....", "........", "........", "........"}},
    {"the left end of a circle",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) {
         // The centre is (100004, 0). Five rows below it the circle has moved by only 25 / 200000
         // of a pixel, so it looks like a straight column.
         canvas.arc(red, Zen2dRect(4, -100000, 200000, 200000), 0, 360, 0, nullptr);
     },
     {"....r...", "....r...", "....r...", "....r...", "....r...", "....r..."}},
    {"the upper left quarter of a disc",
     [](const ZenCanvas& canvas, const ZenMakeUp* red) {
         // The centre is (4, 3). 180 is the angle at which the sector ends and not its extent; as
         // an extent it would fill the rows from 3 down as well.
         canvas.arc(red, Zen2dRect(-99996, -99997, 200000, 200000), 90, 180, 1, nullptr);
     },
     {"rrrr....", "rrrr....", "rrrr....", "........", "........", "........"}},
};

// Writes 1 for any value but 0 and ends each row with a line break. A bitmap that cannot be read
// gives an empty string.
std::string bits(const ZenBitmap& bitmap)
{
    const ZenPixels pixels(bitmap, Zen2dRect(0, 0, bitmap.width(), bitmap.height()));
    std::string text;
    for (unsigned int y = 0; pixels && y < bitmap.height(); ++y) {
        for (unsigned int x = 0; x < bitmap.width(); ++x)
            text += pixels.value(x, y) ? '1' : '0';
        text += '\n';
    }
    return text;
}

} // namespace

TEST_F(CanvasTest, DrawsShapes)
{
    // X itself draws the outline of a rectangle one pixel wider and higher than its size. The
    // table expects otherwise: an outline of 6 x 4 at (1, 1) ends at x = 6 and y = 4, while a
    // width of 0 still leaves one column.
    for (const Shape& shape : shapes) {
        const auto canvas = black(8, 6);
        shape.draw(*canvas, paint("red"));
        EXPECT_EQ(picture(*canvas), rows(shape.expected)) << shape.name;
    }
}

TEST_F(CanvasTest, TheMakeUpSaysWhatIsFilledAndWhereDashesBegin)
{
    // An outer and an inner ring in one path, both in the same direction; the closing edge
    // retraces the step from (0, 0) to (2, 1). Inside the inner ring both rules count two: even,
    // so a hole for the even-odd rule, but not zero, so filled for the winding rule.
    const Zen2dPoint frame[] = {{0, 0}, {6, 0}, {6, 5}, {0, 5}, {0, 0}, {2, 1}, {4, 1}, {4, 3}, {2, 3}, {2, 1}};
    const unsigned char dashes[] = {2, 2};
    ZenMakeUp* const red = paint("red");
    const auto drawn = [this](auto draw) {
        const auto canvas = black(8, 6);
        draw(*canvas);
        return picture(*canvas);
    };
    const auto frameIn = [&](const ZenMakeUp* makeUp) {
        return drawn([&](ZenCanvas& canvas) { canvas.polyLine(makeUp, 10, frame, 1, nullptr); });
    };
    EXPECT_EQ(frameIn(red), rows({"rrrrrr..", "rr..rr..", "rr..rr..", "rrrrrr..", "rrrrrr..", "........"}));
    EXPECT_EQ(frameIn(director->makeUpFillRule(red, ZenFillWinding)),
              rows({"rrrrrr..", "rrrrrr..", "rrrrrr..", "rrrrrr..", "rrrrrr..", "........"}));

    // A pixel near the centre of the circle, below the chord of the quarter.
    const auto cornerOfQuarter = [&](const ZenMakeUp* makeUp) {
        // Rows are eight letters and a line break long, so index 4 * 9 is the pixel (0, 4). It
        // lies between the centre (0, 6) and the chord from (0, 0) to (6, 6), which makes it part
        // of the pie but not of the segment.
        return drawn(
            [&](ZenCanvas& canvas) { canvas.arc(makeUp, Zen2dRect(-6, 0, 12, 12), 0, 90, 1, nullptr); })[4 * 9];
    };
    EXPECT_EQ(cornerOfQuarter(red), 'r');
    EXPECT_EQ(cornerOfQuarter(director->makeUpArcMode(red, ZenArcChord)), '.');

    // Offset 1 begins inside the first dash: one pixel of it is left, then two are off and two are
    // on.
    for (const auto& [offset, line] : {std::pair(0, "rr..rr.."), {1, "r..rr..r"}}) {
        const ZenMakeUp* const dashed = director->makeUpLineStyle(red, director->lineStyle(2, dashes, offset, 0));
        EXPECT_EQ(drawn([&](ZenCanvas& canvas) { canvas.line(dashed, {0, 0}, {8, 0}, nullptr); }).substr(0, 8), line);
    }
}

TEST_F(CanvasTest, ShapesBeyondTheRangeOfXStayWhereTheyBelong)
{
    const auto bitmap = black(8, 6);
    // The server adds the place of the window on the screen to all coordinates, which makes them even larger.
    const ZenView window(director.get(), Zen2dRect(900, 700, 8, 6), "Huge", ZenOverrideRedirect, 1);
    // What is drawn on a window before it is viewable is lost, so the drawing has to wait for
    // this.
    ASSERT_TRUE(waitUntil([&] { return window.isViewable(); }));
    for (const ZenCanvas* canvas :
         {static_cast<const ZenCanvas*>(bitmap.get()), static_cast<const ZenCanvas*>(&window)})
        for (const Shape& shape : hugeShapes) {
            canvas->rectangle(paint("black"), Zen2dRect(0, 0, 8, 6), 1, nullptr);
            shape.draw(*canvas, paint("red"));
            EXPECT_EQ(picture(*canvas), rows(shape.expected)) << shape.name << " on a " << canvas->className();
        }
}

TEST_F(CanvasTest, AClipCutsOnlyItsOwnCanvas)
{
    const auto window = black(4, 2), other = black(4, 2);
    const Zen2dRegion clip(Zen2dRect(1, 0, 2, 1));
    const auto fill = [&](const ZenCanvas& canvas, const char* color) {
        canvas.rectangle(paint(color), Zen2dRect(0, 0, 4, 2), 1, nullptr);
    };
    // The clip applies from prepare to end. Drawing on the other canvas in between, in the same
    // colour, neither picks up the clip nor ends it for the first canvas.
    window->prepare(&clip);
    fill(*window, "red");
    fill(*other, "red");
    fill(*window, "blue");
    fill(*window, "red");
    window->end();
    EXPECT_EQ(picture(*window), rows({".rr.", "...."}));
    EXPECT_EQ(picture(*other), rows({"rrrr", "rrrr"}));

    fill(*window, "red");
    EXPECT_EQ(picture(*window), rows({"rrrr", "rrrr"}));
}

TEST_F(CanvasTest, AnEmptyRegionIsNoClip)
{
    const auto canvas = black(2, 1);
    Zen2dRegion clip(Zen2dRect(0, 0, 1, 1));
    canvas->setClip(&clip);
    ASSERT_TRUE(canvas->getClip());
    EXPECT_EQ(canvas->getClip()->rectangle(0), Zen2dRect(0, 0, 1, 1));

    const Zen2dRegion empty;
    canvas->setClip(&empty);
    EXPECT_FALSE(canvas->getClip());
    // At this point clip still holds its rectangle, so a count of 0 shows that the call empties
    // what it is given.
    canvas->getClip(clip);
    EXPECT_EQ(clip.count, 0);
    canvas->rectangle(paint("red"), Zen2dRect(0, 0, 2, 1), 1, nullptr);
    EXPECT_EQ(picture(*canvas), rows({"rr"}));
}

TEST_F(CanvasTest, BracketsThatDoNotMatchAreReported)
{
    const auto canvas = black(1, 1);
    testing::internal::CaptureStdout();
    canvas->prepare(nullptr);
    EXPECT_TRUE(canvas->isPrepared());
    canvas->end();
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "");

    testing::internal::CaptureStdout();
    // The stray end is reported, the prepare after it is accepted, and the next prepare is
    // reported because no end came in between.
    canvas->end();
    canvas->prepare(nullptr);
    canvas->prepare(nullptr);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "ZenCanvas::end must call ::before before ::end \n"
                                                      " ZenCanvas::prepare must call ::end after ::before\n");
}

TEST_F(CanvasTest, WithoutAWindowNothingReachesTheServer)
{
    const ZenMakeUp* red = paint("red");
    // The number of the next request stands still as long as nothing is sent. The make-up is
    // fetched before this line, and the canvas is destroyed before the number is read again, so
    // its destructor is covered too.
    const unsigned long before = XNextRequest(director->display());
    {
        ZenCanvas page(director.get(), 0, 100, nullptr);
        EXPECT_EQ(page.width(), 1u);
        const Zen2dRegion clip(Zen2dRect(0, 0, 1, 1));
        page.prepare(&clip);
        const Zen2dPoint point(0, 0);
        page.points(red, 1, &point, nullptr);
        page.string(red, point, "text", 0, ZenLeft, 1, nullptr);
        page.end();
    }
    EXPECT_EQ(XNextRequest(director->display()), before);
}

TEST_F(CanvasTest, AOneBitBitmapCanBeDrawnOn)
{
    ZenBitmap mask(director->rootCanvas(), 4, 2, 1);
    ZenMakeUp* erase = paint("green");
    // On one bit the make-up's colour does not matter: a plain copy draws ones, and the inverted
    // copy draws zeros, which clears the bitmap.
    erase->setMode(ZenDrawCopyInverted);
    mask.rectangle(erase, Zen2dRect(0, 0, 4, 2), 1, nullptr);
    const Zen2dRegion clip(Zen2dRect(1, 0, 9, 9));
    mask.setClip(&clip);
    mask.line(paint("red"), {0, 0}, {2, 0}, nullptr);

    EXPECT_EQ(bits(mask), "0110\n0000\n");
}

TEST_F(CanvasTest, AOneBitBitmapTakesTheShapesOfTheMakeUp)
{
    const unsigned char dashes[] = {2, 1};
    ZenMakeUp* plain = paint("red");
    // The plain make-up is drawn again after the wide and the dashed one, which were made from it,
    // to show that neither leaves a trace.
    const struct {
        const char* what;
        ZenMakeUp* makeUp;
        const char* line;
    } cases[] = {
        {"wide", director->makeUpLineWidth(plain, 3), "111111\n111111\n111111\n"},
        {"dashed", director->makeUpLineStyle(plain, director->lineStyle(2, dashes, 0, 0)), "000000\n110110\n000000\n"},
        {"plain again", plain, "000000\n111111\n000000\n"},
        {"patterned", director->makeUpPattern(plain, director->pattern("vert")), "000000\n010101\n000000\n"},
    };
    for (const auto& c : cases) {
        ZenBitmap mask(director->rootCanvas(), 6, 3, 1);
        ZenMakeUp* erase = paint("green");
        erase->setMode(ZenDrawCopyInverted);
        mask.rectangle(erase, Zen2dRect(0, 0, 6, 3), 1, nullptr);
        // The line starts at x = -6, two whole periods of 2 + 1 before the edge, so the visible
        // dashes begin with a full one: 110110.
        mask.line(c.makeUp, {-6, 1}, {9, 1}, nullptr);
        EXPECT_EQ(bits(mask), c.line) << c.what;
    }
}
