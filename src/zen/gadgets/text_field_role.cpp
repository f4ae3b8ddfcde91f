#include <zen/director.h>
#include <zen/stage.h>
#include <zen/text_field.h>
#include <zen/watch.h>

#include <algorithm>

static const zeninitZenTextFieldRole registration;

namespace {

constexpr unsigned short kReturn = 13, kBackspace = 8, kDelete = 127;
constexpr unsigned short kEndOfLine = 555; // the key that keyboards of some workstations call F33
constexpr unsigned short kEnd = 0xFF57;    // and others End: the symbol itself

constexpr unsigned short withControl(char letter)
{
    return static_cast<unsigned short>(letter - '@');
}

bool isCharacter(unsigned short code) // of Latin-1, and not a control character
{
    return code < 256 && (code & 0x7F) >= ' ' && code != kDelete;
}

int lengthOf(const ZenTextField* field)
{
    return static_cast<int>(std::string_view(field->getText()).size());
}

// With another text, and the cursor there.
void edit(ZenTextField* field, const std::string& text, int cursor)
{
    field->beginDrawing(0);
    field->setText(text.c_str());
    field->setCursorPosition(cursor);
    field->flushDrawing(0);
}

// Whether the cursor comes and goes with the pointer: the focus has it alone where there is one.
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
    switch (event.type) {
    case ZenButtonDown:
        return handleButtonDown(field, event);
    case ZenButtonDragged:
        return handleButtonDragged(field, event);
    case ZenButtonUp:
        return handleButtonUp(field, event);
    case ZenMultiClick:
        return event.count == 2 ? handleDoubleClick(field, event) : handleTripleClick(field, event);
    case ZenKeyDown:
        return handleKeyDown(field, event);
    case ZenKeyUp:
        if (event.code == kReturn)
            validate(stage, field);
        return event.code == kReturn;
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
    const ZenWatch<ZenStage> stageExists(stage);
    const ZenWatch<ZenActor> fieldExists(field);
    if (field->getStage())
        stage->moveFocusAfter();
    return stageExists && fieldExists ? stage->callCallback(field) : 0;
}

const char* ZenTextFieldRole::check(ZenTextField* field, unsigned short character)
{
    std::string text = field->getText();
    int at = std::clamp(field->cursorPosition(), 0, lengthOf(field));
    if (field->hasSelection()) {
        at = std::max(field->selectionStart(), 0);
        text.erase(static_cast<std::size_t>(at), static_cast<std::size_t>(field->selectionEnd() - at));
    }
    text.insert(static_cast<std::size_t>(at), 1, static_cast<char>(character));
    edit(field, text, at + 1);
    return field->getText();
}

unsigned long ZenTextFieldRole::handleKeyDown(ZenTextField* field, const ZenEvent& event)
{
    const bool types = isCharacter(event.code);
    field->beginDrawing(0);
    if (types)
        check(field, event.code);
    if (types || handleControl(field, event.code))
        field->ensureVisible(field->cursorPosition());
    field->flushDrawing(0);
    return 1;
}

unsigned long ZenTextFieldRole::moveCursor(ZenTextField* field, int position)
{
    field->setCursorPosition(position);
    return 1;
}

unsigned long ZenTextFieldRole::handleControl(ZenTextField* field, unsigned short code)
{
    const std::string text = field->getText();
    const auto cursor = static_cast<std::size_t>(std::max(field->cursorPosition(), 0));
    const int position = static_cast<int>(cursor);
    switch (code) {
    case withControl('A'):
    case ZenKeyHome:
        return moveCursor(field, 0);
    case withControl('E'):
    case kEndOfLine:
    case kEnd:
        return moveCursor(field, lengthOf(field));
    case withControl('B'):
    case ZenKeyLeftArrow:
        return moveCursor(field, position - 1);
    case withControl('F'):
    case ZenKeyRightArrow:
        return moveCursor(field, position + 1);
    case withControl('K'):
        if (cursor < text.size()) {
            edit(field, text.substr(0, cursor), position);
            return 1;
        }
        field->director()->bell(0);
        return 0;
    case withControl('U'):
        if (cursor > 0) {
            edit(field, text.substr(cursor), 0);
            return 1;
        }
        field->director()->bell(0);
        return 0;
    case withControl('D'):
        return killRight(field);
    case kBackspace:
    case kDelete:
        return killLeft(field);
    default:
        return 0;
    }
}

unsigned long ZenTextFieldRole::killLeft(ZenTextField* field)
{
    const int before = field->cursorPosition() - 1;
    if (field->hasSelection()) {
        field->removeSelection();
    } else if (before >= 0) {
        std::string text = field->getText();
        text.erase(static_cast<std::size_t>(before), 1);
        edit(field, text, before);
    }
    return 1;
}

unsigned long ZenTextFieldRole::killRight(ZenTextField* field)
{
    const int cursor = field->cursorPosition();
    if (field->hasSelection()) {
        field->removeSelection();
    } else if (cursor < lengthOf(field)) {
        std::string text = field->getText();
        text.erase(static_cast<std::size_t>(cursor), 1);
        edit(field, text, cursor);
    }
    return 1;
}

void ZenTextFieldRole::select(ZenTextField* field, int start, int end, int cursor)
{
    field->beginDrawing(0);
    field->setSelection(start, end);
    field->setCursorPosition(cursor);
    field->flushDrawing(0);
}

// At the cursor, which stays before what was inserted.
void ZenTextFieldRole::paste(ZenTextField* field)
{
    int length = 0;
    const char* const clipboard = field->director()->getClipboard(length);
    std::string pasted(clipboard ? clipboard : "", clipboard ? static_cast<std::size_t>(std::max(length, 0)) : 0);
    pasted.resize(std::min(pasted.size(), pasted.find('\0'))); // no text goes beyond
    const int cursor = field->cursorPosition();
    std::string text = field->getText();
    edit(field, text.insert(static_cast<std::size_t>(std::max(cursor, 0)), pasted), cursor);
}

unsigned long ZenTextFieldRole::handleButtonDown(ZenTextField* field, const ZenEvent& event)
{
    IsSelectingWord = false;
    if (event.code == ZenButton1) {
        const int position = field->positionAt({event.x, event.y});
        select(field, position, position, position);
    } else if (event.code == ZenButton2) {
        paste(field);
    }
    return 1;
}

unsigned long ZenTextFieldRole::handleButtonDragged(ZenTextField* field, const ZenEvent& event)
{
    if (event.code != ZenButton1)
        return 1;
    const int position = field->positionAt({event.x, event.y});
    if (!IsSelectingWord) {
        const int anchor = field->cursorPosition();
        select(field, std::min(position, anchor), std::max(position, anchor), anchor);
        return 1;
    }
    int start, end;
    field->locateWord(position, start, end);
    if (start < WordStart)
        select(field, start, WordEnd, start);
    else
        select(field, WordStart, end, end);
    return 1;
}

unsigned long ZenTextFieldRole::handleButtonUp(ZenTextField* field, const ZenEvent& event)
{
    if (event.code == ZenButton1 && field->hasSelection()) {
        const int start = std::max(field->selectionStart(), 0);
        field->director()->setClipboard(field->getText() + start, field->selectionEnd() - start);
    }
    return 1;
}

unsigned long ZenTextFieldRole::handleDoubleClick(ZenTextField* field, const ZenEvent&)
{
    IsSelectingWord = true;
    field->locateWord(field->cursorPosition(), WordStart, WordEnd);
    select(field, WordStart, WordEnd, WordEnd);
    return 1;
}

unsigned long ZenTextFieldRole::handleTripleClick(ZenTextField* field, const ZenEvent&)
{
    if (const int length = lengthOf(field))
        select(field, 0, length, length);
    return 1;
}
