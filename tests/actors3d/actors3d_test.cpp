/*
 * Checks 3D actors by what can be observed: pixels of the rendered scene, picking, bounding boxes,
 * saved text and reported messages. The fixture lights an actor, puts it into a theater and reads
 * single pixels; many tests then save the theater, empty it and read it back. The expected pixels
 * follow from the view: (100, 100) is the origin and one unit is 100 pixels, with y upwards, so
 * {0, 0.5, 0} appears at (100, 50). Other tests give actors damaged files, empty series, too few
 * colours or arrays that are too short, and check that the rest goes on working.
 */
#include "scene3d/world.h"

#include <zen/dragger.h>
#include <zen/line3d.h>
#include <zen/shape_set3d.h>
#include <zen/solids3d.h>
#include <zen/spline_path3d.h>
#include <zen/swept_surfaces.h>
#include <zen/table.h>
#include <zen/teapot3d.h>
#include <zen/walls3d.h>

#include <gmock/gmock.h>

#include <functional>
#include <sstream>

namespace {

using test::Rgb;

class Actor3dTest : public WorldTest {
protected:
    // A variant of the default makeup that differs in its foreground colour.
    ZenMakeUp* look(const char* colour)
    {
        return director->makeUpForeground(director->defaultMakeUp(), director->color(colour, 0));
    }

    // Returns the actor with its own type, so that a test can create and show it in one expression
    // and still call the methods of its class.
    template<class Actor>
    Actor* show(Actor* actor)
    {
        actor->lightOn(0);
        theater->append(actor, 0);
        return actor;
    }

    Rgb colourAt(int x, int y) { return colourIn(scene, x, y); }

    // The theater must not be empty, because the first element is read without looking at `count`.
    // The array is released here; the actor stays with the theater.
    ZenActor* only() const // the only actor in the theater
    {
        unsigned int count = 0;
        const std::unique_ptr<ZenActor*[]> actors(theater->objects(count));
        return actors[0];
    }

    // Writes the body alone, without the class name and number that ZenOStream::write() puts
    // before it, so two equal actors give equal text. Each call has a new stream, so shared data
    // is numbered from the beginning each time.
    std::string textOf(const ZenActor& actor)
    {
        std::ostringstream text;
        ZenOStream out(text);
        actor.write(out);
        return text.str();
    }

    static constexpr Rgb red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255};
};

// The share gets an array on the heap, since `points` ends with this call.
ZenPolygon* lineThrough(std::vector<Zen3dPoint> points)
{
    auto* const line = new ZenPolygon;
    auto* const array = new Zen3dPoint[points.size()];
    std::ranges::copy(points, array);
    line->setNonIndexed(new ZenShare(static_cast<unsigned int>(points.size()), array, 1, 1), nullptr, nullptr, nullptr,
                        nullptr);
    return line;
}

} // namespace

// Takes each kind of actor through the same steps: it is seen, picked, copied, saved and read
// back. The text of the body is the measure of equality, for the copy as well as for the actor
// from the file.
TEST_F(Actor3dTest, AllAreSeenPickedCopiedAndSaved)
{
    // The points lie on the horizontal line through the origin, so the lines made from them run
    // through the pixel (100, 100) that the loop looks at.
    Zen3dPoint points[] = {{-0.6f, 0, 0}, {-0.2f, 0, 0}, {0.2f, 0, 0}, {0.6f, 0, 0}};
    // Functions instead of finished actors, so that each actor is created when its turn comes.
    const std::function<Zen3dActor*()> makers[] = {
        [&] {
            return new Zen3dShape(director.get(), new ZenSphere({0, 0, 0}, 0.5f, 16), look("red"));
        },
        [&] {
            // A vertical line at x = 0.5, turned through 360 degrees, gives an open tube around
            // the y axis.
            auto* const surface =
                new ZenRevolution(lineThrough({{0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}}), 360, ZenRevolutionQuadMesh, 12);
            return new Zen3dShape(director.get(), surface, look("red"));
        },
        [&] {
            return new Zen3dColoredBox(director.get(), {{-0.5f, -0.5f, -0.5f}, {1, 1, 1}}, look("red"));
        },
        [&] {
            return new Zen3dCone(director.get(), {0, -0.5f, 0}, {0, 0.5f, 0}, 1, 0.5f, 12, look("red"));
        },
        [&] {
            return new Zen3dCylinder(director.get(), {0, -0.5f, 0}, {0, 0.5f, 0}, 1, 0.5f, 12, look("red"));
        },
        [&] {
            auto* const teapot = new Zen3dTeapot(director.get(), 3, 0, look("red"));
            // The teapot is about 3.15 high and starts at z = 0. The shift by -1.5 brings its
            // middle near the origin, and 0.3 * 3.15 leaves a height of about 0.95.
            teapot->translate(0, 0, -1.5f, 0);
            teapot->scale(0.3f, 0.3f, 0.3f, 1);
            return teapot;
        },
        [&] { return new Zen3dLine(director.get(), points[0], points[3], look("red")); },
        [&] { return new Zen3dPolyline(director.get(), 4, points, 1, look("red")); },
        [&] { return new Zen3dSplinePath(director.get(), 4, points, 1, look("red")); },
        [&] {
            auto* const set = new Zen3dShapeSet(director.get(), look("red"));
            set->addSeries(new ZenSphere({0, 0, 0}, 0.5f, 16), nullptr);
            return set;
        }};
    for (const auto& make : makers) {
        Zen3dActor* actor = show(make());
        const std::string name = actor->className();
        SCOPED_TRACE(name);
        EXPECT_NE(colourAt(100, 100), black);
        EXPECT_TRUE(actor->contains3d({100, 100}, scene));
        // This pixel lies at y = 0.8, well above a sphere of radius 0.5.
        EXPECT_FALSE(actor->contains3d({100, 20}, scene));

        const std::unique_ptr<ZenActor> copy(actor->copy());
        EXPECT_EQ(textOf(*copy), textOf(*actor));
        std::stringstream file;
        theater->save(file);
        theater->empty(1);
        EXPECT_EQ(colourAt(100, 100), black);
        EXPECT_TRUE(theater->read(file, -1));
        // Stops the test if the file did not give exactly one actor, since only() needs one.
        ASSERT_EQ(theater->cardinal(), 1u);
        const ZenActor* const back = only();
        EXPECT_EQ(back->className(), name);
        // Compared with the copy, because the actor itself has left the theater with empty(1).
        EXPECT_EQ(textOf(*back), textOf(*copy));
        EXPECT_NE(colourAt(100, 100), black);
        // The next actor needs an empty theater, or the count of 1 and the black pixel would no
        // longer hold.
        theater->empty(1);
    }
}

// Covers the colours of single sides, then materials, which take their place, and at last a box
// without a series.
TEST_F(Actor3dTest, ABoxShowsTheColoursOfItsSides)
{
    auto* const box = show(new Zen3dColoredBox(director.get(), {{-0.5f, -0.5f, -0.5f}, {1, 1, 1}}, nullptr));
    EXPECT_EQ(colourAt(100, 100), red);
    // Side 0 is the one that faces the viewer, so the pixel in the middle changes.
    box->color(0, {0, 0, 1});
    EXPECT_EQ(colourAt(100, 100), blue);
    EXPECT_EQ(box->color(5), ZenRGB(0, 1, 0));
    // Index 5 is the last valid one and must not be reported; 6 is, and gives black.
    EXPECT_EQ(messages(), "");
    EXPECT_EQ(box->color(6), ZenRGB(0, 0, 0));
    EXPECT_EQ(messages(), "Zen3dColoredBox::color : argument outbounds [0..5].\n");

    auto** const materials = new ZenColor*[6];
    std::fill_n(materials, 6, director->color("green", 0));
    // A change between beginDrawing() and flushDrawing() shows in the picture without another
    // call.
    box->beginDrawing(1);
    box->materials(materials);
    box->flushDrawing(1);
    EXPECT_EQ(colourAt(100, 100), green);
    // Without a series nothing is drawn and the box is empty, and materials have nothing to belong
    // to, which is reported.
    box->series(nullptr, nullptr, nullptr);
    EXPECT_EQ(colourAt(100, 100), black);
    EXPECT_EQ(box->bbox3d(1), Zen3dVolume());
    box->materials(nullptr);
    EXPECT_EQ(messages(), "Zen3dShape::materials : 'Series' not initialized.\n");
}

TEST_F(Actor3dTest, EndsAreSeenAndPickedOnlyWhileTheyAreShown)
{
    // After a quarter turn the viewer looks along the axis of the cylinder, so one of its ends
    // covers the middle. Without the ends the view goes through the tube, and neither colour nor
    // picking finds anything there.
    const auto fromAbove = [](Zen3dActor* actor) { actor->rotateX(90, 0); };
    auto* const cylinder =
        show(new Zen3dCylinder(director.get(), {0, -0.5f, 0}, {0, 0.5f, 0}, 1, 0.5f, 16, look("red")));
    fromAbove(cylinder);
    EXPECT_EQ(colourAt(100, 100), red);
    EXPECT_TRUE(cylinder->contains3d({100, 100}, scene));
    cylinder->showTopBottom(0);
    EXPECT_EQ(colourAt(100, 100), black);
    EXPECT_FALSE(cylinder->contains3d({100, 100}, scene));
    // The cone is checked at the same pixel, so the cylinder has to go first.
    theater->remove(cylinder, 1);

    auto* const cone = show(new Zen3dCone(director.get(), {0, -0.5f, 0}, {0, 0.5f, 0}, 1, 0.5f, 16, look("red")));
    cone->rotateX(-90, 0); // seen from below
    EXPECT_EQ(colourAt(100, 100), red);
    cone->showBase(0);
    EXPECT_EQ(colourAt(100, 100), black);
}

TEST_F(Actor3dTest, ARoomIsSeenFromInside)
{
    auto* const room = show(new Zen3dWalls(director.get(), 4, look("white")));
    EXPECT_EQ(room->bbox3d(1), Zen3dVolume({0, 0, 0}, {0.5f, 0.5f, 0.5f}));
    // Centres the room: its sides of 0.5 now reach from -0.25 to 0.25, which are the pixels 75 to
    // 125.
    room->translate(-0.25f, -0.25f, -0.25f, 0);
    EXPECT_EQ(colourAt(106, 106), (Rgb{255, 0, 255})); // the far side
    int lines = 0;                                     // the lines of the grid on that side
    // The range leaves out the edges of the room at 75 and 125. Four cells of 12.5 pixels have
    // inner lines at about 87, 100 and 112, which makes three. Row 106 lies between two lines, so
    // it crosses the upright ones only.
    for (int x = 78; x < 122; ++x)
        lines += colourAt(x, 106) == Rgb{255, 255, 255};
    EXPECT_EQ(lines, 3);
    std::stringstream file;
    theater->save(file);
    theater->empty(1);
    EXPECT_TRUE(theater->read(file, -1));
    EXPECT_EQ(colourAt(106, 106), black); // files do not hold the walls
}

// Normals reach beyond the faces, so a redraw that considered the cube alone would leave traces of
// them or cut them off.
TEST_F(Actor3dTest, TheNormalsOfAShapeMoveWithIt)
{
    scene->setForeground(director->color("green", 0));
    // From this direction none of the axes points straight at the viewer, so the normals of the
    // cube appear as lines and not as dots.
    scene->currentCamera()->lookAt({1, 2, 3}, {0, 0, 0}, {0, 1, 0});
    auto* const cube = new ZenCube({{-0.1f, -0.1f, -0.1f}, {0.2f, 0.2f, 0.2f}});
    cube->computeFacesNormals();
    auto* const shape = show(new Zen3dShape(director.get(), cube, look("red")));
    shape->setUserProperty(ZenGetKey("_ZenShowFaceNormal_", 1), shape);
    shape->takeAPicture();
    for (const float way : {0.6f, -0.3f}) {
        shape->translate(way, 0, 0, 1);
        const std::vector<Rgb> seen = picture();
        // Makes sure that normals are visible at all; without them the comparison below would
        // prove nothing.
        EXPECT_GT(std::count(seen.begin(), seen.end(), green), 60);
        // Draws everything anew. If the picture stays the same, the redraw after the move had
        // missed nothing.
        theater->drawAll(nullptr, 1);
        EXPECT_TRUE(picture() == seen);
    }
}

TEST_F(Actor3dTest, PointsOfASelectedLineCanBeDragged)
{
    Zen3dPoint points[] = {{-0.5f, 0, 0}, {0, 0.5f, 0}, {0.5f, 0, 0}};
    auto* const line = show(new Zen3dPolyline(director.get(), 3, points, 1, look("red")));
    const Zen3dMatrix &toScreen = scene->worldToScreen(), &fromScreen = scene->screenToWorld();
    // The mouse is exactly on the second point, but an actor that is not selected offers no
    // dragger.
    EXPECT_FALSE(line->dragger3d({100, 50}, &toScreen, &fromScreen));
    line->setSelected(1);
    const Zen3dDragger* const dragger = line->dragger3d({100, 50}, &toScreen, &fromScreen);
    ASSERT_TRUE(dragger);
    EXPECT_EQ(dragger->index, 1);
    EXPECT_EQ(dragger->vertex, points[1]);

    // The first call inserts at index 1, the second appends because of -1, and the point at index
    // 9 is ignored: 3 + 1 + 1 = 5 points.
    line->add({0, 0, 0}, 1);
    line->add({0, -0.5f, 0}, -1);
    line->setPoint(9, {});
    ASSERT_EQ(line->count(), 5u);
    EXPECT_EQ(line->points()[1], Zen3dPoint(0, 0, 0));
    EXPECT_EQ(line->bbox3d(0), Zen3dVolume({-0.5f, -0.5f, 0}, {1, 1, 0}));

    auto* const segment = show(new Zen3dLine(director.get(), points[0], points[2], look("red")));
    segment->setSelected(1);
    // The mouse is on the second end, so the first one must stay fixed.
    ASSERT_TRUE(segment->dragger3d({150, 100}, &toScreen, &fromScreen));
    EXPECT_EQ(segment->get3dLineDragger()->fixedEnd, points[0]);
    EXPECT_EQ(segment->get3dLineDragger()->position, ZenPosition(2));
}

TEST_F(Actor3dTest, ASplineRunsThroughItsPointsAndKnowsItsShape)
{
    Zen3dPoint straight[] = {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}};
    // Three points are too few for a spline, so the first query gives the default point. The
    // fourth point, added below, makes the curve.
    Zen3dSplinePath path(director.get(), 3, straight, 1, nullptr);
    EXPECT_EQ(path.splinePoint(0.5f), Zen3dPoint());
    path.add(straight[3], -1);
    // Four points make three spans, so the parameter 1/3 falls on the second point.
    EXPECT_NEAR((path.splinePoint(1 / 3.f) - straight[1]).length(), 0, 1e-5f);
    // position() goes by the length of the curve: a quarter of 3 is 0.75.
    EXPECT_NEAR((path.position(0.25f) - Zen3dPoint(0.75f, 0, 0)).length(), 0, 1e-4f);
    EXPECT_EQ(path.tangent(0.7f), Zen3dVector(1, 0, 0));
    EXPECT_EQ(path.curvature(0.7f), 0);
    EXPECT_EQ(path.position(1), straight[3]);

    // Half a circle of radius 2, turning left.
    std::vector<Zen3dPoint> arc;
    // 0.2618 is about 15 degrees, so 12 steps run from (0, -2) over (2, 0) at i = 6 to (0, 2).
    for (int i = 0; i <= 12; ++i)
        arc.emplace_back(2 * std::sin(float(i) * 0.2618f), -2 * std::cos(float(i) * 0.2618f), 0.f);
    path.setPoints(static_cast<unsigned int>(arc.size()), arc.data(), 0);
    // The size is 1 / radius = 1 / 2; a left turn has the minus sign.
    EXPECT_NEAR(path.curvature(0.5f), -0.5f, 0.01f);
    EXPECT_NEAR(path.torsion(0.5f), 0, 1e-3f);
    EXPECT_NEAR((path.position(0.5f) - Zen3dPoint(2, 0, 0)).length(), 0, 0.01f);
    EXPECT_GT(path.normal(0.5f).x, 0.99f); // points away from the centre
    EXPECT_GE(path.bbox3d(0).corner().x, 2);

    path.splinePoint(1.5f);
    // Reading the messages also clears them: the next check expects the second report alone.
    EXPECT_EQ(messages(), "Zen3dSplinePath::splinePoint : arguments must be in range [0,1]. (1.500000)\n");
    path.splinePoint(4, 0.5f);
    EXPECT_EQ(messages(), "Zen3dSplinePath::splinePoint : first argument must be in range [0,3]. (4)\n");
}

// Checks that equal steps of position() cover nearly equal ways, even on a curve with many sharp
// bends.
TEST_F(Actor3dTest, ALongSplineIsMeasuredEvenly)
{
    std::vector<Zen3dPoint> wave;
    for (int i = 0; i < 50; ++i)
        wave.emplace_back(float(i) / 3, 4 * std::sin(float(i)), 0.f);
    const Zen3dSplinePath path(director.get(), 50, wave.data(), 1, nullptr);
    constexpr int steps = 1000;
    float shortest = 1e9f, longest = 0;
    for (int i = 0; i < steps; ++i) {
        const float way = (path.position(float(i + 1) / steps) - path.position(float(i) / steps)).length();
        shortest = std::min(shortest, way);
        longest = std::max(longest, way);
    }
    // The length of about 125.56 in 1000 steps gives 0.1256 for each. A straight distance is never
    // longer than the curve between its ends, so the longest step has to come close to this value.
    EXPECT_NEAR(longest, 125.56f / steps, 1e-3f);
    EXPECT_GT(shortest, longest * 0.7f); // steps across a bend are shorter
}

TEST_F(Actor3dTest, ASetHasALookForEachSeries)
{
    auto* const set = show(new Zen3dShapeSet(director.get(), look("red")));
    auto* const left = new ZenCube({{-0.6f, -0.2f, 0}, {0.4f, 0.4f, 0.1f}});
    set->addSeries(left, nullptr);
    // Adding the same series again has no effect, which is why two are counted below and not
    // three.
    set->addSeries(left, nullptr);
    set->addSeries(new ZenCube({{0.2f, -0.2f, 0}, {0.4f, 0.4f, 0.1f}}), look("blue"));
    EXPECT_EQ(set->seriesCardinal(), 2u);
    // The left cube covers the pixels 40 to 80 and the right one 120 to 160; the checks look at
    // the middle of each. The left one has no look of its own and shows that of the set.
    EXPECT_EQ(colourAt(60, 100), red);
    EXPECT_EQ(colourAt(140, 100), blue);
    set->beginDrawing(1);
    set->setSeriesMakeUp(0, look("green"));
    set->flushDrawing(1);
    EXPECT_EQ(colourAt(60, 100), green);
    set->removeSeries(0);
    EXPECT_EQ(colourAt(60, 100), black);
    // The blue series has moved up to index 0. An index beyond the end gives the makeup of the
    // set.
    EXPECT_EQ(set->getSeriesMakeUp(0), look("blue"));
    EXPECT_EQ(set->getSeriesMakeUp(5), set->makeUp());
}

TEST_F(Actor3dTest, ATeapotNeedsAGrid)
{
    const Zen3dTeapot teapot(director.get(), 0, 1, nullptr);
    EXPECT_EQ(messages(), "Zen3dTeapot::Zen3dTeapot : Grid must be > 1. \n");
    // The grid of 0 is replaced by 7: with the 32 patches of the well-known teapot this gives 32 *
    // 7 = 224 rows of 7 faces.
    EXPECT_EQ(teapot.rows().size(), 224u);
    EXPECT_EQ(teapot.rows()[0]->faceCardinal(), 7u);
    EXPECT_NEAR(teapot.bbox3d(0).corner().z, 3.15f, 1e-4f);
    EXPECT_NEAR(teapot.bbox3d(0).origin.z, 0, 1e-4f);

    const Zen3dTeapot strips(director.get(), 7, 0, nullptr);
    const auto firstNormal = [](const Zen3dTeapot& pot) {
        pot.rows()[0]->computeFacesNormals();
        return pot.rows()[0]->normals()->normals()[0];
    };
    // Both ways of building the rows must have their faces turned to the same side, or the product
    // would be negative.
    EXPECT_GT(firstNormal(teapot).dot(firstNormal(strips)), 0.9f);

    theater->append(new Zen3dTeapot(director.get(), 11, 0, nullptr), 0);
    std::ostringstream file;
    theater->save(file);
    theater->empty(1);
    std::string damaged = file.str();
    // The grid of 11 differs from the substitute 7, so it can be found in the text. The line break
    // in the pattern makes sure that the number ends there; the replacement of 9 characters leaves
    // it in place.
    const std::size_t grid = damaged.find("uiData\t11\n");
    ASSERT_NE(grid, std::string::npos) << damaged;
    // The number of faces would overflow to 0 even in 64 bits.
    std::istringstream in(damaged.replace(grid, 9, "uiData\t2147483648"));
    theater->read(in, -1);
    EXPECT_EQ(messages(), "Zen3dTeapot::Zen3dTeapot : Grid must be > 1. \n");
}

namespace {

// A class of 3D actors can change its members in the same way as a class of 2D actors.
class Lamp : public Tile {
public:
    using Tile::Tile;
    // change() is all that a setter needs for the new value to appear, which AChangeIsSeenAtOnce
    // checks.
    void setPower(float power) { change(m_power, power); }
    void draw3d(const ZenScene* scene) const override
    {
        if (m_power > 0)
            Tile::draw3d(scene);
    }

private:
    float m_power = 0;
};

} // namespace

// The lamp is already in the theater when it gets its power, so the pixel turns red only if the
// setter itself causes a redraw.
TEST_F(Actor3dTest, AChangeIsSeenAtOnce)
{
    auto* const lamp = show(new Lamp(director.get(), "red"));
    EXPECT_EQ(colourAt(100, 100), black);
    lamp->setPower(1);
    EXPECT_EQ(colourAt(100, 100), red);
}

TEST_F(Actor3dTest, TooFewColoursForTheFacesAreIgnored)
{
    auto* const shape = show(new Zen3dCylinder(director.get(), {0, 0, -0.5f}, {0, 0, 0.5f}, 1, 0.5f, 32, look("red")));
    // A single blue colour for a cylinder with many faces: it must not be used for drawing, so the
    // actor stays red.
    shape->colors(new ZenShare(1, new ZenRGB[1]{{0, 0, 1}}, 0, 1));
    EXPECT_EQ(colourAt(100, 100), red);
    std::stringstream file;
    theater->save(file);
    theater->empty(1);
    EXPECT_TRUE(theater->read(file, -1));
    // The file holds the same short array, so reading reports it but still gives back the actor.
    EXPECT_EQ(messages(), "ZenVertexData: Read : Bad file definition.\n");
    EXPECT_EQ(colourAt(100, 100), red);
    theater->empty(1);

    // Six materials are enough for a cube, but not for the ends of the cylinder that was there before.
    auto* const solid = show(new Zen3dCylinder(director.get(), {0, 0, -0.5f}, {0, 0, 0.5f}, 1, 0.5f, 32, look("red")));
    auto** const materials = new ZenColor*[6];
    std::fill_n(materials, 6, director->color("green", 0));
    solid->series(new ZenCube({{-0.2f, -0.2f, 0}, {0.4f, 0.4f, 0.9f}}), nullptr, materials);
    // The front of the cube at z = 0.9 lies before the end of the cylinder at 0.5 and covers the
    // pixels 80 to 120. Pixel 135 is outside the cube and shows the end in the foreground colour.
    EXPECT_EQ(colourAt(100, 100), green);
    EXPECT_EQ(colourAt(135, 100), red);
}

// The series claim more than their arrays hold. There are no expectations, because the test passes
// when drawing ends without reading beyond the arrays.
TEST_F(Actor3dTest, ASeriesDrawsNoMoreThanItHas)
{
    const auto draw = [&](ZenSeries* series, unsigned int points) {
        series->setNonIndexed(new ZenShare(points, new Zen3dPoint[points], 0, 1), nullptr, nullptr, nullptr, nullptr);
        series->normals(new ZenShare(1, new Zen3dVector[1], 0, 1));
        Zen3dShape* const shape = show(new Zen3dShape(director.get(), series, look("red")));
        // Waits for the scene before the shape is removed, so that it has really been drawn.
        scene->wait();
        theater->remove(shape, 1);
    };
    // A mesh of 1 by 1000 quads needs 2 * 1001 = 2002 points, but there are 1001.
    draw(new ZenSeries(QuadMesh, 1, 1000), 1001);
    // 4294967295 is the largest 32-bit number, so adding 1 for the points of a row would wrap
    // around to 0.
    draw(new ZenSeries(QuadMesh, 4294967295, 4294967295), 4);
    draw(new ZenSeries(Faces, 3, 0), 9);
    // The first strip of 5 fits into the 7 points, the second one does not.
    draw(new ZenTriangleStripSet(new ZenShare(3, new unsigned int[3]{5, 100000, 100000}, 0, 1)), 7);
}

TEST_F(Actor3dTest, MaterialsMayBeGivenAgain)
{
    auto* const shape = show(new Zen3dShape(director.get(), new ZenCube({{-0.5f, -0.5f, 0}, {1, 1, 0.5f}}), nullptr));
    auto** const materials = new ZenColor*[6];
    std::fill_n(materials, 6, director->color(0.2f, 0.4f, 0.6f, 0)); // nothing else uses this colour
    shape->materials(materials);
    // The shape already holds this array. If it released the old one before taking the new one, it
    // would go on with freed memory; the same holds for the series in the next call.
    shape->materials(materials);
    shape->series(const_cast<ZenSeries*>(shape->series()), nullptr, materials);
    // 0.2, 0.4 and 0.6 of 255 are 51, 102 and 153.
    EXPECT_EQ(colourAt(100, 100), (Rgb{51, 102, 153}));
    shape->series(nullptr, nullptr, materials);
    EXPECT_EQ(shape->materials(), nullptr);
    EXPECT_EQ(messages(), "Zen3dShape::materials : 'Series' not initialized.\n");
}

TEST_F(Actor3dTest, ACopyOfASphereMayHaveOtherFaces)
{
    Zen3dShape sphere(director.get(), new ZenSphere({0, 0, 0}, 1, 10), nullptr);
    const unsigned int faces = sphere.series()->faceCardinal();
    auto** const materials = new ZenColor*[faces];
    std::fill_n(materials, faces, director->color("green", 0));
    sphere.materials(materials);
    // The setting is global and changes how the copy builds its faces. It is reset before the next
    // ASSERT, which could leave the test early and pass the setting on to others.
    ZenSphereUseTriangleStrips(1);
    const std::unique_ptr<Zen3dShape> copy(static_cast<Zen3dShape*>(sphere.copy()));
    ZenSphereUseTriangleStrips(0);
    // The copy has more faces than there are materials in the original, so taking over the array
    // by the new count would read beyond its end.
    ASSERT_GT(copy->series()->faceCardinal(), faces);
    EXPECT_EQ(copy->materials()[0], director->color("green", 0));
    EXPECT_THAT(textOf(*copy), testing::HasSubstr("green"));
}

TEST_F(Actor3dTest, EmptyActorsLeaveTheRestOfAFileReadable)
{
    auto** const materials = new ZenColor*[6];
    std::fill_n(materials, 6, director->color("green", 0));
    auto* const emptied = new Zen3dShape(director.get(), new ZenCube({{0, 0, 0}, {1, 1, 1}}), nullptr);
    emptied->materials(materials);
    // The materials stay behind without a series.
    emptied->series(nullptr, nullptr, materials);
    auto* const withoutPoints = new ZenSeries(Faces, 3, 0);
    // An array of length 0 still has an address that is not null, so this share has data but no
    // elements.
    withoutPoints->setNonIndexed(new ZenShare(0, new Zen3dPoint[0], 0, 1), nullptr, nullptr, nullptr, nullptr);
    Zen3dActor* const actors[] = {
        new Zen3dTriangleStripSet(director.get(), nullptr, nullptr), emptied,
        new Zen3dShape(director.get(), withoutPoints, nullptr),
        new Zen3dShape(director.get(), new ZenRevolution(nullptr, 360, ZenRevolutionQuads, 8), nullptr),
        new Zen3dShapeSet(director.get(), nullptr)};
    for (Zen3dActor* const actor : actors)
        theater->append(actor, 0);
    std::stringstream file;
    theater->save(file);
    theater->empty(1);
    theater->read(file, -1);
    const std::string reports = messages();
    // If a record could not be read to its end, the actors behind it would be missing from the
    // count. The reports are shown when that happens.
    EXPECT_EQ(theater->cardinal(), std::size(actors)) << reports;
}

TEST_F(Actor3dTest, DamagedRecordsEndAndCanBeSaved)
{
    auto* const box = new Zen3dShape(director.get(), new ZenCube({{0, 0, 0}, {1, 1, 1}}), nullptr);
    auto** const materials = new ZenColor*[6];
    std::fill_n(materials, 6, director->color("green", 0));
    box->materials(materials);
    auto* const set = new Zen3dShapeSet(director.get(), nullptr);
    set->addSeries(new ZenCube({{0, 0, 0}, {1, 1, 1}}), nullptr);
    theater->append(box, 0);
    theater->append(set, 0);
    std::ostringstream whole;
    theater->save(whole);
    theater->empty(1);
    std::string text = whole.str();
    const std::string colour = "colorName\t\"green\"";
    // Damages one material of the box. If the text were not found, replace() would throw and the
    // test would fail.
    text.replace(text.find(colour), colour.size(), "damaged");
    // The search starts at the record of the set, so that the number of its series is changed and
    // not one in the box. 4000000000 still fits into 32 bits without a sign, so it is read as a
    // valid but far too large count.
    const std::size_t count = text.find("uiData\t1", text.find("Zen3dShapeSet class"));
    ASSERT_NE(count, std::string::npos);
    text.replace(count, 8, "uiData\t4000000000");
    std::istringstream file(text);
    theater->read(file, -1);
    std::ostringstream again;
    // Saving again shows that the damaged actors were left in a state that can be written.
    theater->save(again);
    const std::string reports = messages();
    EXPECT_EQ(theater->cardinal(), 2u) << reports;
}

TEST_F(Actor3dTest, LinesFollowTheirPoints)
{
    Zen3dPoint points[] = {{-0.5f, 0, 0}, {0, 1, 0}, {0.2f, -1, 0}, {0.5f, 0, 0}};
    Zen3dSplinePath path(director.get(), 4, points, 1, nullptr);
    // Takes three of the four points: x runs from -0.5 to 0.2 and y from -1 to 1, hence the size
    // of 0.7 by 2.
    path.setPoints(3, points, 0);
    EXPECT_EQ(path.bbox3d(0), Zen3dVolume({-0.5f, -1, 0}, {0.7f, 2, 0}));

    // This array still belongs to the caller.
    Zen3dPoint own[] = {{-0.5f, 0, 0}, {0.5f, 0, 0}};
    auto* const line = show(new Zen3dPolyline(director.get(), 2, own, 0, look("red")));
    EXPECT_EQ(colourAt(100, 100), red);
    // The line does not learn of this change. A copy works out its box from the present points,
    // but the line itself needs computeBBox() before it appears at its new place.
    own[0].y = own[1].y = 0.5f;
    const std::unique_ptr<Zen3dPolyline> copy(static_cast<Zen3dPolyline*>(line->copy()));
    EXPECT_EQ(copy->bbox3d(0).origin.y, 0.5f);
    line->computeBBox();
    EXPECT_EQ(colourAt(100, 100), black);
    EXPECT_EQ(colourAt(100, 50), red);

    Zen3dLine turned(director.get(), own[0], {0, 0, 1}, nullptr);
    // Both arguments come from the line itself. If setLine() stored one end before it had taken
    // over the other, a reference could already see the new value, and both ends would be {0, 0,
    // 1}.
    turned.setLine(turned.to(), turned.from());
    EXPECT_EQ(turned.to(), own[0]);
}
