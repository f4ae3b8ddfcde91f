// Finds materials by value and by name. A name consists of a file's name and the number of a material in that file:
// "metal07".

#include "display/colors/channels.h"
#include "display/colors/material_file.h"
#include "display/state.h"

#include <zen/color.h>

#include <cstdlib>
#include <cstring>

namespace {

struct MaterialValues {
    ZenRGB ambient, diffuse, specular, emissive;
    float shininess, transparency;
};

// True also for plain colours that have these values, since they can stand for the material.
bool hasValues(const ZenColor* color, const MaterialValues& values)
{
    return color->ambient() == values.ambient && color->specular() == values.specular &&
           color->emissive() == values.emissive && color->shininess() == values.shininess &&
           color->transparency() == values.transparency;
}

} // namespace

ZenColor* ZenDirector::material(const ZenRGB& ambient, const ZenRGB& diffuse, const ZenRGB& specular,
                                const ZenRGB& emissive, const float shininess, const float transparency)
{
    const MaterialValues values{ambient, diffuse, specular, emissive, shininess, transparency};
    const ZenRGB tint(ZenLimitChannel(diffuse.red), ZenLimitChannel(diffuse.green), ZenLimitChannel(diffuse.blue));
    ZenColor* filed = m_state->colors.get(ZenChannelName(tint.red, tint.green, tint.blue).c_str());
    if (filed && hasValues(filed, values))
        return filed;
    for (ZenColor* near : m_state->colorIndex.near(tint))
        if (hasValues(near, values))
            return near;
    return new ZenMaterial(this, ambient, tint, specular, emissive, shininess, transparency);
}

ZenColor* ZenDirector::material(const char* name)
{
    if (name) {
        if (ZenColor* known = m_state->colors.get(name); known && known->isMaterial())
            return known;
        if (ZenColor* known = m_state->colorAliases.find(name))
            return known;
    }

    // Only materials get the alias. A plain colour would be saved under this name, which does not find any colour.
    const auto named = [this](ZenColor* found, const char* alias) {
        if (found->isMaterial())
            addColorName(found, alias);
        return found;
    };
    const auto fallback = [&](const char* alias) {
        if (ZenColor* known = m_state->colors.get("default"))
            return known;
        return named(material(defaultAmbientColor(), defaultDiffuseColor(), defaultSpecularColor(),
                              defaultEmissiveColor(), 0.2f, 1),
                     alias);
    };
    const std::size_t length = name ? std::strlen(name) : 0;
    if (length < 3 || std::strcmp(name, "default") == 0)
        return fallback(name);

    if (std::strcmp(name, "bexacolor") == 0)
        return named(material({0.2f, 0.2f, 0.2f}, {0.4f, 0.35f, 0.8f}, {0.8f, 0.8f, 0.2f}, {0, 0, 0.3f}, 0.4f, 1),
                     name);

    const int index = std::atoi(name + length - 2);
    const std::string file = std::string(name, length - 2) + ".mat";
    const char* path = index >= 0 ? findInPath(file.c_str()) : nullptr;
    ZenColor* found = path ? ZenReadMaterialFile(this, path, static_cast<unsigned long>(index)) : nullptr;
    return found ? named(found, name) : fallback("default");
}
