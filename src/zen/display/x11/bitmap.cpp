/*
 * Keeps pictures in X pixmaps, counts their locks, joins them with masks and copies pixels in and
 * out. A bitmap registers with its director when made and leaves it when deleted. If the director
 * goes first, leaveDirector() frees the pixmap early, and the bitmap lives on as an orphan without
 * a director.
 */
#include "display/picture_file.h"
#include "display/pixels.h"
#include "display/x11/context.h"

#include <zen/color.h>
#include <zen/report.h>

#include <X11/Xutil.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <unordered_set>

namespace {

// Bitmaps whose director has closed. Some stay locked for ever, such as masks of deleted pictures.
std::unordered_set<const ZenBitmap*>& orphans()
{
    // Never freed, so it is still there for bitmaps that are deleted while the program exits.
    static auto* const all = new std::unordered_set<const ZenBitmap*>;
    return *all;
}

} // namespace

ZenBitmap::ZenBitmap(const ZenCanvas* like, unsigned long width, unsigned long height, unsigned long depth) :
    ZenCanvas(like->director(), std::min(width, kLongestBitmapSide), std::min(height, kLongestBitmapSide), nullptr)
{
    // Replaces the depth that the constructor of ZenCanvas took from the director.
    m_depth = static_cast<unsigned short>(depth);
    if (m_depth == like->depth() && m_depth != m_director->depth()) { // contexts and colours of 2D windows do not fit
        m_visual = like->visual();
        m_colormap = like->colormap();
        m_sharesRootResources = 0;
    }
    // X uses the root drawable only to find the screen, so its depth may differ from that of the
    // pixmap.
    m_drawable = XCreatePixmap(m_director->display(), m_director->rootCanvas()->drawable(), m_width, m_height, m_depth);
    m_director->add(this);
}

ZenBitmap::~ZenBitmap()
{
    if (!m_director) {
        orphans().erase(this);
        return;
    }
    m_director->remove(this);
    XFreePixmap(m_director->display(), m_drawable);
}

void ZenBitmap::leaveDirector()
{
    orphans().insert(this);
    m_director->remove(this);
    XFreePixmap(m_director->display(), m_drawable);
    // Without a drawable, testClip() gives no context, and later drawing does nothing. The
    // director is cleared last because the steps before need its display.
    m_drawable = 0;
    m_colors.clear();
    m_director = nullptr;
}

unsigned long ZenBitmap::isABitmap() const
{
    return 1;
}

const char* ZenBitmap::className() const
{
    return "ZenBitmap";
}

void ZenBitmap::lock()
{
    for (ZenBitmap* bitmap = this; bitmap; bitmap = bitmap->m_mask)
        ++bitmap->m_locks;
}

// Takes one lock from each bitmap along the chain of masks, up to the first that has no other
// left, which is deleted. With 2 locks here and 3 on the mask, 1 and 2 remain and nothing is
// deleted.
void ZenBitmap::unLock()
{
    ZenBitmap* bitmap = this;
    while (bitmap && bitmap->m_locks > 1) {
        --bitmap->m_locks;
        bitmap = bitmap->m_mask;
    }
    delete bitmap;
}

void ZenBitmap::setMask(ZenBitmap* mask)
{
    // A null mask gets no further than the next test: either it equals m_mask, or there is a mask
    // already.
    if (mask == this || mask == m_mask)
        return;
    if (m_mask) {
        ZenError("ZenBitmap::setMask : Can't initialize transparent mask twice. \n");
        return;
    }
    m_mask = mask;
    // lock() and unLock() walk on into the mask, so it must also carry the locks taken before it
    // was set.
    mask->m_locks += m_locks;
    if (mask->depth() != 1)
        return;

    // Clears the pixels that the mask hides.
    const ZenScratchContext context(*m_director, m_drawable);
    XGCValues values;
    // A set mask bit is copied as 0, which leaves the pixel alone; a clear bit is copied as all
    // ones, which turns it to 0.
    values.function = GXandInverted;
    values.foreground = 0;
    values.background = ~0ul;
    XChangeGC(m_director->display(), context, GCFunction | GCForeground | GCBackground, &values);
    XCopyPlane(m_director->display(), mask->drawable(), m_drawable, context, 0, 0, m_width, m_height, 0, 0, 1);
}

// The caller must release the result with free(). Rows keep the padding of the X image, and the
// size stays 0 on failure.
unsigned char* ZenBitmap::getBits(unsigned long& size, const Zen2dRect& rect) const
{
    size = 0;
    const ZenPixels pixels(*this, rect);
    if (!pixels)
        return nullptr;
    const XImage& image = *pixels.image();
    const std::size_t bytes = std::size_t(image.bytes_per_line) * rect.h;
    auto* bits = static_cast<unsigned char*>(std::malloc(bytes));
    if (!bits)
        return nullptr;
    size = bytes;
    return static_cast<unsigned char*>(std::memcpy(bits, image.data, bytes));
}

void ZenBitmap::setBits(const Zen2dRect& rect, const unsigned char* bits, unsigned long size, unsigned short,
                        unsigned long leastSignificantBitFirst)
{
    // Also keeps the division by the height below from meeting a zero.
    if (rect.w == 0 || rect.h == 0)
        return;
    XImage image{};
    image.width = static_cast<int>(rect.w);
    image.height = static_cast<int>(rect.h);
    image.format = ZPixmap;
    image.data = const_cast<char*>(reinterpret_cast<const char*>(bits));
    image.byte_order = MSBFirst;
    image.bitmap_bit_order = leastSignificantBitFirst ? LSBFirst : MSBFirst;
    image.bitmap_unit = m_depth <= 8 ? 8 : 32;
    image.bitmap_pad = 8; // rows may be padded; `size` says how long they are
    image.depth = m_depth;
    image.bits_per_pixel = m_depth == 1 ? 1 : m_depth <= 8 ? 8 : 32;
    image.bytes_per_line = static_cast<int>(size / rect.h);
    // For 10 x 4 pixels of one bit, 8 bytes make rows of 2 bytes, or 16 bits, which is enough.
    // With 4 bytes a row has 8 bits, and the call is refused.
    if (8ul * image.bytes_per_line < 1ul * rect.w * image.bits_per_pixel || !XInitImage(&image)) {
        ZenError("ZenBitmap::setBits : %lu bytes do not make %u x %u pixels.\n", size, rect.w, rect.h);
        return;
    }
    XPutImage(m_director->display(), m_drawable, ZenScratchContext(*m_director, m_drawable), &image, 0, 0, rect.x,
              rect.y, rect.w, rect.h);
}

void ZenBitmap::useColor(ZenColor* color)
{
    m_colors.emplace_back(color);
}
