#include "editing/gesture.h"
#include "editing/reshape_grip.h"

#include <zen/director.h>
#include <zen/dragger.h>
#include <zen/outline.h>
#include <zen/polyline_producers.h>
#include <zen/scene.h>

#include <utility>

namespace {

bool movesSides(ZenPosition handle)
{
    const int across = handle & (ZenLeft | ZenRight), down = handle & (ZenTop | ZenBottom);
    return handle != ZenNowhere && handle == (across | down) && across != (ZenLeft | ZenRight) &&
           down != (ZenTop | ZenBottom);
}

} // namespace

ZenReshapeProducer::ZenReshapeProducer(ZenStage* stage, ZenProducer* previous) :
    ZenProducer(stage, previous), m_editPolyline(std::make_unique<ZenEditPolylineProducer>(stage))
{
}

ZenReshapeProducer::~ZenReshapeProducer() = default;

unsigned long ZenReshapeProducer::input2d(const ZenEvent& event)
{
    if (m_editPolyline->isEditing() || event.type == ZenKeyDown)
        return m_editPolyline->input2d(event);
    if (m_handle && !ZenIsOn(stage(), m_actor.get()))
        stop();

    switch (event.type) {
    case ZenButtonDown:
        stop(); // in case the last release was lost
        return isOnPolyline(event) ? m_editPolyline->input2d(event) : press(event);
    case ZenPointerMoved:
        return isOnPolyline(event) ? m_editPolyline->input2d(event) : showHandle(event);
    case ZenButtonDragged:
    case ZenButtonUp:
        if (!m_handle)
            return 0;
        follow(event);
        return 1;
    default:
        return 0;
    }
}

bool ZenReshapeProducer::isOnPolyline(const ZenEvent& event) const
{
    const ZenActor* const polyline = stage()->contains({event.x, event.y}, toStage(), 0, "Zen2dPolyline");
    return polyline && polyline->isSelected();
}

unsigned long ZenReshapeProducer::press(const ZenEvent& event)
{
    if (!(event.code & buttons))
        return 0;
    const Zen2dPoint pointer(event.x, event.y);
    ZenActor* const actor = stage()->containsDragger(pointer, toStage(), 0, nullptr);
    const Zen2dDragger* const dragger = actor ? actor->dragger2d(pointer, toStage()) : nullptr;
    if (!dragger || !actor->isResizeable() || !movesSides(dragger->position))
        return 0;
    m_actor = actor;
    m_handle = dragger->position; // the dragger is anybody's: the next search refills it
    m_box = actor->bbox2d(nullptr);
    m_current = ZenPointed(stage(), event);
    stage()->setCursor(director()->positionToCursor(m_handle));
    if (!direct)
        showGhost();
    return 1;
}

unsigned long ZenReshapeProducer::showHandle(const ZenEvent& event)
{
    const Zen2dPoint pointer(event.x, event.y);
    const ZenActor* const actor = stage()->containsDragger(pointer, toStage(), 0, nullptr);
    const Zen2dDragger* const dragger = actor ? actor->dragger2d(pointer, toStage()) : nullptr;
    if (!actor || (dragger && dragger->position))
        stage()->setCursor(actor ? director()->positionToCursor(dragger->position) : nullptr);
    return actor != nullptr;
}

void ZenReshapeProducer::follow(const ZenEvent& event)
{
    m_ghost.hide();
    m_current = ZenPointedOnGrid(stage(), event);
    if (event.type == ZenButtonDragged && !direct)
        return showGhost();
    ZenActor* const actor = m_actor.get();
    const Zen2dRect box = ZenTransformedBack(compute2d(), toStage());
    if (event.type == ZenButtonUp)
        stop();
    const bool vanishes = (m_box.w && !box.w) || (m_box.h && !box.h);
    if (!direct || !vanishes) // from nothing it could never grow again, and the pointer may only pass there
        activate2d(actor, box);
}

void ZenReshapeProducer::showGhost()
{
    m_ghost.show(stage(), m_actor.get(), [this] { drawGhost(); });
}

// From the box at the press, which keeps its fixed side wherever the pointer was meanwhile.
Zen2dRect ZenReshapeProducer::compute2d() const
{
    if (!m_handle)
        return {};
    const Zen2dRect box = ZenTransformed(m_box, toStage());
    const Zen2dPoint pointer = ZenTransformed(m_current, toStage());
    Zen2dPoint first = box, second(box.right(), box.bottom());
    if (m_handle & (ZenLeft | ZenRight))
        (m_handle & ZenLeft ? first : second).x = pointer.x;
    if (m_handle & (ZenTop | ZenBottom))
        (m_handle & ZenTop ? first : second).y = pointer.y;
    return ZenSpanned(first, second);
}

void ZenReshapeProducer::drawGhost() const
{
    ZenActor* const actor = m_actor.get();
    const Zen2dMatrix there = ZenCompute2dMatrix(actor->bbox2d(nullptr), compute2d());
    const ZenDrawingScope drawing(stage());
    actor->setMode(ZenDrawXor);
    actor->draw2d(stage(), &there);
    actor->setMode(ZenDrawCopy);
}

void ZenReshapeProducer::activate2d(ZenActor* actor, const Zen2dRect& rect)
{
    ZenStage* const stage = this->stage();
    const ZenWatch<ZenView> exists(stage);
    stage->beginDrawing();
    actor->apply2d(ZenCompute2dMatrix(actor->bbox2d(nullptr), rect));
    ZenUpdateStageAttachment(actor);
    ZenFlushDragging(stage);
    if (exists)
        stage->contentsChanged();
}

void ZenReshapeProducer::expose2d(const Zen2dRegion* region)
{
    m_editPolyline->expose2d(region);
}

void ZenReshapeProducer::stop()
{
    if (!m_handle)
        return;
    m_ghost.hide();
    if (m_grip)
        expose3d(nullptr);
    m_grip.reset();
    m_actor = nullptr;
    m_handle = ZenNowhere;
    if (stage())
        stage()->setCursor(nullptr);
    else if (scene())
        scene()->setCursor(nullptr);
}

void ZenReshapeProducer::abort()
{
    stop();
    m_editPolyline->abort();
}

void ZenReshapeProducer::init()
{
    stop();
    m_editPolyline->init();
}

const char* ZenReshapeProducer::className() const
{
    return "Reshape";
}

void ZenReshapeProducer::setStage(ZenStage* stage)
{
    ZenProducer::setStage(stage);
    m_editPolyline->setStage(stage);
}
