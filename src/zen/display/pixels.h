#pragma once

#include <zen/canvas.h>

#include <array>
#include <vector>

struct _XImage;

// The pixels of a part of a canvas, fetched from the server once.
class ZenPixels {
public:
    // The object is false when part of the rectangle cannot be read: outside the canvas, or in a hidden window.
    ZenPixels(const ZenCanvas& canvas, const Zen2dRect& rect);
    ~ZenPixels();
    explicit operator bool() const { return m_image != nullptr; }

    unsigned long value(unsigned int x, unsigned int y) const;
    void rgb(unsigned int x, unsigned int y, unsigned char& red, unsigned char& green, unsigned char& blue) const;
    const _XImage* image() const { return m_image; }

private:
    const ZenCanvas& m_canvas;
    _XImage* m_image = nullptr;
    mutable std::vector<std::array<unsigned char, 3>> m_palette; // if the visual has one; fetched on first use
};
