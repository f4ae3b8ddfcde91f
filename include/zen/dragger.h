#pragma once

#include <zen/attributes.h>
#include <zen/geometry3d.h>
#include <zen/trackball.h>

class ZenScene;

// What an actor returns for the handle under the pointer. A dragger turns the pointer positions of a drag into
// positions of the dragged point, and each kind has its own constraint. All actors share one dragger of each kind. The
// next search for a handle changes the dragger's values, so copy what you need.

class Zen2dDragger {
public:
    virtual ~Zen2dDragger() = default;

    virtual unsigned long onButtonDown(const Zen2dPoint& pointer, const Zen2dMatrix* matrix);
    virtual unsigned long onButtonDragged(const Zen2dPoint& pointer, Zen2dPoint& result); // 1 while the button is down
    virtual unsigned long onButtonUp();
    virtual const char* className() const;

    const Zen2dMatrix* matrix = nullptr; // with which the handle was found
    ZenPosition position = ZenNowhere;   // the sides that the handle moves, as the window shows them
    unsigned long down = 0;
    long index = -1;
    Zen2dPoint vertex; // in the window
};

// Drags a handle parallel to the screen.
class Zen3dDragger {
public:
    virtual ~Zen3dDragger() = default;

    virtual unsigned long onButtonDown(const Zen2dPoint& pointer, const ZenScene* scene);
    virtual unsigned long onButtonDragged(const Zen2dPoint& pointer, Zen3dPoint& result);
    virtual unsigned long onButtonUp();
    virtual const Zen3dMatrix* draggerRotation() const;
    virtual unsigned long userVertex(Zen3dPoint& result, unsigned int index) const;
    virtual const char* className() const;
    virtual unsigned long isTrackBall() const;
    virtual ZenTrackBall* draggerTrackBall();

    const Zen3dMatrix* toScreen = nullptr; // null is the identity; points on the screen have a depth
    const Zen3dMatrix* fromScreen = nullptr;
    ZenPosition position = ZenNowhere;
    unsigned long down = 0;
    long index = -1;
    Zen3dPoint vertex; // in the world
    float depth = 0;   // of the vertex, on the screen

protected:
    Zen3dPoint underPointer(const Zen2dPoint& pointer) const; // at the handle's depth
};

// Drags a handle along the line to a fixed end. The result of a drag is 0 between the ends, 1 beyond the handle's end
// and 2 beyond the fixed end.
class Zen3dLineDragger : public Zen3dDragger {
public:
    unsigned long onButtonDragged(const Zen2dPoint& pointer, Zen3dPoint& result) override;
    unsigned long userVertex(Zen3dPoint& result, unsigned int index) const override;
    const char* className() const override;

    Zen3dPoint handleEnd, handleEndOnScreen;
    Zen3dPoint fixedEnd, fixedEndOnScreen;
    Zen3dVolume span; // around both ends
};

// Drags a handle to the point of a plane that is under the pointer.
class Zen3dPlaneDragger : public Zen3dDragger {
public:
    Zen3dPlaneDragger();

    // The plane is in the world; results are in the coordinates of the actor whose matrix is given, if any.
    void initPlaneDragger(const Zen3dPlane& plane, const Zen3dPoint& start, ZenPosition position,
                          const Zen3dMatrix* toScreen, const Zen3dMatrix* fromScreen, const Zen3dMatrix* actor,
                          long index);
    unsigned long onButtonDragged(const Zen2dPoint& pointer, Zen3dPoint& result) override;
    const char* className() const override;

    Zen3dPlane plane;
    Zen3dMatrix projection, local;
};

// Turns a trackball.
class Zen3dTrackBallDragger : public Zen3dDragger {
public:
    unsigned long onButtonDown(const Zen2dPoint& pointer, const ZenScene* scene) override;
    unsigned long onButtonDragged(const Zen2dPoint& pointer, Zen3dPoint& result) override;
    unsigned long onButtonUp() override;
    const Zen3dMatrix* draggerRotation() const override;
    const char* className() const override;
    unsigned long isTrackBall() const override;
    ZenTrackBall* draggerTrackBall() override;

private:
    ZenTrackBall m_trackBall;
};
