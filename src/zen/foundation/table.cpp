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

bool isNamed(const ZenAListItem* item, const char* name)
{
    const char* key = static_cast<const char*>(item->key);
    return *key == *name && std::strcmp(key, name) == 0;
}

// Returns how many items matched.
template<class Test>
unsigned long removeItems(ZenAList* list, Test matches)
{
    unsigned long removed = 0;
    for (ZenAListItem** place = &list->first; *place;) {
        if (matches(*place)) {
            delete detachCell(*place);
            ++removed;
        } else {
            place = &(*place)->next;
        }
    }
    return removed;
}

} // namespace

ZenHashBuckets::ZenHashBuckets(unsigned long bucketCount) :
    m_bucketCount(bucketCount), m_buckets(new ZenAList*[bucketCount]())
{
    assert(bucketCount > 0);
}

ZenHashBuckets::~ZenHashBuckets()
{
    for (unsigned long i = 0; i < m_bucketCount; ++i)
        delete m_buckets[i];
    delete[] m_buckets;
}

void ZenHashBuckets::empty()
{
    for (unsigned long i = 0; i < m_bucketCount; ++i) {
        if (m_buckets[i])
            m_buckets[i]->empty();
    }
    m_count = 0;
}

unsigned long ZenHashBuckets::add(unsigned long hash, const void* key, void* value)
{
    ZenAList*& list = bucketOf(hash);
    if (!list)
        list = new ZenAList;
    if (!list)
        return 0;
    ZenAListItem*& end = chainEnd(list->first);
    end = new ZenAListItem(key, value);
    if (!end)
        return 0;
    ++m_count;
    return 1;
}

unsigned long ZenHashTable::put(void* key, void* value)
{
    return add(hashOf(key), key, value);
}

void* ZenHashTable::get(void* key) const
{
    const ZenAList* list = bucketOf(hashOf(key));
    return list ? list->get(key) : nullptr;
}

unsigned long ZenHashTable::remove(void* key)
{
    ZenAList* list = bucketOf(hashOf(key));
    if (!list)
        return 0;
    m_count -= list->remove(key);
    return 1;
}

unsigned long ZenStringHashTable::makeKey(const char* name) const
{
    unsigned long sum = 0;
    for (; *name; ++name)
        sum += static_cast<unsigned char>(*name);
    return sum;
}

ZenAListItem* ZenStringHashTable::find(const char* name) const
{
    const ZenAList* list = bucketOf(makeKey(name));
    ZenAListItem* item = list ? list->first : nullptr;
    while (item && !isNamed(item, name))
        item = item->next;
    return item;
}

unsigned long ZenStringHashTable::put(const char* name, void* value)
{
    if (ZenAListItem* item = find(name)) {
        item->value = value;
        return 1;
    }
    return add(makeKey(name), name, value);
}

void* ZenStringHashTable::get(const char* name) const
{
    const ZenAListItem* item = find(name);
    return item ? item->value : nullptr;
}

unsigned long ZenStringHashTable::remove(const char* name)
{
    ZenAList* list = bucketOf(makeKey(name));
    if (!list)
        return 0;
    m_count -= removeItems(list, [=](const ZenAListItem* item) { return isNamed(item, name); });
    return 1;
}

unsigned long ZenStringHashTable::remove(const char* name, void* value)
{
    ZenAList* list = bucketOf(makeKey(name));
    if (!list)
        return 0;
    m_count -= removeItems(list, [=](const ZenAListItem* item) { return item->value == value && isNamed(item, name); });
    return 1;
}
