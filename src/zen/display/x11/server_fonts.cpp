/*
 * Lists the server's fonts that match a pattern, as strings that the caller owns.
 */
#include "display/x11/server_fonts.h"

#include <cstring>

#include <X11/Xlib.h>

std::vector<std::string> ZenServerFonts(Display* display, const char* pattern)
{
    if (std::strlen(pattern) > kLongestFontName)
        return {};
    constexpr int kMostNames = 5000;
    int count = 0;
    char** names = XListFonts(display, pattern, kMostNames, &count);
    if (!names)
        return {};
    // The names are copied here because XFreeFontNames() frees the whole list.
    std::vector<std::string> found(names, names + count);
    XFreeFontNames(names);
    return found;
}
