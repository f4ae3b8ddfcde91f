/*
 * Keeps a register of all living shapes, so that equal read-only ones can share their arrays. A
 * shape is enlisted under the hash 0; its make() calls shareArraysOfEqual(), which moves it to the
 * list of its parameters and looks there for a shape to borrow from. If there is none, make()
 * builds the arrays and ends with rememberMadeArrays(), whose hash later shows whether they were
 * replaced. For shapes read from a file, reduce() limits the faces first.
 */
#include "shapes/merger.h"
#include "shapes/shape_record.h"

#include <algorithm>
#include <cstring>
#include <string_view>
#include <unordered_map>

namespace {

using Shapes = std::list<ZenShape*>;

// All shapes by the hashes of their parameters, the oldest first. Equal shapes are in one list, perhaps with others.
std::unordered_map<std::size_t, Shapes>& shapes()
{
    static auto* const all = new std::unordered_map<std::size_t, Shapes>; // never destroyed: shapes may outlive main()
    return *all;
}

// The iterator stays valid while other shapes come and go and when splice() moves it to another
// list, so the destructor can erase by it.
Shapes::iterator enlist(ZenShape* shape) // new shapes have the hash 0
{
    return shapes()[0].insert(shapes()[0].end(), shape);
}

} // namespace

ZenShape::ZenShape(ZenSeriesType type, unsigned int a, unsigned int b, unsigned long readOnly) :
    ZenSeries(type, a, b), m_readOnly(readOnly), m_place(enlist(this))
{
}

// The copy needs a place of its own: with that of the other, its destructor would strike out the
// wrong shape.
ZenShape::ZenShape(const ZenShape& other) : ZenSeries(other), m_readOnly(other.m_readOnly), m_place(enlist(this))
{
    computeBBox();
}

ZenShape::ZenShape(Reading reading) : ZenShape(Faces, 4, 0, 1)
{
    // Tells reduce() that the numbers come from a file. Shapes made by a program have no source
    // and no such limit.
    m_source = &reading.in;
}

ZenShape::ZenShape(ZenIStream& in) : ZenShape(Reading{in.in()})
{
    ZenShapeReader reader(in, "ZenShape");
    if (reader.begin(m_readOnly))
        reader.end();
}

ZenShape::~ZenShape()
{
    const auto alike = shapes().find(m_parametersHash);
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
    ZenWriteField(out, "readOnly", m_readOnly ? "yes" : "no");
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
        // Equal parameters are not enough: a shape whose arrays were replaced no longer looks like
        // them. match() decides in the end, since different shapes can have one hash.
        return other != shape && other->m_readOnly && other->vertexCardinal() &&
               other->m_madeArraysHash == other->hashOfArrays() && other->match(shape);
    };
    const Shapes& alike = shapes()[shape->m_parametersHash];
    const auto found = std::ranges::find_if(alike, serves);
    return found == alike.end() ? nullptr : *found;
}

bool ZenShape::shareArraysOfEqual(std::initializer_list<float> parameters)
{
    Shapes& before = shapes()[m_parametersHash];
    // The name is that of the derived class only once its constructor body runs, so make() cannot
    // be called from a constructor of ZenShape.
    m_parametersHash = std::hash<std::string_view>()(className());
    for (const float parameter : parameters) // 0 and -0 are equal, and have one hash
        m_parametersHash = m_parametersHash * 31 + std::hash<float>()(parameter);
    Shapes& alike = shapes()[m_parametersHash];
    alike.splice(alike.end(), before, m_place);

    const ZenShape* const other = get(this);
    if (!other)
        return false;
    takeVertices(*other);
    normals(other->normals());
    rememberMadeArrays();
    return true;
}

bool ZenShape::reduce(std::uint64_t faces, std::initializer_list<unsigned int*> numbers)
{
    if (!m_source || ZenMayHaveFaces(*m_source, faces))
        return false;
    ZenError("Zen%s: ZenIStream : Too many faces.\n", className());
    for (unsigned int* const number : numbers)
        *number = std::min(*number, 128u);
    return true;
}

bool ZenMayHaveFaces(std::istream& in, std::uint64_t faces)
{
    constexpr std::uint64_t small = 1 << 15, most = 1 << 19;
    if (faces <= small)
        return true;
    static const int slot = std::ios_base::xalloc();
    long& largeSoFar = in.iword(slot); // the faces of the file's large surfaces
    // Subtracting avoids an overflow for huge numbers, and largeSoFar never exceeds most. After a
    // surface of 300000 faces 224288 are left, so a second one like it is refused.
    if (faces > most - static_cast<std::uint64_t>(largeSoFar))
        return false;
    largeSoFar += static_cast<long>(faces);
    return true;
}

void ZenShape::rememberMadeArrays()
{
    m_madeArraysHash = hashOfArrays();
    m_source = nullptr;
}

void ZenShape::takeReplacedArrays(const ZenShape& other)
{
    if (other.m_madeArraysHash == other.hashOfArrays())
        return;
    // The new arrays may need another layout. The hash of the made arrays stays as it was, so
    // get() does not offer the copy to others.
    m_type = other.m_type;
    m_data1 = other.m_data1;
    m_data2 = other.m_data2;
    takeVertices(other);
    normals(other.normals());
}

std::size_t ZenShape::hashOfArrays() const
{
    std::size_t number = 0;
    for (const ZenShare* const share : {vertexSharedPoints(), vertexSharedColors(), vertexSharedNormals(),
                                        vertexSharedEdges(), vertexSharedTextures(), vertexSharedIndex(), normals()})
        number = number * 31 + (share ? share->serial() : 0);
    return number;
}
