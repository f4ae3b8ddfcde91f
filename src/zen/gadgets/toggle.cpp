/*
 * Shows a label with a box or a diamond beside it, which carries a mark while the toggle is
 * inverted. The size is that of the label plus the room for the box, and draw2d() divides the area
 * again between the two. The marks have make-ups of their own, derived from the toggle's make-up,
 * which must follow changes of drawing mode and overwriting.
 */
#include "foundation/place.h"
#include "gadgets/label_text.h"

#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/director.h>
#include <zen/font.h>
#include <zen/makeup.h>
#include <zen/messages.h>
#include <zen/stream.h>
#include <zen/toggle.h>

#include <algorithm>
#include <iterator>

static const zeninitZenToggle registration("ZenToggle", "ZenReliefLabel");

ZenToggle::ZenToggle(ZenDirector* director, const Zen2dRect& rect, const char* label, ZenBitmap* bitmap,
                     ZenPosition position, unsigned short thickness, unsigned short space, ZenMakeUp* makeUp) :
    ZenActorClass(director, rect, label, bitmap, position, thickness, space, makeUp)
{
    // The given width is kept, but the height becomes that of the box or of the font, whichever is
    // larger: 16 for a box of 16 and a font of 14.
    m_rect.h = std::max(static_cast<unsigned int>(m_checkSize), ZenExtentsOf(this->makeUp()->font()).h);
    m_keepsColors = true;
    computeToggleMakeUps();
}

ZenToggle::ZenToggle(ZenDirector* director, const Zen2dPoint& origin, const char* label, ZenBitmap* bitmap,
                     ZenPosition position, unsigned short thickness, unsigned short space, ZenMakeUp* makeUp) :
    ZenActorClass(director, origin, label, bitmap, position, thickness, space, makeUp)
{
    // The base class has sized the label; this adds the box, and must run once only.
    growToContents();
    m_keepsColors = true;
    computeToggleMakeUps();
}

ZenToggle::ZenToggle(const ZenToggle& other) :
    ZenActorClass(other), m_diamond(other.m_diamond), m_checkSize(other.m_checkSize), m_margin(other.m_margin),
    m_checkMakeUp(other.m_checkMakeUp), m_radioMakeUp(other.m_radioMakeUp)
{
    m_keepsColors = true;
}

ZenToggle::ZenToggle(ZenIStream& in) : ZenActorClass(in)
{
    // Both are read into locals first, because computeToggleMakeUps() below overwrites the
    // members. A null from the stream leaves the default red or blue in place.
    ZenMakeUp *check = nullptr, *radio = nullptr;
    in >> m_diamond >> m_checkSize >> m_margin >> check >> radio;
    m_colorsExchanged = false;
    m_keepsColors = true;
    computeMakeUps();
    computeToggleMakeUps();
    if (check)
        m_checkMakeUp = check;
    if (radio)
        m_radioMakeUp = radio;
}

ZenToggle::~ZenToggle()
{
    leaveContainer();
}

void ZenToggle::write(ZenOStream& out) const
{
    ZenReliefLabel::write(out);
    out.writeComments("ZenToggle class", 1);
    // The stream constructor reads these values in the same order.
    out << m_diamond << m_checkSize << m_margin << m_checkMakeUp << m_radioMakeUp;
}

void ZenToggle::computeToggleMakeUps()
{
    const auto inColor = [this](const char* name) {
        return director()->makeUpForeground(makeUp(), director()->color(name, 0));
    };
    m_checkMakeUp = inColor("red");
    m_radioMakeUp = inColor("blue");
}

void ZenToggle::setOverwrite(unsigned long overwrite)
{
    ZenReliefLabel::setOverwrite(overwrite);
    m_checkMakeUp->setOverwrite(overwrite);
    m_radioMakeUp->setOverwrite(overwrite);
}

void ZenToggle::setMode(ZenDrawMode mode)
{
    ZenReliefLabel::setMode(mode);
    m_checkMakeUp->setMode(mode);
    m_radioMakeUp->setMode(mode);
}

void ZenToggle::invert()
{
    beginDrawing(1);
    // Being inverted is the on state of the toggle; draw2d() reads it to decide on the mark.
    setInverted(!isInverted());
    flushDrawing(1);
}

const char* ZenToggle::defaultRole() const
{
    return "Toggle";
}

void ZenToggle::useDiamond(unsigned long on)
{
    change(m_diamond, on);
}

void ZenToggle::setCheckSize(unsigned long side)
{
    change(m_checkSize, side);
}

void ZenToggle::margin(unsigned short pixels)
{
    change(m_margin, pixels);
}

void ZenToggle::growToContents()
{
    // Adds to the present width, so each call widens the toggle. With a box of 16 and a margin of
    // 4, a label of 60 by 14 becomes 80 by 16, and a second call would make it 100 wide. Call it
    // only after the base class has set the size anew.
    m_rect.w += static_cast<unsigned int>(m_checkSize) + m_margin;
    m_rect.h = std::max(m_rect.h, static_cast<unsigned int>(m_checkSize));
}

void ZenToggle::fitToContents()
{
    beginDrawing(1);
    // Must come before growToContents(), which builds on the size of the label alone.
    ZenReliefLabel::fitToContents();
    growToContents();
    flushDrawing(1);
}

void ZenToggle::draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    const Zen2dRect all = bbox2d(matrix);
    const long side = static_cast<long>(std::min<unsigned long>(m_checkSize, std::max(all.w, all.h)));
    // Computed in signed numbers and kept at 0 or more; an unsigned difference would wrap round to
    // a huge width in a narrow toggle.
    const long labelWidth = std::max(long(all.w) - side - m_margin, 0l);
    const bool textAtRight = alignement() == ZenRight;
    // In an area of 100 by 20 at the origin, with a box of 16 and a margin of 4, the box starts at
    // x 0 and the text at 20 if the text is at the right. Otherwise the text starts at 0 and the
    // box at 84. The box is at y 2 in both cases.
    const Zen2dPoint corner =
        ZenPlace(textAtRight ? all.x : long(all.x) + all.w - side, all.y + long(all.h / 2) - side / 2);
    Zen2dRect box(corner.x, corner.y, static_cast<unsigned int>(side), static_cast<unsigned int>(side));
    Zen2dRect text(textAtRight ? ZenPlace(all.x + side + m_margin, all.y).x : all.x, all.y,
                   static_cast<unsigned int>(labelWidth), all.h);
    // The box may be higher than the area, since its side is limited by the larger of width and
    // height. Parts cut down to nothing are skipped below.
    box.intersection(all);
    text.intersection(all);

    if (text.w && text.h)
        canvas->clipStringBitmap(makeUp(), text, label() ? ZenGetMessage(director(), label()) : nullptr, bitmap(), 0, 0,
                                 alignement(), ZenRight, 1, labelBitmapSpace(), 1, nullptr);
    if (box.w && box.h) {
        const ZenMakeUp* const face = m_relief[isHighlighted() ? Light : Face];
        if (m_diamond)
            canvas->reliefDiamond(makeUp(), face, m_relief[Light], m_relief[Dark], box, m_thickness, 1, nullptr);
        else
            canvas->reliefRectangle(makeUp(), face, m_relief[Light], m_relief[Dark], box, m_thickness, 1, nullptr);
        if (isInverted())
            m_diamond ? drawRadioBox(canvas, box) : drawCheckBox(canvas, box);
    }
    // Drawn last, so that the frame lies over label and box.
    if (isSelected())
        canvas->rectangle(makeUp(), all, 0, nullptr);
}

// The shapes are made for a box of 16 pixels. In a smaller box, they are cut off at its edge.
void ZenToggle::drawMark(ZenCanvas* canvas, const Zen2dRect& box, const ZenMakeUp* makeUp, const Zen2dPoint* shape,
                         unsigned int count) const
{
    // Holds the longest shape, the tick with its 17 points. A longer shape needs a larger array.
    Zen2dPoint points[17];
    std::transform(shape, shape + count, points, [&](const Zen2dPoint& p) {
        // Points are offsets from the corner of the box and are not scaled, so in a larger box the
        // mark keeps its size and stays at the top left.
        return Zen2dPoint(std::min(box.x + p.x, box.right()), std::min(box.y + p.y, box.bottom()));
    });
    canvas->polyLine(makeUp, count, points, 1, nullptr);
}

void ZenToggle::drawCheckBox(ZenCanvas* canvas, const Zen2dRect& box) const
{
    static constexpr Zen2dPoint tick[] = {{0, 7}, {3, 4}, {6, 7}, {10, 3}, {12, 3}, {12, 2}, {15, 2}, {13, 2}, {13, 3},
                                          {9, 7}, {9, 8}, {8, 8}, {8, 10}, {7, 10}, {7, 13}, {1, 7},  {0, 7}};
    drawMark(canvas, box, m_checkMakeUp, tick, std::size(tick));
}

void ZenToggle::drawRadioBox(ZenCanvas* canvas, const Zen2dRect& box) const
{
    static constexpr Zen2dPoint triangle[] = {{8, 2}, {8, 13}, {13, 7}};
    drawMark(canvas, box, m_radioMakeUp, triangle, std::size(triangle));
}
