/*
 * Maps pointers to pointers in a chain that is searched from the front. Keys are compared by
 * address, and the list deletes its cells but not keys or values. Duplicates are allowed, and the
 * first match counts.
 */
#include "foundation/chain.h"

#include <zen/list.h>

ZenAListItem::~ZenAListItem()
{
    ZenDeleteChain(next);
}

ZenAListItem* ZenAListItem::find(const void* key) const
{
    const ZenAListItem* item = this;
    while (item && item->key != key)
        item = item->next;
    return const_cast<ZenAListItem*>(item);
}

ZenAList::~ZenAList()
{
    delete first;
}

void ZenAList::insert(const void* key, void* value)
{
    // In front, the new pair hides an older one with the same key.
    if (ZenAListItem* item = new ZenAListItem(key, value, first))
        first = item;
}

void ZenAList::append(const void* key, void* value)
{
    // The end is a reference to the null link, which is `first` in an empty list.
    ZenChainEnd(first) = new ZenAListItem(key, value);
}

unsigned long ZenAList::replace(const void* key, void* value)
{
    ZenAListItem* item = first ? first->find(key) : nullptr;
    if (!item)
        return 0;
    item->value = value;
    return 1;
}

unsigned long ZenAList::remove(const void* key)
{
    for (ZenAListItem** place = &first; *place; place = &(*place)->next) {
        if ((*place)->key != key)
            continue;
        // Detaching clears `next`; otherwise the cell's destructor would delete the rest.
        delete ZenDetachCell(*place);
        return 1;
    }
    return 0;
}

void ZenAList::empty()
{
    ZenDeleteChain(first);
}

void* ZenAList::get(const void* key) const
{
    const ZenAListItem* item = first ? first->find(key) : nullptr;
    // A stored null looks like a missing key; find() tells them apart.
    return item ? item->value : nullptr;
}

unsigned long ZenAList::find(const void* key) const
{
    return first && first->find(key);
}

unsigned int ZenAList::length() const
{
    unsigned int count = 0;
    for (const ZenAListItem* item = first; item; item = item->next)
        ++count;
    return count;
}
