/*
 * Checks how a pointer position becomes a place for a dragged handle: along a line, within a
 * plane, or freely at a fixed depth. The tests fill in a dragger, call onButtonDragged with a
 * pointer in screen coordinates and compare the point it hands back, which is in the coordinates
 * of the actor. The return value counts too: a line dragger tells which end was passed, the others
 * whether the button is down.
 */
#include <foundation/near3d.h>

#include <zen/dragger.h>

namespace {

// Both pairs of ends get the same points and fromScreen is left alone, so screen and actor
// coordinates coincide.
Zen3dLineDragger between(const Zen3dPoint& a, const Zen3dPoint& b)
{
    Zen3dLineDragger dragger;
    dragger.handleEnd = dragger.handleEndOnScreen = a;
    dragger.fixedEnd = dragger.fixedEndOnScreen = b;
    dragger.span = Zen3dVolume(a, {});
    dragger.span.extendBy(b);
    return dragger;
}

} // namespace

TEST(LineDragger, KeepsToItsLine)
{
    // The last two lines are seen end on, or nearly so, and leave the handle where it is. In the
    // last one the ends are some 0.00006 apart in x; dividing the pointer's 40 by that would throw
    // z to about 33 million.
    struct {
        const char* what;
        Zen3dPoint a, b;
        Zen2dPoint pointer;
        Zen3dPoint expected;
        // 0 between the ends, 1 past the handle, 2 past the fixed end. The result is not held back
        // at either: x 150 is 1.5 times the way to 100, so z is 1.5 * 50 = 75.
        unsigned long beyond;
    } const cases[] = {
        {"beside it", {0, 0, 0}, {100, 0, 50}, {50, 30}, {50, 0, 25}, 0},
        {"beyond the fixed end", {0, 0, 0}, {100, 0, 50}, {150, 0}, {150, 0, 75}, 2},
        {"beyond the handle", {0, 0, 0}, {100, 0, 50}, {-50, 0}, {-50, 0, -25}, 1},
        {"upright on the screen", {10, 0, 0}, {10, 100, 50}, {40, 50}, {10, 50, 25}, 0},
        {"straight at the viewer", {10, 20, 0}, {10, 20, 50}, {40, 50}, {10, 20, 0}, 0},
        {"so but for rounding", {500, 20, 0}, {500.00006f, 20, 50}, {540, 50}, {500, 20, 0}, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Zen3dPoint result;
        EXPECT_EQ(between(c.a, c.b).onButtonDragged(c.pointer, result), c.beyond);
        EXPECT_THAT(result, IsNear(c.expected.x, c.expected.y, c.expected.z));
    }
}

TEST(LineDragger, IsSeenThroughTheCamera)
{
    Zen3dMatrix toScreen, fromScreen;
    toScreen.scale(2, 2, 2, 0).translate(10, 20, 30, 1);
    toScreen.inverse(fromScreen);
    // The matrix takes p to 2p + (10, 20, 30), so the ends are seen at (10, 20) and (210, 20).
    // Pointer x 110 is halfway between them, whatever its y.
    Zen3dLineDragger dragger = between({0, 0, 0}, {100, 0, 50});
    dragger.fromScreen = &fromScreen;
    for (Zen3dPoint* end : {&dragger.handleEndOnScreen, &dragger.fixedEndOnScreen})
        toScreen.apply(*end);
    Zen3dPoint result;
    EXPECT_EQ(dragger.onButtonDragged({110, 70}, result), 0u);
    EXPECT_THAT(result, IsNear(50, 0, 25));

    Zen3dPoint end;
    EXPECT_EQ(dragger.userVertex(end, 0), 1u);
    EXPECT_EQ(end, dragger.handleEnd);
    EXPECT_EQ(dragger.userVertex(end, 1), 1u);
    EXPECT_EQ(end, dragger.fixedEnd);
    EXPECT_EQ(dragger.userVertex(end, 2), 0u);
}

TEST(PlaneDragger, KeepsToItsPlane)
{
    Zen3dPlaneDragger dragger;
    Zen3dMatrix moved;
    moved.translate(0, 0, 10, 0);
    // The plane is z = 30 and pulls the start down from 99. The actor is lifted by 10, so the
    // plane lies at 30 - 10 = 20 in its own coordinates.
    dragger.initPlaneDragger(Zen3dPlane({0, 0, 1}, -30), {5, 5, 99}, ZenNowhere, nullptr, nullptr, &moved, 3);
    EXPECT_EQ(dragger.vertex, Zen3dPoint(5, 5, 30));

    Zen3dPoint result;
    EXPECT_EQ(dragger.onButtonDragged({7, 8}, result), 0u);
    EXPECT_EQ(result, Zen3dPoint(7, 8, 20)) << "in the coordinates of the actor";
    dragger.onButtonDown({7, 8}, nullptr);
    EXPECT_EQ(dragger.onButtonDragged({7, 8}, result), 1u);
}

TEST(PlaneDragger, GoesToWhereThePointerShowsThePlane)
{
    Zen3dMatrix toScreen, fromScreen;
    toScreen.scale(2, 2, 2, 0).translate(10, 20, 30, 1);
    toScreen.inverse(fromScreen);
    const float half = std::sqrt(0.5f);
    Zen3dPlaneDragger dragger; // moves things in a plane that rises to the right
    dragger.initPlaneDragger(Zen3dPlane({-half, 0, half}, 0), {5, 1, 5}, ZenRight, &toScreen, &fromScreen, nullptr, 3);
    EXPECT_EQ(dragger.position, ZenRight);
    EXPECT_EQ(dragger.index, 3);
    EXPECT_FLOAT_EQ(dragger.depth, 2 * 5 + 30);
    Zen3dPoint result;
    dragger.onButtonDragged({10 + 2 * 5, 20 + 2 * 7}, result);
    EXPECT_THAT(result, IsNear(5, 7, 5));
    // The drag before this one kept the starting x, where a fixed depth would do as well. At x 9
    // the plane z = x gives 9, a fixed depth would still give 5.
    dragger.onButtonDragged({10 + 2 * 9, 20 + 2 * 7}, result);
    EXPECT_THAT(result, IsNear(9, 7, 9));
}

TEST(Dragger, FollowsThePointerAndSaysWhetherItIsPressed)
{
    Zen2dDragger flat;
    Zen3dDragger deep;
    deep.depth = 7;
    const auto drag = [&] {
        Zen2dPoint point;
        Zen3dPoint deepPoint;
        const unsigned long isDown = flat.onButtonDragged({3, 4}, point);
        EXPECT_EQ(deep.onButtonDragged({3, 4}, deepPoint), isDown);
        EXPECT_EQ(point, Zen2dPoint(3, 4));
        EXPECT_EQ(deepPoint, Zen3dPoint(3, 4, 7));
        return isDown;
    };
    EXPECT_EQ(drag(), 0u);
    flat.onButtonDown({3, 4}, nullptr);
    deep.onButtonDown({3, 4}, nullptr);
    EXPECT_EQ(drag(), 1u);
    flat.onButtonUp();
    deep.onButtonUp();
    EXPECT_EQ(drag(), 0u);
}
