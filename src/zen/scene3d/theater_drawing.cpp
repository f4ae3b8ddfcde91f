// How the scenes of a theater are drawn again.

#include "display/hidden.h"
#include "gl/scene_gl.h"
#include "scene3d/painted.h"
#include "stage/feedback.h"
#include "stage/hook_list.h"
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
#include <utility>

void ZenTheater::beginDrawing()
{
    if (m_drawing++ == 0)
        ZenGhost::follow();
    for (ZenScene* scene : m_scenes)
        scene->beginDrawingTheater();
}

// Drawing calls hooks, which may delete the theater. What they change is drawn in the end.
template<class Draw>
void ZenTheater::redraw(Draw draw)
{
    const ZenWatch<ZenCast> exists(this);
    if (m_redraws++ == 0)
        ZenGhost::follow();
    draw();
    if (exists && m_redraws == 1)
        drawHookChanges();
    if (exists)
        --m_redraws;
    ZenGhost::follow();
}

// Hooks may also disconnect scenes.
template<class Action>
void ZenTheater::forEachScene(Action action)
{
    const ZenWatch<ZenCast> exists(this);
    redraw([&] {
        for (ZenScene* scene : scenes()) {
            if (!exists)
                return;
            if (std::find(m_scenes.begin(), m_scenes.end(), scene) != m_scenes.end())
                action(scene);
        }
    });
}

void ZenTheater::flushDrawing(unsigned long erase)
{
    if (m_drawing == 1 && ZenFeedbackScope::delays(this))
        return;
    if (m_drawing == 0)
        ZenError("ZenTheater::flushDrawing : 'beginDrawing' must be call before 'flushDrawing'.");
    else
        --m_drawing;
    for (ZenScene* scene : m_scenes) // all of them first: while one is drawn, a hook may draw another
        scene->closeBracket();
    if (m_drawing)
        return;
    const ZenWatch<ZenCast> exists(this);
    forEachScene([=, this](ZenScene* scene) { drawDamage(scene, erase); });
    if (exists && !m_drawing)
        drawingEnded();
}

void ZenTheater::abortDrawing()
{
    m_drawing = 0;
    for (ZenScene* scene : m_scenes)
        scene->abortDrawingTheater();
    ZenGhost::follow();
    drawingEnded();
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
    if (links) // the links of a hidden actor may be visible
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

// While a scene is drawn, hooks can draw pictures off the screen. All windows wait until the last one is drawn.
bool ZenTheater::mustWait(const ZenScene* scene) const
{
    return !m_beingDrawn.empty() && (!scene->isOffScreenRenderer() ||
                                     std::find(m_beingDrawn.begin(), m_beingDrawn.end(), scene) != m_beingDrawn.end());
}

// Draws only the damaged part and keeps the rest of the picture. When much is damaged, drawing the whole scene is as
// fast.
void ZenTheater::drawAll(ZenScene* scene, const Zen2dRegion* region, unsigned long erase)
{
    if (isDying() || !scene->getTheater())
        return;
    if (!scene->isOffScreenRenderer()) {
        const ZenStage* const stage = scene->getStage();
        const ZenView* const view = scene->window();
        if (!stage || !stage->isVisible(scene) || !view || ZenIsHiddenByOthers(view))
            return;
        const unsigned int exposures = ZenUnreadExposures(view);
        if (ZenIsHidden(view) && !exposures) // otherwise, it may be open again
            return;
        if (exposures > std::exchange(scene->gl().exposures, exposures)) // some of the window may be black by now
            region = nullptr;
    }
    if (!scene->context()) { // a server without OpenGL
        if (ZenView* const view = scene->window())
            view->erase(0);
        return;
    }
    const Zen2dRect all = scene->viewRect();
    if (region && !region->intersects(all))
        return;
    const bool waits = mustWait(scene);
    m_asked |= waits;
    if (waits || scene->isInvalidatingTheater())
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
    redraw([&] { drawScene(scene, area, erase); });
}

void ZenTheater::drawScene(ZenScene* scene, const Zen2dRegion& region, unsigned long erase)
{
    const ZenWatch<ZenCast> exists(this);
    const ZenWatch<ZenActor> target(scene);
    const auto isShown = [&] { return exists && target && scene->getTheater() == this; }; // hooks may delete both
    m_beingDrawn.push_back(scene);
    const unsigned long forced = ZenForceImmediateMode(), counts = scene->startToCountPerformanceMeter();
    if (counts)
        ZenForceImmediateMode(1);
    {
        const ZenUndamaged undamaged;
        scene->beginRendering(&region);
        scene->renderProjectionMatrix(&region);
        if (erase)
            scene->renderClear(&region);
        tellWhileDrawing(&ZenTheaterHook::beforeDraw, scene, region);
        if (isShown()) {
            if (scene->m_damage.count)
                includeDamage(scene, region, erase);
            drawLayers(scene, region);
            drawFocus(scene);
        }
    }
    if (isShown())
        tellWhileDrawing(&ZenTheaterHook::afterDraw, scene, region);
    if (isShown())
        scene->gl().drawHandles(); // those of actors that hooks have drawn
    if (isShown() && scene->doubleBuffer() && scene->bitblit(region, 1))
        tellWhileDrawing(&ZenTheaterHook::afterCopy, scene, region);
    if (target) {
        scene->flushRendering();
        if (counts)
            scene->startToCountOffPerformanceMeter();
    }
    if (counts)
        ZenForceImmediateMode(forced);
    if (isShown())
        exposeProducer(scene, region);
    if (exists)
        std::erase(m_beingDrawn, scene);
}

// Damage that hooks cause stays until the last scene is drawn.
void ZenTheater::drawDamage(ZenScene* scene, unsigned long erase)
{
    if (!m_beingDrawn.empty() || scene->isInvalidatingTheater() || !scene->m_damage.count)
        return;
    const Zen2dRegion damage = std::exchange(scene->m_damage, Zen2dRegion());
    if (damage.box.w && damage.box.h)
        drawAll(scene, &damage, erase);
}

// After a redraw, draws each view that hooks have changed meanwhile. This calls the hooks again, and many of them
// change something each time: what they change in a view that was drawn here already waits for the next redraw. Only
// when a hook has called drawAll(), all views may be drawn again, 100 times at most.
void ZenTheater::drawHookChanges()
{
    const ZenWatch<ZenCast> exists(this);
    for (int round = 0; round < 100; ++round) {
        m_asked = false;
        std::vector<ZenScene*> rest = m_scenes;
        const auto urgency = [&](ZenScene* scene) {
            if (!scene->m_damage.count || scene->isInvalidatingTheater() ||
                std::find(rest.begin(), rest.end(), scene) == rest.end())
                return 0;
            return scene->m_damage.contains(scene->bboxVisible()) ? 2 : 1; // others may follow a view that was turned
        };
        while (exists && !m_scenes.empty()) {
            ZenScene* const next = *std::ranges::max_element(m_scenes, {}, urgency);
            if (!urgency(next))
                break;
            std::erase(rest, next);
            drawDamage(next, 1);
        }
        if (!exists || !m_asked)
            return;
    }
    ZenError("ZenTheater::drawAll : A hook asks for a redraw at each redraw.\n");
}

// What hooks have changed before the actors are drawn becomes visible in this redraw, as far as the region reaches.
void ZenTheater::includeDamage(ZenScene* scene, const Zen2dRegion& region, unsigned long erase)
{
    scene->renderProjectionMatrix(&region);
    Zen2dRect damage = scene->m_damage.box;
    damage.intersection(scene->viewRect());
    if (erase && region.contains(damage))
        scene->m_damage.count = 0;
}

// A hook may draw in another scene. Afterwards, this scene makes its own OpenGL context current again.
void ZenTheater::tellWhileDrawing(void (ZenTheaterHook::*notice)(const ZenScene*, const Zen2dRegion*), ZenScene* scene,
                                  const Zen2dRegion& region)
{
    const ZenWatch<ZenActor> target(scene);
    ZenTellHooks<ZenTheaterHook>(m_hooks, static_cast<ZenCast*>(this), [&](ZenTheaterHook& hook) {
        if (target)
            (hook.*notice)(scene, &region);
        if (target)
            scene->gl().pen.forget();
        if (!target || scene->gl().renders)
            return;
        scene->beginRendering(&region);
        scene->renderProjectionMatrix(&region);
    });
}

// Has the producer draw its ghosts again, but only where the scene was redrawn: elsewhere they are still visible, and
// drawing them a second time would erase them.
void ZenTheater::exposeProducer(ZenScene* scene, const Zen2dRegion& region)
{
    ZenProducer* const producer = getProducer(scene);
    if (!producer)
        return;
    const Zen2dRegion* const part = region.contains(scene->viewRect()) ? nullptr : &region;
    const ZenFeedbackDrawing feedback;
    std::optional<ZenDrawingScope> drawing;
    if (scene->window())
        drawing.emplace(scene->window(), part);
    producer->expose3d(part);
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
    for (ZenActor* actor : actors)
        order.emplace_back(ZenDepthOfMiddle(*scene, *actor), actor);
    std::stable_sort(order.begin(), order.end(), [](const auto& a, const auto& b) { return a.first > b.first; });
    for (const auto& [depth, actor] : order)
        actor->render3d(scene);
}
