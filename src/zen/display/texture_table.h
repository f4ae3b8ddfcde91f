#pragma once

#include "display/buckets.h"

#include <zen/texture.h>

class ZenKey;

// The file name and the mipmap flag of an image that could not be read, for saving the texture as it was. Without a
// file, no image is missing.
struct ZenMissingImage {
    const ZenKey* file = nullptr;
    unsigned long mipmap = 0;

    bool operator==(const ZenMissingImage&) const = default;
};

// Textures with equal parameters are one object.
struct ZenTextureParameters {
    ZenTextureGeneration generation;
    ZenImage* image;
    ZenTextureModel model;
    ZenRGB blendColor;
    unsigned long repeatU, repeatV;
    float quality;
    Zen3dVector directionU, directionV;
    float translationU, translationV;
    double rotation;
    float scaleU, scaleV;
    float centerU, centerV;
    ZenMissingImage missingImage = {}; // `image` then stands in for the missing one
};

ZenTextureParameters ZenParametersOf(const ZenTexture& texture);

// The textures of a director, found by their parameters. Real numbers may differ by a millionth.
class ZenTextureHashTable : public ZenBuckets<ZenTexture> {
public:
    using ZenBuckets::ZenBuckets;

    unsigned long put(ZenTexture* texture);
    ZenTexture* get(const ZenTextureParameters& parameters) const; // null when there is none
    unsigned long remove(ZenTexture* texture);                     // 0 when the texture is not there

    unsigned int makeKey(const ZenTextureParameters& parameters) const;
    unsigned long match(const ZenTexture* texture, const ZenTextureParameters& parameters) const;
    std::vector<ZenTexture*> textures() const { return objects(); }
};
