// What stages and theaters have in common: their beginning, their end and their actors.

#include "stage/actor_array.h"
#include "stage/frames.h"
#include "stage/later.h"
#include "stage/quiet.h"

#include <zen/accelerator.h>
#include <zen/cast.h>
#include <zen/director.h>
#include <zen/layer.h>
#include <zen/link_image.h>
#include <zen/report.h>
#include <zen/role.h>
#include <zen/stage.h>
#include <zen/table.h>
#include <zen/watch.h>

#include <algorithm>
#include <cstring>
#include <limits>

namespace {

// Never deleted, because accelerators and roles may exist after the end of main().
std::vector<ZenCast*>& casts()
{
    static std::vector<ZenCast*>* const all = new std::vector<ZenCast*>;
    return *all;
}

} // namespace

const std::vector<ZenCast*>& ZenCast::all()
{
    return casts();
}

ZenCast::ZenCast(const char* fromKey, const char* toKey) :
    m_fromKey(ZenGetKey(fromKey, 1)), m_toKey(ZenGetKey(toKey, 1))
{
    casts().push_back(this);
}

ZenCast::~ZenCast()
{
    if (m_watched)
        ZenWatchLink::died(this);
    std::erase(casts(), this);
}

void ZenCast::close()
{
    setDying();
    if (ZenDirector* const director = this->director()) { // null if a menu's window has outlived its director
        director->suspendBalloonTimer();
        if (highlighted() == this)
            recordHighlight(false);
    }
    m_callbacks.clear();
    std::vector<ZenActor*> actors = contents();
    actors.insert(actors.end(), m_leaving.begin(), m_leaving.end()); // a hook may close the cast while it is emptied
    std::erase(actors, nullptr);
    m_leaving.clear();
    removeAll(actors, 1);
    for (const auto& [number, layer] : m_layers)
        delete layer;
    m_layers.clear();
    removeAccelerators(1);
}

// Makes only the layer that is asked for, and none below: a file may ask for the last possible layer.
ZenLayer* ZenCast::findLayer(unsigned int number, bool create)
{
    constexpr unsigned int last = std::numeric_limits<unsigned short>::max();
    const bool isFirst = number == 0 && !m_dying; // the first layer exists from the start
    const bool exists = isFirst || (!m_layers.empty() && number <= m_layers.rbegin()->first);
    if (number > last || (!exists && !create))
        return nullptr;
    ZenLayer*& layer = m_layers[number];
    if (!layer)
        layer = newLayer(static_cast<unsigned short>(number));
    return layer;
}

ZenLayer* ZenCast::findLayer(const ZenActor* actor) const
{
    return const_cast<ZenCast*>(this)->findLayer(actor->layer(), false);
}

void ZenCast::forget(ZenLayer* layer)
{
    if (!m_dying)
        m_layers.erase(layer->number());
}

bool ZenCast::isHere(const ZenActor* actor) const
{
    const ZenLayer* const layer = actor->home() == this ? findLayer(actor) : nullptr;
    return layer && layer->find(actor) >= 0;
}

void ZenCast::append(ZenActor* actor, unsigned int layer)
{
    add(actor, layer, End::Top, DefaultRole::Yes);
}

void ZenCast::insert(ZenActor* actor, unsigned int layer)
{
    add(actor, layer, End::Bottom, DefaultRole::Yes);
}

// An actor that is here already only changes its place. Otherwise, the hooks of the windows that the actor and its
// links leave are called last.
void ZenCast::add(ZenActor* actor, unsigned int layer, End end, DefaultRole role)
{
    if (isInside(actor))
        return static_cast<void>(ZenError("ZenStage::append : A frame cannot go into its own window.\n"));
    ZenLater others;
    beginDrawing();
    ZenCast* const before = actor->home();
    const bool moves = before == this && isHere(actor);
    if (moves) {
        findLayer(actor)->remove(actor);
        setHome(actor, false);
    } else if (before && (before->isHere(actor) || before->isLeaving(actor))) {
        others.hold(before);
        others.holdOthers(before, before->followersOf(actor));
        before->remove(actor, 0);
    }

    const auto number = static_cast<unsigned short>(layer);
    ZenLayer* const place = findLayer(number, true);
    end == End::Top ? place->append(actor) : place->insert(actor);
    if (!m_left.empty())
        m_left.erase(actor);
    actor->setLayer(number); // while the actor is in no stage, so that nothing is redrawn
    setHome(actor, true);
    if (!moves && isLink(actor))
        addLink(dynamic_cast<ZenLinkImage*>(actor));
    if (role == DefaultRole::Yes && !actor->getRole())
        if (const char* const name = actor->defaultRole())
            actor->setRole(ZenGetRole(name));
    makeSelected(actor);
    draw(actor, 1);
    flushContents();
}

unsigned long ZenCast::remove(ZenActor* actor, unsigned long del)
{
    ZenLater others;
    others.holdOthers(this, followersOf(actor));
    beginDrawing();
    if (!m_dying)
        invalidate(actor, 1); // while everything exists that the shape of the actor may depend on
    if (isLink(actor))
        removeLink(dynamic_cast<ZenLinkImage*>(actor));
    removeLinks(actor, del);
    const ZenWatch<ZenCast> exists(this);
    const unsigned long removed = clean(actor, del);
    if (exists)
        flushContents();
    return removed;
}

void ZenCast::flushContents()
{
    contentsChanged();
    flushDrawing(1);
}

void ZenCast::contentsChanged()
{
    m_contentsChanged |= ZenAllowCallContentsChanged != 0;
    if (!isDrawing())
        drawingEnded();
}

void ZenCast::drawingEnded()
{
    if (std::exchange(m_contentsChanged, false) && !m_dying)
        tellContentsChanged();
}

unsigned long ZenCast::clean(ZenActor* actor, unsigned long del)
{
    if (!findLayer(actor))
        return 0;
    beginDrawing();
    const bool removed = leaveLayer(actor);
    if (removed) {
        setHome(actor, false);
        if (m_walks)
            m_left.insert(actor);
    }
    forget(actor);
    const ZenWatch<ZenCast> exists(this); // deleting a frame closes its window, whose callbacks may delete this cast
    if (del)
        delete actor;
    if (exists)
        flushDrawing(1);
    return removed;
}

bool ZenCast::isLeaving(const ZenActor* actor) const
{
    return actor->m_place < m_leaving.size() && m_leaving[actor->m_place] == actor;
}

bool ZenCast::leaveLayer(ZenActor* actor)
{
    if (!isLeaving(actor))
        return findLayer(actor)->remove(actor);
    m_leaving[actor->m_place] = nullptr;
    return actor->home() == this;
}

void ZenCast::forget(ZenActor* actor)
{
    dropFromSelection(actor);
    for (ZenActor** reference :
         {&m_pressActor, &m_keyActor, &m_pointerActor, &m_focusActor, &m_highlightedActor, &m_inputActor})
        if (*reference == actor)
            *reference = nullptr;
}

// All actors leave their layers first, and wait in m_leaving, where each knows its place, because any of them may be
// deleted together with another. Links go before the other actors, the latest first, because their ends find the latest
// link first.
void ZenCast::removeAll(const std::vector<ZenActor*>& actors, unsigned long del)
{
    const std::size_t begin = m_leaving.size();
    m_leaving.reserve(begin + actors.size());
    const auto wait = [this](ZenActor* actor) {
        if (isLeaving(actor))
            return;
        if (ZenLayer* const layer = findLayer(actor))
            layer->remove(actor);
        actor->m_place = static_cast<unsigned int>(m_leaving.size());
        m_leaving.push_back(actor);
    };
    std::for_each(actors.rbegin(), actors.rend(), [&](ZenActor* actor) { isLink(actor) ? wait(actor) : void(); });
    std::for_each(actors.begin(), actors.end(), [&](ZenActor* actor) { isLink(actor) ? void() : wait(actor); });

    const std::size_t end = m_leaving.size();
    const ZenWatch<ZenCast> exists(this);
    beginDrawing();
    for (std::size_t i = begin; i < end; ++i) {
        if (m_leaving[i])
            remove(m_leaving[i], del);
        if (!exists)
            return;
    }
    m_leaving.resize(begin);
    flushDrawing(1);
}

unsigned long ZenCast::remove(ZenActor** actors, unsigned int count, unsigned long del)
{
    std::vector<ZenActor*> leaving(actors, actors + count);
    std::erase(leaving, nullptr);
    for (unsigned int i = 0; i < count; ++i)
        if (actors[i] && isLink(actors[i]))
            actors[i] = nullptr;

    const ZenWatch<ZenCast> exists(this);
    beginDrawing();
    removeAll(leaving, del);
    if (exists)
        flushContents();
    return 1;
}

void ZenCast::empty(unsigned long del)
{
    const ZenWatch<ZenCast> exists(this);
    beginDrawing();
    invalidateAll();
    emptyOf(contents(), del);
    if (exists)
        flushContents();
}

// Hooks are not told of actors that are removed but not deleted.
void ZenCast::emptyOf(const std::vector<ZenActor*>& actors, unsigned long del)
{
    const ZenWatch<ZenCast> exists(this);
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

unsigned long ZenCast::pop(ZenActor* actor)
{
    return changePlaces(actor, End::Top);
}

unsigned long ZenCast::push(ZenActor* actor)
{
    return changePlaces(actor, End::Bottom);
}

unsigned long ZenCast::changePlaces(ZenActor* actor, End end)
{
    ZenLayer* const layer = findLayer(actor);
    if (!layer)
        return 0;
    ZenActor* const other = end == End::Top ? layer->top() : layer->bottom();
    if (!(end == End::Top ? layer->pop(actor) : layer->push(actor)))
        return 0;
    if (ZenStage* const stage = actor->getStage())
        ZenArrangeFrames(stage, {actor, other});
    beginDrawing();
    draw(actor, 1);
    draw(other, 1);
    flushDrawing(1);
    return 1;
}

unsigned long ZenCast::makeLayer(ZenActor* actor, unsigned short number)
{
    ZenLayer* const before = findLayer(actor);
    if (!before || !before->remove(actor))
        return 0;
    findLayer(number, true)->append(actor);
    actor->m_layer = number;
    if (ZenStage* const stage = actor->getStage())
        ZenArrangeFrames(stage, {actor});
    return 1;
}

unsigned int ZenCast::cardinal() const
{
    unsigned int count = 0;
    for (const auto& [number, layer] : m_layers)
        count += layer->count();
    return count;
}

std::vector<ZenActor*> ZenCast::contents() const
{
    std::vector<ZenActor*> actors;
    actors.reserve(cardinal());
    for (const auto& [number, layer] : m_layers)
        actors.insert(actors.end(), layer->actors().begin(), layer->actors().end());
    return actors;
}

ZenActor** ZenCast::objects(unsigned int& count) const
{
    return ZenNewArray(contents(), count);
}

ZenActor* ZenCast::object(const char* name) const
{
    for (const auto& [number, layer] : m_layers)
        for (ZenActor* actor : layer->actors())
            if (const char* const own = actor->getProperty(ZenNamedFlag) ? actor->getName() : nullptr)
                if (std::strcmp(own, name) == 0)
                    return actor;
    return nullptr;
}

void ZenCast::apply(void (*function)(ZenActor*, void*), void* data)
{
    apply(contents(), function, data);
}

// The function may remove any of the actors, and close the window.
void ZenCast::apply(const std::vector<ZenActor*>& actors, void (*function)(ZenActor*, void*), void* data)
{
    const ZenWatch<ZenCast> exists(this);
    ++m_walks;
    for (ZenActor* actor : actors) {
        if (m_left.empty() || !m_left.contains(actor))
            function(actor, data);
        if (!exists)
            return;
    }
    if (--m_walks == 0)
        m_left.clear();
}
