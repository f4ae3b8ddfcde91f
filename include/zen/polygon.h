#pragma once

#include <zen/attributes.h>
#include <zen/share.h>

#include <memory>

class ZenActor;
class ZenIStream;
class ZenOStream;
class ZenScene;
class _ZenVertexType_;

// Vertices over shared arrays: points, which may be rational, and with them colours, normals, texture coordinates and
// edge flags. Vertex i uses element i of each array or, when it is indexed, the element that the index of that array
// names. Queries answer 0 or null for what the vertices do not have.
class ZenVertexData {
public:
    ZenVertexData();
    ZenVertexData(const ZenVertexData& other); // over the same arrays
    ZenVertexData& operator=(const ZenVertexData&) = delete;
    virtual ~ZenVertexData();

    virtual void print() const;
    virtual const char* className() const;
    virtual Zen3dVolume bbox3d() const;
    virtual void computeBBox(); // after each change of arrays or index

    // Which arrays there are; the shares are not tested. Indexed data has no vertices until it gets an index.
    void createNonIndexedVertex(ZenShare* points, ZenShare* colors, ZenShare* normals, ZenShare* textures,
                                ZenShare* edges);
    void createIndexedVertex(ZenShare* points, ZenShare* colors, ZenShare* normals, ZenShare* textures,
                             ZenShare* edges);

    // An index share holds one block for each array that there is: points, colours, normals, edges, textures. Beware:
    // separate blocks come with textures before edges here, and the other way round in ZenPolygon::setIndex().
    void setVertexIndex(unsigned long readOnly, unsigned int count, const unsigned int* points,
                        const unsigned int* colors, const unsigned int* normals, const unsigned int* textures,
                        const unsigned int* edges);
    void setVertexIndex(ZenShare* index);
    void cleanIndex();

    unsigned int vertexCardinal() const;
    unsigned int vertexPointsCardinal() const; // how long the arrays are
    unsigned int vertexColorsCardinal() const;
    unsigned int vertexNormalsCardinal() const;
    unsigned int vertexEdgesCardinal() const;
    unsigned int vertexTexturesCardinal() const;
    Zen3dPoint* vertexPoints() const;
    Zen4dPoint* vertexPoints4d() const; // one of the two is null
    ZenRGB* vertexColors() const;
    Zen3dVector* vertexNormals() const;
    ZenEdge* vertexEdges() const;
    ZenTextureUV* vertexTextures() const;
    ZenShare* vertexSharedPoints() const; // of either kind, like the next one
    ZenShare* vertexSharedPoints4d() const;
    ZenShare* vertexSharedColors() const;
    ZenShare* vertexSharedNormals() const;
    ZenShare* vertexSharedEdges() const;
    ZenShare* vertexSharedTextures() const;
    ZenShare* vertexSharedIndex() const;
    unsigned int* vertexIndex() const;
    unsigned int* vertexPointsIndex() const;
    unsigned int* vertexColorsIndex() const;
    unsigned int* vertexNormalsIndex() const;
    unsigned int* vertexEdgesIndex() const;
    unsigned int* vertexTexturesIndex() const;
    unsigned long isIndexed() const;
    unsigned long isRationalPoint() const;
    unsigned int dataNumber() const; // of arrays, points included
    unsigned long checkValidity() const;

    // Of vertex i: its point, or the place of it in the array. 0 when there is no such vertex.
    unsigned long point(const unsigned int i, Zen3dPoint& point) const;
    unsigned long point(const unsigned int i, Zen4dPoint& point) const;
    unsigned long point(const unsigned int i, unsigned int& element) const;

    // Of plain arrays, of which one kind of points is null, as is the index of vertices that follow each other. A
    // normal has length 1 and points to where the vertices run counter-clockwise. 0 when there is none.
    static unsigned long computeNormal(unsigned int count, const Zen3dPoint* points, const Zen4dPoint* points4d,
                                       const unsigned int* index, Zen3dVector& normal);
    static unsigned long computeTriangleNormals(unsigned int count, const Zen3dPoint* points,
                                                const Zen4dPoint* points4d, const unsigned int* index,
                                                unsigned int capacity, Zen3dVector* normals, unsigned long fan);
    static unsigned long computeQuadrilateralMeshNormals(unsigned int columns, unsigned int rows,
                                                         const Zen3dPoint* points, const Zen4dPoint* points4d,
                                                         const unsigned int* index, unsigned int capacity,
                                                         Zen3dVector* normals);
    static unsigned long isConvex(unsigned int count, const Zen3dPoint* points, const Zen4dPoint* points4d,
                                  const unsigned int* index);

    // The items of a record. What was written before on the same stream is only referred to.
    void writePoints(ZenOStream& out) const;
    void writePoints4d(ZenOStream& out) const;
    void writeColors(ZenOStream& out) const;
    void writeNormals(ZenOStream& out) const;
    void writeTextures(ZenOStream& out) const;
    void writeEdges(ZenOStream& out) const;
    void writeIndex(ZenOStream& out, const unsigned int* block, const char* name) const;
    void writeNonIndexed(ZenOStream& out, unsigned long reference) const;
    void writeIndexed(ZenOStream& out, unsigned long reference) const;
    static ZenShare* readPoints(ZenIStream& in, unsigned int count, unsigned long readOnly);
    static ZenShare* readPoints4d(ZenIStream& in, unsigned int count, unsigned long readOnly);
    static ZenShare* readColors(ZenIStream& in, unsigned int count, unsigned long readOnly);
    static ZenShare* readNormals(ZenIStream& in, unsigned int count, unsigned long readOnly);
    static ZenShare* readTextures(ZenIStream& in, unsigned int count, unsigned long readOnly);
    static ZenShare* readEdges(ZenIStream& in, unsigned int count, unsigned long readOnly);
    unsigned long readIndex(ZenIStream& in, unsigned int count, unsigned int* into) const;

protected:
    friend class ZenFaceSet; // gives all its faces one array

    std::unique_ptr<_ZenVertexType_> copyVertex() const;

    // Puts an array in the place of the one of its type, or adds it. The elements are those that indexed vertices use
    // of it, one for each vertex.
    void replaceArray(ZenShare* share, const unsigned int* elements);

    std::unique_ptr<_ZenVertexType_> m_kind; // null until there are arrays
};

// A face whose corners are its vertices in order. The classes below it hold many faces in one sequence of vertices;
// all answer the same questions about faces and corners.
class ZenPolygon : public ZenVertexData {
public:
    ZenPolygon() = default;
    ZenPolygon(const ZenPolygon& other);
    explicit ZenPolygon(ZenIStream& in); // without vertices when the record is damaged

    const char* className() const override;
    Zen3dVolume bbox3d() const override; // as it was when computeBBox() last ran
    void computeBBox() override;
    virtual unsigned long computeNormal(Zen3dVector& normal);
    virtual void write(ZenOStream& out) const;
    virtual void computeVerticeTextures(const Zen3dVolume* volume); // laid flat on the two longest sides; null: its own
    virtual unsigned int subFaceVertexCardinal(unsigned int face) const;
    virtual long subFaceVertex(Zen3dPoint& point, unsigned int face, unsigned int corner) const; // its number, or -1
    virtual long subFaceVertex(Zen4dPoint& point, unsigned int face, unsigned int corner) const;
    virtual ZenPolygon* copy() const;

    // Whether it lies under a point of the scene's window, as the actor shows it; the director then knows where.
    unsigned long pick(const Zen2dPoint& point, const ZenScene* scene, const ZenActor* actor) const;
    virtual unsigned long pick2(const Zen2dPoint& point, const ZenScene* scene, const ZenActor* actor,
                                const Zen3dMatrix* toWorld, ZenCullingMode cull, ZenFaceStyle front,
                                ZenFaceStyle back) const;

    // Changes vertex n in place, and what else is given of it. 0 when the points may not be changed.
    virtual unsigned long changePoint(unsigned int n, const Zen3dPoint& point, const ZenRGB* color,
                                      const Zen3dVector* normal, const ZenTextureUV* texture, const ZenEdge* edge);
    virtual unsigned long changePoint(unsigned int n, const Zen4dPoint& point, const ZenRGB* color,
                                      const Zen3dVector* normal, const ZenTextureUV* texture, const ZenEdge* edge);

    // The arrays, tested; only the points must be there. 0 when one is of the wrong type, and nothing changes.
    unsigned long setNonIndexed(ZenShare* points, ZenShare* colors, ZenShare* normals, ZenShare* textures,
                                ZenShare* edges);
    unsigned long setIndexed(ZenShare* points, ZenShare* colors, ZenShare* normals, ZenShare* textures,
                             ZenShare* edges); // setIndex() must follow

    unsigned long setIndex(ZenShare* index);
    unsigned long setIndex(unsigned long readOnly, unsigned int count, const unsigned int* points,
                           const unsigned int* colors, const unsigned int* normals, const unsigned int* edges,
                           const unsigned int* textures);
    // For each vertex the unsigned int of its point and, as far as there are such arrays, of its colour, normal,
    // texture coordinates and edge flag.
    unsigned long setIndex(unsigned long readOnly, unsigned int count, ...);

protected:
    void takeVertices(const ZenPolygon& other); // both then share its arrays, but for those that may be written

private:
    unsigned long read(ZenIStream& in);
    unsigned long readIndexShare(ZenIStream& in, unsigned int count, unsigned long readOnly);

    Zen3dVolume m_volume;
};
