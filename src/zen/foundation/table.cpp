/*
 * Hash tables whose buckets are linked lists, made when the first item for a bucket arrives. Each
 * bucket with a list also keeps the address of the null pointer at its end, so add() appends
 * without a walk, and changes to the list must keep that address right. Pointer keys are found
 * through their bucket, string keys through the map m_items, which points to the same items and
 * must change along with them.
 */
#include "foundation/chain.h"

#include <zen/table.h>

#include <cassert>
#include <cstdint>
#include <cstring>

namespace {

unsigned long hashOf(const void* key)
{
    return reinterpret_cast<std::uintptr_t>(key);
}

} // namespace

ZenHashBuckets::ZenHashBuckets(unsigned long bucketCount) :
    m_bucketCount(bucketCount), m_buckets(new Bucket[bucketCount])
{
    assert(bucketCount > 0);
}

ZenHashBuckets::~ZenHashBuckets() = default;

void ZenHashBuckets::empty()
{
    for (unsigned long i = 0; i < m_bucketCount; ++i) {
        if (Bucket& bucket = m_buckets[i]; bucket.list) {
            bucket.list->empty();
            // The list itself is kept, so the next add() must write at its head again.
            bucket.end = &bucket.list->first;
        }
    }
    m_count = 0;
}

ZenAListItem* ZenHashBuckets::add(unsigned long hash, const void* key, void* value)
{
    Bucket& bucket = m_buckets[hash % m_bucketCount];
    if (!bucket.list) {
        bucket.list.reset(new ZenAList);
        if (!bucket.list)
            return nullptr;
        bucket.end = &bucket.list->first;
    }
    ZenAListItem* const item = *bucket.end = new ZenAListItem(key, value);
    if (item) {
        bucket.end = &item->next;
        ++m_count;
    }
    return item;
}

unsigned long ZenHashBuckets::remove(unsigned long hash, const ZenAListItem* item)
{
    Bucket& bucket = m_buckets[hash % m_bucketCount];
    if (!bucket.list)
        return 0;
    if (item) {
        // The item must be in this bucket, as the walk has no other end.
        ZenAListItem** place = &bucket.list->first;
        while (*place != item)
            place = &(*place)->next;
        delete ZenDetachCell(*place);
        // The last item is gone, so the next one is appended where the pointer to it was.
        if (!*place)
            bucket.end = place;
        --m_count;
    }
    // Also 1 when there was no item to remove; 0 is for a bucket that never got a list.
    return 1;
}

unsigned long ZenHashTable::put(void* key, void* value)
{
    return add(hashOf(key), key, value) != nullptr;
}

void* ZenHashTable::get(void* key) const
{
    const ZenAList* list = bucketOf(hashOf(key));
    return list ? list->get(key) : nullptr;
}

unsigned long ZenHashTable::remove(void* key)
{
    const ZenAList* list = bucketOf(hashOf(key));
    return ZenHashBuckets::remove(hashOf(key), list && list->first ? list->first->find(key) : nullptr);
}

void ZenStringHashTable::empty()
{
    m_items.clear();
    ZenHashBuckets::empty();
}

unsigned long ZenStringHashTable::makeKey(const char* name) const
{
    // The order of letters does not count: "ab" and "ba" both give 195 and share a bucket. find()
    // does not depend on this sum.
    unsigned long sum = 0;
    for (; *name; ++name)
        sum += static_cast<unsigned char>(*name);
    return sum;
}

ZenAListItem* ZenStringHashTable::find(const char* name) const
{
    const auto found = name ? m_items.find(name) : m_items.end();
    return found == m_items.end() ? nullptr : found->second;
}

unsigned long ZenStringHashTable::put(const char* name, void* value)
{
    ZenAListItem* item = find(name);
    if (item)
        item->value = value;
    else if ((item = add(makeKey(name), name, value)))
        m_items.emplace(name, item);
    return item != nullptr;
}

void* ZenStringHashTable::get(const char* name) const
{
    const ZenAListItem* item = find(name);
    return item ? item->value : nullptr;
}

unsigned long ZenStringHashTable::remove(const char* name)
{
    const ZenAListItem* item = find(name);
    if (item)
        m_items.erase(name);
    return ZenHashBuckets::remove(makeKey(name), item);
}

unsigned long ZenStringHashTable::remove(const char* name, void* value)
{
    // An item with another value stays, and the result is still 1.
    const ZenAListItem* item = find(name);
    return !item || item->value == value ? remove(name) : 1;
}
