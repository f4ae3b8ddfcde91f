/*
 * Shows a value within a range as a knob on a relief box, and lets pointer and keys change it.
 * setRange and setValue keep m_min <= m_value <= m_max. Drawing and positionToValue both take the
 * groove from grooveAlong, so they work on the same stretch. The role's input2d turns an event
 * into a wanted value, passes it to ZenMoveTo and calls the stage's callback only if the slider's
 * value is then different.
 */
#include "foundation/place.h"
#include "gadgets/lengthwise.h"

#include <zen/canvas.h>
#include <zen/slider.h>
#include <zen/stage.h>
#include <zen/stream.h>

#include <algorithm>
#include <tuple>
#include <utility>

static const zeninitZenSlider registration("ZenSlider", "ZenReliefRectangle");
static const zeninitZenSliderRole roleRegistration;

namespace {

constexpr unsigned int kBreadth = 16;

// For a length of 200 a vertical slider becomes 16 wide and 200 high, a horizontal one 200 wide
// and 16 high.
Zen2dRect placed(const Zen2dPoint& origin, unsigned long length, ZenPosition orientation)
{
    const auto l = static_cast<unsigned int>(length);
    return orientation == ZenVertical ? Zen2dRect(origin.x, origin.y, kBreadth, l)
                                      : Zen2dRect(origin.x, origin.y, l, kBreadth);
}

} // namespace

ZenSlider::ZenSlider(ZenDirector* director, const Zen2dRect& rect, ZenPosition orientation, unsigned short thickness,
                     ZenMakeUp* makeUp) :
    ZenActorClass(director, rect, thickness, makeUp),
    m_position(orientation)
{
    border(0);
    allowHighlight(1);
}

ZenSlider::ZenSlider(ZenDirector* director, const Zen2dPoint& origin, unsigned long length, ZenPosition orientation,
                     unsigned short thickness, ZenMakeUp* makeUp) :
    ZenSlider(director, placed(origin, length, orientation), orientation, thickness, makeUp)
{
}

ZenSlider::ZenSlider(const ZenSlider& other) :
    ZenActorClass(other), m_min(other.m_min), m_max(other.m_max), m_value(other.m_value), m_halfKnob(other.m_halfKnob),
    m_position(other.m_position)
{
}

ZenSlider::ZenSlider(ZenIStream& in) : ZenActorClass(in), m_position(ZenHorizontal)
{
    in >> m_min >> m_max >> m_value >> m_halfKnob >> m_position;
    // Sends the values just read through setRange, so that a stream with swapped bounds or a value
    // outside them still gives an ordered range.
    setRange(m_min, m_max, m_value);
}

ZenSlider::~ZenSlider()
{
    leaveContainer();
}

void ZenSlider::write(ZenOStream& out) const
{
    ZenReliefRectangle::write(out);
    out.writeComments("ZenSlider class", 1);
    out << m_min << m_max << m_value << m_halfKnob << m_position;
}

const char* ZenSlider::defaultRole() const
{
    return "Slider";
}

void ZenSlider::setRange(int min, int max, int value)
{
    // Bounds may come in either order: 10, 0 and 25 give a range of 0 to 10 and the value 10. They
    // must be in order before std::clamp, which is undefined for a low bound above the high one.
    // The parameters are copies, so the members themselves can be passed in.
    std::tie(m_min, m_max) = std::minmax(min, max);
    m_value = std::clamp(value, m_min, m_max);
}

void ZenSlider::setValues(int min, int max, int value, unsigned long halfKnob)
{
    setRange(min, max, value);
    // Subtracts in long, since bounds far apart can overflow an int where long is wider.
    const auto range = static_cast<unsigned long>(long(m_max) - m_min);
    // The upper limit is applied first, so that an empty range still gives a half knob of 1; a
    // halfKnob of 0 becomes 1 too.
    m_halfKnob = std::max(std::min(halfKnob, range), 1ul);
    bufferedDraw(0);
}

void ZenSlider::setValues(int min, int max, int value)
{
    setRange(min, max, value);
    bufferedDraw(0);
}

int ZenSlider::setValue(int value)
{
    value = std::clamp(value, m_min, m_max);
    if (value != m_value) {
        m_value = value;
        bufferedDraw(0);
    }
    return value;
}

void ZenSlider::getValues(int& min, int& max, int& value, unsigned long& halfKnob) const
{
    min = m_min;
    max = m_max;
    value = m_value;
    halfKnob = m_halfKnob;
}

void ZenSlider::setPosition(ZenPosition orientation)
{
    change(m_position, orientation);
}

void ZenSlider::bufferedDraw(unsigned short)
{
    if (const ZenStage* const stage = visibleStage())
        redrawNow(bbox2d(stage->transformer()));
}

ZenSlider::Groove ZenSlider::grooveAlong(const Zen2dRect& slider) const
{
    const long end = m_thickness + static_cast<long>(std::min<unsigned long>(m_halfKnob, slider.w));
    return {slider.x + end, ZenWithout(slider.w, end)};
}

int ZenSlider::positionToValue(const Zen2dPoint& point, const Zen2dMatrix* matrix) const
{
    const ZenLengthwise along(m_position == ZenVertical);
    const Groove groove = grooveAlong(along(bbox2d(matrix)));
    return static_cast<int>(ZenValueAt(along(point).x - groove.start, groove.length, m_min, m_max));
}

void ZenSlider::draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    draw(canvas, matrix, m_position == ZenVertical);
}

void ZenSlider::drawV(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion*) const
{
    draw(canvas, matrix, true);
}

void ZenSlider::drawH(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion*) const
{
    draw(canvas, matrix, false);
}

// The knob is drawn as two boxes, with a groove between them.
void ZenSlider::draw(ZenCanvas* canvas, const Zen2dMatrix* matrix, bool vertical) const
{
    const ZenLengthwise turned(vertical);
    const Zen2dRect box = bbox2d(matrix), slider = turned(box);
    canvas->reliefRectangle(makeUp(), m_relief[Face], m_relief[Dark], m_relief[Light], box, m_thickness, border(),
                            nullptr);
    const Groove groove = grooveAlong(slider);
    const float range = static_cast<float>(long(m_max) - m_min);
    const float way = static_cast<float>(groove.length) * static_cast<float>(long(m_value) - m_min);
    // With a range of 0 to 100, a value of 25 and a groove of 200, way is 5000 and the middle lies
    // 50 behind the start. Equal bounds would divide by zero, so the knob then stays at the start.
    const long middle = groove.start + (range > 0 ? ZenTruncate(way / range) : 0);
    const long half = static_cast<long>(std::min<unsigned long>(m_halfKnob, slider.w));
    ZenMakeUp* const knob = m_relief[isHighlighted() ? Light : vertical ? Face : Sunken];
    for (const long start : {middle - half, middle}) {
        const Zen2dPoint origin = ZenPlace(start, slider.y + long(m_thickness));
        Zen2dRect part(origin.x, origin.y, static_cast<unsigned int>(half), ZenWithout(slider.h, m_thickness));
        // Cuts off what sticks out of the slider while still in lengthwise coordinates;
        // turned(part) brings the rest back to those of the canvas.
        part.intersection(slider);
        if (part.w && part.h)
            canvas->reliefRectangle(makeUp(), knob, m_relief[Light], m_relief[Dark], turned(part), m_thickness,
                                    border(), nullptr);
    }
}

const char* ZenSliderRole::className() const
{
    return "Slider";
}

void ZenSliderRole::valueChanged(ZenStage* stage, ZenSlider* slider)
{
    stage->callCallback(slider);
}

unsigned long ZenSliderRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (!actor->isSubtypeOf("ZenSlider"))
        return 0;
    if (event.type == ZenMultiClick)
        return input2d(actor, asPress(event), stage);
    auto* const slider = static_cast<ZenSlider*>(actor);
    const int before = slider->value();
    int value = before;
    if (event.type == ZenKeyDown) {
        const int step = ZenKeyStep(event, slider->position());
        if (!step)
            return 0;
        // Added as double, since a value near the limit of int plus the step could overflow.
        value = ZenTruncate(double(before) + step);
    } else if (!answersTo(event) || event.type == ZenButtonUp) {
        return 0;
    } else {
        value = slider->positionToValue({event.x, event.y}, stage->transformer());
    }
    // The slider is read again only after ZenMoveTo has returned true. Comparing its own value,
    // not the wanted one, keeps a key pressed at the end of the range from calling back.
    if (ZenMoveTo(stage, slider, value) && slider->value() != before)
        valueChanged(stage, slider);
    return 1;
}
