#pragma once

#include "display/key_codes.h"
#include "stage/bracket.h"

#include <zen/director.h>
#include <zen/watch.h>

#include <algorithm>
#include <string>
#include <string_view>

// How lines of text are edited, in windows and in scenes.

struct ZenTextRange {
    int start = 0, end = 0; // `end` lies behind the last character
};

ZenTextRange ZenWordAt(std::string_view text, int position); // the word, white space or punctuation mark there

// `format` is as in printf(); null means no decimals. The result has at most 19 characters.
std::string ZenNumberText(float value, const char* format);
bool ZenIsTyped(unsigned short code); // a key that stands for a character

// What keys and clicks do in a text field. `Field` has the operations of ZenTextField, and two functions for its text:
//
//     const char* ZenTextOf(const Field* field);
//     void ZenSetText(Field* field, const char* text);
template<class Field>
struct ZenTextEditing {
    static int lengthOf(const Field* field) { return static_cast<int>(std::string_view(ZenTextOf(field)).size()); }

    // Changes the text and moves the cursor. Returns false if a hook has deleted the field.
    static bool edit(Field* field, const std::string& text, int cursor)
    {
        const ZenWatch<ZenActor> exists(field);
        {
            const ZenActorBracket bracket(field);
            ZenSetText(field, text.c_str());
            if (!exists)
                return false;
            field->setSelection(-1, -1); // even if the text is the same again
            field->setCursorPosition(std::min(cursor, lengthOf(field)));
        }
        return exists.get() != nullptr;
    }

    static void select(Field* field, const ZenTextRange& range, int cursor)
    {
        const ZenActorBracket bracket(field);
        field->setSelection(range.start, range.end);
        field->setCursorPosition(cursor);
    }

    static bool insert(Field* field, unsigned short character) // in place of the selection
    {
        std::string text = ZenTextOf(field);
        int at = std::clamp<int>(field->cursorPosition(), 0, lengthOf(field));
        if (field->hasSelection()) {
            at = std::clamp<int>(field->selectionStart(), 0, lengthOf(field));
            text.erase(static_cast<std::size_t>(at), static_cast<std::size_t>(field->selectionEnd() - at));
        }
        text.insert(static_cast<std::size_t>(at), 1, static_cast<char>(character));
        return edit(field, text, at + 1);
    }

    static void removeBefore(Field* field)
    {
        const int before = field->cursorPosition() - 1;
        if (field->hasSelection())
            field->removeSelection();
        else if (before >= 0)
            removeAt(field, before);
    }

    static void removeBehind(Field* field)
    {
        const int cursor = field->cursorPosition();
        if (field->hasSelection())
            field->removeSelection();
        else if (cursor < lengthOf(field))
            removeAt(field, cursor);
    }

    static unsigned long control(Field* field, unsigned short code) // 1 when it did something
    {
        constexpr unsigned short backspace = 8;
        constexpr unsigned short endOfLine = 555; // F33, on the keyboards of some workstations
        constexpr unsigned short end = 0xFF57;    // the X11 symbol of the End key
        const int cursor = std::max<int>(field->cursorPosition(), 0), length = lengthOf(field);
        const bool isSelected = field->hasSelection();
        switch (code) {
        case ZenWithControl('A'):
        case ZenKeyHome:
            return moveTo(field, 0);
        case ZenWithControl('E'):
        case endOfLine:
        case end:
            return moveTo(field, length);
        case ZenWithControl('B'):
        case ZenKeyLeftArrow:
            return moveTo(field, isSelected ? field->selectionStart() : cursor - 1);
        case ZenWithControl('F'):
        case ZenKeyRightArrow:
            return moveTo(field, isSelected ? field->selectionEnd() : cursor + 1);
        case ZenWithControl('K'):
            return cut(field, cursor < length, {0, cursor}, cursor);
        case ZenWithControl('U'):
            return cut(field, cursor > 0, {cursor, length}, 0);
        case ZenWithControl('D'):
            removeBehind(field);
            return 1;
        case backspace:
        case ZenDeleteKey:
            removeBefore(field);
            return 1;
        default:
            return 0;
        }
    }

    template<class Role>
    static void key(Role* role, Field* field, unsigned short code)
    {
        const bool types = ZenIsTyped(code);
        const ZenWatch<ZenActor> exists(field);
        const ZenActorBracket bracket(field); // the application's own role may delete the field, or move it elsewhere
        const bool isDone = types ? role->check(field, code) != nullptr : role->handleControl(field, code) != 0;
        if (exists && isDone)
            field->ensureVisible(field->cursorPosition());
    }

    // Pastes at the cursor, which stays in front of the new text.
    static void paste(Field* field)
    {
        int length = 0;
        const char* const clipboard = field->director()->getClipboard(length);
        std::string pasted(clipboard ? clipboard : "", clipboard ? static_cast<std::size_t>(std::max(length, 0)) : 0);
        pasted.resize(std::min(pasted.size(), pasted.find('\0'))); // a text ends at its first null character
        const int cursor = field->cursorPosition();
        std::string text = ZenTextOf(field);
        edit(field, text.insert(static_cast<std::size_t>(std::max(cursor, 0)), pasted), cursor);
    }

    // Selects from the cursor to a position. After a double click, `word` is the word that was clicked, and the
    // selection grows by whole words.
    static void dragTo(Field* field, int position, const ZenTextRange* word)
    {
        if (!word) {
            const int anchor = field->cursorPosition();
            return select(field, {std::min(position, anchor), std::max(position, anchor)}, anchor);
        }
        const ZenTextRange other = ZenWordAt(ZenTextOf(field), position);
        if (other.start < word->start)
            select(field, {other.start, word->end}, other.start);
        else
            select(field, {word->start, std::max(other.end, word->end)}, std::max(other.end, word->end));
    }

    static void copySelection(Field* field)
    {
        if (!field->hasSelection())
            return;
        const int start = std::max<int>(field->selectionStart(), 0);
        field->director()->setClipboard(ZenTextOf(field) + start, field->selectionEnd() - start);
    }

private:
    static unsigned long moveTo(Field* field, int position)
    {
        const ZenActorBracket bracket(field);
        if (field->hasSelection())
            field->setSelection(-1, -1);
        field->setCursorPosition(std::min(position, lengthOf(field)));
        return 1;
    }

    static void removeAt(Field* field, int position)
    {
        std::string text = ZenTextOf(field);
        edit(field, text.erase(static_cast<std::size_t>(position), 1), position);
    }

    static unsigned long cut(Field* field, bool isAnythingThere, const ZenTextRange& rest, int cursor)
    {
        if (!isAnythingThere) {
            field->director()->bell(0);
            return 0;
        }
        const std::string text = ZenTextOf(field);
        edit(field, text.substr(static_cast<std::size_t>(rest.start), static_cast<std::size_t>(rest.end - rest.start)),
             cursor);
        return 1;
    }
};
