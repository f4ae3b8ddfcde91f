/*
 * Provides an editable 3D label and the role that turns mouse and key events into edits of it. The
 * field converts its label to and from numbers, scrolls its visible part and finds the character
 * position under a point. The role sends events to its handlers, which leave changes of text,
 * cursor and selection to ZenTextEditing. WordStart, WordEnd and IsSelectingWord carry the result
 * of a multiple click over to the drag that may follow it.
 */
#include "display/key_codes.h"
#include "gadgets/text_editing.h"
#include "stage/outlive.h"

#include <zen/makeup.h>
#include <zen/scene.h>
#include <zen/stream.h>
#include <zen/text_field3d.h>
#include <zen/theater.h>

#include <cstdlib>
#include <limits>

static const zeninitZen3dTextField registration("Zen3dTextField", "Zen3dLabel");
static const zeninitZen3dTextFieldRole roleRegistration;

Zen3dTextField::Zen3dTextField(const Zen3dTextField& other) : ZenActorClass(other), m_readOnly(other.m_readOnly) {}

// Reads in the order used by write: first the part of the base class, then the flag.
Zen3dTextField::Zen3dTextField(ZenIStream& in) : ZenActorClass(in)
{
    in >> m_readOnly;
}

Zen3dTextField::~Zen3dTextField()
{
    // Done here because in the destructor of a base class virtual calls no longer reach
    // Zen3dTextField.
    leaveContainer();
}

void Zen3dTextField::write(ZenOStream& out) const
{
    Zen3dLabel::write(out);
    out.writeComments("Zen3dTextField class", 1);
    out << m_readOnly;
}

const char* Zen3dTextField::defaultRole() const
{
    return "TextField3d";
}

void Zen3dTextField::setValue(int value)
{
    setLabel(std::to_string(value).c_str());
}

void Zen3dTextField::setValue(float value, const char* format)
{
    setLabel(ZenNumberText(value, format).c_str());
}

int Zen3dTextField::getIntValue() const
{
    // Takes the number at the start of the label: "12 mm" gives 12, and a text without a leading
    // number gives 0.
    return std::atoi(getLabel());
}

float Zen3dTextField::getFloatValue() const
{
    return static_cast<float>(std::atof(getLabel()));
}

void Zen3dTextField::fitToContents()
{
    beginDrawing(1);
    setTextPosition(0);
    // The value -1 sets no limit on the visible characters and is kept as it is.
    if (m_visible != -1)
        m_visible = length();
    flushDrawing(1);
}

// Scrolls no further than needed. With a start of 2 and 5 visible characters, positions 2 to 7
// change nothing, since the cursor may stand behind the last visible character; position 8 moves
// the start to 3. A position beyond the text counts as its end.
void Zen3dTextField::ensureVisible(short position)
{
    if (position < 0 || position == m_textPosition || m_visible == -1)
        return;
    if (position < m_textPosition)
        setTextPosition(position);
    else if (position > m_textPosition + m_visible)
        setTextPosition(static_cast<short>(std::min(position, length()) - m_visible));
}

void Zen3dTextField::locateWord(short position, short& start, short& end) const
{
    const ZenTextRange word = ZenWordAt(m_text, position);
    start = static_cast<short>(word.start);
    end = static_cast<short>(word.end);
}

// The whole box counts, not only the strokes of the characters: an empty text has none.
unsigned long Zen3dTextField::contains3d(const Zen2dPoint& point, const ZenScene* scene) const
{
    return ZenActor::contains3d(point, scene);
}

// Finds the character whose cell has its middle nearest to the point, measured on the screen so
// that it also works for a turned text. Without a vector font the loop has no characters to
// compare, and the first shown position is returned.
short Zen3dTextField::positionAt(const Zen2dPoint& point, const ZenScene* scene) const
{
    const int first = firstShown(), end = makeUp()->vfont() ? first + shownCount() : first;
    int nearest = first;
    float distance = std::numeric_limits<float>::max();
    for (int i = first; i < end; ++i) {
        auto [from, to] = cellOf(static_cast<short>(i));
        for (Zen3dPoint* const place : {&from, &to}) {
            // The world matrix has to come before that of the screen, which expects world
            // coordinates.
            if (to3dWorld())
                to3dWorld()->apply(*place);
            scene->toScreen(this).apply(*place);
        }
        const auto x = static_cast<float>(point.x), y = static_cast<float>(point.y);
        const Zen3dPoint middle = from + (to - from) * 0.5f;
        const float there = (middle.x - x) * (middle.x - x) + (middle.y - y) * (middle.y - y);
        // Squared distances are enough for a comparison. On a tie the earlier character stays.
        if (there >= distance)
            continue;
        distance = there;
        // The dot product is positive when the point lies past the far end of the cell in the
        // direction of the text. For the last shown character this gives the position behind it: a
        // cell from x = 10 to 20 and a point at 25 on the same line give 5 * 10 = 50. For the
        // others, the next cell covers that space.
        const bool isBehind = (x - to.x) * (to.x - from.x) + (y - to.y) * (to.y - from.y) > 0;
        nearest = i + (isBehind && i + 1 == end);
    }
    return static_cast<short>(nearest);
}

static const char* ZenTextOf(const Zen3dTextField* field)
{
    return field->getLabel();
}

static void ZenSetText(Zen3dTextField* field, const char* text)
{
    field->setLabel(text);
}

using Editing = ZenTextEditing<Zen3dTextField>;

const char* Zen3dTextFieldRole::className() const
{
    return "TextField3d";
}

unsigned long Zen3dTextFieldRole::input3d(ZenActor* actor, const ZenEvent& event, ZenTheater* theater, ZenScene* scene)
{
    auto* const field = dynamic_cast<Zen3dTextField*>(actor);
    if (!field || field->readOnly())
        return 0;
    // Multiple clicks have a meaning for button 1 alone; with button 2, a quick second click
    // pastes once more.
    if (event.type == ZenMultiClick && event.code != ZenButton1)
        return input3d(actor, asPress(event), theater, scene);
    switch (event.type) {
    case ZenButtonDown:
        return handleButtonDown(field, event, scene);
    case ZenButtonDragged:
        return handleButtonDragged(field, event, scene);
    case ZenButtonUp:
        return handleButtonUp(field, event, scene);
    case ZenMultiClick:
        // Counts above 2 all select the whole text, so a fourth click changes nothing.
        return event.count == 2 ? handleDoubleClick(field, event) : handleTripleClick(field, event);
    case ZenKeyDown:
        return handleKeyDown(field, event);
    case ZenKeyUp:
        // Return takes effect when the key is released, not when it is pressed.
        if (event.code == ZenReturnKey)
            validate(theater, scene, field);
        return 1;
    case ZenEnterActor:
    case ZenLeaveActor:
        return 1;
    case ZenFocusIn:
    case ZenFocusOut:
        field->showCursor(event.type == ZenFocusIn);
        return 1;
    default:
        return 0;
    }
}

void Zen3dTextFieldRole::validate(ZenTheater* theater, ZenScene*, Zen3dTextField* field)
{
    // The focus moves on only if the field is still in a theater by then.
    const auto leave = [=] { field->getTheater() ? theater->moveFocusAfter() : void(); };
    if (ZenOutlive(theater, field, leave))
        theater->callCallback(field);
}

const char* Zen3dTextFieldRole::check(Zen3dTextField* field, unsigned short character)
{
    return Editing::insert(field, character) ? field->getLabel() : nullptr;
}

unsigned long Zen3dTextFieldRole::handleKeyDown(Zen3dTextField* field, const ZenEvent& event)
{
    Editing::key(this, field, event.code);
    return 1;
}

unsigned long Zen3dTextFieldRole::handleControl(Zen3dTextField* field, unsigned short code)
{
    // The edit may end the life of the field, so the field is used again only if the watch still
    // holds it.
    const ZenWatch<ZenActor> exists(field);
    const unsigned long isDone = Editing::control(field, code);
    if (isDone && exists)
        field->ensureVisible(field->cursorPosition());
    return isDone;
}

unsigned long Zen3dTextFieldRole::killLeft(Zen3dTextField* field)
{
    const ZenWatch<ZenActor> exists(field);
    Editing::removeBefore(field);
    if (exists)
        field->ensureVisible(field->cursorPosition());
    return 1;
}

unsigned long Zen3dTextFieldRole::killRight(Zen3dTextField* field)
{
    // Unlike killLeft, nothing uses the field after the removal, so no watch is needed.
    Editing::removeBehind(field);
    return 1;
}

unsigned long Zen3dTextFieldRole::handleButtonDown(Zen3dTextField* field, const ZenEvent& event, const ZenScene* scene)
{
    // A new press ends the selection by words, so a drag after it goes by characters again.
    IsSelectingWord = 0;
    if (event.code == ZenButton1) {
        const int position = field->positionAt({event.x, event.y}, scene);
        // An empty range drops the old selection and puts the cursor at the point.
        Editing::select(field, {position, position}, position);
        return 1;
    }
    if (event.code != ZenButton2)
        return 0;
    Editing::paste(field);
    return 1;
}

unsigned long Zen3dTextFieldRole::handleButtonDragged(Zen3dTextField* field, const ZenEvent& event,
                                                      const ZenScene* scene)
{
    if (event.code != ZenButton1)
        return 0;
    const ZenTextRange word{WordStart, WordEnd};
    Editing::dragTo(field, field->positionAt({event.x, event.y}, scene), IsSelectingWord ? &word : nullptr);
    return 1;
}

unsigned long Zen3dTextFieldRole::handleButtonUp(Zen3dTextField* field, const ZenEvent& event, const ZenScene*)
{
    if (event.code != ZenButton1)
        return 0;
    Editing::copySelection(field);
    return 1;
}

unsigned long Zen3dTextFieldRole::handleDoubleClick(Zen3dTextField* field, const ZenEvent&)
{
    // From here until the next press, a drag is given this word as the range to keep.
    IsSelectingWord = 1;
    field->locateWord(field->cursorPosition(), WordStart, WordEnd);
    Editing::select(field, {WordStart, WordEnd}, WordEnd);
    return 1;
}

unsigned long Zen3dTextFieldRole::handleTripleClick(Zen3dTextField* field, const ZenEvent&)
{
    const int length = Editing::lengthOf(field);
    WordStart = 0; // a drag keeps at least this range selected: the whole text
    // WordEnd is a short: a text of 40000 characters is cut to 32767 here instead of turning into
    // a negative number.
    WordEnd = static_cast<short>(std::min(length, 0x7FFF));
    if (length)
        Editing::select(field, {0, length}, length);
    return 1;
}
