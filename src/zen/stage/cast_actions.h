#pragma once

#include "stage/bracket.h"

// Adds actors to the selection, and shows that at once.
template<class Wanted>
void ZenSelectThose(ZenCast* cast, Wanted isWanted)
{
    const ZenBracket bracket(cast);
    cast->apply(
        [](ZenActor* actor, void* wanted) {
            if (!actor->isSelected() && (*static_cast<Wanted*>(wanted))(actor))
                actor->setSelected(1);
        },
        &isWanted);
}

void ZenDeleteSelection(ZenCast* cast);
void ZenDuplicateSelection(ZenCast* cast, void (*move)(ZenActor*)); // which takes each copy to its place
void ZenReport(const ZenCast* cast, const char* what);              // on actors, makeups and colours
