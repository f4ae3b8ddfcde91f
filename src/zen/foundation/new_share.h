#pragma once

#include <zen/share.h>

#include <algorithm>
#include <ranges>

// A share that owns a copy of the elements.
template<std::ranges::contiguous_range Elements>
ZenShare* ZenNewShare(const Elements& elements, unsigned long readOnly)
{
    const std::size_t count = std::ranges::size(elements);
    auto* const array = new std::ranges::range_value_t<Elements>[count];
    std::ranges::copy(elements, array);
    return new ZenShare(static_cast<unsigned int>(count), array, readOnly, 1);
}
