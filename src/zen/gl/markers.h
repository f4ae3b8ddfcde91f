#pragma once

// The bitmaps that mark points in 3D scenes: five shapes, each in eight sizes.
constexpr int kMarkerCount = 40;

// Makes them the display lists from this one on.
void _ZenCreateOGLMarkerFonts(unsigned int firstList);
