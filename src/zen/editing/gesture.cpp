/*
 * Draws the ghost of a mode and finds the handle under the pointer, both for stages and for
 * scenes. ZenGrab looks for the actor first and then asks that actor for its dragger. Its result
 * can go on to ZenCursorOn, where an empty handle gives no cursor.
 */
#include "editing/gesture.h"

#include <zen/director.h>
#include <zen/dragger.h>
#include <zen/scene.h>
#include <zen/theater.h>

void ZenDrawFeedback(ZenProducer* producer)
{
    const ZenFeedbackDrawing drawing;
    // With neither a stage nor a scene nothing is drawn, so a ZenFeedbackChange can still end
    // after its producer has left the window.
    if (producer->stage())
        producer->expose2d(nullptr);
    else if (producer->scene())
        producer->expose3d(nullptr);
}

ZenGrabbed ZenGrab(const ZenProducer* producer, const ZenEvent& event, const char* className)
{
    const Zen2dPoint pointer(event.x, event.y);
    const Zen2dMatrix* const toStage = producer->toStage();
    const ZenScene* const scene = producer->scene();
    ZenActor* const actor = scene ? producer->theater()->containsDragger(pointer, scene, 0, className)
                                  : producer->stage()->containsDragger(pointer, toStage, 0, className);
    const bool turns = scene && actor && actor->trackBallSelection(); // the actor need not be resizeable to be turned
    if (!actor || !(turns || actor->isResizeable()))
        return {};
    if (!scene) {
        const Zen2dDragger* const dragger = actor->dragger2d(pointer, toStage);
        return dragger ? ZenGrabbed{actor, dragger->position, dragger->index} : ZenGrabbed();
    }
    Zen3dDragger* const dragger = actor->dragger3d(pointer, &scene->toScreen(actor), &scene->fromScreen(actor));
    return dragger ? ZenGrabbed{actor, dragger->position, dragger->index, dragger} : ZenGrabbed();
}

ZenCursor* ZenCursorOn(const ZenGrabbed& handle, ZenDirector* director)
{
    return !handle ? nullptr : handle.dragger ? director->cursor("arrow") : director->positionToCursor(handle.position);
}
