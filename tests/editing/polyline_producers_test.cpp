/*
 * Plays pointer and key gestures into a window to draw polylines, to turn dragged rectangles into
 * polylines and to edit the points of existing ones. A test installs a mode with setProducer,
 * sends presses, drags and releases, and reads the result back from the stage through the
 * fixture's line() and pointsOf(). The picture is checked during a gesture as well as after it,
 * because an outline has to be drawn whole while it is dragged and must vanish later. Steps within
 * a test share the stage, the pointer and the installed mode, so their order matters.
 */
#include <stage/gestures.h>

#include <zen/grid.h>
#include <zen/polyline.h>
#include <zen/polyline_producers.h>
#include <zen/relief.h>

#include <gmock/gmock.h>

#include <string>

#include <X11/keysym.h>

using testing::ElementsAre;

namespace {

using Points = std::vector<Zen2dPoint>;

class PolylineProducerTest : public GestureTest {
protected:
    // Gives null both for an index beyond the last actor and for an actor that is no polyline. The
    // array from objects() belongs to the caller, hence the unique_ptr; the actors in it still
    // belong to the stage.
    const Zen2dPolyline* line(unsigned int index = 0) const
    {
        unsigned int count;
        const std::unique_ptr<ZenActor*[]> actors(stage->objects(count));
        return index < count ? dynamic_cast<Zen2dPolyline*>(actors[index]) : nullptr;
    }
    // A null line counts as one without points, so a test can compare sizes even after its stage
    // was emptied.
    static Points pointsOf(const Zen2dPolyline* line)
    {
        return line ? Points(line->points(), line->points() + line->count()) : Points();
    }

    // The vector ends with this function, so the line is built with 1 as the argument after the
    // points; with 0 it would go on using the caller's array. The line comes back selected because
    // its points can be gripped by their handles only then.
    Zen2dPolyline* add(Points points, unsigned long filled = 0)
    {
        auto* const added = new Zen2dPolyline(director.get(), static_cast<unsigned int>(points.size()), points.data(),
                                              1, filled, nullptr);
        stage->append(added, 0);
        added->setSelected(1);
        return added;
    }
};

TEST_F(PolylineProducerTest, PressesPlaceThePointsOfALine)
{
    // Maps x to 2x + 10 and y to 2y + 20. The clicks below stay at the same pixels, so with this
    // matrix the press at (100, 80) has to store the point (45, 30).
    const Zen2dMatrix zoom(2, 0, 0, 2, 10, 20);
    for (const unsigned long filled : {0ul, 1ul})
        for (const Zen2dMatrix* transformer : {static_cast<const Zen2dMatrix*>(nullptr), &zoom}) {
            SCOPED_TRACE(testing::Message() << filled << (transformer ? "zoomed" : ""));
            stage->toStage(transformer);
            auto* const producer = new ZenMakePolylineProducer(stage, nullptr, filled, 3);
            stage->setProducer(producer);
            const auto before = picture();
            click(20, 30);
            drag(100, 30);
            EXPECT_NE(picture(), before) << "a rubber band";
            click(100, 30);
            drag(60, 90);
            EXPECT_TRUE(looksFresh());
            click(100, 80);
            click(105, 85, 3); // close to the last point, so that no point is added
            drag(200, 150);
            EXPECT_TRUE(looksFresh());

            // These are window positions. With a transformer they are taken back to the
            // coordinates of the stage, where the line keeps its points: (20, 30) becomes (5, 5)
            // and (100, 30) becomes (45, 5).
            Points expected = {{20, 30}, {100, 30}, {100, 80}};
            for (Zen2dPoint& point : expected)
                if (transformer)
                    transformer->inverse(point);
            ASSERT_TRUE(line());
            EXPECT_EQ(pointsOf(line()), expected);
            EXPECT_EQ(line()->filled(), filled);
            EXPECT_EQ(line()->layer(), 3);

            // A second line with the same mode shows that finishing the first one reset it. The
            // finishing click at (40, 126) is six pixels below the last point and becomes the
            // third point, whereas (105, 85) above, five pixels off on each axis, did not count.
            click(20, 120);
            click(40, 120);
            click(40, 126, 2);
            click(60, 120);
            click(90, 120, 2); // a line needs more than one point
            EXPECT_EQ(stage->cardinal(), 2u);
            EXPECT_EQ(pointsOf(line(1)).size(), 3u);
            stage->empty(1);
            delete producer;
        }
}

TEST_F(PolylineProducerTest, AnUnfinishedLineStaysWhateverEndsIt)
{
    // Ways in which a line can be cut off after two presses. The argument of empty() decides
    // whether the actor is deleted (1) or merely leaves the stage (0); in both cases the mode is
    // still installed and must let go of its line.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"another mode", [&] { stage->setProducer(nullptr); }},
        {"the mode is deleted", [&] { delete stage->producer(); }},
        {"the line is deleted", [&] { stage->empty(1); }},
        {"the line is taken away", [&] { stage->empty(0); }},
        {"the window is closed",
         [&] {
             // The new window is opened and stored before the old one is deleted, so the steps
             // after end() work on a living stage.
             delete std::exchange(stage, openStage({100, 100, 300, 200}));
         }},
    };
    for (const auto& [what, end] : ends) {
        SCOPED_TRACE(what);
        stage->setProducer(new ZenMakePolylineProducer(stage, nullptr, 1));
        click(20, 20), click(100, 20), drag(60, 80);
        end();
        // Moves on without a button to provoke an outline from a mode that still believes in its
        // line.
        drag(150, 100);
        EXPECT_TRUE(looksFresh());
        // The two clicks made points, the drag to (60, 80) did not. Where the line is still on the
        // stage it therefore has two points, and elsewhere line() is null and gives none.
        EXPECT_EQ(pointsOf(line()).size(), stage->cardinal() ? 2u : 0u);
        // Where a mode is still installed, it has to begin a new line here instead of continuing
        // the one that is gone.
        click(200, 20), click(250, 50), click(250, 50, 2);
        stage->setProducer(nullptr);
        stage->empty(1);
    }
}

// Shows in a label where the pointer is, before or after it draws its outline.
template<class Mode>
struct Measuring : Mode {
    Measuring(ZenStage* stage, ZenReliefLabel* label, bool isFirst) :
        Mode(stage, nullptr, 0), label(label), isFirst(isFirst)
    {
    }
    // The position is noted before the mode handles the event, so that an outline drawn in
    // response already comes with the new text.
    unsigned long input2d(const ZenEvent& event) override
    {
        place = std::to_string(event.x);
        return Mode::input2d(event);
    }
    // Changing the label asks for a redraw of its area in the middle of drawing the outline. Set
    // first, the label must not be painted over the outline afterwards; set last, it must not wipe
    // out the part that was just drawn.
    void expose2d(const Zen2dRegion* region) override
    {
        if (isFirst)
            label->setLabel(place.c_str());
        Mode::expose2d(region);
        if (!isFirst)
            label->setLabel(place.c_str());
    }
    ZenReliefLabel* const label;
    const bool isFirst;
    std::string place;
};

TEST_F(PolylineProducerTest, AnOutlineStaysWholeOverALabelThatItsModeChanges)
{
    // The label covers x from 50 to 110 and y from 40 to 80. An outline from (70, 20) to (90, 120)
    // crosses it: the line passes through it between x = 74 and x = 82, the rectangle with its
    // side at x = 70.
    auto* const label = new ZenReliefLabel(director.get(), {50, 40, 60, 40}, "", nullptr, ZenCentre, 2, 2, nullptr);
    stage->append(label, 0);
    for (const bool isFirst : {true, false})
        for (const bool isLine : {true, false})
            for (const bool isFinished : {true, false}) {
                SCOPED_TRACE(testing::Message() << isFirst << isLine << isFinished);
                if (isLine)
                    stage->setProducer(new Measuring<ZenMakePolylineProducer>(stage, label, isFirst));
                else
                    stage->setProducer(new Measuring<ZenMakePolylineRectangleProducer>(stage, label, isFirst));
                // A line takes its first point from a click and then follows the free pointer,
                // while a rectangle follows the pointer with the button held.
                press(70, 20);
                if (isLine)
                    release();
                for (const int x : {90, 100, 150}) {
                    drag(x, 120);
                    EXPECT_TRUE(looksFresh()) << x;
                }
                // Either the mode is taken away in the middle of the outline, or the gesture ends
                // in its regular way: a click of button 3 for the line, the release for the
                // rectangle.
                if (!isFinished)
                    stage->setProducer(nullptr);
                else
                    isLine ? click(140, 120, 3) : release();
                EXPECT_TRUE(looksFresh());
                stage->setProducer(nullptr);
                // An unfinished rectangle still has its button down here, which would spoil the
                // press of the next round.
                release();
            }
}

// Behind a question, for example, the window shows all that the gesture has changed so far.
TEST_F(PolylineProducerTest, WhatAGestureHasChangedIsDrawnBeforeTheApplicationGoesOn)
{
    struct Line : ZenMakePolylineProducer {
        using ZenMakePolylineProducer::addPoint;
        using ZenMakePolylineProducer::ZenMakePolylineProducer;
        // The using declaration above keeps the other overloads of addPoint visible, which this
        // override would hide. The base class runs first, so the check happens where an
        // application would add its own code. The flag starts as false, so the test also fails if
        // the override is not called.
        void addPoint(const Zen2dPoint& point, int position) override
        {
            ZenMakePolylineProducer::addPoint(point, position);
            isDrawn = !stage()->isDrawing();
        }
        bool isDrawn = false;
    };
    struct Edit : ZenEditPolylineProducer {
        using ZenEditPolylineProducer::ZenEditPolylineProducer;
        void activate2d(Zen2dPolyline* edited, long index, const Zen2dPoint& point) override
        {
            ZenEditPolylineProducer::activate2d(edited, index, point);
            isDrawn = !stage()->isDrawing();
        }
        bool isDrawn = false;
    };
    auto* const draw = new Line(stage);
    stage->setProducer(draw);
    click(20, 30);
    click(100, 30);
    EXPECT_TRUE(draw->isDrawn);

    add({{20, 100}, {100, 100}});
    auto* const edit = new Edit(stage);
    // With live set, the drag itself changes the line and calls activate2d, which is why the flag
    // is checked before the release.
    edit->live = 1;
    stage->setProducer(edit);
    press(100, 100);
    drag(120, 110);
    EXPECT_TRUE(edit->isDrawn);
    release();
}

TEST_F(PolylineProducerTest, ALineGoesOnWhenItsWindowComesBack)
{
    stage->setProducer(new ZenMakePolylineProducer(stage, nullptr, 0));
    click(20, 20), click(100, 20), drag(60, 80);
    hideAndShow();
    EXPECT_TRUE(looksFresh());
    // The click at (100, 80) adds the third point; the finishing click at the same place adds
    // none.
    click(100, 80), click(100, 80, 2);
    EXPECT_EQ(stage->cardinal(), 1u);
    EXPECT_THAT(pointsOf(line()), ElementsAre(Zen2dPoint(20, 20), Zen2dPoint(100, 20), Zen2dPoint(100, 80)));
}

TEST_F(PolylineProducerTest, ARectangleBecomesALine)
{
    stage->setProducer(new ZenMakePolylineRectangleProducer(stage, nullptr, 1, 2));
    const auto before = picture();
    // The corners are stored from the top left one by way of the top right one. A filled line
    // closes itself, so four points are enough and the first is not repeated.
    press(20, 30);
    drag(70, 60);
    EXPECT_NE(colourAt(40, 45), white) << "filled";
    release();
    click(200, 100); // a click alone makes no line
    EXPECT_EQ(stage->cardinal(), 1u);
    EXPECT_THAT(pointsOf(line()),
                ElementsAre(Zen2dPoint(20, 30), Zen2dPoint(70, 30), Zen2dPoint(70, 60), Zen2dPoint(20, 60)));
    stage->empty(1);
    EXPECT_EQ(picture(), before);
}

TEST_F(PolylineProducerTest, PointsAreDraggedInsertedAndRemoved)
{
    const Points triangle = {{50, 50}, {150, 50}, {150, 150}};
    // Goes by way of a halfway position, so that the point moves twice before the release.
    const auto move = [this](int x, int y, int toX, int toY, int button = 1) {
        press(x, y, button), drag((x + toX) / 2, toY), drag(toX, toY), release(button);
    };
    // No button is pressed: the key applies to the point under the pointer.
    const auto removeAt = [this](int x, int y) { drag(x, y), type(XK_Delete); };
    // Each gesture runs on a fresh line holding the points in before. Buttons 2 and 3 insert a
    // point where the press hits an edge; the one put into the closing edge of a filled line comes
    // first in the list. A press at (151, 49) still moves the point (150, 50) exactly to (170,
    // 30), as the point takes the place of the pointer. Delete refuses to leave a line with one
    // point, but a line that has just one can lose it.
    const struct {
        const char* what;
        Points before;
        unsigned long filled;
        std::function<void()> gesture;
        Points after;
    } cases[] = {
        {"the first", triangle, 0, [&] { move(50, 50, 20, 30); }, {{20, 30}, {150, 50}, {150, 150}}},
        {"one between", triangle, 0, [&] { move(151, 49, 170, 30); }, {{50, 50}, {170, 30}, {150, 150}}},
        {"the last", triangle, 1, [&] { move(150, 150, 170, 130); }, {{50, 50}, {150, 50}, {170, 130}}},
        {"past another one's handle",
         triangle,
         0,
         [&] { press(50, 50), drag(150, 50), drag(150, 50), drag(20, 20), release(); },
         {{20, 20}, {150, 50}, {150, 150}}},
        {"inserted", triangle, 0, [&] { move(100, 50, 100, 20, 3); }, {{50, 50}, {100, 20}, {150, 50}, {150, 150}}},
        {"inserted beside a point",
         triangle,
         0,
         [&] { move(52, 50, 100, 20, 3); },
         {{50, 50}, {100, 20}, {150, 50}, {150, 150}}},
        {"inserted into an edge",
         triangle,
         1,
         [&] { move(150, 100, 180, 100, 2); },
         {{50, 50}, {150, 50}, {180, 100}, {150, 150}}},
        {"inserted into the edge that closes it",
         triangle,
         1,
         [&] { move(100, 100, 70, 120, 2); },
         {{70, 120}, {50, 50}, {150, 50}, {150, 150}}},
        {"off the edges", triangle, 1, [&] { move(140, 80, 100, 100, 2); }, triangle},
        {"removed", triangle, 0, [&] { removeAt(150, 50); }, {{50, 50}, {150, 150}}},
        {"one of two", {{50, 50}, {150, 50}}, 0, [&] { removeAt(50, 50); }, {{50, 50}, {150, 50}}},
        {"the only one", {{50, 50}}, 0, [&] { removeAt(50, 50); }, {}},
        {"another key", triangle, 0, [&] { drag(50, 50), type(XK_a); }, triangle},
    };
    auto* const producer = new ZenEditPolylineProducer(stage);
    stage->setProducer(producer);
    // With live 0 the points change at the release, with live 1 during the drag; the result has to
    // be the same.
    for (const auto& c : cases)
        for (const unsigned long live : {0ul, 1ul}) {
            SCOPED_TRACE(testing::Message() << c.what << live);
            producer->live = live;
            Zen2dPolyline* const edited = add(c.before, c.filled);
            c.gesture();
            EXPECT_EQ(pointsOf(edited), c.after);
            // Leaves the line, so that a cursor shown for a handle or an edge has to be taken
            // back.
            drag(5, 5);
            EXPECT_EQ(stage->cursor(), nullptr);
            EXPECT_TRUE(looksFresh());

            // The temporary vector ends with this statement, so the test relies on setPoints
            // keeping points of its own when it is given 0. The same gesture is then repeated on a
            // line that may not be reshaped, and has to leave the triangle alone.
            edited->setPoints(3, Points(triangle).data(), 0);
            edited->setResizeable(0);
            c.gesture();
            EXPECT_EQ(pointsOf(edited), triangle) << "it refuses";
            stage->empty(1);
        }
}

TEST_F(PolylineProducerTest, AnOutlineShowsWhereAPointWillBe)
{
    stage->setProducer(new ZenEditPolylineProducer(stage));
    Zen2dPolyline* const edited = add({{50, 50}, {150, 50}, {150, 150}});
    const auto before = picture();
    press(150, 50);
    drag(100, 100);
    const auto outline = picture();
    EXPECT_NE(outline, before);
    // The mode is not live by default: until the release the line keeps its old point and just the
    // outline moves.
    EXPECT_EQ(edited->points()[1], Zen2dPoint(150, 50));
    EXPECT_EQ(freshPicture(), outline);
    // Point 1 is being dragged. It still exists among two points, so the drag goes on; after the
    // next change the line has a single point and the release finds nothing to move.
    edited->setPoints(2, Points{{10, 10}, {20, 10}}.data(), 0); // the application changes the points during the drag
    drag(110, 110);
    edited->setPoints(1, Points{{10, 10}}.data(), 0);
    release();
    EXPECT_TRUE(looksFresh());

    edited->setPoints(3, Points{{50, 50}, {150, 50}, {150, 150}}.data(), 0);
    // Now point 2 is held while the line shrinks to one point. Drawing the outline must notice
    // that its index is out of range and report it once.
    press(150, 150);
    edited->setPoints(1, Points{{10, 10}}.data(), 0);
    drag(100, 100);
    EXPECT_EQ(messages(), "ZenEditPolylineProducer::expose2d : Internal error.\n");
    EXPECT_TRUE(looksFresh());
    release();
}

TEST_F(PolylineProducerTest, TheCursorShowsWhatAPressWouldDo)
{
    stage->setProducer(new ZenEditPolylineProducer(stage));
    add({{50, 50}, {150, 50}, {150, 150}}, 1);
    // One pixel beside a point counts as its handle, (100, 50) lies on the upper edge, and (140,
    // 80) is inside the filled area but near no edge, where a press would do nothing.
    const struct {
        Zen2dPoint point;
        const char* cursor;
    } cases[] = {{{51, 51}, "cross"}, {{100, 50}, "dotbox"}, {{140, 80}, nullptr}, {{20, 20}, nullptr}};
    for (const auto& c : cases) {
        drag(c.point.x, c.point.y);
        EXPECT_EQ(stage->cursor(), c.cursor ? director->cursor(c.cursor) : nullptr) << c.point.x;
    }
}

} // namespace
