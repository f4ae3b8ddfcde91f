#pragma once

#include <zen/geometry2d.h>

#include <X11/Xlib.h>

// Text is 8-bit Latin-1 in every locale. Xlib's text operations for font sets lose accented letters, in the C locale
// and in UTF-8 locales, so these two functions use the right font of the set directly. With a null set they do nothing.

// The box around a text, relative to the start of its baseline.
Zen2dRect ZenMeasureLatin1(XFontSet set, const char* text, int length);

void ZenDrawLatin1(Display* display, Drawable drawable, GC context, XFontSet set, int x, int y, const char* text,
                   int length);
