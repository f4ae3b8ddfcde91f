#pragma once

#include <zen/attributes.h>
#include <zen/counted.h>
#include <zen/geometry2d.h>
#include <zen/text.h>

#include <vector>

class ZenBitmap;
class ZenColor;
class ZenCursor;
class ZenDirector;
class ZenLineStyle;
class ZenMakeUp;
class ZenPattern;
class ZenRasterFont;
class ZenVectorialFont;
struct _XGC;

// Something to draw on: a window, a bitmap, a printed page. Every operation takes a makeup, which says how it looks,
// and a matrix that maps the coordinates; null leaves them as they are.
class ZenCanvas {
public:
    ZenCanvas(ZenDirector* director, unsigned long width, unsigned long height, void* drawable);
    virtual ~ZenCanvas();
    ZenCanvas(const ZenCanvas&) = delete;
    ZenCanvas& operator=(const ZenCanvas&) = delete;

    virtual void setClip(const Zen2dRegion* region); // null or an empty one: no clip
    virtual void getClip(Zen2dRegion& region) const;
    virtual const Zen2dRegion* getClip() const; // null without a clip

    // Wide lines have pointed corners: a sharp corner reaches up to 5 line widths beyond its point.
    virtual void polyLine(const ZenMakeUp* makeUp, const unsigned int count, const Zen2dPoint* points,
                          unsigned long filled, const Zen2dMatrix* matrix) const;
    virtual void points(const ZenMakeUp* makeUp, const unsigned int count, const Zen2dPoint* points,
                        const Zen2dMatrix* matrix) const;
    // From one angle to the other, counter-clockwise from the positive x axis, in degrees.
    virtual void arc(const ZenMakeUp* makeUp, const Zen2dRect& ellipse, const float from, const float to,
                     unsigned long filled, const Zen2dMatrix* matrix) const;
    // A bitmap with a mask is copied through the mask. A bitmap of depth 1 is painted in the foreground colour, whether
    // transparent or not. Other pictures are only drawn with transparent 0.
    virtual void bitblit(const ZenMakeUp* makeUp, const ZenCanvas* source, const Zen2dRect& rect,
                         const Zen2dPoint& point, unsigned long transparent, const Zen2dMatrix* matrix) const;
    // The point is on the baseline: at the text's left end, its right end (ZenRight) or its middle (ZenCentre). A
    // length below 1 means the whole text. `mnemonic` is the number of the character that is underlined, from 1.
    virtual void string(const ZenMakeUp* makeUp, const Zen2dPoint& point, const char* text, int length,
                        ZenPosition position, int mnemonic, const Zen2dMatrix* matrix) const;
    virtual void bezier(const ZenMakeUp* makeUp, unsigned int count, const Zen2dPoint* control, unsigned long filled,
                        const Zen2dMatrix* matrix) const;
    virtual void rectangle(const ZenMakeUp* makeUp, const Zen2dRect& rect, unsigned long filled,
                           const Zen2dMatrix* matrix) const;

    // These turn, scale and shear the picture or the text as the matrix says, within the region's box. The origin is
    // the top left corner, also that of a text.
    virtual void bitblit(const ZenMakeUp* makeUp, const Zen2dMatrix& matrix, const ZenCanvas* source,
                         unsigned long transparent, const Zen2dRegion* region) const;
    virtual void string(const ZenMakeUp* makeUp, const Zen2dMatrix& matrix, const char* text, int length,
                        const Zen2dRegion* region) const;

    // Begin and end each redraw.
    virtual void prepare(const Zen2dRegion* clip);
    virtual void end();

    virtual unsigned long isABitmap() const;
    virtual unsigned long isPrintDevice();
    virtual const char* className() const;
    virtual void initializeVisual();

    void line(const ZenMakeUp* makeUp, const Zen2dPoint& from, const Zen2dPoint& to, const Zen2dMatrix* matrix) const;

    // Relief boxes and diamonds of gadgets: an outline, a face, and bevels of this thickness, the light one at the top
    // left. A box too small for its bevels is all face.
    void reliefRectangle(const ZenMakeUp* outline, const ZenMakeUp* face, const ZenMakeUp* light, const ZenMakeUp* dark,
                         const Zen2dRect& rect, unsigned short thickness, unsigned long border,
                         const Zen2dMatrix* matrix) const;
    void reliefDiamond(const ZenMakeUp* outline, const ZenMakeUp* face, const ZenMakeUp* light, const ZenMakeUp* dark,
                       const Zen2dRect& rect, unsigned short thickness, unsigned long border,
                       const Zen2dMatrix* matrix) const;

    // Labels that never leave their rectangle. They are aligned to the left, the right or the centre; text may have
    // several lines, each with a marked mnemonic.
    void clipString(const ZenMakeUp* makeUp, const Zen2dRect& rect, const char* text, int length, ZenPosition alignment,
                    unsigned long mnemonic, const Zen2dMatrix* matrix);
    void clipBitmap(const ZenMakeUp* makeUp, const Zen2dRect& rect, const ZenBitmap* bitmap, ZenPosition alignment,
                    unsigned long transparent, const Zen2dMatrix* matrix);
    // The placement says on which side of the bitmap the text stands. Unless the alignment is ZenCentre, the pair goes
    // to the edge of the rectangle where the text is (textEdge 1), or where the bitmap is (0).
    void clipStringBitmap(const ZenMakeUp* makeUp, const Zen2dRect& rect, const char* text, const ZenBitmap* bitmap,
                          int length, unsigned long transparent, ZenPosition placement, ZenPosition alignment,
                          unsigned long textEdge, unsigned short space, unsigned long mnemonic,
                          const Zen2dMatrix* matrix);

    ZenDirector* director() const { return m_director; }
    unsigned long width() const { return m_width; }
    unsigned long height() const { return m_height; }
    unsigned short depth() const { return m_depth; }
    unsigned long drawable() const { return m_drawable; } // the window system's number; 0 when there is none
    unsigned long colormap() const { return m_colormap; }
    void* visual() const { return m_visual; }
    const char* name() const { return m_name; }
    void setName(const char* name);
    unsigned long isPrepared() const { return m_prepared; }

    // 1 for 2D windows and bitmaps. Their colours, fonts and other resources are realised only once, on the root
    // canvas.
    unsigned long sharesRootResources() const { return m_sharesRootResources; }

    // Realise a resource on this canvas and give the handle to the resource. 0 when the window system refuses.
    unsigned long make2dColor(ZenColor* color, long);
    unsigned long makeFont(ZenRasterFont* font, const char* name);
    unsigned long makePattern(ZenPattern* pattern);
    unsigned long makeCursor(ZenCursor* cursor);
    unsigned long makeLineStyle(ZenLineStyle* style);
    unsigned long makeVectorialFont(ZenVectorialFont* font, const char* name);
    unsigned long makeMakeUp(ZenMakeUp* makeUp, unsigned long ghost);

protected:
    friend class ZenDirector;

    // The makeup's X graphics context, with this canvas's clip on it. Null when there is nothing to draw on.
    _XGC* testClip(const ZenMakeUp* makeUp) const;

    unsigned long m_width, m_height;
    unsigned long m_drawable;
    ZenDirector* m_director;
    unsigned short m_depth = 0;
    ZenText m_name;
    Zen2dRegion m_clip;
    unsigned long m_clipSerial = 0; // each clip that is set gets a new number; 0 is no clip
    unsigned int m_properties = 0;
    unsigned long m_prepared = 0;
    unsigned long m_colormap = 0;
    void* m_visual = nullptr;
    unsigned long m_sharesRootResources = 0;
};

// Keeps a canvas prepared for drawing until the end of the scope. A canvas that is prepared already is left alone, and
// keeps its clip. For code that draws both within redraws and outside of them.
class ZenDrawingScope {
public:
    explicit ZenDrawingScope(ZenCanvas* canvas, const Zen2dRegion* clip = nullptr) :
        m_canvas(canvas->isPrepared() ? nullptr : canvas)
    {
        if (m_canvas)
            m_canvas->prepare(clip);
    }
    ~ZenDrawingScope()
    {
        if (m_canvas)
            m_canvas->end();
    }
    ZenDrawingScope(const ZenDrawingScope&) = delete;
    ZenDrawingScope& operator=(const ZenDrawingScope&) = delete;

private:
    ZenCanvas* m_canvas;
};

// A canvas off screen. Whoever keeps a bitmap locks it; the last unLock() deletes the bitmap.
class ZenBitmap : public ZenCanvas {
public:
    // Sides are limited to 32767 pixels.
    ZenBitmap(const ZenCanvas* like, unsigned long width, unsigned long height, unsigned long depth);
    ~ZenBitmap() override;

    unsigned long isABitmap() const override;
    const char* className() const override;

    void lock();
    void unLock();         // deletes the bitmap unless others have locked it
    void leaveDirector();  // when the director closes: the bitmap can then only be unlocked
    void use() { lock(); } // so that a ZenUse<ZenBitmap> is one lock
    void release() { unLock(); }
    unsigned long locks() const { return m_locks; }

    // A bitmap of depth 1: where it is 0, nothing is painted. The mask can be set once.
    ZenBitmap* mask() const { return m_mask; }
    void setMask(ZenBitmap* mask);

    // The pixels in the X server's format, to be freed with free(). Null unless the whole rectangle is inside.
    unsigned char* getBits(unsigned long& size, const Zen2dRect& rect) const;
    // Rows of equal length, the most significant byte first, padded to this many bits. With a depth of 24, a pixel has
    // four bytes: 0, and the red, green and blue of ZenOffScene::pixels().
    void setBits(const Zen2dRect& rect, const unsigned char* bits, unsigned long size, unsigned short pad,
                 unsigned long leastSignificantBitFirst);

    void useColor(ZenColor* color); // keeps a colour while the bitmap exists

private:
    unsigned long m_locks = 0;
    std::vector<ZenUse<ZenColor>> m_colors;
    ZenBitmap* m_mask = nullptr;
};
