#pragma once

#include <zen/resource.h>

#include <memory>

class ZenIStream;
class ZenOStream;

// The number of bytes of a pixel.
enum ZenImageType { ZenLuminance = 1, ZenLuminanceAlpha = 2, ZenColorImage = 3, ZenColorAlpha = 4 };

// A picture for textures, which a director holds. The bottom row comes first. An image that was found by its name is
// shared with the files that name it, and is deleted with their actors: to keep it, hold it in a ZenUse.
class ZenImage : public ZenResource {
public:
    // Takes over the array of pixels, which comes from new[].
    ZenImage(ZenDirector* director, const char* name, ZenImageType type, unsigned long width, unsigned long height,
             unsigned char* pixels, unsigned long mipmap);
    explicit ZenImage(ZenIStream& in); // without a name, and not yet known to the director
    ~ZenImage() override;

    void* internal(const ZenCanvas* canvas) const override; // an OpenGL display list
    virtual const char* className() const;
    virtual void write(ZenOStream& out) const; // with all pixels

    const unsigned char* pixels() const { return m_pixels.get(); }
    unsigned long width() const { return m_width; }
    unsigned long height() const { return m_height; }
    ZenImageType type() const { return m_type; }
    unsigned long mipmap() const { return m_mipmap; }
    unsigned long fromFile() const { return m_fromFile; } // saved by its name alone

private:
    friend class ZenDirector;

    void createInternalImage(unsigned int list) const; // sends it to OpenGL; 0 is no list

    std::unique_ptr<unsigned char[]> m_pixels;
    unsigned long m_width, m_height;
    ZenImageType m_type;
    unsigned long m_mipmap;
    unsigned long m_fromFile = 0;
};
