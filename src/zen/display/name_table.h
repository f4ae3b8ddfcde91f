#pragma once

#include <list>
#include <numeric>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// Objects by name. The table copies the names, because an object that takes over a name may outlive the first owner of
// the name. Buckets only decide the order of the objects; they are no help in a search, since most names of colours
// fall into a few of them.
template<class T>
class ZenNameTable {
public:
    struct Entry {
        std::string name;
        T* object;
    };
    using Bucket = std::list<Entry>;

    explicit ZenNameTable(unsigned long bucketCount) : m_buckets(bucketCount) {}

    T* get(const char* name) const // null for an unknown name, and for none
    {
        const auto place = name ? m_places.find(name) : m_places.end();
        return place == m_places.end() ? nullptr : place->second->object;
    }
    void put(const char* name, T* object) // replaces the object that has the name
    {
        if (const auto place = m_places.find(name); place != m_places.end()) {
            place->second->object = object;
            return;
        }
        Bucket& bucket = m_buckets[bucketOf(name)];
        const auto entry = bucket.insert(bucket.end(), {name, object});
        m_places.emplace(entry->name, entry);
    }
    void remove(const char* name, const T* object) // only if the name stands for this object
    {
        const auto place = m_places.find(name);
        if (place == m_places.end() || place->second->object != object)
            return;
        const auto entry = place->second;
        m_places.erase(place);
        m_buckets[bucketOf(entry->name)].erase(entry);
    }
    void remove(const T* object) // removes all names of the object; searches the whole table
    {
        for (Bucket& bucket : m_buckets)
            bucket.remove_if([&](const Entry& entry) { return entry.object == object && m_places.erase(entry.name); });
    }

    unsigned long count() const { return m_places.size(); }
    unsigned long bucketCount() const { return m_buckets.size(); }
    const Bucket& bucket(unsigned long index) const { return m_buckets[index]; }
    unsigned long bucketOf(std::string_view name) const
    {
        const auto add = [](unsigned long sum, unsigned char byte) { return sum + byte; };
        return std::accumulate(name.begin(), name.end(), 0ul, add) % m_buckets.size();
    }
    std::vector<T*> objects() const // in the table's order; an object with several names comes several times
    {
        std::vector<T*> found;
        found.reserve(count());
        for (const Bucket& bucket : m_buckets)
            for (const Entry& entry : bucket)
                found.push_back(entry.object);
        return found;
    }

private:
    std::vector<Bucket> m_buckets;
    std::unordered_map<std::string_view, typename Bucket::iterator> m_places;
};
