// Reads and writes values as plain numbers.

#include "foundation/lexis.h"
#include "stream/plain.h"

#include <ostream>

// The blank behind the last number belongs to the format: {1, 2} gives "1 2 ". 3D points end
// without one.
std::ostream& operator<<(std::ostream& out, const Zen2dPoint& p)
{
    return ZenPrintPlain(out, p);
}

// Two blanks part the position from the size: {1, 2, 3, 4} gives "1 2  3 4 ".
std::ostream& operator<<(std::ostream& out, const Zen2dRect& r)
{
    return ZenPrintPlain(out, r);
}

std::ostream& operator<<(std::ostream& out, const Zen3dPoint& p)
{
    return ZenPrintPlain(out, p);
}

std::ostream& operator<<(std::ostream& out, const Zen4dPoint& p)
{
    return ZenPrintPlain(out, p);
}

std::ostream& operator<<(std::ostream& out, const Zen3dVector& v)
{
    return ZenPrintPlain(out, v);
}

std::ostream& operator<<(std::ostream& out, const Zen3dRect& r)
{
    return ZenPrintPlain(out, r);
}

std::ostream& operator<<(std::ostream& out, const Zen3dVolume& v)
{
    return ZenPrintPlain(out, v);
}

std::ostream& operator<<(std::ostream& out, const ZenRGB& rgb)
{
    return ZenPrintPlain(out, rgb);
}

std::ostream& operator<<(std::ostream& out, const ZenTextureUV& texture)
{
    return ZenPrintPlain(out, texture);
}

// Writes a character, not a number. A flag that is white space is replaced by the default one,
// since it would be lost on reading.
std::ostream& operator<<(std::ostream& out, const ZenEdge& edge)
{
    return ZenPrintPlain(out, edge);
}

// Writes a line for each row, with a blank behind each number. std::endl also flushes the stream
// after each row.
std::ostream& operator<<(std::ostream& out, const Zen3dMatrix& m)
{
    for (const auto& row : m.m) {
        for (const float number : row)
            out << number << ' ';
        out << std::endl;
    }
    return out;
}

std::istream& operator>>(std::istream& in, Zen2dPoint& p)
{
    return ZenReadValues(in, p.x, p.y);
}

std::istream& operator>>(std::istream& in, Zen2dRect& r)
{
    return ZenReadValues(in, r.x, r.y, r.w, r.h);
}

std::istream& operator>>(std::istream& in, Zen3dPoint& p)
{
    return ZenReadValues(in, p.x, p.y, p.z);
}

std::istream& operator>>(std::istream& in, Zen4dPoint& p)
{
    return ZenReadValues(in, p.x, p.y, p.z, p.w);
}

std::istream& operator>>(std::istream& in, Zen3dVector& v)
{
    return ZenReadValues(in, v.x, v.y, v.z);
}

std::istream& operator>>(std::istream& in, Zen3dRect& r)
{
    return ZenReadValues(in, r.x, r.y, r.w, r.h);
}

// Reads in the order in which ZenPrintPlain writes, the origin before the size.
std::istream& operator>>(std::istream& in, Zen3dVolume& v)
{
    return in >> v.origin >> v.size;
}

std::istream& operator>>(std::istream& in, Zen3dMatrix& m)
{
    // The row is a reference, so the values land in the matrix itself.
    for (auto& row : m.m)
        ZenReadValues(in, row[0], row[1], row[2], row[3]);
    return in;
}

std::istream& operator>>(std::istream& in, ZenRGB& rgb)
{
    return ZenReadValues(in, rgb.red, rgb.green, rgb.blue);
}

std::istream& operator>>(std::istream& in, ZenTextureUV& texture)
{
    return ZenReadValues(in, texture.u, texture.v);
}

std::istream& operator>>(std::istream& in, ZenEdge& edge)
{
    // The cast keeps character codes above 127 positive: 0xE9 becomes 233, not a negative number.
    edge.flag = static_cast<unsigned char>(ZenReadEnd(in)); // which may be any character
    return in;
}
