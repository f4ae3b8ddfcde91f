/*
 * Sorts characters into white space, separators and word letters to find the word or gap around a
 * position, and also formats numbers and tells typed characters from control codes.
 */
#include "gadgets/text_editing.h"

#include <cstdio>
#include <cstring>

namespace {

enum class Letter { Space, Separator, Word };

Letter kindOf(char c) // the end of a text counts as a separator
{
    // strchr also finds the terminating null, so without the first test a null would count as a
    // space.
    if (c && std::strchr(" \t\n\v\f\r", c))
        return Letter::Space;
    return std::strchr(".,;:-=+/()[]{}<>*&%!|'", c) ? Letter::Separator : Letter::Word;
}

} // namespace

ZenTextRange ZenWordAt(std::string_view text, int position)
{
    const int length = static_cast<int>(text.size());
    const auto kindAt = [&](int i) { return kindOf(i < length ? text[static_cast<std::size_t>(i)] : '\0'); };
    const int place = std::clamp(position, 0, length);
    ZenTextRange word{place, place};
    const Letter kind = kindAt(place);
    if (kind == Letter::Separator) {
        word.end += place < length;
        return word;
    }
    while (word.start > 0 && kindAt(word.start - 1) == kind)
        --word.start;
    while (word.end < length && kindAt(word.end) == kind)
        ++word.end;
    return word;
}

std::string ZenNumberText(float value, const char* format)
{
    char text[20];
    std::snprintf(text, sizeof text, format ? format : "%.f", static_cast<double>(value));
    return text;
}

bool ZenIsTyped(unsigned short code) // a character of Latin-1, but no control character
{
    // The mask folds 0x80 to 0x9F onto the lower control codes: 0x9F becomes 0x1F and fails.
    return code < 256 && (code & 0x7F) >= ' ' && code != ZenDeleteKey;
}
