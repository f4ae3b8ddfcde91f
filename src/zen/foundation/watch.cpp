#include <zen/watch.h>

#include <cstddef>
#include <cstdint>

namespace {

// Watches are in chains by the addresses of their objects, so that the death of an object looks at few of them.
ZenWatchLink*& chainOf(const void* object)
{
    constexpr std::size_t count = 1024, alignment = alignof(std::max_align_t);
    static ZenWatchLink* chains[count];
    return chains[reinterpret_cast<std::uintptr_t>(object) / alignment % count];
}

} // namespace

void ZenWatchLink::watch(void* object)
{
    if (m_object) {
        *m_place = m_next;
        if (m_next)
            m_next->m_place = m_place;
    }
    m_object = object;
    if (!m_object)
        return;
    m_place = &chainOf(m_object);
    m_next = *m_place;
    if (m_next)
        m_next->m_place = &m_next;
    *m_place = this;
}

void ZenWatchLink::died(const void* object)
{
    ZenWatchLink* next;
    for (ZenWatchLink* link = chainOf(object); link; link = next) {
        next = link->m_next;
        if (link->m_object == object)
            link->watch(nullptr);
    }
}
