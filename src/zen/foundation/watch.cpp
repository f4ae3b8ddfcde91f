#include <zen/watch.h>

namespace {

ZenWatchLink* firstWatch = nullptr;

}

ZenWatchLink::ZenWatchLink(void* object) : m_object(object), m_next(firstWatch)
{
    if (m_next)
        m_next->m_previous = this;
    firstWatch = this;
}

ZenWatchLink::~ZenWatchLink()
{
    (m_previous ? m_previous->m_next : firstWatch) = m_next;
    if (m_next)
        m_next->m_previous = m_previous;
}

void ZenWatchLink::died(const void* object)
{
    for (ZenWatchLink* watch = firstWatch; watch; watch = watch->m_next)
        if (watch->m_object == object)
            watch->m_object = nullptr;
}
