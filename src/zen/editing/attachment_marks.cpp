/*
 * Turns the way an actor follows its window into marks: straight lines for fixed distances, zigzag
 * springs for elastic ones, arrow heads and numbers. ZenAddAttachmentMarks() measures the gap at
 * each side in the actors' coordinates, builds lines and springs there and transforms them as it
 * appends them. Arrow heads and numbers are made in window pixels instead and keep their size at
 * any scale. ZenArrowHeadUnder() computes the heads again from the actor's current state, so both
 * functions must agree on where a head stands.
 */
#include "editing/attachment_marks.h"
#include "editing/gesture.h"

#include <zen/font.h>
#include <zen/makeup.h>

#include <cstdlib>
#include <utility>

namespace {

constexpr int kArrow = 6; // length and half width of an arrow head, in pixels
constexpr int kCoil = 6;  // length of one coil of a spring, in the actors' coordinates
// Limits the points of one spring: 30000 units already give (30000 - 12) / 6 = 4998 coils.
constexpr long kLongestSpring = 30000;

// The way from an edge of the window to the same side of an actor, level with the middle of the actor.
struct Gap {
    Zen2dPoint at(long distance) const // from the edge
    {
        return ZenPlace(edge.x + inwards.x * distance, edge.y + inwards.y * distance);
    }

    Zen2dPoint edge, actor;
    Zen2dPoint inwards; // one unit, away from the edge
    long length;
};

// The whole result is in the actors' coordinates. With a window that begins at x = 0 and an actor
// at x = 40, the left gap is 40 long; it is negative if the actor sticks out over that edge.
Gap gapAt(ZenPosition side, const ZenStage* stage, const ZenActor* actor)
{
    const Zen2dRect box = actor->bbox2d(nullptr);
    // The visible box is in window coordinates and must be brought back before it can be compared
    // with the actor's box.
    const Zen2dRect window = ZenTransformedBack(stage->bboxVisible(), stage->transformer());
    const Zen2dPoint middle = ZenCentreOf(box);
    switch (side) {
    case ZenLeft:
        return {{window.x, middle.y}, {box.x, middle.y}, {1, 0}, 0l + box.x - window.x};
    case ZenRight:
        return {{window.right(), middle.y}, {box.right(), middle.y}, {-1, 0}, 0l + window.right() - box.right()};
    case ZenTop:
        return {{middle.x, window.y}, {middle.x, box.y}, {0, 1}, 0l + box.y - window.y};
    default:
        return {{middle.x, window.bottom()}, {middle.x, box.bottom()}, {0, -1}, 0l + window.bottom() - box.bottom()};
    }
}

// Negative if the application has stored a negative distance.
long distanceOf(const ZenActor* actor, ZenPosition side)
{
    return static_cast<long>(actor->getAttachmentDistance(side));
}

// The middle of the arrow head's base is at `base`, a point of the window.
std::vector<Zen2dPoint> arrowHead(const Zen2dPoint& base, const Zen2dPoint& direction)
{
    // One of x and y is 0, so exchanging them gives the offsets across the direction. A base at
    // (100, 50) pointing right gives (100, 44), (100, 56) and the tip (106, 50).
    const int x = kArrow * direction.x, y = kArrow * direction.y;
    return {{base.x - std::abs(y), base.y - std::abs(x)},
            {base.x + std::abs(y), base.y + std::abs(x)},
            {base.x + x, base.y + y}};
}

// A spring that is too short for coils, or too long for its coils to be seen, is a straight line.
std::vector<Zen2dPoint> springBetween(Zen2dPoint from, Zen2dPoint to)
{
    // The points must share an x or a y. After the swap the spring runs right or down, so its
    // length is not negative and both orders of the ends give the same points.
    if (from.x > to.x || from.y > to.y)
        std::swap(from, to);
    const bool isLevel = from.y == to.y;
    const long length = isLevel ? 0l + to.x - from.x : 0l + to.y - from.y;
    if (length <= 4 * kCoil || length > kLongestSpring)
        return {from, to};

    std::vector<Zen2dPoint> points{from};
    const auto add = [&](long along, long across) {
        points.push_back(isLevel ? ZenPlace(from.x + along, from.y - across)
                                 : ZenPlace(from.x + across, from.y + along));
    };
    add(kCoil, 0);
    long along = kCoil + kCoil / 2, across = kCoil / 2;
    // Each turn adds one point 3 units off the axis, on alternating sides. A length of 30 gives
    // (30 - 12) / 6 = 3 turns at 9, 15 and 21, then the axis again at 24. The remainder of the
    // division goes into the last straight piece.
    for (long turns = (length - 2 * kCoil) / kCoil; turns > 0; --turns, along += kCoil, across = -across)
        add(along, across);
    add(along - kCoil / 2, 0);
    points.push_back(to);
    return points;
}

// Returns where the baseline starts. The ascent is added where the text hangs below the base of
// the arrow, so that the top of the letters, not their baseline, keeps the distance.
Zen2dPoint placeOf(ZenPosition side, const Zen2dPoint& arrow, const ZenRasterFont* font, int width)
{
    const int ascent = -font->extents().y;
    switch (side) {
    case ZenLeft:
        return {arrow.x - width / 2, arrow.y + kArrow + ascent};
    case ZenRight:
        return {arrow.x - kArrow - width / 2, arrow.y - kArrow};
    case ZenTop:
        return {arrow.x - width - 8, arrow.y + kArrow + ascent};
    default:
        return {arrow.x + kArrow, arrow.y - kArrow};
    }
}

} // namespace

void ZenMark::draw(const ZenCanvas* canvas) const
{
    if (kind == Text)
        canvas->string(makeUp, points[0], text.c_str(), 0, ZenLeft, 0, nullptr);
    else
        canvas->polyLine(makeUp, static_cast<unsigned int>(points.size()), points.data(), kind == Area, nullptr);
}

Zen2dRect ZenMark::box() const
{
    if (kind == Text) {
        // The font measures the text as if it started at (0, 0), so the box is moved to the real
        // start.
        const Zen2dRect letters = makeUp->font()->bbox(text.c_str(), 0, 0);
        return Zen2dRect(points[0].x + letters.x, points[0].y + letters.y, letters.w, letters.h).grown(1);
    }
    Zen2dRect box(points[0].x, points[0].y, 0, 0);
    for (const Zen2dPoint& point : points)
        box.extendBy(point);
    return box.grown(makeUp->lineWidth() + 1);
}

void ZenAddFrameMarks(ZenMarks& marks, const ZenStage* stage, const ZenMakeUp* makeUp)
{
    constexpr int width = 4;
    const Zen2dRect all = stage->bboxVisible();
    // In a smaller window, opposite strips would overlap or the side strips would get a negative
    // height.
    if (all.w < 2 * width || all.h < 2 * width)
        return;
    const Zen2dRect sides[] = {{all.x, all.y, all.w, width},
                               {all.x, all.bottom() - width, all.w, width},
                               {all.x, all.y + width, width, all.h - 2 * width},
                               {all.right() - width, all.y + width, width, all.h - 2 * width}};
    for (const Zen2dRect& side : sides)
        marks.push_back({ZenMark::Area,
                         makeUp,
                         {side, {side.right(), side.y}, {side.right(), side.bottom()}, {side.x, side.bottom()}},
                         {}});
}

void ZenAddAttachmentMarks(ZenMarks& marks, const ZenStage* stage, const ZenActor* actor, const ZenMarkMakeUps& makeUps)
{
    const Zen2dMatrix* const transformer = stage->transformer();
    const auto add = [&](const ZenMakeUp* makeUp, std::vector<Zen2dPoint> points) {
        for (Zen2dPoint& point : points)
            point = ZenTransformed(point, transformer);
        marks.push_back({ZenMark::Line, makeUp, std::move(points), {}});
    };
    // Expects a base that is already in window coordinates, unlike the lambda above.
    const auto addArrow = [&](const Zen2dPoint& base, const Zen2dPoint& direction) {
        marks.push_back({ZenMark::Area, makeUps.line, arrowHead(base, direction), {}});
    };

    for (const ZenPosition side : {ZenTop, ZenBottom, ZenLeft, ZenRight}) {
        const ZenActorAttachment kind = actor->getAttachment(side);
        const Gap gap = gapAt(side, stage, actor);
        if (kind == ZenNotAttached || gap.length <= 0)
            continue;
        const Zen2dPoint edge = ZenTransformed(gap.edge, transformer);
        if (kind != ZenFixedAndElastic) {
            add(makeUps.line, kind == ZenFixed ? std::vector{gap.edge, gap.actor} : springBetween(gap.edge, gap.actor));
            addArrow(edge, gap.inwards);
            continue;
        }
        const long distance = distanceOf(actor, side);
        const Zen2dPoint end = gap.at(distance);
        // The fixed distance reaches past the actor, so no elastic part is left. The arrow head
        // below still stands at the full distance.
        if (distance > gap.length) {
            add(makeUps.line, {gap.edge, gap.actor});
        } else {
            add(makeUps.line, {gap.edge, end});
            add(makeUps.line, springBetween(end, gap.actor));
        }
        // The end of a negative distance lies outside the window. The head is turned round with
        // its base 6 pixels inside, so that its tip touches the edge, and it gets no number.
        if (distance < 0) {
            addArrow({edge.x + kArrow * gap.inwards.x, edge.y + kArrow * gap.inwards.y},
                     {-gap.inwards.x, -gap.inwards.y});
            continue;
        }
        const Zen2dPoint base = ZenTransformed(end, transformer);
        addArrow(base, gap.inwards);
        const std::string number = std::to_string(distance);
        const ZenRasterFont* const font = makeUps.marker->font();
        const int width = static_cast<int>(font->bbox(number.c_str(), 0, 0).w);
        marks.push_back({ZenMark::Text, makeUps.marker, {placeOf(side, base, font, width)}, number});
    }

    const Zen2dRect box = actor->bbox2d(nullptr);
    const Zen2dPoint middle = ZenCentreOf(box);
    if (box.w && actor->getAttachment(ZenHorizontal) == ZenElastic)
        add(makeUps.spring, springBetween({box.x, middle.y}, {box.right(), middle.y}));
    if (box.h && actor->getAttachment(ZenVertical) == ZenElastic)
        add(makeUps.spring, springBetween({middle.x, box.y}, {middle.x, box.bottom()}));
}

ZenPosition ZenArrowHeadUnder(const Zen2dPoint& point, const ZenStage* stage, const ZenActor* actor)
{
    for (const ZenPosition side : {ZenRight, ZenLeft, ZenTop, ZenBottom}) {
        const long distance = distanceOf(actor, side);
        if (actor->getAttachment(side) != ZenFixedAndElastic || distance < 0)
            continue;
        const Gap gap = gapAt(side, stage, actor);
        const std::vector<Zen2dPoint> head =
            arrowHead(ZenTransformed(gap.at(distance), stage->transformer()), gap.inwards);
        // Tests the box around the head, not the triangle: a base at (100, 50) pointing right
        // covers x from 100 to 106 and y from 44 to 56.
        if (ZenSpanned(head[0], head[1]).extendBy(head[2]).contains(point))
            return side;
    }
    return ZenNowhere;
}
