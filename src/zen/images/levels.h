#pragma once

#include <zen/image.h>

#include <memory>

// The sizes of a picture that OpenGL needs. The first has sides that are powers of two, each further one is half as
// large, and the last is a single pixel. The image must not be empty.
class ZenImageLevels {
public:
    explicit ZenImageLevels(const ZenImage& image);

    const unsigned char* pixels() const { return m_pixels; }
    unsigned long width() const { return m_width; }
    unsigned long height() const { return m_height; }
    int number() const { return m_number; } // 0 is the largest size

    bool next(); // false after the last size

private:
    void scale(unsigned long width, unsigned long height);

    ZenImageType m_type;
    const unsigned char* m_pixels;
    unsigned long m_width, m_height;
    int m_number = 0;
    std::unique_ptr<unsigned char[]> m_scaled; // the scaled pixels; null while those of the image are used
};

unsigned long _ZenNearestPowerOfTwo_(unsigned long size); // at most what OpenGL accepts
