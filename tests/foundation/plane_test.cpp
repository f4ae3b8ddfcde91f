/*
 * Checks planes built from three points or from a normal and a distance, and their answers about
 * points, segments and crossings. ground() supplies the reference plane z = 0 with its normal
 * pointing up; kAbove, kOn and kBelow lie on its positive side, on it and on its negative side.
 * Points satisfy normal * p + d = 0, which fixes the sign expected of d.
 */
#include "near3d.h"

namespace {

const Zen3dPoint kAbove(0, 0, 1), kOn(3, 3, 0), kBelow(0, 0, -1);

Zen3dPlane ground()
{
    Zen3dPlane plane;
    plane.build(Zen3dPoint(0, 0, 0), Zen3dPoint(1, 0, 0), Zen3dPoint(0, 1, 0));
    return plane;
}

} // namespace

TEST(Plane, FacesTheSideFromWhichItsPointsRunCounterClockwise)
{
    EXPECT_EQ(ground().normal, Zen3dVector(0, 0, 1));
    EXPECT_EQ(ground().whichSide(Zen3dPoint(0, 0, 1)), ZenPositiveSide);
    EXPECT_EQ(ground().whichSide(Zen3dPoint(5, 5, 0)), ZenOnPlane);
    // 1e-7 off the plane still counts as on it and 1e-5 does not, so the tolerance lies between
    // the two.
    EXPECT_EQ(ground().whichSide(Zen3dPoint(0, 0, 1e-7f)), ZenOnPlane);
    EXPECT_EQ(ground().whichSide(Zen3dPoint(0, 0, -1e-5f)), ZenNegativeSide);

    Zen3dPlane raised;
    // The points turn the other way round here: (0, 5, 0) x (5, 0, 0) points down, and -7 + d = 0
    // gives d = 7.
    raised.build(Zen3dPoint(0, 0, 7), Zen3dPoint(0, 5, 7), Zen3dPoint(5, 0, 7));
    EXPECT_EQ(raised.normal, Zen3dVector(0, 0, -1));
    EXPECT_EQ(raised.d, 7);
}

TEST(Plane, IsBroughtToAUnitNormalAndStaysWhereItIs)
{
    // Normal and distance are both divided by the length 4, so 4y - 8 = 0 becomes y - 2 = 0, the
    // same plane.
    const Zen3dPlane plane(Zen3dVector(0, 4, 0), -8);
    EXPECT_EQ(plane.normal, Zen3dVector(0, 1, 0));
    EXPECT_EQ(plane.d, -2);
}

TEST(Plane, ThroughPointsOnOneLineHoldsEverything)
{
    Zen3dPlane plane = ground();
    // Starting from ground() matters: if build() left the old normal in place, (7, -8, 9) would
    // lie on the positive side.
    plane.build(Zen3dPoint(1, 1, 1), Zen3dPoint(2, 2, 2), Zen3dPoint(3, 3, 3));
    EXPECT_EQ(plane.whichSide(Zen3dPoint(7, -8, 9)), ZenOnPlane);
}

TEST(Plane, TellsWhereASegmentRuns)
{
    // An end on the plane takes no part in the answer unless both ends are there; the other end
    // decides.
    const struct {
        Zen3dPoint from, to;
        unsigned long side;
    } cases[] = {
        {kAbove, kAbove, ZenPositiveSide},
        {kAbove, kOn, ZenPositiveSide},
        {kAbove, kBelow, ZenPositiveToNegative},
        {kOn, kAbove, ZenPositiveSide},
        {kOn, kOn, ZenOnPlane},
        {kOn, kBelow, ZenNegativeSide},
        {kBelow, kOn, ZenNegativeSide},
        {kBelow, kBelow, ZenNegativeSide},
        {kBelow, kAbove, ZenNegativeToPositive},
    };
    for (const auto& c : cases)
        EXPECT_EQ(ground().whichSide(c.from, c.to), c.side)
            << testing::PrintToString(c.from) << " to " << testing::PrintToString(c.to);
}

TEST(Plane, IsCrossedOnlyBySegmentsThatStartBesideIt)
{
    // The crossing starts with this value and must still have it wherever the answer is
    // ZenOnPlane. Otherwise the answer is the side of the start: from z = -1 to z = 3 the plane is
    // met after a quarter of the way, at (1, 2, 0).
    const Zen3dPoint untouched(9, 9, 9);
    const struct {
        Zen3dPoint from, to;
        unsigned long side;
        Zen3dPoint crossing;
    } cases[] = {
        {{0, 0, 1}, {0, 0, -1}, ZenPositiveSide, {0, 0, 0}}, {{0, 0, -1}, {4, 8, 3}, ZenNegativeSide, {1, 2, 0}},
        {{0, 0, 2}, {1, 1, 0}, ZenPositiveSide, {1, 1, 0}},  {{0, 0, 1}, {0, 0, 2}, ZenOnPlane, untouched},
        {{1, 1, 0}, {0, 0, 5}, ZenOnPlane, untouched},       {{1, 1, 0}, {2, 2, 0}, ZenOnPlane, untouched},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::PrintToString(c.from) + " to " + testing::PrintToString(c.to));
        Zen3dPoint crossing = untouched;
        EXPECT_EQ(ground().lineIntersection(crossing, c.from, c.to), c.side);
        EXPECT_EQ(crossing, c.crossing);
    }
}
