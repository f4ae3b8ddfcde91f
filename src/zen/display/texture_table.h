#pragma once

#include "display/buckets.h"

#include <zen/texture.h>

class ZenKey;

// What a file said of an image that is missing, for the next time its texture is saved. No file: none is.
struct ZenMissingImage {
    const ZenKey* file = nullptr;
    unsigned long mipmap = 0;

    bool operator==(const ZenMissingImage&) const = default;
};

// What a texture is made of, and shared by.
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
    ZenMissingImage missingImage = {}; // the other one stands for it
};

ZenTextureParameters ZenParametersOf(const ZenTexture& texture);

// The textures of a director, found by their parameters, real numbers within a millionth.
class ZenTextureHashTable : public ZenBuckets<ZenTexture> {
public:
    using ZenBuckets::ZenBuckets;

    unsigned long put(ZenTexture* texture);
    ZenTexture* get(const ZenTextureParameters& parameters) const; // null when there is none
    unsigned long remove(ZenTexture* texture);                     // 0 when it is not there

    unsigned int makeKey(const ZenTextureParameters& parameters) const;
    unsigned long match(const ZenTexture* texture, const ZenTextureParameters& parameters) const;
    std::vector<ZenTexture*> textures() const { return objects(); }
};
