/*
 * Checks Zen3dMatrix from building and multiplying through mapping and inversion to decomposition,
 * storage and printing. The helpers return mapped copies, flatten a matrix for exact comparison
 * and collect the results of decompose(). Results that involve angles or roots are compared with a
 * tolerance; equality is demanded where the numbers are exact in float or where two ways of
 * computing must round alike.
 */
#include "near3d.h"

#include "foundation/mapping3d.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <iterator>
#include <vector>

namespace {

template<class Type>
Type mapped(const Zen3dMatrix& matrix, Type value)
{
    matrix.apply(value);
    return value;
}

// Copies the elements row by row. This relies on m being one block of 16 floats.
std::vector<float> entries(const Zen3dMatrix& matrix)
{
    return std::vector<float>(&matrix.m[0][0], &matrix.m[0][0] + 16);
}

// An identity except for its last row, which computes the weight of a mapped point: x * px + y *
// py + z * pz + w.
Zen3dMatrix withLastRow(float x, float y, float z, float w)
{
    return Zen3dMatrix(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, x, y, z, w);
}

const Zen3dPoint kX(1, 0, 0), kY(0, 1, 0), kZ(0, 0, 1);

// Holds what decompose() delivers. The 7s mark values that it has not written, which is how a
// refused matrix is recognised.
struct Parts {
    explicit Parts(const Zen3dMatrix& matrix) :
        done(matrix.decompose(scale, shear, ax, ay, az, translation, perspective))
    {
    }

    Zen3dVector scale{7, 7, 7}, shear{7, 7, 7};
    double ax = 7, ay = 7, az = 7;
    Zen3dPoint translation{7, 7, 7};
    Zen4dPoint perspective{7, 7, 7, 7};
    // This member must stay last. Members are initialised in the order of declaration, so the 7s
    // are set first and decompose() then overwrites them; declared earlier, it would have its
    // results replaced by 7s.
    unsigned long done;
};

Zen3dMatrix built(double ax, double ay, double az, const Zen3dVector& scale)
{
    Zen3dMatrix matrix;
    matrix.build(Zen3dPoint(), Zen3dVector(1, 2, 3), ax, ay, az, scale);
    return matrix;
}

} // namespace

TEST(Matrix3d, PositiveAnglesTurnEachAxisTowardsTheNext)
{
    // The last argument of a builder chooses between starting afresh with 0 and adding to the
    // present matrix with 1.
    EXPECT_THAT(mapped(Zen3dMatrix().rotateZ(90, 0), kX), IsNear(0, 1, 0));
    EXPECT_THAT(mapped(Zen3dMatrix().rotateX(90, 0), kY), IsNear(0, 0, 1));
    EXPECT_THAT(mapped(Zen3dMatrix().rotateY(90, 0), kZ), IsNear(1, 0, 0));
}

TEST(Matrix3d, TurnsAboutADirectionThroughTheOrigin)
{
    Zen3dMatrix matrix;
    // The two points give a direction, here that of z, and not a position. Turning about the line
    // through them would take (1, 0, 0) to (2, 1, 0).
    EXPECT_THAT(mapped(matrix.rotate(Zen3dPoint(1, 1, 1), Zen3dPoint(1, 1, 2), 90, 0), kX), IsNear(0, 1, 0));
    // A turn of 120 degrees about the diagonal carries x to y, y to z and z to x, so (1, 2, 3)
    // becomes (3, 1, 2).
    matrix.rotate(Zen3dPoint(), Zen3dPoint(5, 5, 5), 120, 0);
    EXPECT_THAT(mapped(matrix, Zen3dPoint(1, 2, 3)), IsNear(3, 1, 2));

    testing::internal::CaptureStdout();
    const std::vector<float> before = entries(matrix);
    // Two equal points have no direction between them, so the matrix is left as it was.
    matrix.rotate(kX, kX, 30, 1);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "Zen3dMatrix::rotate : Bad axis.");
    EXPECT_EQ(entries(matrix), before);
}

TEST(Matrix3d, BuildersActAfterAndFactorsBeforeWhatIsThere)
{
    // The origin is first moved to (1, 0, 0), then turned to (0, 1, 0).
    EXPECT_THAT(mapped(Zen3dMatrix().translate(1, 0, 0, 0).rotateZ(90, 1), Zen3dPoint()), IsNear(0, 1, 0));

    Zen3dMatrix matrix;
    // With *= the new factor acts on a point before the old matrix does: (1, 0, 0) is turned to
    // (0, 1, 0) and then moved to (1, 1, 0).
    matrix *= Zen3dMatrix().translate(1, 0, 0, 0);
    matrix *= Zen3dMatrix().rotateZ(90, 0);
    EXPECT_THAT(mapped(matrix, kX), IsNear(1, 1, 0));

    matrix.translate(1, 2, 3, 0);
    // The product is stored in its own operand, so both factors must be read before they are
    // overwritten.
    matrix *= matrix;
    EXPECT_EQ(mapped(matrix, Zen3dPoint()), Zen3dPoint(2, 4, 6));
}

TEST(Matrix3d, BuildScalesAndTurnsAboutTheCentreThenMoves)
{
    const Zen3dPoint centre(10, 20, 30);
    Zen3dMatrix matrix;
    // Scaling comes first, then the turns about x and z, then the move. The offset (0, 0, 1) goes
    // to (0, -1, 0) about x and on to (1, 0, 0) about z; with z before x it would end at (0, -1,
    // 0).
    matrix.build(centre, Zen3dVector(1, 2, 3), 90, 0, 90, Zen3dVector(1, 5, 1));
    EXPECT_THAT(mapped(matrix, centre), IsNear(11, 22, 33));
    EXPECT_THAT(mapped(matrix, centre + Zen3dVector(0, 1, 0)), IsNear(11, 22, 38)); // stretched, then up
    EXPECT_THAT(mapped(matrix, centre + Zen3dVector(0, 0, 1)), IsNear(12, 22, 33)); // forward, then to the right
}

TEST(Matrix3d, DividesByTheWeightOnlyWhenThereIsOne)
{
    // With the last row 0 0 1 0 the weight is z, so (4, 6, 2) is divided by 2. A weight of 0
    // leaves the point undivided, and one within rounding of 1 counts as 1: dividing 6 by it would
    // already miss the exact comparison.
    const struct {
        const char* what;
        Zen3dMatrix matrix;
        Zen3dPoint from, to;
    } cases[] = {
        {"perspective", withLastRow(0, 0, 1, 0), {4, 6, 2}, {2, 3, 1}},
        {"weight 0", withLastRow(0, 0, 1, 0), {4, 6, 0}, {4, 6, 0}},
        {"as good as affine", withLastRow(0, 0, 0, 1 + 5e-7f), {4, 6, 2}, {4, 6, 2}},
        {"doubled weight", withLastRow(0, 0, 0, 2), {4, 6, 2}, {2, 3, 1}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(mapped(c.matrix, c.from), c.to) << c.what;
    // A Zen4dPoint keeps its weight and is not divided.
    EXPECT_EQ(mapped(withLastRow(0, 0, 1, 0), Zen4dPoint(4, 6, 2, 1)), Zen4dPoint(4, 6, 2, 2));
    EXPECT_EQ(mapped(Zen3dMatrix().translate(1, 2, 3, 0), Zen3dVector(1, 1, 1)), Zen3dVector(2, 3, 4));
    // The translation counts as often as the weight says: 1 + 2 * 1 = 3, 1 + 2 * 2 = 5 and 1 + 2 *
    // 3 = 7. A Zen3dVector, above, is translated like a point.
    EXPECT_EQ(mapped(Zen3dMatrix().translate(1, 2, 3, 0), Zen4dPoint(1, 1, 1, 2)), Zen4dPoint(3, 5, 7, 2));
}

TEST(Matrix3d, MapsAVolumeToTheBoxAroundIt)
{
    // The square from -1 to 1 has its corners at a distance of the root of 2 from the axis, and
    // after 45 degrees they lie on x and y. The box has to grow to that size, so mapping two
    // corners would not do.
    Zen3dVolume volume(Zen3dPoint(-1, -1, 0), Zen3dVector(2, 2, 1));
    Zen3dMatrix().rotateZ(45, 0).translate(0, 0, 5, 1).apply(volume);
    EXPECT_THAT(volume.origin, IsNear(-std::sqrt(2), -std::sqrt(2), 5));
    EXPECT_THAT(volume.size, IsNear(2 * std::sqrt(2), 2 * std::sqrt(2), 1));
}

// Stored results are compared with new ones, so every operation of a matrix must round in the same way. In single
// precision, 1e8 + 1 is 1e8.
TEST(Matrix3d, AddsFromLeftToRightEverywhere)
{
    // From left to right, 1e8 + 1 stays 1e8, subtracting 1e8 gives 0, and the last 1 makes 1.
    // Adding in pairs would give 0, and the exact sum is 2.
    const Zen3dMatrix matrix(1e8f, 1, -1e8f, 1, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1);
    const Zen3dMatrix ones(1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1, 1);
    const Zen3dPoint point(1, 1, 1);
    Zen3dPoint together;
    ZenMapPoints(matrix, &point, &together, 1);
    EXPECT_EQ(mapped(matrix, point).x, 1);
    EXPECT_EQ(mapped(matrix, Zen4dPoint(1, 1, 1, 1)).x, 1);
    EXPECT_EQ(together.x, 1);
    EXPECT_EQ((matrix * ones).m[0][0], 1);
}

TEST(Matrix3d, MapsManyPointsExactlyAsOneByOne)
{
    std::vector<Zen3dPoint> points;
    // z runs through the whole numbers from -3 to 3, so the pure perspective matrix below also
    // meets points of weight 0.
    for (int i = 0; i < 100; ++i)
        points.emplace_back(i * 0.37f, 50 - i * 1.13f, i % 7 - 3.0f);
    const Zen3dMatrix view = built(20, 30, 40, Zen3dVector(1, 2, 3));
    for (const Zen3dMatrix& matrix : {view, withLastRow(0, 0, 1, 0) * view, withLastRow(0, 0, 1, 0)}) {
        std::vector<Zen3dPoint> expected = points, together = points;
        for (Zen3dPoint& p : expected)
            matrix.apply(p);
        // Source and target are the same array, so each point must be read completely before it is
        // written.
        ZenMapPoints(matrix, together.data(), together.data(), together.size());
        EXPECT_EQ(together, expected);
    }
}

TEST(Matrix3d, InverseLeadsBackFromEveryView)
{
    for (int ax = 0; ax < 360; ax += 15)
        for (int ay = 0; ay < 360; ay += 15)
            for (int az = 0; az < 360; az += 45) {
                // The steps include the quarter turns, where elements that should be 0 are mere
                // rounding errors. An inverse that divided by one of them would miss the starting
                // point by far more than 1e-4.
                Zen3dMatrix matrix;
                matrix.rotateX(ax, 0).rotateY(ay, 1).rotateZ(az, 1).translate(100, 20, 5, 1);
                Zen3dPoint p = mapped(matrix, Zen3dPoint(1, 2, 3));
                ASSERT_TRUE(matrix.inverse(p));
                ASSERT_LT((p - Zen3dPoint(1, 2, 3)).length(), 1e-4) << ax << " " << ay << " " << az;
            }
}

TEST(Matrix3d, InverseExchangesRowsAndFailsWithoutATrace)
{
    // The first diagonal element is 0, so elimination cannot start without exchanging rows. The
    // other elements are powers of two, which makes the inverse exact and allows comparison
    // without a tolerance.
    Zen3dMatrix matrix(0, 2, 0, 0, 4, 0, 0, 0, 0, 0, 0, 1, 0, 0, 8, 0);
    EXPECT_TRUE(matrix.inverse(matrix));
    EXPECT_EQ(entries(matrix), entries(Zen3dMatrix(0, 0.25f, 0, 0, 0.5f, 0, 0, 0, 0, 0, 0, 0.125f, 0, 0, 1, 0)));

    // z is mapped to 0, so the matrix has no inverse. Each overload must report this and leave its
    // target untouched, be it a matrix or a point.
    const Zen3dMatrix flat(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1);
    const std::vector<float> before = entries(matrix);
    Zen3dPoint point(1, 2, 3);
    Zen4dPoint rational(1, 2, 3, 4);
    EXPECT_FALSE(flat.inverse(matrix));
    EXPECT_FALSE(flat.inverse(point));
    EXPECT_FALSE(flat.inverse(rational));
    EXPECT_EQ(entries(matrix), before);
    EXPECT_EQ(point, Zen3dPoint(1, 2, 3));
    EXPECT_EQ(rational, Zen4dPoint(1, 2, 3, 4));

    EXPECT_TRUE(withLastRow(0, 0, 0, 2).inverse(rational));
    EXPECT_EQ(rational, Zen4dPoint(1, 2, 3, 2));
}

TEST(Matrix3d, DeterminantsMeasureVolume)
{
    EXPECT_EQ(Zen3dMatrix().translate(1, 0, 0, 0).det4(), 1);
    EXPECT_EQ(Zen3dMatrix().scale(2, 3, 4, 0).det4(), 24);
    // det3() takes the upper left three rows and columns: 1 * 3 - 2 * 6 + 3 * 2 = -3.
    const Zen3dMatrix matrix(1, 2, 3, 4, 2, 1, 0, 5, 4, 3, 3, 1, 1, 0, 2, 1);
    EXPECT_EQ(matrix.det3(), -3);
    EXPECT_EQ(matrix.det4(), -87);
}

TEST(Matrix3d, FallsIntoThePartsThatItWasBuiltOf)
{
    // A matrix does not tell which axis was mirrored, so any reflection is reported as all three
    // scales negative. Mirroring x alone equals mirroring everything after a half turn about x,
    // which is why 10 degrees come back as 10 - 180 = -170. At 90 degrees about y, the turns about
    // x and z share one axis; the whole turn is reported as ax, with az at 0.
    const struct {
        const char* what;
        Zen3dMatrix matrix;
        Zen3dVector scale;
        double ax, ay, az;
    } cases[] = {
        {"even scale", built(10, 20, 30, {2, 2, 2}), {2, 2, 2}, 10, 20, 30},
        {"uneven scale", built(-170, -80, 100, {1, 2, 3}), {1, 2, 3}, -170, -80, 100},
        {"mirrored", built(10, 20, 30, {-1, 1, 1}), {-1, -1, -1}, -170, 20, 30},
        {"quarter turn", built(30, 90, 0, {1, 1, 1}), {1, 1, 1}, 30, 90, 0},
        {"quarter turn back", built(30, -90, 0, {1, 1, 1}), {1, 1, 1}, 30, -90, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const Parts parts(c.matrix);
        EXPECT_TRUE(parts.done);
        EXPECT_THAT(parts.scale, IsNear(c.scale.x, c.scale.y, c.scale.z));
        EXPECT_THAT(parts.shear, IsNear(0, 0, 0));
        EXPECT_NEAR(parts.ax, c.ax, 1e-4);
        EXPECT_NEAR(parts.ay, c.ay, 0.05); // the arc sine is coarse near 90 degrees
        EXPECT_NEAR(parts.az, c.az, 1e-4);
        EXPECT_THAT(parts.translation, IsNear(1, 2, 3));
        // Without perspective all four values are 0, the weight included.
        EXPECT_EQ(parts.perspective, Zen4dPoint(0, 0, 0, 0));
    }
}

TEST(Matrix3d, PartsOfAQuarterTurnMadeInStepsMakeItAgain)
{
    // Two turns of 45 degrees make 90 only up to rounding, and there ax and az cannot be told
    // apart. So the angles are not compared with 30 and 20; the matrix built from them must map
    // the axes as the first one does.
    Zen3dMatrix matrix;
    matrix.rotateX(30, 0).rotateY(45, 1).rotateY(45, 1).rotateZ(20, 1);
    const Parts parts(matrix);
    EXPECT_TRUE(parts.done);
    Zen3dMatrix again;
    again.build(Zen3dPoint(), Zen3dVector(), parts.ax, parts.ay, parts.az, parts.scale);
    for (const Zen3dPoint& axis : {kX, kY, kZ})
        EXPECT_LT((mapped(again, axis) - mapped(matrix, axis)).length(), 1e-3);
}

TEST(Matrix3d, PartsIncludeShearAndPerspective)
{
    // The right factor holds the shears above its diagonal: xy 0.5, xz 2 and yz 3. Since factors
    // on the right act first, a point is scaled, then sheared, then turned.
    const Zen3dMatrix sheared =
        built(10, 20, 30, {1, 1, 1}) * Zen3dMatrix(1, 0.5f, 2, 0, 0, 1, 3, 0, 0, 0, 1, 0, 0, 0, 0, 1);
    const Parts parts(sheared * Zen3dMatrix().scale(2, 3, 4, 0));
    EXPECT_TRUE(parts.done);
    EXPECT_THAT(parts.scale, IsNear(2, 3, 4));
    EXPECT_THAT(parts.shear, IsNear(0.5, 2, 3));
    EXPECT_NEAR(parts.ax, 10, 1e-3);

    // Dividing by the last element, 2, leaves a scale of 2, the translation (1, 2, 3) and the last
    // row 0 0 0.5 1.
    const Parts projected(Zen3dMatrix(4, 0, 0, 2, 0, 4, 0, 4, 0, 0, 4, 6, 0, 0, 1, 2)); // all elements are doubled
    EXPECT_TRUE(projected.done);
    EXPECT_THAT(projected.scale, IsNear(2, 2, 2));
    EXPECT_THAT(projected.translation, IsNear(1, 2, 3));
    // These values solve M * p = (0, 0, 0.5, 1), where M is the halved matrix with the last row 0
    // 0 0 1. So w is 1, 2x + 1 = 0 gives -0.5, 2y + 2 = 0 gives -1, and 2z + 3 = 0.5 gives -1.25.
    EXPECT_EQ(projected.perspective, Zen4dPoint(-0.5f, -1, -1.25f, 1));
}

TEST(Matrix3d, WhatCannotBeSplitLeavesNoParts)
{
    // The first matrix has 0 as its last element, by which everything would have to be divided;
    // the second flattens z. Both are refused before any result is written.
    for (const Zen3dMatrix& matrix : {withLastRow(0, 0, 1, 0), Zen3dMatrix().scale(1, 1, 0, 0)}) {
        const Parts parts(matrix);
        EXPECT_FALSE(parts.done);
        EXPECT_EQ(parts.scale, Zen3dVector(7, 7, 7));
        EXPECT_EQ(parts.ax, 7);
        EXPECT_EQ(parts.translation, Zen3dPoint(7, 7, 7));
        EXPECT_EQ(parts.perspective, Zen4dPoint(7, 7, 7, 7));
    }
}

TEST(Matrix3d, IsStoredByRowsAndHandedOverByColumns)
{
    float rows[16], columns[16];
    for (int i = 0; i < 16; ++i)
        rows[i] = static_cast<float>(i);
    Zen3dMatrix matrix(rows);
    EXPECT_EQ(entries(matrix), std::vector<float>(std::begin(rows), std::end(rows)));
    EXPECT_EQ(matrix.m[0][3], 3);
    matrix.transpose(columns);
    EXPECT_THAT(columns, testing::ElementsAre(0, 4, 8, 12, 1, 5, 9, 13, 2, 6, 10, 14, 3, 7, 11, 15));
    // In place, each pair of elements has to be exchanged; plain copying would lose one half of
    // the matrix.
    matrix.transpose(matrix);
    EXPECT_EQ(entries(matrix), std::vector<float>(std::begin(columns), std::end(columns)));
    // The suffix selects the constructor that takes a number; a plain 0 could also stand for a
    // pointer to the elements.
    EXPECT_EQ(entries(Zen3dMatrix(0ul)), std::vector<float>(16, 0));
}

TEST(Matrix3d, IsPrintedRowByRow)
{
    testing::internal::CaptureStdout();
    // The single 0.5 off the diagonal shows that the last row, not the last column, is printed
    // last.
    Zen3dMatrix(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0.5f, 0, 0, 1).print();
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "1.000000 0.000000 0.000000 0.000000 \n"
                                                      "0.000000 1.000000 0.000000 0.000000 \n"
                                                      "0.000000 0.000000 1.000000 0.000000 \n"
                                                      "0.500000 0.000000 0.000000 1.000000 \n\n");
}
