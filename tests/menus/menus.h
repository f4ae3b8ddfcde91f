/*
 * Gives the tests of menus a standard popup menu and gestures to use it. makeMenu() builds five
 * entries, and those with a label append it to the fixture's chosen string when they are called.
 * pointAt() and clickOn() turn an item into a place on the screen and send pointer events there,
 * so the menu needs its window by then.
 */
#pragma once

#include "gadgets/controls.h"
#include "menus/pop_stage.h"

#include <zen/menu_bar.h>
#include <zen/table.h>

// Tests of menus. The items note that they were chosen.
struct MenuChoice : ZenMenuItemCallback {
    explicit MenuChoice(std::string& chosen) : chosen(chosen) {}
    unsigned long activate(ZenPopupMenu*, ZenMenuItem* item) override
    {
        chosen += std::string(item->label()) + ';';
        return 1;
    }
    // Refers to the fixture's string, which must outlive the menu's use.
    std::string& chosen;
};

class MenuTest : public ControlTest {
protected:
    // "Open", a separator, "Save" that cannot be chosen, "More" with "One" and "Two", "Quit".
    ZenPopupMenu* makeMenu()
    {
        // The cast selects the constructor that takes items. A bare nullptr would fit the one for
        // labels, too.
        auto* const more = new ZenPopupMenu(director.get(), 0, static_cast<ZenMenuItem*>(nullptr), 2, nullptr);
        auto* const menu = new ZenPopupMenu(director.get(), 0, static_cast<ZenMenuItem*>(nullptr), 2, nullptr);
        const auto add = [this](ZenPopupMenu* to, const char* label) {
            ZenMenuItem item(label);
            item.callback = new MenuChoice(chosen);
            to->addItem(item, -1);
        };
        add(more, "One");
        add(more, "Two");
        add(menu, "Open");
        menu->addItem(ZenMenuItem(), -1);
        add(menu, "Save");
        // The separator counts as item 1, so "Save" is 2 and "More" is 3.
        menu->getItem(2)->sensitive = 0;
        add(menu, "More");
        menu->getItem(3)->setMenu(more, 0);
        add(menu, "Quit");
        menu->computeBBox();
        return menu;
    }

    Zen2dPoint placeOf(ZenPopupMenu* menu, unsigned short item) // in coordinates of the screen
    {
        const Zen2dRect box = menu->itemBBox(item, nullptr), window = menu->window()->bbox();
        // The item's box is relative to the window. The 10 and 4 lead a little way into the item.
        return {window.x + box.x + 10, window.y + box.y + 4};
    }
    void pointAt(ZenPopupMenu* menu, unsigned short item)
    {
        const Zen2dPoint place = placeOf(menu, item);
        pointer.move(place.x, place.y);
        dispatch();
    }
    void clickOn(ZenPopupMenu* menu, unsigned short item)
    {
        pointAt(menu, item);
        pointer.press();
        dispatch();
        release();
    }

    void open(ZenPopupMenu* menu) // the button stays pressed
    {
        press(290, 190);
        menu->show({400, 300}, 1);
    }

    std::string chosen;
};
