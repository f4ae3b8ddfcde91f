#pragma once

#include <zen/relief.h>
#include <zen/role.h>

#include <string>

// A line of text that the user edits. The label of the base class is a title beside the text. Positions count the
// characters from 0; a selection goes from its start up to before its end.
class ZenTextField : public ZenActorClass<ZenTextField, ZenReliefLabel> {
public:
    ZenTextField(ZenDirector* director, const Zen2dRect& rect, const char* text, unsigned short thickness,
                 ZenMakeUp* makeUp);
    ZenTextField(ZenDirector* director, const Zen2dPoint& origin, const char* text, unsigned short thickness,
                 ZenMakeUp* makeUp); // as large as its contents; without a text it has room to type
    ZenTextField(const ZenTextField& other);
    explicit ZenTextField(ZenIStream& in);
    ~ZenTextField() override;

    void setOverwrite(unsigned long overwrite) override;
    void setMode(ZenDrawMode mode) override;
    const char* defaultRole() const override;
    void flushDrawing(unsigned long links) override; // without flicker when nothing else has changed
    void write(ZenOStream& out) const override;
    void drawFocus2d(ZenCanvas* canvas, const ZenMakeUp* makeUp, const Zen2dMatrix* matrix) const override;
    void computeFocusRegion2d(Zen2dRegion& region, const Zen2dMatrix* matrix) const override;
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;
    void fitToContents() override;

    void setText(const char* text); // scrolls back to the start; the cursor stays
    const char* getText() const { return m_text.c_str(); }
    void setValue(int value);
    void setValue(float value, const char* format); // of printf(), for a double; null: no decimals
    int getIntValue() const;
    float getFloatValue() const;
    void readOnly(unsigned long on) { m_readOnly = on; }
    unsigned long readOnly() const { return m_readOnly; }

    void setCursorPosition(int position);
    int cursorPosition() const { return m_cursor; }
    void showCursor(unsigned long on);
    unsigned long isCursorShown() const { return m_cursorShown; }
    void setTextPosition(int first); // of the characters that can be seen
    int textPosition() const { return m_first; }
    void ensureVisible(int position);

    void setStartSelection(int start);
    void setSelection(int start, int end);
    void removeSelection(); // with its text
    int selectionStart() const { return m_selectionStart; }
    int selectionEnd() const { return m_selectionEnd; }
    bool hasSelection() const { return m_selectionStart < m_selectionEnd; }

    // The position of the character under a point of the window, or the end of the text.
    int positionAt(const Zen2dPoint& point) const;
    short pointToPosition(const Zen2dPoint& point, const Zen2dMatrix* matrix) const; // 32,767 at most
    short pointToPosition(const Zen2dPoint& point) const;
    // The word, the white space or the single mark at a position.
    void locateWord(int position, int& start, int& end) const;
    void locateWord(short position, short& start, short& end) const;

    void setTitlePosition(ZenPosition side); // ZenLeft or ZenRight
    void setTitleMakeUp(ZenMakeUp* makeUp);  // null: the field's own
    void setTitleFont(ZenRasterFont* font);
    ZenPosition titlePosition() const { return m_titlePosition; }
    ZenMakeUp* titleMakeUp() const { return m_titleMakeUp; }

    void itemBBox(Zen2dRect& title, Zen2dRect& field, Zen2dRect& text, const Zen2dMatrix* matrix) const;
    void drawText(const Zen2dRect& area, ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion* clip) const;

protected:
    bool hasTitle() const { return bitmap() || (label() && *label()); }
    void drawTitle(ZenCanvas* canvas, const Zen2dRect& title) const;

    unsigned int m_taken = 0; // pixels at the right end of the text, for something else

private:
    void changeText(int& member, int value); // and redraws the text
    int length() const { return static_cast<int>(m_text.size()); }
    int widthOf(int start, int end) const; // of these characters
    int positionAt(const Zen2dPoint& point, const Zen2dMatrix* matrix) const;

    std::string m_text;
    int m_cursor = 0;
    int m_first = 0;
    int m_selectionStart = -1, m_selectionEnd = -1;
    unsigned long m_cursorShown = 0;
    unsigned long m_readOnly = 0;
    ZenPosition m_titlePosition = ZenLeft;
    ZenUse<ZenMakeUp> m_titleMakeUp;
};

// "TextField": the user types, and selects by drag, double and triple click. What is selected goes to the clipboard,
// and the middle button inserts the clipboard. Return calls the callback. Tab goes to the next field, and selects
// nothing there. Neither Tab nor a click elsewhere calls the callback: examples/notes.cpp shows how to take the text
// then. The left and right arrows, Home and End move the cursor, and Backspace and Delete remove the character before
// the cursor. With Control, A and E go to the start and the end, B and F go one character back and on, D removes the
// character behind the cursor, K all that is behind the cursor, and U all that is before the cursor.
class ZenTextFieldRole : public ZenRole {
public:
    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    const char* className() const override;

    // These return 1 when the text has changed or the event was used; check() returns null when nothing has changed.
    virtual const char* check(ZenTextField* field, unsigned short character); // inserts the character
    virtual unsigned long validate(ZenStage* stage, ZenTextField* field);     // moves the focus, calls the callback
    virtual unsigned long handleControl(ZenTextField* field, unsigned short code);
    virtual unsigned long handleButtonDown(ZenTextField* field, const ZenEvent& event);
    virtual unsigned long handleButtonUp(ZenTextField* field, const ZenEvent& event);
    virtual unsigned long handleButtonDragged(ZenTextField* field, const ZenEvent& event);
    virtual unsigned long handleDoubleClick(ZenTextField* field, const ZenEvent& event);
    virtual unsigned long handleTripleClick(ZenTextField* field, const ZenEvent& event);
    virtual unsigned long handleKeyDown(ZenTextField* field, const ZenEvent& event);

    unsigned long killLeft(ZenTextField* field); // the selection, or the character before the cursor
    unsigned long killRight(ZenTextField* field);

private:
    // For the drag after a double click, which selects word by word.
    static inline bool IsSelectingWord = false;
    static inline int WordStart = 0, WordEnd = 0;
};

using zeninitZenTextField = ZenClassRegistration<ZenTextField>;
using zeninitZenTextFieldRole = ZenRoleRegistration<ZenTextFieldRole>;
