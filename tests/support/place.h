#pragma once

#include <optional>

namespace test {

struct Place {
    int x, y, width, height; // on the screen, without the border
    unsigned long colormap;
};

// Nothing when the server has no such window, or does not have it yet.
std::optional<Place> placeOf(unsigned long window);

} // namespace test
