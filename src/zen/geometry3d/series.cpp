#include <zen/report.h>
#include <zen/series.h>

#include <cstdint>

namespace {

unsigned int facesOfStrip(unsigned int vertices)
{
    return vertices > 2 ? vertices - 2 : 0;
}

// Every other triangle of a strip would turn the other way round.
unsigned int cornerInStrip(unsigned int face, unsigned int corner)
{
    return face % 2 == 1 && corner > 0 ? 3 - corner : corner;
}

// The number that the corner of a face has among all vertices, or would have if there were as many.
std::uint64_t vertexAt(const ZenSeries& series, std::uint64_t face, unsigned int corner)
{
    switch (series.seriesType()) {
    case QuadMesh: {
        const std::uint64_t columns = series.columns();
        const std::uint64_t first = face + face / columns; // each row has one vertex more than faces
        const std::uint64_t corners[] = {first, first + 1, first + columns + 2, first + columns + 1};
        return corners[corner];
    }
    case TriStrip:
        return face + cornerInStrip(face, corner);
    case RowsTriStrip: {
        std::uint64_t first = 0;
        for (unsigned int strip = 0; strip < series.rows(); ++strip) {
            const unsigned int vertices = series.vertexInTriangleStrip(strip);
            if (face < facesOfStrip(vertices))
                break;
            face -= facesOfStrip(vertices);
            first += vertices;
        }
        return first + face + cornerInStrip(face, corner);
    }
    case TriFan:
        return corner == 0 ? 0 : face + corner;
    case Faces:
        break;
    }
    return face * series.vertexPerFace() + corner;
}

template<class Point>
long cornerOf(const ZenSeries& series, Point& point, unsigned int face, unsigned int corner)
{
    if (corner >= series.subFaceVertexCardinal(face))
        return -1;
    const std::uint64_t vertex = vertexAt(series, face, corner);
    if (vertex >= series.vertexCardinal())
        return -1;
    series.point(static_cast<unsigned int>(vertex), point);
    return static_cast<long>(vertex);
}

} // namespace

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
    case RowsTriStrip: {
        unsigned int faces = 0;
        for (unsigned int strip = 0; strip < rows(); ++strip)
            faces += facesOfStrip(vertexInTriangleStrip(strip));
        return faces;
    }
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
