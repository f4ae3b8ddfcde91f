#pragma once

#include "display/members.h"

#include <cstddef>
#include <unordered_map>

class ZenImage;

// The images of a director, which are also found by their pixels.
class ZenImageTable : public ZenMembers<ZenImage> {
public:
    void append(ZenImage* image);
    bool remove(const ZenImage* image);             // false when the image is not there
    ZenImage* equalTo(const ZenImage& image) const; // with the same name; null when there is none

private:
    std::unordered_multimap<std::size_t, ZenImage*> m_byPixels; // by a hash of them
};
