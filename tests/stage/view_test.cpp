/*
 * Checks what a stage shows after zooming, scrolling and resizing, and how its grid snaps and is
 * drawn. Most tests put boxes on a white window of 300 by 200 pixels, change the view or the size,
 * and then compare single pixels, whole pictures or the boxes of the actors. Zooming and scrolling
 * change only the transformer of the stage, while resizing moves actors according to their
 * attachments, and several tests make sure that the two do not mix. Resizes mostly go straight to
 * handleResize, without waiting for the server.
 */
#include "picture.h"

#include <zen/grid.h>

#include <gmock/gmock.h>

#include <array>
#include <cmath>

namespace {

TEST_F(PictureTest, ZoomingAndScrollingMoveWhatIsSeen)
{
    // Scrolled by 10 the box covers x from 60 to 79. Scaled by 2 and 3 around its corner (60, 50)
    // it then covers 60 to 99 and 50 to 109, hence the pixels on both sides of these edges.
    addBox({50, 50, 20, 20});
    stage->translate(10, 0);
    EXPECT_EQ(colourAt(55, 60), white);
    EXPECT_EQ(colourAt(75, 60), red);

    stage->zoom({60, 50}, 2, 3); // this corner stays where it is
    EXPECT_EQ(colourAt(59, 49), white);
    EXPECT_EQ(colourAt(60, 50), red);
    EXPECT_EQ(colourAt(99, 109), red);
    EXPECT_EQ(colourAt(100, 110), white);

    // A copy, because the pointer leads to the matrix that the stage itself uses.
    const Zen2dMatrix before = *stage->transformer();
    // A factor of 0 would press everything into a line, with no way back from window to stage. It
    // must be refused, and the old view kept.
    stage->zoom({60, 50}, 0, 1);
    EXPECT_EQ(messages(), "ZenStage::zoom: invalid transformer.\n");
    EXPECT_EQ(stage->contentsBBox(stage->transformer()), stage->contentsBBox(&before));

    stage->fitTransformerToContents();
    EXPECT_EQ(colourAt(1, 1), red);
    EXPECT_EQ(colourAt(298, 198), red);
    stage->toStage(nullptr);
    EXPECT_EQ(stage->transformer(), nullptr);
    EXPECT_EQ(stage->contentsBBox(nullptr), Zen2dRect(50, 50, 20, 20));
}

// A key that is held down zooms many times a second, as far as it goes.
TEST_F(PictureTest, ThereIsAWayBackFromTheFurthestZoom)
{
    addBox({50, 50, 20, 20})->setSelected(1);
    const auto before = picture();
    int steps = 0;
    // The refused zoom is counted too, since its message is seen only at the next check. If none
    // is refused within 200 steps, the way back is one step short and the pictures differ.
    for (; steps < 200 && messages().empty(); ++steps)
        stage->zoom({150, 100}, 2, 2);
    for (; steps > 1; --steps) // the last zoom was refused, and needs no way back
        stage->zoom({150, 100}, 0.5f, 0.5f);
    EXPECT_EQ(picture(), before);
}

TEST_F(PictureTest, HooksHearOfANewTransformerOnce)
{
    struct Hook : ZenStageHook {
        // Notes the horizontal shift before and after each change. Both matrices are used without
        // a check, so a stage without a transformer has to pass an identity and not null.
        void transformer(const Zen2dMatrix* now, const Zen2dMatrix* before) override
        {
            for (const Zen2dMatrix* matrix : {before, now}) {
                float x, y;
                matrix->getValues(x, y);
                places.push_back(static_cast<int>(x));
            }
        }
        unsigned long deletedByStage() const override { return 0; }
        std::vector<int> places;
    } hook;
    stage->install(&hook);
    const Zen2dMatrix identity;
    stage->toStage(&identity);
    // An identity, no transformer and a shift by nothing all look the same, so no hook may be
    // called.
    stage->toStage(nullptr);
    stage->translate(0, 0);
    EXPECT_THAT(hook.places, testing::IsEmpty());
    stage->translate(5, 0);
    // Setting the present matrix again is no change. The next call adds the matrix to itself and
    // has to read its argument before it overwrites it: 5 becomes 10.
    stage->toStage(stage->transformer());
    stage->addTransformer(*stage->transformer());
    stage->toStage(nullptr);
    EXPECT_THAT(hook.places, testing::ElementsAre(0, 5, 5, 10, 10, 0));
}

class StageSizeTest : public PictureTest {
protected:
    // Changes only the width, as if the server had reported it; the height stays 200.
    void resizeTo(unsigned int width) { stage->handleResize(stage->bbox(), {100, 100, width, 200}); }
};

TEST_F(StageSizeTest, ScrollingAndZoomingMoveNoActor)
{
    TestActor* const left = addBox({10, 30, 40, 50});
    left->setAttachment(ZenLeft, ZenFixed, 10);
    TestActor* const right = addBox({150, 30, 40, 50});
    // The right edge is at 190, which is 110 from the border of a window 300 wide. At 301 the
    // actor must be at 301 - 110 - 40 = 151, whatever the zoom and the shift are.
    right->setAttachment(ZenRight, ZenFixed, 110);
    stage->translate(50, 0);
    stage->zoom({0, 0}, 0.5f, 0.5f);
    ZenUpdateStageAttachment(right); // an application calls this after it has moved an actor
    resizeTo(301);
    EXPECT_EQ(left->rect.x, 10);
    EXPECT_EQ(right->rect.x, 151);
}

// While the user drags the border to and fro, the window is resized at each step.
TEST_F(StageSizeTest, ActorsComeBackWithTheWindow)
{
    // With steps of 1 a place of 100 would become 100.25 and be rounded to 100 again each time,
    // and so never move. The places must therefore be computed from an unrounded or an earlier
    // state.
    for (const int step : {1, 7, 400}) {
        SCOPED_TRACE(step);
        // The width is set before the actor is added, so its attachments are measured in a window
        // of 400.
        resizeTo(400);
        TestActor* const actor = addBox({100, 10, 50, 20});
        for (const ZenPosition side : {ZenLeft, ZenRight, ZenHorizontal})
            actor->setAttachment(side, ZenElastic, 0);
        for (int width = 400; width < 800; width += step)
            resizeTo(static_cast<unsigned int>(width));
        resizeTo(800);
        // Place and width are both elastic, so twice the window gives twice of each.
        EXPECT_EQ(actor->rect, Zen2dRect(200, 10, 100, 20));
        for (int width = 800; width > 20; width -= step)
            resizeTo(static_cast<unsigned int>(width));
        resizeTo(400);
        EXPECT_EQ(actor->rect, Zen2dRect(100, 10, 50, 20));

        actor->rect.x = 40; // the application moves the actor: the next resize starts from this place
        resizeTo(800);
        EXPECT_EQ(actor->rect.x, 80);
        // The fixed distance now wins: an elastic side would have gone from 80 back to 40.
        actor->setAttachment(ZenLeft, ZenFixed, 10);
        resizeTo(400);
        EXPECT_EQ(actor->rect.x, 10);
        stage->remove(actor, 1);
    }
}

TEST_F(StageSizeTest, ABufferedStageIsDrawnOnceAfterEverybodyKnows)
{
    addBox({10, 10, 20, 20})->setAttachment(ZenLeft, ZenElastic, 0);
    stage->useDoubleBuffer(1);
    DrawingHook hook;
    stage->install(&hook);
    // Would still be -1 if the callback had not run at all.
    int drawsBefore = -1;
    // The callback is a function without captures, so both pointers travel through its void
    // pointer. The pair has to live until the resize is over.
    const std::pair<DrawingHook*, int*> data(&hook, &drawsBefore);
    stage->onResize(
        [](ZenView*, const Zen2dRect&, const Zen2dRect&, void* both) {
            const auto& [noted, draws] = *static_cast<const std::pair<DrawingHook*, int*>*>(both);
            *draws = noted->draws;
        },
        const_cast<std::pair<DrawingHook*, int*>*>(&data));
    resizeTo(600);
    // Nothing was drawn yet when the callback ran, so an application can still move actors without
    // a second drawing.
    EXPECT_EQ(drawsBefore, 0);
    EXPECT_EQ(hook.draws, 1);
    EXPECT_EQ(hook.area, Zen2dRect(0, 0, 600, 200));
}

TEST_F(StageSizeTest, AWindowEnlargedByTheApplicationIsDrawnToItsEdge)
{
    stage->useDoubleBuffer(1);
    // Lies beyond the old edge at 300, so it shows only if the buffer has grown too.
    stage->append(new TestActor(director.get(), {350, 10, 20, 20}, "red"), 0);
    stage->resize(400, 200);
    stage->drawAll(nullptr, 1); // before the server has told the stage of its new size
    // The new size arrives as an event, and the buffer has to follow it.
    EXPECT_TRUE(waitUntil([&] { return stage->hasDoubleBuffer()->width() == 400; }));
    EXPECT_EQ(colourAt(360, 20), red);
    EXPECT_EQ(colourAt(390, 20), white);
}

TEST_F(StageSizeTest, AMovedWindowOnlyHasAnotherPlace)
{
    TestActor* const actor = addBox({10, 10, 20, 20});
    // The actor stands at 10 but is attached at 50, so any real resize would move it. A mere move
    // of the window must leave it there, draw nothing and call no resize callback.
    actor->setAttachment(ZenLeft, ZenFixed, 50);
    actor->draws = 0;
    stage->onResize([](ZenView*, const Zen2dRect&, const Zen2dRect&, void*) { ADD_FAILURE(); }, nullptr);
    // Another place, but the same width and height.
    stage->handleResize(stage->bbox(), {7, 8, 300, 200});
    EXPECT_EQ(stage->bbox(), Zen2dRect(7, 8, 300, 200));
    EXPECT_EQ(actor->rect.x, 10);
    EXPECT_EQ(actor->draws, 0);
}

TEST_F(StageSizeTest, TheWindowFitsItsContents)
{
    // The window begins at 0 or at the contents, whichever is less: from -10 to 90 makes a width
    // of 100, and from 0 to 55 a height of 55. In the second half 0 to 120 and -5 to 45 make 120
    // and 50.
    addBox({-10, 5, 100, 50});
    stage->fitToContents();
    EXPECT_EQ(stage->width(), 100u);
    EXPECT_EQ(stage->height(), 55u);
    stage->empty(1);
    addBox({20, -5, 100, 50});
    stage->fitToContents();
    EXPECT_EQ(stage->width(), 120u);
    EXPECT_EQ(stage->height(), 50u);
}

class GridTest : public PictureTest {
protected:
    // Gives the stage a grid with the same step and interval in both directions; the caller keeps
    // the pointer only to change the grid.
    ZenStageGrid* makeGrid(const Zen2dPoint& origin, unsigned long step, unsigned long interval = 1)
    {
        auto* const grid = new ZenStageGrid(director->defaultMakeUp(), origin, step, step, 1, 1, interval, interval);
        stage->setGrid(grid);
        return grid;
    }
    bool hasDot(int x, int y) { return colourAt(x, y) != white; }
};

TEST_F(GridTest, PointsSnapToTheNearestLine)
{
    // A point half way goes to the greater line: 5 to 10, but -5 to 0. With the origin at 3 the
    // lines are 3, 13 and so on, so 16 goes to 13. The last case lies so near the least int that
    // the line below it cannot be represented.
    const struct {
        Zen2dPoint origin, point, snapped;
    } cases[] = {
        {{0, 0}, {7, 3}, {10, 0}},     {{0, 0}, {5, 5}, {10, 10}},
        {{0, 0}, {4, 4}, {0, 0}},      {{0, 0}, {-7, 3}, {-10, 0}},
        {{0, 0}, {-5, -16}, {0, -20}}, {{3, 3}, {14, 7}, {13, 3}},
        {{3, 3}, {16, 9}, {13, 13}},   {{0, 0}, {-2147483643, 0}, {-2147483640, 0}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.point.x << ", " << c.point.y);
        EXPECT_EQ(makeGrid(c.origin, 10)->snap(c.point), c.snapped);
    }
    ZenStageGrid* const grid = makeGrid({0, 0}, 10);
    // A step of 0 means no lines in this direction: y stays 7 while x still snaps to 10.
    grid->verticalStep = 0;
    EXPECT_EQ(grid->snap({7, 7}), Zen2dPoint(10, 7));
    grid->snapping = 0;
    EXPECT_EQ(grid->snap({7, 7}), Zen2dPoint(7, 7));
}

TEST_F(GridTest, PointsOfAZoomedWindowSnapToWhatIsSeen)
{
    EXPECT_EQ(stage->snapToGrid({12, 12}), Zen2dPoint(12, 12));
    makeGrid({0, 0}, 10);
    stage->zoom({0, 0}, 2, 2);
    // The window point (12, 12) is (6, 6) on the stage, snaps to (10, 10) there, and is seen at
    // (20, 20).
    EXPECT_EQ(stage->snapToGrid({12, 12}), Zen2dPoint(20, 20));
}

TEST_F(GridTest, DotsStandBehindTheActors)
{
    // Every second line has dots, so they stand at x = 3, 19, 35 and y = 5, 21, 37. The one at
    // (35, 37) is hidden by the box.
    ZenStageGrid* const grid = makeGrid({3, 5}, 8, 2);
    grid->setForeground(director->color("blue", 0));
    addBox({30, 30, 10, 10});
    stage->drawAll(nullptr, 1);
    EXPECT_EQ(colourAt(19, 21), blue);
    EXPECT_FALSE(hasDot(11, 21)); // only every second column of the grid has dots
    EXPECT_EQ(colourAt(35, 37), red);

    stage->zoom({0, 0}, 0.2f, 0.2f); // the points of the grid lie 3.2 pixels apart
    const auto pixels = picture();
    // Dots this close would only make the window grey, so none may be drawn.
    EXPECT_EQ(std::count(pixels.begin(), pixels.end(), blue), 0);
}

// Wherever a part is drawn again, its dots fit to those around it, however the stage is turned and scaled.
TEST_F(GridTest, PartsOfTheGridFitTogether)
{
    makeGrid({3, 3}, 13);
    // Unscaled, made smaller, also shifted, scaled in one direction only, turned by a quarter and
    // turned by 20 degrees around the middle.
    const Zen2dMatrix views[] = {Zen2dMatrix(),
                                 Zen2dMatrix(0.4f, 0.4f),
                                 Zen2dMatrix(0.4f, 0, 0, 0.4f, 150, 100),
                                 Zen2dMatrix(2.5f, 0, 0, 1, -70, 20),
                                 Zen2dMatrix(0, 1, -1, 0, 100, 200),
                                 Zen2dMatrix({150, 100}, 20)};
    for (const Zen2dMatrix& view : views) {
        SCOPED_TRACE(&view - views);
        stage->toStage(&view);
        const auto whole = freshPicture();
        // More than 50 pixels must be coloured, or an empty grid would pass the comparison below.
        EXPECT_LT(std::count(whole.begin(), whole.end(), white), std::ssize(whole) - 50);
        // The parts are 23 by 17 pixels and the step is 13, so the dots fall on other places in
        // each part, also on its edges. The last parts reach beyond the window.
        for (int x = 0; x < 300; x += 23)
            for (int y = 0; y < 200; y += 17) {
                const Zen2dRegion part(Zen2dRect(x, y, 23, 17));
                stage->drawAll(&part, 1);
            }
        EXPECT_EQ(picture(), whole);
    }
}

} // namespace
