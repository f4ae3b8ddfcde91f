/*
 * Answers questions about a set of vertices through m_kind, one object that holds the arrays and
 * the optional index. A create method builds it; before that the readers return null or 0. Indexed
 * vertices need a second step, setVertexIndex(), and count as 0 vertices until then. point() turns
 * the number of a vertex into the number of an element, and the conversions to 3d or 4d, bbox3d()
 * and print() all go through it. Swapping an array puts a new kind in place of the old one.
 */
#include "geometry3d/vertex_kind.h"

#include <zen/polygon.h>
#include <zen/report.h>

namespace {

using Kind = _ZenVertexType_;

// Null while there is no kind, which lets the getters below work on an object without vertices.
ZenShare* shareOf(const std::unique_ptr<Kind>& kind, Kind::Array array)
{
    return kind ? kind->share(array) : nullptr;
}

unsigned int* blockOf(const std::unique_ptr<Kind>& kind, Kind::Array array)
{
    return kind ? kind->block(array) : nullptr;
}

unsigned int cardinalOf(const ZenShare* share)
{
    return share ? share->cardinal() : 0;
}

// The getter passed as a member pointer decides the element type: with &ZenShare::colors the
// result is a ZenRGB*. A missing share gives null, so callers can test the array alone.
template<class Element>
Element* arrayOf(const ZenShare* share, Element* (ZenShare::*array)() const)
{
    return share ? (share->*array)() : nullptr;
}

const char* answer(bool yes)
{
    return yes ? "True" : "False";
}

// ZenVertexData::print() hides this name inside the class, so the call there is written ::print.
void print(float x, float y, float z)
{
    ZenPrint("<%f, %f, %f>", x, y, z);
}

} // namespace

ZenVertexData::ZenVertexData() = default;

// The copy gets a kind of its own but shares the arrays and the index. Replacing an array in one
// object leaves the other as it was, while writing into the elements of an array shows in both.
ZenVertexData::ZenVertexData(const ZenVertexData& other) : m_kind(other.copyVertex()) {}

// Defined here because the unique_ptr in m_kind needs the complete _ZenVertexType_ to delete it,
// and vertex_kind.h provides that.
ZenVertexData::~ZenVertexData() = default;

const char* ZenVertexData::className() const
{
    return "VertexData";
}

std::unique_ptr<_ZenVertexType_> ZenVertexData::copyVertex() const
{
    return m_kind ? m_kind->copy() : nullptr;
}

void ZenVertexData::createNonIndexedVertex(ZenShare* points, ZenShare* colors, ZenShare* normals, ZenShare* textures,
                                           ZenShare* edges)
{
    // Every kind needs points. Without them the call is reported and the present vertices stay as
    // they are.
    if (!points) {
        ZenError("ZenVertexData::ZenVertexData : Bad arguments.\n");
        return;
    }
    // The list follows Kind::Array, where edges come before textures; the parameters have these
    // two the other way round. Both have the same type, so the compiler would not notice a swap.
    m_kind = Kind::make({points, colors, normals, edges, textures}, false);
    computeBBox();
}

void ZenVertexData::createIndexedVertex(ZenShare* points, ZenShare* colors, ZenShare* normals, ZenShare* textures,
                                        ZenShare* edges)
{
    if (!points) {
        ZenError("ZenVertexData::ZenVertexData : Bad arguments (I).\n");
        return;
    }
    // No call of computeBBox() here: there are no vertices until setVertexIndex() brings an index.
    m_kind = Kind::make({points, colors, normals, edges, textures}, true);
}

void ZenVertexData::replaceArray(ZenShare* share, const unsigned int* elements)
{
    // Needs vertices that have been created, since m_kind is used without a test. `elements` may
    // point into the present index, because copyWith() copies the numbers before the assignment
    // lets go of the old kind.
    m_kind = m_kind->copyWith(share, elements);
}

void ZenVertexData::setVertexIndex(unsigned long readOnly, unsigned int count, const unsigned int* points,
                                   const unsigned int* colors, const unsigned int* normals,
                                   const unsigned int* textures, const unsigned int* edges)
{
    if (!isIndexed())
        return;
    m_kind->setIndex(readOnly, count, {points, colors, normals, edges, textures});
    computeBBox();
}

// Takes a finished index: one block of numbers for each array present, in the order of
// Kind::Array, all equally long. The numbers must lie within their arrays. Null takes the index
// away.
void ZenVertexData::setVertexIndex(ZenShare* index)
{
    if (!m_kind)
        return;
    m_kind->setIndex(index);
    computeBBox();
}

void ZenVertexData::cleanIndex()
{
    if (!isIndexed()) {
        ZenError("ZenVertexData::cleanIndex : Not indexed.\n");
        return;
    }
    // The arrays stay, but vertexCardinal() falls to 0 until another index is set.
    setVertexIndex(nullptr);
}

unsigned int ZenVertexData::vertexCardinal() const
{
    return m_kind ? m_kind->cardinal() : 0;
}

// Counts the elements of the array, not the vertices. A cube drawn as 6 indexed squares can have 8
// points here and 24 in vertexCardinal().
unsigned int ZenVertexData::vertexPointsCardinal() const
{
    return cardinalOf(vertexSharedPoints());
}

unsigned int ZenVertexData::vertexColorsCardinal() const
{
    return cardinalOf(vertexSharedColors());
}

unsigned int ZenVertexData::vertexNormalsCardinal() const
{
    return cardinalOf(vertexSharedNormals());
}

unsigned int ZenVertexData::vertexEdgesCardinal() const
{
    return cardinalOf(vertexSharedEdges());
}

unsigned int ZenVertexData::vertexTexturesCardinal() const
{
    return cardinalOf(vertexSharedTextures());
}

Zen3dPoint* ZenVertexData::vertexPoints() const
{
    return arrayOf(vertexSharedPoints(), &ZenShare::points);
}

Zen4dPoint* ZenVertexData::vertexPoints4d() const
{
    return arrayOf(vertexSharedPoints(), &ZenShare::points4d);
}

ZenRGB* ZenVertexData::vertexColors() const
{
    return arrayOf(vertexSharedColors(), &ZenShare::colors);
}

Zen3dVector* ZenVertexData::vertexNormals() const
{
    return arrayOf(vertexSharedNormals(), &ZenShare::normals);
}

ZenEdge* ZenVertexData::vertexEdges() const
{
    return arrayOf(vertexSharedEdges(), &ZenShare::edges);
}

ZenTextureUV* ZenVertexData::vertexTextures() const
{
    return arrayOf(vertexSharedTextures(), &ZenShare::textures);
}

ZenShare* ZenVertexData::vertexSharedPoints() const
{
    return shareOf(m_kind, Kind::Points);
}

// Points of both types use the same slot, so this share may hold 3d points; isRationalPoint()
// tells which.
ZenShare* ZenVertexData::vertexSharedPoints4d() const
{
    return vertexSharedPoints();
}

ZenShare* ZenVertexData::vertexSharedColors() const
{
    return shareOf(m_kind, Kind::Colors);
}

ZenShare* ZenVertexData::vertexSharedNormals() const
{
    return shareOf(m_kind, Kind::Normals);
}

ZenShare* ZenVertexData::vertexSharedEdges() const
{
    return shareOf(m_kind, Kind::Edges);
}

ZenShare* ZenVertexData::vertexSharedTextures() const
{
    return shareOf(m_kind, Kind::Textures);
}

ZenShare* ZenVertexData::vertexSharedIndex() const
{
    return m_kind ? m_kind->sharedIndex() : nullptr;
}

// The block for points comes first, so this is also the start of the whole index.
unsigned int* ZenVertexData::vertexIndex() const
{
    return vertexPointsIndex();
}

unsigned int* ZenVertexData::vertexPointsIndex() const
{
    return blockOf(m_kind, Kind::Points);
}

unsigned int* ZenVertexData::vertexColorsIndex() const
{
    return blockOf(m_kind, Kind::Colors);
}

unsigned int* ZenVertexData::vertexNormalsIndex() const
{
    return blockOf(m_kind, Kind::Normals);
}

unsigned int* ZenVertexData::vertexEdgesIndex() const
{
    return blockOf(m_kind, Kind::Edges);
}

unsigned int* ZenVertexData::vertexTexturesIndex() const
{
    return blockOf(m_kind, Kind::Textures);
}

unsigned long ZenVertexData::isIndexed() const
{
    return m_kind && m_kind->isIndexed();
}

unsigned long ZenVertexData::isRationalPoint() const
{
    // 4d points are recognised by a share that is there but gives no 3d array.
    return vertexSharedPoints() && !vertexPoints();
}

unsigned int ZenVertexData::dataNumber() const
{
    return m_kind ? m_kind->dataNumber() : 0;
}

unsigned long ZenVertexData::checkValidity() const
{
    // Indexed vertices are valid only once they have an index; the others are valid as soon as
    // they exist.
    return m_kind && (!m_kind->isIndexed() || vertexIndex());
}

unsigned long ZenVertexData::point(const unsigned int i, unsigned int& element) const
{
    // Also covers indexed vertices that still lack an index: their count is 0, so they never reach
    // the line that would use i itself.
    if (i >= vertexCardinal())
        return 0;
    const unsigned int* const index = vertexIndex();
    // With the index {4, 7, 2}, vertex 1 uses element 7; without an index it uses element 1.
    element = index ? index[i] : i;
    return 1;
}

unsigned long ZenVertexData::point(const unsigned int i, Zen3dPoint& point) const
{
    unsigned int element;
    if (!this->point(i, element))
        return 0;
    // Only one of the two arrays exists, so the type has to be tested before either is read.
    point = isRationalPoint() ? vertexPoints4d()[element].to3dPoint() : vertexPoints()[element];
    return 1;
}

unsigned long ZenVertexData::point(const unsigned int i, Zen4dPoint& point) const
{
    unsigned int element;
    if (!this->point(i, element))
        return 0;
    point = isRationalPoint() ? vertexPoints4d()[element] : vertexPoints()[element].to4dPoint();
    return 1;
}

Zen3dVolume ZenVertexData::bbox3d() const
{
    Zen3dVolume volume;
    // The first vertex is the starting corner, so that the box does not have to include the
    // default origin. Without vertices the default volume is returned.
    if (!point(0, volume.origin))
        return volume;
    const unsigned int count = vertexCardinal();
    // Goes through vertices rather than the array of points, so points that no vertex uses do not
    // enlarge the box.
    for (unsigned int i = 1; i < count; ++i) {
        Zen3dPoint next;
        point(i, next);
        volume.extendBy(next);
    }
    return volume;
}

// Called whenever vertices are created without an index, and after both forms of setVertexIndex().
void ZenVertexData::computeBBox() {}

void ZenVertexData::print() const
{
    const ZenRGB* const colors = vertexColors();
    const Zen3dVector* const normals = vertexNormals();
    const ZenEdge* const edges = vertexEdges();
    ZenPrint(" Begin ZenVertexData :\n");
    ZenPrint("  Vertex configuration :\n");
    ZenPrint("       - color   : %s\n", answer(colors));
    ZenPrint("       - normal  : %s\n", answer(normals));
    ZenPrint("       - edge    : %s\n", answer(edges));
    ZenPrint("       - texture : %s\n\n", answer(vertexTextures()));
    ZenPrint("    --> %s (count = %d) : \n", vertexPointsIndex() ? " indexed " : " non indexed ",
             static_cast<int>(vertexCardinal()));

    // Each array has its own block, so one vertex may use point 5 and colour 0. A null block means
    // that vertex i uses element i.
    const unsigned int* const colorsIndex = vertexColorsIndex();
    const unsigned int* const normalsIndex = vertexNormalsIndex();
    const unsigned int* const edgesIndex = vertexEdgesIndex();
    Zen3dPoint vertex;
    // Ends when point() returns 0, that is, when i reaches vertexCardinal().
    for (unsigned int i = 0; point(i, vertex); ++i) {
        // The letters name the arrays that follow on the line: with colours and edges but no
        // normals it prints PCE.
        ZenPrint("     P%s%s%s : ", colors ? "C" : "", normals ? "N" : "", edges ? "E" : "");
        ::print(vertex.x, vertex.y, vertex.z);
        if (colors) {
            ZenPrint(" ");
            colors[colorsIndex ? colorsIndex[i] : i].print();
        }
        if (normals) {
            const Zen3dVector& normal = normals[normalsIndex ? normalsIndex[i] : i];
            ZenPrint(" ");
            ::print(normal.x, normal.y, normal.z);
        }
        if (edges)
            ZenPrint(" %s ", edges[edgesIndex ? edgesIndex[i] : i].flag ? " True" : " False");
        ZenPrint("\n");
    }
    ZenPrint(" End ZenVertexData.\n");
}
