#include "shapes/shape_record.h"

#include <algorithm>
#include <cstring>
#include <string_view>
#include <unordered_map>

namespace {

using Shapes = std::list<ZenShape*>;

// All shapes by their hashes, the oldest first: those that look the same are together, perhaps with others.
std::unordered_map<std::size_t, Shapes>& shapes()
{
    static auto* const all = new std::unordered_map<std::size_t, Shapes>; // shapes may outlive main
    return *all;
}

Shapes::iterator enlist(ZenShape* shape) // before it has a hash
{
    return shapes()[0].insert(shapes()[0].end(), shape);
}

} // namespace

ZenShape::ZenShape(ZenSeriesType type, unsigned int a, unsigned int b, unsigned long readOnly) :
    ZenSeries(type, a, b), m_readOnly(readOnly), m_place(enlist(this))
{
}

ZenShape::ZenShape(const ZenShape& other) : ZenSeries(other), m_readOnly(other.m_readOnly), m_place(enlist(this))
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
    const auto alike = shapes().find(m_hash);
    alike->second.erase(m_place);
    if (alike->second.empty())
        shapes().erase(alike);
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
    const Shapes& alike = shapes()[shape->m_hash];
    const auto found = std::ranges::find_if(alike, serves);
    return found == alike.end() ? nullptr : *found;
}

bool ZenShape::takeArrays(std::initializer_list<float> parameters)
{
    Shapes& before = shapes()[m_hash];
    m_hash = std::hash<std::string_view>()(className());
    for (const float parameter : parameters)
        m_hash = m_hash * 31 + std::hash<float>()(parameter); // the same for 0 and -0
    Shapes& alike = shapes()[m_hash];
    alike.splice(alike.end(), before, m_place);

    const ZenShape* const other = get(this);
    if (!other || other->vertexSharedColors() || other->vertexSharedEdges()) // which were given to that one alone
        return false;
    takeVertices(*other);
    normals(other->normals());
    return true;
}
