// The handles of a selected 3D actor: on the box around the actor, or on three circles for turning the actor.

#include "foundation/middle3d.h"
#include "scene3d/circle.h"
#include "scene3d/handle.h"

#include <zen/scene.h>
#include <zen/theater.h>

namespace {

constexpr unsigned int kBallHandles = 24;
constexpr float kArm = 0.8f; // the distance of the handles on the axes from the middle, as a part of the box's size

// For each handle of the box: the sides that it moves, and the number of the handle that stays in place meanwhile.
constexpr struct {
    int position;
    unsigned int partner;
} kBoxDrags[kBoxHandles] = {{ZenBack | ZenBottom | ZenLeft, 6},
                            {ZenBack | ZenTop | ZenLeft, 7},
                            {ZenBack | ZenTop | ZenRight, 4},
                            {ZenBack | ZenBottom | ZenRight, 5},
                            {ZenFront | ZenBottom | ZenLeft, 2},
                            {ZenFront | ZenTop | ZenLeft, 3},
                            {ZenFront | ZenTop | ZenRight, 0},
                            {ZenFront | ZenBottom | ZenRight, 1},
                            {ZenCentre | ZenLeft, 9},
                            {ZenCentre | ZenRight, 8},
                            {ZenCentre | ZenBottom, 11},
                            {ZenCentre | ZenTop, 10},
                            {ZenCentre | ZenBack, 13},
                            {ZenCentre | ZenFront, 12}};

// The handles of all actors whose class has none of its own, until the next call asks for others.
Zen3dPoint around[kBallHandles];

// Two circles meet at each end of each axis. Each of them has a pair of handles there, one on either side of the end.
struct BallHandle {
    int axis, sign;  // the axis, and which of its ends
    int along, side; // the axis along which the handle lies beside this end, and on which side
};

constexpr BallHandle ballHandle(unsigned int i)
{
    const int axis = static_cast<int>(i / 8), sign = i / 4 % 2 ? 1 : -1;
    const int along = axis == 0 ? (i % 4 < 2 ? 1 : 2) : axis == 1 ? (i % 4 < 2 ? 0 : 2) : (i % 4 < 2 ? 0 : 1);
    return {axis, sign, along, i % 2 ? -1 : 1};
}

float& coordinate(Zen3dPoint& point, int axis)
{
    return axis == 0 ? point.x : axis == 1 ? point.y : point.z;
}

void placeOnBall(const Zen3dVolume& box, Zen3dPoint* handles)
{
    const Zen3dPoint c = ZenMiddleOf(box);
    const float radius = (c - box.origin).length(), gap = 2 * radius / 25;
    for (unsigned int i = 0; i < kBallHandles; ++i) {
        const BallHandle handle = ballHandle(i);
        handles[i] = c;
        coordinate(handles[i], handle.axis) += static_cast<float>(handle.sign) * radius;
        coordinate(handles[i], handle.along) += static_cast<float>(handle.side) * gap;
    }
}

// The axis about which a handle turns the actor: neither `axis` nor `along`.
ZenPosition axisOf(unsigned int handle)
{
    const BallHandle place = ballHandle(handle);
    constexpr ZenPosition axes[] = {ZenAboutX, ZenAboutY, ZenAboutZ};
    return axes[3 - place.axis - place.along];
}

void addHandles(Zen2dRegion& region, const Zen3dPoint* handles, unsigned int count, const Zen3dMatrix* matrix,
                const ZenMakeUp* makeUp)
{
    const int size = std::max<int>(makeUp->markerScale(), 1) + 1;
    region.count = 0;
    for (unsigned int i = 0; i < count; ++i) {
        Zen3dPoint place = handles[i];
        if (!ZenIsBeforeViewer(place, matrix))
            continue;
        if (matrix)
            matrix->apply(place);
        const Zen2dPoint seen = ZenPixelOf(place);
        const auto side = static_cast<unsigned int>(3 * size);
        region.append(Zen2dRect(seen.x - size, seen.y - size, side, side));
    }
}

// Null when no handle is under the pointer.
const Zen3dPoint* handleUnder(const Zen3dPoint* handles, unsigned int count, bool isBox, const ZenHandleSearch& search)
{
    for (unsigned int i = 0; i < count; ++i)
        if (isBox ? search.hits(handles[i], handles[kBoxDrags[i].partner]) : search.hits(handles[i]))
            return handles + i;
    return nullptr;
}

bool isSame(const Zen2dRegion& a, const Zen2dRegion& b)
{
    if (a.count != b.count)
        return false;
    for (unsigned short i = 0; i < a.count; ++i)
        if (a.rectangle(i) != b.rectangle(i))
            return false;
    return true;
}

} // namespace

// Handles are hit by their dots, unless the actor's class says itself where they are. The actor's dragger is not asked:
// it may be in use.
bool ZenHasHandleAt(const ZenActor* actor, const Zen2dPoint& point, const ZenScene* scene)
{
    const Zen3dMatrix* const toScreen = &scene->toScreen(actor);
    Zen2dRegion own;
    actor->draggerRegions3d(own, toScreen);
    if (!own.contains(point))
        return false;
    Zen2dRegion usual;
    actor->ZenActor::draggerRegions3d(usual, toScreen);
    if (!isSame(own, usual))
        return true;
    unsigned int count = 0;
    const Zen3dPoint* const handles = actor->draggerVertex3d(count, 1);
    const bool isBox = handles == around && !actor->trackBallSelection();
    return handleUnder(handles, count, isBox, {scene->makeUp(), point, toScreen, nullptr});
}

const ZenMakeUp* ZenHandleMakeUp(const ZenActor* actor)
{
    const ZenTheater* const theater = actor->getTheater();
    if (!theater)
        return actor->makeUp();
    const ZenMakeUp* largest = nullptr;
    for (const ZenScene* scene : theater->scenes())
        if (!largest || scene->makeUp()->markerScale() > largest->markerScale())
            largest = scene->makeUp();
    return largest ? largest : actor->makeUp();
}

void ZenPlaceBoxHandles(const Zen3dVolume& box, Zen3dPoint* handles)
{
    box.getVertex(handles, Zen3dMatrix());
    const Zen3dPoint c = ZenMiddleOf(box);
    const Zen3dVector arms[] = {{kArm * box.size.x, 0, 0}, {0, kArm * box.size.y, 0}, {0, 0, kArm * box.size.z}};
    for (int axis = 0; axis < 3; ++axis) {
        handles[8 + 2 * axis] = c - arms[axis];
        handles[9 + 2 * axis] = c + arms[axis];
    }
}

Zen3dPoint* ZenActor::draggerVertex3d(unsigned int& count, unsigned long inWorld) const
{
    if (trackBallSelection())
        placeOnBall(bbox3d(0), around);
    else
        ZenPlaceBoxHandles(bbox3d(0), around);
    count = trackBallSelection() ? kBallHandles : kBoxHandles;
    if (const Zen3dMatrix* const toWorld = inWorld ? to3dWorld() : nullptr)
        for (unsigned int i = 0; i < count; ++i)
            toWorld->apply(around[i]);
    return around;
}

void ZenActor::draggerRegions3d(Zen2dRegion& region, const Zen3dMatrix* matrix) const
{
    unsigned int count = 0;
    const Zen3dPoint* const handles = draggerVertex3d(count, 1);
    addHandles(region, handles, count, matrix, ZenHandleMakeUp(this));
}

void ZenActor::userDraggerRegions3d(Zen2dRegion& region, const Zen3dMatrix* matrix) const
{
    unsigned int count = 0;
    const Zen3dPoint* const handles = userDraggerVertex3d(count, 1);
    addHandles(region, handles, count, matrix, makeUp());
}

void ZenActor::draggerDraw3d(const ZenScene* scene) const
{
    const ZenMakeUp* const look = scene->makeUp();
    unsigned int count = 0;
    const Zen3dPoint* const shared = draggerVertex3d(count, 0);
    const std::vector<Zen3dPoint> handles(shared, shared + count); // a copy: the array may be reused while drawing
    if (trackBallSelection() && count == kBallHandles) {
        const Zen3dVolume box = bbox3d(0);
        const Zen3dPoint c = ZenMiddleOf(box);
        for (const ZenPosition axis : {ZenAboutZ, ZenAboutX, ZenAboutY}) {
            const ZenCircle circle = ZenCircleAbout(axis, c, (c - box.origin).length());
            scene->polyLine(axis == scene->activeRotationAxis() ? look : makeUp(), circle.size(), circle.data(), 0,
                            nullptr);
        }
    } else if (!trackBallSelection() && count == kBoxHandles) {
        scene->box(look, bbox3d(0));
        for (unsigned int i = 8; i < kBoxHandles; i += 2)
            scene->line(look, handles[i], handles[i + 1]);
    }
    scene->markers(look, count, handles.data(), nullptr);
}

Zen3dDragger* ZenActor::dragger3d(const Zen2dPoint& point, const Zen3dMatrix* toScreen, const Zen3dMatrix* fromScreen)
{
    unsigned int count = 0;
    const Zen3dPoint* const handles = isSelected() ? draggerVertex3d(count, 1) : nullptr;
    if (!handles || count != (trackBallSelection() ? kBallHandles : kBoxHandles))
        return nullptr;
    const ZenHandleSearch search(ZenHandleMakeUp(this), point, toScreen, fromScreen);
    const Zen3dPoint* const found = handleUnder(handles, count, !trackBallSelection(), search);
    if (!found)
        return nullptr;
    const auto i = static_cast<unsigned int>(found - handles);
    if (!trackBallSelection())
        return search.grab(_line3dDragger, ZenPosition(kBoxDrags[i].position), i, *found,
                           handles[kBoxDrags[i].partner]);
    ZenTrackBall* const ball = _trackBall3dDragger->draggerTrackBall();
    ball->ballCentre = search.seen(ZenMiddleOf(bbox3d(1))).to2dPoint();
    ball->radius = 0.75f;
    return search.grab(_trackBall3dDragger, axisOf(i), i, *found);
}
