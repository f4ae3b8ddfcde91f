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

void ZenGhost::show(ZenStage* stage, ZenActor* actor, std::function<void()> draw, Over over)
{
    hide();
    m_stage = stage;
    m_actor = actor;
    m_home = actor->getStage();
    m_draw = std::move(draw);
    m_over = over;
    shownGhosts().push_back(this);
    update();
}

void ZenGhost::hide()
{
    if (!std::erase(shownGhosts(), this))
        return;
    if (m_stage && !m_stage->isDying())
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
    hideThose([=](const ZenGhost& ghost) { return ghost.m_actor.get() == actor; });
}

// What is over its own window goes with that.
void ZenGhost::leave(const ZenStage* stage)
{
    hideThose([=](const ZenGhost& ghost) { return ghost.m_stage.get() == stage && ghost.m_over == Over::Screen; });
}

void ZenGhost::update()
{
    if (!m_stage || m_stage->isDying() || !m_actor || m_actor->getStage() != m_home)
        return hide();
    paint(!isInTheWay());
}

bool ZenGhost::isInTheWay() const
{
    const auto isBusy = [](const ZenStage* stage) { return stage->isDrawing() || stage->m_redraws; };
    if (m_over == Over::Stage)
        return isBusy(m_stage.get());
    return std::any_of(ZenCast::all().begin(), ZenCast::all().end(), [&](const ZenCast* cast) {
        const auto* const stage = dynamic_cast<const ZenStage*>(cast);
        return stage && isBusy(stage);
    });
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
        m_stage->redrawWindow();
    }
}
