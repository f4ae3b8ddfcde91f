/*
 * Checks that the scratch arrays keep their contents while they grow and that points and link
 * points do not share one.
 */
#include <zen/scratch.h>

#include <gtest/gtest.h>

TEST(Scratch, ContentsSurviveGrowth)
{
    unsigned int* indices = ZenAllocIndex(0);
    ASSERT_TRUE(indices);
    for (unsigned int count = 1; count < 5000; ++count) {
        indices = ZenAllocIndex(count);
        indices[count - 1] = count;
    }
    for (unsigned int i = 0; i < 4999; ++i)
        ASSERT_EQ(indices[i], i + 1);
    // A smaller request returns the same array, not a shorter one.
    EXPECT_EQ(ZenAllocIndex(10), indices);
}

TEST(Scratch, LinksHaveAnArrayOfTheirOwn)
{
    EXPECT_NE(ZenAllocPoints(1), ZenAllocLinkPoints(1));
}
