#include "display/dispatch.h"
#include "editing/gesture.h"

#include <zen/director.h>
#include <zen/producer.h>
#include <zen/report.h>
#include <zen/scene.h>
#include <zen/stage.h>
#include <zen/theater.h>
#include <zen/watch.h>

#include <algorithm>
#include <utility>
#include <vector>

namespace {

// All producers. When one is deleted, it may be the previous producer of any other.
std::vector<ZenProducer*>& producers()
{
    static std::vector<ZenProducer*>* const all = new std::vector<ZenProducer*>;
    return *all;
}

ZenStage* stageInMode(const ZenProducer* producer)
{
    for (ZenCast* cast : ZenCast::all())
        if (auto* const stage = dynamic_cast<ZenStage*>(cast); stage && stage->producer() == producer)
            return stage;
    return nullptr;
}

} // namespace

ZenProducer::ZenProducer(ZenStage* stage, ZenProducer* previous) : m_stage(stage), m_previous(previous)
{
    producers().push_back(this);
    if (m_stage)
        m_stage->adopt(this);
}

ZenProducer::~ZenProducer()
{
    ZenWatchLink::died(this);
    std::erase(producers(), this);
    for (ZenProducer* other : producers())
        if (other->m_previous == this)
            other->m_previous = m_previous == other ? nullptr : m_previous;
    if (m_stage)
        m_stage->disown(this);
    if (m_scene)
        m_scene->disown(this);
    leaveTheaters();
    // A producer may be in use in a stage that it does not belong to.
    while (ZenStage* const stage = stageInMode(this)) {
        const ZenWatch<ZenView> exists(stage);
        stage->remove(this);
        if (!exists)
            continue;
        stage->setCursor(nullptr); // an unfinished gesture leaves its cursor and its ghost behind
        stage->drawAll(nullptr, 1);
    }
}

// A producer that does not belong to the scene outlives it.
void ZenProducer::forget(const ZenScene* scene)
{
    for (ZenProducer* producer : producers())
        if (producer->m_scene == scene) {
            producer->m_scene = nullptr;
            producer->m_theater = nullptr;
        }
}

unsigned long ZenProducer::input2d(const ZenEvent& event)
{
    return answer(event);
}

// The second press of a double click begins a gesture like any other press. Accelerators get the event as well: they
// say what a double click does.
unsigned long ZenProducer::answer(const ZenEvent& event)
{
    if (event.type != ZenMultiClick)
        return input(event);
    ZenEvent press = event;
    press.type = ZenButtonDown;
    input(press);
    return 0;
}

// A hidden window never hears of the release, so the gesture ends. What goes on without a button, like a line that is
// drawn by clicks, waits until the window is shown again.
void ZenProducer::watchButtons(const ZenEvent& event)
{
    if (ZenIsUserInput(event.type))
        m_holdsButton = event.type == ZenButtonDown || event.type == ZenMultiClick || event.modifiers & ZenAnyButton;
    else if (event.type == ZenUnmapped && std::exchange(m_holdsButton, false))
        ZenAbort(this);
}

unsigned long ZenProducer::input(const ZenEvent&)
{
    return 0;
}

void ZenProducer::expose2d(const Zen2dRegion*) {}

void ZenProducer::abort() {}

void ZenProducer::init() {}

const char* ZenProducer::className() const
{
    return "Producer";
}

ZenDirector* ZenProducer::director() const
{
    const ZenProducer* producer = this;
    for (std::size_t left = producers().size(); producer && left > 0; --left) { // two producers may precede each other
        if (producer->m_stage)
            return producer->m_stage->director();
        if (producer->m_scene)
            return producer->m_scene->director();
        producer = producer->m_previous;
    }
    return nullptr;
}

void ZenProducer::setStage(ZenStage* stage)
{
    if (m_scene)
        m_scene->disown(this);
    if (m_stage)
        m_stage->disown(this);
    m_stage = stage;
    if (m_stage)
        m_stage->adopt(this);
}

void ZenProducer::callPrevious()
{
    if (m_previous && m_stage)
        m_stage->setProducer(m_previous);
    else if (m_previous && m_theater)
        m_theater->setProducer(m_previous);
}

void ZenProducer::expose()
{
    ZenDrawFeedback(this);
}

ZenCast* ZenProducer::cast() const
{
    return m_stage ? static_cast<ZenCast*>(m_stage) : m_theater;
}

ZenActor* ZenProducer::actorUnder(const ZenEvent& event, const char* className) const
{
    const Zen2dPoint pointer(event.x, event.y);
    return m_stage ? m_stage->contains(pointer, toStage(), 0, className)
                   : m_theater->contains(pointer, m_scene, 0, className, 0);
}

bool ZenProducer::isHere(const ZenActor* actor) const
{
    return actor && cast() && (m_stage ? actor->getStage() == m_stage : actor->getTheater() == m_theater);
}

void ZenProducer::setCursor(ZenCursor* cursor)
{
    if (m_stage)
        m_stage->setCursor(cursor);
    else if (m_scene)
        m_scene->setCursor(cursor);
}

const Zen2dMatrix* ZenProducer::toStage() const
{
    return m_stage ? m_stage->transformer() : nullptr;
}

void ZenStage::useProducer(ZenProducer* producer)
{
    const bool changesFocus = !m_producer != !producer; // the focus is visible only without a producer
    m_producer = producer;
    if (changesFocus)
        redrawFocus();
}

// Each call to the application may delete the stage and the producers, or install another producer.
void ZenStage::setProducer(ZenProducer* producer)
{
    if (producer && producer->scene()) {
        ZenError("ZenStage::setProducer : Must be a stage producer.\n");
        return;
    }
    if (producer == m_producer)
        return;
    const ZenWatch<ZenView> exists(this);
    const ZenWatch<ZenProducer> next(producer);
    if (producer)
        setFocus(nullptr);
    if (exists && m_producer)
        ZenAbort(m_producer);
    if (!exists || next.get() != producer || m_producer == producer)
        return;

    const ZenWatch<ZenProducer> before(m_producer);
    useProducer(producer);
    if (next)
        next->init();
    if (exists && !isDying() && m_producer == producer)
        producerChanged(producer, before.get());
}

void ZenStage::pushProducer(ZenProducer* producer)
{
    if (producer->scene()) {
        ZenError("ZenStage::pushProducer : Must be a stage producer.\n");
        return;
    }
    const ZenWatch<ZenView> exists(this);
    const ZenWatch<ZenProducer> next(producer);
    if (m_producer)
        ZenAbort(m_producer);
    if (!exists || !next || m_producer == producer)
        return;
    producer->m_previous = m_producer;
    useProducer(producer);
}

void ZenStage::remove(ZenProducer* producer)
{
    if (producer == m_producer)
        setProducer(nullptr);
}

void ZenStage::adopt(ZenProducer* producer)
{
    m_producers.append(producer);
}

void ZenStage::disown(ZenProducer* producer)
{
    // The constructor has adopted the producer, and the application may have done so again.
    while (m_producers.remove(producer))
        ;
}
