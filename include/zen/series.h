#pragma once

#include <zen/polygon.h>

// How a series of vertices makes faces. Seen from its front, a mesh has its columns to the right and its rows upwards;
// elsewhere the first three vertices run counter-clockwise. The back is drawn only after the actor's
// setCull(ZenCullNone), and takes the light of its own side only in a two-sided ZenEnvironment.
enum ZenSeriesType : unsigned int {
    QuadMesh = 0,     // (rows + 1) x (columns + 1) vertices, row after row
    TriStrip = 1,     // each vertex after the second closes a triangle with the two before it
    RowsTriStrip = 2, // several such strips after each other
    TriFan = 3,       // triangles around the first vertex
    Faces = 4         // faces with an equal number of vertices
};

class ZenSeries : public ZenPolygon {
public:
    // `a` and `b` are the rows and columns of a mesh, the number of strips, or the vertices of each face.
    ZenSeries(ZenSeriesType type, unsigned int a, unsigned int b);
    ZenSeries(const ZenSeries& other);
    explicit ZenSeries(ZenIStream& in);

    const char* className() const override;
    void write(ZenOStream& out) const override;
    unsigned int subFaceVertexCardinal(unsigned int face) const override;
    long subFaceVertex(Zen3dPoint& point, unsigned int face, unsigned int corner) const override;
    long subFaceVertex(Zen4dPoint& point, unsigned int face, unsigned int corner) const override;
    ZenSeries* copy() const override;
    unsigned long pick2(const Zen2dPoint& point, const ZenScene* scene, const ZenActor* actor,
                        const Zen3dMatrix* toWorld, ZenCullingMode cull, ZenFaceStyle front,
                        ZenFaceStyle back) const override;
    virtual unsigned int vertexInTriangleStrip(unsigned int strip) const; // how many vertices the strip has

    // Compute normals for lighting: one for each face, or one for each vertex. The normal of a vertex is the mean of
    // the faces there that meet at no more than this angle, so that sharper edges stay sharp. Meshes, strips and fans
    // are smooth all over. While vertices have normals, those of faces have no effect.
    virtual void computeFacesNormals();
    virtual void computeVerticeNormals(const double creaseAngle);

    ZenSeriesType seriesType() const { return m_type; }
    unsigned int vertexPerFace() const;
    virtual unsigned int faceCardinal() const;
    unsigned int rows() const;
    unsigned int columns() const { return m_data2; }
    unsigned long isQuadrilateral() const { return vertexPerFace() == 4; }
    unsigned long isTriangle() const { return vertexPerFace() == 3; }

    ZenShare* normals() const { return m_normals; } // one for each face, or null
    void normals(ZenShare* normals);

protected:
    // A record may name more faces than there are vertices for.
    struct Unchecked {};
    ZenSeries(ZenIStream& in, Unchecked);
    void checkNormals(); // removes the normals unless there is one for each face

    ZenSeriesType m_type;
    unsigned int m_data1, m_data2; // rows and columns of a mesh, or else the vertices of a face and the strips

private:
    ZenUse<ZenShare> m_normals;
};

// Triangle strips of different lengths.
class ZenTriangleStripSet : public ZenSeries {
public:
    explicit ZenTriangleStripSet(ZenShare* lengths); // the number of vertices of each strip
    explicit ZenTriangleStripSet(ZenIStream& in);

    const char* className() const override;
    void write(ZenOStream& out) const override;
    ZenTriangleStripSet* copy() const override;
    unsigned int vertexInTriangleStrip(unsigned int strip) const override;
    unsigned int faceCardinal() const override;

private:
    ZenUse<ZenShare> m_lengths;
};
