#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

class ZenMakeUp;
class ZenReliefLook;

// The looks that gadgets derived last from the makeups of their actors: a window has many gadgets that look alike. It
// holds no uses, and forgets a look when that or the makeup dies.
class ZenReliefLooks {
public:
    // Null when it does not know it. Gadgets with exchanged colours have looks of their own.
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
    using Slot = std::array<Entry, 2>; // makeups that fall into the same one take turns otherwise

    static std::size_t slot(const ZenMakeUp* source)
    {
        return reinterpret_cast<std::uintptr_t>(source) * 0x9E3779B97F4A7C15 >> 58; // 64 of them
    }

    std::array<Slot, 64> m_entries;
};
