/*
 * Measures text with the font set for the root canvas, leaving out the first mnemonic marker of
 * 8-bit text and turning 16-bit text into Latin-1 first.
 */
#include "display/x11/latin1.h"

#include <zen/director.h>
#include <zen/font.h>

#include <algorithm>
#include <cstring>

Zen2dRect ZenRasterFont::bbox(const char* text, int length, unsigned long mnemonic) const
{
    const XFontSet set = static_cast<XFontSet>(internal(director()->rootCanvas()));
    // A length of 0 also means the whole string, up to its terminating null.
    if (length < 1)
        length = static_cast<int>(std::strlen(text));
    const void* marker = mnemonic ? std::memchr(text, kMnemonicMarker, length) : nullptr;
    if (!marker)
        return ZenMeasureLatin1(set, text, length);
    const int before = static_cast<int>(static_cast<const char*>(marker) - text);
    Zen2dRect box = ZenMeasureLatin1(set, text, before);
    // With the marker at index 1 of 4 characters, 1 character before it and 2 after it are
    // measured. Only the width grows; the rest of the box comes from the first part.
    box.w += ZenMeasureLatin1(set, text + before + 1, length - before - 1).w;
    return box;
}

Zen2dRect ZenRasterFont::bbox(const unsigned short* text, int length, unsigned long) const
{
    constexpr char kUnknown = '?'; // replaces characters beyond Latin-1
    // Here a length of 0 or less means empty text.
    std::string latin(std::max(length, 0), kUnknown);
    for (std::size_t i = 0; i < latin.size(); ++i)
        if (text[i] <= 0xFF)
            latin[i] = static_cast<char>(text[i]);
    return ZenMeasureLatin1(static_cast<XFontSet>(internal(director()->rootCanvas())), latin.data(),
                            static_cast<int>(latin.size()));
}
