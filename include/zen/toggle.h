#pragma once

#include <zen/relief.h>

// A label beside a small box, which has a mark while the toggle is on. A toggle is on while it is inverted. A diamond
// in place of the box is usual where only one of several toggles can be on.
class ZenToggle : public ZenActorClass<ZenToggle, ZenReliefLabel> {
public:
    // The text stands at the right of the box with ZenRight, and else at the left. In a wide rectangle the two are at
    // opposite ends; with an origin, or after fitToContents(), they stand side by side. The height of the rectangle
    // does not count: the toggle gets that of its box or of one line of text, whichever is higher. More lines or a
    // bitmap are cut off then, unless fitToContents() makes room.
    ZenToggle(ZenDirector* director, const Zen2dRect& rect, const char* label, ZenBitmap* bitmap, ZenPosition position,
              unsigned short thickness, unsigned short space, ZenMakeUp* makeUp);
    ZenToggle(ZenDirector* director, const Zen2dPoint& origin, const char* label, ZenBitmap* bitmap,
              ZenPosition position, unsigned short thickness, unsigned short space,
              ZenMakeUp* makeUp); // as large as its contents
    ZenToggle(const ZenToggle& other);
    explicit ZenToggle(ZenIStream& in);
    ~ZenToggle() override;

    void setOverwrite(unsigned long overwrite) override;
    void setMode(ZenDrawMode mode) override;
    void invert() override; // its colours stay
    const char* defaultRole() const override;
    void write(ZenOStream& out) const override;
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;
    void fitToContents() override;

    virtual void drawCheckBox(ZenCanvas* canvas, const Zen2dRect& box) const; // the marks
    virtual void drawRadioBox(ZenCanvas* canvas, const Zen2dRect& box) const;

    void useDiamond(unsigned long on);
    void setCheckSize(unsigned long side); // the height stays until fitToContents()
    void margin(unsigned short pixels);    // between the box and the label
    void computeToggleMakeUps();           // for the marks, after the toggle's makeup has changed

    unsigned long usesDiamond() const { return m_diamond; }
    unsigned long checkSize() const { return m_checkSize; }
    unsigned short margin() const { return m_margin; }

private:
    void growToContents();
    void drawMark(ZenCanvas* canvas, const Zen2dRect& box, const ZenMakeUp* makeUp, const Zen2dPoint* shape,
                  unsigned int count) const;

    unsigned long m_diamond = 0;
    unsigned long m_checkSize = 16;
    unsigned short m_margin = 4;
    ZenUse<ZenMakeUp> m_checkMakeUp, m_radioMakeUp;
};

using zeninitZenToggle = ZenClassRegistration<ZenToggle>;
