/*
 * Resizes an actor by the handle under the pointer, and leaves selected polylines to an inner
 * ZenEditPolylineProducer. In a stage, press() records the box and the grabbed sides, follow()
 * derives m_new from them for each drag, and activate2d() fits the actor to it, during the drags
 * if direct is set and otherwise on release. In a scene, grasp() and followInSpace() take these
 * roles, with their state in m_grip. stop() ends the gesture and may be called at any time.
 */
#include "editing/gesture.h"
#include "editing/reshape_grip.h"
#include "stage/handles.h"

#include <zen/director.h>
#include <zen/dragger.h>
#include <zen/outline.h>
#include <zen/polyline_producers.h>
#include <zen/scene.h>

#include <utility>

namespace {

bool movesSides(ZenPosition handle)
{
    // Accepts one side or one corner: left alone or left with top passes, left with right does
    // not. Any bit besides these four makes the comparison with across | down fail.
    const int across = handle & (ZenLeft | ZenRight), down = handle & (ZenTop | ZenBottom);
    return handle != ZenNowhere && handle == (across | down) && across != (ZenLeft | ZenRight) &&
           down != (ZenTop | ZenBottom);
}

} // namespace

ZenReshapeProducer::ZenReshapeProducer(ZenStage* stage, ZenProducer* previous) :
    ZenProducer(stage, previous), m_editPolyline(std::make_unique<ZenEditPolylineProducer>(stage))
{
}

ZenReshapeProducer::ZenReshapeProducer(ZenScene* scene, ZenProducer* previous) :
    ZenProducer(scene, previous), m_editPolyline(std::make_unique<ZenEditPolylineProducer>(scene))
{
}

ZenReshapeProducer::~ZenReshapeProducer() = default;

unsigned long ZenReshapeProducer::input(const ZenEvent& event)
{
    // Once the polyline producer is editing, it gets all events until it has finished, so the two
    // never follow the same drag.
    if (m_editPolyline->isEditing() || event.type == ZenKeyDown)
        return ZenPass(m_editPolyline.get(), event);
    const ZenFeedbackScope scope;
    // The actor may have been deleted or taken to another stage or theater since the last event.
    // isHere() is false for null, too.
    if (m_dragging && !isHere(m_actor.get()))
        stop();

    switch (event.type) {
    case ZenButtonDown:
    case ZenPointerMoved: {
        stop(); // in case the last release was lost
        const ZenActor* const polyline = actorUnder(event, stage() ? "Zen2dPolyline" : "Zen3dPolyline");
        if (polyline && polyline->isSelected())
            return ZenPass(m_editPolyline.get(), event);
        if (event.type == ZenButtonDown)
            return press(event);
        const ZenGrabbed grabbed = ZenGrab(this, event, nullptr);
        setCursor(ZenCursorOn(grabbed, director()));
        return bool(grabbed);
    }
    case ZenButtonDragged:
    case ZenButtonUp:
        if (!m_dragging)
            return 0;
        if (stage())
            follow(event);
        else
            followInSpace(event);
        return 1;
    default:
        return 0;
    }
}

unsigned long ZenReshapeProducer::press(const ZenEvent& event)
{
    const ZenGrabbed grabbed = event.code & buttons ? ZenGrab(this, event, nullptr) : ZenGrabbed();
    // The order matters: the dragger is looked at only if something was grabbed.
    if (!grabbed || (stage() ? !movesSides(grabbed.position) : grabbed.dragger->isTrackBall()))
        return 0;
    m_dragging = true;
    m_actor = grabbed.actor;
    // The handle was found in the window, but ZenDragSides() applies it to m_box, which is in
    // stage coordinates.
    m_handle = stage() ? ZenSidesShownAt(grabbed.position, toStage()) : grabbed.position;
    setCursor(ZenCursorOn(grabbed, director()));
    if (scene()) {
        grasp(event, grabbed.dragger);
        return 1;
    }
    // m_box stays as it was at the press. Each drag starts from it and not from the last m_new, so
    // rounding does not add up and going back to the start restores the old size.
    m_box = m_new = m_actor->bbox2d(nullptr);
    m_start = {event.x, event.y};
    if (!direct)
        showGhost();
    return 1;
}

void ZenReshapeProducer::follow(const ZenEvent& event)
{
    m_ghost.hide();
    // Back at the start, the side does not jump to the pointer.
    const bool isBack = Zen2dPoint(event.x, event.y) == m_start;
    m_new = isBack ? m_box : ZenDragSides(m_box, m_handle, ZenPointedOnGrid(stage(), event));
    if (event.type == ZenButtonDragged && !direct)
        return showGhost();
    // stop() clears m_actor, so the actor and the new box are kept in locals. The watch also tells
    // whether the actor still exists after ZenShowFeedback().
    const ZenWatch<ZenActor> actor(m_actor);
    const Zen2dRect box = m_new;
    if (event.type == ZenButtonUp)
        stop();
    if (!ZenShowFeedback(this) || !isHere(actor.get()))
        return;
    if (isBack && actor->bbox2d(nullptr) == box) // it was only a click
        return;
    // A box 40 wide dragged to width 0 vanishes; one that had no width at the press does not
    // count. With direct set the actor then keeps its last size, while without it the release
    // applies even the empty box.
    const bool vanishes = (m_box.w && !box.w) || (m_box.h && !box.h);
    // An actor without width or height could not grow again when the pointer moves on.
    if (!direct || !vanishes)
        activate2d(actor.get(), box);
}

void ZenReshapeProducer::showGhost()
{
    m_ghost.show(stage(), m_actor.get(), [this] { drawGhost(); });
}

Zen2dRect ZenReshapeProducer::compute2d() const
{
    return m_dragging ? ZenTransformed(m_new, toStage()) : Zen2dRect();
}

void ZenReshapeProducer::drawGhost()
{
    ZenActor* const actor = m_actor.get();
    // Leads from the actor's present box in the stage to the new box in the window, so one matrix
    // holds both the resizing and the window's transformation.
    m_ghost.drawActor(stage(), actor, ZenCompute2dMatrix(actor->bbox2d(nullptr), compute2d()));
}

void ZenReshapeProducer::activate2d(ZenActor* actor, const Zen2dRect& rect)
{
    const ZenContentsBracket bracket(stage());
    // Uses the present box, not the one from the press, because earlier drags may have resized the
    // actor: from 40 to 60 and on to 80 the second factor is 80/60.
    actor->apply2d(ZenCompute2dMatrix(actor->bbox2d(nullptr), rect));
    ZenUpdateStageAttachment(actor);
}

void ZenReshapeProducer::expose2d(const Zen2dRegion* region)
{
    m_editPolyline->expose2d(region);
}

void ZenReshapeProducer::stop()
{
    if (!m_dragging)
        return;
    const ZenFeedbackScope scope;
    m_ghost.hide();
    // The grip has to exist for this last expose(), so it is reset afterwards.
    if (m_grip)
        expose();
    m_grip.reset();
    m_actor = nullptr;
    m_dragging = false;
    setCursor(nullptr);
}

void ZenReshapeProducer::abort()
{
    stop();
    m_editPolyline->abort();
}

void ZenReshapeProducer::init()
{
    stop();
    m_editPolyline->init();
}

const char* ZenReshapeProducer::className() const
{
    return "Reshape";
}

void ZenReshapeProducer::setStage(ZenStage* stage)
{
    ZenProducer::setStage(stage);
    m_editPolyline->setStage(stage);
}
