#pragma once

#include <zen/geometry2d.h>

#include <vector>

class ZenView;

// Cuts parts out of a child window, where its parent is seen instead and gets the pointer. They take the place of those
// cut out before, and are in the window's own coordinates. A server without the Shape extension leaves it whole.
void ZenCutOut(const ZenView* view, const std::vector<Zen2dRect>& parts);
