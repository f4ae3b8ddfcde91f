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
// it. Only the draw mode, the overwrite flag and the plane mask are changed in place, for all objects that share the
// makeup. To keep a makeup, hold it in a ZenUse<ZenMakeUp>: it is deleted when the last object gives it up. A makeup
// that no object ever had, such as a step on the way to another makeup, stays until the director closes.
class ZenMakeUp : public ZenResource {
public:
    // Null colours and a null line style stand for the director's own.
    ZenMakeUp(ZenDirector* director, ZenColor* background, ZenColor* foreground, ZenLineStyle* lineStyle,
              unsigned short lineWidth, ZenPattern* pattern);
    explicit ZenMakeUp(const ZenMakeUp* source); // the caller must use() the attributes: the destructor releases them
    ~ZenMakeUp() override;

    void leaveDirector(); // when the director closes: actors can then only give the makeup up
    void* internal(const ZenCanvas* canvas) const override; // an X graphics context
    unsigned long remove(const ZenCanvas* canvas);

    // A makeup that does not hold an attribute returns the default.
    virtual ZenColor* background() const { return m_background; }
    virtual ZenColor* foreground() const { return m_foreground; }
    virtual ZenLineStyle* lineStyle() const { return m_lineStyle; }
    virtual unsigned short lineWidth() const { return m_lineWidth; } // in pixels; 0 is the thinnest
    virtual ZenRasterFont* font() const;
    virtual ZenBitmap* colorPattern() const { return nullptr; }
    virtual ZenFillStyle fillStyle() const { return ZenFillSolid; }
    virtual ZenArcMode arcMode() const { return ZenArcPieSlice; }
    virtual ZenFillRule fillRule() const { return ZenFillEvenOdd; }
    virtual ZenPattern* pattern() const { return m_pattern; } // null when there is none
    virtual unsigned long smooth() const { return 1; }        // 0 is flat shading
    virtual unsigned long distinguish() const { return 0; }   // 1: back faces have a style of their own
    virtual ZenCullingMode cull() const { return ZenCullBack; }
    virtual ZenFaceStyle frontStyle() const { return ZenFaceFilled; }
    virtual ZenFaceStyle backStyle() const { return ZenFaceFilled; }
    virtual ZenMarkerType markerType() const { return ZenMarkerDisc; }
    virtual unsigned short markerScale() const { return 2; } // 0 to 7
    virtual ZenTexture* texture() const { return nullptr; }
    virtual ZenVectorialFont* vfont() const; // null when the director has none

    virtual void render(const ZenScene* scene, unsigned long unlit) const; // sets OpenGL up for calls of your own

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
    friend class ZenMakeUpHashTable;

    ZenColor* m_background;
    ZenColor* m_foreground;
    ZenLineStyle* m_lineStyle;
    unsigned short m_lineWidth;
    ZenPattern* m_pattern;
    ZenDrawMode m_mode = ZenDrawCopy;
    unsigned long m_overwrite = 0;
    unsigned int m_planeMask = ~0u;
    unsigned int m_key = 0; // by which the director finds it, also in the destructor, when the attributes are gone
};

// The attributes that only 2D drawing has.
class Zen2dMakeUp : public ZenMakeUp {
public:
    Zen2dMakeUp(ZenDirector* director, ZenColor* background, ZenColor* foreground, ZenLineStyle* lineStyle,
                unsigned short lineWidth, ZenPattern* pattern, ZenRasterFont* font, ZenBitmap* colorPattern,
                ZenFillStyle fillStyle, ZenArcMode arcMode, ZenFillRule fillRule);
    explicit Zen2dMakeUp(const ZenMakeUp* source);
    ~Zen2dMakeUp() override;

    ZenRasterFont* font() const override { return m_font; }
    ZenBitmap* colorPattern() const override { return m_colorPattern; }
    ZenFillStyle fillStyle() const override { return m_fillStyle; }
    ZenArcMode arcMode() const override { return m_arcMode; }
    ZenFillRule fillRule() const override { return m_fillRule; }

private:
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

    unsigned long smooth() const override { return m_surface.smooth; }
    unsigned long distinguish() const override { return m_surface.distinguish; }
    ZenCullingMode cull() const override { return m_surface.cull; }
    ZenFaceStyle frontStyle() const override { return m_surface.frontStyle; }
    ZenFaceStyle backStyle() const override { return m_surface.backStyle; }
    ZenMarkerType markerType() const override { return m_surface.markerType; }
    unsigned short markerScale() const override { return m_surface.markerScale; }
    ZenTexture* texture() const override { return m_surface.texture; }
    ZenVectorialFont* vfont() const override { return m_surface.vfont; }

private:
    ZenSurfaceAttributes m_surface;
};

// The attributes of both.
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

    unsigned long smooth() const override { return m_surface.smooth; }
    unsigned long distinguish() const override { return m_surface.distinguish; }
    ZenCullingMode cull() const override { return m_surface.cull; }
    ZenFaceStyle frontStyle() const override { return m_surface.frontStyle; }
    ZenFaceStyle backStyle() const override { return m_surface.backStyle; }
    ZenMarkerType markerType() const override { return m_surface.markerType; }
    unsigned short markerScale() const override { return m_surface.markerScale; }
    ZenTexture* texture() const override { return m_surface.texture; }
    ZenVectorialFont* vfont() const override { return m_surface.vfont; }

private:
    ZenSurfaceAttributes m_surface;
};
