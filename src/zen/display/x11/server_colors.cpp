/*
 * Looks up colours in the X server's colormaps by name or by index, and converts the 16-bit
 * channels of XColor with ZenChannelOf().
 */
#include "display/x11/server_colors.h"

#include "display/colors/channels.h"
#include "display/state.h"

#include <zen/color.h>
#include <zen/director.h>

#include <X11/Xlib.h>

bool ZenFindServerColor(const ZenDirector& director, const char* name, ZenRGB& rgb)
{
    unsigned int size;
    XColor color;
    if (!XParseColor(director.display(), director.defaultColormap(size), name, &color))
        return false;
    // Only a successful lookup writes to rgb; an unknown name leaves the caller's colour as it
    // was.
    rgb = ZenRGB(ZenChannelOf(color.red), ZenChannelOf(color.green), ZenChannelOf(color.blue));
    return true;
}

void ZenDirector::indexToRGB(unsigned int index, float& red, float& green, float& blue) const
{
    XColor color{};
    color.pixel = index;
    XQueryColor(m_state->display, m_state->colormap, &color);
    red = ZenChannelOf(color.red);
    green = ZenChannelOf(color.green);
    blue = ZenChannelOf(color.blue);
}
