/*
 * Creates the pictures that belong to a director and takes them out of it again. The constructor
 * stores the pixel pointer without copying and registers the image. ZenDirector::image() therefore
 * hands it a fresh copy, and the caller keeps its own array. The default image is drawn once, on
 * first demand, and then shared.
 */
#include "display/state.h"

#include <zen/image.h>

#include <algorithm>
#include <cstdint>

namespace {

// A question mark, drawn in bits: the highest bit is the leftmost pixel.
constexpr const char* kDefaultName = "defaultZentorImage";
constexpr unsigned long kDefaultSize = 16;
constexpr std::uint16_t kDefaultPicture[kDefaultSize] = {0x0000, 0x07C0, 0x0860, 0x1330, 0x1690, 0x0C90,
                                                         0x0130, 0x0260, 0x04C0, 0x0780, 0x0300, 0x0300,
                                                         0x0480, 0x0580, 0x0300, 0x0000};

} // namespace

ZenImage::ZenImage(ZenDirector* director, const char* name, ZenImageType type, unsigned long width,
                   unsigned long height, unsigned char* pixels, unsigned long mipmap) :
    ZenResource(director, name),
    m_pixels(pixels), m_width(width), m_height(height), m_type(type), m_mipmap(mipmap)
{
    director->addImage(this);
}

ZenImage::~ZenImage()
{
    director()->remove(this);
    // The handle of a realisation is the number of an OpenGL display list. An image that was never
    // realised has none to delete.
    if (const Realisation* made = firstRealisation())
        director()->state().gl.deleteLists(reinterpret_cast<unsigned long>(made->handle), 1);
}

const char* ZenImage::className() const
{
    return "ZenImage";
}

ZenImage* ZenDirector::image(ZenImageType type, unsigned long width, unsigned long height, const unsigned char* pixels,
                             const char* name, unsigned long mipmap) const
{
    // The value of the type is the number of bytes per pixel.
    const std::size_t size = width * height * type;
    auto* copy = new unsigned char[size];
    std::copy_n(pixels, size, copy);
    return new ZenImage(const_cast<ZenDirector*>(this), name, type, width, height, copy, mipmap);
}

ZenImage* ZenDirector::defaultImage() const
{
    // A reference to the director's own slot, so that the image made below is found by the next
    // call.
    ZenImage*& image = m_state->defaultImage;
    if (image)
        return image;
    auto* pixels = new unsigned char[kDefaultSize * kDefaultSize * ZenColorImage];
    unsigned char* next = pixels;
    // The bottom row goes first, as OpenGL expects pictures.
    for (unsigned long row = kDefaultSize; row-- > 0;) {
        for (unsigned long column = 0; column < kDefaultSize; ++column) {
            // Row 1 is 0x07C0, with bits 10 to 6 set, so columns 5 to 9 are black.
            const bool black = kDefaultPicture[row] >> (kDefaultSize - 1 - column) & 1;
            next = std::fill_n(next, static_cast<int>(ZenColorImage), black ? 0 : 255);
        }
    }
    image = new ZenImage(const_cast<ZenDirector*>(this), kDefaultName, ZenColorImage, kDefaultSize, kDefaultSize,
                         pixels, 1);
    // The slot counts as a user of its own, besides the callers.
    image->use();
    return image;
}
