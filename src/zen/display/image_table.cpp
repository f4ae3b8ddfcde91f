/*
 * Keeps a director's images both in the inherited collection and in a multimap from a hash of
 * their pixel bytes. append() and remove() keep the two in step, while equalTo() uses the hash to
 * narrow the search and then compares the candidates in full.
 */
#include "display/image_table.h"

#include <zen/image.h>

#include <algorithm>
#include <string_view>
#include <tuple>

namespace {

std::string_view pixelsOf(const ZenImage& image)
{
    // type() counts as the bytes per pixel: 64 by 64 pixels of type 3 give 12288 bytes. The view
    // owns nothing, so the image must outlive it.
    return {reinterpret_cast<const char*>(image.pixels()), image.width() * image.height() * image.type()};
}

// Whether an image comes from a file counts as well, because it is then saved without its pixels.
bool areEqual(const ZenImage& a, const ZenImage& b)
{
    // The hash covers the bytes alone: images of 2 by 3 and 3 by 2 pixels may share it, and only
    // their sizes tell them apart.
    const auto kind = [](const ZenImage& image) {
        const char* const name = image.name();
        return std::tuple(image.width(), image.height(), image.type(), image.mipmap(), image.fromFile(),
                          std::string_view(name ? name : ""));
    };
    return kind(a) == kind(b) && pixelsOf(a) == pixelsOf(b);
}

} // namespace

void ZenImageTable::append(ZenImage* image)
{
    // A second entry for the same image would stay in the multimap after remove(), which erases
    // one.
    if (contains(image))
        return;
    ZenMembers::append(image);
    m_byPixels.emplace(std::hash<std::string_view>()(pixelsOf(*image)), image);
}

bool ZenImageTable::remove(const ZenImage* image)
{
    if (!ZenMembers::remove(image))
        return false;
    const auto isIt = [image](const auto& entry) { return entry.second == image; };
    // This reads the pixels again, so the image must still have them when it is removed.
    const auto [first, last] = m_byPixels.equal_range(std::hash<std::string_view>()(pixelsOf(*image)));
    if (const auto found = std::find_if(first, last, isIt); found != last)
        m_byPixels.erase(found);
    else
        std::erase_if(m_byPixels, isIt); // the application has changed the pixels, which it once made
    return true;
}

ZenImage* ZenImageTable::equalTo(const ZenImage& image) const
{
    const auto [first, last] = m_byPixels.equal_range(std::hash<std::string_view>()(pixelsOf(image)));
    const auto isKnown = [&](const auto& entry) { return entry.second->uses() > 0 && areEqual(*entry.second, image); };
    const auto found = std::find_if(first, last, isKnown);
    return found == last ? nullptr : found->second;
}
