#pragma once

#include <zen/geometry2d.h>

#include <algorithm>
#include <array>
#include <limits>
#include <memory>
#include <vector>

class ZenActor;

// Actors in the order in which they came, each with its box. Many of them are also filed in cells by their places, so
// that one of a hundred thousand is found as quickly as one of a few.
class ZenPlacedActors {
public:
    struct Area { // its edges belong to it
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
        ZenActor* actor; // null: it has left
        Area box;
    };

    void append(ZenActor* actor, const Zen2dRect& box);
    bool remove(const ZenActor* actor, const Zen2dRect& box); // also one that has moved since, but that takes longer
    bool holds(const ZenActor* actor, const Zen2dRect& box) const { return find(actor, box) != m_entries.size(); }

    const std::vector<Entry>& entries() const { return m_entries; }

    // Of those whose boxes may be of interest, the first one that passes the test; null when none does.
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

    // In their order.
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
        Area area; // around the boxes of all that are, or were, in it
        std::vector<unsigned int> indices;
        Zen2dPoint middle; // where it is divided
        std::unique_ptr<std::array<Cell, 4>> quarters;

        Cell& quarterOf(const Area& box)
        {
            return (*quarters)[(box.left >= middle.x ? 1u : 0u) + (box.top >= middle.y ? 2u : 0u)];
        }
    };

    // Of the first ones up to the end, which the action may bring nearer.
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
        for (const unsigned int index : cell.indices) { // in their order
            if (index >= end)
                break;
            if (touches(m_entries[index].box))
                action(index);
        }
        if (cell.quarters)
            for (const Cell& quarter : *cell.quarters)
                forEach(quarter, end, touches, action);
    }

    std::size_t find(const ZenActor* actor, const Area& box) const; // the number of entries when it is not here
    Cell& cellOf(const Area& box) const;
    void file(unsigned int index);
    void divide(Cell& cell) const;
    void fileAll();

    std::vector<Entry> m_entries;
    std::size_t m_gaps = 0;
    std::unique_ptr<Cell> m_cells; // null while there are few
};
