#pragma once

#include <zen/attributes.h>

#include <vector>

class ZenBitmap;
class ZenColor;
class ZenLineStyle;
class ZenMakeUp;
class ZenPattern;
class ZenRasterFont;
class ZenTexture;
class ZenVectorialFont;

// The attributes by which makeups are shared.
struct ZenMakeUpAttributes {
    ZenColor* background = nullptr;
    ZenColor* foreground = nullptr;
    ZenLineStyle* lineStyle = nullptr;
    unsigned short lineWidth = 0;
    ZenPattern* pattern = nullptr;
    ZenRasterFont* font = nullptr;
    ZenBitmap* colorPattern = nullptr;
    ZenFillStyle fillStyle = ZenFillSolid;
    ZenArcMode arcMode = ZenArcPieSlice;
    ZenFillRule fillRule = ZenFillEvenOdd;
    ZenVectorialFont* vfont = nullptr;
    unsigned long distinguish = 0;
    unsigned long smooth = 1;
    ZenCullingMode cull = ZenCullBack;
    ZenFaceStyle frontStyle = ZenFaceFilled;
    ZenFaceStyle backStyle = ZenFaceFilled;
    ZenMarkerType markerType = ZenMarkerDisc;
    unsigned short markerScale = 2;
    ZenTexture* texture = nullptr;

    ZenMakeUpAttributes() = default;
    explicit ZenMakeUpAttributes(const ZenMakeUp& makeUp);
    friend bool operator==(const ZenMakeUpAttributes&, const ZenMakeUpAttributes&) = default;
};

// The makeups of a director, found by their attributes. Owns none of them.
class ZenMakeUpHashTable {
public:
    explicit ZenMakeUpHashTable(unsigned long bucketCount);

    unsigned long put(ZenMakeUp* makeUp);
    ZenMakeUp* get(const ZenMakeUpAttributes& attributes) const; // null when there is none
    unsigned long remove(ZenMakeUp* makeUp);
    void empty();

    unsigned int makeKey(const ZenMakeUpAttributes& attributes) const;
    unsigned long count() const { return m_count; }
    std::vector<ZenMakeUp*> makeUps() const;

private:
    unsigned long m_count = 0;
    std::vector<std::vector<ZenMakeUp*>> m_buckets;
};
