/*
 * Divides the vertices of one polygon into many faces: a mesh of quads, strips or fans of
 * triangles, or separate faces with equal numbers of corners. No list of faces exists; ZenFaceWalk
 * computes the vertex number for a corner from the face number and the type of series. The face
 * count and the walk must follow the same rules, since the walk trusts the count for its end.
 * Strips of different lengths get both their lengths and their face count from
 * ZenTriangleStripSet.
 */
#include "geometry3d/face_walk.h"

#include <zen/report.h>

#include <algorithm>

namespace {

// Each vertex of a strip or fan makes a face, except the first two.
unsigned int facesOfStrip(unsigned int vertices, std::uint64_t first = 2)
{
    // The comparison keeps the unsigned difference from wrapping: one vertex gives 0 faces, not
    // billions. The second number has 64 bits because twice the number of strips may not fit into
    // 32.
    return vertices > first ? static_cast<unsigned int>(vertices - first) : 0;
}

// Leaves the point untouched when the result is -1. Each call starts a new walk, which for strips
// goes through all earlier ones; next() avoids this when many faces are wanted in turn.
template<class Point>
long cornerOf(const ZenSeries& series, Point& point, unsigned int face, unsigned int corner)
{
    const ZenFaceWalk walk(series, face);
    const long vertex = walk ? walk.vertex(corner) : -1;
    if (vertex >= 0)
        series.point(static_cast<unsigned int>(vertex), point);
    return vertex;
}

} // namespace

ZenFaceWalk::ZenFaceWalk(const ZenSeries& series, unsigned int face) :
    m_series(series), m_strips(series.seriesType() == RowsTriStrip ? series.rows() : 0), m_face(face)
{
    // m_left counts this face and all after it, so a face number that is too high gives 0. For
    // types other than RowsTriStrip there are no strips to search, and m_face stays the number
    // within the whole series.
    const unsigned int faces = series.faceCardinal();
    m_left = face < faces ? faces - face : 0;
    findStrip();
}

// May be called only while faces are left, as the count is lowered without a test.
void ZenFaceWalk::next()
{
    ++m_face;
    --m_left;
    findStrip();
}

// Turns m_face into the number within its strip. With strips of 5 and 4 vertices, face 3 is past
// the 3 faces of the first strip: m_face becomes 0 and m_first 5, the first vertex of the second
// strip. A strip with fewer than three vertices has no face, but its vertices still count for
// m_first. The search goes on from the current strip, so next() never starts over.
void ZenFaceWalk::findStrip()
{
    for (; m_left > 0 && m_strip < m_strips; ++m_strip) {
        const unsigned int vertices = m_series.vertexInTriangleStrip(m_strip);
        if (m_face < facesOfStrip(vertices))
            return;
        m_face -= facesOfStrip(vertices);
        m_first += vertices;
    }
}

long ZenFaceWalk::vertex(unsigned int corner) const
{
    const unsigned int corners = m_series.vertexPerFace();
    if (corner >= corners)
        return -1;
    std::uint64_t vertex = m_first + m_face; // too high when the series promises more faces than it has vertices for
    switch (m_series.seriesType()) {
    case QuadMesh: {
        const std::uint64_t columns = m_series.columns();
        // The corners go around the quad. With 3 columns a row has 4 vertices; face 4 starts at
        // vertex 4 + 4 / 3 = 5 and has the corners 5, 6, 10 and 9.
        const std::uint64_t offsets[] = {0, 1, columns + 2, columns + 1};
        vertex += m_face / m_series.columns() + offsets[corner]; // each row has one vertex more than faces
        break;
    }
    case TriStrip:
    case RowsTriStrip: // without the exchange of two corners, every other triangle would have the opposite winding
        // Face 1 of a strip has the vertices 1, 3 and 2. Since m_face counts within the strip,
        // each strip begins with an even face again.
        vertex += m_face % 2 == 1 && corner > 0 ? 3 - corner : corner;
        break;
    case TriFan:
        // All triangles of a fan share vertex 0: face 2 has the vertices 0, 3 and 4.
        vertex = corner == 0 ? 0 : vertex + corner;
        break;
    case Faces:
        // Replaces the start value, since these faces share no vertices: with 4 corners each, face
        // 2 has the vertices 8 to 11.
        vertex = std::uint64_t(m_face) * corners + corner;
        break;
    }
    return vertex < m_series.vertexCardinal() ? static_cast<long>(vertex) : -1;
}

// The first number means rows for a mesh, corners for separate faces and the number of strips for
// RowsTriStrip. All triangle types keep 3 in m_data1, which vertexPerFace() returns.
ZenSeries::ZenSeries(ZenSeriesType type, unsigned int a, unsigned int b) :
    m_type(type), m_data1(type == QuadMesh || type == Faces ? a : 3), m_data2(type == QuadMesh       ? b
                                                                              : type == RowsTriStrip ? a
                                                                                                     : 0)
{
}

ZenSeries::ZenSeries(const ZenSeries& other) = default;

const char* ZenSeries::className() const
{
    return "Series";
}

ZenSeries* ZenSeries::copy() const
{
    return new ZenSeries(*this);
}

void ZenSeries::normals(ZenShare* normals)
{
    m_normals = normals;
}

unsigned int ZenSeries::vertexPerFace() const
{
    return m_type == QuadMesh ? 4 : m_data1;
}

unsigned int ZenSeries::rows() const
{
    return m_type == QuadMesh ? m_data1 : m_type == RowsTriStrip ? m_data2 : 0;
}

unsigned int ZenSeries::faceCardinal() const
{
    switch (m_type) {
    case QuadMesh:
        return m_data1 * m_data2;
    case TriStrip:
    case TriFan:
        return facesOfStrip(vertexCardinal());
    case RowsTriStrip:
        // Each strip has two vertices more than faces: 12 vertices in 3 strips make 12 - 6 = 6
        // faces.
        return m_data2 > 0 ? facesOfStrip(vertexCardinal(), std::uint64_t(2) * m_data2) : 0;
    case Faces:
        break;
    }
    return m_data1 > 0 ? vertexCardinal() / m_data1 : 0;
}

unsigned int ZenSeries::subFaceVertexCardinal(unsigned int face) const
{
    return face < faceCardinal() ? vertexPerFace() : 0;
}

long ZenSeries::subFaceVertex(Zen3dPoint& point, unsigned int face, unsigned int corner) const
{
    return cornerOf(*this, point, face, corner);
}

long ZenSeries::subFaceVertex(Zen4dPoint& point, unsigned int face, unsigned int corner) const
{
    return cornerOf(*this, point, face, corner);
}

unsigned int ZenSeries::vertexInTriangleStrip(unsigned int strip) const
{
    const unsigned int strips = m_type == TriStrip ? 1 : rows();
    // Also catches a series without strips, so the division below never has a zero divisor.
    if (strip >= strips)
        return static_cast<unsigned int>(ZenError("ZenSeries::vertexInTriangleStrip : Argument outbounds %d-%d.\n",
                                                  static_cast<int>(strip), static_cast<int>(strips)));
    return m_type == QuadMesh ? 0 : vertexCardinal() / strips;
}

ZenTriangleStripSet::ZenTriangleStripSet(ZenShare* lengths) :
    ZenSeries(RowsTriStrip, lengths ? lengths->cardinal() : 0, 0), m_lengths(lengths)
{
}

const char* ZenTriangleStripSet::className() const
{
    return "TriangleStripSet";
}

ZenTriangleStripSet* ZenTriangleStripSet::copy() const
{
    return new ZenTriangleStripSet(*this);
}

unsigned int ZenTriangleStripSet::vertexInTriangleStrip(unsigned int strip) const
{
    if (strip >= rows())
        return static_cast<unsigned int>(
            ZenError("ZenTriangleStripSet::vertexInTriangleStrip: Argument outbounds %d-%d.\n", static_cast<int>(strip),
                     static_cast<int>(rows())));
    const unsigned int* const lengths = m_lengths ? m_lengths->index() : nullptr;
    if (!lengths)
        return 0;
    if (strip >= m_lengths->cardinal())
        return static_cast<unsigned int>(
            ZenError("ZenTriangleStripSet::vertexInTriangleStrip: Bad definition of ZenTriangleStripSet.\n"));
    return lengths[strip];
}

// Takes off what each strip loses. Strips of 5, 1 and 4 vertices lose 2 + 1 + 2 = 5 of 10
// vertices, which leaves 3 + 0 + 2 = 5 faces.
unsigned int ZenTriangleStripSet::faceCardinal() const
{
    std::uint64_t first = 0;
    for (unsigned int strip = 0; strip < rows(); ++strip)
        first += std::min(vertexInTriangleStrip(strip), 2U); // a strip may have fewer than two vertices
    return rows() > 0 ? facesOfStrip(vertexCardinal(), first) : 0;
}
