// How the world is mapped to the screen.

#include "gl/scene_gl.h"

#include <zen/report.h>
#include <zen/scene.h>
#include <zen/view.h>

// Leaves x and y alone and reverses z. Invariant actors are mapped with this in place of the
// camera, so they stay put when the camera moves.
const Zen3dMatrix ZenScene::_invariantProjection(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, -1, 0, 0, 0, 0, 1);

Zen2dRect ZenScene::viewRect() const
{
    // An off-screen scene has no window; its own box gives the size, moved to the origin.
    if (isOffScreenRenderer()) {
        const Zen2dRect box = bbox2d(nullptr);
        return {0, 0, box.w, box.h};
    }
    const ZenView* const view = window();
    return view ? Zen2dRect(0, 0, static_cast<unsigned int>(view->width()), static_cast<unsigned int>(view->height()))
                : Zen2dRect();
}

void ZenScene::computeWorldScene()
{
    if (!drawingCanvas())
        return;
    const Zen2dRect view = viewRect();
    const auto width = static_cast<float>(view.w), height = static_cast<float>(view.h);
    // The porthole is kept as shares of the view with y counted upwards, while window coordinates
    // count downwards. With a height of 400, y = 0.25 and h = 0.75, port.y is 100 and port.h is
    // 300; the centre lies at 400 - 100 - 150 = 150, so the port covers rows 0 to 300.
    Zen3dRect port(m_porthole.x * width, m_porthole.y * height, m_porthole.w * width, m_porthole.h * height);
    const ZenCamera& camera = *currentCamera();
    if (camera.ratio())
        port = port.square(0);
    // A port without area would give matrices that have no inverse. The previous matrices stay in
    // use.
    if (port.w <= 0 || port.h <= 0) {
        ZenError("ZenScene::computeWorldScene : Bad viewport.\n");
        return;
    }
    const Zen3dMatrix toWindow(port.w / 2, 0, 0, port.x + port.w / 2,           //
                               0, -port.h / 2, 0, height - port.y - port.h / 2, //
                               0, 0, 0.5f, 0.5f,                                //
                               0, 0, 0, 1);
    // Read from right to left: the camera is oriented, then projected, then fitted to the window.
    m_worldToScreen = toWindow * camera.mapping() * camera.orientation();
    m_invariantToScreen = toWindow * _invariantProjection;
    if (!m_worldToScreen.inverse(m_screenToWorld))
        ZenPrint("ZenScene::computeWorldScene: Internal warning (inverse).\n");
    if (!m_invariantToScreen.inverse(m_screenToInvariant))
        ZenPrint("ZenScene::computeWorldScene: Internal warning (inverse I).\n");
    toWindow.inverse(m_screenToDevice);
    m_gl->viewportIsOld = true;
}

unsigned long ZenScene::porthole(const Zen2dRect& rect)
{
    if (!drawingCanvas())
        return 0;
    endRendering();
    const Zen2dRect view = viewRect();
    // An empty view counts as fully covered, which avoids a division by zero.
    const auto part = [](unsigned int size, unsigned int all) {
        return all ? static_cast<float>(size) / static_cast<float>(all) : 1;
    };
    const float w = part(rect.w, view.w), h = part(rect.h, view.h);
    if (w > 1 || h > 1) {
        ZenError("ZenScene::porthole : Porthole outbound [0..1] ");
        return static_cast<unsigned long>(ZenError(" (x=%f, y=%f, w=%f, h=%f) \n", 0.0, 1.0 - h, double(w), double(h)));
    }
    // Only the size of the rectangle counts; the porthole sits in the upper left corner. A height
    // of 300 in a view of 400 gives h = 0.75 and y = 0.25.
    m_porthole = {0, 1 - h, w, h};
    computeWorldScene();
    return 1;
}

void ZenScene::levelOfDetail(const ZenActor* actor, float& screenShare, float& visibleShare) const
{
    screenShare = visibleShare = 0;
    if (!drawingCanvas())
        return;
    Zen2dRegion region;
    actor->bboxToScene(region, &toScreen(actor), 0);
    const Zen2dRect view = viewRect(), box = region.box;
    Zen2dRect seen = view;
    seen.intersection(box);
    const auto area = [](const Zen2dRect& rect) { return static_cast<float>(rect.w) * static_cast<float>(rect.h); };
    if (!region.intersects(view) || area(seen) <= 0 || area(view) <= 0)
        return;
    // For a view of 400 x 300 and a box of 200 x 300 that is half outside, 100 x 300 are seen: the
    // screen share is 0.25 and the visible share 0.5. The test above has ruled out areas of zero.
    screenShare = area(seen) / area(view);
    visibleShare = area(seen) / area(box);
}
