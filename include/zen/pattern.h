#pragma once

#include <zen/resource.h>

#include <vector>

// A one-bit fill pattern. Rows are whole bytes, the leftmost pixel in the highest bit. The constructor copies
// width x height bytes. One with width x height = 128 also serves 3D scenes, as a stipple of 32 x 32 pixels.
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

// Named like the shapes of the standard cursor font, or "default".
class ZenCursor : public ZenResource {
public:
    using ZenResource::ZenResource;
    ~ZenCursor() override;

    void* internal(const ZenCanvas* canvas) const override;
    unsigned long remove(const ZenCanvas* canvas);
};

// Dashes are the lengths of drawn and skipped pieces in turn; the mask does the same for lines in 3D scenes.
class ZenLineStyle : public ZenResource {
public:
    ZenLineStyle(ZenDirector* director, unsigned short count, const unsigned char* dashes, unsigned short offset,
                 unsigned short mask);
    ~ZenLineStyle() override;

    void* internal(const ZenCanvas* canvas) const override;
    unsigned long remove(const ZenCanvas* canvas);

    unsigned short count() const { return static_cast<unsigned short>(m_dashes.size()); }
    unsigned short offset() const { return m_offset; }
    const unsigned char* dashes() const { return count() ? m_dashes.data() : nullptr; }
    unsigned short mask() const { return m_mask; }

private:
    std::vector<unsigned char> m_dashes;
    unsigned short m_offset;
    unsigned short m_mask;
};
