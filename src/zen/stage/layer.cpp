/*
 * Keeps the actors of a layer in drawing order in a vector whose null slots are gaps. Each actor
 * remembers its slot in m_place, m_count leaves out the gaps, and m_lowest is the first slot in
 * use. Removing only makes a gap, and actors() closes the gaps before anyone sees the list.
 */
#include <zen/cast.h>
#include <zen/layer.h>

#include <algorithm>

ZenLayer::ZenLayer(ZenCast* cast, unsigned short number) : m_cast(cast), m_number(number)
{
    init();
}

void ZenLayer::close()
{
    if (m_count)
        empty(1);
    m_cast->forget(this);
}

void ZenLayer::init()
{
    m_places = {};
    m_places.reserve(4);
    m_lowest = 0;
}

void ZenLayer::put(ZenActor* actor, std::size_t place) const
{
    m_places[place] = actor;
    actor->m_place = static_cast<unsigned int>(place);
}

long ZenLayer::find(const ZenActor* actor) const
{
    if (actor->m_place < m_places.size() && m_places[actor->m_place] == actor)
        return actor->m_place;
    const auto found = std::find(m_places.begin(), m_places.end(), actor); // m_place may belong to another layer
    return found == m_places.end() ? -1 : found - m_places.begin();
}

const std::vector<ZenActor*>& ZenLayer::actors() const
{
    // Fewer actors than slots means gaps. Closing them shifts actors, so each gets its new
    // m_place: in null, A, null, B the place of B changes from 3 to 1.
    if (m_count < m_places.size()) {
        std::erase(m_places, nullptr);
        for (std::size_t i = 0; i < m_places.size(); ++i)
            put(m_places[i], i);
        m_lowest = 0;
    }
    return m_places;
}

void ZenLayer::append(ZenActor* actor)
{
    if (m_places.capacity() <= m_places.size() + 1) // there is always a free slot
        m_places.reserve(2 * m_places.capacity());
    m_places.push_back(nullptr);
    put(actor, m_places.size() - 1);
    ++m_count;
}

void ZenLayer::insert(ZenActor* actor)
{
    if (m_count == 0)
        return append(actor);
    if (m_lowest == 0)
        makeRoomBelow();
    put(actor, --m_lowest);
    ++m_count;
}

// Making room moves all actors up, so a large layer makes room for as many actors as it has.
void ZenLayer::makeRoomBelow()
{
    // A vector of 10 slots gets 1 free slot, one of 100 gets 100, enough for the next 100 inserts.
    constexpr std::size_t many = 64;
    const std::size_t size = m_places.size(), room = size < many ? 1 : size;
    if (m_places.capacity() <= size + room)
        m_places.reserve(2 * m_places.capacity() + room);
    m_places.insert(m_places.begin(), room, nullptr);
    for (std::size_t i = room; i < m_places.size(); ++i)
        if (m_places[i])
            put(m_places[i], i);
    m_lowest = room;
}

unsigned long ZenLayer::remove(ZenActor* actor)
{
    const long place = find(actor);
    if (place < 0)
        return 0;
    m_places[place] = nullptr;
    // The loops below stop at an actor, so they must not run when none is left.
    if (--m_count == 0) {
        m_places.clear();
        m_lowest = 0;
        return 1;
    }
    while (!m_places.back())
        m_places.pop_back();
    while (!m_places[m_lowest])
        ++m_lowest;
    // With 16 slots, the gaps are closed when 3 actors are left, not yet at 4.
    if (m_count < m_places.size() / 4)
        actors();
    return 1;
}

long ZenLayer::position(const ZenActor* actor) const
{
    actors();
    return find(actor);
}

unsigned long ZenLayer::pop(ZenActor* actor)
{
    return exchange(actor, top());
}

unsigned long ZenLayer::push(ZenActor* actor)
{
    return exchange(actor, bottom());
}

unsigned long ZenLayer::exchange(ZenActor* actor, ZenActor* other)
{
    // The slot is kept because the first put changes the actor's m_place. Actors between the two
    // stay where they are.
    const long place = find(actor);
    if (place < 0 || actor == other)
        return 0;
    put(actor, find(other));
    put(other, place);
    return 1;
}

void ZenLayer::empty(unsigned long del)
{
    // The cast gets a copy, since m_places may change while it works.
    m_cast->emptyOf(std::vector(actors()), del);
}

void ZenLayer::apply(void (*function)(ZenActor*, void*), void* data)
{
    m_cast->apply(std::vector(actors()), function, data);
}
