#include "gadgets/controls.h"
#include "menus/pop_stage.h"

#include <zen/menu_bar.h>
#include <zen/table.h>

namespace {

struct Choice : ZenMenuItemCallback {
    explicit Choice(std::string& chosen) : chosen(chosen) {}
    unsigned long activate(ZenPopupMenu*, ZenMenuItem* item) override
    {
        chosen += std::string(item->label()) + ';';
        return 1;
    }
    std::string& chosen;
};

class MenuTest : public ControlTest {
protected:
    // "Open", a separator, "Save" that cannot be chosen, "More" with "One" and "Two", "Quit".
    ZenPopupMenu* makeMenu()
    {
        auto* const more = new ZenPopupMenu(director.get(), 0, static_cast<ZenMenuItem*>(nullptr), 2, nullptr);
        auto* const menu = new ZenPopupMenu(director.get(), 0, static_cast<ZenMenuItem*>(nullptr), 2, nullptr);
        const auto add = [this](ZenPopupMenu* to, const char* label) {
            ZenMenuItem item(label);
            item.callback = new Choice(chosen);
            to->addItem(item, -1);
        };
        add(more, "One");
        add(more, "Two");
        add(menu, "Open");
        menu->addItem(ZenMenuItem(), -1);
        add(menu, "Save");
        menu->getItem(2)->sensitive = 0;
        add(menu, "More");
        menu->getItem(3)->setMenu(more, 0);
        add(menu, "Quit");
        menu->computeBBox();
        return menu;
    }

    Zen2dPoint placeOf(ZenPopupMenu* menu, unsigned short item) // on the screen
    {
        const Zen2dRect box = menu->itemBBox(item, nullptr), window = menu->window()->bbox();
        return {window.x + box.x + 10, window.y + box.y + 4};
    }
    void pointAt(ZenPopupMenu* menu, unsigned short item)
    {
        const Zen2dPoint place = placeOf(menu, item);
        pointer.move(place.x, place.y);
        dispatch();
    }

    void open(ZenPopupMenu* menu) // as a press does
    {
        press(290, 190);
        menu->show({400, 300}, 1);
    }

    std::string chosen;
};

} // namespace

TEST_F(MenuTest, ItemsAreChosenWithThePointer)
{
    const std::unique_ptr<ZenPopupMenu> menu(makeMenu());
    const struct {
        const char* what;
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
    EXPECT_EQ(chosen, "Two;More;"); // the item that opened the menu is done as well
    EXPECT_FALSE(more->isShown());

    chosen.clear();
    open(menu.get());
    pointAt(menu.get(), 3);
    pointer.move(10, 10);
    dispatch();
    release();
    EXPECT_EQ(chosen, "");
    EXPECT_EQ(menu->selectedItem(), -1);
    EXPECT_FALSE(menu->isShown() || more->isShown());
}

TEST_F(MenuTest, GetWaitsForTheChoice)
{
    ZenPopupMenu* const menu = makeMenu();
    const auto choose = [&] { // the rest of the gesture is on its way when the menu comes
        press(290, 190);
        pointer.move(412, 312);
        pointer.move(414, 312);
        pointer.release();
        return menu->get({400, 300});
    };
    EXPECT_EQ(choose(), 0);
    EXPECT_EQ(chosen, "Open;");

    struct Delete : ZenMenuItemCallback {
        unsigned long activate(ZenPopupMenu* menu, ZenMenuItem*) override
        {
            delete menu;
            return 1;
        }
    };
    menu->getItem(0)->callback = new Delete;
    EXPECT_EQ(choose(), -1);
}

TEST_F(MenuTest, KeysStepOverWhatCannotBeChosen)
{
    const std::unique_ptr<ZenPopupMenu> menu(makeMenu());
    EXPECT_EQ(menu->selectNext(), 0);
    EXPECT_EQ(menu->selectNext(), 3);
    EXPECT_EQ(menu->selectNext(), 4);
    EXPECT_EQ(menu->selectNext(), 0);
    EXPECT_EQ(menu->selectPrevious(), 4);
    menu->setSelectedItem(4);
    menu->removeItem(0);
    EXPECT_EQ(menu->selectNext(), 2); // 4 is past the end now
}

TEST_F(MenuTest, ItemsMoveWithTheirMenus)
{
    const std::unique_ptr<ZenPopupMenu> menu(makeMenu());
    ZenPopupMenu* const more = menu->getItem(3)->menu();
    menu->addItem(*menu->getItem(3), 0); // a copy of one of its own
    EXPECT_EQ(menu->getItem(4)->menu(), more);
    EXPECT_NE(menu->getItem(0)->menu(), more);
    EXPECT_STREQ(menu->getItem(0)->menu()->getItem(1)->label(), "Two");
    menu->addItem(ZenMenuItem("Late"), 100);
    EXPECT_EQ(menu->getPosition("Late"), 5);
    EXPECT_EQ(menu->getPosition("Quit"), 6);
    unsigned short count;
    EXPECT_EQ(menu->getLabels(count)[2], nullptr); // a separator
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
    EXPECT_FALSE(menu->window());
    const std::vector<test::Rgb> before = picture();
    ASSERT_TRUE(saveAndRead(menu));
    EXPECT_EQ(picture(), before);
    EXPECT_STREQ(menu->getItem(0)->callbackName->name, "open it");
    ASSERT_TRUE(menu->getItem(3)->menu());
    stage->remove(menu, 0);
    ZenInitPopupMenu(menu);
    menu->show({0, 0}, 0);
    EXPECT_TRUE(menu->isShown());
    delete menu;
}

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
            chosen += static_cast<ZenPopupMenu*>(actor)->isShown() ? "too early" : "named;";
            return 1;
        }
        std::string& chosen;
    };
    stage->registerCallback("quit", new Named(chosen));
    file->getItem(4)->callback = nullptr;
    file->getItem(4)->callbackName = ZenGetKey("quit", 1);

    press(15, 15);
    EXPECT_TRUE(file->isShown());
    pointAt(file, 4);
    release();
    EXPECT_EQ(chosen, "named;");
    EXPECT_EQ(bar->selectedItem(), -1);

    click(15, 15); // stays open
    EXPECT_TRUE(file->isShown());
    type(XK_Right);
    EXPECT_FALSE(file->isShown());
    EXPECT_TRUE(bar->subMenu(1)->isShown());
    type(XK_Down);
    type(XK_Return);
    EXPECT_EQ(chosen, "named;Open;");
    EXPECT_EQ(bar->selectedItem(), -1);

    click(15, 15);
    click(15, 15);
    EXPECT_FALSE(file->isShown());

    // The input comes back when the bar or its menu goes while it is open.
    ZenReliefLabel* const button =
        add(new ZenReliefLabel(director.get(), {200, 100, 80, 30}, "Button", nullptr, ZenCentre, 2, 0, nullptr));
    click(15, 15);
    click(240, 110);
    EXPECT_EQ(calls, 1); // a press outside is for whoever is there
    click(15, 15);
    bar->setSubMenu(0, nullptr);
    click(240, 110);
    EXPECT_EQ(calls, 2);
    press(60, 15);
    stage->remove(bar, 1);
    release();
    click(240, 110);
    EXPECT_EQ(calls, 3);
    EXPECT_TRUE(button->isVisible());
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
    pointAt(menu, 4);
    release();
    EXPECT_EQ(chosen, "Quit;");
    EXPECT_FALSE(button->isInverted());
    EXPECT_EQ(calls, 1);
}
