#pragma once

#include <zen/table.h>

// These functions visit all items of a hash table, bucket by bucket. The table must not change meanwhile.

template<class Test>
const ZenAListItem* ZenFindItem(const ZenHashBuckets& table, Test test) // null when no item passes
{
    for (unsigned long i = 0; i < table.bucketCount(); ++i)
        if (const ZenAList* bucket = table.bucket(i))
            for (const ZenAListItem* item = bucket->first; item; item = item->next)
                if (test(*item))
                    return item;
    return nullptr;
}

template<class Action>
void ZenForEachItem(const ZenHashBuckets& table, Action action)
{
    ZenFindItem(table, [&](const ZenAListItem& item) {
        action(item);
        return false;
    });
}
