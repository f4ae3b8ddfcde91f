#pragma once

#include <zen/relief.h>
#include <zen/role.h>

#include <memory>

class ZenHeldArrow;

// A range of values with a thumb between two arrows. The thumb begins at the value and is as long as what can be seen
// of the range. The orientation is ZenVertical or ZenHorizontal.
class ZenScrollBar : public ZenActorClass<ZenScrollBar, ZenReliefRectangle> {
public:
    // The parts that are lit and redrawn one by one.
    enum Part : short { NoPart = -1, WholeBar = 0, FirstArrow = 1, Trough = 2, SecondArrow = 3, Thumb = 4 };

    ZenScrollBar(ZenDirector* director, const Zen2dRect& rect, ZenPosition orientation, unsigned short thickness,
                 ZenMakeUp* makeUp); // from 0 to 100
    ZenScrollBar(const ZenScrollBar& other);
    explicit ZenScrollBar(ZenIStream& in);
    ~ZenScrollBar() override;

    void invert() override; // from the next redraw on, raised parts look pressed, and the reverse
    const char* defaultRole() const override;
    unsigned long setHighlighted(unsigned long on, const Zen2dPoint& pointer, unsigned long redraw) override;
    void write(ZenOStream& out) const override;
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;

    // The values are brought into the range, which is at least as long as the thumb.
    virtual void setValues(long min, long max, long value, long sliderSize);
    virtual void setIncrement(long increment);     // of an arrow
    virtual void setPageIncrement(long increment); // of an arrow key
    virtual void setValue(long value);
    virtual void computeBBox(Zen2dRect& firstArrow, Zen2dRect& trough, Zen2dRect& secondArrow, Zen2dRect& thumb,
                             const Zen2dMatrix* matrix) const;
    virtual long positionToValue(const Zen2dPoint& point, const Zen2dMatrix* matrix) const; // if the thumb began there
    virtual unsigned long isThumbWheel() const;
    virtual void bufferedDraw(unsigned short part); // at once
    virtual void drawV(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion* clip) const;
    virtual void drawH(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion* clip) const;
    virtual void computeBBoxH(Zen2dRect& firstArrow, Zen2dRect& trough, Zen2dRect& secondArrow, Zen2dRect& thumb,
                              const Zen2dMatrix* matrix) const;
    virtual void computeBBoxV(Zen2dRect& firstArrow, Zen2dRect& trough, Zen2dRect& secondArrow, Zen2dRect& thumb,
                              const Zen2dMatrix* matrix) const;

    virtual bool isAtEnd(Part arrow) const; // the arrow can move the thumb no further

    void setPosition(ZenPosition orientation);

    long min() const { return m_min; }
    long max() const { return m_max; }
    long value() const { return m_value; }
    long sliderSize() const { return m_sliderSize; }
    long increment() const { return m_increment; }
    long pageIncrement() const { return m_pageIncrement; }
    ZenPosition position() const { return m_position; }

protected:
    ZenScrollBar(ZenIStream& in, unsigned long isThumbWheel);

    struct Parts {
        Zen2dRect firstArrow, trough, secondArrow, thumb;
    };
    virtual Parts partsAlong(const Zen2dRect& bar) const; // of a horizontal bar
    virtual void draw(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion* clip, bool vertical) const;
    void drawArrows(ZenCanvas* canvas, const Parts& parts, const Zen2dRegion* clip, bool vertical) const;
    bool isLit(Part part) const { return isHighlighted() && m_highlightedPart == part; }

    long m_min = 0, m_max = 100, m_value = 25, m_sliderSize = 50;
    long m_increment = 1, m_pageIncrement = 50;

private:
    void keepInRange(unsigned long isThumbWheel);
    long highest() const; // the highest value that is possible
    Part partAt(const Zen2dPoint& point, const Zen2dMatrix* matrix) const;

    ZenPosition m_position;
    Part m_highlightedPart = NoPart;
};

// "ScrollBar": arrows repeat while they are held, the thumb is dragged, and a press in the trough brings the thumb
// there.
class ZenSBRole : public ZenRole {
public:
    ZenSBRole();
    ~ZenSBRole() override;

    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage) override;
    const char* className() const override;

    virtual void drag(ZenStage* stage, ZenScrollBar* bar);         // the thumb was dragged: calls valueChanged()
    virtual void valueChanged(ZenStage* stage, ZenScrollBar* bar); // calls the bar's callback

private:
    void press(ZenScrollBar* bar, const Zen2dPoint& point, ZenStage* stage);

    std::unique_ptr<ZenHeldArrow> m_arrow;
    bool m_dragsThumb = false;
    Zen2dPoint m_grip; // where the thumb begins, seen from the pointer that drags it
};

using zeninitZenScrollBar = ZenClassRegistration<ZenScrollBar>;
using zeninitZenSBRole = ZenRoleRegistration<ZenSBRole>;
