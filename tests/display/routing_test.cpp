/*
 * Sends real pointer, key and window events through the test's X server, or builds them by hand,
 * and checks which view receives them and in what form. Input is usually queued first and then
 * dispatched in one go, so that the joining of motions, resizes and exposures can be seen.
 * Listeners note the input as text with the x coordinate inside the view; with a window at 100,
 * the pointer at 110 gives 10. Other callbacks are plain functions that get their results out
 * through a data pointer or a global. Tests that change a global setting put it back.
 */
#include "input.h"

#include <zen/watch.h>

#include <gmock/gmock.h>

#include <X11/XKBlib.h>
#include <X11/Xlib.h>
#include <X11/keysym.h>

using testing::Each;
using testing::ElementsAre;
using testing::Field;
using testing::IsEmpty;

namespace {

class RoutingTest : public InputTest {
protected:
    XEvent exposure(const ZenView* view, int x, int left)
    {
        XEvent xevent{};
        // The fields follow the order of XExposeEvent. The last is the number of exposures that
        // are still to follow in the same burst.
        xevent.xexpose = {Expose, 0, False, director->display(), view->drawable(), x, 0, 10, 10, left};
        return xevent;
    }
};

// Holds only the latest region's box, so a test clears it before it causes an exposure.
Zen2dRect exposed; // set by the callback below

void noteExposed(ZenView*, const Zen2dRegion* region, void*)
{
    exposed = region->box;
}

} // namespace

TEST_F(RoutingTest, MotionsAreJoinedUpToTheNextPressReleaseOrCrossing)
{
    const std::unique_ptr<Listener> window = open();
    for (const int x : {101, 105, 600, 101, 110}) // the third is outside the window
        pointer.move(x, 150);
    pointer.press();
    for (const int x : {120, 130, 140, 150, 160})
        pointer.move(x, 150);
    pointer.release();
    for (const int x : {170, 180})
        pointer.move(x, 150);
    dispatch();
    // The motions to 101 and 105 are joined into one, but leaving for 600 and coming back keeps
    // them apart from 101 and 110. The press and the release cut the rest in the same way, so each
    // stretch yields its last place: 5, 10, 60 and 80.
    EXPECT_THAT(window->input(), ElementsAre("move 5", "move 10", "press 10", "drag 60", "release 60", "move 80"));
}

TEST_F(RoutingTest, WhatTheApplicationDrawsDoesNotKeepMotionsApart)
{
    const std::unique_ptr<Listener> window = open();
    for (const int x : {110, 120, 130}) {
        pointer.move(x, 150);
        // Erasing with 1 makes the server send an exposure, and XSync makes sure that it is queued
        // between two motions. These must still be joined across it.
        window->view->erase(1);
        XSync(director->display(), False);
    }
    dispatch();
    EXPECT_THAT(window->input(), ElementsAre("move 30"));
}

TEST_F(RoutingTest, AHeldKeyRepeatsItsPressOnly)
{
    Display* const lent = XOpenDisplay("");
    for (const bool own : {true, false}) {
        SCOPED_TRACE(own ? "a connection of the director's" : "one that the application has lent");
        // Replaces the fixture's director by one on the lent connection. The listener of the first
        // round is gone by then, as it lives within the loop.
        if (!own)
            director = std::make_unique<ZenDirector>(lent, "Test");
        const std::unique_ptr<Listener> window = open();
        pointer.move(110, 150);
        dispatch();
        window->events.clear();
        keyboard.press(XK_a);
        EXPECT_TRUE(waitUntil([&] { return window->events.size() > 3; }));
        // X normally reports each repeat as a release and a press. The releases must be dropped,
        // and on a lent connection this has to work without changing its autorepeat setting, as
        // the check after the loop shows.
        EXPECT_THAT(window->events, Each(Field(&ZenEvent::type, ZenKeyDown)));
        keyboard.release(XK_a);
        EXPECT_TRUE(waitUntil([&] { return window->events.back().type == ZenKeyUp; }));
    }
    EXPECT_FALSE(XkbGetDetectableAutoRepeat(lent, nullptr)) << "that is for the application's own windows, too";
    // The director uses the lent connection and doesn't own it, so it has to go before the
    // connection is closed.
    director.reset();
    XCloseDisplay(lent);
}

TEST_F(RoutingTest, AHeldKeyStaysWhereItWasPressedWhileThePointerMoves)
{
    const std::unique_ptr<Listener> window = open();
    const auto* const inner = new ZenView(window->view, {100, 0, 100, 100}, 0, 1);
    EXPECT_TRUE(inner->isViewable());
    pointer.move(110, 150);
    keyboard.press(XK_Return);
    // The key goes down at 10, 50 of the window, outside the inner view, and comes up at 150, 50,
    // which is inside it. The release must still reach the view that got the press, or that one
    // would think the key is held.
    pointer.move(250, 150);
    keyboard.release(XK_Return);
    dispatch();
    EXPECT_TRUE(window->got(ZenKeyUp));
}

TEST_F(RoutingTest, ABorderThatIsDraggedLeadsToItsLastPlaceAtOnce)
{
    const std::unique_ptr<Listener> window = open();
    std::vector<unsigned int> widths;
    window->view->onResize([](ZenView*, const Zen2dRect&, const Zen2dRect& to,
                              void* data) { static_cast<std::vector<unsigned int>*>(data)->push_back(to.w); },
                           &widths);
    for (const unsigned int width : {210, 250, 230})
        XResizeWindow(director->display(), window->view->drawable(), width, 100);
    // Waits until the server has handled all three requests, so that their notices are queued
    // together. Only then can the dispatch skip 210 and 250 and report 230 alone.
    XSync(director->display(), False);
    dispatch();
    EXPECT_THAT(widths, ElementsAre(230));
    EXPECT_EQ(window->view->width(), 230u);
}

TEST_F(RoutingTest, EveryMotionArrivesWhenTheApplicationWantsThem)
{
    const std::unique_ptr<Listener> window = open();
    kro_compress_drag_events = 0;
    for (const int x : {110, 120})
        pointer.move(x, 150);
    dispatch();
    // The setting is global, and other tests rely on joined motions.
    kro_compress_drag_events = 1;
    EXPECT_THAT(window->input(), ElementsAre("move 10", "move 20"));
}

TEST_F(RoutingTest, AnApplicationSkipsMotionsInItsOwnWay)
{
    const std::unique_ptr<Listener> window = open();
    for (const int x : {110, 120, 130})
        pointer.move(x, 150);
    pointer.press();
    for (const int x : {140, 150})
        pointer.move(x, 150);
    XSync(director->display(), False);

    XEvent xevent;
    ASSERT_TRUE(XCheckTypedEvent(director->display(), EnterNotify, &xevent));
    // Here the application takes events from the queue itself. It holds the motion to 110, while
    // those to 120 and 130 wait before the press.
    ASSERT_TRUE(XCheckTypedEvent(director->display(), MotionNotify, &xevent));
    ZenEvent event;
    ZenFastSkipMotionEvents(0);
    // Goes on to the last motion before the press, so the event says 130 - 100 = 30. The motions
    // to 140 and 150 lie behind the press and are left alone.
    EXPECT_EQ(ZenSkipMotionEvents(window->view, event, &xevent), 1u);
    EXPECT_EQ(event.x, 30);
    EXPECT_EQ(ZenSkipMotionEvents(window->view, event, &xevent), 0u) << "a press comes next";
    ZenFastSkipMotionEvents(1);
}

TEST_F(RoutingTest, TheGrabbingViewGetsAllInputInItsOwnCoordinates)
{
    const std::unique_ptr<Listener> window = open(), menu = open({150, 120, 100, 100});
    director->grab(menu->view);
    pointer.move(110, 110);
    pointer.press();
    pointer.move(160, 130);
    pointer.release();
    keyboard.type(XK_a);
    dispatch();
    EXPECT_THAT(window->input(), IsEmpty());
    // The menu is at 150, so the pointer at 110 is outside it and gives -40, and 160 gives 10. The
    // window gets nothing although the pointer is above it.
    EXPECT_THAT(menu->input(), ElementsAre("move -40", "press -40", "drag 10", "release 10", "key 10"));

    director->unGrab(menu->view);
    pointer.move(110, 110);
    dispatch();
    EXPECT_THAT(window->input(), ElementsAre("move 10"));
}

TEST_F(RoutingTest, AnInsensitiveViewIsStillShown)
{
    const std::unique_ptr<Listener> window = open();
    exposed = {};
    window->view->onExpose(noteExposed, nullptr);
    window->view->setSensitive(0);
    pointer.move(110, 110);
    pointer.click();
    window->view->erase({5, 6, 7, 8}, 1);
    dispatch();
    // Being insensitive stops input only. The exposure of the erased part still arrives, with
    // exactly its rectangle.
    EXPECT_THAT(window->events, IsEmpty());
    EXPECT_EQ(exposed, Zen2dRect(5, 6, 7, 8));
}

// When the user drags a corner, a part outside the size that the view knows would not be drawn.
TEST_F(RoutingTest, ALargerWindowIsNotExposedBeforeItsSizeIsKnown)
{
    const std::unique_ptr<Listener> window = open();
    Zen2dRegion drawn;
    window->view->onExpose(
        [](ZenView* view, const Zen2dRegion* region, void* all) {
            // Counts only what lies within the size that the view knows at this moment, as real
            // drawing would be clipped. An exposure delivered before the last resize is known
            // would leave the gathered box short of 240.
            Zen2dRect inside = view->bboxVisible();
            inside.intersection(region->box);
            static_cast<Zen2dRegion*>(all)->extendBy(inside);
        },
        &drawn);
    for (const unsigned int size : {200, 220, 240})
        XResizeWindow(director->display(), window->view->drawable(), size, size);
    dispatch();
    EXPECT_EQ(drawn.box.right(), 240);
    EXPECT_EQ(drawn.box.bottom(), 240);
}

TEST_F(RoutingTest, ExposuresAreGatheredAndNeverWaitedFor)
{
    const std::unique_ptr<Listener> window = open();
    window->view->onExpose(noteExposed, nullptr);
    const int counts[][3] = {{2, 1, 0}, {2, 1, 5}, {0, 0, 0}}; // one burst, one that never ends, and three bursts
    for (const auto& left : counts) {
        SCOPED_TRACE(left[2] ? "endless" : left[0] ? "one" : "three");
        exposed = {};
        XEvent first = exposure(window->view, 0, left[0]), second = exposure(window->view, 50, left[1]),
               third = exposure(window->view, 100, left[2]);
        // XPutBackEvent puts an event at the head of the queue, so the third goes in before the
        // second. The first is not queued but handed to the dispatcher directly.
        XPutBackEvent(director->display(), &third);
        XPutBackEvent(director->display(), &second);
        EXPECT_EQ(ZenDispatchEvent(&first), 1u);
        // The three boxes start at 0, 50 and 100 and are 10 wide, so together they reach to 110.
        // This also holds for the burst that announces five more: what is queued is taken, and
        // nothing is waited for.
        EXPECT_EQ(exposed, Zen2dRect(0, 0, 110, 10));
        EXPECT_EQ(director->hasEvents(), 0);
    }
}

TEST_F(RoutingTest, AViewGoesWithItsWindow)
{
    const std::unique_ptr<Listener> window = open();
    const ZenWatch<ZenView> watch(window->view);
    XSync(director->display(), False); // sends the requests for the window while it exists
    // Another client destroys the window, so the director learns of it only by the server's
    // notice. It must then delete the view, which empties the watch.
    XDestroyWindow(test::XServer::connection(), window->view->drawable());
    XSync(test::XServer::connection(), False);
    EXPECT_TRUE(waitUntil([&] { return !watch; }));
}

TEST_F(RoutingTest, AWindowThatIsBeingAskedIsNotAskedAgain)
{
    const std::unique_ptr<Listener> window = open();
    const auto clickOnClose = [](ZenView* view) {
        XEvent request{};
        request.xclient.type = ClientMessage;
        request.xclient.display = view->director()->display();
        request.xclient.window = view->drawable();
        request.xclient.data.l[0] = static_cast<long>(XInternAtom(request.xclient.display, "WM_DELETE_WINDOW", False));
        ZenViewManageEvent(view, &request);
    };
    // The callback below can't capture, but it can use a static variable. That lets it send
    // another request to close while the first is being answered.
    static std::function<void(ZenView*)> closes;
    closes = clickOnClose;
    int questions = 0;
    window->view->onQuit(
        [](ZenView* view, void* asked) {
            // While the question is open, both the second request and handleQuit() come back to
            // the same view. Without a guard each would ask again, and this would never end. The
            // guard has to be lifted afterwards, so that a later request asks anew.
            ++*static_cast<int*>(asked);
            closes(view);
            view->handleQuit(); // as the choice "Quit" in a menu does
        },
        &questions);
    clickOnClose(window->view);
    EXPECT_EQ(questions, 1);
    clickOnClose(window->view);
    EXPECT_EQ(questions, 2) << "the user had said no";
}

TEST_F(RoutingTest, AHandlerMayDeleteTheDirector)
{
    const std::unique_ptr<Listener> window = open();
    window->view->onInput(
        [](ZenView*, const ZenEvent&, void* owner) { static_cast<decltype(director)*>(owner)->reset(); }, &director);
    pointer.move(110, 110);
    pointer.click();
    dispatch();
    EXPECT_FALSE(director);
}

TEST_F(RoutingTest, EventsOfUnknownWindowsAreDropped)
{
    const std::unique_ptr<Listener> window = open();
    XEvent xevent = exposure(window->view, 0, 0);
    xevent.xexpose.window = 1;
    // On the director's own connection an unknown window gives 0. The same event on a foreign
    // connection gives 1, so the result alone doesn't say that a view got the event.
    EXPECT_EQ(ZenDispatchEvent(&xevent), 0u);
    xevent.xexpose.display = test::XServer::connection();
    EXPECT_EQ(ZenDispatchEvent(&xevent), 1u) << "another connection is none of our business";
}
