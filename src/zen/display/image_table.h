#pragma once

#include "display/members.h"

#include <cstddef>
#include <unordered_map>

class ZenImage;

// The images of a director, which are also found by their pixels.
class ZenImageTable : public ZenMembers<ZenImage> {
public:
    void append(ZenImage* image);
    bool remove(const ZenImage* image); // false when the image is not there

    // The one in use with the same name and pixels, or null. One that nobody uses yet is still its maker's: it would be
    // deleted with whatever took it from here.
    ZenImage* equalTo(const ZenImage& image) const;

private:
    std::unordered_multimap<std::size_t, ZenImage*> m_byPixels; // by a hash of them
};
