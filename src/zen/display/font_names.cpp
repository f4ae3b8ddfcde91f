// How a director finds fonts.

#include "display/font_names.h"
#include "display/state.h"
#include "display/x11/server_fonts.h"
#include "foundation/scratch_array.h"

#include <zen/font.h>
#include <zen/report.h>

#include <algorithm>
#include <charconv>
#include <cstring>
#include <string_view>

namespace {

// The order here is the order of the letters in a font's name. Names are keys of the font table,
// so a fixed order lets "BI" and "IB" lead to the same font.
constexpr struct {
    ZenFontStyle style;
    char letter;
} kStyleLetters[] = {{ZenFontBold, 'B'}, {ZenFontItalic, 'I'}, {ZenFontUnderlined, 'U'}};

constexpr struct {
    std::string_view name, serverName;
} kFamilies[] = {{"newcentury", "new century schoolbook"}, {"lucida", "lucida*"}};

constexpr int kLargestSize = 200;

// The slants in the server's font names. A family has either oblique or italic letters, not both.
constexpr char kOblique = 'o', kItalic = 'i', kRoman = 'r';

std::string foundryAndFamily(const char* foundry, std::string_view family)
{
    return std::string("-").append(foundry ? foundry : "*").append("-").append(family).append("-");
}

// Builds the pattern that is sent to the server. Family "times", size 12, resolution "75-75",
// bold, roman and no foundry give "-*-times-bold-r-*-*-12-*75-75-*", where the asterisk before 75
// also covers the size in points. Size 0 asks for any font of the family and ignores style, slant
// and resolution.
std::string fontPattern(const char* family, int size, std::string_view resolution, ZenFontStyle style, char slant,
                        const char* foundry)
{
    if (size == 0)
        return foundryAndFamily(foundry, family) + "*-iso*-*";
    std::string_view serverName = family;
    for (const auto& known : kFamilies)
        if (known.name == family)
            serverName = known.serverName;
    std::string pattern = foundryAndFamily(foundry, serverName);
    pattern.append(style & ZenFontBold ? "bold-" : "medium-") += slant;
    pattern.append("-*-*-").append(std::to_string(size)).append("-*");
    // Servers do not match two asterisks in a row.
    pattern.append(resolution.starts_with('*') ? resolution.substr(1) : resolution).append("-*");
    return pattern;
}

// False when the server's name of a font has no pixel size.
bool readPixelSize(std::string_view serverName, int& size)
{
    // The name starts with a dash, so seven dashes lead to the pixel size: in
    // "-adobe-times-bold-r-normal--12-120-75-75-p-67-iso8859-1" the added style is empty and the
    // rest begins with "12". An alias such as "fixed" has too few dashes.
    for (int i = 0; i < 7; ++i) { // skips foundry, family, weight, slant, set width and added style
        const std::size_t dash = serverName.find('-');
        if (dash == serverName.npos)
            return false;
        serverName.remove_prefix(dash + 1);
    }
    return std::from_chars(serverName.begin(), serverName.end(), size).ec == std::errc();
}

// The server's names of matching fonts. Fonts with the Latin letters come first, because some locales can use no
// others.
std::vector<std::string> findFonts(ZenDirectorState& state, const std::string& pattern, int size)
{
    // A pattern that failed once is not sent to the server again. Patterns whose matches all had
    // the wrong size are remembered, too.
    if (state.unmatchedFonts.contains(pattern))
        return {};
    std::vector<std::string> names = ZenServerFonts(state.display, pattern.c_str());
    std::erase_if(names, [size](const std::string& name) { // the pattern may have matched the size in points
        int pixels;
        return size > 0 && !(readPixelSize(name, pixels) && pixels == size);
    });
    if (names.empty())
        state.unmatchedFonts.insert(pattern);
    // The partition is stable, so within both groups the server's order remains, and matchFont()
    // tries the names in that order.
    std::stable_partition(names.begin(), names.end(),
                          [](std::string_view name) { return name.ends_with("-iso8859-1"); });
    return names;
}

// Null when the server has no such font.
ZenRasterFont* matchFont(ZenDirector* director, const char* family, unsigned short size, const char* resolution,
                         ZenFontStyle style, const char* foundry)
{
    if (!family) // ZenRasterFont::family() gives null for some fonts
        return nullptr;
    ZenDirectorState& state = director->state();
    // The key does not contain the resolution. Once a font is known, it is returned for requests
    // with another resolution, too.
    if (ZenRasterFont* known = state.fonts.get(ZenFontName(family, size, style, foundry).c_str()))
        return known;

    const char slant = style & ZenFontItalic ? kOblique : kRoman;
    std::vector<std::string> names =
        findFonts(state, fontPattern(family, size, resolution, style, slant, foundry), size);
    // Oblique is tried first and italic only if that finds nothing. With size 0 the pattern
    // contains no slant, so a second search would be the same.
    if (names.empty() && slant == kOblique && size > 0)
        names = findFonts(state, fontPattern(family, size, resolution, style, kItalic, foundry), size);
    if (names.empty())
        return nullptr;

    ZenRasterFont* font = new ZenRasterFont(director, family, static_cast<short>(size), style, foundry);
    for (const std::string& name : names) {
        // Set before each attempt, so that the font which addFont() accepts carries the server
        // name that worked. If none is accepted, the font is in no table and is deleted below.
        font->setXFontName(name.c_str());
        if (director->addFont(font, name.c_str()))
            return font;
    }
    delete font;
    return nullptr;
}

} // namespace

// Makes the key under which a font is stored: "new century schoolbook", 12, bold and italic, with
// foundry "adobe" becomes "%new*century*schoolbook-12-BI-adobe". Spaces are replaced before the
// foundry is added, so those in a foundry stay. With ZenFontServerName the family already is the
// whole name and is returned unchanged.
std::string ZenFontName(const char* family, int size, ZenFontStyle style, const char* foundry)
{
    if (style & ZenFontServerName)
        return family;
    std::string name = std::string("%").append(family).append("-").append(std::to_string(size)).append("-");
    std::replace(name.begin(), name.end(), ' ', '*');
    for (const auto& known : kStyleLetters)
        if (style & known.style)
            name += known.letter;
    if (foundry)
        name.append("-").append(foundry);
    return name;
}

ZenRasterFont* ZenDirector::font(const char* name)
{
    if (ZenRasterFont* known = m_state->fonts.get(name))
        return known;
    if (!name || *name != '%')
        return systemFont(name);

    std::string family(name + 1, std::strcspn(name + 1, "-"));
    const char* rest = name + 1 + family.size();
    // A missing size or one that is not a number becomes 0 and is rejected by the check below.
    const long size = *rest ? std::strtol(rest + 1, nullptr, 10) : 0;
    if (size < 1 || size > kLargestSize) {
        ZenError("ZenDirector::font: %s: a size from 1 to %d belongs to it, as in %%times-12.\n", name, kLargestSize);
        return nullptr;
    }
    // Undoes the replacement in ZenFontName(), since families are searched with spaces.
    std::replace(family.begin(), family.end(), '*', ' ');

    int style = ZenFontPlain;
    // A size of at least 1 means that `rest` stands on the first dash, so rest + 1 is still inside
    // the name. For "%times-12-bi-adobe" the loop reads "b" and "i" and stops at the dash before
    // "adobe". Letters that are not in the table are ignored, and without a second dash the style
    // stays plain.
    rest = std::strchr(rest + 1, '-');
    while (rest && *++rest && *rest != '-')
        for (const auto& known : kStyleLetters)
            if (*rest == known.letter || *rest == known.letter + ('a' - 'A')) // std::toupper() follows the locale
                style |= known.style;
    const char* foundry = rest && *rest && rest[1] ? rest + 1 : nullptr;
    return font(family.c_str(), static_cast<unsigned short>(size), ZenFontStyle(style), foundry);
}

ZenRasterFont* ZenDirector::font(const char* family, unsigned short size, ZenFontStyle style, const char* foundry)
{
    // Fonts made for 75 dpi are preferred, then those for 100 dpi, and only then any other. If
    // none matches, the caller gets the default font, which is null while the defaults are being
    // made.
    for (const char* resolution : {"75-75", "100-100", "*-*"})
        if (ZenRasterFont* found = matchFont(this, family, size, resolution, style, foundry))
            return found;
    return defaultFont();
}

ZenRasterFont* ZenDirector::font(const char* family, unsigned short size, const char* resolution, ZenFontStyle style,
                                 const char* foundry)
{
    ZenRasterFont* found = matchFont(this, family, size, resolution, style, foundry);
    return found ? found : defaultFont();
}

ZenRasterFont* ZenDirector::systemFont(const char* name)
{
    if (!name)
        name = ""; // an unknown name like others
    // Needed although font() has already searched, because this method can also be called
    // directly.
    if (ZenRasterFont* known = m_state->fonts.get(name))
        return known;
    ZenRasterFont* font = new ZenRasterFont(this, name, 0, ZenFontPlain, nullptr);
    // The constructor has formed a name such as "%fixed-0-" from the arguments. The plain name
    // replaces it, so that name() agrees with the key in the table.
    font->setName(name);
    if (addFont(font, name))
        return font;
    delete font;
    return defaultFont();
}

int* ZenDirector::fontSizes(const char* family, ZenFontStyle style, int& count, const char* foundry) const
{
    // The caller gets this buffer and must not free it. The next call, on whichever director,
    // overwrites the sizes.
    static constinit ZenScratchArray<int> buffer;
    if (!family)
        family = "";
    const auto find = [&](char slant) {
        // Without ZenFontBold any weight matches, so the sizes of bold fonts are included as well.
        std::string pattern = foundryAndFamily(foundry, family).append(style & ZenFontBold ? "bold-" : "*-") += slant;
        return ZenServerFonts(display(), pattern.append("-*").c_str());
    };
    std::vector<std::string> names = find(style & ZenFontItalic ? kOblique : kRoman);
    if (names.empty() && style & ZenFontItalic)
        names = find(kItalic);

    int* sizes = buffer.get(names.size());
    int* end = sizes;
    for (const std::string& name : names)
        if (readPixelSize(name, *end))
            ++end;
    std::sort(sizes, end);
    // unique() drops only equal neighbours, hence the sort before it: 12, 10, 12 becomes 10, 12
    // with a count of 2.
    count = static_cast<int>(std::unique(sizes, end) - sizes);
    return sizes;
}

ZenVectorialFont* ZenDirector::vfont(const char* file)
{
    if (ZenVectorialFont* known = m_state->vectorialFonts.get(file))
        return known;
    ZenVectorialFont* font = new ZenVectorialFont(this, file);
    // A file that cannot be used gives null and not the default font, so callers have to check the
    // result, as initDefaultFonts() does.
    if (font->isValid() && addVectorialFont(font, file))
        return font;
    delete font;
    return nullptr;
}
