/*
 * Checks computeVerticeNormals() of series and face sets. Plain reference functions restate the
 * rules by brute force, and their results are compared with those of the library for random
 * strips, fans and faces and for many faces around one point. Smaller tests use shapes whose
 * normals are known, such as a cube, a roof and a tube, or check the index, the locks and the
 * messages. Strips, fans and meshes smooth over all faces at a place, while separate faces smooth
 * only up to a crease angle.
 */
#include "geometry3d/arrays.h"

#include <zen/face_set.h>
#include <zen/series.h>

#include <numbers>
#include <random>
#include <vector>

namespace {

using Normals = std::vector<Zen3dVector>;
using Numbers = std::vector<unsigned int>;

// Returns the normal of each vertex.
Normals normalsOf(const ZenVertexData& vertices)
{
    Normals normals;
    const unsigned int* const index = vertices.vertexNormalsIndex();
    // Without normals the loop does not run and the result is empty. Without an index vertex i
    // simply uses normal i.
    for (unsigned int i = 0; vertices.vertexNormals() && i < vertices.vertexCardinal(); ++i)
        normals.push_back(vertices.vertexNormals()[index ? index[i] : i]);
    return normals;
}

Zen3dVector unit(const Zen3dVector& v)
{
    const float length = v.length();
    // A zero vector stays as it is, because dividing by its length would give NaN. Such sums arise
    // when opposite normals cancel out.
    return length == 0 ? v : Zen3dVector(v.x / length, v.y / length, v.z / length);
}

bool isSame(const Zen4dPoint& a, const Zen4dPoint& b)
{
    // The tolerance applies to each coordinate, and w is compared without dividing by it. Being
    // the same is not transitive: with x at 0, 8e-7 and 1.6e-6 the neighbours match but the outer
    // two do not. The references therefore compare with the points themselves and do not build
    // groups.
    return std::fabs(a.x - b.x) < 1e-6 && std::fabs(a.y - b.y) < 1e-6 && std::fabs(a.z - b.z) < 1e-6 &&
           std::fabs(a.w - b.w) < 1e-6;
}

Zen4dPoint to4d(const Zen3dVector& v)
{
    return {v.x, v.y, v.z};
}

// Follows the rules without any optimisation: compares each corner with each point.
Normals smoothedPlainly(const ZenSeries& series)
{
    std::vector<Zen4dPoint> points;
    for (unsigned int i = 0; i < series.vertexPointsCardinal(); ++i)
        points.push_back(series.isRationalPoint() ? series.vertexPoints4d()[i] : series.vertexPoints()[i].to4dPoint());
    Normals sums(points.size()), normals;
    for (unsigned int face = 0; face < series.faceCardinal(); ++face)
        for (unsigned int corner = 0; corner < 3; ++corner) {
            Zen4dPoint place;
            series.subFaceVertex(place, face, corner);
            // All points at the place of the corner get the normal, not just the one that the
            // corner uses, so duplicates of a point are smoothed together. A face with two corners
            // at one place adds its normal twice.
            for (std::size_t i = 0; i < points.size(); ++i)
                if (isSame(points[i], place))
                    sums[i] = sums[i] + series.normals()->normals()[face];
        }
    // The sums belong to points, but the result needs one normal per vertex. point() gives the
    // number of the point that vertex i uses and returns false after the last vertex, which ends
    // the loop.
    for (unsigned int i = 0, point; series.point(i, point); ++i)
        normals.push_back(unit(sums[point]));
    return normals;
}

// The same for faces: compares each corner with all others, and each normal with all that exist.
Normals creasedPlainly(const Numbers& points, unsigned int cornersOfFace, const Zen3dVector* faceNormals, double angle)
{
    // A face counts when the cosine between the normals is at least this limit. For 60 degrees
    // that is 0.5, so faces at a right angle (0) stay apart; for 100 degrees it is about -0.17 and
    // they are joined.
    const auto limit = static_cast<float>(std::cos(angle * std::numbers::pi / 180));
    // Corners are numbered face by face, so with 4 corners per face corner 9 belongs to face 2.
    const auto normalOf = [&](std::size_t corner) { return faceNormals[corner / cornersOfFace]; };
    Normals table;
    // The first normal in the table that is close enough replaces the new one. The result thus
    // depends on the order of the corners, which must be the order that the library follows.
    const auto find = [&](const Zen3dVector& normal) {
        for (std::size_t i = 0; i < table.size(); ++i)
            if (isSame(to4d(table[i]), to4d(normal)))
                return table[i];
        table.push_back(normal);
        return normal;
    };
    Normals normals;
    for (std::size_t corner = 0; corner < points.size(); ++corner) {
        Zen3dVector sum;
        int count = 0;
        // Corners belong together when they use the same point number. Unlike in
        // smoothedPlainly(), two points at one place are not joined.
        for (std::size_t other = 0; other < points.size(); ++other)
            if (points[other] == points[corner] && limit <= normalOf(corner).dot(normalOf(other))) {
                sum = sum + normalOf(other);
                ++count;
            }
        // The count can be 0 because a corner may fail even against itself: a zero normal has the
        // product 0, and at 0 degrees rounding can push the product just below the limit of 1. The
        // corner then keeps the normal of its face.
        normals.push_back(find(count == 0 ? normalOf(corner) : unit(sum * (1 / static_cast<float>(count)))));
    }
    return normals;
}

// Makes many points at few places. Some points lie a little beside their place.
class Chance {
public:
    float coordinate()
    {
        constexpr float places[] = {0, 0.5f, -0.25f, 5e-6f, 300};
        // The offset is 0 to 4 steps of 4e-7, on both sides of the tolerance in isSame(): two
        // steps (8e-7) are still the same place, three (1.2e-6) are not. At 300 a float is too
        // coarse for such steps and the offset vanishes.
        return places[number(std::size(places))] + static_cast<float>(number(5)) * 4e-7f;
    }
    // One step of 7e-7 in w is within the tolerance, two are beyond it, so w alone can separate
    // points.
    Zen4dPoint point() { return {coordinate(), coordinate(), coordinate(), 1 + static_cast<float>(number(3)) * 7e-7f}; }
    unsigned int number(std::size_t end)
    {
        // Both bounds of the distribution are inclusive, hence the - 1; end must be at least 1.
        return std::uniform_int_distribution<unsigned int>(0, static_cast<unsigned int>(end) - 1)(m_engine);
    }

private:
    // The fixed seed repeats the same numbers in each run, so a failure can be reproduced.
    std::mt19937 m_engine{1};
};

TEST(VertexNormals, OfStripsAndFansAreThoseOfThePlainRules)
{
    Chance chance;
    for (const ZenSeriesType type : {TriStrip, RowsTriStrip, TriFan})
        for (const bool rational : {false, true})
            for (const bool indexed : {false, true}) {
                SCOPED_TRACE(testing::Message() << type << rational << indexed);
                constexpr unsigned int count = 300;
                std::vector<Zen3dPoint> points;
                std::vector<Zen4dPoint> points4d;
                Numbers index;
                for (unsigned int i = 0; i < count; ++i) {
                    points4d.push_back(chance.point());
                    // The plain points drop w, so points that differ only in w fall together in
                    // this variant.
                    points.emplace_back(points4d[i].x, points4d[i].y, points4d[i].z);
                    index.push_back(chance.number(count));
                }
                // The 10 must suit the 300 vertices: for RowsTriStrip, vertices that do not fill
                // whole strips are refused, as AreRefusedWithoutFaces shows.
                ZenSeries series(type, 10, 0);
                ZenShare* const share = rational ? shareOf(points4d) : shareOf(points);
                if (indexed) {
                    series.setIndexed(share, nullptr, nullptr, nullptr, nullptr);
                    series.setIndex(0, count, index.data(), nullptr, nullptr, nullptr, nullptr);
                } else {
                    series.setNonIndexed(share, nullptr, nullptr, nullptr, nullptr);
                }
                // The reference function reads the normals of the faces afterwards. If
                // computeVerticeNormals() had to compute them itself, it would not keep them.
                series.computeFacesNormals();
                series.computeVerticeNormals(0);
                EXPECT_EQ(normalsOf(series), smoothedPlainly(series));
            }
}

TEST(VertexNormals, OfFacesAreThoseOfThePlainRules)
{
    Chance chance;
    constexpr unsigned int faces = 150, corners = 4, pointCount = 60;
    std::vector<Zen3dPoint> points;
    // The coordinates allow only 4 x 4 x 2 = 32 places for 60 points, so some points must
    // coincide. The rules for faces still treat them as different points.
    for (unsigned int i = 0; i < pointCount; ++i)
        points.emplace_back(static_cast<float>(chance.number(4)), static_cast<float>(chance.number(4)),
                            static_cast<float>(chance.number(2)));
    Numbers index;
    for (unsigned int i = 0; i < faces * corners; ++i)
        index.push_back(chance.number(pointCount));
    for (const double angle : {0.0, 30.0, 60.0, 100.0, 180.0}) {
        SCOPED_TRACE(angle);
        ZenSeries series(Faces, corners, 0);
        series.setIndexed(shareOf(points), nullptr, nullptr, nullptr, nullptr);
        series.setIndex(0, faces * corners, index.data(), nullptr, nullptr, nullptr, nullptr);
        series.computeFacesNormals();
        series.computeVerticeNormals(angle);
        EXPECT_EQ(normalsOf(series), creasedPlainly(index, corners, series.normals()->normals(), angle));
    }
}

TEST(VertexNormals, OfManyFacesAroundAPointAreThoseOfThePlainRules)
{
    constexpr unsigned int faces = 300;
    // All the faces meet at point 0, which sits at the given height above a ring of radius 1. With
    // 2 folds the ring points alternate between 0 and depth; with 1 fold the ring is flat.
    const struct {
        const char* what;
        float height;
        unsigned int folds;
        float depth;
    } cases[] = {{"dome", 0.1f, 1, 0}, {"spire", 3, 1, 0}, {"pleats", 0.2f, 2, 0.02f}, {"flat", 0, 1, 0}};
    for (const auto& c : cases) {
        std::vector<Zen3dPoint> points = {{0, 0, c.height}};
        Numbers index;
        for (unsigned int i = 0; i < faces; ++i) {
            const double angle = 2 * std::numbers::pi * i / faces;
            points.emplace_back(static_cast<float>(std::cos(angle)), static_cast<float>(std::sin(angle)),
                                static_cast<float>(i % c.folds) * c.depth);
            // The remainder closes the ring: the last face, i = 299, uses the points 0, 300 and 1.
            index.insert(index.end(), {0, i + 1, (i + 1) % faces + 1});
        }
        // Opposite faces of the dome differ by about 11.4 degrees, so 12 just joins all of them.
        // Those of the spire differ by about 143 degrees, so there even 90 joins only a part.
        for (const double crease : {0.0, 12.0, 30.0, 90.0, 180.0}) {
            SCOPED_TRACE(testing::Message() << c.what << ' ' << crease);
            ZenSeries series(Faces, 3, 0);
            series.setIndexed(shareOf(points), nullptr, nullptr, nullptr, nullptr);
            series.setIndex(0, faces * 3, index.data(), nullptr, nullptr, nullptr, nullptr);
            series.computeFacesNormals();
            series.computeVerticeNormals(crease);
            EXPECT_EQ(normalsOf(series), creasedPlainly(index, 3, series.normals()->normals(), crease));
        }
    }
}

// Each side of the cube has two faces, which are counter-clockwise when seen from outside.
const std::vector<Zen3dPoint> kCube{{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0},
                                    {0, 0, 1}, {1, 0, 1}, {0, 1, 1}, {1, 1, 1}};
// Four point numbers per side, in the order z = 0, z = 1, y = 0, y = 1, x = 0, x = 1. Tests take a
// single side by its offset, so this order matters: &kSides[16] is the side x = 0.
const Numbers kSides{0, 2, 3, 1, 4, 5, 7, 6, 0, 1, 5, 4, 2, 6, 7, 3, 0, 4, 6, 2, 1, 3, 7, 5};

TEST(VertexNormals, KeepEdgesSharpThatAreSharperThanTheCrease)
{
    for (const double angle : {60.0, 100.0}) {
        ZenSeries cube(Faces, 4, 0);
        cube.setIndexed(shareOf(kCube), nullptr, nullptr, nullptr, nullptr);
        cube.setIndex(0, 24, kSides.data(), nullptr, nullptr, nullptr, nullptr);
        cube.computeVerticeNormals(angle);
        const Normals normals = normalsOf(cube);
        ASSERT_EQ(normals.size(), 24u);
        // Below 90 degrees each side keeps its own normal, which makes 6. Above it the three sides
        // at a corner share one, which makes 8.
        EXPECT_EQ(cube.vertexNormalsCardinal(), angle < 90 ? 6u : 8u);
        EXPECT_EQ(cube.normals(), nullptr); // the normals of the faces were only needed for this
        for (unsigned int i = 0; i < 24; ++i) {
            const Zen3dPoint corner = kCube[kSides[i]];
            // Maps 0 and 1 to -1 and 1, so out points from the centre through the corner with
            // length sqrt(3). The normal of a side gives the product 1 with it, the diagonal
            // normal of a corner gives sqrt(3).
            const Zen3dVector out = Zen3dVector(corner) * 2 - Zen3dVector(1, 1, 1);
            EXPECT_NEAR(normals[i].dot(out), angle < 90 ? 1 : std::sqrt(3.0), 1e-5) << i;
        }
    }
}

TEST(VertexNormals, TakeTheirPlaceAmongTheArrays)
{
    ZenSeries series(Faces, 3, 0);
    ZenShare* const points = shareOf<Zen3dPoint>({{0, 0, 0}, {1, 0, 0}, {0, 1, 0}}, 1);
    ZenShare* const colors = shareOf<ZenRGB>(3);
    series.setIndexed(points, colors, shareOf<Zen3dVector>(9), shareOf<ZenTextureUV>(3), nullptr);
    // Per vertex these are point, colour, normal and texture. The old normal numbers 7, 8 and 6
    // must give way to 0, 0, 0 in the third block, because the new array has a single normal,
    // while the other blocks stay as they are.
    series.setIndex(0, 3, 0U, 2U, 7U, 0U, 1U, 1U, 8U, 2U, 2U, 0U, 6U, 1U);
    series.computeVerticeNormals(60);
    EXPECT_EQ(Numbers(series.vertexIndex(), series.vertexIndex() + 12), (Numbers{0, 1, 2, 2, 1, 0, 0, 0, 0, 0, 2, 1}));
    EXPECT_EQ(series.vertexNormalsCardinal(), 1u);
    EXPECT_TRUE(series.vertexSharedNormals()->isReadOnly()); // the normals are as read-only as the points
    EXPECT_FALSE(series.vertexSharedIndex()->isReadOnly());
    EXPECT_EQ(series.vertexSharedColors(), colors);
    EXPECT_EQ(points->lockCount(), 1);
}

TEST(VertexNormals, OfAMeshAreTheMeanOfTheFacesAround)
{
    ZenSeries roof(QuadMesh, 1, 2);
    roof.setNonIndexed(shareOf<Zen3dPoint>({{0, 0, 0}, {1, 0, 1}, {2, 0, 0}, {0, 1, 0}, {1, 1, 1}, {2, 1, 0}}), nullptr,
                       nullptr, nullptr, nullptr);
    roof.computeFacesNormals();
    ZenShare* const faces = roof.normals();
    // The two slopes are 90 degrees apart, and yet the ridge gets their mean at an angle of 0: the
    // crease does not apply to a mesh.
    roof.computeVerticeNormals(0);
    const Normals normals = normalsOf(roof);
    ASSERT_EQ(normals.size(), 6u);
    for (const std::size_t row : {0, 3}) {
        EXPECT_THAT(normals[row], IsNear(-std::sqrt(0.5), 0, std::sqrt(0.5)));
        EXPECT_THAT(normals[row + 1], IsNear(0, 0, 1));
        EXPECT_THAT(normals[row + 2], IsNear(std::sqrt(0.5), 0, std::sqrt(0.5)));
    }
    // These normals existed before the call, so they must survive it, unlike those that it
    // computes only for its own use.
    EXPECT_EQ(roof.normals(), faces);
}

TEST(VertexNormals, OfAMeshThatClosesHaveNoSeam)
{
    constexpr unsigned int columns = 12;
    for (const float radius : {1.f, 1000.f}) {
        std::vector<Zen3dPoint> points;
        // Each row has 13 points for 12 columns, and the last lies where the first does. Unless
        // both ends are averaged together, the normals at the seam would be those of a single
        // face, 15 degrees off the radius.
        for (const float height : {0.f, 1.f})
            for (unsigned int i = 0; i <= columns; ++i) {
                const double angle = 2 * std::numbers::pi * i / columns;
                points.emplace_back(radius * static_cast<float>(std::cos(angle)),
                                    radius * static_cast<float>(std::sin(angle)), height);
            }
        ZenSeries tube(QuadMesh, 1, columns);
        tube.setNonIndexed(shareOf(points), nullptr, nullptr, nullptr, nullptr);
        tube.computeVerticeNormals(40);
        const Normals normals = normalsOf(tube);
        ASSERT_EQ(normals.size(), points.size());
        for (std::size_t i = 0; i < points.size(); ++i)
            EXPECT_THAT(normals[i], IsNear(points[i].x / radius, points[i].y / radius, 0)) << i;
    }
}

TEST(VertexNormals, AreRefusedWithoutFaces)
{
    constexpr const char* noFaces = "ZenSeries::computeVerticeNormals : Can't compute faces normals.\n";
    // Lines and a series without vertices end silently. A 2 x 2 mesh needs 3 x 3 = 9 vertices, so
    // 8 fail while the face normals are computed. When the 4 face normals are already given, that
    // step is skipped and a later check reports the error.
    const struct {
        const char* what;
        ZenSeriesType type;
        unsigned int a, b, vertices, faceNormals;
        std::string message;
    } cases[] = {
        {"lines", Faces, 2, 0, 6, 0, ""},
        {"no vertices", Faces, 3, 0, 0, 0, ""},
        {"too few", Faces, 3, 0, 2, 0, noFaces},
        {"large mesh", QuadMesh, 2, 2, 8, 0,
         std::string("ZenSeries::computeFacesNormals : 8 vertices are too few for 2 x 2 faces.\n") + noFaces},
        {"large mesh with normals", QuadMesh, 2, 2, 8, 4, "ZenSeries::computeVerticeNormals: Internal error. (1)\n"},
        {"strips and a rest", RowsTriStrip, 2, 0, 11, 0, "ZenSeries::computeVerticeNormals: Internal error. (1)\n"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        ZenSeries series(c.type, c.a, c.b);
        series.setNonIndexed(shareOf<Zen3dPoint>(c.vertices), nullptr, nullptr, nullptr, nullptr);
        if (c.faceNormals > 0)
            series.normals(shareOf<Zen3dVector>(c.faceNormals));
        EXPECT_EQ(printedBy([&] { series.computeVerticeNormals(60); }), c.message);
        EXPECT_EQ(series.vertexNormals(), nullptr);
        // Normals that the caller gave stay after a failure, but none computed on the way may be
        // left behind.
        EXPECT_EQ(series.normals() != nullptr, c.faceNormals > 0);
    }
}

TEST(VertexNormals, DoNotComeFromTheFacesThatASeriesHadBefore)
{
    ZenSeries series(Faces, 3, 0);
    series.setNonIndexed(shareOf<Zen3dPoint>({{0, 0, 0}, {1, 0, 0}, {0, 1, 0}}), nullptr, nullptr, nullptr, nullptr);
    series.computeFacesNormals();
    // Now there are two faces, wound the other way. The stored normal belongs to the old face and
    // must not be used: it is one instead of two and points to +Z instead of -Z.
    series.setNonIndexed(shareOf<Zen3dPoint>({{0, 0, 0}, {0, 1, 0}, {1, 0, 0}, {0, 0, 0}, {0, 1, 0}, {1, 0, 0}}),
                         nullptr, nullptr, nullptr, nullptr);
    series.computeVerticeNormals(60);
    EXPECT_EQ(normalsOf(series), Normals(6, {0, 0, -1}));
    // The series had normals of its faces before, so it is left with new ones for the two faces.
    EXPECT_EQ(series.normals()->cardinal(), 2u);
}

ZenFace* faceOf(ZenShare* points, const unsigned int* corners)
{
    auto* const face = new ZenFace;
    face->setIndexed(points, nullptr, nullptr, nullptr, nullptr);
    face->setIndex(0, 4, corners, nullptr, nullptr, nullptr, nullptr);
    return face;
}

TEST(VertexNormals, OfASetAreOneArrayForAllFaces)
{
    ZenFaceSet set(0);
    ZenSeries series(Faces, 4, 0);
    ZenShare* const points = shareOf(kCube);
    series.setIndexed(points, nullptr, nullptr, nullptr, nullptr);
    series.setIndex(0, 24, kSides.data(), nullptr, nullptr, nullptr, nullptr);
    // The faces use one point array, which is what lets the set smooth across them. Adding them in
    // the order of kSides makes the joined result comparable with that of the series.
    for (unsigned int side = 0; side < 6; ++side)
        set.add(faceOf(points, &kSides[side * 4]));
    EXPECT_EQ(printedBy([&] { set.computeVerticeNormals(100); }), "");
    series.computeVerticeNormals(100);
    Normals normals;
    for (const auto& face : set.faces()) {
        const Normals own = normalsOf(*face);
        normals.insert(normals.end(), own.begin(), own.end());
        EXPECT_EQ(face->vertexSharedNormals(), set.faces()[0]->vertexSharedNormals());
    }
    EXPECT_EQ(normals, normalsOf(series));
    // One lock per face: the set itself keeps none.
    EXPECT_EQ(set.faces()[0]->vertexSharedNormals()->lockCount(), 6);

    EXPECT_EQ(printedBy([&] { set.computeVerticeNormals(60); }), "ZenFaceSet::computeVerticeNormals : Vertice normals\n"
                                                                 "   are already computed (for at least one face).\n");
    // The message does not stop the call. 6 is the number of normals for 60 degrees, while 100
    // degrees gave 8, so the old normals have been replaced.
    EXPECT_EQ(set.faces()[0]->vertexNormalsCardinal(), 6u);
}

TEST(VertexNormals, OfASetOfAnyFacesStayWithTheirPoints)
{
    const std::vector<Zen3dPoint> below{{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}},
        front{{0, 0, 0}, {1, 0, 0}, {1, 0, 1}};
    const unsigned int corners[] = {0, 1, 2, 3};
    auto* const plain = new ZenFace;
    plain->setNonIndexed(shareOf(front), nullptr, nullptr, nullptr, nullptr);
    ZenFaceSet set(3, plain, faceOf(shareOf(below), corners), faceOf(shareOf(kCube), &kSides[16]));
    // At 180 degrees the crease separates nothing, and all three faces have a point at the origin.
    // Their normals still stay flat, because each face has its own point array and only corners
    // that use the same point are joined.
    set.computeVerticeNormals(180);
    EXPECT_EQ(normalsOf(*set.faces()[0]), Normals(3, {0, -1, 0}));
    EXPECT_EQ(normalsOf(*set.faces()[1]), Normals(4, {0, 0, -1}));
    EXPECT_EQ(normalsOf(*set.faces()[2]), Normals(4, {-1, 0, 0}));

    ZenFaceSet none(0);
    none.computeVerticeNormals(60);
    // This face has neither vertices nor a normal, which is reported. With a normal of its own it
    // still gets no vertex normals, as there are no vertices to carry them.
    auto* const flat = new ZenFace;
    none.add(flat);
    EXPECT_EQ(printedBy([&] { none.computeVerticeNormals(60); }),
              "ZenFaceSet::computeVerticeNormals: Internal error.\n");
    const Zen3dVector up(0, 0, 1);
    flat->normal(&up);
    none.computeVerticeNormals(60);
    EXPECT_EQ(flat->vertexNormals(), nullptr);
}

} // namespace
