// A 3D world: its scenes, its layers and its hooks.

#include "gl/scene_gl.h"
#include "scene3d/seen.h"
#include "stage/hook_list.h"
#include "stage/outlive.h"

#include <zen/camera.h>
#include <zen/director.h>
#include <zen/ghost.h>
#include <zen/link_image.h>
#include <zen/producer.h>
#include <zen/report.h>
#include <zen/scene.h>
#include <zen/stage.h>
#include <zen/theater.h>
#include <zen/theater_layer.h>

#include <algorithm>

namespace {

constexpr unsigned long kShown = 2; // the flag of a layer that a scene shows, as new scenes do

// Views call back plain functions, so the theater travels as the untyped argument that follow()
// registered. disconnect() unregisters the same three functions.
void resized(ZenView* view, const Zen2dRect& from, const Zen2dRect& to, void* theater)
{
    static_cast<ZenTheater*>(theater)->handleResize(view, from, to);
}

void exposed(ZenView* view, const Zen2dRegion* region, void* theater)
{
    static_cast<ZenTheater*>(theater)->handleExpose(view, region);
}

void gotInput(ZenView* view, const ZenEvent& event, void* theater)
{
    static_cast<ZenTheater*>(theater)->handleInput(view, event);
}

} // namespace

ZenTheater::ZenTheater(ZenDirector* director) : ZenCast("T_from", "T_to"), m_director(director)
{
    director->add(this);
    // Layer 0 is there from the start. rememberForAll() reads the last layer without asking
    // whether there is one.
    layer(0, 1);
}

ZenTheater::~ZenTheater()
{
    ZenGhost::leave(this);
    // Must come before the scenes are disconnected: remove() then no longer reports the change of
    // producer to hooks.
    setDying();
    // disconnect() takes the scene out of m_scenes, which is what makes this loop end.
    while (!m_scenes.empty())
        disconnect(m_scenes.back());
    close();
    m_director->remove(this);
    // Hooks that the theater does not own live on. Their pointer to it is cleared, or their
    // destructor would call remove() on a theater that is gone.
    ZenTakeEach<ZenTheaterHook>(m_hooks, [](ZenTheaterHook* hook) {
        if (hook->deletedByTheater())
            delete hook;
        else
            hook->m_theater = nullptr;
    });
}

const char* ZenTheater::className() const
{
    return "ZenTheater";
}

// Scenes.

void ZenTheater::connect(ZenScene* scene)
{
    // Only an off-screen scene can do without a stage, because it needs no window.
    if (!scene->isOffScreenRenderer() && !scene->getStage()) {
        ZenError("ZenTheater::connect : Scene must be in a stage.\n");
        return;
    }
    if (scene->getTheater()) {
        ZenError("ZenTheater::connect: Scene already connected to a theater.\n");
        return;
    }
    if (!scene->isOffScreenRenderer())
        scene->getView();       // makes its window
    scene->computeWorldScene(); // the size may have changed while the scene had no theater
    scene->m_theater = this;
    m_scenes.push_back(scene);
    // Each layer keeps its own entry for each scene. newLayer() does the same for layers that are
    // made later.
    for (const auto& [number, layer] : layers())
        static_cast<ZenTheaterLayer*>(layer)->append(scene, kShown);
    follow(scene);
    scene->installTheaterHook(this);
    // The scene catches up with the drawing brackets that are already open. With m_drawing at 2 it
    // gets a count of 2; otherwise closeBracket() would find zero at the flush and report an
    // error.
    for (unsigned int i = 0; i < m_drawing; ++i)
        scene->beginDrawingTheater();
    // The redraw may lead to the scene being deleted, so it is watched before the bars are
    // adjusted.
    const ZenWatch<ZenActor> connected(scene);
    if (scene->gl().width) // the window still shows another world
        scene->redraw();
    if (connected)
        scene->adjustScrollBars();
}

void ZenTheater::connect(ZenScene* scene, ZenStage* stage, unsigned int stageLayer)
{
    if (scene->isOffScreenRenderer()) {
        ZenError("ZenTheater::connect : Can't use this function with an off-screen renderer scene.\nn");
        return;
    }
    if (scene->getStage()) {
        ZenError("ZenTheater::connect : Bad stage argument.\n");
        return;
    }
    if (!stage)
        return;
    // Appending to the stage may have side effects that delete the theater or the scene. The
    // connection is made only if both are still there.
    if (ZenOutlive(this, scene, [=] { stage->append(scene, stageLayer); }))
        connect(scene);
}

void ZenTheater::disconnect(ZenScene* scene)
{
    // A scene that is not connected here is left alone, so a second call does no harm.
    if (!std::erase(m_scenes, scene))
        return;
    std::erase(m_beingDrawn, scene);
    scene->endRendering();
    // Drops the open brackets and the collected damage, so that the scene can join another theater
    // with a count of zero.
    scene->abortDrawingTheater();
    for (const auto& [number, layer] : layers())
        static_cast<ZenTheaterLayer*>(layer)->remove(scene);
    m_sceneLayers.erase(scene);
    // Cleared before the scroll bar hook and the producer are removed, so that whatever these
    // steps call finds a scene without a theater.
    scene->m_theater = nullptr;
    scene->installTheaterHook(nullptr);
    if (ZenView* const view = scene->window()) {
        view->removeResize(resized);
        view->removeExpose(exposed);
        view->removeInput(gotInput);
    }
    if (ZenProducer* const producer = getProducer(scene)) // last, because hooks are called
        remove(producer);
}

void ZenTheater::follow(ZenScene* scene)
{
    ZenView* const view = scene->window();
    if (!view)
        return;
    // The theater is registered as the argument of each callback, so the view must not keep these
    // after the theater is gone; disconnect() sees to that.
    view->onResize(resized, this);
    view->onExpose(exposed, this);
    view->onInput(gotInput, this);
}

std::vector<ZenView*> ZenTheater::views() const
{
    std::vector<ZenView*> views;
    for (const ZenScene* scene : m_scenes)
        if (scene->window())
            views.push_back(scene->window());
    return views;
}

ZenScene* ZenTheater::sceneIn(const ZenView* view) const
{
    // A scene that is being deleted may still have its window, but must not be handed out any
    // more.
    const auto shows = [=](const ZenScene* scene) { return scene->window() == view && !scene->isDying(); };
    const auto found = std::find_if(m_scenes.begin(), m_scenes.end(), shows);
    return found == m_scenes.end() ? nullptr : *found;
}

// Layers.

ZenLayer* ZenTheater::newLayer(unsigned short number)
{
    auto* const layer = new ZenTheaterLayer(this, number);
    for (const ZenScene* scene : m_scenes)
        layer->append(scene, kShown);
    // A setting made for all layers also holds for layers created later, if their number is below
    // the highest at that time. With layers 0 and 5, hiding all remembers an end of 5: a new layer
    // 3 is hidden too, while a new layer 7 is shown.
    for (const auto& [scene, set] : m_sceneLayers) {
        if (number < set.visible.end)
            layer->setVisible(scene, set.visible.on);
        if (number < set.selectable.end)
            layer->setSelectable(scene, set.selectable.on);
    }
    return layer;
}

ZenTheaterLayer* ZenTheater::layer(unsigned int number, unsigned long create)
{
    return static_cast<ZenTheaterLayer*>(findLayer(number, create));
}

ZenTheaterLayer* ZenTheater::getLayer(const ZenActor* actor) const
{
    return static_cast<ZenTheaterLayer*>(findLayer(actor));
}

void ZenTheater::rememberForAll(const ZenScene* scene, SetForAll SceneLayers::*what, unsigned long on)
{
    // Only connected scenes are remembered, because disconnect() is what erases the entry; the key
    // is a bare pointer that must not outlive its scene.
    if (scene->getTheater() == this)
        m_sceneLayers[scene].*what = {on, layers().rbegin()->first};
}

void ZenTheater::setVisible(ZenScene* scene, unsigned long on)
{
    for (const auto& [number, layer] : layers())
        static_cast<ZenTheaterLayer*>(layer)->setVisible(scene, on);
    rememberForAll(scene, &SceneLayers::visible, on);
    contentsChanged();
}

void ZenTheater::setSelectable(ZenScene* scene, unsigned long on)
{
    for (const auto& [number, layer] : layers())
        static_cast<ZenTheaterLayer*>(layer)->setSelectable(scene, on);
    // What can be selected does not alter the picture, so unlike setVisible() this reports no
    // change of the contents.
    rememberForAll(scene, &SceneLayers::selectable, on);
}

unsigned long ZenTheater::isVisible(ZenScene* scene) const
{
    // One layer that shows the scene's contents is enough for yes.
    return std::any_of(layers().begin(), layers().end(), [=](const auto& layer) {
        return static_cast<const ZenTheaterLayer*>(layer.second)->isVisible(scene) != 0;
    });
}

unsigned long ZenTheater::isSelectable(ZenScene* scene) const
{
    return std::any_of(layers().begin(), layers().end(), [=](const auto& layer) {
        return static_cast<const ZenTheaterLayer*>(layer.second)->isSelectable(scene) != 0;
    });
}

unsigned long ZenTheater::isVisible(ZenActor* actor) const
{
    const ZenTheaterLayer* const layer = getLayer(actor);
    // The layer must be visible in all scenes, not just in one. In a theater without scenes this
    // holds by itself, and the actor's own flag decides.
    return layer && actor->isVisible() && std::all_of(m_scenes.begin(), m_scenes.end(), [=](const ZenScene* scene) {
               return layer->isVisible(scene) != 0;
           });
}

void ZenTheater::setHome(ZenActor* actor, bool here)
{
    actor->setTheater(here ? this : nullptr);
}

// Extents.

Zen3dVolume ZenTheater::contentsBBox(unsigned long invariant) const
{
    Zen3dVolume all;
    bool isFirst = true;
    for (ZenActor* actor : contents()) {
        // Invariant actors and the others live in different coordinates, so their boxes cannot be
        // joined. The comparisons with 0 make any two nonzero flags equal.
        if ((actor->isInvariant() != 0) != (invariant != 0))
            continue;
        const auto* const link = isLink(actor) ? dynamic_cast<const ZenLinkImage*>(actor) : nullptr;
        if (link && link->hasInvariantEnd()) // each scene shows such a link at another place
            continue;
        const Zen3dVolume box = actor->bbox3d(1);
        // The first box replaces the initial one, which is no actor's and must not widen the
        // result.
        if (isFirst)
            all = box;
        else
            all.extendBy(box);
        isFirst = false;
        unsigned int count = 0;
        // The handles of a selected actor may stick out of its box, and they must be inside the
        // extent as well.
        const Zen3dPoint* const handles = actor->isSelected() ? actor->draggerVertex3d(count, 1) : nullptr;
        for (unsigned int i = 0; handles && i < count; ++i)
            all.extendBy(handles[i]);
    }
    return all;
}

Zen2dRect ZenTheater::contentsBBoxMapped(const ZenScene* scene) const
{
    Zen2dRect all;
    bool isFirst = true;
    // World and invariant contents are mapped with their own matrices first; only on the screen
    // can they be joined.
    for (const unsigned long invariant : {0, 1}) {
        const Zen3dVolume box = contentsBBox(invariant);
        if (box.size.x == 0)
            continue;
        Zen3dPoint corners[8];
        box.getVertex(corners, invariant ? scene->invariantToScreen() : scene->worldToScreen());
        // A turned box can have its outermost point at any corner, so all eight are mapped.
        // ZenPixelOf() limits each to kFar, which keeps the sizes within what can be calculated.
        for (const Zen3dPoint& corner : corners) {
            const Zen2dPoint point = ZenPixelOf(corner);
            if (isFirst)
                all = {point.x, point.y, 0, 0};
            else
                all.extendBy(point);
            isFirst = false;
        }
    }
    return all;
}

Zen2dRect ZenTheater::bboxSelections(const ZenScene* scene) const
{
    Zen2dRect all;
    for (const ZenActor* actor : selectionList()) {
        Zen2dRegion covered;
        actor->bboxToScene(covered, &scene->toScreen(actor), 1);
        all.extendBy(covered.box);
    }
    return all;
}

Zen3dPoint ZenTheater::snapToGrid(const long& x, const long& y, const ZenScene* scene, unsigned long invariant) const
{
    const ZenPick3d& pick = m_director->pick3dRecord();
    // The point takes its depth from the last pick, so that it lies as deep as what was picked.
    // After a pick of nothing, a default point is mapped instead. x and y are returned as they
    // came.
    Zen3dPoint point = pick.type == ZenPickNothing ? Zen3dPoint() : pick.point;
    (invariant ? scene->invariantToScreen() : scene->worldToScreen()).apply(point);
    return {static_cast<float>(x), static_cast<float>(y), point.z};
}

// Hooks.

ZenTheaterHook::~ZenTheaterHook()
{
    // A hook that is deleted while installed takes itself off the list, so the theater is not left
    // with a dangling pointer.
    if (m_theater)
        m_theater->remove(this);
}

void ZenTheater::install(ZenTheaterHook* hook)
{
    if (!hook || m_hooks.find(hook))
        return;
    // The hook is not in this theater's list, so a theater set here is another one.
    if (hook->m_theater) {
        ZenError("ZenTheater::install : Can't connect the same hook object twice.\n");
        return;
    }
    hook->m_theater = this;
    m_hooks.append(hook);
}

void ZenTheater::remove(ZenTheaterHook* hook)
{
    // A hook of another theater is not found here and keeps its connection.
    if (m_hooks.remove(hook))
        hook->m_theater = nullptr;
}

template<class Tell>
void ZenTheater::tellHooks(Tell tell)
{
    ZenTellHooks<ZenTheaterHook>(m_hooks, static_cast<ZenCast*>(this), tell);
}

template<class Tell>
void ZenTheater::tellHooks(const ZenScene* scene, Tell tell)
{
    const ZenWatch<ZenActor> exists(const_cast<ZenScene*>(scene));
    tellHooks([&](ZenTheaterHook& hook) {
        // A hook may delete the scene. The remaining hooks are then skipped, because the functions
        // passed in here still use the scene.
        if (exists)
            tell(hook);
    });
}

void ZenTheater::tellContentsChanged()
{
    tellHooks([](ZenTheaterHook& hook) { hook.contents(); });
}

void ZenTheater::orientationChanged(const ZenScene* scene)
{
    tellHooks(scene, [=](ZenTheaterHook& hook) { hook.orientation(scene->currentCamera()); });
}

void ZenTheater::mappingChanged(const ZenScene* scene)
{
    tellHooks(scene, [=](ZenTheaterHook& hook) { hook.mapping(scene->currentCamera()); });
}

bool ZenTheater::wantsWholeRedraws(const ZenScene* scene) const
{
    // This walks the bare list and reads the next link after the answer, so a hook must not remove
    // itself while answering. The first yes ends the search.
    for (const ZenLink* link = m_hooks.first; link; link = link->next)
        if (static_cast<ZenTheaterHook*>(link->value)->doNotOptimizeSceneReDraws(scene))
            return true;
    return false;
}

void ZenTheater::tellProducer(ZenProducer* now, ZenProducer* before)
{
    tellHooks([=](ZenTheaterHook& hook) { hook.producer(now, before); });
}
