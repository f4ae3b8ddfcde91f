// Ghosts follow the pointer over a scene. They are drawn over the picture by exclusive or, so that drawing a ghost a
// second time erases it.

#include "gl/scene_gl.h"

#include <zen/director.h>
#include <zen/ghost.h>
#include <zen/scene.h>
#include <zen/theater.h>
#include <zen/view.h>

#include <vector>

// Passes on the theater to which the scene is connected now, which is null for a scene without
// one.
void ZenGhost::show(ZenScene* scene, ZenActor* actor, std::function<void()> draw)
{
    show(scene->getTheater(), scene, actor, std::move(draw));
}

// With `noClip`, the ghost may reach beyond the scene's window: it is drawn on the screen itself.
template<class Draw>
void ZenScene::drawGhost(unsigned long noClip, Draw draw) const
{
    ZenView* const view = window();
    if (!view)
        return;
    wait(); // OpenGL and the server draw independently of each other
    if (!noClip) {
        const ZenDrawingScope drawing(view); // removes the clip of a redraw that is under way
        draw(*view, view->ghostMakeUp(), nullptr);
    } else {
        // The points of a ghost are in window coordinates. On the screen they must be moved by the
        // place of the window: with a window at (200, 100), the point (5, 7) is drawn at (205,
        // 107). Inside the window no matrix is needed, hence the null above.
        const Zen2dRect place = view->globalBBox();
        const Zen2dMatrix toScreen(Zen2dPoint(place.x, place.y));
        ZenMakeUp* const look = director()->defaultMakeUp();
        look->setMode(ZenDrawXor);
        look->setOverwrite(1);
        draw(*director()->screenCanvas(), look, &toScreen);
        // This make-up belongs to the director and is shared. Left in exclusive-or mode, it would
        // spoil whatever is drawn with it next.
        look->setMode(ZenDrawCopy);
        look->setOverwrite(0);
    }
    // The ghost has to be finished before OpenGL draws into the same window again.
    wait();
}

void ZenScene::lineGhost(const Zen2dPoint& from, const Zen2dPoint& to, unsigned long noClip) const
{
    drawGhost(noClip, [&](ZenCanvas& canvas, const ZenMakeUp* look, const Zen2dMatrix* matrix) {
        canvas.line(look, from, to, matrix);
    });
}

void ZenScene::polyLineGhost(const unsigned int count, const Zen2dPoint* points, unsigned long filled,
                             unsigned long noClip) const
{
    drawGhost(noClip, [&](ZenCanvas& canvas, const ZenMakeUp* look, const Zen2dMatrix* matrix) {
        canvas.polyLine(look, count, points, filled, matrix);
    });
}

void ZenScene::arcGhost(const Zen2dRect& ellipse, const float& from, const float& extent, unsigned long filled,
                        unsigned long noClip) const
{
    drawGhost(noClip, [&](ZenCanvas& canvas, const ZenMakeUp* look, const Zen2dMatrix* matrix) {
        canvas.arc(look, ellipse, from, extent, filled, matrix);
    });
}

void ZenScene::stringGhost(const Zen2dPoint& point, const char* text, int length, ZenPosition position,
                           unsigned long noClip) const
{
    drawGhost(noClip, [&](ZenCanvas& canvas, const ZenMakeUp* look, const Zen2dMatrix* matrix) {
        canvas.string(look, point, text, length, position, -1, matrix);
    });
}

void ZenScene::bezierGhost(unsigned int count, const Zen2dPoint* control, unsigned long closed,
                           unsigned long noClip) const
{
    drawGhost(noClip, [&](ZenCanvas& canvas, const ZenMakeUp* look, const Zen2dMatrix* matrix) {
        canvas.bezier(look, count, control, closed, matrix);
    });
}

void ZenScene::rectangleGhost(const Zen2dRect& rect, unsigned long filled, unsigned long noClip) const
{
    drawGhost(noClip, [&](ZenCanvas& canvas, const ZenMakeUp* look, const Zen2dMatrix* matrix) {
        canvas.rectangle(look, rect, filled, matrix);
    });
}

// No edge may be drawn twice: it would vanish.
void ZenScene::boxGhost(const Zen2dPoint* p, unsigned long noClip) const
{
    // Corners 0 to 3 are one face and 4 to 7 the opposite one, with 0 joined to 4, 1 to 5, 2 to 6
    // and 3 to 7. The outline is drawn in one go; lines holds pairs of corners for the edges that
    // are left.
    std::vector<int> outline, lines;
    // Seen straight on, both faces coincide, so the four edges of one of them are enough.
    if (p[4] == p[0]) {
        outline = {0, 3, 2, 1, 0};
    } else if (p[0].x == p[4].x && p[0].y < p[4].y) {
        outline = {4, 1, 2, 7, 4};
        lines = {5, 6, 0, 3};
    } else if (p[0].x == p[4].x) {
        outline = {0, 5, 6, 3, 0};
        lines = {4, 7, 1, 2};
    } else {
        // The general case: one face, the edge 0-4 and the other face make nine edges, and the
        // three pairs below complete the twelve.
        outline = {0, 1, 2, 3, 0, 4, 5, 6, 7, 4};
        lines = {3, 7, 2, 6, 1, 5};
    }
    std::vector<Zen2dPoint> points;
    for (const int corner : outline)
        points.push_back(p[corner]);
    drawGhost(noClip, [&](ZenCanvas& canvas, const ZenMakeUp* look, const Zen2dMatrix* matrix) {
        canvas.polyLine(look, static_cast<unsigned int>(points.size()), points.data(), 0, matrix);
        for (std::size_t i = 0; i < lines.size(); i += 2)
            canvas.line(look, p[lines[i]], p[lines[i + 1]], matrix);
    });
}

// No matrix of the scene is applied here, so the corners must already be mapped to the window.
// Their order must be the one that the 2D version expects.
void ZenScene::boxGhost(const Zen3dPoint* corners, unsigned long noClip) const
{
    Zen2dPoint seen[8];
    for (int i = 0; i < 8; ++i)
        seen[i] = corners[i].to2dPoint();
    boxGhost(seen, noClip);
}
