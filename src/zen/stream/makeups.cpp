// Makeups. The first actor with a makeup describes it, later actors refer to it by number. The director makes the
// makeups that are read, so equal ones are again one object.

#include "display/state.h"
#include "stream/line.h"
#include "stream/named_files.h"
#include "stream/shared.h"

#include <zen/cursor.h>
#include <zen/font.h>
#include <zen/line_style.h>
#include <zen/makeup.h>
#include <zen/pattern.h>

namespace {

constexpr int kPointSize = 3; // part of the file format, without a meaning

bool readNumber(ZenIStream& in, const char* tag, unsigned short& value)
{
    // Goes through an unsigned long, because _ZenReadItem_ has no overload for an unsigned short,
    // and starts from the present value for records that lack the item. A number above 65535
    // wraps: 65537 gives 1.
    unsigned long number = value;
    if (!_ZenReadItem_(in, tag, number))
        return false;
    value = static_cast<unsigned short>(number);
    return true;
}

// Reads a value of an enumeration. Numbers that the enumeration does not have leave the value unchanged.
template<class Enumeration>
bool readChoice(ZenIStream& in, const char* tag, std::initializer_list<Enumeration> choices, Enumeration& value)
{
    auto number = static_cast<unsigned long>(value);
    if (!_ZenReadItem_(in, tag, number))
        return false;
    // The number is compared with the listed choices instead of being cast, so the value is one of
    // them or what it was before. A number without a match is no failure: the result is still
    // true.
    for (const Enumeration choice : choices)
        if (number == static_cast<unsigned long>(choice))
            value = choice;
    return true;
}

ZenVectorialFont* findVectorialFont(ZenDirector& director, const std::string& name)
{
    if (name.empty())
        return nullptr;
    // Asked first, so that a font the director has already needs no check of its file.
    if (ZenVectorialFont* const known = director.state().vectorialFonts.get(name.c_str())) // usually the default font
        return known;
    return ZenMayRead(director, name) ? director.vfont(name.c_str()) : nullptr;
}

// Reads the body of a makeup; null when it is damaged.
ZenMakeUp* readAttributes(ZenIStream& in)
{
    ZenMakeUpAttributes a;
    const auto faceStyles = {ZenFacePoints, ZenFaceLines, ZenFaceFilled, ZenFaceHidden};
    std::string pattern, lineStyle, font, colorPattern, vfont;
    unsigned long fillRule = 0, pointSize;
    in >> a.foreground >> a.background;
    // The names are only collected here. Fonts, patterns and bitmaps are looked up after the
    // closing brace has been checked, so a damaged body loads none of them. The first wrong tag
    // ends the reading.
    const bool isWhole =
        _ZenReadItem_(in, "pattern", pattern) && _ZenReadItem_(in, "lineStyle", lineStyle) &&
        readNumber(in, "lineWidth", a.lineWidth) && _ZenReadItem_(in, "rasterFont", font) &&
        _ZenReadItem_(in, "colorPattern", colorPattern) &&
        readChoice(in, "fillStyle", {ZenFillSolid, ZenFillStippled, ZenFillTiled}, a.fillStyle) &&
        readChoice(in, "arcMode", {ZenArcPieSlice, ZenArcChord}, a.arcMode) &&
        _ZenReadItem_(in, "fillRule", fillRule) && _ZenReadItemBoolean_(in, "smooth", a.smooth) &&
        _ZenReadItemBoolean_(in, "distinguish", a.distinguish) &&
        readChoice(in, "cull", {ZenCullNone, ZenCullBack, ZenCullFront, ZenCullBoth}, a.cull) &&
        readChoice(in, "frontStyle", faceStyles, a.frontStyle) &&
        readChoice(in, "backStyle", faceStyles, a.backStyle) &&
        readChoice(in, "markerType",
                   {ZenMarkerRing, ZenMarkerDisc, ZenMarkerAsterisk, ZenMarkerDiagonalCross, ZenMarkerCross},
                   a.markerType) &&
        readNumber(in, "markerScale", a.markerScale) && _ZenReadItem_(in, "pointSize", pointSize) &&
        _ZenReadItem_(in, "vfont", vfont);
    if (!isWhole)
        return nullptr;
    in >> a.texture;
    in.nextItem();
    if (ZenReadEnd(in.in()) != '}') {
        ZenError("%s\n", "## ZenIStream: Bad end separator.");
        return nullptr;
    }

    ZenDirector& director = *in.director();
    // Any number but 0 means winding, so 2 gives ZenFillWinding just as 1 does.
    a.fillRule = fillRule ? ZenFillWinding : ZenFillEvenOdd;
    a.font = font.empty() ? nullptr : director.font(font.c_str());
    a.vfont = findVectorialFont(director, vfont);
    a.lineStyle = director.lineStyle(lineStyle.c_str());
    a.colorPattern = colorPattern.empty() ? nullptr : director.bitmap(colorPattern.c_str());
    a.pattern = pattern.empty() ? nullptr : director.pattern(pattern.c_str());
    // The director takes the background before the foreground, the reverse of their order in the
    // file.
    return director.makeUp(a.background, a.foreground, a.lineStyle, a.lineWidth, a.pattern, a.font, a.colorPattern,
                           a.fillStyle, a.arcMode, a.fillRule, a.vfont, a.distinguish, a.smooth, a.cull, a.frontStyle,
                           a.backStyle, a.markerType, a.markerScale, a.texture);
}

} // namespace

unsigned long ZenOStream::find(unsigned int& number, const ZenMakeUp* makeUp)
{
    // Outside a file no number is given out: the result is 0, and the caller's number stays as it
    // is.
    return m_numbers->inFile && m_numbers->find(m_numbers->makeUps, makeUp, number);
}

ZenOStream& ZenOStream::operator<<(const ZenMakeUp* makeUp)
{
    unsigned int number = 0;
    // Asking also registers a new makeup. The first one in a file gets 1 and is written whole
    // after "makeUp 1 {"; the next time, only ".USE 1" is written for it. Outside a file the
    // number stays 0 and the body is written each time.
    if (find(number, makeUp)) {
        ZenLine(*this) << "makeUp\t\t.USE " << number << '\n';
        return *this;
    }
    ZenLine(*this) << "makeUp " << number << " {\n";
    deeper();
    writeComments("foreground", 1);
    *this << makeUp->foreground();
    writeComments("background", 1);
    *this << makeUp->background();

    // Writes to m_out directly, because ZenWriteName does so too: text still collected in a
    // ZenLine would come after the name. The parameter is generic since patterns, fonts and
    // bitmaps have only name() in common here.
    const auto writeName = [this](const char* tag, const auto* resource) {
        m_out << tabulation() << tag;
        ZenWriteName(m_out, resource ? resource->name() : nullptr);
        m_out << '\n';
    };
    const auto writeNumber = [this](const char* tag, unsigned int value) { ZenLine(*this) << tag << value << '\n'; };
    const auto writeAnswer = [this](const char* tag, unsigned long yes) {
        ZenLine(*this) << tag << (yes ? "yes\n" : "no\n");
    };
    // readAttributes asks for these tags in the same order. A record may lack items only at its
    // end, so an item left out in the middle makes the reader fail at the next tag.
    writeName("pattern\t\t", makeUp->pattern());
    writeName("lineStyle\t", makeUp->lineStyle());
    writeNumber("lineWidth\t", makeUp->lineWidth());
    writeName("rasterFont\t", makeUp->font());
    writeName("colorPattern\t", makeUp->colorPattern());
    writeNumber("fillStyle\t", makeUp->fillStyle());
    writeNumber("arcMode\t\t", makeUp->arcMode());
    writeNumber("fillRule\t", makeUp->fillRule());
    writeAnswer("smooth\t\t", makeUp->smooth());
    writeAnswer("distinguish\t", makeUp->distinguish());
    writeNumber("cull\t\t", makeUp->cull());
    writeNumber("frontStyle\t", makeUp->frontStyle());
    writeNumber("backStyle\t", makeUp->backStyle());
    writeNumber("markerType\t", makeUp->markerType());
    writeNumber("markerScale\t", makeUp->markerScale());
    // The reader asks for this tag between markerScale and vfont, but does not use the number.
    writeNumber("pointSize\t", kPointSize);
    writeName("vfont\t\t", makeUp->vfont());
    *this << makeUp->texture();
    shallower();
    ZenLine(*this) << "}\n";
    return *this;
}

ZenIStream& ZenIStream::operator>>(ZenMakeUp*& makeUp)
{
    // The result stays null when another tag stands here or the record ends.
    makeUp = nullptr;
    // The word behind the tag is ".USE" or the makeup's own number, as the writer puts it.
    // ZenReadShared gets that word, the makeups known by number, and readAttributes for a body.
    if (ZenReadTag(*this, "makeUp", "ZenIStream : Not a makeup object."))
        makeUp = ZenReadShared(*this, ZenReadWord(m_in), m_numbers->makeUps, "ZenIStream : MakeUp not found",
                               "ZenIStream : Makeup, bad begin separator.", readAttributes);
    return *this;
}
