/*
 * Finds a bitmap and its mask by name, and remembers a requested name that the bitmap found does
 * not bear, so that name() and maskName() still give back what was asked for.
 */
#include "stream/named_files.h"

#include <zen/canvas.h>
#include <zen/file_bitmap.h>

ZenFileBitmap::ZenFileBitmap(ZenBitmap* bitmap) : m_bitmap(bitmap) {}
ZenFileBitmap::ZenFileBitmap(const ZenFileBitmap&) = default;
ZenFileBitmap::~ZenFileBitmap() = default;
ZenFileBitmap& ZenFileBitmap::operator=(const ZenFileBitmap&) = default;

// The assignment replaces the whole object, so names missed by an earlier call do not linger.
void ZenFileBitmap::read(ZenDirector* director, const char* name, const char* maskName)
{
    *this = ZenFindBitmap(*director, name, maskName);
    if (!m_bitmap)
        return;
    if (!ZenIsNamed(m_bitmap, name))
        m_missingName = name;
    if (*maskName && !ZenIsNamed(m_bitmap->mask(), maskName))
        m_missingMask = maskName;
}

const char* ZenFileBitmap::name() const
{
    return m_missingName || !m_bitmap ? m_missingName.get() : m_bitmap->name();
}

const char* ZenFileBitmap::maskName() const
{
    return m_missingMask || !m_bitmap || !m_bitmap->mask() ? m_missingMask.get() : m_bitmap->mask()->name();
}
