// Editing modes of scenes. A theater has one editing mode for each scene.

#include "editing/gesture.h"

#include <zen/producer.h>
#include <zen/report.h>
#include <zen/scene.h>
#include <zen/theater.h>
#include <zen/watch.h>

#include <algorithm>

ZenProducer::ZenProducer(ZenScene* scene, ZenProducer* previous) :
    ZenProducer(static_cast<ZenStage*>(nullptr), previous)
{
    m_scene = scene;
    if (m_scene)
        m_scene->adopt(this);
}

unsigned long ZenProducer::input3d(const ZenEvent& event)
{
    return m_theater ? answer(event) : 0;
}

void ZenProducer::expose3d(const Zen2dRegion*) {}

void ZenProducer::setTheater(ZenTheater* theater)
{
    if (!m_scene) {
        ZenError("ZenProducer::theater : Must be a scene producer.\n");
        return;
    }
    if (theater && m_scene->getTheater() != theater) {
        ZenError("ZenProducer::theater : Producer scene isn't connected to theater.\n");
        return;
    }
    m_theater = theater;
}

void ZenProducer::setScene(ZenScene* scene)
{
    if (m_stage)
        setStage(nullptr);
    if (m_scene)
        m_scene->disown(this);
    m_scene = scene;
}

// All theaters are searched: a theater accepts a producer even when the producer's scene is not connected to it.
void ZenProducer::leaveTheaters()
{
    ZenScene* const scene = m_scene;
    const ZenWatch<ZenActor> shows(m_theater && m_theater->getProducer(scene) == this ? scene : nullptr);
    if (shows)
        m_theater->remove(this);
    for (ZenCast* cast : ZenCast::all())
        if (auto* const theater = dynamic_cast<ZenTheater*>(cast))
            std::erase_if(theater->m_producers, [this](const auto& entry) { return entry.second == this; });
    if (!shows || scene->isDying())
        return;
    scene->setCursor(nullptr); // an interrupted gesture has left its cursor and its axis
    scene->m_rotationAxis = ZenNowhere;
    scene->redraw();
}

const Zen3dMatrix* ZenProducer::toScene(unsigned long invariant) const
{
    return !m_scene ? nullptr : invariant ? &m_scene->invariantToScreen() : &m_scene->worldToScreen();
}

const Zen3dMatrix* ZenProducer::toWorld(unsigned long invariant) const
{
    return !m_scene ? nullptr : invariant ? &m_scene->screenToInvariant() : &m_scene->screenToWorld();
}

void ZenScene::adopt(ZenProducer* producer)
{
    m_producers.push_back(producer);
}

void ZenScene::disown(ZenProducer* producer)
{
    std::erase(m_producers, producer);
}

void ZenScene::deleteProducers()
{
    while (!m_producers.empty())
        delete m_producers.front(); // takes itself, and the producers that it consists of, out of the list
}

ZenProducer* ZenTheater::getProducer(const ZenScene* scene) const
{
    const auto found = m_producers.find(scene);
    return found == m_producers.end() ? nullptr : found->second;
}

// Hooks may delete the theater and the producers, or install yet another producer.
void ZenTheater::setProducer(ZenProducer* producer)
{
    if (!producer)
        return isDying() ? void() : producerChanged(nullptr, nullptr);
    if (producer->stage()) {
        ZenError("ZenTheater::setProducer : Must be a scene producer.\n");
        return;
    }
    ZenProducer* const installed = getProducer(producer->scene());
    if (installed == producer)
        return;
    const ZenWatch<ZenCast> exists(this);
    const ZenWatch<ZenProducer> next(producer), before(installed);
    setFocus(nullptr);
    if (!exists || !next || !replace(before.get(), producer))
        return;
    producer->init();
    if (exists && !isDying())
        producerChanged(next.get(), before.get());
}

void ZenTheater::pushProducer(ZenProducer* producer)
{
    if (producer->stage()) {
        ZenError("ZenTheater::pushProducer : Must be a scene producer.\n");
        return;
    }
    ZenProducer* const installed = getProducer(producer->scene());
    if (installed == producer)
        return;
    const ZenWatch<ZenProducer> before(installed);
    if (replace(installed, producer))
        producer->m_previous = before.get();
}

// False when aborting the installed producer has deleted the theater or the new producer.
bool ZenTheater::replace(ZenProducer* installed, ZenProducer* producer)
{
    const ZenWatch<ZenCast> exists(this);
    const ZenWatch<ZenProducer> next(producer), before(installed);
    if (before)
        ZenAbort(before.get());
    if (!exists || !next)
        return false;
    if (ZenProducer* const last = getProducer(producer->scene())) // a hook may have installed another producer
        last->setTheater(nullptr);
    producer->setTheater(this);
    m_producers[producer->scene()] = producer;
    return true;
}

void ZenTheater::remove(ZenProducer* producer)
{
    ZenScene* const scene = producer->scene();
    if (!scene || getProducer(scene) != producer)
        return;
    if (producer->stage()) {
        ZenError("ZenTheater::remove : Must be a scene producer.\n");
        return;
    }
    const ZenWatch<ZenCast> exists(this);
    const ZenWatch<ZenActor> target(scene);
    const ZenWatch<ZenProducer> installed(producer);
    ZenAbort(producer);
    if (!exists || !installed)
        return;
    m_producers.erase(scene);
    producer->setTheater(nullptr); // also for the producers that this one consists of
    if (target && !scene->isDying() && !isDying())
        producerChanged(producer, nullptr);
}

void ZenTheater::producerChanged(ZenProducer* now, ZenProducer* before)
{
    tellProducer(now, before);
}
