#pragma once

#include <zen/canvas.h>

#include <iosfwd>
#include <memory>
#include <string>

class ZenClassicFormat;

// A canvas that writes what is drawn on it as encapsulated PostScript, in greys. Coordinates are those of a window,
// with the origin at the top left of the page; one unit is a point, 1/72 inch. So a window gets on paper:
//
//     ZenPSCanvas paper(director, 0, 0);
//     paper.init("window.ps", nullptr);
//     stage->layer(0, 0)->draw(&paper, nullptr, nullptr); // and its other layers
//     paper.finished();
//
// To scale it, call setTransformer() after init(). A matrix that is given to the drawing leaves texts at their size, so
// that they are cut off.
//
// A page has the size of the printer's paper, not that of the canvas. To get a plan on A3 whole, give init() the box
// {0, 0, 842, 1191}: `ps2pdf -dEPSCrop` makes pages of this size.
//
// The handles of selected actors are printed, too: call deSelect() first. What is in frames and 3D views stays white. A
// 3D view gets on paper as a picture: bitblit() its window, getView(), to a ZenBitmap, and the bitmap to the paper.
// What other windows cover is missing then. A ZenOffScene draws all: put its pixels() into the bitmap with setBits().
class ZenPSCanvas : public ZenCanvas {
public:
    ZenPSCanvas(ZenDirector* director, unsigned long width, unsigned long height); // 0: A4, though width() says 1
    ~ZenPSCanvas() override;

    void setClip(const Zen2dRegion* region) override;
    void polyLine(const ZenMakeUp* makeUp, const unsigned int count, const Zen2dPoint* points, unsigned long filled,
                  const Zen2dMatrix* matrix) const override;
    void points(const ZenMakeUp* makeUp, const unsigned int count, const Zen2dPoint* points,
                const Zen2dMatrix* matrix) const override;
    void arc(const ZenMakeUp* makeUp, const Zen2dRect& ellipse, const float from, const float to, unsigned long filled,
             const Zen2dMatrix* matrix) const override;
    void bitblit(const ZenMakeUp* makeUp, const ZenCanvas* source, const Zen2dRect& rect, const Zen2dPoint& point,
                 unsigned long transparent, const Zen2dMatrix* matrix) const override;
    void string(const ZenMakeUp* makeUp, const Zen2dPoint& point, const char* text, int length, ZenPosition position,
                int mnemonic, const Zen2dMatrix* matrix) const override;
    void bezier(const ZenMakeUp* makeUp, unsigned int count, const Zen2dPoint* control, unsigned long filled,
                const Zen2dMatrix* matrix) const override;
    void rectangle(const ZenMakeUp* makeUp, const Zen2dRect& rect, unsigned long filled,
                   const Zen2dMatrix* matrix) const override;
    void bitblit(const ZenMakeUp* makeUp, const Zen2dMatrix& matrix, const ZenCanvas* source, unsigned long transparent,
                 const Zen2dRegion* region) const override;
    void string(const ZenMakeUp* makeUp, const Zen2dMatrix& matrix, const char* text, int length,
                const Zen2dRegion* region) const override;
    const char* className() const override;

    // Start a document. The box, in the canvas's coordinates, is the area that is drawn on; with null, the document
    // cannot be placed in others. A given stream belongs to the canvas. A file that does not open is only reported at
    // the first drawing, and a full disk by finished(). To know of both, open a std::filebuf, give init() a new
    // std::ostream(&file), and close the file after finished(): open() and close() return null when they fail.
    virtual void init(const char* file, const Zen2dRect* box);
    virtual void init(std::ostream* out, const Zen2dRect* box);
    virtual void finished();
    virtual void newPage() const;
    virtual void setTransformer(const Zen2dMatrix& matrix) const; // for all that follows on the page
    virtual void send(const char* text) const;                    // a line of PostScript

    // Attributes are written when they change.
    void push(const ZenMakeUp* makeUp) const;
    void push(const ZenColor* color) const;
    void push(const ZenRasterFont* font) const;
    void push(const ZenLineStyle* style) const;
    void push(int lineWidth) const;

private:
    bool begin(const ZenMakeUp* makeUp) const; // false when there is no document
    void setUpPage() const;
    void forgetMakeUp() const;
    void dropDocument();
    void closeClip() const;
    void fill(const ZenMakeUp* makeUp) const; // the current path
    void fillWithPattern(const ZenMakeUp* makeUp) const;
    void fillWithTiles(const ZenMakeUp* makeUp) const;
    void endPath(const ZenMakeUp* makeUp, unsigned long filled) const;
    void clipToMask(const ZenBitmap& bitmap, const Zen2dRect& rect) const;
    void picture(const ZenMakeUp* makeUp, const ZenBitmap& bitmap, const Zen2dRect& rect,
                 unsigned long transparent) const;
    void show(const char* text, int length, const char* beforeShow) const;

    std::unique_ptr<std::ostream> m_out;
    std::unique_ptr<ZenClassicFormat> m_format;
    mutable ZenMakeUp* m_makeUp = nullptr; // written last; held, so that no other makeup gets its address
    mutable bool m_makeUpWasUsed = false;
    unsigned long m_pageWidth, m_pageHeight;
    mutable int m_page = 0;
    mutable bool m_hasClip = false;
    mutable bool m_missingIsReported = false; // a missing document is reported only once
};
