#pragma once

#include <zen/polygon.h>

#include <deque>
#include <optional>

// A polygon that may have a single colour and a single normal for the whole face.
class ZenFace : public ZenPolygon {
public:
    ZenFace() = default;
    ZenFace(const ZenFace& other) = default;
    explicit ZenFace(ZenIStream& in);

    void print() const override;
    const char* className() const override;
    unsigned long computeNormal(Zen3dVector& normal) override; // the one that was set; 0 when there is none
    void write(ZenOStream& out) const override;
    ZenFace* copy() const override;

    void computeNormal();            // from its vertices
    void color(const ZenRGB* color); // null takes it away
    void normal(const Zen3dVector* normal);
    const ZenRGB* color() const { return m_color ? &*m_color : nullptr; }
    const Zen3dVector* normal() const { return m_normal ? &*m_normal : nullptr; }

private:
    std::optional<Zen3dVector> m_normal;
    std::optional<ZenRGB> m_color;
};

// Faces in order, which belong to the set.
class ZenFaceSet {
public:
    explicit ZenFaceSet(unsigned int count, ...); // followed by this number of ZenFace*
    ZenFaceSet(const ZenFaceSet& other);
    explicit ZenFaceSet(ZenIStream& in);
    ZenFaceSet& operator=(const ZenFaceSet&) = delete;
    virtual ~ZenFaceSet();

    virtual void computeFacesNormals();
    virtual void computeVerticeNormals(const double creaseAngle); // for faces that share one array of points
    virtual void computeVerticeTextures(const Zen3dVolume* volume);
    virtual void write(ZenOStream& out) const;
    virtual const char* className() const;
    virtual void computeBBox(); // after a face has changed
    unsigned long pick(const Zen2dPoint& point, const ZenScene* scene, const ZenActor* actor) const;
    virtual unsigned long pick2(const Zen2dPoint& point, const ZenScene* scene, const ZenActor* actor,
                                const Zen3dMatrix* toWorld, ZenCullingMode cull, ZenFaceStyle front,
                                ZenFaceStyle back) const;

    void insert(ZenFace* face); // before the others
    void add(ZenFace* face);
    void print() const;

    const std::deque<std::unique_ptr<ZenFace>>& faces() const { return m_faces; }
    const Zen3dVolume& bbox3d() const { return m_volume; }

private:
    void include(const ZenFace& face); // in the volume
    unsigned long writeOptimizeIndex(ZenOStream& out) const;
    void writeData(ZenOStream& out, unsigned long optimized) const;

    std::deque<std::unique_ptr<ZenFace>> m_faces;
    Zen3dVolume m_volume;
};
