#pragma once

#include <zen/table.h>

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
    ~ZenNameTable()
    {
        for (Entry* entry : entries())
            delete entry;
    }

    unsigned long bucketCount() const { return m_table.bucketCount(); }
    std::vector<T*> objects() const // in the table's order; one that has several names comes as often
    {
        std::vector<T*> found;
        found.reserve(m_table.count());
        for (const Entry* entry : entries())
            found.push_back(entry->object);
        return found;
    }

private:
    struct Entry {
        std::string name;
        T* object;
    };

    std::vector<Entry*> entries() const
    {
        std::vector<Entry*> found;
        found.reserve(m_table.count());
        for (unsigned long i = 0; i < m_table.bucketCount(); ++i)
            if (const ZenAList* bucket = m_table.bucket(i))
                for (const ZenAListItem* item = bucket->first; item; item = item->next)
                    found.push_back(static_cast<Entry*>(item->value));
        return found;
    }

    ZenStringHashTable m_table;
};
