#include "stage/actor_flags.h"
#include "stage/balloon_data.h"

#include <zen/actor.h>
#include <zen/director.h>
#include <zen/engine.h>
#include <zen/ghost.h>
#include <zen/link_image.h>
#include <zen/makeup.h>
#include <zen/stage.h>
#include <zen/table.h>
#include <zen/theater.h>
#include <zen/watch.h>

#include <algorithm>
#include <vector>

ZenClassInfo* ZenActor::_classInfo = nullptr;
static zeninitZenActor registration("ZenActor", "Root");

ZenKey* ZenActor::_inVirtualStage = ZenGetKey("ActorInVirtualStage", 1);

namespace {

constexpr unsigned int kNewActor =
    ZenBits(ZenVisibleFlag, ZenSelectableFlag, ZenMoveableFlag, ZenResizeableFlag, ZenSensitiveFlag, ZenZBufferFlag,
            ZenLightFlag, ZenFastFacesFlag, ZenTextureFlag);

// The flags that a copy takes over. A copy is not selected, has no focus and no name.
constexpr unsigned int kCopied =
    ZenBits(ZenVisibleFlag, ZenSelectableFlag, ZenMoveableFlag, ZenResizeableFlag, ZenSensitiveFlag, ZenInvertedFlag,
            ZenZBufferFlag, ZenLightFlag, ZenTextureFlag, ZenHighlightAllowedFlag);

const ZenKey* stageKey()
{
    static const ZenKey* const key = ZenGetKey("P_layer", 1);
    return key;
}

const ZenKey* theaterKey()
{
    static const ZenKey* const key = ZenGetKey("T_layer", 1);
    return key;
}

void storeHome(ZenActor* actor, const ZenKey* key, void* home)
{
    home ? actor->setUserProperty(key, home) : actor->removeUserProperty(key);
}

unsigned long forgetsDrawing = 0;

// An actor leaves its stage when its destruction begins, together with its links, which may be in other stages. All
// these stages are redrawn when the destruction ends, because their hooks may close the whole director.
struct Departure {
    const ZenActor* actor;
    ZenWatch<ZenCast> home;
};

std::vector<Departure>& departures()
{
    static std::vector<Departure>* const all = new std::vector<Departure>;
    return *all;
}

} // namespace

void ZenForgetUpdateDrawing(unsigned long forget)
{
    forgetsDrawing = forget;
}

unsigned long ZenForgetUpdateDrawing()
{
    return forgetsDrawing;
}

ZenActor::ZenActor(ZenDirector* director, ZenMakeUp* makeUp) :
    m_flags(kNewActor), m_makeUp(makeUp ? makeUp : director->defaultMakeUp())
{
}

ZenActor::ZenActor(const ZenActor& other) :
    m_flags((kNewActor & ~kCopied) | (other.m_flags & kCopied)), m_layer(other.m_layer), m_makeUp(other.m_makeUp)
{
}

ZenActor::~ZenActor()
{
    ZenCast* const left = home(); // null, if the derived class has called leaveContainer()
    leaveContainer();
    if (left && !left->isDying()) // the actor has no box any longer, so its place is unknown
        left->invalidateAll();

    ZenDirector* const director = this->director(); // null if the actor has outlived its director
    if (director && director->pick3dRecord().actor == this)
        director->setPick3dRecord(nullptr, ZenPickNothing, nullptr, nullptr, nullptr, -1, -1);
    if (m_properties.first) {
        setCallback(nullptr);
        setSecondaryCallback(nullptr);
        if (ZenBalloonOf(this))
            setBalloonData(nullptr, nullptr, ZenRight, 2);
        setName(nullptr);
        delete getEngine();
    }
    if (getProperty(ZenWatchedFlag)) // somebody has begun to watch the actor after it left
        ZenWatchLink::died(this);
    m_makeUp = nullptr;
    finishDeparture();
}

// Watches end here already, so that nobody begins anything with an actor that is being destroyed.
void ZenActor::leaveContainer()
{
    if (getProperty(ZenWatchedFlag)) {
        ZenGhost::leave(this);
        removeProperty(ZenWatchedFlag);
        ZenWatchLink::died(this);
    }
    if (!m_properties.first) // without properties, the actor is in no stage and no link ends at it
        return;
    if (ZenCast* const left = home()) {
        std::vector<ZenCast*> homes{left};
        for (const ZenLinkImage* link : left->followersOf(this))
            if (ZenCast* const other = link->home(); other && other != left)
                homes.push_back(other);
        for (ZenCast* home : homes)
            if (!home->isDying()) {
                home->beginDrawing();
                departures().push_back({this, ZenWatch<ZenCast>(home)});
            }
        left->remove(this, 0);
    }
    ZenLinkImage::leave(this);
}

void ZenActor::finishDeparture() const
{
    auto& all = departures();
    if (all.empty())
        return;
    const auto own =
        std::stable_partition(all.begin(), all.end(), [this](const Departure& d) { return d.actor != this; });
    const std::vector<Departure> finished(own, all.end());
    all.erase(own, all.end());
    for (const Departure& departure : finished)
        if (departure.home)
            departure.home->flushContents();
}

ZenActor* ZenActor::copy() const
{
    return new ZenActor(*this);
}

ZenActor* ZenActor::read(ZenIStream& in)
{
    return new ZenActor(in);
}

ZenClassInfo* ZenActor::classInfo() const
{
    return _classInfo;
}

const char* ZenActor::className() const
{
    const ZenClassInfo* info = classInfo();
    return info ? info->name() : nullptr;
}

ZenDirector* ZenActor::director() const
{
    return m_makeUp->director();
}

void ZenActor::map(void (*)(ZenActor*, void*), void*) {}
void ZenActor::mapReferences(void (*)(ZenActor*, void*), void*) {}

void ZenActor::setUserProperty(const ZenKey* key, void* value)
{
    if (!m_properties.replace(key, value))
        m_properties.insert(key, value);
}

void* ZenActor::getUserProperty(const ZenKey* key) const
{
    return m_properties.get(key);
}

void ZenActor::removeUserProperty(const ZenKey* key)
{
    m_properties.remove(key);
}

unsigned long ZenActor::hasUserProperty(const ZenKey* key) const
{
    return m_properties.find(key);
}

void ZenActor::setStage(ZenStage* stage)
{
    storeHome(this, stageKey(), stage);
}

ZenStage* ZenActor::getStage() const
{
    return static_cast<ZenStage*>(getUserProperty(stageKey()));
}

void ZenActor::setTheater(ZenTheater* theater)
{
    storeHome(this, theaterKey(), theater);
}

ZenTheater* ZenActor::getTheater() const
{
    return static_cast<ZenTheater*>(getUserProperty(theaterKey()));
}

// Does not ask getTheater(), because a scene returns the theater that it shows, not the theater that it is in.
ZenCast* ZenActor::home() const
{
    if (ZenStage* const stage = getStage())
        return stage;
    return static_cast<ZenTheater*>(getUserProperty(theaterKey()));
}

void ZenActor::beginDrawing(unsigned long links)
{
    if (forgetsDrawing)
        return;
    if (ZenCast* const cast = home()) {
        cast->beginDrawing();
        cast->invalidate(this, links);
    } else {
        ZenGhost::follow(); // it may be dragged all the same
    }
}

void ZenActor::flushDrawing(unsigned long links)
{
    if (forgetsDrawing)
        return;
    if (ZenCast* const cast = home()) {
        cast->invalidate(this, links);
        cast->flushDrawing(1);
    }
}

void ZenActor::changeFlag(ZenActorFlag flag, unsigned long on, unsigned long links)
{
    if (getProperty(flag) == on)
        return;
    beginDrawing(links);
    setFlag(flag, on);
    flushDrawing(links);
}

void ZenActor::setFocus(unsigned long focus)
{
    changeFlag(ZenFocusFlag, focus, 0);
}

void ZenActor::setSensitive(unsigned long sensitive)
{
    changeFlag(ZenSensitiveFlag, sensitive, 0);
}

void ZenActor::setInverted(unsigned long inverted)
{
    changeFlag(ZenInvertedFlag, inverted, 0);
}

void ZenActor::setVisible(unsigned long visible)
{
    if (isVisible() == visible)
        return;
    ZenCast* const cast = home();
    if (cast) // holds back the hooks until the end, even while changes of actors cause no redraw
        cast->beginDrawing();
    beginDrawing(1);
    setFlag(ZenVisibleFlag, visible);
    flushDrawing(1);
    if (cast)
        cast->flushContents();
}

void ZenActor::setSelected(unsigned long selected)
{
    if (isSelected() == selected)
        return;
    const ZenWatch<ZenActor> self(this);
    changeFlag(ZenSelectedFlag, selected && isSelectable(), 0);
    if (ZenCast* const cast = self ? home() : nullptr)
        cast->makeSelected(this);
}

void ZenActor::setLayer(unsigned short layer)
{
    if (layer == m_layer)
        return;
    beginDrawing(0);
    if (ZenCast* const cast = home())
        cast->makeLayer(this, layer); // looks for the actor in its old layer
    m_layer = layer;
    flushDrawing(0);
}

unsigned long ZenActor::setHighlighted(unsigned long on, const Zen2dPoint&, unsigned long redraw)
{
    if (!isHighlightAllowed() || isHighlighted() == on)
        return 0;
    if (redraw)
        changeFlag(ZenHighlightedFlag, on, 0);
    else
        setFlag(ZenHighlightedFlag, on);
    return 1;
}

void ZenActor::allowHighlight(unsigned long allow)
{
    if (allow || !isHighlighted())
        return setFlag(ZenHighlightAllowedFlag, allow);
    beginDrawing(0);
    setHighlighted(0, {}, 0); // nobody could end the highlight later
    setFlag(ZenHighlightAllowedFlag, 0);
    flushDrawing(0);
}

void ZenActor::setSelectable(unsigned long selectable)
{
    setFlag(ZenSelectableFlag, selectable);
}

void ZenActor::setMoveable(unsigned long moveable)
{
    setFlag(ZenMoveableFlag, moveable);
}

void ZenActor::setResizeable(unsigned long resizeable)
{
    setFlag(ZenResizeableFlag, resizeable);
}
