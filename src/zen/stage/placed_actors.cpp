/*
 * Keeps actors in the order of their arrival and, beyond 64 entries, also files their indices in a
 * tree of cells. An actor is filed by the left top corner of its box alone. While there are cells,
 * a removed actor leaves a null entry, because moving the others would make the filed indices
 * wrong; fileAll closes such gaps and files everything anew.
 */
#include "stage/placed_actors.h"

#include <bit>
#include <numeric>
#include <utility>

static constexpr std::size_t kFew = 64;

ZenPlacedActors::Cell& ZenPlacedActors::cellOf(const Area& box) const
{
    Cell* cell = m_cells.get();
    while (cell->quarters)
        cell = &cell->quarterOf(box);
    return *cell;
}

std::size_t ZenPlacedActors::find(const ZenActor* actor, const Area& box) const
{
    if (m_cells) {
        for (const unsigned int index : cellOf(box).indices)
            if (m_entries[index].actor == actor)
                return index;
        return m_entries.size();
    }
    const auto isIt = [actor](const Entry& entry) { return entry.actor == actor; };
    return static_cast<std::size_t>(std::find_if(m_entries.begin(), m_entries.end(), isIt) - m_entries.begin());
}

void ZenPlacedActors::append(ZenActor* actor, const Zen2dRect& box)
{
    m_entries.push_back({actor, box});
    if (m_cells)
        file(static_cast<unsigned int>(m_entries.size() - 1));
    else if (m_entries.size() > kFew)
        fileAll();
}

void ZenPlacedActors::fileAll()
{
    // This changes the indices, so the old cells cannot be kept.
    std::erase_if(m_entries, [](const Entry& entry) { return !entry.actor; });
    m_gaps = 0;
    m_cells.reset();
    if (m_entries.size() <= kFew)
        return;
    m_cells = std::make_unique<Cell>();
    for (unsigned int i = 0; i < m_entries.size(); ++i)
        file(i);
}

void ZenPlacedActors::file(unsigned int index)
{
    const Area& box = m_entries[index].box;
    Cell* cell = m_cells.get();
    // Every cell on the way is extended, down to the last one, because searches skip a cell whose
    // area they do not touch.
    for (cell->area.extendBy(box); cell->quarters; cell->area.extendBy(box))
        cell = &cell->quarterOf(box);
    cell->indices.push_back(index);
    // Actors that all start at the same point cannot be divided, so another try waits until their number has doubled.
    if (cell->indices.size() >= kFew && std::has_single_bit(cell->indices.size()))
        divide(*cell);
}

void ZenPlacedActors::divide(Cell& cell) const
{
    Area origins;
    for (const unsigned int index : cell.indices) {
        const Area& box = m_entries[index].box;
        origins.extendBy(Zen2dRect(box.left, box.top, 0, 0));
    }
    if (origins.left == origins.right && origins.top == origins.bottom)
        return;
    // Divides just behind the middle, so that there are actors on both sides.
    cell.middle = {std::midpoint(origins.left, origins.right), std::midpoint(origins.top, origins.bottom)};
    // For corners at 10 and 11 the midpoint is 10, and both would be on the right of it. With 11
    // as the middle, 10 goes left and 11 goes right.
    cell.middle.x += origins.left < origins.right;
    cell.middle.y += origins.top < origins.bottom;
    cell.quarters = std::make_unique<std::array<Cell, 4>>();
    for (const unsigned int index : std::exchange(cell.indices, {})) {
        Cell& quarter = cell.quarterOf(m_entries[index].box);
        quarter.area.extendBy(m_entries[index].box);
        quarter.indices.push_back(index);
    }
}

bool ZenPlacedActors::remove(const ZenActor* actor, const Zen2dRect& box)
{
    std::size_t index = find(actor, box);
    // The cell was chosen by the given box. If the actor has moved since it was added, only a
    // search of all entries finds it.
    if (index == m_entries.size() && m_cells) {
        const auto isIt = [actor](const Entry& entry) { return entry.actor == actor; };
        index = static_cast<std::size_t>(std::find_if(m_entries.begin(), m_entries.end(), isIt) - m_entries.begin());
    }
    if (index == m_entries.size())
        return false;
    if (!m_cells) {
        m_entries.erase(m_entries.begin() + static_cast<std::ptrdiff_t>(index));
        return true;
    }
    // The stored box leads to the cell where the index was filed; the given one may not.
    std::erase(cellOf(m_entries[index].box).indices, static_cast<unsigned int>(index));
    m_entries[index].actor = nullptr;
    // With 130 entries, the 66th gap starts the cleaning. The 64 actors left then need no cells.
    if (++m_gaps > m_entries.size() / 2)
        fileAll();
    return true;
}
