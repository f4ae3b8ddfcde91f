/*
 * Keeps and shows one line of editable text, with an optional title beside it. The setters for
 * text, cursor and selection bring positions into the range of m_text and make their changes
 * between beginDrawing and flushDrawing, so that the stage repaints. itemBBox divides the box into
 * title, field and text area; drawing, hit testing, scrolling and the focus build on it, so they
 * agree about the places. m_first is the first character shown, and drawText and positionAt both
 * measure from there.
 */
#include "display/clip_scope.h"
#include "foundation/place.h"
#include "gadgets/label_text.h"
#include "gadgets/text_editing.h"

#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/director.h>
#include <zen/font.h>
#include <zen/makeup.h>
#include <zen/messages.h>
#include <zen/stage.h>
#include <zen/stream.h>
#include <zen/text_field.h>

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <optional>

static const zeninitZenTextField registration("ZenTextField", "ZenReliefLabel");

namespace {

constexpr ZenPosition kTitleText = ZenRight; // the title's text stands next to the field
constexpr unsigned short kTitleSpace = 4;
constexpr unsigned int kRoomToType = 180; // pixels, in a fitted field without text

// Positions are int inside, but the stream and the short overloads can't hold more than 32767, so
// larger ones are capped instead of wrapping to negative numbers.
short asShort(int position)
{
    return static_cast<short>(std::min<int>(position, std::numeric_limits<short>::max()));
}

} // namespace

// m_cursor starts behind the last character, so m_text must be declared before it: members are
// initialized in the order of declaration.
ZenTextField::ZenTextField(ZenDirector* director, const Zen2dRect& rect, const char* text, unsigned short thickness,
                           ZenMakeUp* makeUp) :
    ZenActorClass(director, rect, "", nullptr, kTitleText, thickness, kTitleSpace, makeUp),
    m_text(text ? text : ""), m_cursor(length())
{
    border(0);
    allowHighlight(0);
    if (!makeUp)
        setBackground(director->color("#c19797", 0));
    m_titleMakeUp = this->makeUp();
}

ZenTextField::ZenTextField(ZenDirector* director, const Zen2dPoint& origin, const char* text, unsigned short thickness,
                           ZenMakeUp* makeUp) :
    ZenTextField(director, Zen2dRect(origin.x, origin.y, 0, 0), text, thickness, makeUp)
{
    fitToContents();
}

ZenTextField::ZenTextField(const ZenTextField& other) :
    ZenActorClass(other), m_text(other.m_text), m_cursor(other.m_cursor), m_first(other.m_first),
    m_readOnly(other.m_readOnly), m_titlePosition(other.m_titlePosition), m_titleMakeUp(other.m_titleMakeUp)
{
}

ZenTextField::ZenTextField(ZenIStream& in) : ZenActorClass(in)
{
    const char* text = "";
    in >> text;
    m_text = text ? text : "";
    m_cursor = length();
    short first = 0;
    in >> first >> m_readOnly >> m_titlePosition >> m_titleMakeUp;
    // m_first comes from the stream and indexes the text when drawing, so it is held within the
    // text just read.
    m_first = std::clamp<int>(first, 0, length());
    if (!m_titleMakeUp)
        m_titleMakeUp = makeUp();
}

ZenTextField::~ZenTextField()
{
    leaveContainer();
}

void ZenTextField::write(ZenOStream& out) const
{
    ZenReliefLabel::write(out);
    out.writeComments("ZenTextField class", 1);
    out << getText() << asShort(m_first) << m_readOnly << m_titlePosition << m_titleMakeUp;
}

const char* ZenTextField::defaultRole() const
{
    return "TextField";
}

void ZenTextField::setOverwrite(unsigned long overwrite)
{
    ZenReliefLabel::setOverwrite(overwrite);
    m_titleMakeUp->setOverwrite(overwrite);
}

void ZenTextField::setMode(ZenDrawMode mode)
{
    ZenReliefLabel::setMode(mode);
    m_titleMakeUp->setMode(mode);
}

// The member changes only between beginDrawing and flushDrawing, and the same value costs no
// redraw. Callers clamp first, as nothing is checked here.
void ZenTextField::changeText(int& member, int value)
{
    if (value == member)
        return;
    beginDrawing(0);
    member = value;
    flushDrawing(0);
}

void ZenTextField::setText(const char* text)
{
    // Compares addresses, not contents: equal text from elsewhere still clears the selection,
    // scrolls back to the start and redraws.
    if (text == getText())
        return;
    beginDrawing(0);
    m_text = std::string(text ? text : ""); // a copy: `text` may point into m_text
    m_selectionStart = m_selectionEnd = -1;
    m_cursor = std::min(m_cursor, length());
    m_first = 0;
    flushDrawing(0);
}

void ZenTextField::setValue(int value)
{
    setText(std::to_string(value).c_str());
}

void ZenTextField::setValue(float value, const char* format)
{
    setText(ZenNumberText(value, format).c_str());
}

int ZenTextField::getIntValue() const
{
    return std::atoi(getText());
}

float ZenTextField::getFloatValue() const
{
    return static_cast<float>(std::atof(getText()));
}

void ZenTextField::setCursorPosition(int position)
{
    changeText(m_cursor, std::clamp(position, 0, length()));
}

void ZenTextField::setTextPosition(int first)
{
    changeText(m_first, std::clamp(first, 0, length()));
}

void ZenTextField::showCursor(unsigned long on)
{
    if (on == m_cursorShown)
        return;
    beginDrawing(0);
    m_cursorShown = on;
    flushDrawing(0);
}

void ZenTextField::setStartSelection(int start)
{
    changeText(m_selectionStart, std::clamp(start, -1, length()));
}

void ZenTextField::setSelection(int start, int end)
{
    start = std::clamp(start, -1, length());
    end = std::clamp(end, -1, length());
    if (start == m_selectionStart && end == m_selectionEnd)
        return;
    beginDrawing(0);
    m_selectionStart = start;
    m_selectionEnd = end;
    flushDrawing(0);
}

void ZenTextField::removeSelection()
{
    beginDrawing(0);
    if (hasSelection()) {
        // The start can be -1, as setSelection allows, but erase needs an index from 0. With a
        // selection from 1 to 3, Hello becomes Hlo, and the cursor and both ends go to 1. The end
        // must not lie before the start, since a negative count would turn into a huge size_t.
        const int start = std::max(m_selectionStart, 0);
        m_text.erase(static_cast<std::size_t>(start), static_cast<std::size_t>(m_selectionEnd - start));
        m_cursor = m_selectionStart = m_selectionEnd = start;
        m_first = std::min(m_first, length());
    }
    flushDrawing(0);
}

// The server's fonts have no kerning: the width of a text is the sum of the widths of its characters.
int ZenTextField::widthOf(int start, int end) const
{
    return start < end ? static_cast<int>(makeUp()->font()->bbox(getText() + start, end - start, 0).w) : 0;
}

// Moves m_first only when needed. A position before it becomes the first character shown; for one
// behind it, the loop walks back from the position while the characters still fit. With characters
// 10 wide, a room of 95, m_first at 0 and a position of 20, nine of them fit and m_first becomes
// 11. If the walk gets back to m_first, nothing changes.
void ZenTextField::ensureVisible(int position)
{
    position = std::min(position, length());
    if (position < 0 || position == m_first)
        return;
    int first = std::min(position, m_first);
    if (position > m_first) {
        const ZenStage* const stage = getStage();
        Zen2dRect title, field, area;
        itemBBox(title, field, area, stage ? stage->transformer() : nullptr);
        const long room = long(area.w) - 2 * m_thickness;
        first = position;
        for (long width = 0; first > m_first; --first) {
            width += widthOf(first - 1, first);
            if (width > room)
                break;
        }
    }
    changeText(m_first, first);
}

// Returns the first character whose right edge lies beyond the point, without looking at the
// point's height. With the area at x 10, m_first at 0 and characters 10 wide, x 25 falls on
// character 1. A point left of the area gives m_first, one behind the text gives length(), and an
// area without size gives -1.
int ZenTextField::positionAt(const Zen2dPoint& point, const Zen2dMatrix* matrix) const
{
    Zen2dRect title, field, area;
    itemBBox(title, field, area, matrix);
    if (area.w == 0 || area.h == 0)
        return -1;
    long x = area.x;
    for (int i = m_first; i < length(); ++i) {
        x += widthOf(i, i + 1);
        if (point.x < x)
            return i;
    }
    return length();
}

int ZenTextField::positionAt(const Zen2dPoint& point) const
{
    const ZenStage* const stage = getStage();
    return positionAt(point, stage ? stage->transformer() : nullptr);
}

short ZenTextField::pointToPosition(const Zen2dPoint& point, const Zen2dMatrix* matrix) const
{
    return asShort(positionAt(point, matrix));
}

short ZenTextField::pointToPosition(const Zen2dPoint& point) const
{
    return asShort(positionAt(point));
}

void ZenTextField::locateWord(int position, int& start, int& end) const
{
    const ZenTextRange word = ZenWordAt(m_text, position);
    start = word.start;
    end = word.end;
}

void ZenTextField::locateWord(short position, short& start, short& end) const
{
    int first, last;
    locateWord(int(position), first, last);
    start = asShort(first);
    end = asShort(last);
}

void ZenTextField::setTitlePosition(ZenPosition side)
{
    change(m_titlePosition, side == ZenRight ? ZenRight : ZenLeft);
}

void ZenTextField::setTitleMakeUp(ZenMakeUp* makeUp)
{
    change(m_titleMakeUp, makeUp ? makeUp : this->makeUp());
}

void ZenTextField::setTitleFont(ZenRasterFont* font)
{
    if (font != m_titleMakeUp->font())
        setTitleMakeUp(font ? director()->makeUpFont(m_titleMakeUp, font) : nullptr);
}

// The title takes its width and the space from one side, and the text lies inside the frame with
// one more pixel in front. For a box 200 wide at x 0, a thickness of 2, a title of 50 on the left
// and a space of 4, the field starts at 54 and is 146 wide, and the text starts at 57 and is 141
// wide, less m_taken.
void ZenTextField::itemBBox(Zen2dRect& title, Zen2dRect& field, Zen2dRect& text, const Zen2dMatrix* matrix) const
{
    const Zen2dRect all = bbox2d(matrix);
    const unsigned int t = m_thickness;
    field = text = all;
    title = {};
    if (2 * t > all.w || 2 * t > all.h)
        return;
    if (hasTitle()) {
        const Zen2dRect size = getLabelBitmapSizes(m_titleMakeUp);
        const unsigned int taken = size.w + labelBitmapSpace();
        title = {all.x, all.y + static_cast<int>(all.h / 2) - static_cast<int>(size.h / 2), size.w, size.h};
        if (m_titlePosition == ZenRight && all.w > taken)
            title.x = all.right() - static_cast<int>(size.w);
        title.intersection(all);
        if (all.w <= taken)
            return;
        field.w -= taken;
        if (m_titlePosition != ZenRight)
            field.x += static_cast<int>(taken);
    }
    text = field;
    text.x += static_cast<int>(t) + 1;
    text.y += static_cast<int>(t);
    if (text.w > 2 * t + 1 && text.h > 2 * t) {
        text.w -= 2 * t + 1;
        text.h -= 2 * t;
    }
    text.intersection(field); // the frame may leave no room for text
    // Limited to what is there, since the unsigned width would wrap below 0.
    text.w -= std::min(text.w, m_taken);
}

void ZenTextField::draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    Zen2dRect title, field, text;
    itemBBox(title, field, text, matrix);
    if (field.w && field.h)
        canvas->reliefRectangle(makeUp(), m_relief[Face], m_relief[Dark], m_relief[Light], field, m_thickness, border(),
                                nullptr);
    if (text.w && text.h)
        drawText(text, canvas, matrix, canvas->getClip());
    drawTitle(canvas, title);
}

void ZenTextField::drawTitle(ZenCanvas* canvas, const Zen2dRect& title) const
{
    if (title.w && title.h)
        canvas->clipStringBitmap(m_titleMakeUp, title, label() ? ZenGetMessage(director(), label()) : nullptr, bitmap(),
                                 0, 0, alignement(), ZenRight, 1, labelBitmapSpace(), 1, nullptr);
}

// Only what can be seen is measured and drawn, however long the text is.
void ZenTextField::drawText(const Zen2dRect& area, ZenCanvas* canvas, const Zen2dMatrix*, const Zen2dRegion*) const
{
    const Zen2dRect& extents = ZenExtentsOf(makeUp()->font());
    const int height = static_cast<int>(extents.h), descent = extents.bottom();
    // Centres the line by its height. With the area at y 10 and 30 high, a height of 14 and a
    // descent of 3, the baseline is 29 and the line runs from 18 to 32, around the middle at 25.
    const int baseline = area.y + static_cast<int>(area.h / 2) + height / 2 - descent;
    const int top = baseline - height + descent, bottom = baseline + descent;

    // Stops behind the first character that passes the right edge, so that one is still drawn in
    // part: an area 25 wide takes three characters of 10.
    int end = m_first, width = 0;
    while (end < length() && width <= static_cast<int>(area.w))
        width += widthOf(end, end + 1), ++end;
    const auto placeOf = [&](int position) { return area.x + widthOf(m_first, std::min(position, end)); };

    // Text that is too long is clipped at the frame. The cursor may cover the frame, but nothing outside the field.
    const bool isCut = end > m_first && (static_cast<int>(area.w) < width || static_cast<int>(area.h) < height);
    const unsigned int frame = 2u * m_thickness;
    // Undoes the insets of itemBBox: an area at 57 and 141 wide with a thickness of 2 gives back
    // 54 and 146.
    const Zen2dRect field(area.x - m_thickness - 1, area.y - m_thickness, area.w + frame + 1, area.h + frame);
    // Lives to the end of the method, so the clip holds for the selection, the text and the
    // cursor.
    std::optional<ZenClipScope> inner;
    if (isCut || m_cursorShown)
        if (!inner.emplace(canvas, isCut ? area : field))
            return;
    if (hasSelection() && m_first < m_selectionEnd) {
        const int left = placeOf(std::max(m_selectionStart, m_first)), right = placeOf(m_selectionEnd);
        Zen2dRect selected(left, top, static_cast<unsigned int>(std::max(right - left, 0)),
                           static_cast<unsigned int>(height));
        selected.intersection(area);
        if (selected.w && selected.h)
            canvas->rectangle(m_relief[Sunken], selected, 1, nullptr);
    }
    if (end > m_first)
        canvas->string(isSensitive() ? makeUp() : grayMakeUp(), {area.x, baseline}, getText() + m_first, end - m_first,
                       ZenLeft, -1, nullptr);
    if (m_cursorShown && (m_text.empty() || (m_first <= m_cursor && m_cursor <= end))) {
        const int x = placeOf(m_cursor);
        canvas->line(makeUp(), {x, bottom}, {x, top}, nullptr);
        canvas->line(makeUp(), {x - 2, top}, {x + 2, top}, nullptr);
        canvas->line(makeUp(), {x - 2, bottom}, {x + 2, bottom}, nullptr);
    }
}

void ZenTextField::fitToContents()
{
    beginDrawing(1);
    // A space stands in for an empty text, so that the field gets the height of a line.
    const char* const line = m_text.empty() ? " " : getText();
    const Zen2dRect text = ZenLabelBitmapSizes(makeUp(), line, nullptr, alignement(), labelBitmapSpace());
    const Zen2dRect title = hasTitle() ? getLabelBitmapSizes(m_titleMakeUp) : Zen2dRect();
    // Leaves enough for ensureVisible, which takes 2 * m_thickness off the text area once more.
    // Without a title and with m_taken at 0, a text 70 wide and a thickness of 2 give a field of
    // 80, a text area of 75 and a room of 71.
    const unsigned int around = 4u * m_thickness, cursors = 2; // room for the cursor before and behind the text
    m_rect.w = m_text.empty() ? kRoomToType : static_cast<unsigned int>(widthOf(0, length()));
    m_rect.w += around + cursors + m_taken;
    if (hasTitle())
        m_rect.w += title.w + labelBitmapSpace();
    m_rect.h = std::max(text.h, title.h) + around;
    m_first = 0;
    flushDrawing(1);
}

void ZenTextField::flushDrawing(unsigned long links)
{
    ZenStage* const stage = getStage();
    // ZenForgetUpdateDrawing stands first, so it is called even without a stage. When neither test
    // holds, the field is invalidated and the stage flushed at once, without the base class.
    if (ZenForgetUpdateDrawing() || !stage)
        return ZenReliefLabel::flushDrawing(links);
    stage->invalidate(this, links);
    stage->flushAtOnce();
}

void ZenTextField::drawFocus2d(ZenCanvas* canvas, const ZenMakeUp* makeUp, const Zen2dMatrix* matrix) const
{
    Zen2dRect title, field, text;
    itemBBox(title, field, text, matrix);
    canvas->rectangle(makeUp, field, 0, nullptr);
    canvas->rectangle(makeUp, field.grown(1), 0, nullptr);
}

void ZenTextField::computeFocusRegion2d(Zen2dRegion& region, const Zen2dMatrix* matrix) const
{
    Zen2dRect title, field, text;
    itemBBox(title, field, text, matrix);
    if (field.h < 8) {
        region.extendBy(field);
        return;
    }
    // Covers just the edges, where drawFocus2d puts its two outlines, and not the inside. The
    // unsigned field.h - 3 can't wrap, as fields lower than 8 were handled above.
    for (const Zen2dRect& strip :
         {Zen2dRect(field.x - 1, field.y - 1, field.w + 2, 2), Zen2dRect(field.x - 1, field.bottom(), field.w + 2, 2),
          Zen2dRect(field.x - 1, field.y + 2, 2, field.h - 3), Zen2dRect(field.right(), field.y + 2, 2, field.h - 3)})
        region.extendBy(strip);
}
