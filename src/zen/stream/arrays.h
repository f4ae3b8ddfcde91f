#pragma once

#include "foundation/lexis.h"
#include "stream/line.h"
#include "stream/plain.h"

#include <zen/report.h>

#include <vector>

// Arrays between brackets. They are numbered in each file, whichever kind of item has them: the first one has the
// elements, later ones refer to it with ".USE" and the number.

// All these write the bracket at the end, too.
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

// So many elements and the bracket behind them. They take room as they are read: a text may announce any number. Where
// a separator is wrong, it stops with a message that begins with the origin.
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

// The share behind a tag, whose next word is read. `array` is the accessor of its type. Null when it is damaged.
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
    std::from_chars(word.data(), word.data() + word.size(), number); // 0 for a word that is none
    if (ZenReadSeparator(in.in()) != '[')
        return refuse(ZenError("%s : Bad data begin separator. \n", origin));
    std::vector<Element> elements;
    if (!ZenReadElements(in.in(), count, elements, origin))
        return nullptr;
    auto* const data = new Element[count];
    std::ranges::copy(elements, data);
    auto* const share = new ZenShare(count, data, readOnly, 1);
    in.findShared(number, share);
    return share;
}
