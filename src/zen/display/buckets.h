#pragma once

#include <algorithm>
#include <vector>

// Objects in buckets, found by keys that several objects may share. The objects belong to others.
template<class T>
class ZenBuckets {
public:
    explicit ZenBuckets(unsigned long bucketCount) : m_buckets(bucketCount) {}

    const std::vector<T*>& bucket(unsigned int key) const { return m_buckets[key % m_buckets.size()]; }

    unsigned long count() const { return m_count; }
    unsigned long bucketCount() const { return m_buckets.size(); }
    std::vector<T*> objects() const
    {
        std::vector<T*> found;
        found.reserve(m_count);
        for (const std::vector<T*>& bucket : m_buckets)
            found.insert(found.end(), bucket.begin(), bucket.end());
        return found;
    }
    void empty()
    {
        for (std::vector<T*>& bucket : m_buckets)
            bucket.clear();
        m_count = 0;
    }

protected:
    void put(unsigned int key, T* object) // an object is there only once
    {
        std::vector<T*>& place = m_buckets[key % m_buckets.size()];
        if (std::find(place.begin(), place.end(), object) != place.end())
            return;
        place.push_back(object);
        ++m_count;
    }
    unsigned long remove(unsigned int key, T* object) // 0 when the object is not there
    {
        const unsigned long removed = std::erase(m_buckets[key % m_buckets.size()], object);
        m_count -= removed;
        return removed;
    }

private:
    unsigned long m_count = 0;
    std::vector<std::vector<T*>> m_buckets;
};
