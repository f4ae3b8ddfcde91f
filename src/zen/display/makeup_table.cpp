/*
 * Finds makeups by the values of their attributes. These are hashed to a key, the key selects a
 * bucket, and a full comparison decides, so a collision costs time but never gives a wrong makeup.
 * put() leaves the key in the makeup, where get() and remove() rely on it.
 */
#include "display/makeup_table.h"

#include <zen/makeup.h>

#include <bit>
#include <cstdint>

ZenMakeUpAttributes ZenAttributesOf(const ZenMakeUp& makeUp)
{
    return {makeUp.background(), makeUp.foreground(),   makeUp.lineStyle(),   makeUp.lineWidth(), makeUp.pattern(),
            makeUp.font(),       makeUp.colorPattern(), makeUp.fillStyle(),   makeUp.arcMode(),   makeUp.fillRule(),
            makeUp.vfont(),      makeUp.distinguish(),  makeUp.smooth(),      makeUp.cull(),      makeUp.frontStyle(),
            makeUp.backStyle(),  makeUp.markerType(),   makeUp.markerScale(), makeUp.texture()};
}

unsigned int ZenMakeUpHashTable::makeKey(const ZenMakeUpAttributes& a) const
{
    const std::uint64_t numbers[] = {a.markerScale, a.markerType, a.fillStyle, a.arcMode,    a.fillRule,
                                     a.distinguish, a.smooth,     a.cull,      a.frontStyle, a.backStyle};
    const void* const resources[] = {a.background, a.foreground,   a.lineStyle, a.pattern,
                                     a.font,       a.colorPattern, a.vfont,     a.texture};
    std::uint64_t hash = a.lineWidth;
    // Each step makes room for four bits: line width 1 and marker scale 2 give 16 ^ 2 = 18. After
    // ten steps the 16 bits of the line width have moved up by 40, which still fits.
    for (const std::uint64_t number : numbers)
        hash = std::rotl(hash, 4) ^ number;
    for (const void* resource : resources) // rotated, so that equal resources do not cancel out
        hash = std::rotl(hash, 7) + reinterpret_cast<std::uintptr_t>(resource);
    return static_cast<unsigned int>(hash * 0x9E3779B97F4A7C15 >> 32); // the upper half depends on all bits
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
    // A bucket may hold makeups with other keys, and comparing keys first spares collecting all
    // their attributes.
    for (ZenMakeUp* makeUp : bucket(key))
        if (makeUp->m_key == key && ZenAttributesOf(*makeUp) == attributes)
            return makeUp;
    return nullptr;
}

unsigned long ZenMakeUpHashTable::remove(ZenMakeUp* makeUp)
{
    // Uses the key from put(), which leads to the right bucket whatever the makeup reports by now.
    return ZenBuckets::remove(makeUp->m_key, makeUp);
}
