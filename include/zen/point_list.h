#pragma once

#include <utility>
#include <vector>

// The points of a line: its own, or an array that stays the caller's.
template<class Point>
class ZenPointList {
public:
    ZenPointList() = default;
    ZenPointList(const ZenPointList& other) { take(other.m_count, other.m_points, 0); } // own ones
    ZenPointList& operator=(const ZenPointList&) = delete;

    void own(std::vector<Point> points)
    {
        m_own = std::move(points);
        m_points = m_own.data();
        m_count = static_cast<unsigned int>(m_own.size());
    }

    void take(unsigned int count, Point* points, unsigned long keepArray)
    {
        if (!keepArray)
            return own({points, points + count});
        m_own = {};
        m_points = points;
        m_count = count;
    }

    bool insert(const Point& point, int position) // before the one there; true when it went to the end
    {
        const bool isInside = position >= 0 && static_cast<unsigned int>(position) < m_count;
        if (m_own.empty())
            m_own.assign(begin(), end());
        m_own.insert(isInside ? m_own.begin() + position : m_own.end(), point);
        own(std::move(m_own));
        return !isInside;
    }

    unsigned int size() const { return m_count; }
    Point* data() const { return m_points; }
    Point* begin() const { return m_points; }
    Point* end() const { return m_points + m_count; }
    Point& operator[](unsigned int i) const { return m_points[i]; }

private:
    std::vector<Point> m_own; // empty while the array is the caller's
    Point* m_points = nullptr;
    unsigned int m_count = 0;
};
