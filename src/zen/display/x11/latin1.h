#pragma once

#include <zen/geometry2d.h>

#include <X11/Xlib.h>

// Text is 8-bit Latin-1 in every locale. The text operations of Xlib's font sets expect characters of the locale and
// lose accented letters, in the C locale as in a UTF-8 one: these two use the set's own font. A null set has no text.

// Around the text, relative to the start of its baseline.
Zen2dRect ZenMeasureLatin1(XFontSet set, const char* text, int length);

void ZenDrawLatin1(Display* display, Drawable drawable, GC context, XFontSet set, int x, int y, const char* text,
                   int length);
