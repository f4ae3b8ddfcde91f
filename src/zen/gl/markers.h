#pragma once

#include <zen/attributes.h>
#include <zen/color.h>
#include <zen/geometry3d.h>

#include <vector>

class ZenMakeUp;

// The bitmaps that mark points in 3D scenes: five shapes, each in eight sizes.
constexpr int kMarkerCount = 40;

// Makes a display list for each marker, beginning with the number `firstList`.
void _ZenCreateOGLMarkerFonts(unsigned int firstList);

// Markers that are drawn together. They have the same pixels as the bitmaps, but are drawn much faster.
class ZenMarkerBatch {
public:
    // The points are mapped by the present matrices of OpenGL.
    void add(const ZenMakeUp& makeUp, unsigned int count, const Zen3dPoint* points, const unsigned int* index);
    bool isEmpty() const { return m_markers.empty(); }
    void draw(); // draws over everything else, and empties the batch

private:
    struct Marker {
        int x, y; // the lower left pixel
        ZenMarkerType type;
        unsigned int size;
        ZenRGB color;
    };
    std::vector<Marker> m_markers;
};
