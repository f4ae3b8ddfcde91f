#pragma once

#include <zen/texture.h>

#include <vector>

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

    explicit ZenTextureParameters(const ZenTexture& texture);
    ZenTextureParameters() = default;
};

// The textures of a director, found by their parameters, real numbers within a millionth. Owns none of them.
class ZenTextureHashTable {
public:
    explicit ZenTextureHashTable(unsigned long bucketCount);

    unsigned long put(ZenTexture* texture);
    ZenTexture* get(const ZenTextureParameters& parameters) const; // null when there is none
    unsigned long remove(ZenTexture* texture);
    void empty();

    unsigned int makeKey(const ZenTextureParameters& parameters) const;
    unsigned long match(const ZenTexture* texture, const ZenTextureParameters& parameters) const;
    unsigned long count() const { return m_count; }
    std::vector<ZenTexture*> textures() const;

private:
    unsigned long m_count = 0;
    std::vector<std::vector<ZenTexture*>> m_buckets;
};
