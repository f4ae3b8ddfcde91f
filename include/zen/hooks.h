#pragma once

#include <zen/list.h>

class Zen2dMatrix;
class Zen2dRegion;
class ZenActor;
class ZenCallback;
class ZenCamera;
class ZenCanvas;
class ZenProducer;
class ZenScene;
class ZenStage;
class ZenTheater;

// Observers of a stage or a theater, which deletes its hooks with itself unless deletedByStage() or deletedByTheater()
// returns 0. When it is called, a hook may remove itself and others, and delete actors, the window and the director.
// Only invalidateActorCall() comes in the middle of a change, when a hook may change nothing.

class ZenStageHook {
public:
    ZenStageHook() = default;
    virtual ~ZenStageHook(); // leaves its stage
    ZenStageHook(const ZenStageHook&) = delete;
    ZenStageHook& operator=(const ZenStageHook&) = delete;

    // Before and after the grid, the layers and the focus are drawn. The canvas is the window or a buffer.
    virtual void beforeDraw(const ZenCanvas* canvas, const Zen2dMatrix* transformer, const Zen2dRegion* region);
    virtual void afterDraw(const ZenCanvas* canvas, const Zen2dMatrix* transformer, const Zen2dRegion* region);

    // After changes.
    virtual void producer(ZenProducer* now, ZenProducer* before);
    virtual void transformer(const Zen2dMatrix* now, const Zen2dMatrix* before);
    virtual void contents();
    virtual void stageResized();

    // After a buffer was copied to the window.
    virtual void afterCopy(const ZenCanvas* buffer, const Zen2dMatrix* transformer, const Zen2dRegion* region);

    virtual void invalidateActorCall(const ZenActor* actor); // the place of the actor will be redrawn
    virtual unsigned long deletedByStage() const;

    ZenStage* stage() const { return m_stage; } // null when the hook is not installed

private:
    friend class ZenStage;

    ZenStage* m_stage = nullptr;
};

class ZenTheaterHook {
public:
    ZenTheaterHook() = default;
    virtual ~ZenTheaterHook();
    ZenTheaterHook(const ZenTheaterHook&) = delete;
    ZenTheaterHook& operator=(const ZenTheaterHook&) = delete;

    // Before and after the actors are drawn. What a hook changes afterwards is drawn in the end, each scene once more;
    // what it changes there after that waits for the next redraw.
    virtual void beforeDraw(const ZenScene* scene, const Zen2dRegion* region);
    virtual void afterDraw(const ZenScene* scene, const Zen2dRegion* region);
    virtual void producer(ZenProducer* now, ZenProducer* before);
    virtual void contents();
    virtual void orientation(const ZenCamera* camera);
    virtual void mapping(const ZenCamera* camera);
    virtual unsigned long doNotOptimizeSceneReDraws(const ZenScene* scene); // 1: redrawn whole each time
    virtual void afterCopy(const ZenScene* scene, const Zen2dRegion* region);
    virtual unsigned long deletedByTheater() const;

    ZenTheater* theater() const { return m_theater; }

private:
    friend class ZenTheater;

    ZenTheater* m_theater = nullptr;
};

extern unsigned long ZenAllowHooksUpdated;        // 0: stages tell their hooks nothing
extern unsigned long ZenAllowCallContentsChanged; // 0: stages and theaters do not tell of changed contents

// Callbacks by name, as stages and theaters keep them. Registering a name again hides the earlier callback until
// removeCallback().
class ZenNamedCallbacks {
public:
    ZenNamedCallbacks() = default;
    ~ZenNamedCallbacks();

    void registerCallback(const char* name, ZenCallback* callback); // null takes the callback away
    ZenCallback* getCallback(const char* name) const;
    unsigned long removeCallback(const char* name);
    unsigned long callCallback(ZenActor* actor) const; // the callback of the actor's callback name, or the actor's own
    void clear();

private:
    ZenAList m_callbacks; // from ZenKey
};
