#include <zen/stage.h>
#include <zen/stage_layer.h>

#include <algorithm>

ZenStageLayer::ZenStageLayer(ZenStage* stage, unsigned short number) : m_stage(stage), m_number(number)
{
    init();
}

ZenStageLayer::~ZenStageLayer()
{
    if (!m_actors.empty())
        empty(1);
    if (!m_stage->isDying())
        m_stage->m_layers.erase(m_number);
}

void ZenStageLayer::init()
{
    m_actors = {};
    m_actors.reserve(4);
}

// There is always a free slot.
void ZenStageLayer::grow()
{
    if (m_actors.capacity() <= m_actors.size() + 1)
        m_actors.reserve(2 * m_actors.capacity());
}

void ZenStageLayer::append(ZenActor* actor)
{
    grow();
    m_actors.push_back(actor);
}

void ZenStageLayer::insert(ZenActor* actor)
{
    grow();
    m_actors.insert(m_actors.begin(), actor);
}

unsigned long ZenStageLayer::remove(ZenActor* actor)
{
    const auto place = std::find(m_actors.begin(), m_actors.end(), actor);
    if (place == m_actors.end())
        return 0;
    m_actors.erase(place);
    return 1;
}

long ZenStageLayer::position(const ZenActor* actor) const
{
    const auto place = std::find(m_actors.begin(), m_actors.end(), actor);
    return place == m_actors.end() ? -1 : place - m_actors.begin();
}

unsigned long ZenStageLayer::pop(ZenActor* actor)
{
    const auto place = std::find(m_actors.begin(), m_actors.end(), actor);
    if (place == m_actors.end() || *place == m_actors.back())
        return 0;
    std::swap(*place, m_actors.back());
    return 1;
}

unsigned long ZenStageLayer::push(ZenActor* actor)
{
    const auto place = std::find(m_actors.begin(), m_actors.end(), actor);
    if (place == m_actors.end() || place == m_actors.begin())
        return 0;
    std::swap(*place, m_actors.front());
    return 1;
}

void ZenStageLayer::empty(unsigned long del)
{
    m_stage->emptyOf(std::vector(m_actors), del);
}

void ZenStageLayer::apply(void (*function)(ZenActor*, void*), void* data)
{
    m_stage->apply(m_actors, function, data);
}

// An actor may bring others along while it is drawn.
void ZenStageLayer::draw(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion* region) const
{
    for (unsigned int i = 0; i < count(); ++i) {
        const ZenActor* const actor = m_actors[i];
        if (!actor->isVisible() || (region && !actor->intersects2d(*region, matrix)))
            continue;
        if (actor->isSelected())
            actor->draggerDraw2d(canvas, matrix);
        actor->draw2d(canvas, matrix);
    }
}

// Roles and classes are looked up: only for the few that pass the test.
template<class Test>
ZenActor* ZenStageLayer::topmost(unsigned long withRole, const char* className, Test test) const
{
    if (!m_visible)
        return nullptr;
    for (unsigned int i = count(); i-- > 0;) {
        ZenActor* const actor = m_actors[i];
        if (actor->isVisible() && test(actor) && (!withRole || actor->getRole()) &&
            (!className || actor->isSubtypeOf(className)))
            return actor;
    }
    return nullptr;
}

ZenActor* ZenStageLayer::contains(const Zen2dPoint& point, const Zen2dMatrix* matrix, unsigned long withRole,
                                  const char* className) const
{
    return topmost(withRole, className,
                   [&](const ZenActor* actor) { return actor->isSelectable() && actor->contains2d(point, matrix); });
}

ZenActor* ZenStageLayer::containsDragger(const Zen2dPoint& point, const Zen2dMatrix* matrix, unsigned long withRole,
                                         const char* className) const
{
    return topmost(withRole, className, [&](const ZenActor* actor) {
        if (!actor->isSelected())
            return false;
        Zen2dRegion handles;
        actor->draggerRegions2d(handles, matrix);
        return handles.contains(point) != 0;
    });
}

void ZenStageLayer::setVisible(unsigned long visible)
{
    m_visible = visible;
    if (m_stage)
        m_stage->m_bufferIsBehind = true;
}
