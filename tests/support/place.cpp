#include <support/place.h>
#include <support/xserver.h>

#include <X11/Xlib.h>

namespace test {

std::optional<Place> placeOf(unsigned long window)
{
    Display* display = XServer::connection();
    // The handler is the whole program's, but while it is set, only errors of this connection can arrive.
    const XErrorHandler before = XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });
    XWindowAttributes attributes;
    Window child;
    int x, y;
    const bool found = XGetWindowAttributes(display, window, &attributes) &&
                       XTranslateCoordinates(display, window, attributes.root, 0, 0, &x, &y, &child);
    XSetErrorHandler(before);
    if (!found)
        return {};
    return Place{x, y, attributes.width, attributes.height, attributes.colormap};
}

} // namespace test
