#pragma once

#include <zen/memory.h>
#include <zen/share.h>

#include <array>
#include <cstdint>
#include <memory>

// The arrays of vertices. A vertex uses the element with its own number in each array; an indexed vertex uses those
// that the index names. Each combination of arrays has a class of its own, derived from this one.
class _ZenVertexType_ : public ZenPooled {
public:
    enum Array : unsigned int { Points, Colors, Normals, Edges, Textures }; // in the order of their blocks in an index
    static constexpr unsigned int kArrays = 5;

    using Shares = std::array<ZenShare*, kArrays>; // null for arrays that the vertices do not have
    using Blocks = std::array<const unsigned int*, kArrays>;

    static std::unique_ptr<_ZenVertexType_> make(const Shares& shares, bool indexed); // null without memory
    virtual ~_ZenVertexType_() = default;
    _ZenVertexType_(const _ZenVertexType_&) = delete;
    _ZenVertexType_& operator=(const _ZenVertexType_&) = delete;

    std::unique_ptr<_ZenVertexType_> copy() const;     // shares all arrays
    std::unique_ptr<_ZenVertexType_> separate() const; // shares the read-only arrays and copies the others

    // A copy that uses another array of one type. For indexed vertices, `elements` has the number of the element that
    // each vertex uses in this array.
    std::unique_ptr<_ZenVertexType_> copyWith(ZenShare* share, const unsigned int* elements) const;

    // Only indexed vertices take an index. The second form copies the blocks. When a block names an element that its
    // array does not have, it returns 0 and leaves the vertices without an index.
    void setIndex(ZenShare* index);
    unsigned long setIndex(unsigned long readOnly, unsigned int count, const Blocks& blocks);
    unsigned long checkIndex(); // does the same for the present index

    unsigned int cardinal() const { return m_cardinal; } // of vertices
    unsigned int dataNumber() const { return m_dataNumber; }
    bool isIndexed() const { return m_indexed; }
    ZenShare* share(Array array) const { return m_shares[array]; }
    ZenShare* sharedIndex() const { return m_index; }
    unsigned int* block(Array array) const; // the part of the index for this array, or null

protected:
    _ZenVertexType_(const Shares& shares, bool indexed);

private:
    std::unique_ptr<_ZenVertexType_> copyOver(const Shares& shares, ZenShare* index) const;
    ZenShare* makeIndex(unsigned long readOnly, unsigned int count, const Blocks& blocks) const;

    std::array<ZenUse<ZenShare>, kArrays> m_shares;
    ZenUse<ZenShare> m_index;
    unsigned int m_cardinal;
    std::uint8_t m_dataNumber;
    bool m_indexed;
};

// `number` is the sum of 1 for colours, 2 for normals, 4 for edge flags, 8 for texture coordinates and 16 for an index.
template<unsigned int number>
class ZenVertexKind final : public _ZenVertexType_ {
public:
    explicit ZenVertexKind(const Shares& shares) : _ZenVertexType_(shares, number & 16) {}
};

using _ZenVertexP_ = ZenVertexKind<0>;
using _ZenVertexPC_ = ZenVertexKind<1>;
using _ZenVertexPN_ = ZenVertexKind<2>;
using _ZenVertexPCN_ = ZenVertexKind<3>;
using _ZenVertexPE_ = ZenVertexKind<4>;
using _ZenVertexPCE_ = ZenVertexKind<5>;
using _ZenVertexPNE_ = ZenVertexKind<6>;
using _ZenVertexPCNE_ = ZenVertexKind<7>;
using _ZenVertexPT_ = ZenVertexKind<8>;
using _ZenVertexPCT_ = ZenVertexKind<9>;
using _ZenVertexPNT_ = ZenVertexKind<10>;
using _ZenVertexPCNT_ = ZenVertexKind<11>;
using _ZenVertexPET_ = ZenVertexKind<12>;
using _ZenVertexPCET_ = ZenVertexKind<13>;
using _ZenVertexPNET_ = ZenVertexKind<14>;
using _ZenVertexPCNET_ = ZenVertexKind<15>;
using _ZenVertexIP_ = ZenVertexKind<16>;
using _ZenVertexIPC_ = ZenVertexKind<17>;
using _ZenVertexIPN_ = ZenVertexKind<18>;
using _ZenVertexIPCN_ = ZenVertexKind<19>;
using _ZenVertexIPE_ = ZenVertexKind<20>;
using _ZenVertexIPCE_ = ZenVertexKind<21>;
using _ZenVertexIPNE_ = ZenVertexKind<22>;
using _ZenVertexIPCNE_ = ZenVertexKind<23>;
using _ZenVertexIPT_ = ZenVertexKind<24>;
using _ZenVertexIPCT_ = ZenVertexKind<25>;
using _ZenVertexIPNT_ = ZenVertexKind<26>;
using _ZenVertexIPCNT_ = ZenVertexKind<27>;
using _ZenVertexIPET_ = ZenVertexKind<28>;
using _ZenVertexIPCET_ = ZenVertexKind<29>;
using _ZenVertexIPNET_ = ZenVertexKind<30>;
using _ZenVertexIPCNET_ = ZenVertexKind<31>;
