/*
 * Ends a drawing bracket, for stages with ZenFlushAtOnce() instead of flushDrawing(1).
 */
#include "stage/dragging.h"
#include "stage/refresh.h"

void ZenFlushDragging(ZenCast* cast)
{
    if (auto* const stage = dynamic_cast<ZenStage*>(cast))
        ZenFlushAtOnce(stage);
    else
        cast->flushDrawing(1);
}
