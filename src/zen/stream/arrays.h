#pragma once

#include "foundation/lexis.h"
#include "foundation/new_share.h"
#include "stream/line.h"
#include "stream/plain.h"

#include <zen/report.h>

#include <vector>

// Arrays stand between brackets. Each array is written once in a file, with a number; later items refer to it by ".USE"
// and this number.

// These functions also write the closing bracket.
template<class Element>
void ZenWriteElements(ZenOStream& out, const Element* elements, unsigned int count)
{
    out.deeper();
    for (unsigned int i = 0; i < count; ++i) {
        ZenLine line(out);
        ZenPrintPlain(line, elements[i]) << (i + 1 < count ? ",\n" : "\n");
    }
    out.shallower();
    ZenLine(out) << "]\n";
}

void ZenWriteNumbers(ZenOStream& out, const unsigned int* numbers, unsigned int count, unsigned int perLine);

// Reads the elements and the closing bracket. Memory is taken element by element, since a damaged text may announce any
// count. At a wrong separator, reading stops with a message that begins with `origin`.
template<class Element>
bool ZenReadElements(std::istream& in, unsigned long count, std::vector<Element>& elements, const char* origin,
                     const char* badEnd = "Bad data end separator.")
{
    char separator = count == 0 ? ZenReadSeparator(in) : ',';
    for (unsigned long i = 0; i < count; ++i) {
        if (separator != ',')
            return ZenError("%s : Bad comma separator.\n", origin);
        ZenReadValues(in, elements.emplace_back());
        separator = ZenReadSeparator(in);
    }
    return separator == ']' || ZenError("%s : %s\n", origin, badEnd);
}

// Reads the array behind a tag, or finds it by its number. `word` is the first word behind the tag, and `array` the
// accessor of ZenShare for this type. Null when the array is damaged.
template<auto array>
ZenShare* ZenReadArray(ZenIStream& in, const std::string& word, unsigned int count, unsigned long readOnly,
                       const char* origin)
{
    using Element = std::remove_pointer_t<std::invoke_result_t<decltype(array), const ZenShare&>>;
    const auto refuse = [](int) { return nullptr; };
    unsigned int number = 0;
    if (word == ".USE") {
        ZenReadNumber(in.in(), number);
        ZenShare* const known = in.findShared(number, nullptr);
        return known && (known->*array)() && known->cardinal() >= count
                   ? known
                   : refuse(ZenError("%s : Can't find shared index.\n", origin));
    }
    std::from_chars(word.data(), word.data() + word.size(), number); // stays 0 when the word is no number
    if (ZenReadSeparator(in.in()) != '[')
        return refuse(ZenError("%s : Bad data begin separator. \n", origin));
    std::vector<Element> elements;
    if (!ZenReadElements(in.in(), count, elements, origin))
        return nullptr;
    auto* const share = ZenNewShare(elements, readOnly);
    in.findShared(number, share);
    return share;
}
