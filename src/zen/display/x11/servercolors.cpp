#include "display/x11/servercolors.h"

#include <zen/color.h>
#include <zen/director.h>

#include <X11/Xlib.h>

bool ZenFindServerColor(const ZenDirector& director, const char* name, ZenRGB& rgb)
{
    unsigned int size;
    XColor color;
    if (!XParseColor(director.display(), director.defaultColormap(size), name, &color))
        return false;
    const auto channel = [](unsigned short bits) { return static_cast<float>(bits / 65535.0); };
    rgb = ZenRGB(channel(color.red), channel(color.green), channel(color.blue));
    return true;
}
