/*
 * Uses the selection mode the way a user does: clicks and rubber bands select, drags move or
 * reshape actors, and handles of polylines move single points. One mode serves them all, and what
 * a press hits decides which gesture begins: empty ground, an actor or a handle. Many tests run
 * twice, once with the actors following the pointer directly and once with an outline that is
 * applied at the release; both must end alike. The later tests interrupt gestures, mix buttons and
 * ask which events the mode leaves to others.
 */
#include <stage/gestures.h>

#include <zen/grid.h>
#include <zen/polyline.h>
#include <zen/polyline_producers.h>
#include <zen/stage_layer.h>

#include <gmock/gmock.h>

#include <X11/keysym.h>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

class SelectTest : public GestureTest {
protected:
    SelectTest() : select(new ZenSelectProducer(stage)) { stage->setProducer(select); }

    // Leaves the setting for points of polylines as it is; that one is reached through
    // reshape()->editPolyline()->live.
    void drawOutlines() { select->move()->direct = select->reshape()->direct = 0; }

    // Not constant, because a test that deletes the mode or its window has to put a new one here.
    ZenSelectProducer* select;
};

TEST_F(SelectTest, ClicksAndRubberBandsSelect)
{
    TestActor *const a = addBox({20, 20, 30, 30}), *const b = addBox({80, 20, 30, 30}),
                     *const fixed = addBox({140, 20, 30, 30}), *const hidden = addBox({200, 20, 30, 30}),
                     *const inHiddenLayer = addBox({200, 20, 30, 30}, "red", 1);
    // One box that is seen but cannot be selected, and two at the same place that are not seen:
    // one is hidden itself, the other through its layer. A band around them must pick up none of
    // the three.
    fixed->setSelectable(0);
    hidden->setVisible(0);
    stage->getLayer(inHiddenLayer)->setVisible(0);
    const auto click = [this](int x, int y) { press(x, y), release(); };
    const auto band = [this](int x, int y, int toX, int toY) { press(x, y), drag(toX, toY), release(); };
    // Each case starts from the selection the one before it left, so their order matters. Shift
    // adds to the end of the list and does not take away an actor that is already selected. A band
    // has to enclose an actor fully: the one that ends at x = 90 takes a, from 20 to 50, but not
    // b, from 80 to 110. Num Lock sets a modifier of its own, which must not keep Shift from
    // working.
    const struct {
        const char* what;
        std::function<void()> gesture;
        std::list<ZenActor*> selected;
    } cases[] = {
        {"a click", [&] { click(30, 30); }, {a}},
        {"a click on another one", [&] { click(90, 30); }, {b}},
        {"one more with Shift", [&] { hold(XK_Shift_L), click(30, 30), letGo(XK_Shift_L); }, {b, a}},
        {"again with Shift", [&] { hold(XK_Shift_L), click(30, 30), letGo(XK_Shift_L); }, {b, a}},
        {"a click where nothing is", [&] { click(5, 5); }, {}},
        {"around all that can be seen", [&] { band(10, 60, 240, 10); }, {a, b}},
        {"around one and a half", [&] { band(10, 10, 90, 60); }, {a}},
        {"while Num Lock is on",
         [&] { type(XK_Num_Lock), hold(XK_Shift_L), click(90, 30), letGo(XK_Shift_L), type(XK_Num_Lock); },
         {a, b}},
        {"what cannot be selected", [&] { click(150, 30); }, {}},
    };
    for (const auto& c : cases) {
        c.gesture();
        EXPECT_EQ(stage->selectionList(), c.selected) << c.what;
    }
}

TEST_F(SelectTest, ABandWithShiftIsASquare)
{
    struct Band : ZenRectangleProducer {
        using ZenRectangleProducer::ZenRectangleProducer;
        void activate2d(const Zen2dRect& rect) override { drawn = rect; }
        Zen2dRect drawn;
    } band(stage);
    stage->setProducer(&band);
    // The band starts at (100, 100) and its square takes the shorter side: (140, 120) is 40 across
    // and 20 down, so it becomes 20 by 20. It grows towards the pointer, hence (60, 130) begins at
    // x = 70. If one side is zero, the other is kept, or the band would vanish.
    const struct {
        Zen2dPoint to;
        Zen2dRect square;
    } cases[] = {
        {{140, 120}, {100, 100, 20, 20}}, {{60, 130}, {70, 100, 30, 30}}, {{90, 50}, {90, 90, 10, 10}},
        {{150, 80}, {100, 80, 20, 20}},   {{100, 50}, {100, 50, 0, 50}},
    };
    const auto before = picture();
    for (const auto& c : cases) {
        press(100, 100);
        // Shift goes down after the press, so the modifier has to be taken from the drag.
        hold(XK_Shift_L);
        drag(c.to.x, c.to.y);
        EXPECT_NE(picture(), before);
        release();
        letGo(XK_Shift_L);
        EXPECT_EQ(band.drawn, c.square);
        EXPECT_EQ(picture(), before);
    }
}

// Tries windows of every kind. Either the actors follow the pointer, or only their outline does.
TEST_F(SelectTest, WhatIsSelectedFollowsThePointer)
{
    const Zen2dMatrix zoom(2, 0, 0, 2, 10, 20);
    // The pointer goes from (44, 44) to (87, 66), that is by (43, 22), and half of it when zoomed,
    // rounded to (22, 11). On the grid both ends are snapped before they are subtracted: 44
    // becomes 40 and 87 becomes 90, so x moves by 50. Zoomed, they are at 17 and 38.5 on the
    // stage, which snap to 20 and 40 and give 20.
    const struct {
        const char* what;
        const Zen2dMatrix* transformer;
        unsigned long doubleBuffer, snapping;
        Zen2dPoint moved;
    } cases[] = {
        {"plain", nullptr, 0, 0, {43, 22}},
        {"through a buffer", nullptr, 1, 0, {43, 22}},
        {"zoomed", &zoom, 0, 0, {22, 11}},
        {"on a grid", nullptr, 0, 1, {50, 30}},
        {"on a grid, zoomed, through a buffer", &zoom, 1, 1, {20, 10}},
    };
    for (const auto& c : cases)
        for (const unsigned long direct : {0ul, 1ul}) {
            SCOPED_TRACE(testing::Message() << c.what << direct);
            select->move()->direct = direct;
            stage->toStage(c.transformer);
            stage->useDoubleBuffer(c.doubleBuffer);
            stage->setGrid(new ZenStageGrid(director->defaultMakeUp(), {0, 0}, 10, 10, 0, c.snapping, 1, 1));
            TestActor *const a = addBox({10, 10, 40, 40}), *const b = addBox({60, 15, 10, 10}, "blue");
            // This actor cannot be moved by itself. It still goes along, because the one under the
            // pointer decides whether the move begins.
            b->setMoveable(0);
            for (ZenActor* actor : {a, b})
                actor->setSelected(1);
            // Inside the first actor, yet off its handles, so that the press moves instead of
            // stretching.
            press(44, 44);
            const auto before = picture();
            drag(70, 65);
            EXPECT_NE(picture(), before);
            drag(87, 66);
            // Just with direct set is the actor already in place before the release; otherwise the
            // outline is all that has moved.
            if (direct) {
                EXPECT_EQ(a->rect, Zen2dRect(10 + c.moved.x, 10 + c.moved.y, 40, 40));
            }
            release();
            EXPECT_EQ(a->rect, Zen2dRect(10 + c.moved.x, 10 + c.moved.y, 40, 40));
            EXPECT_EQ(b->rect, Zen2dRect(60 + c.moved.x, 15 + c.moved.y, 10, 10)) << "with the one that was pressed";
            EXPECT_TRUE(looksFresh());
            stage->empty(1);
        }
}

TEST_F(SelectTest, AnActorMayRefuse)
{
    TestActor* const box = addBox({50, 50, 40, 40});
    box->setMoveable(0);
    box->setResizeable(0);
    press(60, 60);
    // Refusing to be moved does not keep the actor from being selected by the same press.
    EXPECT_TRUE(box->isSelected());
    drag(100, 100);
    release();
    press(50, 50); // on the handle of the actor
    drag(100, 100);
    release();
    EXPECT_EQ(box->rect, Zen2dRect(50, 50, 40, 40));

    // The actor still cannot be resized, so a press on its corner handle now moves it. From (50,
    // 50) to (100, 90) shifts it by (50, 40) and leaves its size alone.
    box->setMoveable(1);
    press(50, 50);
    drag(100, 90);
    release();
    EXPECT_EQ(box->rect, Zen2dRect(100, 90, 40, 40));
}

TEST_F(SelectTest, HandlesStretchAnActor)
{
    // The box spans 100 to 140 both ways. A handle in the middle of a side ignores the other
    // direction, which is why the pointer may go to y = 5 without effect. Past the opposite side
    // the rectangle turns over instead of getting a negative size: the right side dragged to 70
    // gives x from 70 to 100.
    const struct {
        const char* what;
        Zen2dPoint handle, to;
        Zen2dRect rect;
        bool direct = true;
    } cases[] = {
        {"right", {140, 120}, {170, 5}, {100, 100, 70, 40}},
        {"left", {100, 120}, {80, 5}, {80, 100, 60, 40}},
        {"top", {120, 100}, {5, 90}, {100, 90, 40, 50}},
        {"bottom", {120, 140}, {5, 110}, {100, 100, 40, 10}},
        {"top left", {100, 100}, {90, 80}, {90, 80, 50, 60}},
        {"bottom left", {100, 140}, {110, 150}, {110, 100, 30, 50}},
        {"top right", {140, 100}, {150, 110}, {100, 110, 50, 30}},
        {"bottom right", {140, 140}, {160, 160}, {100, 100, 60, 60}},
        {"past the other side", {140, 120}, {70, 120}, {70, 100, 30, 40}},
        {"past both other sides", {140, 140}, {70, 60}, {70, 60, 30, 40}},
    };
    for (const auto& c : cases)
        for (const unsigned long direct : {0ul, 1ul}) {
            SCOPED_TRACE(testing::Message() << c.what << direct);
            select->reshape()->direct = direct;
            TestActor* const box = addBox({100, 100, 40, 40});
            box->setSelected(1);
            press(c.handle.x, c.handle.y);
            EXPECT_TRUE(stage->cursor());
            // Eight steps in whole numbers; the last one lands exactly on the target.
            for (int part = 1; part <= 8; ++part) // the drag passes the place where nothing of the actor is left
                drag(c.handle.x + (c.to.x - c.handle.x) * part / 8, c.handle.y + (c.to.y - c.handle.y) * part / 8);
            release();
            EXPECT_EQ(box->rect, c.rect);
            // The release takes the cursor back even where the pointer ends on a corner, as at
            // (160, 160).
            EXPECT_EQ(stage->cursor(), nullptr);
            EXPECT_TRUE(looksFresh());
            stage->remove(box, 1);
        }
}

// The application may then open a dialog, which has modes of its own.
TEST_F(SelectTest, AModeThatIsUsedRightAfterAResizeShowsWhatItMeasures)
{
    struct Measure : ZenProducer {
        using ZenProducer::ZenProducer;
        // Draws on any event before it returns 1 to say that the event was used.
        unsigned long input(const ZenEvent&) override { return expose(), 1; }
        // Inverting asks for a redraw of the actors, so drawing is still pending when this
        // returns. The window has to finish it before the application goes on.
        void expose2d(const Zen2dRegion*) override
        {
            stage()->apply([](ZenActor* a, void*) { a->invert(); }, nullptr);
        }
    };
    // Installed on the window where the resize happens, but it works on the other one. It sends a
    // press there while the gesture is still being handled and then asks whether drawing is left
    // over.
    struct Dialog : ZenStageHook {
        explicit Dialog(ZenStage* stage) : stage(stage) {}
        void contents() override
        {
            ZenEvent event;
            event.type = ZenButtonDown;
            stage->handleInput(event);
            isComplete = !stage->isDrawing();
        }
        unsigned long deletedByStage() const override { return 0; }
        ZenStage* stage;
        bool isComplete = false;
    };
    addBox({100, 100, 40, 40})->setSelected(1);
    ZenStage* const other = openStage({400, 100, 100, 100});
    other->append(new TestActor(director.get(), {10, 10, 20, 20}, "red"), 0);
    other->setProducer(new Measure(other, nullptr));
    Dialog dialog(other);
    stage->install(&dialog);
    press(140, 120), drag(160, 120), release();
    // Also shows that contents() was called, as the flag starts as false.
    EXPECT_TRUE(dialog.isComplete);
    // The hook is a local variable and must leave the stage before it ends.
    stage->remove(&dialog);
}

TEST_F(SelectTest, OneSideIsDraggedHoweverTheWindowShowsIt)
{
    // The side on the right of the window is dragged 40 pixels to the right, but which side of the
    // actor that is depends on the view. Mirrored, x is shown at 260 - x, so it is the left side,
    // which goes from 101 to 61 and makes the width 97. Turned, it is the top, which goes from 103
    // to 63. The coordinates across the drag must not change, in spite of rounding.
    const struct {
        const char* what;
        Zen2dMatrix view;
        Zen2dRect rect;
    } cases[] = {
        {"from far away", {0.3f, 0, 0, 0.3f, 0, 0}, {101, 103, 189, 41}},
        {"mirrored", {-1, 0, 0, 1, 260, -50}, {61, 103, 97, 41}},
        {"turned", {0, -1, 1, 0, 260, -50}, {101, 63, 57, 81}},
    };
    for (const auto& c : cases)
        for (const unsigned long direct : {0ul, 1ul}) {
            SCOPED_TRACE(testing::Message() << c.what << direct);
            select->reshape()->direct = direct;
            stage->toStage(&c.view);
            TestActor* const box = addBox({101, 103, 57, 41});
            box->setSelected(1);
            const Zen2dRect seen = box->bbox2d(&c.view);
            press(seen.right(), seen.y + static_cast<int>(seen.h / 2));
            // The pointer also moves up and down between the two steps, which must have no effect
            // on the side being dragged.
            drag(seen.right() + 20, seen.y + 5);
            drag(seen.right() + 40, seen.y);
            release();
            EXPECT_EQ(box->rect, c.rect);
            stage->remove(box, 1);
        }
}

TEST_F(SelectTest, ALevelLineIsStretchedAlongItself)
{
    for (const unsigned long direct : {0ul, 1ul}) {
        select->reshape()->direct = direct;
        // The height is zero, so a scale computed from old and new height would divide by zero.
        // The line has to keep this height while its width goes from 40 to 70.
        TestActor* const line = addBox({100, 100, 40, 0});
        line->setSelected(1);
        press(140, 100);
        drag(100, 100); // the actor shrinks no further when it would become a point
        drag(170, 100);
        release();
        EXPECT_EQ(line->rect, Zen2dRect(100, 100, 70, 0));
        stage->remove(line, 1);
    }
}

TEST_F(SelectTest, TheCursorShowsWhatAHandleDoes)
{
    TestActor* const box = addBox({100, 100, 40, 40});
    box->setSelected(1);
    drag(140, 120);
    EXPECT_EQ(stage->cursor(), director->cursor("right_side"));
    drag(100, 100);
    EXPECT_EQ(stage->cursor(), director->cursor("top_left_corner"));
    drag(120, 120);
    EXPECT_EQ(stage->cursor(), nullptr);
    // The pointer rests on a handle when the mode is taken away. The cursor belongs to the mode
    // and has to go with it.
    drag(100, 100);
    stage->setProducer(nullptr);
    EXPECT_EQ(stage->cursor(), nullptr);
}

// Whatever happens during a gesture, nothing of the gesture stays on the screen, and the next one works.
TEST_F(SelectTest, GesturesSurviveWhatComesInBetween)
{
    stage->installAccelerators(0);
    // Serves as a mark that the window was closed. The pointer stays set after the window is
    // deleted, so it may be compared but not followed.
    ZenStage* closed = nullptr;
    // Declared before the events because they refer to it; each round puts a new box here before
    // one of them runs.
    TestActor* box;
    const std::pair<const char*, std::function<void()>> events[] = {
        {"nothing", [] {}},
        {"Delete", [&] { type(XK_Delete); }},
        {"cut", [&] { keyboard.type(XK_x, {XK_Control_L}); }},
        {"another button", [&] { pointer.press(3), dispatch(), drag(150, 90), release(3); }},
        {"zoom", [&] { keyboard.type(XK_u, {XK_Control_L}); }},
        {"nothing selected", [&] { stage->deSelect(); }},
        {"a redraw", [&] { stage->drawAll(nullptr, 1); }},
        {"a redraw of a part", [&] { box->invert(); }},
        {"another mode", [&] { stage->setProducer(nullptr), stage->setProducer(select); }},
        {"the mode is deleted", [&] { delete select, stage->setProducer(select = new ZenSelectProducer(stage)); }},
        {"the window is closed", [&] { delete std::exchange(closed, stage); }},
    };
    // The place of the press selects the gesture: empty ground, the inside of the box, its lower
    // right corner, and the middle point of the polyline.
    const std::pair<const char*, Zen2dPoint> gestures[] = {
        {"rubber band", {10, 10}}, {"move", {80, 80}}, {"reshape", {100, 100}}, {"a point of a polyline", {200, 50}}};
    for (const auto& [what, happens] : events)
        for (const auto& [gesture, start] : gestures)
            for (const unsigned long direct : {0ul, 1ul}) {
                SCOPED_TRACE(testing::Message() << what << " during " << gesture << direct);
                // Set in every round, since some of the events replace the mode and the new one
                // starts with its defaults.
                select->move()->direct = select->reshape()->direct = select->reshape()->editPolyline()->live = direct;
                box = addBox({60, 60, 40, 40});
                Zen2dPoint corners[] = {{150, 20}, {200, 50}, {150, 100}};
                auto* const line = new Zen2dPolyline(director.get(), 3, corners, 1, 0, nullptr);
                stage->append(line, 0);
                for (ZenActor* actor : {static_cast<ZenActor*>(box), static_cast<ZenActor*>(line)})
                    actor->setSelected(1);

                press(start.x, start.y);
                drag(start.x + 37, start.y + 31);
                happens();
                if (closed) {
                    // The button is still down from the press in the old window and must be up
                    // before the next round presses it again.
                    release();
                    stage = openStage({100, 100, 300, 200});
                    stage->installAccelerators(0);
                    stage->setProducer(select = new ZenSelectProducer(stage));
                    closed = nullptr;
                    continue;
                }
                // Goes on with the gesture as if nothing had happened, which must do no harm even
                // if the actor or the mode is gone.
                drag(start.x + 20, start.y + 41);
                release();
                // Moves to a corner of the window away from the actors, where no handle can ask
                // for a cursor.
                drag(5, 195);
                EXPECT_EQ(stage->cursor(), nullptr);
                EXPECT_TRUE(looksFresh());

                stage->empty(1);
                // One of the events zooms, so the view is reset before a plain move by (10, 10)
                // shows that the next gesture works.
                stage->toStage(nullptr);
                box = addBox({60, 60, 40, 40});
                press(80, 80), drag(90, 90), release();
                EXPECT_EQ(box->rect, Zen2dRect(70, 70, 40, 40));
                stage->empty(1);
            }
}

// When a window goes during a gesture, the release never comes.
TEST_F(SelectTest, GesturesEndWithTheirWindow)
{
    drawOutlines();
    select->reshape()->editPolyline()->live = 0;
    Zen2dPoint corners[] = {{150, 20}, {200, 50}, {150, 100}};
    stage->append(new Zen2dPolyline(director.get(), 3, corners, 1, 0, nullptr), 0);
    addBox({60, 60, 40, 40});
    // All are selected to have their handles on the screen, and the picture taken next includes
    // them.
    stage->apply([](ZenActor* actor, void*) { actor->setSelected(1); }, nullptr);
    const auto before = picture();
    for (const Zen2dPoint& start : {Zen2dPoint(10, 10), {80, 80}, {100, 100}, {200, 50}}) {
        SCOPED_TRACE(testing::Message() << start.x << ' ' << start.y);
        press(start.x, start.y);
        drag(start.x + 37, start.y + 31);
        EXPECT_NE(picture(), before);
        releaseWhileHidden();
        // The end of the gesture reaches the mode at some later moment, so the test waits for the
        // picture instead of comparing it at once. The selection has to survive as well, or the
        // handles would be missing.
        EXPECT_TRUE(waitUntil([&] { return picture() == before; }));
        // Moving on must not revive the outline, although the mode saw no release in the window.
        drag(250, 150);
        EXPECT_EQ(picture(), before);
        EXPECT_EQ(stage->cursor(), nullptr);
    }
}

TEST_F(SelectTest, AQuickSecondPressBeginsAGesture)
{
    // So long that the presses below count as double clicks however slowly the test runs.
    director->setDoubleClickPeriod(10000);
    TestActor* const box = addBox({60, 60, 40, 40});
    for (const unsigned long direct : {0ul, 1ul}) {
        select->move()->direct = select->reshape()->direct = direct;
        // The first round leaves the box moved and stretched, so the second starts by putting it
        // back.
        box->rect = {60, 60, 40, 40};
        click(80, 80);
        click(80, 80);
        EXPECT_TRUE(box->isSelected()) << "a double click";
        // This press follows two clicks at the same place and must still start a move, here by
        // (10, 15). The same is then tried on the corner, now at (110, 115), and with a rubber
        // band from (10, 10).
        drag({{80, 80}, {90, 95}});
        EXPECT_EQ(box->rect, Zen2dRect(70, 75, 40, 40));
        click(110, 115);
        drag({{110, 115}, {120, 120}});
        EXPECT_EQ(box->rect, Zen2dRect(70, 75, 50, 45));
        click(10, 10);
        drag({{10, 10}, {200, 150}});
        EXPECT_TRUE(box->isSelected());
    }
}

// Handles reach some pixels beyond the actor. A click there must change nothing, either.
TEST_F(SelectTest, AClickOnAHandleChangesNothing)
{
    for (const unsigned long direct : {0ul, 1ul}) {
        select->reshape()->direct = select->reshape()->editPolyline()->live = direct;
        TestActor* const box = addBox({60, 60, 40, 40});
        box->setSelected(1);
        // The corner is at (100, 100). If the side jumped to the pointer at the press, the box
        // would already be 43 by 42.
        click(103, 102);
        EXPECT_EQ(box->rect, Zen2dRect(60, 60, 40, 40));
        // Goes out and comes back to the place of the press, where the original size has to return
        // exactly.
        drag({{103, 102}, {130, 130}, {103, 102}});
        EXPECT_EQ(box->rect, Zen2dRect(60, 60, 40, 40)) << "on second thoughts";

        Zen2dPoint corners[] = {{150, 20}, {200, 50}};
        auto* const line = new Zen2dPolyline(director.get(), 2, corners, 1, 0, nullptr);
        stage->append(line, 0);
        line->setSelected(1);
        // The same for a point of a polyline, gripped three pixels to the right of it and two
        // below.
        click(203, 52);
        EXPECT_EQ(line->points()[1], Zen2dPoint(200, 50));
        stage->empty(1);
    }
}

TEST_F(SelectTest, AButtonThatDoesNothingIsNotInTheWayOfOthers)
{
    TestActor* const box = addBox({60, 60, 40, 40});
    // Button 3 begins nothing here and stays down during a whole move with button 1, from (80, 80)
    // to (90, 95).
    press(80, 80, 3);
    press(80, 80);
    drag(90, 95);
    release();
    release(3);
    EXPECT_EQ(box->rect, Zen2dRect(70, 75, 40, 40));

    press(90, 95);
    // The other way round: button 3 joins in the middle of a move, which has to go on and bring
    // the box back by (-10, -15).
    pointer.press(3);
    drag(80, 80);
    EXPECT_EQ(box->rect, Zen2dRect(60, 60, 40, 40));
    release(3);
    release();

    TestActor* const other = addBox({120, 60, 40, 40});
    press(10, 10, 3);
    hold(XK_Shift_L);
    click(140, 80);
    letGo(XK_Shift_L);
    EXPECT_TRUE(box->isSelected() && other->isSelected());
    // The band encloses the second box, from 120 to 160, and not the first. It replaces the
    // selection although button 3 is still held.
    drag({{110, 50}, {170, 110}});
    EXPECT_TRUE(!box->isSelected() && other->isSelected());
    release(3);
}

// Events that a mode does not use go to the accelerators.
TEST_F(SelectTest, OnlyWhatItUsesIsConsumed)
{
    TestActor* const box = addBox({100, 100, 40, 40});
    // Calls the mode directly, past the window, because the result says whether the mode used the
    // event. The code is a button or a key, depending on the type.
    const auto send = [this](ZenEventType type, int x, int y, unsigned short code, unsigned short modifiers) {
        return select->input2d(eventAt({x, y}, type, code, modifiers));
    };
    EXPECT_FALSE(send(ZenButtonDown, 10, 10, ZenButton4, 0)) << "a button that it does not know";
    EXPECT_FALSE(send(ZenButtonDown, 10, 10, ZenButton1, ZenControlModifier));
    // Begins a rubber band on empty ground, so the press of another button that follows comes in
    // the middle of a gesture and is left to others.
    EXPECT_TRUE(send(ZenButtonDown, 10, 10, ZenButton1, 0));
    EXPECT_FALSE(send(ZenButtonDown, 10, 10, ZenButton2, ZenButton1)) << "in the middle of a gesture";
    EXPECT_TRUE(send(ZenButtonUp, 10, 10, ZenButton1, 0));
    EXPECT_TRUE(send(ZenButtonDown, 110, 110, ZenButton1, 0));
    EXPECT_TRUE(send(ZenButtonDragged, 115, 110, ZenButton1, ZenButton1));
    // Contrast this with the end of the rubber band above, which the mode keeps for itself. The
    // move of five pixels has still been carried out.
    EXPECT_FALSE(send(ZenButtonUp, 115, 110, ZenButton1, 0)) << "the end of a move is free for others";
    EXPECT_EQ(box->rect, Zen2dRect(105, 100, 40, 40));
    // After the move the corner of the box is at (105, 100), and (125, 120) is its middle, where
    // there is no handle.
    EXPECT_TRUE(send(ZenPointerMoved, 105, 100, 0, 0)) << "on a handle";
    EXPECT_FALSE(send(ZenPointerMoved, 125, 120, 0, 0));
    EXPECT_FALSE(send(ZenKeyDown, 125, 120, 'a', 0));
}

} // namespace
