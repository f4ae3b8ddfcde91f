#include "display/x11/latin1.h"

#include <limits>

namespace {

XFontStruct* loadedFont(XFontSet set)
{
    XFontStruct** fonts;
    char** names;
    const int count = XFontsOfFontSet(set, &fonts, &names);
    for (int i = 0; i < count; ++i)
        if (fonts[i]->fid)
            return fonts[i];
    return nullptr;
}

XFontStruct* fontOf(XFontSet set)
{
    if (!set)
        return nullptr;
    if (XFontStruct* font = loadedFont(set))
        return font;
    // A font set loads its fonts when they are first used. The font with the letter A also has the accented letters.
    XRectangle ink, logical;
    Xutf8TextExtents(set, "A", 1, &ink, &logical);
    return loadedFont(set);
}

constexpr bool isShort(int value)
{
    return value >= std::numeric_limits<short>::min() && value <= std::numeric_limits<short>::max();
}

} // namespace

Zen2dRect ZenMeasureLatin1(XFontSet set, const char* text, int length)
{
    XFontStruct* font = fontOf(set);
    if (!font)
        return {};
    return Zen2dRect(0, -font->ascent, XTextWidth(font, text, length), font->ascent + font->descent);
}

void ZenDrawLatin1(Display* display, Drawable drawable, GC context, XFontSet set, int x, int y, const char* text,
                   int length)
{
    XFontStruct* font = fontOf(set);
    if (!font)
        return;
    // X has 16-bit coordinates and limits the length of requests. A long line may begin far to the left of its visible
    // part, and end far to the right.
    constexpr int kMostLetters = 1024;
    for (; length > 0 && x < std::numeric_limits<short>::min(); ++text, --length)
        x += XTextWidth(font, text, 1);
    if (!isShort(y))
        return;
    XSetFont(display, context, font->fid);
    for (; length > kMostLetters && isShort(x); text += kMostLetters, length -= kMostLetters) {
        XDrawString(display, drawable, context, x, y, text, kMostLetters);
        x += XTextWidth(font, text, kMostLetters);
    }
    if (length > 0 && isShort(x))
        XDrawString(display, drawable, context, x, y, text, length);
}
