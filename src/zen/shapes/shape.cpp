#include "shapes/shape_record.h"

#include <algorithm>
#include <cstring>

namespace {

std::list<ZenShape*>& shapes()
{
    static std::list<ZenShape*>* const all = new std::list<ZenShape*>; // shapes may outlive main
    return *all;
}

} // namespace

ZenShape::ZenShape(ZenSeriesType type, unsigned int a, unsigned int b, unsigned long readOnly) :
    ZenSeries(type, a, b), m_readOnly(readOnly), m_place(shapes().insert(shapes().end(), this))
{
}

ZenShape::ZenShape(const ZenShape& other) :
    ZenSeries(other), m_readOnly(other.m_readOnly), m_place(shapes().insert(shapes().end(), this))
{
    computeBBox();
}

ZenShape::ZenShape(Reading) : ZenShape(Faces, 4, 0, 1) {}

ZenShape::ZenShape(ZenIStream& in) : ZenShape(Reading())
{
    ZenShapeReader reader(in, "ZenShape");
    if (reader.begin(m_readOnly))
        reader.end();
}

ZenShape::~ZenShape()
{
    shapes().erase(m_place);
}

const char* ZenShape::className() const
{
    return "Shape";
}

ZenShape* ZenShape::copy() const
{
    return new ZenShape(*this);
}

void ZenShape::write(ZenOStream& out) const
{
    ZenWriteParameter(out, "readOnly", m_readOnly ? "yes" : "no");
}

unsigned long ZenShape::match(const ZenShape* other) const
{
    return std::strcmp(className(), other->className()) == 0;
}

ZenShape* ZenShape::get(const ZenShape* shape)
{
    if (!shape->m_readOnly)
        return nullptr;
    const auto serves = [=](const ZenShape* other) {
        return other != shape && other->m_readOnly && other->vertexCardinal() && other->match(shape);
    };
    const auto found = std::find_if(shapes().begin(), shapes().end(), serves);
    return found == shapes().end() ? nullptr : *found;
}

bool ZenShape::takeArrays()
{
    const ZenShape* const other = get(this);
    if (!other)
        return false;
    if (other->isIndexed()) {
        setIndexed(other->vertexSharedPoints(), nullptr, other->vertexSharedNormals(), other->vertexSharedTextures(),
                   nullptr);
        setIndex(other->vertexSharedIndex());
    } else {
        setNonIndexed(other->vertexSharedPoints(), nullptr, other->vertexSharedNormals(), other->vertexSharedTextures(),
                      nullptr);
    }
    normals(other->normals());
    return true;
}
