#pragma once

#include <algorithm>
#include <vector>

class ZenActor;

// The public interface returns actors in an array from new[], which the caller deletes. The array is null if there are
// no actors.
inline ZenActor** ZenNewArray(const std::vector<ZenActor*>& actors, unsigned int& count)
{
    count = static_cast<unsigned int>(actors.size());
    if (actors.empty())
        return nullptr;
    ZenActor** const array = new ZenActor*[actors.size() + 1]();
    std::copy(actors.begin(), actors.end(), array);
    return array;
}
