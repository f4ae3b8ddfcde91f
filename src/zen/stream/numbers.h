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

// The numbers of objects in a file. Each kind is counted from 1, and later references use the number.

struct ZenOStreamNumbers {
    // Returns 1 and the number of an object that was written before. A new object gets the next number, and the result
    // is 0.
    template<class Numbers>
    static unsigned long find(Numbers& known, const typename Numbers::key_type& key, unsigned int& number)
    {
        const auto [entry, isNew] = known.try_emplace(key, static_cast<unsigned int>(known.size() + 1));
        number = entry->second;
        return !isNew;
    }

    // Shares are known by their serials, because a new share may get the address of a deleted one.
    using Arrays = std::array<unsigned long, 5>;
    std::unordered_map<unsigned long, unsigned int> shares;
    std::map<Arrays, unsigned int> polygons;

    std::unordered_map<const ZenActor*, unsigned int> actors;
    std::unordered_map<const ZenMakeUp*, unsigned int> makeUps;
    std::unordered_map<const ZenTexture*, unsigned int> textures;
    bool inFile = false; // outside a file, resources have no numbers and are always written whole
};

// Shared resources by their numbers in the file. Each is kept in use while the file is read: otherwise it would die
// together with a damaged actor that used it.
template<class Resource>
class ZenReadNumbers {
public:
    ZenReadNumbers() = default;
    ~ZenReadNumbers() { clear(); }
    ZenReadNumbers(const ZenReadNumbers&) = delete;
    ZenReadNumbers& operator=(const ZenReadNumbers&) = delete;

    void add(unsigned int number, Resource* resource) // if a number comes twice, the first resource counts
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
            resource->releaseKeeping(); // the reader's caller may not have taken a use yet
        m_resources.clear();
    }

private:
    std::unordered_map<unsigned int, Resource*> m_resources;
};

struct ZenIStreamNumbers {
    std::vector<ZenActor*> actors; // only while a file is read
    ZenReadNumbers<ZenMakeUp> makeUps;
    ZenReadNumbers<ZenTexture> textures;
    std::vector<ZenUse<ZenShare>> shares; // all shares; in a damaged text, several may have the same number
    std::unordered_map<unsigned int, ZenShare*> sharesByNumber;
    std::unordered_map<unsigned int, std::unique_ptr<const ZenPolygon>> polygons;
    int nesting = 0; // how many records are being read, one inside the other
};
