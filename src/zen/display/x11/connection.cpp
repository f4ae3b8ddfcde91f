/*
 * Connects a director to an X server and undoes this again. systemInit opens a display, or takes
 * one that is already set, registers its descriptor so that input leads to readAndDispatchEvents,
 * and lets initializeVisual choose the drawable for the root canvas. The other methods work on the
 * display in the director's state, so they belong between systemInit and systemClose; screenWidth
 * and screenHeight still answer afterwards, from a remembered size. Errors of X go to two handlers
 * that hold for the whole process.
 */
#include "display/state.h"
#include "display/x11/keys.h"

#include <zen/canvas.h>
#include <zen/loop.h>
#include <zen/report.h>
#include <zen/view.h>

#include <X11/XKBlib.h>
#include <X11/Xlib.h>
#include <X11/Xutil.h>
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>

namespace {

// Null until the first systemInit, and ZenGetAllDirectors then returns null too. systemClose takes
// a director out but keeps the list, even when it is empty.
ZenList* directors = nullptr;

// Returns a name like "X_CreateWindow", or the number of a request that belongs to an extension.
std::string nameOfRequest(Display* display, int request)
{
    const std::string number = std::to_string(request);
    char name[256];
    // The number is both the key and the default text, so a request without an entry comes back as
    // its number.
    XGetErrorDatabaseText(display, "XRequest", number.c_str(), number.c_str(), name, sizeof name);
    return name;
}

// Replaces Xlib's own handler, which would end the process. Xlib ignores the result. The resource
// is printed in two halves of 16 bits: 0x2a00007 becomes 672 . 7.
int ZenXError(Display* display, XErrorEvent* error)
{
    static int errorCount = 0;
    char text[256];
    XGetErrorText(display, error->error_code, text, sizeof text);
    ZenError("X error [%d] %s (%d) %s (%lu . %lu)\n", ++errorCount, nameOfRequest(display, error->request_code).c_str(),
             error->minor_code, text, error->resourceid >> 16 & 0xFFFF, error->resourceid & 0xFFFF);
    return 0;
}

// Xlib ends the process after this function.
int ZenXIOError(Display* display)
{
    // Read before anything else, since the calls that report the error may change errno.
    const char* text = std::strerror(errno);
    ZenError("## IO Error on X display %lx\n", reinterpret_cast<unsigned long>(display));
    ZenError("## Error: %s\n", text);
    return 0;
}

// Asks the server each time: the screen changes with the monitors, but Xlib keeps the first size.
Zen2dRect screenSize(const ZenDirectorState& state)
{
    // After systemClose there is no display to ask, and the size saved there is used.
    if (!state.display)
        return state.lastScreen;
    XWindowAttributes root{};
    XGetWindowAttributes(state.display, DefaultRootWindow(state.display), &root);
    return Zen2dRect(0, 0, root.width, root.height);
}

// Where a standard stream is closed, the connection or a file would get its number, and everything that is printed.
void openStandardStreams()
{
    // The ascending order matters: when 1 is tested, 0 is already in use, so a closed 1 is the
    // lowest free number and open returns just that.
    for (const int stream : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO})
        if (fcntl(stream, F_GETFD) == -1)
            open("/dev/null", O_RDWR); // takes the lowest number that is free
}

void ReadDisplay(int, void* director)
{
    static_cast<ZenDirector*>(director)->readAndDispatchEvents();
}

} // namespace

ZenList* ZenGetAllDirectors()
{
    return directors;
}

void ZenDirector::systemInit(const char* applicationName, const char* displayName, int, const char* const*)
{
    openStandardStreams();
    ZenDirectorState& state = *m_state;
    // A display that is already set is used as it is. ownsDisplay is then not set here, and it
    // decides whether systemClose ends the connection.
    if (!state.display) {
        // An empty name counts as none, so that Xlib falls back on the DISPLAY variable.
        state.display = XOpenDisplay(displayName && *displayName ? displayName : nullptr);
        state.ownsDisplay = true;
    }
    if (!state.display) {
        ZenError("## Zentor : Can't open display.\n##         (Check your DISPLAY variable)\n");
        ZenExit(1);
    }
    state.applicationName = applicationName ? applicationName : "Zen";

    if (!directors)
        directors = new ZenList;
    directors->insert(this);
    state.descriptor = ConnectionNumber(state.display);
    ZenRegisterInput(state.descriptor, ReadDisplay, this, nullptr);
    XSetIOErrorHandler(ZenXIOError);
    XSetErrorHandler(ZenXError);
    // The setting holds for the whole connection, so it is left alone on a display that the
    // director doesn't own.
    if (state.ownsDisplay)
        XkbSetDetectableAutoRepeat(state.display, True, nullptr); // a held key then repeats its presses only

    const unsigned long drawable = initializeVisual();
    state.rootCanvas =
        std::make_unique<ZenCanvas>(this, screenWidth(), screenHeight(), reinterpret_cast<void*>(drawable));
    state.rootCanvas->m_sharesRootResources = 0;

    // Comes last, when the connection, the visual and the root canvas are ready for use.
    init();
}

int ZenDirector::screenWidth() const
{
    return screenSize(*m_state).w;
}

int ZenDirector::screenHeight() const
{
    return screenSize(*m_state).h;
}

// On a deeper screen that also offers palettes of 256 colours, 2D windows get such a palette of their own.
unsigned long ZenDirector::initializeVisual()
{
    // Sets depth, visual and colormap together, as X demands that they match. The result is the
    // root window when the screen's defaults are kept, otherwise a tiny window that is not mapped
    // here and serves as a drawable of depth 8. systemClose compares with the root and the default
    // colormap to know what it must destroy.
    ZenDirectorState& state = *m_state;
    const int screen = DefaultScreen(state.display);
    const Window root = RootWindow(state.display, screen);
    state.depth = DefaultDepth(state.display, screen);
    state.visual = DefaultVisual(state.display, screen);
    state.colormap = DefaultColormap(state.display, screen);
    if (state.depth == 8)
        return root;

    XVisualInfo wanted{};
    wanted.screen = screen;
    wanted.depth = 8;
    wanted.c_class = PseudoColor;
    int count = 0;
    XVisualInfo* found =
        XGetVisualInfo(state.display, VisualScreenMask | VisualDepthMask | VisualClassMask, &wanted, &count);
    if (!found)
        return root;
    state.depth = found->depth;
    state.visual = found->visual;
    // Frees only the list. The visual it points to belongs to the display and stays valid.
    XFree(found);
    state.colormap = XCreateColormap(state.display, root, static_cast<Visual*>(state.visual), AllocNone);

    // Border and colormap must be given: by default they are taken from the parent, and with
    // another depth or visual than the root's the server would refuse the window with BadMatch.
    XSetWindowAttributes attributes{};
    attributes.background_pixmap = None;
    attributes.border_pixel = 0;
    attributes.colormap = state.colormap;
    return XCreateWindow(state.display, root, 0, 0, 1, 1, 0, state.depth, InputOutput,
                         static_cast<Visual*>(state.visual), CWBackPixmap | CWBorderPixel | CWColormap, &attributes);
}

ZenCanvas* ZenDirector::screenCanvas()
{
    ZenDirectorState& state = *m_state;
    const int screen = DefaultScreen(state.display);
    const unsigned long root = RootWindow(state.display, screen);
    // Without a palette of its own the director already draws on the root, and one canvas is
    // enough.
    if (state.rootCanvas->drawable() == root)
        return rootCanvas();
    if (!state.screenCanvas) {
        state.screenCanvas =
            std::make_unique<ZenCanvas>(this, screenWidth(), screenHeight(), reinterpret_cast<void*>(root));
        state.screenCanvas->m_sharesRootResources = 0;
        // The director's state describes the 8-bit windows here, so the canvas on the root needs
        // the screen's own depth, visual and colormap.
        state.screenCanvas->m_depth = static_cast<unsigned short>(DefaultDepth(state.display, screen));
        state.screenCanvas->m_visual = DefaultVisual(state.display, screen);
        state.screenCanvas->m_colormap = DefaultColormap(state.display, screen);
    }
    return state.screenCanvas.get();
}

void ZenDirector::systemClose()
{
    ZenDirectorState& state = *m_state;
    // Must be asked while the connection is open; screenSize falls back on it once the display is
    // null.
    state.lastScreen = screenSize(state);
    ZenCloseInputMethod(this);
    for (const GC context : {state.depth1Context, state.depth8Context})
        if (context)
            XFreeGC(state.display, context);

    const int screen = DefaultScreen(state.display);
    // The drawable is read before the root canvas that knows it is deleted.
    if (const unsigned long drawable = state.rootCanvas->drawable(); drawable != RootWindow(state.display, screen))
        XDestroyWindow(state.display, drawable);
    state.rootCanvas.reset();
    state.screenCanvas.reset();
    if (state.colormap != DefaultColormap(state.display, screen))
        XFreeColormap(state.display, state.colormap);

    directors->remove(this);
    // Done before the connection closes, because its descriptor number can afterwards be given to
    // another file.
    ZenUnRegisterInput(state.descriptor);
    // Lets the server free what is left of this client's resources when the connection ends.
    XSetCloseDownMode(state.display, DestroyAll);
    if (state.ownsDisplay)
        XCloseDisplay(state.display);
    state.display = nullptr;
}

void ZenDirector::flush()
{
    XFlush(m_state->display);
}

// When on, Xlib waits for the server after each request. This is slow, but an error is then
// reported during the call that caused it.
void ZenDirector::synchronize(int on)
{
    XSynchronize(m_state->display, on);
}

int ZenDirector::hasEvents() const
{
    // XPending also sends the buffered requests if its queue is empty, and returns the number of
    // events that can be read without waiting.
    return XPending(m_state->display);
}

void ZenDirector::bell(int percent) const
{
    // The server refuses values outside this range with BadValue; 150 becomes 100.
    XBell(m_state->display, std::clamp(percent, -100, 100));
}

const char* ZenDirector::systemName() const
{
    return "x11";
}

// Holds its own address, which gives a value that is not null and that no other object shares.
void* _ZenSystem = &_ZenSystem;

void* ZenGetSystem()
{
    return _ZenSystem;
}

unsigned long ZenWindowsVersion()
{
    return 0;
}
