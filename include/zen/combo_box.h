#pragma once

#include <zen/string_list.h>
#include <zen/text_field.h>

class ZenComboStage;

// A text field with a list of choices, which drops down from the arrow at its end. The text may also be typed. A new
// choice calls the callback. The list has a look of its own: setFont() changes both, list()->setMakeUp() and then
// list()->computeMakeUps() the list.
class ZenComboBox : public ZenActorClass<ZenComboBox, ZenTextField> {
public:
    ZenComboBox(ZenDirector* director, const Zen2dRect& rect, const char* text, unsigned short count,
                const char* const* labels, const ZenBitmap* const* bitmaps, ZenPosition position, unsigned short space,
                unsigned short thickness, ZenMakeUp* makeUp);
    ZenComboBox(ZenDirector* director, const Zen2dPoint& origin, const char* text, unsigned short count,
                const char* const* labels, const ZenBitmap* const* bitmaps, ZenPosition position, unsigned short space,
                unsigned short thickness, ZenMakeUp* makeUp); // as large as its text
    ZenComboBox(const ZenComboBox& other);
    explicit ZenComboBox(ZenIStream& in);
    ~ZenComboBox() override;

    void setFont(ZenRasterFont* font) override;
    void setOverwrite(unsigned long overwrite) override;
    void setMode(ZenDrawMode mode) override;
    const char* defaultRole() const override;
    unsigned long setHighlighted(unsigned long on, const Zen2dPoint& pointer, unsigned long redraw) override;
    void write(ZenOStream& out) const override;
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;
    void setStage(ZenStage* stage) override;

    // The choices, with the operations of a ZenStringList.
    virtual unsigned short cardinal() const;
    virtual char* getLabel(unsigned short index) const;
    virtual ZenBitmap* getBitmap(unsigned short index) const;
    virtual char** getLabels(unsigned short& count) const;
    virtual ZenBitmap** getBitmaps(unsigned short& count) const;
    virtual void setLabels(unsigned short count, const char* const* labels, const ZenBitmap* const* bitmaps);

    void setVisibleItems(unsigned short rows) { m_visibleItems = rows; } // when the list is opened next
    void itemsBBox(Zen2dRect& text, Zen2dRect& button, Zen2dRect& title, const Zen2dMatrix* matrix) const;
    Zen2dRect stageSize(const Zen2dMatrix* matrix); // sizes the list; returns its place in the box's stage

    ZenStringList* list() const { return m_list; }
    ZenStage* listStage() const; // the window of the list
    unsigned long isOpen() const;

private:
    friend class ZenComboRole;
    friend class ZenComboStage;

    void makeList(unsigned short count, const char* const* labels, const ZenBitmap* const* bitmaps,
                  ZenPosition position, unsigned short space);
    void selectText();    // in the list
    void unselectOther(); // selected items that are not the text
    void close();

    std::unique_ptr<ZenComboStage> m_window; // with the list in it
    ZenStringList* m_list = nullptr;
    unsigned short m_visibleItems = 4;
    bool m_buttonIsLit = false;
};

// "ComboBox"
class ZenComboRole : public ZenTextFieldRole {
public:
    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    const char* className() const override;

    // Open and close the list, which appears below the box, or above it near the end of the screen. The matrix is the
    // stage's transformer.
    void show(ZenComboBox* box, ZenStage* stage, const Zen2dMatrix* matrix);
    void hide(ZenComboBox* box, ZenStage* stage, const Zen2dMatrix* matrix);

private:
    unsigned long press(ZenComboBox* box, const ZenEvent& event, ZenStage* stage);
    unsigned long passOn(ZenComboBox* box, const ZenEvent& event, ZenStage* stage);
    void take(ZenComboBox* box, const ZenEvent& event, ZenStage* stage);

    bool m_onArrow = false;    // the last press opened or closed the list
    bool m_justOpened = false; // by a press that has not reached the list yet
    bool m_usesBar = false;    // a press on the list's bar: its release chooses nothing
    bool m_keysSelect = false; // a key has selected something in the open list, which Return takes
};

void SendEvent(ZenComboBox* box, const ZenEvent& event); // passes the event to the open list

using zeninitZenComboBox = ZenClassRegistration<ZenComboBox>;
using zeninitZenComboRole = ZenRoleRegistration<ZenComboRole>;
