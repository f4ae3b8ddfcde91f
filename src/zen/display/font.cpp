/*
 * Represents a raster font, whose name is put together from family, size, style and foundry and is
 * taken apart again on request. The font is made for a canvas when internal() is first asked for
 * it. Methods that return text each use a static buffer of their own, so a result lasts only until
 * the next call of the same method, on whichever font.
 */
#include "display/font_names.h"
#include "foundation/scratch_array.h"

#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/font.h>

#include <cstring>
#include <string_view>

namespace {

char* keep(ZenScratchArray<char>& buffer, std::string_view text)
{
    char* kept = buffer.get(text.size() + 1);
    // copy() writes no final zero but returns the number of characters written, which is just the
    // index where the zero belongs.
    kept[text.copy(kept, text.size())] = 0;
    return kept;
}

} // namespace

ZenRasterFont::ZenRasterFont(ZenDirector* director, const char* family, short size, ZenFontStyle style,
                             const char* foundry) :
    ZenResource(director, ZenFontName(family, size, style, foundry).c_str()),
    m_size(size), m_style(style)
{
}

ZenRasterFont::~ZenRasterFont()
{
    // Each remove() has to take the first realisation out of the list, otherwise the loop would
    // not end.
    while (const Realisation* made = firstRealisation())
        remove(made->canvas);
    director()->remove(this);
}

void* ZenRasterFont::internal(const ZenCanvas* canvas) const
{
    return handle(canvas, [this](ZenCanvas* maker) { maker->makeFont(const_cast<ZenRasterFont*>(this), name()); });
}

char* ZenRasterFont::family() const
{
    static constinit ZenScratchArray<char> buffer;
    if (m_style & ZenFontServerName)
        return nullptr;
    // "%times-12-B" gives "times". A name without the percent sign is returned whole. Asterisks
    // that stand for spaces are kept.
    std::string_view family = name();
    if (family.starts_with('%')) {
        family.remove_prefix(1);
        family = family.substr(0, family.find('-'));
    }
    return keep(buffer, family);
}

char* ZenRasterFont::foundary() const
{
    static constinit ZenScratchArray<char> buffer;
    if (m_style & ZenFontServerName)
        return nullptr;
    // The foundry follows the third dash: "%times-12-B-adobe" gives "adobe", while "%times-12-"
    // has only two dashes and gives null.
    const char* dash = name();
    for (int i = 0; i < 3 && dash; ++i)
        dash = *dash ? std::strchr(dash + 1, '-') : nullptr;
    return dash && dash[1] ? keep(buffer, dash + 1) : nullptr;
}

int ZenRasterFont::mnemonicPosition(const char* label, int) const
{
    const char* marker = std::strchr(label, kMnemonicMarker);
    // For a marker at index 2 the result is 3, the index of the character behind it while the
    // marker is still in the label.
    return marker ? static_cast<int>(marker - label) + 1 : -1;
}

char* ZenRasterFont::mnemonicString(const char* label, int length) const
{
    static constinit ZenScratchArray<char> buffer;
    // A length below 1 stands for the whole label. Only the first marker is removed.
    std::string text = length < 1 ? label : std::string(label, length);
    if (const std::size_t marker = text.find(kMnemonicMarker); marker != text.npos)
        text.erase(marker, 1);
    return keep(buffer, text);
}
