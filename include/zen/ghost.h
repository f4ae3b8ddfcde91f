#pragma once

#include <zen/counted.h>
#include <zen/geometry2d.h>
#include <zen/watch.h>

#include <functional>

class ZenActor;
class ZenBitmap;
class ZenCanvas;
class ZenCast;
class ZenScene;
class ZenStage;

// What a role draws over a window while it drags: an outline, a rubber band. It is drawn by exclusive or, so that
// drawing it again erases it. The stage or theater takes it away before anything changes and puts it back after the
// redraw: no redraw cuts it, and nothing of it stays.
//
//     m_ghost.hide();
//     m_corner = newCorner;
//     m_ghost.show(stage, actor, [=, this] { drawOutline(stage); });
//
// Producers need none: the stage has them draw after each redraw, see producer.h.
class ZenGhost {
public:
    enum class Over { Window, Screen }; // on the director's root canvas, where redraws of any window meet it

    ZenGhost();
    ~ZenGhost();
    ZenGhost(const ZenGhost&) = delete;
    ZenGhost& operator=(const ZenGhost&) = delete;

    // The function is called whenever the ghost appears or vanishes. It has to draw the same until hide(), which also
    // comes by itself when the actor leaves the stage, and when the scene goes.
    void show(ZenStage* stage, ZenActor* actor, std::function<void()> draw, Over over = Over::Window);
    void show(ZenScene* scene, ZenActor* actor, std::function<void()> draw, Over over = Over::Window);
    void hide();

    // For the function: the actor itself, mapped by the matrix. Until hide() it looks as it did the first time.
    void drawActor(ZenCanvas* canvas, ZenActor* actor, const Zen2dMatrix& matrix);

private:
    friend class ZenActor;
    friend class ZenStage;
    friend class ZenTheater;

    void show(ZenCast* cast, ZenActor* scene, ZenActor* actor, std::function<void()> draw, Over over);
    static void follow(); // a stage or a theater begins or ends to change or to be redrawn
    template<class Concerns>
    static void hideThose(Concerns concerns);
    static void leave(const ZenActor* actor); // while it can still be drawn
    static void leave(const ZenCast* cast);
    void update();
    void paint(bool on);
    bool isInTheWay() const;

    ZenWatch<ZenCast> m_cast;
    ZenWatch<ZenActor> m_actor, m_scene;
    const ZenCast* m_home = nullptr; // of the actor, which may be a part of another one
    std::function<void()> m_draw;
    Over m_over = Over::Window;
    bool m_painted = false;
    ZenUse<ZenBitmap> m_picture; // of the actor, with its place
    Zen2dPoint m_place;
};
