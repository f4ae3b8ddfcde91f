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

    // The corners of wide lines are pointed: a sharp one reaches up to 5 line widths beyond its point.
    virtual void polyLine(const ZenMakeUp* makeUp, const unsigned int count, const Zen2dPoint* points,
                          unsigned long filled, const Zen2dMatrix* matrix) const;
    virtual void points(const ZenMakeUp* makeUp, const unsigned int count, const Zen2dPoint* points,
                        const Zen2dMatrix* matrix) const;
    // From one angle to the other, counter-clockwise from the positive x axis, in degrees.
    virtual void arc(const ZenMakeUp* makeUp, const Zen2dRect& ellipse, const float from, const float to,
                     unsigned long filled, const Zen2dMatrix* matrix) const;
    // A bitmap with a mask is copied through it, and one of depth 1 painted in the foreground, transparent or not.
    // Other pictures show only when it is 0.
    virtual void bitblit(const ZenMakeUp* makeUp, const ZenCanvas* source, const Zen2dRect& rect,
                         const Zen2dPoint& point, unsigned long transparent, const Zen2dMatrix* matrix) const;
    // The point is on the baseline: at the text's left end, its right end (ZenRight) or its middle (ZenCentre). A
    // length below 1 means all of it. The character of this number, from 1, is underlined.
    virtual void string(const ZenMakeUp* makeUp, const Zen2dPoint& point, const char* text, int length,
                        ZenPosition position, int mnemonic, const Zen2dMatrix* matrix) const;
    virtual void bezier(const ZenMakeUp* makeUp, unsigned int count, const Zen2dPoint* control, unsigned long filled,
                        const Zen2dMatrix* matrix) const;
    virtual void rectangle(const ZenMakeUp* makeUp, const Zen2dRect& rect, unsigned long filled,
                           const Zen2dMatrix* matrix) const;

    // Turned, scaled and sheared as the matrix says, within the region's box.
    virtual void bitblit(const ZenMakeUp* makeUp, const Zen2dMatrix& matrix, const ZenCanvas* source,
                         unsigned long transparent, const Zen2dRegion* region) const;
    virtual void string(const ZenMakeUp* makeUp, const Zen2dMatrix& matrix, const char* text, int length,
                        const Zen2dRegion* region) const;

    // Around each redraw.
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
    // several lines, and in each a marked mnemonic.
    void clipString(const ZenMakeUp* makeUp, const Zen2dRect& rect, const char* text, int length, ZenPosition alignment,
                    unsigned long mnemonic, const Zen2dMatrix* matrix);
    void clipBitmap(const ZenMakeUp* makeUp, const Zen2dRect& rect, const ZenBitmap* bitmap, ZenPosition alignment,
                    unsigned long transparent, const Zen2dMatrix* matrix);
    // The placement is where the text stands beside the bitmap; with another alignment than the centre the pair goes
    // to the text's edge of the rectangle (1) or to the bitmap's (0).
    void clipStringBitmap(const ZenMakeUp* makeUp, const Zen2dRect& rect, const char* text, const ZenBitmap* bitmap,
                          int length, unsigned long transparent, ZenPosition placement, ZenPosition alignment,
                          unsigned long textEdge, unsigned short space, unsigned long mnemonic,
                          const Zen2dMatrix* matrix);

    ZenDirector* director() const { return m_director; }
    unsigned long width() const { return m_width; }
    unsigned long height() const { return m_height; }
    unsigned short depth() const { return m_depth; }
    unsigned long drawable() const { return m_drawable; } // the window system's; 0 for a canvas without one
    unsigned long colormap() const { return m_colormap; }
    void* visual() const { return m_visual; }
    const char* name() const { return m_name; }
    void setName(const char* name);
    unsigned long isPrepared() const { return m_prepared; }

    // Set for 2D windows and bitmaps, whose colours, fonts and the like are realised once for all on the root canvas.
    unsigned long sharesRootResources() const { return m_sharesRootResources; }

    // Realise a resource on this canvas and file its handle there; 0 when the window system refuses.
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
    unsigned long m_clipSerial = 0; // every clip set anywhere has a number of its own; 0 is no clip
    unsigned int m_properties = 0;
    unsigned long m_prepared = 0;
    unsigned long m_colormap = 0;
    void* m_visual = nullptr;
    unsigned long m_sharesRootResources = 0;
};

// While it lives, a canvas is prepared for drawing: it begins and ends that unless somebody has begun already, who then
// also has the say about the clip. For all that draws both within redraws and outside of them.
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

// A canvas off screen. Its holders lock it; the last one that unlocks it deletes it.
class ZenBitmap : public ZenCanvas {
public:
    // No side becomes longer than 32767 pixels.
    ZenBitmap(const ZenCanvas* like, unsigned long width, unsigned long height, unsigned long depth);
    ~ZenBitmap() override;

    unsigned long isABitmap() const override;
    const char* className() const override;

    void lock();
    void unLock();         // deletes it when it was locked once, or never
    void leaveDirector(); // which closes: somebody still holds it, and can only let it go
    void use() { lock(); } // so that a ZenUse<ZenBitmap> is one lock
    void release() { unLock(); }
    unsigned long locks() const { return m_locks; }

    // A mask of depth 1: where it is 0, nothing is painted. Its mask can be set once.
    ZenBitmap* mask() const { return m_mask; }
    void setMask(ZenBitmap* mask);

    // As the server gives them; to be freed with free(). Null when the rectangle is not all inside.
    unsigned char* getBits(unsigned long& size, const Zen2dRect& rect) const;
    // Rows of equal length, the most significant byte first, padded to this many bits.
    void setBits(const Zen2dRect& rect, const unsigned char* bits, unsigned long size, unsigned short pad,
                 unsigned long leastSignificantBitFirst);

    void useColor(ZenColor* color); // keeps a colour whose pixels it holds

private:
    unsigned long m_locks = 0;
    std::vector<ZenUse<ZenColor>> m_colors;
    ZenBitmap* m_mask = nullptr;
};
