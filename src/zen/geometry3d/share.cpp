/*
 * Wraps an array of one element type so that several objects can use it, and deletes itself when
 * the last lock is given back. All constructors pass through the first one, which enters the
 * array's memory range in a list for its type; the destructor takes it out again. With these lists
 * check() finds shares of the same type whose arrays overlap and warns about risky combinations.
 */
#include <zen/report.h>
#include <zen/share.h>

#include <array>
#include <cstdint>
#include <map>

namespace {

// Indexed by ZenShareType, so the order must match that enumeration. The number of lists is taken
// from here, too.
constexpr std::size_t kElementSizes[] = {sizeof(Zen3dPoint),  sizeof(Zen4dPoint), sizeof(ZenRGB),
                                         sizeof(Zen3dVector), sizeof(ZenEdge),    sizeof(ZenTextureUV),
                                         sizeof(unsigned int)};

struct Extent {
    std::uintptr_t begin, end; // of the array's memory
    const ZenShare* share;

    // Compares begin first, which sorts the list by address; check() depends on that.
    auto operator<=>(const Extent&) const = default;
};

// The existing shares of one type whose arrays do not overlap. Older shares have lower numbers.
using ListedShares = std::map<Extent, unsigned long>;

// Never destroyed: static finalisers may still delete shares.
ListedShares& listedShares(ZenShareType type)
{
    static auto* shares = new std::array<ListedShares, std::size(kElementSizes)>;
    return (*shares)[type];
}

Extent extentOf(const ZenShare* share, const void* data)
{
    const auto begin = reinterpret_cast<std::uintptr_t>(data);
    // The end is one past the last byte: 5 index values of 4 bytes at address 1000 reach from 1000
    // to 1020.
    return {begin, begin + share->cardinal() * kElementSizes[share->type()], share};
}

} // namespace

ZenShare::ZenShare(ZenShareType type, unsigned int cardinal, void* data, unsigned long readOnly, unsigned long owned) :
    m_type(type), m_data(data), m_cardinal(cardinal)
{
    static unsigned long last = 0;
    m_serial = ++last;
    // Must come before check(), which reads the flags to choose its warning.
    setFlags(readOnly, owned);
    check();
}

ZenShare::ZenShare(unsigned int cardinal, Zen3dPoint* points, unsigned long readOnly, unsigned long owned) :
    ZenShare(ZenSharedPoints, cardinal, points, readOnly, owned)
{
}

ZenShare::ZenShare(unsigned int cardinal, Zen4dPoint* points, unsigned long readOnly, unsigned long owned) :
    ZenShare(ZenSharedPoints4d, cardinal, points, readOnly, owned)
{
}

ZenShare::ZenShare(unsigned int cardinal, ZenRGB* colors, unsigned long readOnly, unsigned long owned) :
    ZenShare(ZenSharedColors, cardinal, colors, readOnly, owned)
{
}

ZenShare::ZenShare(unsigned int cardinal, Zen3dVector* normals, unsigned long readOnly, unsigned long owned) :
    ZenShare(ZenSharedNormals, cardinal, normals, readOnly, owned)
{
}

ZenShare::ZenShare(unsigned int cardinal, ZenEdge* edges, unsigned long readOnly, unsigned long owned) :
    ZenShare(ZenSharedEdges, cardinal, edges, readOnly, owned)
{
}

ZenShare::ZenShare(unsigned int cardinal, ZenTextureUV* textures, unsigned long readOnly, unsigned long owned) :
    ZenShare(ZenSharedTextures, cardinal, textures, readOnly, owned)
{
}

ZenShare::ZenShare(unsigned int cardinal, unsigned int* index, unsigned long readOnly, unsigned long owned) :
    ZenShare(ZenSharedIndex, cardinal, index, readOnly, owned)
{
}

ZenShare::~ZenShare()
{
    // The key contains the share itself, so a share that was refused by check() removes no other's
    // entry. Type, size and address must still be those of the listing.
    listedShares(m_type).erase(extentOf(this, m_data));
    if (!(m_flags & Owned))
        return;
    delete[] points(); // all but one are null
    delete[] points4d();
    delete[] colors();
    delete[] normals();
    delete[] edges();
    delete[] textures();
    delete[] index();
}

void ZenShare::lock()
{
    ++m_lockCount;
}

// Deletes the share as soon as no lock is left, so it must have been created with new, and callers
// may not touch it afterwards.
void ZenShare::unLock()
{
    if (--m_lockCount <= 0)
        delete this;
}

void ZenShare::setFlags(unsigned long readOnly, unsigned long owned)
{
    // Replaces both flags: one that is not given is cleared.
    m_flags = static_cast<unsigned short>((owned ? Owned : 0) | (readOnly ? ReadOnly : 0));
}

unsigned long ZenShare::check() const
{
    ListedShares& listed = listedShares(m_type);
    const Extent extent = extentOf(this, m_data);
    std::map<unsigned long, const ZenShare*> overlapping; // the oldest first
    const auto add = [&](const ListedShares::value_type& other) {
        // A share that is already listed would otherwise be reported as overlapping itself when
        // check() is called again.
        if (other.first.share != this)
            overlapping.emplace(other.second, other.first.share);
    };

    // Listed arrays do not overlap: among those that begin before this array, only the last can reach into it.
    auto next = listed.upper_bound({extent.begin, UINTPTR_MAX, nullptr});
    // With 100-200 and 300-400 listed, a new array at 150-350 finds the first here, as 200 > 150,
    // and the second in the loop, as 300 < 350. Arrays that merely touch don't count. The highest
    // possible end in the search key puts a range with the same begin before `next`, where this
    // test sees it.
    if (next != listed.begin() && std::prev(next)->first.end > extent.begin)
        add(*std::prev(next));
    for (; next != listed.end() && next->first.begin < extent.end; ++next)
        add(*next);

    for (const auto& [number, other] : overlapping) {
        // An owned array is deleted with its share while the other may still use it, so this is
        // reported even if both are read-only. Two read-only shares that don't own the memory
        // overlap without a warning.
        if ((m_flags | other->m_flags) & Owned)
            ZenError("# ZenShare warning : Two shared objects defined with the same data array (1).\n");
        else if (!isReadOnly() || !other->isReadOnly())
            ZenError("# ZenShare warning : Two shared objects defined with the same data array (2).\n");
    }
    // An overlapping share stays out of the list, even without a warning, because the search above
    // relies on listed ranges being separate.
    if (!overlapping.empty())
        return 0;
    static unsigned long count = 0;
    listed.emplace(extent, ++count);
    return 1;
}
