#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

class ZenColor;
class ZenRGB;

// Finds the colours whose channels are nearly those asked for, without a look at all the others.
class ZenColorIndex {
public:
    static constexpr float kTolerance = 0.0001f;

    void add(ZenColor* color);
    void remove(ZenColor* color);
    std::vector<ZenColor*> near(const ZenRGB& rgb) const; // each channel within the tolerance
    const std::unordered_multimap<std::uint64_t, ZenColor*>& all() const { return m_cells; }

private:
    // The channels in steps of the tolerance: what is near lies in the same cell or in one beside it.
    static std::uint64_t cellOf(int red, int green, int blue);

    std::unordered_multimap<std::uint64_t, ZenColor*> m_cells;
};
