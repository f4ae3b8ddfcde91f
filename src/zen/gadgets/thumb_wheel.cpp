/*
 * Shows a scroll bar as a ribbed wheel seen from the side, with its range spread over one full
 * turn. Geometry is computed as if the wheel were horizontal, and ZenLengthwise turns the results
 * for a vertical one. drumAlong() is the common base of drawing, part layout and pointer
 * positions; an empty face from it means that the wheel is too small for a drum.
 */
#include "foundation/place.h"
#include "gadgets/lengthwise.h"

#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/director.h>
#include <zen/makeup.h>
#include <zen/stream.h>
#include <zen/thumb_wheel.h>

#include <algorithm>
#include <cmath>
#include <numbers>

static const zeninitZenThumbWheel registration("ZenThumbWheel", "ZenScrollBar");

namespace {

constexpr double kDegree = std::numbers::pi / 180;

// Gives the colour of the marked rib and of the line behind the face. It is derived from the
// wheel's own make-up, so that must exist first.
ZenMakeUp* markMakeUp(ZenMakeUp* own)
{
    return own->director()->makeUpForeground(own, own->director()->color("red", 0));
}

} // namespace

ZenThumbWheel::ZenThumbWheel(ZenDirector* director, const Zen2dRect& rect, ZenPosition orientation,
                             unsigned short thickness, ZenMakeUp* makeUp) :
    ZenActorClass(director, rect, orientation, thickness, makeUp),
    m_wheelMakeUp(markMakeUp(this->makeUp()))
{
    // The fields are assigned directly, because setValues() and setPageIncrement() do nothing in
    // this class.
    m_max = 360;
    m_value = 0;
    m_sliderSize = 10; // distance between two ribs
    m_increment = 3;
    m_pageIncrement = 10;
}

ZenThumbWheel::ZenThumbWheel(const ZenThumbWheel& other) :
    ZenActorClass(other), m_wheelMakeUp(other.m_wheelMakeUp), m_arrows(other.m_arrows), m_wrap(other.m_wrap)
{
    m_increment = other.m_increment; // ZenScrollBar may have reduced the increments
    m_pageIncrement = other.m_pageIncrement;
}

ZenThumbWheel::ZenThumbWheel(ZenIStream& in) : ZenActorClass(in, 1)
{
    in >> m_arrows >> m_wrap >> m_wheelMakeUp;
    // A stream may hold no make-up here, but setMode(), setOverwrite() and the drawing need one.
    if (!m_wheelMakeUp)
        m_wheelMakeUp = markMakeUp(makeUp());
}

ZenThumbWheel::~ZenThumbWheel()
{
    leaveContainer();
}

void ZenThumbWheel::write(ZenOStream& out) const
{
    // The order must match the constructor that reads from a stream: base class, arrows, wrap,
    // make-up.
    ZenScrollBar::write(out);
    out.writeComments("ZenThumbWheel class", 1);
    out << m_arrows << m_wrap << m_wheelMakeUp;
}

void ZenThumbWheel::setOverwrite(unsigned long overwrite)
{
    ZenScrollBar::setOverwrite(overwrite);
    m_wheelMakeUp->setOverwrite(overwrite);
}

void ZenThumbWheel::setMode(ZenDrawMode mode)
{
    ZenScrollBar::setMode(mode);
    m_wheelMakeUp->setMode(mode);
}

const char* ZenThumbWheel::defaultRole() const
{
    return "ThumbWheel";
}

unsigned long ZenThumbWheel::isThumbWheel() const
{
    return 1;
}

// This and the next method ignore their arguments, so range, rib distance and increments stay as
// the constructors left them.
void ZenThumbWheel::setValues(long, long, long, long) {}

void ZenThumbWheel::setPageIncrement(long) {}

void ZenThumbWheel::setValue(long value)
{
    if (value == m_value)
        return;
    const long range = m_max - m_min;
    // Wrapping keeps the remainder of whole turns. With a range of 0 to 360, 370 becomes 360 -
    // (360 - 10) = 10 and -10 becomes 350. Above the range, full turns end at m_max: 720 gives
    // 360, not 0.
    if (m_wrap && value > m_max)
        value = m_max - (range - (value - m_max) % range) % range;
    else if (m_wrap && value < m_min)
        value = m_min + (range - (m_min - value) % range) % range;
    // A wrapped value is already in range; the clamp serves wheels that do not wrap.
    m_value = std::clamp(value, m_min, m_max);
    bufferedDraw(Trough);
}

bool ZenThumbWheel::isAtEnd(Part arrow) const
{
    // A wrapping wheel can go on in both directions, so neither arrow is ever at its end.
    return !m_wrap && ZenScrollBar::isAtEnd(arrow);
}

float ZenThumbWheel::angle() const
{
    // For a range of 0 to 200, the value 50 gives 360 * 50 / 200 = 90 degrees.
    const double turned = static_cast<float>(m_value - m_min), range = static_cast<float>(m_max - m_min);
    return static_cast<float>(360 * turned / range);
}

void ZenThumbWheel::arrows(unsigned long shown)
{
    change(m_arrows, shown);
}

ZenThumbWheel::Drum ZenThumbWheel::drumAlong(const Zen2dRect& wheel) const
{
    // The edges around the face need at least one pixel.
    const long arrow = m_arrows ? wheel.h : 0, t = std::max<long>(m_thickness, 1);
    // Arrows are squares as long as the wheel is high. A wheel of 200 by 40 with arrows and
    // thickness 2 needs more than 2 * 40 + 12 = 92 pixels of length and more than 16 of height.
    // Its body then starts at x 40 and its face at 46, both relative to the wheel.
    if (2 * arrow + 6 * t >= long(wheel.w) || 8 * t >= long(wheel.h))
        return {};
    const Zen2dPoint body = ZenPlace(wheel.x + arrow, wheel.y), face = ZenPlace(body.x + 3 * t, body.y + 3 * t);
    const unsigned int length = ZenWithout(wheel.w, arrow);
    return {{body.x, body.y, length, wheel.h}, {face.x, face.y, ZenWithout(length, 3 * t), ZenWithout(wheel.h, 3 * t)}};
}

ZenScrollBar::Parts ZenThumbWheel::partsAlong(const Zen2dRect& wheel) const
{
    Parts parts = ZenScrollBar::partsAlong(wheel);
    // Such a wheel shows no arrows, so the whole area becomes trough and thumb, and the empty
    // arrows cannot be hit. The length test must agree with the one in draw(), which hands shorter
    // wheels to ZenScrollBar.
    if (2ul * wheel.h < wheel.w && (!m_arrows || drumAlong(wheel).face.w == 0)) {
        parts.trough = parts.thumb = wheel;
        for (Zen2dRect* arrow : {&parts.firstArrow, &parts.secondArrow})
            arrow->w = arrow->h = 0;
    }
    return parts;
}

// A drag across the whole face turns the wheel by half a turn.
long ZenThumbWheel::positionToValue(const Zen2dPoint& point, const Zen2dMatrix* matrix) const
{
    const ZenLengthwise along(position() == ZenVertical);
    const Zen2dRect face = drumAlong(along(bbox2d(matrix))).face;
    // Without a face each point gives the same value, so a drag does not turn the wheel.
    if (face.w == 0)
        return m_min;
    // For 0 to 360, half is 180 and the bounds passed on are 90 and 270. ZenThumbWheelRole uses
    // just the difference between two results, so the offset does not matter.
    const long half = (m_max - m_min) / 2;
    return ZenValueAt(long(along(point).x) - face.x, face.w, half / 2, half / 2 + half);
}

void ZenThumbWheel::draw(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion* clip, bool vertical) const
{
    const ZenLengthwise turned(vertical);
    const Zen2dRect box = bbox2d(matrix), wheel = turned(box);
    const Drum drum = drumAlong(wheel);
    if (wheel.w <= 2ul * wheel.h)
        return ZenScrollBar::draw(canvas, matrix, clip, vertical);
    if (drum.face.w == 0) {
        ZenReliefRectangle::draw2d(canvas, matrix);
        return;
    }
    // Arrows come before the clip test below, because the clip region may touch them and miss the
    // drum.
    if (m_arrows)
        drawArrows(canvas, partsAlong(wheel), clip, vertical);
    if (clip && !clip->intersects(turned(drum.body)))
        return;

    ZenMakeUp* const side = m_relief[isLit(Trough) ? Light : vertical ? Face : Sunken];
    canvas->reliefRectangle(makeUp(), side, m_relief[Light], m_relief[Dark], turned(drum.body), m_thickness, 0,
                            nullptr);
    const auto across = [&](const ZenMakeUp* look, int x, int top, int bottom) {
        canvas->line(look, turned(Zen2dPoint(x, top)), turned(Zen2dPoint(x, bottom)), nullptr);
    };
    // The inset is 1 for a vertical wheel and 0 otherwise; it shortens the lines at both ends.
    const int middle = drum.body.x + static_cast<int>(drum.body.w / 2), inset = vertical;
    for (const int x : {-1, 0, 1}) // these lines show above and below the face
        across(x ? static_cast<ZenMakeUp*>(m_relief[Face]) : static_cast<ZenMakeUp*>(m_wheelMakeUp), middle + x,
               drum.body.y + inset, drum.body.bottom() - 1 - inset);
    canvas->rectangle(m_relief[Face], turned(drum.face), 1, nullptr);
    drawRibs(canvas, drum.face, vertical);
    canvas->rectangle(makeUp(), turned(drum.face), 0, nullptr);
    // The face lies at least 3 pixels inside the body, so edges 1 and 2 pixels outside the face
    // still fit.
    for (const int margin : {1, 2}) {
        const Zen2dRect edge = drum.face.grown(margin);
        across(side, edge.x, edge.y, edge.bottom());
        across(side, edge.right(), edge.y, edge.bottom());
    }
}

void ZenThumbWheel::drawRibs(ZenCanvas* canvas, const Zen2dRect& face, bool vertical) const
{
    const ZenLengthwise turned(vertical);
    const int inset = vertical, top = face.y + inset, bottom = face.bottom() - 1 - inset;
    const double radius = face.w * 0.5;
    const auto placeOf = [&](double angle) {
        // Ribs are projected from a cylinder: on a face 100 pixels wide, 30 degrees lies 25 pixels
        // from the middle and 60 degrees about 43. They crowd together towards the edges.
        return face.x + static_cast<int>(face.w / 2) + ZenTruncate(std::sin(angle * kDegree) * radius);
    };
    const auto rib = [&](int x, const ZenMakeUp* before, const ZenMakeUp* at, const ZenMakeUp* after) {
        const ZenMakeUp* const looks[] = {before, at, after};
        for (const int i : {0, 2, 1})
            canvas->line(looks[i], turned(Zen2dPoint(x - 1 + i, top)), turned(Zen2dPoint(x - 1 + i, bottom)), nullptr);
    };

    double index = angle();
    const bool facesUser = index <= 90 || index >= 270;
    // When the marked rib is at the back, the rib opposite to it is drawn in plain relief. An
    // angle of 200 gives a plain rib at 20 degrees, while 300 gives the marked one at -60.
    if (index > 90 && index <= 270)
        index -= 180;
    else if (index > 270)
        index -= 360;
    if (facesUser)
        rib(placeOf(index), m_wheelMakeUp, m_wheelMakeUp, m_wheelMakeUp);
    else
        rib(placeOf(index), m_relief[Light], m_relief[Sunken], m_relief[Dark]);

    // In the middle of the face, ribs are at least one pixel apart.
    const double range = static_cast<double>(m_max - m_min);
    // With a radius of 50 pixels, the lower limit is about 1.15 degrees. It also keeps the step
    // above zero for a slider size of 0, without which the loops below would not end.
    const double step = std::max<double>(static_cast<float>(360.0 * m_sliderSize / range), 1 / (radius * kDegree));
    for (const double direction : {step, -step})
        for (double angle = index + direction; std::fabs(angle) <= 90; angle += direction)
            rib(placeOf(angle), m_relief[Light], m_relief[Dark], m_relief[Sunken]);
}
