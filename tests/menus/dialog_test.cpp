/*
 * The tests open dialogs on an X display and play the user with simulated pointer and keyboard
 * input. Since get(), wait() and ask() come back when the dialog has ended, a test first leaves
 * the user's action with user() or userOfModal(), then calls one of them. The exposure callback
 * runs the action inside the dialog's event loop, and the test checks the answer that comes back.
 * The fixture has one slot for the pending action and empties it before the action runs, so an
 * action can open a second dialog with a user of its own. Some tests show a dialog without waiting
 * in it, and the two at the end check folder names and patterns from tables.
 */
#include "gadgets/controls.h"
#include "menus/file_names.h"
#include "menus/taking_stage.h"

#include <zen/combo_box.h>
#include <zen/dialog.h>
#include <zen/file_selector.h>
#include <zen/menu_bar.h>
#include <zen/messages.h>
#include <zen/string_list.h>
#include <zen/table.h>
#include <zen/text_field.h>

#include <support/folder.h>

#include <filesystem>

#include <X11/Xlib.h>
#include <X11/Xutil.h>

namespace {

class DialogTest : public ControlTest {
protected:
    // Says what the user does once the dialog is on the screen. The dialog's event loop runs inside the call that
    // opened the dialog.
    template<class Dialog>
    Dialog* user(Dialog* dialog, std::function<void(Dialog*)> acts)
    {
        // The slot is emptied before the action runs. Later exposures of the same dialog then find
        // nothing to do, and the action can fill the slot again for a dialog that it opens.
        m_user = [this, dialog, acts] {
            m_user = nullptr;
            acts(dialog);
        };
        dialog->onExpose(
            [](ZenView*, const Zen2dRegion*, void* test) {
                // A copy is called, not the member itself: the action sets m_user to null as its
                // first step, which would destroy the closure while it is still running.
                if (const auto user = static_cast<DialogTest*>(test)->m_user)
                    user();
            },
            this);
        return dialog;
    }

    // The same for a new dialog that holds the pointer: it does so after its first exposure.
    template<class Dialog>
    void userOfModal(Dialog* dialog, std::function<void(Dialog*)> acts)
    {
        // Two steps are chained through the one slot. The first exposure merely stores the real
        // action, and erase(1) brings about the next exposure, which runs it.
        user<Dialog>(dialog, [this, acts](Dialog* shown) {
            m_user = [this, acts, shown] {
                m_user = nullptr;
                acts(shown);
            };
            shown->erase(1);
        });
    }

    // Clicks 12 pixels from the left edge of the named gadget. A negative y means half its height,
    // so a button 30 high is hit 15 below its top; another y counts from the top and can pick a
    // row of a list. A missing name ends this helper alone, and the test goes on without the
    // click.
    void clickOn(ZenStage* dialog, const char* name, int y = -1)
    {
        ZenActor* const actor = dialog->object(name);
        ASSERT_TRUE(actor) << name;
        const Zen2dRect box = actor->bbox2d(nullptr);
        pointer.move(dialog->drawable(), box.x + 12, box.y + (y < 0 ? static_cast<int>(box.h) / 2 : y));
        pointer.click();
    }

private:
    // Shared by the dialogs of a test, so at most one action is pending. A dialog nested in
    // another must be given its user after the outer action has begun, or it would replace that
    // action.
    std::function<void()> m_user;
};

// Goes on by itself after the answer.
template<class Dialog>
struct OwnDialog : Dialog {
    using Dialog::Dialog;
    // Leaves out the apply() of the base class, so a test can see whether the result is right when
    // the dialog is merely hidden.
    void apply() override { this->hide(); }
};

constexpr const char* kChoices[] = {"One"};

// Turns null into a text, since a std::string must not be built from a null pointer. A null answer
// then shows up as "none" in a failed comparison instead of a crash.
std::string orNone(const char* text)
{
    return text ? text : "none";
}

} // namespace

// The dialogs look up their gadgets by these names and reach their callbacks by name too. A layout
// edited by hand must therefore keep the names, classes, roles and callbacks in this table.
TEST_F(DialogTest, LayoutsHaveWhatTheDialogsNeed)
{
    struct Part {
        // A null role or callback means that the gadget must have none, as for the title of the
        // question.
        const char *name, *className, *role, *callback;
    };
    const struct {
        const char* file;
        std::vector<Part> parts;
    } layouts[] = {{"filesel.zen",
                    {{"dirtext", "ZenTextField", "TextField", "ChangeDir"},
                     {"dirlist", "ZenStringList", "StringList", "SelectDir"},
                     {"filelist", "ZenStringList", "StringList", "apply"},
                     {"filetext", "ZenTextField", "TextField", "InputFile"},
                     {"apply", "ZenReliefLabel", "Button", "apply"},
                     {"cancel", "ZenReliefLabel", "Button", "cancel"},
                     {"reset", "ZenReliefLabel", "Button", "reset"}}},
                   {"question.zen",
                    {{"title", "ZenReliefLabel", nullptr, nullptr},
                     {"apply", "ZenReliefLabel", "Button", "apply"},
                     {"cancel", "ZenReliefLabel", "Button", "cancel"}}},
                   {"askstr.zen",
                    {{"strtext", "ZenTextField", "TextField", "chooseitem"},
                     {"apply", "ZenReliefLabel", "Button", "apply"},
                     {"cancel", "ZenReliefLabel", "Button", "cancel"}}},
                   {"asksel.zen",
                    {{"strlist", "ZenStringList", "StringList", "chooseitem"},
                     {"strtext", "ZenTextField", "TextField", "chooseitem"},
                     {"apply", "ZenReliefLabel", "Button", "apply"},
                     {"cancel", "ZenReliefLabel", "Button", "cancel"}}}};
    for (const auto& layout : layouts) {
        // Empties the stage so that the count below covers the gadgets of one layout and not those
        // of the layout before it.
        stage->empty(1);
        ASSERT_TRUE(stage->read(layout.file, -1)) << layout.file;
        // The count must match exactly, so a gadget added to a layout has to be added to the table
        // as well.
        EXPECT_EQ(stage->cardinal(), layout.parts.size()) << layout.file;
        for (const Part& part : layout.parts) {
            const ZenActor* const actor = stage->object(part.name);
            ASSERT_TRUE(actor) << layout.file << ": " << part.name;
            EXPECT_STREQ(actor->className(), part.className);
            // Two cases become "none" here: an actor without a role, and a role without a class
            // name.
            EXPECT_EQ(actor->getRole() ? orNone(actor->getRole()->className()) : "none", orNone(part.role))
                << part.name;
            EXPECT_EQ(actor->getCallbackName() ? orNone(actor->getCallbackName()->name) : "none", orNone(part.callback))
                << part.name;
        }
    }
}

TEST_F(DialogTest, AMissingLayoutIsNamedAndCancels)
{
    // The path has to change before the dialogs are made, because their constructors read the
    // layouts.
    director->setPath("/nowhere");
    ZenQuestionDialog question(director.get(), "Save?");
    ZenPromptString prompt(director.get(), "Name:", 0, nullptr, nullptr);
    ZenPromptString choice(director.get(), "Name:", 1, kChoices, nullptr);
    ZenFileSelector files(director.get(), "/tmp", nullptr);
    // No user is set for these calls, so they must come back by themselves; a dialog that waited
    // without gadgets would hang the test. Each gives the same result as a cancelled dialog: 0 or
    // null.
    EXPECT_EQ(question.get(1, 0), 0u);
    EXPECT_EQ(prompt.get(1, 0), nullptr);
    EXPECT_EQ(choice.get(1, 0), nullptr);
    EXPECT_EQ(files.get(1, 0), nullptr);
    question.wait(1);
    std::string expected;
    // One message is expected for each dialog, in the order of construction, although get() and
    // wait() were called as well. The prompt without choices asks for askstr.zen, the one with a
    // choice for asksel.zen.
    for (const char* const file : {"question.zen", "askstr.zen", "asksel.zen", "filesel.zen"})
        expected += std::string("## Can't find file '") + file + "' !.\n## Check your ZENHOME (or ZenPATH) variable.\n";
    EXPECT_EQ(messages(), expected);
}

// A missing layout cancels a dialog that has no gadgets, as the test above shows. Here the program
// adds a button after the failed read, first to the dialog itself and then to a window inside it,
// and in both cases the dialog must open and wait.
TEST_F(DialogTest, WithoutItsLayoutADialogMayMakeItsGadgetsItself)
{
    struct Own : ZenDialog {
        explicit Own(ZenDirector* director) : ZenDialog(director, {600, 300, 200, 100}, "Name")
        {
            readLayout("own.zen");
        }
    };
    for (const bool inside : {false, true}) {
        Own dialog(director.get());
        ZenStage* const window = inside ? new ZenStage(&dialog, {50, 20, 120, 60}, 1) : &dialog;
        window->append(new ZenReliefLabel(director.get(), {10, 10, 80, 30}, "OK", nullptr, ZenCentre, 2, 0, nullptr),
                       0);
        // wait() gives no result, so this flag is what tells a dialog that opened from one that
        // was cancelled at once.
        bool opened = false;
        user<Own>(&dialog, [&](Own*) {
            opened = true;
            dialog.apply();
        });
        dialog.wait(1);
        EXPECT_TRUE(opened) << inside;
    }
    messages(); // name the missing file
}

TEST_F(DialogTest, ADialogMayHaveItsGadgetsInAnInnerWindow)
{
    // The using-declaration makes ask() callable from the test.
    struct Own : ZenDialog {
        using ZenDialog::ask;
        using ZenDialog::ZenDialog;
    };
    Own dialog(director.get(), {600, 300, 200, 100}, "Name");
    auto* const inner = new ZenStage(&dialog, {50, 20, 120, 60}, 1);
    auto* const field = add(new ZenTextField(director.get(), Zen2dRect(10, 10, 100, 24), "", 2, nullptr));
    inner->append(field, 0);
    auto* const box =
        new ZenComboBox(director.get(), {0, 0, 48, 18}, "One", 1, kChoices, nullptr, ZenRight, 4, 2, nullptr);
    dialog.append(box, 0);
    // Return in the field ends in onCall, which applies the dialog. Without it the typed text
    // would not end ask().
    onCall = [&](ZenActor*) { dialog.apply(); };
    for (const unsigned long grab : {0, 1}) {
        // Clears the "plum" of the first round, so that the check in the second round depends on
        // what is typed then.
        field->setText("");
        user<Own>(&dialog, [&](Own*) {
            if (grab) { // otherwise, the next press may come before the list holds the pointer
                // The spot is near the right end of the 48 pixel wide box, and the click opens its
                // list. The next click, in the inner window, must then close the list and still
                // give the field the keyboard: both are checked after ask().
                pointer.move(dialog.drawable(), 40, 9);
                pointer.click();
            }
            pointer.move(inner->drawable(), 30, 20);
            pointer.click();
            keyboard.type("plum\n");
        });
        EXPECT_TRUE(dialog.ask(grab, 0));
        EXPECT_STREQ(field->getText(), "plum") << grab;
        EXPECT_FALSE(box->isOpen());
    }
}

// The first press is handled at once, while the release, the second click and the letters wait in
// the queue together. The field must still see a double click, which selects "plum", so that
// "pear" replaces the word instead of being added to it.
TEST_F(DialogTest, ADoubleClickInAnInnerWindowMayComeWhileTheProgramIsBusy)
{
    ZenDialog dialog(director.get(), {600, 300, 200, 100}, "Name");
    auto* const inner = new ZenStage(&dialog, {50, 20, 120, 60}, 1);
    auto* const field = add(new ZenTextField(director.get(), Zen2dRect(10, 10, 100, 24), "plum", 2, nullptr));
    inner->append(field, 0);
    onCall = [&](ZenActor*) { dialog.apply(); };
    // A very long period, so that a slow machine does not turn the double click into two single
    // ones.
    director->setDoubleClickPeriod(30000);
    userOfModal<ZenDialog>(&dialog, [&](ZenDialog*) {
        pointer.move(inner->drawable(), 20, 20);
        pointer.press();
        dispatch();
        pointer.release();
        pointer.click();
        keyboard.type("pear\n"); // replaces the selected word
    });
    dialog.wait(1);
    EXPECT_STREQ(field->getText(), "pear");
}

// Both clicks are queued before the dialog handles the first. get() must return after the answer
// and leave the second click for later, so "yes;" is noted before "Open;". If the button were
// served inside get(), the text would begin with "Open;".
TEST_F(DialogTest, TheProgramKnowsTheAnswerBeforeTheNextClick)
{
    std::string heard;
    add(new ZenReliefLabel(director.get(), {20, 20, 80, 30}, "Open", nullptr, ZenCentre, 2, 0, nullptr));
    onCall = [&](ZenActor*) { heard += "Open;"; };
    ZenQuestionDialog dialog(director.get(), "Save?");
    // Moves the question away from the button on the stage, so that the second click does not land
    // on the dialog.
    dialog.move({600, 300});
    userOfModal<ZenQuestionDialog>(&dialog, [&](ZenQuestionDialog*) {
        clickOn(&dialog, "apply");
        pointer.move(stage->drawable(), 30, 30);
        pointer.click(); // while the program is busy with the answer
    });
    heard += dialog.get(1, 0) ? "yes;" : "no;";
    // A second connection sees what the server has been told. The dialog counts as gone here only
    // if the program has really sent its request to unmap the window, not merely queued it.
    const std::unique_ptr<Display, int (*)(Display*)> other(XOpenDisplay(nullptr), XCloseDisplay);
    EXPECT_TRUE(test::waitUntil([&] { // although the program itself is busy
        XWindowAttributes attributes;
        return XGetWindowAttributes(other.get(), dialog.drawable(), &attributes) && attributes.map_state == IsUnmapped;
    })) << "the question is still on the screen";
    // Only now does the program handle events again, and the click that waited reaches the button.
    dispatch();
    EXPECT_EQ(heard, "yes;Open;");
}

// Both halves of the double click are queued while the list of the combo box is open. The first
// opens the question, and the second must neither press its button nor open a second question.
TEST_F(DialogTest, ADoubleClickDoesNotAnswerTheQuestionThatItOpens)
{
    auto* const list =
        add(new ZenComboBox(director.get(), {10, 10, 100, 24}, "One", 1, kChoices, nullptr, ZenRight, 4, 2, nullptr));
    auto* const opener =
        add(new ZenReliefLabel(director.get(), {150, 100, 80, 30}, "Delete", nullptr, ZenCentre, 2, 0, nullptr));
    bool isAsked = false, isDeleted = false;
    onCall = [&](ZenActor* actor) {
        // An actor other than the opener means that the "Yes" button was pressed, which here
        // stands for the deletion.
        isDeleted |= actor != opener;
        // A second call returns without asking, so a repeated click cannot nest one question in
        // another.
        if (std::exchange(isAsked, true))
            return;
        ZenDialog question(director.get(), {240, 200, 100, 80}, "Sure?");
        auto* const yes =
            add(new ZenReliefLabel(director.get(), {0, 0, 100, 80}, "Yes", nullptr, ZenCentre, 2, 0, nullptr));
        // add() has put the button on the stage; it is taken off there before the question gets
        // it. It fills the whole 100 by 80 dialog, so a click anywhere inside would hit it.
        stage->remove(yes, 0);
        question.append(yes, 0);
        // Ends the question with cancel(), so that isDeleted can become true through a click
        // alone.
        userOfModal<ZenDialog>(&question, [](ZenDialog* shown) { shown->cancel(); });
        question.wait(1);
    };
    click(102, 22);
    ASSERT_TRUE(list->isOpen());
    pointer.move(stage->drawable(), 170, 115);
    pointer.click();
    pointer.click();
    dispatch();
    EXPECT_TRUE(isAsked);
    EXPECT_FALSE(isDeleted);
}

// One dialog object is run twice. A click made during the first answer is still in the queue when
// the second run begins and must not answer it; that run is ended by cancel(), so the count stays
// at 1.
TEST_F(DialogTest, ADoubleClickAnswersOnlyOneOfTwoQuestions)
{
    struct Slow : ZenQuestionDialog {
        using ZenQuestionDialog::ZenQuestionDialog;
        void apply() override
        {
            // The extra click is sent on the first answer alone and before the base class hides
            // the dialog, so it falls on the button that is still on the screen. Without the
            // condition, a second answer would produce a third click.
            if (++answers == 1)
                test::Pointer().click(); // the second half comes while the program does what the answer says
            ZenQuestionDialog::apply();
        }
        int answers = 0;
    } dialog(director.get(), "Delete this file?");
    dialog.move({600, 300});
    userOfModal<ZenQuestionDialog>(&dialog, [&](ZenQuestionDialog*) { clickOn(&dialog, "apply"); });
    dialog.get(1, 0);
    userOfModal<ZenQuestionDialog>(&dialog, [&](ZenQuestionDialog*) { dialog.cancel(); });
    dialog.get(1, 0);
    EXPECT_EQ(dialog.answers, 1);
}

// The click is made while the dialog is still up and holds the pointer, but it is handled after
// the dialog has hidden and before get() returns. By then the stage must have the input back, so
// its button is called once.
TEST_F(DialogTest, AClickBesideADialogThatHidesAndGoesOnReachesItsWindow)
{
    add(new ZenReliefLabel(director.get(), {20, 20, 80, 30}, "Open", nullptr, ZenCentre, 2, 0, nullptr));
    struct Busy : ZenQuestionDialog {
        using ZenQuestionDialog::ZenQuestionDialog;
        void apply() override
        {
            // The order matters: click first, then hide, then dispatch. If the click came after
            // the hiding, it would be an ordinary click on the stage and prove nothing.
            goOn();
            ZenQuestionDialog::apply();
            director()->queryPointer();
            director()->readAndDispatchEvents(); // such as a program that shows its progress
        }
        std::function<void()> goOn;
    } dialog(director.get(), "Copy?");
    dialog.move({600, 300});
    dialog.goOn = [&] {
        pointer.move(stage->drawable(), 30, 30);
        pointer.click();
    };
    userOfModal<ZenQuestionDialog>(&dialog, [&](ZenQuestionDialog*) { clickOn(&dialog, "apply"); });
    EXPECT_TRUE(dialog.get(1, 0));
    EXPECT_EQ(calls, 1);
}

// The inner question hides and shows itself again when it is applied. While it is back, clicks on
// the stage and on the outer dialog must do nothing, and its get() must go on waiting until
// "cancel" is clicked.
TEST_F(DialogTest, ADialogThatComesBackKeepsTheInputAndGetsItsAnswer)
{
    add(new ZenReliefLabel(director.get(), {20, 20, 80, 30}, "Button", nullptr, ZenCentre, 2, 0, nullptr));
    struct Again : ZenQuestionDialog {
        using ZenQuestionDialog::ZenQuestionDialog;
        void apply() override
        {
            // Hides and shows again in one call without giving an answer, so the event loop that
            // runs inside get() meets a dialog that is shown when it next looks.
            hide();
            show();
        }
    } question(director.get(), "Password?");
    ZenQuestionDialog outer(director.get(), "Open?");
    outer.move({600, 300});
    question.move({600, 500});
    userOfModal<ZenQuestionDialog>(&outer, [&](ZenQuestionDialog*) {
        // The slot is free here because the outer action is already running, so the inner question
        // can have a user of its own before its get() starts.
        userOfModal<ZenQuestionDialog>(&question, [&](ZenQuestionDialog*) {
            clickOn(&question, "apply");
            dispatch();
            click(30, 30);
            clickOn(&outer, "apply");
            dispatch();
            // Both are still up: the click on "apply" of the outer dialog was swallowed, and the
            // question survived its own apply().
            EXPECT_TRUE(outer.isShown() && question.isShown());
            clickOn(&question, "cancel");
            dispatch();
            EXPECT_FALSE(question.isShown());
        });
        question.get(1, 0);
        // Runs after the inner get() has returned, so the two loops end from the inside out.
        outer.cancel();
    });
    outer.get(1, 0);
    EXPECT_EQ(calls, 0);
}

TEST_F(DialogTest, AMinimisedDialogThatComesBackHasTheInputAgain)
{
    add(new ZenReliefLabel(director.get(), {20, 20, 80, 30}, "Button", nullptr, ZenCentre, 2, 0, nullptr));
    auto* const list =
        new ZenComboBox(director.get(), {150, 20, 100, 24}, "One", 1, kChoices, nullptr, ZenRight, 4, 2, nullptr);
    stage->append(list, 0);
    ZenPromptString dialog(director.get(), "Name:", 0, nullptr, nullptr);
    dialog.move({600, 300});
    userOfModal<ZenPromptString>(&dialog, [&](ZenPromptString*) {
        // A second connection plays the window manager: it unmaps and maps the dialog and moves
        // the keyboard focus behind the program's back.
        Display* const manager = test::XServer::connection();
        XUnmapWindow(manager, dialog.drawable());
        XSetInputFocus(manager, stage->drawable(), RevertToPointerRoot, CurrentTime);
        // Waits until the server has carried out the requests. Without it, dispatch() could run
        // before the events of the unmapping exist.
        XSync(manager, False);
        dispatch();
        // While the dialog is minimised, the stage must work: the first click opens the list and
        // the second closes it.
        for (const bool opens : {true, false}) {
            click(242, 32);
            EXPECT_EQ(list->isOpen(), opens);
        }
        XMapWindow(manager, dialog.drawable());
        XSync(manager, False);
        dispatch();
        // The pointer rests on the stage, yet the letters must go to the dialog, which has the
        // input again since it was mapped.
        pointer.move(stage->drawable(), 250, 150);
        keyboard.type("plum");
        dispatch();
        click(30, 30);
        // Takes the focus from the dialog once more. The click inside the dialog that follows must
        // bring it back, which is checked by asking the server.
        XSetInputFocus(manager, stage->drawable(), RevertToPointerRoot, CurrentTime); // a manager that comes late
        XSync(manager, False);
        pointer.move(dialog.drawable(), 5, 5);
        pointer.click();
        dispatch();
        // This local hides the fixture's keyboard for the rest of the action, so nothing can be
        // typed below it.
        Window keyboard;
        int revert;
        XGetInputFocus(manager, &keyboard, &revert);
        EXPECT_EQ(keyboard, dialog.drawable());
        // Applied directly, so the answer is the "plum" typed above and needs no further key.
        dialog.apply();
    });
    EXPECT_EQ(orNone(dialog.get(1, 0)), "plum");
    EXPECT_EQ(calls, 0);
}

// The press goes to a window inside the dialog that handles the pointer itself. After the release
// the dialog must hold the input again, so the click on the stage's button is not counted.
TEST_F(DialogTest, KeepsTheInputAfterAClickInAWindowThatTakesThePointerInItsOwnWay)
{
    add(new ZenReliefLabel(director.get(), {20, 20, 80, 30}, "Button", nullptr, ZenCentre, 2, 0, nullptr));
    ZenDialog dialog(director.get(), {600, 300, 200, 150}, "Pages");
    auto* const page = new TakingStage(&dialog, {0, 0, 200, 100}, 1);
    userOfModal<ZenDialog>(&dialog, [&](ZenDialog*) {
        pointer.move(page->drawable(), 50, 50);
        pointer.press();
        dispatch();
        release();
        move(30, 30);
        click(30, 30);
        dialog.cancel();
    });
    dialog.wait(1);
    EXPECT_EQ(calls, 0);
}

// The inner window that took the press is hidden in the first round and deleted in the second,
// both from its own input callback. The release then has no window to go to, and still the dialog
// must keep clicks from the stage.
TEST_F(DialogTest, KeepsTheInputWhenTheInnerWindowThatWasPressedVanishes)
{
    add(new ZenReliefLabel(director.get(), {20, 20, 80, 30}, "Button", nullptr, ZenCentre, 2, 0, nullptr));
    const ZenView::InputCallback vanish[] = {[](ZenView* page, const ZenEvent& event, void*) {
                                                 if (event.type == ZenButtonDown)
                                                     page->hide();
                                             },
                                             [](ZenView* page, const ZenEvent& event, void*) {
                                                 if (event.type == ZenButtonDown)
                                                     delete page;
                                             }};
    for (const ZenView::InputCallback callback : vanish) {
        // A fresh dialog for each round, since the callback leaves the page hidden or deleted.
        ZenDialog dialog(director.get(), {600, 300, 200, 150}, "Pages");
        auto* const page = new ZenStage(&dialog, {0, 0, 200, 100}, 1);
        page->onInput(callback, nullptr);
        userOfModal<ZenDialog>(&dialog, [&](ZenDialog*) {
            pointer.move(page->drawable(), 50, 50);
            pointer.press();
            // From here on the page may no longer exist, so the steps below use the stage and the
            // dialog and leave the page alone.
            dispatch();
            release();
            click(30, 30);
            dialog.cancel();
        });
        dialog.wait(1);
        EXPECT_EQ(calls, 0);
    }
}

// The cases share one dialog and their order counts: "hidden by somebody else" follows a "yes", so
// it would give 1 if the last answer were kept. A dialog that ends without an answer must give 0.
TEST_F(DialogTest, AQuestionIsAnsweredOnceForEachRun)
{
    ZenQuestionDialog dialog(director.get(), "Save?");
    EXPECT_EQ(dialog.width(), 240u);
    EXPECT_FALSE(dialog.isShown());
    using Act = std::function<void(ZenQuestionDialog*)>;
    const struct {
        const char* what;
        Act act;
        unsigned long result;
    } cases[] = {{"yes", [&](ZenQuestionDialog* d) { clickOn(d, "apply"); }, 1},
                 {"no", [&](ZenQuestionDialog* d) { clickOn(d, "cancel"); }, 0},
                 {"yes again", [&](ZenQuestionDialog* d) { clickOn(d, "apply"); }, 1},
                 {"hidden by somebody else", [](ZenQuestionDialog* d) { d->hide(); }, 0},
                 {"closed", [](ZenQuestionDialog* d) { d->handleQuit(); }, 0}};
    for (const auto& c : cases) {
        user(&dialog, c.act);
        EXPECT_EQ(dialog.get(1, 1), c.result) << c.what;
        EXPECT_FALSE(dialog.isShown()) << c.what;
    }
    // Leaves a "yes" in a dialog that is not shown. The following show() must clear it, so hiding
    // without an answer gives 0.
    dialog.apply();
    dialog.show();
    dialog.hide();
    EXPECT_EQ(dialog.getResult(), 0u) << "hidden without an answer";

    struct Own : ZenQuestionDialog {
        using ZenQuestionDialog::ZenQuestionDialog;
        // Skips the show() of ZenQuestionDialog. The old answer must then be cleared by get()
        // itself and not only by the show() that a subclass can replace.
        void show() override { ZenDialog::show(); }
    } own(director.get(), "Save?");
    own.apply();
    user<ZenQuestionDialog>(&own, [](ZenQuestionDialog* question) { question->hide(); });
    EXPECT_EQ(own.get(1, 0), 0u) << "with a show() of its own";
    click(10, 10); // the dialog no longer holds the pointer
    EXPECT_EQ(director->grabView(), nullptr);

    // The window follows its title: a title 500 wide gives a width of 540. For a short one such as
    // "Save?" the least width of 240 holds, as checked at the start.
    dialog.setString("A question that is a good deal longer than a window of the least width has room for");
    const Zen2dRect title = dialog.object("title")->bbox2d(nullptr), yes = dialog.object("apply")->bbox2d(nullptr);
    EXPECT_EQ(dialog.width(), title.w + 40);
    EXPECT_EQ(dialog.height(), title.h + 80);
    EXPECT_GE(yes.y, title.bottom());
}

// The point (40, 30) is on the button of the stage. It is clicked after each thing that opens and
// closes from the dialog, a list, a menu, a popup and other questions, and none of these clicks
// may count.
TEST_F(DialogTest, KeepsTheInputWhateverIsOpenedFromIt)
{
    add(new ZenReliefLabel(director.get(), {20, 20, 80, 30}, "Button", nullptr, ZenCentre, 2, 0, nullptr));
    ZenQuestionDialog dialog(director.get(), "Which?");
    dialog.move({600, 300});
    auto* const box =
        new ZenComboBox(director.get(), {100, 10, 100, 24}, "One", 1, kChoices, nullptr, ZenRight, 4, 2, nullptr);
    dialog.append(box, 0);
    const char* const labels[] = {"File"};
    auto* const bar = new ZenMenuBar(director.get(), Zen2dRect(0, 50, 60, 24), 1, labels, 2, nullptr);
    bar->setSubMenu(0, new ZenPopupMenu(director.get(), 1, kChoices, 2, nullptr));
    dialog.append(bar, 0);
    ZenPopupMenu menu(director.get(), 1, kChoices, 2, nullptr);
    ZenQuestionDialog another(director.get(), "Really?");
    user<ZenQuestionDialog>(&dialog, [&](ZenQuestionDialog* d) {
        // The first click opens the list and the second closes it again, so the dialog has to take
        // the input back from the list.
        for (const bool opens : {true, false}) {
            pointer.move(d->drawable(), 192, 22);
            pointer.click();
            dispatch();
            EXPECT_EQ(box->isOpen(), opens);
        }
        click(40, 30);
        pointer.move(d->drawable(), 20, 62);
        pointer.click();
        dispatch();
        EXPECT_TRUE(bar->subMenu(0)->isShown());
        click(40, 30); // the first click closes the menu
        click(40, 30);
        menu.show({700, 600}, 1);
        menu.hide();
        click(40, 30);
        // The nested question runs once with and once without holding the pointer. In both cases
        // the outer dialog must have the input when it is gone.
        for (const unsigned long grab : {1, 0}) {
            user<ZenQuestionDialog>(&another, [&](ZenQuestionDialog* inner) { clickOn(inner, "apply"); });
            EXPECT_EQ(another.get(grab, 0), 1u);
            click(40, 30);
        }
        clickOn(d, "apply");
    });
    EXPECT_EQ(dialog.get(1, 0), 1u);
    EXPECT_EQ(calls, 0);
    // A counter-check: with the dialog gone the same click does count, so the zero above was not
    // due to a click that missed the button.
    click(40, 30);
    EXPECT_EQ(calls, 1);
}

// A dialog that opens in the middle of a drag must end the drag. The stage has to look as it did
// before the move, and the box must be where it was, since the second round presses it at the same
// spot.
TEST_F(DialogTest, EndsWhatTheUserIsDraggingWhenItOpens)
{
    auto* const box = new ZenReliefRectangle(director.get(), {20, 20, 40, 40}, 2, nullptr);
    ZenMoveRole outline;
    // Lets the role draw something on the stage while the pointer moves, which the picture shows,
    // instead of moving the box at once.
    outline.direct = 0;
    box->setRole(&outline);
    stage->append(box, 0);
    const auto picture = [&] { return test::Screen().picture(stage->drawable()).pixels; };
    for (const unsigned long grab : {1, 0}) {
        SCOPED_TRACE(grab);
        pointer.move(stage->drawable(), 40, 40);
        pointer.press();
        dispatch();
        // Taken after the press and before the move, so the comparisons show the effect of the
        // move alone.
        const std::vector<test::Rgb> before = picture();
        pointer.move(stage->drawable(), 140, 100);
        dispatch();
        EXPECT_NE(picture(), before);
        ZenQuestionDialog dialog(director.get(), "Connected again. Reload?");
        dialog.move({600, 300});
        user<ZenQuestionDialog>(&dialog, [&](ZenQuestionDialog* d) {
            pointer.release();
            EXPECT_EQ(picture(), before);
            clickOn(d, "apply");
        });
        EXPECT_EQ(dialog.get(grab, 0), 1u);
    }
    // The role is a local of this test and the box stays on the stage. The box has to let go of it
    // before the role is destroyed.
    box->setRole(nullptr);
}

// The nested question has the pointer and the keyboard while it runs. Afterwards both must go back
// to the prompt: the letters count as its answer although the pointer is over the stage.
TEST_F(DialogTest, WhatHoldsThePointerHasTheKeysToo)
{
    ZenPromptString dialog(director.get(), "Name:", 0, nullptr, nullptr);
    ZenQuestionDialog another(director.get(), "Really?");
    user<ZenPromptString>(&dialog, [&](ZenPromptString*) {
        user<ZenQuestionDialog>(&another, [&](ZenQuestionDialog* inner) { clickOn(inner, "apply"); });
        EXPECT_EQ(another.get(1, 0), 1u);
        pointer.move(stage->drawable(), 250, 150);
        keyboard.type("plum\n");
    });
    EXPECT_EQ(orNone(dialog.get(1, 0)), "plum");
}

// When its window is destroyed from outside, the dialog counts as hidden and gets another window.
// This one must carry the title set with setTitle().
TEST_F(DialogTest, ADialogKeepsItsTitleInANewWindow)
{
    ZenQuestionDialog dialog(director.get(), "Save?");
    const auto title = [&] {
        char* name = nullptr;
        XFetchName(director->display(), dialog.drawable(), &name);
        // The name belongs to Xlib, so it is copied before XFree() releases it.
        const std::string text = orNone(name);
        XFree(name);
        return text;
    };
    dialog.setTitle("Letters");
    dialog.show();
    dispatch();
    XDestroyWindow(test::XServer::connection(), dialog.drawable()); // another program destroys the window
    XSync(test::XServer::connection(), False);
    EXPECT_TRUE(waitUntil([&] { return !dialog.isShown(); }));
    EXPECT_EQ(title(), "Letters");
}

TEST_F(DialogTest, ADialogMayBeDeletedWhileItWaits)
{
    // On the heap, because the action deletes it while get() is running.
    auto* const dialog = new ZenFileSelector(director.get(), "/", nullptr);
    user<ZenFileSelector>(dialog, [](ZenFileSelector* d) { delete d; });
    // get() goes on after its object has been deleted. Once the event loop returns, it may rely
    // only on what it keeps outside the object, and it must answer like a cancelled dialog.
    EXPECT_EQ(dialog->get(1, 0), nullptr);
}

// Three dialogs wait inside one another: files, prompt and confirm. The innermost action quits the
// stage, which destroys the director, and then each wait has to return as cancelled, from the
// inside out. The dialogs themselves outlive the director, so later calls and their destructors
// must cope without it.
TEST_F(DialogTest, AProgramMayCloseWhileDialogsWait)
{
    struct Confirm : ZenDialog { // a dialog that is cancelled must not give its last answer again
        explicit Confirm(ZenDirector* director) : ZenDialog(director, {300, 300, 100, 50}, "Sure?") {}
        void apply() override { answer = "yes", hide(); }
        void cancel() override { answer = "no", hide(); }
        // Starts as "yes", so the "no" checked below proves that cancel() was called.
        std::string answer = "yes";
    };
    struct Program {
        explicit Program(ZenDirector* director) : files(director, "/", nullptr), unused(director, "Really?") {}
        ZenFileSelector files;
        // Not shown in this test, but it too has to survive the end of its director.
        ZenQuestionDialog unused;
    } program(director.get());
    struct Close : ZenExitCallback {
        // Holds a reference to the fixture's pointer and not the bare director. After reset() that
        // pointer is empty, which the test checks below.
        explicit Close(std::unique_ptr<ZenDirector>& director) : director(director) {}
        void exit(ZenStage*) override { director.reset(); }
        std::unique_ptr<ZenDirector>& director;
    };
    stage->onExit(new Close(director));

    const auto prompt = std::make_unique<ZenPromptString>(director.get(), "Name:", 1, kChoices, nullptr);
    Confirm confirm(director.get());
    user<ZenFileSelector>(&program.files, [&](ZenFileSelector*) {
        user<ZenPromptString>(prompt.get(), [&](ZenPromptString*) {
            user<Confirm>(&confirm, [&](Confirm*) { stage->handleQuit(); });
            confirm.wait(0);
            EXPECT_EQ(confirm.answer, "no");
        });
        EXPECT_EQ(prompt->get(1, 1), nullptr);
    });
    EXPECT_EQ(program.files.get(1, 1), nullptr);
    EXPECT_FALSE(director);
    // An application that does not know that its display is gone goes on with its next question.
    EXPECT_EQ(program.files.get(1, 1), nullptr);
    // These calls come after the director has gone. They have nothing to show, and the test passes
    // if they return without touching it.
    prompt->setLabels(1, kChoices, nullptr);
    prompt->show();
    prompt->cancel();
    program.files.cancel();
}

// Return opens the dialog while "p" is already in the queue and Return is still down. The "p" was
// meant for the dialog and must become the first letter, before the "lum" typed once it is on the
// screen; the late release of Return must not end it.
TEST_F(DialogTest, WhatIsTypedWhileADialogOpensIsItsAnswer)
{
    stage->setFocus(
        add(new ZenReliefLabel(director.get(), {20, 20, 80, 30}, "Name...", nullptr, ZenCentre, 2, 0, nullptr)));
    std::string answer;
    onCall = [&](ZenActor*) {
        ZenPromptString dialog(director.get(), "Name:", 0, nullptr, nullptr);
        dialog.move({600, 300});
        user<ZenPromptString>(&dialog, [&](ZenPromptString* d) {
            pointer.move(d->drawable(), 5, 5);
            keyboard.type("lum");
            keyboard.type(XK_Return);
        });
        // The pointer is not held here, so the letters reach the dialog through the focus and the
        // pointer that is moved into it.
        answer = orNone(dialog.get(0, 0));
    };
    move(30, 30);
    keyboard.press(XK_Return);
    keyboard.type("p"); // before Return is released
    keyboard.release(XK_Return);
    dispatch();
    EXPECT_EQ(answer, "plum");
}

// Runs one prompt through both forms: a bare text field, then a list with a field. After a cancel,
// get() gives null and getResult() an empty text, so the earlier "Plum" does not come back.
TEST_F(DialogTest, APromptTakesWhatIsTypedOrChosen)
{
    ZenPromptString dialog(director.get(), "Fruit:", 0, nullptr, nullptr);
    user<ZenPromptString>(&dialog, [&](ZenPromptString* d) {
        pointer.move(d->drawable(), 5, 5);
        keyboard.type("Plum");
        keyboard.type(XK_Return);
    });
    EXPECT_STREQ(dialog.get(1, 0), "Plum");
    user<ZenPromptString>(&dialog, [&](ZenPromptString* d) { clickOn(d, "cancel"); });
    EXPECT_EQ(dialog.get(1, 0), nullptr);
    EXPECT_STREQ(dialog.getResult(), "");

    const char* const fruit[] = {"Apples", "Pears", "Quinces"};
    // Going from no labels to three brings in a list that the dialog did not have before. Gadgets
    // are therefore looked up by name after this call; the new field still has the label "Fruit:".
    dialog.setLabels(3, fruit, nullptr);
    auto* const list = dynamic_cast<ZenStringList*>(dialog.object("strlist"));
    ASSERT_TRUE(list);
    EXPECT_STREQ(dynamic_cast<ZenTextField*>(dialog.object("strtext"))->label(), "Fruit:");
    EXPECT_GE(dialog.object("strtext")->bbox2d(nullptr).y, list->bbox2d(nullptr).bottom());
    user<ZenPromptString>(&dialog, [&](ZenPromptString* d) {
        // One row height and 5 pixels more is in the second row: with rows 18 high, 23 falls
        // between 18 and 36. That row is "Pears".
        clickOn(d, "strlist", static_cast<int>(list->rowHeight()) + 5);
        clickOn(d, "apply");
    });
    EXPECT_STREQ(dialog.get(1, 0), "Pears");
    user<ZenPromptString>(&dialog, [&](ZenPromptString* d) { clickOn(d, "cancel"); });
    EXPECT_EQ(dialog.get(1, 0), nullptr);
    // The cancelled run must not leave "Pears" selected for the next one.
    EXPECT_FALSE(list->getSelection());

    unsigned short count = 0;
    char** const own = list->getLabels(count);
    // The argument is the array inside the list that is about to be refilled. setLabels() has to
    // take what it needs before it drops the old labels; the third one is checked afterwards.
    dialog.setLabels(count, own, nullptr); // the labels belong to the list, which this call fills anew
    EXPECT_STREQ(dynamic_cast<ZenStringList*>(dialog.object("strlist"))->getLabel(2), "Quinces");
}

// With 0 choices and with 1 the prompt has different gadgets. In both, a long question must leave
// at least 180 pixels for the text, and the field must not reach past the right edge of the
// dialog.
TEST_F(DialogTest, APromptLeavesRoomForTheAnswer)
{
    constexpr const char* kQuestion = "New name of the selected page:";
    const char* const fruit[] = {"Apples"};
    for (const unsigned short choices : {0, 1}) {
        ZenPromptString dialog(director.get(), kQuestion, choices, fruit, nullptr);
        auto* const field = dynamic_cast<ZenTextField*>(dialog.object("strtext"));
        Zen2dRect title, box, text;
        field->itemBBox(title, box, text, nullptr);
        EXPECT_GE(text.w, 180u);
        EXPECT_LE(field->bbox2d(nullptr).right(), static_cast<int>(dialog.width()));
    }
}

TEST_F(DialogTest, APromptShowsItsAnswerBetweenItsChoicesAndItsButtons)
{
    const char* const fruit[] = {"Apples", "Pears"};
    ZenPromptString dialog(director.get(), "Fruit:", 0, nullptr, nullptr);
    // The labels carry ever taller pictures, so the rows of the list grow. The same dialog is laid
    // out anew each time, and the field and the buttons have to move down with the list instead of
    // being covered.
    for (const unsigned int height : {10, 40, 70, 100, 150}) {
        const ZenUse<ZenBitmap> picture(new ZenBitmap(director->rootCanvas(), 40, height, director->depth()));
        const ZenBitmap* const pictures[] = {picture, picture};
        dialog.setLabels(2, fruit, pictures);
        const auto boxOf = [&](const char* name) { return dialog.object(name)->bbox2d(nullptr); };
        EXPECT_GE(boxOf("strtext").y, boxOf("strlist").bottom()) << height;
        EXPECT_GE(boxOf("apply").y, boxOf("strtext").bottom()) << height;
    }
}

TEST_F(DialogTest, TheListsOfFilesEndTogetherAboveTheName)
{
    const test::Folder folder;
    folder.write("main.c", "");
    // With "*" the list holds main.c, with "*.h" it is empty. The layout must not depend on that:
    // both lists end at the same height, with the same gap below as above.
    for (const char* pattern : {"*", "*.h"}) {
        ZenFileSelector dialog(director.get(), folder.path().c_str(), pattern);
        const auto boxOf = [&](const char* name) { return dialog.object(name)->bbox2d(nullptr); };
        EXPECT_EQ(boxOf("filelist").bottom(), boxOf("dirlist").bottom()) << pattern;
        EXPECT_EQ(boxOf("filetext").y - boxOf("filelist").bottom(), boxOf("filelist").y - boxOf("dirtext").bottom());
    }
}

// An answer or a suggestion is replaced by the first letter of a new run, so "fig" after "pear"
// gives "fig". Within a run the text grows, even when the dialog is shown again or hidden for a
// while.
TEST_F(DialogTest, WhatIsTypedReplacesTheLastAnswer)
{
    ZenPromptString prompt(director.get(), "Name:", 0, nullptr, nullptr);
    prompt.setResult("plum");
    ZenFileSelector files(director.get(), "/tmp", nullptr);
    files.setResult("plum.txt");
    for (const char* name : {"pear", "fig"}) {
        user<ZenPromptString>(&prompt, [&](ZenPromptString*) { keyboard.type((std::string(name) + "\n").c_str()); });
        EXPECT_EQ(orNone(prompt.get(1, 1)), name);
        user<ZenFileSelector>(&files, [&](ZenFileSelector*) { keyboard.type((std::string(name) + "\n").c_str()); });
        EXPECT_EQ(orNone(files.get(1, 1)), std::string("/tmp/") + name);
    }
    // Types in three parts: the name, "s" after a second show(), and "t" with Return after hiding
    // and showing. With "plum" the text goes from "plum" to "plums" to "plumst", because a half
    // typed text is continued.
    const auto answer = [&](auto& dialog, const char* name) { // without waiting in get()
        dialog.show();
        EXPECT_TRUE(waitUntil([&] { return dialog.isViewable(); }));
        type(name);
        dialog.show(); // only brings the dialog to the front
        type("s");
        dialog.hide();
        dialog.show();
        EXPECT_TRUE(waitUntil([&] { return dialog.isViewable(); }));
        type("t\n");
        EXPECT_FALSE(dialog.isShown());
        return std::string(dialog.getResult());
    };
    // Their apply() merely hides, so the replacement of the last answer must not depend on the
    // apply() of the base class.
    OwnDialog<ZenPromptString> ownPrompt(director.get(), "Name:", 0, nullptr, nullptr);
    OwnDialog<ZenFileSelector> ownFiles(director.get(), "/tmp", nullptr);
    for (const char* name : {"plum", "cherry"}) {
        for (ZenPromptString* const each : {&prompt, static_cast<ZenPromptString*>(&ownPrompt)})
            EXPECT_EQ(answer(*each, name), std::string(name) + "st");
        for (ZenFileSelector* const each : {&files, static_cast<ZenFileSelector*>(&ownFiles)})
            EXPECT_EQ(answer(*each, name), std::string("/tmp/") + name + "st");
    }
    // Cancelling after an answer must not make the old text count as half typed: "fig" still
    // replaces it.
    files.cancel();
    EXPECT_EQ(answer(files, "fig"), "/tmp/figst");
    prompt.show();
    prompt.hide();
    // A suggestion set between two runs is replaced as a whole by what is typed next.
    prompt.setResult("a new suggestion");
    EXPECT_EQ(answer(prompt, "fig"), "figst");
}

// A dialog hidden with "pl" in its field keeps these letters as long as it asks the same thing, so
// "um" makes "plum". If the question, title or filter differs, the field starts afresh and the
// answer is "um". Setting the value that is already there does not count as a new question.
TEST_F(DialogTest, ANewQuestionHasNoHalfTypedAnswer)
{
    ZenPromptString prompt(director.get(), "Name:", 0, nullptr, nullptr);
    ZenFileSelector files(director.get(), "/tmp", nullptr);
    files.setLabel("Open");
    // The cases build on one another: the title "Open" is the one set just above, and each case
    // ends with a full answer, so its successor's "pl" replaces that answer.
    const struct {
        const char* what;
        ZenDialog* dialog;
        std::function<void()> asks;
        const char* answer;
    } cases[] = {{"the same question", &prompt, [&] { prompt.setString("Name:"); }, "plum"},
                 {"another question", &prompt, [&] { prompt.setString("Street:"); }, "um"},
                 {"the same title", &files, [&] { files.setLabel("Open"); }, "/tmp/plum"},
                 {"another title", &files, [&] { files.setLabel("Save"); }, "/tmp/um"},
                 {"the same folder", &files, [&] { files.setDirectory("/tmp", 1); }, "/tmp/plum"},
                 {"another filter", &files, [&] { files.setFilter("*.c", 1); }, "/tmp/um"}};
    for (const auto& c : cases) {
        const auto answer = [&](const char* letters) {
            c.dialog->show();
            EXPECT_TRUE(waitUntil([&] { return c.dialog->isViewable(); }));
            type(letters);
        };
        answer("pl");
        c.dialog->hide();
        c.asks();
        answer("um\n");
        EXPECT_STREQ(c.dialog == &prompt ? prompt.getResult() : files.getResult(), c.answer) << c.what;
    }
}

// A file that happens to be called "Apply" must keep its name on the screen when a translation of
// that word exists.
TEST_F(DialogTest, TheNamesOfFilesAreNotTranslated)
{
    const test::Folder folder;
    folder.write("Apply", "");
    ZenFileSelector dialog(director.get(), folder.path().c_str(), nullptr);
    dialog.show();
    ASSERT_TRUE(waitUntil([&] { return dialog.isViewable(); }));
    dispatch();
    auto* const files = dynamic_cast<ZenStringList*>(dialog.object("filelist"));
    const Zen2dRect box = files->bbox2d(nullptr);
    const auto shown = [&] {
        dialog.drawAll(nullptr, 1);
        std::vector<test::Rgb> row;
        // Reads one line of pixels, 8 below the top of the list, which crosses the first name.
        // Other gadgets with the same text are outside it.
        for (int x = box.x; x < box.right(); ++x)
            row.push_back(colourAt(&dialog, x, box.y + 8));
        return row;
    };
    const std::vector<test::Rgb> before = shown();
    director->messages()->putMessage("Apply", director->language(), "Anwenden", 1);
    EXPECT_EQ(shown(), before);
    // A counter-check: once the list does translate, the same pixels change, so the comparison
    // above would have noticed a translation.
    files->translates(1);
    EXPECT_NE(shown(), before);
}

TEST_F(DialogTest, AFileIsFoundInItsFolder)
{
    const test::Folder folder;
    for (const char* name : {"readme", "main.c", "main.h", "src/part.c", "src/a/b"})
        folder.write(name, "");
    // The detour "/src/.." must vanish from the folder's name. The pattern filters files but not
    // folders, so "src" is listed while readme and main.h are left out.
    ZenFileSelector dialog(director.get(), (folder.path() + "/src/..").c_str(), "*.c");
    const auto labels = [&](const char* list) {
        unsigned short count = 0;
        char** const all = dynamic_cast<ZenStringList*>(dialog.object(list))->getLabels(count);
        std::string text;
        for (unsigned short i = 0; i < count; ++i)
            text += std::string(all[i]) + ' ';
        return text;
    };
    EXPECT_EQ(dialog.getDirectory(), folder.path() + "/");
    EXPECT_EQ(labels("dirlist"), ".. src ");
    EXPECT_EQ(labels("filelist"), "main.c ");

    // One row height and 5 pixels more is in the second row of the folders. The first is "..", so
    // this is "src".
    const int second = static_cast<int>(dynamic_cast<ZenStringList*>(dialog.object("dirlist"))->rowHeight()) + 5;
    director->setDoubleClickPeriod(1000);
    user<ZenFileSelector>(&dialog, [&](ZenFileSelector* d) {
        clickOn(d, "dirlist", second);
        pointer.click();
        EXPECT_TRUE(waitUntil([&] { return labels("filelist") == "part.c "; }));
        // With a period of 0 the following clicks cannot be paired with the double click before
        // them. The file is selected by one click and confirmed by another.
        director->setDoubleClickPeriod(0);
        clickOn(d, "filelist", 5);
        clickOn(d, "apply");
    });
    EXPECT_EQ(orNone(dialog.get(1, 1)), folder.path() + "/src/part.c");
    user<ZenFileSelector>(&dialog, [&](ZenFileSelector* d) { clickOn(d, "cancel"); });
    EXPECT_EQ(dialog.get(1, 1), nullptr);
    // A name that is typed need not exist; it is put behind the folder shown last, which is still
    // "src".
    user<ZenFileSelector>(&dialog, [&](ZenFileSelector*) { keyboard.type("new.c\n"); });
    EXPECT_EQ(orNone(dialog.get(1, 1)), folder.path() + "/src/new.c");

    // When a folder cannot be read, the dialog goes on showing the last one.
    auto* const path = dynamic_cast<ZenTextField*>(dialog.object("dirtext"));
    path->setText((folder.path() + "/nowhere/*").c_str());
    // Calls the callback that the layout gives to the field, as if Return had been pressed in it.
    dialog.getCallback("ChangeDir")->activate(path);
    EXPECT_EQ(messages(), "ZenFileSelector::reset: Bad Directory (" + folder.path() + "/nowhere/)");
    EXPECT_EQ(dialog.getDirectory(), folder.path() + "/src/");
    EXPECT_EQ(labels("filelist"), "part.c ");
    // The text is split into a folder and a pattern. "main.?" takes main.c and main.h, where the
    // question mark stands for one character, but not readme.
    path->setText((folder.path() + "/main.?").c_str());
    dialog.getCallback("ChangeDir")->activate(path);
    EXPECT_EQ(labels("filelist"), "main.c main.h ");
}

// Several hundred entries of both kinds guard against a fixed limit in the reading of a folder.
TEST_F(DialogTest, AFolderIsShownWhole)
{
    const test::Folder folder;
    for (int i = 0; i < 300; ++i) {
        folder.write(std::to_string(i) + ".txt", "");
        // Writing a file below the numbered name creates the folder itself.
        folder.write(std::to_string(i) + "/part", "");
    }
    ZenFileSelector dialog(director.get(), folder.path().c_str(), nullptr);
    EXPECT_EQ(dynamic_cast<ZenStringList*>(dialog.object("dirlist"))->count(), 301) << "with the folder above";
    EXPECT_EQ(dynamic_cast<ZenStringList*>(dialog.object("filelist"))->count(), 300);
}

// The result ends with a slash in each row, and ".." above the root stays at the root. A dot at
// the end of a longer name is part of it: "/usr/foo.." is a folder called "foo..", not a step up.
TEST(FileNames, FoldersAreNamedWithoutDetours)
{
    for (const auto& [name, normal] : std::vector<std::pair<const char*, const char*>>{{"/usr/lib", "/usr/lib/"},
                                                                                       {"/usr/lib/", "/usr/lib/"},
                                                                                       {"/usr/lib/.", "/usr/lib/"},
                                                                                       {"/usr/lib/..", "/usr/"},
                                                                                       {"/usr/lib/../..", "/"},
                                                                                       {"/usr/..", "/"},
                                                                                       {"/..", "/"},
                                                                                       {"/", "/"},
                                                                                       {"/usr/foo.", "/usr/foo./"},
                                                                                       {"/usr/foo..", "/usr/foo../"}})
        EXPECT_EQ(_ZenNormalizeDirectory_(name), normal) << name;
}

// The whole name must fit, so "a" does not match "ab". A star may stand for nothing, as the last
// one does in "a.tar.gz", and may have to be tried at several places: in "aaab" with "*aab" it
// first takes nothing, fails at the third letter, then takes one "a" and fits. The long row of
// letters without a "b" must fail quickly, although trying each split among the stars would take
// practically forever.
TEST(FileNames, PatternsMatch)
{
    for (const auto& [name, pattern, matches] : std::vector<std::tuple<const char*, const char*, bool>>{
             {"main.c", "*.c", true},
             {"main.h", "*.c", false},
             {"abc", "a?c", true},
             {"ac", "a?c", false},
             {"", "*", true},
             {"aaab", "*aab", true},
             {"a.tar.gz", "*.gz*", true},
             {"ab", "a", false},
             {"aaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaa", "*a*a*a*a*a*a*a*a*a*a*a*a*b", false}})
        EXPECT_EQ(_ZenMatchPattern_(name, pattern), matches) << name << ' ' << pattern;
}
