#include <zen/director.h>
#include <zen/drag_drop3d.h>
#include <zen/font.h>
#include <zen/makeup.h>
#include <zen/scene.h>
#include <zen/shape3d.h>
#include <zen/theater.h>
#include <zen/view.h>

#include <algorithm>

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
        return goOn(event);
    ZenActor* const taken = dragged ? dragged.get() : actor;
    m_scene = scene;
    begin(taken, boxIn(scene, taken), scene->window(), event);
    return 1;
}

void Zen3dDragDropRole::showGhost(ZenGhost& over, ZenActor* actor, const Zen2dPoint& position)
{
    ZenScene* const scene = m_scene;
    over.show(
        scene, actor, [=, this] { ghost(scene->getTheater(), scene, actor, position); }, ZenGhost::Over::Screen);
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
    const ZenView* const window = scene->window();
    if (!window)
        return;
    const Zen2dRect box = boxIn(scene, actor), place = window->globalBBox();
    const Zen3dVector way(static_cast<float>(position.x - box.x - place.x),
                          static_cast<float>(position.y - box.y - place.y), 0);
    Zen3dPoint corners[8];
    actor->bbox3d(1).getVertex(corners, scene->toScreen(actor));
    Zen2dRect seen;
    for (int i = 0; i < 8; ++i) {
        corners[i] = corners[i] + way;
        const Zen2dPoint corner = corners[i].to2dPoint();
        seen = i ? seen.extendBy(corner) : Zen2dRect(corner.x, corner.y, 0, 0);
    }
    scene->boxGhost(corners, 1);
    if (noLabel)
        return;
    const char* const name = nameOf(actor);
    const Zen2dRect text = scene->director()->defaultMakeUp()->font()->bbox(name, 0, 0);
    constexpr int gap = 2;
    const int left = (static_cast<int>(seen.w) - static_cast<int>(text.w)) / 2;
    scene->stringGhost({seen.x + left, seen.bottom() + gap - text.y}, name, 0, ZenLeft, 1);
}
