#pragma once

#include <zen/geometry2d.h>

#include <algorithm>
#include <array>
#include <limits>
#include <memory>
#include <vector>

class ZenActor;

// Actors in the order in which they were added, each with its box. If there are many, they are also filed in cells by
// their places, so that an actor among a hundred thousand is found quickly.
class ZenPlacedActors {
public:
    struct Area { // includes its edges
        int left = std::numeric_limits<int>::max(), top = left;
        int right = std::numeric_limits<int>::min(), bottom = right;

        Area() = default;
        Area(const Zen2dRect& box) : left(box.x), top(box.y), right(box.right()), bottom(box.bottom()) {}

        bool touches(const Area& other) const
        {
            return (left <= other.right) & (other.left <= right) & (top <= other.bottom) & (other.top <= bottom);
        }
        void extendBy(const Area& other)
        {
            left = std::min(left, other.left);
            top = std::min(top, other.top);
            right = std::max(right, other.right);
            bottom = std::max(bottom, other.bottom);
        }
    };
    struct Entry {
        ZenActor* actor; // null if the actor has left
        Area box;
    };

    void append(ZenActor* actor, const Zen2dRect& box);
    bool remove(const ZenActor* actor, const Zen2dRect& box); // takes longer if the actor has moved
    bool holds(const ZenActor* actor, const Zen2dRect& box) const { return find(actor, box) != m_entries.size(); }

    const std::vector<Entry>& entries() const { return m_entries; }

    // The first actor whose box `touches` accepts and that passes the test, or null.
    template<class Touches, class Test>
    ZenActor* first(Touches touches, Test test) const
    {
        std::size_t best = m_entries.size();
        forEach(best, touches, [&](std::size_t index) {
            if (test(m_entries[index].actor))
                best = index;
        });
        return best < m_entries.size() ? m_entries[best].actor : nullptr;
    }

    // Calls `action` for each actor whose box `touches` accepts, in the order of the actors.
    template<class Touches, class Action>
    void apply(Touches touches, Action action) const
    {
        if (!m_cells)
            return forEach(m_entries.size(), touches, [&](std::size_t index) { action(m_entries[index].actor); });
        std::vector<std::size_t> found;
        forEach(m_entries.size(), touches, [&](std::size_t index) { found.push_back(index); });
        std::sort(found.begin(), found.end());
        for (const std::size_t index : found)
            action(m_entries[index].actor);
    }

private:
    struct Cell {
        Area area; // contains the boxes of all actors that are, or were, in the cell
        std::vector<unsigned int> indices;
        Zen2dPoint middle; // where the cell is divided
        std::unique_ptr<std::array<Cell, 4>> quarters;

        Cell& quarterOf(const Area& box)
        {
            return (*quarters)[(box.left >= middle.x ? 1u : 0u) + (box.top >= middle.y ? 2u : 0u)];
        }
    };

    // Looks only at entries before `end`. The action may reduce `end`.
    template<class Touches, class Action>
    void forEach(const std::size_t& end, Touches touches, Action action) const
    {
        if (m_cells)
            return forEach(*m_cells, end, touches, action);
        for (std::size_t i = 0; i < end; ++i)
            if (touches(m_entries[i].box))
                action(i);
    }
    template<class Touches, class Action>
    void forEach(const Cell& cell, const std::size_t& end, Touches touches, Action action) const
    {
        if (!touches(cell.area))
            return;
        for (const unsigned int index : cell.indices) { // in the order of the actors
            if (index >= end)
                break;
            if (touches(m_entries[index].box))
                action(index);
        }
        if (cell.quarters)
            for (const Cell& quarter : *cell.quarters)
                forEach(quarter, end, touches, action);
    }

    std::size_t find(const ZenActor* actor, const Area& box) const; // the number of entries if the actor is not found
    Cell& cellOf(const Area& box) const;
    void file(unsigned int index);
    void divide(Cell& cell) const;
    void fileAll();

    std::vector<Entry> m_entries;
    std::size_t m_gaps = 0;
    std::unique_ptr<Cell> m_cells; // null while there are few actors
};
