#pragma once

#include <zen/stage.h>

// A part of the window at once, unless a change is going on, at whose end it will be redrawn.
inline void ZenRefresh(ZenStage* stage, const Zen2dRect& rect)
{
    if (stage->isDrawing())
        stage->invalidate(rect);
    else
        stage->bufferedDraw(rect);
}
