/*
 * Drives top-level windows through a window manager and checks where they end up, framed or not,
 * after moves, resizes, hiding, iconifying and reparenting. The ManagerTest fixture keeps a test
 * window manager beside the director, while a few tests on the plain DisplayTest play the manager
 * themselves over a second connection. Requests pass through the X server and the manager, so a
 * test changes a view and then polls with waitUntil until the expected state shows. What the view
 * believes is compared with what the server says, since the two can differ while notices are under
 * way.
 */
#include "display/manager.h"
#include "fixture.h"

#include <zen/canvas.h>
#include <zen/dialog.h>
#include <zen/view.h>

#include <support/place.h>
#include <support/windowmanager.h>

#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/Xutil.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <string>
#include <thread>

namespace {

// Windows with frames around them.
class ManagerTest : public DisplayTest {
protected:
    // The last argument of the constructor shows the view at once; tests that need it hidden first
    // build their own with 0.
    ZenView* open(unsigned int properties = 0)
    {
        return new ZenView(director.get(), {300, 200, 200, 100}, "Letters", properties, 1);
    }
    Display* display() const { return director->display(); }
    // Asks the server, not the view. A window manager that frames a window makes the frame its
    // parent, so a parent other than the root means framed. A view that was reparented into
    // another view would count as framed too; such a test has to use ZenFrameAround.
    bool isFramed(const ZenView* view) const
    {
        Window root, parent, *children = nullptr;
        unsigned int count;
        XQueryTree(display(), view->drawable(), &root, &parent, &children, &count);
        XFree(children);
        return parent != root;
    }
    // Sends a client message to the root window, the usual way for programs to ask a window
    // manager for something. The two substructure masks bring it to the client that has selected
    // them on the root, which is the manager. The values in data fill the five longs of a format
    // 32 message, and are zero if left out. XSendEvent only queues the request, so it has to be
    // followed by something that flushes.
    void askManager(const ZenView* view, const char* message, const std::array<long, 5>& data = {})
    {
        XEvent event{};
        event.xclient.type = ClientMessage;
        event.xclient.window = view->drawable();
        event.xclient.message_type = XInternAtom(display(), message, False);
        event.xclient.format = 32;
        std::copy(data.begin(), data.end(), event.xclient.data.l);
        XSendEvent(display(), DefaultRootWindow(display()), False, SubstructureRedirectMask | SubstructureNotifyMask,
                   &event);
    }

    // Belongs to the fixture object, so each test gets a manager of its own.
    test::WindowManager manager;
};

// As a window manager does with the windows that it has taken over.
void mark(Display* manager, Window window)
{
    const Atom state = XInternAtom(manager, "WM_STATE", False);
    // The property has two items, the state and the icon window. Xlib takes format 32 data as an
    // array of long, even where a long has 64 bits.
    const long normal[] = {NormalState, None};
    XChangeProperty(manager, window, state, state, 32, PropModeReplace, reinterpret_cast<const unsigned char*>(normal),
                    2);
    // The mark has to be at the server before the caller goes on, since the tests depend on
    // whether it comes before or after other requests.
    XSync(manager, False);
}

} // namespace

TEST_F(ManagerTest, AFramedWindowKnowsItsPlaceOnTheScreen)
{
    ZenView* view = open();
    // Window managers differ in whether the border counts.
    const auto isNear = [](const Zen2dPoint& a, const Zen2dPoint& b) {
        return std::abs(a.x - b.x) <= 1 && std::abs(a.y - b.y) <= 1;
    };
    // The position may be off by a pixel, but the width must be equal. If the server gives no
    // place, this counts as no agreement and the polling goes on.
    const auto agrees = [&] {
        const std::optional<test::Place> place = test::placeOf(view->drawable());
        return place && isNear(view->position(), {place->x, place->y}) && int(view->width()) == place->width;
    };
    EXPECT_TRUE(waitUntil([&] { return isFramed(view) && view->isViewable() && agrees(); }));
    const Zen2dPoint before = view->position();
    // The view asked for y 200. A value above 210 shows that the title bar has pushed it down and
    // that the view has noticed.
    EXPECT_GT(before.y, 210) << "below the title";

    // A notice of the earlier size may still come, and the view believes it until the next notice.
    view->resize(250, 150);
    EXPECT_TRUE(waitUntil([&] { return view->width() == 250 && isNear(view->position(), before) && agrees(); }));
    // A view made from the id of an existing window has seen none of the earlier notices, so it
    // must work out its place by asking.
    const ZenView adopted(director.get(), reinterpret_cast<void*>(view->drawable()));
    EXPECT_TRUE(isNear(adopted.position(), before));

    // Only x changes, by 50, while y is the one that the view itself reports. If the height of the
    // title were added again, the window would land lower than before.
    const Zen2dPoint beside(view->position().x + 50, view->position().y);
    view->move(beside);
    EXPECT_TRUE(waitUntil([&] { return isNear(view->position(), beside) && agrees(); })) << "the title came in between";
    // Compared exactly, without the tolerance of isNear, because even one pixel would add up over
    // repeated moves.
    const std::optional<test::Place> place = test::placeOf(view->drawable());
    EXPECT_EQ(Zen2dPoint(place->x, place->y), beside) << "or it creeps each time that a program asks and moves";
}

TEST_F(ManagerTest, AMovedWindowOpensAgainWhereItWasHidden)
{
    ZenView* view = open();
    // All three conditions are needed: the frame is known, the window is on the screen, and the
    // view has taken in its shift below the title.
    const auto isManaged = [&] { return ZenFrameAround(view) && view->isViewable() && view->position().y > 210; };
    EXPECT_TRUE(waitUntil(isManaged)); // the window manager says so only after the frame has appeared
    view->move({500, 400});
    std::optional<test::Place> before;
    // The assignment inside the condition keeps the last place that was read, which is the one to
    // compare with after the window has been hidden and shown.
    EXPECT_TRUE(waitUntil([&] { return (before = test::placeOf(view->drawable()))->x >= 500; }));
    view->hide();
    EXPECT_TRUE(waitUntil([&] { return !isFramed(view); }));
    // Some window managers leave a hidden window here, others move it.
    XMoveWindow(test::XServer::connection(), view->drawable(), 480, 380);
    // The server must have carried out this foreign move before the view is shown. The window then
    // lies at 480, 380, and opening it wherever it happens to lie would fail the test.
    XSync(test::XServer::connection(), False);
    view->show();
    EXPECT_TRUE(waitUntil([&] { return isFramed(view) && view->isViewable(); }));
    const std::optional<test::Place> after = test::placeOf(view->drawable());
    EXPECT_EQ(Zen2dPoint(after->x, after->y), Zen2dPoint(before->x, before->y));
}

TEST_F(ManagerTest, AWindowThatIsMovedBeforeItIsShownOpensThere)
{
    const Zen2dRect wanted(300, 200, 200, 100);
    // The rectangle made goes to the constructor, moved is asked for before the first show, and y
    // is the expected top of the window inside its frame. A y of 0 means that the frame touches
    // the top of the screen, so the window itself lies lower by the height of the title.
    const struct {
        const char* name;
        Zen2dRect made, moved;
        int y;
    } cases[] = {
        {"made elsewhere", {50, 60, 200, 100}, wanted, 200},
        {"made there", wanted, wanted, 200},
        {"made there with another size", {300, 200, 80, 70}, wanted, 200},
        {"its title would be above the screen", wanted, {300, 3, 200, 100}, 0},
        {"all of it would be above the screen", wanted, {300, -400, 200, 100}, 0},
    };
    for (const auto& [name, made, moved, y] : cases) {
        SCOPED_TRACE(name);
        ZenView view(director.get(), made, "Letters", 0, 0);
        view.moveResize(moved);
        for (int i = 0; i < 2; ++i) { // once more after it was hidden
            view.show();
            const auto isInPlace = [&] {
                const std::optional<ZenFrameWidths> frame = ZenFrameAround(&view);
                // With y 0 and a title of 20 pixels, say, the expected place is 300, 20. The test
                // for a missing frame comes first so that an empty optional is not read; the next
                // line then fails and the polling goes on.
                const Zen2dRect place(300, y > 0 || !frame ? y : frame->top, 200, 100);
                return frame && frame->top > 0 && view.globalBBox() == place && view.bbox() == place;
            };
            EXPECT_TRUE(waitUntil(isInPlace)) << "not at " << view.position().x << ", " << view.position().y;
            const Zen2dRect before = view.bbox();
            view.hide();
            EXPECT_TRUE(waitUntil([&] { return !isFramed(&view); }));
            // Handles the notices that came from losing the frame. They must not change the place
            // that the view reports.
            dispatch();
            EXPECT_EQ(view.bbox(), before) << "programs also store the places of hidden windows";
            EXPECT_EQ(view.globalBBox(), before);
            // Gives the view the place that it reported itself, as a program does that restores a
            // stored place. The second round must end at the same spot, not one title lower.
            view.move(before);
        }
    }
}

TEST_F(ManagerTest, ADialogIsPlacedWithItsFrame)
{
    ZenDialog dialog(director.get(), {50, 60, 200, 100}, "Letters");
    dialog.move({300, 200});
    dialog.show();
    EXPECT_TRUE(waitUntil([&] { return ZenFrameAround(&dialog) && dialog.isViewable(); }));
    const std::optional<test::Place> place = test::placeOf(dialog.drawable());
    // A moved dialog counts its frame in: y 200 is the top of the frame, and the window lies below
    // the title, at 220 if that has 20 pixels. The views in the test above were moved to the place
    // of the window itself.
    EXPECT_EQ(place->y, 200 + ZenFrameAround(&dialog)->top);
}

TEST_F(ManagerTest, AMaximisedWindowThatIsHiddenOpensAgainInItsOwnPlace)
{
    ZenView view(director.get(), {50, 60, 200, 100}, "Letters", 0, 0);
    view.move({300, 200});
    view.show();
    EXPECT_TRUE(waitUntil([&] { return ZenFrameAround(&view) && view.isViewable(); }));
    // The leading 1 asks the manager to add the states that follow. Both directions go into one
    // message, so the window is maximised in a single step.
    askManager(&view, "_NET_WM_STATE",
               {1, long(XInternAtom(display(), "_NET_WM_STATE_MAXIMIZED_VERT", False)),
                long(XInternAtom(display(), "_NET_WM_STATE_MAXIMIZED_HORZ", False))});
    // The view was 200 wide and nobody resized it here, so such a width can only come from the
    // manager.
    EXPECT_TRUE(waitUntil([&] { return view.width() > 1000; }));
    view.hide();
    const Zen2dRect place(300, 200, 200, 100);
    // The maximised size must not replace the window's own. As soon as the frame is gone, the view
    // has to report the place from before it was maximised.
    EXPECT_TRUE(waitUntil([&] { return !isFramed(&view) && view.bbox() == place; })) << "programs store this";
    view.show();
    EXPECT_TRUE(waitUntil([&] { return ZenFrameAround(&view) && view.isViewable(); }));
    EXPECT_EQ(view.globalBBox(), place);
}

TEST_F(ManagerTest, AWindowThatIsMovedRightAfterItIsShownGetsThere)
{
    for (int i = 0; i < 5; ++i) { // however far the window manager has come
        ZenView view(director.get(), {50, 60, 200, 100}, "Letters", 0, 1);
        // Brings the request to show the window to the server before the pause begins; otherwise
        // the pause would not give the manager a head start.
        XSync(display(), False);
        // Pauses for 0, 2, 4, 6 and 8 milliseconds, so the move meets the manager at different
        // stages of framing the window.
        usleep(static_cast<useconds_t>(i) * 2000);
        view.move({300, 200});
        const auto isInPlace = [&] { return isFramed(&view) && view.globalBBox() == Zen2dRect(300, 200, 200, 100); };
        EXPECT_TRUE(waitUntil(isInPlace)) << view.globalBBox().x << ", " << view.globalBBox().y;
    }
}

// The window manager is still busy with the earlier requests.
TEST_F(ManagerTest, AWindowThatIsHiddenAndShownAtOnceKeepsItsPlace)
{
    // Each view starts with 180 by 90 at 50, 60, and each change asks for 200 by 100 at 300, 200.
    // Both the size and the place must therefore survive the hiding.
    const struct {
        const char* name;
        void (*change)(ZenView& view);
    } cases[] = {
        {"just moved",
         [](ZenView& view) {
             view.resize(200, 100), view.move({300, 200});
         }},
        {"just hidden and shown",
         [](ZenView& view) {
             view.moveResize({300, 200, 200, 100}), view.hide(), view.show();
         }},
    };
    for (const auto& [name, change] : cases) {
        SCOPED_TRACE(name);
        ZenView view(director.get(), {50, 60, 180, 90}, "Letters", 0, 1);
        EXPECT_TRUE(waitUntil([&] { return ZenFrameAround(&view) && view.isViewable(); }));
        // Nothing is awaited between the change and the next two calls, so they go out before the
        // view has heard how the change went. In the second case the window is hidden and shown
        // twice in a row.
        change(view);
        view.hide();
        view.show();
        const auto isInPlace = [&] { return isFramed(&view) && view.globalBBox() == Zen2dRect(300, 200, 200, 100); };
        EXPECT_TRUE(waitUntil(isInPlace)) << view.globalBBox().x << ", " << view.globalBBox().y;
    }
}

// Some window managers overlook a window that comes back before they have removed their mark.
TEST_F(DisplayTest, AHiddenWindowComesBackWhenItsManagerHasDoneWithIt)
{
    ZenView view(director.get(), {300, 200, 200, 100}, "Letters", 0, 1);
    EXPECT_TRUE(waitUntil([&] { return view.isViewable(); }));
    // The test acts as window manager through a connection of its own, since the server does not
    // redirect the requests of the client that selected the redirection.
    const std::unique_ptr<Display, int (*)(Display*)> manager(XOpenDisplay(nullptr), XCloseDisplay);
    // From here on, showing a top-level window from another connection only makes a MapRequest for
    // this one. The view has to be viewable before that, as nobody would answer its request yet.
    XSelectInput(manager.get(), DefaultRootWindow(manager.get()), SubstructureRedirectMask | SubstructureNotifyMask);
    XSelectInput(manager.get(), view.drawable(), PropertyChangeMask);
    const Atom state = XInternAtom(manager.get(), "WM_STATE", False);
    // In the first round the manager removes its mark when the window is hidden, and the view must
    // come back after that. In the second round the mark stays, and the view must come back all
    // the same.
    for (const bool hangs : {false, true}) {
        mark(manager.get(), view.drawable());
        // Throws away the events so far. The notice about the mark that was just set would
        // otherwise look like its removal and clear isMarked.
        XSync(manager.get(), True);
        bool isMarked = true;
        // Collects events until the view asks to be shown, then grants the request. So isMarked
        // tells whether the mark was left alone up to that moment.
        std::thread manages([&] {
            for (XEvent event{}; event.type != MapRequest;) {
                XNextEvent(manager.get(), &event);
                if (event.type == UnmapNotify && !hangs)
                    XDeleteProperty(manager.get(), view.drawable(), state);
                isMarked &= event.type != PropertyNotify || event.xproperty.atom != state;
            }
            XMapWindow(manager.get(), view.drawable());
            XFlush(manager.get());
        });
        view.hide();
        view.show();
        EXPECT_TRUE(waitUntil([&] { return view.isViewable(); }));
        // The thread writes isMarked, so it must have ended before the value is read.
        manages.join();
        EXPECT_EQ(isMarked, hangs);
    }
}

// Some window managers mark a window before they show it, and lose a request to hide it that comes in between.
TEST_F(DisplayTest, AWindowThatIsHiddenWhileItsManagerOpensItGoes)
{
    const std::unique_ptr<Display, int (*)(Display*)> manager(XOpenDisplay(nullptr), XCloseDisplay);
    XSelectInput(manager.get(), DefaultRootWindow(manager.get()), SubstructureRedirectMask | SubstructureNotifyMask);
    XSync(manager.get(), False);
    const auto open = [&](int pause) { // in milliseconds; returns how long it took
        ZenView view(director.get(), {300, 200, 200, 100}, "Letters", 0, 0);
        const int begin = ZenGetTime();
        int took = 0;
        // Waits for the request to show the window, marks it and maps it only after the pause. The
        // hide call of the test falls into this gap. Discarding the queued events in between plays
        // the manager that loses such a request.
        std::thread opens([&] {
            for (XEvent event{}; event.type != MapRequest;)
                XNextEvent(manager.get(), &event);
            mark(manager.get(), view.drawable());
            usleep(pause * 1000);
            XSync(manager.get(), True);
            XMapWindow(manager.get(), view.drawable());
            XSync(manager.get(), False);
            took = ZenGetTime() - begin;
        });
        view.show();
        view.hide();
        // The thread waits for the request to show the window. If that were still in the buffer of
        // this connection, the join would never return.
        XFlush(director->display());
        opens.join();
        // A run under 50 milliseconds must leave the window hidden without any event being
        // handled. A slower run proves nothing here and has only the next check to pass.
        EXPECT_TRUE(took >= 50 || !view.isViewable()) << "also if the program has no time for events now";
        EXPECT_TRUE(waitUntil([&] { return !view.isViewable(); }));
        return took;
    };
    // Tries again, at most 20 times, until one run took less than 50 milliseconds, so that a busy
    // machine does not leave the strict check unused.
    for (int tries = 0; tries < 20 && open(10) >= 50; ++tries) {
    }
    open(100); // nobody waits so long
}

TEST_F(DisplayTest, AHiddenWindowMayBeOpenedByOthers)
{
    ZenView view(director.get(), {300, 200, 200, 100}, "Letters", 0, 1);
    view.hide();
    director->queryPointer();
    dispatch();
    // The view did not ask for this, and its own hiding was over before. Unlike in the test above,
    // where a late manager brings the window back, it must accept this and not hide the window
    // again.
    XMapWindow(director->display(), view.drawable()); // as programs do that take it into their own windows
    director->queryPointer();
    dispatch();
    EXPECT_TRUE(view.isViewable());
}

TEST_F(ManagerTest, AWindowMovesOutOfItsFrameIntoAnotherWindow)
{
    ZenView *const desk = open(), *const page = open();
    // Both frames must be there first, or the page would not be leaving one.
    EXPECT_TRUE(waitUntil([&] { return ZenFrameAround(desk) && ZenFrameAround(page) && page->isViewable(); }));
    page->reparent(desk, {20, 30});
    EXPECT_TRUE(waitUntil([&] { return !ZenFrameAround(page) && page->isViewable(); }));
    // X places a child by the outer corner of its border, so the inside of the page begins one
    // border width further in than the 20 pixels asked for.
    EXPECT_EQ(page->globalBBox().x - desk->globalBBox().x, 20 + int(page->borderWidth()));
}

TEST_F(ManagerTest, AWindowStateOfAnotherFormatIsIgnored)
{
    // Override-redirect keeps the manager away from the window, so the property written below
    // stays as the test sets it.
    const ZenView view(director.get(), {300, 200, 200, 100}, "Letters", ZenOverrideRedirect, 1);
    const Atom state = XInternAtom(display(), "WM_STATE", False);
    const unsigned char iconic[] = {IconicState};
    // One item of 8 bits holds the value for iconic, but a proper state has items of 32 bits. The
    // view has to look at the format before it trusts the value.
    XChangeProperty(display(), view.drawable(), state, state, 8, PropModeReplace, iconic, 1);
    EXPECT_FALSE(view.isIconified());
}

TEST_F(ManagerTest, AFramedWindowOfAnotherProgramStaysInItsPlaceWhenItGrows)
{
    Display* other = test::XServer::connection();
    const Window window = XCreateSimpleWindow(other, DefaultRootWindow(other), 300, 200, 100, 100, 0, 0, 0);
    XMapWindow(other, window);
    XFlush(other);
    // The window was created at y 200, so a greater value shows that the manager has framed it.
    EXPECT_TRUE(waitUntil([&] { return test::placeOf(window)->y > 200; })) << "below the title";
    {
        // The block ends the view before its window is destroyed below.
        const ZenView adopted(director.get(), reinterpret_cast<void*>(window));
        const Zen2dPoint before = adopted.position();
        XResizeWindow(other, window, 250, 150);
        XFlush(other);
        EXPECT_TRUE(waitUntil([&] { return adopted.width() == 250; }));
        EXPECT_EQ(adopted.position(), before);
    }
    XDestroyWindow(other, window);
}

TEST_F(ManagerTest, AWindowWithoutAFrameIsLeftAlone)
{
    ZenView* menu = open(ZenOverrideRedirect);
    // Opened second as a signal: once it has its frame, the manager has also come past the menu,
    // whose requests were sent earlier.
    ZenView* framed = open();
    EXPECT_TRUE(waitUntil([&] { return isFramed(framed) && framed->isViewable(); }));
    EXPECT_FALSE(isFramed(menu));
    EXPECT_EQ(menu->globalBBox(), Zen2dRect(300, 200, 200, 100));
}

TEST_F(ManagerTest, TheCloseButtonCallsTheQuitCallbacks)
{
    ZenView* view = open();
    EXPECT_TRUE(waitUntil([&] { return isFramed(view); }));
    bool quit = false;
    // The callback deletes the view, so the pointer must not be used after the message has
    // arrived. Only the flag on the stack tells that it ran.
    view->onQuit(
        [](ZenView* self, void* data) {
            *static_cast<bool*>(data) = true;
            delete self;
        },
        &quit);
    askManager(view, "_NET_CLOSE_WINDOW");
    EXPECT_TRUE(waitUntil([&] { return quit; }));
}

TEST_F(ManagerTest, WindowsAreIconifiedAndComeBack)
{
    ZenView* view = open();
    EXPECT_TRUE(waitUntil([&] { return isFramed(view) && view->isViewable(); }));
    EXPECT_FALSE(view->isIconified());
    view->iconify();
    EXPECT_TRUE(waitUntil([&] { return view->isIconified() && !view->isViewable(); }));
    view->show();
    EXPECT_TRUE(waitUntil([&] { return !view->isIconified() && view->isViewable(); }));
}

TEST_F(ManagerTest, AnIconLeavesTheOtherHintsAsTheyAre)
{
    ZenView* view = open();
    ZenBitmap* icon = new ZenBitmap(view, 16, 16, 1);
    ZenBitmap* mask = new ZenBitmap(view, 16, 16, 1);
    // The test's own lock keeps the mask alive when the view drops it. A count of one at the end
    // shows that the view has given up its hold.
    mask->lock();
    // Copies the hints so that the memory from Xlib can be freed at once. A window without hints
    // reads as all zero.
    const auto hints = [&] {
        XWMHints* read = XGetWMHints(display(), view->drawable());
        const XWMHints copy = read ? *read : XWMHints{};
        XFree(read);
        return copy;
    };
    view->iconBitmap(icon, mask);
    // The input and state hints date from the opening of the window; the icon must add its two
    // flags to them and not overwrite the set.
    EXPECT_EQ(hints().flags, InputHint | StateHint | IconPixmapHint | IconMaskHint);
    EXPECT_EQ(hints().input, True);
    EXPECT_EQ(hints().icon_pixmap, icon->drawable());
    EXPECT_EQ(hints().icon_mask, mask->drawable());
    view->iconBitmap(icon, nullptr);
    // Leaving out the mask takes away its flag alone.
    EXPECT_EQ(hints().flags, InputHint | StateHint | IconPixmapHint);
    EXPECT_EQ(mask->locks(), 1u);
    mask->unLock();
}

TEST_F(ManagerTest, TheTitleNamesTheWindow)
{
    ZenView* view = open(ZenTransient);
    const auto text = [&](Atom property) {
        XTextProperty value{};
        XGetTextProperty(display(), view->drawable(), &value, property);
        const std::string result = value.value ? reinterpret_cast<char*>(value.value) : "";
        XFree(value.value);
        return result;
    };
    EXPECT_EQ(text(XA_WM_NAME), "Letters");
    EXPECT_EQ(text(XA_WM_ICON_NAME), "Letters");
    // This property holds two strings, each with a closing null. Reading it as a C string gives
    // the first one only.
    EXPECT_EQ(text(XA_WM_CLASS), "Letters");
    view->setTitle("Mail");
    view->setIconTitle("3 new");
    EXPECT_EQ(text(XA_WM_NAME), "Mail");
    EXPECT_EQ(text(XA_WM_ICON_NAME), "3 new");

    Window above = 0;
    EXPECT_TRUE(XGetTransientForHint(display(), view->drawable(), &above));
    // As long as no other window is named, a transient view belongs to the root window.
    EXPECT_EQ(above, DefaultRootWindow(display()));
    ZenView* other = open();
    view->setTopMost(other);
    XGetTransientForHint(display(), view->drawable(), &above);
    EXPECT_EQ(above, other->drawable());
}
