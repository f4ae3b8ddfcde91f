/*
 * Keeps untyped values in singly linked chains, used either bare through their first link or
 * through a list that also knows the last one. A link owns the links behind it, so deleting the
 * first one ends the whole chain, while the values are left alone. The list must keep `first` and
 * `last` in step: `last` counts only while `first` is set.
 */
#include "foundation/chain.h"

#include <zen/list.h>

#include <utility>

namespace {

const ZenLink* linkAt(const ZenLink* link, unsigned int index)
{
    while (link && index-- > 0)
        link = link->next;
    return link;
}

} // namespace

ZenLink::~ZenLink()
{
    ZenDeleteChain(next);
}

ZenLink* ZenLink::last() const
{
    const ZenLink* link = this;
    while (link->next)
        link = link->next;
    return const_cast<ZenLink*>(link);
}

unsigned int ZenLink::length() const
{
    unsigned int count = 0;
    for (const ZenLink* link = this; link; link = link->next)
        ++count;
    return count;
}

void* ZenLink::operator[](unsigned int index) const
{
    const ZenLink* link = linkAt(this, index);
    return link ? link->value : nullptr;
}

ZenLink* ZenLink::setValue(unsigned int index, void* value)
{
    ZenLink* link = const_cast<ZenLink*>(linkAt(this, index));
    if (link)
        link->value = value;
    return link;
}

ZenLink* ZenLink::find(const void* value) const
{
    const ZenLink* link = this;
    while (link && link->value != value)
        link = link->next;
    return const_cast<ZenLink*>(link);
}

// Removes the first match only. The caller must go on with the returned head, since this link
// itself may be the one that is deleted.
ZenLink* ZenLink::remove(void* value)
{
    ZenLink* head = this;
    // Points at the pointer that leads to the current link, so the head needs no case of its own.
    ZenLink** place = &head;
    while (*place && (*place)->value != value)
        place = &(*place)->next;
    if (*place)
        delete ZenDetachCell(*place);
    return head;
}

ZenList::~ZenList()
{
    delete first;
}

void ZenList::insert(void* value)
{
    insert(new ZenLink(value));
}

void ZenList::append(void* value)
{
    append(new ZenLink(value));
}

// Takes a single link: in an empty list it becomes `last` too, so nothing may follow it.
void ZenList::insert(ZenLink* link)
{
    if (!link)
        return; // there was no memory for the link
    if (first)
        link->next = first;
    else
        last = link;
    first = link;
}

void ZenList::append(ZenLink* link)
{
    if (!link)
        return; // there was no memory for the link
    (first ? last->next : first) = link;
    last = link;
}

unsigned long ZenList::remove(void* value)
{
    ZenLink* link = removeLink(value);
    if (!link)
        return 0;
    delete link;
    return 1;
}

// Hands the link over to the caller, who has to delete it; null when no link has the value.
ZenLink* ZenList::removeLink(void* value)
{
    ZenLink* previous = nullptr;
    for (ZenLink* link = first; link; previous = link, link = link->next) {
        if (link->value != value)
            continue;
        // Without this step `last` would still point to a link outside the list. It becomes null
        // when the only link goes.
        if (link == last)
            last = previous;
        return ZenDetachCell(previous ? previous->next : first);
    }
    return nullptr;
}

void ZenList::empty()
{
    delete first;
    first = last = nullptr;
}

// Exchanges the values and not the links, so `first` and `last` stay right. Nothing happens unless
// both are found.
void ZenList::swap(void* a, void* b)
{
    ZenLink* linkOfA = find(a);
    ZenLink* linkOfB = find(b);
    if (linkOfA && linkOfB)
        std::swap(linkOfA->value, linkOfB->value);
}

// Moves a value one place towards the front: in A, B, C, push(C) gives A, C, B. The loop looks one
// link ahead because a link does not know the one before it.
void ZenList::push(void* value)
{
    for (ZenLink* link = first; link && link->next; link = link->next) {
        if (link->next->value == value)
            return std::swap(link->value, link->next->value);
    }
}

// The opposite of push(): in A, B, C, pop(A) gives B, A, C. A value in the last link stays there.
void ZenList::pop(void* value)
{
    ZenLink* link = find(value);
    if (link && link->next)
        std::swap(link->value, link->next->value);
}
