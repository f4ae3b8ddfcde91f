/*
 * Keeps a view as two matrices, one that places the viewer and one that projects, and tells the
 * owner, if there is one, when either is set. Placing the viewer ends in orientation(), and both
 * projections pass through project() to mapping(). The owner may react by deleting the camera, so
 * a method that makes two such changes checks between them that it still exists. Eye, direction
 * and up vector are worked out from the orientation when asked for.
 */
#include <zen/camera.h>
#include <zen/report.h>
#include <zen/watch.h>

#include "foundation/angle3d.h"
#include "foundation/middle3d.h"
#include "foundation/tiny3d.h"
#include "foundation/unit3d.h"

#include <algorithm>
#include <cmath>

namespace {

// Finds the box around all that the camera can show. Without an owner, this is the cube from -1 to 1. False when the
// owner has no world to show.
bool findContents(const ZenCameraOwner* owner, Zen3dVolume& contents)
{
    contents = Zen3dVolume({-1, -1, -1}, {2, 2, 2});
    return !owner || owner->cameraContents(contents);
}

// The distances from the middle to the outermost pixels, in the cube from -1 to 1 that the camera maps to. A view that
// is not square shows only a part of this cube.
Zen3dVector seenSides(const ZenCameraOwner* owner)
{
    // Column 3 holds the outer edge of the first pixel, the diagonal the size of a pixel. An edge
    // at -1 and pixels of 0.01 give |-1 + 0.005| = 0.995.
    const Zen3dMatrix toDevice = owner ? owner->windowToDevice() : Zen3dMatrix();
    const auto side = [](float edge, float pixel) {
        const float place = std::fabs(edge + pixel / 2); // lines outside the middle of the last pixel are not drawn
        return edge == 0 || place < kTiny ? 1 : place;   // there may be no window yet
    };
    return {side(toDevice.m[0][3], toDevice.m[0][0]), side(toDevice.m[1][3], toDevice.m[1][1]), 1};
}

// Draws several changes of a camera only once. A hook that hears of the first change may close the window, which
// deletes the camera.
class DrawnOnce {
public:
    // The owner can refuse by returning false. Then the watch stays empty, and the destructor does
    // not end a change that was not begun.
    explicit DrawnOnce(ZenCamera* camera) :
        m_camera(camera->owner() && camera->owner()->beginCameraChange() ? camera : nullptr)
    {
    }
    ~DrawnOnce()
    {
        if (m_camera)
            m_camera->owner()->endCameraChange();
    }
    DrawnOnce(const DrawnOnce&) = delete;
    DrawnOnce& operator=(const DrawnOnce&) = delete;

private:
    const ZenWatch<ZenCamera> m_camera;
};

void printLine(const char* name, const Zen3dVector& v)
{
    ZenPrint("\t- %-8s : <%f, %f, %f>\n", name, v.x, v.y, v.z);
}

} // namespace

// The full opening angle, in degrees, under which a size is seen at a distance. Size 2 at distance
// 1 gives 2 * atan2(1, 1), which is 90.
double ZenCalculateAngle(const float& size, const float& distance)
{
    return ZenToDegrees(static_cast<float>(2 * std::atan2(size / 2.0, distance)));
}

ZenCamera::ZenCamera()
{
    ZenCamera::defaultCamera();
}

// m_owner and m_watched are left out of this list. So are the eye, direction and up vector, which
// the dirty flag has worked out on first use.
ZenCamera::ZenCamera(const ZenCamera& other) :
    m_perspective(other.m_perspective), m_ratio(other.m_ratio), m_viewport(other.m_viewport),
    m_nearDistance(other.m_nearDistance), m_farDistance(other.m_farDistance), m_orientation(other.m_orientation),
    m_mapping(other.m_mapping), m_orientationDirty(1)
{
}

ZenCamera::~ZenCamera()
{
    if (m_watched)
        ZenWatchLink::died(this);
}

void ZenCamera::defaultCamera()
{
    // Needed because lookAt() calls the owner, after which the members may be gone.
    const ZenWatch<ZenCamera> exists(this);
    const DrawnOnce drawn(this);
    m_ratio = 1;
    lookAt({0, 0, 1}, {0, 0, 0}, {0, 1, 0});
    if (exists)
        orthographic({-1, -1, 2, 2}, -10, 10);
}

// The eye is moved to the origin, then turned by rows that are the viewer's right, up and backward
// axes. `eye` and `at` must differ, and `up` must not run along the view, or a cross product has
// no direction. From {0, 0, 1} to the origin with `up` along y, n is z, u is x and v is y: only
// the shift by -1 in z remains.
void ZenCamera::lookAt(const Zen3dPoint& eye, const Zen3dPoint& at, const Zen3dVector& up)
{
    const Zen3dVector n = ZenUnitVector(eye - at), u = ZenUnitVector(up.cross(n)), v = ZenUnitVector(n.cross(u));
    const Zen3dMatrix rotation(u.x, u.y, u.z, 0, v.x, v.y, v.z, 0, n.x, n.y, n.z, 0, 0, 0, 0, 1);
    ZenCamera::orientation(rotation * Zen3dMatrix().translate(-eye.x, -eye.y, -eye.z, 0));
}

void ZenCamera::lookAt(const float& distance, const double& azimuth, const double& incidence, const double& twist)
{
    Zen3dMatrix matrix;
    // The signs are negative because the world is moved instead of the viewer. The shift comes
    // last, so the eye keeps its distance from the origin whatever the angles.
    matrix.rotateZ(-azimuth, 0).rotateX(-incidence, 1).rotateZ(-twist, 1).translate(0, 0, -distance, 1);
    ZenCamera::orientation(matrix);
}

// The distance counts from the face of the contents' box, not from its middle. Without an owner
// the box ends at 1, so ZenFront with distance 3 puts the eye at z = 4.
void ZenCamera::lookAt(ZenPosition side, const float distance)
{
    Zen3dVolume contents;
    findContents(m_owner, contents);
    const Zen3dPoint least = contents.origin, most = contents.corner(), centre = ZenMiddleOf(contents);
    Zen3dPoint eye = centre;
    Zen3dVector up(0, 1, 0);
    switch (side) {
    case ZenFront:
        eye.z = most.z + distance;
        break;
    case ZenBack:
        eye.z = least.z - distance;
        break;
    case ZenTop:
        eye.y = most.y + distance;
        // The view runs along y here, so y cannot serve as the up vector.
        up = {0, 0, 1};
        break;
    case ZenBottom:
        eye.y = least.y - distance;
        up = {0, 0, 1};
        break;
    case ZenLeft:
        eye.x = least.x - distance;
        break;
    case ZenRight:
        eye.x = most.x + distance;
        break;
    default:
        ZenError("ZenCamera::lookAt : Bad position argument.\n");
        return;
    }
    lookAt(eye, centre, up);
}

void ZenCamera::orientation(const Zen3dMatrix& matrix)
{
    m_orientation = matrix;
    // Set before the owner is told, since it may ask for position() at once. Nothing follows that
    // call, as it may delete the camera.
    m_orientationDirty = 1;
    if (m_owner)
        m_owner->updateSceneOrientation(this);
}

void ZenCamera::mapping(const Zen3dMatrix& matrix)
{
    m_mapping = matrix;
    if (m_owner)
        m_owner->updateSceneMapping(this);
}

void ZenCamera::perspective(const double& fovy, const float& aspect, const float& nearDistance,
                            const float& farDistance)
{
    if (fovy < 0 || fovy > 180) {
        ZenError("ZenCamera::perspective : Fovy value outbounds [0.0, 180.0]\n");
        return;
    }
    // Half the angle, in radians, gives half the height at the near distance. A fovy of 90 with
    // near 1 and aspect 2 gives the rectangle {-2, -1, 4, 2}. A fovy of 0 passes the check above,
    // but project() turns down its empty rectangle.
    const auto top = static_cast<float>(std::tan(fovy * std::numbers::pi / 360) * nearDistance);
    const float right = top * aspect;
    perspective({-right, -top, 2 * right, 2 * top}, nearDistance, farDistance);
}

void ZenCamera::perspective(const Zen3dRect& viewport, const float& nearDistance, const float& farDistance)
{
    if (nearDistance <= 0 || farDistance <= 0)
        ZenError("ZenCamera::perspective: Near and far must be positive (>).\n");
    else
        project(Projection::Perspective, viewport, nearDistance, farDistance);
}

void ZenCamera::orthographic(const Zen3dRect& viewport, const float nearDistance, const float farDistance)
{
    project(Projection::Orthographic, viewport, nearDistance, farDistance);
}

void ZenCamera::project(Projection projection, const Zen3dRect& viewport, float n, float f)
{
    const bool isPerspective = projection == Projection::Perspective;
    const float left = viewport.x, right = left + viewport.w, bottom = viewport.y, top = bottom + viewport.h;
    const float width = right - left, height = top - bottom, depth = f - n;
    const struct {
        float size;
        const char* fault;
    } checks[] = {
        {width, "Rectangle width equals 0"}, {height, "Rectangle height equals 0"}, {depth, "Near equals far"}};
    // These three are divisors in the matrices below. A bad value leaves the old projection as it
    // was.
    for (const auto& [size, fault] : checks)
        if (std::fabs(size) < kTiny) {
            ZenError("ZenCamera::%s : %s.\n", isPerspective ? "perspective" : "orthographic", fault);
            return;
        }

    m_perspective = isPerspective;
    m_viewport = viewport;
    m_nearDistance = n;
    m_farDistance = f;
    // Both matrices map the near plane to depth -1 and the far plane to 1. With n = 1 and f = 3,
    // the perspective one gives (2 - 3) / 1 = -1 at z = -1 and (6 - 3) / 3 = 1 at z = -3. Its last
    // row makes the divisor -z, the distance before the viewer.
    ZenCamera::mapping(isPerspective ? Zen3dMatrix(2 * n / width, 0, (right + left) / width, 0,   //
                                                   0, 2 * n / height, (top + bottom) / height, 0, //
                                                   0, 0, -(f + n) / depth, -2 * f * n / depth,    //
                                                   0, 0, -1, 0)
                                     : Zen3dMatrix(2 / width, 0, 0, -(right + left) / width,   //
                                                   0, 2 / height, 0, -(top + bottom) / height, //
                                                   0, 0, -2 / depth, -(f + n) / depth,         //
                                                   0, 0, 0, 1));
}

void ZenCamera::viewAll(const float margin)
{
    Zen3dVolume contents;
    if (!findContents(m_owner, contents))
        return;
    const Zen3dPoint centre = ZenMiddleOf(contents);
    const Zen3dVector half = contents.size * 0.5f, seen = seenSides(m_owner);
    // Half the diagonal, so a sphere of this radius holds the box however it is turned.
    const float radius = half.length(), distance = radius + margin;
    const float reach = std::max(half.x / seen.x, half.y / seen.y);
    const bool isPerspective = m_perspective;
    const float front = isPerspective && m_owner ? half.z : 0; // the front looks largest, and must fit
    const ZenWatch<ZenCamera> exists(this);
    const DrawnOnce drawn(this);
    lookAt({centre.x, centre.y, centre.z + distance + front}, centre, {0, 1, 0});
    if (!exists)
        return;
    // With an owner, `front` has put the front face of the box at `distance` from the eye, where
    // this angle just spans the reach. `margin` becomes the near distance, so it must be positive
    // here.
    if (isPerspective)
        return perspective(ZenCalculateAngle(2 * reach, distance), 1, margin, distance + margin + 2 * radius);
    const float side = std::max(radius, reach);
    // The near and far planes touch the sphere. For the box from -1 to 1 and margin 1, the eye is
    // 2.73 from the middle and the planes lie at 1 and 4.46.
    orthographic({-side, -side, 2 * side, 2 * side}, margin, margin + 2 * radius);
}

void ZenCamera::keepRatio(unsigned long ratio)
{
    if (ratio == m_ratio)
        return;
    m_ratio = ratio;
    if (m_owner)
        m_owner->updateSceneRatio(this);
}

// The middle of the viewport stays in place: {-1, -1, 2, 2} with factor 0.5 becomes {-0.5, -0.5,
// 1, 1}, which enlarges the picture. A factor of 0 is ignored without a message.
void ZenCamera::zoom(const float& factor)
{
    const float width = m_viewport.w * factor, height = m_viewport.h * factor;
    if (std::fabs(width) < kTiny || std::fabs(height) < kTiny)
        return;
    const Zen3dRect viewport(m_viewport.x + m_viewport.w / 2 - width / 2, m_viewport.y + m_viewport.h / 2 - height / 2,
                             width, height);
    if (m_perspective)
        perspective(viewport, m_nearDistance, m_farDistance);
    else
        orthographic(viewport, m_nearDistance, m_farDistance);
}

void ZenCamera::translate(const float& dx, const float& dy, const float& dz)
{
    Zen3dMatrix matrix = m_orientation;
    // The shift comes after the turn, so it runs along the viewer's axes and moves the scene
    // rather than the eye.
    orientation(matrix.translate(dx, dy, dz, 1));
}

Zen3dPoint ZenCamera::position() const
{
    decomposeOrientation();
    return m_position;
}

Zen3dVector ZenCamera::lookAt() const
{
    decomposeOrientation();
    return m_lookAt;
}

Zen3dVector ZenCamera::lookUp() const
{
    decomposeOrientation();
    return m_lookUp;
}

void ZenCamera::decomposeOrientation() const
{
    if (!m_orientationDirty)
        return;
    // Cleared even if the matrix turns out singular, so the error is reported once for each
    // orientation.
    m_orientationDirty = 0;
    const auto& m = m_orientation.m;
    const Zen3dVector zero; // `zero - v` has no -0, which would appear in files
    m_lookUp = {m[1][0], m[1][1], m[1][2]};
    m_lookAt = zero - Zen3dVector(m[2][0], m[2][1], m[2][2]);
    m_position = {m[0][3], m[1][3], m[2][3]};
    // The last column is the rotation applied to -eye. Undoing the rotation and changing the sign
    // gives the eye: {0, 0, -1} without a turn means {0, 0, 1}.
    const Zen3dMatrix rotation(m[0][0], m[0][1], m[0][2], 0, m[1][0], m[1][1], m[1][2], 0, //
                               m[2][0], m[2][1], m[2][2], 0, 0, 0, 0, 1);
    if (!rotation.inverse(m_position))
        ZenError("## Camera orientation: singular matrix (can't be inversed).\n");
    m_position = Zen3dPoint(zero - Zen3dVector(m_position));
}

void ZenCamera::print() const
{
    ZenPrint("Camera : \n");
    ZenPrint("\t- %s\n", m_perspective ? "perspective" : "orthographic");
    ZenPrint("\t- ratio    : %s\n", m_ratio ? "yes" : "no");
    printLine("eye", Zen3dVector(position()));
    printLine("lookat", lookAt());
    printLine("lookup", lookUp());
    ZenPrint("\t- viewport : <%f, %f, %f, %f>\n", m_viewport.x, m_viewport.y, m_viewport.w, m_viewport.h);
    ZenPrint("\t- Near     : %f\n", m_nearDistance);
    ZenPrint("\t- Far      : %f\n", m_farDistance);
}
