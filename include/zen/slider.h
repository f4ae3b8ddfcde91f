#pragma once

#include <zen/relief.h>
#include <zen/role.h>

// A knob in a groove, which shows a value between two others. The orientation is ZenVertical or ZenHorizontal. The
// least value is at the top or at the left, and setValues() sorts the two ends.
class ZenSlider : public ZenActorClass<ZenSlider, ZenReliefRectangle> {
public:
    ZenSlider(ZenDirector* director, const Zen2dRect& rect, ZenPosition orientation, unsigned short thickness,
              ZenMakeUp* makeUp); // from 0 to 100
    ZenSlider(ZenDirector* director, const Zen2dPoint& origin, unsigned long length, ZenPosition orientation,
              unsigned short thickness, ZenMakeUp* makeUp); // 16 pixels wide
    ZenSlider(const ZenSlider& other);
    explicit ZenSlider(ZenIStream& in);
    ~ZenSlider() override;

    const char* defaultRole() const override;
    void write(ZenOStream& out) const override;
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;

    virtual void bufferedDraw(unsigned short part); // all of it, at once

    void setValues(int min, int max, int value, unsigned long halfKnob); // half the knob's length in pixels
    void setValues(int min, int max, int value);
    int setValue(int value); // returns the value that it has now
    void getValues(int& min, int& max, int& value, unsigned long& halfKnob) const;
    int value() const { return m_value; }
    void setPosition(ZenPosition orientation);
    ZenPosition position() const { return m_position; }
    int positionToValue(const Zen2dPoint& point, const Zen2dMatrix* matrix) const; // as if the knob's middle were there
    void drawV(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion* clip) const;
    void drawH(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion* clip) const;

private:
    struct Groove {
        long start, length; // of the way of the knob's middle
    };
    Groove grooveAlong(const Zen2dRect& slider) const; // of a horizontal slider
    void setRange(int min, int max, int value);
    void draw(ZenCanvas* canvas, const Zen2dMatrix* matrix, bool vertical) const;

    int m_min = 0, m_max = 100, m_value = 50;
    unsigned long m_halfKnob = 10;
    ZenPosition m_position;
};

// "Slider": the knob comes to the pointer and follows it.
class ZenSliderRole : public ZenRole {
public:
    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    const char* className() const override;

    virtual void valueChanged(ZenStage* stage, ZenSlider* slider); // calls the slider's callback
};

using zeninitZenSlider = ZenClassRegistration<ZenSlider>;
using zeninitZenSliderRole = ZenRoleRegistration<ZenSliderRole>;
