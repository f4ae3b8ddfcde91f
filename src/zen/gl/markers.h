#pragma once

#include <zen/attributes.h>
#include <zen/color.h>
#include <zen/geometry3d.h>

#include <vector>

class ZenMakeUp;

// The bitmaps that mark points in 3D scenes: five shapes, each in eight sizes.
constexpr int kMarkerCount = 40;

// Makes them the display lists from this one on.
void _ZenCreateOGLMarkerFonts(unsigned int firstList);

// Markers that are drawn together: pixel for pixel the same, and much faster than one bitmap after the other.
class ZenMarkerBatch {
public:
    // The matrices that OpenGL has now say where the points are.
    void add(const ZenMakeUp& makeUp, unsigned int count, const Zen3dPoint* points, const unsigned int* index);
    bool isEmpty() const { return m_markers.empty(); }
    void draw(); // over everything, and forgets them

private:
    struct Marker {
        int x, y; // the lower left pixel
        ZenMarkerType type;
        unsigned int size;
        ZenRGB color;
    };
    std::vector<Marker> m_markers;
};
