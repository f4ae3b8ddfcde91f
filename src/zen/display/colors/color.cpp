/*
 * Holds a colour as three channels from 0 to 1 and registers it with its director under a name
 * made from them. The constructor registers the colour; the destructor first removes what was made
 * for canvases and then leaves the director. A plain colour takes its other light properties from
 * the director's defaults or from constants, while a material brings its own and uses the channels
 * of the base class as its diffuse light.
 */
#include "display/colors/channels.h"

#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/director.h>

#include <cstdio>

// Each channel becomes four digits, so 0.5 gives 7FFF. Channels that differ by less than one of
// the 65535 steps can get the same name.
std::string ZenChannelName(float red, float green, float blue)
{
    char name[sizeof "#FFFF7FFF0000"];
    std::snprintf(name, sizeof name, "#%04X%04X%04X", ZenChannelBits(red), ZenChannelBits(green), ZenChannelBits(blue));
    return name;
}

ZenColor::ZenColor(ZenDirector* director, const float& red, const float& green, const float& blue, unsigned long) :
    ZenResource(director, ZenChannelName(red, green, blue).c_str()), m_red(ZenLimitChannel(red)),
    m_green(ZenLimitChannel(green)), m_blue(ZenLimitChannel(blue))
{
    // For a material this runs before its own part is constructed. Virtual calls made from here
    // get the answers of ZenColor, such as 0 from isMaterial().
    director->addColor(this, 0);
}

ZenColor::~ZenColor()
{
    // Asks for the first one again each time, because remove() changes the list.
    while (const Realisation* made = firstRealisation())
        remove(made->canvas);
    director()->remove(this);
}

void* ZenColor::internal(const ZenCanvas* canvas) const
{
    return handle(canvas, [this](ZenCanvas* maker) { maker->make2dColor(const_cast<ZenColor*>(this), 0); });
}

unsigned long ZenColor::index(const ZenCanvas* canvas) const
{
    // The handle is read as a number here, not followed as an address.
    return reinterpret_cast<unsigned long>(internal(canvas));
}

unsigned long ZenColor::isMaterial() const
{
    return 0;
}

ZenRGB ZenColor::ambient() const
{
    return director()->defaultAmbientColor();
}

ZenRGB ZenColor::diffuse() const
{
    return rgb();
}

ZenRGB ZenColor::specular() const
{
    return director()->defaultSpecularColor();
}

ZenRGB ZenColor::emissive() const
{
    return director()->defaultEmissiveColor();
}

float ZenColor::shininess() const
{
    return 0.2f;
}

float ZenColor::transparency() const
{
    return 1;
}

// The diffuse channels are limited to the range from 0 to 1 by the base class; the other values
// are stored as given.
ZenMaterial::ZenMaterial(ZenDirector* director, const ZenRGB& ambient, const ZenRGB& diffuse, const ZenRGB& specular,
                         const ZenRGB& emissive, float shininess, float transparency) :
    ZenColor(director, diffuse.red, diffuse.green, diffuse.blue, 0),
    m_ambient(ambient), m_specular(specular), m_emissive(emissive), m_shininess(shininess), m_transparency(transparency)
{
}

unsigned long ZenMaterial::isMaterial() const
{
    return 1;
}

ZenRGB ZenMaterial::ambient() const
{
    return m_ambient;
}

ZenRGB ZenMaterial::specular() const
{
    return m_specular;
}

ZenRGB ZenMaterial::emissive() const
{
    return m_emissive;
}

float ZenMaterial::shininess() const
{
    return m_shininess;
}

float ZenMaterial::transparency() const
{
    return m_transparency;
}
