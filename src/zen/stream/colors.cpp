// Colours and materials. A record has what the director needs to find the same colour again, or to make it.

#include "display/colors/material_file.h"
#include "display/state.h"
#include "stream/field.h"
#include "stream/items.h"

#include <zen/color.h>
#include <zen/director.h>
#include <zen/report.h>

#include <fstream>
#include <ostream>

namespace {

// Names such as "#FFFF00000000" only repeat the channels.
bool isUsable(const char* name)
{
    return name && *name && *name != '#';
}

const char* usableName(const ZenColor* color)
{
    if (isUsable(color->name()))
        return color->name();
    for (const std::string& alias : color->director()->state().colorAliases.of(color))
        if (isUsable(alias.c_str()))
            return alias.c_str();
    return nullptr;
}

bool isLitAlike(const ZenColor& a, const ZenColor& b)
{
    return a.ambient() == b.ambient() && a.specular() == b.specular() && a.emissive() == b.emissive() &&
           a.shininess() == b.shininess() && a.transparency() == b.transparency();
}

// Colours and materials of the same tint can stand in for each other, and the director may find the wrong kind. In a 3D
// world the two look different, so this function returns the kind that was saved.
ZenColor* ofKind(ZenDirector& director, ZenColor* found, bool isMaterial)
{
    if (isMaterial == (found->isMaterial() != 0))
        return found;
    for (ZenColor* const near : director.state().colorIndex.near(found->rgb()))
        if (isMaterial == (near->isMaterial() != 0) && (!isMaterial || isLitAlike(*near, *found)))
            return near;
    if (isMaterial)
        return new ZenMaterial(&director, found->ambient(), found->diffuse(), found->specular(), found->emissive(),
                               found->shininess(), found->transparency());
    return new ZenColor(&director, found->red(), found->green(), found->blue(), 0);
}

// Without a director, these two only skip the text. A director would give them a colour that may be in use elsewhere,
// and could not be deleted again.

ZenColor* readMaterial(ZenIStream& in, ZenDirector* director)
{
    if (ZenReadSeparator(in.in()) != '{') {
        ZenError("%s\n", "ZenIStream : ZenMaterial, bad begin separator.");
        return nullptr;
    }
    ZenRGB ambient, diffuse, specular, emissive;
    float shininess = 0, transparency = 0;
    const auto read = [&in](const char* tag, auto& value) { return ZenReadField(in, tag, kBadData, value); };
    if (!read("ambientColor", ambient) || !read("diffuseColor", diffuse) || !read("specularColor", specular) ||
        !read("emissiveColor", emissive) || !read("shininess", shininess) || !read("transparency", transparency))
        return nullptr;
    const bool isWhole = !in.in().fail();
    if (ZenReadEnd(in.in()) != '}')
        ZenError("%s\n", "ZenIStream : ZenMaterial, bad end separator.");
    if (!isWhole || !director)
        return nullptr;
    return ofKind(*director, director->material(ambient, diffuse, specular, emissive, shininess, transparency), true);
}

ZenColor* readColor(ZenIStream& in, ZenDirector* director)
{
    if (ZenIsLacking(in))
        return nullptr;
    const std::string kind = ZenReadWord(in.in());
    if (kind == "color") {
        ZenRGB rgb;
        in.in() >> rgb;
        if (!director || in.in().fail())
            return nullptr;
        return ofKind(*director, director->color(rgb.red, rgb.green, rgb.blue, 0), false);
    }
    if (kind == "colorName") {
        const char* name = ZenReadString(in.in());
        return director ? ofKind(*director, director->color(name, 0), false) : nullptr;
    }
    if (kind == "material")
        return readMaterial(in, director);
    ZenError("ZenIStream: Definition error (ColorMaterial %s)\n", kind.c_str());
    return nullptr;
}

} // namespace

ZenOStream& ZenOStream::operator<<(const ZenColor* color)
{
    if (color->isMaterial()) {
        ZenLine(*this) << "material {\n";
        deeper();
        ZenWriteField(*this, "ambientColor", color->ambient());
        ZenWriteField(*this, "diffuseColor", color->diffuse());
        ZenWriteField(*this, "specularColor", color->specular());
        ZenWriteField(*this, "emissiveColor", color->emissive());
        ZenWriteField(*this, "shininess", color->shininess());
        ZenWriteField(*this, "transparency", color->transparency());
        shallower();
        ZenLine(*this) << "}\n";
    } else if (const char* name = usableName(color)) {
        m_out << tabulation() << "colorName\t";
        ZenWriteString(m_out, name, 0, 0);
        m_out << '\n';
    } else {
        ZenWriteField(*this, "color", color->rgb());
    }
    return *this;
}

ZenOStream& ZenOStream::operator<<(const ZenRGB& rgb)
{
    ZenWriteField(*this, "faceColor", rgb);
    return *this;
}

ZenIStream& ZenIStream::operator>>(ZenColor*& color)
{
    color = readColor(*this, m_director);
    return *this;
}

ZenColor* ZenReadMaterialFile(ZenDirector* director, const char* path, unsigned long index)
{
    std::ifstream file(path);
    ZenIStream in(director, file);
    in.nextItem();
    unsigned long count = 0;
    if (!ZenReadNumber(file, count) || index >= count)
        return nullptr;
    for (unsigned long i = 0; i < index && file.good(); ++i)
        readColor(in, nullptr); // only skips the text
    return readColor(in, director);
}

ZenIStream& ZenIStream::operator>>(ZenRGB& rgb)
{
    ZenReadField(*this, "faceColor", kBadData, rgb);
    return *this;
}
