#pragma once

#include "letters.h"

// The outlines of a letter that a broad pen draws, counter-clockwise. Strokes keep apart where they would meet, as in
// stencils: so no letter has holes, and each outline can be filled by itself.
std::vector<Stroke> outlinesOf(const Letter& letter);

constexpr double kHalfPen = 1.4; // half the width of its strokes
