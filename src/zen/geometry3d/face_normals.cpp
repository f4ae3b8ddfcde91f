/*
 * Computes normals for polygons, triangle strips, fans and quadrilateral meshes, and tests
 * polygons for convexity. The functions read corners through Vertices, which hides whether points
 * are 3D or 4D and indexed or not, and normalise() decides by one rule which faces have no area.
 * ZenFaceNormals() picks the function for the type of a series and collects one normal for each
 * face, which ZenSeries::computeFacesNormals() stores.
 */
#include "foundation/new_share.h"
#include "geometry3d/face_walk.h"

#include <zen/face_set.h>
#include <zen/report.h>

#include <algorithm>

namespace {

// Vertices in arrays, with or without an index.
struct Vertices {
    const Zen3dPoint* points;
    const Zen4dPoint* points4d; // used in place of `points` unless it is null
    const unsigned int* index;

    Zen3dPoint operator[](std::size_t vertex) const
    {
        const std::size_t element = index ? index[vertex] : vertex;
        return points4d ? points4d[element].to3dPoint() : points[element];
    }
    void skip(unsigned int count)
    {
        // The entries of an index count from the start of the point array, so only the index may
        // move. Moving the points as well would shift every corner.
        if (index)
            index += count;
        else if (points4d)
            points4d += count;
        else
            points += count;
    }
};

// Scales a normal to a length of 1. Before, its length grows with the area of the face. False when the area is nothing
// beside `squares`, those of the edges: a fixed limit would refuse the tiny faces of small models.
bool normalise(Zen3dVector& v, float squares)
{
    constexpr float none = 1e-7f;
    const float length = v.length();
    // Written as a negation so that a NaN length is refused too. A length of 0 also ends here,
    // before the division.
    if (!(length > none * squares))
        return false;
    v = v * (1 / length);
    return true;
}

// Sets the null vector when the face has no area.
bool setNormal(Zen3dVector& normal, const Zen3dVector& a, const Zen3dVector& b)
{
    Zen3dVector value = a.cross(b);
    const bool isFound = normalise(value, a.dot(a) + b.dot(b));
    normal = isFound ? value : Zen3dVector();
    return isFound;
}

Zen3dVector turnAt(const Vertices& vertices, unsigned int count, unsigned int vertex)
{
    const Zen3dPoint corner = vertices[vertex];
    // Adding count before subtracting 1 keeps the unsigned value from wrapping: with 4 vertices,
    // the one before vertex 0 is (0 + 4 - 1) % 4 = 3.
    return (corner - vertices[(vertex + count - 1) % count]).cross(vertices[(vertex + 1) % count] - corner);
}

} // namespace

unsigned long ZenVertexData::computeNormal(unsigned int count, const Zen3dPoint* points, const Zen4dPoint* points4d,
                                           const unsigned int* index, Zen3dVector& normal)
{
    if (count < 3)
        return 0;
    const Vertices vertices{points, points4d, index};
    normal = Zen3dVector();
    const Zen3dPoint first = vertices[0];
    Zen3dVector a; // relative to the first vertex, which is more exact for small faces far from the origin
    float squares = 0;
    // Sums over the edges, so concave polygons work too; i == count adds the edge back to vertex
    // 0. For the unit square (0,0,0), (1,0,0), (1,1,0), (0,1,0) only the third edge adds anything:
    // edge.x is 1 and a.y + b.y is 2, which gives (0, 0, 2), twice the area, before scaling.
    for (unsigned int i = 1; i <= count; ++i) {
        const Zen3dVector b = vertices[i < count ? i : 0] - first, edge = a - b;
        normal.x += edge.y * (a.z + b.z);
        normal.y += edge.z * (a.x + b.x);
        normal.z += edge.x * (a.y + b.y);
        squares += edge.dot(edge);
        a = b;
    }
    return normalise(normal, squares);
}

// Triangle i ends at vertex i + 2, so count vertices make count - 2 triangles. One without an area
// gets the null vector and turns the result to 0, but the others are still computed.
unsigned long ZenVertexData::computeTriangleNormals(unsigned int count, const Zen3dPoint* points,
                                                    const Zen4dPoint* points4d, const unsigned int* index,
                                                    unsigned int capacity, Zen3dVector* normals, unsigned long fan)
{
    if (count < 3)
        return 0;
    const Vertices vertices{points, points4d, index};
    unsigned long result = 1;
    Zen3dPoint first = vertices[0], second = vertices[1];
    for (unsigned int i = 0; i < count - 2; ++i) {
        if (i == capacity) {
            ZenError("ZenVertexData::computeTriangleStripNormals :");
            ZenError(" Bad number of normals.\n");
            break;
        }
        const Zen3dPoint third = vertices[i + 2];
        const bool isTurned = !fan && i % 2 == 1; // every other triangle of a strip has the opposite winding
        const Zen3dVector a = second - first, b = third - first;
        // In the strip 0, 1, 2, 3 the second triangle has the corners 1, 2, 3. Swapping the
        // factors gives the normal of 1, 3, 2, which has the same winding as 0, 1, 2.
        if (!setNormal(normals[i], isTurned ? b : a, isTurned ? a : b))
            result = 0;
        if (!fan)
            first = second;
        second = third;
    }
    return result;
}

unsigned long ZenVertexData::computeQuadrilateralMeshNormals(unsigned int columns, unsigned int rows,
                                                             const Zen3dPoint* points, const Zen4dPoint* points4d,
                                                             const unsigned int* index, unsigned int capacity,
                                                             Zen3dVector* normals)
{
    if (columns == 0 || rows == 0)
        return 0;
    const Vertices vertices{points, points4d, index};
    unsigned long result = 1;
    unsigned int face = 0;
    for (unsigned int row = 0; row < rows; ++row)
        for (unsigned int column = 0; column < columns; ++column, ++face) {
            if (face == capacity) {
                ZenError("ZenVertexData::computeQuadrilateralMeshNormals :");
                ZenError(" Bad number of normals.\n");
                return result;
            }
            // A row of faces lies between two rows of columns + 1 vertices. With 3 columns, the
            // face in row 1, column 2 has here = 1 * 4 + 2 = 6 and above = 10, so its corners are
            // 6, 7, 11 and 10. Crossing the diagonals lets all four corners count even if the face
            // is not flat.
            const std::size_t here = std::size_t(row) * (std::size_t(columns) + 1) + column, above = here + columns + 1;
            const Zen3dVector rising = vertices[above + 1] - vertices[here],
                              falling = vertices[above] - vertices[here + 1];
            if (!setNormal(normals[face], rising, falling))
                result = 0;
        }
    return result;
}

unsigned long ZenVertexData::isConvex(unsigned int count, const Zen3dPoint* points, const Zen4dPoint* points4d,
                                      const unsigned int* index)
{
    // Here the 3D points win when both arrays are given, while Vertices by itself prefers the 4D
    // ones.
    const Vertices vertices{points, points ? nullptr : points4d, index};
    Zen3dVector reference; // the turn at the first corner that does not lie on a straight line
    // Up to 3 vertices always pass. Corners on a straight line have a null turn, which neither
    // becomes the reference nor contradicts it.
    for (unsigned int i = 1; count > 3 && i <= count; ++i) {
        const Zen3dVector turn = turnAt(vertices, count, i % count);
        if (reference == Zen3dVector())
            reference = turn;
        else if (turn.dot(reference) < 0)
            return 0;
    }
    return 1;
}

std::vector<Zen3dVector> ZenFaceNormals(const ZenSeries& series)
{
    const unsigned int faces = series.faceCardinal(), vertices = series.vertexCardinal(), size = series.vertexPerFace();
    if (vertices == 0)
        return {};
    std::vector<Zen3dVector> all(faces);
    Zen3dVector* const normals = all.data();
    Vertices next{series.vertexPoints(), series.vertexPoints4d(), series.vertexPointsIndex()};
    switch (series.seriesType()) {
    case QuadMesh:
        ZenVertexData::computeQuadrilateralMeshNormals(series.columns(), series.rows(), next.points, next.points4d,
                                                       next.index, faces, normals);
        break;
    case TriStrip:
    case TriFan:
        ZenVertexData::computeTriangleNormals(vertices, next.points, next.points4d, next.index, faces, normals,
                                              series.seriesType() == TriFan);
        break;
    case RowsTriStrip: {
        unsigned int left = vertices, face = 0; // the lengths of the strips may add up to more than there are
        for (unsigned int strip = 0; strip < series.rows() && left > 0; ++strip) {
            const unsigned int length = std::min(series.vertexInTriangleStrip(strip), left);
            ZenVertexData::computeTriangleNormals(length, next.points, next.points4d, next.index, faces - face,
                                                  normals + face, 0);
            next.skip(length);
            left -= length;
            // A strip of n vertices has n - 2 faces: after a strip of 5, the next one starts at
            // face 3. max() keeps lengths below 2 from wrapping around, and min() does the same
            // for faces - face.
            face = std::min(face + std::max(length, 2u) - 2, faces);
        }
        break;
    }
    case Faces:
        for (unsigned int face = 0; face < faces; ++face) {
            ZenVertexData::computeNormal(size, next.points, next.points4d, next.index, normals[face]);
            next.skip(size);
        }
        break;
    }
    return all;
}

void ZenSeries::computeFacesNormals()
{
    if (faceCardinal() == 0 || vertexCardinal() == 0)
        return;
    // The mesh function reads (rows + 1) * (columns + 1) vertices without knowing how many there
    // are, so this is settled first: 3 rows of 4 columns need 20.
    if (m_type == QuadMesh && !ZenHasAllVertices(*this)) {
        ZenError("ZenSeries::computeFacesNormals : %u vertices are too few for %u x %u faces.\n", vertexCardinal(),
                 rows(), columns());
        return;
    }
    normals(ZenNewShare(ZenFaceNormals(*this), 1));
}

void ZenFaceSet::computeFacesNormals()
{
    for (const auto& face : m_faces)
        face->computeNormal();
}
