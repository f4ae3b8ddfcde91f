#pragma once

#include <zen/actor3d.h>
#include <zen/face_set.h>
#include <zen/series.h>

#include <initializer_list>
#include <memory>
#include <vector>

// An actor that shows one series, which it owns. All faces look alike, or each has a material or a colour. Where there
// are both, the materials count. Light falls on materials; colours are those of an unlit actor, see lightOn().
class Zen3dSeriesActor : public Zen3dActor {
public:
    ~Zen3dSeriesActor() override;

    void write(ZenOStream& out) const override;
    Zen3dVolume bbox3d(unsigned long inWorld) const override;
    unsigned long contains3d(const Zen2dPoint& point, const ZenScene* scene) const override;

    // These do not redraw. The array of materials comes from new[], has one material for each face, and then belongs to
    // the actor.
    void colors(ZenShare* colors);
    void materials(ZenColor** materials);
    ZenColor** materials() const { return m_materials.get(); }

protected:
    Zen3dSeriesActor(ZenDirector* director, ZenSeries* series, ZenMakeUp* makeUp);
    Zen3dSeriesActor(const Zen3dSeriesActor& other);
    explicit Zen3dSeriesActor(ZenIStream& in) : Zen3dActor(in) {} // derived classes read the rest

    void readFaces(ZenIStream& in, ZenSeries* series);
    void replace(ZenSeries* series, ZenShare* colors, ZenColor** materials);

    // For the series and its other parts, such as the ends of a cylinder. Null is skipped.
    void drawAll(const ZenScene* scene, const ZenMakeUp* makeUp, std::initializer_list<const ZenSeries*> parts) const;
    unsigned long containsAny(const Zen2dPoint& point, const ZenScene* scene,
                              std::initializer_list<const ZenSeries*> parts) const;

    std::unique_ptr<ZenSeries> m_series;
    ZenUse<ZenShare> m_colors;

private:
    const char* kind() const;
    void dropMaterials();

    std::unique_ptr<ZenColor*[]> m_materials; // null where a face looks like the one before it
    std::vector<ZenUse<ZenColor>> m_materialUses;
};

// Any series or parametric shape. With the user property "_ZenShowFaceNormal_" the actor also shows the normals of the
// faces.
class Zen3dShape : public ZenActorClass<Zen3dShape, Zen3dSeriesActor> {
public:
    Zen3dShape(ZenDirector* director, ZenSeries* series, ZenMakeUp* makeUp);
    Zen3dShape(const Zen3dShape& other);
    explicit Zen3dShape(ZenIStream& in);
    ~Zen3dShape() override;

    void draw3d(const ZenScene* scene) const override;
    void bboxToScene(Zen2dRegion& region, const Zen3dMatrix* matrix, unsigned long withHandles) const override;

    void series(ZenSeries* series, ZenShare* colors, ZenColor** materials);
    const ZenSeries* series() const { return m_series.get(); }
};

class Zen3dTriangleStripSet : public ZenActorClass<Zen3dTriangleStripSet, Zen3dSeriesActor> {
public:
    Zen3dTriangleStripSet(ZenDirector* director, ZenTriangleStripSet* strips, ZenMakeUp* makeUp);
    Zen3dTriangleStripSet(const Zen3dTriangleStripSet& other);
    explicit Zen3dTriangleStripSet(ZenIStream& in);
    ~Zen3dTriangleStripSet() override;

    void draw3d(const ZenScene* scene) const override;

    ZenTriangleStripSet* series() const { return static_cast<ZenTriangleStripSet*>(m_series.get()); }
};

class Zen3dActorFaceSet : public ZenActorClass<Zen3dActorFaceSet, Zen3dActor> {
public:
    Zen3dActorFaceSet(ZenDirector* director, ZenFaceSet* faces, ZenMakeUp* makeUp); // owns the faces
    Zen3dActorFaceSet(const Zen3dActorFaceSet& other);
    explicit Zen3dActorFaceSet(ZenIStream& in);
    ~Zen3dActorFaceSet() override;

    void write(ZenOStream& out) const override;
    void draw3d(const ZenScene* scene) const override;
    Zen3dVolume bbox3d(unsigned long inWorld) const override;
    unsigned long contains3d(const Zen2dPoint& point, const ZenScene* scene) const override;

    const ZenFaceSet* faces() const { return m_faces.get(); }

private:
    std::unique_ptr<ZenFaceSet> m_faces;
};

using zeninitZen3dShape = ZenClassRegistration<Zen3dShape>;
using zeninitZen3dTriangleStripSet = ZenClassRegistration<Zen3dTriangleStripSet>;
using zeninitZen3dActorFaceSet = ZenClassRegistration<Zen3dActorFaceSet>;
