#pragma once

#include <zen/color.h>
#include <zen/geometry3d.h>

class ZenScene;

// A light of a 3D scene, which owns it. Every kind answers everything; what a kind does not hold has a fixed answer,
// and setting it does nothing. A fixed light moves with the viewer, another one stays where it is in the scene.
class ZenLight {
public:
    ZenLight(const ZenRGB& color, const float intensity);
    virtual ~ZenLight() = default;

    virtual ZenRGB color() const;
    virtual float intensity() const;
    virtual Zen3dPoint position() const;
    virtual Zen3dVector direction() const;
    virtual float concentration() const; // of a spot; 0 spreads evenly
    virtual double cutOff() const;       // half the angle of a spot's cone, in degrees; 180 is no spot
    virtual unsigned long fixed() const;

    virtual void color(const ZenRGB& color);
    virtual void intensity(const float& intensity);
    virtual void position(const Zen3dPoint& position);
    virtual void direction(const Zen3dVector& direction);
    virtual void concentration(const float& concentration);
    virtual void cutOff(const double& degrees);
    virtual void fixed(unsigned long fixed);

    virtual const char* className() const;
    virtual ZenLight* copy() const; // null for the base class

    // Makes it OpenGL's light of this number; 0 when OpenGL has no such light.
    virtual unsigned long render3d(const unsigned short& number, const ZenScene* scene);

private:
    float m_intensity;
    ZenRGB m_color;
    unsigned long m_fixed = 1;
};

class ZenPointLight : public ZenLight {
public:
    ZenPointLight(const ZenRGB& color, const float intensity, const Zen3dPoint& position);

    using ZenLight::position;
    Zen3dPoint position() const override;
    void position(const Zen3dPoint& position) override;
    const char* className() const override;
    ZenLight* copy() const override;
    unsigned long render3d(const unsigned short& number, const ZenScene* scene) override;

private:
    Zen3dPoint m_position;
};

// Comes from infinitely far away.
class ZenDirectionalLight : public ZenLight {
public:
    ZenDirectionalLight(const ZenRGB& color, const float intensity, const Zen3dVector& direction);

    using ZenLight::direction;
    Zen3dVector direction() const override;
    void direction(const Zen3dVector& direction) override;
    const char* className() const override;
    ZenLight* copy() const override;
    unsigned long render3d(const unsigned short& number, const ZenScene* scene) override;

private:
    Zen3dVector m_direction;
};

class ZenSpotLight : public ZenLight {
public:
    ZenSpotLight(const ZenRGB& color, const float intensity, const Zen3dPoint& position, const Zen3dVector& direction,
                 const float concentration, const double cutOff);

    Zen3dPoint position() const override;
    Zen3dVector direction() const override;
    float concentration() const override;
    double cutOff() const override;
    void position(const Zen3dPoint& position) override;
    void direction(const Zen3dVector& direction) override;
    void concentration(const float& concentration) override;
    void cutOff(const double& degrees) override;
    const char* className() const override;
    ZenLight* copy() const override;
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
    virtual unsigned long render3d(const ZenScene* scene); // sets OpenGL's light model; 1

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
