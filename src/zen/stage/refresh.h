#pragma once

#include <zen/director.h>
#include <zen/stage.h>
#include <zen/watch.h>

// A part of the window at once, unless a change is going on, at whose end it will be redrawn, or a redraw.
inline void ZenRefresh(ZenStage* stage, const Zen2dRect& rect)
{
    if (ZenForgetUpdateDrawing())
        return;
    if (stage->isDrawing())
        stage->invalidate(rect);
    else
        stage->bufferedDraw(rect);
}

// Closes a bracket. What changed appears at once, without a moment of bare background.
inline void ZenFlushAtOnce(ZenStage* stage)
{
    if (stage->isDrawing() != 1 || stage->hasDoubleBuffer() || stage->director()->isDrawingBuffered())
        return stage->flushDrawing(1);
    Zen2dRegion damage = stage->damage();
    stage->abortDrawing();
    damage.translate(-1, -1); // focus frames and thin lines lie one pixel outside the boxes of their actors
    damage.grow(2, 2);
    stage->bufferedDraw(damage);
}

// Several changes that each refresh a part. They are made first and shown last, as hooks of a redraw may delete
// whatever was changed, and the stage.
template<class Changes>
void ZenRefreshAfter(ZenStage* stage, Changes changes)
{
    if (!stage || ZenForgetUpdateDrawing())
        return changes();
    const ZenWatch<ZenStage> exists(stage);
    stage->beginDrawing();
    changes();
    if (exists)
        ZenFlushAtOnce(stage);
}

// Changes an actor, and redraws it last of all. On the way windows may be drawn that it holds, and their hooks delete
// it.
template<class Changes>
void ZenRedrawAfter(ZenActor* actor, Changes changes)
{
    const ZenWatch<ZenActor> exists(actor);
    const ZenWatch<ZenStage> stage(actor->getStage());
    actor->beginDrawing(1);
    changes();
    if (exists)
        actor->flushDrawing(1);
    else if (stage && !ZenForgetUpdateDrawing())
        stage->flushDrawing(1);
}
