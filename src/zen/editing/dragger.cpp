/*
 * Turns pointer positions into points for an actor that is being dragged, in 2D or in space. A
 * press sets `down`, a release clears it, and most drags report it beside their result, so a drag
 * counts only between the two. In space, a pointer position gets a depth and goes through
 * `fromScreen`; the line and plane draggers then force the point onto their line or plane. The
 * track ball dragger passes the same events on to its ball, whose matrix draggerRotation() gives
 * out.
 */
#include <zen/dragger.h>
#include <zen/scene.h>

#include <cmath>

unsigned long Zen2dDragger::onButtonDown(const Zen2dPoint&, const Zen2dMatrix*)
{
    down = 1;
    return 1;
}

unsigned long Zen2dDragger::onButtonDragged(const Zen2dPoint& pointer, Zen2dPoint& result)
{
    result = pointer;
    return down;
}

unsigned long Zen2dDragger::onButtonUp()
{
    down = 0;
    return 0;
}

const char* Zen2dDragger::className() const
{
    return "default2dDragger";
}

Zen3dPoint Zen3dDragger::underPointer(const Zen2dPoint& pointer) const
{
    // The pointer has no depth of its own, so the stored one is used. Without a matrix the point
    // stays in screen coordinates.
    Zen3dPoint point(static_cast<float>(pointer.x), static_cast<float>(pointer.y), depth);
    if (fromScreen)
        fromScreen->apply(point);
    return point;
}

unsigned long Zen3dDragger::onButtonDown(const Zen2dPoint&, const ZenScene*)
{
    down = 1;
    return 1;
}

unsigned long Zen3dDragger::onButtonDragged(const Zen2dPoint& pointer, Zen3dPoint& result)
{
    result = underPointer(pointer);
    return down;
}

unsigned long Zen3dDragger::onButtonUp()
{
    down = 0;
    return 0;
}

const Zen3dMatrix* Zen3dDragger::draggerRotation() const
{
    // One matrix for all draggers without a rotation; the pointer stays valid after the call.
    static const Zen3dMatrix identity;
    return &identity;
}

unsigned long Zen3dDragger::userVertex(Zen3dPoint&, unsigned int) const
{
    return 0;
}

const char* Zen3dDragger::className() const
{
    return "default3dDragger";
}

unsigned long Zen3dDragger::isTrackBall() const
{
    return 0;
}

ZenTrackBall* Zen3dDragger::draggerTrackBall()
{
    return nullptr;
}

// Unlike the other draggers, the result tells where the point lies: 0 on the line, 1 before the
// handle's end, 2 beyond the fixed end. The point itself is not held back at the ends.
unsigned long Zen3dLineDragger::onButtonDragged(const Zen2dPoint& pointer, Zen3dPoint& result)
{
    const Zen3dVector onScreen = fixedEndOnScreen - handleEndOnScreen;
    const float square = onScreen.x * onScreen.x + onScreen.y * onScreen.y;
    constexpr float hundredthOfAPixel = 1e-4f; // squared
    // The line points straight at the viewer and looks like a single point: the pointer cannot choose a place on the
    // line.
    if (square < hundredthOfAPixel) {
        result = handleEnd;
        return 0;
    }
    const Zen3dVector way =
        Zen3dPoint(static_cast<float>(pointer.x), static_cast<float>(pointer.y), 0) - handleEndOnScreen;
    // Drops the pointer at a right angle onto the line as seen on the screen. With the handle at
    // (0, 0), the fixed end at (10, 0) and the pointer at (4, 3), the factor is 40 / 100 and the
    // point (4, 0).
    result = handleEndOnScreen + onScreen * ((way.x * onScreen.x + way.y * onScreen.y) / square);
    if (fromScreen)
        fromScreen->apply(result);

    // Compares distances along the line: its bounding box may be too thin to contain a rounded point.
    const Zen3dVector line = fixedEnd - handleEnd;
    const float reached = (result - handleEnd).dot(line);
    return reached < 0 ? 1 : reached > line.dot(line) ? 2 : 0;
}

unsigned long Zen3dLineDragger::userVertex(Zen3dPoint& result, unsigned int index) const
{
    result = index == 0 ? handleEnd : fixedEnd;
    return index <= 1;
}

const char* Zen3dLineDragger::className() const
{
    return "line3dDragger";
}

Zen3dPlaneDragger::Zen3dPlaneDragger() : plane({0, 1, 0}, 0) {}

void Zen3dPlaneDragger::initPlaneDragger(const Zen3dPlane& newPlane, const Zen3dPoint& start, ZenPosition newPosition,
                                         const Zen3dMatrix* newToScreen, const Zen3dMatrix* newFromScreen,
                                         const Zen3dMatrix* actor, long newIndex)
{
    if (actor)
        actor->inverse(local); // leaves `local` as it is if there is no inverse
    else
        local = Zen3dMatrix();

    plane = newPlane;
    const auto [a, b, c] = plane.normal;
    const float d = plane.d;
    // Projects at a right angle onto the plane. The last entry divides by the squared length of
    // the normal, so the normal need not be a unit vector: normal (0, 2, 0) with d = -6 takes (5,
    // 7, 1) to (20, 12, 4) / 4 = (5, 3, 1).
    projection = Zen3dMatrix(b * b + c * c, -a * b, -a * c, -a * d, -a * b, a * a + c * c, -b * c, -b * d, -a * c,
                             -b * c, a * a + b * b, -c * d, 0, 0, 0, a * a + b * b + c * c);
    vertex = start;
    projection.apply(vertex);
    index = newIndex;
    position = newPosition;
    toScreen = newToScreen;
    fromScreen = newFromScreen;

    // The depth of the start on the screen is what underPointer() uses in each drag that follows.
    Zen3dPoint onScreen = vertex;
    if (toScreen)
        toScreen->apply(onScreen);
    depth = onScreen.z;
}

unsigned long Zen3dPlaneDragger::onButtonDragged(const Zen2dPoint& pointer, Zen3dPoint& result)
{
    result = underPointer(pointer);
    Zen3dPoint nearer(static_cast<float>(pointer.x), static_cast<float>(pointer.y), depth - 1);
    if (fromScreen)
        fromScreen->apply(nearer);
    const Zen3dVector ray = result - nearer;
    const float rise = ray.dot(plane.normal);
    // Below this slope, the plane looks like a line and the pointer cannot choose a place on it.
    constexpr float edgeOn = 1e-3f;
    // Follows the line of sight to the plane. For the plane y = 0, a point (3, 2, 0) and a ray (0,
    // 1, 1), the factor is 2 / 1 and the result (3, 0, -2).
    if (std::fabs(rise) > edgeOn * ray.length())
        result = result - ray * ((plane.normal.dot({result.x, result.y, result.z}) + plane.d) / rise);
    // Removes rounding errors, and brings the point to the plane if the step above was left out.
    // Only then does it go into the actor's coordinates.
    projection.apply(result);
    local.apply(result);
    return down;
}

const char* Zen3dPlaneDragger::className() const
{
    return "plane3dDragger";
}

unsigned long Zen3dTrackBallDragger::onButtonDown(const Zen2dPoint& pointer, const ZenScene* scene)
{
    const Zen2dRect view = scene ? scene->bboxVisible() : Zen2dRect();
    m_trackBall.trackBallDown(pointer.x, pointer.y, view.w, view.h);
    return Zen3dDragger::onButtonDown(pointer, scene);
}

unsigned long Zen3dTrackBallDragger::onButtonDragged(const Zen2dPoint& pointer, Zen3dPoint& result)
{
    m_trackBall.trackBallDragged(pointer.x, pointer.y);
    return Zen3dDragger::onButtonDragged(pointer, result);
}

unsigned long Zen3dTrackBallDragger::onButtonUp()
{
    m_trackBall.trackBallUp();
    return Zen3dDragger::onButtonUp();
}

const Zen3dMatrix* Zen3dTrackBallDragger::draggerRotation() const
{
    return &m_trackBall.currentMatrix;
}

const char* Zen3dTrackBallDragger::className() const
{
    return "trackBall3dDragger";
}

unsigned long Zen3dTrackBallDragger::isTrackBall() const
{
    return 1;
}

ZenTrackBall* Zen3dTrackBallDragger::draggerTrackBall()
{
    return &m_trackBall;
}
