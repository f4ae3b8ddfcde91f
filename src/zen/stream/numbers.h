#pragma once

#include <zen/polygon.h>

#include <array>
#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

class ZenActor;
class ZenMakeUp;
class ZenTexture;

// What a file has named so far: each kind is counted from 1, and later references are numbers.

struct ZenOStreamNumbers {
    // 1 and its number for what was written before. What is new gets the next number.
    template<class Numbers>
    static unsigned long find(Numbers& known, const typename Numbers::key_type& key, unsigned int& number)
    {
        const auto [entry, isNew] = known.try_emplace(key, static_cast<unsigned int>(known.size() + 1));
        number = entry->second;
        return !isNew;
    }

    // Shares go by their serials: one that was dropped may leave its address to the next.
    using Arrays = std::array<unsigned long, 5>;
    std::unordered_map<unsigned long, unsigned int> shares;
    std::map<Arrays, unsigned int> polygons;

    std::unordered_map<const ZenActor*, unsigned int> actors;
    std::unordered_map<const ZenMakeUp*, unsigned int> makeUps;
    std::unordered_map<const ZenTexture*, unsigned int> textures;
    bool inFile = false; // else no resource is counted, and each is written whole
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
    std::vector<ZenUse<ZenShare>> shares; // all of them, some of which may have the same number in a damaged text
    std::unordered_map<unsigned int, ZenShare*> sharesByNumber;
    std::unordered_map<unsigned int, std::unique_ptr<const ZenPolygon>> polygons;
    int nesting = 0; // of records
};
