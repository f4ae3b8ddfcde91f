// How a director finds makeups, or makes them.

#include "display/state.h"

#include <zen/makeup.h>

namespace {

// Whether a Zen2dMakeUp would be too small. It has no room for these attributes, so one that is
// missing from this test would be lost in the new makeup, and the next search for it would fail
// and make yet another.
bool has3dAttributes(const ZenMakeUpAttributes& wanted, const ZenMakeUpAttributes& plain)
{
    return wanted.vfont != plain.vfont || wanted.distinguish != plain.distinguish || wanted.smooth == 0 ||
           wanted.cull != plain.cull || wanted.frontStyle != plain.frontStyle || wanted.backStyle != plain.backStyle ||
           wanted.markerType != plain.markerType || wanted.markerScale != plain.markerScale || wanted.texture;
}

// The counterpart for what a Zen3dMakeUp cannot hold. A colour pattern counts as soon as there is
// one, as its default is null.
bool has2dAttributes(const ZenMakeUpAttributes& wanted, const ZenMakeUpAttributes& plain)
{
    return wanted.font != plain.font || wanted.colorPattern || wanted.fillStyle != plain.fillStyle ||
           wanted.arcMode != plain.arcMode || wanted.fillRule != plain.fillRule;
}

// Makes a makeup of the smallest class that can hold the attributes.
ZenMakeUp* newMakeUp(ZenDirector* director, const ZenMakeUpAttributes& a)
{
    // The initial values of the struct are the defaults to compare with, except for the fonts,
    // which only the director knows. If these stayed null, the default fonts in the wanted
    // attributes would look special, and each makeup would become a ZenTotalMakeUp.
    ZenMakeUpAttributes plain;
    plain.font = director->defaultFont();
    plain.vfont = director->defaultVectorialFont();
    // Without special attributes of either kind the choice also falls here: a makeup with just
    // another foreground is a Zen2dMakeUp.
    if (!has3dAttributes(a, plain))
        return new Zen2dMakeUp(director, a.background, a.foreground, a.lineStyle, a.lineWidth, a.pattern, a.font,
                               a.colorPattern, a.fillStyle, a.arcMode, a.fillRule);
    // From here on there is some 3D attribute. A texture alone gives a Zen3dMakeUp, a texture and
    // a special font give a ZenTotalMakeUp.
    if (!has2dAttributes(a, plain))
        return new Zen3dMakeUp(director, a.background, a.foreground, a.lineStyle, a.lineWidth, a.pattern, a.vfont,
                               a.distinguish, a.smooth, a.cull, a.frontStyle, a.backStyle, a.markerType, a.markerScale,
                               a.texture);
    return new ZenTotalMakeUp(director, a.background, a.foreground, a.lineStyle, a.lineWidth, a.pattern, a.font,
                              a.colorPattern, a.fillStyle, a.arcMode, a.fillRule, a.vfont, a.distinguish, a.smooth,
                              a.cull, a.frontStyle, a.backStyle, a.markerType, a.markerScale, a.texture);
}

// The makeup that differs from `source` in this attribute only.
template<auto attribute, class Value>
ZenMakeUp* derive(ZenDirector* director, const ZenMakeUp* source, Value value)
{
    // The director has one scratch makeup, so whatever the application had prepared there is
    // overwritten. The source itself stays as it is.
    director->copyMakeUp(source);
    // A null resource may be stored here, as makeUp() turns it into the default, or leaves it as
    // none.
    director->state().scratchMakeUp.*attribute = value;
    return director->tmpMakeUp();
}

} // namespace

// Looks for a makeup with these attributes and makes one only when there is none. The result may
// therefore be shared with other callers, and a change to it shows wherever it is used.
ZenMakeUp* ZenDirector::makeUp(ZenColor* background, ZenColor* foreground, ZenLineStyle* lineStyle,
                               unsigned short lineWidth, ZenPattern* pattern, ZenRasterFont* font,
                               ZenBitmap* colorPattern, ZenFillStyle fillStyle, ZenArcMode arcMode,
                               ZenFillRule fillRule, ZenVectorialFont* vfont, unsigned long distinguish,
                               unsigned long smooth, ZenCullingMode cull, ZenFaceStyle frontStyle,
                               ZenFaceStyle backStyle, ZenMarkerType markerType, unsigned short markerScale,
                               ZenTexture* texture)
{
    // The defaults must be filled in before the search. Makeups report the resources they really
    // hold, so a null background would match none of them, and each call would make a new makeup.
    // Pattern, colour pattern and texture stay null when there is none.
    const ZenMakeUpAttributes wanted{background ? background : defaultBackground(),
                                     foreground ? foreground : defaultForeground(),
                                     lineStyle ? lineStyle : defaultLineStyle(),
                                     lineWidth,
                                     pattern,
                                     font ? font : defaultFont(),
                                     colorPattern,
                                     fillStyle,
                                     arcMode,
                                     fillRule,
                                     vfont ? vfont : defaultVectorialFont(),
                                     distinguish,
                                     smooth,
                                     cull,
                                     frontStyle,
                                     backStyle,
                                     markerType,
                                     markerScale,
                                     texture};
    // Resources are compared by address: two colour objects of the same shade lead to two makeups.
    if (ZenMakeUp* known = m_state->makeUps.get(wanted))
        return known;
    ZenMakeUp* made = newMakeUp(this, wanted);
    addMakeUp(made);
    return made;
}

// Copies plain pointers and takes no uses, so the scratch makeup keeps no resource alive. Mode,
// overwrite and plane mask are not among the attributes and are not carried over to a derived
// makeup.
void ZenDirector::copyMakeUp(const ZenMakeUp* makeUp)
{
    m_state->scratchMakeUp = ZenAttributesOf(*makeUp);
}

ZenMakeUp* ZenDirector::tmpMakeUp()
{
    const ZenMakeUpAttributes& a = m_state->scratchMakeUp;
    // The order must be exactly that of the parameters of makeUp(). Neighbours such as distinguish
    // and smooth have the same type, and the compiler would accept them swapped.
    return makeUp(a.background, a.foreground, a.lineStyle, a.lineWidth, a.pattern, a.font, a.colorPattern, a.fillStyle,
                  a.arcMode, a.fillRule, a.vfont, a.distinguish, a.smooth, a.cull, a.frontStyle, a.backStyle,
                  a.markerType, a.markerScale, a.texture);
}

// Null gives the director's default background. With the colour that the source already has, the
// search is for the source's own attributes.
ZenMakeUp* ZenDirector::makeUpBackground(const ZenMakeUp* makeUp, ZenColor* color)
{
    return derive<&ZenMakeUpAttributes::background>(this, makeUp, color);
}

ZenMakeUp* ZenDirector::makeUpForeground(const ZenMakeUp* makeUp, ZenColor* color)
{
    return derive<&ZenMakeUpAttributes::foreground>(this, makeUp, color);
}

// Null takes the pattern away, since makeUp() has no default for it.
ZenMakeUp* ZenDirector::makeUpPattern(const ZenMakeUp* makeUp, ZenPattern* pattern)
{
    return derive<&ZenMakeUpAttributes::pattern>(this, makeUp, pattern);
}

ZenMakeUp* ZenDirector::makeUpLineStyle(const ZenMakeUp* makeUp, ZenLineStyle* style)
{
    return derive<&ZenMakeUpAttributes::lineStyle>(this, makeUp, style);
}

ZenMakeUp* ZenDirector::makeUpLineWidth(const ZenMakeUp* makeUp, unsigned short width)
{
    return derive<&ZenMakeUpAttributes::lineWidth>(this, makeUp, width);
}

// The class of the result may differ from that of the source: a Zen3dMakeUp with a texture, given
// a font other than the default, leads to a ZenTotalMakeUp.
ZenMakeUp* ZenDirector::makeUpFont(const ZenMakeUp* makeUp, ZenRasterFont* font)
{
    return derive<&ZenMakeUpAttributes::font>(this, makeUp, font);
}

ZenMakeUp* ZenDirector::makeUpColorPattern(const ZenMakeUp* makeUp, ZenBitmap* pattern)
{
    return derive<&ZenMakeUpAttributes::colorPattern>(this, makeUp, pattern);
}

ZenMakeUp* ZenDirector::makeUpFillStyle(const ZenMakeUp* makeUp, ZenFillStyle style)
{
    return derive<&ZenMakeUpAttributes::fillStyle>(this, makeUp, style);
}

ZenMakeUp* ZenDirector::makeUpArcMode(const ZenMakeUp* makeUp, ZenArcMode mode)
{
    return derive<&ZenMakeUpAttributes::arcMode>(this, makeUp, mode);
}

ZenMakeUp* ZenDirector::makeUpFillRule(const ZenMakeUp* makeUp, ZenFillRule rule)
{
    return derive<&ZenMakeUpAttributes::fillRule>(this, makeUp, rule);
}

// With 0, a plain Zen2dMakeUp leads to a Zen3dMakeUp, because 1 is the default.
ZenMakeUp* ZenDirector::makeUpSmooth(const ZenMakeUp* makeUp, unsigned long smooth)
{
    return derive<&ZenMakeUpAttributes::smooth>(this, makeUp, smooth);
}

ZenMakeUp* ZenDirector::makeUpDistinguish(const ZenMakeUp* makeUp, unsigned long distinguish)
{
    return derive<&ZenMakeUpAttributes::distinguish>(this, makeUp, distinguish);
}

// Anything but ZenCullBack needs a class with 3D attributes.
ZenMakeUp* ZenDirector::makeUpCull(const ZenMakeUp* makeUp, ZenCullingMode mode)
{
    return derive<&ZenMakeUpAttributes::cull>(this, makeUp, mode);
}

ZenMakeUp* ZenDirector::makeUpFrontStyle(const ZenMakeUp* makeUp, ZenFaceStyle style)
{
    return derive<&ZenMakeUpAttributes::frontStyle>(this, makeUp, style);
}

ZenMakeUp* ZenDirector::makeUpBackStyle(const ZenMakeUp* makeUp, ZenFaceStyle style)
{
    return derive<&ZenMakeUpAttributes::backStyle>(this, makeUp, style);
}

ZenMakeUp* ZenDirector::makeUpMarkerType(const ZenMakeUp* makeUp, ZenMarkerType type)
{
    return derive<&ZenMakeUpAttributes::markerType>(this, makeUp, type);
}

ZenMakeUp* ZenDirector::makeUpMarkerScale(const ZenMakeUp* makeUp, const unsigned short& scale)
{
    // derive() takes the scale by value before it overwrites the scratch makeup, so the reference
    // may even point into that.
    return derive<&ZenMakeUpAttributes::markerScale>(this, makeUp, scale);
}

ZenMakeUp* ZenDirector::makeUpVectorialFont(const ZenMakeUp* makeUp, ZenVectorialFont* font)
{
    return derive<&ZenMakeUpAttributes::vfont>(this, makeUp, font);
}

// Null takes the texture away. If that was the only 3D attribute, the result is a Zen2dMakeUp
// again.
ZenMakeUp* ZenDirector::makeUpTexture(const ZenMakeUp* makeUp, ZenTexture* texture)
{
    return derive<&ZenMakeUpAttributes::texture>(this, makeUp, texture);
}
