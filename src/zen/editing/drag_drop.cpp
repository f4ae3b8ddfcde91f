#include "display/dispatch.h"
#include "display/expose_screen.h"
#include "display/ghost_pause.h"
#include "foundation/place.h"
#include "stage/outlive.h"

#include <zen/director.h>
#include <zen/drag_drop.h>
#include <zen/makeup.h>
#include <zen/stage.h>
#include <zen/theater.h>

#include <utility>

static zeninitZen2dDragDropRole registration;

namespace {

// Nothing is highlighted below a dragged actor. Hooks of the redraw may delete anything.
void putOutHighlight(ZenDirector* director)
{
    const ZenWatch<ZenDirector> exists(director);
    if (ZenStage* const stage = director->highlightedStage())
        stage->setHighlighted({0, 0}, nullptr);
    if (ZenTheater* const theater = exists ? director->highlightedTheater() : nullptr)
        theater->setHighlighted({0, 0}, nullptr);
}

// Leads an actor of the stage to a position on the screen.
Zen2dMatrix toScreen(const ZenStage* stage, const ZenActor* actor, const Zen2dPoint& position)
{
    const Zen2dRect box = actor->bbox2d(stage->transformer());
    Zen2dMatrix there = stage->transformer() ? *stage->transformer() : Zen2dMatrix();
    there.shift({position.x - box.x, position.y - box.y});
    return there;
}

std::pair<const ZenStage*, const ZenTheater*> homeOf(const ZenActor* actor)
{
    return {actor->getStage(), actor->getTheater()};
}

bool isOver(const ZenView* window, const Zen2dPoint& point) // in screen coordinates
{
    const Zen2dRect place = window->globalBBox();
    return window->bboxVisible().contains(Zen2dPoint(point.x - place.x, point.y - place.y));
}

} // namespace

ZenDragDropRole::ZenDragDropRole() = default;

void ZenDragDropRole::checkPosition(Zen2dPoint&) {}

bool ZenDragDropRole::isSeenAt(const Zen2dPoint& point, const ZenView* window)
{
    const ZenView* seen = window ? window->director()->view(point) : nullptr;
    while (seen && seen != window)
        seen = seen->parent();
    return seen;
}

bool ZenDragDropRole::begins(const ZenEvent& event) const
{
    const bool isPress = event.type == ZenButtonDown || event.type == ZenMultiClick;
    const bool goesOn = isDragging() && event.modifiers & m_button; // other buttons do not end a drag
    return isPress && !goesOn && !ZenIsOfWheel(event);
}

void ZenDragDropRole::begin(ZenActor* pressed, ZenActor* actor, const Zen2dRect& box, ZenView* window,
                            const ZenEvent& event)
{
    m_actor = actor;
    m_window = window;
    m_offset = {event.x - box.x, event.y - box.y};
    m_button = event.code;
    m_lateChanges = ZenGhostPause::late();
    follow(pressed, event);
}

unsigned long ZenDragDropRole::goOn(ZenActor* pressed, const ZenEvent& event)
{
    switch (event.type) {
    case ZenButtonDown:
    case ZenMultiClick:
        return 1;
    case ZenButtonDragged:
        if (isDragging())
            follow(pressed, event);
        return 1;
    case ZenButtonUp:
        if (isDragging() && event.code == m_button)
            release();
        return 1;
    case ZenFocusOut: // the release will not come
    case ZenUnmapped:
        stop(event.type == ZenUnmapped);
        return 0;
    default:
        return 0;
    }
}

// The application may take anything away meanwhile. An actor that has left its window gets no release, and this role
// may have gone with its director.
void ZenDragDropRole::follow(ZenActor* pressed, const ZenEvent& event)
{
    const ZenWatch<ZenView> window = m_window;
    const ZenWatch<ZenActor> hears(pressed);
    const auto home = homeOf(pressed);
    m_ghost.hide();
    m_position = {event.rootX - m_offset.x, event.rootY - m_offset.y};
    checkPosition(m_position);
    if (window)
        putOutHighlight(window->director());
    if (window && isDragging() && hears && homeOf(pressed) == home)
        showGhost(m_ghost, m_actor.get(), m_position);
}

void ZenDragDropRole::release()
{
    const ZenWatch<ZenActor> actor = m_actor;
    const ZenWatch<ZenView> window = m_window;
    stop();
    if (actor && window && !isOver(window.get(), m_position))
        drop(actor.get(), m_position, {m_position.x + m_offset.x, m_position.y + m_offset.y});
}

// Part of the ghost may have vanished or moved with a window. Erasing the ghost draws this part again, so the whole
// screen is redrawn afterwards.
void ZenDragDropRole::stop(bool isTorn)
{
    const ZenWatch<ZenDirector> director(m_window ? m_window->director() : nullptr);
    m_ghost.hide();
    m_actor = nullptr;
    m_window = nullptr;
    if (director && (isTorn || ZenGhostPause::late() != m_lateChanges))
        ZenExposeScreen(director.get());
}

Zen2dDragDropRole::Zen2dDragDropRole() = default;

unsigned long Zen2dDragDropRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (!begins(event))
        return goOn(actor, event);
    ZenActor* const taken = dragged ? dragged.get() : actor;
    m_source = stage;
    begin(actor, taken, taken->bbox2d(stage->transformer()), stage, event);
    return 1;
}

void Zen2dDragDropRole::showGhost(ZenGhost& ghost, ZenActor* actor, const Zen2dPoint& position)
{
    ZenStage* const stage = m_source;
    const Zen2dMatrix there = toScreen(stage, actor, position);
    const Zen2dRect box = actor->bbox2d(&there);
    ghost.show(
        stage, actor, [=, this, &ghost] { drawGhost(ghost, stage, actor, there, box); }, ZenGhost::Over::Screen,
        actor->paintedBox(&there).grown(1));
}

void Zen2dDragDropRole::drop(ZenActor* actor, const Zen2dPoint& position, const Zen2dPoint& pointer)
{
    if (inTarget(pointer))
        doIt(target.get(), actor, position);
}

const char* Zen2dDragDropRole::className() const
{
    return "DragDrop2d";
}

void Zen2dDragDropRole::doIt(ZenStage*, ZenActor*, const Zen2dPoint&) {}

unsigned long Zen2dDragDropRole::inTarget(const Zen2dPoint& point) const
{
    return isSeenAt(point, target.get());
}

void Zen2dDragDropRole::ghost(ZenStage* stage, ZenActor* actor, const Zen2dPoint& position)
{
    if (!ZenOutlive(stage, actor, [=] { putOutHighlight(stage->director()); }))
        return;
    ZenGhost once;
    const Zen2dMatrix there = toScreen(stage, actor, position);
    drawGhost(once, stage, actor, there, actor->bbox2d(&there));
}

void Zen2dDragDropRole::drawGhost(ZenGhost& ghost, const ZenStage* stage, ZenActor* actor, const Zen2dMatrix& toScreen,
                                  const Zen2dRect& box) const
{
    ZenCanvas* const screen = stage->director()->rootCanvas();
    if (ghostMode == 0) {
        ghost.drawActor(screen, actor, toScreen);
    } else if (ghostMode == 1) {
        const ZenDrawingScope drawing(screen);
        ZenMakeUp* const outline = stage->director()->defaultMakeUp();
        outline->setMode(ZenDrawXor);
        outline->setOverwrite(1);
        screen->rectangle(outline, box, 0, nullptr);
        outline->setMode(ZenDrawCopy);
        outline->setOverwrite(0);
    }
}
