/*
 * These tests drive a theater and its views through the fixture and judge the result by what can
 * be seen or clicked. Tests put tiles or other actors into the world, make a change, then compare
 * pictures, single pixels, hit actors or collected messages. Hooks, producers and roles defined
 * inside the tests let a redraw or an input event change the very world that is being handled. The
 * main view is 200 by 200 pixels and at first shows -1 to 1 in both directions, so x 0.5, y 0.5 is
 * pixel 150, 50. Hooks and off-screen views that live on the stack are taken out of a theater
 * before they end, unless the theater dies first.
 */
#include "world.h"

#include <zen/accelerator.h>
#include <zen/dragger.h>
#include <zen/engine.h>
#include <zen/line3d.h>
#include <zen/link_image3d.h>
#include <zen/off_scene.h>
#include <zen/outline.h>
#include <zen/pick.h>
#include <zen/polyline3d.h>
#include <zen/producer.h>
#include <zen/role.h>
#include <zen/select_producers.h>
#include <zen/shape3d.h>
#include <zen/shape_set3d.h>
#include <zen/solids3d.h>
#include <zen/spline_path3d.h>
#include <zen/trackball_producer.h>

#include <regex>
#include <sstream>

#include <X11/keysym.h>

using TheaterTest = WorldTest;

// Each ghost is drawn twice at the same place: the first call must change the picture and the
// second must bring back exactly what was there, over the tile as well as over the background.
TEST_F(TheaterTest, GhostsEraseThemselves)
{
    addTile("red", 0.5f);
    const std::vector<test::Rgb> before = picture();
    const Zen2dPoint box[] = {{20, 20}, {20, 80}, {80, 80}, {80, 20}, {40, 40}, {40, 120}, {120, 120}, {120, 40}};
    // The second quadrilateral is the first one moved straight down, so edges of the box fall on
    // top of one another: the side x = 20 runs from 20 to 80 and again from 40 to 120. Such shared
    // pixels must still vanish at the second call.
    const Zen2dPoint aligned[] = {{20, 20}, {20, 80}, {80, 80}, {80, 20}, {20, 40}, {20, 120}, {80, 120}, {80, 40}};
    const std::function<void()> ghosts[] = {[&] {
                                                scene->lineGhost({10, 10}, {150, 120}, 0);
                                            },
                                            [&] {
                                                scene->lineGhost({10, 10}, {240, 120}, 1);
                                            },
                                            [&] {
                                                scene->arcGhost({20, 20, 100, 80}, 0, 360, 0, 0);
                                            },
                                            [&] {
                                                scene->rectangleGhost({20, 20, 100, 80}, 1, 0);
                                            },
                                            [&] { scene->boxGhost(box, 0); },
                                            [&] { scene->boxGhost(aligned, 0); }};
    for (const auto& draw : ghosts) {
        draw();
        EXPECT_NE(picture(), before);
        draw();
        EXPECT_EQ(picture(), before);
    }
    // Drawing ghosts must not leave its drawing mode behind in the make-up that other actors
    // share.
    EXPECT_EQ(director->defaultMakeUp()->mode(), ZenDrawCopy);
}

// The outline is a ghost, so one redraw too many of any part would erase it instead of restoring
// it. The test therefore compares whole pictures after partial, full and nested redraws.
TEST_F(TheaterTest, WhatAProducerShowsStaysWholeWhenAnActorChanges)
{
    struct Outline : ZenProducer {
        using ZenProducer::ZenProducer;
        void expose3d(const Zen2dRegion*) override { scene()->rectangleGhost({20, 20, 100, 80}, 0, 0); }
    };
    Tile* const tile = addTile("red", 0.2f);
    const std::vector<test::Rgb> before = picture();
    auto* const outline = new Outline(scene, nullptr);
    theater->setProducer(outline);
    // This call puts the outline on the screen by hand. The same call at the end of the test takes
    // it off again, which works only if the redraws in between left it drawn exactly once.
    outline->expose3d(nullptr);
    const std::vector<test::Rgb> during = picture();
    // The last colour is the one the tile had at first, so that the final picture can be compared
    // with the one taken before the loop.
    for (const char* colour : {"blue", "green", "red"})
        // Redraws a part of the picture that has a corner of the outline.
        tile->setForeground(director->color(colour, 0));
    EXPECT_EQ(picture(), during);
    theater->drawAll(nullptr, 1);
    EXPECT_EQ(picture(), during);

    struct Another : ZenTheaterHook { // redraws another part while the first one is drawn
        void afterCopy(const ZenScene* view, const Zen2dRegion*) override
        {
            // The nested drawAll() calls this hook again. The flag is set before that call, so the
            // inner round returns at once and the recursion ends.
            if (std::exchange(isDone, true))
                return;
            const Zen2dRegion part(Zen2dRect(10, 10, 40, 20));
            theater()->drawAll(const_cast<ZenScene*>(view), &part, 1);
        }
        // The hook is a local variable, so the theater must not delete it.
        unsigned long deletedByTheater() const override { return 0; }
        bool isDone = false;
    } another;
    theater->install(&another);
    // This area overlaps the one that the hook redraws, and both hold the outline's corner at 20,
    // 20. Pixels in the overlap are drawn by both rounds and still have to show the outline once.
    const Zen2dRegion corner(Zen2dRect(15, 15, 40, 20));
    theater->drawAll(scene, &corner, 1);
    EXPECT_TRUE(another.isDone);
    EXPECT_EQ(picture(), during);
    theater->remove(&another);
    outline->expose3d(nullptr);
    EXPECT_EQ(picture(), before);
}

// No producer is set here, so nothing would bring the rectangle back if it were painted over. The
// tile covers pixels 80 to 120 and the rectangle ends at 60, so a redraw limited to the tile's
// area leaves it alone.
TEST_F(TheaterTest, WhatAProgramDrawsOverAViewStaysWhenAnActorBesideItChanges)
{
    Tile* const tile = addTile("red", 0.2f);
    scene->rectangleGhost({20, 20, 40, 30}, 0, 0);
    const std::vector<test::Rgb> before = picture();
    for (const char* colour : {"blue", "red"})
        tile->setForeground(director->color(colour, 0));
    EXPECT_EQ(picture(), before);
}

// Each change is made before and after the drawing step, during a partial and a full redraw, which
// gives four rounds for each case. After a round the picture must equal that of a fresh full
// redraw, so nothing stale is left on the screen.
TEST_F(TheaterTest, HooksMayChangeAndDrawAnythingMeanwhile)
{
    Tile* tile = addTile("red", 0.8f);
    ZenTheater other(director.get());
    auto* const otherScene = new ZenScene(director.get(), {0, 0, 40, 40}, 1, nullptr);
    other.connect(otherScene, stage, 0);
    EXPECT_TRUE(waitUntil([&] { return otherScene->window()->isViewable(); }));
    dispatch();
    ZenOffScene offScreen(director.get(), {0, 0, 20, 20}, nullptr);
    other.connect(&offScreen);
    offScreen.on();
    // The changes leave the middle of the main view red: added tiles stand to the left, the
    // replacement tile is red too, and four camera steps of 0.01 move the picture by about four
    // pixels in all. In the exchange, the new tile is added before the old one is deleted.
    const struct {
        const char* what;
        std::function<void()> change;
    } cases[] = {{"an actor comes",
                  [&] {
                      Tile* const beside = new Tile(director.get(), "green");
                      beside->scale(0.2f, 0.2f, 1, 0);
                      beside->translate(-0.7f, 0, 0.1f, 1);
                      theater->append(beside, 0);
                  }},
                 {"an actor goes and another comes", [&] { delete std::exchange(tile, addTile("red", 0.8f)); }},
                 {"another view is drawn", [&] { other.drawAll(otherScene, nullptr, 1); }},
                 {"a picture is taken", [&] { other.drawAll(&offScreen, nullptr, 1); }},
                 {"a 3D window opens",
                  [&] {
                      delete new ZenView(stage, {0, 0, 10, 10}, Zen3dView, 1);
                  }},
                 {"the camera moves", [&] { scene->currentCamera()->translate(0.01f, 0, 0); }}};
    struct Hook : ZenTheaterHook {
        void beforeDraw(const ZenScene*, const Zen2dRegion*) override { act(before); }
        void afterDraw(const ZenScene*, const Zen2dRegion*) override { act(after); }
        unsigned long deletedByTheater() const override { return 0; }
        static void act(std::function<void()>& change)
        {
            // The change is taken out of its slot before it runs, because it may cause a redraw
            // that comes back here. With the slot already empty, the inner call does nothing and
            // the change happens once.
            if (const auto once = std::exchange(change, nullptr))
                once();
        }
        std::function<void()> before, after;
    } hook;
    theater->install(&hook);
    // A small area around the middle, well inside the big tile. Changes elsewhere in the view
    // therefore lie outside the area that was asked for and must still reach the screen.
    const Zen2dRegion part(Zen2dRect(90, 90, 20, 20));
    for (const auto& [what, change] : cases)
        for (const Zen2dRegion* const region : {&part, static_cast<const Zen2dRegion*>(nullptr)})
            for (std::function<void()>* const moment : {&hook.before, &hook.after}) {
                SCOPED_TRACE(what);
                *moment = change;
                theater->drawAll(scene, region, 1);
                const std::vector<test::Rgb> seen = picture();
                ASSERT_EQ(messages(), "");
                // The picture is stored row by row with 200 pixels each, so this index is the
                // pixel 100, 100.
                ASSERT_EQ(seen[100 * 200 + 100], red);
                theater->drawAll(scene, nullptr, 1);
                ASSERT_TRUE(picture() == seen);
            }

    // The changes that a hook makes to actors before they are drawn show in the same redraw.
    Tile* const beside = addTile("blue", 0.1f);
    // The small tile now covers about pixels 0 to 20 from the left edge, outside the area that
    // give() redraws.
    beside->translate(-0.9f, 0, 0, 1);
    // Runs one change in the middle of a redraw of the small area, then compares the result with a
    // full redraw. Equal pictures mean that the change was shown although it lies outside that
    // area.
    const auto give = [&](const std::function<void()>& change) {
        hook.after = change;
        theater->drawAll(scene, &part, 1);
        const std::vector<test::Rgb> seen = picture();
        theater->drawAll(scene, nullptr, 1);
        EXPECT_TRUE(picture() == seen);
    };
    give([&] { beside->translate(0, 0.5f, 0, 1); });
    give([&] { beside->setForeground(director->color("green", 0)); });
    give([&] { beside->setVisible(0); });
    theater->remove(&hook);

    // A view shows the world that it is connected to, even if it is connected in the middle of a change.
    theater->disconnect(scene);
    // The view is connected while drawing is held back, and must show the new world after the
    // flush. That world has no actors, so the middle turns from red to black.
    other.beginDrawing();
    other.connect(scene);
    EXPECT_EQ(messages(), "");
    other.flushDrawing(1);
    EXPECT_EQ(colourIn(scene, 100, 100), black);
    EXPECT_EQ(messages(), "");
    // The off-screen view was declared after the theater it is connected to and so is destroyed
    // first. It has to be disconnected before that.
    other.disconnect(&offScreen);
}

namespace {

// Counts the redraws and runs an exchangeable action after each one. The action must be set before
// the first redraw with the hook installed, since calling an empty std::function throws.
struct RedrawHook : ZenTheaterHook {
    void afterDraw(const ZenScene* view, const Zen2dRegion*) override
    {
        // Counted before the action runs, because the action may itself lead to more calls of this
        // hook.
        ++calls;
        act(view);
    }
    unsigned long deletedByTheater() const override { return 0; }
    std::function<void(const ZenScene*)> act;
    int calls = 0;
};

} // namespace

// A hook that changes the world at each redraw could keep the theater busy for ever. The test
// fixes how often a view is drawn in that case: each of the four views once for the request and
// once more for the change, eight calls in all.
TEST_F(TheaterTest, WhatAHookChangesAtEachRedrawIsDrawnOnceMore)
{
    RedrawHook hook;
    Tile *const tile = addTile("red", 0.1f), *const other = addTile("blue", 0.1f);
    tile->translate(-0.8f, 0, 0, 1);
    other->translate(-0.8f, 0.8f, 0, 1);
    for (const int y : {0, 50, 100})
        openScene({0, y, 40, 40});
    theater->install(&hook);
    // Sets the counter to zero, runs one request and returns how many times views were drawn
    // because of it.
    const auto callsOf = [&](const std::function<void()>& redraw) {
        hook.calls = 0;
        redraw();
        return hook.calls;
    };

    // Five requests from the hook plus the first one from the test make six calls. The counter
    // falls to zero, so this chain ends by itself and must be carried out in full without a
    // message.
    int wanted = 5;
    hook.act = [&](const ZenScene* view) {
        if (wanted-- > 0)
            theater->drawAll(const_cast<ZenScene*>(view), nullptr, 1);
    };
    EXPECT_EQ(callsOf([&] { theater->drawAll(scene, nullptr, 1); }), 6);
    EXPECT_EQ(messages(), "");
    // This chain would go on for a thousand rounds. The theater has to break it off after at most
    // 101 calls and say so in a message.
    wanted = 1000;
    EXPECT_LE(callsOf([&] { theater->drawAll(scene, nullptr, 1); }), 101);
    EXPECT_NE(messages().find("A hook asks for a redraw at each redraw."), std::string::npos);

    // The tile moves three pixels at each call. After all 24 calls of this action it has gone from
    // -0.8 to -0.08, so it is still wholly inside the main view and can be counted below.
    hook.act = [&](const ZenScene*) { tile->translate(0.03f, 0, 0, 1); };
    EXPECT_EQ(callsOf([&] { theater->drawAll(nullptr, 1); }), 8);
    for (const char* colour : {"green", "blue"}) { // redraws a part of each view
        EXPECT_EQ(callsOf([&] { other->setForeground(director->color(colour, 0)); }), 8);
        const std::vector<test::Rgb> seen = picture();
        // The tile is 0.2 wide, which is 20 by 20 pixels, or 400. More red pixels would be remains
        // of earlier places, fewer would be a tile that is drawn only in part. The other tile
        // stands higher up and covers none of them.
        EXPECT_EQ(std::count(seen.begin(), seen.end(), red), 400) << "the tile leaves a trail";
    }
    hook.act = [this](const ZenScene*) { addTile("red", 0.1f); };
    EXPECT_EQ(callsOf([&] { theater->drawAll(nullptr, 1); }), 8);
    // The hook sets the same camera each time, so later calls may change nothing. That is why only
    // an upper limit is asked for here.
    hook.act = [this](const ZenScene*) { scene->currentCamera()->lookAt({0, 0, 10}, {0, 0, 0}, {0, 1, 0}); };
    EXPECT_LE(callsOf([&] { theater->drawAll(nullptr, 1); }), 8);
    EXPECT_EQ(messages(), "");
    // The hook is a local variable and ends before the fixture's theater, which must not keep a
    // pointer to it.
    theater->remove(&hook);
}

// Views copy the orientation of another view's camera whenever that one is drawn, so one turn
// travels along a chain of views. Whatever the order of the chain, all views must end up to date
// with at most two redraws for each.
TEST_F(TheaterTest, ViewsThatFollowOneAnotherAreAllUpToDate)
{
    constexpr int count = 4;
    std::vector<ZenScene*> views{scene};
    while (views.size() < count)
        views.push_back(openScene({0, static_cast<int>(views.size()) * 50 - 50, 40, 40}));
    // The red tile stands at x 0.5 and the blue one at the origin. A view whose camera was turned
    // to x 0.5 has red in its middle, while one that was left behind still has its old camera and
    // cannot pass the check.
    addTile("red", 0.2f)->translate(0.5f, 0, 0, 1);
    Tile* const clock = addTile("blue", 0.05f);
    // Numbers are places in the list of views, and -1 follows nobody. In the first case view 3 is
    // turned, 2 follows 3, 1 follows 2 and 0 follows 1, so the news runs against the order of the
    // list. In the second it runs along with it.
    const struct {
        const char* what;
        int turned, leaders[count]; // whom each view follows
        bool ticks;                 // the hook also changes an actor at each redraw
    } cases[] = {{"each follows the next one", 3, {1, 2, 3, -1}, false},
                 {"each follows the one before", 0, {-1, 0, 1, 2}, false},
                 {"in no order", 2, {3, 0, -1, 2}, false},
                 {"in a ring", 2, {1, 2, 3, 0}, false},
                 {"with a clock", 3, {1, 2, 3, -1}, true}};
    RedrawHook hook;
    for (const auto& c : cases)
        for (const bool withActor : {false, true}) {
            if (withActor && c.leaders[c.turned] >= 0)
                continue; // all are drawn in turn, and any may lead a ring
            SCOPED_TRACE(c.what);
            // Puts all cameras back while the hook is not installed, so that this reset is not
            // passed on from view to view.
            for (ZenScene* view : views)
                view->currentCamera()->lookAt({0, 0, 1}, {0, 0, 0}, {0, 1, 0});
            // Runs after a view was drawn and hands its orientation to the views that follow it.
            // Those need another redraw, after which the hook passes the orientation on to their
            // own followers.
            hook.act = [&](const ZenScene* leader) {
                for (int i = 0; i < count; ++i)
                    if (const int followed = c.leaders[i]; followed >= 0 && views[followed] == leader)
                        views[i]->currentCamera()->orientation(Zen3dMatrix(leader->currentCamera()->orientation()));
                if (c.ticks)
                    clock->rotateZ(6, 1);
            };
            hook.calls = 0;
            theater->install(&hook);
            // The turn of the camera and the move of the actor are held back until the flush, so
            // both are handled in one round of drawing.
            theater->beginDrawing();
            views[c.turned]->currentCamera()->lookAt({0.5f, 0, 1}, {0.5f, 0, 0}, {0, 1, 0});
            if (withActor)
                clock->translate(0.01f, 0, 0, 1);
            theater->flushDrawing(1);
            theater->remove(&hook);
            EXPECT_LE(hook.calls, 2 * count);
            // The main view is 200 pixels wide and the others 40, so their middles are at 100 and
            // 20.
            for (ZenScene* view : views)
                EXPECT_EQ(colourIn(view, view == scene ? 100 : 20, view == scene ? 100 : 20), red);
        }
    EXPECT_EQ(messages(), "");
}

// The hook draws an off-screen view of the same world while the main view is being redrawn. The
// pixel it reads has to show the change that caused this redraw, not the state before it.
TEST_F(TheaterTest, AHookTakesPicturesOfWhatIsSeen)
{
    struct Photographer : ZenTheaterHook {
        explicit Photographer(const ZenScene* view) : picture(*view), m_view(view) {}
        void afterDraw(const ZenScene* view, const Zen2dRegion*) override
        {
            // Drawing the off-screen view calls this hook again with that view. Without this test
            // the hook would take a picture of the picture without end.
            if (view != m_view)
                return;
            theater()->drawAll(&picture, nullptr, 1);
            Zen2dRect middle(100, 100, 1, 1);
            unsigned char rgb[3]{};
            picture.pixels(middle, ZenColorImage, rgb);
            pixel = {rgb[0], rgb[1], rgb[2]};
        }
        unsigned long deletedByTheater() const override { return 0; }
        ZenOffScene picture;
        test::Rgb pixel;

    private:
        const ZenScene* m_view;
    } photographer(scene);
    theater->connect(&photographer.picture);
    photographer.picture.on();
    theater->install(&photographer);
    Tile* const tile = addTile("red", 0.5f);
    // No redraw is asked for here: adding the tile has already redrawn the view and so run the
    // hook. The same holds for the two changes below.
    EXPECT_EQ(photographer.pixel, red);
    tile->setForeground(director->color("blue", 0));
    EXPECT_EQ(photographer.pixel, blue);
    tile->setVisible(0);
    EXPECT_EQ(photographer.pixel, black);
    // The hook is removed first, so that nothing draws into the off-screen view any more when it
    // is disconnected. Both must happen before the local object ends.
    theater->remove(&photographer);
    theater->disconnect(&photographer.picture);
}

// The class has no destructor that removes the actor, so this is left to the base class. By then,
// virtual calls no longer reach bbox3d() of the derived class, and the area to clear cannot be
// learned by asking the actor.
TEST_F(TheaterTest, AnActorThatOnlyItsDestructorTakesAwayLeavesNoPicture)
{
    struct Forgetful : Zen3dActor {
        Forgetful(ZenDirector* director, ZenMakeUp* makeUp) : Zen3dActor(director, makeUp) { lightOn(0); }
        // Place and size: the square that draw3d() paints from 0.5 to 0.7 in both directions. The
        // two must agree, or the comparison at the end would test the wrong area.
        Zen3dVolume bbox3d(unsigned long) const override { return {{0.5f, 0.5f, 0}, {0.2f, 0.2f, 0}}; }
        void draw3d(const ZenScene* view) const override
        {
            view->rectangle(makeUp(), {0.5f, 0.5f, 0}, {0.7f, 0.5f, 0}, {0.7f, 0.7f, 0}, {0.5f, 0.7f, 0}, 1);
        }
    };
    const std::vector<test::Rgb> before = picture();
    auto* const actor =
        new Forgetful(director.get(), director->makeUpForeground(director->defaultMakeUp(), director->color("red", 0)));
    theater->append(actor, 0);
    EXPECT_FALSE(picture() == before);
    delete actor;
    EXPECT_TRUE(picture() == before);
}

// The change of producer is reported once while the theater lives. When the theater is destroyed
// with the producer still set, the installed hook must hear nothing more.
TEST_F(TheaterTest, TellsNothingWhileItDies)
{
    struct Hook : ZenTheaterHook {
        void producer(ZenProducer*, ZenProducer*) override { ++changes; }
        unsigned long deletedByTheater() const override { return 0; }
        int changes = 0;
    } hook;
    theater->install(&hook);
    theater->setProducer(new ZenProducer(scene, nullptr));
    EXPECT_EQ(hook.changes, 1);
    theater.reset();
    EXPECT_EQ(hook.changes, 1);
}

// The first half asks how large the contents of the world are, the second how much of the screen a
// selected actor may cover.
TEST_F(TheaterTest, KnowsHowFarItsActorsReach)
{
    Tile *const tile = addTile("red", 0.5f), *const sign = addTile("blue", 0.1f);
    sign->translate(-0.9f, 0, 0, 1);
    sign->setInvariant(1);
    theater->append(new Zen3dLinkImage(director.get(), tile, sign, 0, 0, nullptr), 0);
    // The big tile alone is 1 wide and 1 high. With the sign, which reaches to -1, the box would
    // be 1.5 wide, so neither the invariant sign nor the link to it may count.
    EXPECT_EQ(theater->contentsBBox(0).size, Zen3dVector(1, 1, 0));

    // The circles around the actor reach behind the viewer, so they may be anywhere on the screen.
    scene->currentCamera()->perspective(60, 1, 0.1f, 10);
    scene->currentCamera()->lookAt({0, 0, 0.6f}, {0, 0, 0}, {0, 1, 0});
    // The corners of the tile are about 0.71 away from its centre and the eye only 0.6. A circle
    // around the tile therefore passes behind the eye, where projecting its points gives no usable
    // limits on the screen.
    tile->trackBallSelection(1);
    tile->setSelected(1);
    Zen2dRegion covered;
    tile->bboxToScene(covered, &scene->worldToScreen(), 1);
    EXPECT_TRUE(covered.box.contains(Zen2dRect(-1000000, -1000000, 2000000, 2000000)));
}

// Checks that handles exist only on a selected actor, that they lie on its corners, and that they
// are hit even where another actor covers them, but only within a few pixels.
TEST_F(TheaterTest, ASelectedActorHasHandlesThatMoveItsSides)
{
    Tile* const tile = addTile("red", 0.5f);
    const Zen3dMatrix &toScreen = scene->worldToScreen(), &fromScreen = scene->screenToWorld();
    EXPECT_FALSE(tile->dragger3d({150, 50}, &toScreen, &fromScreen));
    tile->setSelected(1);
    const Zen3dDragger* const corner = tile->dragger3d({150, 50}, &toScreen, &fromScreen);
    ASSERT_TRUE(corner);
    EXPECT_EQ(corner->position, ZenPosition(ZenBack | ZenTop | ZenRight));
    // Dragging the upper right corner holds the opposite one in place, so the fixed end is the
    // lower left corner of the tile.
    EXPECT_EQ(ZenActor::_line3dDragger->fixedEnd, Zen3dPoint(-0.5f, -0.5f, 0));
    scene->setForeground(director->color("green", 0));
    theater->drawAll(nullptr, 1);
    // The tile ends at pixel 150, so green at 151 can only come from the handle, which reaches a
    // little beyond the corner.
    EXPECT_EQ(colourIn(scene, 151, 50), green);
    Tile* const front = addTile("blue", 0.8f, 1); // this tile hides the actor, but not the actor's handles
    front->translate(0, 0, 0.5f, 1);
    EXPECT_EQ(theater->contains({150, 50}, scene, 0, nullptr, 0), tile);
    // One point inside the tile and two that lie four pixels to the right of and below the corner.
    // All miss the handle, so the covering tile is hit instead.
    for (const Zen2dPoint& beside : {Zen2dPoint(130, 70), Zen2dPoint(154, 50), Zen2dPoint(150, 54)})
        EXPECT_EQ(theater->contains(beside, scene, 0, nullptr, 0), front) << beside.x;
    delete front;

    tile->trackBallSelection(1);
    unsigned int count = 0;
    const Zen3dPoint* const handles = tile->draggerVertex3d(count, 1);
    ASSERT_EQ(count, 24u);
    // The list of handles is const and apply() changes the point in place, so the point is copied
    // before it is turned into pixels.
    Zen3dPoint first = handles[0];
    toScreen.apply(first);
    const Zen3dDragger* const ball = tile->dragger3d(first.to2dPoint(), &toScreen, &fromScreen);
    ASSERT_TRUE(ball);
    EXPECT_TRUE(ball->isTrackBall());
    EXPECT_EQ(ball->position, ZenAboutZ);
}

// Two handles of a box that lie at one place can't be dragged. Points of a line can.
TEST_F(TheaterTest, EachPointOfASelectedLineIsHit)
{
    // Place p lies at x = 0.2p - 0.6, which is pixel 40 + 20p: place 0 is at 40 and place 6 at
    // 160. In the first eight entries each place comes twice, as with the corners of a flat box.
    constexpr int places[] = {0, 1, 2, 3, 2, 3, 0, 1, 4, 4, 5, 5, 6, 6};
    // With 13 points the last place is used once, with 14 twice. Both counts have the same seven
    // places, so one list of clicks serves both.
    for (const unsigned int count : {13u, 14u}) {
        std::vector<Zen3dPoint> points;
        for (unsigned int i = 0; i < count; ++i)
            points.emplace_back(static_cast<float>(places[i]) * 0.2f - 0.6f, 0.f, 0.f);
        // The line is a local variable and leaves the theater when its destructor runs at the end
        // of each round, so the second line is tested alone.
        Zen3dPolyline line(director.get(), count, points.data(), 1, nullptr);
        theater->append(&line, 0);
        line.setSelected(1);
        for (const int place : places)
            EXPECT_EQ(theater->containsDragger({40 + 20 * place, 100}, scene, 0, nullptr), &line) << count << place;
        // This pixel is on the line but halfway between places 0 and 1. Only the points are
        // handles, so nothing may be found.
        EXPECT_FALSE(theater->containsDragger({50, 100}, scene, 0, nullptr));
    }
}

// A class may override where its handles are. The theater must then use these places for clicks
// instead of the corners of the bounding box.
TEST_F(TheaterTest, HandlesOfAClassOfItsOwnAreWhereTheClassSays)
{
    struct Signpost : Tile {
        using Tile::Tile;
        // Gives one fixed rectangle in pixels, whatever the matrix is. It lies outside the tile,
        // which covers 50 to 150, so a hit in it can only come from the handle.
        void draggerRegions3d(Zen2dRegion& region, const Zen3dMatrix*) const override
        {
            region.count = 0;
            region.append({10, 20, 30, 10});
        }
    };
    auto* const sign = new Signpost(director.get(), "red");
    sign->scale(0.5f, 0.5f, 1, 0);
    theater->append(sign, 0);
    EXPECT_FALSE(theater->contains({12, 22}, scene, 0, nullptr, 0));
    sign->setSelected(1);
    EXPECT_EQ(theater->containsDragger({12, 22}, scene, 0, nullptr), sign);
    EXPECT_EQ(theater->contains({12, 22}, scene, 0, nullptr, 0), sign);
    // This is the corner where an ordinary tile of that size has a handle.
    EXPECT_FALSE(theater->containsDragger({150, 50}, scene, 0, nullptr));
}

// Picks polygons, lines and a mesh directly, without an actor, and reads the kind and the place of
// the hit from the director's record. Each result must be taken from the record before the next
// pick overwrites it.
TEST_F(TheaterTest, FacesArePickedAsTheyAreDrawn)
{
    ZenPolygon square;
    // In this file, arrays made with new are passed to ZenShare with 0, 1 and local arrays with 1,
    // 0. Keep these pairs together, because a local array must never be deleted or used after its
    // block.
    auto* const corners = new Zen3dPoint[4]{{-0.5f, -0.5f, 0}, {0.5f, -0.5f, 0}, {0.5f, 0.5f, 0}, {-0.5f, 0.5f, 0}};
    square.setNonIndexed(new ZenShare(4, corners, 0, 1), nullptr, nullptr, nullptr, nullptr);
    // The square covers pixels 50 to 150 and its corners run counter-clockwise, so the viewer sees
    // its front. One pixel beside the edge still hits it, and two pixels from a corner still hit
    // that, but five do not.
    const struct {
        Zen2dPoint point;
        ZenCullingMode cull;
        ZenFaceStyle style;
        ZenPickType type;
    } cases[] = {{{100, 100}, ZenCullBack, ZenFaceFilled, ZenPickFace},
                 {{100, 100}, ZenCullFront, ZenFaceFilled, ZenPickNothing},
                 {{100, 100}, ZenCullNone, ZenFaceLines, ZenPickNothing},
                 {{151, 100}, ZenCullNone, ZenFaceLines, ZenPickEdge},
                 {{152, 52}, ZenCullNone, ZenFacePoints, ZenPickVertex},
                 {{155, 52}, ZenCullNone, ZenFacePoints, ZenPickNothing},
                 {{100, 100}, ZenCullBoth, ZenFaceFilled, ZenPickNothing}};
    // Picking must leave the global tolerance as it was, which is checked after all cases.
    const float tolerance = ZenGetDeltaLine();
    for (const auto& c : cases) {
        EXPECT_EQ(square.pick2(c.point, scene, nullptr, nullptr, c.cull, c.style, c.style), c.type != ZenPickNothing);
        EXPECT_EQ(director->pick3dRecord().type, c.type) << c.point.x << ' ' << c.style;
    }
    EXPECT_EQ(ZenGetDeltaLine(), tolerance);
    // Pixel 120, 80 is 20 pixels to the right of and above the middle, which gives x 0.2 and y 0.2
    // in the world.
    ASSERT_TRUE(square.pick2({120, 80}, scene, nullptr, nullptr, ZenCullBack, ZenFaceFilled, ZenFaceFilled));
    const Zen3dPoint& place = director->pick3dRecord().point;
    EXPECT_NEAR(place.x, 0.2f, 1e-3f);
    EXPECT_NEAR(place.y, 0.2f, 1e-3f);
    EXPECT_NEAR(place.z, 0, 1e-3f);

    // The plane of a polygon that is narrower than a pixel passes the pixel's middle far in front of the polygon.
    Zen3dPoint narrow[] = {{0.006f, -1, -0.2f}, {0.009f, -1, -0.4f}, {0.009f, 1, -0.4f}, {0.006f, 1, -0.2f}};
    ZenPolygon sliver;
    sliver.setNonIndexed(new ZenShare(4, narrow, 1, 0), nullptr, nullptr, nullptr, nullptr);
    ASSERT_TRUE(sliver.pick2({100, 100}, scene, nullptr, nullptr, ZenCullNone, ZenFaceFilled, ZenFaceFilled));
    // The polygon covers x 0.006 to 0.009, while the middle of the pixel is at 0.005. Its plane
    // has a depth of about -0.13 there, in front of all its corners, so the depth of the nearest
    // edge, -0.2, is wanted.
    EXPECT_NEAR(director->pick3dRecord().point.z, -0.2f, 1e-3f);

    // On an upright line, the depth is also that of the place under the pointer.
    ASSERT_TRUE(ZenPick3dLine({100, 100}, {0, -1, -1}, {0, 1, 1}, scene, nullptr));
    EXPECT_NEAR(director->pick3dRecord().point.z, 0, 1e-3f);
    // A line that is shorter than a pixel gives its own depth, not one far away from it.
    ASSERT_TRUE(ZenPick3dLine({103, 100}, {0, 0, 0}, {0.003f, 0, -1}, scene, nullptr));
    // The pointer is at x 0.03, ten times the length of the line. Following the line that far
    // would give a depth of -10, although its own depths run only from 0 to -1.
    EXPECT_EQ(director->pick3dRecord().point.z, 0);

    // Two by one quads have 3 * 2 corners. The pick must report the short array in a message.
    ZenSeries mesh(QuadMesh, 2, 1); // the mesh needs six corners, and two are missing
    mesh.setNonIndexed(new ZenShare(4, new Zen3dPoint[4], 0, 1), nullptr, nullptr, nullptr, nullptr);
    mesh.pick2({100, 100}, scene, nullptr, nullptr, ZenCullNone, ZenFaceFilled, ZenFaceFilled);
    EXPECT_NE(messages().find("Picking error. ("), std::string::npos);
}

// The eye is at z 5 and sees distances from 1 to 20, so only z from 4 down to -15 is visible. The
// cases lie at distance 5, at 0.5, behind the eye and at 21, and just the first may be hit.
TEST_F(TheaterTest, OnlyWhatCanBeSeenIsPicked)
{
    scene->currentCamera()->lookAt({0, 0, 5}, {0, 0, 0}, {0, 1, 0});
    scene->currentCamera()->perspective(60, 1, 1, 20);
    Tile* const tile = addTile("red", 2);
    const struct {
        const char* place;
        float z;
        bool isSeen;
    } cases[] = {
        {"before the eye", 0, true}, {"too near", 4.5f, false}, {"behind it", 7, false}, {"too far", -16, false}};
    for (const auto& [place, z, isSeen] : cases) {
        tile->translate(0, 0, z, 0);
        for (const ZenFaceStyle style : {ZenFaceFilled, ZenFaceLines, ZenFacePoints}) {
            Zen3dPoint corners[] = {{-1, -1, z}, {1, -1, z}, {1, 1, z}, {-1, 1, z}};
            ZenSeries square(Faces, 4, 0);
            square.setNonIndexed(new ZenShare(4, corners, 1, 0), nullptr, nullptr, nullptr, nullptr);
            // A filled face is tried in its middle. Lines and points have nothing there, so they
            // are tried at a corner, which belongs to both.
            Zen3dPoint pixel = style == ZenFaceFilled ? Zen3dPoint(0, 0, z) : corners[2];
            // The projection also gives a pixel for places that are out of sight. The pick is
            // asked at exactly that pixel, so it has to refuse because of the depth and not
            // because the pointer is elsewhere.
            scene->worldToScreen().apply(pixel);
            EXPECT_EQ(square.pick2(pixel.to2dPoint(), scene, nullptr, nullptr, ZenCullNone, style, style) != 0, isSeen)
                << place << ' ' << style;
        }
    }
}

// Draws each shape in the window and off the screen, and asks at every third pixel what is there.
TEST_F(TheaterTest, WhatIsSeenCanBeClicked)
{
    // Makes a series of one face. The corners are copied to an array of their own, because the
    // series is still in use when the given vector is gone.
    const auto face = [](const std::vector<Zen3dPoint>& corners) {
        const auto count = static_cast<unsigned int>(corners.size());
        auto* const points = new Zen3dPoint[count];
        std::copy(corners.begin(), corners.end(), points);
        auto* const series = new ZenSeries(Faces, count, 0);
        series->setNonIndexed(new ZenShare(count, points, 0, 1), nullptr, nullptr, nullptr, nullptr);
        return series;
    };
    // Builds a look that is red on both sides and culls nothing. If distinguish is 0, the back is
    // drawn in the front style; only otherwise does the style for the back count.
    const auto red = [this](unsigned long distinguish, ZenFaceStyle front, ZenFaceStyle back) {
        ZenMakeUp* look = director->makeUpForeground(director->defaultMakeUp(), director->color("red", 0));
        look = director->makeUpBackground(director->makeUpCull(look, ZenCullNone), director->color("red", 0));
        look = director->makeUpFrontStyle(director->makeUpDistinguish(look, distinguish), front);
        return director->makeUpBackStyle(look, back);
    };
    const auto shape = [&](ZenSeries* series, ZenMakeUp* look = nullptr) {
        return new Zen3dShape(director.get(), series, look ? look : red(0, ZenFaceFilled, ZenFaceFilled));
    };
    std::vector<Zen3dPoint> disc;
    // The corners are 10 degrees apart. Seen from a distance of 5, the disc has a radius of about
    // 8 pixels and neighbouring corners are only some 1.4 pixels apart, so which way it faces is
    // hard to tell from a few corners in whole pixels.
    for (unsigned int i = 0; i < 36; ++i)
        disc.emplace_back(0.15f * std::cos(i * 0.174533f), 0.15f * std::sin(i * 0.174533f), 0.f);
    // The last two lists are the same square in opposite directions, so one shows its front and
    // the other its back. The first two reach far behind the viewer, so their faces must be cut
    // before they are projected.
    const std::vector<Zen3dPoint> floor{{-500, -1, 500}, {500, -1, 500}, {500, -1, -500}, {-500, -1, -500}},
        path{{-1, -1, 500}, {1, -1, 500}, {1, -1, -3}, {-1, -1, -3}},
        square{{-1, -1, 0}, {1, -1, 0}, {1, 1, 0}, {-1, 1, 0}}, behind{{-1, 1, 0}, {1, 1, 0}, {1, -1, 0}, {-1, -1, 0}};
    const Zen3dPoint eye(0, 0, 0), ahead(0.3f, -0.4f, -1), front(0, 0, 5), above(0, 3, 4);
    const struct {
        const char* what;
        Zen3dPoint from, to;
        std::function<Zen3dActor*()> make;
        bool isLine = false;
    } cases[] = {
        {"a floor that the viewer stands on", eye, ahead, [&] { return shape(face(floor)); }},
        {"its edges", eye, ahead, [&] { return shape(face(path), red(0, ZenFaceLines, ZenFaceLines)); }, true},
        {"a line from behind", eye, ahead,
         [&] {
             // The first end is behind the viewer, who looks towards negative z. Only the part of
             // the line in front of the eye can be seen and clicked.
             return new Zen3dLine(director.get(), {144, -1, 5}, {-20, -1, -3}, red(0, ZenFaceFilled, ZenFaceFilled));
         },
         true},
        {"a line that would hide faces",
         front,
         {},
         [&] {
             // A line has no face, so a look that hides faces must neither hide it nor keep it
             // from being hit.
             return new Zen3dLine(director.get(), {-4, -1, 0}, {4, 0.5f, 0}, red(0, ZenFaceHidden, ZenFaceHidden));
         },
         true},
        {"a disc with many corners",
         front,
         {},
         [&] { return shape(face(disc), director->makeUpCull(red(0, ZenFaceFilled, ZenFaceFilled), ZenCullBack)); }},
        {"a corner on a straight side",
         front,
         {},
         [&] {
             // The first three corners lie on one straight line and give no direction for the
             // face. As backs are culled, a wrong guess would make the whole shape disappear.
             return shape(face({{-1, -1, 0}, {0, -1, 0}, {1, -1, 0}, {1, 1, 0}, {-1, 1, 0}}),
                          director->makeUpCull(red(0, ZenFaceFilled, ZenFaceFilled), ZenCullBack));
         }},
        {"a back that is drawn as lines",
         front,
         {},
         [&] { return shape(face(behind), red(1, ZenFaceFilled, ZenFaceLines)); },
         true},
        {"a back that is like the front",
         front,
         {},
         [&] { return shape(face(behind), red(0, ZenFaceFilled, ZenFaceLines)); }},
        {"a part with its own look",
         front,
         {},
         [&] {
             auto* const set = new Zen3dShapeSet(director.get(), red(0, ZenFaceFilled, ZenFaceFilled));
             // The set is filled but this part has a look of lines, and the part's look must win
             // for drawing as well as for picking.
             set->addSeries(face(square), red(0, ZenFaceLines, ZenFaceLines));
             return set;
         },
         true},
        {"the lid of a tin",
         above,
         {},
         [&] {
             return new Zen3dCylinder(director.get(), {0, -0.5f, 0}, {0, 0.5f, 0}, 1, 0.8f, 24,
                                      director->makeUpCull(red(0, ZenFaceFilled, ZenFaceFilled), ZenCullBack));
         }},
        {"a curve",
         front,
         {},
         [&] {
             Zen3dPoint points[] = {{-1, -1, 0}, {1, -1, 0}, {1, 1, 0}, {-1, 1, 0}, {-1, 0, 0}};
             return new Zen3dSplinePath(director.get(), 5, points, 1, red(0, ZenFaceFilled, ZenFaceFilled));
         },
         true},
    };
    ZenOffScene offScreen(director.get(), {0, 0, 200, 200}, nullptr);
    theater->connect(&offScreen);
    offScreen.on();
    for (const auto& [what, from, to, make, isLine] : cases) {
        SCOPED_TRACE(what);
        // Both the window and the off-screen view belong to the theater by now and get the same
        // camera, so their pictures can be compared pixel by pixel.
        for (ZenScene* const view : theater->scenes()) {
            view->currentCamera()->perspective(40, 1, 0.1f, 2000);
            view->currentCamera()->lookAt(from, to, {0, 1, 0});
        }
        Zen3dActor* const actor = make();
        actor->lightOn(0);
        theater->append(actor, 0);
        Zen2dRect all(0, 0, 200, 200);
        // Without a buffer, pixels() returns a new array that the caller has to delete. It holds
        // three bytes for each pixel, red first.
        const std::unique_ptr<unsigned char[]> offPixels(offScreen.pixels(all, ZenColorImage, nullptr));
        ASSERT_TRUE(offPixels);
        const std::vector<test::Rgb> seen = picture();
        // The lambda that makes looks is also called red and hides the fixture's colour, hence the
        // qualified name.
        const auto isRed = [&](int x, int y) { return seen[static_cast<std::size_t>(y * 200 + x)] == StageTest::red; };
        int drawn = 0, missed = 0, wrong = 0, missing = 0;
        // The pixels run from 4 to 193, so the block of 9 by 9 around each one stays inside the
        // picture.
        for (int y = 4; y < 196; y += 3)
            for (int x = 4; x < 196; x += 3) {
                int around = 0, close = 0;
                // Counts the red pixels up to four away in each direction: i = 0 is the upper left
                // corner of the block, i = 40 the pixel itself and i = 80 the lower right corner.
                for (int i = 0; i < 81; ++i)
                    around += isRed(x + i % 9 - 4, y + i / 9 - 4);
                for (int i = 0; i < 9; ++i)
                    close += isRed(x + i % 3 - 1, y + i / 3 - 1);
                const bool isHit = theater->contains({x, y}, scene, 0, nullptr, 0) == actor;
                // A line may be one pixel wide, so its red pixel itself counts. For a face, all
                // nine pixels around must be red, which leaves out the border, where drawing and
                // picking may round differently.
                const bool isSeen = isLine ? isRed(x, y) : close == 9;
                drawn += isSeen;
                missed += isSeen && !isHit;
                // A hit is wrong only if no red is near at all, because lines and edges may also
                // be hit a few pixels beside them.
                wrong += around == 0 && isHit;
                missing += close == 9 && offPixels[static_cast<std::size_t>(3 * (y * 200 + x))] != 255;
            }
        // Without this check, a shape that is not drawn at all would pass the checks below that
        // compare clicks with the picture.
        EXPECT_GT(drawn, 5);
        EXPECT_EQ(missed, 0) << drawn;
        EXPECT_EQ(wrong, 0);
        EXPECT_EQ(missing, 0) << "off the screen";
        // The actor leaves the theater with this, so the next shape is drawn and clicked alone.
        delete actor;
    }
    theater->disconnect(&offScreen);
}

// A click must find the actor whose colour is seen at that pixel, whether the depth or the order
// of drawing decides.
TEST_F(TheaterTest, WhatIsOnTopIsClicked)
{
    Tile *const lower = addTile("red", 0.5f), *const upper = addTile("blue", 0.5f, 1);
    const auto clicked = [this] { return theater->contains({100, 100}, scene, 0, nullptr, 0); };
    EXPECT_EQ(colourIn(scene, 100, 100), blue);
    EXPECT_EQ(clicked(), upper);
    lower->translate(0, 0, 0.2f, 0);
    EXPECT_EQ(colourIn(scene, 100, 100), red);
    EXPECT_EQ(clicked(), lower);
    // Without depth, the order of drawing alone counts, so the upper tile is seen again although
    // the lower one is still nearer.
    theater->setZBuffer(0);
    EXPECT_EQ(colourIn(scene, 100, 100), blue);
    EXPECT_EQ(clicked(), upper);
    theater->setZBuffer(1);

    // An actor that ignores the depth covers the actors that were drawn before it, but none that are drawn later.
    Tile* const last = addTile("green", 0.5f, 1);
    Tile* const all[] = {lower, upper, last};
    // Goes through 6 orders of depth times 8 choices of which tiles use the depth. i / 8 picks the
    // order and the lowest three bits of i the choice.
    for (int i = 0; i < 48; ++i) {
        theater->beginDrawing();
        for (int each = 0; each < 3; ++each) {
            // Gives each tile one of the depths 0, 0.1 and 0.2. For i / 8 = 1 the steps are 1, 2,
            // 0 and for 4 they are 1, 0, 2; the values 0 to 5 give all six orders.
            all[each]->translate(0, 0, static_cast<float>((i / 8 + (i / 8 < 3 ? each : 3 - each)) % 3) * 0.1f, 0);
            all[each]->setZBuffer(i >> each & 1);
        }
        theater->flushDrawing(1);
        const test::Rgb seen = colourIn(scene, 100, 100);
        EXPECT_EQ(clicked(), seen == red ? lower : seen == blue ? upper : last) << i;
    }
    delete last;
    lower->setZBuffer(1);
    upper->setZBuffer(1);

    // The line crosses itself at this place, and its nearer part is drawn later.
    Zen3dPoint points[] = {{-0.5f, 0, -0.5f}, {0.5f, 0, -0.5f}, {0.5f, 0.5f, 0.5f}, {0, 0.5f, 0.5f}, {0, -0.5f, 0.5f}};
    // The first stretch passes the middle at z -0.5, behind both tiles, and the last at 0.5, in
    // front of them. A pick that stops at the first stretch would find a tile instead of the line.
    auto* const line = new Zen3dPolyline(director.get(), 5, points, 1, nullptr);
    theater->append(line, 0);
    EXPECT_EQ(clicked(), line);

    delete line;
    // The tile now covers the whole view, but only 90 by 90 pixels of it are drawn. Where nothing
    // is drawn, nothing may be hit either.
    upper->scale(4, 4, 1, 0);
    scene->porthole({0, 0, 90, 90});
    theater->drawAll(nullptr, 1);
    EXPECT_EQ(colourIn(scene, 100, 100), black);
    EXPECT_FALSE(clicked()) << "beside the porthole";
}

// The highlight must outlast the opening of another window, which sends events but does not move
// the pointer, and end once the pointer moves to that window.
TEST_F(TheaterTest, AHighlightEndsWhenThePointerLeavesTheScene)
{
    Tile* const tile = addTile("red", 0.5f);
    tile->allowHighlight(1);
    tile->setRole("Button");
    pointer.move(scene->window()->drawable(), 100, 100);
    dispatch();
    openStage({500, 100, 100, 100});
    EXPECT_EQ(theater->getHighlighted(), tile) << "a window that opens is no input";
    pointer.move(stage->drawable(), 10, 10);
    dispatch();
    EXPECT_FALSE(theater->getHighlighted());
    EXPECT_FALSE(tile->isHighlighted());
}

// The visible engine switches between hidden and shown, so running it twice brings the tile back.
TEST_F(TheaterTest, EnginesChangeTheirActors)
{
    Tile* const tile = addTile("red", 0.5f);
    ZenVisibleEngine(tile).activate();
    EXPECT_EQ(colourIn(scene, 100, 100), black);
    ZenVisibleEngine(tile).activate();
    EXPECT_EQ(colourIn(scene, 100, 100), red);
    ZenInverterEngine(tile).activate();
    EXPECT_TRUE(tile->isInverted());
}

TEST_F(TheaterTest, LevelLinesComeAndGoAtEveryHeight)
{
    const std::vector<test::Rgb> empty = picture();
    // Each step is 0.0075, or three quarters of a pixel, so the lines meet the rows of pixels at
    // different offsets. Each must be 100 pixels long in one row, and removing it must clear that
    // very row.
    for (int i = 0; i < 160; ++i) {
        const float y = 1.2f * static_cast<float>(i) / 160 - 0.6f; // some lines lie in the middle of a row of pixels
        auto* const line = new Zen3dLine(director.get(), {-0.5f, y, 0}, {0.5f, y, 0}, nullptr);
        line->setForeground(director->color("white", 0));
        line->lightOn(0);
        theater->append(line, 0);
        const std::vector<test::Rgb> shown = picture();
        EXPECT_EQ(std::count(shown.begin(), shown.end(), white), 100) << "at " << y;
        theater->remove(line, 1);
        EXPECT_TRUE(picture() == empty) << "left at " << y;
    }
}

TEST_F(TheaterTest, GoesWithItsDirector)
{
    addTile("red", 0.5f);
    // The fixture gives up its ownership here, so that the director alone destroys the theater.
    // Otherwise it would be deleted twice.
    const ZenWatch<ZenCast> exists(theater.release());
    director.reset();
    EXPECT_FALSE(exists);
}

// When the focus moves from the first tile to the second, the first one's role deletes the view it
// is told about. The theater is going through its views at that time and must not name the deleted
// one again.
TEST_F(TheaterTest, AnActorMayCloseASceneWhenItLosesTheFocus)
{
    struct ClosingRole : ZenRole {
        unsigned long input3d(ZenActor*, const ZenEvent& event, ZenTheater*, ZenScene* scene) override
        {
            // The deleted view is only compared by its address and never used.
            EXPECT_NE(scene, closed);
            if (event.type == ZenFocusOut && !closed) {
                closed = scene;
                delete scene;
            }
            return 0;
        }
        const char* className() const override { return "Closing"; }
        const ZenScene* closed = nullptr;
    } role;
    Tile *const first = addTile("red", 0.5f), *const second = addTile("blue", 0.5f);
    first->setRole(&role);
    second->setRole(&role);
    openScene({0, 0, 40, 40});
    theater->setFocus(first);
    theater->setFocus(second);
    EXPECT_EQ(theater->getFocus(), second);
    EXPECT_EQ(theater->scenes().size(), 1u);
    // The role is a local variable, so the tiles that use it must go before it does.
    theater->empty(1);
}

// The same click is made twice. While the tile takes all input, its role gets the press and the
// select producer sees nothing; after that, the producer selects the tile and the role's count
// stays at one.
TEST_F(TheaterTest, AnActorThatTakesAllInputComesBeforeTheEditingMode)
{
    struct Listening : ZenRole {
        unsigned long input3d(ZenActor*, const ZenEvent& event, ZenTheater*, ZenScene*) override
        {
            presses += event.type == ZenButtonDown;
            return 1;
        }
        const char* className() const override { return "Listening"; }
        int presses = 0;
    };
    Tile* const tile = addTile("red", 0.5f);
    auto* const role = new Listening; // belongs to the director from now on
    tile->setRole(role);
    theater->setProducer(new ZenSelectProducer(scene));
    pointer.move(scene->window()->drawable(), 100, 100);
    for (ZenActor* const taking : {static_cast<ZenActor*>(tile), static_cast<ZenActor*>(nullptr)}) {
        theater->takeInput(taking);
        pointer.click();
        dispatch();
        EXPECT_EQ(role->presses, 1);
        EXPECT_EQ(tile->isSelected(), taking ? 0u : 1u);
    }
}

TEST_F(TheaterTest, TheViewIsTurnedWithTheMouse)
{
    addTile("red", 0.5f);
    // Presses in the middle of the view and moves to the rim, but leaves the button down. The
    // caller decides whether the drag ends with a release or is broken off.
    const auto drag = [&](int button) {
        pointer.move(scene->window()->drawable(), 100, 100);
        dispatch();
        pointer.press(button);
        dispatch();
        pointer.move(scene->window()->drawable(), 175, 100); // the rim of the ball: half a turn
        dispatch();
    };
    theater->installAccelerators(0);
    drag(3);
    pointer.release(3);
    dispatch();
    // The camera starts at z 1, so half a turn about the middle takes it to -1.
    EXPECT_NEAR(scene->currentCamera()->position().z, -1, 1e-3f);
    scene->currentCamera()->defaultCamera();

    auto* const producer = new ZenTrackBallProducer(scene, nullptr);
    producer->buttonMask = ZenButton1;
    theater->setProducer(producer);
    drag(1);
    pointer.release();
    dispatch();
    EXPECT_NEAR(scene->currentCamera()->position().z, -1, 1e-3f);
    EXPECT_EQ(colourIn(scene, 100, 100), black); // the tile cannot be seen from behind
    producer->liveUpdate = 0;
    drag(1);
    pointer.release();
    dispatch();
    // The last drag left the camera behind the tile, so another half turn brings it to the front
    // again. Without live updates, the turn must still be carried out by the release.
    EXPECT_NEAR(scene->currentCamera()->position().z, 1, 1e-3f);
    EXPECT_EQ(colourIn(scene, 100, 100), red);

    const std::vector<test::Rgb> before = picture();
    drag(1);
    EXPECT_NE(picture(), before); // the ball is drawn over the view
    // The button is still down, so the camera has not been turned. Removing the producer must take
    // the ball off the screen and leave the view as it was.
    theater->remove(producer);
    EXPECT_EQ(picture(), before);
}

// The producer deletes its own view while it is being called, so the code that called it must not
// touch that view afterwards. The fixture's pointer to the view is of no use after this either.
TEST_F(TheaterTest, TurningTheViewMayCloseIt)
{
    struct Closing : ZenTrackBallProducer {
        using ZenTrackBallProducer::ZenTrackBallProducer;
        void activate3d(const Zen3dPoint&, const Zen3dMatrix&, const Zen3dMatrix&) override { delete scene(); }
    };
    theater->add(new ZenTrackBallProducerAccelerator(new Closing(nullptr, nullptr), ZenButton3));
    pointer.move(scene->window()->drawable(), 100, 100);
    dispatch();
    pointer.press(3);
    dispatch();
    EXPECT_TRUE(theater->scenes().empty());
}

// The producer belongs to its accelerator, not to the view it was made for. It must survive the
// view and go when the theater destroys the accelerator.
TEST_F(TheaterTest, TheProducerOfAnAcceleratorGoesWithIt)
{
    auto* const producer = new ZenTrackBallProducer(scene, nullptr);
    theater->add(new ZenTrackBallProducerAccelerator(producer, ZenButton3));
    const ZenWatch<ZenProducer> exists(producer);
    delete scene;
    EXPECT_TRUE(exists);
    theater.reset();
    EXPECT_FALSE(exists);
}

// The steps build on one another: select all, copy and paste make two tiles, cutting both empties
// the world, and pasting brings both back for the link.
TEST_F(TheaterTest, KeysWorkOnTheWorld)
{
    theater->installAccelerators(0);
    Tile* const tile = addTile("red", 0.5f);
    pointer.move(scene->window()->drawable(), 100, 100);
    dispatch();
    const auto control = [&](unsigned long key) {
        keyboard.type(key, {XK_Control_L});
        dispatch();
    };
    control(XK_a);
    EXPECT_TRUE(tile->isSelected());
    control(XK_c);
    control(XK_v);
    EXPECT_EQ(theater->cardinal(), 2u);
    control(XK_a);
    control(XK_x);
    EXPECT_EQ(theater->cardinal(), 0u);
    control(XK_v);
    ASSERT_EQ(theater->cardinal(), 2u);
    unsigned int count;
    // The caller owns the array but not the actors in it.
    const std::unique_ptr<ZenActor*[]> tiles(theater->objects(count));
    theater->append(new Zen3dLinkImage(director.get(), tiles[0], tiles[1], 0, 0, nullptr), 0);
    control(XK_a);
    control(XK_d);
    ASSERT_EQ(theater->selectionList().size(), 3u);
    const auto* const link = dynamic_cast<Zen3dLinkImage*>(theater->selection(2));
    // The selection holds two tiles and a link after the duplication. The link must join the two
    // tiles of this same selection and not others.
    EXPECT_TRUE(link && link->from() == theater->selection(0) && link->to() == theater->selection(1));
    keyboard.type(XK_2);
    dispatch();
    EXPECT_LT(scene->currentCamera()->position().z, 0);
    control(XK_o);
    EXPECT_EQ(scene->currentCamera()->position(), Zen3dPoint(0, 0, 1));
}

// The view is an actor of that world like any other, although no other view shows it.
TEST_F(TheaterTest, AViewThatWasPastedIntoAWorldCanLeaveIt)
{
    scene->setSelected(1);
    stage->copy();
    theater->paste({0, 0, 0}, 1);
    ASSERT_EQ(theater->cardinal(), 1u);
    EXPECT_EQ(theater->scenes(), std::vector{scene});
    delete theater->selection(0);
    EXPECT_EQ(theater->cardinal(), 0u);
}

// Worlds and stages are written one after another into one stream and read back in the same order.
// Each reader must stop right after its own part, or the next one would start at the wrong place.
TEST_F(TheaterTest, SharesAFileWithOthers)
{
    addTile("red");
    std::ostringstream out;
    for (int i = 0; i < 2; ++i) {
        theater->save(out, scene);
        stage->save(out);
        theater->save(out);
    }
    ZenStage* const copy = openStage({500, 100, 50, 50});
    // Some editors take away the last newline, and people put comments anywhere.
    for (const char* const end : {"% EOF\n", "% EOF", "%\n% EOF\n"}) {
        // The three endings are the usual one, one without its newline, so that the next part
        // begins on the same line, and one with an empty comment before it.
        std::istringstream file(std::regex_replace(out.str(), std::regex("% EOF\n"), end));
        ZenScene* view = nullptr;
        EXPECT_TRUE(theater->read(file, view, -1));
        EXPECT_TRUE(view);
        delete view;
        EXPECT_TRUE(copy->read(file, -1));
        EXPECT_TRUE(theater->read(file, -1));
        EXPECT_TRUE(theater->read(file, -1)); // without its view
        EXPECT_TRUE(copy->read(file, -1));
        // This part was saved without a view, and asking for one must still succeed.
        EXPECT_TRUE(theater->read(file, view, -1));
        EXPECT_EQ(messages(), "");
    }
}

// A theater is read back whole, then with a damaged view, then cut short at many places.
TEST_F(TheaterTest, ComesBackFromAFileWithItsView)
{
    addTile("red", 0.5f)->setName("small");
    addTile("blue", 0.25f, 3);
    scene->currentCamera()->zoom(0.5f);
    std::stringstream file;
    theater->save(file, scene);
    const std::string text = file.str();

    theater->empty(1);
    ZenScene* view = nullptr;
    ASSERT_TRUE(theater->read(file, view, -1));
    EXPECT_EQ(theater->cardinal(), 2u);
    ASSERT_TRUE(theater->object("small"));
    EXPECT_EQ(theater->object("small")->bbox3d(1).size, Zen3dVector(1, 1, 0));
    ASSERT_TRUE(view);
    EXPECT_FLOAT_EQ(view->currentCamera()->viewport().w, 1);
    // The view that was read is not connected to the theater, so the caller has to delete it.
    EXPECT_FALSE(view->getTheater());
    delete view;

    // The replacement works on a copy, because the loop below needs the unchanged text. The new
    // word has the same length, so only the name is wrong.
    std::stringstream damaged(std::string(text).replace(text.find("defaultScene"), 12, "defaultScent"));
    theater->empty(1);
    // The pointer still holds the address of the deleted view, so the null afterwards shows that
    // read() resets it. The actors are read in spite of the unknown name.
    EXPECT_TRUE(theater->read(damaged, view, 0));
    EXPECT_FALSE(view);
    EXPECT_EQ(theater->cardinal(), 2u);
    EXPECT_EQ(messages(), "## ZenTheater::read : Error ZenIStream defaultScene \n");
    for (std::size_t length = 0; length < text.size(); length += 97) { // a text that is cut short anywhere does no harm
        std::stringstream part(text.substr(0, length));
        // Whether the read succeeds depends on the place of the cut, so the result is not checked.
        // A view that was read anyway is deleted and the pointer cleared for the next round.
        theater->read(part, view, -1);
        delete std::exchange(view, nullptr);
    }
    // Takes away the messages about the cut texts, which are expected here.
    messages();
}
