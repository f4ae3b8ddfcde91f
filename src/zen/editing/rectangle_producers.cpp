/*
 * Lets the user span a rectangle with the mouse and hands it to activate2d() or activate3d() on
 * release. input() keeps the fixed corner in m_start and the moving one in m_current; in a stage
 * both are in stage coordinates, in a scene they stay in window coordinates. While m_dragging is
 * set, expose2d() draws the ghost from these two corners. The derived class at the end selects the
 * actors inside the rectangle.
 */
#include "editing/gesture.h"
#include "stage/cast_actions.h"

#include <zen/director.h>
#include <zen/select_producers.h>
#include <zen/theater.h>

#include <algorithm>
#include <cstdlib>

namespace {

// The corner of the largest square between the start and the pointer. Where these are level, there is no square and the
// pointer itself is returned.
Zen2dPoint squareCorner(const Zen2dPoint& start, const Zen2dPoint& pointer)
{
    const int dx = pointer.x - start.x, dy = pointer.y - start.y;
    if (!dx || !dy)
        return pointer;
    // The shorter way decides: from 10,10 to a pointer at 30,50 the ways are 20 and 40, so the
    // corner is 30,30. Each direction keeps its own sign.
    const int side = std::min(std::abs(dx), std::abs(dy));
    return {start.x + (dx > 0 ? side : -side), start.y + (dy > 0 ? side : -side)};
}

} // namespace

ZenRectangleProducer::ZenRectangleProducer(ZenStage* stage, ZenProducer* previous) : ZenProducer(stage, previous) {}
ZenRectangleProducer::ZenRectangleProducer(ZenScene* scene, ZenProducer* previous) : ZenProducer(scene, previous) {}

unsigned long ZenRectangleProducer::input(const ZenEvent& event)
{
    const ZenFeedbackScope scope;
    const Zen2dPoint pointer = stage() ? stage()->snapToGrid({event.x, event.y})
                                       : theater()->snapToGrid(event.x, event.y, scene(), 0).to2dPoint();
    const auto placeOf = [this](const Zen2dPoint& point) {
        return stage() ? ZenOnGrid(stage(), ZenTransformedBack(point, toStage())) : point;
    };
    switch (event.type) {
    case ZenButtonDown:
        // Tested before the button, so with one of these modifiers a press of any button rings the
        // bell and begins nothing.
        if (event.modifiers & (ZenLockModifier | ZenMod3Modifier)) {
            director()->bell(0);
            return 0;
        }
        if (!(event.code & buttons) || ZenHeldWith(event))
            return 0;
        abort(); // in case the last release was lost
        m_start = m_current = placeOf(pointer);
        m_dragging = true;
        return 1;
    case ZenButtonDragged: {
        if (!m_dragging || !(event.modifiers & (buttons | ZenShiftModifier)))
            return 0;
        const ZenFeedbackChange change(this);
        const bool isSquare = event.modifiers & ZenShiftModifier;
        // The square is measured in the window, where the pointer is. So m_start is transformed to
        // the window first, and placeOf() takes the corner back to the stage.
        m_current = placeOf(isSquare ? squareCorner(ZenTransformed(m_start, toStage()), pointer) : pointer);
        return 1;
    }
    case ZenButtonUp: {
        if (!m_dragging)
            return 0;
        // Taken before ZenFinish(), so that the members are not needed after it. A click without a
        // drag also gets here, with both corners equal.
        const Zen2dRect rect = ZenSpanned(m_start, m_current);
        if (ZenFinish(this))
            scene() ? activate3d(rect) : activate2d(rect);
        return 1;
    }
    default:
        return 0;
    }
}

void ZenRectangleProducer::expose2d(const Zen2dRegion* region)
{
    if (!m_dragging || m_current == m_start)
        return;
    const ZenDrawingScope drawing(stage(), region);
    ghost2d(stage()->ghostMakeUp(),
            ZenSpanned(ZenTransformed(m_start, toStage()), ZenTransformed(m_current, toStage())));
}

void ZenRectangleProducer::abort()
{
    const ZenFeedbackScope scope;
    // The ghost has to be handled while m_dragging is set, as expose2d() returns at once without
    // it.
    expose();
    m_dragging = false;
}

const char* ZenRectangleProducer::className() const
{
    return "DragRectangle";
}

void ZenRectangleProducer::ghost2d(const ZenMakeUp* makeUp, const Zen2dRect& rect)
{
    stage()->rectangle(makeUp, rect, 0, nullptr);
}

void ZenRectangleProducer::activate2d(const Zen2dRect&) {}

const char* ZenSelectRectangleProducer::className() const
{
    return "DragSelectRectangle";
}

void ZenSelectRectangleProducer::activate2d(const Zen2dRect& rect)
{
    ZenStage* const stage = this->stage();
    const Zen2dRegion region(rect);
    const ZenBracket bracket(stage);
    // The old selection goes first, so the rectangle replaces it and does not add to it. The
    // actors are tested without a matrix because rect is in stage coordinates already.
    stage->deSelect();
    ZenSelectThose(stage, [&](ZenActor* actor) { return stage->isVisible(actor) && actor->inside2d(region, nullptr); });
}
