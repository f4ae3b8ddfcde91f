/*
 * Checks what becomes of a mouse press made beside an open list or menu: it closes the popup and
 * is still heard by the window under the pointer, together with its release. The fixture builds
 * overlapping windows, and their shared listener appends each press, double click and release to
 * one string that the tests compare. Most tests open a popup, clear that string, drive the pointer
 * and dispatch. How many events are queued before a dispatch matters, since that imitates a user
 * who is faster than the program. Hooks run inside the listener let a test hide, disable, open or
 * grab something in the middle of a click.
 */
#include "menus/menus.h"
#include "menus/taking_stage.h"

#include <zen/combo_box.h>
#include <zen/loop.h>
#include <zen/player.h>

#include <X11/Xlib.h>

namespace {

// Windows that note which presses and releases they hear, and a list and a menu bar to open.
class PressBesideTest : public MenuTest {
protected:
    // The tests mix coordinates of the stage with those of the screen. The stage has its corner at
    // (100, 100) on the screen, so the arrow at (102, 52) in it is (202, 152) there, and the inner
    // window covers (270, 200) to (370, 280). Moving a window here means recalculating the points
    // in the tests.
    PressBesideTest() :
        inner(new ZenStage(stage, {170, 100, 100, 80}, 1)), insensitive(new ZenStage(stage, {170, 30, 100, 60}, 1)),
        other(openStage({500, 100, 120, 100}))
    {
        insensitive->setSensitive(0);
        static const char* const labels[] = {"File", "Edit"};
        bar = new ZenMenuBar(director.get(), Zen2dRect(0, 0, 300, 24), 2, labels, 2, nullptr);
        stage->append(bar, 0);
        bar->setSubMenu(0, makeMenu());
        // The other window must come last: the pointer is overwritten in each round and has to end
        // up at the list in that window, whose text a test reads later.
        for (ZenStage* const window : {stage, other}) {
            otherList =
                new ZenComboBox(director.get(), {10, 40, 100, 24}, "File", 2, labels, nullptr, ZenRight, 4, 2, nullptr);
            window->append(otherList, 0);
        }
        stage->setName("stage");
        inner->setName("inner");
        other->setName("other");
        for (ZenStage* const window : {stage, inner, other})
            window->onInput(listen, this);
        dispatch();
    }

    // Events other than these three kinds are ignored. A double click also runs the hook for
    // presses, as only a release selects the other one.
    static void listen(ZenView* view, const ZenEvent& event, void* data)
    {
        auto* const test = static_cast<PressBesideTest*>(data);
        const char* const what = event.type == ZenButtonDown   ? " press;"
                                 : event.type == ZenMultiClick ? " double;"
                                 : event.type == ZenButtonUp   ? " release;"
                                                               : nullptr;
        if (!what)
            return;
        // Noted before the hook runs, so that the order stays right even if the hook causes
        // further input to be heard.
        test->heard += view->name() + std::string(what);
        // Takes a copy of the hook, because several hooks set their own member to null while they
        // run; called in place, the function would destroy itself during its call.
        if (const auto act = event.type == ZenButtonUp ? test->onRelease : test->onPress)
            act();
    }

    ZenStage *const inner, *const insensitive, *const other;
    ZenMenuBar* bar;
    ZenComboBox* otherList;
    std::string heard;
    std::function<void()> onPress, onRelease; // what the program does then
};

} // namespace

// Each case clicks twice at one place. The first click finds the popup open and the second finds
// it closed, yet both must be heard in full by the same window, with the second press as a double
// click.
TEST_F(PressBesideTest, IsHeardOnceByTheWindowUnderThePointer)
{
    const Zen2dPoint arrow(102, 52), label(15, 12);
    const struct {
        const char* what;
        Zen2dPoint opens, place; // in the stage, and on the screen
        const char* window;      // empty: none that answers
    } cases[] = {{"a list, in its own window", arrow, {390, 150}, "stage"},
                 {"a list, in a window inside", arrow, {320, 250}, "inner"},
                 {"a list, in another window", arrow, {550, 150}, "other"},
                 {"a list, on the arrow of another one", arrow, {602, 152}, "other"},
                 {"a list, in an insensitive window", arrow, {320, 160}, ""},
                 {"a list, beside all windows", arrow, {900, 700}, ""},
                 {"a menu bar, in its own window", label, {390, 150}, "stage"},
                 {"a menu bar, in a window inside", label, {320, 250}, "inner"},
                 {"a menu bar, in another window", label, {550, 150}, "other"},
                 {"a menu bar, beside all windows", label, {900, 700}, ""}};
    for (const bool isQuick : {false, true}) // a quick user clicks again before the program has answered
        for (const auto& c : cases) {
            click(c.opens.x, c.opens.y);
            pointer.move(c.place.x, c.place.y);
            dispatch();
            heard.clear();
            // Set only after the opening click, which therefore can't pair with the first click of
            // the test. It goes back to 0 before the next case opens its popup.
            director->setDoubleClickPeriod(30000);
            for (int i = 0; i < 2; ++i) {
                pointer.click();
                // Without this dispatch all four events wait in the queue, so the second press is
                // made before the first has closed anything.
                if (!isQuick)
                    dispatch();
            }
            dispatch();
            director->setDoubleClickPeriod(0);
            std::string expected;
            // For the inner window this gives "inner press;inner release;inner double;inner
            // release;". An empty window name adds nothing, so the case then expects silence.
            for (const char* const what : {" press;", " release;", " double;", " release;"})
                expected += *c.window ? c.window + std::string(what) : "";
            EXPECT_EQ(heard, expected) << c.what << (isQuick ? ", quickly" : "");
            EXPECT_FALSE(stage->inputActor() || other->inputActor()) << c.what; // all lists are closed
        }
}

// The window that heard the press also gets the release, although the pointer is over another
// window by then.
TEST_F(PressBesideTest, OnTheArrowOfTheListIsFollowedByItsRelease)
{
    click(102, 52);
    heard.clear();
    press(102, 52); // closes the list
    pointer.move(other->drawable(), 50, 50);
    release();
    EXPECT_EQ(heard, "stage press;stage release;");
}

// The menu bar is deleted by its own role while it is being closed by the press. The fixture's
// pointer to it is dangling from then on and must not be used in the rest of the test.
TEST_F(PressBesideTest, IsHeardAlsoWhenItsMenuBarIsDeletedMeanwhile)
{
    struct Deleting : ZenMenuBarRole {
        void unSelect(ZenStage*, ZenMenuBar* bar, unsigned short) override { delete bar; }
    };
    bar->setRole(new Deleting); // belongs to the director from now on
    click(15, 12);
    heard.clear();
    pointer.move(inner->drawable(), 50, 50);
    pointer.click();
    dispatch();
    EXPECT_EQ(heard, "inner press;inner release;");
    // No view may keep the pointer once the click is over, least of all the deleted bar.
    EXPECT_FALSE(director->grabView());
}

// Both clicks are queued before the program hears the first one. The window opened by the first
// release covers (300, 230) to (350, 280) on the screen, and thus the pointer at (320, 250), but
// the second click was made before it existed.
TEST_F(PressBesideTest, AQuickSecondClickIsNotForTheWindowThatTheFirstOneOpens)
{
    click(102, 52);
    heard.clear();
    onRelease = [this] {
        auto* const answer = new ZenStage(director.get(), {300, 230, 50, 50}, "Test", ZenOverrideRedirect, 1);
        answer->setName("answer");
        answer->onInput(listen, this);
        onRelease = nullptr;
    };
    pointer.move(inner->drawable(), 50, 50);
    pointer.click();
    pointer.click();
    dispatch();
    // The hook clears itself after opening the window, so this proves that the window really was
    // opened.
    EXPECT_FALSE(onRelease);
    EXPECT_EQ(heard, "inner press;inner release;inner press;inner release;");
}

// The first click, at y 32, closes the popup and hits the label that opens a menu. The second, at
// y 62, was made on the label below before that menu appeared, and must still reach it.
TEST_F(PressBesideTest, AQuickSecondClickReachesWhatAMenuHasCoveredMeanwhile)
{
    auto* const opener =
        add(new ZenReliefLabel(director.get(), {180, 20, 80, 25}, "Menu", nullptr, ZenCentre, 2, 4, nullptr));
    auto* const below =
        add(new ZenReliefLabel(director.get(), {180, 50, 80, 25}, "Save", nullptr, ZenCentre, 2, 4, nullptr));
    opener->setRole(new ZenButtonMenuRole(makeMenu()));
    // The insensitive window spans x 170 to 270 and y 30 to 90 in the stage, so it would lie over
    // the points that are clicked.
    for (ZenView* const hidden : {static_cast<ZenView*>(inner), static_cast<ZenView*>(insensitive)})
        hidden->hide();
    for (const Zen2dPoint list : {Zen2dPoint(102, 52), Zen2dPoint(15, 12)}) {
        click(list.x, list.y);
        for (const int y : {32, 62}) {
            pointer.move(stage->drawable(), 190, y);
            pointer.click();
        }
        onCall = [=](ZenActor* actor) { EXPECT_EQ(actor, below); };
        dispatch();
        // Exactly one call, and by the lower label: a menu item chosen by mistake would fail the
        // check in the hook. The count is reset for the second round.
        EXPECT_EQ(std::exchange(calls, 0), 1);
    }
}

TEST_F(PressBesideTest, TheNextOneMayComeWhileTheProgramIsBusy)
{
    click(102, 52);
    heard.clear();
    // Queues the release and the next press while the first press is still being handled. The hook
    // is cleared first, or the press in the other window would queue yet another round.
    onPress = [this] {
        onPress = nullptr;
        pointer.release();
        pointer.move(other->drawable(), 50, 50);
        pointer.press();
    };
    press(220, 150);
    release();
    EXPECT_EQ(heard, "inner press;inner release;other press;other release;");
}

// After a normal click beside the list, a button is held where no listener answers. Neither that
// press nor its release may be credited to the stage, which heard the click before.
TEST_F(PressBesideTest, TheNextOneMayBeHeldWhereNobodyAnswers)
{
    const Zen2dPoint besideAll(900, 700), insensitive(320, 160);
    for (const Zen2dPoint place : {besideAll, insensitive}) {
        click(102, 52);
        heard.clear();
        pointer.move(390, 150);
        pointer.click();
        pointer.move(place.x, place.y);
        pointer.press();
        dispatch();
        release();
        EXPECT_EQ(heard, "stage press;stage release;");
    }
}

// The closing click and two more are made with at most one dispatch in between. All three must be
// heard in order, whether the program lags behind from the closing press or only from its release.
TEST_F(PressBesideTest, TheNextClicksReachTheirWindowHoweverBusyTheProgramIs)
{
    constexpr struct {
        const char* what;
        Zen2dPoint closes; // on the screen
    } cases[] = {{"on the arrow of the open list", {202, 152}}, {"beside the list", {390, 150}}};
    for (const bool isPressAnswered : {true, false})
        for (const auto& [what, closes] : cases) {
            SCOPED_TRACE(testing::Message() << what << (isPressAnswered ? ", the release" : ", the press") << " waits");
            click(102, 52);
            pointer.move(closes.x, closes.y);
            dispatch();
            heard.clear();
            pointer.press();
            if (isPressAnswered)
                dispatch();
            pointer.release();
            for (ZenStage* const window : {stage, other}) {
                // This point is below the closed list, which ends at y 64, and in the stage it is
                // left of the inner window, which starts at x 170.
                pointer.move(window->drawable(), 100, 90);
                pointer.click();
            }
            dispatch();
            EXPECT_EQ(heard, "stage press;stage release;stage press;stage release;other press;other release;");
            EXPECT_FALSE(stage->inputActor());
        }
}

// Button 3 is clicked while button 1 is held, so the order is press 1, press 3, release 3, release
// 1. The first release must not end the hold for the button that is still down.
TEST_F(PressBesideTest, ASecondButtonGoesWithTheFirstHoweverBusyTheProgramIs)
{
    click(102, 52);
    heard.clear();
    pointer.move(390, 150);
    pointer.click();
    pointer.move(other->drawable(), 20, 75);
    pointer.press();
    pointer.click(3);
    pointer.release();
    dispatch();
    EXPECT_EQ(heard, "stage press;stage release;other press;other press;other release;other release;");
}

TEST_F(PressBesideTest, QuickClicksAreRecordedWhereTheyWereHeard)
{
    ZenEventPlayer player;
    click(102, 52);
    heard.clear();
    // Recording starts after the list was opened, so the player holds just the three clicks. They
    // are played back with no list open and must give the same text.
    ZenCurrentEventPlayer(&player);
    for (ZenStage* const window : {stage, inner, other}) {
        pointer.move(window->drawable(), 20, 75);
        pointer.click();
    }
    dispatch();
    ZenCurrentEventPlayer(nullptr);
    const std::string recorded = std::exchange(heard, "");
    EXPECT_EQ(recorded, "stage press;stage release;inner press;inner release;other press;other release;");
    player.play(director.get(), 0);
    EXPECT_EQ(heard, recorded);
}

// Records are made by hand, with the press noted for the stage although it lies over the other
// window: (450, 80) in the stage is (550, 180) on the screen, hence (50, 80) in the other window.
TEST_F(PressBesideTest, IsPlayedHoweverItsReleaseWasRecorded)
{
    const struct {
        const char *what, *heard;
        std::vector<ZenEventType> recorded;
    } cases[] = {{"where the pointer was held, as by older versions",
                  "other press;other release;inner press;inner release;",
                  {ZenButtonDown, ZenButtonUp}},
                 {"not at all, since the press had closed the window",
                  "other press;inner press;inner release;",
                  {ZenButtonDown}}};
    for (const auto& c : cases) {
        ZenEventPlayer player;
        ZenCurrentEventPlayer(&player);
        for (const ZenEventType type : c.recorded) {
            ZenEvent event = eventAt({450, 80}, type, ZenButton1, 0); // over the other window
            ZenAddEventRecord(stage, event);
        }
        for (const ZenEventType type : {ZenButtonDown, ZenButtonUp}) {
            ZenEvent event = eventAt({50, 50}, type, ZenButton1, 0);
            ZenAddEventRecord(inner, event);
        }
        ZenCurrentEventPlayer(nullptr);
        // Opened after recording has ended, so that playback finds the list open and its first
        // press has to close it.
        click(102, 52);
        heard.clear();
        player.play(director.get(), 0);
        EXPECT_EQ(heard, c.heard) << c.what;
    }
}

// The program reads the X queue itself and hands on the events. A press beside the list must work
// this way too, and a release that belongs to the program's own window must be left to it.
TEST_F(PressBesideTest, IsLedAlsoByAProgramWithAnEventLoopOfItsOwn)
{
    Display* const display = director->display();
    const Window own = XCreateSimpleWindow(display, DefaultRootWindow(display), 700, 100, 100, 100, 0, 0, 0);
    // X refuses to grab the pointer for a window that is not viewable, so it has to be mapped
    // before the hook runs.
    XMapWindow(display, own);
    std::string heardItself;
    const auto serve = [&] {
        director->queryPointer();
        for (XEvent event; XPending(display);) {
            XNextEvent(display, &event);
            if (event.xany.window == stage->drawable())
                ZenViewManageEvent(stage, &event);
            else if (!ZenDispatchEvent(&event) && event.xany.window == own)
                heardItself += event.type == ButtonRelease ? "release;" : "";
        }
    };
    click(102, 52);
    heard.clear();
    pointer.move(other->drawable(), 50, 80);
    pointer.click();
    serve();
    EXPECT_EQ(heard, "other press;other release;");

    onPress = [=] {
        // Replaces the grab in force during the press. As owner events are off, the release is
        // reported to this window wherever the pointer is. Destroying the window at the end also
        // ends the grab.
        XGrabPointer(display, own, False, ButtonReleaseMask, GrabModeAsync, GrabModeAsync, None, None, CurrentTime);
    };
    click(102, 52);
    pointer.move(other->drawable(), 50, 80);
    pointer.press();
    serve();
    pointer.release();
    serve();
    EXPECT_EQ(heardItself, "release;");
    XDestroyWindow(display, own);
}

// The first click closes the list in the stage and opens the one in the other window; the second,
// already queued, must choose from that new list.
TEST_F(PressBesideTest, AQuickUserChoosesFromAnotherListThatThePressOpens)
{
    click(102, 52);
    for (const Zen2dPoint place : {Zen2dPoint(102, 52), Zen2dPoint(50, 92)}) { // the arrow, and the second word
        pointer.move(other->drawable(), place.x, place.y);
        pointer.click();
    }
    dispatch();
    EXPECT_FALSE(stage->inputActor() || other->inputActor());
    EXPECT_STREQ(otherList->getText(), "Edit");
}

TEST_F(PressBesideTest, IsHeardByAWindowThatTakesThePointerInItsOwnWay)
{
    ZenStage* const taking = new TakingStage(director.get(), {700, 100, 200, 100}, "Taking", 0, 1);
    taking->setName("taking");
    taking->onInput(listen, this);
    static const char* const labels[] = {"File", "Edit"};
    taking->append(
        new ZenComboBox(director.get(), {10, 10, 100, 24}, "File", 2, labels, nullptr, ZenRight, 4, 2, nullptr), 0);
    dispatch();
    // The popup is opened once in the window that takes the pointer its own way and once in the
    // stage. The arrow is at y 22 or 52, the middle of a list 24 high that starts at y 10 or 40.
    for (ZenStage* const list : {taking, stage}) {
        pointer.move(list->drawable(), 102, list == stage ? 52 : 22);
        pointer.click();
        dispatch();
        heard.clear();
        for (ZenStage* const window : {taking, other}) {
            pointer.move(window->drawable(), 115, 90);
            pointer.press();
            dispatch();
            release();
        }
        EXPECT_EQ(heard, "taking press;taking release;other press;other release;");
    }
}

// The page passes its grabs on to its parent, so the parent holds the pointer when the page hides
// during the press. If that hold outlived the click, the other window would not hear the next one.
TEST_F(PressBesideTest, OnAWindowThatHidesFreesThePointerThatAnotherOneHoldsForIt)
{
    struct Page : ZenStage {
        using ZenStage::ZenStage;
        unsigned long grab(ZenCursor* cursor) override { return parent()->grab(cursor); }
        void unGrab() override { parent()->unGrab(); }
    };
    auto* const page = new Page(stage, {170, 30, 100, 60}, 1);
    page->onInput(
        [](ZenView* pressed, const ZenEvent& event, void*) {
            if (event.type == ZenButtonDown)
                pressed->hide();
        },
        nullptr);
    dispatch();
    click(102, 52);
    click(220, 60);
    EXPECT_FALSE(page->isShown());
    heard.clear();
    pointer.move(other->drawable(), 50, 80);
    pointer.click();
    dispatch();
    EXPECT_EQ(heard, "other press;other release;");
}

// The window hides on the press, before its release. Nothing remembered from that click may
// redirect the later drag, which starts in the inner window, ends beside all windows and must be
// released to the inner one.
TEST_F(PressBesideTest, OnAWindowThatHidesLeavesTheNextDragsAlone)
{
    click(102, 52);
    onPress = [this] { other->hide(); };
    pointer.move(other->drawable(), 50, 80);
    pointer.press();
    dispatch();
    onPress = nullptr;
    release();
    other->show();
    dispatch();
    heard.clear();
    pointer.move(inner->drawable(), 50, 50);
    pointer.press();
    pointer.move(900, 700);
    dispatch();
    release();
    EXPECT_EQ(heard, "inner press;inner release;");
}

// The hook takes the release out of the queue, so the library never sees it. The next click must
// not be treated as the missing end of this one.
TEST_F(PressBesideTest, LeavesTheNextClickAloneIfTheProgramTakesTheReleaseItself)
{
    click(102, 52);
    heard.clear();
    onPress = [this] {
        onPress = nullptr;
        pointer.release();
        XEvent event;
        // Blocks until a release arrives, which is why the button is let go first.
        XMaskEvent(director->display(), ButtonReleaseMask, &event);
    };
    press(220, 150);
    pointer.move(other->drawable(), 50, 80);
    pointer.click();
    dispatch();
    EXPECT_EQ(heard, "inner press;other press;other release;");
}

TEST_F(PressBesideTest, TheReleaseOfADoubleClickThatChoosesIsNotForTheWindowBelow)
{
    // Puts the top of the inner window at y 64, right where the closed list ends. The second
    // click, at (91, 67), is then on the open list but also above the inner window, which must
    // hear nothing.
    inner->moveResize({0, 64, 150, 100});
    director->setDoubleClickPeriod(30000);
    click(95, 63); // in the corner of the arrow, next to where the list opens
    click(91, 67);
    EXPECT_EQ(heard, "stage press;stage release;stage double;stage release;");
    EXPECT_FALSE(stage->inputActor());
}

// The window is disabled by its own press, before the release comes. The pointer must not stay
// bound to it, or the next click would be lost to the other window.
TEST_F(PressBesideTest, LeavesThePointerFreeWhereItsWindowBecomesInsensitive)
{
    click(102, 52);
    onPress = [this] { inner->setSensitive(0); };
    click(220, 150);
    onPress = nullptr;
    heard.clear();
    pointer.move(other->drawable(), 50, 50);
    pointer.click();
    dispatch();
    EXPECT_EQ(heard, "other press;other release;");
}

// With two popups open, a press closes just the newer one: the first click, at (900, 700), ends
// the menu and leaves the list or menu bar active, and the next click closes that.
TEST_F(PressBesideTest, ClosesOnlyTheMenuThatTheProgramHasOpenedSince)
{
    const std::unique_ptr<ZenPopupMenu> menu(makeMenu());
    for (const Zen2dPoint opener : {Zen2dPoint(102, 52), Zen2dPoint(15, 12)}) { // a list, a menu bar
        click(opener.x, opener.y);
        menu->show({700, 300}, 1);
        pointer.move(900, 700);
        pointer.click();
        dispatch();
        EXPECT_FALSE(menu->isShown());
        EXPECT_TRUE(stage->inputActor());
        heard.clear();
        // Right of and below the inner window, which ends at (270, 180) in the stage, so the stage
        // itself hears the click.
        click(290, 190);
        EXPECT_FALSE(stage->inputActor());
        EXPECT_EQ(heard, "stage press;stage release;");
    }
}

// No click opened the bar here, so closing it can't depend on anything kept from an opening press.
TEST_F(PressBesideTest, ClosesAMenuBarThatTheProgramHasOpenedItself)
{
    bar->takeInput(); // as for a key
    pointer.move(other->drawable(), 50, 80);
    pointer.click();
    dispatch();
    EXPECT_EQ(heard, "other press;other release;");
    EXPECT_FALSE(bar->hasInput());
}

// These events never pass through the X server. What is left over from opening and closing the
// list by pointer must not divert them from the window they name.
TEST_F(PressBesideTest, ByAMadeUpEventReachesItsWindowAlsoAfterTheUseOfAList)
{
    for (int i = 0; i < 2; ++i)
        click(102, 52); // opens the list and closes it
    heard.clear();
    XEvent event{};
    event.xbutton.display = director->display();
    event.xbutton.window = stage->drawable();
    event.xbutton.button = 1;
    for (const int type : {ButtonPress, ButtonRelease}) {
        event.type = type;
        ZenDispatchEvent(&event);
    }
    EXPECT_EQ(heard, "stage press;stage release;");
}

// The events go straight to the stage, without X events or pointer movement. They must close the
// popup and still press the button below, exactly once.
TEST_F(PressBesideTest, ByTheProgramItselfReachesAGadget)
{
    add(new ZenReliefLabel(director.get(), {10, 150, 80, 25}, "Go", nullptr, ZenCentre, 2, 4, nullptr));
    for (const Zen2dPoint opener : {Zen2dPoint(102, 52), Zen2dPoint(15, 12)}) { // a list, a menu bar
        click(opener.x, opener.y);
        for (const ZenEventType type : {ZenButtonDown, ZenButtonUp}) {
            ZenEvent event = eventAt({50, 160}, type, ZenButton1, 0);
            // The position on the screen has to agree with the one in the stage: (50, 160) plus
            // the stage's corner at (100, 100) gives (150, 260).
            event.rootX = 150;
            event.rootY = 260;
            stage->handleInput(event);
        }
        EXPECT_EQ(std::exchange(calls, 0), 1);
        EXPECT_FALSE(stage->inputActor());
    }
}
