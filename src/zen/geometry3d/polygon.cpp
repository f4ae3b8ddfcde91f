/*
 * Keeps a single face whose vertex data lie in shared arrays, used either in order or through an
 * index. The setters check the kind of each array before they hand it on, so a refused call of
 * setNonIndexed() or setIndexed() leaves the polygon as it was. An index can be set only once the
 * polygon is indexed. The bounding box is stored, not computed on request, so code that moves
 * points must call computeBBox() afterwards, as changeVertex() does.
 */
#include "geometry3d/vertex_kind.h"

#include <zen/polygon.h>
#include <zen/report.h>

#include <cstdarg>
#include <utility>

namespace {

// Points are required and may be 3D or 4D. The other four arrays may be null, but a given one must
// have exactly the type of its place.
unsigned long _ZenCheckShares(const char* operation, const ZenShare* points, const ZenShare* colors,
                              const ZenShare* normals, const ZenShare* textures, const ZenShare* edges)
{
    if (!points || (points->type() != ZenSharedPoints && points->type() != ZenSharedPoints4d))
        return ZenError("%s : Bad shared points arguments.\n", operation);
    const struct {
        const ZenShare* share;
        ZenShareType type;
        const char* name;
    } others[] = {{colors, ZenSharedColors, "colors"},
                  {normals, ZenSharedNormals, "normals"},
                  {textures, ZenSharedTextures, "textures"},
                  {edges, ZenSharedEdges, "edges"}};
    // Stops at the first array of a wrong type, so a call reports one error at most.
    for (const auto& [share, type, name] : others)
        if (share && share->type() != type)
            return ZenError("%s : Bad shared %s arguments.\n", operation, name);
    return 1;
}

// Changes the element that vertex n uses. Does nothing without a value, or when the array is read-only.
template<class Element>
void change(unsigned int n, const Element* value, const ZenShare* share, Element* (ZenShare::*writable)() const,
            const unsigned int* index)
{
    Element* const array = value && share ? (share->*writable)() : nullptr;
    // With an index {4, 7, 2}, vertex 1 uses element 7. The change then shows at every other
    // vertex whose index entry is 7, too.
    const unsigned int element = index ? index[n] : n;
    // An index entry may lie beyond the end of this array, so the element is compared with the
    // array's size before writing.
    if (array && element < share->cardinal())
        array[element] = *value;
}

// These four overloads let changeVertex() compile both of its branches for either type of point; a
// point that already has the wanted type passes through unchanged.
Zen3dPoint to3dPoint(const Zen3dPoint& point)
{
    return point;
}

Zen3dPoint to3dPoint(const Zen4dPoint& point)
{
    return point.to3dPoint();
}

Zen4dPoint to4dPoint(const Zen3dPoint& point)
{
    return point.to4dPoint();
}

Zen4dPoint to4dPoint(const Zen4dPoint& point)
{
    return point;
}

// Only the point decides about success: without a writable point nothing changes and the result is
// 0. A colour, normal, texture or edge that can't be written is skipped, and the result is still
// 1.
template<class Point>
unsigned long changeVertex(ZenPolygon& polygon, unsigned int n, const Point& point, const ZenRGB* color,
                           const Zen3dVector* normal, const ZenTextureUV* texture, const ZenEdge* edge)
{
    unsigned int element;
    // This overload of point() gives the number of the element that vertex n uses, with any index
    // already applied, and fails when there is no such vertex.
    if (!polygon.point(n, element) || polygon.vertexSharedPoints()->isReadOnly())
        return 0;
    // The polygon's own array decides how the point is stored, not the type of the argument, so a
    // 3D point may change a 4D polygon and the other way round.
    if (polygon.isRationalPoint())
        polygon.vertexPoints4d()[element] = to4dPoint(point);
    else
        polygon.vertexPoints()[element] = to3dPoint(point);
    change(n, color, polygon.vertexSharedColors(), &ZenShare::colorsToBeChanged, polygon.vertexColorsIndex());
    change(n, normal, polygon.vertexSharedNormals(), &ZenShare::normalsToBeChanged, polygon.vertexNormalsIndex());
    change(n, texture, polygon.vertexSharedTextures(), &ZenShare::texturesToBeChanged, polygon.vertexTexturesIndex());
    change(n, edge, polygon.vertexSharedEdges(), &ZenShare::edgesToBeChanged, polygon.vertexEdgesIndex());
    // The stored box would otherwise still enclose the old position.
    polygon.computeBBox();
    return 1;
}

// A polygon counts as one face with number 0, so the corner's number is also the vertex number
// that is returned. Errors give -1.
template<class Point>
long cornerOf(const ZenPolygon& polygon, Point& point, unsigned int face, unsigned int corner)
{
    if (face != 0) {
        ZenError("ZenPolygon::subFaceVertex : Argument outbounds [index].\n");
        return -1;
    }
    if (!polygon.point(corner, point)) {
        ZenError("ZenPolygon::subFaceVertex : Argument outbounds [nth].\n");
        return -1;
    }
    return corner;
}

} // namespace

// The box is computed from the vertex data just copied by the base class, which is complete before
// m_volume is set.
ZenPolygon::ZenPolygon(const ZenPolygon& other) : ZenVertexData(other), m_volume(ZenVertexData::bbox3d()) {}

const char* ZenPolygon::className() const
{
    return "Polygon";
}

ZenPolygon* ZenPolygon::copy() const
{
    return new ZenPolygon(*this);
}

Zen3dVolume ZenPolygon::bbox3d() const
{
    return m_volume;
}

// Without vertex data in the other polygon, this one loses its own. The box is copied along, since
// it must fit the vertices taken.
void ZenPolygon::takeVertices(const ZenPolygon& other)
{
    m_kind = other.m_kind ? other.m_kind->separate() : nullptr;
    m_volume = other.m_volume;
}

void ZenPolygon::computeBBox()
{
    m_volume = ZenVertexData::bbox3d();
}

unsigned long ZenPolygon::computeNormal(Zen3dVector& normal)
{
    return ZenVertexData::computeNormal(vertexCardinal(), vertexPoints(), vertexPoints4d(), vertexPointsIndex(),
                                        normal);
}

// Any face other than 0 has no vertices, so loops over the corners end at once.
unsigned int ZenPolygon::subFaceVertexCardinal(unsigned int face) const
{
    return face == 0 ? vertexCardinal() : 0;
}

long ZenPolygon::subFaceVertex(Zen3dPoint& point, unsigned int face, unsigned int corner) const
{
    return cornerOf(*this, point, face, corner);
}

long ZenPolygon::subFaceVertex(Zen4dPoint& point, unsigned int face, unsigned int corner) const
{
    return cornerOf(*this, point, face, corner);
}

unsigned long ZenPolygon::changePoint(unsigned int n, const Zen3dPoint& point, const ZenRGB* color,
                                      const Zen3dVector* normal, const ZenTextureUV* texture, const ZenEdge* edge)
{
    return changeVertex(*this, n, point, color, normal, texture, edge);
}

unsigned long ZenPolygon::changePoint(unsigned int n, const Zen4dPoint& point, const ZenRGB* color,
                                      const Zen3dVector* normal, const ZenTextureUV* texture, const ZenEdge* edge)
{
    return changeVertex(*this, n, point, color, normal, texture, edge);
}

unsigned long ZenPolygon::setNonIndexed(ZenShare* points, ZenShare* colors, ZenShare* normals, ZenShare* textures,
                                        ZenShare* edges)
{
    if (!points)
        return ZenError("ZenPolygon::setNonIndexed : Bad arguments.\n");
    if (!_ZenCheckShares("ZenPolygon::setNonIndexed ", points, colors, normals, textures, edges))
        return 0;
    createNonIndexedVertex(points, colors, normals, textures, edges);
    return 1;
}

unsigned long ZenPolygon::setIndexed(ZenShare* points, ZenShare* colors, ZenShare* normals, ZenShare* textures,
                                     ZenShare* edges)
{
    if (!_ZenCheckShares("ZenPolygon::setIndexed ", points, colors, normals, textures, edges))
        return 0;
    createIndexedVertex(points, colors, normals, textures, edges);
    return 1;
}

unsigned long ZenPolygon::setIndex(ZenShare* index)
{
    if (!isIndexed())
        return ZenError("ZenPolygon::setIndex : Not indexed.\n");
    if (!index || index->type() != ZenSharedIndex)
        return ZenError("ZenPolygon::setIndex : Bad index argument.\n");
    setVertexIndex(index);
    return 1;
}

// Takes edges before textures, unlike setIndexed(), which takes textures before edges. Exchanging
// them would compile, since both are pointers to unsigned int.
unsigned long ZenPolygon::setIndex(unsigned long readOnly, unsigned int count, const unsigned int* points,
                                   const unsigned int* colors, const unsigned int* normals, const unsigned int* edges,
                                   const unsigned int* textures)
{
    if (!isIndexed())
        return ZenError("ZenPolygon::setIndex : Not indexed.\n");
    const unsigned long taken = m_kind->setIndex(readOnly, count, {points, colors, normals, edges, textures});
    computeBBox();
    return taken;
}

// The values come vertex by vertex, while the index holds one block for each array. With points
// and colours and a count of 3, the arguments p0 c0 p1 c1 p2 c2 become p0 p1 p2 c0 c1 c2: c1 is
// argument 1 of vertex 1 and goes to 1 * 3 + 1 = 4. Callers must pass exactly dataNumber() values
// of type unsigned int for each vertex, since va_arg can't notice a missing one.
unsigned long ZenPolygon::setIndex(unsigned long readOnly, unsigned int count, ...)
{
    if (!isIndexed())
        return ZenError("ZenPolygon::setIndex : Non indexed face.\n");
    const unsigned int blocks = dataNumber();
    // Maps the place of an argument to its block. With points, textures and edges there are 3
    // blocks and the swap gives {0, 2, 1}: the texture goes to block 2 and the edge to block 1.
    unsigned int order[] = {0, 1, 2, 3, 4};
    if (vertexSharedTextures() && vertexSharedEdges()) // callers give textures first, but the index has edges first
        std::swap(order[blocks - 2], order[blocks - 1]);

    auto* const index = new unsigned int[blocks * count];
    va_list arguments;
    va_start(arguments, count);
    for (unsigned int vertex = 0; vertex < count; ++vertex)
        for (unsigned int argument = 0; argument < blocks; ++argument)
            index[order[argument] * count + vertex] = va_arg(arguments, unsigned int);
    va_end(arguments);
    // The share is created as owner of the array and deletes it with itself, so the array must
    // come from new[].
    return setIndex(new ZenShare(blocks * count, index, readOnly, 1));
}
