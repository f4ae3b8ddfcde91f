/*
 * Turns an actor about one of its own axes while the user drags a handle of its track ball. A
 * press stores the actor, its matrix, the handle and the axis as the viewer sees it, and binds the
 * ball to that axis. Each drag goes to the dragger first; turn() then reads the dragger's
 * rotation, and activate3d() reduces it to an angle and applies that to the stored matrix.
 * m_dragger is set just while a gesture runs, and stop() ends the gesture and frees the ball.
 */
#include "editing3d/gesture3d.h"

#include <zen/select_producers.h>

#include <cmath>
#include <numbers>

namespace {

// The angle in degrees, by the right-hand rule.
double angleAbout(const Zen3dVector& axis, const Zen3dMatrix& rotation)
{
    const auto& m = rotation.m;
    // For a turn by t, this vector is the unit axis times 2 sin t, and the trace less 1 is 2 cos
    // t; atan2 cancels the 2. For 90 degrees about z, the values are 2 and 0. The axis must have
    // length 1, or the angle is distorted.
    const Zen3dVector twist(m[2][1] - m[1][2], m[0][2] - m[2][0], m[1][0] - m[0][1]);
    const double sine = static_cast<double>(axis.dot(twist)),
                 cosine = static_cast<double>(m[0][0] + m[1][1] + m[2][2] - 1);
    return std::atan2(sine, cosine) * 180 / std::numbers::pi;
}

// A turn within a mirrored coordinate system looks like a turn the other way.
bool mirrors(const Zen3dMatrix& matrix)
{
    const auto& m = matrix.m;
    const Zen3dVector x(m[0][0], m[0][1], m[0][2]), y(m[1][0], m[1][1], m[1][2]), z(m[2][0], m[2][1], m[2][2]);
    // This is the determinant, which is negative if an odd number of axes is flipped: scaling by
    // 1, 1, -1 gives -1.
    return x.cross(y).dot(z) < 0;
}

// The rotation as it looks in a mirror that is parallel to the screen.
Zen3dMatrix mirrored(const Zen3dMatrix& rotation)
{
    Zen3dMatrix result = rotation;
    // Only the entries that link z with x or y change sign. A turn about z stays the same, and one
    // about x or y is reversed.
    for (const int other : {0, 1}) {
        result.m[other][2] = -result.m[other][2];
        result.m[2][other] = -result.m[2][other];
    }
    return result;
}

} // namespace

ZenRotateProducer::ZenRotateProducer(ZenScene* scene, ZenProducer* previous) : ZenProducer(scene, previous) {}

ZenRotateProducer::~ZenRotateProducer()
{
    // A producer can be destroyed in the middle of a gesture, and the shared ball would keep the
    // axis.
    if (m_dragger)
        m_dragger->draggerTrackBall()->initAxis(0, nullptr);
}

unsigned long ZenRotateProducer::input(const ZenEvent& event)
{
    const ZenFeedbackScope scope;
    if (m_dragger && (event.type == ZenButtonDown || !isHere(m_actor.get()))) { // the last release was lost
        // Stopping may destroy this producer or take it out of its theater, so both are tested
        // before a member is used again.
        const ZenWatch<ZenProducer> exists(this);
        stop();
        if (!exists || !theater())
            return 1;
    }
    switch (event.type) {
    case ZenButtonDown:
        return event.code & buttons ? press(event) : 0;
    case ZenButtonDragged: {
        if (!m_dragger)
            return 0;
        const ZenBracket bracket(theater());
        {
            // The inner block closes this change before the feedback is shown and the actor turns.
            const ZenFeedbackChange change(this);
            Zen3dPoint handle;
            m_dragger->onButtonDragged({event.x, event.y}, handle);
        }
        // The gesture is tested again, because turn() dereferences m_dragger.
        if (ZenShowFeedback(this) && m_dragger && isHere(m_actor.get()))
            turn();
        return 1;
    }
    case ZenButtonUp:
        if (!m_dragger)
            return 0;
        m_dragger->onButtonUp();
        stop();
        return 1;
    case ZenPointerMoved: {
        const ZenGrabbed grabbed = ZenGrab(this, event, nullptr);
        setCursor(ZenCursorOn(grabbed, director()));
        return bool(grabbed);
    }
    default:
        return 0;
    }
}

unsigned long ZenRotateProducer::press(const ZenEvent& event)
{
    const ZenGrabbed grabbed = ZenGrab(this, event, nullptr);
    if (!grabbed || !grabbed.dragger->isTrackBall())
        return 0;
    const ZenPosition handle = grabbed.position;
    // Only the three axis handles start a turn. Another handle is refused before any member has
    // changed.
    const int column = handle == ZenAboutX ? 0 : handle == ZenAboutY ? 1 : handle == ZenAboutZ ? 2 : -1;
    if (column < 0)
        return 0;
    m_actor = grabbed.actor;
    m_dragger = grabbed.dragger;
    m_handle = handle;
    // Each drag starts again from this matrix, so rounding errors do not add up.
    m_base = ZenMatrixOf(grabbed.actor);
    m_centre = {};
    m_base.apply(m_centre);

    // An invariant actor does not follow the camera, so the camera's orientation is left out.
    const Zen3dMatrix seen = grabbed.actor->isInvariant() ? m_base : scene()->currentCamera()->orientation() * m_base;
    // A column of the matrix is the image of one of the actor's axes.
    m_axis = {seen.m[0][column], seen.m[1][column], seen.m[2][column]};
    // Scaling makes the column longer or shorter, and angleAbout() needs length 1. An axis scaled
    // to nothing stays zero instead of being divided by zero.
    const float length = m_axis.length();
    if (length > 0)
        m_axis = m_axis * ((mirrors(seen) ? -1 : 1) / length);
    Zen3dPoint middle = m_centre;
    scene()->toScreen(m_actor.get()).apply(middle);
    m_isBehind = m_dragger->depth > middle.z;
    // Just the ball gets the flipped axis. m_axis stays as it is, because turn() mirrors the
    // rotation back before the angle is taken. The ball receives the address of a member, which
    // outlives this call.
    m_ballAxis = {m_axis.x, m_axis.y, m_isBehind ? -m_axis.z : m_axis.z};
    m_dragger->draggerTrackBall()->initAxis(1, &m_ballAxis);
    m_dragger->onButtonDown({event.x, event.y}, scene());
    setCursor(ZenCursorOn(grabbed, director()));
    expose();
    scene()->setActiveRotationAxis(handle);
    return 1;
}

void ZenRotateProducer::turn()
{
    // A handle behind the middle follows the pointer, too: its rotation is mirrored.
    const Zen3dMatrix& rotation = *m_dragger->draggerRotation();
    activate3d(m_actor.get(), m_centre, m_isBehind ? mirrored(rotation) : rotation, m_base);
}

void ZenRotateProducer::activate3d(ZenActor* actor, const Zen3dPoint&, const Zen3dMatrix& rotation,
                                   const Zen3dMatrix& base)
{
    // Taking only the angle about the axis keeps other parts of the rotation out of the result.
    const double angle = angleAbout(m_axis, rotation);
    Zen3dMatrix turn;
    m_handle == ZenAboutX   ? turn.rotateX(angle, 0)
    : m_handle == ZenAboutY ? turn.rotateY(angle, 0)
                            : turn.rotateZ(angle, 0);
    // The turn stands on the right, so it acts in the actor's own coordinates before the base
    // places the actor.
    turn = base * turn;
    actor->to3dWorld(&turn);
}

void ZenRotateProducer::expose3d(const Zen2dRegion*)
{
    if (direct || !m_dragger || !scene())
        return;
    const ZenTrackBall& ball = *m_dragger->draggerTrackBall();
    scene()->arcGhost(ball.ballRect, 0, 360, 0, 0);
    unsigned int count = 0;
    const Zen2dPoint* const arc = ball.arc(count);
    if (count)
        scene()->polyLineGhost(count, arc, 0, 0);
}

// All actors share the ball, so it must not keep the axis.
void ZenRotateProducer::stop()
{
    // This makes a second call harmless, as from abort() after a release.
    if (!m_dragger)
        return;
    const ZenFeedbackScope scope;
    // This must come before m_dragger is cleared, since expose3d() draws nothing without it.
    expose();
    m_dragger->draggerTrackBall()->initAxis(0, nullptr);
    m_dragger = nullptr;
    m_actor = nullptr;
    setCursor(nullptr);
    if (scene())
        scene()->setActiveRotationAxis(ZenNowhere);
}

void ZenRotateProducer::abort()
{
    stop();
}

void ZenRotateProducer::init()
{
    stop();
}

const char* ZenRotateProducer::className() const
{
    return "Rotate";
}
