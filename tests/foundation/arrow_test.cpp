#include "foundation/print2d.h"

#include <zen/outline.h>

#include <gmock/gmock.h>

using testing::ElementsAre;

TEST(Arrow, PointsAlongItsSegment)
{
    const struct {
        const char* what;
        Zen2dPoint from, to;
        float fraction;
        Zen2dPoint tip, left, right;
    } cases[] = {
        {"right", {0, 0}, {100, 0}, 1, {100, 0}, {92, -4}, {92, 4}},
        {"right, half-way", {0, 0}, {100, 0}, 0.5F, {50, 0}, {46, -4}, {46, 4}},
        {"left", {100, 0}, {0, 0}, 1, {0, 0}, {8, -4}, {8, 4}},
        {"down", {7, 0}, {7, 100}, 1, {7, 100}, {11, 92}, {3, 92}},
        {"up", {7, 100}, {7, 0}, 1, {7, 0}, {11, 8}, {3, 8}},
        {"aslant", {0, 0}, {30, 40}, 1, {30, 40}, {22, 36}, {28, 32}},
        {"without length", {5, 5}, {5, 5}, 1, {5, 5}, {-3, 1}, {-3, 9}},
        {"too long for a head to show", {-2000000000, 0}, {2000000000, 0}, 0.5F, {0, 0}, {0, -4}, {0, 4}},
    };
    for (const auto& c : cases) {
        Zen2dPoint head[3];
        ZenComputeArrow(c.from, c.to, c.fraction, head);
        EXPECT_THAT(head, ElementsAre(c.tip, c.left, c.right)) << c.what;
    }
}

TEST(Arrow, TakesTheSizeThatIsSet)
{
    ZenSetArrowDelta(20, 10);
    Zen2dPoint head[3];
    ZenComputeArrow({100, 0}, {0, 0}, 1, head);
    EXPECT_THAT(head, ElementsAre(Zen2dPoint(0, 0), Zen2dPoint(20, -10), Zen2dPoint(20, 10)));
    EXPECT_EQ(Zenarrow_deltax, 20);
    ZenSetArrowDelta(8, 4);
}
