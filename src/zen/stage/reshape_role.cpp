/*
 * Resizes an actor around its fixed centre while the user drags a corner. A press or drag computes
 * the new rectangle and shows its outline as a ghost; the actor itself changes once, at the
 * release, to the rectangle of the last press or drag. The pointer and the ghost use window
 * coordinates, the rectangle those of the actor.
 */
#include "foundation/place.h"
#include "stage/bracket.h"

#include <zen/outline.h>
#include <zen/role.h>
#include <zen/stage.h>

#include <cstdlib>

static zeninitZenReshapeRole registration;

namespace {

// A rectangle with this centre, and with a corner at the point.
Zen2dRect rectFrom(const Zen2dPoint& centre, const Zen2dPoint& point)
{
    // With centre (50, 40) and point (70, 30), dx is 20 and dy is 10, so the result starts at (30,
    // 30) and measures 40 by 20.
    const long dx = std::abs(long(centre.x) - point.x), dy = std::abs(long(centre.y) - point.y);
    const Zen2dPoint corner = ZenPlace(centre.x - dx, centre.y - dy);
    return {corner.x, corner.y, static_cast<unsigned int>(2 * dx), static_cast<unsigned int>(2 * dy)};
}

} // namespace

ZenReshapeRole::ZenReshapeRole(unsigned short buttons) : ZenRole(buttons) {}

unsigned long ZenReshapeRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (event.type == ZenMultiClick)
        return input2d(actor, asPress(event), stage);
    if (!concerns(actor, event))
        return 0;

    if (event.type == ZenButtonUp) {
        // The ghost goes before the actor changes. stop() leaves m_new alone, so it still holds
        // the last rectangle.
        stop();
        validate2d(actor, stage, m_new);
        return 1;
    }

    const Zen2dPoint corner = ZenTransformedBack(Zen2dPoint(event.x, event.y), stage->transformer());
    m_new = rectFrom(ZenCentreOf(actor->bbox2d(nullptr)), corner);
    m_reshaping = actor;
    const Zen2dRect outline = ZenTransformed(m_new, stage->transformer());
    m_ghost.show(stage, actor, [=, this] { ghost2d(outline, stage); });
    return 1;
}

bool ZenReshapeRole::concerns(const ZenActor* actor, const ZenEvent& event)
{
    const bool isReshaping = m_reshaping.get() == actor;
    if (losesRelease(event) && isReshaping)
        stop();
    // A press may start on any actor, but drags and releases count only for the one that was
    // pressed.
    return answersTo(event) && (event.type == ZenButtonDown || isReshaping);
}

void ZenReshapeRole::stop()
{
    m_ghost.hide();
    m_reshaping = nullptr;
}

const char* ZenReshapeRole::className() const
{
    return "Reshape";
}

// A pointer level with the centre is enough for a zero side: centre (50, 40) and pointer (70, 40)
// give 40 by 0, and the actor stays as it is.
void ZenReshapeRole::validate2d(ZenActor* actor, ZenStage* stage, const Zen2dRect& rect)
{
    if (!rect.w || !rect.h) // a click on the centre would make the actor vanish for good
        return;
    const ZenContentsBracket bracket(stage);
    actor->apply2d(ZenCompute2dMatrix(actor->bbox2d(nullptr), rect));
}

void ZenReshapeRole::ghost2d(const Zen2dRect& rect, ZenStage* stage)
{
    if (!rect.w || !rect.h)
        return;
    const ZenDrawingScope drawing(stage);
    stage->rectangle(stage->ghostMakeUp(), rect, 0, nullptr);
}
