/*
 * Lets a 3D actor be dragged as a ghost made of the edges of its bounding box and, unless noLabel
 * is set, its name. A press builds a drawing function with showing and passes it to begin with the
 * actor's box on the screen; later events go to goOn. At the end, drop looks for a scene of the
 * target theater under the pointer and hands it to doIt, which is empty here.
 */
#include "foundation/place.h"

#include <zen/director.h>
#include <zen/drag_drop3d.h>
#include <zen/font.h>
#include <zen/makeup.h>
#include <zen/scene.h>
#include <zen/shape3d.h>
#include <zen/theater.h>
#include <zen/view.h>

#include <algorithm>
#include <array>
#include <string>

static const zeninitZen3dDragDropRole registration;

namespace {

Zen2dRect boxIn(const ZenScene* scene, const ZenActor* actor)
{
    Zen2dRegion covered;
    actor->bboxToScene(covered, &scene->toScreen(actor), 1);
    return covered.box;
}

// A shape has the name of its series, such as "Sphere".
const char* nameOf(const ZenActor* actor)
{
    // The class is compared exactly, so an actor of a class derived from Zen3dShape is named after
    // its own class and not after its series.
    const auto* const shape =
        actor->classInfo() == Zen3dShape::_classInfo ? static_cast<const Zen3dShape*>(actor) : nullptr;
    return shape && shape->series() ? shape->series()->className() : actor->className();
}

} // namespace

const char* Zen3dDragDropRole::className() const
{
    return "DragDrop3d";
}

unsigned long Zen3dDragDropRole::input3d(ZenActor* actor, const ZenEvent& event, ZenTheater*, ZenScene* scene)
{
    if (event.code == ZenButton3)
        return 0;
    if (!begins(event))
        return goOn(actor, event);
    // When dragged is set, it gives the ghost its box and name, while begin still gets the pressed
    // actor as its first argument.
    ZenActor* const taken = dragged ? dragged.get() : actor;
    begin(actor, taken, boxIn(scene, taken), scene->window(), event, showing(scene, taken));
    return 1;
}

// The box around the actor, and under it what the actor is.
ZenDragDropRole::Show Zen3dDragDropRole::showing(ZenScene* scene, ZenActor* actor) const
{
    // The function keeps plain pointers to the scene and the actor and measures both anew at each
    // call, so both must exist as long as it can be called.
    return [=, this](ZenGhost& ghost, ZenActor* pressed, const Zen2dPoint& position) {
        const Zen2dRect box = boxIn(scene, actor);
        Zen3dPoint seen[8];
        actor->bbox3d(1).getVertex(seen, scene->toScreen(actor));
        std::array<Zen2dPoint, 8> corners;
        Zen2dRect area, paper;
        for (std::size_t i = 0; i < corners.size(); ++i) {
            const Zen2dPoint corner = seen[i].to2dPoint();
            // Corners are kept relative to the box, so drawing needs no more than a shift to the
            // origin: with the box at 100, 50, a corner seen at 130, 70 becomes 30, 20.
            corners[i] = {corner.x - box.x, corner.y - box.y};
            // The first corner replaces the default rectangle instead of extending it, so that the
            // area spans the corners alone.
            area = i ? area.extendBy(corners[i]) : Zen2dRect(corners[i].x, corners[i].y, 0, 0);
        }
        std::string label;
        Zen2dPoint start;
        if (!noLabel) {
            label = nameOf(actor);
            const Zen2dRect text = scene->director()->defaultMakeUp()->font()->bbox(label.c_str(), 0, 0);
            constexpr int gap = 2;
            // The widths are made signed first because a label may be wider than the box: 40 and
            // 60 give -10, which still centres it.
            const int left = (static_cast<int>(area.w) - static_cast<int>(text.w)) / 2;
            paper = Zen2dRect(area.x + left, area.bottom() + gap, text.w, text.h);
            start = {paper.x, paper.y - text.y};
            area.extendBy(paper);
        }
        // Captures by copy, so corners, label, paper and start must have their final values before
        // this point.
        const auto draw = [=](ZenCanvas* canvas, const Zen2dPoint& origin) {
            ZenDirector* const director = canvas->director();
            ZenMakeUp* const look = director->defaultMakeUp();
            const Zen2dMatrix there(origin);
            // Draws two closed quads, 0 to 3 and 4 to 7, and the four edges between them; at i = 3
            // the remainder leads back to corners 0 and 4.
            for (std::size_t i = 0; i < 4; ++i) {
                canvas->line(look, corners[i], corners[(i + 1) % 4], &there);
                canvas->line(look, corners[i + 4], corners[(i + 1) % 4 + 4], &there);
                canvas->line(look, corners[i], corners[i + 4], &there);
            }
            if (label.empty())
                return;
            const ZenUse<ZenMakeUp> light = director->makeUpForeground(look, director->defaultBackground());
            canvas->rectangle(light, paper, 1, &there);
            canvas->string(look, start, label.c_str(), 0, ZenLeft, 0, &there);
        };
        constexpr int edge = 1;
        area = ZenWithFarEdges(area).grown(edge);
        ghost.show(scene->getTheater(), scene, pressed, {area, draw, scene->director()->defaultBackground(), edge},
                   position);
    };
}

void Zen3dDragDropRole::drop(ZenActor* actor, const Zen2dPoint& position, const Zen2dPoint& pointer)
{
    // The pointer, not the position of the ghost, selects the scene. endMarks is called even when
    // there is none.
    const ZenScene* const there = inTarget(pointer);
    if (endMarks(there))
        doIt(target.get(), there, actor, position);
}

void Zen3dDragDropRole::doIt(ZenTheater*, const ZenScene*, ZenActor*, const Zen2dPoint&) {}

ZenScene* Zen3dDragDropRole::inTarget(const Zen2dPoint& point) const
{
    if (!target)
        return nullptr;
    const std::vector<ZenScene*> scenes = target->scenes();
    const auto found = std::find_if(scenes.begin(), scenes.end(),
                                    [&](const ZenScene* scene) { return isSeenAt(point, scene->window()); });
    return found == scenes.end() ? nullptr : *found;
}

void Zen3dDragDropRole::ghost(ZenTheater*, ZenScene* scene, ZenActor* actor, const Zen2dPoint& position)
{
    if (scene->window())
        toggleGhost(actor, position, showing(scene, actor));
}
