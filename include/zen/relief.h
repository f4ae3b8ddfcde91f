#pragma once

#include <zen/actor_class.h>
#include <zen/file_bitmap.h>
#include <zen/text.h>

#include <array>

// The lines of a text. Valid until the next call.
char** ZenTextToLabels(const char* text, unsigned int& count);

// The room that a label and a bitmap need together.
Zen2dRect ZenLabelBitmapSizes(ZenMakeUp* makeUp, const char* label, const ZenBitmap* bitmap, ZenPosition position,
                              unsigned short space);

// The makeups of a box's face and edges. Boxes that look alike share them.
class ZenReliefLook : public ZenCounted {
public:
    using MakeUps = std::array<ZenMakeUp*, 5>;

    explicit ZenReliefLook(const MakeUps& makeUps);
    ~ZenReliefLook() override;

    const MakeUps makeUps; // with a use of each
};

// A raised box, sunken while it is inverted: the base of every gadget.
class ZenReliefRectangle : public ZenActorClass<ZenReliefRectangle, ZenActor> {
public:
    ZenReliefRectangle(ZenDirector* director, const Zen2dRect& rect, unsigned short thickness, ZenMakeUp* makeUp);
    ZenReliefRectangle(ZenDirector* director, unsigned short thickness, ZenMakeUp* makeUp);
    ZenReliefRectangle(const ZenReliefRectangle& other);
    explicit ZenReliefRectangle(ZenIStream& in);
    ~ZenReliefRectangle() override;

    void setBackground(ZenColor* color) override;
    void setForeground(ZenColor* color) override;
    void setFont(ZenRasterFont* font) override;
    void setLineWidth(unsigned short width) override;
    void setOverwrite(unsigned long overwrite) override;
    void setMode(ZenDrawMode mode) override;
    void invert() override;
    unsigned long setHighlighted(unsigned long on, const Zen2dPoint& pointer, unsigned long redraw) override;
    void write(ZenOStream& out) const override;
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;
    void apply2d(const Zen2dMatrix& matrix) override;
    Zen2dRect bbox2d(const Zen2dMatrix* matrix) const override;

    virtual void setThickness(unsigned short thickness);

    void computeMakeUps(); // derives the colours of the box after setMakeUp(); the other setters do this themselves

    // For drawing parts of the gadget in its colours: an area, and a small raised box, which is left out unless all of
    // it lies within `whole`.
    void fillWithFace(ZenCanvas* canvas, const Zen2dRect& rect) const;
    void drawRelief(ZenCanvas* canvas, const Zen2dRect& rect, const Zen2dRect& whole, bool lit) const;

    void border(unsigned long on);
    unsigned long border() const { return m_border; }
    unsigned short thickness() const { return m_thickness; }
    const Zen2dRect& rect() const { return m_rect; }

protected:
    // The stage that shows the gadget, also as a part of another actor. redrawNow() redraws a rectangle of that window
    // at once; in the middle of a change this waits for the end of the change.
    ZenStage* visibleStage() const;
    void redrawNow(const Zen2dRect& rect) const;

    ZenMakeUp* faceMakeUp() const; // for the present state, like the next two
    ZenMakeUp* topLeftMakeUp() const;
    ZenMakeUp* bottomRightMakeUp() const;
    ZenMakeUp* grayMakeUp() const { return m_relief[Gray]; } // for what cannot be used

    Zen2dRect m_rect;
    unsigned short m_thickness;
    // Whether the actor's makeup has background and foreground exchanged, as invert() does.
    bool m_colorsExchanged = false;
    bool m_keepsColors = false; // a derived class has an invert() that leaves colours alone
    bool m_border = true;

    enum ReliefMakeUp { Face, Light, Dark, Sunken, Gray };
    struct Relief {
        ZenMakeUp* operator[](ReliefMakeUp part) const { return look->makeUps[part]; }
        ZenUse<ZenReliefLook> look;
    } m_relief;
};

// A raised box with a text, a bitmap or both. Stages give it the role "Button", which makes a push button; after
// setRole(nullptr) it is a label. The text is Latin-1, and translated where it is shown.
class ZenReliefLabel : public ZenActorClass<ZenReliefLabel, ZenReliefRectangle> {
public:
    // The position is where the text stands: ZenLeft, ZenTop, ZenBottom, ZenRight of the bitmap or ZenCentre over it.
    // The space lies between the two.
    ZenReliefLabel(ZenDirector* director, const Zen2dRect& rect, const char* label, ZenBitmap* bitmap,
                   ZenPosition position, unsigned short thickness, unsigned short space, ZenMakeUp* makeUp);
    ZenReliefLabel(ZenDirector* director, const Zen2dPoint& origin, const char* label, ZenBitmap* bitmap,
                   ZenPosition position, unsigned short thickness, unsigned short space,
                   ZenMakeUp* makeUp); // as large as its contents
    ZenReliefLabel(const ZenReliefLabel& other);
    explicit ZenReliefLabel(ZenIStream& in);
    ~ZenReliefLabel() override;

    const char* defaultRole() const override;
    unsigned long setHighlighted(unsigned long on, const Zen2dPoint& pointer, unsigned long redraw) override;
    void write(ZenOStream& out) const override;
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;

    virtual void setBitmap(ZenBitmap* bitmap);
    virtual void setAlignement(ZenPosition position);
    virtual void setLabel(const char* label);
    virtual void setLabelBitmapSpace(unsigned short space);
    virtual void fitToContents();
    virtual void showBackground(unsigned long on);
    virtual void attach(unsigned long on); // 0: text and bitmap at the bitmap's side of the box
    virtual Zen2dRect getLabelBitmapSizes(ZenMakeUp* makeUp) const;

    const char* label() const { return m_label; }
    ZenBitmap* bitmap() const { return m_bitmap; }
    ZenPosition alignement() const { return m_position; }
    unsigned short labelBitmapSpace() const { return m_space; }

protected:
    void showBitmap(const ZenFileBitmap& bitmap); // without a redraw

private:
    ZenText m_label;
    ZenPosition m_position;
    ZenFileBitmap m_bitmap;
    unsigned short m_space;
    bool m_showsBackground = true;
    bool m_attached = true;
};

using zeninitZenReliefRectangle = ZenClassRegistration<ZenReliefRectangle>;
using zeninitZenReliefLabel = ZenClassRegistration<ZenReliefLabel>;
