#pragma once

#include "foundation/scratch_array.h"

#include <zen/stage.h>

#include <algorithm>
#include <type_traits>

// What can be asked about the items of menus, lists and folders.

// A property of each item, in an array that is valid until the next call with the same `get`.
template<class Items, class Get>
auto ZenArrayOf(const Items& items, Get get)
{
    static constinit ZenScratchArray<std::invoke_result_t<Get, typename Items::const_reference>> array;
    auto* const all = array.get(items.size() + 1);
    std::transform(items.begin(), items.end(), all, get);
    return all;
}

// The box around two items of a menu or a menu bar, in the window. An index of -1 stands for no item.
template<class Menu>
Zen2dRect ZenBoxAround(const Menu* menu, short one, short other)
{
    const ZenStage* const stage = menu->getStage();
    Zen2dRect box;
    for (const short index : {one, other})
        if (index >= 0)
            box.extendBy(menu->itemBBox(static_cast<unsigned short>(index), stage ? stage->transformer() : nullptr));
    return box;
}
