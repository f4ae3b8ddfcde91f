#pragma once

#include <zen/list.h>

#include <memory>
#include <string_view>
#include <unordered_map>

// Hash tables with a fixed number of buckets, each an association list made when it is first needed.
// They own neither keys nor values.

// What the tables have in common. Applications use the two below.
class ZenHashBuckets {
public:
    ZenHashBuckets(const ZenHashBuckets&) = delete;
    ZenHashBuckets& operator=(const ZenHashBuckets&) = delete;

    void empty();

    unsigned long count() const { return m_count; }
    unsigned long bucketCount() const { return m_bucketCount; }
    const ZenAList* bucket(unsigned long index) const { return m_buckets[index].list.get(); } // null when never used

protected:
    explicit ZenHashBuckets(unsigned long bucketCount);
    ~ZenHashBuckets();

    ZenAList* bucketOf(unsigned long hash) const { return m_buckets[hash % m_bucketCount].list.get(); }
    ZenAListItem* add(unsigned long hash, const void* key, void* value); // null when there is no memory
    unsigned long remove(unsigned long hash, const ZenAListItem* item);  // 0 only when the bucket was never used

    unsigned long m_count = 0;

private:
    struct Bucket {
        std::unique_ptr<ZenAList> list;
        ZenAListItem** end = nullptr; // where the next item goes
    };

    unsigned long m_bucketCount;
    std::unique_ptr<Bucket[]> m_buckets;
};

class ZenHashTable : public ZenHashBuckets {
public:
    explicit ZenHashTable(unsigned long bucketCount) : ZenHashBuckets(bucketCount) {}

    unsigned long put(void* key, void* value); // does not look for the key: the first pair put counts
    void* get(void* key) const;
    unsigned long remove(void* key); // 0 only when the key's bucket was never used
};

// Keyed by text. The table keeps the pointer given with the first put() of a name: it must stay valid.
class ZenStringHashTable : public ZenHashBuckets {
public:
    explicit ZenStringHashTable(unsigned long bucketCount) : ZenHashBuckets(bucketCount) {}

    void empty();
    unsigned long makeKey(const char* name) const; // the sum of the bytes
    unsigned long put(const char* name, void* value);
    void* get(const char* name) const;
    unsigned long remove(const char* name);              // 0 only when the name's bucket was never used
    unsigned long remove(const char* name, void* value); // only where the name stands for this value

private:
    ZenAListItem* find(const char* name) const;

    std::unordered_map<std::string_view, ZenAListItem*> m_items; // many names have the same sum: buckets get long
};

// An interned name: equal names give the same key, so keys are compared by address.
class ZenKey {
public:
    ~ZenKey();
    ZenKey(const ZenKey&) = delete;
    ZenKey& operator=(const ZenKey&) = delete;

    char* const name;

private:
    explicit ZenKey(const char* name);
    friend ZenKey* ZenGetKey(const char*, unsigned long);
};

ZenKey* ZenGetKey(const char* name, unsigned long create); // with create 0: null for a name never defined
