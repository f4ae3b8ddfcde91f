#include "foundation/print2d.h"

#include <zen/outline.h>

#include <gtest/gtest.h>

#include <limits>

namespace {

constexpr Zen2dRect kCircle(0, 0, 100, 100);
constexpr Zen2dRect kHuge(-1000000000, -1000000000, 2000000000, 2000000000);
constexpr float kInfinity = std::numeric_limits<float>::infinity();

} // namespace

TEST(Arc, TheBoxHoldsWhatTheArcReaches)
{
    const struct {
        const char* what;
        Zen2dRect ellipse;
        float from, to;
        Zen2dRect box;
    } cases[] = {
        {"all", {0, 0, 100, 50}, 0, 360, {0, 0, 100, 50}},
        {"all, from another start", {0, 0, 100, 50}, 200, 560, {0, 0, 100, 50}},
        {"upper right quarter", {0, 0, 100, 50}, 0, 90, {50, 0, 50, 25}},
        {"lower half", {0, 0, 100, 50}, 180, 360, {0, 25, 100, 25}},
        {"across the right end", kCircle, -45, 45, {85, 15, 15, 70}},
        {"the same, a turn later", kCircle, 315, 405, {85, 15, 15, 70}},
        {"the same, ten turns before", kCircle, -3645, -3555, {85, 15, 15, 70}},
        {"a single point", kCircle, 90, 90, {50, 0, 1, 1}},
        {"no numbers", kCircle, kInfinity, -kInfinity, {100, 50, 1, 1}},
        {"more turns than anyone can count", kCircle, 0, 1e30F, {0, 0, 100, 100}},
    };
    for (const auto& c : cases) {
        Zen2dRect box = c.ellipse;
        ZenComputeArcBBox(box, c.from, c.to, box);
        EXPECT_EQ(box, c.box) << c.what;
    }
}

TEST(Arc, IsHitOnItsOutlineAndInItsSector)
{
    const struct {
        const char* what;
        Zen2dRect ellipse;
        float from, to;
        Zen2dPoint p;
        bool onOutline, inSector;
    } cases[] = {
        {"start", kCircle, 0, 90, {100, 50}, true, true},
        {"on the way", kCircle, 0, 90, {85, 15}, true, true},
        {"end", kCircle, 0, 90, {50, 0}, false, false},
        {"other side", kCircle, 0, 90, {0, 50}, false, false},
        {"sector", kCircle, 0, 90, {60, 40}, false, true},
        {"centre of all", kCircle, 0, 360, {50, 50}, false, true},
        {"outside, in the corner", kCircle, 0, 360, {2, 2}, false, false},
        {"large arc", kCircle, 0, 270, {15, 85}, true, true},
        {"gap of the large arc", kCircle, 0, 270, {85, 85}, false, false},
        {"across the right end", kCircle, -45, 45, {100, 50}, true, true},
        {"low ellipse", {0, 0, 200, 20}, 0, 360, {100, 0}, true, true},
        {"side of a low ellipse", {0, 0, 200, 20}, 0, 360, {30, 18}, true, true},
        {"one pixel high", {0, 0, 200, 1}, 0, 360, {60, 0}, true, true},
        {"no height", {0, 0, 200, 0}, 0, 360, {60, 0}, false, false},
        {"just inside a huge one", kHuge, 0, 90, {707106000, -707106000}, false, true},
        {"near the centre of a huge one", kHuge, 0, 90, {9, -9}, false, true},
        {"beside a huge one", kHuge, 0, 90, {9, 9}, false, false},
        {"no numbers", kCircle, -kInfinity, kInfinity, {100, 50}, false, false},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(ZenPointInArc(c.p, c.ellipse, c.from, c.to), c.onOutline) << c.what;
        for (const ZenArcMode mode : {ZenArcPieSlice, ZenArcChord})
            EXPECT_EQ(ZenPointInFilledArc(c.p, c.ellipse, c.from, c.to, mode), c.inSector) << c.what;
    }
}
