/*
 * Drives a menu bar with pointer and keys and checks what was chosen, which menu is open and
 * whether the bar lets go of the input. The fixture puts a bar with four labels at the top of the
 * stage and gives the first three a menu from makeMenu(). Choices collect as text in chosen, and
 * isIdle() is the usual check after a gesture. Places on the labels come from the bar's own boxes,
 * so the fixture's helpers need not know how wide a label is.
 */
#include "menus/menus.h"

#include <zen/frame.h>
#include <zen/select_producers.h>
#include <zen/slider.h>
#include <zen/text_field.h>

namespace {

// Counts selections minus deselections and passes both on to the base class, so the bar behaves as
// usual. The count must be 0 again once the bar has closed: a label left selected would give 1,
// and one deselected twice -1.
struct CountingRole : ZenMenuBarRole {
    void select(ZenStage* stage, ZenMenuBar* bar, unsigned short index) override
    {
        ++selected;
        ZenMenuBarRole::select(stage, bar, index);
    }
    void unSelect(ZenStage* stage, ZenMenuBar* bar, unsigned short index) override
    {
        --selected;
        ZenMenuBarRole::unSelect(stage, bar, index);
    }
    int selected = 0;
};

class MenuBarTest : public MenuTest {
protected:
    MenuBarTest()
    {
        static const char* const labels[] = {"File", "Edit", "View", "Help"};
        bar = new ZenMenuBar(director.get(), Zen2dRect(0, 0, 300, 30), 4, labels, 2, nullptr);
        stage->append(bar, 0);
        // Label 3, "Help", gets no menu. Several tests use it for just that case.
        for (unsigned short i = 0; i < 3; ++i)
            bar->setSubMenu(i, makeMenu());
    }

    // Gives only x. Callers combine it with y = 15, half of the bar's height of 30.
    int middleOf(unsigned short label)
    {
        const Zen2dRect box = bar->itemBBox(label, nullptr);
        return box.x + static_cast<int>(box.w / 2);
    }
    // The last label stands apart at the right, so 20 pixels before it the pointer is on the bar
    // but on no label.
    int besideLabels() { return bar->itemBBox(3, nullptr).x - 20; }
    bool isIdle() const // nothing is open, and other windows get their input
    {
        return bar->selectedItem() == -1 && !ZenGetMenu(bar) && !director->grabView();
    }

    ZenMenuBar* bar;
};

} // namespace

TEST_F(MenuTest, ABarDoesWhatWasChosenAfterItsMenusAreClosed)
{
    const char* const labels[] = {"File", "Edit", "Help"};
    auto* const bar = new ZenMenuBar(director.get(), Zen2dRect(0, 0, 300, 30), 3, labels, 2, nullptr);
    stage->append(bar, 0);
    ZenPopupMenu* const file = makeMenu();
    bar->setSubMenu(0, file);
    bar->setSubMenu(1, makeMenu());
    struct Named : ZenCallback {
        explicit Named(std::string& chosen) : chosen(chosen) {}
        unsigned long activate(ZenActor* actor) override
        {
            // The cast relies on the actor being the popup menu with the chosen item, not the bar.
            // If that menu were still on the screen, the text would be "too early" and the
            // comparison below would fail.
            chosen += static_cast<ZenPopupMenu*>(actor)->isShown() ? "too early" : "named;";
            return 1;
        }
        std::string& chosen;
    };
    stage->registerCallback("quit", new Named(chosen));
    // Without a callback of its own, the item has to find the one that the stage has registered
    // under its callback name.
    file->getItem(4)->callback = nullptr;
    file->getItem(4)->callbackName = ZenGetKey("quit", 1);

    press(15, 15);
    EXPECT_TRUE(file->isShown());
    pointAt(file, 4);
    release();
    EXPECT_EQ(chosen, "named;");
    EXPECT_EQ(bar->selectedItem(), -1);

    click(15, 15); // the menu stays open
    EXPECT_TRUE(file->isShown());
    type(XK_Right);
    EXPECT_FALSE(file->isShown());
    EXPECT_TRUE(bar->subMenu(1)->isShown());
    // Down selects "Open", the first item of the second menu, and Return chooses it.
    type(XK_Down);
    type(XK_Return);
    EXPECT_EQ(chosen, "named;Open;");
    EXPECT_EQ(bar->selectedItem(), -1);

    // The first click opens the menu and the second one on the same label closes it.
    click(15, 15);
    click(15, 15);
    EXPECT_FALSE(file->isShown());

    // Other gadgets get their input again when the bar or its open menu is deleted.
    ZenReliefLabel* const button =
        add(new ZenReliefLabel(director.get(), {200, 100, 80, 30}, "Button", nullptr, ZenCentre, 2, 0, nullptr));
    click(15, 15);
    click(240, 110);
    EXPECT_EQ(calls, 1); // a press outside the menu reaches the gadget under the pointer
    click(15, 15);
    // Deletes the menu while it is open. If its grab stayed behind, the button would not get the
    // next click.
    bar->setSubMenu(0, nullptr);
    click(240, 110);
    EXPECT_EQ(calls, 2);
    // Here the bar itself goes while the mouse button is down, so the release comes when there is
    // no bar to handle it.
    press(60, 15);
    stage->remove(bar, 1);
    release();
    click(240, 110);
    EXPECT_EQ(calls, 3);
    EXPECT_TRUE(button->isVisible());
}

TEST_F(MenuBarTest, GivesTheInputBackWheneverItCloses)
{
    auto* const role = new CountingRole; // belongs to the director once an actor has this role
    bar->setRole(role);
    const int outside = 150;
    const struct {
        const char* what;
        std::vector<int> clicks; // the numbers of the labels that are clicked
        int last;                // the last click: -1 is outside, and -2 on "Quit"
    } cases[] = {{"a choice", {0}, -2},
                 {"a choice after other menus", {0, 1, 2}, -2},
                 {"a second click on a label", {0, 1}, 1},
                 {"a label without a menu", {0}, 3},
                 {"a click elsewhere", {0, 2}, -1}};
    for (const unsigned long period : {0ul, 5000ul}) { // with 5000, all clicks count as quick ones
        director->setDoubleClickPeriod(period);
        // For "a choice after other menus" the clicks open menu 0, change to 1 and then to 2, and
        // the last click takes item 4 of menu 2, so chosen is "Quit;". In "a second click on a
        // label" the last click hits label 1, whose menu is open, and only closes it.
        for (const auto& c : cases) {
            chosen.clear();
            for (const int label : c.clicks)
                click(middleOf(static_cast<unsigned short>(label)), 15);
            EXPECT_FALSE(isIdle()) << c.what;
            if (c.last == -2)
                clickOn(bar->subMenu(static_cast<unsigned short>(c.clicks.back())), 4);
            else if (c.last == -1)
                click(10, outside);
            else
                click(middleOf(static_cast<unsigned short>(c.last)), 15);
            EXPECT_TRUE(isIdle()) << c.what;
            EXPECT_EQ(role->selected, 0) << c.what;
            EXPECT_EQ(chosen, c.last == -2 ? "Quit;" : "") << c.what;
        }
    }
}

TEST_F(MenuBarTest, APressOnAHandleOfASelectedBarOpensNothing)
{
    bar->setSelected(1);
    const Zen2dRect box = bar->bbox2d(nullptr);
    // The press is in the middle of the lower edge but one pixel beyond the box, where the
    // selection has a handle and the bar has no label.
    press(box.x + static_cast<int>(box.w) / 2, box.y + static_cast<int>(box.h) + 1);
    EXPECT_TRUE(isIdle());
    release();
}

TEST_F(MenuBarTest, TypingGoesOnAfterAChoice)
{
    auto* const field = add(new ZenTextField(director.get(), {10, 150, 120, 24}, "", 2, nullptr));
    click(40, 160);
    click(middleOf(0), 15);
    clickOn(bar->subMenu(0), 0);
    EXPECT_EQ(chosen, "Open;");
    // The "a" arrives only if closing the menu has given the focus back to the text field.
    type("a");
    click(middleOf(0), 15); // opens the menu
    click(middleOf(0), 15); // closes the menu
    type("b");
    EXPECT_STREQ(field->getText(), "ab");

    // An insensitive field cannot take the focus back, so the stage must end up without one.
    field->setSensitive(0);
    click(middleOf(0), 15);
    click(middleOf(0), 15);
    EXPECT_EQ(stage->getFocus(), nullptr);
}

TEST_F(MenuBarTest, TypingGoesOnInAFrameAfterAChoice)
{
    auto* const frame = add(new ZenFrame(director.get(), {10, 60, 120, 100}, 1, nullptr));
    auto* const field = new ZenTextField(director.get(), {0, 0, 100, 24}, "", 2, nullptr);
    frame->getInteriorStage()->append(field, 0);
    auto* const other = add(new ZenTextField(director.get(), {150, 60, 120, 24}, "", 2, nullptr));
    dispatch();
    // The focus is first in the field on the stage and then moves to the one in the frame, which
    // has a stage of its own. After the menu closes it must return to the field that was used
    // last, across that border.
    click(200, 72);
    pointer.move(frame->getInteriorStage()->drawable(), 50, 12);
    pointer.click();
    dispatch();
    click(middleOf(0), 15);
    clickOn(bar->subMenu(0), 0);
    EXPECT_EQ(chosen, "Open;");
    type("a");
    click(middleOf(0), 15); // opens it
    click(middleOf(0), 15); // and closes it
    type("b");
    EXPECT_STREQ(field->getText(), "ab");

    click(200, 72);
    click(middleOf(0), 15);
    clickOn(bar->subMenu(0), 0);
    // The pointer now rests on the field in the frame, but "c" belongs to the other one: the focus
    // decides, not the place of the pointer.
    pointer.move(frame->getInteriorStage()->drawable(), 50, 12);
    type("c");
    EXPECT_STREQ(other->getText(), "c");
    EXPECT_STREQ(field->getText(), "ab");
}

TEST_F(MenuBarTest, AMenuThatWasOpenedInPassingIsTrackedAsWell)
{
    press(besideLabels(), 15);
    // The button went down beside the labels, so label 1 is reached by dragging. Its menu stays
    // open after the release and must still follow the pointer.
    drag(middleOf(1), 15);
    release();
    ASSERT_TRUE(bar->subMenu(1)->isShown());
    clickOn(bar->subMenu(1), 4);
    EXPECT_EQ(chosen, "Quit;");
    EXPECT_TRUE(isIdle());

    stage->setFocus(bar);
    // With nothing selected, the first key goes round to label 3 and the second one on to label 2.
    type(XK_Left); // the label at the left has no menu
    type(XK_Left);
    ASSERT_TRUE(bar->subMenu(2)->isShown());
    clickOn(bar->subMenu(2), 0);
    EXPECT_EQ(chosen, "Quit;Open;");
    EXPECT_TRUE(isIdle());

    press(besideLabels(), 15);
    // Goes from the gap to a place below the bar. No menu is involved, yet the press must leave no
    // grab behind.
    drag(10, 150);
    release();
    EXPECT_EQ(chosen, "Quit;Open;");
    EXPECT_TRUE(isIdle());
}

TEST_F(MenuBarTest, TheInnermostChoiceCounts)
{
    press(middleOf(0), 15);
    ZenPopupMenu* const menu = bar->subMenu(0);
    pointAt(menu, 3);
    pointAt(menu->getItem(3)->menu(), 1);
    release();
    // A bar calls only the innermost callback. The same gesture in a menu without a bar would give
    // "Two;More;".
    EXPECT_EQ(chosen, "Two;");
}

TEST_F(MenuBarTest, ACallbackMayFillAMenuThatOpens)
{
    struct Fill : ZenCallback {
        unsigned long activate(ZenActor* actor) override
        {
            auto* const bar = static_cast<ZenMenuBar*>(actor);
            // Keeps the item from being added when the callback runs while label 3 is not the
            // selected one.
            if (bar->selectedItem() == 3)
                bar->subMenu(3)->addItem(ZenMenuItem("Late"), -1);
            return 1;
        }
    };
    bar->setCallback(new Fill);
    // Starts without items, so the height of its window can be right only if the item that the
    // callback adds is taken into account.
    ZenPopupMenu* const menu = new ZenPopupMenu(director.get(), 0, static_cast<ZenMenuItem*>(nullptr), 2, nullptr);
    bar->setSubMenu(3, menu);
    // The second round opens a menu that already holds the items of the first one.
    for (int i = 0; i < 2; ++i) {
        click(middleOf(3), 15);
        ASSERT_TRUE(menu->isShown());
        EXPECT_EQ(menu->window()->height(), menu->rect().h);
        menu->addItem(ZenMenuItem("Later"), -1); // while the menu is open
        EXPECT_EQ(menu->window()->height(), menu->rect().h);
        click(middleOf(3), 15);
    }
}

TEST_F(MenuBarTest, ACallbackMayMakeTheMenuThatOpens)
{
    struct Make : ZenCallback {
        unsigned long activate(ZenActor* actor) override
        {
            static const char* const labels[] = {"New"};
            auto* const bar = static_cast<ZenMenuBar*>(actor);
            // Without a selection the index is -1, which the cast below would turn into 65535.
            if (bar->selectedItem() >= 0)
                bar->setSubMenu(static_cast<unsigned short>(bar->selectedItem()),
                                new ZenPopupMenu(bar->director(), 1, labels, 2, nullptr));
            return 1;
        }
    };
    bar->setCallback(new Make);
    // Label 0 has a menu that gets replaced, the first 3 makes one where there was none, and the
    // second 3 replaces the menu that the callback made before.
    for (const unsigned short label : {0, 3, 3}) {
        click(middleOf(label), 15);
        ASSERT_TRUE(bar->subMenu(label) && bar->subMenu(label)->isShown()) << label;
        EXPECT_STREQ(bar->subMenu(label)->getItem(0)->label(), "New");
        click(middleOf(label), 15);
        EXPECT_TRUE(isIdle());
    }
}

TEST_F(MenuBarTest, APressElsewhereClosesItsMenusAndReachesAGadget)
{
    ZenStage* const other = openStage({500, 100, 100, 100});
    auto* const inner = new ZenStage(stage, {150, 50, 100, 100}, 1);
    for (ZenStage* const window : {stage, other, inner}) {
        // At place (20, 60) the press lands at (25, 68), near the low end of the 60 pixels wide
        // slider, so its value stays below 20. The move to x = 350 goes far past the other end and
        // gives 100. So the press that closes the menu also starts a drag of the slider.
        const Zen2dPoint place = window == stage ? Zen2dPoint(200, 160) : Zen2dPoint(20, 60);
        auto* const slider = add(new ZenSlider(director.get(), {place.x, place.y, 60, 16}, ZenHorizontal, 2, nullptr));
        // On the main stage add() is enough. For the other windows the slider has to change over
        // to them.
        if (window != stage)
            window->append(slider, 0);
        dispatch();
        click(middleOf(0), 15);
        EXPECT_FALSE(isIdle());
        pointer.move(window->drawable(), place.x + 5, place.y + 8);
        pointer.press();
        dispatch();
        EXPECT_TRUE(isIdle());
        EXPECT_LT(slider->value(), 20);
        pointer.move(window->drawable(), 350, 68); // outside of the window
        dispatch();
        release();
        EXPECT_EQ(slider->value(), 100);
    }
    click(middleOf(0), 15);
    pointer.move(5, 5); // where another program's window may be
    pointer.click();
    dispatch();
    EXPECT_TRUE(isIdle());
}

TEST_F(MenuBarTest, ALabelMayStartAnEditingMode)
{
    // The callback sets the producer while the bar is still at work, so the check below fails if
    // the bar's closing undoes it.
    onCall = [this](ZenActor*) { stage->setProducer(new ZenSelectProducer(stage)); };
    add(bar);
    for (const unsigned short label : {3, 0}) { // without and with a menu
        stage->setProducer(nullptr);
        click(middleOf(label), 15);
        if (ZenPopupMenu* const menu = bar->subMenu(label))
            clickOn(menu, 4);
        EXPECT_TRUE(isIdle()) << label;
        EXPECT_TRUE(stage->producer());
    }
    EXPECT_EQ(chosen, "Quit;");
}

TEST_F(MenuBarTest, TheChosenItemMayBeDeletedBeforeItsCallback)
{
    const struct {
        const char* what;
        void (*remove)(ZenMenuBar*);
    } cases[] = {{"the menu", [](ZenMenuBar* bar) { bar->setSubMenu(0, nullptr); }},
                 {"its label", [](ZenMenuBar* bar) { bar->removeItem(0); }},
                 {"the menu below it", [](ZenMenuBar* bar) { bar->subMenu(0)->getItem(3)->setMenu(nullptr, 0); }}};
    for (const auto& c : cases) {
        // Each round gets a new label with a fresh menu at position 0, since the round before may
        // have deleted either.
        bar->insertItem(0, "New", makeMenu());
        click(middleOf(0), 15);
        ZenPopupMenu* const menu = bar->subMenu(0);
        // Leaves the items of the inner menu as the only ones on this way that could add to
        // chosen.
        menu->getItem(3)->callback = nullptr;
        pointAt(menu, 3);
        pointer.press();
        dispatch();
        pointAt(menu->getItem(3)->menu(), 0);
        keyboard.press(XK_Return);
        dispatch();
        // The victim goes while both Return and the mouse button are down. The two releases that
        // follow must find no item to call.
        c.remove(bar);
        keyboard.release(XK_Return);
        dispatch();
        release();
        EXPECT_EQ(chosen, "") << c.what;
        EXPECT_TRUE(isIdle()) << c.what;
    }
}

TEST_F(MenuBarTest, ShowsWhatWasSelectedInTheMiddleOfAChange)
{
    stage->beginDrawing();
    bar->setSelectedItem(1);
    stage->flushDrawing(1);
    expectNoTraces();
}

TEST_F(MenuBarTest, TheLabelUnderThePointerIsLit)
{
    move(middleOf(1), 15);
    // Taken with the pointer just resting on label 1. After the last click it is there again and
    // no menu is open, so the highlight must look the same.
    const std::vector<test::Rgb> lit = picture();
    click(middleOf(0), 15);
    click(middleOf(1), 15); // changes to the next menu
    click(middleOf(1), 15); // and closes it
    EXPECT_TRUE(picture() == lit);
}

TEST_F(MenuBarTest, AWideOutlineGoesWithItsLabel)
{
    bar->setLineWidth(4);
    // Selects a label, goes on to the next one and then to none. Each step has to erase all of the
    // outline that is 4 wide.
    for (const short label : {1, 2, -1}) {
        bar->setSelectedItem(label);
        expectNoTraces();
    }
}

TEST_F(MenuBarTest, TheLastLabelStandsAtTheRight)
{
    const Zen2dRect first = bar->itemBBox(0, nullptr), second = bar->itemBBox(1, nullptr),
                    last = bar->itemBBox(3, nullptr);
    EXPECT_EQ(last.right(), 300 - 3);
    EXPECT_GT(second.x, first.right());
    // The gap after a label counts as part of that label, while the space before the last one and
    // the bar's edge at y = 1 belong to none.
    const struct {
        const char* what;
        int x, y;
        short label;
    } places[] = {{"a label", first.x + 5, 15, 0},
                  {"the gap after it", second.x - 1, 15, 0},
                  {"the last label", last.x + 5, 15, 3},
                  {"before it", last.x - 10, 15, -1},
                  {"the frame", first.x + 5, 1, -1}};
    for (const auto& place : places)
        EXPECT_EQ(bar->pointToPosition({place.x, place.y}, nullptr), place.label) << place.what;
}

TEST_F(MenuBarTest, AMenuOpensAboveTheBarWhereThereIsNoRoomBelow)
{
    // Leaves only 100 rows of the screen for the bar and a menu below it.
    stage->move({100, director->screenHeight() - 100});
    dispatch();
    click(middleOf(1), 15);
    const Zen2dRect menu = bar->subMenu(1)->window()->bbox();
    // The lower edge of the menu has to meet the top of its label, here in coordinates of the
    // screen.
    EXPECT_EQ(menu.bottom(), director->screenHeight() - 100 + bar->itemBBox(1, nullptr).y);
    clickOn(bar->subMenu(1), 4);
    EXPECT_EQ(chosen, "Quit;");
}

TEST_F(MenuBarTest, AMenuThatCoversItsLabelStaysOpenAfterAClick)
{
    ZenPopupMenu* const menu = bar->subMenu(1);
    const ZenMenuItem last(*menu->getItem(4));
    // With the five from makeMenu() there are 85 items, which make the menu so high that it has to
    // cover its label.
    for (int i = 0; i < 80; ++i)
        menu->addItem(last, -1);
    // With a callback on each item, a choice by the opening click would show up in chosen,
    // whichever item the pointer happens to be on.
    for (unsigned short i = 0; i < menu->count(); ++i)
        menu->getItem(i)->callback = new MenuChoice(chosen);
    click(middleOf(1), 15);
    ASSERT_TRUE(menu->isShown());
    EXPECT_EQ(chosen, "");
    click(middleOf(1), 15); // this time on an item
    EXPECT_EQ(chosen, "Quit;");
    EXPECT_TRUE(isIdle());
}

TEST_F(MenuBarTest, AClickChoosesWhatTheKeyboardHasSelected)
{
    click(middleOf(0), 15);
    // Selects "Open" before the pointer gets there, so the click finds the item already selected
    // and must still choose it.
    type(XK_Down);
    clickOn(bar->subMenu(0), 0);
    EXPECT_EQ(chosen, "Open;");
}

TEST_F(MenuBarTest, ComesBackFromAFileWithItsMenus)
{
    stage->drawAll(nullptr, 1);
    const std::vector<test::Rgb> before = picture();
    // The copy never gets to a stage, so the test owns it. The loop below expects the same of it
    // as of the bar after reading.
    const std::unique_ptr<ZenMenuBar> copy(static_cast<ZenMenuBar*>(bar->copy()));
    ASSERT_TRUE(saveAndRead(bar));
    EXPECT_EQ(picture(), before);
    for (const ZenMenuBar* other : {copy.get(), bar}) {
        ASSERT_EQ(other->count(), 4);
        EXPECT_EQ(other->position("Help"), 3);
        ASSERT_TRUE(other->subMenu(2));
        EXPECT_STREQ(other->subMenu(2)->getItem(4)->label(), "Quit");
        EXPECT_FALSE(other->subMenu(3));
    }
}
