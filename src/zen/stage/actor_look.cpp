// Makeups are shared. To change one attribute, an actor takes another makeup, which differs in this attribute only.

#include "display/state.h"

#include <zen/actor.h>
#include <zen/director.h>
#include <zen/makeup.h>

#include <algorithm>
#include <utility>

// Changes the makeup without a redraw, so callers put it between beginDrawing() and
// flushDrawing(). The hook runs after the change and before the flush, so an override can adapt
// the actor before it is redrawn.
void ZenActor::wear(ZenMakeUp* makeUp)
{
    m_makeUp = makeUp;
    notifyOnMakeUpChanged();
}

// `attribute` is the getter of ZenMakeUp to compare with, and `derive` is the method of
// ZenDirector that returns a makeup with the new value. If the line width is 1, setLineWidth(3)
// wears what makeUpLineWidth(m_makeUp, 3) returns. If it is 3 already, nothing happens. Pointers
// such as colors and fonts are compared by address.
template<auto attribute, auto derive, class Value>
void ZenActor::changeMakeUp(Value value, unsigned long links)
{
    if ((makeUp()->*attribute)() == value)
        return;
    // The actor is invalidated before and after the change, because its box may differ: the first
    // call covers the old place, the second the new one.
    beginDrawing(links);
    wear((director()->*derive)(m_makeUp, value));
    flushDrawing(links);
}

void ZenActor::setBackground(ZenColor* color)
{
    changeMakeUp<&ZenMakeUp::background, &ZenDirector::makeUpBackground>(color, 0);
}

void ZenActor::setForeground(ZenColor* color)
{
    changeMakeUp<&ZenMakeUp::foreground, &ZenDirector::makeUpForeground>(color, 0);
}

void ZenActor::setFont(ZenRasterFont* font)
{
    // Another font may change the size of the actor, so its links are invalidated as well. A
    // change of color passes 0.
    changeMakeUp<&ZenMakeUp::font, &ZenDirector::makeUpFont>(font, 1);
}

void ZenActor::setColorPattern(ZenBitmap* pattern)
{
    changeMakeUp<&ZenMakeUp::colorPattern, &ZenDirector::makeUpColorPattern>(pattern, 0);
}

void ZenActor::setPattern(ZenPattern* pattern)
{
    changeMakeUp<&ZenMakeUp::pattern, &ZenDirector::makeUpPattern>(pattern, 0);
}

void ZenActor::setFillStyle(ZenFillStyle style)
{
    changeMakeUp<&ZenMakeUp::fillStyle, &ZenDirector::makeUpFillStyle>(style, 0);
}

void ZenActor::setLineStyle(ZenLineStyle* style)
{
    changeMakeUp<&ZenMakeUp::lineStyle, &ZenDirector::makeUpLineStyle>(style, 0);
}

void ZenActor::setLineWidth(unsigned short width)
{
    changeMakeUp<&ZenMakeUp::lineWidth, &ZenDirector::makeUpLineWidth>(width, 1);
}

void ZenActor::setArcMode(ZenArcMode mode)
{
    changeMakeUp<&ZenMakeUp::arcMode, &ZenDirector::makeUpArcMode>(mode, 1);
}

void ZenActor::setFillRule(ZenFillRule rule)
{
    changeMakeUp<&ZenMakeUp::fillRule, &ZenDirector::makeUpFillRule>(rule, 0);
}

void ZenActor::setSmooth(unsigned long smooth)
{
    changeMakeUp<&ZenMakeUp::smooth, &ZenDirector::makeUpSmooth>(smooth, 0);
}

void ZenActor::setDistinguish(unsigned long distinguish)
{
    changeMakeUp<&ZenMakeUp::distinguish, &ZenDirector::makeUpDistinguish>(distinguish, 1);
}

void ZenActor::setCull(ZenCullingMode mode)
{
    changeMakeUp<&ZenMakeUp::cull, &ZenDirector::makeUpCull>(mode, 1);
}

void ZenActor::setFrontStyle(ZenFaceStyle style)
{
    changeMakeUp<&ZenMakeUp::frontStyle, &ZenDirector::makeUpFrontStyle>(style, 1);
}

void ZenActor::setBackStyle(ZenFaceStyle style)
{
    changeMakeUp<&ZenMakeUp::backStyle, &ZenDirector::makeUpBackStyle>(style, 1);
}

void ZenActor::setMarkerType(ZenMarkerType type)
{
    changeMakeUp<&ZenMakeUp::markerType, &ZenDirector::makeUpMarkerType>(type, 1);
}

void ZenActor::setMarkerScale(const float& scale)
{
    // The makeup holds a whole number of 16 bits. The scale is limited before the cast, so that -1
    // becomes 0 and 70000 becomes 65535 instead of wrapping around. The comparison in
    // changeMakeUp() sees this whole number, so a change in the fraction alone causes no redraw.
    const auto whole = static_cast<unsigned short>(std::clamp(ZenTruncate(scale), 0, 0xFFFF));
    changeMakeUp<&ZenMakeUp::markerScale, &ZenDirector::makeUpMarkerScale>(whole, 1);
}

void ZenActor::setVectorialFont(ZenVectorialFont* font)
{
    changeMakeUp<&ZenMakeUp::vfont, &ZenDirector::makeUpVectorialFont>(font, 1);
}

void ZenActor::setTexture(ZenTexture* texture)
{
    changeMakeUp<&ZenMakeUp::texture, &ZenDirector::makeUpTexture>(texture, 1);
}

void ZenActor::setOverwrite(unsigned long overwrite)
{
    // Overwrite, mode and plane mask are written into the shared makeup itself, so they change for
    // all actors that wear it. Only this actor is notified, and nothing is redrawn here.
    m_makeUp->setOverwrite(overwrite);
    notifyOnMakeUpChanged();
}

void ZenActor::setMode(ZenDrawMode mode)
{
    m_makeUp->setMode(mode);
    notifyOnMakeUpChanged();
}

void ZenActor::setPlaneMask(unsigned int mask)
{
    m_makeUp->setPlaneMask(mask);
    notifyOnMakeUpChanged();
}

void ZenActor::setMakeUp(ZenMakeUp* makeUp)
{
    if (makeUp == m_makeUp)
        return;
    beginDrawing(1);
    wear(makeUp);
    flushDrawing(1);
}

void ZenActor::invert()
{
    // This pair encloses the one inside setInverted(), so the flag and the colors change within
    // one drawing.
    beginDrawing(0);
    setInverted(!isInverted());
    // The current makeup may be worn by others, so the swap is done in the scratch attributes of
    // the director. The copy has to come first, as it fills what is swapped.
    director()->copyMakeUp(m_makeUp);
    ZenMakeUpAttributes& inverted = director()->state().scratchMakeUp;
    std::swap(inverted.background, inverted.foreground);
    wear(director()->tmpMakeUp());
    flushDrawing(0);
}

// A hook for derived classes that keep something computed from the makeup. It is called after each
// change made in this file, when makeUp() already returns the new one.
void ZenActor::notifyOnMakeUpChanged() {}
