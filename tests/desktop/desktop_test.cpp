/*
 * Tries out the helpers for desktop tests on a running X server: pointer, keyboard, screen, window
 * manager and OpenGL. A small client with a red window plays the application. Input goes through
 * the server into its event queue, and handleEvents turns it into strings that the tests compare.
 * As events and drawing arrive with a delay, tests wait for a condition while the queue is being
 * emptied.
 */
#include <gtest/gtest.h>

#include <support/keyboard.h>
#include <support/pointer.h>
#include <support/screen.h>
#include <support/wait.h>
#include <support/windowmanager.h>
#include <support/xserver.h>

// After the others: these define None, Bool and Status as macros.
#include <GL/glx.h>
#include <X11/Xutil.h>
#include <X11/keysym.h>

#include <string>

namespace {

constexpr test::Rgb kRed{255, 0, 0}, kGreen{0, 255, 0}, kBlue{0, 0, 255};

// An application made of one red window, which remembers what was done to it.
class Application {
public:
    explicit Application(int depth = 24)
    {
        // XOpenDisplay(nullptr) connects to the server named by DISPLAY, so the server has to be
        // in use first.
        test::XServer::use(depth);
        display = XOpenDisplay(nullptr);
        XColor red{0, 0xffff, 0, 0, DoRed | DoGreen | DoBlue, 0};
        // Fills in red.pixel. At depth 8 this is an index into the colormap, so it cannot be
        // worked out from the color.
        XAllocColor(display, DefaultColormap(display, 0), &red);
        window = XCreateSimpleWindow(display, DefaultRootWindow(display), 100, 50, 200, 100, 0, 0, red.pixel);
        // Selected before mapping, or the first Expose could be missed.
        XSelectInput(display, window, KeyPressMask | ButtonPressMask | PointerMotionMask | ExposureMask);
        XMapWindow(display, window);
    }
    ~Application() { XCloseDisplay(display); }

    void handleEvents()
    {
        // XPending also sends waiting requests, and it keeps XNextEvent from blocking on an empty
        // queue.
        while (XPending(display)) {
            XEvent event;
            XNextEvent(display, &event);
            char letters[8];
            if (event.type == Expose)
                shown = true;
            else if (event.type == ButtonPress)
                clicks += std::to_string(event.xbutton.button) + " at " + std::to_string(event.xbutton.x) + ", " +
                          std::to_string(event.xbutton.y) + "; ";
            else if (event.type == KeyPress)
                typed.append(letters, size_t(XLookupString(&event.xkey, letters, sizeof letters, nullptr, nullptr)));
        }
    }
    bool waitUntil(const std::function<bool()>& condition)
    {
        return test::waitUntil(condition, [this] { handleEvents(); });
    }

    Display* display;
    Window window;
    bool shown = false;
    std::string clicks, typed;
};

} // namespace

TEST(Desktop, AWindowGetsClicksAndKeys)
{
    Application application;
    ASSERT_TRUE(application.waitUntil([&] { return application.shown; }));

    test::Pointer pointer;
    pointer.move(application.window, 20, 30);
    pointer.click();
    // Without a window these are screen coordinates: 150 - 100 and 60 - 50 give the "3 at 50, 10"
    // below.
    pointer.move(150, 60);
    pointer.click(3);
    test::Keyboard keyboard;
    keyboard.type("Caf\xe9 #1\n");
    // Control+C arrives as '\3'. Being typed last, it tells the wait below that all the keys are
    // there.
    keyboard.type(XK_c, {XK_Control_L});
    EXPECT_TRUE(application.waitUntil([&] { return application.typed.ends_with('\3'); }));
    EXPECT_EQ(application.clicks, "1 at 20, 30; 3 at 50, 10; ");
    EXPECT_EQ(application.typed, "Caf\xe9 #1\r\3");
}

TEST(Desktop, PixelsAreReadAsTheyAreSeen)
{
    for (const int depth : {24, 8}) {
        SCOPED_TRACE(depth);
        Application application(depth);
        const test::Screen screen;
        EXPECT_TRUE(application.waitUntil([&] { return screen.pixel(application.window, 199, 99) == kRed; }));
        EXPECT_EQ(screen.pixel(100, 50), kRed);
        EXPECT_NE(screen.pixel(99, 50), kRed);
        // Starts one pixel left of the window, so column 0 is outside it and column 1 is its
        // first.
        const test::Picture picture = screen.picture(application.window, -1, 0, 3, 2);
        EXPECT_NE(picture.at(0, 1), kRed);
        EXPECT_EQ(picture.at(1, 1), kRed);
    }
}

TEST(Desktop, AWindowManagerFramesWindows)
{
    // A window manager that frames a window puts it into one of its own, so its parent is no
    // longer the root.
    const auto isFramed = [](Application& application) {
        Window root, parent, *children;
        unsigned count;
        XQueryTree(application.display, application.window, &root, &parent, &children, &count);
        if (children)
            XFree(children);
        return parent != root;
    };
    // The manager needs the server before the Application below would ask for it.
    test::XServer::use();
    const test::WindowManager manager;
    Application application;
    EXPECT_TRUE(application.waitUntil([&] { return application.shown && isFramed(application); }));
}

TEST(Desktop, OpenGLDraws)
{
    Application application;
    Display* display = application.display;
    int wanted[] = {GLX_RGBA, GLX_DOUBLEBUFFER, GLX_DEPTH_SIZE, 16, None};
    XVisualInfo* visual = glXChooseVisual(display, 0, wanted);
    ASSERT_TRUE(visual);
    GLXContext context = glXCreateContext(display, visual, nullptr, True);
    XSetWindowAttributes attributes{};
    // The visual may differ from the parent's, and then a window needs its own colormap and border
    // pixel, or X reports BadMatch.
    attributes.colormap = XCreateColormap(display, DefaultRootWindow(display), visual->visual, AllocNone);
    const Window window = XCreateWindow(display, application.window, 10, 10, 50, 50, 0, visual->depth, InputOutput,
                                        visual->visual, CWColormap | CWBorderPixel, &attributes);
    XMapWindow(display, window);
    ASSERT_TRUE(glXMakeCurrent(display, window, context));
    glClearColor(0, 0, 1, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glColor3f(0, 1, 0);
    // Covers the lower left quarter. OpenGL counts y upwards but X downwards, so in 50 by 50
    // pixels (5, 45) is green and (45, 5) stays blue.
    glRectf(-1, -1, 0, 0);
    glXSwapBuffers(display, window);

    const test::Screen screen;
    EXPECT_TRUE(application.waitUntil([&] { return screen.pixel(window, 5, 45) == kGreen; }));
    EXPECT_EQ(screen.pixel(window, 45, 5), kBlue);
    EXPECT_EQ(screen.pixel(application.window, 5, 5), kRed);

    // A context is not destroyed while it is current, so it is released first.
    glXMakeCurrent(display, None, nullptr);
    glXDestroyContext(display, context);
    XFree(visual);
}
