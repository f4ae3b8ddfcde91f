// Where an actor is in a 3D world, and in the scenes that show it.

#include "foundation/middle3d.h"
#include "foundation/place.h"
#include "scene3d/circle.h"
#include "scene3d/seen.h"

#include <zen/director.h>
#include <zen/makeup.h>
#include <zen/scene.h>

#include <algorithm>
#include <cmath>

namespace {

constexpr float kTiny = 1e-6f;

bool isFlat(float size)
{
    return std::fabs(size) < kTiny;
}

// If the first three numbers of the bottom row are zero, w is the same for every point, and the
// division by w does not make distant things smaller.
bool isPerspective(const Zen3dMatrix& matrix)
{
    return !isFlat(matrix.m[3][0]) || !isFlat(matrix.m[3][1]) || !isFlat(matrix.m[3][2]);
}

// Gives a flat box a thickness. Seen along its plane, the box covers nearly nothing, but the lines around it still do.
Zen3dVector thickened(Zen3dVector size)
{
    // Later tests see the sizes set by earlier ones: (0, 0, 4) becomes (4, 0, 4) and then (4, 4,
    // 4). A box that is a single point stays one.
    if (isFlat(size.x))
        size.x = std::max(size.y, size.z);
    if (isFlat(size.y))
        size.y = std::max(size.x, size.z);
    if (isFlat(size.z))
        size.z = std::max(size.x, size.y);
    return size;
}

// The rectangle that is covered by one of the circles on which the user turns an actor.
Zen2dRect coveredByCircle(ZenPosition axis, const Zen3dPoint& centre, float radius, const Zen3dMatrix* matrix)
{
    Zen2dRect around;
    for (const Zen3dPoint& place : ZenCircleAbout(axis, centre, radius)) {
        Zen4dPoint seen = place.to4dPoint();
        if (matrix)
            matrix->apply(seen);
        // A point at or behind the viewer has no place on the screen, so the whole circle is taken
        // to cover everything. Written with a negation, the test also catches a w that is not a
        // number.
        if (!(seen.w > 0))
            return kEverywhere;
        around.extendBy(Zen2dRect(ZenPixel(seen.x / seen.w), ZenPixel(seen.y / seen.w), 1, 1));
    }
    return around;
}

} // namespace

// Maps one corner and three sides, and finds the other corners by adding sides.
Zen2dRect ZenCovered(const Zen3dVolume& box, const Zen3dMatrix* matrix)
{
    const auto& m = (matrix ? *matrix : ZenActor::_identity).m;
    const float sizes[] = {box.size.x, box.size.y, box.size.z};
    Zen4dPoint origin(box.origin.x, box.origin.y, box.origin.z);
    if (matrix)
        matrix->apply(origin);
    float x[8] = {origin.x}, y[8] = {origin.y}, w[8] = {origin.w};
    // Each pass doubles the corners, from 1 to 2, 4 and 8, by adding one side to those found so
    // far; corner 5 is the origin plus the x and z sides. This holds only before the division by
    // w, so that comes afterwards.
    for (int axis = 0; axis < 3; ++axis)
        for (int i = 0, corners = 1 << axis; i < corners; ++i) {
            x[i + corners] = x[i] + m[0][axis] * sizes[axis];
            y[i + corners] = y[i] + m[1][axis] * sizes[axis];
            w[i + corners] = w[i] + m[3][axis] * sizes[axis];
        }
    if (!std::all_of(w, w + 8, [](float each) { return each > 0; })) // behind the viewer, a box may cover any place
        return kEverywhere;
    // The starting values also act as bounds: left and top cannot end above limit, nor right and
    // bottom below -limit.
    constexpr auto limit = static_cast<float>(kFar);
    float left = limit, right = -limit, top = limit, bottom = -limit;
    for (int i = 0; i < 8; ++i) {
        x[i] /= w[i];
        y[i] /= w[i];
        left = std::min(left, x[i]);
        right = std::max(right, x[i]);
        top = std::min(top, y[i]);
        bottom = std::max(bottom, y[i]);
    }
    return ZenWithFarEdges(
        Zen2dRect(ZenPixel(left), ZenPixel(top), 0, 0).extendBy(Zen2dPoint(ZenPixel(right), ZenPixel(bottom))));
}

void ZenActor::bboxToScene(Zen2dRegion& region, const Zen3dMatrix* matrix, unsigned long withHandles) const
{
    Zen3dVolume box = bbox3d(1);
    if (matrix && isPerspective(*matrix))
        box.size = thickened(box.size);
    // Lines reach outside the box they follow, so the rectangle grows by the line width, or by 1
    // for thinner lines.
    const Zen2dRect rect = ZenCovered(box, matrix).grown(std::max<int>(makeUp()->lineWidth(), 1));
    region.count = 0;
    if (!isSelected() || !withHandles)
        return region.extendBy(rect);
    draggerRegions3d(region, matrix);
    region.extendBy(rect);
    if (!trackBallSelection())
        return;
    const Zen3dPoint c = ZenMiddleOf(box);
    // The radius is half the diagonal, so the circles go around the box: sides of 2, 4 and 4 give
    // (1, 2, 2) and a radius of 3.
    for (const ZenPosition axis : {ZenAboutZ, ZenAboutX, ZenAboutY})
        region.extendBy(coveredByCircle(axis, c, (c - box.origin).length(), matrix));
}

unsigned long ZenActor::contains3d(const Zen2dPoint& point, const ZenScene* scene) const
{
    Zen2dRegion region;
    // Handles are left out, so only the box of the actor itself can be hit. On a hit, the middle
    // of that box is recorded with the director; a miss records nothing.
    bboxToScene(region, scene ? &scene->toScreen(this) : nullptr, 0);
    if (!region.contains(point))
        return 0;
    const Zen3dPoint centre = ZenMiddleOf(bbox3d(1));
    director()->setPick3dRecord(scene, ZenPickBox, this, nullptr, &centre, -1, -1);
    return 1;
}

// One shared rectangle is enough. Handles count too, so a selected actor can be met through a
// handle that lies outside its box.
unsigned long ZenActor::intersects3d(const Zen2dRegion& region, const Zen3dMatrix* matrix) const
{
    Zen2dRegion own;
    bboxToScene(own, matrix, 1);
    for (unsigned short i = 0; i < own.count; ++i)
        if (region.intersects(own.rectangle(i)))
            return 1;
    return 0;
}

unsigned long ZenActor::inside3d(const Zen2dRegion& region, const Zen3dMatrix* matrix) const
{
    Zen2dRegion own;
    bboxToScene(own, matrix, 1);
    for (unsigned short i = 0; i < own.count; ++i)
        if (!region.contains(own.rectangle(i)))
            return 0;
    // An actor without rectangles passes the loop untested, and must not count as inside.
    return own.count != 0;
}

void ZenActor::drawFocus3d(const ZenScene* scene, const ZenMakeUp* makeUp) const
{
    scene->box(makeUp, bbox3d(1));
}
