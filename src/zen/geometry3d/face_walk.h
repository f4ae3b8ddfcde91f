#pragma once

#include <zen/series.h>

#include <cstdint>
#include <vector>

// A mesh may have more rows and columns than there are vertices for.
inline bool ZenHasAllVertices(const ZenSeries& mesh)
{
    const std::uint64_t rows = mesh.rows(), columns = mesh.columns();
    return rows == 0 || columns == 0 || rows < mesh.vertexCardinal() / (columns + 1);
}

// One for each face; null where it has no area. None at all without vertices.
std::vector<Zen3dVector> ZenFaceNormals(const ZenSeries& series);

// Goes through the faces of a series. Asking the series for each corner would look for the strip of each anew.
//
//     for (ZenFaceWalk face(series); face; face.next())
class ZenFaceWalk {
public:
    explicit ZenFaceWalk(const ZenSeries& series, unsigned int face = 0);

    explicit operator bool() const { return m_left > 0; } // false behind the last face
    void next();
    long vertex(unsigned int corner) const; // its number, or -1 when the series has no such vertex

private:
    void findStrip();

    const ZenSeries& m_series;
    const unsigned int m_strips; // 0 when the faces are not in several strips
    unsigned int m_strip = 0;
    std::uint64_t m_first = 0; // vertex of this strip
    unsigned int m_face;       // counted from the first of this strip
    unsigned int m_left;       // faces, with this one
};
