/*
 * Turns the wheel over gadgets, during a drag, while typing and over open lists and menus, and
 * checks that nothing is clicked, interrupted or closed. X reports a notch as a click of button 4
 * or 5, which a gadget could take for an ordinary one. So turn sends pairs of them within a long
 * double click period, and the tests look at the gadgets' state and at calls afterwards.
 */
#include "menus/menus.h"

#include <zen/combo_box.h>
#include <zen/decor.h>
#include <zen/folder.h>
#include <zen/outline.h>

namespace {

constexpr const char* kNames[] = {"Anna", "Ben", "Clara"};

class WheelTest : public MenuTest {
protected:
    WheelTest() { director->setDoubleClickPeriod(10000); }

    // Two up and two down bring back what may scroll. Each notch is dispatched by itself, so that
    // it is handled before the next comes.
    void turn() // turns two notches up and two down, which come as double clicks
    {
        for (const int button : {4, 4, 5, 5}) {
            pointer.click(button);
            dispatch();
        }
    }
    void turn(int x, int y)
    {
        move(x, y);
        turn();
    }
};

} // namespace

TEST_F(WheelTest, TurnedOverAGadgetItClicksOnNothing)
{
    auto* const list =
        add(new ZenStringList(director.get(), {10, 10, 80, 70}, 3, kNames, nullptr, ZenRight, 2, 4, nullptr));
    auto* const folder = add(new ZenFolder(director.get(), {100, 10, 180, 100}, nullptr));
    folder->setLabels(3, kNames);
    auto* const box =
        add(new ZenComboBox(director.get(), {10, 120, 120, 24}, "Ben", 3, kNames, nullptr, ZenRight, 4, 2, nullptr));
    auto* const bar = add(new ZenMenuBar(director.get(), {140, 120, 140, 24}, 3, kNames, 2, nullptr));
    bar->setSubMenu(0, makeMenu());
    auto* const field = add(new ZenTextField(director.get(), {10, 160, 120, 24}, "two words", 2, nullptr));
    auto* const decor = add(new ZenDecor(director.get(), {140, 150, 150, 45}, nullptr));
    decor->showDecoration(7);
    decor->showTitleBar("Title", 22);

    const Zen2dRect tab = folder->indexBBox(1, nullptr), label = bar->itemBBox(0, nullptr);
    for (const unsigned long exclusive : {0ul, 1ul}) {
        list->exclusive(exclusive);
        // The callback now serves for choices as well, so a mere selection in the exclusive list
        // would show in calls too.
        list->setSecondaryCallback(list->getCallback());
        turn(40, 20);
        EXPECT_FALSE(list->getSelection());
    }
    turn(tab.x + 12, tab.y + 20);
    EXPECT_EQ(folder->selectedIndex(), 0);
    turn(122, 132);
    EXPECT_FALSE(box->isOpen());
    turn(label.x + 4, label.y + 4);
    EXPECT_FALSE(bar->subMenu(0)->isShown());
    // A double click here would select a word.
    turn(40, 170);
    EXPECT_FALSE(field->hasSelection());
    // Goes along the whole title bar in steps of 8, so that its buttons are met wherever they are.
    for (int x = decor->titleBar()->bbox2d(nullptr).x; x < 280; x += 8)
        turn(x, 168);
    EXPECT_FALSE(decor->isIconified());
    EXPECT_EQ(calls, 0);
}

TEST_F(WheelTest, ADragGoesOn)
{
    auto* const bar = add(new ZenScrollBar(director.get(), {10, 10, 20, 180}, ZenVertical, 2, nullptr));
    bar->setValues(0, 100, 0, 20);
    press(20, 40);
    turn();
    turn(100, 50); // the pointer is beside the bar
    drag(20, 190);
    release();
    // The drag has survived the wheel on and beside the bar: with a range up to 100 and a slider
    // of 20, the end is 100 - 20 = 80.
    EXPECT_EQ(bar->value(), 80);
}

TEST_F(WheelTest, TypingGoesOn)
{
    auto* const field = add(new ZenTextField(director.get(), {10, 10, 120, 24}, "", 2, nullptr));
    add(new ZenTextField(director.get(), {10, 50, 120, 24}, "", 2, nullptr));
    stage->setFocus(field);
    for (const int y : {60, 150}) { // the pointer is over another gadget, or over none
        turn(40, y);
        type("a");
    }
    EXPECT_STREQ(field->getText(), "aa");
}

TEST_F(WheelTest, WhatIsOpenStaysOpen)
{
    auto* const box =
        add(new ZenComboBox(director.get(), {10, 10, 120, 24}, "Ben", 3, kNames, nullptr, ZenRight, 4, 2, nullptr));
    click(122, 22);
    ASSERT_TRUE(box->isOpen());
    // First over the open list, then far from it, where an ordinary click would be one outside.
    // The text must not change either.
    turn(40, 42);
    turn(280, 180);
    EXPECT_TRUE(box->isOpen());
    EXPECT_STREQ(box->getText(), "Ben");
    click(122, 22);

    const std::unique_ptr<ZenPopupMenu> menu(makeMenu());
    open(menu.get());
    // One place is on an item, the other outside the menu; the wheel must neither choose nor
    // close.
    for (const Zen2dPoint& place : {placeOf(menu.get(), 0), Zen2dPoint(10, 10)}) {
        pointer.move(place.x, place.y);
        dispatch();
        turn();
        EXPECT_TRUE(menu->isShown());
    }
    menu->hide();
    EXPECT_EQ(calls, 0);
    EXPECT_EQ(chosen, "");
}
