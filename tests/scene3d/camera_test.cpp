/*
 * Checks a camera by its numbers instead of by pictures: where it stands, how its mapping sends
 * points into the cube from -1 to 1, what it refuses, how it fits a world, and which rays it sends
 * through pixels. CameraOwner plays the scene that a camera reports to: it writes the calls it
 * gets into one string, and supplies the window matrix and the contents that the camera asks for.
 * seenBy takes a point through orientation and mapping, and so gives the tests of fitting and of
 * rays a result to compare that does not come from the methods under test.
 */
#include "foundation/near3d.h"
#include "geometry3d/arrays.h"

#include <zen/camera.h>

#include <functional>
#include <utility>

namespace {

// Shows what its camera sees in a window of 100 x 100 pixels, or of another size.
class CameraOwner final : public ZenCameraOwner {
public:
    void updateSceneOrientation(const ZenCamera*) override { calls += "orientation "; }
    void updateSceneMapping(const ZenCamera*) override { calls += "mapping "; }
    void updateSceneRatio(const ZenCamera*) override { calls += "ratio "; }
    // Returns 0 while isChanging is set, which tells the camera that a change is already under
    // way. The camera then leaves out endCameraChange, as the expected "begin orientation mapping
    // " without "end " shows.
    unsigned long beginCameraChange() override
    {
        calls += "begin ";
        return !isChanging;
    }
    void endCameraChange() override { calls += "end "; }
    const Zen3dMatrix& windowToDevice() const override { return m_windowToDevice; }
    void setSides(float width, float height) // the sides of the window in the cube that the camera maps to
    {
        // A pixel x becomes 0.02 x - width, and y is turned round because pixels count downwards.
        // With a width of 0.3, pixel 0 lands at -0.3 and pixel 15 at 0, so such a window is 30
        // pixels wide.
        m_windowToDevice = Zen3dMatrix(0.02f, 0, 0, -width, 0, -0.02f, 0, height, 0, 0, 1, 0, 0, 0, 0, 1);
    }
    // Leaves the volume as it was and returns 0 when there is no world, so the caller has to look
    // at the result before it uses the volume.
    unsigned long cameraContents(Zen3dVolume& volume) const override
    {
        if (hasWorld)
            volume = contents;
        return hasWorld;
    }

    Zen3dVolume contents;
    bool hasWorld = true, isChanging = false;
    std::string calls;

private:
    // The same matrix as after setSides(1, 1): pixels 0 to 100 become -1 to 1.
    Zen3dMatrix m_windowToDevice{0.02f, 0, 0, -1, 0, -0.02f, 0, 1, 0, 0, 1, 0, 0, 0, 0, 1};
};

Zen3dPoint seenBy(const ZenCamera& camera, Zen3dPoint point) // returns coordinates between -1 and 1 in the view
{
    // The order matters: the mapping expects a point as the eye sees it, and the orientation is
    // what brings it there. Both change the point in place, which is why it is passed by value.
    camera.orientation().apply(point);
    camera.mapping().apply(point);
    return point;
}

MATCHER_P(IsWindow, window, "")
{
    // The tolerance lets expected values be written with three decimals, such as 0.366.
    const auto isNear = [](float a, float b) { return std::fabs(a - b) < 1e-3; };
    return isNear(arg.x, window.x) && isNear(arg.y, window.y) && isNear(arg.w, window.w) && isNear(arg.h, window.h);
}

// Half the diagonal of the cube from -1 to 1, the square root of 1 + 1 + 1.
const float kRoot = std::sqrt(3.0f);
constexpr Zen3dVector kUp(0, 1, 0);

TEST(Camera, LooksAtTheOriginAtFirst)
{
    // The printed lookat is a direction and not a point. The near distance of -10 puts the near
    // plane behind the eye, which a parallel projection allows.
    const ZenCamera camera;
    EXPECT_EQ(printedBy([&] { camera.print(); }), "Camera : \n"
                                                  "\t- orthographic\n"
                                                  "\t- ratio    : yes\n"
                                                  "\t- eye      : <0.000000, 0.000000, 1.000000>\n"
                                                  "\t- lookat   : <0.000000, 0.000000, -1.000000>\n"
                                                  "\t- lookup   : <0.000000, 1.000000, 0.000000>\n"
                                                  "\t- viewport : <-1.000000, -1.000000, 2.000000, 2.000000>\n"
                                                  "\t- Near     : -10.000000\n"
                                                  "\t- Far      : 10.000000\n");
}

TEST(Camera, StandsWhereItIsPut)
{
    const struct {
        const char* what;
        // A translation moves the world and not the eye: translate(1, 0, 0) takes the eye from x =
        // 0 to x = -1.
        std::function<void(ZenCamera&)> place;
        // For a side, the distance counts from the face of the cube from -1 to 1 that is looked
        // at: front with 2 gives z = 1 + 2 = 3.
        Zen3dPoint eye;
        // Both are expected with length 1 and at right angles to each other, whatever was given.
        // An up of (0, 3, 4) for an eye that looks along z loses its z part and becomes (0, 1, 0).
        Zen3dVector ahead, up;
    } cases[] = {
        {"eye and point",
         [](auto& c) { c.lookAt(Zen3dPoint(3, 4, 5), Zen3dPoint(3, 4, 0), kUp); },
         {3, 4, 5},
         {0, 0, -1},
         {0, 1, 0}},
        {"up that leans",
         [](auto& c) { c.lookAt(Zen3dPoint(0, 0, -2), Zen3dPoint(), Zen3dVector(0, 3, 4)); },
         {0, 0, -2},
         {0, 0, 1},
         {0, 1, 0}},
        {"no angles", [](auto& c) { c.lookAt(2, 0, 0, 0); }, {0, 0, 2}, {0, 0, -1}, {0, 1, 0}},
        {"incidence", [](auto& c) { c.lookAt(2, 0, 90, 0); }, {0, -2, 0}, {0, 1, 0}, {0, 0, 1}},
        {"azimuth", [](auto& c) { c.lookAt(2, 90, 90, 0); }, {2, 0, 0}, {-1, 0, 0}, {0, 0, 1}},
        {"twist", [](auto& c) { c.lookAt(2, 0, 0, 90); }, {0, 0, 2}, {0, 0, -1}, {-1, 0, 0}},
        {"front", [](auto& c) { c.lookAt(ZenFront, 2); }, {0, 0, 3}, {0, 0, -1}, {0, 1, 0}},
        {"back", [](auto& c) { c.lookAt(ZenBack, 2); }, {0, 0, -3}, {0, 0, 1}, {0, 1, 0}},
        {"top", [](auto& c) { c.lookAt(ZenTop, 2); }, {0, 3, 0}, {0, -1, 0}, {0, 0, 1}},
        {"bottom", [](auto& c) { c.lookAt(ZenBottom, 2); }, {0, -3, 0}, {0, 1, 0}, {0, 0, 1}},
        {"left", [](auto& c) { c.lookAt(ZenLeft, 2); }, {-3, 0, 0}, {1, 0, 0}, {0, 1, 0}},
        {"right", [](auto& c) { c.lookAt(ZenRight, 2); }, {3, 0, 0}, {-1, 0, 0}, {0, 1, 0}},
        {"translation", [](auto& c) { c.translate(1, 0, 0); }, {-1, 0, 1}, {0, 0, -1}, {0, 1, 0}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        ZenCamera camera;
        camera.position(); // the camera remembers the position, and must forget it with the next change
        c.place(camera);
        // Copied before the new position is asked for, so that a remembered position from before
        // the change would show in the copy too.
        const ZenCamera copy(camera);
        for (const ZenCamera* each : {&std::as_const(camera), &copy}) {
            EXPECT_THAT(each->position(), IsNear(c.eye.x, c.eye.y, c.eye.z));
            EXPECT_THAT(each->lookAt(), IsNear(c.ahead.x, c.ahead.y, c.ahead.z));
            EXPECT_THAT(each->lookUp(), IsNear(c.up.x, c.up.y, c.up.z));
        }
    }
}

TEST(Camera, ShowsWhatItsProjectionTakesIn)
{
    const struct {
        const char* what;
        std::function<void(ZenCamera&)> project;
        unsigned long perspective;
        // Given as the eye sees them, with z growing towards the viewer, so a near distance of -5
        // is z = 5. In a frustum the corner grows with the distance: the right edge 2 at distance
        // 2 becomes 2 * 8 / 2 = 8 at distance 8.
        Zen3dPoint nearCorner, farCorner; // the lower left and the upper right corner that the eye sees
        Zen3dRect window;
    } cases[] = {
        {"parallel",
         [](auto& c) { c.orthographic(Zen3dRect(1, 2, 3, 4), -5, 6); },
         0,
         {1, 2, 5},
         {4, 6, -6},
         {1, 2, 3, 4}},
        {"frustum",
         [](auto& c) { c.perspective(Zen3dRect(-1, 0, 3, 1), 2, 8); },
         1,
         {-1, 0, -2},
         {8, 4, -8},
         {-1, 0, 3, 1}},
        {"field of view", [](auto& c) { c.perspective(90, 2, 3, 6); }, 1, {-6, -3, -3}, {12, 6, -6}, {-6, -3, 12, 6}},
        {"half the window",
         [](auto& c) { c.zoom(0.5f); },
         0,
         {-0.5f, -0.5f, 10},
         {0.5f, 0.5f, -10},
         {-0.5f, -0.5f, 1, 1}},
        {"half a frustum",
         [](auto& c) {
             c.perspective(Zen3dRect(-1, 0, 4, 2), 1, 2);
             // A zoom keeps the middle: the window of 4 x 2 around (1, 1) shrinks to 2 x 1, with
             // its lower left corner at (0, 0.5).
             c.zoom(0.5f);
         },
         1,
         {0, 0.5f, -1},
         {4, 3, -2},
         {0, 0.5f, 2, 1}},
        {"nothing left", [](auto& c) { c.zoom(0); }, 0, {-1, -1, 10}, {1, 1, -10}, {-1, -1, 2, 2}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        ZenCamera camera;
        // Nothing may be printed, not even for zoom(0), which is ignored and leaves the window as
        // it was.
        EXPECT_EQ(printedBy([&] { c.project(camera); }), "");
        EXPECT_EQ(camera.perspective(), c.perspective);
        EXPECT_THAT(camera.viewport(), IsWindow(c.window));
        // Copies, because apply overwrites its argument and the cases are constant.
        Zen3dPoint nearCorner = c.nearCorner, farCorner = c.farCorner;
        camera.mapping().apply(nearCorner);
        camera.mapping().apply(farCorner);
        EXPECT_THAT(nearCorner, IsNear(-1, -1, -1));
        EXPECT_THAT(farCorner, IsNear(1, 1, 1));
    }
}

TEST(Camera, StaysAsItIsWhenItCannotFollow)
{
    const struct {
        std::function<void(ZenCamera&)> change;
        const char* message;
    } cases[] = {
        {[](auto& c) { c.perspective(180.5, 1, 1, 2); },
         "ZenCamera::perspective : Fovy value outbounds [0.0, 180.0]\n"},
        {[](auto& c) { c.perspective(0, 1, 1, 2); }, "ZenCamera::perspective : Rectangle width equals 0.\n"},
        {[](auto& c) { c.perspective(Zen3dRect(0, 0, 1, 1), 0, 10); },
         "ZenCamera::perspective: Near and far must be positive (>).\n"},
        {[](auto& c) { c.perspective(Zen3dRect(0, 0, 1, 0), 1, 1); },
         "ZenCamera::perspective : Rectangle height equals 0.\n"},
        {[](auto& c) { c.orthographic(Zen3dRect(0, 0, 1, 1), -1, -1); },
         "ZenCamera::orthographic : Near equals far.\n"},
        {[](auto& c) { c.lookAt(ZenCentre, 1); }, "ZenCamera::lookAt : Bad position argument.\n"},
    };
    for (const auto& c : cases) {
        ZenCamera camera;
        // One refusal gives one message: where the height is 0 and near equals far as well, the
        // height alone is reported.
        EXPECT_EQ(printedBy([&] { c.change(camera); }), c.message);
        // Compares all that print shows with a new camera, so a change that was carried out
        // halfway before the refusal is noticed.
        EXPECT_EQ(printedBy([&] { camera.print(); }), printedBy([] { ZenCamera().print(); })) << c.message;
    }
}

TEST(Camera, SaysOnceThatItsOrientationCannotBeTakenBack)
{
    ZenCamera camera;
    // The eye and the point it looks at are the same, so there is no direction to look in and the
    // matrix has no inverse.
    camera.lookAt({1, 2, 3}, {1, 2, 3}, {0, 1, 0});
    EXPECT_EQ(printedBy([&] { camera.position(); }), "## Camera orientation: singular matrix (can't be inversed).\n");
    // The failed attempt is remembered like a position, so the second question is answered without
    // a message.
    EXPECT_EQ(printedBy([&] { camera.position(); }), "");
}

TEST(Camera, FitsAllThatThereIs)
{
    ZenCamera camera;
    camera.viewAll(1);
    // Without an owner the camera fits a sphere of radius 1.732 around the origin. The eye stands
    // 1 + 1.732 away, so the near plane at 1 and the far plane at 1 + 3.464 just touch the sphere.
    EXPECT_THAT(camera.position(), IsNear(0, 0, 1 + kRoot));
    EXPECT_THAT(camera.viewport(), IsWindow(Zen3dRect(-kRoot, -kRoot, 2 * kRoot, 2 * kRoot)));
    EXPECT_FLOAT_EQ(camera.nearDistance(), 1);
    EXPECT_FLOAT_EQ(camera.farDistance(), 1 + 2 * kRoot);

    camera.perspective(60, 1, 1, 2);
    camera.viewAll(1);
    EXPECT_THAT(camera.position(), IsNear(0, 0, 1 + kRoot));
    EXPECT_THAT(camera.viewport(), IsWindow(Zen3dRect(-0.366f, -0.366f, 0.732f, 0.732f)));
    EXPECT_NEAR(camera.farDistance(), 7.196, 1e-3);

    CameraOwner scene;
    camera.setOwner(&scene);
    scene.contents = Zen3dVolume({10, 0, 0}, {40, 1, 1}); // wide
    camera.viewAll(1);
    // The eye is above the middle of the box: x = 10 + 40 / 2 and y = 0.5. Half of the diagonal is
    // the root of 40 * 40 + 1 + 1, divided by 2, which is about 20.01.
    EXPECT_THAT(camera.position(), IsNear(30, 0.5, 1 + std::sqrt(1602) / 2 + 1));
    // A cube, a box that is much deeper than wide, one without depth, and a tall one away from the
    // origin.
    const Zen3dVolume worlds[] = {
        {{-1, -1, -1}, {2, 2, 2}}, {{-1, -1, -20}, {2, 2, 40}}, {{3, -1, 0}, {9, 2, 0}}, {{0, 0, 5}, {1, 7, 1}}};
    const struct {
        float width, height;
    } windows[] = {{1, 1}, {0.3f, 1}, {1, 0.4f}};
    for (const Zen3dVolume& world : worlds)
        for (const auto& [width, height] : windows)
            for (const bool isPerspective : {false, true}) {
                // Set anew each time, because viewAll keeps the kind of projection and replaces
                // its numbers, so the case before would otherwise decide what is tested.
                isPerspective ? camera.perspective(60, 1, 1, 2) : camera.orthographic({-1, -1, 2, 2}, 1, 2);
                scene.contents = world;
                scene.setSides(width, height);
                camera.viewAll(1);
                float fill = 0;
                for (unsigned int i = 0; i < 8; ++i) {
                    // The three bits of i choose the side in x, y and z: i = 5, binary 101, is the
                    // corner with the full width and depth but no height.
                    const Zen3dVector way(i & 1 ? world.size.x : 0, i & 2 ? world.size.y : 0, i & 4 ? world.size.z : 0);
                    const Zen3dPoint corner = seenBy(camera, world.origin + way);
                    // The largest share of the window that a corner reaches. A corner at x = 0.27
                    // in a window with the side 0.3 gives 0.9, and 1 would touch the edge.
                    fill = std::max({fill, std::fabs(corner.x) / width, std::fabs(corner.y) / height});
                    // A corner may lie right on the near or far plane, where rounding can carry it
                    // a little past 1.
                    EXPECT_LE(std::fabs(corner.z), 1.001f);
                }
                EXPECT_LT(fill, 1) << world.size.z << ' ' << width << ' ' << height << isPerspective;
                // With perspective the world has to fill at least 96 percent in one direction; the
                // parallel limit merely rules out a world that has shrunk to almost nothing.
                EXPECT_GE(fill, isPerspective ? 0.96f : 0.01f) << world.size.z << ' ' << width << ' ' << height;
            }
    camera.perspective(60, 1, 1, 2);

    scene.contents = Zen3dVolume();
    EXPECT_EQ(printedBy([&] { camera.viewAll(1); }), "ZenCamera::perspective : Rectangle width equals 0.\n");
    // With no world at all viewAll has to give up before it changes anything, so the owner hears
    // nothing.
    scene.hasWorld = false;
    scene.calls.clear();
    camera.viewAll(1);
    EXPECT_EQ(scene.calls, "");
}

TEST(Camera, TellsItsSceneOfEachChange)
{
    CameraOwner scene;
    scene.contents = Zen3dVolume({2, 2, 2}, {2, 2, 2});
    ZenCamera camera;
    camera.setOwner(&scene);
    const struct {
        const char* what;
        std::function<void(ZenCamera&)> change;
        const char* calls;
    } cases[] = {
        {"point", [](auto& c) { c.lookAt(Zen3dPoint(3, 4, 5), Zen3dPoint(3, 4, 0), kUp); }, "orientation "},
        {"angles", [](auto& c) { c.lookAt(3, 10, 20, 30); }, "orientation "},
        {"side", [](auto& c) { c.lookAt(ZenTop, 3); }, "orientation "},
        {"translation", [](auto& c) { c.translate(1, 2, 3); }, "orientation "},
        {"frustum", [](auto& c) { c.perspective(60, 1, 1, 2); }, "mapping "},
        {"zoom", [](auto& c) { c.zoom(2); }, "mapping "},
        {"matrix", [](auto& c) { c.mapping(Zen3dMatrix()); }, "mapping "},
        {"same ratio", [](auto& c) { c.keepRatio(1); }, ""},
        {"ratio", [](auto& c) { c.keepRatio(0); }, "ratio "},
        {"all at once", [](auto& c) { c.defaultCamera(); }, "begin orientation mapping end "},
        {"refusal", [](auto& c) { c.zoom(0); }, ""},
    };
    // One camera goes through the cases in this order, and some build on those before: "same
    // ratio" counts on a ratio of 1, and "all at once" follows the case that sets it to 0.
    for (const auto& c : cases) {
        scene.calls.clear();
        c.change(camera);
        EXPECT_EQ(scene.calls, c.calls) << c.what;
    }
    // defaultCamera has put back the ratio that an earlier case had set to 0, although it did not
    // report that with a call of its own.
    EXPECT_EQ(camera.ratio(), 1u);
    camera.lookAt(ZenLeft, 1);
    // The world reaches from 2 to 4 in each direction. The eye stands 1 to the left of it, at x =
    // 2 - 1, level with the middle at y = z = 3.
    EXPECT_THAT(camera.position(), IsNear(1, 3, 3));

    scene.isChanging = true;
    scene.calls.clear();
    camera.defaultCamera();
    EXPECT_EQ(scene.calls, "begin orientation mapping ");
    // A copy does not take over the owner, so its changes are not reported to the scene.
    ZenCamera copy(camera);
    scene.calls.clear();
    copy.defaultCamera();
    EXPECT_EQ(scene.calls, "");
}

TEST(CameraRay, PassesThroughAllThatIsSeenAtItsPixel)
{
    CameraOwner scene;
    ZenCamera camera;
    camera.setOwner(&scene);
    const std::function<void()> projections[] = {
        [&] {
            camera.orthographic({-1, -2, 5, 3}, -10, 10);
        },
        [&] {
            camera.perspective({-1, -0.5f, 1.5f, 2}, 2, 9);
        },
    };
    for (const auto& project : projections) {
        camera.lookAt({3, 1, 2}, {-1, 4, 0}, {0.5f, 1, 0.2f});
        project();
        for (const Zen2dPoint& pixel : {Zen2dPoint(0, 0), Zen2dPoint(50, 50), Zen2dPoint(10, 80)}) {
            Zen3dPoint origin;
            Zen3dVector direction;
            camera.spawnRay(pixel.x, pixel.y, origin, direction, 0);
            // One point could lie on the pixel by chance; two at different distances show that the
            // direction is right as well.
            for (const float distance : {1.0f, 3.0f}) {
                const Zen3dPoint seen = seenBy(camera, origin + direction * distance);
                // The pixel (10, 80) belongs to x = 10 / 50 - 1 = -0.8 and y = 1 - 80 / 50 = -0.6.
                // The depth is left out, since it differs along the ray.
                EXPECT_THAT(Zen3dPoint(seen.x, seen.y, 0), IsNear(pixel.x / 50.0 - 1, 1 - pixel.y / 50.0, 0));
            }
        }
    }
}

TEST(CameraRay, BeginsAtTheEyeOrOnThePlaneThroughIt)
{
    CameraOwner scene;
    ZenCamera camera;
    // Values that none of the rays here would give, so that it shows when a refused call writes to
    // its arguments.
    Zen3dPoint origin(7, 7, 7);
    Zen3dVector direction(7, 7, 7);
    EXPECT_EQ(printedBy([&] { camera.spawnRay(0, 0, origin, direction, 0); }),
              "ZenCamera::spawnRay: The camera must be connected to a scene.\n");
    EXPECT_EQ(origin, Zen3dPoint(7, 7, 7));
    EXPECT_EQ(direction, Zen3dVector(7, 7, 7));

    camera.setOwner(&scene);
    camera.spawnRay(75, 50, origin, direction, 0);
    // Pixel 75 of 100 is x = 0.5 in a window from -1 to 1. In a parallel view the origin lies
    // beside the eye, in the plane z = 1 that goes through it.
    EXPECT_THAT(origin, IsNear(0.5, 0, 1));
    EXPECT_THAT(direction, IsNear(0, 0, -1));

    camera.perspective(90, 1, 2, 10);
    camera.lookAt({0, 0, 0}, {0, 0, -1}, {0, 1, 0});
    camera.spawnRay(100, 50, origin, direction, 0);
    EXPECT_THAT(origin, IsNear(0, 0, 0));
    // Not scaled to length 1: it leads from the eye to the near plane, where at distance 2 a field
    // of 90 degrees reaches 2 to the side.
    EXPECT_THAT(direction, IsNear(2, 0, -2));

    camera.spawnRay(100, 25, origin, direction, 1); // does not depend on where the camera looks
    EXPECT_THAT(origin, IsNear(1, 0.5, 0));
    EXPECT_THAT(direction, IsNear(0, 0, -1));
}

} // namespace
