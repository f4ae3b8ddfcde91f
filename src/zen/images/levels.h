#pragma once

#include <zen/image.h>

#include <memory>

// A picture as OpenGL takes it: with sides that are powers of two, and then in half the size again and again, down to a
// single pixel. The image must not be empty.
class ZenImageLevels {
public:
    explicit ZenImageLevels(const ZenImage& image);

    const unsigned char* pixels() const { return m_pixels; }
    unsigned long width() const { return m_width; }
    unsigned long height() const { return m_height; }
    int number() const { return m_number; } // 0 is the largest one

    bool next(); // false after the last one

private:
    void scale(unsigned long width, unsigned long height);

    ZenImageType m_type;
    const unsigned char* m_pixels;
    unsigned long m_width, m_height;
    int m_number = 0;
    std::unique_ptr<unsigned char[]> m_scaled; // what the pixels are, unless they are the image's own
};

unsigned long _ZenNearestPowerOfTwo_(unsigned long size); // no more than OpenGL takes
