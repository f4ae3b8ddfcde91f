#pragma once

#include <cstddef>
#include <vector>

class ZenActor;
class ZenCast;

// One layer of a stage or a theater: actors in the order in which they are drawn, the last one on top. Each actor knows
// its place, so that adding and removing are as quick among very many as among a few.
class ZenLayer {
public:
    virtual ~ZenLayer() = default;
    ZenLayer(const ZenLayer&) = delete;
    ZenLayer& operator=(const ZenLayer&) = delete;

    void append(ZenActor* actor); // on top
    void insert(ZenActor* actor); // below all others
    unsigned long remove(ZenActor* actor);
    long position(const ZenActor* actor) const; // -1 when it is not here
    unsigned long pop(ZenActor* actor);         // changes places with the top actor
    unsigned long push(ZenActor* actor);        // changes places with the bottom actor
    void empty(unsigned long del);
    void apply(void (*function)(ZenActor*, void*), void* data);

    unsigned int count() const { return m_count; }
    ZenActor* actor(unsigned int index) const { return actors()[index]; }
    unsigned int capacity() const { return static_cast<unsigned int>(m_places.capacity()); }
    unsigned short number() const { return m_number; }

protected:
    ZenLayer(ZenCast* cast, unsigned short number);
    void close(); // deletes the actors and leaves the cast: called by the destructors of derived classes

    const std::vector<ZenActor*>& actors() const; // without gaps

    ZenCast* cast() const { return m_cast; }

private:
    friend class ZenCast;

    void init();
    long find(const ZenActor* actor) const;
    void put(ZenActor* actor, std::size_t place) const;
    void makeRoomBelow();
    unsigned long exchange(ZenActor* actor, ZenActor* other);
    ZenActor* top() const { return m_count ? m_places.back() : nullptr; }
    ZenActor* bottom() const { return m_count ? m_places[m_lowest] : nullptr; }

    ZenCast* m_cast;
    mutable std::vector<ZenActor*> m_places; // null where no actor is, but never at the end
    mutable std::size_t m_lowest = 0;        // the first place with an actor
    unsigned int m_count = 0;
    unsigned short m_number;
};
