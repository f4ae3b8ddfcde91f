#pragma once

#include <algorithm>
#include <vector>

class ZenActor;

// How the public interface hands out actors: in an array from new[], which is the caller's; null when there are none.
inline ZenActor** ZenNewArray(const std::vector<ZenActor*>& actors, unsigned int& count)
{
    count = static_cast<unsigned int>(actors.size());
    if (actors.empty())
        return nullptr;
    ZenActor** const array = new ZenActor*[actors.size() + 1]();
    std::copy(actors.begin(), actors.end(), array);
    return array;
}
