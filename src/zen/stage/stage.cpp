// A stage is a window of actors.

#include "display/dispatch.h"
#include "stage/frames.h"
#include "stage/hook_list.h"

#include <zen/director.h>
#include <zen/ghost.h>
#include <zen/grid.h>
#include <zen/producer.h>
#include <zen/stage.h>
#include <zen/stage_layer.h>

namespace {

constexpr char kFromKey[] = "P_from", kToKey[] = "P_to";

// The actor that `find` returns for the uppermost layer in which it finds one.
template<class Find>
ZenActor* findFromTop(const std::map<unsigned int, ZenLayer*>& layers, Find find)
{
    // The map is sorted by number, so the reverse order starts at the top: of layers 1, 3 and 7,
    // layer 7 is asked first. The cast relies on newLayer() making nothing but ZenStageLayer
    // objects.
    for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer)
        if (ZenActor* const actor = find(static_cast<const ZenStageLayer*>(layer->second)))
            return actor;
    return nullptr;
}

} // namespace

ZenStage::ZenStage(ZenDirector* director, const Zen2dRect& rect, const char* title, unsigned int properties,
                   unsigned long shown) :
    ZenView(director, rect, title, properties, shown),
    ZenCast(kFromKey, kToKey)
{
}

ZenStage::ZenStage(ZenView* parent, const Zen2dRect& rect, unsigned long shown) :
    ZenView(parent, rect, 0, shown), ZenCast(kFromKey, kToKey)
{
}

ZenStage::ZenStage(ZenDirector* director, void* parentWindow, const Zen2dRect& rect, unsigned long shown) :
    ZenView(director, parentWindow, rect, 0, shown), ZenCast(kFromKey, kToKey)
{
}

ZenStage::ZenStage(ZenDirector* director, void* window) : ZenView(director, window), ZenCast(kFromKey, kToKey) {}

// Watches end here already. Hooks of other windows are told of links that go with the actors of this stage, and must
// not delete the stage again.
ZenStage::~ZenStage()
{
    // Comes first, as drawAll() and bufferedDraw() do nothing once isDying() holds, whatever the
    // steps below set off.
    beginToDie();
    ZenGhost::leave(this);
    close();
    onExit(nullptr);
    // Cleared before the producers are deleted, because the drawing code uses m_producer whenever
    // it is set.
    m_producer = nullptr;
    ZenTakeEach<ZenProducer>(m_producers, [](ZenProducer* producer) { delete producer; });
    // A hook that the stage does not own outlives it, and loses its pointer to the stage, which
    // would dangle otherwise.
    ZenTakeEach<ZenStageHook>(m_hooks, [](ZenStageHook* hook) {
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
    // The callback may close this window, which releases the callback.
    const ZenUse<ZenExitCallback> callback = m_exitCallback;
    if (!callback)
        return ZenView::handleQuit();
    ZenDecideOnce(this, ZenDecision::Taken, [&] { callback->exit(this); });
}

// Ends the whole program, not just this window.
void ZenExitCallback::exit(ZenStage* stage)
{
    delete stage->director();
    ZenExit(0);
}

ZenStageLayer* ZenStage::layer(unsigned int number, unsigned long create)
{
    return static_cast<ZenStageLayer*>(findLayer(number, create));
}

ZenStageLayer* ZenStage::getLayer(ZenActor* actor) const
{
    return static_cast<ZenStageLayer*>(findLayer(actor));
}

ZenLayer* ZenStage::newLayer(unsigned short number)
{
    return new ZenStageLayer(this, number);
}

// A window without a parent lies in no frame, so ZenIsInFrame() is asked only about child windows.
bool ZenStage::isInside(const ZenActor* frame) const
{
    return parent() && ZenIsInFrame(this, frame);
}

// When an actor leaves, its entry among the followers goes too; otherwise the map would keep the
// pointer as a key even after the actor is gone.
void ZenStage::setHome(ZenActor* actor, bool here)
{
    actor->setStage(here ? this : nullptr);
    if (!here && !m_followers.empty())
        m_followers.erase(actor);
}

// An actor without a layer in this stage counts as hidden, and so does an actor whose layer is
// hidden.
unsigned long ZenStage::isVisible(ZenActor* actor) const
{
    const ZenStageLayer* const layer = getLayer(actor);
    return layer && layer->isVisible() && actor->isVisible();
}

// A null matrix stands for the stage's own transformer. The first layer from the top with a hit
// ends the search, and the result is null if no layer has one.
ZenActor* ZenStage::contains(const Zen2dPoint& point, const Zen2dMatrix* matrix, unsigned long withRole,
                             const char* className) const
{
    if (!matrix)
        matrix = transformer();
    return findFromTop(layers(),
                       [=](const ZenStageLayer* layer) { return layer->contains(point, matrix, withRole, className); });
}

// Order and default matrix are those of contains(); only the test within a layer differs.
ZenActor* ZenStage::containsDragger(const Zen2dPoint& point, const Zen2dMatrix* matrix, unsigned long withRole,
                                    const char* className) const
{
    if (!matrix)
        matrix = transformer();
    return findFromTop(layers(), [=](const ZenStageLayer* layer) {
        return layer->containsDragger(point, matrix, withRole, className);
    });
}
