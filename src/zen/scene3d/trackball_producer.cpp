/*
 * Lets the user turn a scene's camera by dragging, and can keep it spinning afterwards. input
 * passes presses, drags and releases to m_ball, and turn applies the ball's matrix to the camera
 * orientation saved at the press. Without liveUpdate only a ghost of the ball and its arc follows
 * the pointer, and the camera turns at the release. While spin is on, a work procedure calls step,
 * which repeats the last small turn of the drag.
 */
#include "editing/gesture.h"

#include <zen/director.h>
#include <zen/loop.h>
#include <zen/scene.h>
#include <zen/theater.h>
#include <zen/trackball_producer.h>
#include <zen/watch.h>

#include <cmath>

class ZenSpinProcedure : public ZenWorkProcedure {
public:
    // The procedure watches the producer instead of owning it, and does nothing once the producer
    // is gone.
    explicit ZenSpinProcedure(ZenTrackBallProducer* producer) : m_producer(producer) {}
    unsigned long doWork(ZenDirector*) override { return m_producer ? m_producer->step() : 0; }

private:
    ZenWatch<ZenTrackBallProducer> m_producer;
};

namespace {

constexpr auto kUsualMode = ZenInteractiveMode(ZenDrawDepth | ZenDrawNormally);

Zen3dMatrix moved(const Zen3dVector& way)
{
    Zen3dMatrix matrix;
    return matrix.translate(way.x, way.y, way.z, 0);
}

Zen3dPoint originIn(const Zen3dMatrix& view)
{
    Zen3dPoint origin;
    view.apply(origin);
    return origin;
}

} // namespace

ZenTrackBallProducer::ZenTrackBallProducer(ZenScene* scene, ZenProducer* previous) :
    ZenProducer(scene, previous), buttonMask(ZenButton2 | ZenButton3)
{
}

// Takes the work procedure away from the director, which would otherwise go on calling it.
ZenTrackBallProducer::~ZenTrackBallProducer()
{
    spin(0, nullptr);
}

const char* ZenTrackBallProducer::className() const
{
    return "TrackBall";
}

void ZenTrackBallProducer::activate3d(const Zen3dPoint& centre, const Zen3dMatrix& rotation, const Zen3dMatrix& view)
{
    const auto way = static_cast<Zen3dVector>(centre);
    // Read from right to left: the old view, the centre moved to the origin, the rotation, and the
    // way back. The centre therefore stays where it is on the screen.
    scene()->currentCamera()->orientation(moved(way) * rotation * moved(-way) * view);
}

void ZenTrackBallProducer::turn()
{
    if (!ZenShowFeedback(this))
        return;
    // currentMatrix holds the whole turn since the press, so it goes with the view saved then.
    // With the camera's present orientation, earlier drags would count twice.
    activate3d(m_centre, m_ball.currentMatrix, m_view);
}

unsigned long ZenTrackBallProducer::input(const ZenEvent& event)
{
    if (!(event.code & buttonMask) || !scene())
        return 0;
    const ZenFeedbackScope scope;
    if (event.type == ZenButtonDown) {
        // If the modifiers no longer show the first button, its release was lost, and this press
        // starts a new drag.
        if (m_drags && event.modifiers & m_pressed) // other buttons do not interrupt a drag
            return 0;
        expose(); // erases the ball if the last release was lost
        m_drags = true;
        m_pressed = event.code;
        const Zen2dRect view = scene()->bboxVisible();
        m_ball.ballCentre = {view.x + static_cast<int>(view.w / 2), view.y + static_cast<int>(view.h / 2)};
        // In units where half the window is 1, so the ball spans three quarters of the width and
        // of the height.
        m_ball.radius = 0.75f;
        m_ball.trackBallDown(event.x, event.y, view.w, view.h);
        // Must be read before the first turn, since each later one starts from this view and turns
        // around the centre taken from it.
        m_view = scene()->currentCamera()->orientation();
        m_centre = originIn(m_view);
        if (!liveUpdate) {
            expose();
            return 1;
        }
        if (fastInteraction)
            scene()->setInteractiveMode(ZenDrawBoxes);
        turn();
        return 1;
    }
    if (!m_drags || (event.type != ZenButtonDragged && (event.type != ZenButtonUp || event.code != m_pressed)))
        return 0;
    // Drawing the ghost a second time erases it, so this must happen before the ball changes;
    // afterwards the old arc would be unknown.
    if (!liveUpdate)
        expose();
    if (event.type == ZenButtonDragged) {
        m_ball.trackBallDragged(event.x, event.y);
        liveUpdate ? turn() : expose();
        return 1;
    }
    if (liveUpdate && fastInteraction)
        scene()->setInteractiveMode(kUsualMode);
    // Cleared before the camera turns, so that expose3d no longer draws the ghost.
    m_drags = false;
    m_ball.trackBallUp();
    // Without liveUpdate this is the first time that the drag reaches the camera.
    turn();
    return 1;
}

void ZenTrackBallProducer::expose3d(const Zen2dRegion*)
{
    if (!m_drags || liveUpdate || !scene())
        return;
    scene()->arcGhost(m_ball.ballRect, 0, 360, 0, 0);
    unsigned int count = 0;
    const Zen2dPoint* const arc = m_ball.arc(count);
    if (count)
        scene()->polyLineGhost(count, arc, 0, 0);
}

void ZenTrackBallProducer::abort()
{
    const ZenFeedbackScope scope;
    expose(); // erases the ball
    // Worked out before m_drags is cleared, because only a live drag can have switched the scene
    // to boxes.
    const bool showsBoxes = m_drags && liveUpdate && fastInteraction && scene();
    m_drags = false;
    m_ball.trackBallUp();
    if (!showsBoxes)
        return;
    scene()->setInteractiveMode(kUsualMode);
    if (theater())
        theater()->drawAll(scene(), nullptr, 1);
}

// Spinning.

unsigned long ZenTrackBallProducer::step()
{
    constexpr float tiny = 1e-6f;
    const Zen4dPoint& q = m_ball.lastStepRotation;
    // With x, y and z this small the quaternion turns nothing, as after a release with the pointer
    // held still, so there is no work to repeat.
    const bool rests = std::fabs(q.x) < tiny && std::fabs(q.y) < tiny && std::fabs(q.z) < tiny;
    if (!theater() || !liveUpdate || rests)
        return 0;
    // Unlike turn, this starts from the camera's present orientation, so the steps add up.
    const Zen3dMatrix view = scene()->currentCamera()->orientation();
    activate3d(originIn(view), m_ball.lastStepMatrix, view);
    return 1;
}

void ZenTrackBallProducer::spin(unsigned long on, ZenDirector* director)
{
    // Asking for the state that already holds does nothing, so a second procedure is never added.
    // The director must not be null when a spin starts, but may be when it ends.
    if ((m_spin != nullptr) == (on != 0))
        return;
    if (on) {
        m_spin = new ZenSpinProcedure(this);
        m_spinDirector = director;
        director->add(m_spin);
    } else {
        // The director was remembered at the start, so the destructor can end a spin without
        // naming one.
        if (m_spinDirector)
            m_spinDirector->remove(m_spin);
        m_spin = nullptr;
        m_spinDirector = nullptr;
    }
}

// A paused spin still counts, as the procedure's active flag is not looked at here.
unsigned long ZenTrackBallProducer::isSpinning() const
{
    return m_spin && theater() && liveUpdate;
}

void ZenTrackBallProducer::pauseSpinning()
{
    if (m_spin)
        m_spin->active = !m_spin->active;
}
