/*
 * Checks that what the user makes, moves, stretches or pastes ends up on the grid of the stage,
 * whether the view is zoomed, turned or mirrored. Gestures are made in window pixels, which seen()
 * works out from stage places, while places() reads the outcome in stage coordinates. One test
 * runs the gestures under several views and asks the grid to snap each resulting point, which must
 * not move it. The other compares the outline shown during a drag with where the actor lands.
 */
#include <stage/gestures.h>

#include <zen/decor.h>
#include <zen/grid.h>
#include <zen/link_image.h>
#include <zen/polyline.h>
#include <zen/polyline_producers.h>
#include <zen/role.h>
#include <zen/select_producers.h>

#include <X11/keysym.h>

#include <algorithm>

namespace {

using Points = std::vector<Zen2dPoint>;

class GridTest : public GestureTest {
protected:
    GridTest() { stage->setGrid(new ZenStageGrid(director->defaultMakeUp(), {}, 10, 10, 0, 1, 1, 1)); }

    Zen2dPoint seen(const Zen2dPoint& place) const // in the window
    {
        Zen2dPoint point = place;
        stage->transformer()->apply(point);
        return point;
    }
    // Ends 17 pixels right of the start and 31 below it, at a scale of 0.25 that is 68 and 124
    // stage units. The actors start on round places, so a drag that missed them would still pass
    // the grid check; hence something must have changed.
    void dragFrom(const Zen2dPoint& place)
    {
        const Points before = places();
        const Zen2dPoint start = seen(place);
        GestureTest::drag({start, {start.x + 9, start.y + 12}, {start.x + 17, start.y + 31}});
        EXPECT_NE(places(), before);
    }

    Zen2dPolyline* addLine(Points points)
    {
        auto* const line =
            new Zen2dPolyline(director.get(), static_cast<unsigned int>(points.size()), points.data(), 1, 0, nullptr);
        stage->append(line, 0);
        return line;
    }

    Points places() const // of everything but links, which follow their ends
    {
        Points all;
        unsigned int count;
        // Only the array is freed here, the actors stay with the stage.
        const std::unique_ptr<ZenActor*[]> actors(stage->objects(count));
        for (unsigned int i = 0; i < count; ++i) {
            const Zen2dRect box = actors[i]->bbox2d(nullptr);
            // A polyline gives its own points, since its box would say nothing of the inner ones.
            // Two opposite corners settle any other box.
            if (const auto* const line = dynamic_cast<Zen2dPolyline*>(actors[i]))
                all.insert(all.end(), line->points(), line->points() + line->count());
            else if (!stage->isLink(actors[i]))
                all.insert(all.end(), {box, {box.right(), box.bottom()}});
        }
        return all;
    }
};

// Far away, a pixel stands for several places, and most of them lie beside the grid.
TEST_F(GridTest, ThingsLandOnTheGridFromHoweverFarTheyAreSeen)
{
    const std::pair<const char*, Zen2dMatrix> views[] = {{"far away", {0.25f, 0, 0, 0.25f, 21, 30}},
                                                         {"not so far", {0.37f, 0, 0, 0.37f, 20, 30}},
                                                         {"turned", {0, -0.3f, 0.3f, 0, 200, 10}},
                                                         {"mirrored", {-0.3f, 0, 0, 0.3f, 200, 10}},
                                                         {"fitted to the window", {0.3f, 0, 0, 0.7f, 20, 10}}};
    // The box gets only a raw pointer to this role, so it is kept outside the loops and outlives
    // the boxes that use it.
    const auto outline = std::make_unique<ZenMoveRole>();
    outline->direct = 0;
    // Spans 100 to 240 across and 100 to 200 down, so (170, 150) is its middle and (240, 200) its
    // lower right corner.
    const auto addSelected = [&] {
        TestActor* const box = addBox({100, 100, 140, 100});
        box->setSelected(1);
        return box;
    };
    const std::pair<const char*, std::function<void()>> gestures[] = {
        {"moved with others",
         [&] {
             addBox({50, 30, 20, 20})->setSelected(1);
             addSelected();
             stage->setProducer(new ZenMoveProducer(stage));
             dragFrom({170, 150});
         }},
        {"moved by a role",
         [&] {
             addBox({100, 100, 140, 100})->setRole(ZenGetRole("Move"));
             dragFrom({170, 150});
         }},
        {"moved by an outline",
         [&] {
             addBox({100, 100, 140, 100})->setRole(outline.get());
             dragFrom({170, 150});
         }},
        {"stretched",
         [&] {
             addSelected();
             stage->setProducer(new ZenReshapeProducer(stage));
             dragFrom({240, 200});
         }},
        {"stretched by its border",
         [&] {
             auto* const decor = new ZenDecor(director.get(), {100, 100, 200, 100}, nullptr);
             decor->showDecoration(7);
             stage->append(decor, 0);
             dragFrom({300, 200});
         }},
        {"a square",
         [&] {
             // The pointer goes 17 across and 31 down, so without Shift the sides would differ by
             // about 14 pixels. Shift is still held at the release, which finishes the rectangle.
             stage->setProducer(new ZenMakePolylineRectangleProducer(stage, nullptr, 1));
             press(60, 70);
             hold(XK_Shift_L);
             drag(77, 101);
             release();
             letGo(XK_Shift_L);
             const Zen2dRect box = stage->contentsBBox(stage->transformer());
             EXPECT_NEAR(box.w, box.h, 4); // in the window, as far as the grid allows
         }},
        {"a line",
         [&] {
             stage->setProducer(new ZenMakePolylineProducer(stage, nullptr, 0));
             click(60, 70), click(83, 71), click(97, 99), click(120, 61, 2);
         }},
        {"a point of a line",
         [&] {
             addLine({{100, 100}, {240, 100}, {240, 200}})->setSelected(1);
             stage->setProducer(new ZenEditPolylineProducer(stage));
             dragFrom({240, 100});
         }},
        {"a new point of a line",
         [&] {
             addLine({{100, 100}, {240, 100}, {240, 200}})->setSelected(1);
             stage->setProducer(new ZenEditPolylineProducer(stage));
             const Zen2dPoint there = seen({173, 100});
             click(there.x, there.y, 2);
             EXPECT_EQ(places().size(), 4u);
         }},
        {"pasted",
         [&] {
             // Only the link is selected, yet its ends are copied with it: 3 actors become 6. The
             // arrow sticks out above and below the level lines, so the box around the three does
             // not begin at a point of a line, and it is those points that must meet the grid.
             ZenActor *const from = addLine({{100, 100}, {140, 100}}), *const to = addLine({{200, 100}, {240, 100}});
             auto* const link = new ZenLinkImage(director.get(), from, to, 1, 1, nullptr); // higher than its ends
             stage->append(link, 0);
             link->setSelected(1);
             stage->copy();
             stage->paste({61, 73}, 0);
             EXPECT_EQ(stage->cardinal(), 6u);
         }},
    };
    for (const auto& [how, view] : views)
        for (const auto& [what, gesture] : gestures) {
            SCOPED_TRACE(testing::Message() << what << ", " << how);
            stage->toStage(&view);
            gesture();
            const Points places = this->places();
            // With no places the loop below would pass without checking anything.
            EXPECT_FALSE(places.empty());
            for (const Zen2dPoint& place : places)
                EXPECT_EQ(place, stage->grid()->snap(place));
            stage->setProducer(nullptr);
            stage->empty(1);
        }
}

TEST_F(GridTest, AnOutlineShowsWhereTheActorsWillBe)
{
    auto* const mode = new ZenMoveProducer(stage);
    mode->direct = 0;
    stage->setProducer(mode);
    const Zen2dMatrix view(0.37f, 0, 0, 0.37f, 20, 30);
    stage->toStage(&view);
    // A step of one pixel is 1 / 0.37, about 2.7 stage units, so the distances call for different
    // roundings. Even the shortest, 40 pixels, brings the outline clear below the box, which is 37
    // pixels high.
    for (int way = 40; way < 60; ++way) {
        TestActor* const box = addBox({10, 20, 100, 100});
        press(30, 45);
        const auto before = picture();
        drag(30 + way, 45 + way);
        const auto after = picture();
        // The pixels are compared row by row, so the first that differs is the top left corner of
        // the outline. In rows of 300, index 23190 is column 90 of row 77.
        const auto corner = std::mismatch(before.begin(), before.end(), after.begin()).first - before.begin();
        release();
        EXPECT_EQ(Zen2dPoint(int(corner % 300), int(corner / 300)), Zen2dPoint(stage->bboxSelections(nullptr)));
        stage->remove(box, 1);
    }
}

} // namespace
