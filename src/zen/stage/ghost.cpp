#include "stage/quiet.h"

#include <zen/actor.h>
#include <zen/ghost.h>
#include <zen/stage.h>

#include <algorithm>
#include <vector>

namespace {

// Never deleted: roles die whenever their owners like.
std::vector<ZenGhost*>& shownGhosts()
{
    static std::vector<ZenGhost*>* const ghosts = new std::vector<ZenGhost*>;
    return *ghosts;
}

} // namespace

ZenGhost::ZenGhost() = default;

void ZenGhost::show(ZenStage* stage, ZenActor* actor, std::function<void()> draw, Over over)
{
    show(stage, nullptr, actor, std::move(draw), over);
}

void ZenGhost::show(ZenCast* cast, ZenActor* scene, ZenActor* actor, std::function<void()> draw, Over over)
{
    hide();
    m_cast = cast;
    m_scene = scene;
    m_actor = actor;
    m_home = actor->home();
    m_draw = std::move(draw);
    m_over = over;
    shownGhosts().push_back(this);
    update();
}

void ZenGhost::hide()
{
    if (!std::erase(shownGhosts(), this))
        return;
    if (m_cast && !m_cast->isDying())
        paint(false);
    m_painted = false;
    m_draw = nullptr;
}

void ZenGhost::follow()
{
    std::vector<ZenGhost*>& ghosts = shownGhosts();
    for (std::size_t i = ghosts.size(); i-- > 0;) // one that goes leaves the list
        ghosts[i]->update();
}

template<class Concerns>
void ZenGhost::hideThose(Concerns concerns)
{
    std::vector<ZenGhost*>& ghosts = shownGhosts();
    for (std::size_t i = ghosts.size(); i-- > 0;)
        if (concerns(*ghosts[i]))
            ghosts[i]->hide();
}

void ZenGhost::leave(const ZenActor* actor)
{
    hideThose([=](const ZenGhost& ghost) { return ghost.m_actor.get() == actor || ghost.m_scene.get() == actor; });
}

// What is over its own window goes with that.
void ZenGhost::leave(const ZenCast* cast)
{
    hideThose([=](const ZenGhost& ghost) { return ghost.m_cast.get() == cast && ghost.m_over == Over::Screen; });
}

void ZenGhost::update()
{
    if (!m_cast || m_cast->isDying() || !m_actor || m_actor->home() != m_home)
        return hide();
    paint(!isInTheWay());
}

bool ZenGhost::isInTheWay() const
{
    if (m_over == Over::Window)
        return m_cast->isBusy();
    return std::any_of(ZenCast::all().begin(), ZenCast::all().end(),
                       [](const ZenCast* cast) { return cast->isBusy(); });
}

void ZenGhost::paint(bool on)
{
    if (on == m_painted)
        return;
    m_painted = on;
    if (m_actor) {
        const ZenUndamaged undamaged;
        m_draw();
    } else { // and nobody can draw it again
        m_cast->beginDrawing();
        m_cast->invalidateAll();
        m_cast->flushDrawing(1);
    }
}
