#include "foundation/print2d.h"

#include <zen/outline.h>
#include <zen/scratch.h>

#include <gmock/gmock.h>

#include <vector>

namespace {

using testing::ElementsAre;

constexpr Zen2dPoint kArch[] = {{0, 0}, {100, 400}, {300, 400}, {400, 0}, {500, 0}, {600, 200}, {650, 300}};

std::vector<Zen2dPoint> flattened(decltype(ZenCreateOpenBezier)* create, std::vector<Zen2dPoint> control)
{
    unsigned int count = 99;
    const Zen2dPoint* points = create(static_cast<unsigned int>(control.size()), control.data(), count);
    return {points, points + count};
}

std::vector<Zen2dPoint> open(unsigned int n)
{
    return flattened(ZenCreateOpenBezier, {kArch, kArch + n});
}

std::vector<Zen2dPoint> closed(unsigned int n)
{
    return flattened(ZenCreateClosedBezier, {kArch, kArch + n});
}

double distanceToSegment(double x, double y, const Zen2dPoint& a, const Zen2dPoint& b)
{
    const double dx = b.x - a.x, dy = b.y - a.y;
    const double along = std::clamp(((x - a.x) * dx + (y - a.y) * dy) / (dx * dx + dy * dy), 0.0, 1.0);
    return std::hypot(x - a.x - along * dx, y - a.y - along * dy);
}

} // namespace

TEST(Curve, StaysWithinAPixelOrTwoOfTheOutline)
{
    const std::vector<Zen2dPoint> points = open(4);
    EXPECT_EQ(points.front(), kArch[0]);
    EXPECT_EQ(points.back(), kArch[3]);
    EXPECT_LT(points.size(), 40u);
    for (double t = 0; t <= 1; t += 1.0 / 256) {
        const double s = 1 - t, b0 = s * s * s, b1 = 3 * s * s * t, b2 = 3 * s * t * t, b3 = t * t * t;
        const double x = b0 * kArch[0].x + b1 * kArch[1].x + b2 * kArch[2].x + b3 * kArch[3].x;
        const double y = b0 * kArch[0].y + b1 * kArch[1].y + b2 * kArch[2].y + b3 * kArch[3].y;
        double distance = 1e9;
        for (std::size_t i = 1; i < points.size(); ++i)
            distance = std::min(distance, distanceToSegment(x, y, points[i - 1], points[i]));
        EXPECT_LT(distance, 2) << "at " << t;
    }
}

TEST(Curve, ControlPointsLeftOverMakeAShorterPiece)
{
    EXPECT_THAT(open(0), ElementsAre());
    EXPECT_THAT(open(1), ElementsAre());
    EXPECT_THAT(open(2), ElementsAre(kArch[0], kArch[1]));
    EXPECT_EQ(open(3).back(), kArch[2]);

    std::vector<Zen2dPoint> withSegment = open(4);
    withSegment.push_back(kArch[4]);
    EXPECT_EQ(open(5), withSegment);
    EXPECT_EQ(open(6),
              flattened(ZenCreateOpenBezier, {kArch[0], kArch[1], kArch[2], kArch[3], kArch[4], kArch[4], kArch[5]}));
}

TEST(Curve, AClosedCurveReturnsToItsStart)
{
    EXPECT_THAT(closed(0), ElementsAre());
    EXPECT_THAT(closed(1), ElementsAre());
    EXPECT_THAT(closed(2), ElementsAre(kArch[0], kArch[1]));
    EXPECT_EQ(closed(3), flattened(ZenCreateOpenBezier, {kArch[0], kArch[1], kArch[2], kArch[0]}));

    std::vector<Zen2dPoint> withSegment = open(4);
    withSegment.push_back(kArch[0]);
    EXPECT_EQ(closed(4), withSegment);
    EXPECT_EQ(closed(5),
              flattened(ZenCreateOpenBezier, {kArch[0], kArch[1], kArch[2], kArch[3], kArch[4], kArch[4], kArch[0]}));
}

TEST(Curve, ControlPointsMayLieInTheSharedArray)
{
    Zen2dPoint* control = ZenAllocPoints(4);
    std::copy(kArch, kArch + 4, control);
    const std::vector<Zen2dPoint> expected = open(4);
    unsigned int count;
    const Zen2dPoint* points = ZenCreateOpenBezier(4, control, count);
    EXPECT_EQ(std::vector<Zen2dPoint>(points, points + count), expected);
}
