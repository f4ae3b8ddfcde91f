/*
 * Checks how Zen2dMatrix maps integer points, rectangles and displacements, how matrices are
 * composed and inverted, and how doubles become integers. The helpers take the geometry by value
 * and return the changed copy, so that a whole mapping fits into one expectation. Matrices that
 * cannot be inverted must leave their operands alone and print a single message, which is captured
 * from standard output.
 */
#include "foundation/print2d.h"

#include <gmock/gmock.h>

#include <cstdio>
#include <limits>
#include <string>

namespace {

constexpr int kLeast = std::numeric_limits<int>::min(), kMost = std::numeric_limits<int>::max();

Zen2dPoint mapped(const Zen2dMatrix& matrix, Zen2dPoint p)
{
    matrix.apply(p);
    return p;
}

Zen2dRect mapped(const Zen2dMatrix& matrix, Zen2dRect r)
{
    matrix.apply(r);
    return r;
}

Zen2dPoint displaced(const Zen2dMatrix& matrix, Zen2dPoint p)
{
    matrix.deltaApply(p);
    return p;
}

// Returns what the call writes to standard output. Captures do not nest, so the call must not
// start one itself.
template<class Call>
std::string printed(Call call)
{
    testing::internal::CaptureStdout();
    call();
    return testing::internal::GetCapturedStdout();
}

} // namespace

TEST(Rounding, HalvesGoAwayFromZeroAndNothingLeavesTheRange)
{
    // Values beyond the range of int stop at its ends and NaN gives 0, where a plain cast would be
    // undefined. 2147483646.5 still fits: it rounds up to the greatest int and truncates to one
    // less.
    const struct {
        double value;
        int rounded, truncated;
    } cases[] = {
        {1.5, 2, 1},
        {-1.5, -2, -1},
        {0.49, 0, 0},
        {-0.0, 0, 0},
        {-2.49, -2, -2},
        {2147483646.5, kMost, kMost - 1},
        {2147483647.9, kMost, kMost},
        {-2147483648.4, kLeast, kLeast},
        {1e300, kMost, kMost},
        {-std::numeric_limits<double>::infinity(), kLeast, kLeast},
        {std::numeric_limits<double>::quiet_NaN(), 0, 0},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(ZenRound(c.value), c.rounded) << c.value;
        EXPECT_EQ(ZenTruncate(c.value), c.truncated) << c.value;
    }
}

TEST(Matrix2d, MapsPoints)
{
    Zen2dPoint fixed(10, 20);
    // The six values are two rows and a translation: x = 1 * 10 + 2 * 100 + 5 = 215 and y = 3 * 10
    // + 4 * 100 + 6 = 436. With the fixed point (10, 20), scaling by 3 and 2 takes (11, 22) to (10
    // + 3, 20 + 4).
    const struct {
        const char* what;
        Zen2dMatrix matrix;
        Zen2dPoint from, to;
    } cases[] = {
        {"identity", {}, {7, -8}, {7, -8}},
        {"translation", Zen2dMatrix(Zen2dPoint(10, -3)), {1, 1}, {11, -2}},
        {"halves, above 0", {0.5F, 0.5F}, {3, 5}, {2, 3}},
        {"halves, below 0", {0.5F, 0.5F}, {-3, -5}, {-2, -3}},
        {"scaling moves other points", {3, 2, &fixed}, {11, 22}, {13, 24}},
        {"scaling keeps its fixed point", {3, 2, &fixed}, fixed, fixed},
        {"quarter turn", {Zen2dPoint(), 90}, {100, 0}, {0, 100}},
        {"quarter turn about another point", {Zen2dPoint(50, 50), 90}, {100, 50}, {50, 100}},
        {"all six values", {1, 2, 3, 4, 5, 6}, {10, 100}, {215, 436}},
        {"too far to the right", {1e6F, 1e6F}, {1000000, -1000000}, {kMost, kLeast}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(mapped(c.matrix, c.from), c.to) << c.what;
}

TEST(Matrix2d, MapsRectanglesByTwoCorners)
{
    // The corners (1, 1) and (11, 11) go to (2, -3) and (22, -33). The negative scale exchanges
    // top and bottom, so the result is put in order again to keep its size positive.
    EXPECT_EQ(mapped(Zen2dMatrix(2, -3), Zen2dRect(1, 1, 10, 10)), Zen2dRect(2, -33, 20, 30));
    // Just two opposite corners are mapped: (10, 10) goes to (0, 14), which leaves a width of 0.
    // The result is not the box around the turned square.
    EXPECT_EQ(mapped(Zen2dMatrix(Zen2dPoint(), 45), Zen2dRect(0, 0, 10, 10)), Zen2dRect(0, 0, 0, 14));
}

TEST(Matrix2d, DisplacementsIgnoreTheTranslation)
{
    EXPECT_EQ(displaced({2, 0, 0, 3, 50, 50}, {10, 10}), Zen2dPoint(20, 30));
    EXPECT_EQ(displaced({1, 1, 0, 1, 50, 50}, {10, 10}), Zen2dPoint(20, 10));
    // Exact scaling would give 100005. A factor this close to 1 is treated as 1.
    EXPECT_EQ(displaced({1.00005F, 0, 0, 1, 50, 50}, {100000, 0}), Zen2dPoint(100000, 0)) << "as good as no scaling";
}

TEST(Matrix2d, KnowsTheIdentity)
{
    EXPECT_TRUE(Zen2dMatrix().isIdentity());
    EXPECT_FALSE(Zen2dMatrix(Zen2dPoint(0, 1)).isIdentity());
    Zen2dMatrix matrix(2, 2);
    EXPECT_FALSE(matrix.isIdentity());
    matrix.setValues(1, 0, 0, 1);
    EXPECT_TRUE(matrix.isIdentity());
}

TEST(Matrix2d, ComposesInTheOrderOfReading)
{
    // The matrix already there acts first: (1 + 10) * 2 = 22. The other order would give 1 * 2 +
    // 10 = 12.
    Zen2dMatrix matrix(Zen2dPoint(10, 0));
    matrix.compose(Zen2dMatrix(2, 2));
    EXPECT_EQ(mapped(matrix, Zen2dPoint(1, 0)), Zen2dPoint(22, 0));

    Zen2dMatrix turned(1, 2, 3, 4, 5, 6);
    const Zen2dPoint twice = mapped(turned, mapped(turned, Zen2dPoint(7, 8)));
    // Argument and target are the same object, so no element may be overwritten while it is still
    // needed.
    turned.compose(turned);
    EXPECT_EQ(mapped(turned, Zen2dPoint(7, 8)), twice);
}

TEST(Matrix2d, MapsBack)
{
    Zen2dPoint centre(30, 40);
    for (const Zen2dMatrix& matrix : {Zen2dMatrix(Zen2dPoint(130, -70)), Zen2dMatrix(2.5F, -4, &centre),
                                      Zen2dMatrix(centre, 30), Zen2dMatrix(1, 2, 3, 4, 5, 6)}) {
        const Zen2dPoint p(-123, 456);
        Zen2dPoint back = mapped(matrix, p);
        EXPECT_EQ(matrix.inverse(back), 1u);
        // Mapped coordinates are rounded to whole numbers on the way there and again on the way
        // back, hence the tolerance of 1.
        EXPECT_NEAR(back.x, p.x, 1);
        EXPECT_NEAR(back.y, p.y, 1);

        Zen2dMatrix inverse = matrix;
        // The result may be written over the matrix that is being inverted.
        EXPECT_EQ(inverse.computeInverse(inverse), 1u);
        back = mapped(inverse, mapped(matrix, p));
        EXPECT_NEAR(back.x, p.x, 1);
        EXPECT_NEAR(back.y, p.y, 1);
    }
    Zen2dRect rect(2, -33, 20, 30);
    EXPECT_EQ(Zen2dMatrix(2, -3).inverse(rect), 1u);
    EXPECT_EQ(rect, Zen2dRect(1, 1, 10, 10));
}

TEST(Matrix2d, ABadMatrixIsRefusedWithOneMessage)
{
    // A scale of 0 in x makes the determinant 0, so different points fall together and there is no
    // way back.
    const Zen2dMatrix flat(0, 1);
    EXPECT_TRUE(flat.isBad());
    Zen2dMatrix out(7, 7);
    EXPECT_EQ(flat.computeInverse(out), 0u);
    EXPECT_EQ(mapped(out, Zen2dPoint(1, 1)), Zen2dPoint(7, 7));

    Zen2dPoint p(3, 4);
    // MatchesRegex must match the whole output, so a second message would fail the test. The
    // hexadecimal number at the end varies and is matched by its form.
    EXPECT_THAT(printed([&] { EXPECT_EQ(flat.inverse(p), 0u); }),
                testing::MatchesRegex("Zen2dMatrix::inverse\\(Zen2dPoint&\\): bad transformer [0-9a-f]+"));
    EXPECT_EQ(p, Zen2dPoint(3, 4));

    const std::string refusal = "Zen2dMatrix::inverse\\(Zen2dRect&\\): bad transformer [0-9a-f]+";
    Zen2dRect rect(1, 2, 3, 4);
    EXPECT_THAT(printed([&] { EXPECT_EQ(flat.inverse(rect), 0u); }), testing::MatchesRegex(refusal));
    EXPECT_EQ(rect, Zen2dRect(1, 2, 3, 4));

    // The region gets a second rectangle far from the first, yet the refusal may be printed just
    // once and the rectangles must stay as they are.
    Zen2dRegion region(rect);
    region.extendBy(Zen2dRect(50, 50, 5, 5));
    EXPECT_THAT(printed([&] { region.inverse(flat); }), testing::MatchesRegex(refusal));
    EXPECT_EQ(region.rectangle(0), rect);
}
