/*
 * Shows one of four bitmaps, for normal, inverted, highlighted, and inverted and highlighted at
 * once. They lie in m_pictures at isOn + 2 * isLit, and show() finds a substitute where one is
 * missing. invert() and setHighlighted() work with pictures only if the matching flag from
 * setState() is set, and otherwise leave the effect to the base class.
 */
#include <zen/canvas.h>
#include <zen/icon_states.h>
#include <zen/makeup.h>
#include <zen/report.h>
#include <zen/stage.h>
#include <zen/stream.h>

#include <algorithm>

static const zeninitZenIconStates registration("ZenIconStates", "ZenReliefLabel");

ZenIconStates::ZenIconStates(ZenDirector* director, const Zen2dRect& rect, const char* label, ZenBitmap* normal,
                             ZenBitmap* inverted, ZenBitmap* highlighted, ZenBitmap* invertedHighlighted,
                             ZenPosition position, unsigned short thickness, unsigned short space, ZenMakeUp* makeUp) :
    ZenActorClass(director, rect, label, normal, position, thickness, space, makeUp),
    m_pictures{normal, inverted, highlighted, invertedHighlighted}
{
}

// The base constructor runs before m_pictures is filled, so the size found there cannot take
// account of the other three bitmaps.
ZenIconStates::ZenIconStates(ZenDirector* director, const Zen2dPoint& origin, const char* label, ZenBitmap* normal,
                             ZenBitmap* inverted, ZenBitmap* highlighted, ZenBitmap* invertedHighlighted,
                             ZenPosition position, unsigned short thickness, unsigned short space, ZenMakeUp* makeUp) :
    ZenActorClass(director, origin, label, normal, position, thickness, space, makeUp),
    m_pictures{normal, inverted, highlighted, invertedHighlighted}
{
    fitToContents(); // again, since the normal bitmap may be missing
}

ZenIconStates::ZenIconStates(const ZenIconStates& other) :
    ZenActorClass(other), m_pictures(other.m_pictures), m_highlightsByBitmaps(other.m_highlightsByBitmaps),
    m_invertsByBitmaps(other.m_invertsByBitmaps)
{
    // m_isOn is not taken over from the other actor, in line with the normal picture shown here.
    showNormal();
}

ZenIconStates::ZenIconStates(ZenIStream& in) : ZenActorClass(in)
{
    in >> m_highlightsByBitmaps >> m_invertsByBitmaps;
    for (ZenFileBitmap& picture : m_pictures)
        in >> picture;
    showNormal();
}

// A new actor is not highlighted, because the pointer is elsewhere.
void ZenIconStates::showNormal()
{
    removeProperty(ZenHighlightedFlag);
    if (bitmap())
        showBitmap(m_pictures.front());
}

ZenIconStates::~ZenIconStates()
{
    leaveContainer();
}

void ZenIconStates::write(ZenOStream& out) const
{
    ZenReliefLabel::write(out);
    out.writeComments("ZenIconStates class ...", 1);
    // The stream constructor reads in this same order. m_isOn is not saved, so an actor that is
    // read shows its normal picture.
    out << m_highlightsByBitmaps << m_invertsByBitmaps;
    for (const ZenFileBitmap& picture : m_pictures)
        out << picture;
}

const char* ZenIconStates::defaultRole() const
{
    return "Toggle";
}

void ZenIconStates::setState(unsigned long invertByBitmaps, unsigned long highlightByBitmaps)
{
    m_invertsByBitmaps = invertByBitmaps;
    m_highlightsByBitmaps = highlightByBitmaps;
}

void ZenIconStates::setBitmap(ZenBitmap*)
{
    ZenError("ZenIconStates::setBitmap : Not implemented. \n");
}

Zen2dRect ZenIconStates::getLabelBitmapSizes(ZenMakeUp* makeUp) const
{
    // The first bitmap present gives the size, whichever is shown, so the size does not change
    // with the state.
    const auto first = std::find_if(m_pictures.begin(), m_pictures.end(), [](const ZenBitmap* p) { return p; });
    return ZenLabelBitmapSizes(makeUp ? makeUp : this->makeUp(), label(),
                               first == m_pictures.end() ? nullptr : static_cast<ZenBitmap*>(*first), alignement(),
                               labelBitmapSpace());
}

bool ZenIconStates::show(bool isOn, bool isLit)
{
    // The substitute differs only in the highlight: on and lit wants picture 3 and falls back to
    // 1, off and lit wants 2 and falls back to 0. On without 1 and 3 changes nothing.
    const auto& wanted = m_pictures[isOn + 2u * isLit];
    const auto& other = m_pictures[isOn + 2u * !isLit];
    const ZenBitmap* const before = bitmap();
    if (isOn && !wanted && !other)
        return false;
    const bool isNormal = !isOn && !isLit; // this state may have no bitmap
    // Off and not lit takes picture 0 even if it is null, rather than the highlighted one.
    showBitmap(wanted || isNormal ? wanted : other);
    return bitmap() != before;
}

unsigned long ZenIconStates::invertBitmaps()
{
    beginDrawing(0);
    const bool changed = show(!m_isOn, m_highlightsByBitmaps && isHighlighted());
    // The state flips only together with the picture. Otherwise invert() learns from the result
    // that it must leave the inversion to the base class.
    m_isOn ^= changed;
    flushDrawing(0);
    return changed;
}

void ZenIconStates::invert()
{
    if (!m_invertsByBitmaps)
        return ZenReliefLabel::invert();
    beginDrawing(0);
    if (!invertBitmaps())
        ZenReliefLabel::invert();
    flushDrawing(0);
}

unsigned long ZenIconStates::setHighlighted(unsigned long on, const Zen2dPoint& pointer, unsigned long redraw)
{
    if (!m_highlightsByBitmaps)
        return ZenReliefLabel::setHighlighted(on, pointer, redraw);
    // Called without a redraw, because the picture must change first; bufferedDraw() below then
    // shows the result.
    if (!ZenReliefRectangle::setHighlighted(on, pointer, 0))
        return 0;
    ZenStage* const stage = getStage();
    // A highlight that cannot be drawn now, without a stage or during its drawing, does not change
    // the picture.
    const bool isSeen = stage && redraw && !stage->isDrawing();
    if (!on) // even without a redraw: nobody would end the highlight later
        show(m_isOn, false);
    else if (isSeen)
        show(m_isOn, true);
    if (isSeen)
        stage->bufferedDraw(bbox2d(stage->transformer()));
    return isSeen;
}
