/*
 * Builds vertex kinds and keeps their index in step with their arrays. make() turns the set of
 * arrays into a number, which selects the class from a table. The arrays stay the same for the
 * life of a kind, so each form of copy goes through make() again; only the index and the count of
 * vertices change later. makeIndex() writes the blocks of an index one after another and block()
 * finds them again, so both must skip missing arrays in the same way.
 */
#include "geometry3d/vertex_kind.h"
#include "foundation/new_share.h"

#include <zen/report.h>

#include <algorithm>
#include <span>
#include <utility>

namespace {

using Shares = _ZenVertexType_::Shares;
using Maker = _ZenVertexType_* (*)(const Shares&);

// Gives each class a plain function with the same signature, so that a number known only at run
// time can select a template argument.
template<unsigned int number>
_ZenVertexType_* makeKind(const Shares& shares)
{
    return new ZenVertexKind<number>(shares);
}

template<unsigned int... numbers>
constexpr std::array<Maker, sizeof...(numbers)> makersOf(std::integer_sequence<unsigned int, numbers...>)
{
    return {&makeKind<numbers>...};
}

// Entry n makes ZenVertexKind<n>. The 32 entries cover every sum of the five bits that make() can
// form.
constexpr auto kMakers = makersOf(std::make_integer_sequence<unsigned int, 32>());

constexpr const char* kNames[] = {"point", "color", "normal", "edge", "texture"};

// A copy of an array that can be written, or the same share for a read-only array.
ZenShare* ownOf(ZenShare* share)
{
    if (!share || share->isReadOnly())
        return share;
    const auto copyOf = [share](const auto* array) { return ZenNewShare(std::span(array, share->cardinal()), 0); };
    switch (share->type()) {
    case ZenSharedPoints:
        return copyOf(share->points());
    case ZenSharedPoints4d:
        return copyOf(share->points4d());
    case ZenSharedColors:
        return copyOf(share->colors());
    case ZenSharedNormals:
        return copyOf(share->normals());
    case ZenSharedEdges:
        return copyOf(share->edges());
    case ZenSharedTextures:
        return copyOf(share->textures());
    case ZenSharedIndex:
        return copyOf(share->index());
    }
    return share;
}

} // namespace

std::unique_ptr<_ZenVertexType_> _ZenVertexType_::make(const Shares& shares, bool indexed)
{
    // Points have no bit because every kind has them. Colours and edges with an index give 16 + 1
    // + 4 = 21, which is _ZenVertexIPCE_.
    unsigned int number = indexed ? 16 : 0;
    for (unsigned int array = Colors; array < kArrays; ++array)
        if (shares[array])
            number |= 1U << (array - Colors);
    return std::unique_ptr<_ZenVertexType_>(kMakers[number](shares));
}

// Points must not be null here, as the count of vertices without an index is read from them. With
// an index the count starts at 0 and setIndex() fills it in.
_ZenVertexType_::_ZenVertexType_(const Shares& shares, bool indexed) :
    m_cardinal(indexed ? 0 : shares[Points]->cardinal()),
    m_dataNumber(static_cast<std::uint8_t>(kArrays - std::ranges::count(shares, nullptr))), m_indexed(indexed)
{
    std::ranges::copy(shares, m_shares.begin());
}

std::unique_ptr<_ZenVertexType_> _ZenVertexType_::copy() const
{
    Shares shares;
    std::ranges::copy(m_shares, shares.begin());
    return copyOver(shares, m_index);
}

std::unique_ptr<_ZenVertexType_> _ZenVertexType_::separate() const
{
    Shares shares;
    std::ranges::transform(m_shares, shares.begin(), ownOf);
    return copyOver(shares, ownOf(m_index));
}

std::unique_ptr<_ZenVertexType_> _ZenVertexType_::copyOver(const Shares& shares, ZenShare* index) const
{
    std::unique_ptr<_ZenVertexType_> kind = make(shares, m_indexed);
    // Without an index this call has no effect, so both sorts of vertices can take the same path.
    if (kind)
        kind->setIndex(index);
    else
        ZenError("_ZenVertexType_::copy : Internal error.\n");
    return kind;
}

std::unique_ptr<_ZenVertexType_> _ZenVertexType_::copyWith(ZenShare* share, const unsigned int* elements) const
{
    // Both types of points go to slot 0. For the others, the share types from ZenSharedColors on
    // must stand in the same order as Array.
    const unsigned int replaced =
        share->type() <= ZenSharedPoints4d ? Points : share->type() - ZenSharedColors + Colors;
    Shares shares;
    std::ranges::copy(m_shares, shares.begin());
    shares[replaced] = share;
    std::unique_ptr<_ZenVertexType_> kind = make(shares, m_indexed);
    if (!m_index || !kind)
        return kind;

    // An added array moves the blocks behind it, so the index is laid out anew. With 3 vertices
    // that have points and textures, adding normals moves the textures from position 3 to 6.
    Blocks blocks;
    for (unsigned int array = Points; array < kArrays; ++array)
        blocks[array] = block(static_cast<Array>(array));
    blocks[replaced] = elements;
    // The new kind makes the index because its arrays decide the layout. Its own count is still 0,
    // so the count comes from this one.
    kind->setIndex(kind->makeIndex(m_index->isReadOnly(), m_cardinal, blocks));
    return kind;
}

void _ZenVertexType_::setIndex(ZenShare* index)
{
    if (!m_indexed)
        return;
    m_index = index;
    // The index has one number per vertex for each array: 12 numbers for 3 arrays make 4 vertices.
    // Points are always there, so the divisor is at least 1.
    m_cardinal = index ? index->cardinal() / m_dataNumber : 0;
}

unsigned long _ZenVertexType_::setIndex(unsigned long readOnly, unsigned int count, const Blocks& blocks)
{
    // No points and a count of 0 is the way to remove the index; with a larger count it is an
    // error and the old index stays.
    if (!blocks[Points]) {
        if (count > 0)
            return ZenError("ZenVertex::setIndex: Vertex (point) index is empty.\n");
        setIndex(nullptr);
        return 1;
    }
    // Tested before anything changes, since makeIndex() reads a block for every array present.
    for (unsigned int array = Colors; array < kArrays; ++array)
        if (m_shares[array] && !blocks[array])
            return ZenError("ZenVertex::setIndex: Need vertex %s index.\n", kNames[array]);
    setIndex(makeIndex(readOnly, count, blocks));
    return checkIndex();
}

unsigned long _ZenVertexType_::checkIndex()
{
    for (unsigned int array = Points; array < kArrays; ++array) {
        const ZenShare* const share = m_shares[array];
        const unsigned int* const elements = block(static_cast<Array>(array));
        // The block is null for a missing array or without an index, so `share` is not used when
        // it is null.
        if (!elements || std::all_of(elements, elements + m_cardinal,
                                     [&](unsigned int element) { return element < share->cardinal(); }))
            continue;
        // Drops the index and sets the count to 0. `elements` pointed into that index, so the loop
        // must not go on.
        setIndex(nullptr);
        return ZenError("ZenVertex::setIndex: Some %s index exceed %s of array.\n", kNames[array],
                        array == Normals ? "max" : "max.");
    }
    return 1;
}

// Every array present needs a block of at least `count` numbers. Blocks for missing arrays are
// left out and take no room.
ZenShare* _ZenVertexType_::makeIndex(unsigned long readOnly, unsigned int count, const Blocks& blocks) const
{
    const unsigned int cardinal = m_dataNumber * count;
    auto* const index = new unsigned int[cardinal];
    unsigned int* end = index;
    for (unsigned int array = Points; array < kArrays; ++array)
        if (m_shares[array])
            end = std::copy_n(blocks[array], count, end);
    return new ZenShare(cardinal, index, readOnly, 1);
}

unsigned int* _ZenVertexType_::block(Array array) const
{
    if (!m_index || !m_shares[array])
        return nullptr;
    // Only arrays that are present take up room in the index. With points, colours and textures
    // and 4 vertices, two arrays come before the textures, so their block starts at 2 * 4 = 8.
    const auto before =
        std::count_if(m_shares.begin(), m_shares.begin() + array, [](const auto& share) { return share; });
    return m_index->index() + before * m_cardinal;
}
