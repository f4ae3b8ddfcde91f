#pragma once

#include <zen/attributes.h>
#include <zen/geometry2d.h>
#include <zen/resource.h>

#include <memory>

class _ZenFontBezier_;
class _ZenFontHershey_;
struct ZenFontDescription;
struct ZenGlyph;

// A font of the X server. Text is 8-bit Latin-1. In labels, a marker stands before the mnemonic character.
class ZenRasterFont : public ZenResource {
public:
    static constexpr char kMnemonicMarker = 23;

    ZenRasterFont(ZenDirector* director, const char* family, short size, ZenFontStyle style, const char* foundry);
    ~ZenRasterFont() override;

    void* internal(const ZenCanvas* canvas) const override;
    unsigned long remove(const ZenCanvas* canvas);

    // Around the text, relative to the start of its baseline. A length below 1 means all of it. With mnemonic 1, the
    // marker in a char text takes no room.
    Zen2dRect bbox(const char* text, int length, unsigned long mnemonic) const;
    Zen2dRect bbox(const unsigned short* text, int length, unsigned long mnemonic) const;
    const Zen2dRect& extents() const { return m_extents; } // of the largest character, once realised

    int mnemonicPosition(const char* label, int) const;        // from 1; -1 without a marker
    char* mnemonicString(const char* label, int length) const; // without its marker; valid until the next call

    short size() const { return m_size; }
    ZenFontStyle style() const { return m_style; }
    char* family() const;   // valid until the next call, like foundary(); null with ZenFontServerName
    char* foundary() const; // null when none was asked for

    // The server's name for the font; null when that is also name().
    const char* xFontName() const { return m_xFontName; }
    void setXFontName(const char* name) { m_xFontName = name; }

private:
    friend class ZenCanvas;

    Zen2dRect m_extents;
    short m_size;
    ZenFontStyle m_style;
    ZenText m_xFontName;
};

// A font of strokes (Hershey) or outlines (Bezier) for text in 3D scenes, read from a file. It has ASCII characters
// only: others are left out. A font that could not be read returns 0 for everything.
class ZenVectorialFont : public ZenResource {
public:
    ZenVectorialFont(ZenDirector* director, const char* file);
    ZenVectorialFont(ZenDirector* director, const char* file, unsigned long hershey);
    ~ZenVectorialFont() override;

    void* internal(const ZenCanvas* canvas) const override;
    unsigned long remove(const ZenCanvas* canvas);

    unsigned long isValid() const { return m_index != -1; }
    long fontIndex() const { return m_index; } // the number of fonts that were loaded before
    const char* fontName() const;
    const char* fileName() const;
    unsigned long match(const char* fontName) const;

    // In font units; the lines as fractions of the height.
    float height() const;
    float maxWidth() const;
    float minWidth() const;
    float topLine() const;
    float capLine() const;
    float halfLine() const;
    float bottomLine() const;
    float shear() const;
    float width(char character) const;
    float center(char character) const;

    const _ZenFontHershey_* hershey() const { return m_hershey.get(); } // null for the other kind
    const _ZenFontBezier_* bezier() const { return m_bezier.get(); }

    static long _indexFontGenerator;

private:
    void read(const char* path, unsigned long hershey);
    const ZenGlyph* glyph(char character, const char* caller) const;

    long m_index = -1;
    std::unique_ptr<const _ZenFontHershey_> m_hershey;
    std::unique_ptr<const _ZenFontBezier_> m_bezier;
    const ZenFontDescription* m_description = nullptr; // whichever of the two there is
};
