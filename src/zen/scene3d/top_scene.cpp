/*
 * Makes scenes that bring their own window. Each constructor creates a ZenStage and gives it to
 * fill, which fits the scene to the stage and appends it there. The scene owns that stage and
 * deletes it at its end, and calls about the window do nothing when m_stage is null.
 */
#include "stage/fit_actor.h"

#include <zen/director.h>
#include <zen/stage.h>
#include <zen/theater.h>
#include <zen/top_scene.h>

ZenTopScene::ZenTopScene(ZenDirector* director, const Zen2dRect& rect, const char* title, unsigned long shown) :
    ZenScene(director, {0, 0, rect.w, rect.h}, 1, nullptr)
{
    fill(new ZenStage(director, rect, title, 0, shown));
}

// The size of 100 by 100 is provisional: the window has its own, which fill takes over.
ZenTopScene::ZenTopScene(ZenDirector* director, void* window) : ZenScene(director, {0, 0, 100, 100}, 1, nullptr)
{
    fill(new ZenStage(director, window));
}

ZenTopScene::ZenTopScene(ZenDirector* director, void* parentWindow, const Zen2dRect& rect, unsigned long shown) :
    ZenScene(director, {0, 0, rect.w, rect.h}, 1, nullptr)
{
    fill(new ZenStage(director, parentWindow, rect, shown));
}

// The copy gets a stage of its own, as large as the original's box, since a shared one would be
// deleted twice.
ZenTopScene::ZenTopScene(const ZenScene& scene) : ZenScene(scene)
{
    const Zen2dRect box = scene.bbox2d(nullptr);
    fill(new ZenStage(scene.director(), {0, 0, box.w, box.h}, "NoName", 0, 0));
}

void ZenTopScene::fill(ZenStage* stage)
{
    m_stage = stage;
    ZenFitActor(this, {0, 0, static_cast<unsigned int>(stage->width()), static_cast<unsigned int>(stage->height())});
    setDefaultAttachments(0);
    stage->append(this, 0);
}

ZenTopScene::~ZenTopScene()
{
    disconnect();
    auto* const stage = static_cast<ZenStage*>(m_stage.get());
    // A dying stage is already being deleted, so deleting it here would do so a second time.
    if (!stage || stage->isDying())
        return;
    stage->remove(this, 0); // hooks may close the window
    // Reads m_stage again instead of using the local pointer: if a hook has deleted the stage,
    // this is null and the delete does nothing.
    delete m_stage.get();
}

void ZenTopScene::show()
{
    if (m_stage)
        m_stage->show();
}

void ZenTopScene::hide()
{
    if (m_stage)
        m_stage->hide();
}

void ZenTopScene::onQuit(void (*function)(ZenView*, void*), void* data)
{
    if (m_stage)
        m_stage->onQuit(function, data);
}

void ZenTopScene::onExit(ZenExitCallback* callback)
{
    if (m_stage)
        static_cast<ZenStage*>(m_stage.get())->onExit(callback);
}
