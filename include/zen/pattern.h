#pragma once

#include <zen/resource.h>

#include <vector>

// A one-bit fill pattern. Rows are whole bytes, the leftmost pixel in the highest bit. The constructor copies width x
// height bytes. A pattern with width x height = 128 also serves 3D scenes, as a stipple of 32 x 32 pixels.
class ZenPattern : public ZenResource {
public:
    ZenPattern(ZenCanvas* canvas, unsigned long width, unsigned long height, const unsigned char* bits);
    ~ZenPattern() override;

    void* internal(const ZenCanvas* canvas) const override; // a ZenBitmap
    unsigned long remove(const ZenCanvas* canvas);

    unsigned long width() const { return m_width; }
    unsigned long height() const { return m_height; }
    unsigned short depth() const { return m_depth; } // of the canvas it was made for
    const unsigned char* bits() const { return m_bits.data(); }

private:
    std::vector<unsigned char> m_bits;
    unsigned short m_depth;
    unsigned long m_width, m_height;
};
