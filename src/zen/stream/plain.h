#pragma once

#include <zen/color.h>
#include <zen/geometry2d.h>
#include <zen/geometry3d.h>
#include <zen/share.h>

#include <type_traits>

// Prints the plain numbers of a value, to a stream or to a line of a record.

template<class Out, class Value>
requires(!std::is_class_v<Value>) Out& ZenPrintPlain(Out& out, const Value& value)
{
    out << value;
    return out;
}

template<class Out>
Out& ZenPrintPlain(Out& out, const Zen2dPoint& p)
{
    out << p.x << ' ' << p.y << ' ';
    return out;
}

template<class Out>
Out& ZenPrintPlain(Out& out, const Zen2dRect& r)
{
    out << r.x << ' ' << r.y << "  " << r.w << ' ' << r.h << ' ';
    return out;
}

template<class Out>
Out& ZenPrintPlain(Out& out, const Zen3dPoint& p)
{
    out << p.x << ' ' << p.y << ' ' << p.z;
    return out;
}

template<class Out>
Out& ZenPrintPlain(Out& out, const Zen4dPoint& p)
{
    out << p.x << ' ' << p.y << ' ' << p.z << ' ' << p.w;
    return out;
}

template<class Out>
Out& ZenPrintPlain(Out& out, const Zen3dVector& v)
{
    out << v.x << ' ' << v.y << ' ' << v.z;
    return out;
}

template<class Out>
Out& ZenPrintPlain(Out& out, const Zen3dRect& r)
{
    out << r.x << ' ' << r.y << ' ' << r.w << ' ' << r.h << ' ';
    return out;
}

template<class Out>
Out& ZenPrintPlain(Out& out, const Zen3dVolume& v)
{
    ZenPrintPlain(out, v.origin) << ' ';
    ZenPrintPlain(out, v.size) << ' ';
    return out;
}

template<class Out>
Out& ZenPrintPlain(Out& out, const ZenRGB& rgb)
{
    out << rgb.red << ' ' << rgb.green << ' ' << rgb.blue;
    return out;
}

template<class Out>
Out& ZenPrintPlain(Out& out, const ZenTextureUV& texture)
{
    out << texture.u << ' ' << texture.v;
    return out;
}

// A flag that is white space could not be read again. All flags but 0 mean the same, so another one is written.
template<class Out>
Out& ZenPrintPlain(Out& out, const ZenEdge& edge)
{
    const bool isSpace = edge.flag == ' ' || (edge.flag >= '\t' && edge.flag <= '\r');
    out << static_cast<char>(isSpace ? ZenEdge().flag : edge.flag);
    return out;
}
