/*
 * Turns keyboard, mouse, focus and pointer events into edits of a text field. input2d() filters
 * the events and passes them to the handlers, which leave the work on text and selection to
 * Editing. Presses, multiple clicks and drags are linked by IsSelectingWord, WordStart and
 * WordEnd: a click sets them and a later drag reads them.
 */
#include "display/key_codes.h"
#include "gadgets/text_editing.h"
#include "stage/outlive.h"

#include <zen/stage.h>
#include <zen/text_field.h>

static const zeninitZenTextFieldRole registration;

static const char* ZenTextOf(const ZenTextField* field)
{
    return field->getText();
}

static void ZenSetText(ZenTextField* field, const char* text)
{
    field->setText(text);
}

namespace {

using Editing = ZenTextEditing<ZenTextField>;

// Whether the text cursor appears and vanishes with the pointer. If the stage handles the focus, only the field with
// the focus shows a cursor.
bool followsPointer(const ZenTextField* field, const ZenStage* stage)
{
    return stage->getFocus() == field || !stage->handlesFocus();
}

} // namespace

const char* ZenTextFieldRole::className() const
{
    return "TextField";
}

unsigned long ZenTextFieldRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (!actor->isSubtypeOf("ZenTextField"))
        return 0;
    auto* const field = static_cast<ZenTextField*>(actor);
    if (field->readOnly())
        return 0;
    // Only button 1 has double and triple clicks. For the others each click counts as a press, so
    // two quick clicks of button 2 paste twice.
    if (event.type == ZenMultiClick && event.code != ZenButton1)
        return input2d(actor, asPress(event), stage);
    switch (event.type) {
    case ZenButtonDown:
        return handleButtonDown(field, event);
    case ZenButtonDragged:
        return handleButtonDragged(field, event);
    case ZenButtonUp:
        return handleButtonUp(field, event);
    case ZenMultiClick:
        // Any count other than 2 selects all text, so a fourth quick click acts like the third.
        return event.count == 2 ? handleDoubleClick(field, event) : handleTripleClick(field, event);
    case ZenKeyDown:
        return handleKeyDown(field, event);
    case ZenKeyUp:
        // Return validates on release; its press has already gone through handleKeyDown().
        if (event.code == ZenReturnKey)
            validate(stage, field);
        return event.code == ZenReturnKey;
    case ZenEnterActor:
    case ZenLeaveActor:
        if (followsPointer(field, stage))
            field->showCursor(event.type == ZenEnterActor);
        return 1;
    case ZenFocusIn:
    case ZenFocusOut:
        field->showCursor(event.type == ZenFocusIn);
        return 1;
    default:
        return 0;
    }
}

unsigned long ZenTextFieldRole::validate(ZenStage* stage, ZenTextField* field)
{
    // Focus moves on only while the field is on a stage. The callback depends on the result of
    // ZenOutlive(), so that a field lost during the move is not used again.
    const auto leave = [=] { field->getStage() ? stage->moveFocusAfter() : void(); };
    return ZenOutlive(stage, field, leave) ? stage->callCallback(field) : 0;
}

const char* ZenTextFieldRole::check(ZenTextField* field, unsigned short character)
{
    // The result is the whole text after the insertion, or null if the character was not inserted.
    return Editing::insert(field, character) ? field->getText() : nullptr;
}

unsigned long ZenTextFieldRole::handleKeyDown(ZenTextField* field, const ZenEvent& event)
{
    Editing::key(this, field, event.code);
    return 1;
}

unsigned long ZenTextFieldRole::handleControl(ZenTextField* field, unsigned short code)
{
    return Editing::control(field, code);
}

unsigned long ZenTextFieldRole::killLeft(ZenTextField* field)
{
    Editing::removeBefore(field);
    return 1;
}

unsigned long ZenTextFieldRole::killRight(ZenTextField* field)
{
    Editing::removeBehind(field);
    return 1;
}

unsigned long ZenTextFieldRole::handleButtonDown(ZenTextField* field, const ZenEvent& event)
{
    // Ends the word mode of an earlier double click, so that the next drag selects by character.
    IsSelectingWord = false;
    if (event.code == ZenButton1) {
        const int position = field->positionAt({event.x, event.y});
        // An empty range at the pointer drops the old selection.
        Editing::select(field, {position, position}, position);
    } else if (event.code == ZenButton2) {
        Editing::paste(field);
    }
    return 1;
}

unsigned long ZenTextFieldRole::handleButtonDragged(ZenTextField* field, const ZenEvent& event)
{
    const ZenTextRange word{WordStart, WordEnd};
    if (event.code == ZenButton1)
        Editing::dragTo(field, field->positionAt({event.x, event.y}), IsSelectingWord ? &word : nullptr);
    return 1;
}

unsigned long ZenTextFieldRole::handleButtonUp(ZenTextField* field, const ZenEvent& event)
{
    if (event.code == ZenButton1)
        Editing::copySelection(field);
    return 1;
}

unsigned long ZenTextFieldRole::handleDoubleClick(ZenTextField* field, const ZenEvent&)
{
    IsSelectingWord = true;
    // The word is looked up at the text cursor, which the first click has placed, and not at the
    // coordinates of this event. locateWord() fills in both bounds.
    field->locateWord(field->cursorPosition(), WordStart, WordEnd);
    Editing::select(field, {WordStart, WordEnd}, WordEnd);
    return 1;
}

unsigned long ZenTextFieldRole::handleTripleClick(ZenTextField* field, const ZenEvent&)
{
    WordStart = 0; // a drag after a triple click keeps all text selected
    WordEnd = Editing::lengthOf(field);
    // An empty field has nothing to select; both bounds are then 0.
    if (WordEnd)
        Editing::select(field, {0, WordEnd}, WordEnd);
    return 1;
}
