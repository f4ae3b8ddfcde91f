#include <zen/director.h>
#include <zen/producer.h>
#include <zen/stage.h>

#include <vector>

namespace {

// All there are: any of them may go back to one that is deleted.
std::vector<ZenProducer*>& producers()
{
    static std::vector<ZenProducer*>* const all = new std::vector<ZenProducer*>;
    return *all;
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
    std::erase(producers(), this);
    for (ZenProducer* other : producers())
        if (other->m_previous == this)
            other->m_previous = m_previous == other ? nullptr : m_previous;
    if (m_stage) {
        m_stage->disown(this);
        m_stage->remove(this);
    }
}

unsigned long ZenProducer::input2d(const ZenEvent&)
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
    for (const ZenProducer* producer = this; producer; producer = producer->m_previous)
        if (producer->m_stage)
            return producer->m_stage->director();
    return nullptr;
}

void ZenProducer::setStage(ZenStage* stage)
{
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
}

const Zen2dMatrix* ZenProducer::toStage() const
{
    return m_stage ? m_stage->transformer() : nullptr;
}

void ZenStage::setProducer(ZenProducer* producer)
{
    if (producer == m_producer)
        return;
    if (producer)
        setFocus(nullptr);
    ZenProducer* const before = m_producer;
    if (before)
        before->abort();
    m_producer = producer;
    if (producer)
        producer->init();
    if (!m_dying) {
        if (!producer)
            redrawFocus(); // which only shows without a producer
        producerChanged(producer, before);
    }
}

void ZenStage::pushProducer(ZenProducer* producer)
{
    if (m_producer)
        m_producer->abort();
    producer->m_previous = m_producer;
    m_producer = producer;
    if (!producer->m_previous)
        redrawFocus();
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
    m_producers.remove(producer);
}
