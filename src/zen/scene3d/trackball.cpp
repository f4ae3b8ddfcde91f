/*
 * Turns drags over an imagined ball into rotations. Window places become coordinates from -1 to 1,
 * then unit vectors on the ball, and two such vectors give a quaternion and a matrix.
 * trackBallDown must come first, as it sets the sizes, centre and start point that
 * trackBallDragged and trackBallUp rely on. If initAxis has set axes, a drag turns only around the
 * one nearest to the press. The arc methods change nothing in the ball and give window points for
 * drawing.
 */
#include <zen/trackball.h>

#include <array>
#include <cmath>

namespace {

using Point = Zen3dVector; // a place on the ball, as a unit vector from its middle

// Sixteen steps, which arcPoints gets by halving the arc four times, so this number and that loop
// must change together.
constexpr int kArcPoints = 17;
constexpr float kNoLength = 1e-5f; // far below a pixel: the direction of a shorter vector means nothing

// Lifts a place in the window onto the front of the ball. With the centre at 0 and radius 0.75, x
// 0.45 and y 0 give (0.6, 0, 0.8). Outside the ball z is 0.
Point mapToBall(float x, float y, const Zen3dPoint& centre, float radius)
{
    Point b((x - centre.x) / radius, (y - centre.y) / radius, 0);
    const float m = b.x * b.x + b.y * b.y;
    if (m > 1)
        return b * (1 / std::sqrt(m)); // the nearest point of the rim
    b.z = std::sqrt(1 - m);
    return b;
}

// The angle is not halved, so the result turns by twice the angle between the points: points 45
// degrees apart turn the scene by 90. Both must be unit vectors.
Zen4dPoint rotationBetween(const Point& from, const Point& to)
{
    const Zen3dVector axis = from.cross(to);
    return {axis.x, axis.y, axis.z, from.dot(to)};
}

// The product applies r first and then l, so the order of the arguments matters.
Zen4dPoint product(const Zen4dPoint& l, const Zen4dPoint& r)
{
    return {l.w * r.x + l.x * r.w + l.y * r.z - l.z * r.y, l.w * r.y + l.y * r.w + l.z * r.x - l.x * r.z,
            l.w * r.z + l.z * r.w + l.x * r.y - l.y * r.x, l.w * r.w - l.x * r.x - l.y * r.y - l.z * r.z};
}

Zen3dMatrix toMatrix(const Zen4dPoint& q)
{
    // Dividing by the norm allows a quaternion that rounding has moved off unit length. A zero one
    // gives the identity.
    const float norm = q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w;
    const float s = norm > 0 ? 2 / norm : 0;
    return {1 - s * (q.y * q.y + q.z * q.z),
            s * (q.x * q.y - q.w * q.z),
            s * (q.x * q.z + q.w * q.y),
            0,
            s * (q.x * q.y + q.w * q.z),
            1 - s * (q.x * q.x + q.z * q.z),
            s * (q.y * q.z - q.w * q.x),
            0,
            s * (q.x * q.z - q.w * q.y),
            s * (q.y * q.z + q.w * q.x),
            1 - s * (q.x * q.x + q.y * q.y),
            0,
            0,
            0,
            0,
            1};
}

// The ends of an arc on the ball that shows the rotation.
void arcEnds(const Zen4dPoint& q, Point& from, Point& to)
{
    const float s = std::sqrt(q.x * q.x + q.y * q.y);
    // The start lies on the rim, perpendicular to the axis of the rotation. If that axis points
    // straight at the viewer, any rim point would do, and the top is taken.
    from = s == 0 ? Point(0, 1, 0) : Point(-q.y / s, q.x / s, 0);
    to = {q.w * from.x - q.z * from.y, q.w * from.y + q.z * from.x, q.x * from.y - q.y * from.x};
    // With a negative w the arc would be longer than a quarter circle. Starting from the opposite
    // rim point shows the same rotation with a shorter arc.
    if (q.w < 0)
        from = {-from.x, -from.y, from.z};
}

// The nearest point on the circle around an axis.
Point projectToCircle(const Point& point, const Zen3dVector& axis)
{
    // Takes away the part of the point along the axis, which must be a unit vector. What is left
    // is stretched to the ball, and turned to the front if it lies behind.
    const Zen3dVector p = point - axis * axis.dot(point);
    const float length = p.length();
    if (length > kNoLength)
        return p * ((p.z < 0 ? -1 : 1) / length);
    const Zen3dVector across(axis.y, -axis.x, 0); // the point lies on the axis: any point of the circle will do
    const float flat = across.length();
    return flat > 0 ? across * (1 / flat) : Point(1, 0, 0);
}

// Compares the cosines of the angles between the point and its projections. On a tie the earlier
// axis stays, and no axes at all give 0.
unsigned int closestAxis(const Point& point, const Zen3dVector* axes, unsigned int count)
{
    float best = -1;
    unsigned int index = 0;
    for (unsigned int i = 0; i < count; ++i) {
        const float nearness = projectToCircle(point, axes[i]).dot(point);
        if (nearness > best) {
            best = nearness;
            index = i;
        }
    }
    return index;
}

Point halfway(const Point& a, const Point& b)
{
    const Zen3dVector v = a + b;
    const float length = v.length();
    // Opposite points have no single middle, so the point facing the viewer is used.
    return length < kNoLength ? Point(0, 0, 1) : v * (1 / length);
}

// Undoes normalised, with y turned over because window rows count downwards. With the centre at 0,
// radius 0.75 and a width of 400, the right rim is at x 350.
Zen2dPoint toWindow(const ZenTrackBall& ball, const Point& b)
{
    const double radius = ball.radius, width = ball.windowWidth, height = ball.windowHeight;
    const Zen3dPoint& centre = ball.ballCentreDevice;
    return {ZenTruncate((b.x * radius + centre.x + 1) * width / 2),
            ZenTruncate(height) - ZenTruncate((b.y * radius + centre.y + 1) * height / 2)};
}

// Points at equal steps along the arc from one point to another.
void arcPoints(const ZenTrackBall& ball, const Point& from, const Point& to, Zen2dPoint* out)
{
    std::array<Point, kArcPoints> points;
    points.front() = from;
    points.back() = points[1] = to;
    for (int i = 0; i < 4; ++i)
        points[1] = halfway(from, points[1]);
    // For equal steps on a circle, each point is the one before it times twice the cosine of the
    // step, less the one before that. This needs no sines, and the last point stays exactly as
    // given.
    const float k = 2 * from.dot(points[1]);
    for (int i = 2; i < kArcPoints - 1; ++i)
        points[i] = points[i - 1] * k - points[i - 2];
    for (const Point& point : points)
        *out++ = toWindow(ball, point);
}

Zen2dRect rectOf(const ZenTrackBall& ball)
{
    const Zen2dPoint first = toWindow(ball, {1, 0, 0});
    Zen2dRect rect(first.x, first.y, 0, 0);
    for (const Point& rim : {Point(-1, 0, 0), Point(0, 1, 0), Point(0, -1, 0)})
        rect.extendBy(toWindow(ball, rim));
    return rect;
}

// In a window of 400 by 200, x 300 and y 50 both become 0.5. The sizes must not be 0.
Zen4dPoint normalised(const ZenTrackBall& ball, long x, long y)
{
    return {2 * static_cast<float>(x) / ball.windowWidth - 1,
            2 * (ball.windowHeight - static_cast<float>(y)) / ball.windowHeight - 1, 0, 1};
}

} // namespace

// Only the pointer is kept, so the array must live as long as the ball uses it.
void ZenTrackBall::initAxis(unsigned int count, const Zen3dVector* constraints)
{
    axisCount = count;
    axes = constraints;
}

const char* ZenTrackBall::className() const
{
    return "TrackBall";
}

void ZenTrackBall::trackBallDown(long x, long y, unsigned long width, unsigned long height)
{
    // Each press starts from a fresh rotation, so the matrices describe this drag alone and not
    // those before it.
    pressRotation = currentRotation = lastStepRotation = {};
    currentMatrix = lastStepMatrix = releasedMatrix = Zen3dMatrix();
    // A size of 0 becomes 1, because normalised divides by it.
    windowWidth = width ? static_cast<float>(width) : 1;
    windowHeight = height ? static_cast<float>(height) : 1;

    const Zen4dPoint centre = normalised(*this, ballCentre.x, ballCentre.y);
    ballCentreDevice = {centre.x, centre.y, 0};
    pressPosition = currentPosition = normalised(*this, x, y);
    fromPoint = mapToBall(pressPosition.x, pressPosition.y, ballCentreDevice, radius);
    toPoint = previousToPoint = fromPoint;
    ballRect = rectOf(*this);
    // The axis is chosen once, at the press, so it cannot change in the middle of a drag.
    if (axisCount)
        axisIndex = closestAxis(toPoint, axes, axisCount);
    arcEnds(pressRotation, pressArcFrom, pressArcTo);
}

void ZenTrackBall::trackBallDragged(long x, long y)
{
    currentPosition = normalised(*this, x, y);
    previousToPoint = toPoint;
    toPoint = mapToBall(currentPosition.x, currentPosition.y, ballCentreDevice, radius);
    // The start point was mapped at the press without regard to the axis, so it is moved to the
    // circle here too. Doing so again at later drags leaves it in place.
    if (axisCount)
        for (Point* point : {&fromPoint, &previousToPoint, &toPoint})
            *point = projectToCircle(*point, axes[axisIndex]);
    // Measured from the press and not from the last drag, so rounding errors do not add up, and
    // going back to the start undoes the turn.
    dragRotation = rotationBetween(fromPoint, toPoint);
    currentRotation = product(dragRotation, pressRotation);
    arcEnds(pressRotation, pressArcFrom, pressArcTo);
    currentMatrix = toMatrix(currentRotation);
}

void ZenTrackBall::trackBallUp()
{
    pressRotation = currentRotation;
    releasedMatrix = currentMatrix;
    // The turn between the last two positions, which a producer can repeat to keep the scene
    // spinning. A press without a drag leaves both points equal, so this turns nothing.
    lastStepRotation = rotationBetween(previousToPoint, toPoint);
    lastStepMatrix = toMatrix(lastStepRotation);
}

Zen2dPoint* ZenTrackBall::arc(unsigned int& count) const
{
    // All balls share this array and the next call overwrites it: the caller must use the points
    // before then and must not free them.
    static std::array<Zen2dPoint, kArcPoints> points;
    arcPoints(*this, fromPoint, toPoint, points.data());
    count = kArcPoints;
    return points.data();
}

// Gives half of the great circle around the axis, the half on the front of the ball, as two
// quarter arcs. Their common middle point appears twice.
Zen2dPoint* ZenTrackBall::arc(unsigned int& count, const Zen3dVector& axis) const
{
    static std::array<Zen2dPoint, 2 * kArcPoints> points;
    Point start(0, 1, 0);
    // For an axis along z the formula below would give a vector close to zero, so the top of the
    // ball serves as the start.
    if (std::fabs(std::fabs(axis.z) - 1) >= 1e-6f) {
        start = {axis.y, -axis.x, 0};
        if (const float length = start.length(); length > 0)
            start = start * (1 / length);
    }
    const Point middle = start.cross(axis);
    arcPoints(*this, start, middle, points.data());
    arcPoints(*this, middle, -start, points.data() + kArcPoints);
    count = 2 * kArcPoints;
    return points.data();
}
