/*
 * Gives a polygon an optional colour and an optional normal, and prints, writes and reads them.
 * The setters go through assign(), which takes null as none; writeValue() puts that state into the
 * text as the word None, and readValue() recognises it. The reading constructor takes the items in
 * the order in which write() puts them out, after the base class has handled its own part.
 */
#include "geometry3d/vertex_record.h"
#include "stream/line.h"
#include "stream/plain.h"

#include <zen/face_set.h>
#include <zen/report.h>

namespace {

template<class Value>
void writeValue(ZenOStream& out, const char* tag, const Value* value)
{
    ZenLine line(out);
    line << tag << '\t';
    if (value)
        ZenPrintPlain(line, *value) << '\n';
    else
        line << "None\n";
}

template<class Value>
bool readValue(ZenIStream& in, const char* tag, const char* message, std::optional<Value>& value)
{
    if (ZenIsLacking(in))
        return true;
    if (!ZenReadTag(in, tag, message))
        return false;
    // One look at the next character tells None from a value. The word is then consumed so that
    // the next item can be read, and the argument stays as it was.
    if (ZenSkipToItem(in.in()) == 'N') { // "None"
        ZenReadWord(in.in());
        return true;
    }
    Value read;
    if (in.in() >> read)
        value = read;
    return true;
}

template<class Value>
void assign(std::optional<Value>& value, const Value* given)
{
    if (given)
        value = *given;
    else
        value.reset();
}

} // namespace

const char* ZenFace::className() const
{
    return "Face";
}

ZenFace* ZenFace::copy() const
{
    return new ZenFace(*this);
}

void ZenFace::color(const ZenRGB* color)
{
    assign(m_color, color);
}

void ZenFace::normal(const Zen3dVector* normal)
{
    assign(m_normal, normal);
}

// Hands out the stored normal and computes nothing. Without one it returns 0 and leaves the
// argument untouched.
unsigned long ZenFace::computeNormal(Zen3dVector& normal)
{
    if (!m_normal)
        return 0;
    normal = *m_normal;
    return 1;
}

void ZenFace::computeNormal()
{
    Zen3dVector normal;
    // The qualified name is needed: the overload of this class would only hand back m_normal. When
    // the polygon yields no normal, the old one stays.
    if (ZenPolygon::computeNormal(normal))
        m_normal = normal;
}

void ZenFace::print() const
{
    ZenPrint("Begin ZenFace :\n");
    if (m_color) {
        ZenPrint("  Face color : ");
        m_color->print();
        ZenPrint("\n");
    } else {
        ZenPrint("  No face color.\n");
    }
    if (m_normal)
        ZenPrint("  Face normal : <%f, %f, %f>\n", m_normal->x, m_normal->y, m_normal->z);
    else
        ZenPrint("  No face normal.\n");
    ZenPolygon::print();
    ZenPrint("End ZenFace.\n");
}

void ZenFace::write(ZenOStream& out) const
{
    out.writeComments("... ZenFace description", 1);
    ZenPolygon::write(out);
    ZenLine(out) << "face {\n";
    out.deeper();
    writeValue(out, "faceColor", color());
    writeValue(out, "faceNormal", normal());
    out.shallower();
    ZenLine(out) << "}\n";
}

ZenFace::ZenFace(ZenIStream& in) : ZenPolygon(in)
{
    constexpr const char* origin = "ZenFace::ZenFace";
    if (ZenReadBlockBegin(in, "face", origin) &&
        readValue(in, "faceColor", "ZenFace::ZenFace : Not a face color item", m_color) &&
        readValue(in, "faceNormal", "ZenFace::ZenFace : Not a face normal item", m_normal))
        ZenReadBlockEnd(in, origin);
}
