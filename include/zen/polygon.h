#pragma once

#include <zen/attributes.h>
#include <zen/share.h>

#include <memory>

class ZenActor;
class ZenIStream;
class ZenOStream;
class ZenScene;
class _ZenVertexType_;

// Vertices in shared arrays: points, which may be rational, and if wanted colours, normals, texture coordinates and
// edge flags. Vertex i uses element i of each array. Indexed vertices have an index for each array, which names the
// element. Queries return 0 or null for arrays that are missing.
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

    // Set the arrays, without testing them. Indexed data has no vertices until there is an index.
    void createNonIndexedVertex(ZenShare* points, ZenShare* colors, ZenShare* normals, ZenShare* textures,
                                ZenShare* edges);
    void createIndexedVertex(ZenShare* points, ZenShare* colors, ZenShare* normals, ZenShare* textures,
                             ZenShare* edges);

    // An index share holds one block for each array that there is: points, colours, normals, edges, textures. Beware:
    // as arguments, textures come before edges here, and edges before textures in ZenPolygon::setIndex().
    void setVertexIndex(unsigned long readOnly, unsigned int count, const unsigned int* points,
                        const unsigned int* colors, const unsigned int* normals, const unsigned int* textures,
                        const unsigned int* edges);
    void setVertexIndex(ZenShare* index);
    void cleanIndex();

    unsigned int vertexCardinal() const;
    unsigned int vertexPointsCardinal() const; // the lengths of the arrays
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
    ZenShare* vertexSharedPoints() const; // points of either kind, like the next one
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

    // The point of vertex i, or the number of this point in the array. 0 when there is no such vertex.
    unsigned long point(const unsigned int i, Zen3dPoint& point) const;
    unsigned long point(const unsigned int i, Zen4dPoint& point) const;
    unsigned long point(const unsigned int i, unsigned int& element) const;

    // For plain arrays: one kind of points is null, and so is the index when vertices simply follow each other. A
    // normal has length 1, and points to the side from which the vertices run counter-clockwise. 0 when there is none.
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

    // The items of a record. An array that was written before on the same stream is only referred to.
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

    // Replaces the array of the same type, or adds this one. For indexed vertices, `elements` names the element that
    // each vertex uses.
    void replaceArray(ZenShare* share, const unsigned int* elements);

    std::unique_ptr<_ZenVertexType_> m_kind; // null until there are arrays
};

// A face whose corners are its vertices in order, counter-clockwise as seen from its front. The back is drawn only
// after the actor's setCull(ZenCullNone). Faces must be convex. The classes below this one hold many faces in one
// sequence of vertices; all have the same operations for faces and corners.
class ZenPolygon : public ZenVertexData {
public:
    ZenPolygon() = default;
    ZenPolygon(const ZenPolygon& other);
    explicit ZenPolygon(ZenIStream& in); // without vertices when the record is damaged

    const char* className() const override;
    Zen3dVolume bbox3d() const override; // computed by the last computeBBox()
    void computeBBox() override;
    virtual unsigned long computeNormal(Zen3dVector& normal);
    virtual void write(ZenOStream& out) const;
    virtual void computeVerticeTextures(const Zen3dVolume* volume); // flat on its two longest sides; null: bbox3d()
    virtual unsigned int subFaceVertexCardinal(unsigned int face) const;
    virtual long subFaceVertex(Zen3dPoint& point, unsigned int face, unsigned int corner) const; // its number, or -1
    virtual long subFaceVertex(Zen4dPoint& point, unsigned int face, unsigned int corner) const;
    virtual ZenPolygon* copy() const;

    // Whether the polygon, as the actor shows it, lies under a point of the scene's window. The place is then in the
    // director's pick3dRecord().
    unsigned long pick(const Zen2dPoint& point, const ZenScene* scene, const ZenActor* actor) const;
    virtual unsigned long pick2(const Zen2dPoint& point, const ZenScene* scene, const ZenActor* actor,
                                const Zen3dMatrix* toWorld, ZenCullingMode cull, ZenFaceStyle front,
                                ZenFaceStyle back) const;

    // Changes the point of vertex n in place, and everything else that is not null. 0 when the points are read-only.
    virtual unsigned long changePoint(unsigned int n, const Zen3dPoint& point, const ZenRGB* color,
                                      const Zen3dVector* normal, const ZenTextureUV* texture, const ZenEdge* edge);
    virtual unsigned long changePoint(unsigned int n, const Zen4dPoint& point, const ZenRGB* color,
                                      const Zen3dVector* normal, const ZenTextureUV* texture, const ZenEdge* edge);

    // Set the arrays, of which only the points are needed. When an array has the wrong type, nothing changes, and the
    // result is 0.
    unsigned long setNonIndexed(ZenShare* points, ZenShare* colors, ZenShare* normals, ZenShare* textures,
                                ZenShare* edges);
    unsigned long setIndexed(ZenShare* points, ZenShare* colors, ZenShare* normals, ZenShare* textures,
                             ZenShare* edges); // setIndex() must follow

    // No number may lie beyond its array: this is not checked.
    unsigned long setIndex(ZenShare* index);
    unsigned long setIndex(unsigned long readOnly, unsigned int count, const unsigned int* points,
                           const unsigned int* colors, const unsigned int* normals, const unsigned int* edges,
                           const unsigned int* textures);
    // The arguments are unsigned int: for each vertex the number of its point and, as far as there are such arrays, of
    // its colour, normal, texture coordinates and edge flag.
    unsigned long setIndex(unsigned long readOnly, unsigned int count, ...);

protected:
    void takeVertices(const ZenPolygon& other); // shares its read-only arrays, and copies the others

private:
    unsigned long read(ZenIStream& in);
    unsigned long readIndexShare(ZenIStream& in, unsigned int count, unsigned long readOnly);

    Zen3dVolume m_volume;
};
