#include "editing/gesture.h"

#include <zen/director.h>

void ZenFlushDragging(ZenStage* stage)
{
    if (stage->isDrawing() > 1 || stage->hasDoubleBuffer() || stage->director()->isDrawingBuffered())
        return stage->flushDrawing(1);
    Zen2dRegion damage = stage->damage();
    stage->abortDrawing();
    damage.translate(-1, -1); // thin lines cover the far edges of their boxes
    damage.grow(2, 2);
    stage->bufferedDraw(damage);
}
