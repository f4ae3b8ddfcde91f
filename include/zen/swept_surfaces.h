#pragma once

#include <zen/series.h>

#include <memory>

// Swept surfaces own their profiles and paths. Files hold only these and a few numbers: the normals of faces are
// computed anew after reading, other normals and changes are lost. There are no texture coordinates before
// computeVerticeTextures(), nor after reading: a texture with ZenTextureObjectLinear needs none.

// How the faces of a swept surface are laid out.
enum ZenRevolutionType : unsigned int {
    ZenRevolutionQuadMesh = 0,
    ZenRevolutionStrips = 1,
    ZenRevolutionTriangles = 2,
    ZenRevolutionQuads = 3
};
enum ZenExtrusionType : unsigned int {
    ZenExtrusionQuadMesh = 0,
    ZenExtrusionStrips = 1,
    ZenExtrusionTriangles = 2,
    ZenExtrusionQuads = 3
};

// A profile turned about the Y axis, as on a lathe. The winding says which side of the faces is the front. It is 1,
// except in some files.
class ZenRevolution : public ZenSeries {
public:
    ZenRevolution(ZenPolygon* profile, const double degrees, ZenRevolutionType type, unsigned int steps);
    ZenRevolution(const ZenRevolution& other);
    explicit ZenRevolution(ZenIStream& in);

    const char* className() const override;
    void write(ZenOStream& out) const override;
    ZenRevolution* copy() const override;
    virtual void revolve(ZenRevolutionType type, unsigned long winding); // can be called only once

private:
    float m_angle = 0;
    std::unique_ptr<ZenPolygon> m_profile;
    ZenRevolutionType m_revolution = ZenRevolutionStrips;
    unsigned long m_winding = 1;
    unsigned int m_steps = 2;
};

// A profile moved along a path. The profile's Z axis points along the path, and its sections meet in a mitre at each
// corner. The height is Z and the profile's Y axis level, unless the profile turns much less about the path with Y as
// the height: then its Y axis points up. Along a pipe, which has neither height, it turns only as far as the path. A
// wall that leads towards -X all along may hang down, as it could be a bridge: give its points in the opposite order.
// Extrusions have no ends.
class ZenExtrusion : public ZenSeries {
public:
    // Where the profile's Y axis is level, its X axis points down. Where Y points up, X points to the left.
    ZenExtrusion(ZenPolygon* profile, ZenPolygon* path, ZenExtrusionType type);
    ZenExtrusion(ZenPolygon* profile, const Zen3dPoint& from, const Zen3dPoint& to, ZenExtrusionType type);
    ZenExtrusion(const ZenExtrusion& other);
    explicit ZenExtrusion(ZenIStream& in);

    const char* className() const override;
    void write(ZenOStream& out) const override;
    ZenExtrusion* copy() const override;
    virtual void extrude(ZenExtrusionType type, unsigned long winding); // can be called only once

private:
    std::unique_ptr<ZenPolygon> m_profile, m_path;
    ZenExtrusionType m_extrusion = ZenExtrusionStrips;
    unsigned long m_winding = 1;
};
