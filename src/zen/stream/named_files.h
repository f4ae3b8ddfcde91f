#pragma once

#include <string>

class ZenBitmap;
class ZenDirector;
class ZenImage;
class ZenIStream;
class ZenOStream;
struct ZenMissingImage;

// Whether a text may have this picture or font read. It can name any path, and a device or a pipe might never end.
bool ZenMayRead(const ZenDirector& director, const std::string& name);

// A bitmap that a record names, and its mask. Null without a name; what cannot be read has one that stands for it.
ZenBitmap* ZenFindBitmap(ZenDirector& director, const std::string& name, const std::string& mask);

// The image of a texture, and what its record says of the file when that is missing.
ZenImage* ZenReadImage(ZenIStream& in, ZenMissingImage& missing);
void ZenWriteImageFile(ZenOStream& out, const char* name, unsigned long mipmap);
