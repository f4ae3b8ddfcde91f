/*
 * Checks integer rectangles and the regions made of them. A region keeps a list of rectangles,
 * their count and a box around them; extendBy() merges a rectangle into one that it intersects or
 * else appends it. row() builds regions from rectangles that do not meet, so each call appends,
 * and expectRow() compares the count, the box and the rectangles of such a region. Most region
 * tests start from row() and then grow, copy, merge or change it.
 */
#include "foundation/print2d.h"

#include <gtest/gtest.h>

#include <limits>

namespace {

constexpr int kLeast = std::numeric_limits<int>::min(), kMost = std::numeric_limits<int>::max();

// Disjoint rectangles in a row.
Zen2dRect inRow(int index)
{
    // Gaps of 10 keep the neighbours apart: index 0 covers 0 to 10 and index 1 covers 20 to 30.
    // Without them extendBy() could merge instead of append.
    return {20 * index, 0, 10, 10};
}

Zen2dRegion row(int length)
{
    Zen2dRegion region;
    for (int i = 0; i < length; ++i)
        region.extendBy(inRow(i));
    return region;
}

void expectRow(const Zen2dRegion& region, int length)
{
    // A failed ASSERT_EQ leaves only this function, which is enough to keep the loop from asking
    // for rectangles that the region does not have.
    ASSERT_EQ(region.count, length);
    // The last rectangle starts at 20 * (length - 1) and is 10 wide, so a row of 3 ends at 50.
    EXPECT_EQ(region.box, Zen2dRect(0, 0, 20 * length - 10, 10));
    for (int i = 0; i < length; ++i)
        EXPECT_EQ(region.rectangle(i), inRow(i));
}

} // namespace

TEST(Rect, SizesOfAnyTypeAreTakenAndNoneIsBelowZero)
{
    const unsigned long width = 300, height = 200; // views have sizes of this type
    const int least = -7;
    EXPECT_EQ((Zen2dRect{0, 0, width, height}), Zen2dRect(0, 0, 300u, 200u));
    // 300 - 301 wraps round to a huge unsigned value, yet it must come out as 0, just like the
    // negative int.
    EXPECT_EQ((Zen2dRect{1, 2, least, width - 301}), Zen2dRect(1, 2, 0u, 0u));
    // The widest size from the leftmost place ends exactly at the greatest int: -2147483648 +
    // 4294967295 = 2147483647.
    EXPECT_EQ((Zen2dRect{kLeast, 0, 0u - 1, short(5)}.right()), kMost);
}

TEST(Rect, FarEdgesAreContainedButDoNotIntersect)
{
    for (const int origin : {0, -5, -10, -100}) { // also left of and above the window
        const Zen2dRect rect(origin, origin, 10, 10);
        EXPECT_TRUE(rect.contains(Zen2dPoint(origin, origin)));
        EXPECT_TRUE(rect.contains(Zen2dPoint(origin + 10, origin + 10)));
        EXPECT_FALSE(rect.contains(Zen2dPoint(origin + 11, origin)));
        EXPECT_FALSE(rect.contains(Zen2dPoint(origin, origin - 1)));
        EXPECT_TRUE(rect.contains(rect));
        EXPECT_FALSE(rect.contains(Zen2dRect(origin + 1, origin, 10, 10)));
        // This one overlaps by a single unit in both directions, while the next two only share an
        // edge.
        EXPECT_TRUE(rect.intersects(Zen2dRect(origin + 9, origin - 9, 10, 10)));
        EXPECT_FALSE(rect.intersects(Zen2dRect(origin + 10, origin, 10, 10)));
        EXPECT_FALSE(rect.intersects(Zen2dRect(origin, origin - 10, 10, 10)));
    }
}

TEST(Rect, IntersectionKeepsTheCommonPart)
{
    // The axes are cut separately: the corner is the greater of the two starts, and an axis with
    // nothing in common gets size 0. For "beside" that leaves x = 30 with width 0, but y from 5 to
    // 10.
    const struct {
        const char* what;
        Zen2dRect other, common;
    } cases[] = {
        {"overlap", {-5, 5, 10, 10}, {0, 5, 5, 5}},
        {"inside", {2, 3, 4, 5}, {2, 3, 4, 5}},
        {"disjoint", {30, 40, 5, 5}, {30, 40, 0, 0}},
        {"beside", {30, 5, 5, 10}, {30, 5, 0, 5}},
        {"at the other end of the plane", {kLeast, kLeast, 5, 5}, {0, 0, 0, 0}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Zen2dRect(0, 0, 10, 10).intersection(c.other), c.common) << c.what;
}

TEST(Rect, ExtendingGivesTheSmallestRectangleAroundBoth)
{
    // A width of 0 makes a rectangle empty: added, it changes nothing, and extended, it is
    // replaced by the other. A height of 0 does not, so {0, 0, 10, 0} still contributes its place
    // and width. The last case needs the full unsigned range for its width.
    const struct {
        const char* what;
        Zen2dRect rect, added, result;
    } cases[] = {
        {"disjoint", {0, 0, 10, 10}, {-20, 30, 5, 5}, {-20, 0, 30, 35}},
        {"nothing to add", {0, 0, 10, 10}, {50, 50, 0, 5}, {0, 0, 10, 10}},
        {"empty before", {7, 7, 0, 3}, {50, 50, 1, 0}, {50, 50, 1, 0}},
        {"no height is not empty", {0, 0, 10, 0}, {20, 5, 1, 0}, {0, 0, 21, 5}},
        {"as wide as the plane", {kLeast, 0, 1, 1}, {kMost - 1, 0, 1, 1}, {kLeast, 0, 0xFFFFFFFF, 1}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Zen2dRect(c.rect).extendBy(c.added), c.result) << c.what;

    // For a point, the rectangle without size at the origin does count: the result reaches from
    // there to (5, 5).
    EXPECT_EQ(Zen2dRect().extendBy(Zen2dPoint(5, 5)), Zen2dRect(0, 0, 5, 5));
    EXPECT_EQ(Zen2dRect(10, 10, 5, 5).extendBy(Zen2dPoint(0, 20)), Zen2dRect(0, 10, 15, 10));
}

TEST(Region, AnEmptyRegionHoldsNothing)
{
    Zen2dRegion region;
    EXPECT_FALSE(region.contains(Zen2dPoint()));
    EXPECT_FALSE(region.contains(Zen2dRect()));

    region.extendBy(Zen2dRect(5, 5, 10, 10));
    // Setting the count to 0 is enough to empty a region. The old box remains but must not answer
    // for it, and the next extendBy() starts a new box instead of widening the old one, even for a
    // rectangle without width.
    region.count = 0;
    EXPECT_FALSE(region.intersects(Zen2dRect(0, 0, 100, 100)));
    region.extendBy(Zen2dRect(50, 50, 0, 10));
    EXPECT_EQ(region.count, 1);
    EXPECT_EQ(region.box, Zen2dRect(50, 50, 0, 10));
}

TEST(Region, ARectangleIsMergedIntoTheFirstThatItMeets)
{
    Zen2dRegion region = row(3);
    // It spans 25 to 45 and so overlaps the rectangles at 20 and at 40. Only the first takes it
    // in; the grown rectangle then overlaps the one at 40, and both stay in the list.
    region.extendBy(Zen2dRect(25, 5, 20, 10));
    ASSERT_EQ(region.count, 3);
    EXPECT_EQ(region.rectangle(1), Zen2dRect(20, 0, 25, 15));
    EXPECT_EQ(region.rectangle(2), inRow(2));
    EXPECT_EQ(region.box, Zen2dRect(0, 0, 50, 15));

    EXPECT_TRUE(region.contains(Zen2dPoint(45, 15)));
    EXPECT_FALSE(region.contains(Zen2dPoint(15, 5))) << "between two rectangles";
    EXPECT_TRUE(region.contains(Zen2dRect(21, 1, 20, 10)));
    EXPECT_FALSE(region.contains(Zen2dRect(22, 2, 26, 5))) << "no single rectangle holds it";
    EXPECT_TRUE(region.intersects(Zen2dRect(5, 5, 1, 1)));
    // This fills the gap between the first two exactly, and touching edges do not intersect.
    EXPECT_FALSE(region.intersects(Zen2dRect(10, 0, 10, 10)));
}

TEST(Region, GrowsBySingleSlotsAndKeepsEveryRectangle)
{
    // A region has room for 25 rectangles from the start; beyond that the capacity equals the
    // length.
    EXPECT_EQ(row(25).capacity(), 25);
    for (const int length : {26, 27, 33, 1000}) {
        const Zen2dRegion region = row(length);
        EXPECT_EQ(region.capacity(), length);
        expectRow(region, length);
    }
}

TEST(Region, CopiesAreIndependent)
{
    Zen2dRegion large = row(30), small = row(3);
    const Zen2dRegion copy(large);
    Zen2dRegion assigned;
    assigned = large;
    EXPECT_EQ(assigned.capacity(), 30);
    // Taking over a short list also gives up the larger store, so the capacity falls from 30 to
    // 25. The copies made before must not notice.
    large = small;
    EXPECT_EQ(large.capacity(), 25);
    expectRow(large, 3);
    expectRow(copy, 30);
    expectRow(assigned, 30);

    // Through this reference the region is assigned to itself. An assignment that released its
    // store before copying would lose the 30 rectangles here.
    const Zen2dRegion& itself = assigned;
    assigned = itself;
    expectRow(assigned, 30);
}

TEST(Region, OneOfItsOwnRectanglesCanBeAdded)
{
    Zen2dRegion region = row(32);
    region.intersection(Zen2dRect(0, 0, 10, 10)); // leaves 31 rectangles without a size, which intersect nothing
    // The store is full, so adding must enlarge it while the argument names one of its own
    // elements; the value has to be taken before the old store goes. Clipping has left rectangle
    // 31 with width 0, so it is appended rather than merged.
    region.extendBy(region.rectangle(31));
    ASSERT_EQ(region.count, 33);
    EXPECT_EQ(region.rectangle(32), region.rectangle(31));
}

TEST(Region, BeyondTheMostRectanglesItBecomesItsBox)
{
    Zen2dRegion region = row(65535);
    ASSERT_EQ(region.count, 65535);
    // 65535 rectangles are the most a list holds. One more turns it into a single rectangle that
    // also covers the gaps, from 0 to 20 * 65535 + 10 = 1310710.
    region.extendBy(inRow(65535));
    EXPECT_EQ(region.count, 1);
    EXPECT_EQ(region.rectangle(0), Zen2dRect(0, 0, 20 * 65536 - 10, 10));
    EXPECT_EQ(region.box, region.rectangle(0));
}

TEST(Region, ChangesReachTheRectanglesAndTheBox)
{
    // The box is changed by the same operation and not computed anew from the rectangles. After
    // "clip" it is 10 wide, from 5 to 15, although the only rectangle that still has a width ends
    // at 10. "grow" changes sizes and leaves the corners: 10 - 2 = 8 and 10 + 3 = 13.
    const struct {
        const char* what;
        void (*change)(Zen2dRegion&);
        Zen2dRect first, last, box;
    } cases[] = {
        {"clip",
         [](Zen2dRegion& r) { r.intersection(Zen2dRect(5, 5, 10, 10)); },
         {5, 5, 5, 5},
         {20, 5, 0, 5},
         {5, 5, 10, 5}},
        {"move", [](Zen2dRegion& r) { r.translate(-30, 7); }, {-30, 7, 10, 10}, {-10, 7, 10, 10}, {-30, 7, 30, 10}},
        {"grow", [](Zen2dRegion& r) { r.grow(-2, 3); }, {0, 0, 8, 13}, {20, 0, 8, 13}, {0, 0, 28, 13}},
        {"map", [](Zen2dRegion& r) { r.apply(Zen2dMatrix(2, 2)); }, {0, 0, 20, 20}, {40, 0, 20, 20}, {0, 0, 60, 20}},
        {"map back", [](Zen2dRegion& r) { r.inverse(Zen2dMatrix(2, 2)); }, {0, 0, 5, 5}, {10, 0, 5, 5}, {0, 0, 15, 5}},
    };
    for (const auto& c : cases) {
        Zen2dRegion region = row(2);
        c.change(region);
        ASSERT_EQ(region.count, 2) << c.what;
        EXPECT_EQ(region.rectangle(0), c.first) << c.what;
        EXPECT_EQ(region.rectangle(1), c.last) << c.what;
        EXPECT_EQ(region.box, c.box) << c.what;
    }
}
