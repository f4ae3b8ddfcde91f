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
    const auto* const shape =
        actor->classInfo() == Zen3dShape::_classInfo ? static_cast<const Zen3dShape*>(actor) : nullptr;
    return shape && shape->series() ? shape->series()->className() : actor->className();
}

// The box around an actor, and under it what the actor is. All places are on the screen: the window may move before the
// outline is erased.
struct Outline {
    Outline(const ZenScene* scene, const ZenActor* actor, const Zen2dPoint& position, bool hasLabel)
    {
        const Zen2dRect place = scene->window()->globalBBox(), box = boxIn(scene, actor);
        const Zen3dVector way(static_cast<float>(position.x - box.x - place.x),
                              static_cast<float>(position.y - box.y - place.y), 0);
        Zen3dPoint inWindow[8];
        actor->bbox3d(1).getVertex(inWindow, scene->toScreen(actor));
        for (std::size_t i = 0; i < corners.size(); ++i) {
            const Zen2dPoint seen = (inWindow[i] + way).to2dPoint();
            corners[i] = {seen.x + place.x, seen.y + place.y};
            area = i ? area.extendBy(corners[i]) : Zen2dRect(corners[i].x, corners[i].y, 0, 0);
        }
        if (hasLabel) {
            label = nameOf(actor);
            const Zen2dRect text = scene->director()->defaultMakeUp()->font()->bbox(label.c_str(), 0, 0);
            constexpr int gap = 2;
            const int left = (static_cast<int>(area.w) - static_cast<int>(text.w)) / 2;
            labelPlace = {area.x + left, area.bottom() + gap - text.y};
            area.extendBy(Zen2dRect(labelPlace.x, area.bottom() + gap, text.w, text.h));
        }
        area = area.grown(1);
    }

    void draw(const ZenScene* scene) const
    {
        const ZenView* const window = scene->window();
        if (!window || !window->drawable()) // the scene has left its stage since
            return;
        const Zen2dRect place = window->globalBBox();
        const auto inWindow = [&](const Zen2dPoint& point) { return Zen2dPoint(point.x - place.x, point.y - place.y); };
        std::array<Zen2dPoint, 8> box;
        std::transform(corners.begin(), corners.end(), box.begin(), inWindow);
        scene->boxGhost(box.data(), 1);
        if (!label.empty())
            scene->stringGhost(inWindow(labelPlace), label.c_str(), 0, ZenLeft, 1);
    }

    std::array<Zen2dPoint, 8> corners;
    std::string label;
    Zen2dPoint labelPlace;
    Zen2dRect area;
};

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
    ZenActor* const taken = dragged ? dragged.get() : actor;
    m_scene = scene;
    begin(actor, taken, boxIn(scene, taken), scene->window(), event);
    return 1;
}

void Zen3dDragDropRole::showGhost(ZenGhost& over, ZenActor* actor, const Zen2dPoint& position)
{
    ZenScene* const scene = m_scene;
    const Outline outline(scene, actor, position, !noLabel);
    over.show(
        scene, actor, [=] { outline.draw(scene); }, ZenGhost::Over::Screen, outline.area);
}

void Zen3dDragDropRole::drop(ZenActor* actor, const Zen2dPoint& position, const Zen2dPoint& pointer)
{
    if (const ZenScene* const there = inTarget(pointer))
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
        Outline(scene, actor, position, !noLabel).draw(scene);
}
