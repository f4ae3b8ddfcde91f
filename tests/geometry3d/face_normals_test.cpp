/*
 * Calls the normal and convexity functions of ZenVertexData with plain arrays, then lets series,
 * strip sets and face sets compute the normals of their own faces. Most of the tests fill the
 * outputs with a marker value before the call, so they see both what was computed and what was
 * left alone. Messages go to standard output, where printedBy collects them for comparison. The
 * tests share nothing but the constants and the two small helpers.
 */
#include "geometry3d/arrays.h"

#include <zen/face_set.h>
#include <zen/series.h>

#include <memory>
#include <vector>

namespace {

using Points = std::vector<Zen3dPoint>;
using Normals = std::vector<Zen3dVector>;

// kOld has a length other than 1, so no computed normal can equal it. A slot that still holds it
// after a call was not written.
const Zen3dVector kUp(0, 0, 1), kDown(0, 0, -1), kOld(7, 7, 7);

unsigned int sizeOf(const Points& points)
{
    return static_cast<unsigned int>(points.size());
}

// Copies the normals out of the share, so the result may be used after the series is gone. A
// series without normals gives an empty list.
Normals normalsOf(const ZenSeries& series)
{
    const ZenShare* const share = series.normals();
    return share ? Normals(share->normals(), share->normals() + share->cardinal()) : Normals();
}

TEST(FaceNormal, PointsToWhereTheVerticesRunCounterClockwise)
{
    // The concave case turns the other way at (0, 1, 0), yet its whole area is counted
    // counter-clockwise, so it faces up. In the small case the sides are about 0.0001 long and
    // their cross product is about 0.00000001, which must not pass for zero. Three points on a
    // line give 0 and a zero vector, while two points give 0 and leave the normal as it was.
    const struct {
        const char* what;
        Points points;
        unsigned long found;
        Zen3dVector normal;
    } cases[] = {
        {"square", {{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}}, 1, kUp},
        {"the other way round", {{0, 1, 0}, {1, 1, 0}, {1, 0, 0}, {0, 0, 0}}, 1, kDown},
        {"concave", {{0, 0, 0}, {4, 4, 0}, {0, 1, 0}, {-4, 4, 0}}, 1, kUp},
        {"leaning", {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}, 1, {0.57735f, 0.57735f, 0.57735f}},
        {"small", {{3, 0, 0}, {3.0001f, 0, 0}, {3.0001f, 0.0001f, 0}}, 1, kUp},
        {"on a line", {{1, 1, 1}, {2, 2, 2}, {4, 4, 4}}, 0, {0, 0, 0}},
        {"two", {{1, 1, 1}, {2, 2, 2}}, 0, kOld},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Zen3dVector normal = kOld;
        EXPECT_EQ(ZenVertexData::computeNormal(sizeOf(c.points), c.points.data(), nullptr, nullptr, normal), c.found);
        EXPECT_THAT(normal, IsNear(c.normal.x, c.normal.y, c.normal.z));
    }
}

TEST(FaceNormal, UsesRationalPointsAndTheIndex)
{
    // The index picks the points 0, 2 and 3 and skips (9, 9, 9). Divided by their weights, the
    // last two are (1, 0, 0) and (0, 1, 0), so the triangle faces up. The first has weight 0,
    // where a plain division would give no number.
    const Zen4dPoint points[] = {{0, 0, 0, 0}, {9, 9, 9, 1}, {2, 0, 0, 2}, {0, 4, 0, 4}};
    const unsigned int index[] = {0, 2, 3};
    Zen3dVector normal;
    EXPECT_TRUE(ZenVertexData::computeNormal(3, nullptr, points, index, normal));
    EXPECT_THAT(normal, IsNear(0, 0, 1));
}

TEST(FaceNormal, OfAllTrianglesOfAStripFacesOneSide)
{
    // The five points of the strip make three triangles. The second, (1, 0, 0), (0, 1, 0), (1, 1,
    // 0), runs clockwise as it stands, so its direction has to be turned for it to face up like
    // the first. The third uses (0, 1, 0) twice and has no area, which makes the whole call return
    // false.
    const Points strip{{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0}, {0, 1, 0}};
    const Points fan{{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {-1, 0, 0}};
    Normals normals(3, kOld);
    EXPECT_FALSE(ZenVertexData::computeTriangleNormals(5, strip.data(), nullptr, nullptr, 3, normals.data(), 0));
    EXPECT_EQ(normals, (Normals{kUp, kUp, {0, 0, 0}})); // a face without an area has no direction
    normals.assign(3, kOld);
    // The last argument selects a fan instead of a strip. Four points make two triangles around
    // the first point, so the third slot keeps its old value.
    EXPECT_TRUE(ZenVertexData::computeTriangleNormals(4, fan.data(), nullptr, nullptr, 3, normals.data(), 1));
    EXPECT_EQ(normals, (Normals{kUp, kUp, kOld}));
    EXPECT_EQ(printedBy([&] {
                  // There is room for one normal but the strip has three triangles: the call
                  // reports this, fills the one slot and still succeeds.
                  normals.assign(3, kOld);
                  EXPECT_TRUE(
                      ZenVertexData::computeTriangleNormals(5, strip.data(), nullptr, nullptr, 1, normals.data(), 0));
              }),
              "ZenVertexData::computeTriangleStripNormals : Bad number of normals.\n");
    EXPECT_EQ(normals, (Normals{kUp, kOld, kOld}));
    EXPECT_FALSE(ZenVertexData::computeTriangleNormals(2, strip.data(), nullptr, nullptr, 3, normals.data(), 0));
}

TEST(FaceNormal, OfAMeshGoesByTheDiagonals)
{
    // Two faces stand side by side, with three points in a row. The diagonals of the second are
    // (1, 1, 1) and (-1, 1, -1); their cross product is (-2, 0, 2), which gives the expected
    // normal once its length is made 1.
    const Points points{{0, 0, 0}, {1, 0, 0}, {2, 0, 1}, {0, 1, 0}, {1, 1, 0}, {2, 1, 1}};
    Normals normals(3, kOld);
    const auto compute = [&](unsigned int columns, unsigned int capacity) {
        return ZenVertexData::computeQuadrilateralMeshNormals(columns, 1, points.data(), nullptr, nullptr, capacity,
                                                              normals.data());
    };
    EXPECT_TRUE(compute(2, 3));
    EXPECT_EQ(normals[0], kUp);
    EXPECT_THAT(normals[1], IsNear(-std::sqrt(0.5), 0, std::sqrt(0.5)));
    EXPECT_EQ(normals[2], kOld);
    // Without columns there is no face to compute. Too little room, as in the next call, is only
    // reported and does not make the call fail.
    EXPECT_FALSE(compute(0, 3));
    EXPECT_EQ(printedBy([&] { EXPECT_TRUE(compute(2, 1)); }),
              "ZenVertexData::computeQuadrilateralMeshNormals : Bad number of normals.\n");
}

TEST(Convexity, DoesNotDependOnTheFirstVertex)
{
    // A point on a straight side makes no turn, so it must neither spoil a convex outline nor hide
    // the inward corner of the arrow. That corner is at (0, 1, 0), where the cross product of the
    // sides is -24, against +4 at (4, 4, 0).
    const struct {
        const char* what;
        Points points;
        unsigned long convex;
    } cases[] = {
        {"triangle", {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}}, 1},
        {"square", {{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}}, 1},
        {"square with a point on a side", {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {2, 2, 0}, {0, 2, 0}}, 1},
        {"arrow", {{0, 0, 0}, {4, 4, 0}, {0, 1, 0}, {-4, 4, 0}}, 0},
        {"arrow with a point on a side", {{0, 0, 0}, {2, 2, 0}, {4, 4, 0}, {0, 1, 0}, {-4, 4, 0}}, 0},
    };
    for (const auto& c : cases) {
        Points points = c.points;
        for (std::size_t first = 0; first < points.size(); ++first) {
            EXPECT_EQ(ZenVertexData::isConvex(sizeOf(points), points.data(), nullptr, nullptr), c.convex)
                << c.what << " from " << first;
            // Moves the first vertex to the end. The outline stays the same, and after as many
            // rounds as there are points each vertex has been the first.
            std::rotate(points.begin(), points.begin() + 1, points.end());
        }
    }
}

TEST(FaceNormals, OfASeriesAreOneForEachFace)
{
    // The mesh has 1 row of 2 faces and so needs 2 x 3 points. For the strips the first number is
    // how many there are: six points in two strips leave one triangle for each. For the faces it
    // is the number of vertices of each, and a face of two vertices still gets an entry, the zero
    // vector.
    const struct {
        const char* what;
        ZenSeriesType type;
        unsigned int a, b;
        Points points;
        Normals normals;
    } cases[] = {
        {"mesh", QuadMesh, 1, 2, {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {0, 1, 0}, {1, 1, 0}, {2, 1, 0}}, {kUp, kUp}},
        {"strip", TriStrip, 0, 0, {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}, {1, 1, 0}}, {kDown, kDown}},
        {"fan", TriFan, 0, 0, {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}, {0, -1, 0}}, {kDown, kDown}},
        {"strips", // the directions begin anew with each strip
         RowsTriStrip,
         2,
         0,
         {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 0}, {1, 0, 0}, {0, 1, 0}},
         {kUp, kUp}},
        {"faces", Faces, 3, 0, {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 0}, {0, 1, 0}, {1, 0, 0}}, {kUp, kDown}},
        {"lines", Faces, 2, 0, {{0, 0, 0}, {1, 0, 0}}, {{0, 0, 0}}},
    };
    for (const auto& c : cases)
        for (const bool indexed : {false, true}) {
            SCOPED_TRACE(c.what);
            ZenSeries series(c.type, c.a, c.b);
            if (indexed) { // the index reverses the order of the points
                Points points = c.points;
                std::ranges::reverse(points);
                // Entry i points to place n - 1 - i of the reversed list, which is the original
                // point i. With four points the index is 3, 2, 1, 0, and the expected normals are
                // the same as without an index.
                std::vector<unsigned int> index(points.size());
                for (unsigned int i = 0; i < index.size(); ++i)
                    index[i] = sizeOf(points) - 1 - i;
                series.setIndexed(shareOf(points), nullptr, nullptr, nullptr, nullptr);
                series.setIndex(0, sizeOf(points), index.data(), nullptr, nullptr, nullptr, nullptr);
            } else {
                series.setNonIndexed(shareOf(c.points), nullptr, nullptr, nullptr, nullptr);
            }
            series.computeFacesNormals();
            EXPECT_EQ(normalsOf(series), c.normals);
            // The share that the series makes for its computed normals is marked as read only.
            EXPECT_TRUE(series.normals()->isReadOnly());
        }
}

TEST(FaceNormals, OfStripsOfAnyLengthBeginAnewWithEach)
{
    const Points corner{{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0}, {0, 2, 0}};
    Points points = corner;
    // The second strip is the first without its last point. They have 5 and 4 points, so 3 and 2
    // triangles, five normals in all. As 3 is odd, a direction that went on alternating across the
    // border would turn the second strip face down.
    points.insert(points.end(), corner.begin(), corner.end() - 1);
    const auto compute = [&](ZenShare* lengths) {
        ZenTriangleStripSet strips(lengths);
        strips.setNonIndexed(shareOf(points), nullptr, nullptr, nullptr, nullptr);
        strips.computeFacesNormals();
        return normalsOf(strips);
    };
    EXPECT_EQ(compute(shareOf<unsigned int>({5, 4})), Normals(5, kUp));
    // Only four points are left for the second strip, so it ends with them and gives two normals
    // as before.
    EXPECT_EQ(compute(shareOf<unsigned int>({5, 4000000000})), Normals(5, kUp)); // this strip is longer than the points
}

TEST(FaceNormals, StayWhenThereIsNothingToComputeThemFrom)
{
    // The first series has no points at all, which is passed over in silence. The second needs 3 x
    // 3 = 9 points for its 2 x 2 faces and has 8, which is reported. Both must keep the normal
    // they are given below.
    ZenSeries none(Faces, 3, 0), small(QuadMesh, 2, 2);
    small.setNonIndexed(shareOf<Zen3dPoint>(8), nullptr, nullptr, nullptr, nullptr);
    for (ZenSeries* series : {&none, &small})
        series->normals(shareOf<Zen3dVector>({kUp}));
    EXPECT_EQ(printedBy([&] { none.computeFacesNormals(); }), "");
    EXPECT_EQ(printedBy([&] { small.computeFacesNormals(); }),
              "ZenSeries::computeFacesNormals : 8 vertices are too few for 2 x 2 faces.\n");
    for (const ZenSeries* series : {&none, &small})
        EXPECT_EQ(normalsOf(*series), Normals{kUp});
}

TEST(FaceNormals, OfASetAreThoseOfItsFaces)
{
    auto *const square = new ZenFace, *const line = new ZenFace;
    square->setNonIndexed(shareOf<Zen3dPoint>({{0, 0, 0}, {1, 0, 0}, {1, 1, 0}}), nullptr, nullptr, nullptr, nullptr);
    line->setNonIndexed(shareOf<Zen3dPoint>({{0, 0, 0}, {1, 0, 0}, {2, 0, 0}}), nullptr, nullptr, nullptr, nullptr);
    ZenFaceSet set(2, square, line);
    // Both faces start with a normal that points down, so a computed one can be told from one that
    // was kept.
    square->normal(&kDown);
    line->normal(&kDown);
    set.computeFacesNormals();
    EXPECT_EQ(*square->normal(), kUp);
    EXPECT_EQ(*line->normal(), kDown); // the line has no normal of its own
}

} // namespace
