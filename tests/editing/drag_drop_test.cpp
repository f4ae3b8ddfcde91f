/*
 * Tests dragging an actor out of its window and dropping it on another one, while a picture of it,
 * the ghost, follows the pointer over the whole screen. The fixture gives the box a role that
 * records each drop and can run a test's own code on the way, through checkPosition(), or at the
 * drop, through doIt(). A test presses in coordinates of the window, goes on with moveTo() in
 * those of the screen, and releases. Many tests then compare the screen with one taken earlier,
 * since the ghost must leave nothing behind.
 */
#include <stage/gestures.h>

#include <zen/drag_drop.h>
#include <zen/label3d.h>
#include <zen/polyline.h>
#include <zen/relief.h>
#include <zen/theater.h>

#include <support/windowmanager.h>
#include <support/xserver.h>

#include <gmock/gmock.h>

#include <X11/Xlib.h>

using testing::IsEmpty;

namespace {

class DragDropTest : public GestureTest {
protected:
    struct Drop {
        ZenStage* target;
        ZenActor* actor;
        Zen2dPoint position;
    };

    // Tests steer a drag through these fields. The function in then runs after the drop has been
    // recorded, so it may delete the actor or a window without losing the record. onWay runs at
    // each check of the position, and onRow, if set, replaces its y.
    struct Role : Zen2dDragDropRole {
        void doIt(ZenStage* stage, ZenActor* actor, const Zen2dPoint& position) override
        {
            drops.push_back({stage, actor, position});
            if (then)
                then();
        }
        void checkPosition(Zen2dPoint& position) override
        {
            if (onRow)
                position.y = *onRow;
            if (onWay)
                onWay();
        }
        const char* className() const override { return "TestDrop"; }

        std::vector<Drop> drops;
        std::function<void()> then, onWay;
        std::optional<int> onRow;
    };

    DragDropTest() : target(openStage({500, 150, 200, 200}))
    {
        box->setRole(&role);
        // The role has its own pointer to the target, so a test that replaces the target window
        // has to set both.
        role.target = target;
    }

    void moveTo(int x, int y) // in coordinates of the screen
    {
        pointer.move(x, y);
        dispatch();
    }

    std::vector<test::Rgb> screen()
    {
        stage->director()->queryPointer();
        return test::Screen().picture().pixels;
    }

    Role role;
    ZenStage* target;
    TestActor* box = addBox({20, 30, 50, 40});
};

TEST_F(DragDropTest, WhatIsDraggedOutIsDroppedOnTheTarget)
{
    const Zen2dMatrix zoom(2, 0, 0, 2, 10, 10);
    const auto before = screen();
    for (const long mode : {0l, 1l, 2l})
        for (const Zen2dMatrix* transformer : {static_cast<const Zen2dMatrix*>(nullptr), &zoom}) {
            SCOPED_TRACE(testing::Message() << mode << (transformer ? "zoomed" : ""));
            stage->toStage(transformer);
            stage->drawAll(nullptr, 1);
            const auto still = screen();
            role.ghostMode = mode;
            // The zoom shows the corner at 2 * 20 + 10 = 50 and 2 * 30 + 10 = 70. The pointer
            // stays 10 to the right of it and 5 below, so with the pointer at 610, 260 the drop is
            // reported at 600, 255, in pixels of the screen whatever the zoom.
            const Zen2dPoint corner = transformer ? Zen2dPoint(50, 70) : Zen2dPoint(20, 30);
            press(corner.x + 10, corner.y + 5);
            moveTo(600, 250);
            // The corner of the ghost is now at 590, 245 on the screen, which is 90, 95 in the
            // target at 500, 150. Mode 2 shows no ghost, so the target stays white there.
            EXPECT_EQ(colourAt(target, 90, 95) == white, mode == 2) << "the corner of the ghost";
            target->drawAll(nullptr, 1); // redraws the window below the ghost
            moveTo(610, 260);
            release();
            // The press has given the box the focus, and its mark would make the screen differ
            // from the earlier one.
            stage->setFocus(nullptr);
            EXPECT_EQ(screen(), still);
            ASSERT_EQ(role.drops.size(), 1u);
            EXPECT_EQ(role.drops[0].target, target);
            EXPECT_EQ(role.drops[0].actor, box);
            EXPECT_EQ(role.drops[0].position, Zen2dPoint(600, 255));
            role.drops.clear();
        }
    EXPECT_EQ(director->defaultMakeUp()->mode(), ZenDrawCopy);
    stage->toStage(nullptr);
    stage->drawAll(nullptr, 1);
    EXPECT_EQ(screen(), before);
}

TEST_F(DragDropTest, ItLooksLikeTheActorAndLeavesTheWindowsAsTheyAre)
{
    const auto seen = [this](int x, int y) { return screen()[std::size_t(y) * 1280 + std::size_t(x)]; };
    const test::Rgb bare = seen(600, 450);
    press(30, 35);
    moveTo(600, 450); // its corner is at 590, 445
    EXPECT_EQ(seen(590, 445), red);
    EXPECT_EQ(seen(639, 484), red);
    EXPECT_EQ(seen(588, 445), bare);
    EXPECT_EQ(seen(642, 484), bare);
    EXPECT_TRUE(waitUntil([this] { return colourAt(30, 35) == red; })) << "the actor itself";

    role.onWay = [this] { box->setForeground(director->color("blue", 0)); }; // as a sign that a drop is possible
    moveTo(610, 450);
    EXPECT_EQ(seen(610, 450), blue);
    role.onWay = [&] { role.ghost(stage, box, {700, 800}); }; // a mark of the application's own
    // Drawing the mark a second time removes it. With three motions a round it is there after the
    // first round and gone after the second. The first motion of a round lays the ghost over the
    // mark, which has to survive this.
    for (const test::Rgb mark : {blue, bare}) {
        moveTo(720, 820);
        moveTo(610, 450);
        moveTo(620, 450);
        EXPECT_EQ(seen(705, 805), mark);
    }
    role.onWay = nullptr;
    role.ghostMode = 1;
    moveTo(600, 450);
    EXPECT_EQ(seen(600, 450), bare) << "inside the outline";
    EXPECT_NE(seen(589, 450), seen(590, 450)) << "its light edge";
    release();
    EXPECT_EQ(seen(589, 450), bare);
}

TEST_F(DragDropTest, WhatItCoversIsNotDrawnAnew)
{
    TestActor* const below = new TestActor(director.get(), {0, 0, 200, 200}, "green");
    target->append(below, 0);
    press(30, 35);
    // This actor fills the target, so a redraw of what the ghost has covered would raise the
    // count.
    const int drawn = below->draws;
    for (int x = 510; x < 690; x += 10)
        moveTo(x, 250);
    release();
    dispatch();
    EXPECT_EQ(below->draws, drawn);
    EXPECT_EQ(colourAt(target, 100, 100), green);
}

TEST_F(DragDropTest, ItIsMovedAndNotDrawnAnew)
{
    const auto requests = [this] {
        const unsigned long before = XNextRequest(director->display());
        for (const int x : {600, 900, 1279, 0}) // beside all windows
            moveTo(x, 900);
        return XNextRequest(director->display()) - before;
    };
    press(30, 35);
    role.ghostMode = 2; // nothing
    // The first call after a change of mode is not counted, as it may send requests that are
    // needed only once. After that, four motions cost four requests more than without a ghost, one
    // for each, and the actor is not drawn again.
    requests();
    const unsigned long usual = requests();
    role.ghostMode = 0;
    requests();
    const int drawn = box->draws;
    EXPECT_EQ(requests(), usual + 4);
    EXPECT_EQ(box->draws, drawn);
    release();
}

TEST_F(DragDropTest, AllOfItIsSeenHoweverLargeItIsAndWhereverItBegins)
{
    // The rectangles are relative to the window, so 100, 100 and the way of the pointer are added,
    // and the screen of 1280 by 1024 cuts off the rest. In the second case -50 + 100 + 400 = 450,
    // which leaves 1280 - 450 = 830 columns. The last actor is far larger than the 16 bits that
    // the X protocol has for a size.
    const struct {
        const char* what;
        Zen2dRect rect; // in a window at 100, 100
        Zen2dPoint by;  // the way of the pointer, which begins at 350, 250
        Zen2dRect seenOnScreen;
    } cases[] = {
        {"begins beside the screen", {-300, 140, 600, 20}, {200, 300}, {0, 540, 600, 20}},
        {"larger than the screen", {-50, -50, 3000, 2000}, {400, 300}, {450, 350, 830, 674}},
        {"larger, and dragged back", {-50, -50, 3000, 2000}, {-340, -240}, {0, 0, 1280, 1024}},
        {"zoomed far in", {-90000, -90000, 180000, 90200}, {300, 500}, {0, 0, 1280, 800}},
    };
    const auto before = screen();
    for (const auto& c : cases) {
        TestActor* const wall = addBox(c.rect, "green");
        wall->setRole(&role);
        press(250, 150);
        moveTo(350 + c.by.x / 2, 250 + c.by.y / 2);
        moveTo(350 + c.by.x, 250 + c.by.y);
        const auto seen = screen();
        std::size_t wrong = 0;
        for (int y = 0; y < 1024; ++y)
            for (int x = 0; x < 1280; ++x) {
                const Zen2dRect pixel(x, y, 1u, 1u);
                const bool isGreen = seen[std::size_t(y) * 1280 + std::size_t(x)] == green;
                // Beyond the expected area the actor's own window is left out, because the wall
                // itself shows green there.
                if (c.seenOnScreen.intersects(pixel) || !stage->bbox().intersects(pixel))
                    wrong += isGreen != c.seenOnScreen.intersects(pixel);
            }
        EXPECT_EQ(wrong, 0u) << c.what;
        release();
        delete wall;
        EXPECT_TRUE(waitUntil([&] { return screen() == before; })) << c.what;
    }
}

TEST_F(DragDropTest, NothingIsSeenWhereNothingIsDrawn)
{
    struct Empty : TestActor {
        using TestActor::TestActor;
        void draw2d(ZenCanvas*, const Zen2dMatrix*) const override {}
    };
    const Zen2dRect large(-3000, -3000, 9000, 9000), small(20, 100, 50, 40);
    const struct {
        const char* what;
        TestActor* actor;
        long ghostMode;
        bool isSeen;
    } cases[] = {
        {"an outline around the screen", new TestActor(director.get(), large, "green"), 1, false},
        {"an empty actor", new Empty(director.get(), small, "green"), 0, false},
        {"drawn by exclusive or", new TestActor(director.get(), small, "green"), 0, true},
    };
    cases[2].actor->setMode(ZenDrawXor);
    // The corner of the small actors is at 120, 200 on the screen and moves by 470, 315 to 590,
    // 515, so this pixel at 600, 530 is under their ghost. The outline of the large one then lies
    // outside the screen on all four sides.
    const auto besideWindows = [this] { return screen()[530 * 1280 + 600]; };
    const test::Rgb bare = besideWindows();
    for (const auto& c : cases) {
        stage->append(c.actor, 0);
        role.dragged = c.actor;
        role.ghostMode = c.ghostMode;
        press(30, 35);
        moveTo(600, 450);
        EXPECT_EQ(besideWindows() != bare, c.isSeen) << c.what;
        release();
    }
}

TEST_F(DragDropTest, TheTargetIsSeenThroughLongLinesButNotThroughText)
{
    Zen2dPoint corners[] = {{0, 0}, {400, 400}, {100, 0}, {500, 400}, {200, 0}, {600, 400}};
    std::string lines;
    for (int i = 0; i < 10; ++i)
        lines += "The second part of the delivery was put off\n";
    auto* const text = new ZenReliefLabel(director.get(), {0, 0}, lines.c_str(), nullptr, ZenLeft, 0, 2, nullptr);
    text->showBackground(0);
    auto* const drawing = new Zen2dPolyline(director.get(), std::size(corners), corners, 1, 0, nullptr);
    stage->append(box, 1); // above them
    target->setBackground(director->color("green", 0));
    target->drawAll(nullptr, 1);
    for (ZenActor* const actor : std::initializer_list<ZenActor*>{drawing, text}) {
        stage->append(actor, 0);
        role.dragged = actor;
        press(30, 35);
        moveTo(530, 185); // its corner is at that of the target
        EXPECT_FALSE(colourAt(target, 100, 100) == green) << "a line";
        // On this row the nearest line of the drawing passes through x 100, so x 50 shows the
        // target. The text covers the target there although its own background is off.
        EXPECT_EQ(colourAt(target, 50, 100) == green, actor == drawing);
        release();
    }
}

TEST_F(DragDropTest, AMarkGoesWithTheDragThatEndsBesideTheTarget)
{
    const Zen2dPoint place(700, 800);
    const auto isMarked = [&] { return screen()[std::size_t(place.y + 5) * 1280 + std::size_t(place.x + 5)] == red; };
    const auto toggle = [&] { role.ghost(stage, box, place); };
    press(30, 35);
    toggle();
    moveTo(600, 450);
    EXPECT_TRUE(isMarked());
    release();
    // The mark was made during this drag, which ended without a drop, so it has gone by itself.
    // The next toggle must not bring it back.
    EXPECT_FALSE(isMarked());
    toggle(); // as the application does with its old mark at the next motion
    EXPECT_FALSE(isMarked());

    for (const bool isDropped : {false, true}) {
        // A mark made before the press does not belong to the drag and stays. So does one made
        // during a drag that ends with a drop.
        if (!isDropped)
            toggle(); // while nothing is dragged
        press(30, 35);
        if (isDropped)
            toggle(); // what becomes of the drop may be decided later
        moveTo(600, isDropped ? 250 : 450);
        release();
        EXPECT_TRUE(isMarked()) << isDropped;
        toggle();
        EXPECT_FALSE(isMarked()) << isDropped;
    }
}

TEST_F(DragDropTest, WhatChangesElsewhereSendsNoMoreRequestsMeanwhile)
{
    ZenStage* const distant = openStage({500, 400, 100, 100});
    ZenStage* const inner = new ZenStage(distant, {10, 10, 20, 20}, 1);
    ZenStage* const embedded =
        new ZenStage(director.get(), reinterpret_cast<void*>(distant->drawable()), {50, 50, 20, 20}, 1);
    const struct {
        const char* what;
        std::function<void()> change;
    } cases[] = {
        {"an inner window moves",
         [=] {
             inner->move({inner->position().x + 1, 10});
         }},
        {"a window inside that of another program is drawn", [=] { embedded->drawAll(nullptr, 1); }},
    };
    for (const auto& c : cases) {
        // Only the second change is counted. The inner window goes one pixel further each time, so
        // the counted call moves it as well.
        const auto requests = [&] {
            c.change(); // the first time, the server is asked where the window is
            const unsigned long before = XNextRequest(director->display());
            c.change();
            return XNextRequest(director->display()) - before;
        };
        const unsigned long usual = requests();
        press(30, 35);
        moveTo(600, 250);
        EXPECT_EQ(requests(), usual) << c.what;
        release();
    }
    delete embedded; // before the window around it
}

TEST_F(DragDropTest, NothingOfItStaysInAWindowThatAnotherProgramHolds)
{
    Display* const another = test::XServer::connection();
    const Window holder = XCreateSimpleWindow(another, DefaultRootWindow(another), 500, 400, 100, 100, 0, 0, 0);
    XMapWindow(another, holder);
    ZenStage* const held = new ZenStage(director.get(), {0, 400, 100, 100}, "Held", 0, 1);
    ASSERT_TRUE(waitUntil([=] { return held->isViewable() != 0; }));
    // The window is put into one that the other connection has made, which is then moved. XSync
    // returns only when the server has done this, so the ghost meets the window at its new place.
    XReparentWindow(another, held->drawable(), holder, 0, 0);
    XMoveWindow(another, holder, 600, 400);
    XSync(another, False);
    dispatch();
    const auto before = screen();
    press(30, 35);
    moveTo(650, 450);
    held->drawAll(nullptr, 1);
    release();
    stage->setFocus(nullptr);
    EXPECT_TRUE(screen() == before);
    // X destroys the windows inside a destroyed one, so held has to go before its holder.
    delete held;
    XDestroyWindow(another, holder);
}

TEST_F(DragDropTest, NothingOfItStaysWhereWindowsChangeUnderIt)
{
    ZenStage* const other = openStage({560, 400, 50, 50});
    ZenStage* const framed = new ZenStage(director.get(), {680, 320, 50, 50}, "Framed", 0, 1);
    ASSERT_TRUE(waitUntil([=] { return framed->isViewable() != 0; }));
    ZenView* const plain = new ZenView(director.get(), {560, 500, 50, 50}, "Plain", ZenOverrideRedirect, 0);
    const auto bring = [](ZenStage* window, const Zen2dRect& place) { return [=] { window->moveResize(place); }; };
    const auto beside = bring(other, {560, 400, 50, 50}), under = bring(other, {640, 400, 50, 50});
    // The ghost covers 620 to 670 by 430 to 470 here, a part that the window reaches in the place
    // under but not in the place beside. At onEdge it begins at 375, 280 and crosses the right and
    // the lower edge of the window that ends at 400, 300.
    const Zen2dPoint onScreen(630, 435), onEdge(385, 285); // of the actor's window
    const struct {
        const char* what;
        std::function<void()> before, change;
        Zen2dPoint pointer;
    } cases[] = {
        {"one grows", beside, bring(other, {560, 400, 100, 100}), onScreen},
        {"one comes", beside, under, onScreen},
        {"one goes", under, beside, onScreen},
        {"one is hidden", [=] { under(), other->show(); }, [=] { other->hide(); }, onScreen},
        {"one is raised", [=, this] { target->raise(); }, [=] { framed->raise(); }, {685, 330}},
        {"one that is no stage is shown", [=] { plain->hide(); }, [=] { plain->show(); }, {580, 530}},
        {"its own moves", bring(stage, {100, 100, 300, 200}), bring(stage, {130, 120, 300, 200}), onEdge},
    };
    for (const long mode : {0l, 1l})
        for (const auto& c : cases) {
            SCOPED_TRACE(testing::Message() << mode << ' ' << c.what);
            role.ghostMode = mode;
            // The change is made once without a drag to learn how the screen must look afterwards.
            // Then before() sets the starting state, and the same change under the ghost must lead
            // to the same picture.
            c.change();
            dispatch();
            const auto after = screen();
            c.before();
            dispatch();
            press(30, 35);
            moveTo(c.pointer.x, c.pointer.y);
            other->drawAll(nullptr, 1);
            c.change();
            dispatch();
            release();
            stage->setFocus(nullptr);
            EXPECT_TRUE(screen() == after);
        }
}

TEST_F(DragDropTest, NothingOfItStaysWhereAWindowManagerHidesAWindow)
{
    const test::WindowManager manager;
    const auto before = screen();
    // Compares with a pixel of the bare screen. With the pointer at x 660 the ghost covers 650 to
    // 700, so the points at x 730 show the other window and its title alone.
    const auto isSeen = [&](const Zen2dPoint& point) { // beside what is dragged
        stage->isViewable();
        return test::Screen().pixel(point.x, point.y) != test::Screen().pixel(1000, 700);
    };
    for (const bool isMinimised : {false, true}) {
        ZenStage* const other = new ZenStage(director.get(), {640, 400, 100, 50}, "Other", 0, 1);
        other->setBackground(director->color("white", 0));
        ASSERT_TRUE(waitUntil([&] { return isSeen({730, 410}) && isSeen({730, 440}); })) << "its title, and itself";
        press(30, 35);
        moveTo(660, 435);
        isMinimised ? other->iconify() : other->hide();
        ASSERT_TRUE(waitUntil([&] { return !isSeen({730, 410}) && !isSeen({730, 440}); }));
        release();
        stage->setFocus(nullptr);
        EXPECT_TRUE(waitUntil([&] { return screen() == before; })) << isMinimised;
        delete other;
    }
}

TEST_F(DragDropTest, AnActorThatAHookTakesAwayIsNotDragged)
{
    box->allowHighlight(1);
    const auto take = [this] { target->append(box, 0); };
    take();
    const auto taken = screen();
    stage->append(box, 0);
    DrawingHook hook;
    stage->install(&hook);
    for (const int when : {1, 2}) { // while the press draws the focus, and while the highlight vanishes
        move(30, 35);
        // Moving onto the box has already drawn its highlight, so the count starts here: the press
        // draws the focus first, and then the highlight vanishes.
        hook.draws = 0;
        hook.action = [&] {
            if (hook.draws == when)
                take();
        };
        pointer.press();
        dispatch();
        moveTo(600, 250);
        release();
        hook.action = nullptr;
        ASSERT_EQ(box->getStage(), target) << when;
        EXPECT_TRUE(screen() == taken) << when;
        stage->append(box, 0);
    }
    stage->remove(&hook);
}

TEST_F(DragDropTest, WhatAHandleDragsMayMoveToAnotherWindowOnTheWay)
{
    TestActor* const panel = addBox({20, 100, 50, 40}, "blue");
    role.dragged = panel;
    press(30, 35);
    // The panel changes its window in the middle of the first motion, and its ghost must be shown
    // all the same.
    role.onWay = [&] { target->append(panel, 0); };
    const auto belowWindows = [this] { return screen()[530 * 1280 + 600]; };
    const test::Rgb bare = belowWindows();
    moveTo(600, 450);
    EXPECT_FALSE(belowWindows() == bare);
    release();
}

TEST_F(DragDropTest, ItGoesWithTheHandle)
{
    const auto before = screen();
    role.dragged = addBox({20, 100, 50, 40}, "white");
    press(30, 35);
    moveTo(600, 450);
    // Losing the handle ends the drag although the dragged actor is still there.
    delete box;
    box = addBox({20, 30, 50, 40});
    EXPECT_TRUE(waitUntil([&] { return screen() == before; }));
    release();
}

TEST_F(DragDropTest, ItGoesOnWithAHandleThatTakesThePlaceOfTheOldOne)
{
    role.dragged = addBox({20, 100, 50, 40}, "blue");
    press(30, 35);
    moveTo(500, 450);
    delete box;
    box = addBox({20, 30, 50, 40});
    box->setRole(&role);
    // Here the new handle also gets the role and the focus, unlike in the test above, where the
    // ghost vanishes with the old one.
    stage->setFocus(box);
    moveTo(600, 450);
    EXPECT_EQ(screen()[530 * 1280 + 600], blue);
    release();
}

TEST_F(DragDropTest, NothingIsHighlightedBelowIt)
{
    ZenTheater theater(director.get());
    ZenActor* const solid = new Zen3dLabel(director.get(), {}, "", nullptr);
    theater.append(solid, 0);
    press(30, 35);
    target->setHighlighted({}, addBox({0, 0, 5, 5}));
    theater.setHighlighted({}, solid);
    // Shows that there is a highlight to clear when the next motion comes.
    EXPECT_EQ(director->highlightedTheater(), &theater);
    moveTo(600, 250);
    EXPECT_EQ(director->highlightedStage(), nullptr);
    EXPECT_EQ(director->highlightedTheater(), nullptr);
    release();
}

TEST_F(DragDropTest, OnlyTheTargetTakesDrops)
{
    const auto dragTo = [this](int x, int y) { press(30, 35), moveTo(x, y), release(); };
    dragTo(900, 600);
    dragTo(300, 200); // ends in the window where the drag began
    role.target = openStage({300, 150, 50, 50});
    dragTo(310, 160); // the ghost has not left the first window yet
    role.target = nullptr;
    dragTo(600, 250);
    EXPECT_THAT(role.drops, IsEmpty());

    role.target = target;
    // Without this the drop would be at y 315: the corner of the actor is at 200 on the screen,
    // and the pointer goes down from 135 to 250.
    role.onRow = 300;
    TestActor* const other = addBox({100, 100, 20, 20});
    role.dragged = other;
    dragTo(600, 250);
    ASSERT_EQ(role.drops.size(), 1u);
    EXPECT_EQ(role.drops[0].actor, other);
    EXPECT_EQ(role.drops[0].position.y, 300);
}

TEST_F(DragDropTest, OnlyATargetThatIsSeenTakesDrops)
{
    const auto dropThere = [this] { press(30, 35), moveTo(600, 250), release(); };
    // It covers 550 to 650 by 200 to 300, and so the whole place of the ghost, whose corner comes
    // to 590, 245.
    ZenStage* const cover = openStage({550, 200, 100, 100});
    dropThere();
    EXPECT_THAT(role.drops, IsEmpty()) << "another window lies over it";
    delete cover;
    target->hide();
    dropThere();
    EXPECT_THAT(role.drops, IsEmpty()) << "it is hidden";
    target->show();
    dropThere();
    EXPECT_EQ(role.drops.size(), 1u);
}

// A drag may lose its release, for example to a dialog that has opened.
TEST_F(DragDropTest, ANewPressBeginsANewDrag)
{
    TestActor* const other = addBox({100, 100, 20, 20});
    other->setRole(&role);
    press(30, 35);
    moveTo(600, 250);
    EXPECT_EQ(colourAt(target, 100, 100), red);
    // An insensitive stage does not turn the release into a drop, but the ghost still has to go.
    stage->setSensitive(0);
    release();
    EXPECT_EQ(colourAt(target, 100, 100), white);
    stage->setSensitive(1);
    press(110, 110);
    press(110, 110, 3); // a press of another button does not end the drag
    moveTo(600, 250);
    release(3);
    EXPECT_THAT(role.drops, IsEmpty());
    release();
    ASSERT_EQ(role.drops.size(), 1u);
    EXPECT_EQ(role.drops[0].actor, other);
}

TEST_F(DragDropTest, ThePictureGoesWithItsWindow)
{
    Display* const manager = test::XServer::connection();
    const struct {
        const char* what;
        std::function<void()> act;
    } cases[] = {{"the program hides it", [this] { stage->hide(); }}, {"a window manager minimises it", [=, this] {
                                                                           XUnmapWindow(manager, stage->drawable());
                                                                           XSync(manager, False);
                                                                       }}};
    for (const auto& c : cases) {
        // The reference is taken without the actor's window, since that window is hidden again
        // when the screens are compared.
        stage->hide();
        const auto before = screen();
        stage->show();
        ASSERT_TRUE(waitUntil([this] { return colourAt(30, 35) == red; }));
        press(30, 35);
        moveTo(600, 250);
        moveTo(395, 160); // beyond the edge of the actor's window
        c.act();
        dispatch();
        EXPECT_TRUE(waitUntil([&] { return screen() == before; })) << c.what;
        // The drag has ended with the window, so going on to the target must neither show the
        // ghost again nor drop anything.
        moveTo(600, 250);
        release();
        EXPECT_TRUE(screen() == before) << c.what;
        EXPECT_THAT(role.drops, IsEmpty()) << c.what;
    }
}

TEST_F(DragDropTest, ADragEndsCleanlyWhateverGoes)
{
    const auto before = screen();
    // The exchange leaves null in place of a deleted window, which tells the end of the loop what
    // to open again.
    const struct {
        const char* what;
        std::function<void()> during, atDrop;
    } cases[] = {
        {"the actor is deleted", [&] { delete box; }, nullptr},
        {"its window is closed", [&] { delete std::exchange(stage, nullptr); }, nullptr},
        {"the target is closed", [&] { delete std::exchange(target, nullptr); }, nullptr},
        {"the drop deletes the actor", nullptr, [&] { delete box; }},
        {"the drop closes its window", nullptr, [&] { delete std::exchange(stage, nullptr); }},
        {"the drop closes the target", nullptr, [&] { delete std::exchange(target, nullptr); }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        role.then = c.atDrop;
        role.drops.clear();
        press(30, 35);
        moveTo(600, 250);
        moveTo(480, 130); // the ghost lies over both windows and the screen
        if (c.during)
            c.during();
        moveTo(601, 251);
        release();
        // A loss on the way ends the drag without a drop. A deletion at the drop comes after the
        // role has recorded it.
        EXPECT_EQ(role.drops.size(), c.atDrop ? 1u : 0u);

        if (!stage)
            stage = openStage({100, 100, 300, 200});
        if (!target)
            role.target = target = openStage({500, 150, 200, 200});
        // The old box may still be here or may have been deleted, so the stage is emptied and
        // holds just the new box in either case.
        stage->empty(1);
        box = addBox({20, 30, 50, 40});
        box->setRole(&role);
        EXPECT_EQ(screen(), before);
    }
}

} // namespace
