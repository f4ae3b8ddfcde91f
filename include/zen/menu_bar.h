#pragma once

#include <zen/popup_menu.h>

// A row of labels with a menu under each. The last label stands at the right end. The action of a chosen item comes
// after all menus are closed, and uses the callbacks of the bar's stage.
class ZenMenuBar : public ZenActorClass<ZenMenuBar, ZenReliefRectangle> {
public:
    ZenMenuBar(ZenDirector* director, const Zen2dRect& rect, unsigned short count, const char* const* labels,
               unsigned short thickness, ZenMakeUp* makeUp);
    ZenMenuBar(ZenDirector* director, const Zen2dPoint& origin, unsigned short count, const char* const* labels,
               unsigned short thickness, ZenMakeUp* makeUp); // as large as its contents
    ZenMenuBar(const ZenMenuBar& other);
    explicit ZenMenuBar(ZenIStream& in);
    ~ZenMenuBar() override;

    void setFont(ZenRasterFont* font) override;
    void setOverwrite(unsigned long overwrite) override;
    void setMode(ZenDrawMode mode) override;
    void setMakeUp(ZenMakeUp* makeUp) override;
    const char* defaultRole() const override;
    unsigned long setHighlighted(unsigned long on, const Zen2dPoint& pointer, unsigned long redraw) override;
    void write(ZenOStream& out) const override;
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;
    void setStage(ZenStage* stage) override;

    virtual void fitToContents();
    virtual void bufferedDraw(short label); // at once

    // The menus belong to the bar.
    void setLabels(unsigned short count, const char* const* labels); // without menus
    void setLabel(unsigned short index, const char* label);
    unsigned short insertItem(unsigned short position, const char* label, ZenPopupMenu* menu); // returns its index
    void removeItem(unsigned short index);
    void empty() { setLabels(0, nullptr); }
    void setSubMenu(unsigned short index, ZenPopupMenu* menu);
    ZenPopupMenu* subMenu(unsigned short index) const;
    short position(const char* label) const;       // untranslated; -1 when there is none
    char** getLabels(unsigned short& count) const; // valid until the next call
    unsigned short count() const { return static_cast<unsigned short>(m_items.size()); }

    short selectedItem() const { return m_selected; } // the item whose menu is open, or -1
    void setSelectedItem(short index);
    void takeInput();  // takes all input of the program, until the menus are closed
    void closeMenus(); // and gives the input back
    bool hasInput() const { return m_hasInput; }
    ZenPopupMenu* chosenMenu() const; // with a chosen item whose action is still to come
    void setChosenMenu(ZenPopupMenu* menu);
    short pointToPosition(const Zen2dPoint& point, const Zen2dMatrix* matrix) const;
    Zen2dRect itemBBox(unsigned short index, const Zen2dMatrix* matrix) const;

private:
    struct Item {
        ZenText label;
        std::unique_ptr<ZenPopupMenu> menu;
    };

    void giveInputBack();                         // and hides the menus
    void redrawLabels(short one, short other);    // -1: none
    unsigned int widthOf(const char* text) const; // as it is shown
    // Calls visit(index, left edge, text width) for each label, until it returns true.
    template<class Visit>
    void forEachPlace(const Zen2dRect& area, Visit visit) const;

    std::vector<Item> m_items;
    short m_selected = -1;
    short m_highlighted = -1;
    bool m_hasInput = false;
    ZenWatch<ZenActor> m_chosenMenu;
    ZenUse<ZenMakeUp> m_markMakeUp;
};

void ZenSetMenuBar(ZenPopupMenu* menu, ZenMenuBar* bar); // from which the menu was opened; null for none
ZenMenuBar* ZenGetMenuBar(const ZenPopupMenu* menu);

// "MenuBar": a press opens a menu, and the pointer or the arrow keys change to others.
class ZenMenuBarRole : public ZenRole {
public:
    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    const char* className() const override;

    virtual void select(ZenStage* stage, ZenMenuBar* bar, unsigned short index); // opens its menu
    virtual void unSelect(ZenStage* stage, ZenMenuBar* bar, unsigned short index);

private:
    void change(ZenStage* stage, ZenMenuBar* bar, short index); // which menu is open; -1: none
    void open(ZenStage* stage, ZenMenuBar* bar, short index);   // and takes the input
    void giveFocusBack(ZenStage* stage, ZenMenuBar* bar);
    void close(ZenStage* stage, ZenMenuBar* bar);  // and gives the input back
    void finish(ZenStage* stage, ZenMenuBar* bar); // and does what was chosen
    void press(ZenStage* stage, ZenMenuBar* bar, const ZenEvent& event);
    void handleKey(ZenStage* stage, ZenMenuBar* bar, const ZenEvent& event);

    ZenWatch<ZenActor> m_focusBefore;
    short m_closed = -1; // the label whose menu the last press has closed
};

// "ButtonMenuRole": a press, space or return opens a menu at the pointer. The registered role has no menu: give each
// actor a role object of its own.
class ZenButtonMenuRole : public ZenPressRole {
public:
    explicit ZenButtonMenuRole(ZenPopupMenu* menu = nullptr); // which then belongs to the role
    ~ZenButtonMenuRole() override;

    const char* className() const override;

    ZenPopupMenu* menu() const { return m_menu.get(); }
    void setMenu(ZenPopupMenu* menu) { m_menu.reset(menu); }

    unsigned long inverts = 0; // 1: inverts the actor until the release, which calls its callback

protected:
    unsigned long input(ZenActor* actor, const ZenEvent& event, const Place& place) override;

private:
    std::unique_ptr<ZenPopupMenu> m_menu;
};

using zeninitZenMenuBar = ZenClassRegistration<ZenMenuBar>;
using zeninitZenMenuBarRole = ZenRoleRegistration<ZenMenuBarRole>;
using zeninitZenButtonMenuRole = ZenRoleRegistration<ZenButtonMenuRole>;
