#pragma once

#include <zen/attributes.h>
#include <zen/geometry2d.h>
#include <zen/geometry3d.h>

// Outlines in window coordinates: flattening of Bezier curves, hit tests, arcs and arrow heads.

// Flattened curves through n control points, in an array that the next flattening overwrites. Each cubic piece shares
// its end point with the next; points that are left over make a shorter piece.
Zen2dPoint* ZenCreateOpenBezier(unsigned int n, const Zen2dPoint* control, unsigned int& count);
Zen2dPoint* ZenCreateClosedBezier(unsigned int n, const Zen2dPoint* control, unsigned int& count);

// A point hits a line when it is no farther away than the square root of this, which is 8 at first.
void ZenSetDeltaLine(float tolerance);
float ZenGetDeltaLine();

unsigned long ZenPointInLine(const Zen2dPoint& p, const Zen2dPoint& a, const Zen2dPoint& b);
int ZenPointInPolyline(const Zen2dPoint& p, unsigned int n, Zen2dPoint* points); // the segment hit, or -1

// Whether the edge from a to b crosses the horizontal ray that starts at p and goes to the right.
unsigned long ZenIntersectHorizontal(const Zen2dPoint& p, const Zen2dPoint& a, const Zen2dPoint& b);

// Returns n inside and -1 outside; on an edge, the number of the point where the edge ends. There is no tolerance.
int ZenPointInPolygon(const Zen2dPoint& p, unsigned int n, Zen2dPoint* points);

int ZenPointInBezier(const Zen2dPoint& p, unsigned int n, Zen2dPoint* control); // the flattened segment hit, or -1
int ZenPointInFilledBezier(const Zen2dPoint& p, unsigned int n, Zen2dPoint* control);

// An arc runs on the ellipse inside a rectangle, counter-clockwise from one angle to the other, in degrees from the
// positive x axis. Whatever the mode, a filled arc is hit in its pie slice.
unsigned long ZenPointInArc(const Zen2dPoint& p, const Zen2dRect& ellipse, float from, float to);
unsigned long ZenPointInFilledArc(const Zen2dPoint& p, const Zen2dRect& ellipse, float from, float to, ZenArcMode mode);
void ZenComputeArcBBox(const Zen2dRect& ellipse, float from, float to, Zen2dRect& box);

extern int Zenarrow_deltax; // length of an arrow head, 8 at first
extern int Zenarrow_deltay; // its half-width, 4 at first
void ZenSetArrowDelta(unsigned long length, unsigned long halfWidth);

// The tip and the two base corners of an arrow head on the segment, at a fraction of its length.
void ZenComputeArrow(const Zen2dPoint& from, const Zen2dPoint& to, float fraction, Zen2dPoint* head);

// The matrix that maps one area onto another: actor->apply2d(ZenCompute2dMatrix(actor->bbox2d(nullptr), place)) brings
// an actor to a place of another size. An extent of 0 keeps the scale 1.
Zen2dMatrix ZenCompute2dMatrix(const Zen2dRect& from, const Zen2dRect& to);
Zen3dMatrix ZenCompute3dMatrix(const Zen3dVolume& from, const Zen3dVolume& to, const double ax, const double ay,
                               const double az);
