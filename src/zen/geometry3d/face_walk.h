#pragma once

#include <zen/series.h>

#include <cstdint>
#include <vector>

// False for a mesh, perhaps from a file, with more rows and columns than its vertices are enough for.
inline bool ZenHasAllVertices(const ZenSeries& mesh)
{
    const std::uint64_t rows = mesh.rows(), columns = mesh.columns();
    return rows == 0 || columns == 0 || rows < mesh.vertexCardinal() / (columns + 1);
}

// One normal for each face, the null vector for a face without an area. Empty for a series without vertices.
std::vector<Zen3dVector> ZenFaceNormals(const ZenSeries& series);

// Goes through the faces of a series. ZenSeries::subFaceVertex() would search the strip again for each corner.
//
//     for (ZenFaceWalk face(series); face; face.next())
class ZenFaceWalk {
public:
    explicit ZenFaceWalk(const ZenSeries& series, unsigned int face = 0);

    explicit operator bool() const { return m_left > 0; } // false behind the last face
    void next();
    long vertex(unsigned int corner) const; // the number of a vertex, or -1 when the series has no such vertex

private:
    void findStrip();

    const ZenSeries& m_series;
    const unsigned int m_strips; // 0 when the faces are not in several strips
    unsigned int m_strip = 0;
    std::uint64_t m_first = 0; // the first vertex of this strip
    unsigned int m_face;       // the present face, counted from the beginning of this strip
    unsigned int m_left;       // the number of faces from the present one to the end of the series
};
