/*
 * Checks polylines without any editing mode: the points they keep, the box around them, hits,
 * handles, drawing and saving. Most tests put a line on the stage, change it directly and compare
 * its points, its box or pixels of the window with fixed values. Others compare two ways to the
 * same result, such as a box grown point by point with one computed anew. A line on the stage
 * belongs to it, whereas a few lines here are local variables that no stage ever sees.
 */
#include <stage/picture.h>

#include <zen/dragger.h>
#include <zen/polyline.h>

#include <gmock/gmock.h>

#include <sstream>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

std::vector<Zen2dPoint> pointsOf(const Zen2dPolyline& line)
{
    return {line.points(), line.points() + line.count()};
}

class PolylineTest : public PictureTest {
protected:
    // The line copies the points, as the vector ends with this function. The pointer returned
    // stays usable until the stage removes the line with 1 or is emptied.
    Zen2dPolyline* add(std::vector<Zen2dPoint> points, unsigned long filled = 0)
    {
        auto* const line = new Zen2dPolyline(director.get(), static_cast<unsigned int>(points.size()), points.data(), 1,
                                             filled, nullptr);
        stage->append(line, 0);
        return line;
    }
};

TEST_F(PolylineTest, ItsBoxFollowsItsPoints)
{
    Zen2dPolyline* const line = add({{5, 7}, {25, 7}});
    // Both points have y = 7, yet the height is 1 instead of 0.
    EXPECT_EQ(line->bbox2d(nullptr), Zen2dRect(5, 7, 20, 1)) << "never flat";
    // The position is the index the new point will have: 0 puts it in front, 2 makes it the third.
    // Both -1 and an index beyond the end, such as 77, append it.
    line->add({30, 40}, -1);
    line->add({1, 1}, 0);
    line->add({9, 9}, 2);
    line->add({8, 8}, 77);
    EXPECT_THAT(pointsOf(*line), ElementsAre(Zen2dPoint(1, 1), Zen2dPoint(5, 7), Zen2dPoint(9, 9), Zen2dPoint(25, 7),
                                             Zen2dPoint(30, 40), Zen2dPoint(8, 8)));
    // The size is the difference of the outermost coordinates: x runs from 1 to 30 and y from 1 to
    // 40, which gives 29 by 39.
    EXPECT_EQ(line->bbox2d(nullptr), Zen2dRect(1, 1, 29, 39));
    // Point 4 is (30, 40), which alone held the box open to the right and below. Moving it inwards
    // must shrink the box to x = 25 and y = 20, so widening the old box would not do.
    line->setPoint(4, {20, 20});
    line->setPoint(6, {99, 99}); // the line has no such point
    EXPECT_EQ(line->bbox2d(nullptr), Zen2dRect(1, 1, 24, 19));
}

TEST_F(PolylineTest, ItsBoxIsAsTightWhenItGrowsPointByPoint)
{
    Zen2dPolyline* const line = add({{50, 50}});
    // The names tell where a point lies in the first round, beginning with the single point (50,
    // 50). Later rounds add the same points to the scaled line, where they stretch the box
    // differently.
    const std::pair<const char*, Zen2dPoint> next[] = {{"below", {50, 60}},
                                                       {"to the left", {40, 60}},
                                                       {"inside", {45, 55}},
                                                       {"above", {47, 31}},
                                                       {"to the right", {61, 40}}};
    for (const float zoom : {1.f, .7f, 1.3f}) {
        line->apply2d(Zen2dMatrix(zoom, zoom)); // the box of the line is rounded after this
        for (const auto& [where, point] : next) {
            SCOPED_TRACE(where);
            line->add(point, -1);
            // The grown box is copied before computeBBox() replaces it with one computed from the
            // points.
            const Zen2dRect box = line->bbox2d(nullptr);
            line->computeBBox();
            EXPECT_EQ(box, line->bbox2d(nullptr));
        }
    }
}

TEST_F(PolylineTest, ARectangleIsClosed)
{
    // An open line repeats its first corner as a fifth point to draw the last side; a filled one
    // needs four because its area closes itself.
    const Zen2dPolyline open(director.get(), {10, 20, 30, 40}, 0, nullptr),
        filled(director.get(), {10, 20, 30, 40}, 1, nullptr);
    EXPECT_THAT(pointsOf(open), ElementsAre(Zen2dPoint(10, 20), Zen2dPoint(40, 20), Zen2dPoint(40, 60),
                                            Zen2dPoint(10, 60), Zen2dPoint(10, 20)));
    EXPECT_EQ(filled.count(), 4u);
    EXPECT_EQ(filled.bbox2d(nullptr), Zen2dRect(10, 20, 30, 40));
}

TEST_F(PolylineTest, IsWholeWhereTheContentsFillTheWindow)
{
    auto* const line = new Zen2dPolyline(director.get(), {10, 20, 30, 40}, 0, nullptr);
    line->setForeground(director->color("red", 0));
    stage->append(line, 0);
    // A line seven pixels wide reaches beyond its points. Fitting by the points alone would cut
    // off its outer part at the borders of the window.
    for (const unsigned short width : {0, 7}) {
        line->setLineWidth(width);
        stage->fitTransformerToContents();
        // The middle of each side of the window, which is 300 by 200 pixels, has to show the line.
        for (const Zen2dPoint& edge : {Zen2dPoint(0, 100), {299, 100}, {150, 0}, {150, 199}})
            EXPECT_EQ(colourAt(edge.x, edge.y), red) << width << ": " << edge.x << ' ' << edge.y;
        // The first pixels within the line are white, so the line really ends at its width and
        // does not merely cover the border.
        EXPECT_EQ(colourAt(width + 1, 100), white);
    }
}

TEST_F(PolylineTest, IsWholeInAWindowThatFitsTheContents)
{
    auto* const line = new Zen2dPolyline(director.get(), {10, 20, 30, 40}, 0, nullptr);
    line->setForeground(director->color("red", 0));
    stage->append(line, 0);
    for (const unsigned short width : {0, 7}) {
        line->setLineWidth(width);
        stage->fitToContents();
        stage->drawAll(nullptr, 1);
        // The rectangle reaches to (40, 60), and pixels 0 to 40 make 41 columns. Half of the line
        // width comes on top: width 7 adds 7 / 2 = 3, hence 44 by 64. The next two checks look at
        // the last column and the last row.
        EXPECT_EQ(stage->bbox(), Zen2dRect(100, 100, 41 + width / 2, 61 + width / 2));
        EXPECT_EQ(colourAt(40 + width / 2, 40), red) << width;
        EXPECT_EQ(colourAt(25, 60 + width / 2), red) << width;
    }
}

TEST_F(PolylineTest, AnArrayStaysItsOwners)
{
    Zen2dPoint points[] = {{0, 0}, {10, 10}};
    // With 0 the line works on the caller's array, so setPoint writes through to it. The copy is
    // taken before the change and must have points of its own to keep (10, 10).
    Zen2dPolyline line(director.get(), 2, points, 0, 0, nullptr);
    const std::unique_ptr<ZenActor> copy(line.copy());
    line.setPoint(1, {20, 20});
    EXPECT_EQ(points[1], Zen2dPoint(20, 20));
    // The caller's array cannot grow, so the line has to move to another one. From here on its
    // changes no longer reach points.
    line.add({30, 30}, 0);
    line.setPoint(0, {5, 5});
    EXPECT_EQ(points[0], Zen2dPoint(0, 0));
    EXPECT_THAT(pointsOf(static_cast<const Zen2dPolyline&>(*copy)), ElementsAre(Zen2dPoint(0, 0), Zen2dPoint(10, 10)));
}

TEST_F(PolylineTest, IsHitOnItsLineOrInItsArea)
{
    const std::vector<Zen2dPoint> corners = {{10, 10}, {110, 10}, {110, 90}, {10, 90}};
    Zen2dPolyline *const open = add(corners), *const filled = add(corners, 1);
    // The open line ends at (10, 90), so its left side is missing and (10, 50) hits just the
    // filled one. Two pixels above the upper edge the open line is still hit, but the area of the
    // filled one is not. At (6, 6) a handle would be, if the line were selected.
    const struct {
        const char* what;
        Zen2dPoint point;
        bool hitsOpen, hitsFilled;
    } cases[] = {
        {"an edge", {60, 10}, true, true},
        {"near an edge", {60, 8}, true, false},
        {"inside", {60, 50}, false, true},
        {"the edge that closes it", {10, 50}, false, true},
        {"the corner of a handle", {6, 6}, false, false},
    };
    const Zen2dMatrix zoom(2, 0, 0, 2, 7, 7);
    for (const auto& c : cases) {
        EXPECT_EQ(open->contains2d(c.point, nullptr), c.hitsOpen) << c.what;
        EXPECT_EQ(filled->contains2d(c.point, nullptr), c.hitsFilled) << c.what;
        // A window position and the matrix that leads to it must give the same answer as the plain
        // point: (60, 50) is asked for again as (127, 107).
        Zen2dPoint zoomed = c.point;
        zoom.apply(zoomed);
        EXPECT_EQ(filled->contains2d(zoomed, &zoom), c.hitsFilled) << c.what << ", zoomed";
    }
}

TEST_F(PolylineTest, EachPointOfASelectedOneHasAHandle)
{
    Zen2dPolyline* const line = add({{10, 10}, {40, 10}, {45, 15}});
    const Zen2dMatrix zoom(2, 0, 0, 2, 0, 0);
    // The point (40, 10) is shown at (80, 20), but a line that is not selected has no handle
    // there.
    EXPECT_EQ(line->dragger2d({80, 20}, &zoom), nullptr);
    line->setSelected(1);
    // A handle reaches four pixels in each direction and does not grow with the zoom: (84, 16) is
    // on it, (75, 20) below is one pixel too far.
    const Zen2dDragger* const handle = line->dragger2d({84, 16}, &zoom);
    ASSERT_TRUE(handle);
    EXPECT_EQ(handle->index, 1);
    EXPECT_EQ(handle->vertex, Zen2dPoint(80, 20));
    EXPECT_EQ(handle->position, ZenCross);
    EXPECT_EQ(line->dragger2d({75, 20}, &zoom), nullptr);
    // Point (45, 10) is five pixels to the right of one point and five above another. It is
    // outside both handles, though within a box around them.
    EXPECT_EQ(stage->containsDragger({45, 10}, nullptr, 0, nullptr), nullptr) << "between two handles that meet";
    EXPECT_TRUE(line->contains2d({6, 14}, nullptr)) << "on a handle";
}

TEST_F(PolylineTest, IsRedrawnWithWhateverChangesIt)
{
    for (const unsigned long filled : {0ul, 1ul}) {
        Zen2dPolyline* const line = add({{100, 50}, {180, 60}, {100, 70}, {140, 120}}, filled);
        // The changes build on each other, and each has to redraw both the area the line leaves
        // and the one it enters. A wide line reaches beyond its points at a sharp corner, so the
        // box of the points is not enough. The last step starts from the empty line that the step
        // before it leaves.
        const std::pair<const char*, std::function<void()>> changes[] = {
            {"wide, with a sharp corner", [&] { line->setLineWidth(9); }},
            {"a point moved",
             [&] {
                 line->setPoint(1, {230, 61});
             }},
            {"selected", [&] { line->setSelected(1); }},
            {"another colour", [&] { line->setForeground(director->color("red", 0)); }},
            {"turned", [&] { line->apply2d(Zen2dMatrix(Zen2dPoint(150, 100), 40)); }},
            {"turned again", [&] { line->apply2d(Zen2dMatrix(Zen2dPoint(150, 100), 70)); }},
            {"smaller", [&] { line->apply2d(Zen2dMatrix(0.5f, 0.5f)); }},
            {"not selected", [&] { line->setSelected(0); }},
            {"without points", [&] { line->setPoints(0, nullptr, 0); }},
            {"with a point",
             [&] {
                 line->add({50, 50}, -1);
             }},
        };
        for (const auto& [what, change] : changes) {
            change();
            EXPECT_TRUE(looksFresh()) << what << filled;
        }
        stage->remove(line, 1);
    }
}

TEST_F(PolylineTest, IsSavedWithItsPoints)
{
    const auto saved = [this](std::vector<Zen2dPoint> points) {
        // The point (9, 9) is replaced at once, so it must not turn up in the text. The line is
        // gone again when the text is returned.
        Zen2dPolyline* const line = add({{9, 9}}, 1);
        line->setPoints(static_cast<unsigned int>(points.size()), points.data(), 0);
        std::ostringstream text;
        stage->save(text);
        stage->remove(line, 1);
        return text.str();
    };
    const std::vector<Zen2dPoint> points = {{1, 2}, {30, -40}, {5, 6}};
    const std::string whole = saved(points);
    std::string damaged = whole;
    // Raises the stored count from 3 to 4000000000 while the three points stay as they are.
    // Reading has to go by the points that are really there. The eight characters replaced are the
    // six letters, the tab and the digit; a change of the file format makes find() fail and
    // replace() throw.
    damaged.replace(damaged.find("uiData\t3"), 8, "uiData\t4000000000");
    const struct {
        const char* what;
        std::string text;
        std::vector<Zen2dPoint> points;
    } cases[] = {
        {"as it was", whole, points},
        {"a damaged count", damaged, points},
        {"no points", saved({}), {}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        std::istringstream in(c.text);
        stage->read(in, -1);
        unsigned int count;
        const std::unique_ptr<ZenActor*[]> actors(stage->objects(count));
        auto* const line = count ? dynamic_cast<Zen2dPolyline*>(actors[0]) : nullptr;
        ASSERT_TRUE(line);
        EXPECT_EQ(line->filled(), 1u);
        EXPECT_EQ(pointsOf(*line), c.points);
        // Selecting, drawing, hitting and saving have no results to compare. They show that a line
        // just read can be used, even one without points.
        line->setSelected(1);
        stage->drawAll(nullptr, 1);
        stage->contains({1, 2}, nullptr, 0, nullptr);
        std::ostringstream again;
        stage->save(again);
        stage->empty(1);
    }
}

} // namespace
