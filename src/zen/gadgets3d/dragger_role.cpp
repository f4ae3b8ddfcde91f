/*
 * Lets the user pull the handles of a 3D actor, either with activate3d called at each step, when
 * live is set, or with a ghost square that shows the point until the release. press finds the
 * handle and records it with its actor, scene, index and point; the drag events then move the
 * point through the handle, and stop ends the drag. Code that uses the recorded handle relies on
 * isDragging having been checked first.
 */
#include <zen/director.h>
#include <zen/dragger_role.h>
#include <zen/makeup.h>
#include <zen/scene.h>

static const zeninitZen3dDraggerRole registration;

namespace {

Zen3dDragger* handleUnder(ZenActor* actor, const ZenEvent& event, const ZenScene* scene)
{
    return actor->userDragger3d({event.x, event.y}, &scene->toScreen(actor), &scene->fromScreen(actor));
}

} // namespace

const char* Zen3dDraggerRole::className() const
{
    return "Dragger";
}

unsigned long Zen3dDraggerRole::input3d(ZenActor* actor, const ZenEvent& event, ZenTheater* theater, ZenScene* scene)
{
    switch (event.type) {
    case ZenMultiClick:
        // A quick second press comes as a multiple click; treated as a press, it can take a handle
        // too.
        return input3d(actor, asPress(event), theater, scene);
    case ZenPointerMoved:
        scene->setCursor(handleUnder(actor, event, scene) ? scene->director()->cursor("arrow") : nullptr);
        return 1;
    case ZenLeaveActor:
        scene->setCursor(nullptr);
        return 1;
    case ZenFocusOut: // the release of the button will not arrive
    case ZenUnmapped:
        // stop uses m_dragger without a test, so it may be called only during a drag.
        if (isDragging(actor, scene))
            stop(scene);
        return 0;
    default:
        break;
    }
    if (!answersTo(event))
        return 0;
    if (event.type == ZenButtonDown) {
        press(actor, event, scene);
    } else if (!isDragging(actor, scene)) {
        // No handle was taken by the press, so there is nothing to move or to report.
        return 1;
    } else if (event.type == ZenButtonUp) {
        // The drag is over before activate3d runs; stop leaves m_point and m_index as they were,
        // so they still hold the last position.
        stop(scene);
        activate3d(m_point, m_index, actor);
    } else {
        // The ghost's function reads m_point when it is called, so the ghost is hidden before the
        // point changes and shown again afterwards.
        m_ghost.hide();
        m_dragger->onButtonDragged({event.x, event.y}, m_point);
        showGhost(actor, scene);
        if (live)
            activate3d(m_point, m_index, actor);
    }
    return 1;
}

bool Zen3dDraggerRole::isDragging(const ZenActor* actor, const ZenScene* scene) const
{
    return m_dragger && m_dragger->down && m_actor.get() == actor && m_scene.get() == scene;
}

// The vertex of a handle is in world coordinates. A plane dragger moves the point in the coordinates of the actor.
void Zen3dDraggerRole::press(ZenActor* actor, const ZenEvent& event, ZenScene* scene)
{
    m_ghost.hide();
    m_dragger = handleUnder(actor, event, scene);
    m_actor = actor;
    m_scene = scene;
    if (!m_dragger)
        return;
    m_index = m_dragger->index;
    m_point = m_dragger->vertex;
    if (const auto* const plane = dynamic_cast<const Zen3dPlaneDragger*>(m_dragger))
        plane->local.apply(m_point);
    scene->setCursor(scene->director()->cursor("arrow"));
    m_dragger->onButtonDown({event.x, event.y}, scene);
    showGhost(actor, scene);
}

void Zen3dDraggerRole::stop(ZenScene* scene)
{
    m_ghost.hide();
    m_dragger->onButtonUp();
    m_dragger = nullptr;
    scene->setCursor(nullptr);
}

void Zen3dDraggerRole::showGhost(ZenActor* actor, ZenScene* scene)
{
    if (!live)
        m_ghost.show(scene, actor, [=, this] { ghost3d(m_point, m_index, actor, scene); });
}

void Zen3dDraggerRole::ghost3d(const Zen3dPoint& point, const long&, const ZenActor* actor, const ZenScene* scene) const
{
    if (live)
        return;
    Zen3dPoint place = point;
    // Undoes the change of coordinates made in press for a plane dragger; other points are in
    // world coordinates already.
    if (dynamic_cast<const Zen3dPlaneDragger*>(m_dragger) && actor->to3dWorld())
        actor->to3dWorld()->apply(place);
    scene->toScreen(actor).apply(place);
    const Zen2dPoint seen = place.to2dPoint();
    // A marker scale of 4 gives a size of 5 and thus a square of 10 by 10 around the point.
    const int size = actor->makeUp()->markerScale() + 1;
    scene->rectangleGhost(Zen2dRect(seen.x - size, seen.y - size, 2 * size, 2 * size), 1, 0);
}

void Zen3dDraggerRole::activate3d(const Zen3dPoint&, const long&, ZenActor*) const {}
