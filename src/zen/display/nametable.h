#pragma once

#include "foundation/tableitems.h"

#include <string>
#include <vector>

// Objects by name. It keeps its own copies of the names: an object that takes over a name outlives the one that the
// entry was made for.
template<class T>
class ZenNameTable {
public:
    explicit ZenNameTable(unsigned long bucketCount) : m_table(bucketCount) {}

    T* get(const char* name) const
    {
        const Entry* entry = static_cast<const Entry*>(m_table.get(name));
        return entry ? entry->object : nullptr;
    }
    void put(const char* name, T* object) // in place of the one that has the name
    {
        if (Entry* entry = static_cast<Entry*>(m_table.get(name))) {
            entry->object = object;
            return;
        }
        Entry* entry = new Entry{name, object};
        m_table.put(entry->name.c_str(), entry);
    }
    void remove(const char* name, const T* object) // unless the name stands for another one
    {
        Entry* entry = static_cast<Entry*>(m_table.get(name));
        if (!entry || entry->object != object)
            return;
        m_table.remove(entry->name.c_str());
        delete entry;
    }
    void remove(const T* object) // under all its names; searches the whole table
    {
        for (const Entry* entry : entries())
            if (entry->object == object)
                remove(entry->name.c_str(), object);
    }
    ~ZenNameTable()
    {
        for (const Entry* entry : entries())
            delete entry;
    }

    struct Entry {
        std::string name;
        T* object;
    };

    unsigned long count() const { return m_table.count(); }
    unsigned long bucketCount() const { return m_table.bucketCount(); }
    std::vector<const Entry*> bucket(unsigned long index) const
    {
        std::vector<const Entry*> found;
        if (const ZenAList* bucket = m_table.bucket(index))
            for (const ZenAListItem* item = bucket->first; item; item = item->next)
                found.push_back(static_cast<const Entry*>(item->value));
        return found;
    }
    std::vector<T*> objects() const // in the table's order; one that has several names comes as often
    {
        std::vector<T*> found;
        found.reserve(m_table.count());
        for (const Entry* entry : entries())
            found.push_back(entry->object);
        return found;
    }

private:
    std::vector<const Entry*> entries() const
    {
        std::vector<const Entry*> found;
        found.reserve(m_table.count());
        forEachItem(m_table, [&](const ZenAListItem& item) { found.push_back(static_cast<const Entry*>(item.value)); });
        return found;
    }

    ZenStringHashTable m_table;
};
