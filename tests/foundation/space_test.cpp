/*
 * Checks the 3D values: vectors in spherical form, points in screen and homogeneous form, and the
 * rectangles and volumes around them. Results that floats hold exactly are compared with
 * EXPECT_EQ, while those that go through angles or tiny divisors get a tolerance.
 */
#include "near3d.h"
#include "print2d.h"

#include <climits>
#include <cmath>

TEST(Space, SphericalCoordinatesGoBothWays)
{
    // Angles are in degrees: theta turns from the x axis towards y and stays positive, so (0, -1,
    // 0) has 270 and not -90; phi is measured from the z axis. Where theta has no meaning, on the
    // z axis and for the zero vector, it is 0. The last vector has length 2 and z / rho = -0.707,
    // hence phi = 135.
    const struct {
        Zen3dVector vector;
        double theta, phi;
        float rho;
    } cases[] = {
        {{0, 0, 0}, 0, 0, 0},     {{0, 2, 0}, 90, 90, 2},
        {{-1, 0, 0}, 180, 90, 1}, {{0, -1, 0}, 270, 90, 1},
        {{0, 0, 1}, 0, 0, 1},     {{1, -1, 0}, 315, 90, std::sqrt(2.0f)},
        {{0, 0, -2}, 0, 180, 2},  {{-1, -1, -std::sqrt(2.0f)}, 225, 135, 2},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::PrintToString(c.vector));
        double theta, phi;
        float rho;
        c.vector.getSpherical(theta, phi, rho);
        EXPECT_NEAR(theta, c.theta, 1e-4);
        EXPECT_NEAR(phi, c.phi, 1e-4);
        EXPECT_FLOAT_EQ(rho, c.rho);

        Zen3dVector back;
        // The way back starts from the angles in the table, not from those just computed, so that
        // two opposite errors cannot cancel out.
        back.setSpherical(c.theta, c.phi, c.rho);
        EXPECT_THAT(back, IsNear(c.vector.x, c.vector.y, c.vector.z));
    }
}

TEST(Space, PointsLoseTheirFractionOnTheScreenButNotTheirSide)
{
    // Fractions are cut off towards zero, so -1.7 becomes -1 and not -2.
    EXPECT_EQ(Zen3dPoint(-1.7f, 2.9f, 5).to2dPoint(), Zen2dPoint(-1, 2));
    // Values beyond the range of int stop at its ends; a wrapped value would put a far point on
    // the opposite side of the screen.
    EXPECT_EQ(Zen3dPoint(5e12f, -5e12f, 0).to2dPoint(), Zen2dPoint(INT_MAX, INT_MIN));
    // NaN becomes 0. 2147483520 is the greatest float below 2^31, so it still fits and must come
    // through unchanged.
    EXPECT_EQ(Zen3dPoint(NAN, 2147483520.0f, 0).to2dPoint(), Zen2dPoint(0, 2147483520));
}

TEST(Space, RationalPointsAreDividedByAWeightThatIsNeverNearZero)
{
    EXPECT_EQ(Zen3dPoint(1, 2, 3).to4dPoint(), Zen4dPoint(1, 2, 3, 1));
    EXPECT_EQ(Zen4dPoint(1, 2, 3, 2).to3dPoint(), Zen3dPoint(0.5f, 1, 1.5f));
    EXPECT_EQ(Zen4dPoint(1, 2, 3, -2).to3dPoint(), Zen3dPoint(-0.5f, -1, -1.5f));
    // A weight this close to zero is replaced by 1e-6, and by a positive one even if it was
    // negative: 1 / 1e-6 = 1e6. The weight -2 above keeps its sign.
    EXPECT_THAT(Zen4dPoint(1, 2, 3, 0).to3dPoint(), IsNear(1e6, 2e6, 3e6));
    EXPECT_THAT(Zen4dPoint(1, 2, 3, -1e-9f).to3dPoint(), IsNear(1e6, 2e6, 3e6));
}

TEST(Space, RectanglesHoldTheirEdges)
{
    const Zen3dRect rect(0, 0, 4, 2);
    EXPECT_TRUE(rect.contains(4, 2));
    EXPECT_FALSE(rect.contains(4.001f, 2));
    EXPECT_FALSE(rect.contains(1, -0.001f));
    EXPECT_TRUE(rect.contains(rect));
    // It starts inside but ends at y = 1 + 1.5 = 2.5, beyond the edge at 2.
    EXPECT_FALSE(rect.contains(Zen3dRect(1, 1, 1, 1.5f)));
}

TEST(Space, RectanglesJoinMeetAndBecomeSquare)
{
    EXPECT_EQ(Zen3dRect().extendBy(5, 5), Zen3dRect(0, 0, 5, 5));
    EXPECT_EQ(Zen3dRect(1, 1, 2, 2).extendBy(-1, 2), Zen3dRect(-1, 1, 4, 2));
    EXPECT_EQ(Zen3dRect(0, 0, 1, 1).extendBy(Zen3dRect(2, -3, 1, 1)), Zen3dRect(0, -3, 3, 4));
    EXPECT_EQ(Zen3dRect(0, 0, 4, 4).intersection(Zen3dRect(1, 2, 9, 1)), Zen3dRect(1, 2, 3, 1));
    EXPECT_EQ(Zen3dRect(0, 0, 1, 1).intersection(Zen3dRect(2, 2, 1, 1)), Zen3dRect(2, 2, 0, 0));
    // Both squares keep the centre (2, 1). With 0 the shorter side grows to 4, and with 1 the
    // longer one shrinks to 2.
    EXPECT_EQ(Zen3dRect(0, 0, 4, 2).square(0), Zen3dRect(0, -1, 4, 4));
    EXPECT_EQ(Zen3dRect(0, 0, 4, 2).square(1), Zen3dRect(1, 0, 2, 2));
}

TEST(Space, VolumesHoldTheirFacesAndGrowAroundWhatIsAdded)
{
    // A volume without size still counts as the point where it is, so adding (1, 2, 3) spans the
    // space from there to (5, 5, 5).
    Zen3dVolume volume(Zen3dPoint(5, 5, 5), Zen3dVector());
    volume.extendBy(Zen3dPoint(1, 2, 3));
    EXPECT_EQ(volume, Zen3dVolume(Zen3dPoint(1, 2, 3), Zen3dVector(4, 3, 2)));
    EXPECT_TRUE(volume.contains(Zen3dPoint(5, 3, 4)));
    EXPECT_TRUE(volume.contains(volume));
    EXPECT_FALSE(volume.contains(Zen3dPoint(3, 3, 5.001f)));

    const Zen3dVolume other(Zen3dPoint(2, 0, 4), Zen3dVector(1, 1, 9));
    EXPECT_FALSE(volume.contains(other));
    // The other volume reaches from (2, 0, 4) to (3, 1, 13), so the result ends at z = 13 and is
    // 13 - 3 = 10 deep.
    volume.extendBy(other);
    EXPECT_EQ(volume, Zen3dVolume(Zen3dPoint(1, 0, 3), Zen3dVector(4, 5, 10)));
    EXPECT_TRUE(volume.contains(other));

    EXPECT_EQ(Zen3dVolume().extendBy(Zen3dPoint(5, 5, 5)), Zen3dVolume(Zen3dPoint(), Zen3dVector(5, 5, 5)));
}

TEST(Space, CornersComeFaceByFaceAndMapped)
{
    Zen3dPoint corners[8];
    const Zen3dVolume volume(Zen3dPoint(1, 2, 3), Zen3dVector(10, 20, 30));
    volume.getVertex(corners, Zen3dMatrix().translate(100, 0, 0, 0));
    // ElementsAre also checks the order: round the face at the lower z, starting with y, and then
    // the same round at the upper z.
    EXPECT_THAT(corners, testing::ElementsAre(Zen3dPoint(101, 2, 3), Zen3dPoint(101, 22, 3), Zen3dPoint(111, 22, 3),
                                              Zen3dPoint(111, 2, 3), Zen3dPoint(101, 2, 33), Zen3dPoint(101, 22, 33),
                                              Zen3dPoint(111, 22, 33), Zen3dPoint(111, 2, 33)));
}
