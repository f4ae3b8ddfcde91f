#pragma once

#include <zen/geometry2d.h>

// Routes from one box of the window to another. The points are in the array of ZenAllocLinkPoints().

Zen2dPoint* ZenStraightRoute(const Zen2dRect& from, const Zen2dRect& to);            // 2 points
Zen2dPoint* ZenBentRoute(const Zen2dRect& from, const Zen2dRect& to, bool vertical); // 3 points
Zen2dPoint* ZenTwiceBentRoute(const Zen2dRect& from, const Zen2dRect& to);           // 4, and 3 for the arrow head

// Whether there is no room for two bends.
bool ZenAreInLine(const Zen2dRect& from, const Zen2dRect& to);
