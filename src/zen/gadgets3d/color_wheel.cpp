/*
 * Lets the user choose a colour on a six-sided disc in a 3D scene. The direction of the cursor
 * from the middle is the hue, its distance relative to the edge is the saturation, and m_intensity
 * is the brightness. setColorWheel() and getColorWheel() convert between these and RGB. The role
 * moves the cursor through a plane dragger and then reports to the theater.
 */
#include "foundation/new_share.h"
#include "gl/raised.h"
#include "scene3d/handle.h"

#include <zen/color_wheel.h>
#include <zen/scene.h>
#include <zen/stream.h>
#include <zen/theater.h>

#include <algorithm>
#include <cmath>
#include <numbers>

static const zeninitZenColorWheel registration("ZenColorWheel", "Zen3dActor");
static const zeninitZenColorWheelRole roleRegistration;

namespace {

// The colours of the middle and of the corners around it. The last corner is at the place of the first one.
constexpr ZenRGB kColors[] = {{1, 1, 1}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}, {0, 1, 1}, {0, 0, 1}, {1, 0, 1}, {1, 0, 0}};
// Counts the middle too: 1 + 6 corners + the repeated first corner = 8.
constexpr unsigned int kCorners = std::size(kColors);
constexpr float kNothing = 0.001f;
constexpr auto kUserHandle = ZenPosition(8192); // differs from all sides of an actor

// How many times a vector from the middle fits into the distance to the edge of the disc.
float timesToEdge(float x, float y)
{
    constexpr double root = 1.73205, half = 0.866025;
    const double a = std::fabs(x), b = std::fabs(y);
    if (b == 0)
        return a < 0.001 ? 1000 : static_cast<float>(1 / a);
    return static_cast<float>(a * root < b ? half / b : root / (b + a * root));
}

} // namespace

ZenColorWheel::ZenColorWheel(ZenDirector* director, ZenMakeUp* makeUp) : ZenActorClass(director, makeUp)
{
    init();
    lightOn(0); // under light, the disc would show its material in place of the colours
}

// The copy needs an array of colours of its own, because setIntensity() writes into the array.
ZenColorWheel::ZenColorWheel(const ZenColorWheel& other) : ZenActorClass(other)
{
    // makeDisc() sets full colours and intensity 1, so setIntensity() must follow it to dim the
    // new array.
    makeDisc();
    setIntensity(other.m_intensity);
}

ZenColorWheel::ZenColorWheel(ZenIStream& in) : ZenActorClass(in)
{
    ZenSeries* disc = nullptr;
    in >> disc >> m_intensity;
    m_disc.reset(disc);
    // Other methods rely on a disc with all its corners, so an unsuitable one is replaced. init()
    // then also sets the intensity back to 1, which fits the fresh colours.
    if (!disc || disc->vertexCardinal() != kCorners || !disc->vertexPoints())
        init();
    // std::clamp() would let NaN through, hence the separate test for finite numbers.
    m_intensity = std::isfinite(m_intensity) ? std::clamp(m_intensity, 0.0f, 1.0f) : 1;
}

ZenColorWheel::~ZenColorWheel()
{
    leaveContainer();
}

void ZenColorWheel::write(ZenOStream& out) const
{
    Zen3dActor::write(out);
    out.writeComments("ZenColorWheel class ...", 1);
    out << *m_disc << m_intensity;
}

const char* ZenColorWheel::defaultRole() const
{
    return "ColorWheel";
}

void ZenColorWheel::init()
{
    makeDisc();
    setSmooth(1);
    // The disc is flat and may be looked at from behind, so neither side is culled.
    setCull(ZenCullNone);
}

void ZenColorWheel::makeDisc()
{
    auto* const corners = new Zen3dPoint[kCorners];
    // Corner 0 is left as constructed, for the middle. The remainder gives corner 7 exactly the
    // angle of corner 1, so the fan closes without a gap.
    for (unsigned int i = 1; i < kCorners; ++i) {
        const double angle = (i - 1) % 6 * std::numbers::pi / 3;
        corners[i] = {static_cast<float>(std::cos(angle)), static_cast<float>(std::sin(angle)), 0};
    }
    m_disc = std::make_unique<ZenSeries>(TriFan, 0, 0);
    m_disc->setNonIndexed(new ZenShare(kCorners, corners, 1, 1), ZenNewShare(kColors, 0), nullptr, nullptr, nullptr);
    m_disc->computeFacesNormals();
    m_intensity = 1;
}

void ZenColorWheel::setIntensity(float intensity)
{
    // Written as a negated test so that NaN is refused as well.
    if (!(intensity >= 0 && intensity <= 1) || intensity == m_intensity)
        return;
    beginDrawing(1);
    m_intensity = intensity;
    ZenShare* const shared = m_disc->vertexSharedColors();
    if (ZenRGB* const colors = shared && shared->cardinal() >= kCorners ? shared->colorsToBeChanged() : nullptr) {
        // Computed from the full colours and not from the present ones, so dimming to 0 and back
        // loses nothing. At 0.5, yellow (1, 1, 0) becomes (0.5, 0.5, 0).
        std::transform(std::begin(kColors), std::end(kColors), colors, [=](const ZenRGB& full) {
            return ZenRGB(full.red * intensity, full.green * intensity, full.blue * intensity);
        });
        takeAPicture();
    }
    flushDrawing(1);
}

void ZenColorWheel::setCursor(const Zen3dPoint& cursor)
{
    change(m_cursor, cursor);
}

void ZenColorWheel::setColorWheel(const ZenRGB& color)
{
    constexpr float grey = 1e-6f;
    const float most = std::max({color.red, color.green, color.blue});
    const float difference = most - std::min({color.red, color.green, color.blue});
    // Black and greys have no hue; the call then leaves cursor and intensity as they are.
    if (std::fabs(most) < grey || std::fabs(difference) < grey)
        return;
    beginDrawing(1);
    const float saturation = most > kNothing ? difference / most : 0;
    Zen3dPoint cursor;
    if (saturation >= kNothing) {
        // The hue counts sixths of a turn from red, with green at 2 and blue at 4. For (0.5, 1, 0)
        // it is 2 + (0 - 0.5) / 1 = 1.5, or 90 degrees. With saturation 1 the cursor lands on the
        // edge at (0, 0.866).
        const float sixths = color.red == most     ? (color.green - color.blue) / difference
                             : color.green == most ? 2 + (color.blue - color.red) / difference
                                                   : 4 + (color.red - color.green) / difference;
        const double angle = sixths * std::numbers::pi / 3;
        const auto x = static_cast<float>(std::cos(angle)), y = static_cast<float>(std::sin(angle));
        const float distance = saturation * timesToEdge(x, y);
        cursor = {x * distance, y * distance, 0};
    }
    setCursor(cursor);
    setIntensity(most);
    flushDrawing(1);
}

ZenRGB ZenColorWheel::getColorWheel() const
{
    const float x = m_cursor.x, y = m_cursor.y, v = m_intensity;
    // At the middle the angle means nothing, and the colour is a grey of the present intensity.
    if (std::fabs(x) < kNothing && std::fabs(y) < kNothing)
        return {v, v, v};
    // A cursor beyond the edge counts as fully saturated.
    const float saturation = std::min(1 / timesToEdge(x, y), 1.0f);
    double sixths = std::atan2(y, x) / std::numbers::pi * 3;
    if (sixths < 0)
        sixths += 6;
    // Rounding can turn a tiny negative angle plus 6 into exactly 6, which would index past the
    // six sectors.
    if (sixths >= 6)
        sixths = 0;
    const int sector = static_cast<int>(sixths);
    const auto part = static_cast<float>(sixths - sector);
    // For the cursor (0, 0.866) at intensity 1, sixths is 1.5: sector 1 with part 0.5. That gives
    // q = 0.5 and p = 0, so the colour is (0.5, 1, 0) again.
    const float p = v * (1 - saturation), q = v * (1 - saturation * part), t = v * (1 - saturation * (1 - part));
    const ZenRGB sectors[] = {{v, t, p}, {q, v, p}, {p, v, t}, {p, q, v}, {t, p, v}, {v, p, q}};
    return sectors[sector];
}

void ZenColorWheel::drawStructure(const ZenScene* scene)
{
    drawImmediate(scene);
}

// The mark of the cursor is raised in front of the disc, so that no part of a tilted disc hides it.
void ZenColorWheel::draw3d(const ZenScene* scene) const
{
    scene->series(makeUpIn(scene), m_disc.get(), nullptr, nullptr);
    // The cursor and two neighbours in the plane of the disc are taken to the screen, where their
    // cross product shows how the disc is tilted.
    Zen3dPoint points[] = {m_cursor, m_cursor + Zen3dVector(1, 0, 0), m_cursor + Zen3dVector(0, 1, 0)};
    for (Zen3dPoint& point : points) {
        if (to3dWorld())
            to3dWorld()->apply(point);
        scene->toScreen(this).apply(point);
    }
    const Zen3dVector front = (points[1] - points[0]).cross(points[2] - points[0]);
    const Zen2dRect mark = makeUp()->markerSize();
    // The depth by which the disc comes forward within half the mark. A slope of 0.5 across a mark
    // 10 pixels wide gives 2.5; the vertical share is added.
    const float rise = std::fabs(front.x / front.z) * static_cast<float>(mark.w) / 2 +
                       std::fabs(front.y / front.z) * static_cast<float>(mark.h) / 2;
    // Must stay alive until the mark is drawn.
    const ZenRaised raised(points[0].z, rise);
    userDraggerDraw3d(scene);
}

// The mark of the cursor may reach beyond the disc.
void ZenColorWheel::bboxToScene(Zen2dRegion& region, const Zen3dMatrix* matrix, unsigned long withHandles) const
{
    Zen2dRegion mark;
    userDraggerRegions3d(mark, matrix);
    Zen3dActor::bboxToScene(region, matrix, withHandles);
    region.extendBy(mark.box);
}

Zen3dVolume ZenColorWheel::bbox3d(unsigned long inWorld) const
{
    // setCursor() does not limit the cursor to the disc, so the volume has to include it.
    return Zen3dActor::inWorld(m_disc->bbox3d().extendBy(m_cursor), inWorld);
}

unsigned long ZenColorWheel::contains3d(const Zen2dPoint& point, const ZenScene* scene) const
{
    return m_disc->pick(point, scene, this);
}

Zen3dPoint* ZenColorWheel::userDraggerVertex3d(unsigned int& count, unsigned long inWorld) const
{
    // One static point serves all wheels and is overwritten by the next call, so callers should
    // copy it, as userDragger3d() does.
    static Zen3dPoint cursor;
    cursor = m_cursor;
    if (inWorld && to3dWorld())
        to3dWorld()->apply(cursor);
    count = 1;
    return &cursor;
}

void ZenColorWheel::userDraggerDraw3d(const ZenScene* scene) const
{
    scene->markers(makeUp(), 1, &m_cursor, nullptr);
}

Zen3dDragger* ZenColorWheel::userDragger3d(const Zen2dPoint& point, const Zen3dMatrix* toScreen,
                                           const Zen3dMatrix* fromScreen)
{
    unsigned int count = 0;
    const Zen3dPoint cursor = *userDraggerVertex3d(count, 1);
    // Only a hit on the mark itself starts a drag.
    if (!ZenHandleSearch(makeUp(), point, toScreen, fromScreen).hits(cursor))
        return nullptr;
    Zen3dPoint corners[3];
    // The middle and the first two corners do not lie on one line, so they define the plane in
    // which the cursor moves.
    for (unsigned int i = 0; i < 3; ++i) {
        m_disc->point(i, corners[i]);
        if (to3dWorld())
            to3dWorld()->apply(corners[i]);
    }
    Zen3dPlane plane;
    plane.build(corners[0], corners[1], corners[2]);
    _plane3dDragger->initPlaneDragger(plane, cursor, kUserHandle, toScreen, fromScreen, to3dWorld(), 0);
    return _plane3dDragger;
}

const char* ZenColorWheelRole::className() const
{
    return "ColorWheel";
}

unsigned long ZenColorWheelRole::allowPointerMoved() const
{
    return 1;
}

unsigned long ZenColorWheelRole::input3d(ZenActor* actor, const ZenEvent& event, ZenTheater* theater, ZenScene* scene)
{
    // Drags that leave the disc are dropped, so the cursor stays at its last place on it. Other
    // events go on to the base class.
    if (event.type == ZenButtonDragged && !actor->contains3d({event.x, event.y}, scene))
        return 0;
    return Zen3dDraggerRole::input3d(actor, event, theater, scene);
}

void ZenColorWheelRole::activate3d(const Zen3dPoint& point, const long& index, ZenActor* actor) const
{
    auto* const wheel = index == -1 ? nullptr : dynamic_cast<ZenColorWheel*>(actor);
    if (!wheel)
        return;
    // Moving the cursor may lead to the wheel being deleted, so its existence is checked before it
    // is asked for its theater.
    const ZenWatch<ZenActor> exists(wheel);
    wheel->setCursor(point);
    if (ZenTheater* const theater = exists ? wheel->getTheater() : nullptr)
        theater->callCallback(wheel);
}
