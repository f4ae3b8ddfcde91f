#pragma once

#include <zen/attributes.h>
#include <zen/geometry2d.h>
#include <zen/resource.h>

class ZenBitmap;
class ZenColor;
class ZenLineStyle;
class ZenPattern;
class ZenRasterFont;
class ZenScene;
class ZenTexture;
class ZenVectorialFont;

// How an object looks: colours, lines, fills, fonts and the attributes of 3D surfaces. Makeups are shared: a director
// has one for each combination. To change one attribute of an object, ask the director for the makeup that differs in
// it. Only the draw mode, the overwrite flag and the plane mask are changed in place, for all that share the makeup.
class ZenMakeUp : public ZenResource {
public:
    // Null colours and a null line style stand for the director's own.
    ZenMakeUp(ZenDirector* director, ZenColor* background, ZenColor* foreground, ZenLineStyle* lineStyle,
              unsigned short lineWidth, ZenPattern* pattern);
    explicit ZenMakeUp(const ZenMakeUp* source); // takes no uses: the holder does, or empties it before its end
    ~ZenMakeUp() override;

    void* internal(const ZenCanvas* canvas) const override; // an X graphics context
    unsigned long remove(const ZenCanvas* canvas);

    virtual ZenColor* background() const;
    virtual ZenColor* foreground() const;
    virtual ZenLineStyle* lineStyle() const;
    virtual unsigned short lineWidth() const; // in pixels; 0 is the thinnest
    virtual ZenRasterFont* font() const;
    virtual ZenBitmap* colorPattern() const; // null when there is none, like the pattern and the texture
    virtual ZenFillStyle fillStyle() const;
    virtual ZenArcMode arcMode() const;
    virtual ZenFillRule fillRule() const;
    virtual ZenPattern* pattern() const;
    virtual unsigned long smooth() const;      // 0 is flat shading
    virtual unsigned long distinguish() const; // 1: back faces have a style of their own
    virtual ZenCullingMode cull() const;
    virtual ZenFaceStyle frontStyle() const;
    virtual ZenFaceStyle backStyle() const;
    virtual ZenMarkerType markerType() const;
    virtual unsigned short markerScale() const; // 0 to 7
    virtual ZenTexture* texture() const;
    virtual ZenVectorialFont* vfont() const; // null when the director has none

    // Makes it the current look of the scene's OpenGL context; unlit with a non-zero flag.
    virtual void render(const ZenScene* scene, unsigned long unlit) const;

    Zen2dRect markerSize() const; // in pixels, at the origin

    ZenDrawMode mode() const { return m_mode; }
    unsigned long overwrite() const { return m_overwrite; } // 1 draws over child windows
    unsigned int planeMask() const { return m_planeMask; }
    void setMode(ZenDrawMode mode);
    void setOverwrite(unsigned long overwrite);
    void setPlaneMask(unsigned int mask);

protected:
    void copyInPlaceAttributes(const ZenMakeUp* source);

private:
    friend class ZenCanvas;
    friend class ZenDirector;

    ZenColor* m_background;
    ZenColor* m_foreground;
    ZenLineStyle* m_lineStyle;
    unsigned short m_lineWidth;
    ZenPattern* m_pattern;
    ZenDrawMode m_mode = ZenDrawCopy;
    unsigned long m_overwrite = 0;
    unsigned int m_planeMask = ~0u;
};

// The attributes that only 2D drawing has.
class Zen2dMakeUp : public ZenMakeUp {
public:
    Zen2dMakeUp(ZenDirector* director, ZenColor* background, ZenColor* foreground, ZenLineStyle* lineStyle,
                unsigned short lineWidth, ZenPattern* pattern, ZenRasterFont* font, ZenBitmap* colorPattern,
                ZenFillStyle fillStyle, ZenArcMode arcMode, ZenFillRule fillRule);
    explicit Zen2dMakeUp(const ZenMakeUp* source);
    ~Zen2dMakeUp() override;

    ZenRasterFont* font() const override;
    ZenBitmap* colorPattern() const override;
    ZenFillStyle fillStyle() const override;
    ZenArcMode arcMode() const override;
    ZenFillRule fillRule() const override;

private:
    friend class ZenDirector;

    ZenRasterFont* m_font;
    ZenBitmap* m_colorPattern;
    ZenFillStyle m_fillStyle;
    ZenArcMode m_arcMode;
    ZenFillRule m_fillRule;
};

// What Zen3dMakeUp and ZenTotalMakeUp hold alike.
struct ZenSurfaceAttributes {
    unsigned long smooth;
    unsigned long distinguish;
    ZenCullingMode cull;
    ZenFaceStyle frontStyle;
    ZenFaceStyle backStyle;
    ZenVectorialFont* vfont;
    ZenMarkerType markerType;
    unsigned short markerScale;
    ZenTexture* texture;
};

// The attributes that only 3D scenes use.
class Zen3dMakeUp : public ZenMakeUp {
public:
    Zen3dMakeUp(ZenDirector* director, ZenColor* background, ZenColor* foreground, ZenLineStyle* lineStyle,
                unsigned short lineWidth, ZenPattern* pattern, ZenVectorialFont* vfont, unsigned long distinguish,
                unsigned long smooth, ZenCullingMode cull, ZenFaceStyle frontStyle, ZenFaceStyle backStyle,
                ZenMarkerType markerType, const unsigned short& markerScale, ZenTexture* texture);
    explicit Zen3dMakeUp(const ZenMakeUp* source);
    ~Zen3dMakeUp() override;

    unsigned long smooth() const override;
    unsigned long distinguish() const override;
    ZenCullingMode cull() const override;
    ZenFaceStyle frontStyle() const override;
    ZenFaceStyle backStyle() const override;
    ZenMarkerType markerType() const override;
    unsigned short markerScale() const override;
    ZenTexture* texture() const override;
    ZenVectorialFont* vfont() const override;

private:
    ZenSurfaceAttributes m_surface;
};

// All of them.
class ZenTotalMakeUp : public Zen2dMakeUp {
public:
    ZenTotalMakeUp(ZenDirector* director, ZenColor* background, ZenColor* foreground, ZenLineStyle* lineStyle,
                   unsigned short lineWidth, ZenPattern* pattern, ZenRasterFont* font, ZenBitmap* colorPattern,
                   ZenFillStyle fillStyle, ZenArcMode arcMode, ZenFillRule fillRule, ZenVectorialFont* vfont,
                   unsigned long distinguish, unsigned long smooth, ZenCullingMode cull, ZenFaceStyle frontStyle,
                   ZenFaceStyle backStyle, ZenMarkerType markerType, const unsigned short& markerScale,
                   ZenTexture* texture);
    explicit ZenTotalMakeUp(const ZenMakeUp* source);
    ~ZenTotalMakeUp() override;

    unsigned long smooth() const override;
    unsigned long distinguish() const override;
    ZenCullingMode cull() const override;
    ZenFaceStyle frontStyle() const override;
    ZenFaceStyle backStyle() const override;
    ZenMarkerType markerType() const override;
    unsigned short markerScale() const override;
    ZenTexture* texture() const override;
    ZenVectorialFont* vfont() const override;

private:
    friend class ZenDirector;

    ZenSurfaceAttributes m_surface;
};
