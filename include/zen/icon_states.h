#pragma once

#include <zen/relief.h>

#include <array>
#include <initializer_list>
#include <utility>

// A button that shows its state by another picture in place of other colours. Pictures may be missing.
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

    virtual unsigned long invertBitmaps(); // 0 when the shown one has no partner

    void setState(unsigned long invertByBitmaps, unsigned long highlightByBitmaps); // 0: colours; does not redraw

private:
    enum Picture { Normal, Inverted, Highlighted, InvertedHighlighted };

    void showNormal();
    bool exchange(std::initializer_list<std::pair<Picture, Picture>> partners); // the shown one, if it is a first

    std::array<ZenUse<ZenBitmap>, 4> m_pictures;
    unsigned long m_highlightsByBitmaps = 1;
    unsigned long m_invertsByBitmaps = 1;
};

using zeninitZenIconStates = ZenClassRegistration<ZenIconStates>;
