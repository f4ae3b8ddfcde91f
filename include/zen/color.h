#pragma once

#include <zen/resource.h>

// Channels go from 0 to 1. The hue is in degrees in the HSV model and a fraction of a turn in the HLS model.
class ZenRGB {
public:
    constexpr ZenRGB() = default;
    constexpr ZenRGB(float red, float green, float blue) : red(red), green(green), blue(blue) {}
    friend constexpr bool operator==(const ZenRGB&, const ZenRGB&) = default;

    void setHSV(const float& hue, const float& saturation, const float& value);
    void setHLS(const float& hue, const float& lightness, const float& saturation);
    void getHSV(float& hue, float& saturation, float& value) const;
    void getHLS(float& hue, float& lightness, float& saturation) const;
    void print() const;

    float red = 0, green = 0, blue = 0;
};
static_assert(sizeof(ZenRGB) == 3 * sizeof(float)); // OpenGL reads arrays of them

void ZenRGBToHSV(float red, float green, float blue, float& hue, float& saturation, float& value);
void ZenHSVToRGB(float hue, float saturation, float value, float& red, float& green, float& blue);
void ZenRGBToHLS(float red, float green, float blue, float& hue, float& lightness, float& saturation);
void ZenHLSToRGB(float hue, float lightness, float saturation, float& red, float& green, float& blue);

// A colour of a director. Get colours from ZenDirector::color(), which returns the same object for equal colours. In a
// lit 3D scene a plain colour also glows by itself, so it looks too bright: use a material there.
class ZenColor : public ZenResource {
public:
    ZenColor(ZenDirector* director, const float& red, const float& green, const float& blue, unsigned long index);
    ~ZenColor() override;

    void* internal(const ZenCanvas* canvas) const override;
    unsigned long index(const ZenCanvas* canvas) const; // the pixel value
    unsigned long remove(const ZenCanvas* canvas);      // frees what this canvas realised; returns 0

    // A plain colour answers as a material with the director's default values.
    virtual unsigned long isMaterial() const;
    virtual ZenRGB ambient() const;
    virtual ZenRGB diffuse() const;
    virtual ZenRGB specular() const;
    virtual ZenRGB emissive() const;
    virtual float shininess() const;
    virtual float transparency() const; // 1 is opaque

    ZenRGB rgb() const { return {m_red, m_green, m_blue}; }
    float red() const { return m_red; }
    float green() const { return m_green; }
    float blue() const { return m_blue; }
    void getHSV(float& hue, float& saturation, float& value) const;
    void getHLS(float& hue, float& lightness, float& saturation) const;

private:
    float m_red, m_green, m_blue;
};

// A colour with the values that lighting needs. Red, green and blue are those of the diffuse colour.
class ZenMaterial : public ZenColor {
public:
    ZenMaterial(ZenDirector* director, const ZenRGB& ambient, const ZenRGB& diffuse, const ZenRGB& specular,
                const ZenRGB& emissive, float shininess, float transparency);

    unsigned long isMaterial() const override;
    ZenRGB ambient() const override;
    ZenRGB specular() const override;
    ZenRGB emissive() const override;
    float shininess() const override;
    float transparency() const override;

private:
    ZenRGB m_ambient, m_specular, m_emissive;
    float m_shininess, m_transparency;
};

// The colours of raised and sunken borders around a base colour.
void ZenComputeReliefColors(const ZenColor* base, ZenColor*& light, ZenColor*& dark, ZenColor*& sunken);
