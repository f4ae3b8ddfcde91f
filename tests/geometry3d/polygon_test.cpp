/*
 * Checks ZenPolygon from its setters to its queries: which arrays it accepts, how it lays out
 * indices, what box it reports, and how its vertices are changed and copied. A polygon gets its
 * arrays through setNonIndexed or setIndexed, and an indexed one also needs setIndex before its
 * new points count. Arrays travel in ZenShare objects that the polygons lock, so one array can
 * serve several polygons. Refusals show in the returned value and, in several tests, in the exact
 * text caught by printedBy.
 */
#include "geometry3d/arrays.h"

#include <zen/polygon.h>

#include <memory>
#include <vector>

namespace {

// The share comes back without a lock of its own: once a polygon and its copy hold it, the lock
// count is 2. The corners go round a 2 by 1 rectangle in the plane z = 0.
ZenShare* square()
{
    return shareOf<Zen3dPoint>({{0, 0, 0}, {2, 0, 0}, {2, 1, 0}, {0, 1, 0}});
}

TEST(Polygon, RefusesSharesOfAnotherType)
{
    ZenPolygon polygon;
    const ZenUse<ZenShare> points = square(), colors = shareOf<ZenRGB>(4);
    // The one accepted call sets the state that the refused calls below must leave as it is: these
    // colours, and no index.
    ASSERT_TRUE(polygon.setNonIndexed(points, colors, nullptr, nullptr, nullptr));
    const struct {
        unsigned long (ZenPolygon::*set)(ZenShare*, ZenShare*, ZenShare*, ZenShare*, ZenShare*);
        ZenShare *points, *colors, *normals, *textures, *edges;
        // The texts are compared exactly, so the spaces before the colon matter. Missing points
        // give another message in setNonIndexed than in setIndexed.
        const char* message;
    } cases[] = {
        {&ZenPolygon::setNonIndexed, nullptr, colors, nullptr, nullptr, nullptr,
         "ZenPolygon::setNonIndexed : Bad arguments.\n"},
        {&ZenPolygon::setIndexed, nullptr, colors, nullptr, nullptr, nullptr,
         "ZenPolygon::setIndexed  : Bad shared points arguments.\n"},
        {&ZenPolygon::setNonIndexed, colors, colors, nullptr, nullptr, nullptr,
         "ZenPolygon::setNonIndexed  : Bad shared points arguments.\n"},
        {&ZenPolygon::setNonIndexed, points, points, nullptr, nullptr, nullptr,
         "ZenPolygon::setNonIndexed  : Bad shared colors arguments.\n"},
        {&ZenPolygon::setNonIndexed, points, nullptr, colors, nullptr, nullptr,
         "ZenPolygon::setNonIndexed  : Bad shared normals arguments.\n"},
        {&ZenPolygon::setIndexed, points, nullptr, nullptr, colors, nullptr,
         "ZenPolygon::setIndexed  : Bad shared textures arguments.\n"},
        {&ZenPolygon::setIndexed, points, nullptr, nullptr, nullptr, colors,
         "ZenPolygon::setIndexed  : Bad shared edges arguments.\n"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(
            printedBy([&] { EXPECT_FALSE((polygon.*c.set)(c.points, c.colors, c.normals, c.textures, c.edges)); }),
            c.message);
        // Several rows pass null or the points as colours, so this pointer would change if a
        // refused call stored its arguments before checking all of them. The setIndexed rows do
        // the same for isIndexed.
        EXPECT_EQ(polygon.vertexSharedColors(), colors);
        EXPECT_FALSE(polygon.isIndexed());
    }
}

TEST(Polygon, MeasuresItselfOnceItHasItsIndex)
{
    ZenPolygon polygon;
    polygon.setNonIndexed(square(), nullptr, nullptr, nullptr, nullptr);
    // New points without an index do not count yet, so the box is still that of the square. After
    // setIndex it spans (7, 7, 7) to (8, 9, 8), given as a corner and a size: (1, 2, 1).
    polygon.setIndexed(shareOf<Zen3dPoint>({{7, 7, 7}, {8, 9, 8}}), nullptr, nullptr, nullptr, nullptr);
    EXPECT_EQ(polygon.bbox3d(), Zen3dVolume({0, 0, 0}, {2, 1, 0}));
    EXPECT_TRUE(polygon.setIndex(0, 2, 1U, 0U));
    EXPECT_EQ(polygon.bbox3d(), Zen3dVolume({7, 7, 7}, {1, 2, 1}));
}

// The arguments run vertex by vertex, but the index array is stored kind by kind. With normals and
// textures, vertex 0 takes 0, 1, 2 and vertex 1 takes 3, 4, 5; the points are then stored as 0, 3,
// the normals as 1, 4 and the textures as 2, 5.
TEST(Polygon, TakesTheIndicesOfEachVertexTogether)
{
    const struct {
        const char* what;
        bool normals, textures, edges;
        std::vector<unsigned int> index; // the expected indices when the arguments are 0, 1, 2 and so on
    } cases[] = {
        {"normals and textures", true, true, false, {0, 3, 1, 4, 2, 5}},
        {"textures before edges, stored behind them", false, true, true, {0, 3, 2, 5, 1, 4}},
        {"edges", false, false, true, {0, 2, 1, 3}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        ZenPolygon polygon;
        // Eight elements in each array keep the indices 0 to 5 in range, so that only their order
        // is tested.
        polygon.setIndexed(shareOf<Zen3dPoint>(8), nullptr, c.normals ? shareOf<Zen3dVector>(8) : nullptr,
                           c.textures ? shareOf<ZenTextureUV>(8) : nullptr, c.edges ? shareOf<ZenEdge>(8) : nullptr);
        // With edges alone, two vertices use up four arguments and the last two are left unread.
        EXPECT_TRUE(polygon.setIndex(0, 2, 0U, 1U, 2U, 3U, 4U, 5U));
        EXPECT_EQ(std::vector<unsigned int>(polygon.vertexIndex(),
                                            polygon.vertexIndex() + polygon.vertexSharedIndex()->cardinal()),
                  c.index);
    }
}

TEST(Polygon, SaysWhenAnIndexIsOfNoUse)
{
    ZenPolygon polygon;
    const ZenUse<ZenShare> points = square(), index = shareOf<unsigned int>({0, 1});
    // The square has four points, so 9 is out of range. While the polygon is not indexed that does
    // not matter, as the missing index is reported first.
    const unsigned int elements[] = {0, 9};
    polygon.setNonIndexed(points, nullptr, nullptr, nullptr, nullptr);
    EXPECT_EQ(printedBy([&] {
                  EXPECT_FALSE(polygon.setIndex(index));
                  EXPECT_FALSE(polygon.setIndex(0, 2, elements, nullptr, nullptr, nullptr, nullptr));
                  EXPECT_FALSE(polygon.setIndex(0, 1, 0U));
              }),
              "ZenPolygon::setIndex : Not indexed.\nZenPolygon::setIndex : Not indexed.\n"
              "ZenPolygon::setIndex : Non indexed face.\n");
    // Now that an index is allowed, the refusals are about the arguments: a share of points is no
    // index, and element 9 exceeds the array.
    polygon.setIndexed(points, nullptr, nullptr, nullptr, nullptr);
    EXPECT_EQ(printedBy([&] {
                  EXPECT_FALSE(polygon.setIndex(points));
                  EXPECT_FALSE(polygon.setIndex(0, 2, elements, nullptr, nullptr, nullptr, nullptr));
              }),
              "ZenPolygon::setIndex : Bad index argument.\n"
              "ZenVertex::setIndex: Some point index exceed max. of array.\n");
}

// Face 0 has all the vertices and no other face exists. An empty polygon has 0 vertices even for
// face 0. A vertex number past the end is reported as nth and a wrong face as index, both with the
// result -1.
TEST(Polygon, IsOneFace)
{
    ZenPolygon polygon;
    EXPECT_EQ(polygon.subFaceVertexCardinal(0), 0u);
    polygon.setNonIndexed(square(), nullptr, nullptr, nullptr, nullptr);
    EXPECT_EQ(polygon.subFaceVertexCardinal(0), 4u);
    EXPECT_EQ(polygon.subFaceVertexCardinal(1), 0u);
    Zen3dPoint point;
    EXPECT_EQ(polygon.subFaceVertex(point, 0, 2), 2);
    EXPECT_EQ(point, Zen3dPoint(2, 1, 0));
    EXPECT_EQ(printedBy([&] {
                  EXPECT_EQ(polygon.subFaceVertex(point, 0, 4), -1);
                  EXPECT_EQ(polygon.subFaceVertex(point, 1, 0), -1);
              }),
              "ZenPolygon::subFaceVertex : Argument outbounds [nth].\n"
              "ZenPolygon::subFaceVertex : Argument outbounds [index].\n");
}

TEST(Polygon, ChangesAllThatAVertexUses)
{
    ZenPolygon polygon;
    // The arrays have different lengths, and vertex 1 uses the last element of each, so a mixed-up
    // index would reach a wrong element or none.
    polygon.setIndexed(square(), shareOf<ZenRGB>(1), shareOf<Zen3dVector>(2), shareOf<ZenTextureUV>(3),
                       shareOf<ZenEdge>(4));
    // The arrays are those of points, colours, normals, textures and edges.
    polygon.setIndex(0, 2, 0U, 0U, 0U, 0U, 0U, 3U, 0U, 1U, 2U, 3U);
    const ZenRGB red(1, 0, 0);
    const Zen3dVector up(0, 0, 1);
    const ZenTextureUV texture{0.5f, 1};
    const ZenEdge hidden{0};
    EXPECT_EQ(
        printedBy([&] { EXPECT_TRUE(polygon.changePoint(1, Zen4dPoint(-2, 8, 0, 2), &red, &up, &texture, &hidden)); }),
        "");
    EXPECT_EQ(polygon.vertexPoints()[3], Zen3dPoint(-1, 4, 0));
    EXPECT_EQ(polygon.vertexColors()[0], red);
    EXPECT_EQ(polygon.vertexNormals()[1], up);
    EXPECT_EQ(polygon.vertexTextures()[2], texture);
    EXPECT_EQ(polygon.vertexEdges()[3], hidden);
    // Only points 0 and 3 are indexed. The box therefore runs from (-1, 0, 0) to (0, 4, 0), and
    // the unused corners at x = 2 do not widen it.
    EXPECT_EQ(polygon.bbox3d(), Zen3dVolume({-1, 0, 0}, {1, 4, 0}));
}

TEST(Polygon, ChangesOnlyWhatMayBeChanged)
{
    ZenPolygon polygon;
    const ZenRGB red(1, 0, 0);
    EXPECT_FALSE(polygon.changePoint(0, Zen3dPoint(), nullptr, nullptr, nullptr, nullptr));
    // The colours are read-only here. changePoint passes over them and still succeeds, while
    // read-only points make the whole call fail, as the last check shows.
    polygon.setNonIndexed(shareOf<Zen4dPoint>(2), shareOf<ZenRGB>({{}, {}}, 1), nullptr, nullptr, nullptr);
    EXPECT_TRUE(polygon.changePoint(1, Zen3dPoint(1, 2, 3), &red, nullptr, nullptr, nullptr));
    // A three-dimensional point written to a 4d array gets 1 as its fourth coordinate.
    EXPECT_EQ(polygon.vertexPoints4d()[1], Zen4dPoint(1, 2, 3, 1));
    EXPECT_EQ(polygon.vertexColors()[1], ZenRGB());
    EXPECT_FALSE(polygon.changePoint(2, Zen3dPoint(), nullptr, nullptr, nullptr, nullptr));
    polygon.vertexSharedPoints()->setFlags(1, 1);
    EXPECT_FALSE(polygon.changePoint(0, Zen3dPoint(), nullptr, nullptr, nullptr, nullptr));
}

TEST(Polygon, CopiesAreAsLargeAndUseTheSameArrays)
{
    ZenPolygon polygon;
    polygon.setNonIndexed(square(), nullptr, nullptr, nullptr, nullptr);
    // The caller owns the new polygon. Its points are the same array and not a duplicate, so the
    // share has one lock from each of the two polygons.
    const std::unique_ptr<ZenPolygon> copy(polygon.copy());
    EXPECT_EQ(copy->bbox3d(), polygon.bbox3d());
    EXPECT_EQ(copy->vertexPoints(), polygon.vertexPoints());
    EXPECT_EQ(polygon.vertexSharedPoints()->lockCount(), 2);
}

} // namespace
