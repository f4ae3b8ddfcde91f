// What the roles that move and resize actors do in scenes.

#include "editing3d/gesture3d.h"
#include "foundation/middle3d.h"

#include <zen/outline.h>
#include <zen/role.h>

#include <cmath>

namespace {

// A box with the same centre and one corner at `corner`. Along an axis that points straight at the viewer, the pointer
// cannot choose a size, and the size stays as it is.
Zen3dVolume resized(const Zen3dVolume& box, const Zen3dPoint& corner)
{
    // Below this share of the old size, a new size counts as no choice: for 50, the limit is 0.05.
    constexpr float nothing = 1e-3f;
    const Zen3dPoint centre = ZenMiddleOf(box);
    // Twice the distance from the centre gives the size, so the opposite side moves as well:
    // centre 10 and corner 14 make 8.
    const auto length = [](float from, float to, float before) {
        const float now = 2 * std::fabs(to - from);
        return now < nothing * before ? before : now;
    };
    const Zen3dVector size(length(centre.x, corner.x, box.size.x), length(centre.y, corner.y, box.size.y),
                           length(centre.z, corner.z, box.size.z));
    return {centre - size * 0.5f, size};
}

} // namespace

unsigned long ZenMoveRole::input3d(ZenActor* actor, const ZenEvent& event, ZenTheater* theater, ZenScene* scene)
{
    if (event.type == ZenMultiClick)
        return input3d(actor, asPress(event), theater, scene);
    if (!concerns(actor, event))
        return 0;
    if (!actor->isMoveable())
        return 1;
    if (event.type != ZenButtonDown && m_moving.get() != actor)
        return 0;

    // With a ghost, the actor moves once, on release, from the press to the last dragged place.
    // Both points are read after stop(), which must leave them intact. A click without a drag
    // moves nothing.
    if (event.type == ZenButtonUp && !direct) {
        stop();
        if (m_current3d != m_start3d)
            validate3d(actor, theater, scene, m_start3d, m_current3d);
        return 1;
    }

    // A pointer has no depth, so the one found at the press serves for the whole gesture, and the
    // actor moves in a plane parallel to the screen.
    if (event.type == ZenButtonDown)
        m_depth = ZenDepthUnder({event.x, event.y}, actor, scene);
    Zen3dPoint place = theater->snapToGrid(event.x, event.y, scene, actor->isInvariant());
    place.z = m_depth;
    scene->fromScreen(actor).apply(place);
    if (event.type == ZenButtonDown) {
        m_moving = actor;
        m_start3d = m_current3d = place;
    } else if (direct) {
        const Zen3dPoint from = m_start3d;
        // The start advances with each event, so a step is not counted twice: places 10, 13 and 17
        // give moves of 3 and 4.
        m_start3d = m_current3d = place;
        if (event.type == ZenButtonUp)
            stop();
        validate3d(actor, theater, scene, from, place);
    } else {
        // ghost3d() reads m_current3d, so the old ghost goes before the point changes.
        m_ghost.hide();
        m_current3d = place;
        m_ghost.show(scene, actor, [=, this] { ghost3d(theater, scene, actor); });
    }
    return 1;
}

void ZenMoveRole::validate3d(ZenActor* actor, ZenTheater*, ZenScene*, const Zen3dPoint& from, const Zen3dPoint& to)
{
    actor->translate(to.x - from.x, to.y - from.y, to.z - from.z, 1);
}

// Draws the actor's box, moved in the window as far as the pointer was.
void ZenMoveRole::ghost3d(ZenTheater*, ZenScene* scene, ZenActor* actor)
{
    if (direct || !m_moving)
        return;
    const Zen3dMatrix& toScreen = scene->toScreen(actor);
    Zen3dPoint from = m_start3d, to = m_current3d;
    toScreen.apply(from);
    toScreen.apply(to);
    // Only whole pixels count: a way of 3.7 becomes 3, and one of 0.8 becomes 0. The depth of the
    // corners stays.
    const Zen3dVector way(std::trunc(to.x - from.x), std::trunc(to.y - from.y), 0);
    if (way.x == 0 && way.y == 0)
        return;
    Zen3dPoint corners[8];
    actor->bbox3d(1).getVertex(corners, toScreen);
    for (Zen3dPoint& corner : corners)
        corner = corner + way;
    scene->boxGhost(corners, 0);
}

unsigned long ZenReshapeRole::input3d(ZenActor* actor, const ZenEvent& event, ZenTheater* theater, ZenScene* scene)
{
    if (event.type == ZenMultiClick)
        return input3d(actor, asPress(event), theater, scene);
    if (!concerns(actor, event))
        return 0;

    // The release commits the volume of the last press or drag; its own position is not used.
    if (event.type == ZenButtonUp) {
        stop();
        validate3d(actor, theater, scene, m_volume);
        return 1;
    }

    const Zen3dVolume box = actor->bbox3d(1);
    Zen3dPoint seen = ZenMiddleOf(box);
    scene->toScreen(actor).apply(seen);
    // The pointer takes the depth of the box's centre. An axis towards the viewer then gets hardly
    // any distance, which resized() treats as no choice.
    Zen3dPoint corner(static_cast<float>(event.x), static_cast<float>(event.y), seen.z);
    scene->fromScreen(actor).apply(corner);
    const Zen3dVolume volume = m_volume = resized(box, corner);
    m_reshaping = actor;
    m_ghost.show(scene, actor, [=, this] { ghost3d(volume, theater, scene, actor); });
    return 1;
}

void ZenReshapeRole::validate3d(ZenActor* actor, ZenTheater*, ZenScene*, const Zen3dVolume& volume)
{
    // The matrix is computed from bbox3d(0), while input3d() measures bbox3d(1).
    const Zen3dMatrix matrix = ZenCompute3dMatrix(actor->bbox3d(0), volume, 0, 0, 0);
    actor->to3dWorld(&matrix);
}

void ZenReshapeRole::ghost3d(const Zen3dVolume& volume, ZenTheater*, ZenScene* scene, ZenActor* actor)
{
    Zen3dPoint corners[8];
    volume.getVertex(corners, scene->toScreen(actor));
    scene->boxGhost(corners, 0);
}
