#pragma once

#include <zen/scroll_bar.h>

// A ribbed wheel, seen from its edge, whose value is an angle. The wheel turns round and round, unless wrapping is off.
// A red rib marks the value while it faces the user. The range is always 360 degrees.
class ZenThumbWheel : public ZenActorClass<ZenThumbWheel, ZenScrollBar> {
public:
    ZenThumbWheel(ZenDirector* director, const Zen2dRect& rect, ZenPosition orientation, unsigned short thickness,
                  ZenMakeUp* makeUp);
    ZenThumbWheel(const ZenThumbWheel& other);
    explicit ZenThumbWheel(ZenIStream& in);
    ~ZenThumbWheel() override;

    void setOverwrite(unsigned long overwrite) override;
    void setMode(ZenDrawMode mode) override;
    const char* defaultRole() const override;
    void write(ZenOStream& out) const override;
    void setValues(long min, long max, long value, long sliderSize) override; // does nothing, like the next one
    void setPageIncrement(long increment) override;
    void setValue(long value) override;
    long positionToValue(const Zen2dPoint& point, const Zen2dMatrix* matrix) const override; // only differences count
    unsigned long isThumbWheel() const override;
    bool isAtEnd(Part arrow) const override;

    float angle() const; // in degrees

    void arrows(unsigned long shown);
    unsigned long arrows() const { return m_arrows; }
    void wrap(unsigned long on) { m_wrap = on; }
    unsigned long wrap() const { return m_wrap; }

protected:
    Parts partsAlong(const Zen2dRect& wheel) const override;
    void draw(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion* clip, bool vertical) const override;

private:
    struct Drum {
        Zen2dRect body, face; // the face is what shows the ribs; empty when there is no room
    };
    Drum drumAlong(const Zen2dRect& wheel) const; // of a horizontal wheel
    void drawRibs(ZenCanvas* canvas, const Zen2dRect& face, bool vertical) const;

    ZenUse<ZenMakeUp> m_wheelMakeUp;
    unsigned long m_arrows = 0;
    unsigned long m_wrap = 1;
};

// "ThumbWheel": the wheel turns with the pointer, by 10 degrees with the arrow keys, and by 3 with its arrows, unless
// setIncrement() says otherwise. X shows or hides the arrows, C turns wrapping on or off.
class ZenThumbWheelRole : public ZenRole {
public:
    ZenThumbWheelRole();
    ~ZenThumbWheelRole() override;

    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    const char* className() const override;

    virtual void drag(ZenStage* stage, ZenThumbWheel* wheel);         // calls valueChanged()
    virtual void valueChanged(ZenStage* stage, ZenThumbWheel* wheel); // calls the wheel's callback

private:
    unsigned long handleKey(ZenThumbWheel* wheel, const ZenEvent& event, ZenStage* stage);
    void press(ZenThumbWheel* wheel, const Zen2dPoint& point, ZenStage* stage);

    std::unique_ptr<ZenHeldArrow> m_arrow;
    bool m_turns = false;
    long m_lastPosition = 0;
};

using zeninitZenThumbWheel = ZenClassRegistration<ZenThumbWheel>;
using zeninitZenThumbWheelRole = ZenRoleRegistration<ZenThumbWheelRole>;
