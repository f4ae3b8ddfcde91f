/*
 * Checks what scenes show of a shared theater by changing actors, cameras, layers or windows and
 * then comparing pixels, hook calls and messages. The director, theater, stage and scene come from
 * the fixture, and several tests delete or replace them midway. The usual scene is 200 by 200
 * pixels and shows -1 to 1 in both directions, so a point (x, y) lands on pixel (100 + 100x, 100 -
 * 100y); most expected positions follow from this. Where other X clients or hooks take part, the
 * order of calls is itself part of the test.
 */
#include "world.h"

#include <zen/off_scene.h>
#include <zen/outline.h>
#include <zen/scroll_bar.h>
#include <zen/theater_layer.h>
#include <zen/top_scene.h>

#include <support/folder.h>
#include <support/windowmanager.h>
#include <support/xserver.h>

#include <algorithm>
#include <locale>
#include <sstream>

#include <X11/Xlib.h>

#ifdef ZENTOR_SANITIZE
// Supplied by the sanitizer runtime, so it may be used only in builds that link that runtime.
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();
#endif

using SceneTest = WorldTest;

// A tile's number is half its side: 0.5 covers pixels 50 to 150, so (55, 145) is still red while
// column 45 is background.
TEST_F(SceneTest, ShowsTheActorsOfItsTheater)
{
    addTile("red", 0.5f);
    EXPECT_EQ(colourIn(scene, 100, 100), red);
    EXPECT_EQ(colourIn(scene, 55, 145), red);
    EXPECT_EQ(colourIn(scene, 45, 100), black);

    Tile* const near = addTile("blue", 0.2f);
    near->translate(0, 0, 0.5f, 1);
    // Green covers columns 70 to 130, lies behind red and is added last. Red at column 125
    // therefore shows that depth decides here, not the order of adding.
    Tile* const far = addTile("green", 0.3f);
    far->translate(0, 0, -0.5f, 1);
    EXPECT_EQ(colourIn(scene, 100, 100), blue);
    EXPECT_EQ(colourIn(scene, 125, 100), red);
    near->translate(0.4f, 0, 0, 1); // the old place is drawn again
    EXPECT_EQ(colourIn(scene, 100, 100), red);
    EXPECT_EQ(colourIn(scene, 155, 100), blue);
    delete near;
    EXPECT_EQ(colourIn(scene, 155, 100), black);
    scene->currentCamera()->lookAt({0, 0, -1}, {0, 0, 0}, {0, 1, 0}); // back faces are not drawn
    EXPECT_EQ(colourIn(scene, 100, 100), black);
}

TEST_F(SceneTest, EachSceneHasItsOwnView)
{
    ZenScene* const second = openScene({0, 0, 50, 50});
    Tile* const tile = addTile("red", 0.5f);
    // At 50 by 50 pixels one unit is 25 pixels. The picture moves right by that much, so the tile
    // covers columns from about 37 on: 25 is black and 45 is red.
    second->currentCamera()->translate(1, 0, 0);
    EXPECT_EQ(colourIn(second, 25, 25), black);
    EXPECT_EQ(colourIn(second, 45, 25), red);
    EXPECT_EQ(colourIn(scene, 100, 100), red);
    tile->setForeground(director->color("blue", 0));
    EXPECT_EQ(colourIn(second, 45, 25), blue);
    EXPECT_EQ(colourIn(scene, 100, 100), blue);

    // A disconnected scene hears of no more changes but keeps its last picture, hence blue in one
    // and red in the other.
    theater->disconnect(second);
    tile->setForeground(director->color("red", 0));
    EXPECT_EQ(colourIn(second, 45, 25), blue);
    EXPECT_EQ(colourIn(scene, 100, 100), red);
}

TEST_F(SceneTest, ChangesInABracketAreDrawnOnce)
{
    // Counts the draws and keeps the area of the latest one. It lives on the stack, so it tells
    // the theater not to delete it and must be removed before the test ends.
    struct Hook : ZenTheaterHook {
        void beforeDraw(const ZenScene*, const Zen2dRegion* region) override
        {
            ++draws;
            area = region->box;
        }
        unsigned long deletedByTheater() const override { return 0; }
        int draws = 0;
        Zen2dRect area;
    } hook;
    Tile *const a = addTile("red", 0.25f), *const b = addTile("blue", 0.25f);
    theater->install(&hook);
    // Until the flush, changes are only collected: two moved tiles lead to a single draw.
    theater->beginDrawing();
    a->translate(-0.5f, 0, 0, 1);
    b->translate(0.25f, 0, 0, 1);
    EXPECT_EQ(hook.draws, 0);
    theater->flushDrawing(1);
    EXPECT_EQ(hook.draws, 1);
    // The bracket is already closed, so this flush draws nothing, and both the theater and its
    // scene complain.
    theater->flushDrawing(1);
    EXPECT_EQ(messages(), "ZenTheater::flushDrawing : 'beginDrawing' must be call before 'flushDrawing'."
                          "ZenScene::flushDrawing : 'beginDrawing' must be call before'flushDrawing'.\n");

    // A small change leaves the rest of the picture alone.
    hook.draws = 0;
    a->setForeground(director->color("green", 0));
    EXPECT_EQ(hook.draws, 1);
    // The tile of half side 0.25, moved by -0.5, spans columns 25 to 75 and rows 75 to 125. That
    // is 51 pixels with both ends, and one more on each side gives 53 from (24, 74).
    EXPECT_EQ(hook.area, Zen2dRect(24, 74, 53, 53));
    EXPECT_EQ(colourIn(scene, 50, 100), green);
    EXPECT_EQ(colourIn(scene, 125, 100), blue);
    theater->remove(&hook);
}

TEST_F(SceneTest, AResizedSceneShowsAllAgain)
{
    addTile("red", 0.9f);
    // The matrix maps the old rectangle to the new one. The window's new size arrives by way of
    // the X server, so the test waits for it and handles the events before it looks.
    scene->apply2d(ZenCompute2dMatrix({50, 0, 200, 200}, {0, 0, 300, 200}));
    EXPECT_TRUE(waitUntil([&] { return scene->window()->width() == 300; }));
    dispatch();
    EXPECT_EQ(colourIn(scene, 150, 100), red); // a square stays one, as large as the longer side asks
    // The longer side, 300, sets the scale at 150 pixels a unit. The tile reaches 135 pixels
    // either way from 150, which is 15 to 285.
    EXPECT_EQ(colourIn(scene, 20, 100), red);
    EXPECT_EQ(colourIn(scene, 10, 100), black);
    // With 150 pixels a unit around (150, 100), the corner lands on x = 300 and y = 100 - 150 =
    // -50, above the window.
    Zen3dPoint corner(1, 1, 0);
    scene->worldToScreen().apply(corner);
    EXPECT_FLOAT_EQ(corner.x, 300);
    EXPECT_FLOAT_EQ(corner.y, -50);
    EXPECT_EQ(ZenOffScene(*scene).viewRect(), scene->viewRect()) << "a picture of it";
}

TEST_F(SceneTest, CamerasKeepTheirNumbers)
{
    ZenCamera other;
    other.lookAt({5, 0, 0}, {0, 0, 0}, {0, 1, 0});
    EXPECT_EQ(scene->add(other), 1u);
    EXPECT_EQ(scene->add(other), 2u);
    // Removal leaves a gap and doesn't renumber: the cardinal stays 3, and asking for the empty
    // number 1 yields the current camera.
    scene->removeCamera(1);
    EXPECT_EQ(scene->cameraCardinal(), 3u);
    EXPECT_EQ(scene->getCamera(1), scene->currentCamera());
    // When the current camera goes, a remaining one takes over, here number 2. The next camera
    // added fills the lowest gap, 0.
    scene->removeCamera(0);
    EXPECT_EQ(scene->currentCamera(), scene->getCamera(2));
    EXPECT_EQ(scene->add(other), 0u);
    scene->removeCamera(0);
    // With the last camera gone the scene still has one, at (0, 0, 1), so there is always a
    // current camera here.
    scene->removeCamera(2);
    EXPECT_EQ(scene->cameraCardinal(), 1u);
    EXPECT_EQ(scene->currentCamera()->position(), Zen3dPoint(0, 0, 1));
}

TEST_F(SceneTest, TheNearestActorUnderThePointerIsFound)
{
    // Blue covers columns 70 to 130 and is nearer, so it is found at 100, while at 20 there is
    // only red.
    Tile *const back = addTile("red"), *const front = addTile("blue", 0.3f, 2);
    front->translate(0, 0, 0.5f, 1);
    EXPECT_EQ(theater->contains({100, 100}, scene, 0, nullptr, 0), front);
    EXPECT_EQ(director->pick3dRecord().actor, front);
    EXPECT_EQ(theater->contains({20, 100}, scene, 0, nullptr, 0), back);
    // Hiding a layer in a scene also hides it from picking there, so the tile behind is found.
    theater->layer(2, 0)->setVisible(scene, 0);
    EXPECT_EQ(theater->contains({100, 100}, scene, 0, nullptr, 0), back);
    EXPECT_EQ(theater->contains({100, 100}, scene, 1, nullptr, 0), nullptr);
}

TEST_F(SceneTest, ComesBackFromAFileWithItsCamerasAndLights)
{
    scene->currentCamera()->perspective(40, 1, 1, 20);
    scene->add(new ZenSpotLight({1, 0.5f, 0}, 0.5f, {1, 2, 3}, {0, 0, -1}, 2, 45.5));
    scene->add(new ZenDirectionalLight({1, 1, 1}, 1, {0, 1, 0}));
    // Only the second light is changed. The first must come back fixed, which shows that the
    // setting is kept for each light.
    scene->getLight(1)->fixed(0);
    scene->environment(director->environment({0.1f, 0.2f, 0.3f}, 1, 1, 0.5f, 0, 1, 1));
    scene->setTransparencyType(ZenTransparencyByDepth);
    scene->dither(0);
    std::stringstream file;
    stage->save(file);
    // The old theater and the contents of the stage go before reading, so the one actor found
    // afterwards must come from the stream.
    theater.reset();
    stage->empty(1);
    ASSERT_TRUE(stage->read(file, -1));
    unsigned int count = 0;
    // The caller owns the array but not the actors in it.
    const std::unique_ptr<ZenActor*[]> actors(stage->objects(count));
    ASSERT_EQ(count, 1u);
    const auto* const read = dynamic_cast<ZenScene*>(actors[0]);
    ASSERT_TRUE(read);
    EXPECT_TRUE(read->currentCamera()->perspective());
    EXPECT_FLOAT_EQ(read->currentCamera()->farDistance(), 20);
    ASSERT_TRUE(read->getLight(1));
    EXPECT_EQ(read->getLight(0)->cutOff(), 45.5);
    EXPECT_TRUE(read->getLight(0)->fixed());
    EXPECT_FALSE(read->getLight(1)->fixed());
    EXPECT_EQ(read->environment()->ambient(), ZenRGB(0.1f, 0.2f, 0.3f));
    EXPECT_EQ(read->transparencyType(), ZenTransparencyByDepth);
}

TEST_F(SceneTest, GoesWithoutHarmInAnyOrder)
{
    addTile("red");
    // The scene is still connected here. The theater must forget it, yet keep its tile for the
    // scene opened next.
    delete scene;
    scene = openScene({0, 0, 100, 100});
    EXPECT_EQ(colourIn(scene, 50, 50), red);
    stage->empty(1);

    auto* const top = new ZenTopScene(director.get(), {400, 100, 100, 100}, "Top", 1);
    theater->connect(top);
    delete top;
    auto* const second = new ZenTopScene(director.get(), {400, 100, 100, 100}, "Top", 1);
    theater->connect(second);
    // Now the other way round: the theater goes first, then the stage that the top scene made for
    // itself. Handling events afterwards shows that none still leads to a deleted object.
    theater.reset();
    delete second->getStage();
    dispatch();
}

TEST_F(SceneTest, ACopyOfATopSceneHasAWindowOfItsOwn)
{
    auto* const top = new ZenTopScene(director.get(), {400, 100, 100, 100}, "Top", 1);
    auto* const copy = new ZenTopScene(*top);
    EXPECT_NE(copy->getStage(), top->getStage());
    // The original must survive its copy: it is connected, shown and drawn only after this.
    delete copy;
    theater->connect(top);
    addTile("red");
    EXPECT_TRUE(waitUntil([&] { return top->window()->isViewable(); }));
    dispatch();
    EXPECT_EQ(colourIn(top, 50, 50), red);
    delete top;
}

// Each change is made to the first of two scenes, and the first of two hooks that hears of it deletes everything.
TEST_F(SceneTest, AHookMayCloseEverything)
{
    struct Hook : ZenTheaterHook {
        void beforeDraw(const ZenScene*, const Zen2dRegion*) override { close(); }
        void orientation(const ZenCamera* camera) override
        {
            // The camera must still be alive when the hook hears of it, so it is used before
            // everything is closed.
            EXPECT_TRUE(camera->ratio());
            close();
        }
        unsigned long deletedByTheater() const override { return 0; }
        std::function<void()> close;
    };
    Tile* tile = nullptr;
    const struct {
        const char* what;
        // The changes capture by reference, so each round works on the tile, scene and theater it
        // has just made.
        std::function<void()> change;
    } cases[] = {{"all is drawn", [&] { theater->drawAll(nullptr, 1); }},
                 {"an actor is drawn", [&] { theater->draw(tile, 1); }},
                 {"surfaces are no longer hidden", [&] { theater->setZBuffer(0); }},
                 {"it gets another background", [&] { scene->setBackground(director->color("grey", 0)); }},
                 {"it gets another look", [&] { scene->setForeground(director->color("grey", 0)); }},
                 {"another camera is used", [&] { scene->useCamera(1); }},
                 {"the camera is as at first", [&] { scene->currentCamera()->defaultCamera(); }},
                 {"the camera sees all", [&] { scene->currentCamera()->viewAll(1); }}};
    for (const auto& c : cases)
        for (const bool withTheater : {false, true}) {
            SCOPED_TRACE(c.what);
            tile = addTile("red");
            // This becomes camera 1, which the change to another camera needs.
            scene->add(ZenCamera());
            openScene({0, 0, 50, 50});
            Hook hooks[2];
            int calls = 0, lateCalls = 0;
            for (Hook& hook : hooks) {
                theater->install(&hook);
                // Only the first call deletes; later ones just count. Without the theater's
                // deletion, the stage goes while the theater is still in use.
                hook.close = [&] {
                    // A call that finds no stage comes too late. The pointer is cleared before the
                    // deletion starts, so calls made during it count as late too.
                    lateCalls += stage ? 0 : 1;
                    if (calls++)
                        return;
                    delete tile;
                    if (withTheater)
                        theater.reset();
                    delete std::exchange(stage, nullptr);
                };
            }
            c.change();
            EXPECT_GT(calls, 0);
            EXPECT_EQ(lateCalls, 0);
            // Replacing the theater also ends the old one while its hooks still exist, as they
            // leave scope only at the end of the round. The stage and scene are then made anew for
            // the next round.
            theater = std::make_unique<ZenTheater>(director.get());
            stage = openStage({100, 100, 300, 200});
            scene = openScene({50, 0, 200, 200});
        }
}

TEST_F(SceneTest, ItsLookIsSeenAtOnce)
{
    // A selected tile has handles and another has the focus; otherwise some of the changes below
    // would have nothing visible to act on.
    addTile("red", 0.5f)->setSelected(1);
    theater->setFocus(addTile("blue", 0.2f));
    ZenMakeUp* const look = director->makeUpForeground(director->defaultMakeUp(), director->color("yellow", 0));
    const struct {
        const char* what;
        std::function<void()> change;
    } cases[] = {{"focus", [&] { scene->focusMakeUp(look); }},
                 {"colour", [&] { scene->setForeground(director->color("green", 0)); }},
                 {"line width", [&] { scene->setLineWidth(4); }},
                 {"handles", [&] { scene->setMarkerScale(6); }},
                 {"background", [&] { scene->setBackground(director->color("blue", 0)); }},
                 {"all of it", [&] { scene->setMakeUp(director->defaultMakeUp()); }}};
    // Each case starts from the look that the one before it left.
    for (const auto& [what, change] : cases) {
        const std::vector<test::Rgb> before = picture();
        change();
        const std::vector<test::Rgb> after = picture();
        EXPECT_FALSE(after == before) << what;
        // Drawing all again must change nothing, which shows that the change itself had already
        // redrawn every affected part.
        theater->drawAll(nullptr, 1);
        EXPECT_TRUE(picture() == after) << what;
    }
}

TEST_F(SceneTest, BarsShowWhatCannotBeSeen)
{
    addTile("red", 3); // three times as large as the view
    // The bars are set up while the scene has no theater, so connecting has to fit them to the
    // actors.
    theater->disconnect(scene);
    scene->showScrollBars(1, 1, ZenBottom, ZenLeft, 16);
    theater->connect(scene);
    const auto share = [](const ZenScrollBar* bar) {
        return static_cast<float>(bar->sliderSize()) / static_cast<float>(bar->max());
    };
    // The view is 2 units wide and the tile 6, so the slider takes 2/6 of the bar. After the zoom
    // by 1.5 the view is 3 units wide, which makes 3/6.
    EXPECT_NEAR(share(scene->horizontalScrollBar()), 1 / 3.f, 0.02f);
    scene->currentCamera()->zoom(1.5f);
    EXPECT_NEAR(share(scene->horizontalScrollBar()), 1 / 2.f, 0.02f);
    scene->hideScrollBars(1, 1);
    // A bar shown again must have the right share at once, without a further camera change.
    scene->showScrollBars(1, 0, ZenBottom, ZenLeft, 16);
    EXPECT_NEAR(share(scene->horizontalScrollBar()), 1 / 2.f, 0.02f);
}

TEST_F(SceneTest, MovesToAnotherWorldAtAnyTime)
{
    addTile("red", 0.5f);
    theater->beginDrawing();
    // Leaving inside an open bracket must not upset the flush that follows.
    theater->disconnect(scene);
    theater->flushDrawing(1);
    // The scene is resized while no theater knows it, so connecting must pick up the new size: at
    // 50 pixels a unit, x = 1 lands on 100.
    scene->apply2d(ZenCompute2dMatrix({50, 0, 200, 200}, {50, 0, 100, 100}));
    EXPECT_TRUE(waitUntil([&] { return scene->window()->width() == 100; }));
    dispatch();

    theater->connect(scene);
    theater->drawAll(nullptr, 1);
    EXPECT_EQ(colourIn(scene, 50, 50), red);
    Zen3dPoint corner(1, 1, 0);
    scene->worldToScreen().apply(corner);
    EXPECT_FLOAT_EQ(corner.x, 100);
}

// Its server keeps the picture, and sends no exposure when the window comes back.
TEST_F(SceneTest, IsDrawnInAMinimisedWindowThatStaysMapped)
{
    test::minimiseMapped(stage->drawable());
    Tile* const tile = addTile("red", 0.5f);
    EXPECT_EQ(colourIn(scene, 100, 100), red);

    // The same in a window of another toolkit, which no window manager knew when the stage was made.
    Display* const display = director->display();
    const Window window = XCreateSimpleWindow(display, DefaultRootWindow(display), 500, 0, 200, 200, 0, 0, 0);
    XMapWindow(display, window);
    stage = new ZenStage(director.get(), reinterpret_cast<void*>(window));
    ZenScene* const adopted = openScene({0, 0, 200, 200});
    test::minimiseMapped(window);
    // The tile belongs to the theater, so its new colour must also reach the scene in the adopted
    // window.
    tile->setForeground(director->color("blue", 0));
    EXPECT_EQ(colourIn(adopted, 100, 100), blue);
}

// As during a long calculation.
TEST_F(SceneTest, IsWholeInAReopenedWindowWhileNobodyServesItsEvents)
{
    addTile("red", 0.5f);
    Tile* const small = addTile("blue", 0.1f, 1);
    Display* const user = test::XServer::connection();
    for (const bool knows : {false, true}) { // whether the program has read that the window was minimised
        XUnmapWindow(user, stage->drawable());
        // Makes sure that the server has carried out the other connection's request before the
        // program goes on.
        XSync(user, False);
        ASSERT_TRUE(!knows || waitUntil([this] { return !stage->isMapped(); }));
        small->translate(0.7f, 0, 0, 1);
        XMapWindow(user, stage->drawable());
        XSync(user, False);
        ASSERT_TRUE(stage->isViewable()); // by now, the event is on its way
        // The centre moves to (0.7, 0.7), pixel (170, 30). This touches only a small area, so red
        // at the centre proves that the picture lost by unmapping was drawn again as a whole.
        small->translate(0, 0.7f, 0, 1);
        EXPECT_EQ(colourIn(scene, 170, 30), blue);
        EXPECT_EQ(colourIn(scene, 100, 100), red) << knows;
        // Back to the middle, so that the second round starts from the same place.
        small->translate(-0.7f, -0.7f, 0, 1);
    }
}

TEST_F(SceneTest, IsNotDrawnWhileAnotherProgramHidesTheWindowAroundIt)
{
    struct : ZenTheaterHook {
        void beforeDraw(const ZenScene*, const Zen2dRegion*) override { ++draws; }
        int draws = 0;
    } hook;
    Display* const other = test::XServer::connection();
    const Window around = XCreateSimpleWindow(other, DefaultRootWindow(other), 500, 0, 200, 200, 0, 0, 0);
    XMapWindow(other, around);
    XSync(other, False);
    auto* const inside = new ZenStage(director.get(), reinterpret_cast<void*>(around), {0, 0, 200, 200}, 1);
    theater = std::make_unique<ZenTheater>(director.get());
    stage = inside;
    scene = openScene({0, 0, 200, 200});
    Tile* const tile = addTile("red", 0.5f);
    theater->install(&hook);
    tile->translate(0.1f, 0, 0, 1);
    EXPECT_EQ(hook.draws, 1);

    // The stage's own window stays mapped inside and merely stops being viewable, so its own
    // mapped state can't tell that drawing is useless.
    XUnmapWindow(other, around);
    XSync(other, False);
    tile->translate(0.7f, 0, 0, 1);
    EXPECT_EQ(hook.draws, 1);
    XMapWindow(other, around);
    XSync(other, False);
    // The tile's centre is now at 0.8, pixel 180. The move was not drawn when it was made, so the
    // picture has to catch up once the window is visible again.
    EXPECT_TRUE(waitUntil([&] { return colourIn(scene, 180, 100) == red; }));
    theater->remove(&hook);
    delete inside;
    // Requests from two connections have no fixed order. The inner window must be gone before its
    // parent is destroyed, or its own destruction would name a window that no longer exists.
    XSync(director->display(), False);
    XDestroyWindow(other, around);
    XSync(other, False);
}

TEST_F(SceneTest, ShowsNothingOfWhatIsHidden)
{
    scene->iconify(1);
    EXPECT_FALSE(scene->window()->isViewable());
    auto* const icon = new ZenScene(director.get(), {0, 0, 50, 50}, 1, nullptr);
    icon->iconify(1);
    theater->connect(icon, stage, 0);
    EXPECT_FALSE(icon->window()->isViewable());
    stage->push(icon); // if it were shown, this icon would cover a part of the other scene
    scene->iconify(0);
    dispatch();

    // Layer 3 leaves lower layers unused, which matters for the hidden layers below.
    Tile* const tile = addTile("red", 0.5f, 3);
    theater->setFocus(tile);
    theater->drawAll(nullptr, 1);
    // Counts background pixels: 200 * 200 means that nothing at all is drawn, not even the frame
    // around the focus.
    const auto count = [&] {
        scene->window()->isViewable();
        const std::vector<test::Rgb> all = test::Screen().picture(scene->window()->drawable()).pixels;
        return std::count(all.begin(), all.end(), black);
    };
    EXPECT_LT(count(), 200 * 200);
    theater->setVisible(scene, 0);
    theater->drawAll(nullptr, 1);
    EXPECT_EQ(count(), 200 * 200) << "the frame around the focus";
    addTile("blue", 0.5f, 1);
    EXPECT_EQ(count(), 200 * 200) << "a layer that was not used yet";
    // Hiding reached up to layer 3, the highest then in use. Layer 1 was covered by it though
    // still empty, but layer 4 is new and visible.
    addTile("blue", 0.5f, 4);
    EXPECT_EQ(colourIn(scene, 100, 100), blue) << "one above all that were hidden";

    theater = std::make_unique<ZenTheater>(director.get());
    theater->connect(scene);
    theater->setVisible(scene, 0);
    addTile("red");
    EXPECT_EQ(colourIn(scene, 100, 100), black) << "the first layer, before it had actors";
}

TEST_F(SceneTest, IsDrawnWithoutAWindow)
{
    addTile("red", 0.5f);
    // The longer side, 40, gives 20 pixels a unit, so the tile covers columns 10 to 30 and the
    // full height of 20 rows.
    ZenOffScene picture(director.get(), {0, 0, 40, 20}, nullptr);
    picture.setBackground(director->color("blue", 0));
    theater->connect(&picture);
    picture.on();
    theater->drawAll(&picture, nullptr, 1);
    EXPECT_EQ(colourIn(scene, 100, 100), red); // the other scene keeps its own setting

    // The width is cut to what exists: from column 20 of 40, only 20 pixels remain. The rectangle
    // is changed in place to say so.
    Zen2dRect rect(20, 10, 100, 1);
    const std::unique_ptr<unsigned char[]> row(picture.pixels(rect, ZenColorImage, nullptr));
    ASSERT_TRUE(row);
    EXPECT_EQ(rect.w, 20u);
    EXPECT_EQ(row[0], 255);
    EXPECT_EQ(row[2], 0);
    // Three bytes a pixel: entry 15 is column 20 + 15 = 35, right of the tile, hence blue.
    EXPECT_EQ(row[3 * 15], 0);
    EXPECT_EQ(row[3 * 15 + 2], 255);

    // Groups digits singly, so a stream that follows the global locale would write 40 as "4,0" and
    // spoil the PostScript numbers.
    struct Grouping : std::numpunct<char> {
        char do_thousands_sep() const override { return ','; }
        std::string do_grouping() const override { return "\1"; }
    };
    const std::locale before = std::locale::global(std::locale(std::locale(), new Grouping));
    const test::Folder folder;
    const std::string file = folder.path() + "/page.eps";
    const unsigned long isSaved = picture.savePostScript(file.c_str(), 0);
    // Restored before the assertion, which leaves the test on failure and would otherwise hand
    // this locale to later tests.
    std::locale::global(before);
    ASSERT_TRUE(isSaved);
    const std::string page = folder.read("page.eps");
    EXPECT_NE(page.find("40 20 8 [40 0 0 -20 0 20]\n"), std::string::npos);
    // Grey values, one byte a pixel in hexadecimal. The rows begin with blue background, 1C or 28
    // of 255; the red tile gives 4C, or 76.
    EXPECT_NE(page.find("\nimage\n1C1C1C"), std::string::npos);
    EXPECT_NE(page.find("4C4C4C"), std::string::npos);
    EXPECT_FALSE(picture.savePostScript((folder.path() + "/none/page.eps").c_str(), 0));
    EXPECT_EQ(messages(), "Couldn't open dump file '" + folder.path() + "/none/page.eps'");
#ifdef ZENTOR_SANITIZE
    const auto save = [&] {
        EXPECT_TRUE(picture.savePPM((folder.path() + "/picture.ppm").c_str(), 1, 1));
        return __sanitizer_get_current_allocated_bytes();
    };
    // The first save may allocate things that are kept for good, so the second sets the baseline.
    // A third that kept its pixels would add at least 40 * 20 * 3 = 2400 bytes.
    save();
    const std::size_t used = save();
    EXPECT_LT(save(), used + 40 * 20 * 3) << "each picture takes memory";
#endif
    // The picture is a local object, so it leaves the theater before it goes out of scope.
    theater->disconnect(&picture);
}
