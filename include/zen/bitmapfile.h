#pragma once

#include <zen/image.h>

#include <iosfwd>

class ZenBitmap;
class ZenCanvas;

// Readers of single bitmap formats, along the director's search path; null when the file is missing or another kind.
// ZenDirector::readBitmap() tries them all.
ZenBitmap* ZenReadXPM2Bitmap(ZenCanvas* canvas, const char* file);
ZenBitmap* ZenReadDIBBitmap(ZenCanvas* canvas, const char* file); // BMP
ZenBitmap* ZenReadGIFBitmap(ZenCanvas* canvas, const char* file);
ZenBitmap* ZenReadGIFBitmap(ZenCanvas* canvas, std::istream& in);
unsigned long ZenSaveXPM2Bitmap(ZenBitmap* bitmap, const char* file);

// Resamples pixels. A null target is allocated with new[] and belongs to the caller.
unsigned char* ZenScaleImage(ZenImageType type, unsigned long fromWidth, unsigned long fromHeight,
                             const unsigned char* from, unsigned long toWidth, unsigned long toHeight,
                             unsigned char* to);
unsigned long ZenWriteMipmapsPPM(const ZenImage* image, const char* baseName);
