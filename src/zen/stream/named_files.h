#pragma once

#include <string>
#include <string_view>

class ZenBitmap;
class ZenDirector;
class ZenImage;
class ZenIStream;
class ZenOStream;
struct ZenMissingImage;

// Whether a picture or font named in a text may be read. A text can name any path, and reading a device or a pipe might
// never end.
bool ZenMayRead(const ZenDirector& director, const std::string& name);

// Finds a bitmap that a record names, with its mask. Null when the name is empty. Unreadable bitmaps are replaced by a
// stand-in.
ZenBitmap* ZenFindBitmap(ZenDirector& director, const std::string& name, const std::string& mask);

// False for the bitmap that stands in for unreadable ones.
bool ZenIsNamed(const ZenBitmap* bitmap, std::string_view name);

// Reads the image of a texture. When the image's file is missing, `missing` gets what the record says of the file.
ZenImage* ZenReadImage(ZenIStream& in, ZenMissingImage& missing);
void ZenWriteImageFile(ZenOStream& out, const char* name, unsigned long mipmap);
