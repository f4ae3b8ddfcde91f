// The events in the windows of a theater's scenes, and which actors get them.

#include "display/dispatch.h"
#include "display/key_codes.h"
#include "display/state.h"
#include "scene3d/hits.h"

#include <zen/accelerator.h>
#include <zen/director.h>
#include <zen/producer.h>
#include <zen/role.h>
#include <zen/scene.h>
#include <zen/stage.h>
#include <zen/theater.h>
#include <zen/theater_layer.h>
#include <zen/watch.h>

#include <cmath>

// Nothing is drawn once the director is closed or the theater is dying, since drawing would then
// work on things that are being taken down.
void ZenTheater::handleExpose(ZenView* view, const Zen2dRegion* region)
{
    if (m_director->isClosed() || isDying())
        return;
    if (ZenScene* const scene = sceneIn(view))
        drawAll(scene, region, 1);
}

void ZenTheater::handleResize(ZenView* view, const Zen2dRect& from, const Zen2dRect& to)
{
    // Equal sizes mean that the window only moved, so the picture stays as it is. A null scene
    // stands both for this case and for a view in which sceneIn finds no scene.
    ZenScene* const scene = from.w == to.w && from.h == to.h ? nullptr : sceneIn(view);
    if (!scene)
        return;
    // The porthole gets the new size before the redraw, so that the scene is drawn for the new
    // window and not for the old one.
    scene->porthole({0, 0, to.w, to.h});
    drawAll(scene, nullptr, 1);
}

// Offers the event to the roles of actors, then to the scene's producer, then to accelerators, and
// stops offering once it is used. A producer that edits takes the place of the actors, and a scene
// that puts roles first lets accelerators share a used event.
void ZenTheater::handleInput(ZenView* view, const ZenEvent& event)
{
    if (m_director->isClosed() || isDying())
        return;
    ZenDirector* const director = m_director;
    // Handlers called below may delete the director, this theater or the scene, and a watch then
    // tests false. The local director is needed because m_director cannot be read after this
    // theater is gone.
    const ZenWatch<ZenDirector> directorExists(director);
    const ZenWatch<ZenCast> exists(this);
    if (ZenScene* const scene = sceneIn(view)) {
        const ZenWatch<ZenActor> target(scene);
        if (event.type == ZenLeaveWindow)
            director->suspendBalloonTimer();
        else if (ZenIsInput(event.type))
            director->runBalloonTimer(this, scene, event);
        ZenProducer* const installed = getProducer(scene);
        // A producer installed on the scene for another theater counts as none here.
        const ZenWatch<ZenProducer> producer(installed && installed->theater() == this ? installed : nullptr);
        const bool edits = producer && !inputActor() && !scene->offersRolesFirst();
        bool isUsed = !edits && dispatchToActors(scene, event);
        // Where roles come first, accelerators get an event even after a role has used it.
        const bool isShared = isUsed && exists && target && scene->offersRolesFirst();
        // The producer sees the buttons of events that a role has already used too, so it can keep
        // track of them.
        if (producer)
            producer->watchButtons(event);
        if (!isUsed && producer && exists && target)
            isUsed = producer->input3d(event);
        // Both watches are tested again because the producer may have deleted either object. The
        // |= keeps the result true for a shared event that a role used but no accelerator did.
        if ((!isUsed || isShared) && exists && target)
            isUsed |= dispatchToAccelerators(scene, event) != 0;
        if (directorExists)
            director->state().inputWasUsed = isUsed;
        // While a producer edits, pointer moves skip the actors, so the highlight is kept up to
        // date here instead.
        if (edits && event.type == ZenPointerMoved && exists && target) {
            ZenActor* const pointed = contains({event.x, event.y}, scene, 1, nullptr, 1);
            setHighlighted({event.x, event.y}, canReceive(pointed) ? pointed : nullptr);
        }
    }
    if (!directorExists)
        return;
    if (ZenStage* const stage = director->highlightedStage()) { // input in 3D ends any highlight in 2D
        if (event.type == ZenLeaveWindow)
            stage->setCursor(nullptr);
        stage->setHighlighted({event.rootX, event.rootY}, nullptr);
    }
}

// Offers a key to the actor that has the focus in the view, and returns whether the key counts as
// used. A producer on the stage keeps the key from its actors; in a scene it does so unless roles
// come first.
bool ZenOfferToFocus(ZenView* view, const ZenView* pointed, const ZenEvent& key)
{
    const bool isTab = key.code == ZenTabKey; // the release of this key moves the focus
    // The dispatch stands before isTab, so the actor still sees the tab key, which then counts as
    // used whatever the actor does with it.
    if (auto* const stage = dynamic_cast<ZenStage*>(view))
        return !stage->producer() && stage->getFocus() && (stage->dispatchToActors(key) || isTab);
    // The first theater with a scene in this view settles the answer. It declines when the pointer
    // is in one of its own scenes.
    for (ZenTheater* const theater : view->director()->state().theaters)
        if (ZenScene* const scene = theater->sceneIn(view))
            return (!theater->getProducer(scene) || scene->offersRolesFirst()) && theater->getFocus() &&
                   !theater->sceneIn(pointed) && (theater->dispatchToActors(scene, key) || isTab);
    return false;
}

unsigned long ZenTheater::dispatchToActors(ZenScene* scene, const ZenEvent& event)
{
    return dispatch(event, scene);
}

unsigned long ZenTheater::dispatchToAccelerators(ZenScene* scene, const ZenEvent& event)
{
    return ZenCast::dispatchToAccelerators(event, scene);
}

// Looks for an actor in three steps: a point outside the drawn part hits nothing, then handles are
// tried, then the bodies of actors in the visible layers.
ZenActor* ZenTheater::contains(const Zen2dPoint& point, const ZenScene* scene, unsigned long withRole,
                               const char* className, unsigned long highlights) const
{
    // Sizes of 1 or more cut nothing off. With part.w 0.5 and a view 400 wide, a point at x 200 or
    // beyond is outside.
    const Zen3dRect& part = scene->m_porthole; // the part of the window that is drawn, at the top left
    const Zen2dRect view = scene->viewRect();
    if ((part.w < 1 && static_cast<float>(point.x) >= part.w * static_cast<float>(view.w)) ||
        (part.h < 1 && static_cast<float>(point.y) >= part.h * static_cast<float>(view.h)))
        return nullptr;
    // An actor found by its handle that may not be selected or highlighted is passed over, and the
    // search goes on with the layers.
    ZenActor* const grabbed = containsDragger(point, scene, withRole, className);
    if (grabbed && grabbed->isSelectable() && (!highlights || grabbed->isHighlightAllowed()))
        return grabbed; // handles are drawn over all layers
    // The visible layers are all added before seen() chooses, so the choice is made among their
    // hits together, not layer by layer.
    ZenHits hits(point, scene, {withRole, className, highlights});
    for (const auto& [number, each] : layers()) {
        const auto* const layer = static_cast<const ZenTheaterLayer*>(each);
        if (layer->isVisible(scene))
            hits.add(*layer);
    }
    return hits.seen();
}

ZenActor* ZenTheater::containsDragger(const Zen2dPoint& point, const ZenScene* scene, unsigned long withRole,
                                      const char* className) const
{
    // Goes from the last layer to the first, so where handles overlap the one in the later layer
    // wins. The 0 leaves the highlight test to the caller.
    for (auto each = layers().rbegin(); each != layers().rend(); ++each) {
        const auto* const layer = static_cast<const ZenTheaterLayer*>(each->second);
        if (layer->isVisible(scene))
            if (ZenActor* const actor = layer->containsDragger(point, scene, withRole, className, 0))
                return actor;
    }
    return nullptr;
}

ZenActor* ZenTheater::actorAt(const ZenEvent& event, ZenScene* scene, unsigned long withRole) const
{
    return contains({event.x, event.y}, scene, withRole, nullptr, 0);
}

unsigned long ZenTheater::offer(ZenRole* role, ZenActor* actor, const ZenEvent& event, ZenScene* scene)
{
    return role->input3d(actor, event, this, scene);
}

void ZenTheater::offer(ZenAccelerator* accelerator, const ZenEvent& event, ZenScene* scene)
{
    accelerator->input3d(this, scene, event);
}

// Places an actor by the top edge of its box and then by the left edge. The actor must not be
// null.
ZenCast::ReadingPlace ZenTheater::readingPlace(const ZenActor* actor) const
{
    const Zen3dVolume box = actor->bbox3d(1);
    // A coordinate from a file may be NaN, which has no place in an order.
    const auto ordered = [](float value) { return std::isnan(value) ? 0 : double(value); };
    // A box with its origin at x 2, y 1 and a height of 3 gives the pair 4, 2.
    return {ordered(box.origin.y + box.size.y), ordered(box.origin.x)};
}

ZenCast* ZenTheater::highlighted() const
{
    return m_director->highlightedTheater();
}

// The highlighted stage is handed back as it was, so only the theater's half of the record
// changes. False clears that half, whichever theater held it.
void ZenTheater::recordHighlight(bool here)
{
    m_director->setHighlighted(m_director->highlightedStage(), here ? this : nullptr);
}
