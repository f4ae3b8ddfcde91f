#pragma once

#include <zen/report.h>

#include <cstddef>
#include <cstdlib>
#include <type_traits>

// An array for temporary data, kept between uses to save allocations. It only grows, by doubling, and keeps its
// contents. Declare it static: it has no destructor, so that static finalisers may still use it.
template<class T>
class ZenScratchArray {
public:
    // Room for at least this many entries, valid until the next call. Never null.
    T* get(std::size_t count)
    {
        if (!m_entries || count > m_capacity)
            grow(count);
        return m_entries;
    }

private:
    void grow(std::size_t count);

    T* m_entries = nullptr;
    std::size_t m_capacity = 0;
};

template<class T>
void ZenScratchArray<T>::grow(std::size_t count)
{
    static_assert(std::is_trivially_copyable_v<T>, "realloc() moves the entries");
    std::size_t capacity = m_entries ? m_capacity : count + 2;
    while (capacity < count)
        capacity *= 2;
    void* entries = std::realloc(static_cast<void*>(m_entries), capacity * sizeof(T));
    if (!entries) {
        // No caller expects null: going on would write to address 0.
        ZenError("## No memory for %zu scratch entries of %zu bytes.\n", capacity, sizeof(T));
        std::exit(EXIT_FAILURE);
    }
    m_entries = static_cast<T*>(entries);
    m_capacity = capacity;
}
