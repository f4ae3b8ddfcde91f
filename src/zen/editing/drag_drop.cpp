#include "foundation/place.h"

#include <zen/director.h>
#include <zen/drag_drop.h>
#include <zen/makeup.h>
#include <zen/stage.h>
#include <zen/theater.h>

static zeninitZen2dDragDropRole registration;

namespace {

// Nothing shall be highlighted below what is dragged.
void putOutHighlight(const ZenDirector* director)
{
    if (ZenStage* const stage = director->highlightedStage())
        stage->setHighlighted({0, 0}, nullptr);
    if (ZenTheater* const theater = director->highlightedTheater())
        theater->setHighlighted({0, 0}, nullptr);
}

bool isOver(const ZenStage* stage, const Zen2dPoint& point) // of the screen
{
    const Zen2dRect window = stage->globalBBox();
    return stage->bboxVisible().contains(Zen2dPoint(point.x - window.x, point.y - window.y));
}

} // namespace

Zen2dDragDropRole::Zen2dDragDropRole() = default;

unsigned long Zen2dDragDropRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    switch (event.type) {
    case ZenButtonDown:
        if (!isDragging())
            begin(dragged ? dragged.get() : actor, event, stage);
        return 1;
    case ZenButtonDragged:
        if (isDragging())
            follow(event);
        return 1;
    case ZenButtonUp:
        if (isDragging())
            drop();
        return 1;
    case ZenFocusOut: // the rest of the drag goes to another actor
        stop();
        return 0;
    default:
        return 0;
    }
}

// Not if one of the two has gone meanwhile.
bool Zen2dDragDropRole::isDragging() const
{
    return m_actor && m_source;
}

void Zen2dDragDropRole::begin(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    const Zen2dRect box = actor->bbox2d(stage->transformer());
    m_actor = actor;
    m_source = stage;
    m_offset = {event.x - box.x, event.y - box.y};
    follow(event);
}

void Zen2dDragDropRole::follow(const ZenEvent& event)
{
    m_ghost.hide();
    m_position = {event.rootX - m_offset.x, event.rootY - m_offset.y};
    checkPosition(m_position);
    putOutHighlight(m_source->director());
    m_ghost.show(
        m_source.get(), m_actor.get(), [this] { drawGhost(m_source.get(), m_actor.get(), m_position); },
        ZenGhost::Over::Screen);
}

void Zen2dDragDropRole::drop()
{
    ZenActor* const actor = m_actor.get();
    const ZenStage* const source = m_source.get();
    stop();
    const Zen2dPoint pointer(m_position.x + m_offset.x, m_position.y + m_offset.y);
    if (!isOver(source, m_position) && inTarget(pointer))
        doIt(target.get(), actor, m_position);
}

void Zen2dDragDropRole::stop()
{
    m_ghost.hide();
    m_actor = nullptr;
    m_source = nullptr;
}

const char* Zen2dDragDropRole::className() const
{
    return "DragDrop2d";
}

void Zen2dDragDropRole::doIt(ZenStage*, ZenActor*, const Zen2dPoint&) {}

void Zen2dDragDropRole::checkPosition(Zen2dPoint&) {}

unsigned long Zen2dDragDropRole::inTarget(const Zen2dPoint& point) const
{
    return target && isOver(target.get(), point);
}

void Zen2dDragDropRole::ghost(ZenStage* stage, ZenActor* actor, const Zen2dPoint& position)
{
    putOutHighlight(stage->director());
    drawGhost(stage, actor, position);
}

void Zen2dDragDropRole::drawGhost(const ZenStage* stage, ZenActor* actor, const Zen2dPoint& position) const
{
    ZenCanvas* const screen = stage->director()->rootCanvas();
    const Zen2dRect box = actor->bbox2d(stage->transformer());
    Zen2dMatrix there = stage->transformer() ? *stage->transformer() : Zen2dMatrix();
    there.shift({position.x - box.x, position.y - box.y});

    const ZenDrawingScope drawing(screen);
    if (ghostMode == 0) {
        actor->setMode(ZenDrawXor);
        actor->setOverwrite(1);
        actor->draw2d(screen, &there);
        actor->setMode(ZenDrawCopy);
        actor->setOverwrite(0);
    } else if (ghostMode == 1) {
        ZenMakeUp* const outline = stage->director()->defaultMakeUp();
        outline->setMode(ZenDrawXor);
        outline->setOverwrite(1);
        screen->rectangle(outline, actor->bbox2d(&there), 0, nullptr);
        outline->setMode(ZenDrawCopy);
        outline->setOverwrite(0);
    }
}
