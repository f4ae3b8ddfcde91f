/*
 * Keeps an area as a list of rectangles together with a box around them. extendBy() merges a new
 * rectangle into the first one it meets, or else hands it to append(), which makes room through
 * grow(). Changes to the whole region go to the rectangles and the box alike, because extendBy()
 * relies on the box to skip its search.
 */
#include <zen/geometry2d.h>

#include <bit>
#include <limits>

namespace {

constexpr unsigned short kMostRectangles = std::numeric_limits<unsigned short>::max();

} // namespace

// m_heap is made from m_capacity, so m_capacity must be declared before it in the class.
Zen2dRegion::Zen2dRegion(short capacity) : m_capacity(std::max(capacity, kInline)), m_heap(makeHeap(m_capacity)) {}

Zen2dRegion::Zen2dRegion(const Zen2dRect& rect, short capacity) : Zen2dRegion(capacity)
{
    extendBy(rect);
}

Zen2dRegion::Zen2dRegion(const Zen2dRegion& other) :
    box(other.box), count(other.count), m_capacity(other.m_capacity), m_heap(makeHeap(m_capacity))
{
    std::copy(other.slots(), other.end(), slots());
}

Zen2dRegion::~Zen2dRegion() = default;

Zen2dRegion& Zen2dRegion::operator=(const Zen2dRegion& other)
{
    if (this == &other)
        return *this;
    box = other.box;
    count = other.count;
    // Assignment sizes the storage by the rectangles in use, while the copy constructor takes over
    // the capacity of the other region.
    m_capacity = std::max<unsigned short>(count, kInline);
    m_heap = makeHeap(m_capacity);
    std::copy(other.slots(), other.end(), slots());
    return *this;
}

// Null while the inline slots are enough. Capacities are powers of two, so that the rectangles seldom move when the
// region grows.
std::unique_ptr<Zen2dRect[]> Zen2dRegion::makeHeap(unsigned short capacity)
{
    if (capacity <= kInline)
        return nullptr;
    return std::make_unique<Zen2dRect[]>(std::bit_ceil<unsigned int>(capacity));
}

void Zen2dRegion::extendBy(const Zen2dRect& rect)
{
    if (count == 0)
        return append(rect);

    const Zen2dRect added = rect; // a copy: `rect` may be in this region, which changes
    const auto meetsAdded = [&](const Zen2dRect& own) { return own.intersects(added); };
    Zen2dRect* const last = end();
    Zen2dRect* const met = box.intersects(added) ? std::find_if(slots(), last, meetsAdded) : last;
    if (met == last)
        return append(added);
    box.extendBy(added);
    // The larger rectangle may now overlap others, which are not merged in turn.
    met->extendBy(added);
}

void Zen2dRegion::append(const Zen2dRect& rect)
{
    // `rect` may be the box or one of the slots, which can change before it is stored.
    const Zen2dRect added = rect;
    box = count ? box.extendBy(added) : added;
    // At 65535 rectangles the list collapses into the box, which already includes the new one. The
    // region may then cover more than before, but loses nothing.
    if (count == kMostRectangles) {
        slots()[0] = box;
        count = 1;
    } else {
        if (count == m_capacity)
            grow();
        slots()[count++] = added;
    }
}

template<class Change>
void Zen2dRegion::changeAll(Change change)
{
    std::for_each(slots(), end(), change);
    change(box);
}

void Zen2dRegion::intersection(const Zen2dRect& r)
{
    if (count == 0)
        return;
    // `r` is copied into the lambda, as it may be a rectangle of this region that changes on the
    // way.
    changeAll([common = r](Zen2dRect& own) { own.intersection(common); });
}

void Zen2dRegion::apply(const Zen2dMatrix& matrix)
{
    changeAll([&](Zen2dRect& own) { matrix.apply(own); });
}

void Zen2dRegion::inverse(const Zen2dMatrix& matrix)
{
    // The box serves as the test: if it cannot be converted, the rectangles are left alone.
    if (matrix.inverse(box)) // otherwise it has reported the reason
        std::for_each(slots(), end(), [&](Zen2dRect& own) { matrix.inverse(own); });
}

void Zen2dRegion::translate(long dx, long dy)
{
    changeAll([=](Zen2dRect& own) {
        own.x = static_cast<int>(own.x + dx);
        own.y = static_cast<int>(own.y + dy);
    });
}

void Zen2dRegion::grow(long dw, long dh)
{
    changeAll([=](Zen2dRect& own) {
        own.w += static_cast<unsigned int>(dw);
        own.h += static_cast<unsigned int>(dh);
    });
}

void Zen2dRegion::grow()
{
    if (m_capacity == kMostRectangles)
        return;
    // m_capacity goes up by one at a time, but a heap block has room up to the next power of two.
    // Going from 64 to 65 on the heap allocates 128 slots, and the next 63 steps only raise the
    // number.
    const bool full = m_capacity == kInline || std::has_single_bit(m_capacity);
    ++m_capacity;
    if (!full)
        return;
    auto larger = makeHeap(m_capacity);
    std::copy(slots(), end(), larger.get());
    // This frees the old block, so it must follow the copy.
    m_heap = std::move(larger);
}
