/*
 * Snaps points to a grid and draws the grid as dots. Both work in the coordinates of the stage:
 * snapToGrid() converts a point of the window there and back, and draw() converts each dot to the
 * window. The steps set the lines for snapping, while the intervals say how many steps lie between
 * two dots.
 */
#include "foundation/place.h"

#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/grid.h>
#include <zen/makeup.h>
#include <zen/scratch.h>
#include <zen/stage.h>

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace {

// The nearest grid line. Of two lines at the same distance, the line with the larger coordinate.
int snapped(int coordinate, int origin, unsigned long step)
{
    const auto distance = static_cast<long long>(step);
    // A step of 0 has no lines, and would divide by zero below.
    if (distance <= 0)
        return coordinate;
    const long long offset = static_cast<long long>(coordinate) - origin + distance / 2;
    const long long line = offset / distance - (offset % distance < 0);
    return static_cast<int>(origin + line * distance);
}

long long distance(long long from, long long to)
{
    return std::abs(to - from);
}

// The coordinates of the dots along one axis, in a length that begins at `start`.
struct Dots {
    // The step must not be 0. With origin 0, step 10, start 25 and length 20, `first` is 20 and
    // `count` is 45 / 10 - 25 / 10 + 1 = 3, for the dots 20, 30 and 40. Division rounds towards
    // the origin, so an outer dot may lie outside the length.
    Dots(int origin, int step, long long start, unsigned int length) :
        first(origin + (start - origin) / step * step), step(step),
        count((start + length - origin) / step - (start - origin) / step + 1)
    {
    }

    int operator[](long long index) const { return static_cast<int>(first + index * step); }

    long long first, step, count;
};

} // namespace

ZenStageGrid::ZenStageGrid(ZenMakeUp* makeUp, const Zen2dPoint& origin, unsigned long horizontalStep,
                           unsigned long verticalStep, unsigned long shown, unsigned long snapping,
                           unsigned long horizontalInterval, unsigned long verticalInterval) :
    origin(origin),
    horizontalStep(horizontalStep), verticalStep(verticalStep), horizontalInterval(horizontalInterval),
    verticalInterval(verticalInterval), shown(shown), snapping(snapping), m_makeUp(makeUp)
{
}

ZenStageGrid::~ZenStageGrid() = default;

void ZenStageGrid::setForeground(ZenColor* color)
{
    m_makeUp = m_makeUp->director()->makeUpForeground(m_makeUp, color);
}

Zen2dPoint ZenStageGrid::snap(const Zen2dPoint& point)
{
    if (!snapping)
        return point;
    return {snapped(point.x, origin.x, horizontalStep), snapped(point.y, origin.y, verticalStep)};
}

void ZenStageGrid::draw(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion& region)
{
    constexpr unsigned long longest = std::numeric_limits<int>::max();
    // The product is limited before the cast, as it may exceed an int. If it is 0, nothing is
    // drawn, since Dots divides by it.
    const auto across = static_cast<int>(std::min(horizontalStep * horizontalInterval, longest));
    const auto down = static_cast<int>(std::min(verticalStep * verticalInterval, longest));
    if (!shown || !across || !down || (matrix && matrix->isBad()))
        return;
    // One cell of the grid as the window shows it. Cells of 10 at a quarter of their size measure
    // at most 3 pixels, so no dots appear.
    const Zen2dPoint from = ZenTransformed(Zen2dPoint(), matrix), to = ZenTransformed(Zen2dPoint(across, down), matrix);
    constexpr long long tooClose = 3; // pixels
    if (distance(from.x, to.x) <= tooClose || distance(from.y, to.y) <= tooClose)
        return;

    // Dots are rounded to pixels, so a dot just outside the region may be seen inside.
    const Zen2dRect area = matrix ? ZenAreaShownIn(region.box.grown(1), matrix) : region.box;
    const Dots columns(origin.x, across, area.x, area.w), rows(origin.y, down, area.y, area.h);
    const long long count = columns.count * rows.count;
    // Allows about one dot per pixel, with a margin: at most 104 * 54 = 5616 for a region of 100
    // by 50. This also bounds the memory for the points.
    if (count > (region.box.w + 4LL) * (region.box.h + 4LL)) // dots of a sheared grid can be too close
        return;
    Zen2dPoint* const points = ZenAllocPoints(static_cast<unsigned int>(count));
    Zen2dPoint* next = points;
    for (long long i = 0; i < columns.count; ++i)
        for (long long j = 0; j < rows.count; ++j)
            *next++ = ZenTransformed(Zen2dPoint(columns[i], rows[j]), matrix);
    canvas->points(m_makeUp, static_cast<unsigned int>(count), points, nullptr);
}

void ZenStage::setGrid(ZenStageGrid* grid)
{
    // Keeps reset() from getting the pointer that m_grid already holds.
    if (grid == m_grid.get())
        return;
    m_grid.reset(grid);
    m_bufferIsBehind = true;
}

Zen2dPoint ZenStage::snapToGrid(const Zen2dPoint& point) const
{
    if (!m_grid)
        return point;
    // At double size with a step of 10 and origin 0, the window's 34 is 17 in the stage, snaps to
    // 20 and returns as 40.
    return ZenTransformed(m_grid->snap(ZenTransformedBack(point, transformer())), transformer());
}
