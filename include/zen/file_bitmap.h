#pragma once

#include <zen/counted.h>
#include <zen/text.h>

class ZenBitmap;
class ZenDirector;
class ZenIStream;
class ZenOStream;

// Holds a bitmap that is saved by its name, or null. Where a file names a missing bitmap, another one is shown, and the
// missing name is written when the actor is saved again.
class ZenFileBitmap {
public:
    ZenFileBitmap(ZenBitmap* bitmap = nullptr);
    ZenFileBitmap(const ZenFileBitmap& other);
    ~ZenFileBitmap();
    ZenFileBitmap& operator=(const ZenFileBitmap& other);

    operator ZenBitmap*() const { return m_bitmap; }
    ZenBitmap* operator->() const { return m_bitmap; }
    const char* name() const; // null when there is no bitmap or no mask
    const char* maskName() const;

    void read(ZenDirector* director, const char* name, const char* maskName);

private:
    ZenUse<ZenBitmap> m_bitmap;
    ZenText m_missingName, m_missingMask;
};

ZenOStream& operator<<(ZenOStream& out, const ZenFileBitmap& bitmap);
ZenIStream& operator>>(ZenIStream& in, ZenFileBitmap& bitmap);
