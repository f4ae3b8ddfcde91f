#pragma once

#include "foundation/tiny3d.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstdint>
#include <utility>
#include <vector>

// Finds points or vectors that count as the same: each of their coordinates differs by less than kTiny. A grid of cells
// holds the places, so that a search compares only a few, however many there are.
template<class Place>
class ZenNearby {
public:
    // For up to `most` elements of the array, which must stay where it is.
    ZenNearby(const Place* places, std::size_t most) :
        m_places(places), m_entries(most), m_buckets(std::size_t(1) << std::bit_width(most | 1), kNone)
    {
    }

    void add(unsigned int number)
    {
        const Coordinates coordinates = coordinatesOf(m_places[number]);
        if (!isSomewhere(coordinates))
            return;
        std::uint64_t cell = 0;
        for (std::size_t i = 0; i < kCoordinates; ++i)
            cell += partOfCell(i, coordinates[i]);
        m_entries[number] = {cell, std::exchange(m_buckets[bucketOf(cell)], number)};
    }

    // Calls visit() once for each added place that counts as the same, with its number, in any order.
    template<class Visit>
    void visit(const Place& place, Visit visit) const
    {
        // Near the border of a cell, the neighbouring cell may hold such places, too. `split` has a bit for each
        // coordinate along which the place is near a border: all combinations are searched.
        const Coordinates coordinates = coordinatesOf(place);
        if (!isSomewhere(coordinates))
            return;
        std::uint64_t lower[kCoordinates], upper[kCoordinates];
        unsigned int split = 0;
        for (std::size_t i = 0; i < kCoordinates; ++i) {
            lower[i] = partOfCell(i, coordinates[i] - kReach);
            upper[i] = partOfCell(i, coordinates[i] + kReach);
            if (lower[i] != upper[i])
                split |= 1U << i;
        }
        for (unsigned int chosen = split;; chosen = (chosen - 1) & split) {
            std::uint64_t cell = 0;
            for (std::size_t i = 0; i < kCoordinates; ++i)
                cell += chosen >> i & 1 ? upper[i] : lower[i];
            for (unsigned int number = m_buckets[bucketOf(cell)]; number != kNone; number = m_entries[number].next)
                if (m_entries[number].cell == cell && isSame(coordinates, coordinatesOf(m_places[number])))
                    visit(number);
            if (chosen == 0)
                break;
        }
    }

    // The lowest number of a place that counts as the same, or `none`, which must be higher than all numbers.
    unsigned int first(const Place& place, unsigned int none) const
    {
        visit(place, [&none](unsigned int number) { none = std::min(none, number); });
        return none;
    }

private:
    static constexpr std::size_t kCoordinates = sizeof(Place) / sizeof(float);
    static constexpr unsigned int kNone = UINT32_MAX;
    static constexpr double kReach = 1.1 * kTiny; // a little more, since differences are rounded
    static constexpr double kCellsPerUnit = 1e5;  // cells so wide that few places are near a border

    using Coordinates = std::array<float, kCoordinates>;

    struct Entry {
        std::uint64_t cell;
        unsigned int next; // in the same bucket
    };

    static Coordinates coordinatesOf(const Place& place) { return std::bit_cast<Coordinates>(place); }

    // An infinite coordinate or NaN equals no other, not even itself.
    static bool isSomewhere(const Coordinates& coordinates)
    {
        return std::ranges::all_of(coordinates, [](float coordinate) { return std::isfinite(coordinate); });
    }

    static bool isSame(const Coordinates& a, const Coordinates& b)
    {
        for (std::size_t i = 0; i < kCoordinates; ++i)
            if (!(std::fabs(a[i] - b[i]) < kTiny))
                return false;
        return true;
    }

    // The number of a cell is the sum of one part for each coordinate.
    static std::uint64_t partOfCell(std::size_t axis, double coordinate)
    {
        constexpr std::uint64_t factors[] = {0x9e3779b97f4a7c15, 0xc2b2ae3d27d4eb4f, 0x165667b19e3779f9,
                                             0xd6e8feb86659fd93};
        constexpr double farthest = 1e12; // beyond it, different floats differ by much more than kTiny
        return factors[axis] *
               (std::fabs(coordinate) < farthest
                    ? static_cast<std::uint64_t>(static_cast<std::int64_t>(coordinate * kCellsPerUnit + 0.5))
                    : std::bit_cast<std::uint64_t>(coordinate));
    }

    std::size_t bucketOf(std::uint64_t cell) const { return cell >> (64 - std::countr_zero(m_buckets.size())); }

    const Place* m_places;
    std::vector<Entry> m_entries;
    std::vector<unsigned int> m_buckets; // the place that each bucket got last
};
