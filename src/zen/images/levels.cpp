/*
 * Scales a picture step by step down to one pixel, each size from the one before. The constructor
 * rounds both sides to powers of two, and next() halves them. Until a size differs, the image's
 * own pixels are used, so the image must outlive this object.
 */
#include "images/levels.h"

#include <zen/bitmap_file.h>

#include <algorithm>

unsigned long _ZenNearestPowerOfTwo_(unsigned long size)
{
    constexpr unsigned long most = 2048;
    if (size >= most)
        return most;
    unsigned long power = 1;
    while (power < size)
        power *= 2;
    // The nearer power wins, and a tie goes up: 5 gives 4, but 6 gives 8.
    return size - power / 2 < power - size ? power / 2 : power;
}

ZenImageLevels::ZenImageLevels(const ZenImage& image) :
    m_type(image.type()), m_pixels(image.pixels()), m_width(image.width()), m_height(image.height())
{
    scale(_ZenNearestPowerOfTwo_(m_width), _ZenNearestPowerOfTwo_(m_height));
}

bool ZenImageLevels::next()
{
    if (m_width == 1 && m_height == 1)
        return false;
    // A side that has reached 1 stays there while the other shrinks: 8 by 2, 4 by 1, 2 by 1, 1 by
    // 1.
    scale(std::max(m_width / 2, 1ul), std::max(m_height / 2, 1ul));
    ++m_number;
    return true;
}

void ZenImageLevels::scale(unsigned long width, unsigned long height)
{
    if (width == m_width && height == m_height)
        return;
    // m_pixels may point into the old m_scaled. That is freed only after the new picture has been
    // made from it.
    m_scaled.reset(ZenScaleImage(m_type, m_width, m_height, m_pixels, width, height, nullptr));
    m_pixels = m_scaled.get();
    m_width = width;
    m_height = height;
}
