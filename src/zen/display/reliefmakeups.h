#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

class ZenMakeUp;

// The makeups that gadgets derived last from those of their actors: a window has many gadgets that look alike. It holds
// no uses, and forgets a set as soon as one of its makeups dies.
class ZenReliefMakeUps {
public:
    using Set = std::array<ZenMakeUp*, 5>;

    // Null when it does not know them. Gadgets with exchanged colours have sets of their own.
    const Set* find(const ZenMakeUp* source, bool exchanged) const
    {
        const Entry& entry = m_entries[slot(source)];
        return entry.source == source && entry.exchanged == exchanged ? &entry.set : nullptr;
    }

    void keep(const ZenMakeUp* source, bool exchanged, const Set& set)
    {
        m_entries[slot(source)] = {source, exchanged, set};
    }

    void forget(const ZenMakeUp* dying)
    {
        for (Entry& entry : m_entries)
            if (entry.source) {
                bool holds = entry.source == dying;
                for (const ZenMakeUp* makeUp : entry.set)
                    holds = holds || makeUp == dying;
                if (holds)
                    entry.source = nullptr;
            }
    }

private:
    struct Entry {
        const ZenMakeUp* source = nullptr;
        bool exchanged = false;
        Set set{};
    };

    static std::size_t slot(const ZenMakeUp* source)
    {
        return reinterpret_cast<std::uintptr_t>(source) * 0x9E3779B97F4A7C15 >> 58; // 64 of them
    }

    std::array<Entry, 64> m_entries;
};
