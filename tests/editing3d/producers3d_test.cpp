/*
 * Plays pointer and key input to modes that select, move, reshape and turn actors in a 3D view,
 * then checks the actors, the camera or the pixels. A test hands a producer to the theater, sends
 * drags and clicks through the fixture, and reads the result back. With the default camera, pixel
 * (100, 100) is the world's origin, 100 pixels make one unit, and y grows upwards in the world but
 * downwards on the screen, so a drag by (30, -20) moves by (0.3, 0.2). Pictures are compared
 * before, during and after a gesture to find outlines or marks that stay behind.
 */
#include "scene3d/world.h"

#include <zen/accelerator.h>
#include <zen/dragger.h>
#include <zen/line3d.h>
#include <zen/loop.h>
#include <zen/polyline3d.h>
#include <zen/polyline_producers.h>
#include <zen/select_producers.h>
#include <zen/solids3d.h>
#include <zen/theater_layer.h>
#include <zen/trackball_producer.h>

#include <X11/keysym.h>

#include <utility>

namespace {

class Producers3dTest : public WorldTest {
protected:
    // The three points lie at pixels (40, 100), (100, 60) and (160, 100) under the default camera.
    // The drags of the line test start from these places, so the points and those pixels must
    // change together.
    Zen3dPolyline* addLine()
    {
        Zen3dPoint points[] = {{-0.6f, 0, 0}, {0, 0.4f, 0}, {0.6f, 0, 0}};
        auto* const line = new Zen3dPolyline(director.get(), 3, points, 1, nullptr);
        line->setForeground(director->color("white", 0));
        line->lightOn(0);
        theater->append(line, 0);
        return line;
    }
};

} // namespace

// The expected boxes build on each other. The tile starts at -0.2 to 0.2, and the first drag adds
// (0.3, 0.2), which puts its corner at (0.5, 0.4), pixel (150, 60), where the next drag begins.
TEST_F(Producers3dTest, ActorsAreSelectedMovedAndReshaped)
{
    theater->setProducer(new ZenSelectProducer(scene));
    Tile* const tile = addTile("red", 0.2f); // 20 pixels to each side of the middle
    drag({{100, 100}, {130, 80}});
    EXPECT_TRUE(tile->isSelected());
    expectNear(tile->bbox3d(1).origin, {0.1f, 0, 0});

    drag({{150, 60}, {170, 40}}); // at the corner of the tile
    expectNear(tile->bbox3d(1).origin, {0.1f, 0, 0});
    expectNear(tile->bbox3d(1).corner(), {0.7f, 0.6f, 0});

    // The same corner, now at pixel (170, 40), no longer reshapes. The press falls through to a
    // move, so both ends of the box shift by 0.1 and its size stays 0.6.
    tile->setResizeable(0);
    drag({{170, 40}, {180, 40}});
    expectNear(tile->bbox3d(1).origin, {0.2f, 0, 0});
    expectNear(tile->bbox3d(1).corner(), {0.8f, 0.6f, 0});

    drag({{20, 180}, {40, 160}}); // a rubber band that holds nothing
    EXPECT_FALSE(tile->isSelected());
    // The tile covers pixels 120 to 180 across and 40 to 100 down, so this band encloses it
    // entirely.
    drag({{100, 20}, {190, 110}});
    EXPECT_TRUE(tile->isSelected());

    const Zen3dPoint eye = scene->currentCamera()->position();
    drag({{100, 100}, {140, 100}}, 2);
    EXPECT_NE(scene->currentCamera()->position(), eye); // the other buttons turn the view
}

// Each scene may hide layers that other scenes show.
TEST_F(Producers3dTest, OnlyWhatItsSceneShowsIsSelected)
{
    // The second view exists only to have its own layer settings. Of the three tiles, the first is
    // invisible itself, the second is in a layer hidden in the scene under test, and the third is
    // in a layer hidden only in the other scene. So the third alone may be selected.
    ZenScene* const other = openScene({0, 0, 50, 50});
    addTile("red", 0.2f)->setVisible(0);
    addTile("red", 0.3f, 1);
    Tile* const hiddenThere = addTile("red", 0.4f, 2);
    theater->layer(1, 0)->setVisible(scene, 0);
    theater->layer(2, 0)->setVisible(other, 0);
    theater->setProducer(new ZenSelectProducer(scene));
    theater->installAccelerators(0);
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"Control+A", [&] { move(100, 100), type(XK_a, {XK_Control_L}); }},
        {"band",
         [&] {
             // This tile is added just when the band is tried, so the pass with Control+A before
             // it does not meet it.
             addTile("red", 0.2f)->translate(0, 0, -50, 1); // farther than the camera sees
             drag({{10, 10}, {190, 190}});
         }},
    };
    for (const auto& [what, select] : ways) {
        // Each way has to start with an empty selection, or the second one would pass with what
        // the first one selected.
        theater->deSelect();
        select();
        EXPECT_EQ(theater->selectionList(), std::list<ZenActor*>{hiddenThere}) << what;
    }
}

// Handles 8 to 13 belong to the six sides. A low side moves the origin of the box and leaves the
// opposite corner, and a high side does the reverse. For "left", the origin goes from -0.25 to
// -0.35 in x while the corner stays at 0.25.
TEST_F(Producers3dTest, EachSideOfABoxIsDraggedByItself)
{
    auto* const select = new ZenSelectProducer(scene);
    theater->setProducer(select);
    // Seen at a slant, none of the axes points at the viewer, so a move of 0.1 along any of them
    // has a length on the screen that a drag can follow.
    scene->currentCamera()->lookAt({1, 2, 3}, {0, 0, 0}, {0, 1, 0});
    const struct {
        const char* side;
        unsigned int handle;
        Zen3dVector lowMoves, highMoves;
    } cases[] = {{"left", 8, {-0.1f, 0, 0}, {}}, {"right", 9, {}, {0.1f, 0, 0}},  {"bottom", 10, {0, -0.1f, 0}, {}},
                 {"top", 11, {}, {0, 0.1f, 0}},  {"back", 12, {0, 0, -0.1f}, {}}, {"front", 13, {}, {0, 0, 0.1f}}};
    for (const auto& c : cases)
        for (const unsigned long direct : {0ul, 1ul}) {
            SCOPED_TRACE(testing::Message() << c.side << direct);
            select->reshape()->direct = direct;
            const Zen3dVolume before({-0.25f, -0.25f, -0.25f}, {0.5f, 0.5f, 0.5f});
            // A new box in each pass lets the expected values start from the same volume, whatever
            // the drag before did.
            auto* const box = new Zen3dColoredBox(director.get(), before, nullptr);
            theater->append(box, 0);
            box->setSelected(1);
            unsigned int count = 0;
            // Both ends of the drag are computed in the world and then projected, because under
            // this camera the pixels of a handle cannot be read off its coordinates.
            Zen3dPoint from = box->draggerVertex3d(count, 1)[c.handle], to = from + c.lowMoves + c.highMoves;
            scene->worldToScreen().apply(from);
            scene->worldToScreen().apply(to);
            drag({from.to2dPoint(), to.to2dPoint()});
            expectNear(box->bbox3d(1).origin, before.origin + c.lowMoves);
            expectNear(box->bbox3d(1).corner(), before.corner() + c.highMoves);
            theater->remove(box, 1);
        }
}

TEST_F(Producers3dTest, HandlesAreSeenAndGrabbedThroughWhatIsNearer)
{
    theater->setProducer(new ZenSelectProducer(scene));
    scene->setMarkerScale(7); // 8 pixels to each side
    // The nearer tile is twice as large and hides the other one completely. So the picture can
    // change with the selection only if handles are drawn through it.
    Tile *const tile = addTile("red", 0.3f), *const nearer = addTile("blue", 0.6f);
    nearer->translate(0, 0, 0.5f, 1);
    const std::vector<test::Rgb> before = picture();
    tile->setSelected(1);
    EXPECT_NE(picture(), before);
    tile->setSelected(0);
    EXPECT_EQ(picture(), before);
    tile->setSelected(1);
    // The corner's handle is centred on pixel (130, 70), and the press is 6 pixels off in both
    // directions, within its 8. The nearer tile covers this pixel too, so a press that went by the
    // nearest actor would select that one instead. The drag adds 0.2 to a size of 0.6.
    drag({{136, 64}, {156, 44}}); // a little beside the middle of the corner's handle
    EXPECT_GT(tile->bbox3d(1).size.x, 0.7f);
    EXPECT_FALSE(nearer->isSelected());
}

TEST_F(Producers3dTest, AQuickSecondPressDrags)
{
    // A period this long makes presses at one place count as quick successors, however slowly the
    // test runs.
    director->setDoubleClickPeriod(10000);
    auto* const select = new ZenSelectProducer(scene);
    theater->setProducer(select);
    Tile* const tile = addTile("red", 0.2f);
    click(100, 100);
    // This press follows the click at the same pixel, so it is the second of a double click, and
    // yet it must begin a move.
    drag({{100, 100}, {130, 80}});
    expectNear(tile->bbox3d(1).origin, {0.1f, 0, 0});
    click(150, 60); // a click on a corner does not move it
    // The tolerance is tight here because even a shift of a fraction of a pixel would mean that
    // the click had reshaped the tile.
    expectNear(tile->bbox3d(1).corner(), {0.5f, 0.4f, 0}, 1e-4f);
    drag({{150, 60}, {170, 40}});
    expectNear(tile->bbox3d(1).corner(), {0.7f, 0.6f, 0});

    // The first pass turns the view through the mode. Its last two lines take the mode away and
    // install the accelerators, so the second pass does the same gesture without a mode.
    for (const bool inAMode : {true, false}) {
        const Zen3dPoint eye = scene->currentCamera()->position();
        click(40, 140, 3);
        drag({{40, 140}, {80, 140}}, 3);
        EXPECT_NE(scene->currentCamera()->position(), eye) << inAMode;
        theater->remove(select);
        theater->installAccelerators(0); // without a mode, the accelerators turn the view
    }
}

TEST_F(Producers3dTest, GesturesEndWithTheWindowAroundTheirScene)
{
    auto* const select = new ZenSelectProducer(scene);
    // With these at 0, a drag shows an outline and leaves the actors and the camera as they are
    // until it ends. That is why a gesture that is broken off has to give back exactly the first
    // picture.
    select->move()->direct = select->reshape()->direct = select->rotate()->direct = select->trackBall()->liveUpdate = 0;
    theater->setProducer(select);
    Tile* const tile = addTile("red", 0.3f);
    tile->setSelected(1);
    // The tile covers pixels 70 to 130. So (20, 20) is on the background, (110, 90) is on the tile
    // away from its middle, and (130, 70) is its corner.
    const struct {
        const char* what;
        Zen2dPoint start;
        int button;
    } gestures[] = {{"band", {20, 20}, 1}, {"move", {110, 90}, 1}, {"reshape", {130, 70}, 1}, {"turn", {20, 20}, 3}};
    const std::vector<test::Rgb> before = picture();
    for (const auto& g : gestures) {
        press(g.start.x, g.start.y, g.button);
        move(g.start.x + 30, g.start.y + 15);
        EXPECT_NE(picture(), before) << g.what;
        releaseWhileHidden(g.button);
        // The end of the gesture is noticed only while events are handled, so the picture is
        // polled rather than compared once.
        EXPECT_TRUE(waitUntil([&] { return picture() == before; })) << g.what;
        // Further motion must draw nothing. An outline here would mean that the gesture still goes
        // on.
        move(100, 150);
        EXPECT_EQ(picture(), before) << g.what;
    }
}

TEST_F(Producers3dTest, AnOutlineLeavesNothingBehind)
{
    auto* const select = new ZenSelectProducer(scene);
    select->move()->direct = select->reshape()->direct = 0;
    theater->setProducer(select);
    Tile* const tile = addTile("red", 0.3f);
    tile->setSelected(1);
    const std::vector<test::Rgb> before = picture();
    drag({{100, 100}, {140, 120}, {100, 100}});
    EXPECT_FALSE(tile->isSelected()); // the drag ends where it began, so it counts as a click
    // The click took the selection away, so the tile is selected again to make the picture
    // comparable with the first one.
    tile->setSelected(1);
    EXPECT_EQ(picture(), before);
    drag({{100, 100}, {140, 120}, {130, 100}});
    // Only the end of the path counts: 30 pixels to the right and none down move the origin from
    // -0.3 to 0 in x. The detour through (140, 120) leaves no trace.
    expectNear(tile->bbox3d(1).origin, {0, -0.3f, 0});
    drag({{130, 110}, {90, 110}, {50, 90}});
    const std::vector<test::Rgb> after = picture();
    // A complete redraw is the reference. Pixels that an outline left behind, or wiped out, would
    // differ from it.
    theater->drawAll(nullptr, 1);
    EXPECT_EQ(picture(), after);
}

TEST_F(Producers3dTest, AnOutlineStaysWholeOverAnActorThatItsModeChanges)
{
    // A mode that recolours an actor from within its own drawing. The actor then has to be drawn
    // again beneath an outline that has just been drawn, which is the case under test.
    struct Measuring : ZenMakePolylineProducer {
        using ZenMakePolylineProducer::ZenMakePolylineProducer;
        unsigned long input3d(const ZenEvent& event) override
        {
            // The position is stored before the base class runs, so that drawing set off by that
            // call already chooses the colour for the new position.
            x = event.x;
            return ZenMakePolylineProducer::input3d(event);
        }
        void expose3d(const Zen2dRegion* region) override
        {
            ZenMakePolylineProducer::expose3d(region);
            // Multiples of 20 give blue and other positions green. Of 120, 130 and 150, the first
            // gives blue and the second green, so the colour changes between them, while the last
            // keeps it.
            shown->setForeground(director()->color(x % 20 ? "green" : "blue", 0));
        }
        ZenActor* shown = nullptr;
        int x = 0;
    };
    auto* const mode = new Measuring(scene, nullptr);
    mode->shown = addTile("red", 0.2f);
    theater->setProducer(mode);
    const auto isWhole = [this] {
        const std::vector<test::Rgb> seen = picture();
        theater->drawAll(nullptr, 1);
        return picture() == seen;
    };
    // The outline starts here. On its way to (120, 160) it passes x = 80 at about y = 97, inside
    // the tile, which covers 80 to 120. So it crosses the actor that changes.
    click(50, 50);
    for (const int x : {120, 130, 150}) {
        drag(x, 160);
        EXPECT_TRUE(isWhole()) << x;
    }
    // The last drag left green. This value asks for blue, so the actor changes once more if the
    // mode draws while it is being removed.
    mode->x = 20;
    theater->remove(mode);
    EXPECT_TRUE(isWhole());
}

TEST_F(Producers3dTest, WhatIsMovedStaysUnderThePointer)
{
    struct Hook : ZenTheaterHook {
        explicit Hook(int& calls) : calls(calls) {}
        void contents() override { ++calls; }
        int& calls;
    };
    theater->setProducer(new ZenSelectProducer(scene));
    scene->currentCamera()->lookAt({0, 0, 5}, {0, 0, 0}, {0, 1, 0});
    scene->currentCamera()->perspective(40, 1, 1, 20);
    // The tile ends up 3 units from the eye, while the origin is 5 away. A drag measured at the
    // depth of the origin would carry the tile 5/3 as far, about 67 pixels instead of 40.
    Tile* const tile = addTile("red", 0.5f);
    tile->translate(0, 0, 2, 1);
    tile->setSelected(1);
    int calls = 0;
    theater->install(new Hook(calls));
    drag({{100, 100}, {140, 100}}); // in the middle, where a flat actor has handles that nobody can drag
    EXPECT_GT(calls, 0);            // scroll bars follow through these calls
    const Zen3dVolume box = tile->bbox3d(1);
    // The middle is projected back to the screen to see whether it arrived at the pointer. Its
    // depth is checked first, as projecting replaces the coordinates.
    Zen3dPoint middle = box.origin + box.size * 0.5f;
    EXPECT_NEAR(middle.z, 2, 1e-3f);
    scene->worldToScreen().apply(middle);
    EXPECT_NEAR(middle.x, 140, 1.5f);
}

// The handles of the axis that points at the viewer lie in the middle, too.
TEST_F(Producers3dTest, AnActorIsMovedByItsMiddleFromEachSide)
{
    theater->setProducer(new ZenSelectProducer(scene));
    // A drag by 40 pixels has to shift the box by 0.4 in some direction, depending on the side it
    // is seen from, so only the length is compared. An unchanged size shows that no handle was
    // taken instead.
    const auto isMoved = [&](ZenActor* actor) {
        theater->append(actor, 0);
        actor->setSelected(1);
        const Zen3dVolume before = actor->bbox3d(1);
        drag({{100, 100}, {140, 100}});
        const Zen3dVolume after = actor->bbox3d(1);
        EXPECT_NEAR((after.origin - before.origin).length(), 0.4f, 0.02f);
        EXPECT_LT((after.size - before.size).length(), 1e-3f);
        theater->remove(actor, 1);
    };
    for (const ZenPosition side : {ZenFront, ZenBack, ZenTop, ZenBottom, ZenLeft, ZenRight}) {
        SCOPED_TRACE(side);
        scene->currentCamera()->lookAt(side, 1);
        isMoved(new Zen3dColoredBox(director.get(), {{-0.3f, -0.3f, -0.3f}, {0.6f, 0.6f, 0.6f}}, nullptr));
    }
    scene->currentCamera()->lookAt(ZenFront, 1);
    // From the front, both ends of this line fall on one pixel, so its end points compete with the
    // move at the very place of the press.
    isMoved(new Zen3dLine(director.get(), {0, 0, -0.5f}, {0, 0, 0.5f}, nullptr));
}

TEST_F(Producers3dTest, AnActorIsTurnedAboutItsAxis)
{
    theater->setProducer(new ZenSelectProducer(scene));
    for (const unsigned long invariant : {0, 1}) {
        SCOPED_TRACE(invariant);
        Tile* const tile = addTile("red", 0.5f);
        tile->setInvariant(invariant);
        if (invariant)
            scene->currentCamera()->lookAt(ZenRight, 1); // this does not move an invariant actor
        tile->setSelected(1);
        tile->trackBallSelection(1);
        tile->setResizeable(invariant); // an actor need not be resizable to be turned
        unsigned int count = 0;
        Zen3dPoint handle = tile->draggerVertex3d(count, 1)[0]; // the handle that turns about Z
        // The handle is projected with the matrix of this tile rather than with that of the world,
        // since the camera has no effect on an invariant actor.
        scene->toScreen(tile).apply(handle);
        const Zen2dPoint start = handle.to2dPoint();
        drag({start, {start.x, start.y - 40}, {100, 170}});
        Zen3dVector scale, shear;
        double x = 0, y = 0, z = 0;
        Zen3dPoint translation;
        Zen4dPoint perspective;
        ASSERT_TRUE(tile->to3dWorld()->decompose(scale, shear, x, y, z, translation, perspective));
        // The direction of the turn is left open. What matters is that it is large and that hardly
        // anything of it goes to the other two axes.
        EXPECT_GT(std::abs(z), 20);
        EXPECT_NEAR(x, 0, 0.1);
        EXPECT_NEAR(y, 0, 0.1);
        theater->remove(tile, 1);
    }
}

// Both tiles can be turned, but only one is grabbed. The marks must survive a full redraw while
// the button is down, and must vanish however the turn ends.
TEST_F(Producers3dTest, CirclesAreMarkedWhileSomebodyTurnsAnActor)
{
    Tile *const tile = addTile("red", 0.5f), *const other = addTile("blue", 0.5f);
    other->translate(0.2f, 0.2f, 0, 1);
    for (Tile* each : {tile, other}) {
        each->setSelected(1);
        each->trackBallSelection(1);
    }
    unsigned int count = 0;
    Zen3dPoint handle = tile->draggerVertex3d(count, 1)[0];
    scene->toScreen(tile).apply(handle);
    const std::vector<test::Rgb> before = picture();
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"release", [&] { release(); }},
        {"another mode", [&] { theater->setProducer(new ZenSelectProducer(scene)); }},
        {"no mode", [&] { delete theater->getProducer(scene); }},
    };
    for (const auto& [what, end] : ends) {
        theater->setProducer(new ZenSelectProducer(scene));
        press(static_cast<int>(handle.x), static_cast<int>(handle.y));
        const std::vector<test::Rgb> marked = picture();
        EXPECT_FALSE(marked == before) << what;
        theater->drawAll(nullptr, 1);
        EXPECT_TRUE(picture() == marked) << what;
        end();
        EXPECT_TRUE(picture() == before) << what;
        // Two of the ends leave the button down. It is let go here, so that the next pass begins
        // with a real press.
        release();
    }
}

// For each handle the box is turned by 20 degrees in the model to find out where the handle would
// go. The box is then put back, and a drag between the two places must bring the handle nearer to
// that goal than it was.
TEST_F(Producers3dTest, AHandleThatTurnsAnActorFollowsThePointer)
{
    theater->setProducer(new ZenSelectProducer(scene));
    scene->currentCamera()->lookAt({1, 2, 3}, {0, 0, 0}, {0, 1, 0});
    auto* const box = new Zen3dColoredBox(director.get(), {{-0.3f, -0.3f, -0.3f}, {0.6f, 0.6f, 0.6f}}, nullptr);
    theater->append(box, 0);
    box->setSelected(1);
    box->trackBallSelection(1);
    const auto seen = [&](long handle) {
        unsigned int count = 0;
        Zen3dPoint place = box->draggerVertex3d(count, 1)[handle];
        scene->worldToScreen().apply(place);
        // The depth is dropped, so the lengths below are distances in pixels.
        return Zen3dPoint(place.x, place.y, 0);
    };
    int drags = 0;
    // Each number stands for a handle and a mirroring: i = 5 is handle 2 mirrored, and the last
    // one, 47, is handle 23 mirrored. A mirrored box turns the other way on the screen, which a
    // wrong sign in the mode would reveal.
    for (int i = 0; i < 48; ++i)
        for (const double angle : {-20, 20}) {
            const long handle = i / 2;
            const bool isMirrored = i % 2;
            SCOPED_TRACE(testing::Message() << handle << " by " << angle << (isMirrored ? ", mirrored" : ""));
            Zen3dMatrix base;
            base.scale(isMirrored ? -1 : 1, 1, 1, 0);
            // This also undoes the turn that the drag of the previous pass made.
            box->to3dWorld(&base);
            const Zen3dPoint from = seen(handle);
            const Zen3dDragger* const dragger =
                box->dragger3d(from.to2dPoint(), &scene->toScreen(box), &scene->fromScreen(box));
            ASSERT_TRUE(dragger);
            if (dragger->index != handle) // another handle lies at the same place
                continue;
            Zen3dMatrix turn;
            dragger->position == ZenAboutX   ? turn.rotateX(angle, 0)
            : dragger->position == ZenAboutY ? turn.rotateY(angle, 0)
                                             : turn.rotateZ(angle, 0);
            turn = base * turn;
            box->to3dWorld(&turn);
            const Zen3dPoint to = seen(handle);
            box->to3dWorld(&base);
            // A handle that moves towards or away from the viewer hardly changes its pixel, so
            // such a short drag would say little about the direction.
            if ((to - from).length() < 5)
                continue;
            drag({from.to2dPoint(), to.to2dPoint()});
            EXPECT_LT((to - seen(handle)).length(), (to - from).length());
            ++drags;
        }
    // Up to 96 combinations are tried and some are skipped. This keeps the test from passing with
    // next to none of them.
    EXPECT_GT(drags, 40);
}

TEST_F(Producers3dTest, PointsOfASelectedLineAreDraggedInsertedAndRemoved)
{
    theater->setProducer(new ZenSelectProducer(scene));
    theater->installAccelerators(0);
    Zen3dPolyline* const line = addLine();
    line->setSelected(1);
    drag({{100, 60}, {100, 20}});
    ASSERT_EQ(line->count(), 3u);
    expectNear(line->points()[1], {0, 0.8f, 0});
    // After the first drag the segment runs from pixel (40, 100) to (100, 20), so (70, 60) is
    // exactly its middle. The new point gets index 1 and follows the pointer to (50, 40), which is
    // (-0.5, 0.6).
    drag({{70, 60}, {50, 40}}, 2); // on the first segment of the line
    ASSERT_EQ(line->count(), 4u);
    expectNear(line->points()[1], {-0.5f, 0.6f, 0});

    const Zen3dPoint eye = scene->currentCamera()->position();
    drag({{50, 40}, {80, 40}}, 2); // on a point, this button turns the view
    EXPECT_EQ(line->count(), 4u);
    EXPECT_NE(scene->currentCamera()->position(), eye);
    // The drag before turned the view. Only with the default camera does pixel (50, 40) lie on the
    // inserted point again.
    scene->currentCamera()->defaultCamera();
    move(50, 40);
    type(XK_Delete);
    ASSERT_EQ(theater->cardinal(), 1u); // only the point was deleted, not the line
    EXPECT_EQ(line->count(), 3u);

    theater->setProducer(new ZenEditPolylineProducer(scene));
    // The press is one pixel from the first point at (40, 100). In this mode the button inserts a
    // point even there, so the first point keeps its place and the new one comes after it.
    drag({{41, 99}, {50, 40}}, 2); // beside a point, which stays
    ASSERT_EQ(line->count(), 4u);
    expectNear(line->points()[0], {-0.6f, 0, 0});
    expectNear(line->points()[1], {-0.5f, 0.6f, 0});
}

// The mode takes both clicks for its selection, but must still let the accelerator for the double
// click run, and just once for the pair.
TEST_F(Producers3dTest, DoubleClicksAreForTheKeysOfTheWorld)
{
    struct Open : ZenAccelerator {
        explicit Open(int& calls) : ZenAccelerator(ZenMultiClick, ZenButton1, 0), calls(calls) {}
        void input3d(ZenTheater*, ZenScene*, const ZenEvent&) override { ++calls; }
        int& calls;
    };
    director->setDoubleClickPeriod(10000);
    int calls = 0;
    theater->add(new Open(calls));
    theater->setProducer(new ZenSelectProducer(scene));
    addTile("red", 0.3f);
    click(100, 100);
    click(100, 100);
    EXPECT_EQ(calls, 1);
}

TEST_F(Producers3dTest, ATurningViewGoesOnAfterAGesture)
{
    auto* const select = new ZenSelectProducer(scene);
    theater->setProducer(select);
    drag({{100, 100}, {120, 100}}, 2);
    select->trackBall()->spin(1, director.get());
    // Lets the work procedures run and tells whether the camera moved by itself, without any
    // pointer input.
    const auto turns = [&] {
        const Zen3dPoint eye = scene->currentCamera()->position();
        ZenDispatchToWorkProcs();
        return scene->currentCamera()->position() != eye;
    };
    ASSERT_TRUE(turns());
    keyboard.press(XK_Shift_L);
    click(20, 20, 2);
    keyboard.release(XK_Shift_L);
    EXPECT_TRUE(turns());
    click(20, 20);
    EXPECT_TRUE(turns());
    press(20, 20);
    releaseWhileHidden();
    EXPECT_TRUE(turns());
}

// The pointer stays at one place throughout, so the ball must look the same until the button that
// began the drag is released. The other button may neither hide it nor end the drag.
TEST_F(Producers3dTest, ASecondButtonLeavesTheBallOfADragAlone)
{
    auto* const ball = new ZenTrackBallProducer(scene, nullptr);
    ball->liveUpdate = 0;
    theater->setProducer(ball);
    const std::vector<test::Rgb> before = picture();
    press(100, 100, 2);
    const std::vector<test::Rgb> shown = picture();
    EXPECT_NE(shown, before);
    press(100, 100, 3);
    release(3);
    EXPECT_EQ(picture(), shown);
    release(2);
    EXPECT_EQ(picture(), before);
}

TEST_F(Producers3dTest, AModeGoesFromOneSceneToTheNextAndToAWindow)
{
    auto* const select = new ZenSelectProducer(scene);
    theater->setProducer(select);
    theater->remove(select);
    // The mode is detached first, then gets the new scene, and only then is the old one deleted,
    // so it does not refer to a deleted scene at any time. The same order is kept below on the way
    // to the stage.
    ZenScene* const first = std::exchange(scene, openScene({0, 0, 50, 50}));
    select->setScene(scene);
    delete first;
    theater->setProducer(select);
    Tile* const tile = addTile("red", 0.5f);
    click(25, 25);
    EXPECT_TRUE(tile->isSelected());
    theater->remove(select);
    select->setScene(nullptr);
    select->setStage(stage);
    delete scene;
    stage->setProducer(select);
    TestActor* const box = addBox({100, 100, 40, 40});
    pointer.move(stage->drawable(), 120, 120);
    pointer.click();
    dispatch();
    EXPECT_TRUE(box->isSelected());
}

TEST_F(Producers3dTest, ATheaterForgetsADeletedMode)
{
    // This scene is created by hand and appended to the stage without being connected to a
    // theater, which is what the expected message is about.
    auto* const unconnected = new ZenScene(director.get(), {0, 0, 40, 40}, 1, nullptr);
    stage->append(unconnected, 0);
    auto* const early = new ZenSelectProducer(unconnected);
    theater->setProducer(early);
    EXPECT_EQ(messages(), "ZenProducer::theater : Producer scene isn't connected to theater.\n");
    delete early;
    EXPECT_FALSE(theater->getProducer(unconnected));

    auto* const select = new ZenSelectProducer(scene);
    theater->setProducer(select);
    const std::vector<test::Rgb> before = picture();
    press(20, 20);
    move(150, 150);
    EXPECT_NE(picture(), before); // the rubber band is visible
    // The button is still down and the band is visible, so the deletion itself has to clean up the
    // picture.
    delete select;
    EXPECT_EQ(picture(), before);
}

// Button 1 adds points, and the drag with button 2 adds the last one and finishes the line. The
// window is hidden and shown halfway, which must not lose the points so far. The ends (20, 20) and
// (140, 60) become (-0.8, 0.8) and (0.4, 0.4).
TEST_F(Producers3dTest, LinesAreDrawnPointByPoint)
{
    auto* const producer = new ZenMakeSplinePathProducer(scene);
    theater->setProducer(producer);
    const std::vector<test::Rgb> before = picture();
    drag({{20, 20}});
    move(60, 60);
    EXPECT_NE(picture(), before);
    drag({{60, 60}});
    ASSERT_TRUE(producer->line3d());
    hideAndShow();
    drag({{100, 20}});
    drag({{140, 60}}, 2);
    ASSERT_EQ(theater->cardinal(), 1u);
    unsigned int count = 0;
    const std::unique_ptr<ZenActor*[]> actors(theater->objects(count));
    const auto* const line = dynamic_cast<const Zen3dPolyline*>(actors[0]);
    ASSERT_TRUE(line);
    EXPECT_STREQ(line->className(), "Zen3dSplinePath");
    EXPECT_EQ(line->count(), 4u);
    expectNear(line->points()[0], {-0.8f, 0.8f, 0});
    expectNear(line->points()[3], {0.4f, 0.4f, 0});
}

// Nothing is compared here. The test passes if motion and releases that arrive after the actor or
// the scene has gone are handled without a crash.
TEST_F(Producers3dTest, AGestureSurvivesTheDeathOfItsActorAndScene)
{
    theater->setProducer(new ZenSelectProducer(scene));
    Tile* const tile = addTile("red", 0.3f);
    move(100, 100);
    pointer.press();
    dispatch();
    theater->remove(tile, 1);
    move(120, 100);
    pointer.release();
    dispatch();
    addTile("red", 0.3f);
    move(100, 100);
    pointer.press();
    dispatch();
    stage->remove(scene, 1);
    pointer.release();
    dispatch();
}

// During a turn, the actor has circles around it and the view shows boxes. So everything is drawn once more at the end,
// which calls the hooks.
TEST_F(Producers3dTest, HooksMayChangeAnythingWhenATurnEnds)
{
    struct Hook : ZenTheaterHook {
        explicit Hook(std::function<void()> action) : action(std::move(action)) {}
        void beforeDraw(const ZenScene*, const Zen2dRegion*) override { act(); }
        void producer(ZenProducer*, ZenProducer*) override { act(); }
        void act()
        {
            // The action is taken out before it runs, because it may draw or replace the mode and
            // so call this hook again. An empty action afterwards also proves that the hook was
            // reached.
            if (const auto now = std::exchange(action, nullptr))
                now();
        }
        std::function<void()> action;
    };
    ZenSelectProducer* select = nullptr;
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"a press after a lost release",
         [&] {
             ZenEvent press;
             press.type = ZenButtonDown;
             press.code = ZenButton1;
             // In the case where the mode goes, the hook deletes this producer while the call is
             // still running in it.
             select->input3d(press);
         }},
        {"another mode", [&] { theater->setProducer(new ZenMoveProducer(scene)); }},
        {"the view shows this world no longer", [&] { theater->disconnect(scene); }},
    };
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"the view goes", [&] { delete std::exchange(scene, nullptr); }},
        {"the mode goes", [&] { delete select; }},
        {"a third mode", [&] { scene->getTheater() ? theater->setProducer(new ZenSelectProducer(scene)) : void(); }},
    };
    for (const int button : {1, 3}) // button 1 turns the actor, and button 3 the view
        for (const auto& [change, action] : changes)
            for (const auto& [end, act] : ends) {
                SCOPED_TRACE(testing::Message() << button << ", " << end << ", " << change);
                // The lambdas above hold select by reference, so they act on the mode of the
                // current pass.
                theater->setProducer(select = new ZenSelectProducer(scene));
                select->trackBall()->fastInteraction = 1;
                Tile* const tile = addTile("red", 0.5f);
                tile->setSelected(1);
                tile->trackBallSelection(1);
                unsigned int count = 0;
                Zen3dPoint handle = tile->draggerVertex3d(count, 1)[0];
                scene->toScreen(tile).apply(handle);
                press(static_cast<int>(handle.x), static_cast<int>(handle.y), button);
                move(80, 130);
                auto* const hook = new Hook(action);
                theater->install(hook);
                act();
                EXPECT_FALSE(hook->action);
                release(button);
                // The scene may be gone already, which makes this a delete of null. The theater
                // and scene are then built anew, so that whatever the hook destroyed does not
                // affect the next case.
                delete std::exchange(scene, nullptr);
                theater = std::make_unique<ZenTheater>(director.get());
                scene = openScene({50, 0, 200, 200});
            }
}
