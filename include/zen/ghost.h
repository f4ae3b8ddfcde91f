#pragma once

#include <zen/counted.h>
#include <zen/geometry2d.h>
#include <zen/watch.h>

#include <functional>
#include <memory>

class ZenActor;
class ZenBitmap;
class ZenCanvas;
class ZenCast;
class ZenColor;
class ZenFloatingPicture;
class ZenScene;
class ZenStage;

// What a role draws over a window during a drag, such as an outline or a rubber band. A ghost is drawn by exclusive or,
// so that drawing it again erases it. The stage or theater hides ghosts before anything changes, and shows them again
// after the redraw.
//
//     m_ghost.hide();
//     m_corner = newCorner;
//     m_ghost.show(stage, actor, [=, this] { drawOutline(stage); });
//
// Producers need no ghosts: the stage lets them draw after each redraw, see producer.h.
class ZenGhost {
public:
    ZenGhost();
    ~ZenGhost();
    ZenGhost(const ZenGhost&) = delete;
    ZenGhost& operator=(const ZenGhost&) = delete;

    // The function is called whenever the ghost appears or vanishes, and has to draw the same each time until hide().
    // The ghost also hides when the actor leaves its stage or theater, and when the scene is deleted.
    void show(ZenStage* stage, ZenActor* actor, std::function<void()> draw);
    void show(ZenScene* scene, ZenActor* actor, std::function<void()> draw);
    void hide();

    // A ghost that leaves the window gets one of its own: in the shape of what is drawn, above all others, and not felt
    // by the pointer.
    struct Picture {
        Zen2dRect area;                                                        // around its origin
        std::function<void(ZenCanvas* canvas, const Zen2dPoint& origin)> draw; // as usual, not by exclusive or
        const ZenColor* background; // of the edge, and where the shape has too many parts
        int edge = 0;               // in pixels, so that thin lines are seen everywhere
    };
    // The scene is null in a stage. The ghost only moves if the area is the same as before and nothing was redrawn
    // meanwhile.
    void show(ZenCast* cast, ZenActor* scene, ZenActor* actor, const Picture& picture, const Zen2dPoint& placeOnScreen);

    // For the function that show() gets: draws the actor itself, mapped by the matrix. Until hide(), each call draws
    // the actor as it looked at the first one.
    void drawActor(ZenCanvas* canvas, ZenActor* actor, const Zen2dMatrix& matrix);

private:
    friend class ZenActor;
    friend class ZenStage;
    friend class ZenTheater;

    void enter(ZenCast* cast, ZenActor* scene, ZenActor* actor);
    void show(ZenCast* cast, ZenActor* scene, ZenActor* actor, std::function<void()> draw);
    static void follow(); // called when anything begins or ends a change or a redraw
    template<class Concerns>
    static void hideThose(Concerns concerns);
    static void leave(const ZenActor* actor); // while it can still be drawn
    static void leave(const ZenCast* cast);
    void update();
    void paint(bool on);

    ZenWatch<ZenCast> m_cast;
    ZenWatch<ZenActor> m_actor, m_scene;
    const ZenCast* m_home = nullptr; // of the actor, which may be a part of another one
    std::function<void()> m_draw;
    bool m_painted = false;
    ZenUse<ZenBitmap> m_picture; // of the actor, with its place
    Zen2dPoint m_place;
    std::unique_ptr<ZenFloatingPicture> m_floating;
};
