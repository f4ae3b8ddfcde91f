/*
 * Holds the text of a label in a 3D scene, with its layout, cursor, selection and the range of
 * characters that shows. Setters change members between beginDrawing() and flushDrawing(), and
 * m_brackets counts how deeply these are nested, so that several changes cost one layout by
 * updateLabel(). Drawing then uses the finished layout. Positions lie between characters, from 0
 * up to the length of the text; the selection may be set to anything and is checked where it is
 * used.
 */
#include "display/vector_font.h"
#include "stream/field.h"
#include "stream/items.h"

#include <zen/color.h>
#include <zen/director.h>
#include <zen/font.h>
#include <zen/label3d.h>
#include <zen/makeup.h>
#include <zen/report.h>
#include <zen/scene.h>
#include <zen/stream.h>
#include <zen/theater.h>
#include <zen/watch.h>

#include <algorithm>
#include <limits>

static const zeninitZen3dLabel registration("Zen3dLabel", "Zen3dActor");

float _ZenFilledBezierHeight_ = 0.1f;

Zen3dLabel::Zen3dLabel(ZenDirector* director, const Zen3dPoint& origin, const char* text, ZenMakeUp* makeUp) :
    ZenActorClass(director, makeUp), m_origin(origin)
{
    store(text);
    m_cursor = length();
    makeSelectionMakeUp();
    Zen3dLabel::updateLabel();
}

Zen3dLabel::Zen3dLabel(const Zen3dLabel& other) :
    ZenActorClass(other), m_text(other.m_text), m_cursor(other.m_cursor), m_visible(other.m_visible),
    m_cursorShown(other.m_cursorShown), m_origin(other.m_origin), m_height(other.m_height),
    m_expansion(other.m_expansion), m_spacing(other.m_spacing), m_up(other.m_up), m_base(other.m_base),
    m_path(other.m_path), m_horizontal(other.m_horizontal), m_vertical(other.m_vertical),
    m_selectionMakeUp(other.m_selectionMakeUp)
{
    // within() measures the text of this label, which the initialiser list has copied by now. The
    // selection is not copied.
    m_textPosition = within(other.m_textPosition);
    Zen3dLabel::updateLabel();
}

Zen3dLabel::~Zen3dLabel()
{
    leaveContainer();
}

// Null becomes an empty text, and anything beyond 32767 characters is cut off. The cursor, text
// position and selection stay as they are, so callers must adjust them afterwards.
void Zen3dLabel::store(const char* text)
{
    constexpr auto most = static_cast<std::size_t>(std::numeric_limits<short>::max());
    m_text = text ? text : "";
    m_text.resize(std::min(m_text.size(), most)); // positions have the type short
}

void Zen3dLabel::makeSelectionMakeUp()
{
    // Culling is switched off on top of the magenta makeup.
    ZenMakeUp* const magenta = director()->makeUpForeground(makeUp(), director()->color("magenta", 0));
    m_selectionMakeUp = director()->makeUpCull(magenta, ZenCullNone);
}

short Zen3dLabel::within(short position) const
{
    // The length itself is allowed, as the place behind the last character. For "abc", 5 becomes 3
    // and -1 becomes 0.
    return std::clamp<short>(position, 0, length());
}

// Changes between beginDrawing() and flushDrawing() become visible. In nested calls, the last flushDrawing() lays out
// the characters.

void Zen3dLabel::beginDrawing(unsigned long links)
{
    // Without this reset, the calls left open would keep the count above 0, and flushDrawing()
    // would never lay out the characters again.
    if (getTheater() && !getTheater()->isDrawing()) // abortDrawing() has ended all open calls
        m_brackets = 0;
    ++m_brackets;
    Zen3dActor::beginDrawing(links);
}

void Zen3dLabel::flushDrawing(unsigned long links)
{
    // A flush without a matching begin leaves the count at 0 and still lays out the label.
    if (m_brackets > 0)
        --m_brackets;
    if (m_brackets == 0) {
        updateLabel();
        dropPictures();
    }
    // Comes after the layout, so that what becomes visible already has the new one.
    Zen3dActor::flushDrawing(links);
}

// Inside an outer beginDrawing(), the flush here only lowers the count, and the layout waits for
// the outer one. Most callers compare first, to save a layout when nothing changes.
template<class Value>
void Zen3dLabel::redraw(Value& member, const Value& value)
{
    beginDrawing(1);
    member = value;
    flushDrawing(1);
}

void Zen3dLabel::setHeight(const float& height)
{
    if (height != m_height)
        redraw(m_height, height);
}

void Zen3dLabel::setExpansionFactor(const float& factor)
{
    if (factor != m_expansion)
        redraw(m_expansion, factor);
}

void Zen3dLabel::setSpacingFactor(const float& factor)
{
    if (factor != m_spacing)
        redraw(m_spacing, factor);
}

void Zen3dLabel::setUpVector(const Zen3dVector& up)
{
    redraw(m_up, up);
}

void Zen3dLabel::setBaseVector(const Zen3dVector& base)
{
    redraw(m_base, base);
}

void Zen3dLabel::setLabelPath(const ZenFontPath& path)
{
    if (path != m_path)
        redraw(m_path, path);
}

void Zen3dLabel::setHorizontalAlignment(const ZenFontHAlign& alignment)
{
    if (alignment != m_horizontal)
        redraw(m_horizontal, alignment);
}

void Zen3dLabel::setVerticalAlignment(const ZenFontVAlign& alignment)
{
    if (alignment != m_vertical)
        redraw(m_vertical, alignment);
}

void Zen3dLabel::setLabel(const char* text)
{
    if (!text)
        text = "";
    if (m_text == text)
        return;
    // Flushing may run code of the application that deletes this label, so no member may be used
    // afterwards before this has been tested.
    const ZenWatch<ZenActor> exists(this);
    const short before = length();
    beginDrawing(1);
    store(text);
    m_selectionStart = m_selectionEnd = -1;
    m_cursor = std::min(m_cursor, length());
    m_textPosition = std::min(m_textPosition, length());
    // Worked out before the flush, while the members surely exist. From "abc" to "xyz" it is
    // false, since only the number of characters counts, and it is also false when a fixed number
    // of characters shows.
    const bool isResized = length() != before && m_visible == -1;
    flushDrawing(1);
    if (exists && isResized && getTheater())
        getTheater()->contentsChanged();
}

// Editing.

void Zen3dLabel::setCursorPosition(short position)
{
    if (position != m_cursor)
        redraw(m_cursor, within(position));
}

void Zen3dLabel::showCursor(unsigned long on)
{
    if (on != m_cursorShown)
        redraw(m_cursorShown, on);
}

void Zen3dLabel::setTextPosition(short position)
{
    if (position != m_textPosition)
        redraw(m_textPosition, within(position));
}

void Zen3dLabel::visibleChar(short count)
{
    if (count == m_visible)
        return;
    beginDrawing(1);
    m_visible = count;
    // Puts the cursor at the start of the visible range, where showsCursor() accepts it.
    m_cursor = m_textPosition;
    flushDrawing(1);
}

void Zen3dLabel::setStartSelection(short start)
{
    if (start != m_selectionStart)
        redraw(m_selectionStart, start);
}

void Zen3dLabel::setSelection(short start, short end)
{
    if (start == m_selectionStart && end == m_selectionEnd)
        return;
    beginDrawing(1);
    m_selectionStart = start;
    m_selectionEnd = end;
    flushDrawing(1);
}

void Zen3dLabel::removeSelection()
{
    // setSelection() stores its arguments unchecked, so a missing, empty, reversed or too long
    // selection ends here.
    if (m_selectionStart < 0 || m_selectionStart >= m_selectionEnd || m_selectionEnd > length())
        return;
    beginDrawing(1);
    m_text.erase(static_cast<std::size_t>(m_selectionStart),
                 static_cast<std::size_t>(m_selectionEnd - m_selectionStart));
    // Erasing 2 to 4 from "abcdef" leaves "abef", with the cursor and both ends of the selection
    // at 2, which makes the selection empty.
    m_cursor = m_selectionEnd = m_selectionStart;
    flushDrawing(1);
}

void Zen3dLabel::selectionColor(ZenColor* color)
{
    m_selectionMakeUp = director()->makeUpForeground(makeUp(), color);
    // A colour moves no characters, so the layout can stay.
    dropPictures();
}

bool Zen3dLabel::isInSelection(short character) const
{
    // The character is counted from the first one shown, but the selection from the start of the
    // text. If the first shown is 3 and the selection goes from 4 to 6, characters 1 and 2 are in
    // it; the end is excluded.
    const int position = character + firstShown();
    return m_selectionStart != -1 && position >= m_selectionStart && position < m_selectionEnd;
}

short Zen3dLabel::shownCount() const
{
    const int rest = length() - firstShown();
    // A negative m_visible means all the rest. With 10 characters, the first shown at 7 and
    // m_visible 5, the result is 3.
    return static_cast<short>(m_visible < 0 ? rest : std::min<int>(m_visible, rest));
}

bool Zen3dLabel::showsCursor() const
{
    // Both ends count, because the cursor may stand behind the last visible character: from text
    // position 2 with 3 visible characters, it shows at 2 to 5.
    return m_visible == -1 || (m_cursor >= m_textPosition && m_cursor <= m_textPosition + m_visible);
}

// In a scene.

void Zen3dLabel::draw3d(const ZenScene* scene) const
{
    scene->string(makeUpIn(scene), m_selectionMakeUp, this);
    if (m_cursorShown && showsCursor())
        scene->line(scene->makeUp(), placed(m_cursorBottom), placed(m_cursorTop));
}

Zen3dVolume Zen3dLabel::bbox3d(unsigned long inWorld) const
{
    return Zen3dActor::inWorld(m_box, inWorld);
}

unsigned long Zen3dLabel::contains3d(const Zen2dPoint& point, const ZenScene* scene) const
{
    return ZenActor::contains3d(point, scene) && pointToPosition(point, scene) != -1;
}

// The record, which has no cursor and no selection.

void Zen3dLabel::write(ZenOStream& out) const
{
    Zen3dActor::write(out);
    out.writeComments("Zen3dLabel class", 1);
    out << m_text.c_str();
    // The reading constructor expects these keys in this order, so a change here needs the same
    // change there.
    const auto line = [&](const char* key, const auto& value) { ZenWriteField(out, key, value, ""); };
    line("origin\t\t", m_origin);
    line("height\t\t", m_height);
    line("expansion\t", m_expansion);
    line("spacing\t\t", m_spacing);
    line("upVector\t", m_up);
    line("baseVector\t", m_base);
    line("path\t\t", static_cast<unsigned int>(m_path));
    line("alignmentH\t", static_cast<unsigned int>(m_horizontal));
    line("alignmentV\t", static_cast<unsigned int>(m_vertical));
    out << m_visible << m_textPosition << m_selectionMakeUp;
}

Zen3dLabel::Zen3dLabel(ZenIStream& in) : ZenActorClass(in)
{
    // Made before reading, so that the selection keeps a makeup if the record supplies none.
    makeSelectionMakeUp();
    ZenText text;
    in >> text;
    store(text);
    m_cursor = length();
    // A value that is lacking keeps what it had and counts as read. A wrong key is reported; when
    // this returns false, the chain below stops and the remaining values keep their defaults.
    const auto read = [&in](const char* key, auto& value) {
        if (ZenIsLacking(in))
            return true;
        const std::string word = ZenReadWord(in.in());
        if (word != key)
            return ZenError("Zen3dLabel : ZenIStream : Bad key (%s %s).\n", key, word.c_str()) != 0;
        ZenReadValues(in.in(), value);
        return true;
    };
    // The enumerations are stored as numbers. These start from the present members, so a field
    // that is not read changes nothing.
    unsigned int path = m_path, horizontal = m_horizontal, vertical = m_vertical;
    const bool isWhole = read("origin", m_origin) && read("height", m_height) && read("expansion", m_expansion) &&
                         read("spacing", m_spacing) && read("upVector", m_up) && read("baseVector", m_base) &&
                         read("path", path) && read("alignmentH", horizontal) && read("alignmentV", vertical);
    m_path = ZenFontPath(path);
    m_horizontal = ZenFontHAlign(horizontal);
    m_vertical = ZenFontVAlign(vertical);
    if (isWhole) {
        ZenMakeUp* makeUp = nullptr;
        in >> m_visible >> m_textPosition >> makeUp;
        m_textPosition = within(m_textPosition);
        // Any negative count becomes -1, the value that showsCursor() and setLabel() compare with.
        m_visible = std::max<short>(m_visible, -1);
        if (makeUp)
            m_selectionMakeUp = makeUp;
    }
    Zen3dLabel::updateLabel();
}
