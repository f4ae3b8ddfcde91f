/*
 * Keeps makeups in buckets by a key that is mixed from all their attributes, so that equal
 * attributes lead to the same object. put() stores the key in the makeup, get() compares first
 * this key and then the attributes, and remove() finds the bucket by it.
 */
#include "display/makeuptable.h"

#include <zen/makeup.h>

#include <cstdint>
#include <initializer_list>
#include <utility>

namespace {

// Multiplication carries every bit upwards only, so the upper half goes back into the lower one each time.
std::uint64_t mix(std::uint64_t hash, std::uint64_t value)
{
    hash = (hash ^ value) * 0x9E3779B97F4A7C15;
    return hash ^ (hash >> 32);
}

// The address stands for the resource; its contents do not count.
std::uint64_t mix(std::uint64_t hash, const void* address)
{
    return mix(hash, reinterpret_cast<std::uintptr_t>(address));
}

} // namespace

ZenMakeUpAttributes ZenAttributesOf(const ZenMakeUp& makeUp)
{
    return {makeUp.background(), makeUp.foreground(),   makeUp.lineStyle(),   makeUp.lineWidth(), makeUp.pattern(),
            makeUp.font(),       makeUp.colorPattern(), makeUp.fillStyle(),   makeUp.arcMode(),   makeUp.fillRule(),
            makeUp.vfont(),      makeUp.distinguish(),  makeUp.smooth(),      makeUp.cull(),      makeUp.frontStyle(),
            makeUp.backStyle(),  makeUp.markerType(),   makeUp.markerScale(), makeUp.texture()};
}

unsigned int ZenMakeUpHashTable::makeKey(const ZenMakeUpAttributes& attributes) const
{
    // The small numbers share one word: what does not fit meets its neighbour, which only costs a collision.
    std::uint64_t numbers = attributes.lineWidth;
    // Each pair is a value and the bits to free for it: line width 1 and marker scale 2 give 16 ^
    // 2 = 18. The widths add up to 23, so with the 16 bits of the line width nothing is shifted
    // out of the word.
    for (const auto& [value, bits] : std::initializer_list<std::pair<std::uint64_t, int>>{
             {attributes.markerScale, 4},
             {attributes.markerType, 3},
             {attributes.fillStyle, 2},
             {attributes.arcMode, 1},
             {attributes.fillRule, 1},
             {attributes.distinguish, 1},
             {attributes.smooth, 1},
             {attributes.cull, 2},
             {attributes.frontStyle, 4},
             {attributes.backStyle, 4},
         })
        numbers = (numbers << bits) ^ value;

    std::uint64_t hash = mix(0, numbers);
    // Every step depends on the one before, so exchanging background and foreground gives another
    // hash.
    for (const void* resource : std::initializer_list<const void*>{
             attributes.background, attributes.foreground, attributes.lineStyle, attributes.pattern, attributes.font,
             attributes.colorPattern, attributes.vfont, attributes.texture})
        hash = mix(hash, resource);
    // Cutting off the upper half is harmless, as mix() has just folded it into the lower one.
    return static_cast<unsigned int>(hash);
}

unsigned long ZenMakeUpHashTable::put(ZenMakeUp* makeUp)
{
    makeUp->m_key = makeKey(ZenAttributesOf(*makeUp));
    ZenBuckets::put(makeUp->m_key, makeUp);
    return 1;
}

ZenMakeUp* ZenMakeUpHashTable::get(const ZenMakeUpAttributes& attributes) const
{
    const unsigned int key = makeKey(attributes);
    // Different attributes may share a key, so the key only rules out and the attributes decide.
    for (ZenMakeUp* makeUp : bucket(key))
        if (makeUp->m_key == key && ZenAttributesOf(*makeUp) == attributes)
            return makeUp;
    return nullptr;
}

unsigned long ZenMakeUpHashTable::remove(ZenMakeUp* makeUp)
{
    return ZenBuckets::remove(makeUp->m_key, makeUp);
}
