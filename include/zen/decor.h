#pragma once

#include <zen/relief.h>

#include <memory>

class ZenDecorTitleBar;
class ZenScrollBar;

// Makes a part of a window look like a window of its own: with a border for resizing, a title for moving, scroll bars,
// and an icon while it is iconified. The decoration owns these parts and lays them out. It draws nothing in the
// interior between them.
class ZenDecor : public ZenActorClass<ZenDecor, ZenActor> {
public:
    ZenDecor(ZenDirector* director, const Zen2dRect& rect, ZenMakeUp* makeUp); // still without border, title and bars
    ZenDecor(const ZenDecor& other); // where the other was before it was moved or resized
    explicit ZenDecor(ZenIStream& in);
    ~ZenDecor() override;

    const char* defaultRole() const override;
    unsigned long setHighlighted(unsigned long on, const Zen2dPoint& pointer, unsigned long redraw) override;
    void write(ZenOStream& out) const override;
    Zen2dDragger* dragger2d(const Zen2dPoint& point, const Zen2dMatrix* matrix) const override; // on the border
    void drawFocus2d(ZenCanvas* canvas, const ZenMakeUp* makeUp, const Zen2dMatrix* matrix) const override;
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;
    void apply2d(const Zen2dMatrix& matrix) override;
    Zen2dRect bbox2d(const Zen2dMatrix* matrix) const override;
    void setStage(ZenStage* stage) override;

    virtual void fitToSize(const Zen2dRect& interior);

    // Shows these bars and no others; 1 when something changed. A vertical bar stands at the right with ZenLeft, and at
    // the left with any other side. A horizontal bar stands at the bottom with ZenBottom, and at the top with any other
    // side.
    virtual unsigned long showScrollBars(unsigned long horizontal, unsigned long vertical, ZenPosition horizontalSide,
                                         ZenPosition verticalSide, unsigned short width);
    virtual unsigned long hideScrollBars(unsigned long horizontal, unsigned long vertical);

    // The places of the parts, in the stage's coordinates except for the interior, which is in the window's. Returns
    // the box around all parts.
    virtual Zen2dRect itemsSize(Zen2dRect& interior, Zen2dRect& horizontalBar, Zen2dRect& verticalBar,
                                Zen2dRect& border, Zen2dRect& full, Zen2dRect& title) const;
    virtual void iconify(unsigned long on);
    virtual void adjust();           // called when the user has moved a bar
    virtual void adjustScrollBars(); // called when the contents have changed
    virtual void fitToContents();
    virtual ZenDecorTitleBar* createTitle(const char* label, const unsigned short& height, const Zen2dRect& rect) const;
    virtual ZenActor* createDefaultIcon() const;
    virtual void internalUpdate(); // lays out the parts

    void showDecoration(unsigned short width); // the border
    void hideDecoration();
    void showTitleBar(const char* label, unsigned short height);
    void hideTitleBar();
    void icon(ZenActor* icon); // which then belongs to the decoration
    void setDecorationColor(ZenColor* color);

    ZenScrollBar* verticalScrollBar() const { return m_verticalBar.get(); } // null while it is hidden, like the others
    ZenScrollBar* horizontalScrollBar() const { return m_horizontalBar.get(); }
    ZenDecorTitleBar* titleBar() const { return m_title.get(); }
    ZenActor* icon() const { return m_icon.get(); }
    unsigned long isIconified() const { return m_iconified; }
    bool hasBorder() const { return m_innerRelief != nullptr; }
    unsigned short gripSize() const { return m_gripSize; } // the smallest width and height are twice as much

    static inline ZenKey* _inDecor = nullptr; // under which a scroll bar has its decoration

protected:
    void layOut(Zen2dRect& interior); // places the parts around this rectangle of the window

private:
    std::unique_ptr<ZenScrollBar> makeBar(ZenPosition orientation);
    void partsHaveChanged();
    void drawGrips(ZenCanvas* canvas, const Zen2dRect& all) const;
    void invalidateFrame(ZenStage* stage) const;

    Zen2dRect m_rect; // as it was made: the matrix has later moves and resizes
    Zen2dRect m_interior;
    std::unique_ptr<ZenScrollBar> m_verticalBar;
    unsigned long m_verticalAtRight = 1;
    std::unique_ptr<ZenScrollBar> m_horizontalBar;
    unsigned long m_horizontalAtBottom = 1;
    unsigned short m_barWidth = 16;
    unsigned short m_borderWidth = 7;
    std::unique_ptr<ZenReliefRectangle> m_innerRelief, m_outerRelief; // the border is both or none
    unsigned short m_gripSize = 26;
    unsigned short m_titleHeight = 22;
    std::unique_ptr<ZenDecorTitleBar> m_title;
    std::unique_ptr<ZenActor> m_icon;
    unsigned long m_iconified = 0;
    Zen2dMatrix m_matrix;
};

// The title of a decoration: a menu button, the label, a button that iconifies, and a third button.
class ZenDecorTitleBar : public ZenActorClass<ZenDecorTitleBar, ZenReliefLabel> {
public:
    enum Part { NoPart, MenuButton, RightButton, IconifyButton, LabelArea };

    using ZenActorClass::ZenActorClass;
    ZenDecorTitleBar(const ZenDecorTitleBar& other);
    explicit ZenDecorTitleBar(ZenIStream& in);
    ~ZenDecorTitleBar() override;

    const char* defaultRole() const override;
    void flushDrawing(unsigned long links) override; // also as a part of its decoration
    void write(ZenOStream& out) const override;
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;

    void itemsSize(Zen2dRect& menu, Zen2dRect& iconify, Zen2dRect& right, Zen2dRect& label,
                   const Zen2dMatrix* matrix) const;
    Part partAt(const Zen2dPoint& point, const Zen2dMatrix* matrix) const;
    void press(Part part) { m_pressed = part; } // does not redraw
    Part pressed() const { return m_pressed; }

private:
    void drawPart(ZenCanvas* canvas, const Zen2dRect& all, const Zen2dRect& rect, Part part) const;

    unsigned int m_buttonSize = 22;
    Part m_pressed = NoPart;
};

using zeninitZenDecor = ZenClassRegistration<ZenDecor>;
using zeninitZenDecorTitleBar = ZenClassRegistration<ZenDecorTitleBar>;
