// The scroll bars of a scene show where its contents lie. They do not move it.

#include <zen/scene.h>
#include <zen/theater.h>

namespace {

class SceneBarsHook : public ZenTheaterHook {
public:
    explicit SceneBarsHook(ZenScene* scene) : m_scene(scene) {}

    void contents() override { m_scene->adjustScrollBars(); }
    void orientation(const ZenCamera* camera) override
    {
        if (camera->owner() == m_scene)
            m_scene->adjustScrollBars();
    }
    unsigned long deletedByTheater() const override { return 0; }

private:
    ZenScene* const m_scene;
};

} // namespace

void ZenScene::installTheaterHook(ZenTheater* theater)
{
    if (!theater) {
        if (m_theaterHook && m_theaterHook->theater())
            m_theaterHook->theater()->remove(m_theaterHook.get());
        m_theaterHook.reset();
    } else if (!m_theaterHook && (verticalScrollBar() || horizontalScrollBar())) {
        m_theaterHook = std::make_unique<SceneBarsHook>(this);
        theater->install(m_theaterHook.get());
    }
}

void ZenScene::adjustScrollBars()
{
    if (!m_theaterHook || !m_theater || !window())
        return;
    const Zen2dRect visible = viewRect();
    setBars(m_theater->contentsBBoxMapped(this).extendBy(visible), visible);
}

void ZenScene::adjust() {}
