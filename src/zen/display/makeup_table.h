#pragma once

#include "display/buckets.h"

#include <zen/attributes.h>

class ZenBitmap;
class ZenColor;
class ZenLineStyle;
class ZenMakeUp;
class ZenPattern;
class ZenRasterFont;
class ZenTexture;
class ZenVectorialFont;

// Makeups with equal attributes are one object. The order is that of ZenDirector::makeUp().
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

    friend bool operator==(const ZenMakeUpAttributes&, const ZenMakeUpAttributes&) = default;
};

ZenMakeUpAttributes ZenAttributesOf(const ZenMakeUp& makeUp);

// The makeups of a director, found by their attributes.
class ZenMakeUpHashTable : public ZenBuckets<ZenMakeUp> {
public:
    using ZenBuckets::ZenBuckets;

    unsigned long put(ZenMakeUp* makeUp);
    ZenMakeUp* get(const ZenMakeUpAttributes& attributes) const; // null when there is none
    unsigned long remove(ZenMakeUp* makeUp);                     // 0 when the makeup is not there

    unsigned int makeKey(const ZenMakeUpAttributes& attributes) const;
    std::vector<ZenMakeUp*> makeUps() const { return objects(); }
};
