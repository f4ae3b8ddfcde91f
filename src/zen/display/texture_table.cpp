/*
 * Finds a texture that already has the wanted parameters, so that equal ones can be shared.
 * Textures and requests are both reduced to ZenTextureParameters. makeKey picks a bucket from
 * these, and match then compares the candidates there in full. Real numbers may differ slightly,
 * while the other values must be equal.
 */
#include "display/state.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <limits>

namespace {

constexpr double kTolerance = 0.000001;

// The order does not matter as long as both sides of a comparison use it. A new real parameter
// belongs here, or match will not notice it.
std::array<double, 17> realNumbers(const ZenTextureParameters& p)
{
    return {p.blendColor.red, p.blendColor.green, p.blendColor.blue, p.quality,      p.directionU.x, p.directionU.y,
            p.directionU.z,   p.directionV.x,     p.directionV.y,    p.directionV.z, p.translationU, p.translationV,
            p.rotation,       p.scaleU,           p.scaleV,          p.centerU,      p.centerV};
}

// Cuts 3.7 to 3. Negative sums, those that are too large and NaN all give the largest number,
// since converting them directly would be undefined.
std::uint32_t wholePart(double sum)
{
    constexpr std::uint32_t outside = std::numeric_limits<std::uint32_t>::max();
    return sum >= 0 && sum <= outside ? static_cast<std::uint32_t>(sum) : outside;
}

} // namespace

ZenTextureParameters ZenParametersOf(const ZenTexture& t)
{
    const auto& missing = t.director()->state().missingImages;
    // Most parameters come from the texture itself, but a missing image is recorded by the
    // director under the texture's address.
    const auto found = missing.find(&t);
    return {t.generation(),
            t.image(),
            t.model(),
            t.blendColor(),
            t.repeatU(),
            t.repeatV(),
            t.quality(),
            t.directionU(),
            t.directionV(),
            t.translationU(),
            t.translationV(),
            t.rotation(),
            t.scaleU(),
            t.scaleV(),
            t.centerU(),
            t.centerV(),
            found == missing.end() ? ZenMissingImage() : found->second};
}

// The key is made of sums that are cut to whole numbers, so that equal textures nearly always have the same key despite
// the tolerance.
unsigned int ZenTextureHashTable::makeKey(const ZenTextureParameters& p) const
{
    // The remainder keeps the shift within the 32 bits, so 33 sets the same bit as 1.
    const auto bit = [](unsigned long number) { return std::uint32_t(1) << number % 32; };
    const Zen3dVector &u = p.directionU, &v = p.directionV;
    // The offsets keep small values apart: if all four were 0, bits 0 to 3 would be set and the
    // key would start as 15.
    std::uint32_t key = bit(p.generation) | bit(p.model + 1ul) | bit(p.repeatU + 2) | bit(p.repeatV + 3);
    key +=
        wholePart(double(p.translationU + p.translationV) + p.rotation + p.scaleU + p.scaleV + p.centerU + p.centerV);
    key += wholePart(u.x + u.y + u.z + v.x + v.y + v.z);
    key += wholePart((p.blendColor.red + p.quality) * 10 + p.blendColor.green * 100 + p.blendColor.blue * 100);
    const std::uint64_t image = reinterpret_cast<std::uintptr_t>(p.image);
    // Folds the upper half of the address into the lower, so that both count.
    return key ^ static_cast<std::uint32_t>(image ^ image >> 32);
}

unsigned long ZenTextureHashTable::match(const ZenTexture* texture, const ZenTextureParameters& wanted) const
{
    const ZenTextureParameters own = ZenParametersOf(*texture);
    const std::array a = realNumbers(own), b = realNumbers(wanted);
    // The missing image is no part of the key, so only this comparison tells such textures apart.
    return own.generation == wanted.generation && own.image == wanted.image &&
           own.missingImage == wanted.missingImage && own.model == wanted.model && own.repeatU == wanted.repeatU &&
           own.repeatV == wanted.repeatV &&
           std::equal(a.begin(), a.end(), b.begin(), [](double x, double y) { return std::fabs(x - y) < kTolerance; });
}

unsigned long ZenTextureHashTable::put(ZenTexture* texture)
{
    ZenBuckets::put(makeKey(ZenParametersOf(*texture)), texture);
    return 1;
}

ZenTexture* ZenTextureHashTable::get(const ZenTextureParameters& parameters) const
{
    // Different textures can share a key, so each candidate is compared.
    for (ZenTexture* texture : bucket(makeKey(parameters)))
        if (match(texture, parameters))
            return texture;
    return nullptr;
}

unsigned long ZenTextureHashTable::remove(ZenTexture* texture)
{
    // The key is worked out again from the present parameters. A texture must therefore be removed
    // before they change, or the search goes to another bucket.
    return ZenBuckets::remove(makeKey(ZenParametersOf(*texture)), texture);
}
