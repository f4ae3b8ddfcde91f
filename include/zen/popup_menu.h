#pragma once

#include <zen/loop.h>
#include <zen/relief.h>
#include <zen/role.h>
#include <zen/watch.h>

#include <memory>
#include <variant>
#include <vector>

class ZenMenuItem;
class ZenPopupMenu;
class ZenPopStage;

// What happens when an item is chosen. Items may share a callback.
class ZenMenuItemCallback : public ZenCounted {
public:
    virtual unsigned long activate(ZenPopupMenu* menu, ZenMenuItem* item);
};

// An entry of a menu: a text, a bitmap, an actor or, when nothing else was set, a separator. An item may open a menu of
// its own. Copies of an item copy its actor and its menu, and share the rest.
class ZenMenuItem {
public:
    enum Kind { Label = 0, Bitmap = 1, Actor = 2, Separator = 3 };

    ZenMenuItem();
    explicit ZenMenuItem(const char* label);
    ZenMenuItem(const ZenMenuItem& other);
    ZenMenuItem(ZenMenuItem&& other) noexcept;
    ~ZenMenuItem();
    ZenMenuItem& operator=(const ZenMenuItem& other);
    ZenMenuItem& operator=(ZenMenuItem&& other) noexcept;

    Kind kind() const { return static_cast<Kind>(m_content.index()); }
    const char* label() const; // null for another kind, like the next two
    ZenBitmap* bitmap() const;
    ZenActor* actor() const;
    void setLabel(const char* text);
    void setBitmap(ZenBitmap* bitmap);
    void setActor(ZenActor* actor); // which then belongs to the item
    void clean();                   // makes a separator; only the contents change

    ZenPopupMenu* menu() const { return m_menu.get(); }
    ZenPopupMenu* setMenu(ZenPopupMenu* menu, unsigned long copy); // the menu, or a copy, belongs to the item

    void sizes(ZenMakeUp* makeUp, unsigned long& width, unsigned long& height) const;
    void draw2d(ZenCanvas* canvas, ZenMakeUp* text, ZenMakeUp* light, ZenMakeUp* dark, Zen2dRect& rect,
                const Zen2dRegion* clip) const;
    unsigned long isSelectable() const { return kind() != Separator && !blocking && sensitive; }

    unsigned long checked = 0;
    unsigned long sensitive = 1;
    unsigned long blocking = 0; // 1: looks as usual, but cannot be chosen
    ZenUse<ZenMenuItemCallback> callback;
    ZenKey* callbackName = nullptr; // names a callback of the stage

private:
    friend class ZenPopupMenu;

    std::variant<ZenText, ZenFileBitmap, std::unique_ptr<ZenActor>, std::monostate> m_content;
    std::unique_ptr<ZenPopupMenu> m_menu;
};

// A column of items, which opens in a window of its own. Labels are translated where they are shown. A menu may also
// stand in an ordinary stage, where it can be edited.
class ZenPopupMenu : public ZenActorClass<ZenPopupMenu, ZenReliefRectangle> {
public:
    ZenPopupMenu(ZenDirector* director, unsigned short count, const char* const* labels, unsigned short thickness,
                 ZenMakeUp* makeUp);
    ZenPopupMenu(ZenDirector* director, unsigned short count, ZenMenuItem* items, unsigned short thickness,
                 ZenMakeUp* makeUp);         // takes the array, which is from new[]
    ZenPopupMenu(const ZenPopupMenu& other); // without callback objects
    explicit ZenPopupMenu(ZenIStream& in);
    ~ZenPopupMenu() override;

    void setOverwrite(unsigned long overwrite) override;
    void setMode(ZenDrawMode mode) override;
    const char* defaultRole() const override;
    void write(ZenOStream& out) const override;
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;
    void setStage(ZenStage* stage) override;

    virtual void fitToContents();
    virtual void bufferedDraw(short item); // at once

    // Items. What getItem() returns is valid until an item is added or removed.
    ZenMenuItem* getItem(unsigned short index);
    const ZenMenuItem* getItem(unsigned short index) const;
    unsigned short count() const { return static_cast<unsigned short>(m_items.size()); }
    short getPosition(const char* label) const;            // untranslated; -1 when there is none
    void addItem(const ZenMenuItem& item, short position); // a copy; -1 is the end
    void removeItem(short position);
    void setItems(ZenMenuItem* items, unsigned short count); // copies
    void setLabels(unsigned short count, const char* const* labels);
    void setLabel(unsigned short index, const char* label);
    char** getLabels(unsigned short& count) const; // null for other kinds; valid until the next call

    // Selection: -1 is none. Steps pass over items that cannot be chosen, and go round.
    short selectedItem() const { return m_selected; }
    void setSelectedItem(short index);
    short selectNext();
    short selectPrevious();

    void computeBBox();
    void sizes(unsigned long& width, unsigned long& height) const;
    short pointToPosition(const Zen2dPoint& point, const Zen2dMatrix* matrix) const;
    Zen2dRect itemBBox(unsigned short index, const Zen2dMatrix* matrix) const;

    // Open the menu at a point of the screen, or as near as there is room. get() waits until the user has chosen, calls
    // the callback, and returns the item, or -1 when none was chosen. While get() waits, timers, work procedures and
    // registered descriptors stand still; with show() and grab 1 the program goes on, and the menu stays open as well.
    // A menu that opens at the press of a button closes at its release: open it at the release.
    void show(const Zen2dPoint& point, unsigned long grab);
    void hide(); // with the menus that it has opened
    short get(const Zen2dPoint& point);
    unsigned long isShown() const { return m_shown; }
    void handleEvent(const ZenEvent& event); // in the coordinates of its window
    ZenPopStage* window() const { return m_window.get(); }
    void leaveDirector(); // when the director closes: the menu loses its items and can only be deleted

private:
    friend ZenStage* ZenInitPopupMenu(ZenPopupMenu* menu);
    friend void ZenReleasePopupMenu(ZenPopupMenu* menu);
    friend void ZenSetMenu(ZenActor* actor, ZenPopupMenu* menu);
    friend class ZenPopStage;

    struct Columns {
        unsigned int checks, arrows; // how wide they are
    };
    Columns columns() const;
    unsigned int heightOf(const ZenMenuItem& item) const;
    void replaceItems(std::vector<ZenMenuItem> items);
    short step(int direction);
    void redrawItems(short one, short other); // -1: none
    bool readItem(ZenIStream& in, ZenMenuItem& item);

    std::vector<ZenMenuItem> m_items;
    short m_selected = -1;
    unsigned long m_shown = 0;
    unsigned long m_grabbed = 0;
    ZenUse<ZenMakeUp> m_markMakeUp;
    std::unique_ptr<ZenPopStage> m_window;
    std::vector<ZenWatch<ZenActor>> m_carriers; // actors that carry this menu, or did
};

// The menu that an actor carries, until the menu is deleted. Several actors may carry the same menu. A menu or a menu
// bar carries the menu that it has opened.
void ZenSetMenu(ZenActor* actor, ZenPopupMenu* menu); // null takes it away
ZenPopupMenu* ZenGetMenu(const ZenActor* actor);
void ZenSendMenuEvent(ZenActor* actor, const ZenEvent& event); // to that menu, while it is shown

// Make and release the window in which a menu is shown. Menus do so themselves; only a menu that was taken off an
// ordinary stage needs ZenInitPopupMenu().
ZenStage* ZenInitPopupMenu(ZenPopupMenu* menu);
void ZenReleasePopupMenu(ZenPopupMenu* menu);

// "Popup": the pointer selects while a button is down, arrow keys step, and the release or return chooses. A click on
// an item that has a menu opens or closes that menu.
class ZenPopupMenuRole : public ZenRole {
public:
    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    const char* className() const override;

    virtual void select(ZenStage* stage, ZenPopupMenu* menu, unsigned short index); // opens its menu
    virtual void unSelect(ZenStage* stage, ZenPopupMenu* menu, unsigned short index);
    // Calls the menu's own callback, or else that of the chosen item.
    virtual void doIt(ZenStage* stage, ZenPopupMenu* menu);
    virtual unsigned long isSelectable(const ZenMenuItem* item) const;
    virtual short selectNext(ZenPopupMenu* menu);
    virtual short selectPrevious(ZenPopupMenu* menu);

private:
    bool clear(ZenStage* stage, ZenPopupMenu* menu);
    void choose(ZenStage* stage, ZenPopupMenu* menu, short index); // in place of what is selected; -1: nothing
    void press(ZenStage* stage, ZenPopupMenu* menu, const ZenEvent& event);
    void drag(ZenStage* stage, ZenPopupMenu* menu, const ZenEvent& event);
    void release(ZenStage* stage, ZenPopupMenu* menu, const ZenEvent& event);

    const ZenMenuItem* m_clicked = nullptr; // where the button was pressed; only to compare
    bool m_wasOpen = false;                 // its menu, before the press
};

using zeninitZenPopupMenu = ZenClassRegistration<ZenPopupMenu>;
using zeninitZenPopupMenuRole = ZenRoleRegistration<ZenPopupMenuRole>;
