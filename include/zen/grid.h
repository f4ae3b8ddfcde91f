#pragma once

#include <zen/counted.h>
#include <zen/geometry2d.h>

class ZenCanvas;
class ZenColor;
class ZenMakeUp;

// A lattice of points behind the actors of a stage, to which other points snap. Steps are in the stage's coordinates.
// The makeup must not be null.
class ZenStageGrid {
public:
    ZenStageGrid(ZenMakeUp* makeUp, const Zen2dPoint& origin, unsigned long horizontalStep, unsigned long verticalStep,
                 unsigned long shown, unsigned long snapping, unsigned long horizontalInterval,
                 unsigned long verticalInterval); // the intervals say how many steps lie between two dots
    virtual ~ZenStageGrid();
    ZenStageGrid(const ZenStageGrid&) = delete;
    ZenStageGrid& operator=(const ZenStageGrid&) = delete;

    virtual Zen2dPoint snap(const Zen2dPoint& point);
    virtual void draw(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion& region);

    void setForeground(ZenColor* color); // does not redraw

    Zen2dPoint origin;
    unsigned long horizontalStep, verticalStep;
    unsigned long horizontalInterval, verticalInterval;
    unsigned long shown, snapping;

private:
    ZenUse<ZenMakeUp> m_makeUp;
};
