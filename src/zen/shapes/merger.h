#pragma once

#include <zen/geometry3d.h>

#include <cmath>
#include <cstdint>
#include <unordered_map>
#include <vector>

// Makes one vertex of all corners at the same place. Its normal is the mean of those of the faces that meet there. Of
// several vertices within reach the first one counts, so they are filed in cells far larger than that.
class ZenVertexMerger {
public:
    unsigned int add(const Zen3dPoint& corner, const Zen3dVector& normal)
    {
        constexpr float reach = 1e-6f;
        unsigned int number = static_cast<unsigned int>(points.size());
        forEachCell(corner, reach, [&](const Cell& cell) {
            const auto [first, last] = m_cells.equal_range(cell);
            for (auto entry = first; entry != last; ++entry) {
                const Zen3dVector way = points[entry->second] - corner;
                if (entry->second < number && std::fabs(way.x) < reach && std::fabs(way.y) < reach &&
                    std::fabs(way.z) < reach)
                    number = entry->second;
            }
        });
        if (number == points.size()) {
            forEachCell(corner, 0, [&](const Cell& cell) { m_cells.emplace(cell, number); });
            points.push_back(corner);
            normals.push_back(normal);
        } else {
            normals[number] = normals[number] + normal;
        }
        return number;
    }

    static Zen3dVector normalised(const Zen3dVector& vector)
    {
        const float length = vector.length();
        return length > 0 ? vector * (1 / length) : vector;
    }

    // Of a triangle, by the right-hand rule; nothing for one without an area.
    static Zen3dVector normalOf(const Zen3dPoint& a, const Zen3dPoint& b, const Zen3dPoint& c)
    {
        return normalised((b - a).cross(c - a));
    }

    // Of a quadrilateral, from the half that begins with these three corners, or else from the other one.
    static Zen3dVector normalOf(const Zen3dPoint& a, const Zen3dPoint& b, const Zen3dPoint& c, const Zen3dPoint& d)
    {
        const Zen3dVector normal = normalOf(a, b, c);
        return normal.dot(normal) < 0.9f ? normalOf(c, d, a) : normal;
    }

    std::vector<Zen3dPoint> points;
    std::vector<Zen3dVector> normals; // sums

private:
    struct Cell {
        std::int64_t x, y, z;
        bool operator==(const Cell&) const = default;
    };
    struct Hash {
        std::size_t operator()(const Cell& cell) const
        {
            std::uint64_t hash = static_cast<std::uint64_t>(cell.x) * 0x9E3779B97F4A7C15u;
            hash = (hash ^ static_cast<std::uint64_t>(cell.y)) * 0xC2B2AE3D27D4EB4Fu;
            hash = (hash ^ static_cast<std::uint64_t>(cell.z)) * 0x165667B19E3779F9u;
            return hash ^ hash >> 32;
        }
    };

    template<class Visit>
    static void forEachCell(const Zen3dPoint& corner, float reach, Visit visit)
    {
        const auto cellOf = [](float value) {
            constexpr double size = 1e-4, most = 1e18;
            const double cell = std::floor(static_cast<double>(value) / size);
            return cell > -most && cell < most ? static_cast<std::int64_t>(cell) : 0; // also for what is no number
        };
        for (std::int64_t x = cellOf(corner.x - reach); x <= cellOf(corner.x + reach); ++x)
            for (std::int64_t y = cellOf(corner.y - reach); y <= cellOf(corner.y + reach); ++y)
                for (std::int64_t z = cellOf(corner.z - reach); z <= cellOf(corner.z + reach); ++z)
                    visit(Cell{x, y, z});
    }

    std::unordered_multimap<Cell, unsigned int, Hash> m_cells;
};

template<class Element>
Element* ZenNewArray(const std::vector<Element>& elements)
{
    auto* const array = new Element[elements.size()];
    std::copy(elements.begin(), elements.end(), array);
    return array;
}
