#pragma once

#include "foundation/new_share.h"
#include "foundation/unit3d.h"
#include "geometry3d/nearby.h"

#include <zen/geometry3d.h>

#include <cmath>
#include <cstdint>
#include <iosfwd>
#include <vector>

// The most faces of a swept surface.
inline constexpr unsigned int kMostFaces = 1u << 20;

// Whether a file may have one more surface of so many faces. A few words can ask for very many: small surfaces are
// always allowed, but the large ones of a file only up to a number of faces in all.
bool ZenMayHaveFaces(std::istream& in, std::uint64_t faces);

// Makes one vertex of all corners at the same place. The sum of the normals of their faces gives the vertex its normal.
class ZenVertexMerger {
public:
    explicit ZenVertexMerger(std::size_t mostCorners) :
        points(roomFor(mostCorners)), m_nearby(points.data(), mostCorners)
    {
    }
    ZenVertexMerger(const ZenVertexMerger&) = delete;
    ZenVertexMerger& operator=(const ZenVertexMerger&) = delete;

    // The number of the vertex at a corner, which is made when there is none. Of several near vertices, the oldest.
    unsigned int find(const Zen3dPoint& corner)
    {
        const auto next = static_cast<unsigned int>(points.size());
        const unsigned int number = m_nearby.first(corner, next);
        if (number == next) {
            points.push_back(corner);
            normals.emplace_back();
            m_nearby.add(number);
        }
        return number;
    }

    unsigned int add(const Zen3dPoint& corner, const Zen3dVector& normal)
    {
        const unsigned int number = find(corner);
        normals[number] = normals[number] + normal;
        return number;
    }

    // The normal of a triangle by the right-hand rule. Null for a triangle without an area.
    static Zen3dVector normalOf(const Zen3dPoint& a, const Zen3dPoint& b, const Zen3dPoint& c)
    {
        return ZenUnitVector((b - a).cross(c - a));
    }

    // The normal of the triangle a, b, c, or of the other half of the quadrilateral when this one has no area.
    static Zen3dVector normalOf(const Zen3dPoint& a, const Zen3dPoint& b, const Zen3dPoint& c, const Zen3dPoint& d)
    {
        const Zen3dVector normal = normalOf(a, b, c);
        return normal.dot(normal) < 0.9f ? normalOf(c, d, a) : normal;
    }

    std::vector<Zen3dPoint> points;
    std::vector<Zen3dVector> normals; // of each vertex, not normalised

private:
    static std::vector<Zen3dPoint> roomFor(std::size_t count)
    {
        std::vector<Zen3dPoint> points;
        points.reserve(count);
        return points;
    }

    ZenNearby<Zen3dPoint> m_nearby;
};
