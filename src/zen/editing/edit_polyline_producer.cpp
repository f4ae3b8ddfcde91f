#include "editing/gesture.h"
#include "stage/handles.h"

#include <zen/director.h>
#include <zen/polyline.h>
#include <zen/polyline3d.h>
#include <zen/polyline_producers.h>
#include <zen/report.h>
#include <zen/scene.h>

#include <algorithm>

namespace {

constexpr const char* kPolyline = "Zen2dPolyline";

bool isEditable(const ZenActor* polyline)
{
    return polyline->isSelected() && polyline->isResizeable();
}

} // namespace

ZenEditPolylineProducer::ZenEditPolylineProducer(ZenStage* stage, ZenProducer* previous) : ZenProducer(stage, previous)
{
}

unsigned long ZenEditPolylineProducer::input2d(const ZenEvent& event)
{
    if (isEditing() && !ZenIsOn(stage(), m_current.get()))
        stop();

    switch (event.type) {
    case ZenButtonDown:
        stop(); // in case the last release was lost
        return press(event);
    case ZenButtonDragged:
        if (!isEditing())
            return 0;
        if (live) {
            activate2d(m_current.get(), m_index, ZenPointedOnGrid(stage(), event));
            return 1;
        }
        expose2d(nullptr);
        follow(ZenPointedOnGrid(stage(), event));
        expose2d(nullptr);
        return 1;
    case ZenButtonUp: {
        if (!isEditing())
            return 0;
        Zen2dPolyline* const polyline = m_current.get();
        const long index = m_index;
        stop();
        activate2d(polyline, index, ZenPointedOnGrid(stage(), event));
        return 1;
    }
    case ZenPointerMoved:
        stop();
        return showPlace(event);
    case ZenKeyDown:
        return event.code == removeKey ? removeUnder(event) : 0;
    default:
        return 0;
    }
}

// A new point is dragged at once by its handle.
unsigned long ZenEditPolylineProducer::press(const ZenEvent& event)
{
    const ZenWatch<ZenProducer> exists(this);
    if (event.code & cutButtons) {
        Zen2dPolyline* const polyline = polylineUnder(event);
        if (!polyline)
            return 0;
        if (isEditable(polyline)) {
            const long part = getCutIndex(polyline, {event.x, event.y}, toStage());
            if (part == -1)
                return 0;
            cut2d(polyline, part, ZenPointed(stage(), event));
        }
    }
    if (!exists)
        return 1;
    if (!(event.code & (moveButtons | cutButtons)))
        return 0;

    long index;
    Zen2dPolyline* const polyline = handleUnder(event, index);
    if (!polyline || !isEditable(polyline))
        return 0;
    m_current = polyline;
    m_index = index;
    follow(ZenPointed(stage(), event));
    stage()->setCursor(director()->positionToCursor(ZenCross));
    expose2d(nullptr);
    return 1;
}

unsigned long ZenEditPolylineProducer::showPlace(const ZenEvent& event)
{
    const auto show = [this](ZenPosition place) {
        stage()->setCursor(place ? director()->positionToCursor(place) : nullptr);
    };
    long index;
    if (handleUnder(event, index)) {
        show(ZenCross);
        return 1;
    }
    Zen2dPolyline* const polyline = polylineUnder(event);
    if (!polyline || !polyline->isSelected()) {
        show(ZenNowhere);
        return 0;
    }
    const long part = getCutIndex(polyline, {event.x, event.y}, toStage());
    show(part < static_cast<long>(polyline->count()) ? ZenDotBox : ZenNowhere);
    return 1;
}

unsigned long ZenEditPolylineProducer::removeUnder(const ZenEvent& event)
{
    long index;
    Zen2dPolyline* const polyline = handleUnder(event, index);
    if (!polyline || !isEditable(polyline))
        return 0;
    abort();
    remove2d(polyline, index);
    return 1;
}

Zen2dPolyline* ZenEditPolylineProducer::polylineUnder(const ZenEvent& event) const
{
    return static_cast<Zen2dPolyline*>(stage()->contains({event.x, event.y}, toStage(), 0, kPolyline));
}

Zen2dPolyline* ZenEditPolylineProducer::handleUnder(const ZenEvent& event, long& index) const
{
    const Zen2dPoint pointer(event.x, event.y);
    ZenActor* const polyline = stage()->containsDragger(pointer, toStage(), 0, kPolyline);
    const Zen2dDragger* const dragger = polyline ? polyline->dragger2d(pointer, toStage()) : nullptr;
    if (!dragger)
        return nullptr;
    index = dragger->index; // the dragger is anybody's: the next search refills it
    return static_cast<Zen2dPolyline*>(polyline);
}

long ZenEditPolylineProducer::getCutIndex(Zen2dPolyline* polyline, const Zen2dPoint& point,
                                          const Zen2dMatrix* matrix) const
{
    return polyline->partUnder(point, matrix);
}

// Remembers what the outline looks like: others may change the polyline before it is erased.
void ZenEditPolylineProducer::follow(const Zen2dPoint& point)
{
    const Zen2dPoint* const points = m_current->points();
    const long count = m_current->count();
    m_outline.clear();
    if (m_index >= count) {
        ZenError("ZenEditPolylineProducer::expose2d : Internal error.\n");
        return;
    }
    if (m_index > 0)
        m_outline.push_back(points[m_index - 1]);
    m_outline.push_back(point);
    if (m_index + 1 < count)
        m_outline.push_back(points[m_index + 1]);
}

void ZenEditPolylineProducer::expose2d(const Zen2dRegion* region)
{
    if (!isEditing() || live || m_outline.empty())
        return;
    std::vector<Zen2dPoint> line = m_outline;
    for (Zen2dPoint& point : line)
        point = ZenTransformed(point, toStage());
    const ZenDrawingScope drawing(stage(), region);
    const ZenMakeUp* const ghost = stage()->ghostMakeUp();
    stage()->polyLine(ghost, static_cast<unsigned int>(line.size()), line.data(), 0, nullptr);
    stage()->rectangle(ghost, ZenHandleAt(line[m_index > 0]), 1, nullptr);
}

void ZenEditPolylineProducer::stop()
{
    if (!isEditing())
        return;
    scene() ? expose3d(nullptr) : expose2d(nullptr);
    m_current = nullptr;
    m_current3d = nullptr;
    m_index = -1;
    resetCursor();
}

void ZenEditPolylineProducer::resetCursor()
{
    if (stage())
        stage()->setCursor(nullptr);
    else if (scene())
        scene()->setCursor(nullptr);
}

void ZenEditPolylineProducer::abort()
{
    stop();
    resetCursor(); // that of a handle under the pointer
}

void ZenEditPolylineProducer::init()
{
    stop();
}

const char* ZenEditPolylineProducer::className() const
{
    return "EditPolyline";
}

template<class Change>
void ZenEditPolylineProducer::change(Change change)
{
    ZenStage* const stage = this->stage();
    const ZenWatch<ZenView> exists(stage);
    stage->beginDrawing();
    change();
    ZenFlushDragging(stage);
    if (exists)
        stage->contentsChanged();
}

void ZenEditPolylineProducer::activate2d(Zen2dPolyline* polyline, long index, const Zen2dPoint& point)
{
    if (index >= 0 && index < static_cast<long>(polyline->count()))
        change([&] { polyline->setPoint(static_cast<unsigned int>(index), point); });
}

// The parts of an open line are known by the points where they begin, those of a filled one by where they end.
void ZenEditPolylineProducer::cut2d(Zen2dPolyline* polyline, long cutIndex, const Zen2dPoint& point)
{
    if (cutIndex >= 0 && cutIndex < static_cast<long>(polyline->count()))
        change([&] { polyline->add(point, static_cast<int>(polyline->filled() ? cutIndex : cutIndex + 1)); });
}

void ZenEditPolylineProducer::remove2d(Zen2dPolyline* polyline, long index)
{
    std::vector<Zen2dPoint> points(polyline->points(), polyline->points() + polyline->count());
    if (index < 0 || index >= static_cast<long>(points.size()))
        return;
    if (points.size() == 2)
        return director()->bell(0);
    points.erase(points.begin() + index);
    change([&] { polyline->setPoints(static_cast<unsigned int>(points.size()), points.data(), 0); });
}
