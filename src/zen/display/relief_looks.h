#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

class ZenMakeUp;
class ZenReliefLook;

// A cache of the looks that gadgets derive from makeups, since a window has many gadgets that look alike. The cache
// holds no uses: a look that dies, or whose makeup dies, is forgotten.
class ZenReliefLooks {
public:
    // Null when the look is not in the cache. Gadgets with exchanged colours have looks of their own.
    ZenReliefLook* find(const ZenMakeUp* source, bool exchanged) const
    {
        for (const Entry& entry : m_entries[slot(source)])
            if (entry.source == source && entry.exchanged == exchanged)
                return entry.look;
        return nullptr;
    }

    void keep(const ZenMakeUp* source, bool exchanged, ZenReliefLook* look)
    {
        Slot& entries = m_entries[slot(source)];
        entries = {{{source, exchanged, look}, entries.front()}};
    }

    void forget(const ZenMakeUp* dying)
    {
        for (Entry& entry : m_entries[slot(dying)])
            if (entry.source == dying)
                entry = {};
    }

    void forget(const ZenReliefLook* dying)
    {
        for (Slot& entries : m_entries)
            for (Entry& entry : entries)
                if (entry.look == dying)
                    entry = {};
    }

private:
    struct Entry {
        const ZenMakeUp* source = nullptr;
        bool exchanged = false;
        ZenReliefLook* look = nullptr;
    };
    using Slot = std::array<Entry, 2>; // two makeups in one slot would otherwise displace each other all the time

    static std::size_t slot(const ZenMakeUp* source)
    {
        return reinterpret_cast<std::uintptr_t>(source) * 0x9E3779B97F4A7C15 >> 58; // one of 64
    }

    std::array<Slot, 64> m_entries;
};
