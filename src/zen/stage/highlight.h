#pragma once

#include <zen/actor.h>

// Moves the highlight of a stage or theater to another of its actors, or takes it away. `showing` is the one whose
// highlight the director knows of; `record` tells the director of the new one.
template<class Container, class Record>
void ZenMoveHighlight(Container* container, Container* showing, unsigned long allowed, ZenActor*& highlighted,
                      const Zen2dPoint& pointer, ZenActor* next, Record record)
{
    if (showing && showing != container)
        showing->setHighlighted(pointer, nullptr);
    if (!allowed || (next && (!next->isSensitive() || !container->isVisible(next))))
        return;
    record(next ? container : nullptr);
    ZenActor* const before = highlighted;
    highlighted = next; // null again when it is deleted meanwhile
    if (before && before != next)
        before->setHighlighted(0, pointer, 1);
    if (next && highlighted == next)
        next->setHighlighted(1, pointer, 1);
}
