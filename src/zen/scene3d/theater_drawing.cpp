// How the scenes of a theater are drawn again.

#include "gl/scene_gl.h"
#include "scene3d/painted.h"
#include "stage/quiet.h"

#include <zen/actor3d.h>
#include <zen/canvas.h>
#include <zen/ghost.h>
#include <zen/link_image.h>
#include <zen/producer.h>
#include <zen/report.h>
#include <zen/scene.h>
#include <zen/stage.h>
#include <zen/theater.h>
#include <zen/theater_layer.h>
#include <zen/watch.h>

#include <algorithm>
#include <optional>

void ZenTheater::beginDrawing()
{
    if (m_drawing++ == 0)
        ZenGhost::follow();
    for (ZenScene* scene : m_scenes)
        scene->beginDrawingTheater();
}

// A redraw runs hooks, which may take other scenes away, and the theater.
template<class Action>
void ZenTheater::forEachScene(Action action)
{
    const ZenWatch<ZenCast> exists(this);
    for (ZenScene* scene : scenes()) {
        if (!exists)
            return;
        if (std::find(m_scenes.begin(), m_scenes.end(), scene) != m_scenes.end())
            action(scene);
    }
}

void ZenTheater::flushDrawing(unsigned long erase)
{
    if (m_drawing == 0)
        ZenError("ZenTheater::flushDrawing : 'beginDrawing' must be call before 'flushDrawing'.");
    else
        --m_drawing;
    forEachScene([=, this](ZenScene* scene) { scene->flushDrawingTheater(this, erase); });
    ZenGhost::follow();
}

void ZenTheater::abortDrawing()
{
    m_drawing = 0;
    for (ZenScene* scene : m_scenes)
        scene->abortDrawingTheater();
    ZenGhost::follow();
}

void ZenTheater::invalidate(const ZenActor* actor, unsigned long links)
{
    const auto invalidateSeen = [this](const ZenActor* seen) {
        const ZenTheaterLayer* const layer = seen->isVisible() ? getLayer(seen) : nullptr;
        for (ZenScene* scene : m_scenes)
            if (layer && layer->isVisible(scene))
                scene->invalidateTheater(seen);
    };
    invalidateSeen(actor);
    if (links) // those of a hidden actor may be seen
        for (const ZenLinkImage* link : followersOf(actor))
            invalidateSeen(link);
}

void ZenTheater::invalidate(const Zen2dRect& rect)
{
    for (ZenScene* scene : m_scenes)
        scene->invalidateTheater(rect);
}

void ZenTheater::invalidate(const Zen2dRegion& region)
{
    for (ZenScene* scene : m_scenes)
        scene->invalidateTheater(region);
}

void ZenTheater::invalidateAll()
{
    for (ZenScene* scene : m_scenes)
        scene->invalidateTheater(scene->viewRect());
}

void ZenTheater::draw(ZenActor* actor, unsigned long erase)
{
    const ZenWatch<ZenActor> target(actor);
    forEachScene([&](ZenScene* scene) {
        if (!target)
            return;
        if (scene->isInvalidatingTheater())
            return scene->invalidateTheater(actor);
        const Zen2dRegion covered(ZenPaintedIn(*scene, *actor));
        drawAll(scene, &covered, erase);
    });
}

void ZenTheater::drawAll(const Zen2dRegion* region, unsigned long erase)
{
    forEachScene([=, this](ZenScene* scene) { drawAll(scene, region, erase); });
}

void ZenTheater::setZBuffer(unsigned long on)
{
    forEachScene([=, this](ZenScene* scene) {
        if ((scene->hasDepthTest() != 0) == (on != 0))
            return;
        scene->useZBuffer(on);
        drawAll(scene, nullptr, 1);
    });
}

// Where much is damaged, all of it is as quick. In between, the rest of the picture stays.
void ZenTheater::drawAll(ZenScene* scene, const Zen2dRegion* region, unsigned long erase)
{
    if (isDying() || !scene->getTheater())
        return;
    if (!scene->isOffScreenRenderer()) {
        const ZenStage* const stage = scene->getStage();
        const ZenView* const view = scene->window();
        if (!stage || !stage->isVisible(scene) || !view || !view->isViewable() || view->isIconified())
            return;
    }
    if (!scene->context()) { // a server without OpenGL
        if (ZenView* const view = scene->window())
            view->erase(0);
        return;
    }
    const Zen2dRect all = scene->viewRect();
    if (region && !region->intersects(all))
        return;
    if (scene->isInvalidatingTheater())
        return region ? scene->invalidateTheater(*region) : scene->invalidateTheater(scene->bboxVisible());

    Zen2dRegion area(all);
    bool isPart = false;
    if (region && !wantsWholeRedraws(scene)) {
        Zen2dRect damage = region->box;
        damage.intersection(all);
        const auto size = [](const Zen2dRect& rect) { return static_cast<float>(rect.w) * static_cast<float>(rect.h); };
        isPart = size(all) > 0 && size(damage) / size(all) <= scene->redrawThreshold();
        if (isPart)
            area = Zen2dRegion(damage);
    }
    scene->setPartialUpdate(isPart);
    if (!scene->drawsPart())
        area = Zen2dRegion(all);
    drawScene(scene, area, erase);
}

void ZenTheater::drawScene(ZenScene* scene, const Zen2dRegion& region, unsigned long erase)
{
    if (m_redraws++ == 0)
        ZenGhost::follow();
    const ZenUndamaged undamaged;
    const ZenWatch<ZenCast> exists(this);
    const ZenWatch<ZenActor> target(scene);
    const unsigned long forced = ZenForceImmediateMode(), counts = scene->startToCountPerformanceMeter();
    if (counts)
        ZenForceImmediateMode(1);
    scene->beginRendering(&region);
    scene->renderProjectionMatrix(&region);
    if (erase)
        scene->renderClear(&region);

    // Hooks may close all of it.
    tellBeforeDraw(scene, &region);
    if (exists && target) {
        drawLayers(scene, region);
        drawFocus(scene);
        tellAfterDraw(scene, &region);
    }
    if (exists && target && scene->doubleBuffer() && scene->bitblit(region, 1))
        tellAfterCopy(scene, &region);
    if (target) {
        scene->flushRendering();
        if (counts)
            scene->startToCountOffPerformanceMeter();
    }
    if (counts)
        ZenForceImmediateMode(forced);
    if (exists && target)
        noteRedrawn(scene, region);
    if (exists && --m_redraws == 0)
        exposeProducers();
    ZenGhost::follow();
}

// A hook may have redrawn another part meanwhile: drawn once for each of the two, what a producer shows would vanish
// where they overlap.
void ZenTheater::noteRedrawn(ZenScene* scene, const Zen2dRegion& region)
{
    const auto isIts = [=](const Redrawn& redrawn) { return redrawn.scene.get() == scene; };
    const auto known = std::find_if(m_redrawn.begin(), m_redrawn.end(), isIts);
    if (known == m_redrawn.end())
        m_redrawn.push_back({ZenWatch<ZenActor>(scene), region});
    else
        for (unsigned short i = 0; i < region.count; ++i)
            known->area.append(region.rectangle(i));
}

// What they show lies over the window: where that was not redrawn, it is still there.
void ZenTheater::exposeProducers()
{
    for (const Redrawn& redrawn : std::exchange(m_redrawn, {})) {
        const auto* const scene = static_cast<const ZenScene*>(redrawn.scene.get());
        ZenProducer* const producer = scene ? getProducer(scene) : nullptr;
        if (!producer)
            continue;
        const Zen2dRegion* const part = redrawn.area.contains(scene->viewRect()) ? nullptr : &redrawn.area;
        std::optional<ZenDrawingScope> drawing;
        if (scene->window())
            drawing.emplace(scene->window(), part);
        producer->expose3d(part);
    }
}

void ZenTheater::drawLayers(ZenScene* scene, const Zen2dRegion& region)
{
    const ZenTransparencyType type = scene->transparencyType();
    std::vector<ZenActor*> transparent;
    for (const auto& [number, each] : layers()) {
        const auto* const layer = static_cast<const ZenTheaterLayer*>(each);
        if (!layer->isVisible(scene))
            continue;
        if (type < ZenTransparencyInLayers) {
            layer->draw(scene, &region);
        } else if (type == ZenTransparencyInLayers) {
            layer->drawTransparency(scene, &region, 1, nullptr);
            layer->drawTransparency(scene, &region, 0, nullptr);
        } else {
            layer->drawTransparency(scene, &region, 1, &transparent);
        }
    }
    drawByDepth(scene, transparent);
    scene->gl().drawHandles();
}

void ZenTheater::drawByDepth(ZenScene* scene, const std::vector<ZenActor*>& actors) const
{
    std::vector<std::pair<float, ZenActor*>> order;
    for (ZenActor* actor : actors) {
        const Zen3dVolume box = actor->bbox3d(1);
        Zen3dPoint centre = box.origin + box.size * 0.5f;
        scene->toScreen(actor).apply(centre);
        order.emplace_back(centre.z, actor);
    }
    std::stable_sort(order.begin(), order.end(), [](const auto& a, const auto& b) { return a.first > b.first; });
    for (const auto& [depth, actor] : order)
        actor->render3d(scene);
}
