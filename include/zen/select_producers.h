#pragma once

#include <zen/attributes.h>
#include <zen/event.h>
#include <zen/geometry3d.h>
#include <zen/ghost.h>
#include <zen/producer.h>
#include <zen/watch.h>

#include <array>
#include <memory>
#include <vector>

class ZenActor;
class ZenAttachmentProducer;
class ZenEditPolylineProducer;
class ZenMakeUp;
class ZenRotateProducer;
class ZenTrackBallProducer;
class Zen3dDragger;

// Modes in which the user selects, moves and resizes the actors of a window or a 3D world. ZenSelectProducer is all of
// them in one:
//
//     stage->setProducer(new ZenSelectProducer(stage));
//     theater->setProducer(new ZenSelectProducer(scene));
//
// Gestures begin with the given buttons, which are bits of ZenModifier. With `direct` 1 the actors follow the pointer;
// with 0 an outline does, and the actors change at the release.

// A place that the pointer has been at: among the actors of a stage, or in the world of a scene.
struct ZenPointedPlace {
    Zen2dPoint onStage;
    Zen3dPoint inWorld;

    friend bool operator==(const ZenPointedPlace&, const ZenPointedPlace&) = default;
};

// Drags out a rectangle, with Shift a square. Derived classes say in activate2d() what happens with the rectangle.
class ZenRectangleProducer : public ZenProducer {
public:
    explicit ZenRectangleProducer(ZenStage* stage, ZenProducer* previous = nullptr);
    explicit ZenRectangleProducer(ZenScene* scene, ZenProducer* previous = nullptr);

    void expose2d(const Zen2dRegion* region) override;
    void expose3d(const Zen2dRegion* region) override;
    void abort() override;
    const char* className() const override;

    virtual void ghost2d(const ZenMakeUp* makeUp, const Zen2dRect& rect); // draws the rectangle, in the window
    virtual void activate2d(const Zen2dRect& rect); // does nothing; the rectangle is in the actors' coordinates
    virtual void ghost3d(const Zen2dRect& rect);    // the same for scenes, but both rectangles are in the window
    virtual void activate3d(const Zen2dRect& rect);

    unsigned short buttons = ZenButton1;

private:
    unsigned long input(const ZenEvent& event) override;

    bool m_dragging = false;
    Zen2dPoint m_start, m_current; // in the actors' coordinates; in a scene, in the window
};

// Selects all actors that lie wholly inside the rectangle, and no others.
class ZenSelectRectangleProducer : public ZenRectangleProducer {
public:
    using ZenRectangleProducer::ZenRectangleProducer;

    const char* className() const override;
    void activate2d(const Zen2dRect& rect) override;
    void activate3d(const Zen2dRect& rect) override;
};

// A press selects an actor, with Shift in addition to the others. If the actor is moveable, all selected actors follow
// the pointer, in a scene parallel to the screen.
class ZenMoveProducer : public ZenProducer {
public:
    explicit ZenMoveProducer(ZenStage* stage, ZenProducer* previous = nullptr);
    explicit ZenMoveProducer(ZenScene* scene, ZenProducer* previous = nullptr);

    void expose2d(const Zen2dRegion* region) override;
    void expose3d(const Zen2dRegion* region) override;
    void abort() override;
    const char* className() const override;

    virtual void activate2d(const Zen2dPoint& delta); // moves the selected actors, in their coordinates
    virtual void activate3d(const Zen3dPoint& from, const Zen3dPoint& to); // the same, with points in the world

    unsigned long direct = 1;
    unsigned short buttons = ZenButton1;

private:
    unsigned long input(const ZenEvent& event) override;
    unsigned long press(const ZenEvent& event);
    void drag(const ZenEvent& event);
    void release();
    void move(const ZenPointedPlace& from, const ZenPointedPlace& to);
    ZenPointedPlace placeUnder(const ZenEvent& event);
    Zen3dPoint placeInWorld(const ZenEvent& event);
    void placeBoxes();

    bool m_dragging = false, m_wasSelected = false;
    ZenWatch<ZenActor> m_actor; // the pressed one
    ZenPointedPlace m_start, m_current;
    float m_depth = 0;                              // of the place that was pressed, on the screen
    Zen2dRect m_outline;                            // around the selection, in the window
    std::vector<std::array<Zen3dPoint, 8>> m_boxes; // around each of the selected actors in a scene, in its window
};

// Stretches a selected actor by its handles. For the points of polylines there is editPolyline().
class ZenReshapeProducer : public ZenProducer {
public:
    explicit ZenReshapeProducer(ZenStage* stage, ZenProducer* previous = nullptr);
    explicit ZenReshapeProducer(ZenScene* scene, ZenProducer* previous = nullptr);
    ~ZenReshapeProducer() override;

    void expose2d(const Zen2dRegion* region) override; // only points of polylines: all else is drawn by a ZenGhost
    void expose3d(const Zen2dRegion* region) override;
    void abort() override;
    void init() override;
    const char* className() const override;
    void setStage(ZenStage* stage) override;
    void setTheater(ZenTheater* theater) override;
    void setScene(ZenScene* scene) override;

    virtual void activate2d(ZenActor* actor, const Zen2dRect& rect); // gives the actor this box, in its own coordinates
    // Scales and then moves the actor in its own coordinates. The base is the actor's matrix at the press.
    virtual void activate3d(ZenActor* actor, const float& sx, const float& sy, const float& sz,
                            const Zen3dPoint& translation, const Zen3dMatrix& base);

    Zen2dRect compute2d() const; // the box that the pointer asks for, in the window
    Zen3dVolume compute3d();     // the same in the actor's coordinates

    ZenEditPolylineProducer* editPolyline() const { return m_editPolyline.get(); }

    unsigned long direct = 1;
    unsigned short buttons = ZenButton1;

private:
    unsigned long input(const ZenEvent& event) override;
    unsigned long press(const ZenEvent& event);
    void follow(const ZenEvent& event);
    void showGhost();
    void drawGhost();
    void stop();

    std::unique_ptr<ZenEditPolylineProducer> m_editPolyline;
    ZenWatch<ZenActor> m_actor;
    ZenGhost m_ghost;
    bool m_dragging = false;
    ZenPosition m_handle = ZenNowhere; // the sides of the actor that are dragged
    Zen2dPoint m_start;                // of the pointer, in the window
    Zen2dRect m_box, m_new;            // the actor's box at the press, and the new one, in its own coordinates

    struct Grip; // the handle in 3D
    void grasp(const ZenEvent& event, Zen3dDragger* dragger);
    void followInSpace(const ZenEvent& event);
    void reshapeInSpace(ZenActor* actor, const Grip& grip);
    void placeGhost();

    std::unique_ptr<Grip> m_grip; // null between gestures
};

// Turns a selected 3D actor about its own axes, by the handles that trackBallSelection(1) gives the actor. The actor
// turns by twice the angle that the pointer covers on the trackball.
class ZenRotateProducer : public ZenProducer {
public:
    explicit ZenRotateProducer(ZenScene* scene, ZenProducer* previous = nullptr);
    ~ZenRotateProducer() override;

    void expose3d(const Zen2dRegion* region) override;
    void abort() override;
    void init() override;
    const char* className() const override;

    // Turns the actor. The rotation is about the handle's axis as the camera sees it. The base is the actor's matrix at
    // the press.
    virtual void activate3d(ZenActor* actor, const Zen3dPoint& centre, const Zen3dMatrix& rotation,
                            const Zen3dMatrix& base);

    unsigned long direct = 1; // 0: also shows the ball and the way of the drag
    unsigned short buttons = ZenButton1;

private:
    unsigned long input(const ZenEvent& event) override;
    unsigned long press(const ZenEvent& event);
    void turn();
    void stop();

    ZenWatch<ZenActor> m_actor;
    Zen3dDragger* m_dragger = nullptr; // null between gestures
    ZenPosition m_handle = ZenNowhere; // the axis
    Zen3dVector m_axis;                // as the camera sees it
    Zen3dVector m_ballAxis;            // the same for the trackball, which is always held at its front
    bool m_isBehind = false;           // the handle, seen from the middle of the actor
    Zen3dMatrix m_base;
    Zen3dPoint m_centre;
};

// The usual mode of a drawing. Each press goes to the producer that suits what is under the pointer: a handle to
// reshape(), an actor to move(), and the background to selectRectangle(). The other buttons insert points into selected
// polylines. While attachment() is on, it comes before the others.
//
// In a scene the other buttons turn the view, unless Shift is held. Selected actors with trackBallSelection(1) have
// handles that turn them.
//
// These producers cannot be replaced. To add one of your own, derive from this class and hand on to yours each abort(),
// and during its gestures input2d() and expose2d(). In a scene these are input3d() and expose3d(), and each
// setTheater() must be handed on as well.
class ZenSelectProducer : public ZenProducer {
public:
    explicit ZenSelectProducer(ZenStage* stage, ZenProducer* previous = nullptr, unsigned short buttons = ZenButton1,
                               unsigned short otherButtons = ZenButton2 | ZenButton3);
    explicit ZenSelectProducer(ZenScene* scene, ZenProducer* previous = nullptr, unsigned short buttons = ZenButton1,
                               unsigned short otherButtons = ZenButton2 | ZenButton3);
    ~ZenSelectProducer() override;

    void expose2d(const Zen2dRegion* region) override;
    void expose3d(const Zen2dRegion* region) override;
    void abort() override;
    void init() override;
    const char* className() const override;
    void setStage(ZenStage* stage) override;
    void setTheater(ZenTheater* theater) override;
    void setScene(ZenScene* scene) override;

    ZenMoveProducer* move() const { return m_move.get(); }
    ZenReshapeProducer* reshape() const { return m_reshape.get(); }
    ZenSelectRectangleProducer* selectRectangle() const { return m_selectRectangle.get(); }
    ZenAttachmentProducer* attachment() const { return m_attachment.get(); } // in a stage
    ZenTrackBallProducer* trackBall() const { return m_trackBall.get(); }    // in a scene, like the next one
    ZenRotateProducer* rotate() const { return m_rotate.get(); }

private:
    void share(unsigned short buttons, unsigned short otherButtons);
    unsigned long input(const ZenEvent& event) override;
    ZenProducer* producerFor(const ZenEvent& press) const;
    ZenProducer* producerInSpaceFor(const ZenEvent& press) const;
    std::vector<ZenProducer*> parts() const;

    std::unique_ptr<ZenMoveProducer> m_move;
    std::unique_ptr<ZenReshapeProducer> m_reshape;
    std::unique_ptr<ZenSelectRectangleProducer> m_selectRectangle;
    std::unique_ptr<ZenAttachmentProducer> m_attachment;
    std::unique_ptr<ZenTrackBallProducer> m_trackBall;
    std::unique_ptr<ZenRotateProducer> m_rotate;
    ZenProducer* m_current = nullptr; // the producer of the gesture that is under way
    unsigned short m_buttons = 0, m_otherButtons = 0;
    unsigned short m_pressed = 0; // the button of that gesture
};
