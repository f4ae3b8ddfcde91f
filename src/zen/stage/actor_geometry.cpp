// The place of an actor, its handles and its focus frame. All of them follow from the bounding box.

#include "foundation/place.h"
#include "stage/handles.h"

#include <zen/canvas.h>
#include <zen/makeup.h>

#include <array>

// Shared by all actors, like the 3D draggers.
Zen2dDragger* ZenActor::_default2dDragger = new Zen2dDragger;

namespace {

constexpr unsigned int kHandles = 8;

// The order must match the vertices in draggerVertex2d(), because dragger2d() uses one index for
// both. Index 2, for example, is the right top corner in both lists.
constexpr ZenPosition kHandlePositions[kHandles] = {ZenPosition(ZenLeft | ZenTop),
                                                    ZenPosition(ZenLeft | ZenBottom),
                                                    ZenPosition(ZenRight | ZenTop),
                                                    ZenPosition(ZenRight | ZenBottom),
                                                    ZenLeft,
                                                    ZenRight,
                                                    ZenTop,
                                                    ZenBottom};

} // namespace

Zen2dRect ZenActor::bbox2d(const Zen2dMatrix*) const
{
    return {};
}

void ZenActor::draw2d(ZenCanvas*, const Zen2dMatrix*) const {}
void ZenActor::apply2d(const Zen2dMatrix&) {}

Zen2dRect ZenActor::bbox2dToStage(const Zen2dMatrix* matrix) const
{
    const Zen2dRect box = bbox2d(matrix);
    // The handles of a selected actor reach beyond its bounding box, so the box grows by their
    // reach.
    return isSelected() ? box.grown(kHandleReach) : box;
}

Zen2dRect ZenActor::paintedBox(const Zen2dMatrix* matrix) const
{
    const Zen2dRect box = bbox2dToStage(matrix);
    // Half of a thick line lies outside the box. The division rounds down: width 1 adds nothing,
    // width 5 adds 2 on each side. An empty box stays empty, because growing it would give an
    // actor that paints nothing a place.
    const int beyond = makeUp()->lineWidth() / 2;
    return beyond && (box.w || box.h) ? box.grown(beyond) : box;
}

unsigned long ZenActor::intersects2d(const Zen2dRegion& region, const Zen2dMatrix* matrix) const
{
    return region.intersects(paintedBox(matrix));
}

unsigned long ZenActor::inside2d(const Zen2dRegion& region, const Zen2dMatrix* matrix) const
{
    // Unlike intersects2d(), this leaves out the line width, so an actor counts as inside even if
    // its thick outline sticks out of the region.
    return region.contains(bbox2dToStage(matrix));
}

unsigned long ZenActor::contains2d(const Zen2dPoint& point, const Zen2dMatrix* matrix) const
{
    // The handles are tested too, because a point on a handle may lie outside the bounding box.
    return (isSelected() && dragger2d(point, matrix)) || bbox2d(matrix).contains(point);
}

Zen2dPoint* ZenActor::draggerVertex2d(unsigned int& count, const Zen2dMatrix* matrix) const
{
    // The array is shared by all actors and overwritten by the next call. Callers must not delete
    // it, and must finish with it before they ask for other vertices.
    static std::array<Zen2dPoint, kHandles> vertices;
    const Zen2dRect box = bbox2d(matrix);
    const Zen2dPoint middle = ZenCentreOf(box);
    const int left = box.x, right = box.right(), top = box.y, bottom = box.bottom();
    vertices = {Zen2dPoint(left, top),     Zen2dPoint(left, bottom),    Zen2dPoint(right, top),
                Zen2dPoint(right, bottom), Zen2dPoint(left, middle.y),  Zen2dPoint(right, middle.y),
                Zen2dPoint(middle.x, top), Zen2dPoint(middle.x, bottom)};
    count = kHandles;
    return vertices.data();
}

void ZenActor::draggerDraw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    const ZenDrawMode mode = makeUp()->mode();
    // In these modes the result depends on the pixels underneath, and drawing the same thing twice
    // restores them. Such actors get no handles.
    if (mode == ZenDrawXor || mode == ZenDrawEquivalence)
        return;
    unsigned int count;
    const Zen2dPoint* const vertices = draggerVertex2d(count, matrix);
    for (unsigned int i = 0; i < count; ++i)
        canvas->rectangle(makeUp(), ZenHandleAt(vertices[i]), 1, nullptr);
}

void ZenActor::draggerRegions2d(Zen2dRegion& region, const Zen2dMatrix* matrix) const
{
    unsigned int count;
    const Zen2dPoint* const vertices = draggerVertex2d(count, matrix);
    // Whatever the region held before is dropped, while computeFocusRegion2d() adds to it.
    region.count = 0;
    for (unsigned int i = 0; i < count; ++i)
        region.append(ZenHandleAt(vertices[i])); // extendBy() would also fill the gap between two handles
}

Zen2dDragger* ZenActor::dragger2d(const Zen2dPoint& point, const Zen2dMatrix* matrix) const
{
    if (!isSelected())
        return nullptr;
    unsigned int count;
    const Zen2dPoint* const vertices = draggerVertex2d(count, matrix);
    // The table of positions fits eight handles only. With another number of vertices, an index
    // would name the wrong position or run past the table.
    if (count != kHandles)
        return nullptr;
    // The index is negative if no handle is under the point.
    const long index = ZenHandleUnder(point, vertices, count);
    return index < 0 ? nullptr : ZenHandOut(matrix, kHandlePositions[index], index, vertices[index]);
}

void ZenActor::drawFocus2d(ZenCanvas* canvas, const ZenMakeUp* makeUp, const Zen2dMatrix* matrix) const
{
    const Zen2dRect box = bbox2d(matrix);
    canvas->rectangle(makeUp, box, 0, nullptr);
    // The second frame lies one pixel outside the first, so together they look like one frame two
    // pixels thick.
    canvas->rectangle(makeUp, box.grown(1), 0, nullptr);
}

void ZenActor::computeFocusRegion2d(Zen2dRegion& region, const Zen2dMatrix* matrix) const
{
    const Zen2dRect box = bbox2d(matrix);
    // A low box is added whole. This also keeps box.h - 3 below from wrapping around, as the
    // strips have unsigned sizes: the lowest box that gets strips has height 8, and its sides are
    // 5 high.
    if (box.h < 8)
        return region.extendBy(box);
    const auto strip = [&](long x, long y, unsigned int w, unsigned int h) {
        const Zen2dPoint corner = ZenPlace(x, y);
        region.extendBy({corner.x, corner.y, w, h});
    };
    // The strips are two pixels thick, for the two frames of drawFocus2d(). A box at 10, 20 with
    // width 30 gets a top strip at 9, 19 that is 32 wide and covers the rows 19 and 20.
    strip(box.x - 1l, box.y - 1l, box.w + 2, 2);
    strip(box.x - 1l, box.bottom(), box.w + 2, 2);
    strip(box.x - 1l, box.y + 2l, 2, box.h - 3);
    strip(box.right(), box.y + 2l, 2, box.h - 3);
}
