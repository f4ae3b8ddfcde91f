#pragma once

#include "stream/items.h"
#include "stream/numbers.h"

#include <zen/report.h>

// Reads a makeup or a texture. A file describes each of them once, with a number, and refers to it later by ".USE" and
// this number. `word` is the word behind the tag. Null when the resource is damaged or the number unknown.
template<class Resource, class ReadBody>
Resource* ZenReadShared(ZenIStream& in, const std::string& word, ZenReadNumbers<Resource>& known, const char* notFound,
                        const char* badBegin, ReadBody readBody)
{
    unsigned int number = 0;
    if (word == ".USE") {
        ZenReadNumber(in.in(), number);
        Resource* const found = known.get(number);
        if (!found)
            ZenError("%s (%s %d)\n", notFound, word.c_str(), static_cast<int>(number));
        return found;
    }
    std::from_chars(word.data(), word.data() + word.size(), number); // stays 0 when the word is no number
    if (ZenReadSeparator(in.in()) != '{') {
        ZenError("%s\n", badBegin);
        return nullptr;
    }
    Resource* const described = readBody(in);
    if (described)
        known.add(number, described);
    return described;
}
