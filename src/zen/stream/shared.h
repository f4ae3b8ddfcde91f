#pragma once

#include "stream/items.h"
#include "stream/numbers.h"

#include <zen/report.h>

// Makeups and textures: a file describes each once, under a number, and refers to it later with ".USE" and the number.
// `word` stands behind the tag. Null when there is none, or it is damaged.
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
    std::from_chars(word.data(), word.data() + word.size(), number); // 0 for a word that is none
    if (ZenReadSeparator(in.in()) != '{') {
        ZenError("%s\n", badBegin);
        return nullptr;
    }
    Resource* const described = readBody(in);
    if (described)
        known.add(number, described);
    return described;
}
