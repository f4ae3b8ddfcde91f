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
