#pragma once

#include "stage/bracket.h"

// Adds all actors that `isWanted` accepts to the selection, and shows the change at once.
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
void ZenDuplicateSelection(ZenCast* cast, void (*move)(ZenActor*)); // `move` brings a copy to its place
void ZenReport(const ZenCast* cast, const char* what);              // prints figures about actors, makeups and colours
