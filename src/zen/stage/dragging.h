#pragma once

#include <zen/cast.h>
#include <zen/watch.h>

// Closes a step of a drag. What changed appears at once, without a moment of bare background.
void ZenFlushDragging(ZenCast* cast);

// A step of a drag that changes what is there: it is redrawn, and then the hooks hear of it. Any of them may delete all
// that takes part.
template<class Change>
void ZenChangeContents(ZenCast* cast, Change change)
{
    const ZenWatch<ZenCast> exists(cast);
    cast->beginDrawing();
    change();
    if (exists)
        ZenFlushDragging(cast);
    if (exists)
        cast->contentsChanged();
}
