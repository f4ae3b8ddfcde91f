// Makes the X server's objects for resources, and frees them.

#include "display/colors/channels.h"
#include "display/x11/cursor_shapes.h"
#include "display/x11/plain_locale.h"
#include "display/x11/plain_pixels.h"
#include "display/x11/server_fonts.h"

#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/cursor.h>
#include <zen/director.h>
#include <zen/font.h>
#include <zen/line_style.h>
#include <zen/pattern.h>
#include <zen/report.h>

#include <algorithm>
#include <string_view>

#include <X11/Xlib.h>
#undef CursorShape // an Xlib constant that hides the function

namespace {

// Whether the server may be asked for a font of this name, or for the fonts of a list with commas.
bool canBeAsked(std::string_view names)
{
    std::size_t length = 0;
    for (const char letter : names) {
        length = letter == ',' ? 0 : length + 1;
        if (length > kLongestFontName)
            return false;
    }
    return names.find_first_not_of(" \t\n\v\f\r") != names.npos; // Xlib would crash on an empty name
}

// Makes a set of fonts for the characters of the current locale. Null when no font of this name has these characters.
XFontSet createFontSet(Display* display, const char* name)
{
    char** missing = nullptr;
    int missingCount = 0;
    char* replacement; // stands in for missing characters
    const XFontSet set = XCreateFontSet(display, name, &missing, &missingCount, &replacement);
    if (missing)
        XFreeStringList(missing);
    return set;
}

} // namespace

unsigned long ZenCanvas::make2dColor(ZenColor* color, long)
{
    XColor cell{};
    cell.red = ZenChannelBits(color->red());
    cell.green = ZenChannelBits(color->green());
    cell.blue = ZenChannelBits(color->blue());
    if (ZenHasPlainPixels(*this))
        cell.pixel = ZenPlainPixel(*this, cell.red >> 8, cell.green >> 8, cell.blue >> 8);
    else if (!XAllocColor(m_director->display(), m_colormap, &cell))
        return ZenError("ZenCanvas::make2dColor : Can't create color %s \n (too many colors allocated) \n",
                        color->name());
    color->add(this, reinterpret_cast<void*>(cell.pixel));
    return 1;
}

unsigned long ZenColor::remove(const ZenCanvas* canvas)
{
    if (!realisation(canvas))
        return 0;
    unsigned long pixel = reinterpret_cast<unsigned long>(takeRealisation(canvas));
    if (!ZenHasPlainPixels(*canvas))
        XFreeColors(director()->display(), canvas->colormap(), &pixel, 1, 0);
    return 0;
}

unsigned long ZenCanvas::makeFont(ZenRasterFont* font, const char* name)
{
    if (!name)
        name = font->name();
    const char* const serverName = font->xFontName() ? font->xFontName() : name;
    if (!canBeAsked(serverName))
        return ZenError("Creating Font: Invalid Font %s \n", name);
    XFontSet set = createFontSet(m_director->display(), serverName);
    if (!set) { // the font lacks letters of the locale, but has those that are drawn
        const ZenPlainLocale plain;
        set = createFontSet(m_director->display(), serverName);
    }
    if (!set)
        return ZenError("Creating Font: Invalid Font %s \n", name);
    font->add(this, set);
    const XRectangle& largest = XExtentsOfFontSet(set)->max_logical_extent;
    font->m_extents = Zen2dRect(largest.x, largest.y, largest.width, largest.height);
    return 1;
}

unsigned long ZenRasterFont::remove(const ZenCanvas* canvas)
{
    if (void* set = takeRealisation(canvas))
        XFreeFontSet(director()->display(), static_cast<XFontSet>(set));
    return 0;
}

unsigned long ZenCanvas::makePattern(ZenPattern* pattern)
{
    const unsigned int width = static_cast<unsigned int>(pattern->width());
    const unsigned int height = static_cast<unsigned int>(pattern->height());
    ZenBitmap* bitmap = new ZenBitmap(this, width, height, 1);
    bitmap->setBits(Zen2dRect(0, 0, width, height), pattern->bits(), (width + 7) / 8 * height, 8, 0);
    pattern->add(this, bitmap);
    return 1;
}

unsigned long ZenCanvas::makeCursor(ZenCursor* cursor)
{
    const int shape = CursorShape(cursor->name());
    if (shape < 0)
        return ZenError("ZenCanvas::makeCursor : Can't create cursor %s\n", cursor->name());
    cursor->add(this, reinterpret_cast<void*>(XCreateFontCursor(m_director->display(), shape)));
    return 1;
}

unsigned long ZenCursor::remove(const ZenCanvas* canvas)
{
    if (void* cursor = takeRealisation(canvas))
        XFreeCursor(director()->display(), reinterpret_cast<Cursor>(cursor));
    return 0;
}

// The server has no objects for these two: graphics contexts hold the dashes, and scenes draw the letters.

unsigned long ZenCanvas::makeLineStyle(ZenLineStyle* style)
{
    style->add(this, nullptr);
    return 1;
}

unsigned long ZenCanvas::makeVectorialFont(ZenVectorialFont* font, const char*)
{
    font->add(this, nullptr);
    return 1;
}
