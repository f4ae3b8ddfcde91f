/*
 * Sorts colours into small cells of the colour space, so that a search looks at 27 cells instead
 * of the whole table. The cell is computed from the channels both when a colour is added and when
 * it is removed, so the channels must not change in between.
 */
#include "display/colors/color_index.h"

#include <zen/color.h>

#include <cmath>

namespace {

// Channels from 0 to 1 give steps from 0 to about 10000; 0.00025 lies in step 2.
int stepOf(float channel)
{
    return static_cast<int>(channel / ZenColorIndex::kTolerance);
}

bool isNear(float one, float other)
{
    return std::fabs(one - other) < ZenColorIndex::kTolerance;
}

} // namespace

std::uint64_t ZenColorIndex::cellOf(int red, int green, int blue)
{
    // Adding 1 keeps the neighbour below step 0 from becoming negative and spilling into the other
    // fields. The largest step plus 1 stays far below the 2^20 values of a field.
    constexpr int bits = 20;
    return (static_cast<std::uint64_t>(red + 1) << 2 * bits) | (static_cast<std::uint64_t>(green + 1) << bits) |
           static_cast<std::uint64_t>(blue + 1);
}

void ZenColorIndex::add(ZenColor* color)
{
    m_cells.emplace(cellOf(stepOf(color->red()), stepOf(color->green()), stepOf(color->blue())), color);
}

void ZenColorIndex::remove(ZenColor* color)
{
    const auto [first, last] =
        m_cells.equal_range(cellOf(stepOf(color->red()), stepOf(color->green()), stepOf(color->blue())));
    for (auto entry = first; entry != last;)
        entry = entry->second == color ? m_cells.erase(entry) : std::next(entry);
}

std::vector<ZenColor*> ZenColorIndex::near(const ZenRGB& rgb) const
{
    std::vector<ZenColor*> found;
    const int red = stepOf(rgb.red), green = stepOf(rgb.green), blue = stepOf(rgb.blue);
    // A difference below the tolerance crosses at most one cell border: 0.00019 and 0.00021 lie in
    // steps 1 and 2.
    for (int r = red - 1; r <= red + 1; ++r) {
        for (int g = green - 1; g <= green + 1; ++g) {
            for (int b = blue - 1; b <= blue + 1; ++b) {
                const auto [first, last] = m_cells.equal_range(cellOf(r, g, b));
                for (auto entry = first; entry != last; ++entry) {
                    const ZenColor* color = entry->second;
                    // Adjacent cells also hold colours almost two tolerances away, so the real
                    // distance decides.
                    if (isNear(color->red(), rgb.red) && isNear(color->green(), rgb.green) &&
                        isNear(color->blue(), rgb.blue))
                        found.push_back(entry->second);
                }
            }
        }
    }
    return found;
}
