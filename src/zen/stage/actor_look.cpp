// Makeups are shared: an actor that changes one attribute puts on the makeup that differs in it alone.

#include "display/state.h"

#include <zen/actor.h>
#include <zen/director.h>
#include <zen/makeup.h>

#include <algorithm>
#include <utility>

void ZenActor::wear(ZenMakeUp* makeUp)
{
    m_makeUp = makeUp;
    notifyOnMakeUpChanged();
}

template<auto attribute, auto derive, class Value>
void ZenActor::change(Value value, unsigned long links)
{
    if ((makeUp()->*attribute)() == value)
        return;
    beginDrawing(links);
    wear((director()->*derive)(m_makeUp, value));
    flushDrawing(links);
}

void ZenActor::setBackground(ZenColor* color)
{
    change<&ZenMakeUp::background, &ZenDirector::makeUpBackground>(color, 0);
}

void ZenActor::setForeground(ZenColor* color)
{
    change<&ZenMakeUp::foreground, &ZenDirector::makeUpForeground>(color, 0);
}

void ZenActor::setFont(ZenRasterFont* font)
{
    change<&ZenMakeUp::font, &ZenDirector::makeUpFont>(font, 1);
}

void ZenActor::setColorPattern(ZenBitmap* pattern)
{
    change<&ZenMakeUp::colorPattern, &ZenDirector::makeUpColorPattern>(pattern, 0);
}

void ZenActor::setPattern(ZenPattern* pattern)
{
    change<&ZenMakeUp::pattern, &ZenDirector::makeUpPattern>(pattern, 0);
}

void ZenActor::setFillStyle(ZenFillStyle style)
{
    change<&ZenMakeUp::fillStyle, &ZenDirector::makeUpFillStyle>(style, 0);
}

void ZenActor::setLineStyle(ZenLineStyle* style)
{
    change<&ZenMakeUp::lineStyle, &ZenDirector::makeUpLineStyle>(style, 0);
}

void ZenActor::setLineWidth(unsigned short width)
{
    change<&ZenMakeUp::lineWidth, &ZenDirector::makeUpLineWidth>(width, 1);
}

void ZenActor::setArcMode(ZenArcMode mode)
{
    change<&ZenMakeUp::arcMode, &ZenDirector::makeUpArcMode>(mode, 1);
}

void ZenActor::setFillRule(ZenFillRule rule)
{
    change<&ZenMakeUp::fillRule, &ZenDirector::makeUpFillRule>(rule, 0);
}

void ZenActor::setSmooth(unsigned long smooth)
{
    change<&ZenMakeUp::smooth, &ZenDirector::makeUpSmooth>(smooth, 0);
}

void ZenActor::setDistinguish(unsigned long distinguish)
{
    change<&ZenMakeUp::distinguish, &ZenDirector::makeUpDistinguish>(distinguish, 1);
}

void ZenActor::setCull(ZenCullingMode mode)
{
    change<&ZenMakeUp::cull, &ZenDirector::makeUpCull>(mode, 1);
}

void ZenActor::setFrontStyle(ZenFaceStyle style)
{
    change<&ZenMakeUp::frontStyle, &ZenDirector::makeUpFrontStyle>(style, 1);
}

void ZenActor::setBackStyle(ZenFaceStyle style)
{
    change<&ZenMakeUp::backStyle, &ZenDirector::makeUpBackStyle>(style, 1);
}

void ZenActor::setMarkerType(ZenMarkerType type)
{
    change<&ZenMakeUp::markerType, &ZenDirector::makeUpMarkerType>(type, 1);
}

void ZenActor::setMarkerScale(const float& scale)
{
    const auto whole = static_cast<unsigned short>(std::clamp(ZenTruncate(scale), 0, 0xFFFF));
    change<&ZenMakeUp::markerScale, &ZenDirector::makeUpMarkerScale>(whole, 1);
}

void ZenActor::setVectorialFont(ZenVectorialFont* font)
{
    change<&ZenMakeUp::vfont, &ZenDirector::makeUpVectorialFont>(font, 1);
}

void ZenActor::setTexture(ZenTexture* texture)
{
    change<&ZenMakeUp::texture, &ZenDirector::makeUpTexture>(texture, 1);
}

void ZenActor::setOverwrite(unsigned long overwrite)
{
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
    beginDrawing(0);
    setInverted(!isInverted());
    director()->copyMakeUp(m_makeUp);
    ZenMakeUpAttributes& inverted = director()->state().scratchMakeUp;
    std::swap(inverted.background, inverted.foreground);
    wear(director()->tmpMakeUp());
    flushDrawing(0);
}

void ZenActor::notifyOnMakeUpChanged() {}
