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

// The nearest line; of two equally near ones that with the larger coordinate.
int snapped(int coordinate, int origin, unsigned long step)
{
    const auto distance = static_cast<long long>(step);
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

// The dots of one axis along a length that begins here.
struct Dots {
    Dots(int origin, int step, long long start, unsigned int length) :
        first(origin + (start - origin) / step * step), step(step),
        count((start + length - origin) / step - (start - origin) / step + 1)
    {
    }

    int operator[](long long index) const { return static_cast<int>(first + index * step); }

    long long first, step, count;
};

// The area of the stage that shows in a part of the window. Dots round to pixels, also to those just inside.
Zen2dRect shownIn(Zen2dRect part, const Zen2dMatrix& matrix)
{
    part = part.grown(1);
    Zen2dRect area;
    bool isFirst = true;
    for (Zen2dPoint corner : {Zen2dPoint(part.x, part.y), Zen2dPoint(part.right(), part.y),
                              Zen2dPoint(part.x, part.bottom()), Zen2dPoint(part.right(), part.bottom())}) {
        matrix.inverse(corner);
        area = isFirst ? Zen2dRect(corner.x, corner.y, 0, 0) : area.extendBy(corner);
        isFirst = false;
    }
    return area;
}

} // namespace

ZenStageGrid::ZenStageGrid(ZenMakeUp* makeUp, const Zen2dPoint& origin, unsigned long horizontalStep,
                           unsigned long verticalStep, unsigned long shown, unsigned long snapping,
                           unsigned long horizontalInterval, unsigned long verticalInterval) :
    origin(origin),
    horizontalStep(horizontalStep), verticalStep(verticalStep), horizontalInterval(horizontalInterval),
    verticalInterval(verticalInterval), shown(shown), snapping(snapping), m_makeUp(makeUp)
{
    m_makeUp->use();
}

ZenStageGrid::~ZenStageGrid()
{
    m_makeUp->release();
}

void ZenStageGrid::setForeground(ZenColor* color)
{
    ZenMakeUp* const before = m_makeUp;
    m_makeUp = before->director()->makeUpForeground(before, color);
    m_makeUp->use();
    before->release();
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
    const auto across = static_cast<int>(std::min(horizontalStep * horizontalInterval, longest));
    const auto down = static_cast<int>(std::min(verticalStep * verticalInterval, longest));
    if (!shown || !across || !down || (matrix && matrix->isBad()))
        return;
    Zen2dPoint from, to(across, down);
    if (matrix) {
        matrix->apply(from);
        matrix->apply(to);
    }
    constexpr long long tooClose = 3; // pixels
    if (distance(from.x, to.x) <= tooClose || distance(from.y, to.y) <= tooClose)
        return;

    const Zen2dRect area = matrix ? shownIn(region.box, *matrix) : region.box;
    const Dots columns(origin.x, across, area.x, area.w), rows(origin.y, down, area.y, area.h);
    const long long count = columns.count * rows.count;
    if (count > (region.box.w + 4LL) * (region.box.h + 4LL)) // a sheared grid can be that dense
        return;
    Zen2dPoint* const points = ZenAllocPoints(static_cast<unsigned int>(count));
    Zen2dPoint* next = points;
    for (long long i = 0; i < columns.count; ++i) {
        for (long long j = 0; j < rows.count; ++j) {
            *next = {columns[i], rows[j]};
            if (matrix)
                matrix->apply(*next);
            ++next;
        }
    }
    canvas->points(m_makeUp, static_cast<unsigned int>(count), points, nullptr);
}

void ZenStage::setGrid(ZenStageGrid* grid)
{
    if (grid == m_grid.get())
        return;
    m_grid.reset(grid);
    m_bufferIsBehind = true;
}

Zen2dPoint ZenStage::snapToGrid(const Zen2dPoint& point) const
{
    if (!m_grid)
        return point;
    Zen2dPoint place = point;
    if (m_transformer)
        m_transformer->inverse(place);
    place = m_grid->snap(place);
    if (m_transformer)
        m_transformer->apply(place);
    return place;
}
