/*
 * Draws markers in two ways from one set of 16 x 16 figures that are computed at compile time.
 * Display lists and immediateMarker() use glBitmap() at the current raster position.
 * ZenMarkerBatch instead maps points to window pixels in add(), while the matrices of their actor
 * are loaded, and later draws all of them as rectangles in one go. Both ways share figure(),
 * columnOf() and rowOf(), so a change there moves or reshapes the markers of both.
 */
#include "gl/markers.h"

#include "display/state.h"
#include "gl/unpacking.h"

#include <zen/makeup.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstdint>

namespace {

constexpr unsigned int kTypes = 5, kSizes = 8, kSide = 16;
static_assert(kTypes * kSizes == kMarkerCount);

// The rows of a bitmap from the bottom up. The highest bit is the leftmost pixel.
using Figure = std::array<std::uint16_t, kSide>;

// Size s takes 2 * s + 1 rows and columns, so the largest, 7, takes 15 of the 16. Size 0 is a
// single pixel in column 1 of row 1.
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
    // Sets all bits from the highest to the lowest one of the outline: 0x8800 gives 0x10000 -
    // 0x0800 = 0xF800. Without the + 1, a row with a single pixel would vanish, as
    // bit_ceil(0x4000) is 0x4000 itself.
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
    // Both diagonals and both upright lines meet at column and row `size`, the middle of 2 * size
    // + 1 pixels.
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
        // At size 1, upright and diagonal lines together would fill the whole 3 x 3 square, so the
        // diagonals are left out.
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
                // The left half of a row comes first, as glBitmap() reads it: 0x7000 becomes 0x70,
                // 0x00.
                bitmaps[type][size][2 * row] = static_cast<GLubyte>(rows[row] >> 8);
                bitmaps[type][size][2 * row + 1] = static_cast<GLubyte>(rows[row]);
            }
        }
    return bitmaps;
}();

// The pixel of the bitmap that lies on the marked point.
constexpr int columnOf(unsigned int size)
{
    return size == 0 ? 2 : static_cast<int>(size + 1);
}
constexpr int rowOf(unsigned int size)
{
    return size == 0 ? 1 : static_cast<int>(size);
}

void draw(unsigned int type, unsigned int size)
{
    // Rows are two bytes long without padding, so the unpacking state must fit; both callers hold
    // a ZenUnpacking meanwhile. The raster position does not move.
    glBitmap(kSide, kSide, static_cast<float>(columnOf(size)), static_cast<float>(rowOf(size)), 0, 0,
             kBitmaps[type][size].data());
}

// Divides a figure into rectangles: each run of pixels in a row, with the rows above that have the same pixels.
struct Part {
    int left, bottom, right, top;
};

std::vector<Part> partsOf(const Figure& figure)
{
    // Rectangles may overlap. The disc of size 2 has the rows 0x7000, three times 0xF800, and
    // 0x7000. Its first run reaches through all five rows and gives {1, 0, 4, 5}; the wider run of
    // row 1 gives {0, 1, 5, 4}. All later runs are covered by then.
    std::vector<Part> parts;
    Figure covered{};
    for (unsigned int row = 0; row < kSide; ++row)
        for (unsigned int left = 0, right; left < kSide; left = right + 1) {
            const auto isSet = [&](unsigned int column) { return column < kSide && figure[row] & 0x8000u >> column; };
            for (right = left; isSet(right); ++right)
                ;
            // The bits of columns `left` to `right` - 1: for 1 and 4, 0x7FFF & ~0x0FFF = 0x7000.
            // At a pixel that is not set, left equals right and the mask is 0, which counts as
            // covered and is skipped.
            const auto line = static_cast<std::uint16_t>((0xFFFFu >> left) & ~(0xFFFFu >> right));
            if ((covered[row] & line) == line)
                continue;
            unsigned int top = row;
            for (; top < kSide && (figure[top] & line) == line; ++top)
                covered[top] = static_cast<std::uint16_t>(covered[top] | line);
            parts.push_back(
                {static_cast<int>(left), static_cast<int>(row), static_cast<int>(right), static_cast<int>(top)});
        }
    return parts;
}

Zen3dMatrix current(GLenum which)
{
    float columns[16];
    glGetFloatv(which, columns);
    Zen3dMatrix matrix;
    // OpenGL stores matrices by columns, so element 4 is row 0 of column 1.
    for (int i = 0; i < 16; ++i)
        matrix.m[i % 4][i / 4] = columns[i];
    return matrix;
}

} // namespace

void ZenMarkerBatch::add(const ZenMakeUp& makeUp, unsigned int count, const Zen3dPoint* points,
                         const unsigned int* index)
{
    const Zen3dMatrix toEye = current(GL_MODELVIEW_MATRIX), toCube = current(GL_PROJECTION_MATRIX);
    float port[4];
    glGetFloatv(GL_VIEWPORT, port);
    const unsigned int size = std::min<unsigned int>(makeUp.markerScale(), kSizes - 1);
    for (unsigned int i = 0; i < count; ++i) {
        // Without an index, the points are taken in their order.
        Zen4dPoint place = points[index ? index[i] : i].to4dPoint();
        toEye.apply(place);
        toCube.apply(place);
        const auto isInside = [&](float value) { return std::fabs(value) <= place.w; };
        // Leaves out markers whose point is outside the view, as OpenGL does with bitmaps whose
        // raster position is clipped. The test of w also keeps out a point with all coordinates 0,
        // which would pass the others and then be divided by 0.
        if (!isInside(place.x) || !isInside(place.y) || !isInside(place.z) || place.w <= 0)
            continue;
        const auto pixel = [&](float value, float origin, float length) {
            // Maps -1 to 1 onto the viewport: with origin 0 and length 200, 0.5 becomes pixel 150.
            // For a marker of size 3, the lower left pixel is then in column 150 - 4 = 146.
            return static_cast<int>(std::floor(origin + (value / place.w + 1) * length / 2 + 0.0001f)); // as Mesa does
        };
        m_markers.push_back({pixel(place.x, port[0], port[2]) - columnOf(size),
                             pixel(place.y, port[1], port[3]) - rowOf(size), makeUp.markerType(), size,
                             makeUp.foreground()->diffuse()});
    }
}

void ZenMarkerBatch::draw()
{
    // Divided once, at the first call, and kept for all batches.
    static const auto parts = [] {
        std::array<std::array<std::vector<Part>, kSizes>, kTypes> all;
        for (unsigned int type = 0; type < kTypes; ++type)
            for (unsigned int size = 0; size < kSizes; ++size)
                all[type][size] = partsOf(figure(ZenMarkerType(type), size));
        return all;
    }();
    float port[4];
    glGetFloatv(GL_VIEWPORT, port);
    glMatrixMode(GL_PROJECTION);
    glPushMatrix();
    glLoadIdentity();
    // One unit is one pixel of the window, so whole numbers are the edges between pixels, and a
    // part from 1 to 4 covers the pixels 1, 2 and 3. Lighting, texturing and the depth test stay
    // as the caller has set them.
    glOrtho(port[0], port[0] + port[2], port[1], port[1] + port[3], -1, 1);
    glMatrixMode(GL_MODELVIEW);
    glPushMatrix();
    glLoadIdentity();
    glBegin(GL_QUADS);
    for (const Marker& marker : m_markers) {
        glColor3fv(&marker.color.red);
        for (const Part& part : parts[marker.type][marker.size]) {
            glVertex2i(marker.x + part.left, marker.y + part.bottom);
            glVertex2i(marker.x + part.right, marker.y + part.bottom);
            glVertex2i(marker.x + part.right, marker.y + part.top);
            glVertex2i(marker.x + part.left, marker.y + part.top);
        }
    }
    glEnd();
    glPopMatrix();
    glMatrixMode(GL_PROJECTION);
    glPopMatrix();
    // Leaves the modelview matrix selected, whichever was selected before. The current colour
    // stays that of the last marker.
    glMatrixMode(GL_MODELVIEW);
    m_markers.clear();
}

void _ZenCreateOGLMarkerFonts(unsigned int firstList)
{
    const ZenUnpacking unpacking;
    for (unsigned int type = 0; type < kTypes; ++type)
        for (unsigned int size = 0; size < kSizes; ++size) {
            // Type 2 in size 3 gets list firstList + 2 * 8 + 3 = firstList + 19. marker() must
            // count in the same way.
            glNewList(firstList + type * kSizes + size, GL_COMPILE);
            draw(type, size);
            glEndList();
        }
}

// For an unknown type, and before the first 3D window, the result is 0: a list that draws nothing.
unsigned long ZenDirector::marker(ZenMarkerType type, unsigned int size) const
{
    // The cast turns a negative type into a huge number, so one comparison rejects both ends.
    if (!m_state->markerLists || static_cast<unsigned int>(type) >= kTypes)
        return 0;
    return m_state->markerLists + type * kSizes + std::min(size, kSizes - 1);
}

void ZenDirector::immediateMarker(ZenMarkerType type, unsigned int size) const
{
    if (static_cast<unsigned int>(type) >= kTypes)
        return;
    // Needs no display lists, so this does not depend on m_state->markerLists as marker() does.
    const ZenUnpacking unpacking;
    draw(type, std::min(size, kSizes - 1));
}
