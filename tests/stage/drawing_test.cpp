/*
 * Checks what a stage really puts into its window by reading pixels back, after changes, redraws,
 * exposures and calls from within a redraw. PictureTest supplies the director, the stage and the
 * helpers that read colours and pictures. A typical test takes a picture, makes a change, and
 * compares the window with a freshly drawn picture or with the one taken before. Many tests run
 * once without and once with a double buffer, since the two draw along different paths. Counts
 * kept by test actors and hooks show where drawing must happen and where it must not. Tests with a
 * loop bring the shared stage back to a known state before the next round, or say why changes may
 * add up.
 */
#include "picture.h"

#include "foundation/place.h"

#include <zen/cluster.h>
#include <zen/folder.h>
#include <zen/ghost.h>
#include <zen/grid.h>
#include <zen/indexed_set.h>
#include <zen/link_image.h>
#include <zen/polyline.h>
#include <zen/stage_layer.h>

#include <support/windowmanager.h>

#include <X11/Xlib.h>

namespace {

// Batches nest. Two are opened here, so the first flushDrawing() only closes the inner one, and
// the drawing waits for the second.
TEST_F(PictureTest, ChangesOfOneBatchAreDrawnOnceAndOnlyWhereTheyAre)
{
    TestActor* const moved = addBox({10, 10, 20, 20});
    TestActor* const recoloured = addBox({100, 10, 20, 20});
    TestActor* const distant = addBox({200, 150, 20, 20});
    DrawingHook hook;
    stage->install(&hook);
    // Adding the box may have drawn it already, so the count starts again here.
    distant->draws = 0;

    stage->beginDrawing();
    moved->apply2d(Zen2dMatrix(Zen2dPoint(40, 0)));
    stage->beginDrawing();
    recoloured->setForeground(director->color("blue", 0));
    stage->flushDrawing(1);
    EXPECT_EQ(hook.draws, 0);
    stage->flushDrawing(1);

    EXPECT_EQ(hook.draws, 1);
    EXPECT_EQ(distant->draws, 0);
    // The box moves from x 10 to x 50. So (12, 12) lies in the place it left, which must be
    // erased, and (52, 12) in its new one.
    EXPECT_EQ(colourAt(12, 12), white);
    EXPECT_EQ(colourAt(52, 12), red);
    EXPECT_EQ(colourAt(102, 12), blue);
}

TEST_F(PictureTest, DamageBeyondThirtyTwoPlacesBecomesOne)
{
    // Opens a batch and leaves it open, as the damage can only be looked at before it is drawn.
    // The caller must end the batch.
    const auto damage = [this](int count) {
        stage->beginDrawing();
        // The rectangles stand in rows of ten, 20 apart, so none touches another and they cannot
        // be merged for that reason.
        for (int i = 0; i < count; ++i)
            stage->invalidate({i % 10 * 20, i / 10 * 20, 10, 10});
        return stage->damage().count;
    };
    EXPECT_EQ(damage(32), 32);
    // Drops the damage without drawing. Otherwise the next call would open a nested batch on top
    // of 32 rectangles.
    stage->abortDrawing();
    EXPECT_EQ(damage(33), 1);
    // The last rectangle, number 32, is at (40, 60). The rightmost column ends at 180 + 10 and the
    // lowest row at 60 + 10, hence 190 by 70.
    EXPECT_EQ(stage->damage().box, Zen2dRect(0, 0, 190, 70));
    stage->abortDrawing();
    EXPECT_EQ(stage->isDrawing(), 0u);
}

// Damage outside the window, or of an actor on an invisible layer, must not be recorded, as it
// would cause drawing that nobody sees.
TEST_F(PictureTest, OnlyWhatCanBeSeenIsDamaged)
{
    TestActor* const hidden = addBox({0, 0, 10, 10}, "red", 1);
    stage->layer(1, 0)->setVisible(0);
    stage->beginDrawing();
    // The window is 300 wide, so this rectangle starts just beyond its right edge. The one at x
    // 295 below still has five columns in sight.
    stage->invalidate({300, 0, 10, 10});
    stage->invalidate(hidden, 1);
    EXPECT_EQ(stage->damage().count, 0);
    stage->invalidate({295, 0, 10, 10});
    // A rectangle that is partly in sight is kept whole and not cut at the edge: its width is
    // still 10.
    EXPECT_EQ(stage->damage().box, Zen2dRect(295, 0, 10, 10));
    stage->flushDrawing(1);
}

TEST_F(PictureTest, ABatchThatNobodyOpenedIsReported)
{
    stage->flushDrawing(1);
    EXPECT_EQ(messages(), "ZenStage::flushDrawing : 'beginDrawing' must be call before'flushDrawing'.\n");
    // The count of open batches is unsigned and must stay at 0. If it were lowered anyway, it
    // would wrap round and the stage would seem to be in a batch.
    EXPECT_EQ(stage->isDrawing(), 0u);
}

TEST_F(PictureTest, TheActorInFocusHasAFrame)
{
    TestActor* const actor = addBox({50, 50, 60, 40});
    const test::Rgb black{0, 0, 0};
    for (const int buffered : {0, 1}) {
        stage->useDoubleBuffer(buffered);
        stage->setFocus(actor);
        // The box covers x 50 to 109 and y 50 to 89. The frame lies one pixel outside it, so its
        // sides are at x 49 and 110 and at y 49 and 90.
        for (const Zen2dPoint& edge : {Zen2dPoint(49, 60), {110, 60}, {60, 49}, {60, 90}})
            EXPECT_EQ(colourAt(edge.x, edge.y), black) << edge.x << ", " << edge.y;
        EXPECT_EQ(colourAt(60, 60), red);
        stage->setFocus(nullptr);
        EXPECT_EQ(colourAt(49, 60), white);
    }
}

// The handles lie outside the box, at its corners and at the middle of its sides, and have the
// colour of the actor. The box ends at x 110 and y 90, so 47 and 112 or 92 are just beyond it, and
// 80 is the middle of its width.
TEST_F(PictureTest, ASelectedActorHasHandles)
{
    TestActor* const actor = addBox({50, 50, 60, 40});
    actor->setSelected(1);
    for (const Zen2dPoint& handle : {Zen2dPoint(47, 47), {80, 47}, {112, 47}, {47, 70}, {112, 70}, {47, 92}, {80, 92}})
        EXPECT_EQ(colourAt(handle.x, handle.y), red) << handle.x << ", " << handle.y;
    EXPECT_EQ(colourAt(60, 47), white) << "between two of them";
    actor->setSelected(0);
    EXPECT_EQ(colourAt(47, 47), white);
}

// Each change is undone again, and then the window must look as before. The actors overlap, and the background has
// dots.
TEST_F(PictureTest, ChangesLeaveNothingBehind)
{
    stage->setGrid(new ZenStageGrid(director->defaultMakeUp(), {3, 3}, 10, 10, 1, 0, 1, 1));
    TestActor* const actor = addBox({50, 50, 60, 40});
    addBox({90, 70, 60, 40}, "blue");
    TestActor* const top = addBox({140, 90, 60, 40}, "green");
    stage->append(new ZenLinkImage(director.get(), actor, top, 1, 1, nullptr), 1);
    ZenProducer producer(stage, nullptr);
    // A case is a change and the step that takes it back. The two need not mirror each other
    // exactly, as long as the window ends up as it was.
    const struct {
        const char* what;
        std::function<void()> change, undo;
    } cases[] = {
        {"focus", [&] { stage->setFocus(actor); }, [&] { stage->setFocus(nullptr); }},
        {"selection", [&] { actor->setSelected(1); }, [&] { actor->setSelected(0); }},
        {"colour", [&] { actor->invert(); }, [&] { actor->invert(); }},
        {"hidden in focus",
         [&] {
             // The frame lies outside the box, so hiding the actor must erase more than the box
             // itself.
             stage->setFocus(actor);
             actor->setVisible(0);
         },
         [&] {
             actor->setVisible(1);
             stage->setFocus(nullptr);
         }},
        {"moved in focus",
         [&] {
             stage->setFocus(actor);
             actor->apply2d(Zen2dMatrix(Zen2dPoint(7, 9)));
         },
         [&] {
             // The focus goes first here, so the actor moves back without a frame, while it moved
             // away with one.
             stage->setFocus(nullptr);
             actor->apply2d(Zen2dMatrix(Zen2dPoint(-7, -9)));
         }},
        {"in focus at the edge of the window",
         [&] {
             // The box then covers x 240 to 299. It is just inside the window, but the right side
             // of its frame would be at x 300, which is outside.
             actor->apply2d(Zen2dMatrix(Zen2dPoint(190, 0)));
             stage->setFocus(actor);
         },
         [&] {
             stage->setFocus(nullptr);
             actor->apply2d(Zen2dMatrix(Zen2dPoint(-190, 0)));
         }},
        {"moved in focus from below the window",
         [&] {
             // The box goes to y 200, below the window, gets the focus there, and moves on to y
             // 250. Neither its old nor its new place is in sight, so no part of a frame may
             // appear. One move by -200 takes back both steps.
             actor->apply2d(Zen2dMatrix(Zen2dPoint(0, 150)));
             stage->setFocus(actor);
             actor->apply2d(Zen2dMatrix(Zen2dPoint(0, 50)));
         },
         [&] {
             stage->setFocus(nullptr);
             actor->apply2d(Zen2dMatrix(Zen2dPoint(0, -200)));
         }},
        {"moved while hidden",
         [&] {
             // Moving a hidden actor must not draw it at either place. It also moves back before
             // it is shown again, so it can only reappear where it was.
             actor->setVisible(0);
             actor->apply2d(Zen2dMatrix(Zen2dPoint(0, 50)));
         },
         [&] {
             actor->apply2d(Zen2dMatrix(Zen2dPoint(0, -50)));
             actor->setVisible(1);
         }},
        {"to the top", [&] { stage->pop(actor); }, [&] { stage->pop(top); }},
        {"together with a line that has a flat box",
         [&] {
             // The second rectangle has no width, as the box of a vertical line has none. In one
             // batch with the actor it must not spoil the actor's damage.
             stage->beginDrawing();
             actor->invert();
             stage->invalidate({170, 100, 0, 20});
             stage->flushDrawing(1);
         },
         [&] { actor->invert(); }},
        {"an editing mode in between",
         [&] {
             // The producer comes while the actor has its frame, and goes before the focus does.
             // The frame must survive both changes of producer.
             stage->setFocus(actor);
             stage->pushProducer(&producer);
         },
         [&] {
             stage->setProducer(nullptr);
             stage->setFocus(nullptr);
         }},
        {"another one, removed in focus",
         [&] {
             // The actor is deleted while it has the focus, so there is nothing left to undo. The
             // stage must clear its focus by itself, which the check of getFocus() below confirms.
             TestActor* const added = addBox({45, 45, 30, 30}, "green");
             stage->setFocus(added);
             stage->remove(added, 1);
         },
         [] {}},
    };
    for (const int buffered : {0, 1}) {
        stage->useDoubleBuffer(buffered);
        // Taken anew for each way of drawing, after the switch, so that both are measured against
        // their own start.
        const auto before = picture();
        for (const auto& c : cases) {
            SCOPED_TRACE(testing::Message() << c.what << (buffered ? ", buffered" : ""));
            c.change();
            EXPECT_TRUE(looksFresh());
            c.undo();
            EXPECT_EQ(picture(), before);
            EXPECT_EQ(stage->getFocus(), nullptr);
        }
    }
}

// Shows a red picture that is zoomed and turned with the window.
class PictureActor : public TestActor {
public:
    // Paints the bitmap once, in its own coordinates that start at (0, 0). The base class is
    // constructed first, so makeUp() can be used here.
    PictureActor(ZenDirector* director, const Zen2dRect& rect) :
        TestActor(director, rect, "red"),
        m_picture(new ZenBitmap(director->rootCanvas(), rect.w, rect.h, director->depth()))
    {
        m_picture->rectangle(makeUp(), {0, 0, rect.w, rect.h}, 1, nullptr);
    }

    // Must enclose whatever draw2d() covers with the same matrix. Otherwise a redraw of a part
    // could leave this actor out although it reaches into that part.
    Zen2dRect bbox2d(const Zen2dMatrix* matrix) const override { return ZenAreaInWindow(rect, matrix); }
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override
    {
        // The bitmap starts at (0, 0), so it is first moved to the corner of rect, and only then
        // goes through the matrix of the window.
        Zen2dMatrix place{Zen2dPoint(rect)};
        if (matrix)
            place.compose(*matrix);
        canvas->bitblit(makeUp(), place, m_picture, 0, nullptr);
    }

private:
    ZenUse<ZenBitmap> m_picture;
};

// The lines go from corner to corner, and their ends reach beyond the boxes of the actors.
TEST_F(PictureTest, LinesAndPicturesSurviveRedrawsBesideThem)
{
    ZenDirector* const d = director.get();
    const auto zigzag = [d](ZenMakeUp* makeUp) {
        Zen2dPoint points[] = {{20, 20}, {70, 27}, {20, 30}, {70, 60}, {70, 20}};
        return new Zen2dPolyline(d, 5, points, 1, 0, makeUp);
    };
    // Remembers the set of the current round, because its tree has to be emptied separately before
    // the stage is.
    ZenIndexedSet* set = nullptr;
    const std::pair<const char*, std::function<ZenActor*(ZenMakeUp*)>> cases[] = {
        {"a rectangle", [&](ZenMakeUp* makeUp) { return new Zen2dPolyline(d, Zen2dRect(20, 20, 50, 40), 0, makeUp); }},
        {"sharp corners", zigzag},
        {"a titled cluster",
         [&](ZenMakeUp* makeUp) {
             return new ZenCluster(d, Zen2dRect(10, 10, 70, 50), "Title", nullptr, ZenLeft, 2, 2, makeUp);
         }},
        {"a folder", [&](ZenMakeUp* makeUp) { return new ZenFolder(d, Zen2dRect(20, 20, 50, 40), makeUp); }},
        {"a set of lines",
         [&](ZenMakeUp* makeUp) {
             set = new ZenIndexedSet(d, 5, nullptr);
             set->tree()->add(zigzag(makeUp));
             return set;
         }},
        {"a picture",
         [d](ZenMakeUp*) {
             return new PictureActor(d, {21, 23, 50, 40});
         }},
    };
    // The first matrix turns without zooming, as 0.8 and 0.6 squared add up to 1. The last one
    // halves and mirrors: x 20 becomes 60 - 10 = 50 and x 70 becomes 60 - 35 = 25, so the shapes
    // stay at positive coordinates.
    const Zen2dMatrix turned(0.8f, 0.6f, -0.6f, 0.8f, 40, -10), smaller(0.5f, 0.5f), larger(1.5f, 1.5f),
        mirrored(-0.5f, 0, 0, 0.5f, 60, 0);
    const std::tuple<const char*, unsigned short, const Zen2dMatrix*> views[] = {
        {"thin", 0, nullptr},     {"plain", 1, nullptr},  {"wide", 5, nullptr},       {"turned", 1, &turned},
        {"smaller", 1, &smaller}, {"larger", 1, &larger}, {"mirrored", 1, &mirrored},
    };
    for (const auto& [how, width, matrix] : views)
        for (const auto& [what, make] : cases) {
            SCOPED_TRACE(testing::Message() << what << ", " << how);
            stage->toStage(matrix);
            stage->append(make(d->makeUpLineWidth(d->defaultMakeUp(), width)), 0);
            // The reference is drawn in one go. Redrawing single pixels of it must then choose the
            // same pixels for a line or a turned picture.
            const auto before = freshPicture();
            // Redraws one pixel in every third column and row, 37 by 30 of them. The area is large
            // enough for the zigzag at 1.5 times its size, which reaches x 105 and y 90.
            for (int y = 0; y < 90; y += 3)
                for (int x = 0; x < 110; x += 3) {
                    const Zen2dRegion part(Zen2dRect(x, y, 1, 1));
                    stage->drawAll(&part, 1);
                }
            EXPECT_TRUE(picture() == before);
            // The lines in the tree go before the set that holds them. The pointer is cleared as
            // well, since stage->empty(1) deletes the set and the next round may make another kind
            // of actor.
            if (set)
                set->tree()->empty(1);
            set = nullptr;
            stage->empty(1);
        }
}

// While the window is hidden, neither a change nor an explicit bufferedDraw() may call the actor.
// The drawing is made up for once the window is shown.
TEST_F(PictureTest, AHiddenWindowIsDrawnWhenItIsShown)
{
    TestActor* const box = addBox({50, 50, 60, 40});
    for (const int buffered : {0, 1}) {
        SCOPED_TRACE(buffered);
        stage->useDoubleBuffer(buffered);
        stage->hide();
        // Handles the events of hiding first, so that none of them can count as drawing later.
        dispatch();
        box->draws = 0;
        box->invert();
        stage->bufferedDraw(box->rect);
        EXPECT_EQ(box->draws, 0);
        stage->show();
        EXPECT_TRUE(waitUntil([&] { return box->draws > 0; }));
        EXPECT_TRUE(looksFresh());
    }
}

// A change must reach the screen at once if the window has just been shown, even though its events
// are still waiting in the queue.
TEST_F(PictureTest, AWindowIsDrawnWhileNobodyServesItsEvents)
{
    TestActor* const box = addBox({50, 50, 60, 40});
    stage->hide();
    dispatch(); // the test handles no events after these
    for (const char* colour : {"green", "blue"}) {
        stage->show();
        box->setForeground(director->color(colour, 0));
        EXPECT_EQ(colourAt(60, 60), colour == std::string("green") ? green : blue);
        stage->hide();
    }

    Display* const display = director->display(); // another toolkit may show a window through this connection
    // This part maps the inner window through Xlib instead of show(), so the stage has to find out
    // for itself that it is visible.
    const ZenView window(director.get(), {500, 100, 100, 100}, "Other", ZenOverrideRedirect, 1);
    auto* const inside = new ZenStage(director.get(), reinterpret_cast<void*>(window.drawable()), {0, 0, 100, 100}, 0);
    auto* const other = new TestActor(director.get(), {10, 10, 20, 20}, "red");
    inside->append(other, 0);
    XMapWindow(display, inside->drawable());
    EXPECT_TRUE(waitUntil([&] { return colourAt(inside, 15, 15) == red; }));
    // The stage has been seen on the screen by now. The colour is read straight after the change,
    // with no wait between them.
    other->setForeground(director->color("green", 0));
    EXPECT_EQ(colourAt(inside, 15, 15), green);

    ZenStage* const innermost = new ZenStage(inside, {50, 50, 40, 40}, 1);
    innermost->append(new TestActor(director.get(), {0, 0, 20, 20}, "red"), 0);
    dispatch();
    for (ZenStage* exposed : {inside, innermost}) // these exposures still wait when the window vanishes and comes back
        exposed->erase(1);
    inside->hide();
    XMapWindow(display, inside->drawable());
    // Both stages must get their pictures back, the outer one in the colour set last. The
    // exposures from before the window vanished must not stand in the way of this.
    EXPECT_TRUE(waitUntil([&] { return colourAt(inside, 15, 15) == green; }));
    EXPECT_TRUE(waitUntil([&] { return colourAt(innermost, 5, 5) == red; }));
    // The inner stage must go before the view whose window it lives in, and that view is destroyed
    // at the end of the test. The innermost stage is a child of this one and gets no delete of its
    // own.
    delete inside;
}

TEST_F(PictureTest, AMinimisedWindowIsDrawnWhenItComesBack)
{
    // Minimising is a request to a window manager, so one has to run during this test.
    const test::WindowManager manager;
    auto* const window = new ZenStage(director.get(), {500, 300, 200, 100}, "Minimised", 0, 1);
    auto* const box = new TestActor(director.get(), {50, 50, 60, 40}, "red");
    window->append(box, 0);
    for (const int buffered : {0, 1}) {
        SCOPED_TRACE(buffered);
        window->useDoubleBuffer(buffered);
        // The window must have been drawn and be in sight before it is minimised, or the test
        // would only see its first appearance.
        ASSERT_TRUE(waitUntil([&] { return box->draws > 0 && window->isViewable(); }));
        window->iconify();
        ASSERT_TRUE(waitUntil([&] { return !window->isMapped(); }));
        box->draws = 0;
        // Red becomes blue in the first round and blue becomes green in the second. A picture kept
        // from before therefore cannot pass for the new one.
        box->setForeground(director->color(buffered ? "green" : "blue", 0));
        EXPECT_EQ(box->draws, 0);
        window->show();
        EXPECT_TRUE(waitUntil([&] { return colourAt(window, 60, 60) == (buffered ? green : blue); }));
    }
}

// Some window managers keep minimised windows mapped, to show previews. The server then keeps the picture, and sends no
// exposure later.
TEST_F(PictureTest, AMinimisedWindowThatStaysMappedIsDrawnMeanwhile)
{
    test::minimiseMapped(stage->drawable());
    dispatch();
    ASSERT_TRUE(stage->isIconified());
    addBox({50, 50, 60, 40});
    // No events are handled after the box is added, so it must have been drawn straight away and
    // not left for an exposure.
    EXPECT_EQ(colourAt(60, 60), red);
}

// The feedback is drawn over the window, and drawing it once more erases it.
TEST_F(PictureTest, FeedbackOfAProducerSurvivesEveryRedraw)
{
    TestActor* const actor = addBox({50, 20, 60, 40});
    const Zen2dRegion part(Zen2dRect(30, 10, 100, 100));
    const std::pair<const char*, std::function<void()>> redraws[] = {
        {"all", [&] { stage->drawAll(nullptr, 1); }},
        {"a part", [&] { stage->drawAll(&part, 1); }},
        {"without erasing", [&] { stage->drawAll(&part, 0); }},
        {"a change", [&] { actor->invert(); }},
        {"through the screen buffer", [&] { stage->bufferedDraw(part); }},
        {"exposure", [&] { stage->ZenView::erase(part, 0), stage->handleExpose(&part); }},
    };
    for (const int buffered : {0, 1}) {
        stage->useDoubleBuffer(buffered);
        const auto before = picture();
        for (const auto& [what, redraw] : redraws) {
            SCOPED_TRACE(testing::Message() << what << (buffered ? ", buffered" : ""));
            LineProducer producer(stage);
            stage->setProducer(&producer);
            // Draws the feedback for the first time. From here on a redraw that erases it must
            // draw it again, and one that leaves it must not.
            producer.expose2d(nullptr);
            redraw();
            // The point lies left of the actor, which starts at x 50, but within the redrawn part.
            // Only the feedback can colour it.
            EXPECT_NE(colourAt(45, 30), white);
            // The second round shows whether the feedback is still in step after the first. It
            // also inverts the actor back in the case of a change, so that the picture can be
            // compared with the one from before.
            redraw();
            producer.expose2d(nullptr);
            EXPECT_EQ(picture(), before);
        }
    }
}

// A hook may redraw within a redraw, to erase what it drew before.
TEST_F(PictureTest, FeedbackOfAProducerSurvivesRedrawsWithinRedraws)
{
    const auto before = picture();
    LineProducer producer(stage);
    stage->setProducer(&producer);
    producer.expose2d(nullptr);
    const auto shown = picture();
    DrawingHook hook;
    stage->install(&hook);
    // The two regions share x 60 to 89 and y 20 to 69. There the feedback is affected by the outer
    // redraw and by the inner one, and would vanish if both drew it over each other.
    const Zen2dRegion part(Zen2dRect(30, 10, 60, 60)), other(Zen2dRect(60, 20, 100, 100));
    for (const Zen2dRegion* inner : {&other, static_cast<const Zen2dRegion*>(nullptr)}) {
        bool isDrawing = false;
        hook.action = [&] {
            // The inner redraw calls the hook again. The flag lets only the first call of a round
            // redraw, or this would not end.
            if (!std::exchange(isDrawing, true))
                stage->drawAll(inner, 1);
        };
        stage->drawAll(&part, 1);
        EXPECT_EQ(picture(), shown);
    }
    producer.expose2d(nullptr);
    EXPECT_EQ(picture(), before);
}

// A producer may show a value in an actor whenever its feedback is drawn. That change asks for a
// redraw, which may draw the feedback again, so the stage must not go round in circles.
TEST_F(PictureTest, AProducerMayChangeAnActorWithItsFeedback)
{
    struct Measure : LineProducer {
        using LineProducer::LineProducer;
        void expose2d(const Zen2dRegion* region) override
        {
            // Changes the actor before the feedback is drawn, that is, in the middle of the
            // stage's own redraw.
            show();
            LineProducer::expose2d(region);
        }
        std::function<void()> show;
    };
    ZenActor* const label = addBox({50, 20, 60, 40});
    ZenActor* const other = addBox({150, 20, 60, 40});
    Measure producer(stage);
    int calls = 0;
    producer.show = [&] {
        ++calls;
        label->invert(); // another value each time
    };
    stage->setProducer(&producer);
    stage->drawAll(nullptr, 1);
    // The label gets another value with each call, so the calls would not run out by themselves.
    // The stage has to stop after a few.
    EXPECT_LT(calls, 5);
    for (const int buffered : {0, 1}) {
        stage->useDoubleBuffer(buffered);
        ZenColor* const color = director->color(buffered ? "green" : "red", 1);
        // Captures by value, because the function stays in the producer after this round and may
        // be called when the next one switches the buffer.
        producer.show = [=] { label->setBackground(color); };
        other->setBackground(color);
        EXPECT_TRUE(looksFresh());
    }
}

// Drawing the outline a second time erases it. This must also work if the second time is split
// into parts, so the clip may not change which pixels belong to the line.
TEST_F(PictureTest, AnOutlineIsErasedInPartsAsItWasDrawnWhole)
{
    const Zen2dPoint corners[] = {{20, 20}, {150, 20}, {150, 90}, {20, 20}};
    const std::pair<const char*, std::function<void()>> outlines[] = {
        {"rectangle",
         [&] {
             stage->rectangle(stage->ghostMakeUp(), {20, 20, 90, 60}, 0, nullptr);
         }},
        {"closed line", [&] { stage->polyLine(stage->ghostMakeUp(), 4, corners, 0, nullptr); }},
    };
    // The two regions share no pixel and together fill the window: 43600 and 16400 pixels make 300
    // by 200.
    Zen2dRegion part(Zen2dRect(0, 0, 60, 60)), rest(Zen2dRect(60, 0, 40, 200));
    part.extendBy(Zen2dRect(100, 0, 200, 200));
    rest.extendBy(Zen2dRect(0, 60, 60, 140));
    // First the whole outline, then both parts. A pixel of the outline is thus drawn exactly
    // twice, once without a clip and once in one of the parts.
    const Zen2dRegion* const clips[] = {nullptr, &part, &rest};
    const auto before = picture();
    for (const auto& [what, draw] : outlines) {
        for (const Zen2dRegion* clip : clips) {
            // The scope ends with each round, so the drawing is finished before the picture is
            // taken.
            const ZenDrawingScope drawing(stage, clip);
            draw();
        }
        EXPECT_EQ(picture(), before) << what;
    }
}

TEST_F(PictureTest, ABackBufferRepaintsWithoutTheActors)
{
    TestActor* const actor = addBox({10, 10, 50, 50});
    DrawingHook hook;
    stage->install(&hook);
    stage->useDoubleBuffer(1);
    // While there is a back buffer, the hook is given that as its canvas. Switching it on draws
    // into it and copies it to the window once.
    EXPECT_EQ(hook.drawnOn, stage->hasDoubleBuffer());
    EXPECT_EQ(hook.copies, 1);
    EXPECT_EQ(colourAt(100, 100), white);

    actor->draws = 0;
    // Empties the window but not the buffer. Only the exposed part comes back, so (40, 40) stays
    // white although the actor covers it.
    stage->erase(0);
    const Zen2dRegion exposed(Zen2dRect(0, 0, 30, 30));
    stage->handleExpose(&exposed);
    EXPECT_EQ(colourAt(20, 20), red);
    EXPECT_EQ(colourAt(40, 40), white);
    EXPECT_EQ(actor->draws, 0);
    EXPECT_EQ(hook.copies, 2);

    // Without a buffer the stage has to draw its window again itself, which also fills the part
    // that was not exposed.
    stage->useDoubleBuffer(0);
    EXPECT_EQ(hook.drawnOn, stage);
    EXPECT_EQ(colourAt(40, 40), red);
}

TEST_F(PictureTest, ABackBufferCatchesUpWithWhatWasNotDrawn)
{
    addBox({10, 10, 50, 50});
    // The box is kept in the stream, so that reading it back can be the first of the changes.
    std::stringstream file;
    stage->save(file);
    stage->empty(1);

    const Zen2dMatrix half(0.5f, 0.5f);
    // The changes add up and are not undone. Reading comes first, so that there is a box for the
    // transformer to halve and for the layer to hide at the end.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"contents read", [&] { stage->read(file, -1); }},
        {"grid", [&] { stage->setGrid(new ZenStageGrid(director->defaultMakeUp(), {}, 10, 10, 1, 0, 1, 1)); }},
        {"transformer", [&] { stage->toStage(&half); }},
        {"background", [&] { stage->setBackground(director->color("blue", 0)); }},
        {"layer", [&] { stage->layer(0, 0)->setVisible(0); }},
    };
    stage->useDoubleBuffer(1);
    const Zen2dRegion exposed(Zen2dRect(0, 0, 30, 30));
    for (const auto& [what, change] : changes) {
        SCOPED_TRACE(what);
        const auto before = picture();
        change();
        // Only a corner is exposed, yet the whole window must be up to date afterwards. Copying
        // the exposed part from an outdated buffer would not do.
        stage->handleExpose(&exposed);
        const auto shown = picture();
        // Makes sure that the change can be seen at all. Otherwise the comparison with a fresh
        // picture would prove nothing.
        EXPECT_NE(shown, before);
        EXPECT_EQ(shown, freshPicture());
    }
}

// In a frame with scroll bars, what comes into sight is copied from the back buffer, not drawn.
TEST_F(PictureTest, ABackBufferAlsoHoldsWhatItsParentHides)
{
    // Only the left 50 columns fit into the parent, which is 300 wide. The blue actor starts at
    // column 60 and is therefore out of sight when it is drawn.
    ZenStage* const inner = new ZenStage(stage, {250, 0, 100, 100}, 1);
    inner->useDoubleBuffer(1);
    inner->append(new TestActor(director.get(), {60, 10, 20, 20}, "blue"), 0);
    inner->move({100, 0});
    // These are the columns that the parent hid before the move.
    const Zen2dRegion exposed(Zen2dRect(50, 0, 50, 100));
    inner->handleExpose(&exposed);
    EXPECT_EQ(colourAt(inner, 70, 20), blue);
}

TEST_F(PictureTest, ABufferedDrawLooksLikeAnyOther)
{
    TestActor* const actor = addBox({50, 50, 60, 40});
    // A pattern must go on in the same rhythm.
    addBox({51, 53, 150, 140}, "blue")->setPattern(director->pattern("gray"));
    const Zen2dMatrix zoomed(1.5f, 2);
    for (const Zen2dMatrix* transformer : {static_cast<const Zen2dMatrix*>(nullptr), &zoomed}) {
        stage->toStage(transformer);
        stage->drawAll(nullptr, 1);
        stage->beginDrawing(); // bufferedDraw() does not wait for the end of a batch
        actor->invert();
        stage->bufferedDraw(actor->bbox2dToStage(stage->transformer()));
        // Taken before the batch ends, as flushDrawing() would draw the actor again and cover up a
        // difference.
        const auto drawn = picture();
        stage->flushDrawing(1);
        EXPECT_EQ(drawn, freshPicture());
    }
}

TEST_F(PictureTest, APartOfTheStageGoesIntoABitmap)
{
    addBox({50, 50, 10, 10});
    for (const int buffered : {0, 1}) {
        stage->useDoubleBuffer(buffered);
        ZenBitmap bitmap(stage, 20, 20, stage->depth());
        // The bitmap shows the stage from (45, 45) on, so the box at 50 to 59 lands at 5 to 14.
        // Copied to (100, 100), it covers 105 to 114, and the points below lie on both sides of
        // its edges.
        stage->bufferedDraw(&bitmap, {45, 45});
        stage->prepare(nullptr);
        stage->bitblit(director->defaultMakeUp(), &bitmap, {0, 0, 20, 20}, {100, 100}, 0, nullptr);
        stage->end();
        EXPECT_EQ(colourAt(103, 103), white);
        EXPECT_EQ(colourAt(105, 105), red);
        EXPECT_EQ(colourAt(114, 114), red);
        EXPECT_EQ(colourAt(115, 115), white);
    }
}

// A hook that starts another buffered draw during one gets a message instead, and the two forms of
// bufferedDraw() report it separately.
TEST_F(PictureTest, OneBufferedDrawAtATime)
{
    DrawingHook hook;
    stage->install(&hook);
    ZenBitmap bitmap(stage, 20, 20, stage->depth());
    hook.action = [&] {
        stage->bufferedDraw({0, 0, 10, 10});
        stage->bufferedDraw(&bitmap, {0, 0});
    };
    stage->bufferedDraw({0, 0, 10, 10});
    EXPECT_EQ(messages(), "ZenStage::bufferedDraw : Internal error (1).\n"
                          "ZenStage::bufferedDraw : Internal error (2).\n");
    // Without an action the hook no longer nests, and one more draw follows the two that were
    // refused.
    hook.action = nullptr;
    stage->bufferedDraw({0, 0, 10, 10});
}

TEST_F(PictureTest, AHookMayCloseTheStageThatIsDrawn)
{
    // Two rectangles apart from each other, so the stage is deleted while a part of the region may
    // still be waiting.
    Zen2dRegion parts(Zen2dRect(0, 0, 50, 50));
    parts.append(Zen2dRect(60, 60, 20, 20));
    const std::function<void(ZenStage*)> ways[] = {
        [](ZenStage* closed) { closed->drawAll(nullptr, 1); },
        [](ZenStage* closed) {
            closed->bufferedDraw({0, 0, 50, 50});
        },
        [&](ZenStage* closed) { closed->bufferedDraw(parts); },
    };
    for (const auto& draw : ways) {
        ZenStage* const closed = openStage({500, 100, 100, 100});
        DrawingHook hook;
        closed->install(&hook);
        // When the hook returns, the stage is gone. The functions that called it may not touch a
        // member after that.
        hook.action = [closed] { delete closed; };
        draw(closed);
        // The hook outlives the stage, which must have let go of it. The director's mark of a
        // buffered draw must be cleared too, or later draws on other stages would be refused.
        EXPECT_EQ(hook.stage(), nullptr);
        EXPECT_FALSE(director->isDrawingBuffered());
    }
}

TEST_F(PictureTest, AHookMayChangeWhatIsDrawn)
{
    struct Hook : ZenStageHook {
        void beforeDraw(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) override { act(0); }
        void afterDraw(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) override { act(1); }
        void afterCopy(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) override { act(2); }
        // The hook is a local variable, so the stage must not delete it.
        unsigned long deletedByStage() const override { return 0; }
        void act(int step)
        {
            if (step == when)
                if (const auto once = std::exchange(action, nullptr))
                    once();
        }
        int when = 0;
        std::function<void()> action;
    } hook;
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"deletes actors", [&] { stage->empty(1); }},
        {"exchanges the buffer", [&] { stage->useDoubleBuffer(!stage->hasDoubleBuffer()); }},
        {"draws all", [&] { stage->drawAll(nullptr, 1); }},
    };
    const Zen2dRegion part(Zen2dRect(0, 0, 50, 50));
    for (const int buffered : {0, 1})
        for (const auto& [what, change] : changes)
            for (hook.when = 0; hook.when < 3; ++hook.when) {
                SCOPED_TRACE(testing::Message() << what << " at step " << hook.when << (buffered ? ", buffered" : ""));
                // Sets the mode anew, as the change that exchanges the buffer can leave the other
                // one behind.
                stage->useDoubleBuffer(buffered);
                addBox({10, 10, 60, 60});
                stage->install(&hook);
                for (const auto& redraw : {std::function<void()>([&] { stage->drawAll(&part, 1); }),
                                           std::function<void()>([&] { stage->bufferedDraw(part); })}) {
                    hook.action = change;
                    redraw();
                    // If the chosen step did not occur in this redraw, the action is still
                    // waiting. It must not run during the check.
                    hook.action = nullptr;
                    EXPECT_TRUE(looksFresh());
                }
                stage->remove(&hook);
                stage->empty(1);
            }
}

TEST_F(PictureTest, AWideOutlineIsDrawnWholeAndLeavesNothingBehind)
{
    struct Frame : TestActor {
        using TestActor::TestActor;
        // Leaves the container while the object is still a Frame. Once the base destructor runs,
        // virtual calls no longer reach the draw2d() of this class.
        ~Frame() override { leaveContainer(); }
        void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override
        {
            canvas->rectangle(makeUp(), rect, 0, matrix);
        }
    };
    for (const unsigned short width : {1, 2, 3, 4, 5, 20}) {
        SCOPED_TRACE(width);
        const auto before = picture();
        auto* const frame = new Frame(director.get(), {50, 50, 60, 40}, "red");
        frame->setLineWidth(width);
        stage->append(frame, 0);
        const auto drawn = picture();
        // Half of the line lies outside the rectangle of the actor. If the damage were only that
        // rectangle, the outer half would be missing here.
        EXPECT_EQ(drawn, freshPicture());
        // The neighbour ends where the outer half of the line begins: with a width of 20 it covers
        // x 30 to 39, and the line starts at 40. Adding and removing it redraws right beside the
        // line.
        TestActor* const neighbour = addBox({50 - width / 2 - 10, 50, 10, 10}, "green");
        stage->remove(neighbour, 1);
        EXPECT_EQ(picture(), drawn);
        stage->remove(frame, 1);
        EXPECT_EQ(picture(), before);
    }
}

// Here the redraw is a consequence of a change, so the function that made the change is still
// running when the hook deletes the stage. It may not use the stage after the redraw.
TEST_F(PictureTest, AHookMayCloseTheStageThatAChangeRedraws)
{
    const std::pair<const char*, void (*)(ZenStage*, TestActor*)> changes[] = {
        {"an actor comes", [](ZenStage* closed, TestActor* box) { closed->append(new TestActor(*box), 0); }},
        {"an actor goes", [](ZenStage* closed, TestActor* box) { closed->remove(box, 1); }},
        {"several go",
         [](ZenStage* closed, TestActor* box) {
             ZenActor* actors[] = {box};
             closed->remove(actors, 1, 1);
         }},
        {"all go", [](ZenStage* closed, TestActor*) { closed->empty(1); }},
        {"the window grows",
         [](ZenStage* closed, TestActor* box) {
             // Attaches the box to the edge, so that the new size affects it and the stage has
             // something to redraw.
             box->setAttachment(ZenLeft, ZenElastic, 0);
             closed->handleResize({0, 0, 100, 100}, {0, 0, 150, 150});
         }},
    };
    for (const auto& [what, change] : changes) {
        SCOPED_TRACE(what);
        ZenStage* const closed = openStage({500, 100, 100, 100});
        auto* const box = new TestActor(director.get(), {10, 10, 20, 20}, "red");
        closed->append(box, 0);
        DrawingHook hook;
        // Installed after the box was added, or that first drawing would already call the hook.
        closed->install(&hook);
        hook.action = [closed] { delete closed; };
        change(closed, box);
        EXPECT_EQ(hook.stage(), nullptr);
    }
}

TEST_F(PictureTest, LinksInACircleAreNotFollowedForEver)
{
    TestActor* const end = addBox({0, 0, 10, 10});
    const auto link = [&] {
        auto* const made = new ZenLinkImage(director.get(), end, end, 0, 0.5f, nullptr);
        stage->append(made, 0);
        return made;
    };
    ZenLinkImage* const first = link();
    ZenLinkImage* const second = link();
    // Each link now ends at the other. A change of one damages the other, which leads back to the
    // first, so the stage has to notice where it has been.
    first->setTo(second);
    second->setTo(first);
    first->setForeground(director->color("blue", 0));
    // Coming back at all is the main point. The batches opened on the way must also have been
    // closed again.
    EXPECT_EQ(stage->isDrawing(), 0u);
}

// Each link ends at two of the last four actors or links, so there are countless ways from one link to another.
TEST_F(PictureTest, LinksThatEndAtLinksAreEachDamagedOnce)
{
    TestActor* const box = addBox({0, 0, 10, 10});
    struct Hook : ZenStageHook {
        void invalidateActorCall(const ZenActor*) override { ++calls; }
        unsigned long deletedByStage() const override { return 0; }
        int calls = 0;
    } hook;
    // Four entries from the start, so that the first link already finds four to choose from.
    std::vector<ZenActor*> ends(4, box);
    int links = 0;
    // The batch keeps the links from being drawn one by one while they are added.
    stage->beginDrawing();
    for (; links < 50; ++links) {
        // Link 5, for example, is made when there are 9 entries. It goes from entry 1 + 9 - 4 = 6,
        // which is link 2, to entry 8, which is link 4.
        ends.push_back(new ZenLinkImage(director.get(), ends[links % 4 + ends.size() - 4], ends.back(), 0, 0, nullptr));
        stage->append(ends.back(), 0);
    }
    // Installed only now, so that the calls made while adding the links are not counted.
    stage->install(&hook);
    stage->invalidate(box, 1);
    // More than a few calls show that the damage does travel along the links. At most 51, for 50
    // links and the box, means that none was reported again for another way that leads to it.
    EXPECT_GT(hook.calls, 8);
    EXPECT_LE(hook.calls, links + 1);
    stage->flushDrawing(1);
}

} // namespace
