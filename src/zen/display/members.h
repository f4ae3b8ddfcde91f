#pragma once

#include <cstring>
#include <list>
#include <unordered_map>

// The objects of one kind that a director holds, in order. Each object is there only once, and is removed without a
// search.
template<class T>
class ZenMembers {
public:
    void insert(T* member) { add(member, m_members.begin()); } // at the front
    void append(T* member) { add(member, m_members.end()); }
    bool remove(const T* member) // false when the member is not there
    {
        const auto found = m_places.find(member);
        if (found == m_places.end())
            return false;
        m_members.erase(found->second);
        m_places.erase(found);
        return true;
    }

    bool contains(const T* member) const { return m_places.contains(member); }
    T* find(const char* name) const // the first member of this name
    {
        for (T* member : m_members)
            if (name && member->name() && std::strcmp(member->name(), name) == 0)
                return member;
        return nullptr;
    }

    bool empty() const { return m_members.empty(); }
    T* front() const { return m_members.front(); }
    auto begin() const { return m_members.begin(); }
    auto end() const { return m_members.end(); }

private:
    using Place = typename std::list<T*>::iterator;

    void add(T* member, Place before)
    {
        if (const auto [entry, isNew] = m_places.try_emplace(member); isNew)
            entry->second = m_members.insert(before, member);
    }

    std::list<T*> m_members;
    std::unordered_map<const T*, Place> m_places;
};
