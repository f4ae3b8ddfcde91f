/*
 * Measures and draws a text, a bitmap or both, on a relief rectangle that can be hidden. Measuring
 * and drawing both pass the label through ZenGetMessage(), so a fitted rectangle suits the text
 * that is shown, while the label itself is stored untranslated. The position decides whether text
 * and bitmap are stacked, set side by side or laid over each other.
 */
#include "foundation/place.h"
#include "gadgets/label_text.h"

#include <zen/canvas.h>
#include <zen/makeup.h>
#include <zen/messages.h>
#include <zen/relief.h>
#include <zen/stream.h>

#include <algorithm>

static const zeninitZenReliefLabel registration("ZenReliefLabel", "ZenReliefRectangle");

Zen2dRect ZenLabelBitmapSizes(ZenMakeUp* makeUp, const char* label, const ZenBitmap* bitmap, ZenPosition position,
                              unsigned short space)
{
    return ZenShownSizes(makeUp, label ? ZenGetMessage(makeUp->director(), label) : nullptr, bitmap, position, space);
}

Zen2dRect ZenShownSizes(const ZenMakeUp* makeUp, const char* shown, const ZenBitmap* bitmap, ZenPosition position,
                        unsigned short space)
{
    long textWidth = 0, textHeight = 0;
    // An empty text must be caught here, because ZenLabelText counts one line even for it and
    // would give it a height.
    if (shown && *shown) {
        const ZenLabelText text(makeUp->font(), shown, 0, 1);
        textWidth = text.width();
        textHeight = text.height();
    }
    const long bitmapWidth = bitmap ? static_cast<long>(bitmap->width()) : 0;
    const long bitmapHeight = bitmap ? static_cast<long>(bitmap->height()) : 0;
    // Begins with text and bitmap over each other, where the larger measure counts; the other
    // positions replace one measure by a sum. A text of 40 x 12 and a bitmap of 16 x 16 with space
    // 4 need 40 x 16 for ZenCentre, 40 x 32 for ZenTop and 60 x 16 side by side.
    long width = std::max(textWidth, bitmapWidth), height = std::max(textHeight, bitmapHeight);
    if (position == ZenTop || position == ZenBottom)
        height = textHeight + space + bitmapHeight;
    else if (position != ZenCentre)
        width = textWidth + space + bitmapWidth;
    return {0, 0, static_cast<unsigned int>(width), static_cast<unsigned int>(height)};
}

ZenReliefLabel::ZenReliefLabel(ZenDirector* director, const Zen2dRect& rect, const char* label, ZenBitmap* bitmap,
                               ZenPosition position, unsigned short thickness, unsigned short space,
                               ZenMakeUp* makeUp) :
    ZenActorClass(director, rect, thickness, makeUp),
    m_label(label ? label : ""), m_position(position), m_bitmap(bitmap), m_space(space)
{
    allowHighlight(1);
}

ZenReliefLabel::ZenReliefLabel(ZenDirector* director, const Zen2dPoint& origin, const char* label, ZenBitmap* bitmap,
                               ZenPosition position, unsigned short thickness, unsigned short space,
                               ZenMakeUp* makeUp) :
    ZenReliefLabel(director, Zen2dRect(origin.x, origin.y, 0, 0), label, bitmap, position, thickness, space, makeUp)
{
    // Fitting reads the label, the bitmap, the makeup and the thickness, so it has to follow the
    // delegated constructor, which sets them.
    fitToContents();
}

ZenReliefLabel::ZenReliefLabel(const ZenReliefLabel& other) :
    ZenActorClass(other), m_label(other.m_label), m_position(other.m_position), m_bitmap(other.m_bitmap),
    m_space(other.m_space), m_showsBackground(other.m_showsBackground), m_attached(other.m_attached)
{
}

ZenReliefLabel::ZenReliefLabel(ZenIStream& in) : ZenActorClass(in), m_position(ZenCentre), m_space(0)
{
    // The order of the fields must match write(), which also passes both flags as unsigned long.
    unsigned long showsBackground = m_showsBackground, isAttached = m_attached;
    in >> m_label >> m_position >> m_space >> showsBackground >> isAttached >> m_bitmap;
    m_showsBackground = showsBackground;
    m_attached = isAttached;
}

ZenReliefLabel::~ZenReliefLabel()
{
    // At this point virtual calls still reach this class; in the destructor of the base they no
    // longer would.
    leaveContainer();
}

void ZenReliefLabel::write(ZenOStream& out) const
{
    ZenReliefRectangle::write(out);
    out.writeComments("ZenReliefLabel class", 1);
    const unsigned long showsBackground = m_showsBackground, isAttached = m_attached;
    out << m_label.orEmpty() << m_position << m_space << showsBackground << isAttached << m_bitmap;
}

const char* ZenReliefLabel::defaultRole() const
{
    return "Button";
}

// A label without a background has nothing that could light up.
unsigned long ZenReliefLabel::setHighlighted(unsigned long on, const Zen2dPoint& pointer, unsigned long redraw)
{
    return m_showsBackground ? ZenReliefRectangle::setHighlighted(on, pointer, redraw) : 0;
}

void ZenReliefLabel::setBitmap(ZenBitmap* bitmap)
{
    change(m_bitmap, bitmap);
}

void ZenReliefLabel::showBitmap(const ZenFileBitmap& bitmap)
{
    m_bitmap = bitmap;
}

void ZenReliefLabel::setLabel(const char* label)
{
    // The rectangle keeps its size when the label changes; fitToContents() adapts it.
    beginDrawing(1);
    m_label = label;
    flushDrawing(1);
}

void ZenReliefLabel::setAlignement(ZenPosition position)
{
    change(m_position, position);
}

void ZenReliefLabel::setLabelBitmapSpace(unsigned short space)
{
    change(m_space, space);
}

void ZenReliefLabel::showBackground(unsigned long on)
{
    // This has to precede the change of the flag, after which setHighlighted() would do nothing
    // and the highlight would stay.
    if (!on)
        setHighlighted(0, {}, 0); // without a background, the label ignores that the pointer leaves
    change(m_showsBackground, on != 0);
}

void ZenReliefLabel::attach(unsigned long on)
{
    change(m_attached, on != 0);
}

Zen2dRect ZenReliefLabel::getLabelBitmapSizes(ZenMakeUp* makeUp) const
{
    return ZenLabelBitmapSizes(makeUp ? makeUp : this->makeUp(), m_label, m_bitmap, m_position, m_space);
}

void ZenReliefLabel::fitToContents()
{
    const Zen2dRect contents = getLabelBitmapSizes(nullptr);
    // The thickness counts twice at each end, once for the bevel and once for a margin. With
    // thickness 2, contents of 60 x 16 give a rectangle of 68 x 24, of which draw2d() leaves 64 x
    // 20 inside the bevels.
    const unsigned int around = 4u * m_thickness;
    change(m_rect, Zen2dRect(m_rect.x, m_rect.y, contents.w + around, contents.h + around));
}

void ZenReliefLabel::draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    if (m_showsBackground)
        ZenReliefRectangle::draw2d(canvas, matrix);

    Zen2dRect inside = bbox2d(matrix);
    // If the bevels leave no room, the contents are not drawn, and `inside` remains the whole box
    // for the selection frame below.
    const unsigned int bevels = 2u * m_thickness;
    if (bevels < inside.w && bevels < inside.h) {
        const Zen2dPoint origin = ZenPlace(long(inside.x) + m_thickness, long(inside.y) + m_thickness);
        inside = Zen2dRect(origin.x, origin.y, inside.w - bevels, inside.h - bevels);
        const char* const text = m_label ? ZenGetMessage(director(), m_label) : nullptr;
        const ZenPosition alignment = m_bitmap && m_attached ? ZenCentre : ZenLeft;
        canvas->clipStringBitmap(makeUp(), inside, text, m_bitmap, 0, 0, m_position, alignment, m_attached, m_space, 1,
                                 nullptr);
    }
    // Without a background there is no relief that could show the selection, so a frame does.
    if (!m_showsBackground && isSelected())
        canvas->rectangle(makeUp(), inside, 0, nullptr);
}
