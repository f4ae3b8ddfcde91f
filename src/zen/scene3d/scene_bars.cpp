// The scroll bars of a scene show where its contents are. They do not move the contents.

#include <zen/scene.h>
#include <zen/theater.h>

namespace {

// Unites the mapped box of the contents with the view, so that the bars also span the whole window
// when the contents are smaller than it. The hook keeps how far the window's origin lies from the
// left and upper edge of that area: an area that begins at x = -30 gives originX = 30.
Zen2dRect findMappedContents(const ZenTheater* theater, const ZenScene* scene, ZenFrameTheaterHook& hook)
{
    const Zen2dRect contents = theater->contentsBBoxMapped(scene).extendBy(scene->viewRect());
    hook.originX = -long(contents.x);
    hook.originY = -long(contents.y);
    return contents;
}

} // namespace

void ZenFrameTheaterHook::contents()
{
    m_scene->adjustScrollBars();
}

void ZenFrameTheaterHook::orientation(const ZenCamera* camera)
{
    // A theater tells its hooks about the cameras of all its scenes. Only this scene's own camera
    // can move its bars.
    if (camera->owner() == m_scene)
        m_scene->adjustScrollBars();
}

void ZenFrameTheaterHook::mapping(const ZenCamera* camera)
{
    orientation(camera);
}

unsigned long ZenFrameTheaterHook::deletedByTheater() const
{
    // The scene owns the hook through m_theaterHook, so the theater must not delete it too.
    return 0;
}

void ZenScene::installTheaterHook(ZenTheater* theater)
{
    if (!theater) {
        // Asks the hook for its theater, because ZenTheater::disconnect() has already cleared
        // m_theater when it calls this.
        if (m_theaterHook && m_theaterHook->theater())
            m_theaterHook->theater()->remove(m_theaterHook.get());
        m_theaterHook.reset();
    } else if (!m_theaterHook && (verticalScrollBar() || horizontalScrollBar())) {
        m_theaterHook = std::make_unique<ZenFrameTheaterHook>(this);
        theater->install(m_theaterHook.get());
    }
}

unsigned long ZenScene::showScrollBars(unsigned long horizontal, unsigned long vertical, ZenPosition horizontalSide,
                                       ZenPosition verticalSide, unsigned short width)
{
    const ZenWatch<ZenActor> exists(this);
    if (!ZenFrame::showScrollBars(horizontal, vertical, horizontalSide, verticalSide, width))
        return 0;
    if (exists && m_theater) {
        installTheaterHook(m_theater);
        adjustScrollBars();
    }
    return 1;
}

void ZenScene::adjustScrollBars()
{
    if (m_theater && window())
        adjustScrollBars(m_theater, this);
}

void ZenScene::adjust()
{
    if (m_theater && window())
        adjustStage(m_theater, this);
}

void ZenScene::adjustScrollBars(ZenTheater* theater, const ZenScene* scene)
{
    if (m_theaterHook)
        setBars(findMappedContents(theater, scene, *m_theaterHook), scene->viewRect());
}

void ZenScene::adjustStage(ZenTheater* theater, const ZenScene* scene)
{
    // Only the origin in the hook is brought up to date; the bars stay as they are.
    if (m_theaterHook)
        findMappedContents(theater, scene, *m_theaterHook);
}
