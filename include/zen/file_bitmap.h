#pragma once

#include <zen/counted.h>
#include <zen/text.h>

class ZenBitmap;
class ZenDirector;
class ZenIStream;
class ZenOStream;

// One use of a bitmap that is saved by its name, or null. Another one is shown where a file that was read names one
// that is missing; the names are kept for the next time that it is saved.
class ZenFileBitmap {
public:
    ZenFileBitmap(ZenBitmap* bitmap = nullptr);
    ZenFileBitmap(const ZenFileBitmap& other);
    ~ZenFileBitmap();
    ZenFileBitmap& operator=(const ZenFileBitmap& other);

    operator ZenBitmap*() const { return m_bitmap; }
    ZenBitmap* operator->() const { return m_bitmap; }
    const char* name() const; // null for none, like the next one
    const char* maskName() const;

    void read(ZenDirector* director, const char* name, const char* maskName);

private:
    ZenUse<ZenBitmap> m_bitmap;
    ZenText m_missingName, m_missingMask;
};

ZenOStream& operator<<(ZenOStream& out, const ZenFileBitmap& bitmap);
ZenIStream& operator>>(ZenIStream& in, ZenFileBitmap& bitmap);
