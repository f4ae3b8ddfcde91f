#include "gl/markers.h"

#include "display/state.h"
#include "gl/unpacking.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>

namespace {

constexpr unsigned int kTypes = 5, kSizes = 8, kSide = 16;
static_assert(kTypes * kSizes == kMarkerCount);

// Rows from the bottom up, the leftmost pixel in the highest bit.
using Figure = std::array<std::uint16_t, kSide>;

constexpr Figure kRings[kSizes] = {
    {0x0000, 0x4000},
    {0x4000, 0xA000, 0x4000},
    {0x7000, 0x8800, 0x8800, 0x8800, 0x7000},
    {0x3800, 0x4400, 0x8200, 0x8200, 0x8200, 0x4400, 0x3800},
    {0x1C00, 0x2200, 0x4100, 0x8080, 0x8080, 0x8080, 0x4100, 0x2200, 0x1C00},
    {0x0E00, 0x3180, 0x4040, 0x4040, 0x8020, 0x8020, 0x8020, 0x4040, 0x4040, 0x3180, 0x0E00},
    {0x0F80, 0x1040, 0x2020, 0x4010, 0x8008, 0x8008, 0x8008, 0x8008, 0x8008, 0x4010, 0x2020, 0x1040, 0x0F80},
    {0x07C0, 0x1830, 0x2008, 0x4004, 0x4004, 0x8002, 0x8002, 0x8002, 0x8002, 0x8002, 0x4004, 0x4004, 0x2008, 0x1830,
     0x07C0},
};

constexpr std::uint16_t filled(std::uint16_t outline)
{
    return outline ? static_cast<std::uint16_t>(std::bit_ceil(outline + 1u) - (1u << std::countr_zero(outline))) : 0;
}

// A star of lines through the middle pixel.
constexpr Figure lines(unsigned int size, bool upright, bool diagonal)
{
    if (size == 0)
        return kRings[0];
    Figure figure{};
    auto set = [&figure](unsigned int column, unsigned int row) {
        figure[row] = static_cast<std::uint16_t>(figure[row] | 0x8000u >> column);
    };
    for (unsigned int i = 0; i <= 2 * size; ++i) {
        if (upright) {
            set(i, size);
            set(size, i);
        }
        if (diagonal) {
            set(i, i);
            set(i, 2 * size - i);
        }
    }
    return figure;
}

constexpr Figure figure(ZenMarkerType type, unsigned int size)
{
    switch (type) {
    case ZenMarkerRing:
        return kRings[size];
    case ZenMarkerDisc: {
        Figure disc = kRings[size];
        for (std::uint16_t& row : disc)
            row = filled(row);
        return disc;
    }
    case ZenMarkerAsterisk:
        return lines(size, true, size > 1);
    case ZenMarkerDiagonalCross:
        return lines(size, false, true);
    case ZenMarkerCross:
        return lines(size, true, false);
    }
    return {};
}

using Bitmap = std::array<GLubyte, 2 * kSide>;

constexpr auto kBitmaps = [] {
    std::array<std::array<Bitmap, kSizes>, kTypes> bitmaps{};
    for (unsigned int type = 0; type < kTypes; ++type)
        for (unsigned int size = 0; size < kSizes; ++size) {
            const Figure rows = figure(ZenMarkerType(type), size);
            for (unsigned int row = 0; row < kSide; ++row) {
                bitmaps[type][size][2 * row] = static_cast<GLubyte>(rows[row] >> 8);
                bitmaps[type][size][2 * row + 1] = static_cast<GLubyte>(rows[row]);
            }
        }
    return bitmaps;
}();

void draw(unsigned int type, unsigned int size)
{
    const float x = size == 0 ? 2 : static_cast<float>(size + 1);
    const float y = size == 0 ? 1 : static_cast<float>(size);
    glBitmap(kSide, kSide, x, y, 0, 0, kBitmaps[type][size].data());
}

} // namespace

void _ZenCreateOGLMarkerFonts(unsigned int firstList)
{
    const ZenUnpacking unpacking;
    for (unsigned int type = 0; type < kTypes; ++type)
        for (unsigned int size = 0; size < kSizes; ++size) {
            glNewList(firstList + type * kSizes + size, GL_COMPILE);
            draw(type, size);
            glEndList();
        }
}

// 0, which draws nothing, for an unknown type and before the first 3D window.
unsigned long ZenDirector::marker(ZenMarkerType type, unsigned int size) const
{
    if (!m_state->markerLists || static_cast<unsigned int>(type) >= kTypes)
        return 0;
    return m_state->markerLists + type * kSizes + std::min(size, kSizes - 1);
}

void ZenDirector::immediateMarker(ZenMarkerType type, unsigned int size) const
{
    if (static_cast<unsigned int>(type) >= kTypes)
        return;
    const ZenUnpacking unpacking;
    draw(type, std::min(size, kSizes - 1));
}
