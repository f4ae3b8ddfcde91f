/*
 * Keeps a value within a range and shows it as a thumb in a trough between two arrows.
 * partsAlong() computes all parts as if the bar were horizontal, and ZenLengthwise turns the
 * rectangles before and after for a vertical bar. Drawing, hit tests and partial redraws all rest
 * on these parts, and positionToValue() uses the same travelIn(), so a point and the thumb agree
 * about the value. The highlight belongs to a single part, not to the bar.
 */
#include "foundation/place.h"
#include "gadgets/lengthwise.h"

#include <zen/canvas.h>
#include <zen/makeup.h>
#include <zen/scroll_bar.h>
#include <zen/stage.h>
#include <zen/stream.h>
#include <zen/watch.h>

#include <algorithm>
#include <limits>
#include <utility>

static const zeninitZenScrollBar registration("ZenScrollBar", "ZenReliefRectangle");

namespace {

// Limits a value to the range of int, so that the difference of two values cannot overflow.
long asValue(long value)
{
    return std::clamp<long>(value, std::numeric_limits<int>::min(), std::numeric_limits<int>::max());
}

struct Travel {
    long thumb, way, values; // the thumb's length, how far it can begin, and the values up to there
};

// A thumb is as long as its share of the range, but in a very long range it could not be seen.
Travel travelIn(long trough, const ZenScrollBar& bar)
{
    constexpr long kShortest = 8;
    // keepInRange() leaves a range of at least 1, so the division below has a divisor.
    const long range = bar.max() - bar.min();
    const float share = static_cast<float>(bar.sliderSize()) / static_cast<float>(range);
    const long thumb = ZenTruncate(static_cast<float>(trough) * share);
    // In a trough of 100 with a range of 200, a slider size of 50 gives a thumb of 25, and the
    // whole trough stands for all 200 values. A slider size of 2 would give a thumb too short to
    // see, so it becomes 8, and the remaining 92 stand for the 198 values at which it can begin. A
    // trough of 8 or less has no room for this minimum.
    if (thumb >= kShortest || trough <= kShortest)
        return {thumb, trough, range};
    // The values cannot be 0 here: a slider as large as the range would have filled the trough and
    // returned above.
    return {kShortest, trough - kShortest, range - bar.sliderSize()};
}

bool isInClip(const Zen2dRect& rect, const Zen2dRegion* clip)
{
    return !clip || clip->intersects(rect);
}

} // namespace

ZenScrollBar::ZenScrollBar(ZenDirector* director, const Zen2dRect& rect, ZenPosition orientation,
                           unsigned short thickness, ZenMakeUp* makeUp) :
    ZenActorClass(director, rect, thickness, makeUp),
    m_position(orientation)
{
    allowHighlight(1);
}

ZenScrollBar::ZenScrollBar(const ZenScrollBar& other) :
    ZenActorClass(other), m_min(other.m_min), m_max(other.m_max), m_value(other.m_value),
    m_sliderSize(other.m_sliderSize), m_increment(other.m_increment), m_pageIncrement(other.m_pageIncrement),
    m_position(other.m_position)
{
    m_increment = std::min(m_increment, highest() - m_min);
    m_pageIncrement = std::min(m_pageIncrement, highest() - m_min);
}

ZenScrollBar::ZenScrollBar(ZenIStream& in) : ZenScrollBar(in, 0) {}

// During construction, isThumbWheel() would answer for this class even if a derived one is being
// read, so the kind comes as an argument.
ZenScrollBar::ZenScrollBar(ZenIStream& in, unsigned long isThumbWheel) : ZenActorClass(in), m_position(ZenHorizontal)
{
    in >> m_min >> m_max >> m_value >> m_sliderSize >> m_increment >> m_pageIncrement >> m_position;
    keepInRange(isThumbWheel);
}

ZenScrollBar::~ZenScrollBar()
{
    leaveContainer();
}

void ZenScrollBar::write(ZenOStream& out) const
{
    ZenReliefRectangle::write(out);
    out.writeComments("ZenScrollBar class", 1);
    out << m_min << m_max << m_value << m_sliderSize << m_increment << m_pageIncrement << m_position;
}

const char* ZenScrollBar::defaultRole() const
{
    return "ScrollBar";
}

void ZenScrollBar::invert()
{
    // The look may be shared with other reliefs, so the bevels are exchanged in a copy. The face
    // and the sunken shade stay as they are.
    ZenReliefLook::MakeUps exchanged = m_relief.look->makeUps;
    std::swap(exchanged[Light], exchanged[Dark]);
    m_relief.look = new ZenReliefLook(exchanged);
}

unsigned long ZenScrollBar::isThumbWheel() const
{
    return 0;
}

// The limits are settled first, because the slider size depends on them and the value on both.
// With both limits 10, slider size 0 and value 50, the maximum becomes 11, the slider size 1 and
// the value 10.
void ZenScrollBar::keepInRange(unsigned long isThumbWheel)
{
    m_min = asValue(m_min);
    m_max = asValue(m_max);
    if (m_max < m_min)
        std::swap(m_min, m_max);
    if (m_max == m_min)
        ++m_max;
    m_sliderSize = std::max(std::min(m_max - m_min, m_sliderSize), 1l);
    m_value = std::min(std::max(m_min, m_value), isThumbWheel ? m_max : m_max - m_sliderSize);
    m_increment = asValue(m_increment);
    m_pageIncrement = asValue(m_pageIncrement);
}

// The slider covers the values from m_value onwards, so from 0 to 100 with slider size 20 the
// highest value is 80. A thumb wheel goes up to 100.
long ZenScrollBar::highest() const
{
    return isThumbWheel() ? m_max : m_max - m_sliderSize;
}

bool ZenScrollBar::isAtEnd(Part arrow) const
{
    return m_value == (arrow == FirstArrow ? m_min : highest());
}

void ZenScrollBar::setValues(long min, long max, long value, long sliderSize)
{
    m_min = min;
    m_max = max;
    m_value = value;
    m_sliderSize = sliderSize;
    keepInRange(isThumbWheel());
    // The old and the new place of the thumb both lie in the trough, so redrawing that is enough.
    bufferedDraw(Trough);
}

void ZenScrollBar::setIncrement(long increment)
{
    // The limit is the whole way that the value can go in the present range, so set the range
    // before the increments.
    m_increment = std::min(asValue(increment), highest() - m_min);
    bufferedDraw(Trough);
}

void ZenScrollBar::setPageIncrement(long increment)
{
    m_pageIncrement = std::min(asValue(increment), highest() - m_min);
    bufferedDraw(Trough);
}

void ZenScrollBar::setValue(long value)
{
    m_value = std::min(std::max(value, m_min), m_max - m_sliderSize);
    bufferedDraw(Trough);
}

void ZenScrollBar::setPosition(ZenPosition orientation)
{
    change(m_position, orientation);
}

// Arrows are squares at both ends. In a bar that is too short for arrows, every part is the whole bar.
ZenScrollBar::Parts ZenScrollBar::partsAlong(const Zen2dRect& bar) const
{
    // The arrows take twice the height. A bar 40 long and 20 high has nothing left between them;
    // at 41, the trough is 1 long.
    if (2ul * bar.h >= bar.w)
        return {bar, bar, bar, bar};
    const long t = m_thickness, length = long(bar.w) - 2l * bar.h, start = long(bar.x) + bar.h;
    const unsigned int breadth = ZenWithout(bar.h, t);
    const auto part = [&](long x, long w) {
        const Zen2dPoint origin = ZenPlace(x, bar.y + t);
        return Zen2dRect(origin.x, origin.y, static_cast<unsigned int>(w), breadth);
    };
    const Travel travel = travelIn(length, *this);
    // A bar of 120 x 10 at x = 0 has a trough from 10 to 110. With values from 0 to 200, slider
    // size 50 and value 100, the thumb is 25 long and begins at 10 + 100 * 100 / 200 = 60. At the
    // highest value, 150, it begins at 85 and ends with the trough.
    const float before =
        static_cast<float>(travel.way) * (static_cast<float>(m_value - m_min) / static_cast<float>(travel.values));
    return {part(bar.x + t, breadth), part(start, length), part(long(bar.x) + bar.w - bar.h + t, breadth),
            part(start + ZenTruncate(before), travel.thumb)};
}

void ZenScrollBar::computeBBoxH(Zen2dRect& firstArrow, Zen2dRect& trough, Zen2dRect& secondArrow, Zen2dRect& thumb,
                                const Zen2dMatrix* matrix) const
{
    const Parts parts = partsAlong(bbox2d(matrix));
    firstArrow = parts.firstArrow;
    trough = parts.trough;
    secondArrow = parts.secondArrow;
    thumb = parts.thumb;
}

void ZenScrollBar::computeBBoxV(Zen2dRect& firstArrow, Zen2dRect& trough, Zen2dRect& secondArrow, Zen2dRect& thumb,
                                const Zen2dMatrix* matrix) const
{
    const ZenLengthwise turned(true);
    const Parts parts = partsAlong(turned(bbox2d(matrix)));
    firstArrow = turned(parts.firstArrow);
    trough = turned(parts.trough);
    secondArrow = turned(parts.secondArrow);
    thumb = turned(parts.thumb);
}

void ZenScrollBar::computeBBox(Zen2dRect& firstArrow, Zen2dRect& trough, Zen2dRect& secondArrow, Zen2dRect& thumb,
                               const Zen2dMatrix* matrix) const
{
    if (m_position == ZenVertical)
        computeBBoxV(firstArrow, trough, secondArrow, thumb, matrix);
    else
        computeBBoxH(firstArrow, trough, secondArrow, thumb, matrix);
}

long ZenScrollBar::positionToValue(const Zen2dPoint& point, const Zen2dMatrix* matrix) const
{
    const ZenLengthwise along(m_position == ZenVertical);
    const Zen2dRect bar = along(bbox2d(matrix));
    const Travel travel = travelIn(long(bar.w) - 2l * bar.h, *this);
    // Reverses the computation in partsAlong(): in its example, the point 60 lies 50 into the
    // trough and gives 100. A point before the trough gives less than m_min, so the result still
    // needs the limits that setValue() applies.
    return ZenValueAt(long(along(point).x) - bar.x - bar.h, travel.way, m_min, m_min + travel.values);
}

// The order of the tests decides where parts coincide: in a bar too short for arrows, each point
// belongs to the first arrow. The trough counts only for a thumb wheel, which in turn has no thumb
// to hit.
ZenScrollBar::Part ZenScrollBar::partAt(const Zen2dPoint& point, const Zen2dMatrix* matrix) const
{
    Zen2dRect firstArrow, trough, secondArrow, thumb;
    computeBBox(firstArrow, trough, secondArrow, thumb, matrix);
    const bool isWheel = isThumbWheel();
    if (isWheel && firstArrow.w == 0)
        return trough.contains(point) ? Trough : NoPart;
    if (firstArrow.contains(point))
        return FirstArrow;
    if (!isWheel && thumb.contains(point))
        return Thumb;
    if (secondArrow.contains(point))
        return SecondArrow;
    return isWheel && trough.contains(point) ? Trough : NoPart;
}

unsigned long ZenScrollBar::setHighlighted(unsigned long on, const Zen2dPoint& pointer, unsigned long redraw)
{
    ZenActor::setHighlighted(on, pointer, 0);
    const ZenStage* const stage = visibleStage();
    // Without highlight, the point means nothing.
    const Part part = on && stage ? partAt(pointer, stage->transformer()) : NoPart;
    // What counts is a change of the part: going from an arrow to the thumb is one, although the
    // bar stays highlighted.
    if (!stage || part == m_highlightedPart)
        return 0;
    const Part before = std::exchange(m_highlightedPart, part);
    // The first redraw may end the life of the bar, so the watch starts before it and is asked
    // each time. m_highlightedPart is already new, so both parts are drawn in their new state.
    const ZenWatch<ZenActor> exists(this);
    if (redraw)
        for (const Part changed : {part, before})
            if (exists && changed != NoPart)
                bufferedDraw(changed);
    return 1;
}

void ZenScrollBar::bufferedDraw(unsigned short part)
{
    const ZenStage* const stage = visibleStage();
    if (!stage)
        return;
    if (part == WholeBar)
        return redrawNow(bbox2d(stage->transformer()));
    Zen2dRect firstArrow, trough, secondArrow, thumb;
    computeBBox(firstArrow, trough, secondArrow, thumb, stage->transformer());
    redrawNow(part == FirstArrow ? firstArrow : part == SecondArrow ? secondArrow : part == Thumb ? thumb : trough);
}

void ZenScrollBar::draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    if (m_position == ZenVertical)
        drawV(canvas, matrix, canvas->getClip());
    else
        drawH(canvas, matrix, canvas->getClip());
}

void ZenScrollBar::drawH(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion* clip) const
{
    draw(canvas, matrix, clip, false);
}

void ZenScrollBar::drawV(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion* clip) const
{
    draw(canvas, matrix, clip, true);
}

// Each arrow is a triangle with bevels: the sides that face up or left are light.
void ZenScrollBar::drawArrows(ZenCanvas* canvas, const Parts& parts, const Zen2dRegion* clip, bool vertical) const
{
    const ZenLengthwise turned(vertical);
    const int t = m_thickness;
    // The corners are offsets within the square of a horizontal bar. A list may have at most six,
    // the size of `points`.
    const auto fill = [&](const ZenMakeUp* makeUp, const Zen2dRect& square, std::initializer_list<Zen2dPoint> corners) {
        Zen2dPoint points[6];
        unsigned int count = 0;
        for (const Zen2dPoint& corner : corners)
            points[count++] = turned({square.x + corner.x, square.y + corner.y});
        canvas->polyLine(makeUp, count, points, 1, nullptr);
    };
    const auto face = [this](Part arrow) { return m_relief[isLit(arrow) ? Light : Face]; };

    // The clip refers to the canvas, so the part has to be turned back before the test.
    if (isInClip(turned(parts.firstArrow), clip)) {
        const Zen2dRect& square = parts.firstArrow;
        // The tip is at the start of the bar, halfway up. With s = 10 and t = 2, the face has the
        // corners (2, 5), (8, 2) and (8, 8), and the bevels lie around it.
        const int s = static_cast<int>(square.w), m = s / 2;
        fill(m_relief[Light], square, {{0, m}, {s, 0}, {s - t, t}, {t, m}});
        fill(face(FirstArrow), square, {{t, m}, {s - t, t}, {s - t, s - t}});
        fill(m_relief[Dark], square, {{0, m}, {t, m}, {s - t, s - t}, {s - t, t}, {s, 0}, {s, s}});
    }
    if (isInClip(turned(parts.secondArrow), clip)) {
        const Zen2dRect& square = parts.secondArrow;
        // This arrow points the other way, so its straight side is now at the left and becomes
        // light; only the lower slanted side is dark.
        const int s = static_cast<int>(square.w), m = s / 2;
        fill(m_relief[Light], square, {{0, 0}, {s, m}, {s - t, m}, {t, t}, {t, s - t}, {0, s}});
        fill(m_relief[Dark], square, {{0, s}, {t, s - t}, {s - t, m}, {s, m}});
        fill(face(SecondArrow), square, {{t, t}, {s - t, m}, {t, s - t}});
    }
}

void ZenScrollBar::draw(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion* clip, bool vertical) const
{
    const ZenLengthwise turned(vertical);
    const Zen2dRect box = bbox2d(matrix), bar = turned(box);
    // The same test as in partsAlong(), where all parts would be the whole bar; a single raised
    // rectangle stands for them.
    if (2ul * bar.h >= bar.w) {
        if (vertical)
            canvas->reliefRectangle(makeUp(), m_relief[Face], m_relief[Light], m_relief[Dark], box, m_thickness,
                                    border(), nullptr);
        else
            ZenReliefRectangle::draw2d(canvas, matrix);
        return;
    }
    // Exchanged bevels make the bar look hollow. It fills the whole box, so the arrows and the
    // thumb have to follow.
    canvas->reliefRectangle(makeUp(), m_relief[Sunken], m_relief[Dark], m_relief[Light], box, 1, border(), nullptr);
    const Parts parts = partsAlong(bar);
    drawArrows(canvas, parts, clip, vertical);

    const Zen2dRect& thumb = parts.thumb;
    const unsigned int t = m_thickness;
    if (bar.w <= 2 * t || bar.h <= 2 * t || !isInClip(turned(thumb), clip))
        return;
    canvas->reliefRectangle(makeUp(), m_relief[isLit(Thumb) ? Light : Face], m_relief[Light], m_relief[Dark],
                            turned(thumb), m_thickness, 0, nullptr);
    // The grooves need room between the bevels: they reach from 4 before the middle to 5 after it.
    // With thickness 2, they appear from a length of 19.
    if (thumb.w <= 2 * t + 14)
        return;
    const int middle = thumb.x + static_cast<int>(thumb.w / 2) - 1;
    const int top = thumb.y + static_cast<int>(t), bottom = thumb.bottom() - 2 * static_cast<int>(t);
    // Each groove is a light line with a line in the bar's own makeup beside it.
    for (const int groove : {0, 4, -4}) {
        const int x = middle + groove;
        canvas->line(m_relief[Light], turned(Zen2dPoint(x, top)), turned(Zen2dPoint(x, bottom)), nullptr);
        canvas->line(makeUp(), turned(Zen2dPoint(x + 1, top)), turned(Zen2dPoint(x + 1, bottom)), nullptr);
    }
}
