/*
 * Checks how drags of the pointer over a ball become rotations. A press passes the window's size
 * and starts currentMatrix afresh, a drag fills it, and after the release the step is read from
 * lastStepMatrix. The points from arc(), for the drag itself or around an axis, are checked in
 * window pixels.
 */
#include <foundation/near3d.h>
#include <foundation/print2d.h>

#include <zen/trackball.h>

#include <cmath>

namespace {

// Takes the vector by value because apply() changes it in place.
Zen3dVector turned(const Zen3dMatrix& matrix, Zen3dVector v)
{
    matrix.apply(v);
    return v;
}

class TrackBallTest : public testing::Test {
protected:
    TrackBallTest() { ball.ballCentre = {100, 50}; }

    // Leaves the ball pressed, so a test that wants lastStepMatrix has to call trackBallUp()
    // itself.
    void drag(const Zen2dPoint& from, const Zen2dPoint& to)
    {
        ball.trackBallDown(from.x, from.y, 200, 100);
        ball.trackBallDragged(to.x, to.y);
    }

    ZenTrackBall ball;
};

} // namespace

TEST_F(TrackBallTest, TheBallTurnsWithThePointer)
{
    drag({100, 50}, {175, 50}); // from the middle to the right rim: twice the angle, half a turn
    EXPECT_THAT(turned(ball.currentMatrix, {1, 0, 0}), IsNear(-1, 0, 0));
    EXPECT_THAT(turned(ball.currentMatrix, {0, 1, 0}), IsNear(0, 1, 0));

    drag({100, 50}, {100, 40}); // upwards: the side that faces the viewer goes up
    EXPECT_GT(turned(ball.currentMatrix, {0, 0, 1}).y, 0.1f);

    ball.trackBallDown(100, 50, 200, 100);
    EXPECT_THAT(turned(ball.currentMatrix, {1, 2, 3}), IsNear(1, 2, 3));
    ball.trackBallUp();
    EXPECT_THAT(turned(ball.lastStepMatrix, {1, 2, 3}), IsNear(1, 2, 3));
}

TEST_F(TrackBallTest, ItIsRoundInSquareWindowsOnly)
{
    drag({100, 50}, {100, 50});
    EXPECT_EQ(ball.ballRect, Zen2dRect(25, 13, 150, 75));
    ball.trackBallDown(0, 0, 0, 0); // a window without a size
    // Dividing by a radius of 0 would put an infinity or NaN into the matrix.
    ball.trackBallDragged(10, 10);
    EXPECT_TRUE(std::isfinite(ball.currentMatrix.m[0][0]));
}

TEST_F(TrackBallTest, AnAxisRestrictsIt)
{
    // Each axis has length 1. The last press lies on its axis: the ball is 75 pixels in half
    // width, and (145 - 100) / 75 = 0.6, the axis's x.
    const struct {
        const char* what;
        Zen3dVector axis;
        Zen2dPoint press;
    } cases[] = {{"towards the viewer", {0, 0, 1}, {140, 50}},
                 {"away from the viewer", {0, 0, -1}, {140, 50}},
                 {"upright", {0, 1, 0}, {140, 50}},
                 {"slanted", {0.6f, 0, 0.8f}, {140, 50}},
                 {"pressed on it", {0, 0, 1}, {100, 50}},
                 {"pressed on a slanted one", {0.6f, 0, 0.8f}, {145, 50}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        ball.initAxis(1, &c.axis);
        drag(c.press, {120, 20});
        EXPECT_THAT(turned(ball.currentMatrix, c.axis), IsNear(c.axis.x, c.axis.y, c.axis.z));
        ball.trackBallUp();
        EXPECT_THAT(turned(ball.lastStepMatrix, c.axis), IsNear(c.axis.x, c.axis.y, c.axis.z));

        unsigned int count;
        const Zen2dPoint* const path = ball.arc(count, c.axis);
        ASSERT_EQ(count, 34u);
        // The ends lie opposite each other on a ball of 150 by 75, so they are at least about 75
        // apart; 70 leaves room for rounding.
        EXPECT_GT(std::hypot(path[0].x - path[33].x, path[0].y - path[33].y), 70)
            << "half a circle, seen from the front";
    }
}

TEST_F(TrackBallTest, ThePathAroundTheViewIsHalfTheRim)
{
    drag({140, 50}, {120, 20});
    unsigned int count;
    const Zen2dPoint* const path = ball.arc(count, {0, 0, 1});
    // The path runs from the top over the right rim to the bottom, at 50 + 37.5 = 87.5 before
    // rounding.
    EXPECT_EQ(path[0], Zen2dPoint(100, 13));
    EXPECT_EQ(path[16], Zen2dPoint(175, 50));
    EXPECT_EQ(path[33].x, 100);
    EXPECT_NEAR(path[33].y, 87, 1);
}

TEST_F(TrackBallTest, TheArcOfADragStaysOnTheBall)
{
    drag({60, 50}, {140, 50});
    unsigned int count;
    const Zen2dPoint* arc = ball.arc(count);
    ASSERT_EQ(count, 17u);
    EXPECT_EQ(arc[0], Zen2dPoint(60, 50));
    EXPECT_NEAR(arc[16].x, 140, 1);
    // 80 pixels in 16 steps are about 5 a step, so rounding cannot make neighbours equal.
    for (unsigned int i = 1; i < count; ++i)
        EXPECT_GT(arc[i].x, arc[i - 1].x) << "at " << i;
}
