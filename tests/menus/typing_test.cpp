/*
 * Sends clicks and keys to text fields, a button, a list and menus, and finds out from the texts,
 * the selection and the X focus who got the keys. The fixture lays out a window with a menu bar
 * and two fields, and a frame whose interior is a stage of its own with a third field and a
 * button. Input reaches the program only in dispatch: the helpers call it after each step, while
 * the tests of a quick user first queue several clicks or words. Activations are counted in calls,
 * and onCall can answer them.
 */
#include "menus/menus.h"

#include <zen/accelerator.h>
#include <zen/combo_box.h>
#include <zen/frame.h>
#include <zen/producer.h>
#include <zen/string_list.h>
#include <zen/text_field.h>

#include <X11/Xlib.h>

// Where keys go: to what the user has clicked last, wherever the pointer is, until the program or the keys themselves
// lead elsewhere.

namespace {

class TypingTest : public MenuTest {
protected:
    TypingTest()
    {
        static const char* const labels[] = {"File", "Help"};
        bar = new ZenMenuBar(director.get(), Zen2dRect(0, 0, 300, 26), 2, labels, 2, nullptr);
        stage->append(bar, 0);
        bar->setSubMenu(0, makeMenu());
        field = add(new ZenTextField(director.get(), {10, 40, 130, 24}, "", 2, nullptr));
        search = add(new ZenTextField(director.get(), {150, 40, 130, 24}, "", 2, nullptr));
        frame = add(new ZenFrame(director.get(), {10, 80, 130, 100}, 1, nullptr));
        inner = add(new ZenTextField(director.get(), {0, 0, 100, 24}, "", 2, nullptr));
        button = add(new ZenReliefLabel(director.get(), {0, 30, 100, 24}, "Delete", nullptr, ZenCentre, 2, 0, nullptr));
        // Moves the two actors from the main stage, where add has put them, into the frame. The 0
        // in remove keeps the actor alive. From then on its coordinates count from the frame's
        // interior.
        for (ZenActor* const actor : {static_cast<ZenActor*>(inner), static_cast<ZenActor*>(button)}) {
            stage->remove(actor, 0);
            frame->getInteriorStage()->append(actor, 0);
        }
        dispatch();
    }

    // Goes by the window of the actor's own stage, so it works inside the frame too. The point 20
    // to the right and 10 down lies within each actor of the fixture.
    void pointAt(ZenActor* actor)
    {
        const Zen2dRect box = actor->bbox2d(nullptr);
        pointer.move(actor->getStage()->drawable(), box.x + 20, box.y + 10);
        dispatch();
    }
    // This and pointAt hide the inherited functions of the same names, so a test that clicks at
    // coordinates or points at a menu item has to write GestureTest::click or MenuTest::pointAt.
    void click(ZenActor* actor)
    {
        pointAt(actor);
        pointer.press();
        dispatch();
        release();
    }
    // Moves a little between press and release, as a hand does, so that a click on a menu or arrow
    // is not taken for a drag.
    void clickTrembling(int x, int y)
    {
        press(x, y);
        drag(x + 2, y + 1);
        release();
    }

    ZenMenuBar* bar;
    ZenTextField *field, *search, *inner;
    ZenFrame* frame;
    ZenReliefLabel* button;
};

} // namespace

TEST_F(TypingTest, GoesOnWhereTheFirstKeyWasOfUse)
{
    click(field);
    click(button);
    pointAt(field);
    // The button has no use for the x, which therefore goes to the field under the pointer. The
    // blank could press the button, but must follow the x.
    type("x y");
    EXPECT_STREQ(field->getText(), "x y");
    EXPECT_EQ(calls, 1) << "the blank has pressed the button again";

    click(inner);
    pointAt(field);
    // A modifier on its own is no typing and must not lead the keys from the clicked field to the
    // one under the pointer.
    hold(XK_Shift_L);
    letGo(XK_Shift_L);
    type("z");
    EXPECT_STREQ(inner->getText(), "z");

    click(button);
    pointAt(field);
    // A key that the button cannot use does not end its claim: the blank afterwards presses it.
    // That is the third call, after two clicks.
    type(XK_F5); // of no use to the button
    pointAt(button);
    type(" ");
    EXPECT_EQ(calls, 3);
    EXPECT_STREQ(field->getText(), "x y");
}

TEST_F(TypingTest, LeavesAListOnlyForAKeyThatIsOfUseElsewhere)
{
    // Stands for a mode that uses Page Down and lets other keys go by; the result of input2d tells
    // whether the event was used.
    struct Mode : ZenProducer {
        using ZenProducer::ZenProducer;
        unsigned long input2d(const ZenEvent& event) override { return event.code == ZenKeyPageDown; }
    };
    static const char* const names[] = {"Anna", "Ben", "Clara", "Dora"};
    auto* const list =
        add(new ZenStringList(director.get(), {150, 80, 130, 100}, 4, names, nullptr, ZenRight, 2, 4, nullptr));
    list->exclusive(1);
    ZenStage* const page = frame->getInteriorStage();
    const struct {
        const char* what;
        std::function<void()> prepare;
        // The click selects Anna, item 0, and the first Down Ben, item 1. If nobody else uses Page
        // Down, the list keeps the keys and the second Down reaches Clara, item 2. Otherwise the
        // keys have left the list and it stays at 1.
        long selected;
    } cases[] = {{"nobody", [] {}, 2},
                 {"the program, which then leads the keys elsewhere",
                  [&] {
                      page->onInput(
                          [](ZenView* view, const ZenEvent& event, void* field) {
                              if (event.code == ZenKeyPageDown)
                                  static_cast<ZenStage*>(view)->setFocus(static_cast<ZenTextField*>(field));
                          },
                          inner);
                  },
                  1},
                 {"an actor", [&] { page->setFocus(inner); }, 1},
                 {"an editing mode", [&] { page->setProducer(new Mode(page, nullptr)); }, 1},
                 {"a shortcut",
                  [&] {
                      page->setProducer(nullptr);
                      page->add(new ZenAccelerator(ZenKeyDown, ZenKeyPageDown, 0));
                  },
                  1}};
    // The cases share one page and run in this order. What one sets up stays for the next unless
    // that takes it back, as the last does with the producer.
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        c.prepare();
        GestureTest::click(170, 90);
        // A bare place of the page, below its field and its button, so that the page itself is
        // asked for a use of the key.
        pointer.move(page->drawable(), 50, 80);
        type(XK_Down);
        type(XK_Next);
        type(XK_Down);
        EXPECT_EQ(list->getFirstSelectedItem(), c.selected);
        // A click on the selected item of an exclusive list would deselect it, so each round
        // starts with none.
        list->setSelectedItem(static_cast<unsigned short>(c.selected), 0);
    }
}

TEST_F(TypingTest, FollowsTheFocusThatTheProgramSets)
{
    const struct {
        const char* what;
        std::function<void()> act;
    } cases[] = {{"an item of a menu",
                  [&] {
                      press(15, 13);
                      MenuTest::pointAt(bar->subMenu(0), 0);
                      release();
                  }},
                 {"a button in the same frame", [&] { click(button); }},
                 {"the program itself", [&] { stage->setFocus(search); }}};
    // Lets a menu item do what onCall says. It keeps a reference, so onCall may be set after the
    // callback is made.
    struct Find : ZenMenuItemCallback {
        explicit Find(const std::function<void(ZenActor*)>& action) : action(action) {}
        unsigned long activate(ZenPopupMenu* menu, ZenMenuItem*) override
        {
            action(menu);
            return 1;
        }
        const std::function<void(ZenActor*)>& action;
    };
    bar->subMenu(0)->getItem(0)->callback = new Find(onCall);
    // The menu item and the button both end here, so each of the three ways gives the focus to
    // search.
    onCall = [&](ZenActor*) { stage->setFocus(search); };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        click(inner);
        type("a");
        c.act();
        // The pointer goes back to the field clicked before. Neither the place of the pointer nor
        // that click may outweigh the focus set since.
        pointAt(inner);
        type("b");
        EXPECT_STREQ(inner->getText(), "a");
        EXPECT_STREQ(search->getText(), "b");
        inner->setText("");
        search->setText("");
    }
}

TEST_F(TypingTest, IsAsBeforeAfterALookIntoAMenuOrAList)
{
    static const char* const sizes[] = {"Small", "Large"};
    auto* const combo =
        add(new ZenComboBox(director.get(), {150, 80, 130, 24}, "Small", 2, sizes, nullptr, ZenRight, 4, 2, nullptr));
    const struct {
        const char* what;
        ZenTextField* field;
        Zen2dPoint opens;
    } cases[] = {{"a menu", field, {15, 13}}, {"a menu, in a frame", inner, {15, 13}}, {"a list", combo, {272, 92}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        c.field->setText("Dear Sir");
        c.field->setSelection(0, 0);
        click(c.field);
        type(XK_End);
        // The first click opens the menu or list and the second closes it; nothing may hold the
        // pointer afterwards. The s at the end of the text shows that both the focus and the
        // cursor are where they were.
        clickTrembling(c.opens.x, c.opens.y);
        clickTrembling(c.opens.x, c.opens.y);
        EXPECT_FALSE(director->grabView());
        type("s");
        EXPECT_STREQ(c.field->getText(), "Dear Sirs");
    }

    for (const bool isDeleted : {false, true}) {
        SCOPED_TRACE("a popup menu, and a click beside it");
        field->setText("Dear Sir");
        click(field);
        type(XK_End);
        std::unique_ptr<ZenPopupMenu> menu(makeMenu());
        menu->show({400, 300}, 1);
        // This place is inside the field. The press closes the menu and must do nothing else, or
        // the cursor would move from the end of the text.
        press(60, 52);
        EXPECT_FALSE(menu->isShown());
        // In the second round the menu is gone while the button is still down, so the drag and the
        // release must not be led to it.
        if (isDeleted)
            menu.reset();
        drag(62, 53);
        release();
        type("s");
        EXPECT_STREQ(field->getText(), "Dear Sirs");
    }
}

TEST_F(TypingTest, StaysInTheWindowAfterAClickInAPaletteThatClosesAMenu)
{
    Display* const display = director->display();
    ZenStage palette(director.get(), {500, 500, 100, 100}, "Tools", ZenOverrideRedirect, 1);
    ZenStage drawing(director.get(), {700, 500, 100, 100}, "Drawing", 0, 1);
    ZenStage list(director.get(), {850, 500, 100, 100}, "List", 0, 1);
    // No window manager can be counted on to give the keyboard to the main window, so the test
    // does it.
    XSetInputFocus(display, stage->drawable(), RevertToPointerRoot, CurrentTime); // as a window manager does
    for (ZenStage* const clicked : {&palette, &drawing}) {
        auto* const tool =
            add(new ZenReliefLabel(director.get(), {0, 0, 100, 100}, "Pen", nullptr, ZenCentre, 2, 0, nullptr));
        stage->remove(tool, 0);
        clicked->append(tool, 0);
        GestureTest::click(15, 13);
        pointer.move(clicked->drawable(), 50, 50);
        pointer.click();
        dispatch();
        // One click closes the menu and also reaches the tool in the other window. The count is
        // set back for the next round.
        EXPECT_EQ(std::exchange(calls, 0), 1);
        Window keyboard;
        int revert;
        XGetInputFocus(display, &keyboard, &revert);
        // A window with ZenOverrideRedirect leaves the keyboard with the main window; an ordinary
        // one takes it when clicked.
        EXPECT_EQ(keyboard, (clicked == &palette ? stage : clicked)->drawable());
    }

    // The palette vanishes at the press, so the release has no window to go to. The program must
    // not go on waiting for it: the next click on the button has to count.
    palette.onInput(
        [](ZenView* view, const ZenEvent& event, void*) { event.type == ZenButtonDown ? view->hide() : void(); },
        nullptr);
    GestureTest::click(15, 13);
    // Without a window these are coordinates of the screen, the middle of the palette.
    pointer.move(550, 550);
    pointer.press();
    dispatch();
    release(); // nobody gets it
    calls = 0;
    click(button);
    EXPECT_EQ(calls, 1);
}

TEST_F(TypingTest, GoesToTheWindowThatAQuickUserHasClickedLast)
{
    Display* const display = director->display();
    ZenStage drawing(director.get(), {700, 500, 100, 100}, "Drawing", 0, 1);
    ZenStage list(director.get(), {850, 500, 100, 100}, "List", 0, 1);
    XSetInputFocus(display, stage->drawable(), RevertToPointerRoot, CurrentTime); // as a window manager does
    GestureTest::click(15, 13);
    for (ZenStage* const clicked : {stage, &drawing}) { // the first click closes the menu
        pointer.move(clicked->drawable(), 90, 90);
        // No dispatch here: both clicks and the turn of the wheel are waiting when the program
        // first looks, and the last real click has to win.
        pointer.click();
    }
    pointer.move(list.drawable(), 90, 90);
    pointer.click(5); // the wheel leaves the keyboard where it is
    dispatch();
    Window keyboard;
    int revert;
    XGetInputFocus(display, &keyboard, &revert);
    EXPECT_EQ(keyboard, drawing.drawable());
}

TEST_F(TypingTest, GoesWhereAQuickUserHasClickedBeforeIt)
{
    ZenStage letter(director.get(), {500, 500, 200, 100}, "Letter", 0, 1);
    ZenStage list(director.get(), {750, 500, 200, 100}, "List", 0, 1);
    // A stage within the letter's window. It is declared after the letter and so is destroyed
    // before it.
    ZenStage inside(&letter, {20, 40, 150, 50}, 1);
    std::vector<ZenTextField*> fields;
    for (ZenStage* const window : {&letter, &list, &inside}) {
        fields.push_back(add(new ZenTextField(director.get(), {10, 10, 130, 24}, "", 2, nullptr)));
        stage->remove(fields.back(), 0);
        window->append(fields.back(), 0);
    }
    XSetInputFocus(director->display(), stage->drawable(), RevertToPointerRoot,
                   CurrentTime); // as a window manager does
    GestureTest::click(15, 13);
    const char* const words[] = {"one", "two", "three"};
    for (int i = 0; i < 3; ++i) { // the first click closes the menu
        pointer.move(fields[i]->getStage()->drawable(), 30, 20);
        pointer.click();
        // The words are sent before the program has handled the clicks, so the X focus is still at
        // the main window. Each word has to find the field by the click that came before it in the
        // queue.
        keyboard.type(words[i]);
    }
    dispatch();
    for (int i = 0; i < 3; ++i)
        EXPECT_STREQ(fields[i]->getText(), words[i]);
}

TEST_F(TypingTest, ByAProgramReachesItsWindowEvenIfThatIsHidden)
{
    ZenStage hidden(director.get(), {500, 500, 200, 100}, "Hidden", 0, 0);
    auto* const its = new ZenTextField(director.get(), {10, 10, 130, 24}, "", 2, nullptr);
    hidden.append(its, 0);
    hidden.setFocus(its);
    click(field);
    // All zero at first, so no modifier is set. The key code is looked up because it depends on
    // the keyboard's layout.
    XEvent key{};
    key.xkey.type = KeyPress;
    key.xkey.display = director->display();
    key.xkey.window = hidden.drawable();
    key.xkey.keycode = XKeysymToKeycode(director->display(), XK_a);
    // Sends the key straight to the hidden window, past the pointer and the X focus. The field
    // clicked before must not draw it away.
    XSendEvent(director->display(), hidden.drawable(), False, KeyPressMask, &key);
    dispatch();
    EXPECT_STREQ(its->getText(), "a");
    EXPECT_STREQ(field->getText(), "");
}

TEST_F(TypingTest, EndsAKeyWhereItWasPressed)
{
    click(field);
    hold(XK_Return);
    // The focus changes between press and release. The release still belongs to the first field,
    // which reports its text; search must not report.
    stage->setFocus(search); // as a program does that answers the press
    letGo(XK_Return);
    EXPECT_EQ(calls, 1) << "of the field whose text was entered";

    onCall = [&](ZenActor* actor) { EXPECT_EQ(actor, button); };
    click(field);
    click(button);
    hold(XK_space);
    pointAt(field);
    // The blank is still down on the button when the next key comes. The a goes to the field under
    // the pointer, while the release of the blank has to complete the button's press.
    type("a"); // not waiting for the release
    letGo(XK_space);
    EXPECT_EQ(calls, 3) << "of the button, by a click and by the key";
    EXPECT_STREQ(field->getText(), "a");
}
