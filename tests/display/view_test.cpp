/*
 * Checks views against a real X server: their callbacks, lifetime, geometry, painting, stacking,
 * grabs and life in windows of others. A second connection often plays another program or the
 * window manager, and what it does reaches the director as events. Requests of the two connections
 * have no order between them, so tests synchronise one before they use the other. The base class
 * fails a test that prints anything unexpected, so an X error counts as a failure even where no
 * line checks for it.
 */
#include "silent.h"

#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/cursor.h>
#include <zen/makeup.h>
#include <zen/view.h>
#include <zen/watch.h>

#include <support/place.h>
#include <support/pointer.h>
#include <support/screen.h>

#include <gmock/gmock.h>

#include <X11/Xlib.h>

#include <string>
#include <utility>
#include <vector>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr test::Rgb kRed{255, 0, 0}, kBlue{0, 0, 255};

// The base class ends the director while the output is still captured, so views that a test leaves
// behind must also come to their end without a message.
class ViewTest : public SilentDisplayTest {
protected:
    // The windows have no frame, because there is no window manager.
    ZenView* open(const Zen2dRect& rect = {100, 100, 200, 100}, unsigned long shown = 1)
    {
        return new ZenView(director.get(), rect, "Test", ZenOverrideRedirect, shown);
    }
    ZenView* openPainted(const Zen2dRect& rect, const char* background)
    {
        ZenView* view = open(rect);
        view->setBackground(director->color(background, 0));
        view->erase(0);
        return view;
    }
    bool isSeen(const ZenView* view, int x, int y, test::Rgb colour)
    {
        // Asks repeatedly, as the pixel may change only some time after the drawing call.
        return waitUntil([&] { return screen.pixel(view->drawable(), x, y) == colour; });
    }
    void sync() { XSync(director->display(), False); }

    test::Screen screen;
};

Zen2dRect placeOf(const ZenView* view)
{
    const std::optional<test::Place> place = test::placeOf(view->drawable());
    // A window without a place gives an empty rectangle, so the comparison in the test fails.
    return place ? Zen2dRect(place->x, place->y, unsigned(place->width), unsigned(place->height)) : Zen2dRect();
}

// Shared because callbacks are plain functions without state. Each test that reads it clears it
// first.
std::vector<std::string> calls; // the callbacks below note their names here

// Each letter makes a function with an address of its own, by which removeQuit can tell the
// callbacks apart.
template<char Name>
void note(ZenView*, void*)
{
    calls.push_back({Name});
}

void noteName(ZenView* view, void*)
{
    calls.push_back(view->name());
}

void deleteView(ZenView* view, void*)
{
    delete view;
}

} // namespace

TEST_F(ViewTest, TheCallbackRegisteredLastIsCalledFirst)
{
    calls.clear();
    ZenView* view = open();
    view->onQuit(note<'a'>, nullptr);
    view->onQuit(note<'b'>, nullptr);
    view->onQuit(note<'a'>, nullptr);
    view->callQuit();
    // Takes away only the newest registration of a. The list a, b remains, and the second round
    // therefore calls b, then a.
    view->removeQuit(note<'a'>);
    view->callQuit();
    EXPECT_THAT(calls, ElementsAre("a", "b", "a", "b", "a"));
}

TEST_F(ViewTest, CallbacksMayChangeTheListThatIsCalled)
{
    calls.clear();
    ZenView* view = open();
    view->onQuit(note<'a'>, nullptr);
    view->onQuit(note<'b'>, nullptr);
    view->onQuit(
        [](ZenView* self, void*) {
            // This callback was registered last and so runs first. Removing b keeps it from being
            // called in the current round, and c, added during the round, has to wait for the next
            // one.
            self->removeQuit(note<'b'>);
            self->onQuit(note<'c'>, nullptr);
        },
        nullptr);
    view->callQuit();
    EXPECT_THAT(calls, ElementsAre("a"));
}

TEST_F(ViewTest, ACallbackMayDeleteTheView)
{
    calls.clear();
    ZenView* view = open();
    const ZenWatch<ZenView> watch(view);
    bool first = true;
    view->onQuit(note<'a'>, nullptr);
    view->onQuit(deleteView, nullptr);
    view->onQuit(
        [](ZenView* self, void* data) {
            // The flag stops the recursion. The outer round calls this function, which starts an
            // inner round; that one finds false here, goes on to deleteView and destroys the view.
            // Neither round may then go on to a, so only x is noted.
            if (std::exchange(*static_cast<bool*>(data), false))
                self->callQuit(); // deletes the view
        },
        &first);
    view->onDestroy(note<'x'>, nullptr);
    view->callQuit();
    EXPECT_FALSE(watch);
    EXPECT_THAT(calls, ElementsAre("x"));
}

TEST_F(ViewTest, AViewTakesItsChildrenAlong)
{
    calls.clear();
    // Fixes the number of the next view, so that the three are named v7, v8 and v9 in the order
    // they are made.
    _Zen_ViewCounter_ = 7;
    ZenView* view = open();
    ZenView* child = new ZenView(view, {10, 10, 50, 50}, 0, 1);
    ZenView* grandchild = new ZenView(child, {10, 10, 10, 10}, 0, 1);
    for (ZenView* each : {grandchild, view, child})
        each->onDestroy(noteName, nullptr);
    EXPECT_EQ(director->view("v8"), child);
    EXPECT_EQ(director->view("v10"), nullptr);
    EXPECT_EQ(director->view(nullptr), nullptr) << "windows of others have no name";
    delete view;
    // The parent's callback runs before those of its children, whatever the order in which they
    // were registered.
    EXPECT_THAT(calls, ElementsAre("v7", "v8", "v9"));
    EXPECT_EQ(director->view("v8"), nullptr);
}

TEST_F(ViewTest, AParentHearsOfItsChildren)
{
    struct Parent : ZenView {
        using ZenView::ZenView;
        void childNotifyAdd(ZenView* child) override { heard.emplace_back("+", child); }
        void childNotifyRemove(ZenView* child) override { heard.emplace_back("-", child); }
        std::vector<std::pair<std::string, ZenView*>> heard;
    } parent(director.get(), {100, 100, 200, 100}, "Test", ZenOverrideRedirect, 1);
    auto* const child = new ZenView(&parent, {10, 10, 50, 50}, 0, 1);
    delete child;
    // The child is gone by now; its address is only compared.
    EXPECT_THAT(parent.heard, ElementsAre(std::pair("+", child), std::pair("-", child)));
}

TEST_F(ViewTest, ADestroyCallbackMayDeleteWhatTheViewBelongsTo)
{
    ZenView* child = new ZenView(open(), {10, 10, 50, 50}, 0, 1);
    // Deleting the parent would delete its children too, among them the one whose deletion is
    // already under way. It must not be deleted twice.
    child->onDestroy([](ZenView* self, void*) { delete self->parent(); }, nullptr);
    delete child;

    child = new ZenView(open(), {10, 10, 50, 50}, 0, 1);
    // Gives the child a back buffer, so that its deletion has more to clear away after the
    // director is gone.
    child->useBitmap(1);
    child->onDestroy([](ZenView*, void* data) { static_cast<decltype(director)*>(data)->reset(); }, &director);
    delete child;
    EXPECT_FALSE(director);

    start();
    ZenView* parent = open();
    child = new ZenView(parent, {10, 10, 50, 50}, 0, 1);
    child->onDestroy([](ZenView*, void* data) { static_cast<decltype(director)*>(data)->reset(); }, &director);
    // Here the director ends while the parent is deleting its child, so both deletions have to
    // finish without it.
    delete parent;
    EXPECT_FALSE(director);
}

TEST_F(ViewTest, AWindowMayBeDestroyedWhileItsViewIsDeleted)
{
    ZenView* view = open();
    // Clears away the events of the window's creation, so that the callback below deals with those
    // of its end.
    sync();
    director->readAndDispatchEvents();
    view->onDestroy(
        [](ZenView* self, void*) { // as if the callback asked the user a question
            Display* other = test::XServer::connection();
            XSync(self->director()->display(), False); // sends the requests for the window while it exists
            XDestroyWindow(other, self->drawable());
            XSync(other, False);
            // Brings the news of the window's end to this connection, so that it can be
            // dispatched. The deletion then goes on for a window that no longer exists, and a
            // request for it would print an X error.
            XSync(self->director()->display(), False);
            self->director()->readAndDispatchEvents();
        },
        nullptr);
    delete view;
    EXPECT_FALSE(director->findView(view));
}

TEST_F(ViewTest, AMenuMayOutliveItsDirector)
{
    struct Menu : ZenView {
        using ZenView::ZenView;
        // This answer is what makes the view a menu for the library. The test keeps using it after
        // the director has ended and deletes it itself.
        unsigned long isAMenu() const override { return 1; }
    };
    auto* menu = new Menu(director.get(), {100, 100, 50, 50}, "Menu", ZenOverrideRedirect, 1);
    director->grab(menu);
    EXPECT_TRUE(menu->grab(nullptr));
    director.reset(); // as the choice in a menu may do; the menu then goes on as always
    menu->unGrab();
    menu->hide();
    EXPECT_FALSE(menu->isViewable());
    delete menu;
}

TEST_F(ViewTest, EventsDuringADestroyCallbackDoNotReachTheView)
{
    calls.clear();
    ZenView* view = open();
    view->onQuit(deleteView, nullptr);
    // If the quit reached the callbacks, deleteView would delete the view a second time.
    view->onDestroy([](ZenView* self, void*) { self->handleQuit(); }, nullptr);
    delete view;
    EXPECT_FALSE(director->findView(view));
}

TEST_F(ViewTest, MovesAndResizesItsWindow)
{
    ZenView* view = open({100, 50, 200, 100});
    EXPECT_EQ(placeOf(view), Zen2dRect(100, 50, 200, 100));
    // Nothing changes, so the answer is 0; a real change answers 1.
    EXPECT_EQ(view->move({100, 50}), 0u);
    EXPECT_EQ(view->resize(200, 100), 0u);
    EXPECT_EQ(view->moveResize({100, 50, 200, 100}), 0u);

    EXPECT_EQ(view->move({-20, 30}), 1u);
    sync();
    EXPECT_EQ(placeOf(view), Zen2dRect(-20, 30, 200, 100));
    // An X window cannot have a side of 0, so a height of 0 becomes 1.
    EXPECT_EQ(view->moveResize({40, 60, 80, 0}), 1u);
    sync();
    EXPECT_EQ(placeOf(view), Zen2dRect(40, 60, 80, 1));
    EXPECT_EQ(view->resize(0, 0), 1u);
    sync();
    EXPECT_EQ(placeOf(view), Zen2dRect(40, 60, 1, 1));
    EXPECT_EQ(view->bbox(), placeOf(view));
}

TEST_F(ViewTest, OnlyANewSizeIsAResize)
{
    ZenView* view = open({100, 50, 200, 100});
    std::vector<Zen2dRect> resizes;
    view->onResize(
        [](ZenView*, const Zen2dRect& from, const Zen2dRect& to, void* data) {
            static_cast<std::vector<Zen2dRect>*>(data)->assign({from, to});
        },
        &resizes);
    Display* other = test::XServer::connection();
    // Comes from another connection, as when a window manager moves the window. It changes the
    // position but must not call the resize callback.
    XMoveWindow(other, view->drawable(), 300, 200);
    XFlush(other);
    EXPECT_TRUE(waitUntil([&] { return view->position() == Zen2dPoint(300, 200); }));
    EXPECT_THAT(resizes, IsEmpty());
    XResizeWindow(other, view->drawable(), 50, 60);
    XFlush(other);
    EXPECT_TRUE(waitUntil([&] { return !resizes.empty(); }));
    // Both rectangles have the new position, because the move was already taken in before the size
    // changed.
    EXPECT_THAT(resizes, ElementsAre(Zen2dRect(300, 200, 200, 100), Zen2dRect(300, 200, 50, 60)));
    EXPECT_EQ(view->width(), 50u);
}

TEST_F(ViewTest, AChildKnowsWhichPartOfItItsParentShows)
{
    ZenView* parent = open({100, 50, 200, 100});
    ZenView* child = new ZenView(parent, {-10, 80, 60, 40}, 0, 1);
    // The parent cuts off 10 pixels on the left, and from row 80 only 20 rows remain above its
    // bottom edge at 100. On the screen the child starts at 100 - 10 and 50 + 80.
    EXPECT_EQ(child->bboxVisible(), Zen2dRect(10, 0, 50, 20));
    EXPECT_EQ(child->globalBBox(), Zen2dRect(90, 130, 60, 40));
    EXPECT_EQ(parent->bboxVisible(), Zen2dRect(0, 0, 200, 100));
}

TEST_F(ViewTest, IsHiddenUntilItIsShown)
{
    ZenView* view = open({100, 50, 200, 100}, 0);
    EXPECT_FALSE(view->isViewable());
    view->show();
    EXPECT_TRUE(view->isViewable());
    view->hide();
    EXPECT_FALSE(view->isViewable());
}

TEST_F(ViewTest, ShowsItsBackgroundWhereNothingIsDrawn)
{
    ZenView* view = openPainted({100, 50, 200, 100}, "red");
    EXPECT_TRUE(isSeen(view, 10, 10, kRed));
    view->setBackground(director->color("blue", 0));
    view->erase({0, 0, 20, 20}, 0);
    // An empty rectangle must paint nothing. XClearArea takes a width or height of 0 to mean as
    // far as the window's edge, which would turn the pixel at (60, 60) blue.
    view->erase({50, 50, 0, 0}, 0);
    view->erase({300, 0, 10, 10}, 0);
    EXPECT_TRUE(isSeen(view, 10, 10, kBlue));
    EXPECT_EQ(screen.pixel(view->drawable(), 60, 60), kRed);

    Zen2dRegion region(Zen2dRect(50, 50, 20, 20));
    // Only the exposed region is painted: (60, 60) lies inside it and turns blue, while (80, 60)
    // stays red.
    view->handleExpose(&region);
    EXPECT_TRUE(isSeen(view, 60, 60, kBlue));
    EXPECT_EQ(screen.pixel(view->drawable(), 80, 60), kRed);
}

// The application may take a while to draw the window anew, for example while the user drags a corner.
TEST_F(ViewTest, AResizedWindowKeepsWhatItShows)
{
    ZenView* view = openPainted({100, 50, 200, 100}, "red");
    ZenView* child = new ZenView(view, {50, 50, 20, 20}, 0, 1);
    ASSERT_TRUE(isSeen(view, 10, 10, kRed));
    view->setBackground(director->color("blue", 0));
    // The server must know the new background before the other connection resizes the window, or
    // the new area would be filled with red.
    sync();
    Display* other = test::XServer::connection();
    XResizeWindow(other, view->drawable(), 300, 200);
    XSync(other, False);
    // The test has dispatched no events since the resize, so this is what the server shows before
    // the application can draw: the old pixels at the top left, the background in the new area,
    // and the child where it was.
    EXPECT_EQ(screen.pixel(view->drawable(), 10, 10), kRed);
    EXPECT_EQ(screen.pixel(view->drawable(), 250, 150), kBlue);
    EXPECT_EQ(placeOf(child), Zen2dRect(150, 100, 20, 20));
}

TEST_F(ViewTest, ABackBufferFollowsTheWindow)
{
    ZenView* view = openPainted({100, 50, 200, 100}, "red");
    view->useBitmap(1);
    // Called directly, without a change to the real window, so that only the buffer has to follow.
    view->handleResize(view->bbox(), {100, 50, 300, 150});
    const ZenBitmap* buffer = view->backBuffer();
    ASSERT_TRUE(buffer);
    EXPECT_EQ(buffer->width(), 300u);
    EXPECT_EQ(buffer->height(), 150u);

    view->setBackground(director->color("blue", 0));
    view->erase(0);
    // Copies a corner that lies beyond the old size of 200 by 100. It was filled when the buffer
    // grew, while the background was still red, whereas the window itself has just been erased to
    // blue.
    view->bitblit(view->backgroundMakeUp(), buffer, {290, 140, 10, 10}, {5, 5}, 0, nullptr);
    EXPECT_TRUE(isSeen(view, 10, 10, kRed)) << "it is filled with the background";
    view->useBitmap(0);
    EXPECT_FALSE(view->backBuffer());
}

TEST_F(ViewTest, WhatIsDrawnTwiceWithTheGhostLeavesNoTrace)
{
    for (unsigned int properties : {0, int(Zen3dView)}) {
        SCOPED_TRACE(properties);
        ZenView* view = new ZenView(director.get(), {100, 50, 200, 100}, "Test", ZenOverrideRedirect | properties, 1);
        const auto draw = [&] {
            view->rectangle(view->ghostMakeUp(), {10, 10, 50, 50}, 1, nullptr);
            sync();
            return screen.picture(view->drawable()).pixels;
        };
        // Fills the upper 30 rows, so that the ghost's box, which starts at row 10, covers drawn
        // pixels as well as bare background.
        view->rectangle(director->defaultMakeUp(), {0, 0, 200, 30}, 1, nullptr);
        sync();
        const std::vector<test::Rgb> before = screen.picture(view->drawable()).pixels;
        EXPECT_NE(draw(), before);
        EXPECT_EQ(draw(), before);
    }
}

TEST_F(ViewTest, KeepsWhatItShows)
{
    ZenView* view = open();
    ZenCursor* cursor = director->positionToCursor(ZenPosition(ZenBottom | ZenRight));
    EXPECT_STREQ(cursor->name(), "bottom_right_corner");
    const long uses = cursor->uses();
    // Our own use keeps the cursor alive when the view lets go of it. The view adds one more, and
    // setting the same cursor again must not add another.
    cursor->use();
    view->setCursor(cursor);
    view->setCursor(cursor);
    EXPECT_EQ(cursor->uses(), uses + 2);
    view->setCursor(nullptr);
    EXPECT_EQ(cursor->uses(), uses + 1);

    ZenColor* colour = director->color("red", 0);
    const ZenCounted* makeUp = director->makeUpForeground(director->defaultMakeUp(), colour);
    view->setBackground(colour);
    // The one use is the view's, which shows that it holds the shared make-up and not a copy.
    EXPECT_EQ(makeUp->uses(), 1);
    EXPECT_EQ(view->backgroundMakeUp(), makeUp);
    // Keeps the colour alive while the view gives up its background, so that its count can still
    // be read.
    colour->use();
    view->setBackground(director->defaultBackground());
    EXPECT_NE(view->backgroundMakeUp(), makeUp);
    EXPECT_EQ(colour->uses(), 1) << "ours";
    colour->release();
}

TEST_F(ViewTest, TheDeepestViewUnderAPointIsFound)
{
    ZenView* below = open({100, 50, 200, 100});
    ZenView* child = new ZenView(below, {10, 10, 50, 50}, 0, 1);
    ZenView* above = open({130, 50, 200, 100});
    sync();
    // The window above starts at x = 130, so 120 reaches the child, which covers 110 to 159. At
    // 140 all three overlap, and the one on top wins until it is lowered.
    EXPECT_EQ(director->view({120, 70}), child);
    EXPECT_EQ(director->view({105, 70}), below);
    EXPECT_EQ(director->view({140, 70}), above);
    EXPECT_EQ(director->view({900, 900}), nullptr);
    above->lower();
    EXPECT_EQ(director->view({140, 70}), child);
}

// A window manager takes down the frame of a dialog some time after the dialog was answered.
TEST_F(ViewTest, TheViewBelowAWindowThatVanishesMeanwhileIsFound)
{
    ZenView* view = open({100, 50, 200, 100});
    sync();
    Display* other = test::XServer::connection();
    // Static because Xlib takes a plain function, which cannot capture a local variable.
    static Window frame;
    frame = XCreateSimpleWindow(other, DefaultRootWindow(other), 100, 50, 200, 100, 0, 0, 0);
    XMapWindow(other, frame);
    XSync(other, False);
    XSetAfterFunction(director->display(), [](Display* display) { // called when the server has named the frame
        // Removes itself first, so that it runs after one request only. The director has then been
        // told of a frame that no longer exists, and it must go on to the view below without
        // printing an error.
        XSetAfterFunction(display, nullptr);
        XDestroyWindow(test::XServer::connection(), frame);
        return XSync(test::XServer::connection(), False);
    });
    EXPECT_EQ(director->view({120, 70}), view);
}

TEST_F(ViewTest, AGrabBringsThePointersEventsFromEverywhere)
{
    ZenView* view = open({100, 50, 200, 100});
    std::vector<Zen2dPoint> presses;
    view->onInput(
        [](ZenView*, const ZenEvent& event, void* data) {
            if (event.type == ZenButtonDown)
                static_cast<std::vector<Zen2dPoint>*>(data)->emplace_back(event.x, event.y);
        },
        &presses);
    ASSERT_TRUE(view->grab(nullptr));
    test::Pointer pointer;
    pointer.move(90, 400);
    pointer.click();
    EXPECT_TRUE(waitUntil([&] { return !presses.empty(); }));
    // The pointer is outside the view, and places are relative to its corner: 90 - 100 and 400 -
    // 50.
    EXPECT_THAT(presses, ElementsAre(Zen2dPoint(-10, 350)));

    Display* other = test::XServer::connection();
    const auto grabElsewhere = [&] {
        return XGrabPointer(other, DefaultRootWindow(other), False, 0, GrabModeAsync, GrabModeAsync, 0, 0, CurrentTime);
    };
    EXPECT_EQ(grabElsewhere(), AlreadyGrabbed);
    view->unGrab();
    // The release must reach the server before the other connection asks for the pointer.
    sync();
    EXPECT_EQ(grabElsewhere(), GrabSuccess);
    EXPECT_FALSE(view->grab(nullptr));
    XUngrabPointer(other, CurrentTime);
    XSync(other, False);
}

TEST_F(ViewTest, LeavesTheEventsOfAnotherToolkitAlone)
{
    Display* shared = director->display();
    const Window window = XCreateSimpleWindow(shared, DefaultRootWindow(shared), 300, 200, 100, 100, 0, 0, 0);
    // XSelectInput replaces the whole event mask that a connection has on a window. The view
    // shares this connection, so it has to add its events to those already selected.
    XSelectInput(shared, window, PropertyChangeMask);
    const ZenView adopted(director.get(), reinterpret_cast<void*>(window));
    XWindowAttributes attributes;
    XGetWindowAttributes(shared, window, &attributes);
    EXPECT_TRUE(attributes.your_event_mask & PropertyChangeMask);
    EXPECT_TRUE(attributes.your_event_mask & ButtonPressMask);
}

TEST_F(ViewTest, LivesInWindowsOfOthers)
{
    Display* other = test::XServer::connection();
    const Window window = XCreateSimpleWindow(other, DefaultRootWindow(other), 300, 200, 100, 100, 0, 0, 0);
    // The server lets only one client select button presses on a window. Now that the other
    // program has them, a view that adopts the window must do without and cause no error.
    XSelectInput(other, window, ButtonPressMask);
    XMapWindow(other, window);
    XSync(other, False);
    void* const handle = reinterpret_cast<void*>(window);

    ZenView* inside = new ZenView(director.get(), handle, {10, 10, 20, 20}, 0, 1);
    inside->setBackground(director->color("red", 0));
    inside->erase(0);
    EXPECT_TRUE(isSeen(inside, 5, 5, kRed));
    ZenView* adopted = new ZenView(director.get(), handle);
    EXPECT_EQ(adopted->bbox(), Zen2dRect(300, 200, 100, 100));
    delete adopted;
    // Deleting a view that adopted a window must leave the window alone, or the view inside would
    // be gone with it.
    EXPECT_TRUE(inside->isViewable());

    adopted = new ZenView(director.get(), handle);
    const ZenWatch<ZenView> watchInside(inside), watchAdopted(adopted);
    sync(); // no request for the window may come after its end
    XDestroyWindow(other, window);
    XFlush(other);
    // When the foreign window ends, both views are deleted: the one that adopted it and the one
    // inside it.
    EXPECT_TRUE(waitUntil([&] { return !watchInside && !watchAdopted; }));
}
