// The selected actors, in the order in which they were selected.

#include "stage/actor_array.h"

#include <zen/cast.h>
#include <zen/watch.h>

// Brings the selection in line with the actor's own flag. m_selected maps each actor to its place
// in the list m_selection, so an actor is entered once and can be taken out without a search
// through the list.
void ZenCast::makeSelected(ZenActor* actor)
{
    if (!actor->isSelected())
        dropFromSelection(actor);
    else if (!m_selected.contains(actor))
        m_selected[actor] = m_selection.insert(m_selection.end(), actor);
}

void ZenCast::dropFromSelection(ZenActor* actor)
{
    if (m_selected.empty())
        return;
    const auto place = m_selected.find(actor);
    if (place == m_selected.end())
        return;
    m_selection.erase(place->second);
    m_selected.erase(place);
}

void ZenCast::deSelect()
{
    if (m_selection.empty())
        return;
    beginDrawing();
    // setSelected(0) may change the list, so the loop runs over a copy. The lookup skips actors
    // that have left the selection meanwhile.
    for (ZenActor* actor : std::vector(m_selection.begin(), m_selection.end()))
        if (m_selected.contains(actor))
            actor->setSelected(0);
    m_selection.clear();
    m_selected.clear();
    flushDrawing(1);
}

ZenActor* ZenCast::selection(unsigned int index) const
{
    // Walks the list from its start, so the cost grows with the index. An index past the end gives
    // null.
    return index < m_selection.size() ? *std::next(m_selection.begin(), index) : nullptr;
}

ZenActor** ZenCast::selections(unsigned int& count) const
{
    return ZenNewArray({m_selection.begin(), m_selection.end()}, count);
}

void ZenCast::applyToSelections(void (*function)(ZenActor*, void*), void* data)
{
    const ZenWatch<ZenCast> exists(this);
    for (ZenActor* actor : std::vector(m_selection.begin(), m_selection.end())) {
        if (m_selected.contains(actor))
            function(actor, data);
        // The function may have deleted the cast, and with it the members that the next round
        // reads.
        if (!exists)
            return;
    }
    contentsChanged();
}
