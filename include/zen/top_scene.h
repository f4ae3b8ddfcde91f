#pragma once

#include <zen/scene.h>

class ZenExitCallback;

// A scene that fills a window of its own. Deleting the scene deletes the window, and the reverse.
class ZenTopScene : public ZenScene {
public:
    ZenTopScene(ZenDirector* director, const Zen2dRect& rect, const char* title, unsigned long shown);
    ZenTopScene(ZenDirector* director, void* window); // in a window that exists
    ZenTopScene(ZenDirector* director, void* parentWindow, const Zen2dRect& rect, unsigned long shown);
    explicit ZenTopScene(const ZenScene& scene); // a copy, not shown yet
    ZenTopScene(const ZenTopScene& other) : ZenTopScene(static_cast<const ZenScene&>(other)) {}
    ~ZenTopScene() override;

    void show() override;
    void hide() override;
    void onQuit(void (*function)(ZenView*, void*), void* data) override;
    virtual void onExit(ZenExitCallback* callback);

private:
    void fill(ZenStage* stage);

    ZenWatch<ZenView> m_stage;
};
