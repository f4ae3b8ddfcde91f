/*
 * Gives access to the state of a director: each method reads or writes fields of m_state and does
 * no further work. The init functions for the defaults fill in the default resources, and until
 * they have run, callers cannot count on these getters. Resources are returned without a new
 * reference, so whoever keeps one beyond the moment calls use() on it. The setters only record
 * values; redrawing or telling others is up to the caller.
 */
#include "display/state.h"

ZenMakeUp* ZenDirector::defaultMakeUp() const
{
    return m_state->defaultMakeUp;
}

ZenMakeUp* ZenDirector::wideMakeUp() const
{
    return m_state->wideMakeUp;
}

ZenMakeUp* ZenDirector::balloonMakeUp() const
{
    return m_state->balloonMakeUp;
}

ZenRasterFont* ZenDirector::defaultFont() const
{
    return m_state->defaultFont;
}

ZenVectorialFont* ZenDirector::defaultVectorialFont() const
{
    return m_state->defaultVectorialFont;
}

ZenColor* ZenDirector::defaultBackground() const
{
    return m_state->defaultBackground;
}

ZenColor* ZenDirector::defaultForeground() const
{
    return m_state->defaultForeground;
}

ZenPattern* ZenDirector::defaultPattern() const
{
    return m_state->defaultPattern;
}

ZenCursor* ZenDirector::defaultCursor() const
{
    return m_state->defaultCursor;
}

ZenLineStyle* ZenDirector::defaultLineStyle() const
{
    return m_state->defaultLineStyle;
}

ZenEnvironment* ZenDirector::defaultEnvironment() const
{
    return m_state->defaultEnvironment;
}

void ZenDirector::setDoubleClickPeriod(unsigned short milliseconds)
{
    m_state->doubleClickPeriod = milliseconds;
}

unsigned short ZenDirector::getDoubleClickPeriod() const
{
    return m_state->doubleClickPeriod;
}

ZenEvent* ZenDirector::lastEvent() const
{
    // Points into the state and is no copy: the contents change as soon as another press is
    // recorded there.
    return &m_state->lastPress;
}

unsigned long ZenDirector::isDrawingBuffered() const
{
    return m_state->drawingBuffered;
}

void ZenDirector::setDrawingBuffered(unsigned long buffered)
{
    m_state->drawingBuffered = buffered;
}

_XDisplay* ZenDirector::display() const
{
    return m_state->display;
}

ZenCanvas* ZenDirector::rootCanvas() const
{
    // The state keeps ownership, so callers must not delete the canvas.
    return m_state->rootCanvas.get();
}

unsigned short ZenDirector::depth() const
{
    return m_state->depth;
}

unsigned long ZenDirector::isClosed() const
{
    return m_state->closed;
}

unsigned long ZenDirector::redrawsWhole() const
{
    return m_state->redrawsWhole;
}

unsigned long ZenDirector::defaultColormap(unsigned int& size) const
{
    // The number of entries follows from the depth: 8 bits give 256. The depth must be less than
    // the number of bits in an unsigned int.
    size = 1u << m_state->depth;
    return m_state->colormap;
}

void* ZenDirector::defaultVisual() const
{
    return m_state->visual;
}

ZenMessageDatabase* ZenDirector::messages() const
{
    return m_state->messages.get();
}

ZenKey* ZenDirector::language() const
{
    return m_state->language;
}

const ZenPick3d& ZenDirector::pick3dRecord() const
{
    return m_state->pick;
}

void ZenDirector::setPick3dRecord(const ZenScene*, ZenPickType type, const ZenActor* actor, const ZenPolygon* polygon,
                                  const Zen3dPoint* point, const long first, const long second)
{
    // Replaces the whole record, so nothing of an earlier pick remains. Without a point, a default
    // Zen3dPoint is stored. References from pick3dRecord() show the new values at once.
    m_state->pick = {actor, polygon, type, first, second, point ? *point : Zen3dPoint()};
}

ZenStage* ZenDirector::highlightedStage() const
{
    return m_state->highlightedStage;
}

ZenTheater* ZenDirector::highlightedTheater() const
{
    return m_state->highlightedTheater;
}

void ZenDirector::setHighlighted(ZenStage* stage, ZenTheater* theater)
{
    // Both are set together, so a stage never stays paired with the theater of an earlier
    // highlight.
    m_state->highlightedStage = stage;
    m_state->highlightedTheater = theater;
}

unsigned short ZenDirector::glVersion() const
{
    return m_state->glVersion;
}
