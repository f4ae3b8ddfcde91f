/*
 * Gathers what is needed to lay an image onto a surface: where the texture coordinates come from,
 * how the image's colours mix with the surface, and how the image is moved, turned and scaled. The
 * constructor takes all of this at once and the public part has only getters, so another look
 * means another object. Drawing goes through internal(), which is const like the helper that takes
 * the display lists.
 */
#pragma once

#include <zen/color.h>
#include <zen/geometry3d.h>
#include <zen/image.h>

// As in OpenGL, object linear coordinates stick to a shape when it moves, eye linear ones stay
// fixed to the viewer, and a sphere map looks like a reflection.
enum ZenTextureGeneration {
    ZenTextureFromGeometry = 0,
    ZenTextureObjectLinear = 1,
    ZenTextureSphereMap = 2,
    ZenTextureEyeLinear = 3
};

// ZenTextureDecal shows the image in its own colours.
enum ZenTextureModel { ZenTextureModulate = 0, ZenTextureDecal = 1, ZenTextureBlend = 2 };

// How an image is laid onto surfaces. Like makeups, textures are shared. They never change: ask the director for the
// texture that differs.
class ZenTexture : public ZenResource {
public:
    ZenTexture(ZenTextureGeneration generation, ZenImage* image, ZenTextureModel model, const ZenRGB& blendColor,
               unsigned long repeatU, unsigned long repeatV, const float& quality, const Zen3dVector& directionU,
               const Zen3dVector& directionV, const float& translationU, const float& translationV,
               const double& rotation, const float& scaleU, const float& scaleV, const float& centerU,
               const float& centerV);
    ~ZenTexture() override;

    void* internal(const ZenCanvas* canvas) const override; // an OpenGL display list
    virtual const char* className() const;

    unsigned long isIdentity() const;
    // The result describes the matrix and does not report success: 0 is a normal answer for an
    // image that is moved, turned or scaled.
    unsigned long computeMatrix(Zen3dMatrix& matrix) const; // 1 when it is the identity

    ZenTextureGeneration generation() const { return m_generation; }
    ZenImage* image() const { return m_image; }
    ZenTextureModel model() const { return m_model; }
    const ZenRGB& blendColor() const { return m_blendColor; }
    unsigned long repeatU() const { return m_repeatU; }
    unsigned long repeatV() const { return m_repeatV; }
    float quality() const { return m_quality; } // 0 to 1
    const Zen3dVector& directionU() const { return m_directionU; }
    const Zen3dVector& directionV() const { return m_directionV; }
    float translationU() const { return m_translationU; }
    float translationV() const { return m_translationV; }
    double rotation() const { return m_rotation; } // degrees
    float scaleU() const { return m_scaleU; }
    float scaleV() const { return m_scaleV; }
    float centerU() const { return m_centerU; }
    float centerV() const { return m_centerV; }
    // A reference into the texture, so copy the matrix if it must outlive it.
    const Zen3dMatrix& matrix() const { return m_matrix; }

private:
    friend class ZenDirector;

    void createInternalTexture(unsigned int list, unsigned int imageList) const;

    ZenTextureGeneration m_generation;
    ZenUse<ZenImage> m_image;
    unsigned long m_repeatU, m_repeatV;
    ZenTextureModel m_model;
    ZenRGB m_blendColor;
    float m_quality;
    Zen3dVector m_directionU, m_directionV;
    float m_translationU, m_translationV;
    double m_rotation;
    float m_scaleU, m_scaleV;
    float m_centerU, m_centerV;
    // Declared last, hence initialised after the values above.
    Zen3dMatrix m_matrix;
};
