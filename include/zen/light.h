#pragma once

#include <zen/color.h>
#include <zen/geometry3d.h>

class ZenScene;

// A light of a 3D scene, which owns it. All kinds have all operations: values that a kind does not use are fixed, and
// setting them does nothing. A fixed light moves with the viewer, others stay where they are in the scene. Changes are
// seen in the next redraw.
class ZenLight {
public:
    ZenLight(const ZenRGB& color, const float intensity) : m_intensity(intensity), m_color(color) {}
    virtual ~ZenLight() = default;

    virtual ZenRGB color() const { return m_color; }
    virtual float intensity() const { return m_intensity; } // without effect: the colour says how bright the light is
    virtual Zen3dPoint position() const { return {0, 0, 1}; }
    virtual Zen3dVector direction() const { return {0, 0, -1}; }
    virtual float concentration() const { return 0; } // of a spot; 0 spreads evenly
    virtual double cutOff() const { return 180; }     // half the angle of a spot's cone, in degrees; 180 is no spot
    virtual unsigned long fixed() const { return m_fixed; }

    virtual void color(const ZenRGB& color) { m_color = color; }
    virtual void intensity(const float& intensity) { m_intensity = intensity; }
    virtual void position(const Zen3dPoint&) {}
    virtual void direction(const Zen3dVector&) {}
    virtual void concentration(const float&) {}
    virtual void cutOff(const double&) {}
    virtual void fixed(unsigned long fixed) { m_fixed = fixed; }

    virtual const char* className() const { return "Light"; }
    virtual ZenLight* copy() const { return nullptr; } // the caller's; null for the base class

    // Makes it OpenGL's light of this number; 0 when OpenGL has no such light.
    virtual unsigned long render3d(const unsigned short& number, const ZenScene* scene);

private:
    float m_intensity;
    ZenRGB m_color;
    unsigned long m_fixed = 1;
};

class ZenPointLight : public ZenLight {
public:
    ZenPointLight(const ZenRGB& color, const float intensity, const Zen3dPoint& position) :
        ZenLight(color, intensity), m_position(position)
    {
    }

    Zen3dPoint position() const override { return m_position; }
    void position(const Zen3dPoint& position) override { m_position = position; }
    const char* className() const override { return "PointLight"; }
    ZenLight* copy() const override { return new ZenPointLight(*this); }
    unsigned long render3d(const unsigned short& number, const ZenScene* scene) override;

private:
    Zen3dPoint m_position;
};

// Light that comes from infinitely far away. The direction leads towards the light.
class ZenDirectionalLight : public ZenLight {
public:
    ZenDirectionalLight(const ZenRGB& color, const float intensity, const Zen3dVector& direction) :
        ZenLight(color, intensity), m_direction(direction)
    {
    }

    Zen3dVector direction() const override { return m_direction; }
    void direction(const Zen3dVector& direction) override { m_direction = direction; }
    const char* className() const override { return "DirectionalLight"; }
    ZenLight* copy() const override { return new ZenDirectionalLight(*this); }
    unsigned long render3d(const unsigned short& number, const ZenScene* scene) override;

private:
    Zen3dVector m_direction;
};

// Light in a cone. The direction is that in which the light shines.
class ZenSpotLight : public ZenLight {
public:
    ZenSpotLight(const ZenRGB& color, const float intensity, const Zen3dPoint& position, const Zen3dVector& direction,
                 const float concentration, const double cutOff) :
        ZenLight(color, intensity),
        m_position(position), m_direction(direction), m_concentration(concentration), m_cutOff(cutOff)
    {
    }

    Zen3dPoint position() const override { return m_position; }
    Zen3dVector direction() const override { return m_direction; }
    float concentration() const override { return m_concentration; }
    double cutOff() const override { return m_cutOff; }
    void position(const Zen3dPoint& position) override { m_position = position; }
    void direction(const Zen3dVector& direction) override { m_direction = direction; }
    void concentration(const float& concentration) override { m_concentration = concentration; }
    void cutOff(const double& degrees) override { m_cutOff = degrees; }
    const char* className() const override { return "SpotLight"; }
    ZenLight* copy() const override { return new ZenSpotLight(*this); }
    unsigned long render3d(const unsigned short& number, const ZenScene* scene) override;

private:
    Zen3dPoint m_position;
    Zen3dVector m_direction;
    float m_concentration;
    double m_cutOff;
};

// The light that reaches every surface of a scene, and how light fades with distance.
class ZenEnvironment : public ZenResource {
public:
    ZenEnvironment(ZenDirector* director, const ZenRGB& ambient, const float alpha, const float constant,
                   const float linear, const float quadratic, unsigned long localViewer, unsigned long twoSided);
    ~ZenEnvironment() override;

    void* internal(const ZenCanvas* canvas) const override;
    virtual unsigned long render3d(const ZenScene* scene); // sets OpenGL's light model; returns 1

    const ZenRGB& ambient() const { return m_ambient; }
    float alpha() const { return m_alpha; }
    float constantAttenuation() const { return m_constant; }
    float linearAttenuation() const { return m_linear; }
    float quadraticAttenuation() const { return m_quadratic; }
    unsigned long localViewer() const { return m_localViewer; }
    unsigned long twoSided() const { return m_twoSided; }

private:
    ZenRGB m_ambient;
    float m_alpha;
    float m_constant, m_linear, m_quadratic;
    unsigned long m_localViewer, m_twoSided;
};
