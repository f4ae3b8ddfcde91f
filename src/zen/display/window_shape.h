#pragma once

#include <zen/geometry2d.h>

#include <vector>

class ZenView;

// Cuts holes into a child window, where its parent is seen and gets the pointer. The parts are in the window's own
// coordinates and replace all earlier holes. A server without the Shape extension leaves the window whole.
void ZenCutOut(const ZenView* view, const std::vector<Zen2dRect>& parts);
