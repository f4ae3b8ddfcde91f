#pragma once

#include "foundation/near3d.h"

#include <zen/share.h>

#include <algorithm>
#include <initializer_list>
#include <string>
#include <vector>

inline void PrintTo(const ZenTextureUV& texture, std::ostream* out)
{
    *out << "(" << texture.u << ", " << texture.v << ")";
}

// Returns a share with an array of its own, which holds these elements.
template<class Element>
ZenShare* shareOf(const std::vector<Element>& elements, unsigned long readOnly = 0)
{
    auto* const array = new Element[elements.size()];
    std::ranges::copy(elements, array);
    return new ZenShare(static_cast<unsigned int>(elements.size()), array, readOnly, 1);
}

template<class Element>
ZenShare* shareOf(std::initializer_list<Element> elements, unsigned long readOnly = 0)
{
    return shareOf(std::vector<Element>(elements), readOnly);
}

// Returns a share that holds so many default elements.
template<class Element>
ZenShare* shareOf(unsigned int count)
{
    return new ZenShare(count, new Element[count](), 0, 1);
}

template<class Operation>
std::string printedBy(Operation operation)
{
    testing::internal::CaptureStdout();
    operation();
    return testing::internal::GetCapturedStdout();
}
