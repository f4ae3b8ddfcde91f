#include "display/expose_screen.h"

#include <zen/director.h>

#include <X11/Xlib.h>

// Covers the screen for a moment with an empty window.
void ZenExposeScreen(const ZenDirector* director)
{
    Display* const display = director->display();
    XSetWindowAttributes attributes{};
    attributes.override_redirect = True;
    attributes.background_pixmap = None;
    const Window cover =
        XCreateWindow(display, DefaultRootWindow(display), 0, 0, static_cast<unsigned int>(director->screenWidth()),
                      static_cast<unsigned int>(director->screenHeight()), 0, CopyFromParent, InputOutput, nullptr,
                      CWOverrideRedirect | CWBackPixmap, &attributes);
    XMapWindow(display, cover);
    XDestroyWindow(display, cover);
}
