#include "foundation/print2d.h"

#include <zen/outline.h>

#include <gtest/gtest.h>

TEST(Fit, MapsOneRectangleOntoAnother)
{
    Zen2dPoint p(10, 10);
    ZenCompute2dMatrix({0, 0, 10, 10}, {100, 100, 20, 40}).apply(p);
    EXPECT_EQ(p, Zen2dPoint(120, 140));

    Zen2dRect rect(-30, 50, 7, 0);
    ZenCompute2dMatrix(rect, {1, 2, 21, 9}).apply(rect);
    EXPECT_EQ(rect, Zen2dRect(1, 2, 21, 0)) << "an extent of 0 keeps its scale";
}

TEST(Fit, MapsOneVolumeOntoAnotherAndTurnsIt)
{
    const Zen3dVolume from({0, 0, 0}, {2, 4, 0}), to({10, 10, 10}, {4, 4, 6});
    Zen3dPoint corner(2, 4, 0), turned = corner;
    ZenCompute3dMatrix(from, to, 0, 0, 0).apply(corner);
    EXPECT_NEAR(corner.x, 14, 1e-4);
    EXPECT_NEAR(corner.y, 14, 1e-4);
    EXPECT_NEAR(corner.z, 13, 1e-4) << "a flat volume goes to the middle";

    ZenCompute3dMatrix(from, to, 0, 0, 90).apply(turned);
    EXPECT_NEAR(turned.x, 10, 1e-4);
    EXPECT_NEAR(turned.y, 14, 1e-4);
}
