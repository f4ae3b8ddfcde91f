#pragma once

#include <unordered_map>
#include <vector>

class ZenActor;
class ZenMakeUp;
class ZenTexture;

// What a file has named so far: each kind is counted from 1, and later references are numbers.

struct ZenOStreamNumbers {
    // 1 and its number for a resource that was written before. A new one gets the next number, in a file.
    template<class Resource>
    unsigned long find(std::unordered_map<const Resource*, unsigned int>& known, const Resource* resource,
                       unsigned int& number) const
    {
        if (!inFile)
            return 0;
        const auto [entry, isNew] = known.try_emplace(resource, static_cast<unsigned int>(known.size() + 1));
        number = entry->second;
        return !isNew;
    }

    std::unordered_map<const ZenActor*, unsigned int> actors;
    std::unordered_map<const ZenMakeUp*, unsigned int> makeUps;
    std::unordered_map<const ZenTexture*, unsigned int> textures;
    bool inFile = false; // else nothing is counted, and all is written whole
};

// Shared resources by the numbers that a file gives them. Each has a use meanwhile: an actor that turns out damaged
// would take its own along.
template<class Resource>
class ZenReadNumbers {
public:
    ZenReadNumbers() = default;
    ~ZenReadNumbers() { clear(); }
    ZenReadNumbers(const ZenReadNumbers&) = delete;
    ZenReadNumbers& operator=(const ZenReadNumbers&) = delete;

    void add(unsigned int number, Resource* resource) // the first one of a number counts
    {
        if (m_resources.try_emplace(number, resource).second)
            resource->use();
    }
    Resource* get(unsigned int number) const // null when there is none
    {
        const auto found = m_resources.find(number);
        return found == m_resources.end() ? nullptr : found->second;
    }
    void clear()
    {
        for (const auto& [number, resource] : m_resources)
            resource->releaseKeeping(); // who read it may not have taken a use yet
        m_resources.clear();
    }

private:
    std::unordered_map<unsigned int, Resource*> m_resources;
};

struct ZenIStreamNumbers {
    std::vector<ZenActor*> actors; // only while a file is read
    ZenReadNumbers<ZenMakeUp> makeUps;
    ZenReadNumbers<ZenTexture> textures;
    int nesting = 0; // of records
};
