#include "display/dispatch.h"
#include "foundation/place.h"
#include "stage/outlive.h"

#include <zen/director.h>
#include <zen/drag_drop.h>
#include <zen/frame.h>
#include <zen/makeup.h>
#include <zen/stage.h>
#include <zen/theater.h>

#include <list>
#include <utility>

static zeninitZen2dDragDropRole registration;

namespace {

// What the user drags. Never deleted, because it may be used even after the end of main().
ZenGhost& picture()
{
    static ZenGhost* const ghost = new ZenGhost;
    return *ghost;
}

// What an application shows by ghost().
struct Mark {
    ZenWatch<ZenActor> actor;
    Zen2dPoint position;
    bool isOfDrag;
    ZenGhost ghost;
};

std::list<Mark>& marks()
{
    static std::list<Mark>* const list = new std::list<Mark>;
    return *list;
}

// Nothing is highlighted below a dragged actor. Hooks of the redraw may delete anything.
void putOutHighlight(ZenDirector* director)
{
    const ZenWatch<ZenDirector> exists(director);
    if (ZenStage* const stage = director->highlightedStage())
        stage->setHighlighted({0, 0}, nullptr);
    if (ZenTheater* const theater = exists ? director->highlightedTheater() : nullptr)
        theater->setHighlighted({0, 0}, nullptr);
}

// Leads the top left corner of an actor to a position.
Zen2dMatrix toPlace(const ZenStage* stage, const ZenActor* actor, const Zen2dPoint& position)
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

void ZenHideDragged()
{
    picture().hide();
}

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
                            const ZenEvent& event, const Show& show)
{
    stop(); // the last drag may have lost its release
    m_actor = actor;
    m_window = window;
    m_offset = {event.x - box.x, event.y - box.y};
    m_button = event.code;
    m_show = show;
    follow(pressed, event);
}

unsigned long ZenDragDropRole::goOn(ZenActor* pressed, const ZenEvent& event)
{
    switch (event.type) {
    case ZenButtonDown:
    case ZenMultiClick:
        return 1;
    case ZenButtonDragged:
        isDragging() ? follow(pressed, event) : stop();
        return 1;
    case ZenButtonUp:
        if (event.code == m_button)
            release();
        return 1;
    case ZenFocusOut: // the release will not come
    case ZenUnmapped:
        stop();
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
    m_position = {event.rootX - m_offset.x, event.rootY - m_offset.y};
    checkPosition(m_position);
    if (window)
        putOutHighlight(window->director());
    if (!window) // and perhaps this role
        return;
    if (!isDragging() || !hears || homeOf(pressed) != home) {
        picture().hide();
        endMarks(false);
    } else if (event.type == ZenButtonDragged) { // a mere click needs no picture
        m_show(picture(), pressed, m_position);
    }
}

void ZenDragDropRole::release()
{
    const ZenWatch<ZenActor> actor = m_actor;
    if (!isDragging() || isOver(m_window.get(), m_position))
        return stop();
    picture().hide();
    m_actor = nullptr;
    drop(actor.get(), m_position, {m_position.x + m_offset.x, m_position.y + m_offset.y});
}

void ZenDragDropRole::stop()
{
    picture().hide();
    m_actor = nullptr;
    endMarks(false);
}

// A drop leaves the marks to the application. Otherwise they are hidden, but stay in the list: the application still
// takes them away itself, with the next drop or motion.
bool ZenDragDropRole::endMarks(bool isDropped)
{
    for (Mark& mark : marks())
        if (std::exchange(mark.isOfDrag, false) && !isDropped)
            mark.ghost.hide();
    return isDropped;
}

void ZenDragDropRole::toggleGhost(ZenActor* actor, const Zen2dPoint& position, const Show& show)
{
    if (marks().remove_if([&](const Mark& mark) { return mark.actor.get() == actor && mark.position == position; }))
        return;
    Mark& mark = marks().emplace_back();
    mark.actor = actor;
    mark.position = position;
    mark.isOfDrag = isDragging();
    show(mark.ghost, actor, position);
}

Zen2dDragDropRole::Zen2dDragDropRole() = default;

unsigned long Zen2dDragDropRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (!begins(event))
        return goOn(actor, event);
    ZenActor* const taken = dragged ? dragged.get() : actor;
    begin(actor, taken, taken->bbox2d(stage->transformer()), stage, event, showing(stage, taken));
    return 1;
}

ZenDragDropRole::Show Zen2dDragDropRole::showing(ZenStage* stage, ZenActor* actor) const
{
    return [=, this](ZenGhost& ghost, ZenActor* pressed, const Zen2dPoint& position) {
        if (ghostMode != 0 && ghostMode != 1)
            return ghost.hide();
        const Zen2dMatrix toOrigin = toPlace(stage, actor, {0, 0});
        const auto* const frame = dynamic_cast<const ZenFrame*>(actor); // whose contents are a window
        const bool isOutline = ghostMode == 1 || (frame && !frame->isIconified());
        const int edge = isOutline;
        const auto draw = [=](ZenCanvas* canvas, const Zen2dPoint& origin) {
            Zen2dMatrix there = toOrigin;
            there.shift(origin);
            if (isOutline)
                canvas->rectangle(canvas->director()->defaultMakeUp(), actor->bbox2d(&there), 0, nullptr);
            else
                actor->draw2d(canvas, &there);
        };
        const Zen2dRect area = ZenWithFarEdges(actor->paintedBox(&toOrigin)).grown(edge);
        ZenColor* const background = isOutline ? stage->director()->defaultBackground() : stage->background();
        ghost.show(stage, nullptr, pressed, {area, draw, background, edge}, position);
    };
}

void Zen2dDragDropRole::drop(ZenActor* actor, const Zen2dPoint& position, const Zen2dPoint& pointer)
{
    if (endMarks(inTarget(pointer)))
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
    toggleGhost(actor, position, showing(stage, actor));
}
