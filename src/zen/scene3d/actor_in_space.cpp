// Where an actor is in a 3D world, and in the scenes that show it.

#include "scene3d/circle.h"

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

bool isPerspective(const Zen3dMatrix& matrix)
{
    return !isFlat(matrix.m[3][0]) || !isFlat(matrix.m[3][1]) || !isFlat(matrix.m[3][2]);
}

// A flat box hardly covers anything when it is looked at along its plane: the lines around it still do.
Zen3dVector thickened(Zen3dVector size)
{
    if (isFlat(size.x))
        size.x = std::max(size.y, size.z);
    if (isFlat(size.y))
        size.y = std::max(size.x, size.z);
    if (isFlat(size.z))
        size.z = std::max(size.x, size.y);
    return size;
}

Zen2dRect covered(const Zen3dVolume& box, const Zen3dMatrix* matrix)
{
    constexpr int everywhere = 1 << 24; // far beyond every window, and its size still fits
    Zen2dRect rect;
    for (unsigned int i = 0; i < 8; ++i) {
        const Zen3dPoint far = box.corner();
        Zen4dPoint corner(i & 1 ? far.x : box.origin.x, i & 2 ? far.y : box.origin.y, i & 4 ? far.z : box.origin.z);
        if (matrix)
            matrix->apply(corner);
        if (corner.w <= 0) // behind the viewer: it may be all around
            return {-everywhere, -everywhere, 2u * everywhere, 2u * everywhere};
        const auto limited = [](float value) {
            return ZenTruncate(std::clamp(value, -static_cast<float>(everywhere), static_cast<float>(everywhere)));
        };
        const Zen2dPoint point(limited(corner.x / corner.w), limited(corner.y / corner.w));
        if (i == 0)
            rect = {point.x, point.y, 0, 0};
        else
            rect.extendBy(point);
    }
    return rect;
}

} // namespace

void ZenActor::bboxToScene(Zen2dRegion& region, const Zen3dMatrix* matrix, unsigned long withHandles) const
{
    Zen3dVolume box = bbox3d(1);
    if (matrix && isPerspective(*matrix))
        box.size = thickened(box.size);
    const Zen2dRect rect = covered(box, matrix).grown(std::max<int>(makeUp()->lineWidth(), 1));
    region.count = 0;
    if (!isSelected() || !withHandles)
        return region.extendBy(rect);
    draggerRegions3d(region, matrix);
    region.extendBy(rect);
    if (!trackBallSelection())
        return;
    const Zen3dPoint c = box.origin + box.size * 0.5f;
    for (const ZenPosition axis : {ZenAboutZ, ZenAboutX, ZenAboutY}) {
        Zen2dRect around;
        for (Zen3dPoint place : ZenCircleAbout(axis, c, (c - box.origin).length())) {
            if (matrix)
                matrix->apply(place);
            const Zen2dPoint seen = place.to2dPoint();
            around.extendBy(Zen2dRect(seen.x, seen.y, 1, 1));
        }
        region.extendBy(around);
    }
}

unsigned long ZenActor::contains3d(const Zen2dPoint& point, const ZenScene* scene) const
{
    Zen2dRegion region;
    bboxToScene(region, scene ? &scene->toScreen(this) : nullptr, 1);
    if (!region.contains(point))
        return 0;
    const Zen3dVolume box = bbox3d(1);
    const Zen3dPoint centre = box.origin + box.size * 0.5f;
    director()->setPick3dRecord(scene, ZenPickBox, this, nullptr, &centre, -1, -1);
    return 1;
}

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
    return own.count != 0;
}

void ZenActor::drawFocus3d(const ZenScene* scene, const ZenMakeUp* makeUp) const
{
    scene->box(makeUp, bbox3d(1));
}
