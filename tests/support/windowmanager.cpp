/*
 * Runs Openbox for as long as a WindowManager exists, and can mark a window as minimised without
 * unmapping it. The constructor starts the process and returns once Openbox has answered for a
 * temporary window; without an answer in time, the whole program ends with status 1.
 */
#include <support/child.h>
#include <support/wait.h>
#include <support/windowmanager.h>
#include <support/xserver.h>

#include <X11/Xlib.h>
#include <X11/Xutil.h>

#include <cstdio>
#include <cstdlib>

namespace test {
namespace {

// Asks for the size of the frame, as applications do. Openbox answers once it handles events. While it starts, it
// overlooks windows that are mapped.
bool answers(Display* display, Window window)
{
    XEvent question{};
    question.xclient.type = ClientMessage;
    question.xclient.window = window;
    question.xclient.message_type = XInternAtom(display, "_NET_REQUEST_FRAME_EXTENTS", False);
    question.xclient.format = 32;
    XSendEvent(display, DefaultRootWindow(display), False, SubstructureRedirectMask | SubstructureNotifyMask,
               &question);

    // The window is created without properties, so having one means that an answer came. It may
    // belong to a question from an earlier call, as each call asks again.
    int count = 0;
    if (Atom* properties = XListProperties(display, window, &count))
        XFree(properties);
    return count > 0;
}

} // namespace

WindowManager::WindowManager()
{
    Display* display = XServer::connection();
    m_process = startChild({"openbox", "--sm-disable", "--config-file", "/etc/xdg/openbox/rc.xml"});
    const Window window = XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, 1, 1, 0, 0, 0);
    const bool started = waitUntil([=] { return answers(display, window); });
    XDestroyWindow(display, window);
    if (!started) {
        std::fprintf(stderr, "No window manager for the test: openbox does not start.\n");
        std::exit(1);
    }
}

WindowManager::~WindowManager()
{
    endChild(m_process);
}

void minimiseMapped(unsigned long window)
{
    Display* const display = XServer::connection();
    const Atom state = XInternAtom(display, "WM_STATE", False);
    // Xlib takes data of format 32 as an array of long, even where a long has 64 bits. The second
    // value is the icon window, here none.
    const long minimised[] = {IconicState, None};
    XChangeProperty(display, window, state, state, 32, PropModeReplace,
                    reinterpret_cast<const unsigned char*>(minimised), 2);
    XSync(display, False);
}

} // namespace test
