/*
 * Resolves a colour name through the director's default colormap.
 */
#include "display/x11/servercolors.h"

#include "display/channels.h"

#include <zen/color.h>
#include <zen/director.h>

#include <X11/Xlib.h>

bool ZenFindServerColor(const ZenDirector& director, const char* name, ZenRGB& rgb)
{
    unsigned int size;
    XColor color;
    // XParseColor() takes numeric forms such as #ff8000 as well, and allocates nothing in the
    // colormap.
    if (!XParseColor(director.display(), director.defaultColormap(size), name, &color))
        return false;
    rgb = ZenRGB(ZenChannelOf(color.red), ZenChannelOf(color.green), ZenChannelOf(color.blue));
    return true;
}
