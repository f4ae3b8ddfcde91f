#include "editing/gesture.h"

#include <zen/polyline.h>
#include <zen/polyline3d.h>
#include <zen/polyline_producers.h>

#include <cstdlib>

namespace {

constexpr int kSamePlace = 6; // pixels that two presses on one point are less than apart

bool areClose(const Zen2dPoint& a, const Zen2dPoint& b)
{
    return std::abs(0l + a.x - b.x) < kSamePlace && std::abs(0l + a.y - b.y) < kSamePlace;
}

} // namespace

ZenMakePolylineProducer::ZenMakePolylineProducer(ZenStage* stage, ZenProducer* previous, unsigned long filled,
                                                 unsigned int layer) :
    ZenProducer(stage, previous),
    filled(filled), layer(layer)
{
}

ZenMakePolylineProducer::~ZenMakePolylineProducer()
{
    letGo();
}

unsigned long ZenMakePolylineProducer::input2d(const ZenEvent& event)
{
    if (m_hasLine && !ZenIsOn(stage(), m_line.get()))
        abort();

    const Zen2dPoint point = ZenPointedOnGrid(stage(), event);
    switch (event.type) {
    case ZenButtonDown:
        if (event.code == ZenButton1) {
            place(point);
            return 1;
        }
        if (!m_inProgress || (event.code != ZenButton2 && event.code != ZenButton3))
            return 0;
        finish(event);
        return 1;
    case ZenPointerMoved:
    case ZenButtonDragged:
        if (!m_inProgress)
            return 0;
        expose2d(nullptr);
        m_current = point;
        expose2d(nullptr);
        return 1;
    default:
        return 0;
    }
}

void ZenMakePolylineProducer::place(const Zen2dPoint& point)
{
    expose2d(nullptr);
    m_last = m_current = point;
    if (m_inProgress)
        return addPoint(point, -1);
    m_first = point;
    m_inProgress = true;
}

void ZenMakePolylineProducer::finish(const ZenEvent& event)
{
    expose2d(nullptr);
    m_inProgress = false;
    const ZenWatch<ZenProducer> exists(this);
    if (m_line && !areClose(stage()->snapToGrid({event.x, event.y}), ZenTransformed(m_last, toStage())))
        addPoint(ZenPointedOnGrid(stage(), event), -1);
    if (exists)
        letGo();
}

// The line belongs to its stage, and to nobody when it was taken away from there.
void ZenMakePolylineProducer::letGo()
{
    Zen2dPolyline* const line = m_line.get();
    Zen3dPolyline* const line3d = m_line3d.get();
    m_line = nullptr;
    m_line3d = nullptr;
    m_hasLine = false;
    if (line && !line->getStage())
        delete line;
    if (line3d && !line3d->getTheater())
        delete line3d;
}

void ZenMakePolylineProducer::expose2d(const Zen2dRegion* region)
{
    if (!m_inProgress || m_current == m_last)
        return;
    const ZenDrawingScope drawing(stage(), region);
    stage()->line(stage()->ghostMakeUp(), m_last, m_current, toStage());
    if (filled && m_last != m_first)
        stage()->line(stage()->ghostMakeUp(), m_first, m_current, toStage());
}

void ZenMakePolylineProducer::abort()
{
    scene() ? expose3d(nullptr) : expose2d(nullptr);
    init();
}

void ZenMakePolylineProducer::init()
{
    m_inProgress = false;
    letGo();
}

const char* ZenMakePolylineProducer::className() const
{
    return "MakePolyline";
}

void ZenMakePolylineProducer::addPoint(const Zen2dPoint& point, int position)
{
    if (m_line)
        return m_line->add(point, position);
    Zen2dPoint points[] = {m_first, point};
    auto* const line = new Zen2dPolyline(director(), 2, points, 1, filled, nullptr);
    m_line = line;
    m_hasLine = true;
    stage()->append(line, layer);
}

ZenMakePolylineRectangleProducer::ZenMakePolylineRectangleProducer(ZenStage* stage, ZenProducer* previous,
                                                                   unsigned long filled, unsigned short layer) :
    ZenRectangleProducer(stage, previous),
    filled(filled), layer(layer)
{
}

const char* ZenMakePolylineRectangleProducer::className() const
{
    return "MakeRectanglePolyline";
}

void ZenMakePolylineRectangleProducer::ghost2d(const ZenMakeUp* makeUp, const Zen2dRect& rect)
{
    stage()->rectangle(makeUp, rect, filled, nullptr);
}

void ZenMakePolylineRectangleProducer::activate2d(const Zen2dRect& rect)
{
    if (rect.w || rect.h) // else it was only a click
        stage()->append(new Zen2dPolyline(director(), rect, filled, nullptr), layer);
}
