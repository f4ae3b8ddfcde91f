// Life and contents of a stage.

#include "display/whole.h"
#include "stage/actorarray.h"
#include "stage/quiet.h"

#include <zen/director.h>
#include <zen/grid.h>
#include <zen/link_image.h>
#include <zen/producer.h>
#include <zen/role.h>
#include <zen/stage.h>
#include <zen/stage_layer.h>
#include <zen/table.h>
#include <zen/watch.h>

#include <algorithm>
#include <cstring>
#include <limits>

namespace {

// Whoever is deleted may take others off the list.
template<class T, class Action>
void takeEach(ZenList& list, Action action)
{
    while (list.first) {
        T* const object = static_cast<T*>(list.first->value);
        list.remove(object);
        action(object);
    }
}

} // namespace

ZenStage::ZenStage(ZenDirector* director, const Zen2dRect& rect, const char* title, unsigned int properties,
                   unsigned long shown) :
    ZenView(director, rect, title, properties, shown)
{
    init();
}

ZenStage::ZenStage(ZenView* parent, const Zen2dRect& rect, unsigned long shown) : ZenView(parent, rect, 0, shown)
{
    init();
}

ZenStage::ZenStage(ZenDirector* director, void* parentWindow, const Zen2dRect& rect, unsigned long shown) :
    ZenView(director, parentWindow, rect, 0, shown)
{
    init();
}

ZenStage::ZenStage(ZenDirector* director, void* window) : ZenView(director, window)
{
    init();
}

void ZenStage::init()
{
    layer(0, 1);
    m_fromKey = ZenGetKey("P_from", 1);
    m_toKey = ZenGetKey("P_to", 1);
}

ZenStage::~ZenStage()
{
    m_dying = 1;
    if (ZenDirector* const director = this->director()) { // a menu's window may outlive it
        director->suspendBalloonTimer();
        if (director->highlightedStage() == this)
            director->setHighlighted(nullptr, director->highlightedTheater());
    }
    m_callbacks.clear();
    onExit(nullptr);

    std::vector<ZenActor*> actors = contents();
    actors.insert(actors.end(), m_leaving.begin(), m_leaving.end()); // closed by a hook while it is emptied
    removeAll(actors, 1);
    for (const auto& [number, layer] : m_layers)
        delete layer;
    m_layers.clear();

    removeAccelerators(1);
    m_producer = nullptr;
    takeEach<ZenProducer>(m_producers, [](ZenProducer* producer) { delete producer; });
    takeEach<ZenStageHook>(m_hooks, [](ZenStageHook* hook) {
        if (hook->deletedByStage())
            delete hook;
        else
            hook->m_stage = nullptr;
    });
}

const char* ZenStage::className() const
{
    return "ZenStage";
}

void ZenStage::onExit(ZenExitCallback* callback)
{
    m_exitCallback = callback;
}

void ZenStage::handleQuit()
{
    const ZenUse<ZenExitCallback> callback = m_exitCallback; // it may close this window, which lets it go
    if (!callback)
        return ZenView::handleQuit();
    callback->exit(this);
}

void ZenExitCallback::exit(ZenStage* stage)
{
    delete stage->director();
    ZenExit(0);
}

// An actor in the last layer, which a file may ask for, costs nothing for those below.
ZenStageLayer* ZenStage::layer(unsigned int number, unsigned long create)
{
    constexpr unsigned int last = std::numeric_limits<unsigned short>::max();
    const bool exists = !m_layers.empty() && number <= m_layers.rbegin()->first;
    if (number > last || (!exists && !create))
        return nullptr;
    ZenStageLayer*& layer = m_layers[number];
    if (!layer)
        layer = new ZenStageLayer(this, static_cast<unsigned short>(number));
    return layer;
}

ZenStageLayer* ZenStage::getLayer(ZenActor* actor) const
{
    return const_cast<ZenStage*>(this)->layer(actor->layer(), 0);
}

unsigned long ZenStage::isVisible(ZenActor* actor) const
{
    const ZenStageLayer* const layer = getLayer(actor);
    return layer && layer->isVisible() && actor->isVisible();
}

void ZenStage::append(ZenActor* actor, unsigned int layer)
{
    add(actor, layer, End::Top, DefaultRole::Yes);
}

void ZenStage::insert(ZenActor* actor, unsigned int layer)
{
    add(actor, layer, End::Bottom, DefaultRole::Yes);
}

// One that is here already only changes its place. Otherwise hooks of the stage that it leaves may do away with it, and
// with this stage.
void ZenStage::add(ZenActor* actor, unsigned int layer, End end, DefaultRole role)
{
    const ZenWatch<ZenView> exists(this);
    ZenStage* const before = actor->getStage();
    const bool isHere = before == this && getLayer(actor) && getLayer(actor)->remove(actor);
    if (isHere) {
        actor->setStage(nullptr);
    } else if (before && before->holds(actor)) {
        const ZenWatch<ZenActor> added(actor);
        before->remove(actor, 0);
        if (!exists || !added)
            return;
    }

    const auto number = static_cast<unsigned short>(layer);
    if (end == End::Top)
        this->layer(number, 1)->append(actor);
    else
        this->layer(number, 1)->insert(actor);
    actor->setLayer(number); // while it has no stage, which would redraw
    actor->setStage(this);
    if (!isHere && isLink(actor))
        addLink(dynamic_cast<ZenLinkImage*>(actor));
    if (role == DefaultRole::Yes && !actor->getRole())
        if (const char* const name = actor->defaultRole())
            actor->setRole(ZenGetRole(name));
    makeSelected(actor);
    draw(actor, 1);
    if (exists)
        contentsChanged();
}

unsigned long ZenStage::remove(ZenActor* actor, unsigned long del)
{
    beginDrawing();
    if (!m_dying)
        invalidate(actor, 1); // while all is there that its shape may depend on
    if (isLink(actor))
        removeLink(dynamic_cast<ZenLinkImage*>(actor));
    removeLinks(actor, del);
    const unsigned long removed = clean(actor, del);
    flushContents();
    return removed;
}

// Hooks may close the stage while it is drawn.
void ZenStage::flushContents()
{
    const ZenWatch<ZenView> exists(this);
    flushDrawing(1);
    if (exists)
        contentsChanged();
}

unsigned long ZenStage::clean(ZenActor* actor, unsigned long del)
{
    ZenStageLayer* const layer = getLayer(actor);
    if (!layer)
        return 0;
    beginDrawing();
    const bool leftBefore = m_leaving.erase(actor);
    const unsigned long removed = leftBefore ? actor->getStage() == this : layer->remove(actor);
    if (removed) {
        actor->setStage(nullptr);
        ++m_departures;
    }
    forget(actor);
    if (del)
        delete actor;
    flushDrawing(1);
    return removed;
}

void ZenStage::forget(ZenActor* actor)
{
    dropFromSelection(actor);
    for (ZenActor** reference : {&m_pressActor, &m_pointerActor, &m_focusActor, &m_highlightedActor, &m_inputActor})
        if (*reference == actor)
            *reference = nullptr;
    m_followers.erase(actor);
}

// At once: one by one, all that remain would move up for each. They are still to be cleaned.
void ZenStage::leaveLayers(const std::vector<ZenActor*>& actors)
{
    m_leaving.insert(actors.begin(), actors.end());
    for (const auto& [number, layer] : m_layers)
        std::erase_if(layer->m_actors, [&](ZenActor* actor) { return m_leaving.contains(actor); });
}

// Links go first, the latest before the others: it is the first one that its ends know.
void ZenStage::removeAll(const std::vector<ZenActor*>& actors, unsigned long del)
{
    std::vector<ZenActor*> order;
    order.reserve(actors.size());
    std::copy_if(actors.rbegin(), actors.rend(), std::back_inserter(order), [&](ZenActor* a) { return isLink(a); });
    std::copy_if(actors.begin(), actors.end(), std::back_inserter(order), [&](ZenActor* a) { return !isLink(a); });

    leaveLayers(actors);
    const ZenWatch<ZenView> exists(this);
    beginDrawing();
    for (ZenActor* actor : order) {
        if (!m_leaving.contains(actor))
            continue; // went with another one
        remove(actor, del);
        if (!exists)
            return;
        m_leaving.erase(actor);
    }
    flushDrawing(1);
}

unsigned long ZenStage::remove(ZenActor** actors, unsigned int count, unsigned long del)
{
    std::vector<ZenActor*> leaving(actors, actors + count);
    std::erase(leaving, nullptr);
    for (unsigned int i = 0; i < count; ++i)
        if (actors[i] && isLink(actors[i]))
            actors[i] = nullptr;

    const ZenWatch<ZenView> exists(this);
    ZenAllowCallContentsChanged = 0;
    removeAll(leaving, del);
    ZenAllowCallContentsChanged = 1;
    if (exists)
        contentsChanged();
    return 1;
}

void ZenStage::empty(unsigned long del)
{
    const ZenWatch<ZenView> exists(this);
    beginDrawing();
    invalidate(ZenWholeOf(*this));
    emptyOf(contents(), del);
    if (exists)
        flushContents();
}

// Actors that are only forgotten go silently.
void ZenStage::emptyOf(const std::vector<ZenActor*>& actors, unsigned long del)
{
    const ZenWatch<ZenView> exists(this);
    if (del) {
        removeAll(actors, 1);
    } else {
        const ZenQuietContents quiet;
        removeAll(actors, 0);
    }
    if (!exists)
        return;
    for (const auto& [number, layer] : m_layers)
        if (layer->count() == 0)
            layer->init();
}

unsigned long ZenStage::pop(ZenActor* actor)
{
    return changePlaces(actor, End::Top);
}

unsigned long ZenStage::push(ZenActor* actor)
{
    return changePlaces(actor, End::Bottom);
}

unsigned long ZenStage::changePlaces(ZenActor* actor, End end)
{
    ZenStageLayer* const layer = getLayer(actor);
    if (!layer || !layer->count())
        return 0;
    ZenActor* const other = end == End::Top ? layer->m_actors.back() : layer->m_actors.front();
    if (!(end == End::Top ? layer->pop(actor) : layer->push(actor)))
        return 0;
    beginDrawing();
    draw(actor, 1);
    draw(other, 1);
    flushDrawing(1);
    return 1;
}

unsigned long ZenStage::makeLayer(ZenActor* actor, unsigned short number)
{
    ZenStageLayer* const before = getLayer(actor);
    if (!before || !before->remove(actor))
        return 0;
    layer(number, 1)->append(actor);
    actor->m_layer = number;
    return 1;
}

unsigned int ZenStage::cardinal() const
{
    unsigned int count = 0;
    for (const auto& [number, layer] : m_layers)
        count += layer->count();
    return count;
}

std::vector<ZenActor*> ZenStage::contents() const
{
    std::vector<ZenActor*> actors;
    actors.reserve(cardinal());
    for (const auto& [number, layer] : m_layers)
        actors.insert(actors.end(), layer->m_actors.begin(), layer->m_actors.end());
    return actors;
}

ZenActor** ZenStage::objects(unsigned int& count) const
{
    return ZenNewArray(contents(), count);
}

ZenActor* ZenStage::object(const char* name) const
{
    for (const auto& [number, layer] : m_layers)
        for (ZenActor* actor : layer->m_actors)
            if (const char* const own = actor->getProperty(ZenNamedFlag) ? actor->getName() : nullptr)
                if (std::strcmp(own, name) == 0)
                    return actor;
    return nullptr;
}

bool ZenStage::holds(const ZenActor* actor) const
{
    return std::any_of(m_layers.begin(), m_layers.end(),
                       [&](const auto& layer) { return layer.second->position(actor) >= 0; });
}

void ZenStage::apply(void (*function)(ZenActor*, void*), void* data)
{
    apply(contents(), function, data);
}

// The function may remove any of them, and the stage.
void ZenStage::apply(std::vector<ZenActor*> actors, void (*function)(ZenActor*, void*), void* data)
{
    const ZenWatch<ZenView> stage(this);
    const unsigned long departures = m_departures;
    for (ZenActor* actor : actors) {
        if (m_departures == departures || holds(actor))
            function(actor, data);
        if (!stage)
            return;
    }
}

ZenActor* ZenStage::contains(const Zen2dPoint& point, const Zen2dMatrix* matrix, unsigned long withRole,
                             const char* className) const
{
    if (!matrix)
        matrix = transformer();
    for (auto layer = m_layers.rbegin(); layer != m_layers.rend(); ++layer)
        if (ZenActor* const actor = layer->second->contains(point, matrix, withRole, className))
            return actor;
    return nullptr;
}

ZenActor* ZenStage::containsDragger(const Zen2dPoint& point, const Zen2dMatrix* matrix, unsigned long withRole,
                                    const char* className) const
{
    if (!matrix)
        matrix = transformer();
    for (auto layer = m_layers.rbegin(); layer != m_layers.rend(); ++layer)
        if (ZenActor* const actor = layer->second->containsDragger(point, matrix, withRole, className))
            return actor;
    return nullptr;
}
