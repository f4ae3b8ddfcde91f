#pragma once

#include <zen/geometry2d.h>
#include <zen/geometry3d.h>

// Turns pointer drags into rotations, as if a ball lay behind the window. The ball turns by twice the angle that the
// pointer covers. Quaternions are (x, y, z, w) with the axis in x, y, z. Each press starts again from the identity.
class ZenTrackBall {
public:
    virtual ~ZenTrackBall() = default;

    // Restricts the rotation to the nearest of these axes; with a count of 0 it is free again. The array stays the
    // caller's.
    virtual void initAxis(unsigned int count, const Zen3dVector* axes);
    virtual const char* className() const;

    void trackBallDown(long x, long y, unsigned long width, unsigned long height); // in a window of this size
    void trackBallDragged(long x, long y);
    void trackBallUp();

    // Window points of the arc that the drag made, and of the path around an axis. Valid until the next call.
    Zen2dPoint* arc(unsigned int& count) const;
    Zen2dPoint* arc(unsigned int& count, const Zen3dVector& axis) const;

    unsigned int axisCount = 0;
    const Zen3dVector* axes = nullptr;
    Zen2dPoint ballCentre; // in pixels; set it before a press
    float radius = 0.75f;  // 1 is half the window
    Zen2dRect ballRect;    // around the ball, since the press
    unsigned int axisIndex = 0;
    Zen4dPoint dragRotation, currentRotation, pressRotation;
    Zen3dVector pressArcFrom, pressArcTo;
    Zen3dVector fromPoint, toPoint; // on the ball
    Zen3dMatrix currentMatrix;      // the rotation since the press
    Zen4dPoint lastStepRotation;    // of the last drag before the release
    Zen3dVector previousToPoint;
    Zen3dMatrix lastStepMatrix;
    Zen4dPoint pressPosition, currentPosition;
    Zen3dMatrix releasedMatrix;
    float windowWidth = 0, windowHeight = 0;
    Zen3dPoint ballCentreDevice;
};
