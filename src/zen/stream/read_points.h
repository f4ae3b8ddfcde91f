#pragma once

#include <zen/point_list.h>
#include <zen/stream.h>

#include <istream>
#include <limits>

// Reads as many points as the record really has, since a damaged count may be any number.
template<class Point>
std::vector<Point> ZenReadPointList(ZenIStream& in)
{
    Point nowhere;
    nowhere.x = nowhere.y = std::numeric_limits<decltype(nowhere.x)>::max();
    std::vector<Point> points;
    unsigned int count = 0;
    in >> count;
    while (points.size() < count) {
        in.nextItem();
        if (in.in().peek() == '}')
            break;
        Point point = nowhere;
        in >> point;
        if (!in.in() || point == nowhere)
            break;
        points.push_back(point);
    }
    return points;
}

template<class Point>
void ZenWritePointList(ZenOStream& out, const ZenPointList<Point>& points)
{
    out << points.size();
    for (const Point& point : points)
        out << point;
}
