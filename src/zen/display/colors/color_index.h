#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

class ZenColor;
class ZenRGB;

// Finds the colours that nearly equal given channels, without searching through all colours.
class ZenColorIndex {
public:
    static constexpr float kTolerance = 0.0001f;

    void add(ZenColor* color);
    void remove(ZenColor* color);
    std::vector<ZenColor*> near(const ZenRGB& rgb) const; // each channel within the tolerance
    const std::unordered_multimap<std::uint64_t, ZenColor*>& all() const { return m_cells; }

private:
    // Divides the channels into cells as wide as the tolerance: near colours lie in the same cell or in adjacent cells.
    static std::uint64_t cellOf(int red, int green, int blue);

    std::unordered_multimap<std::uint64_t, ZenColor*> m_cells;
};
