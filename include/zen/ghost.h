#pragma once

#include <zen/counted.h>
#include <zen/geometry2d.h>
#include <zen/watch.h>

#include <functional>
#include <optional>
#include <unordered_map>

class ZenActor;
class ZenBitmap;
class ZenCanvas;
class ZenCast;
class ZenScene;
class ZenStage;
class ZenView;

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
    enum class Over { Window, Screen }; // the screen is the director's root canvas

    ZenGhost();
    ~ZenGhost();
    ZenGhost(const ZenGhost&) = delete;
    ZenGhost& operator=(const ZenGhost&) = delete;

    // The function is called whenever the ghost appears or vanishes, and has to draw the same each time until hide().
    // The ghost also hides when the actor leaves its stage or theater, and when the scene is deleted. Over the screen,
    // it vanishes whenever anything is drawn; if it says which area it covers, only when something is drawn there.
    void show(ZenStage* stage, ZenActor* actor, std::function<void()> draw, Over over = Over::Window,
              const std::optional<Zen2dRect>& area = {});
    void show(ZenScene* scene, ZenActor* actor, std::function<void()> draw, Over over = Over::Window,
              const std::optional<Zen2dRect>& area = {});
    void hide();

    // For the function that show() gets: draws the actor itself, mapped by the matrix. Until hide(), each call draws
    // the actor as it looked at the first one.
    void drawActor(ZenCanvas* canvas, ZenActor* actor, const Zen2dMatrix& matrix);

private:
    friend class ZenActor;
    friend class ZenGhostPause;
    friend class ZenStage;
    friend class ZenTheater;

    void show(ZenCast* cast, ZenActor* scene, ZenActor* actor, std::function<void()> draw, Over over,
              const std::optional<Zen2dRect>& area);
    static void follow(); // called when a stage or a theater begins or ends a change or a redraw
    template<class Concerns>
    static void hideThose(Concerns concerns);
    static void leave(const ZenActor* actor); // while it can still be drawn
    static void leave(const ZenCast* cast);
    void update();
    void paint(bool on);
    bool isInTheWay();
    Zen2dRect placeOf(const ZenView* view);

    ZenWatch<ZenCast> m_cast;
    ZenWatch<ZenActor> m_actor, m_scene;
    const ZenCast* m_home = nullptr; // of the actor, which may be a part of another one
    std::function<void()> m_draw;
    Over m_over = Over::Window;
    std::optional<Zen2dRect> m_area;                          // on the screen
    std::unordered_map<const ZenView*, Zen2dPoint> m_corners; // of the windows of other programs that hold ours
    bool m_painted = false;
    ZenUse<ZenBitmap> m_picture; // of the actor, with its place
    Zen2dPoint m_place;
};
