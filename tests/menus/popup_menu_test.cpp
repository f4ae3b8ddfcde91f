/*
 * Exercises popup menus on their own, inside others, in a bar, on buttons and as actors on a
 * stage, with pointer, keys, files and recorded events. A typical case opens a menu, points at
 * items, lets go of the button and then compares chosen and isShown(). Outside a bar, a choice
 * calls the callbacks along the whole chain of menus from the innermost outwards, so the order in
 * chosen matters. The later tests delete or replace menus while they are in use.
 */
#include "menus/menus.h"

#include <zen/icon_states.h>
#include <zen/player.h>
#include <zen/scroll_bar.h>
#include <zen/slider.h>
#include <zen/toggle.h>

TEST_F(MenuTest, ItemsAreChosenWithThePointer)
{
    // The menu is not on a stage, so the test has to delete it.
    const std::unique_ptr<ZenPopupMenu> menu(makeMenu());
    const struct {
        const char* what;
        // The items that the pointer passes in turn. Only the last one counts: {0, 2} goes over
        // "Open" but ends on "Save", which cannot be chosen, so nothing is noted and the menu
        // closes all the same.
        std::vector<unsigned short> way;
        const char* chosen;
    } cases[] = {{"an item", {0}, "Open;"},
                 {"a separator", {1}, ""},
                 {"one that is not available", {0, 2}, ""},
                 {"over another one", {0, 4}, "Quit;"}};
    for (const auto& c : cases) {
        chosen.clear();
        open(menu.get());
        for (const unsigned short item : c.way)
            pointAt(menu.get(), item);
        release();
        EXPECT_EQ(chosen, c.chosen) << c.what;
        EXPECT_FALSE(menu->isShown()) << c.what;
    }
}

TEST_F(MenuTest, AMenuOpensAnotherOne)
{
    const std::unique_ptr<ZenPopupMenu> menu(makeMenu());
    ZenPopupMenu* const more = menu->getItem(3)->menu();
    open(menu.get());
    pointAt(menu.get(), 3);
    ASSERT_TRUE(more->isShown());
    pointAt(more, 1);
    EXPECT_TRUE(more->isShown());
    release();
    EXPECT_EQ(chosen, "Two;More;"); // the item that opened the inner menu calls its callback, too
    EXPECT_FALSE(more->isShown());

    chosen.clear();
    open(menu.get());
    pointAt(menu.get(), 3);
    // Leaves both menus with the button still down. The release there closes them and chooses
    // nothing.
    pointer.move(10, 10);
    dispatch();
    release();
    EXPECT_EQ(chosen, "");
    EXPECT_EQ(menu->selectedItem(), -1);
    EXPECT_FALSE(menu->isShown() || more->isShown());
}

TEST_F(MenuTest, ClicksReachTheInnermostMenu)
{
    const char* const labels[] = {"File", "Edit"};
    auto* const bar = add(new ZenMenuBar(director.get(), Zen2dRect(0, 0, 300, 30), 2, labels, 2, nullptr));
    bar->setSubMenu(0, makeMenu());
    auto* const button =
        add(new ZenReliefLabel(director.get(), {20, 60, 80, 30}, "Menu", nullptr, ZenCentre, 2, 0, nullptr));
    auto* const role = new ZenButtonMenuRole(makeMenu());
    button->setRole(role);
    const std::unique_ptr<ZenPopupMenu> own(makeMenu());
    const struct {
        const char* what;
        ZenPopupMenu* menu;
        std::function<void()> open;
        // Without the grab a click beside the menus does not close them, so the loop below hides
        // the menu itself at its end.
        bool closesBeside = true;
    } ways[] = {{"in a menu bar", bar->subMenu(0), [&] { click(15, 15); }},
                {"with the grab", own.get(),
                 [&] {
                     own->show({400, 300}, 1);
                 }},
                {"without it", own.get(),
                 [&] {
                     own->show({400, 300}, 0);
                 },
                 false},
                {"opened by a key", role->menu(), [&] {
                     stage->setFocus(button);
                     // Brings the pointer onto the button, which covers (20, 60) to (100, 90),
                     // before the key opens the menu.
                     drag(30, 70);
                     type(" ");
                 }}};
    for (const auto& way : ways) {
        SCOPED_TRACE(way.what);
        ZenPopupMenu *const menu = way.menu, *const more = menu->getItem(3)->menu();
        // Hangs a third menu below "Two", so that there are three levels to go through.
        ZenPopupMenu* const last = more->getItem(1)->setMenu(makeMenu(), 0);
        const bool isBar = menu == bar->subMenu(0); // it calls only the callback of the innermost item
        chosen.clear();
        way.open();
        clickOn(menu, 3);
        clickOn(more, 1);
        EXPECT_TRUE(menu->isShown() && more->isShown() && last->isShown());
        // The first click on "Two" has opened the last menu, this one closes it, and the next one
        // opens it again. None of them is a choice.
        clickOn(more, 1);
        EXPECT_TRUE(more->isShown() && !last->isShown());
        clickOn(more, 1);
        EXPECT_EQ(chosen, "");
        clickOn(last, 0);
        // From the inside outwards: "Open" in the last menu, "Two" that opened it and "More" that
        // opened the second.
        EXPECT_EQ(chosen, isBar ? "Open;" : "Open;Two;More;");
        EXPECT_FALSE(menu->isShown() || more->isShown() || last->isShown() || director->grabView());

        chosen.clear();
        way.open();
        clickOn(menu, 3);
        // Presses again on "More" while its menu is open. The press must not close that menu,
        // since the drag goes on into it.
        pointer.press(); // and from there into the open menu
        pointAt(more, 0);
        release();
        EXPECT_EQ(chosen, isBar ? "One;" : "One;More;");
        EXPECT_FALSE(menu->isShown() || more->isShown());

        way.open();
        clickOn(menu, 3);
        click(290, 190);
        EXPECT_EQ(!menu->isShown() && !more->isShown(), way.closesBeside);
        menu->hide();
        EXPECT_FALSE(more->isShown());
    }
}

TEST_F(MenuTest, AnActionFindsAllMenusClosedAndMayOpenThemAgain)
{
    struct Look : ZenMenuItemCallback {
        // Keeps a plain pointer to the outermost menu, which the test owns and which therefore
        // outlives the callback.
        explicit Look(ZenPopupMenu* first) : first(first) {}
        unsigned long activate(ZenPopupMenu*, ZenMenuItem*) override
        {
            EXPECT_FALSE(first->isShown() || first->director()->grabView()); // a dialog would get no clicks
            first->show({400, 300}, 1);
            return 1;
        }
        ZenPopupMenu* first;
    };
    const std::unique_ptr<ZenPopupMenu> menu(makeMenu());
    ZenPopupMenu* const more = menu->getItem(3)->menu();
    more->getItem(0)->callback = new Look(menu.get());
    menu->show({400, 300}, 1);
    clickOn(menu.get(), 3);
    clickOn(more, 0);
    EXPECT_TRUE(menu->isShown());
    clickOn(menu.get(), 0);
    // There is no "More;" in the text: once the callback has shown the menu again, the item that
    // led to the first choice is not called any more.
    EXPECT_EQ(chosen, "Open;");
}

TEST_F(MenuTest, AClickOnTheEdgeOfAnInnerMenuChoosesNothing)
{
    const std::unique_ptr<ZenPopupMenu> menu(makeMenu());
    menu->show({400, 300}, 1);
    clickOn(menu.get(), 3);
    const Zen2dRect inner = menu->getItem(3)->menu()->window()->bbox(); // covers the edge of the other menu
    // One pixel from the left is still the inner menu's edge and not an item. The click must not
    // fall through to the item of the outer menu that lies below it, either.
    pointer.move(inner.x + 1, inner.y + 8);
    pointer.press();
    dispatch();
    release();
    EXPECT_EQ(chosen, "");
    EXPECT_FALSE(menu->isShown());
}

TEST_F(MenuTest, AMenuOpensBesideTheOtherOneOrOverItWhereThereIsNoRoom)
{
    const int right = director->screenWidth();
    const std::unique_ptr<ZenPopupMenu> menu(makeMenu());
    ZenPopupMenu* const more = menu->getItem(3)->menu();
    // At right - 10 there are only 10 pixels beside the place where the menu is to open, so a
    // narrow inner menu has to go to the left. With 100 times "M" it fits on neither side and lies
    // over the first menu.
    const struct {
        const char* what;
        std::string label; // a long label makes the second menu wide
        int x;
    } cases[] = {{"room at the right", "Two", 400},
                 {"room at the left", "Two", right - 10},
                 {"no room at all", std::string(100, 'M'), right - 10}};
    for (const auto& c : cases) {
        chosen.clear();
        more->setLabel(1, c.label.c_str());
        press(290, 190);
        menu->show({c.x, 300}, 1);
        pointAt(menu.get(), 3);
        ASSERT_TRUE(more->isShown()) << c.what;
        // Must not close the inner menu, even where it covers the item that opened it.
        pointAt(more, 1);
        EXPECT_TRUE(more->isShown()) << c.what;
        release();
        EXPECT_EQ(chosen, c.label + ";More;") << c.what;
    }
}

TEST_F(MenuTest, AMenuInAWindowOpensOthersWhereItIs)
{
    auto* const inner = new ZenStage(stage, {50, 20, 200, 150}, 1);
    ZenPopupMenu* const menu = makeMenu();
    inner->append(menu, 0);
    dispatch();
    const Zen2dRect item = menu->itemBBox(3, nullptr);
    // The item's place within the inner window plus that window's place within the stage, which is
    // (50, 20).
    press(50 + item.x + 10, 20 + item.y + 4);
    ZenPopupMenu* const more = menu->getItem(3)->menu();
    ASSERT_TRUE(more->isShown());
    // The window stands at (150, 120) on the screen: (50, 20) within a stage at (100, 100). The
    // inner menu has to open at the upper right corner of its item.
    EXPECT_EQ(more->window()->position(), Zen2dPoint(150 + item.right(), 120 + item.y));

    struct DeleteBoth : ZenMenuItemCallback {
        explicit DeleteBoth(ZenPopupMenu* menu) : menu(menu) {}
        unsigned long activate(ZenPopupMenu*, ZenMenuItem*) override
        {
            // Takes the submenu along, and with it the item whose callback is running. After this
            // line the method must not touch its own members.
            delete menu;
            return 1;
        }
        ZenPopupMenu* menu;
    };
    more->getItem(0)->callback = new DeleteBoth(menu);
    pointAt(more, 0);
    release();
    // A deleted menu has to take itself off the stage.
    EXPECT_EQ(inner->cardinal(), 0u);
}

TEST_F(MenuTest, AnOpenMenuMayGo)
{
    const std::unique_ptr<ZenPopupMenu> menu(makeMenu());
    open(menu.get());
    pointAt(menu.get(), 3);
    ASSERT_TRUE(ZenGetMenu(menu.get()));
    // Deletes the inner menu while it is on the screen and puts a closed one in its place. The
    // outer menu must forget the old one and go on following the pointer.
    menu->getItem(3)->setMenu(makeMenu(), 0);
    EXPECT_FALSE(ZenGetMenu(menu.get()));
    pointAt(menu.get(), 4);
    release();
    EXPECT_EQ(chosen, "Quit;");
}

TEST_F(MenuTest, ActorsMayShareAMenu)
{
    std::unique_ptr<ZenPopupMenu> menu(makeMenu());
    ZenActor* const actors[] = {addBox({10, 10, 20, 20}), addBox({40, 10, 20, 20}), addBox({70, 10, 20, 20})};
    for (ZenActor* const actor : actors)
        ZenSetMenu(actor, menu.get());
    // An actor that goes must neither delete the shared menu nor disturb the others that use it.
    delete actors[1];
    // Done before the next line because reset(makeMenu()) alone would build the new menu first and
    // only then delete the old one. This way the new menu may get the old address, and a link left
    // behind would show.
    menu.reset();
    menu.reset(makeMenu());
    for (ZenActor* const actor : {actors[0], actors[2]}) {
        EXPECT_FALSE(ZenGetMenu(actor));
        ZenSetMenu(actor, menu.get());
        EXPECT_EQ(ZenGetMenu(actor), menu.get());
    }
}

TEST_F(MenuTest, AHandThatTremblesChoosesNothing)
{
    const std::unique_ptr<ZenPopupMenu> menu(makeMenu());
    // Only 20 pixels are left to the right and below, so the menu cannot open beside the pointer.
    const int x = director->screenWidth() - 20, y = director->screenHeight() - 20; // a menu opens under the pointer
    // The window reaches from 50 pixels before the pointer to 20 after it, so the press lands in a
    // window of this program.
    openStage({x - 50, y - 50, 70, 70});
    pointer.move(x, y);
    pointer.press();
    dispatch();
    menu->show({x, y}, 1);
    // Moves by 1 and 2 pixels only, which must not select the item that happens to be below the
    // pointer.
    pointer.move(x + 1, y - 2);
    dispatch();
    EXPECT_EQ(menu->selectedItem(), -1);
    pointAt(menu.get(), 0);
    EXPECT_EQ(menu->selectedItem(), 0);
    // Back where the press was. After a real movement this place counts like any other, and "Quit"
    // lies there.
    pointer.move(x, y);
    dispatch();
    release();
    EXPECT_EQ(chosen, "Quit;");
}

// At each redraw of a menu in use, a hook may delete the menu, its window or the whole director.
TEST_F(MenuTest, AHookMayDeleteAMenuInUse)
{
    struct Deleting : ZenStageHook {
        Deleting(int redraws, std::function<void()> deleteVictim) : left(redraws), deleteVictim(std::move(deleteVictim))
        {
        }
        void afterCopy(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) override
        {
            // Fires once only: with 2 the counter goes 2, 1, 0, so the third redraw deletes the
            // victim, and after that it is negative.
            if (left-- == 0)
                deleteVictim();
        }
        // The hook is a local variable of the loop, so the stage must not delete it.
        unsigned long deletedByStage() const override { return 0; }
        int left;
        std::function<void()> deleteVictim;
    };
    enum Kind { OnItsOwn, InAWindow, Bar, Button };
    enum Victim { Itself, Window, Display };
    const auto make = [&](Kind kind) -> ZenActor* {
        ZenPopupMenu* const menu = makeMenu();
        if (kind == Bar) {
            const char* const labels[] = {"File", "Edit", "Help"};
            auto* const bar = new ZenMenuBar(director.get(), Zen2dRect(0, 0, 300, 30), 3, labels, 2, nullptr);
            bar->setSubMenu(0, menu);
            return bar;
        }
        if (kind == Button) {
            auto* const button =
                new ZenReliefLabel(director.get(), {0, 0, 80, 30}, "Menu", nullptr, ZenCentre, 2, 0, nullptr);
            auto* const role = new ZenButtonMenuRole(menu);
            // Inverting the button adds redraws of the window at which the hook can strike.
            role->inverts = 1;
            button->setRole(role);
            return button;
        }
        return menu;
    };
    // Makes 4 * 3 * 8 = 96 rounds. Each one repeats the same gesture and deletes at a later redraw
    // than the one before.
    for (const Kind kind : {OnItsOwn, InAWindow, Bar, Button})
        for (const Victim victim : {Itself, Window, Display})
            for (int redraw = 0; redraw < 8; ++redraw) {
                SCOPED_TRACE(testing::Message() << "menu " << kind << ", victim " << victim << ", redraw " << redraw);
                // A round that deletes the director leaves none for the next one.
                if (!director)
                    start();
                // The watches turn null when their object is deleted, which is how the code below
                // learns what is left.
                const ZenWatch<ZenView> window(openStage({500, 100, 300, 200}));
                const ZenWatch<ZenActor> gadget(make(kind));
                if (kind != OnItsOwn)
                    static_cast<ZenStage*>(window.get())->append(gadget.get(), 0);
                ZenStage* const shown = gadget->getStage();
                Deleting hook(redraw, [&] {
                    if (victim == Itself)
                        delete gadget.get();
                    else if (victim == Window)
                        delete shown;
                    else
                        director.reset();
                });
                shown->install(&hook);
                if (kind == OnItsOwn)
                    static_cast<ZenPopupMenu*>(gadget.get())->show({500, 100}, 1);

                // Any step may have deleted the director, and without it there are no events to
                // dispatch.
                const auto handle = [&] {
                    if (director)
                        dispatch();
                };
                pointer.move(510, 110);
                handle();
                pointer.press();
                for (const int y : {120, 150, 175, 115, 400, 115}) {
                    // On a bar the pointer also moves along the labels: y = 120 gives x = 560.
                    // With y = 400 it leaves the window, which ends at 400, and then comes back.
                    pointer.move(kind == Bar ? 500 + y / 2 : 510, y);
                    handle();
                }
                for (const unsigned long key : {XK_Down, XK_Right}) {
                    keyboard.type(key);
                    handle();
                }
                pointer.release();
                pointer.click();
                handle();
                if (kind == OnItsOwn && gadget) { // the menu may also get a new window
                    auto* const menu = static_cast<ZenPopupMenu*>(gadget.get());
                    menu->hide();
                    if (director) {
                        menu->show({500, 100}, 0);
                        EXPECT_TRUE(menu->isShown());
                    }
                    // No stage owns a menu of this kind, so it is deleted here unless the hook has
                    // done it already.
                    delete menu;
                }
                // Does nothing if the window is gone. It must come before the hook goes out of
                // scope, because the window still holds its address.
                delete window.get();
            }
}

TEST_F(MenuTest, GetWaitsForTheChoice)
{
    // A plain pointer, because the last callback deletes the menu itself.
    ZenPopupMenu* const menu = makeMenu();
    const auto choose = [&] { // the rest of the gesture happens before the menu has opened
        press(290, 190);
        // The menu opens at (400, 300), so this is 12 pixels inside it, on "Open".
        pointer.move(412, 312);
        pointer.move(414, 312);
        pointer.release();
        return menu->get({400, 300});
    };
    EXPECT_EQ(choose(), 0);
    EXPECT_EQ(chosen, "Open;");

    drag(290, 190);
    keyboard.type(XK_Down); // selects an item, which a click beside the menu does not choose
    pointer.press();
    // The result is the index of the chosen item, or -1 when there is none.
    EXPECT_EQ(menu->get({400, 300}), -1);
    release();
    EXPECT_EQ(chosen, "Open;");

    struct Delete : ZenMenuItemCallback {
        unsigned long activate(ZenPopupMenu* menu, ZenMenuItem*) override
        {
            delete menu;
            return 1;
        }
    };
    menu->getItem(0)->callback = new Delete;
    // The callback has deleted the menu while get() was still running. It then has to return -1
    // without using the menu again, although item 0 was chosen.
    EXPECT_EQ(choose(), -1);
}

TEST_F(MenuTest, ARecordedChoiceIsPlayedAgain)
{
    const std::unique_ptr<ZenPopupMenu> menu(makeMenu());
    stage->onInput(
        [](ZenView*, const ZenEvent& event, void* opened) {
            if (event.type == ZenButtonDown)
                static_cast<ZenPopupMenu*>(opened)->get({event.rootX, event.rootY});
        },
        menu.get());
    ZenEventPlayer player;
    ZenCurrentEventPlayer(&player);
    drag(20, 20);
    pointer.press();
    // In coordinates of the screen. The press was at (120, 120), as the stage stands at (100,
    // 100), so this is 10 pixels into the menu.
    pointer.move(130, 130);
    pointer.release();
    dispatch();
    // Recording has to end here, or the replay would be recorded, too.
    ZenCurrentEventPlayer(nullptr);
    EXPECT_EQ(chosen, "Open;");
    player.play(director.get(), 0);
    EXPECT_EQ(chosen, "Open;Open;");
}

TEST_F(MenuTest, KeysStepOverWhatCannotBeChosen)
{
    const std::unique_ptr<ZenPopupMenu> menu(makeMenu());
    EXPECT_EQ(menu->selectNext(), 0);
    // Passes over the separator at 1 and "Save" at 2. After 4 the selection goes round to 0, and
    // backwards from 0 to 4.
    EXPECT_EQ(menu->selectNext(), 3);
    EXPECT_EQ(menu->selectNext(), 4);
    EXPECT_EQ(menu->selectNext(), 0);
    EXPECT_EQ(menu->selectPrevious(), 4);
    menu->setSelectedItem(4);
    menu->removeItem(0);
    // The items are now a separator, "Save", "More" and "Quit". The search starts anew from the
    // top, and "More" at 2 is the first that can be chosen.
    EXPECT_EQ(menu->selectNext(), 2); // the selected item 4 no longer exists
}

TEST_F(MenuTest, ItemsMoveWithTheirMenus)
{
    const std::unique_ptr<ZenPopupMenu> menu(makeMenu());
    ZenPopupMenu* const more = menu->getItem(3)->menu();
    // The argument lies in the very list that grows. The new item gets a copy of the submenu,
    // while the old one moves on to 4 and keeps its own.
    menu->addItem(*menu->getItem(3), 0); // copies one of the menu's own items
    EXPECT_EQ(menu->getItem(4)->menu(), more);
    EXPECT_NE(menu->getItem(0)->menu(), more);
    EXPECT_STREQ(menu->getItem(0)->menu()->getItem(1)->label(), "Two");
    // Position 100 is beyond the end. The item then goes before the last one, unlike with -1,
    // which makeMenu() uses to append.
    menu->addItem(ZenMenuItem("Late"), 100);
    EXPECT_EQ(menu->getPosition("Late"), 5);
    EXPECT_EQ(menu->getPosition("Quit"), 6);
    EXPECT_EQ(menu->getPosition(nullptr), -1);
    unsigned short count;
    EXPECT_EQ(menu->getLabels(count)[2], nullptr); // a separator
    // The labels may belong to the items that are being replaced, so they have to be copied before
    // those go.
    menu->setLabels(2, menu->getLabels(count));
    EXPECT_STREQ(menu->getItem(1)->label(), "Open");
}

TEST_F(MenuTest, AMenuInAWindowKeepsItsLooksInAFile)
{
    ZenPopupMenu* menu = makeMenu();
    menu->getItem(0)->checked = 1;
    menu->getItem(0)->callbackName = ZenGetKey("open it", 1);
    menu->computeBBox();
    stage->append(menu, 0);
    // As an actor on a stage the menu is drawn by that stage and has no window of its own.
    EXPECT_FALSE(menu->window());
    const std::vector<test::Rgb> before = picture();
    ASSERT_TRUE(saveAndRead(menu));
    EXPECT_EQ(picture(), before);
    EXPECT_STREQ(menu->getItem(0)->callbackName->name, "open it");
    ASSERT_TRUE(menu->getItem(3)->menu());
    // With 0 the menu leaves the stage but is not deleted. ZenInitPopupMenu() then makes it ready
    // to open in a window again, and the test has to delete it.
    stage->remove(menu, 0);
    ZenInitPopupMenu(menu);
    menu->show({0, 0}, 0);
    EXPECT_TRUE(menu->isShown());
    delete menu;
}

TEST_F(MenuTest, AFileCannotMakeAnotherActorTheMenuOfAnItem)
{
    ZenMenuItem item;
    item.setActor(new TestActor(director.get(), {0, 0, 20, 20}, "red"));
    auto* const menu = new ZenPopupMenu(director.get(), 0, static_cast<ZenMenuItem*>(nullptr), 2, nullptr);
    menu->addItem(item, -1);
    stage->append(menu, 0);
    std::stringstream file;
    stage->save(file);
    // Empties the stage, so that the count after reading covers only what came from the file.
    stage->empty(1);

    std::string text = file.str();
    const auto replace = [&text](const std::string& from, const char* to) {
        // If the format changes and the text is not found, find() gives npos and replace() throws,
        // so the test cannot pass unnoticed.
        text.replace(text.find(from), from.size(), to);
    };
    replace("itemProperties\t00000", "itemProperties\t00001");
    // Turns the item with an actor into one with a label, and the actor that follows in the file
    // into its submenu. It is no menu, so reading has to go on without it.
    replace("actorItem", "labelItem \"More\"\nitemSubMenu");
    std::istringstream strange(text);
    ASSERT_TRUE(stage->read(strange, -1));
    unsigned int count = 0;
    const std::unique_ptr<ZenActor*[]> actors(stage->objects(count));
    ASSERT_EQ(count, 1u);
    const ZenMenuItem* const read = static_cast<ZenPopupMenu*>(actors[0])->getItem(0);
    ASSERT_TRUE(read);
    EXPECT_STREQ(read->label(), "More");
    EXPECT_FALSE(read->menu());

    // Builds on the changes above. An unknown key, unlike an actor of the wrong class, makes the
    // reading fail, and the message names the key found and the one expected.
    replace("itemSubMenu", "itemMenu");
    std::istringstream damaged(text);
    EXPECT_FALSE(stage->read(damaged, -1));
    EXPECT_TRUE(messages().starts_with("ZenPopupMenu : ZenStream bad key (itemMenu itemSubMenu)\n"));
}

TEST_F(MenuTest, AButtonOpensItsMenuUnderThePointer)
{
    ZenReliefLabel* const button =
        add(new ZenReliefLabel(director.get(), {20, 20, 80, 30}, "Menu", nullptr, ZenCentre, 2, 0, nullptr));
    ZenPopupMenu* const menu = makeMenu();
    auto* const role = new ZenButtonMenuRole(menu);
    role->inverts = 1;
    button->setRole(role);
    press(40, 30);
    EXPECT_TRUE(menu->isShown());
    EXPECT_TRUE(button->isInverted());
    for (const int item : {0, 4}) {
        pointAt(menu, item);
        // Presses and releases button 5 while the first button is still down. That release must
        // not pass for the choice.
        pointer.click(5); // the wheel
        dispatch();
        EXPECT_TRUE(menu->isShown() && button->isInverted());
    }
    release();
    EXPECT_EQ(chosen, "Quit;");
    EXPECT_FALSE(button->isInverted());
    EXPECT_EQ(calls, 1);

    director->setDoubleClickPeriod(5000);
    // With a period of 5000 the second and third press count as parts of a multiple click, which
    // must make no difference.
    for (int i = 0; i < 3; ++i) { // quick presses open the menu, too
        press(40, 30);
        EXPECT_TRUE(menu->isShown()) << i;
        release();
        EXPECT_FALSE(menu->isShown()) << i;
    }
}

TEST_F(MenuTest, AGadgetThatOpensAMenuIsNotLitOnceTheMenuHasClosed)
{
    const Zen2dRect place(20, 20, 120, 30);
    const std::function<ZenActor*()> gadgets[] = {
        [&] { return new ZenReliefLabel(director.get(), place, "Button", nullptr, ZenCentre, 2, 0, nullptr); },
        [&] { return new ZenToggle(director.get(), place, "Toggle", nullptr, ZenCentre, 2, 0, nullptr); },
        [&] {
            return new ZenIconStates(director.get(), place, "Icon", nullptr, nullptr, nullptr, nullptr, ZenCentre, 2, 0,
                                     nullptr);
        },
        [&] { return new ZenScrollBar(director.get(), place, ZenHorizontal, 2, nullptr); },
        [&] { return new ZenSlider(director.get(), place, ZenHorizontal, 2, nullptr); },
    };
    const std::unique_ptr<ZenPopupMenu> menu(makeMenu());
    // The menu closes itself as soon as it is drawn: the handler releases the button, goes outside
    // and clicks there.
    menu->window()->onExpose( // the click comes once the menu is on the screen
        [](ZenView*, const Zen2dRegion*, void* data) {
            auto& mouse = *static_cast<test::Pointer*>(data);
            mouse.release();
            mouse.move(5, 5);
            mouse.click();
        },
        &pointer);
    ZenCursor* const hand = director->cursor("hand1");
    stage->setCursor(hand);
    // get() returns only after the menu has closed, while show() returns at once and the gadget
    // finishes its click with the menu open. Both ways have to end alike.
    for (const bool waits : {false, true}) {
        onCall = [&](ZenActor*) {
            // Some gadgets call more than once for a click, and the menu must not be opened again
            // while it is shown.
            if (!menu->isShown())
                waits ? static_cast<void>(menu->get({400, 300})) : menu->show({400, 300}, 1);
        };
        for (const auto& make : gadgets) {
            ZenActor* const gadget = add(make());
            SCOPED_TRACE(gadget->className());
            calls = 0;
            // 8 pixels from the left edge and at half the height, a place where all five gadgets
            // react to a click.
            click(28, 35);
            EXPECT_GT(calls, 0);
            EXPECT_TRUE(waitUntil([&] { return !menu->isShown(); }));
            EXPECT_EQ(stage->cursor(), hand);
            const std::vector<test::Rgb> seen = picture();
            // Moves over the empty stage and out again. A gadget that was still lit would be
            // redrawn now, and the picture would differ from the one before.
            move(250, 150);
            pointer.move(5, 5);
            dispatch();
            EXPECT_TRUE(picture() == seen);
            stage->empty(1);
        }
    }
}

TEST_F(MenuTest, AMenuThatAKeyHasOpenedClosesWhereverTheUserClicks)
{
    ZenReliefLabel* const button =
        add(new ZenReliefLabel(director.get(), {20, 20, 80, 30}, "Menu", nullptr, ZenCentre, 2, 0, nullptr));
    ZenPopupMenu* const menu = makeMenu();
    button->setRole(new ZenButtonMenuRole(menu));
    stage->setFocus(button);
    const struct {
        const char* what;
        std::function<void()> act;
    } cases[] = {{"in the window", [&] { click(280, 190); }},
                 {"in another program",
                  [&] {
                      pointer.move(5, 5);
                      pointer.click();
                      dispatch();
                  }},
                 {"its window is hidden", [&] {
                      // This case has to stay the last one, since the others need the stage on the
                      // screen.
                      stage->hide();
                      EXPECT_TRUE(waitUntil([&] { return !menu->isShown(); }));
                  }}};
    for (const auto& c : cases) {
        // The pointer has to be on the button again before each round, as the clicks have taken it
        // elsewhere.
        drag(30, 30);
        type(" ");
        EXPECT_TRUE(menu->isShown()) << c.what;
        c.act();
        EXPECT_FALSE(menu->isShown()) << c.what;
    }
    EXPECT_EQ(chosen, "");
}
