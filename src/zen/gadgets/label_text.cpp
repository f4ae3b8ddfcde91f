/*
 * Splits label text at its newlines, once to measure it and once to hand out the lines as separate
 * strings. Both ways first drop one final newline, so they agree on the number of lines.
 */
#include "gadgets/label_text.h"
#include "foundation/scratch_array.h"

#include <zen/director.h>
#include <zen/font.h>
#include <zen/relief.h>

#include <algorithm>
#include <cstring>

namespace {

// A newline at the end does not begin another line.
std::string_view withoutFinalNewline(std::string_view text)
{
    if (text.ends_with('\n'))
        text.remove_suffix(1);
    return text;
}

} // namespace

ZenLabelText::ZenLabelText(const ZenRasterFont* font, const char* text, int length, unsigned long mnemonics) :
    m_text(withoutFinalNewline(text))
{
    // The length counts only for a single line: "abcdef" with 3 becomes "abc", but "ab\ncd" stays
    // whole. The final newline is already gone here, so "abcdef\n" is shortened too.
    if (length > 0 && m_text.find('\n') == m_text.npos)
        m_text = m_text.substr(0, length);
    forEachLine([&](std::string_view line) {
        ++m_count;
        if (!line.empty()) // for an empty line, the font would measure the text behind it
            m_width = std::max<long>(m_width, font->bbox(line.data(), static_cast<int>(line.size()), mnemonics).w);
    });
    const Zen2dRect& extents = ZenExtentsOf(font);
    m_lineHeight = extents.h;
    m_descent = extents.bottom();
}

const Zen2dRect& ZenExtentsOf(const ZenRasterFont* font)
{
    font->internal(font->director()->rootCanvas());
    return font->extents();
}

char** ZenTextToLabels(const char* text, unsigned int& count)
{
    // Every call shares these arrays, so use a result before the next call.
    static constinit ZenScratchArray<char*> lines;
    static constinit ZenScratchArray<char> characters;

    const std::size_t size = std::strlen(text) + 1;
    char* const copy = characters.get(size);
    std::memcpy(copy, text, size);
    const std::string_view all = withoutFinalNewline(text);
    copy[all.size()] = '\0';
    count = static_cast<unsigned int>(std::count(all.begin(), all.end(), '\n')) + 1;

    char** const starts = lines.get(count);
    char* start = copy;
    // For "a\nb\n" the count is 2: the copy was cut to "a\nb", and each newline now becomes the
    // terminator of its line.
    for (unsigned int i = 0; i < count; ++i) {
        starts[i] = start;
        start += std::strcspn(start, "\n");
        *start++ = '\0';
    }
    return starts;
}
