#pragma once

#include <zen/relief.h>

#include <array>

// A button with a picture for each state: off or on, and each of them highlighted or not. If one picture for "off" or
// "on" is missing, the other one takes its place; only a button that is off and not highlighted then shows none. If
// both pictures for "on" are missing, the button exchanges its colours instead.
class ZenIconStates : public ZenActorClass<ZenIconStates, ZenReliefLabel> {
public:
    ZenIconStates(ZenDirector* director, const Zen2dRect& rect, const char* label, ZenBitmap* normal,
                  ZenBitmap* inverted, ZenBitmap* highlighted, ZenBitmap* invertedHighlighted, ZenPosition position,
                  unsigned short thickness, unsigned short space, ZenMakeUp* makeUp);
    ZenIconStates(ZenDirector* director, const Zen2dPoint& origin, const char* label, ZenBitmap* normal,
                  ZenBitmap* inverted, ZenBitmap* highlighted, ZenBitmap* invertedHighlighted, ZenPosition position,
                  unsigned short thickness, unsigned short space, ZenMakeUp* makeUp);
    ZenIconStates(const ZenIconStates& other);
    explicit ZenIconStates(ZenIStream& in);
    ~ZenIconStates() override;

    void invert() override;
    const char* defaultRole() const override;
    unsigned long setHighlighted(unsigned long on, const Zen2dPoint& pointer, unsigned long redraw) override;
    void write(ZenOStream& out) const override;
    void setBitmap(ZenBitmap* bitmap) override; // refused: there are four
    Zen2dRect getLabelBitmapSizes(ZenMakeUp* makeUp) const override;

    virtual unsigned long invertBitmaps(); // 0 when there is no picture for the other state

    void setState(unsigned long invertByBitmaps, unsigned long highlightByBitmaps); // 0: colours; does not redraw

private:
    void showNormal();
    bool show(bool isOn, bool isLit); // false when that changes nothing

    std::array<ZenFileBitmap, 4> m_pictures; // normal, inverted, highlighted, inverted and highlighted
    bool m_isOn = false;                     // an inverted one shows
    unsigned long m_highlightsByBitmaps = 1;
    unsigned long m_invertsByBitmaps = 1;
};

using zeninitZenIconStates = ZenClassRegistration<ZenIconStates>;
