/*
 * Supplies hooks that do nothing by default and passes the events of a stage on to the hooks
 * installed in it. A notification goes through tellHooks, which hands a lambda to the list of
 * hooks. The stage's list and each hook's m_stage are changed together by install and remove, so
 * that a hook belongs to at most one stage at a time.
 */
#include "stage/hook_list.h"

#include <zen/report.h>
#include <zen/stage.h>

// Read again for each notification; zero silences the hooks of all stages without removing them.
unsigned long ZenAllowHooksUpdated = 1;
unsigned long ZenAllowCallContentsChanged = 1;

ZenStageHook::~ZenStageHook()
{
    // A hook that is deleted before its stage takes itself out, so the list keeps no pointer to
    // it.
    if (m_stage)
        m_stage->remove(this);
}

void ZenStageHook::beforeDraw(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) {}

void ZenStageHook::afterDraw(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) {}

void ZenStageHook::producer(ZenProducer*, ZenProducer*) {}

void ZenStageHook::transformer(const Zen2dMatrix*, const Zen2dMatrix*) {}

void ZenStageHook::contents() {}

void ZenStageHook::stageResized() {}

void ZenStageHook::afterCopy(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) {}

void ZenStageHook::invalidateActorCall(const ZenActor*) {}

unsigned long ZenStageHook::deletedByStage() const
{
    return 1;
}

void ZenTheaterHook::beforeDraw(const ZenScene*, const Zen2dRegion*) {}

void ZenTheaterHook::afterDraw(const ZenScene*, const Zen2dRegion*) {}

void ZenTheaterHook::producer(ZenProducer*, ZenProducer*) {}

void ZenTheaterHook::contents() {}

void ZenTheaterHook::orientation(const ZenCamera*) {}

void ZenTheaterHook::mapping(const ZenCamera*) {}

unsigned long ZenTheaterHook::doNotOptimizeSceneReDraws(const ZenScene*)
{
    return 0;
}

void ZenTheaterHook::afterCopy(const ZenScene*, const Zen2dRegion*) {}

unsigned long ZenTheaterHook::deletedByTheater() const
{
    return 1;
}

void ZenStage::install(ZenStageHook* hook)
{
    // Null, or a hook that this stage already has, is ignored without a message. The error below
    // is for a hook that is still in another stage.
    if (!hook || m_hooks.find(hook))
        return;
    if (hook->m_stage) {
        ZenError("ZenStage::install : Can't connect the same hook object twice.\n");
        return;
    }
    hook->m_stage = this;
    m_hooks.append(hook);
}

void ZenStage::remove(ZenStageHook* hook)
{
    // The link is cut only if the list held the hook. Asking the wrong stage leaves the hook
    // connected to its own.
    if (m_hooks.remove(hook))
        hook->m_stage = nullptr;
}

template<class Tell>
void ZenStage::tellHooks(Tell tell)
{
    if (ZenAllowHooksUpdated)
        ZenTellHooks<ZenStageHook>(m_hooks, static_cast<ZenView*>(this), tell);
}

void ZenStage::beforeDraw(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion* region)
{
    // The lambda copies pointers, not the objects behind them, so these must exist until the last
    // hook has been told.
    tellHooks([=](ZenStageHook& hook) { hook.beforeDraw(canvas, matrix, region); });
}

void ZenStage::afterDraw(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion* region)
{
    tellHooks([=](ZenStageHook& hook) { hook.afterDraw(canvas, matrix, region); });
}

void ZenStage::afterCopy(ZenCanvas* buffer, const Zen2dMatrix* matrix, const Zen2dRegion* region)
{
    tellHooks([=](ZenStageHook& hook) { hook.afterCopy(buffer, matrix, region); });
}

void ZenStage::producerChanged(ZenProducer* now, ZenProducer* before)
{
    tellHooks([=](ZenStageHook& hook) { hook.producer(now, before); });
}

void ZenStage::transformerChanged(const Zen2dMatrix* now, const Zen2dMatrix* before)
{
    tellHooks([=](ZenStageHook& hook) { hook.transformer(now, before); });
}

void ZenStage::tellContentsChanged()
{
    tellHooks([](ZenStageHook& hook) { hook.contents(); });
}

void ZenStage::stageResized()
{
    tellHooks([](ZenStageHook& hook) { hook.stageResized(); });
}

void ZenStage::invalidateActorCall(const ZenActor* actor)
{
    tellHooks([=](ZenStageHook& hook) { hook.invalidateActorCall(actor); });
}
