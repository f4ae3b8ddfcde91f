#include "geometry3d/records.h"

#include <zen/shapes.h>
#include <zen/swept_surfaces.h>

#include <gmock/gmock.h>

#include <limits>
#include <numbers>
#include <optional>

namespace {

ZenPolygon* lineThrough(std::vector<Zen3dPoint> points)
{
    auto* const line = new ZenPolygon;
    line->setNonIndexed(shareOf(points), nullptr, nullptr, nullptr, nullptr);
    return line;
}

// Returns the corners of a face, or nothing when the face has no area.
std::optional<Zen3dVector> frontOf(const ZenSeries& series, unsigned int face, Zen3dPoint& middle)
{
    std::vector<Zen3dPoint> corners(series.subFaceVertexCardinal(face));
    Zen3dVector sum;
    for (unsigned int i = 0; i < corners.size(); ++i) {
        EXPECT_NE(series.subFaceVertex(corners[i], face, i), -1);
        sum = sum + static_cast<Zen3dVector>(corners[i]);
    }
    middle = Zen3dPoint(sum * (1 / static_cast<float>(corners.size())));
    Zen3dVector normal;
    const auto count = static_cast<unsigned int>(corners.size());
    return ZenVertexData::computeNormal(count, corners.data(), nullptr, nullptr, normal) ? std::optional(normal)
                                                                                         : std::nullopt;
}

// All of these surfaces surround the Y axis or the origin.
void expectFrontsOutside(const ZenSeries& series, bool aroundAxis, bool isInsideOut = false)
{
    const Zen3dVector* const normals = series.normals() ? series.normals()->normals() : nullptr;
    for (unsigned int face = 0; face < series.faceCardinal(); ++face) {
        Zen3dPoint middle;
        const auto front = frontOf(series, face, middle);
        if (!front)
            continue;
        const Zen3dVector out(middle.x, aroundAxis ? 0 : middle.y, middle.z);
        EXPECT_EQ(front->dot(out) < 0, isInsideOut) << "face " << face;
        if (normals) {
            EXPECT_GT(front->dot(normals[face]), 0) << "face " << face;
        }
    }
}

TEST(Shapes, HaveTheirFrontsOutsideAndComeBackFromAFile)
{
    const struct {
        ZenShape* shape;
        unsigned int faces;
    } cases[] = {{new ZenSphere({0, 0, 0}, 2, 8, 1), 0},
                 {new ZenTorus(2, 0.5f, 8, 6, 1), 0},
                 {new ZenCylinder(1, 12), 12},
                 {new ZenCone(1, 12), 0},
                 {new ZenCube({{-1, -1, -1}, {2, 2, 2}}), 6}};
    for (const auto& [shape, faces] : cases) {
        SCOPED_TRACE(shape->className());
        const std::unique_ptr<ZenShape> owned(shape);
        EXPECT_GT(shape->faceCardinal(), 0u);
        if (faces) {
            EXPECT_EQ(shape->faceCardinal(), faces);
        }
        if (std::string(shape->className()) != "Torus")
            expectFrontsOutside(*shape, false);
        const auto back = readFrom<ZenSeries>(textOf(*shape));
        ASSERT_TRUE(back);
        EXPECT_EQ(textOf(*back), textOf(*shape));
        EXPECT_EQ(back->vertexSharedPoints(), shape->vertexSharedPoints()); // equal shapes share their arrays
        EXPECT_EQ(back->faceCardinal(), shape->faceCardinal());
        const std::unique_ptr<ZenSeries> copy(shape->copy());
        EXPECT_EQ(copy->vertexSharedPoints(), shape->vertexSharedPoints());
    }
}

TEST(Shapes, OnlyEqualReadOnlyShapesShareTheirArrays)
{
    const ZenSphere sphere({0, 0, 0}, 1, 8, 1), equal({0, 0, 0}, 1, 8, 1), larger({0, 0, 0}, 2, 8, 1),
        own({0, 0, 0}, 1, 8, 0);
    EXPECT_EQ(equal.vertexSharedPoints(), sphere.vertexSharedPoints());
    EXPECT_NE(larger.vertexSharedPoints(), sphere.vertexSharedPoints());
    EXPECT_NE(own.vertexSharedPoints(), sphere.vertexSharedPoints());
    EXPECT_FALSE(own.vertexSharedPoints()->isReadOnly());
    EXPECT_EQ(equal.bbox3d(), own.bbox3d());

    ZenSphere coloured({0, 0, 0}, 3, 8, 1);
    coloured.setNonIndexed(coloured.vertexSharedPoints(), shareOf<ZenRGB>(coloured.vertexCardinal()), nullptr, nullptr,
                           nullptr);
    EXPECT_FALSE(ZenSphere({0, 0, 0}, 3, 8, 1).vertexColors());
}

TEST(Shapes, ADamagedRecordGivesAShapeAllTheSame)
{
    std::string text = textOf(ZenTorus(2, 0.5f, 8, 6, 1));
    text.replace(text.find("rings"), 5, "sings");
    std::unique_ptr<ZenSeries> torus;
    EXPECT_THAT(printedBy([&] { torus = readFrom<ZenSeries>(text); }), testing::HasSubstr("Bad key (sings rings)"));
    ASSERT_TRUE(torus);
    EXPECT_GT(torus->faceCardinal(), 0u);

    text = textOf(ZenTorus(2, 0.5f, 8, 6, 1));
    text.replace(text.find("rings\t8"), 7, "rings\t4000000000");
    EXPECT_THAT(printedBy([&] { torus = readFrom<ZenSeries>(text); }), testing::HasSubstr("Too many faces"));
    ASSERT_TRUE(torus);
    EXPECT_LE(torus->faceCardinal(), 1u << 20);
}

TEST(Shapes, TheShapesOfAFileHaveALimitedNumberOfFaces)
{
    std::string text;
    for (const char* const radius : {"1", "2", "3", "4", "4"}) {
        std::string sphere = textOf(ZenSphere({0, 0, 0}, 9, 8, 1));
        sphere.replace(sphere.find("radius\t9") + 7, 1, radius);
        text += sphere.replace(sphere.find("resolution\t8") + 11, 1, *radius == '4' ? "200" : "700");
    }
    std::vector<std::unique_ptr<ZenSeries>> spheres;
    Reading reading(text);
    printedBy([&] {
        for (int i = 0; i < 5; ++i)
            spheres.push_back(reading.read<ZenSeries>());
    });
    EXPECT_GT(spheres[0]->faceCardinal(), 400000u);
    EXPECT_LT(spheres[1]->faceCardinal(), 20000u);
    EXPECT_EQ(spheres[4]->vertexSharedPoints(), spheres[3]->vertexSharedPoints());
}

TEST(Shapes, AChangedShapeSharesItsArraysWithItsCopiesOnly)
{
    const Zen3dVolume volume({1, 2, 3}, {4, 5, 6});
    ZenCube changed(volume);
    changed.computeVerticeNormals(180);
    const ZenCube other(volume), copy(changed);
    EXPECT_NE(other.vertexSharedNormals(), changed.vertexSharedNormals());
    EXPECT_EQ(copy.vertexSharedNormals(), changed.vertexSharedNormals());
    EXPECT_EQ(ZenCube(volume).vertexSharedNormals(), other.vertexSharedNormals());

    ZenSphere clay({0, 0, 0}, 1, 8, 0); // a sphere that may be deformed
    clay.computeVerticeNormals(40);
    const Zen3dPoint before = clay.vertexPoints()[0];
    ZenSphere deformed(clay);
    EXPECT_TRUE(std::equal(deformed.vertexNormals(), deformed.vertexNormals() + deformed.vertexNormalsCardinal(),
                           clay.vertexNormals()));
    ASSERT_TRUE(deformed.vertexSharedPoints()->pointsToBeChanged());
    deformed.vertexSharedPoints()->pointsToBeChanged()[0] = {9, 9, 9};
    EXPECT_EQ(clay.vertexPoints()[0], before);
}

TEST(Shapes, ComeBackAsFineAsTheyWere)
{
    const ZenTorus ring(2, 0.5f, 4000, 3), none(2, 0.5f, 0, 6);
    const ZenCylinder round(1, 2000);
    for (const ZenShape* const shape : std::initializer_list<const ZenShape*>{&ring, &none, &round})
        EXPECT_EQ(textOf(*readFrom<ZenSeries>(textOf(*shape))), textOf(*shape));
}

// Such points equal nothing, not even themselves, so the search for equal points must leave them out.
TEST(Shapes, InfiniteNumbersDoNotSlowThemDown)
{
    constexpr float nan = std::numeric_limits<float>::quiet_NaN(), far = std::numeric_limits<float>::infinity();
    const ZenRevolution lost(lineThrough(std::vector<Zen3dPoint>(500, {nan, far, 1})), 360, ZenRevolutionQuads, 500);
    EXPECT_EQ(lost.faceCardinal(), 499u * 500);
    ZenCone cone(nan, 100000);
    cone.computeVerticeNormals(60);
    EXPECT_EQ(cone.faceCardinal(), 200000u);
}

TEST(SweptSurfaces, ARevolutionHasItsFrontsOutsideInEachLayout)
{
    for (const ZenRevolutionType type :
         {ZenRevolutionQuadMesh, ZenRevolutionStrips, ZenRevolutionTriangles, ZenRevolutionQuads}) {
        SCOPED_TRACE(type);
        const ZenRevolution vase(lineThrough({{10, 20, 0}, {20, 10, 0}, {10, 0, 0}}), 360, type, 8);
        EXPECT_EQ(vase.faceCardinal(), type == ZenRevolutionQuadMesh || type == ZenRevolutionQuads ? 16u : 32u);
        EXPECT_EQ(vase.vertexPointsCardinal(), 24u); // the seam is closed, although the vase is large
        expectFrontsOutside(vase, true);
        const auto back = readFrom<ZenSeries>(textOf(vase));
        ASSERT_TRUE(back);
        EXPECT_EQ(textOf(*back), textOf(vase));
        EXPECT_EQ(back->faceCardinal(), vase.faceCardinal());

        std::string text = textOf(vase);
        // Changes the direction in which the corners go round.
        text.replace(text.find("ulData\t1", text.find("ulData") + 1), 8, "ulData\t0");
        expectFrontsOutside(*readFrom<ZenSeries>(text), true, true);
    }
}

TEST(SweptSurfaces, AnExtrusionHasItsFrontsOutsideInEachLayout)
{
    for (const ZenExtrusionType type :
         {ZenExtrusionQuadMesh, ZenExtrusionStrips, ZenExtrusionTriangles, ZenExtrusionQuads}) {
        SCOPED_TRACE(type);
        // A square tube along Y.
        const ZenExtrusion tube(lineThrough({{1, 1, 0}, {-1, 1, 0}, {-1, -1, 0}, {1, -1, 0}, {1, 1, 0}}), {0, 0, 0},
                                {0, 3, 0}, type);
        EXPECT_EQ(tube.faceCardinal(), type == ZenExtrusionQuadMesh || type == ZenExtrusionQuads ? 4u : 8u);
        EXPECT_EQ(tube.vertexPointsCardinal(), 8u);
        expectFrontsOutside(tube, true);
        const auto back = readFrom<ZenSeries>(textOf(tube));
        ASSERT_TRUE(back);
        EXPECT_EQ(textOf(*back), textOf(tube));
    }
}

TEST(SweptSurfaces, ACornerOfThePathIsAMitre)
{
    for (const float m : {1.f, 0.001f}) { // in metres and in millimetres
        const ZenExtrusion bent(lineThrough({{m, 0, 0}, {-m, 0, 0}}),
                                lineThrough({{0, 0, 0}, {0, 0, 4 * m}, {4 * m, 0, 4 * m}}), ZenExtrusionQuads);
        std::vector<Zen3dPoint> points(bent.vertexPoints(), bent.vertexPoints() + bent.vertexPointsCardinal());
        EXPECT_EQ(points.size(), 6u);
        const auto has = [&](const Zen3dPoint& wanted) {
            return std::ranges::any_of(points, [&](const Zen3dPoint& p) { return (p - wanted).length() < 1e-4f * m; });
        };
        EXPECT_TRUE(has({m, 0, 3 * m}));
        EXPECT_TRUE(has({-m, 0, 5 * m}));
    }
}

// Returns the points of the profile at each point of the path.
std::vector<std::vector<Zen3dPoint>> sectionsOf(const std::vector<Zen3dPoint>& profile,
                                                const std::vector<Zen3dPoint>& path)
{
    const ZenExtrusion surface(lineThrough(profile), lineThrough(path), ZenExtrusionQuadMesh);
    std::vector<std::vector<Zen3dPoint>> sections(path.size());
    for (unsigned int i = 0; i < surface.vertexCardinal(); ++i)
        surface.point(i, sections[i / profile.size()].emplace_back());
    return sections;
}

std::vector<Zen3dPoint> circle(float climb)
{
    std::vector<Zen3dPoint> path;
    for (int i = 0; i <= 48; ++i) {
        const float angle = static_cast<float>(i) * std::numbers::pi_v<float> / 12;
        path.emplace_back(3 * std::cos(angle), climb * static_cast<float>(i), 3 * std::sin(angle));
    }
    return path;
}

TEST(SweptSurfaces, AWallStandsAllAlongItsWayOverTheGround)
{
    const struct {
        const char* way;
        std::vector<Zen3dPoint> path;
    } cases[] = {{"rectangle", {{0, 0, 0}, {4, 0, 0}, {4, 0, 3}, {0, 0, 3}, {0, 0, 0}}},
                 {"begins to the left", {{4, 0, 0}, {0, 0, 0}, {0, 0, 3}}},
                 {"narrow", {{0, 0, 0}, {9, 0, 1}, {0, 0, 2}}},
                 {"points that come twice", {{0, 0, 0}, {4, 0, 0}, {4, 0, 0}, {4, 0, 3}, {4, 0, 3}, {0, 0, 3}}},
                 {"points that come twice, but for rounding", {{0, 0, 0}, {4, 0, 0}, {4, 1.5e-6f, 0}, {4, 0, 3}}},
                 {"there and back", {{0, 0, 0}, {4, 0, 0}, {1, 0, 0}, {1, 0, 3}}},
                 {"over hills", {{0, 0, 0}, {3, 1, 0}, {6, 0, 0}, {7, 1, 3}, {3, 0, 4}, {0, 1, 4}}},
                 {"over a hill along Z", {{0, 0, 0}, {0, 1, 2}, {1, 1, 4}, {1, 0, 8}}},
                 {"straight along Z", {{0, 0, 0}, {0, 0, 4}}},
                 {"along Z, then up stairs", {{0, 0, 0}, {0, 0, 3}, {0, 2, 6}}},
                 {"two flights of stairs", {{0, 0, 0}, {3, 2, 0}, {3, 4, 3}}},
                 {"on level ground, then up stairs", {{0, 0, 3}, {0, 0, 0}, {3, 1, 0}}},
                 {"circle", circle(0)},
                 {"spiral stairs", circle(0.3f)}};
    for (const auto& c : cases) {
        const auto sections = sectionsOf({{0, 1, 0}, {0, 0, 0}}, c.path);
        for (std::size_t i = 0; i < sections.size(); ++i) {
            EXPECT_LT((sections[i][1] - c.path[i]).length(), 1e-4f) << c.way << ' ' << i;
            EXPECT_GT(sections[i][0].y - c.path[i].y, 0.8f) << c.way << ' ' << i;
        }
    }
}

TEST(SweptSurfaces, ABridgeStandsWithZAsTheHeight)
{
    const struct {
        const char* way;
        std::vector<Zen3dPoint> path;
    } cases[] = {{"to the left", {{6, 0, 0}, {4, 0, 1}, {2, 0, 1}, {0, 0, 0}}},
                 {"steep arch", {{0, 0, 0}, {-1, 1, 4}, {-3, 3, 4}, {-4, 4, 0}}},
                 {"with a curve", {{0, 0, 0}, {-3, 0, 1}, {-6, 2, 1}, {-6, 6, 0}}},
                 {"slide", {{0, 0, 3}, {0, 2, 3}, {1, 4, 0}, {1, 6, 0}}},
                 {"stairs that bend a little", {{0, 0, 0}, {2, 6, 3}, {4, 11, 6}}},
                 {"stairs that become steeper", {{0, 0, 0}, {4, 1, 3}, {10, 3, 8}}},
                 {"wall on level ground, then up stairs", {{0, 0, 0}, {0, 3, 0}, {3, 3, 1}}}};
    for (const auto& c : cases) {
        const auto sections = sectionsOf({{0, 1, 0}, {0, 0, 0}}, c.path);
        for (std::size_t i = 1; i < sections.size(); ++i) { // the profile's Y axis points to the left of the path
            const Zen3dVector way = c.path[i] - c.path[i - 1], left(-way.y, way.x, 0);
            EXPECT_NEAR((sections[i][0] - c.path[i]).dot(left) / left.length(), 1, 0.01) << c.way << ' ' << i;
        }
    }
}

TEST(SweptSurfaces, ATrimLiesTheSameWhereverItsRoofStands)
{
    const struct {
        const char* what;
        std::vector<Zen3dPoint> path;
    } cases[] = {{"steep roof", {{0, 0, 0}, {6, 0, 0}, {6, 2, 3}, {6, 4, 0}, {0, 4, 0}, {0, 2, 3}, {0, 0, 0}}},
                 {"gable", {{0, 0, 0}, {0, 2, 3}, {0, 4, 0}}},
                 {"skylight", {{0, 0, 0}, {2, 0, 0}, {2, 2, 2}, {0, 2, 2}, {0, 0, 0}}},
                 {"wall with stairs", {{0, 0, 0}, {3, 0, 0}, {3, 3, 2}, {0, 3, 2}}}};
    for (const auto& c : cases) {
        const auto there = sectionsOf({{0, 0.1f, 0}, {0.1f, 0, 0}}, c.path);
        EXPECT_NEAR(there[0][0].z, 0, 1e-5f) << c.what; // the profile's Y axis is level
        for (const float size : {0.01f, 1.f, 100.f})
            for (int degrees = 0; degrees < 360; degrees += 15) {
                const float angle = static_cast<float>(degrees) * std::numbers::pi_v<float> / 180, x = std::cos(angle),
                            y = std::sin(angle);
                const auto moved = [&](const Zen3dPoint& p) {
                    return Zen3dPoint(size * (p.x * x - p.y * y + 17), size * (p.x * y + p.y * x - 9),
                                      size * (p.z + 5));
                };
                std::vector<Zen3dPoint> path;
                for (const Zen3dPoint& p : c.path)
                    path.push_back(moved(p));
                const auto here = sectionsOf({{0, 0.1f * size, 0}, {0.1f * size, 0, 0}}, path);
                for (std::size_t i = 0; i < path.size(); ++i)
                    for (std::size_t j = 0; j < 2; ++j)
                        EXPECT_LT((here[i][j] - moved(there[i][j])).length(), 0.001f * size)
                            << c.what << ' ' << size << ' ' << degrees << ' ' << i;
            }
    }
}

TEST(SweptSurfaces, AnArchStandsUprightHoweverFinelyItIsDrawn)
{
    const struct {
        bool isY;      // the height
        float heading; // in degrees from X
    } cases[] = {{false, 25}, {false, 45}, {false, 65}, {true, 65}, {true, 85}};
    for (const auto& [isY, heading] : cases)
        for (const int segments : {12, 100, 1000}) {
            SCOPED_TRACE(testing::Message() << isY << ' ' << heading << ' ' << segments);
            const float turn = heading * std::numbers::pi_v<float> / 180;
            std::vector<Zen3dPoint> path;
            for (int i = 0; i <= segments; ++i) {
                const float angle = static_cast<float>(i) * std::numbers::pi_v<float> / static_cast<float>(segments),
                            x = -std::cos(angle) * std::cos(turn), other = -std::cos(angle) * std::sin(turn);
                path.push_back(isY ? Zen3dPoint(x, std::sin(angle), other) : Zen3dPoint(x, other, std::sin(angle)));
            }
            const auto sections = sectionsOf({{0, 0, 0}, isY ? Zen3dPoint(1, 0, 0) : Zen3dPoint(0, 1, 0)}, path);
            for (std::size_t i = 0; i < path.size(); ++i) {
                const Zen3dVector side = sections[i][1] - path[i];
                EXPECT_NEAR(isY ? side.y : side.z, 0, 0.01) << i;
            }
        }
}

TEST(SweptSurfaces, AStraightLineTurnsTheProfileToTheSideThatItLeansTo)
{
    const std::vector<Zen3dPoint> path = {{0, 0, 0}, {0, 0.002f, 4}}; // a post that is 2 millimetres out of plumb
    const auto sections = sectionsOf({{0, 1, 0}, {0, 0, 0}}, path);
    EXPECT_LT((sections[0][0] - Zen3dPoint(-1, 0, 0)).length(), 1e-4f);
}

TEST(SweptSurfaces, APointOnAStraightLineIsNoCorner)
{
    const std::vector<Zen3dPoint> profile = {{1, 0, 0}, {0, 1, 0}}, path = {{0, 0, 0}, {0, 1, 1}, {0, 5, 5}};
    const auto sections = sectionsOf(profile, path);
    for (std::size_t i = 0; i < profile.size(); ++i)
        EXPECT_LT((sections[1][i] - sections[0][i] - Zen3dVector(path[1])).length(), 1e-4f) << i;
}

TEST(SweptSurfaces, SpiralStairsStandHoweverSteepTheyAre)
{
    for (const int corners : {4, 6, 24})
        for (const float climb : {0.3f, 0.7f, 1.f, 2.f}) { // for each unit of the way over the ground
            SCOPED_TRACE(testing::Message() << corners << ' ' << climb);
            const float turn = 2 * std::numbers::pi_v<float> / static_cast<float>(corners);
            std::vector<Zen3dPoint> aboutY, aboutZ;
            for (int i = 0; i <= 2 * corners; ++i) {
                const float angle = static_cast<float>(i) * turn + 0.4f, x = std::cos(angle), other = std::sin(angle),
                            height = 2 * std::sin(turn / 2) * static_cast<float>(i) * climb;
                aboutY.emplace_back(x, height, other);
                aboutZ.emplace_back(x, other, height);
            }
            // The steps are level: at the ends, no mitre moves the points.
            EXPECT_NEAR(sectionsOf({{0, 0, 0}, {1, 0, 0}}, aboutY).back()[1].y, aboutY.back().y, 1e-4f);
            EXPECT_NEAR(sectionsOf({{0, 0, 0}, {0, 1, 0}}, aboutZ).back()[1].z, aboutZ.back().z, 1e-4f);
        }
}

TEST(SweptSurfaces, ArchesPostsAndValleysHaveTheSameSideAllAlong)
{
    const struct {
        const char* what;
        bool isY; // the height
        std::vector<Zen3dPoint> path;
    } cases[] = {{"arch", false, {{0, 0, 0}, {0, 0, 3}, {2, 3, 4}, {4, 6, 3}, {4, 6, 0}}},
                 {"arch on Y", true, {{0, 0, 0}, {0, 3, 0}, {2, 4, 3}, {4, 3, 6}, {4, 0, 6}}},
                 {"legs out of plumb", false, {{0.01f, 0, 0}, {0, 0, 3}, {2, 3, 4}, {4, 6, 3}, {4, 6, 0.01f}}},
                 {"legs out of plumb on Y", true, {{0.01f, 0, 0}, {0, 3, 0}, {2, 4, 3}, {4, 3, 6}, {4, 0.01f, 6}}},
                 {"arch that bends a little aside", false, {{0, 0, 0}, {0, 0, 4}, {4, 3, 5}, {9, 7, 4}, {9, 7, 0}}},
                 {"lamp post", false, {{0, 0, 0}, {0, 0, 4}, {8, 1, 5}}},
                 {"lamp post on Y", true, {{0, 0, 0}, {0, 4, 0}, {2, 5, 3}}},
                 {"handrail on Y", true, {{0, 0, 0}, {0, 1, 0}, {6, 3, 9}, {8, 3, 12}, {8, 2, 12}}},
                 {"valley on Y", true, {{0, 1, 0}, {4, 0, 3}, {8, 1, 6}}}};
    for (const auto& [what, isY, path] : cases) {
        const auto sections = sectionsOf({{0, 0, 0}, isY ? Zen3dPoint(1, 0, 0) : Zen3dPoint(0, 1, 0)}, path);
        const Zen3dVector side = sections[0][1] - path[0], over = path.back() - path[0];
        EXPECT_NEAR(side.dot(over) / over.length(), 0, 0.05) << what;
        for (std::size_t i = 0; i < path.size(); ++i)
            EXPECT_LT((sections[i][1] - path[i] - side).length(), 0.05f) << what << ' ' << i;
    }
}

TEST(SweptSurfaces, APipeIsNotTwistedWhereverItTurns)
{
    const std::vector<Zen3dPoint> profile = {{1, 1, 0}, {-1, 1, 0}, {-1, -1, 0}, {1, -1, 0}};
    const std::vector<Zen3dPoint> paths[] = {
        {{0, 0, 0}, {9, 0, 0}, {9, 9, 0}, {9, 9, 9}, {0, 9, 9}, {0, 0, 9}},
        {{0, 0, 0}, {0, 9, 0}, {0, 9, 9}, {0, 0, 9}, {0, 0, 0}},
        {{0, 0, 0}, {0, 9, 9}, {0, 0, 18}, {0, -9, 9}},
        {{0, 0, 0}, {0, 0, 9}, {0, 9, 9}, {9, 9, 9}, {9, 9, 0}},
        {{0, 0, 0}, {0, 9, 0}, {0, 18, 0}, {0, 18, 9}, {9, 18, 9}}, // with a joint on a straight part
        {{0, 0, 0}, {0, 0, 9}, {9, 9, 27}, {0, 18, 27}},
        {{0, 0, 0}, {3, 12, 0}, {3, 12, -18}, {6, 21, -18}}, // nearly in line from above
    };
    for (const auto& path : paths) {
        const auto sections = sectionsOf(profile, path);
        for (std::size_t k = 1; k < path.size(); ++k)
            for (std::size_t i = 0; i < profile.size(); ++i) { // all edges run along the path
                const Zen3dVector way = path[k] - path[k - 1], edge = sections[k][i] - sections[k - 1][i];
                EXPECT_NEAR(way.dot(edge) / way.length() / edge.length(), 1, 1e-5)
                    << &path - paths << ' ' << k << ' ' << i;
            }
    }
}

TEST(SweptSurfaces, WithoutALineLeaveTheRestOfAFileReadable)
{
    const auto readNext = [](const ZenSeries& surface) {
        Reading reading(textOf(surface) + "next");
        EXPECT_EQ(reading.read<ZenSeries>()->faceCardinal(), 0u);
        return reading.rest();
    };
    printedBy([&] {
        EXPECT_EQ(readNext(ZenRevolution(nullptr, 360, ZenRevolutionQuads, 8)), "next");
        EXPECT_EQ(readNext(ZenExtrusion(nullptr, nullptr, ZenExtrusionQuads)), "next");
    });
}

TEST(SweptSurfaces, NeedALineToMove)
{
    EXPECT_THAT(printedBy([] {
                    ZenRevolution(lineThrough({{1, 0, 0}}), 360, ZenRevolutionQuads, 8);
                }),
                testing::HasSubstr("Profil must be defined"));
    ZenRevolution vase(lineThrough({{1, 0, 0}, {1, 1, 0}}), 360, ZenRevolutionQuads, 8);
    EXPECT_EQ(printedBy([&] { vase.revolve(ZenRevolutionQuads, 1); }),
              "ZenRevolution::revolve : Can't be called twice. \n");
}

} // namespace
