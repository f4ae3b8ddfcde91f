/*
 * Drives a ZenDirector against a running X server and checks what it hands out, how it reports
 * errors and what it takes with it when it closes. The fixture holds the director under test, and
 * start() opens a new one, so whatever a director reads while opening (X resources, visuals, free
 * descriptors) has to be arranged before that call. Tests that end the program run in a child
 * process. Many expectations compare pointers, because a director answers equal requests with the
 * same colour, font or make-up object.
 */
#include "fixture.h"

#include "display/pixels.h"

#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/cursor.h>
#include <zen/font.h>
#include <zen/makeup.h>
#include <zen/messages.h>
#include <zen/timer.h>
#include <zen/view.h>

#include <support/pointer.h>
#include <support/screen.h>

#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/Xutil.h>

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <dlfcn.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {

// The X resources that users write. A director reads them when it opens the display.
void setResources(const char* text)
{
    // Written over the test server's own connection, so that it works before any director exists.
    Display* display = test::XServer::connection();
    XChangeProperty(display, DefaultRootWindow(display), XA_RESOURCE_MANAGER, XA_STRING, 8, PropModeReplace,
                    reinterpret_cast<const unsigned char*>(text), static_cast<int>(std::strlen(text)));
    // The director opens another connection, and the server keeps no order between two
    // connections. Waiting here makes sure that the new text is in place before a director asks
    // for it.
    XSync(display, False);
}

// Counts its living instances in an int of the test, which must outlive them. A count above 0
// tells of a leak, one below 0 of a second deletion.
struct Job : ZenWorkProcedure {
    explicit Job(int& living) : living(living) { ++living; }
    ~Job() override { --living; }

    int& living;
};

// Counts like Job. activate() does nothing, since only the lifetime of the timer matters here.
struct Alarm : ZenTimer {
    Alarm(ZenDirector* director, int& living) : ZenTimer(director, 0, 1), living(living) { ++living; }
    ~Alarm() override { --living; }
    void activate() override {}

    int& living;
};

// Switches the replacement of XGetVisualInfo below. It is true only while a director starts, so
// other lookups get the server's real answer.
bool offersPalettes = false;

} // namespace

// No virtual screen of 24 bits also offers windows with a palette. The usual visual stands in for one with a palette.
extern "C" XVisualInfo* XGetVisualInfo(Display* display, long mask, XVisualInfo* wanted, int* count)
{
    // This definition hides the one in Xlib for the whole program. RTLD_NEXT finds the hidden one;
    // calling XGetVisualInfo by name would recurse without end.
    static const auto original = reinterpret_cast<decltype(&XGetVisualInfo)>(dlsym(RTLD_NEXT, "XGetVisualInfo"));
    // c_class has a meaning only if the mask names it, so the mask is tested first. Requests for
    // other classes pass through unchanged.
    if (!offersPalettes || !(mask & VisualClassMask) || wanted->c_class != PseudoColor)
        return original(display, mask, wanted, count);
    XVisualInfo usual{};
    // The visual's number is the only field that has to be filled, as the mask in the next call
    // names no other.
    usual.visualid = XVisualIDFromVisual(DefaultVisual(display, DefaultScreen(display)));
    return original(display, VisualIDMask, &usual, count);
}

TEST_F(DisplayTest, ObjectsThatNobodyDressedLookLikeTheDefaults)
{
    EXPECT_EQ(director->defaultBackground(), director->color("grey", 0));
    EXPECT_EQ(director->defaultForeground(), director->color("black", 0));
    EXPECT_EQ(director->font("default"), director->defaultFont());
    EXPECT_GT(director->defaultFont()->bbox("text", 0, 0).w, 0u);
    EXPECT_EQ(director->pattern("solid"), director->defaultPattern());
    // An unknown name yields the default style rather than null.
    EXPECT_EQ(director->lineStyle("no such style"), director->defaultLineStyle());
    EXPECT_EQ(director->cursor("default"), director->defaultCursor());

    const ZenMakeUp* plain = director->defaultMakeUp();
    EXPECT_EQ(plain->background(), director->defaultBackground());
    EXPECT_EQ(plain->foreground(), director->defaultForeground());
    EXPECT_EQ(plain->font(), director->defaultFont());
    EXPECT_EQ(plain->lineWidth(), 0);
    // Make-ups are shared: asking for the default one with a line width of 4 returns the very
    // object that wideMakeUp() returns.
    EXPECT_EQ(director->wideMakeUp(), director->makeUpLineWidth(plain, 4));
    EXPECT_EQ(director->balloonMakeUp()->background(), director->color("wheat", 0));

    const ZenCursor* waiting = director->cursor("wait");
    ASSERT_TRUE(waiting);
    EXPECT_NE(director->cursor("clock"), waiting);
    // Without a name there is no cursor, not even the default one.
    EXPECT_EQ(director->cursor(nullptr), nullptr);
}

// Settings for the application's name and for Zen both count, and blanks around a value do not. If
// both colours come out the same, neither is used: red on red gives black on gray. The same holds
// if only the names differ, as with red and #F00, but then the background is white.
TEST_F(DisplayTest, UsersChooseTheDefaultsInTheirXResources)
{
    const struct {
        const char *meaning, *resources, *background, *foreground;
    } cases[] = {
        {"for this application, and for all", "Test.zenBackground: navy\nZen.zenForeground: white\n", "navy", "white"},
        {"trailing blanks", "Zen.zenBackground: navy  \nZen.zenForeground:   \n", "navy", "black"},
        {"twice the same", "Zen.zenBackground: red\nZen.zenForeground: red\n", "gray", "black"},
        {"two names of one colour", "Zen.zenBackground: red\nZen.zenForeground: #F00\n", "white", "black"},
        {"not a colour", "Zen.zenBackground: no such colour\nZen.zenForeground: neither\n", "white", "black"},
    };
    // Each case replaces the whole property and starts a new director, so nothing is left of the
    // case before. The expected colours come from that same director, because colours of different
    // directors are never the same object.
    for (const auto& [meaning, resources, background, foreground] : cases) {
        SCOPED_TRACE(meaning);
        setResources(resources);
        start();
        EXPECT_EQ(director->defaultBackground(), director->color(background, 0));
        EXPECT_EQ(director->defaultForeground(), director->color(foreground, 0));
    }
    setResources("Zen.font: %helvetica-17-B\n");
    start();
    EXPECT_EQ(director->defaultFont()->size(), 17);
    // The property belongs to the root window and would otherwise change the defaults of later
    // tests.
    setResources("");
}

// isSet tells for each pixel whether the pattern shows the foreground there. In "diagrl", row 0
// sets column 3 and row 1 column 2; in "light4", row 0 sets columns 0, 8 and so on, row 4 columns
// 4, 12 and so on. All these patterns repeat within 8 pixels, so 32 by 32 shows several periods.
TEST_F(DisplayTest, PatternsLieAsTheyAreNamed)
{
    const struct {
        const char* name;
        bool (*isSet)(int x, int y);
    } cases[] = {
        {"clear", [](int, int) { return false; }},
        {"solid", [](int, int) { return true; }},
        {"gray", [](int x, int y) { return (x + y) % 2 == 0; }},
        {"diaglr", [](int x, int y) { return x % 4 == y % 4; }},
        {"diagrl", [](int x, int y) { return x % 4 == 3 - y % 4; }},
        {"horiz", [](int, int y) { return y % 2 == 0; }},
        {"vert", [](int x, int) { return x % 2 == 1; }},
        {"cross", [](int x, int y) { return x % 4 == 0 || y % 4 == 0; }},
        {"light4", [](int x, int y) { return y % 4 == 0 && x % 8 == y % 8; }},
    };
    ZenBitmap* bitmap = new ZenBitmap(director->rootCanvas(), 32, 32, director->depth());
    for (const auto& [name, isSet] : cases) {
        const ZenMakeUp* makeUp = director->makeUpPattern(director->defaultMakeUp(), director->pattern(name));
        // Pixels outside the pattern must get the background, too. That is why one bitmap serves
        // all cases: nothing of the previous pattern may shine through.
        bitmap->rectangle(makeUp, {0, 0, 32, 32}, 1, nullptr);
        const ZenPixels pixels(*bitmap, {0, 0, 32, 32});
        ASSERT_TRUE(pixels);
        // Wrong pixels are counted, so that a broken pattern gives one message instead of up to
        // 1024.
        int wrong = 0;
        // Walks row by row: i = 33 is column 1 of row 1.
        for (int i = 0; i < 32 * 32; ++i) {
            const ZenColor* expected = isSet(i % 32, i / 32) ? makeUp->foreground() : makeUp->background();
            wrong += pixels.value(i % 32, i / 32) != expected->index(bitmap);
        }
        EXPECT_EQ(wrong, 0) << "pixels of " << name;
    }
}

// Here the director uses the screen's own root window and colormap, which has 2^8 = 256 entries.
TEST_F(DisplayTest, AnEightBitScreenIsDrawnOnAsItIs)
{
    start(8);
    EXPECT_EQ(director->depth(), 8);
    EXPECT_EQ(director->rootCanvas()->drawable(), DefaultRootWindow(director->display()));
    unsigned int size;
    EXPECT_EQ(director->defaultColormap(size), DefaultColormap(director->display(), 0));
    EXPECT_EQ(size, 256u);
}

TEST_F(DisplayTest, WindowsMayHaveAnotherVisualThanTheScreen)
{
    constexpr test::Rgb red{255, 0, 0}, blue{0, 0, 255};
    const test::Screen screen;
    for (const bool another : {false, true}) {
        SCOPED_TRACE(another);
        offersPalettes = another;
        start();
        offersPalettes = false;
        // With another visual the root window cannot serve as the root canvas, so the director
        // must have a drawable of its own.
        EXPECT_EQ(director->rootCanvas()->drawable() != DefaultRootWindow(director->display()), another);

        ZenView window(director.get(), {100, 100, 50, 50}, "Window", ZenOverrideRedirect, 1);
        window.setBackground(director->color("red", 0));
        window.erase(0);
        // Drawing reaches the screen some time after the call, hence the waiting. Pixel (110, 110)
        // lies in the window, which covers 100 to 149.
        EXPECT_TRUE(waitUntil([&] { return screen.pixel(110, 110) == red; }));

        ZenMakeUp* above = director->makeUpForeground(director->defaultMakeUp(), director->color("blue", 0));
        above->setOverwrite(1);
        // The rectangle covers 105 to 114 in both directions and so hits the same pixel, this time
        // drawn on the screen over the window that lies there.
        director->screenCanvas()->rectangle(above, {105, 105, 10, 10}, 1, nullptr);
        EXPECT_TRUE(waitUntil([&] { return screen.pixel(110, 110) == blue; }));
    }
}

TEST(Director, WithoutADisplayTheProgramEndsAndSaysSo)
{
    // The check sees only what the child writes to stderr, so its stdout is sent there first.
    EXPECT_EXIT(
        {
            dup2(STDERR_FILENO, STDOUT_FILENO);
            ZenDirector("Test", "nowhere:0");
        },
        testing::ExitedWithCode(1), "## Zentor : Can't open display.\n##         \\(Check your DISPLAY variable\\)\n");
}

TEST(Director, AnAdoptedConnectionStaysOpen)
{
    test::XServer::use();
    Display* display = XOpenDisplay("");
    // Counts the children of the root window. XQueryTree allocates the list, and the caller has to
    // free it.
    const auto windows = [&] {
        Window root, parent, *children = nullptr;
        unsigned int count = 0;
        EXPECT_TRUE(XQueryTree(display, DefaultRootWindow(display), &root, &parent, &children, &count));
        XFree(children);
        return count;
    };
    ASSERT_TRUE(test::waitUntil([&] { return windows() == 0; })) << "those of earlier tests go with their connections";
    {
        // The inner block ends the director but not the connection. The query after it works only
        // if the connection is still open, and finds no window only if the director deleted the
        // view left open.
        ZenDirector director(display, nullptr);
        EXPECT_EQ(director.display(), display);
        new ZenView(&director, {0, 0, 50, 50}, "Left open", 0, 1);
    }
    EXPECT_EQ(windows(), 0u) << "some outlived their director";
    XCloseDisplay(display);
}

TEST_F(DisplayTest, SeveralDirectorsLiveSideBySide)
{
    ZenDirector second("Second");
    // The list begins with the newest director.
    EXPECT_EQ((*ZenGetAllDirectors())[0], &second);
    EXPECT_EQ((*ZenGetAllDirectors())[1], director.get());
    EXPECT_NE(second.color("red", 0), director->color("red", 0));

    // Closing takes a director off the list while the object itself lives on until reset(). The
    // other one keeps its colours.
    director->close();
    EXPECT_TRUE(director->isClosed());
    EXPECT_EQ(ZenGetAllDirectors()->length(), 1u);
    director.reset();
    EXPECT_EQ(second.color("red", 0)->red(), 1);
}

TEST_F(DisplayTest, ClosingDeletesWhatTheDirectorHolds)
{
    // The views report to this counter when they are destroyed, so it must live longer than the
    // director.
    int views = 0, jobs = 0, timers = 0;
    const auto count = [&](ZenView* view) {
        ++views;
        view->onDestroy([](ZenView*, void* living) { --*static_cast<int*>(living); }, &views);
        return view;
    };
    ZenView* window = count(new ZenView(director.get(), {0, 0, 50, 50}, "Window", 0, 0));
    // Makes a child and a grandchild, which have to go along with their window.
    count(new ZenView(count(new ZenView(window, {5, 5, 20, 20}, 0, 0)), {5, 5, 10, 10}, 0, 0));
    count(new ZenView(director.get(), reinterpret_cast<void*>(window->drawable()), {9, 9, 9, 9}, 0, 0));
    director->add(new Job(jobs));
    for (int i = 0; i < 3; ++i)
        (new Alarm(director.get(), timers))->run();
    director->color("#F00", 0);
    director->color("#FF0000", 0);
    // Gives one colour a second name, so the director now finds it under two names but may delete
    // it only once.
    director->addColorName(director->color("red", 0), "fire");

    director.reset();
    EXPECT_EQ(views, 0);
    EXPECT_EQ(jobs, 0);
    EXPECT_EQ(timers, 0);
}

// Programs keep the place of their windows when they end.
TEST_F(DisplayTest, AClosedDirectorKnowsTheSizeOfItsScreen)
{
    const int width = director->screenWidth(), height = director->screenHeight();
    EXPECT_GT(height, 0);
    director->close();
    EXPECT_EQ(director->screenWidth(), width);
    EXPECT_EQ(director->screenHeight(), height);
}

TEST_F(DisplayTest, DyingWindowsMayStillUseTheirDirector)
{
    // Static, because the callback captures nothing, and because the text is read when the
    // director is gone.
    static std::string text;
    ZenView* window = new ZenView(director.get(), {0, 0, 50, 50}, "Window", 0, 1);
    window->onDestroy(
        [](ZenView* view, void*) {
            // The fixture's pointer is of no use here: reset() sets it to null before it deletes
            // the director. The view still knows its director.
            ZenDirector* director = view->director();
            text = ZenGetMessage(director, "Cancel");
            text += director->resource("no such resource", ", none");
            director->findInPath("no such file");
            // This object and the view below come into being while the director is already being
            // deleted, so its lists grow during the clean-up.
            director->add(new ZenWorkProcedure);
            ZenBitmap* buffer = director->screenBuffer(50, 50);
            buffer->rectangle(director->defaultMakeUp(), {0, 0, 50, 50}, 1, nullptr);
            view->bitblit(director->defaultMakeUp(), buffer, {0, 0, 50, 50}, {0, 0}, 0, nullptr);
            director->defaultDepth1MakeUp(view);
            new ZenView(director, {0, 0, 10, 10}, "Farewell", 0, 1);
        },
        nullptr);
    director.reset();
    EXPECT_EQ(text, "Cancel, none");
}

TEST_F(DisplayTest, AClickMayCloseEverything)
{
    ZenView* window = new ZenView(director.get(), {100, 100, 50, 50}, "Window", 0, 1);
    // The handler deletes the director and with it the window whose event is being handled.
    // Whoever called the handler must not touch either of them afterwards.
    window->onInput(
        [](ZenView*, const ZenEvent& event, void* owner) {
            if (event.type == ZenButtonDown)
                static_cast<std::unique_ptr<ZenDirector>*>(owner)->reset();
        },
        &director);
    // A click on a window that is not yet on the screen would not reach it.
    ASSERT_TRUE(waitUntil([&] { return window->isViewable(); }));
    test::Pointer pointer;
    pointer.move(window->drawable(), 10, 10);
    pointer.click();
    // From the click on, window may dangle, so only the director's pointer is looked at.
    EXPECT_TRUE(waitUntil([&] { return !director; }));
}

TEST_F(DisplayTest, ColorsShareNamesWithMaterials)
{
    ZenColor* red = director->color("red", 0);
    ZenColor* shiny = director->material({}, {1, 0, 0}, {1, 1, 1}, {}, 0.9f, 1);
    ASSERT_NE(shiny, red);
    const std::string name = shiny->name();
    ASSERT_EQ(name, red->name());
    // Deleting a colour must take only its own entry out of the director. The material goes by the
    // same name and has to be found from then on.
    delete red;
    EXPECT_EQ(director->color(name.c_str(), 0), shiny) << "another colour took the material's name along";
    EXPECT_EQ(director->color("red", 0), shiny);
}

TEST_F(DisplayTest, AWorkProcedureIsRegisteredOnce)
{
    int living = 0;
    Job* job = new Job(living);
    director->add(job);
    // Adding it again changes nothing: uses() stays 1, and a single remove() deletes the job.
    director->add(job);
    EXPECT_EQ(job->uses(), 1);
    EXPECT_EQ(director->remove(job), 1u);
    EXPECT_EQ(living, 0);
    // Never added and living on the stack, so remove() has to leave it alone and report 0.
    Job unknown(living);
    EXPECT_EQ(director->remove(&unknown), 0u);
}

// Grabs pile up, and one view may be in the pile twice. After first, second, first, a single
// unGrab of first leaves second on top and first still grabbed below it.
TEST_F(DisplayTest, TheViewThatGrabbedLastHasTheInput)
{
    ZenView first(director.get(), {0, 0, 10, 10}, "", 0, 0), second(director.get(), {0, 0, 10, 10}, "", 0, 0);
    EXPECT_EQ(director->grabView(), nullptr);
    director->grab(&first);
    director->grab(&second);
    director->grab(&first);
    director->unGrab(&first);
    EXPECT_EQ(director->grabView(), &second);
    EXPECT_TRUE(director->isGrabbed(&first));
    director->unGrab(&second);
    director->unGrab(&first);
    EXPECT_EQ(director->grabView(), nullptr);
}

TEST_F(DisplayTest, TheScreenBufferIsSharedAsLongAsItSuffices)
{
    const auto size = [](const ZenBitmap* bitmap) { return Zen2dPoint(bitmap->width(), bitmap->height()); };
    EXPECT_EQ(size(director->screenBuffer(100, 50)), Zen2dPoint(100, 50));
    // 100 by 50 is not high enough for 80 by 60, so the buffer is made anew in exactly the size
    // asked for, not 100 by 60. The later 50 by 20 fits into it, and the buffer stays.
    ZenBitmap* buffer = director->screenBuffer(80, 60);
    EXPECT_EQ(size(buffer), Zen2dPoint(80, 60));
    EXPECT_EQ(director->screenBuffer(50, 20), buffer);
}

TEST_F(DisplayTest, ErrorsOfTheServerArePrintedAndTheProgramGoesOn)
{
    // Errors arrive later than the request that caused them. XSync brings them in while the output
    // is still being captured.
    const auto report = [this] {
        testing::internal::CaptureStdout();
        XDestroyWindow(director->display(), 0x1200034);
        XSync(director->display(), False);
        return testing::internal::GetCapturedStdout();
    };
    int count = 0; // includes the errors of earlier tests
    ASSERT_EQ(std::sscanf(report().c_str(), "X error [%d]", &count), 1);
    // The number in brackets grows by 1 with each error. The window appears as its upper and lower
    // 16 bits: 0x1200034 is 0x120 and 0x34, that is 288 and 52.
    EXPECT_EQ(report(), "X error [" + std::to_string(count + 1) +
                            "] X_DestroyWindow (0) BadWindow (invalid Window parameter) (288 . 52)\n");
}

TEST_F(DisplayTest, NothingThatIsPrintedGoesToTheServer)
{
    for (const int stream : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO}) {
        director.reset();
        const int kept = dup(stream);
        // A new descriptor gets the lowest free number, so the connection would take the place of
        // the closed stream, and printed text would go to the server.
        close(stream);
        start();
        // Comes before the expectation, so that a failure can be printed. If the connection had
        // this number, dup2 would close it.
        dup2(kept, stream);
        close(kept);
        EXPECT_GT(ConnectionNumber(director->display()), STDERR_FILENO);
    }
}

TEST(Director, ALostConnectionEndsTheProgram)
{
    test::XServer::use();
    // Shutting the socket down in both directions looks to Xlib like a lost server, which it
    // notices at the next exchange, here XSync.
    EXPECT_EXIT(
        {
            dup2(STDERR_FILENO, STDOUT_FILENO);
            ZenDirector director("Test");
            shutdown(ConnectionNumber(director.display()), SHUT_RDWR);
            XSync(director.display(), False);
        },
        testing::ExitedWithCode(1), "## IO Error on X display [0-9a-f]+\n## Error: [A-Z][a-z ]+\n");
}
