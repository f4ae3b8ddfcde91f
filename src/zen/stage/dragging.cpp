#include "stage/dragging.h"

#include <zen/director.h>
#include <zen/stage.h>

void ZenFlushDragging(ZenCast* cast)
{
    auto* const stage = dynamic_cast<ZenStage*>(cast);
    if (!stage || stage->isDrawing() > 1 || stage->hasDoubleBuffer() || stage->director()->isDrawingBuffered())
        return cast->flushDrawing(1);
    Zen2dRegion damage = stage->damage();
    stage->abortDrawing();
    damage.translate(-1, -1); // thin lines cover the far edges of their boxes
    damage.grow(2, 2);
    stage->bufferedDraw(damage);
}
