#pragma once

#include "foundation/new_share.h"
#include "geometry3d/nearby.h"

#include <zen/geometry3d.h>

#include <cmath>
#include <cstdint>
#include <iosfwd>
#include <vector>

// The most faces of a swept surface.
inline constexpr unsigned int kMostFaces = 1u << 20;

// Whether a text may ask for one more surface of so many faces, which takes it only a few words: for any number of
// small ones, and for large ones as long as they do not fill the memory.
bool ZenMayHaveFaces(std::istream& in, std::uint64_t faces);

// Makes one vertex of all corners at the same place. Its normal is the mean of those of the faces that meet there.
class ZenVertexMerger {
public:
    explicit ZenVertexMerger(std::size_t mostCorners) :
        points(roomFor(mostCorners)), m_nearby(points.data(), mostCorners)
    {
    }
    ZenVertexMerger(const ZenVertexMerger&) = delete;
    ZenVertexMerger& operator=(const ZenVertexMerger&) = delete;

    unsigned int find(const Zen3dPoint& corner) // its vertex; of several within reach, the first one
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
    static std::vector<Zen3dPoint> roomFor(std::size_t count)
    {
        std::vector<Zen3dPoint> points;
        points.reserve(count);
        return points;
    }

    ZenNearby<Zen3dPoint> m_nearby;
};
