#pragma once

#include <zen/attributes.h>
#include <zen/event.h>
#include <zen/ghost.h>
#include <zen/producer.h>
#include <zen/watch.h>

#include <array>
#include <memory>

class ZenActor;
class ZenAttachmentProducer;
class ZenEditPolylineProducer;
class ZenMakeUp;

// Modes in which the user selects, moves and resizes the actors of a window. ZenSelectProducer is all of them in one:
//
//     stage->setProducer(new ZenSelectProducer(stage));
//
// Gestures begin with the buttons given, bits of ZenModifier. With `direct` the actors change while the pointer moves,
// without it an outline does, and the actors follow at the release.

// Drags out a rectangle, with Shift a square. What comes of it is up to activate2d().
class ZenRectangleProducer : public ZenProducer {
public:
    explicit ZenRectangleProducer(ZenStage* stage, ZenProducer* previous = nullptr);

    unsigned long input2d(const ZenEvent& event) override;
    void expose2d(const Zen2dRegion* region) override;
    void abort() override;
    const char* className() const override;

    virtual void ghost2d(const ZenMakeUp* makeUp, const Zen2dRect& rect); // draws it; in the window's coordinates
    virtual void activate2d(const Zen2dRect& rect);                       // in those of the actors; does nothing

    unsigned short buttons = ZenButton1;

private:
    bool m_dragging = false;
    Zen2dPoint m_start, m_current; // in the actors' coordinates
};

// Selects all actors that lie wholly inside the rectangle, and no others.
class ZenSelectRectangleProducer : public ZenRectangleProducer {
public:
    using ZenRectangleProducer::ZenRectangleProducer;

    const char* className() const override;
    void activate2d(const Zen2dRect& rect) override;
};

// A press selects an actor, with Shift in addition to the others. If it is moveable, all that is selected goes with the
// pointer.
class ZenMoveProducer : public ZenProducer {
public:
    explicit ZenMoveProducer(ZenStage* stage, ZenProducer* previous = nullptr);

    unsigned long input2d(const ZenEvent& event) override;
    void expose2d(const Zen2dRegion* region) override;
    void abort() override;
    const char* className() const override;

    virtual void activate2d(const Zen2dPoint& delta); // moves the selected actors, by so much of their coordinates

    unsigned long direct = 1;
    unsigned short buttons = ZenButton1;

private:
    unsigned long press(const ZenEvent& event);
    void drag(const ZenEvent& event);
    void release();

    bool m_dragging = false, m_wasSelected = false;
    ZenWatch<ZenActor> m_actor;    // the pressed one
    Zen2dPoint m_start, m_current; // in the actors' coordinates
    Zen2dRect m_outline;           // around the selection, in the window
};

// Stretches a selected actor by its handles. Polylines have their own: see editPolyline().
class ZenReshapeProducer : public ZenProducer {
public:
    explicit ZenReshapeProducer(ZenStage* stage, ZenProducer* previous = nullptr);
    ~ZenReshapeProducer() override;

    unsigned long input2d(const ZenEvent& event) override;
    void expose2d(const Zen2dRegion* region) override; // a point of a polyline: all else is a ghost of the stage's
    void abort() override;
    void init() override;
    const char* className() const override;
    void setStage(ZenStage* stage) override;

    virtual void activate2d(ZenActor* actor, const Zen2dRect& rect); // makes this its box, in its own coordinates

    Zen2dRect compute2d() const; // the box that the pointer asks for, in the window

    ZenEditPolylineProducer* editPolyline() const { return m_editPolyline.get(); }

    unsigned long direct = 1;
    unsigned short buttons = ZenButton1;

private:
    bool isOnPolyline(const ZenEvent& event) const;
    unsigned long press(const ZenEvent& event);
    void follow(const ZenEvent& event);
    unsigned long showHandle(const ZenEvent& event);
    void showGhost();
    void drawGhost() const;
    void stop();

    std::unique_ptr<ZenEditPolylineProducer> m_editPolyline;
    ZenWatch<ZenActor> m_actor;
    ZenGhost m_ghost;
    ZenPosition m_handle = ZenNowhere; // under the pointer since the press
    Zen2dRect m_box;                   // of the actor at the press, in its own coordinates like the next one
    Zen2dPoint m_current;
};

// The usual mode of a drawing. Each press goes to the producer that suits what is under the pointer: a handle to
// reshape(), an actor to move(), and where nothing is begins a rectangle around all that shall be selected. The other
// buttons insert points into selected polylines. attachment() comes before all of them once it is on.
class ZenSelectProducer : public ZenProducer {
public:
    explicit ZenSelectProducer(ZenStage* stage, ZenProducer* previous = nullptr, unsigned short buttons = ZenButton1,
                               unsigned short otherButtons = ZenButton2 | ZenButton3);
    ~ZenSelectProducer() override;

    unsigned long input2d(const ZenEvent& event) override;
    void expose2d(const Zen2dRegion* region) override;
    void abort() override;
    void init() override;
    const char* className() const override;
    void setStage(ZenStage* stage) override;

    ZenMoveProducer* move() const { return m_move.get(); }
    ZenReshapeProducer* reshape() const { return m_reshape.get(); }
    ZenSelectRectangleProducer* selectRectangle() const { return m_selectRectangle.get(); }
    ZenAttachmentProducer* attachment() const { return m_attachment.get(); }

private:
    ZenProducer* producerFor(const ZenEvent& press) const;
    std::array<ZenProducer*, 4> parts() const;

    std::unique_ptr<ZenMoveProducer> m_move;
    std::unique_ptr<ZenReshapeProducer> m_reshape;
    std::unique_ptr<ZenSelectRectangleProducer> m_selectRectangle;
    std::unique_ptr<ZenAttachmentProducer> m_attachment;
    ZenProducer* m_current = nullptr; // has the gesture that is under way
    unsigned short m_buttons, m_otherButtons;
    unsigned short m_pressed = 0; // the button of that gesture
};
