#pragma once

#include "display/buckets.h"

#include <zen/texture.h>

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
