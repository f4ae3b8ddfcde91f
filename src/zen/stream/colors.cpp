// Colours and materials: a file says how to get them back from the director.

#include "stream/colors.h"
#include "stream/lexis.h"

#include <zen/color.h>
#include <zen/director.h>
#include <zen/report.h>
#include <zen/stream.h>

#include "display/state.h"

#include <ostream>

namespace {

// A name that spells the channels out says no more than they do.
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

template<class Value>
bool readField(ZenIStream& in, const char* tag, Value& value)
{
    if (!ZenReadTag(in, tag, "ZenIStream : Bad data."))
        return false;
    if constexpr (std::is_same_v<Value, float>)
        ZenReadNumber(in.in(), value);
    else
        in.in() >> value;
    return true;
}

// Without a director they only read.

ZenColor* readMaterial(ZenIStream& in, ZenDirector* director)
{
    if (ZenReadSeparator(in.in()) != '{') {
        ZenError("%s\n", "ZenIStream : ZenMaterial, bad begin separator.");
        return nullptr;
    }
    ZenRGB ambient, diffuse, specular, emissive;
    float shininess = 0, transparency = 0;
    if (!readField(in, "ambientColor", ambient) || !readField(in, "diffuseColor", diffuse) ||
        !readField(in, "specularColor", specular) || !readField(in, "emissiveColor", emissive) ||
        !readField(in, "shininess", shininess) || !readField(in, "transparency", transparency) || in.in().fail())
        return nullptr;
    if (ZenReadSeparator(in.in()) != '}')
        ZenError("%s\n", "ZenIStream : ZenMaterial, bad end separator.");
    return director ? director->material(ambient, diffuse, specular, emissive, shininess, transparency) : nullptr;
}

ZenColor* readColor(ZenIStream& in, ZenDirector* director)
{
    in.nextItem();
    const std::string kind = ZenReadWord(in.in());
    if (kind == "color") {
        ZenRGB rgb;
        in.in() >> rgb;
        return director && !in.in().fail() ? director->color(rgb.red, rgb.green, rgb.blue, 0) : nullptr;
    }
    if (kind == "colorName") {
        const char* name = ZenReadString(in.in());
        return director ? director->color(name, 0) : nullptr;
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
        m_out << tabulation() << "material {\n";
        deeper();
        const char* indentation = tabulation();
        m_out << indentation << "ambientColor\t" << color->ambient() << '\n'
              << indentation << "diffuseColor\t" << color->diffuse() << '\n'
              << indentation << "specularColor\t" << color->specular() << '\n'
              << indentation << "emissiveColor\t" << color->emissive() << '\n'
              << indentation << "shininess\t" << color->shininess() << '\n'
              << indentation << "transparency\t" << color->transparency() << '\n';
        shallower();
        m_out << tabulation() << "}\n";
    } else if (const char* name = usableName(color)) {
        m_out << tabulation() << "colorName\t";
        ZenWriteString(m_out, name, 0, 0);
        m_out << '\n';
    } else {
        m_out << tabulation() << "color\t" << color->rgb() << '\n';
    }
    return *this;
}

ZenOStream& ZenOStream::operator<<(const ZenRGB& rgb)
{
    m_out << tabulation() << "faceColor\t" << rgb << '\n';
    return *this;
}

ZenIStream& ZenIStream::operator>>(ZenColor*& color)
{
    color = readColor(*this, m_director);
    return *this;
}

void ZenSkipColor(ZenIStream& in)
{
    readColor(in, nullptr);
}

ZenIStream& ZenIStream::operator>>(ZenRGB& rgb)
{
    readField(*this, "faceColor", rgb);
    return *this;
}
