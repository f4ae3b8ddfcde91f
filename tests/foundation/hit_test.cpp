#include "foundation/print2d.h"

#include <zen/outline.h>

#include <gtest/gtest.h>

#include <limits>

namespace {

constexpr int kLeast = std::numeric_limits<int>::min(), kMost = std::numeric_limits<int>::max();

int inPolygon(const Zen2dPoint& p, std::vector<Zen2dPoint> corners)
{
    return ZenPointInPolygon(p, static_cast<unsigned int>(corners.size()), corners.data());
}

std::vector<Zen2dPoint> square(int side)
{
    return {{0, 0}, {side, 0}, {side, side}, {0, side}};
}

class Hit : public testing::Test {
protected:
    ~Hit() override { ZenSetDeltaLine(8); }
};

} // namespace

TEST_F(Hit, ALineIsHitNearItAndALittleBeyondItsEnds)
{
    const Zen2dPoint a(0, 0), b(100, 0);
    EXPECT_TRUE(ZenPointInLine({50, 2}, a, b));
    EXPECT_FALSE(ZenPointInLine({50, 3}, a, b));
    EXPECT_TRUE(ZenPointInLine({105, 0}, a, b));
    EXPECT_FALSE(ZenPointInLine({109, 0}, a, b));
    EXPECT_TRUE(ZenPointInLine({8, -8}, a, a)) << "a single point is hit all around";

    ZenSetDeltaLine(25);
    EXPECT_TRUE(ZenPointInLine({50, 5}, a, b));
    EXPECT_FALSE(ZenPointInLine({50, 6}, a, b));
}

TEST_F(Hit, APolylineSaysWhichSegment)
{
    Zen2dPoint points[] = {{0, 0}, {100, 0}, {100, 100}};
    EXPECT_EQ(ZenPointInPolyline({50, 1}, 3, points), 0);
    EXPECT_EQ(ZenPointInPolyline({99, 50}, 3, points), 1);
    EXPECT_EQ(ZenPointInPolyline({50, 50}, 3, points), -1);
    EXPECT_EQ(ZenPointInPolyline({0, 0}, 1, points), -1);
    EXPECT_EQ(ZenPointInPolyline({0, 0}, 0, nullptr), -1);
}

TEST_F(Hit, APolygonSaysWhichEdgeOrInside)
{
    ZenSetDeltaLine(5);
    for (const int side : {10, 100000, 2000000000}) { // polygons become large when the user zooms in
        const int half = side / 2;
        EXPECT_EQ(inPolygon({half, half}, square(side)), 4) << side;
        EXPECT_EQ(inPolygon({half, 0}, square(side)), 1) << side;
        EXPECT_EQ(inPolygon({side, half}, square(side)), 2) << side;
        EXPECT_EQ(inPolygon({0, half}, square(side)), 0) << side;
        EXPECT_EQ(inPolygon({side + 1, half}, square(side)), -1) << side;
        EXPECT_EQ(inPolygon({-1, 0}, square(side)), -1) << side;
    }
    EXPECT_EQ(inPolygon({0, 0}, {}), -1);
    EXPECT_EQ(ZenGetDeltaLine(), 5);
}

TEST_F(Hit, ARayThroughACornerCountsItOnce)
{
    const std::vector<Zen2dPoint> diamond = {{0, -10}, {10, 0}, {0, 10}, {-10, 0}};
    EXPECT_EQ(inPolygon({0, 0}, diamond), 4);
    EXPECT_EQ(inPolygon({-11, 0}, diamond), -1);
    EXPECT_EQ(inPolygon({-5, -10}, diamond), -1);
    EXPECT_EQ(inPolygon({-5, 10}, diamond), -1);
    const std::vector<Zen2dPoint> notched = {{0, 0}, {20, 0}, {20, 20}, {10, 10}, {0, 20}};
    EXPECT_EQ(inPolygon({5, 10}, notched), 5);
    EXPECT_EQ(inPolygon({10, 15}, notched), -1);
}

TEST_F(Hit, EdgesAreExactAnywhereInThePlane)
{
    const std::vector<Zen2dPoint> triangle = {{kLeast, kLeast}, {kMost, kMost}, {kLeast, kMost}};
    EXPECT_EQ(inPolygon({1000000000, 1000000000}, triangle), 1);
    EXPECT_EQ(inPolygon({1000000000, 1000000001}, triangle), 3);
    EXPECT_EQ(inPolygon({1000000001, 1000000000}, triangle), -1);
}

TEST_F(Hit, CurvesAreHitOnTheirOutlineOrInside)
{
    Zen2dPoint arch[] = {{0, 0}, {0, 400}, {400, 400}, {400, 0}}; // its top is at (200, 300)
    EXPECT_GE(ZenPointInBezier({200, 300}, 4, arch), 0);
    EXPECT_EQ(ZenPointInBezier({0, 0}, 4, arch), 0);
    EXPECT_EQ(ZenPointInBezier({200, 150}, 4, arch), -1);
    EXPECT_EQ(ZenPointInBezier({200, 0}, 4, arch), -1);
    EXPECT_GE(ZenPointInFilledBezier({200, 150}, 4, arch), 0);
    EXPECT_GE(ZenPointInFilledBezier({200, 0}, 4, arch), 0) << "on the closing edge";
    EXPECT_EQ(ZenPointInFilledBezier({200, 310}, 4, arch), -1);

    EXPECT_EQ(ZenPointInBezier({0, 200}, 2, arch), 0) << "a straight line";
    EXPECT_EQ(ZenPointInFilledBezier({0, 200}, 2, arch), 0);
    EXPECT_EQ(ZenPointInBezier({0, 0}, 0, nullptr), -1);
    EXPECT_EQ(ZenPointInFilledBezier({0, 0}, 0, nullptr), -1);
}
