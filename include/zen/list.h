#pragma once

#include <zen/memory.h>

// The library's containers of untyped pointers. They own their cells and never what the values point to;
// searches compare pointers and find the entry nearest the front.

// A cell, and the chain of all cells that follow it.
class ZenLink : public ZenPooled {
public:
    explicit ZenLink(void* value, ZenLink* next = nullptr) : value(value), next(next) {}
    ~ZenLink(); // also deletes all cells behind it
    ZenLink(const ZenLink&) = delete;
    ZenLink& operator=(const ZenLink&) = delete;

    ZenLink* last() const;
    unsigned int length() const;
    void* operator[](unsigned int index) const;         // null past the end
    ZenLink* setValue(unsigned int index, void* value); // the cell, or null past the end
    ZenLink* find(const void* value) const;
    ZenLink* remove(void* value); // the head of what remains; this cell may be gone

    void* value;
    ZenLink* next;
};

// A chain with its first and its last cell: both null, or both set.
class ZenList : public ZenPooled {
public:
    ZenList() = default;
    ~ZenList();
    ZenList(const ZenList&) = delete;
    ZenList& operator=(const ZenList&) = delete;

    void insert(void* value); // in front
    void append(void* value);
    void insert(ZenLink* link); // takes the cell over
    void append(ZenLink* link); // takes the cell over; its next must be null

    unsigned long remove(void* value); // 0 when the list does not hold it
    ZenLink* removeLink(void* value);  // the detached cell, now the caller's, or null
    void empty();

    void swap(void* a, void* b);
    void push(void* value); // one place towards the front
    void pop(void* value);  // one place towards the end

    unsigned int length() const { return first ? first->length() : 0; }
    void* operator[](unsigned int index) const { return first ? (*first)[index] : nullptr; }
    ZenLink* setValue(unsigned int index, void* value) { return first ? first->setValue(index, value) : nullptr; }
    ZenLink* find(const void* value) const { return first ? first->find(value) : nullptr; }

    ZenLink* first = nullptr;
    ZenLink* last = nullptr;
};

class ZenAListItem : public ZenPooled {
public:
    ZenAListItem(const void* key, void* value, ZenAListItem* next = nullptr) : key(key), value(value), next(next) {}
    ~ZenAListItem(); // also deletes all items behind it
    ZenAListItem(const ZenAListItem&) = delete;
    ZenAListItem& operator=(const ZenAListItem&) = delete;

    ZenAListItem* find(const void* key) const;

    const void* key;
    void* value;
    ZenAListItem* next;
};

// Pairs of a key and a value. insert() and append() do not look for the key: the pair nearest the front counts.
class ZenAList : public ZenPooled {
public:
    ZenAList() = default;
    ~ZenAList();
    ZenAList(const ZenAList&) = delete;
    ZenAList& operator=(const ZenAList&) = delete;

    void insert(const void* key, void* value);
    void append(const void* key, void* value);
    unsigned long replace(const void* key, void* value); // 0, and nothing added, when the key is missing
    unsigned long remove(const void* key);
    void empty();

    void* get(const void* key) const; // null also stands for a stored null: find() tells them apart
    unsigned long find(const void* key) const;
    unsigned int length() const;

    ZenAListItem* first = nullptr;
};
