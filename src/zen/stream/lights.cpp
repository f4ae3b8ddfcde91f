// Lights and the environment of 3D scenes.

#include "stream/field.h"
#include "stream/items.h"

#include <zen/director.h>
#include <zen/light.h>
#include <zen/report.h>

#include <cstring>

namespace {

// How the record of a light looks, for each kind of light.
struct Kind {
    // The tag stands in the record, while className only picks the kind on writing. The three
    // flags choose the lines that both operators handle and the class that makeLight creates: a
    // spot light has all three, so its record has location, direction, dropOffRate and
    // cutOffAngle.
    const char *className, *tag, *badBegin, *badEnd;
    bool place, direction, cone;
};

// The last kind also serves for all other classes of lights.
constexpr Kind kKinds[] = {
    {"PointLight", "pointLight", "ZenIStream : ZenPointLight, bad begin separator.",
     "ZenIStream : ZenPointLight, bad end separator.", true, false, false},
    {"DirectionalLight", "directionalLight", "ZenIStream: ZenDirectionalLight, bad begin separator.",
     "ZenIStream : ZenDirectionalLight, bad end separator.", false, true, false},
    {"SpotLight", "spotLight", "ZenIStream : ZenSpotLight, bad begin separator.",
     "ZenIStream : ZenSpotLight, bad end separator.", true, true, true},
};

ZenLight* makeLight(const Kind& kind, const ZenRGB& color, float intensity, const Zen3dPoint& place,
                    const Zen3dVector& direction, float concentration, float cutOff)
{
    // The cone comes first: a spot light also has a place, so the next test would turn it into a
    // point light.
    if (kind.cone)
        return new ZenSpotLight(color, intensity, place, direction, concentration, cutOff);
    if (kind.place)
        return new ZenPointLight(color, intensity, place);
    return new ZenDirectionalLight(color, intensity, direction);
}

// Writes one block in braces. Each begin() needs its end(), or the indentation of the shared
// output stream stays one level too deep.
class Writer {
public:
    explicit Writer(ZenOStream& out) : m_out(out) {}

    void begin(const char* tag)
    {
        ZenLine(m_out) << tag << " {\n";
        m_out.deeper();
    }
    template<class Value>
    void line(const char* key, const char* gap, const Value& value)
    {
        ZenWriteField(m_out, key, value, gap);
    }
    void end()
    {
        // Must come before the line is made, because ZenLine takes the indentation in its
        // constructor. The brace then lines up with the tag.
        m_out.shallower();
        ZenLine(m_out) << "}\n";
    }

private:
    ZenOStream& m_out;
};

bool readBegin(ZenIStream& in, const char* failure)
{
    if (ZenReadSeparator(in.in()) == '{')
        return true;
    ZenError("%s\n", failure);
    return false;
}

// A wrong end is only reported. All values have been read by then, so the callers still make their
// object.
void readEnd(ZenIStream& in, const char* failure)
{
    in.nextItem();
    if (ZenReadEnd(in.in()) != '}')
        ZenError("%s\n", failure);
}

} // namespace

ZenOStream& ZenOStream::operator<<(const ZenLight* light)
{
    if (!light)
        return *this;
    const Kind* kind = std::begin(kKinds);
    // The search stops at the last kind without comparing it, so at most two names are compared
    // and the pointer is valid even when none matches.
    while (kind != std::end(kKinds) - 1 && std::strcmp(kind->className, light->className()) != 0)
        ++kind;
    Writer writer(*this);
    writer.begin(kind->tag);
    // The reader asks for the tags in this order, and a tag out of turn ends its reading. A change
    // here needs the same change there.
    writer.line("intensity", "\t", light->intensity());
    writer.line("color", "\t\t", light->color());
    if (kind->place)
        writer.line("location", "\t", light->position());
    if (kind->direction)
        writer.line("direction", "\t", light->direction());
    if (kind->cone) {
        writer.line("dropOffRate", "\t", light->concentration());
        writer.line("cutOffAngle", "\t", light->cutOff());
    }
    writer.line("fixed", "\t\t", light->fixed() ? "yes" : "no");
    writer.end();
    return *this;
}

ZenIStream& ZenIStream::operator>>(ZenLight*& light)
{
    light = nullptr;
    if (ZenIsLacking(*this))
        return *this;
    const std::string tag = ZenReadWord(in());
    const Kind* kind = std::begin(kKinds);
    // Unlike the writer, this search runs through the whole table: an unknown tag is an error, and
    // no kind stands in for it.
    while (kind != std::end(kKinds) && tag != kind->tag)
        ++kind;
    if (kind == std::end(kKinds)) {
        ZenError("ZenIStream: Definition error (Light %s)\n", tag.c_str());
        return *this;
    }
    // What a short record lacks keeps these values: a light that ends after its color is not fixed
    // and, if it is a spot light, has a cut-off angle of 0.
    float intensity = 0, concentration = 0, cutOff = 0;
    ZenRGB color;
    Zen3dPoint place;
    Zen3dVector direction;
    unsigned long fixed = 0;
    // Reading stops at the first wrong tag. The light is made only after the whole chain, so there
    // is nothing to delete when it fails.
    if (!readBegin(*this, kind->badBegin) || !ZenReadField(*this, "intensity", kBadData, intensity) ||
        !ZenReadField(*this, "color", kBadData, color) ||
        (kind->place && !ZenReadField(*this, "location", kBadData, place)) ||
        (kind->direction && !ZenReadField(*this, "direction", kBadData, direction)) ||
        (kind->cone && (!ZenReadField(*this, "dropOffRate", kBadData, concentration) ||
                        !ZenReadField(*this, "cutOffAngle", kBadData, cutOff))) ||
        !_ZenReadItemBoolean_(*this, "fixed", fixed))
        return *this;
    readEnd(*this, kind->badEnd);
    light = makeLight(*kind, color, intensity, place, direction, concentration, cutOff);
    light->fixed(fixed);
    return *this;
}

ZenOStream& ZenOStream::operator<<(const ZenEnvironment* environment)
{
    Writer writer(*this);
    // No environment is written as a line of its own, which the reader recognizes by the word "no"
    // in place of the brace.
    if (!environment) {
        writer.line("environment", "\t", "no");
        return *this;
    }
    writer.begin("environment");
    writer.line("ambientColor", "\t\t", environment->ambient());
    writer.line("intensity", "\t\t", environment->alpha());
    writer.line("constantAttenuation", "\t", environment->constantAttenuation());
    writer.line("linearAttenuation", "\t", environment->linearAttenuation());
    writer.line("quadraticAttenuation", "\t", environment->quadraticAttenuation());
    // The tag "infinite" holds localViewer itself, not its opposite. The reader pairs them the
    // same way, so both have to change together.
    writer.line("infinite", "\t\t", environment->localViewer() ? "yes" : "no");
    writer.line("backAndFront", "\t\t", environment->twoSided() ? "yes" : "no");
    writer.end();
    return *this;
}

ZenIStream& ZenIStream::operator>>(ZenEnvironment*& environment)
{
    environment = nullptr;
    if (ZenIsLacking(*this))
        return *this;
    if (const std::string tag = ZenReadWord(in()); tag != "environment") {
        ZenError("ZenIStream: Definition error (Environment %s)\n", tag.c_str());
        return *this;
    }
    const std::string next = ZenReadWord(in());
    if (next == "no")
        return *this;
    if (!next.starts_with('{')) {
        ZenError("%s\n", "ZenIStream : ZenEnvironment, bad begin separator.");
        return *this;
    }
    ZenRGB ambient;
    float alpha = 0, constant = 0, linear = 0, quadratic = 0;
    unsigned long localViewer = 0, twoSided = 0;
    if (!ZenReadField(*this, "ambientColor", kBadData, ambient) || !ZenReadField(*this, "intensity", kBadData, alpha) ||
        !ZenReadField(*this, "constantAttenuation", kBadData, constant) ||
        !ZenReadField(*this, "linearAttenuation", kBadData, linear) ||
        !ZenReadField(*this, "quadraticAttenuation", kBadData, quadratic) ||
        !_ZenReadItemBoolean_(*this, "infinite", localViewer) || !_ZenReadItemBoolean_(*this, "backAndFront", twoSided))
        return *this;
    readEnd(*this, "ZenIStream : ZenEnvironment, bad end separator.");
    // The director supplies the environment, whereas the lights above are created with new.
    environment = director()->environment(ambient, alpha, constant, linear, quadratic, localViewer, twoSided);
    return *this;
}
