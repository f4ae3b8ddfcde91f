#include "display/floating_picture.h"
#include "stage/quiet.h"

#include <zen/actor.h>
#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/ghost.h>
#include <zen/makeup.h>
#include <zen/stage.h>

#include <algorithm>
#include <utility>
#include <vector>

namespace {

// Never deleted, because roles may use the list even after the end of main().
std::vector<ZenGhost*>& shownGhosts()
{
    static std::vector<ZenGhost*>* const ghosts = new std::vector<ZenGhost*>;
    return *ghosts;
}

unsigned long changes = 0;

} // namespace

ZenGhost::ZenGhost() = default;

ZenGhost::~ZenGhost()
{
    hide();
}

void ZenGhost::show(ZenStage* stage, ZenActor* actor, std::function<void()> draw)
{
    show(stage, nullptr, actor, std::move(draw));
}

void ZenGhost::enter(ZenCast* cast, ZenActor* scene, ZenActor* actor)
{
    hide();
    m_cast = cast;
    m_scene = scene;
    m_actor = actor;
    m_home = actor->home();
    shownGhosts().push_back(this);
}

void ZenGhost::show(ZenCast* cast, ZenActor* scene, ZenActor* actor, std::function<void()> draw)
{
    enter(cast, scene, actor);
    m_draw = std::move(draw);
    update();
}

// The actor may draw itself in its own way, and leave, or delete itself.
void ZenGhost::show(ZenCast* cast, ZenActor* scene, ZenActor* actor, const Picture& picture, const Zen2dPoint& place)
{
    if (!cast) // the scene has left its theater
        return hide();
    const ZenUndamaged undamaged;
    std::unique_ptr<ZenFloatingPicture> floating = std::move(m_floating);
    enter(cast, scene, actor);
    if (!floating)
        floating = std::make_unique<ZenFloatingPicture>(cast->director());
    floating->show(picture, place, changes);
    m_floating = std::move(floating);
    update();
}

void ZenGhost::hide()
{
    m_floating = nullptr;
    if (!std::erase(shownGhosts(), this))
        return;
    const bool exists = m_cast && !m_cast->isDying();
    if (exists && m_actor)
        paint(false);
    const bool isLeft = std::exchange(m_painted, false);
    m_draw = nullptr;
    m_picture = nullptr;
    if (!exists || !isLeft)
        return;
    // Without its actor, the ghost cannot be erased by drawing it again, so everything is redrawn. Hooks of this redraw
    // may delete the ghost.
    ZenCast* const cast = m_cast.get();
    cast->beginDrawing();
    cast->invalidateAll();
    cast->flushDrawing(1);
}

void ZenGhost::follow()
{
    ++changes;
    std::vector<ZenGhost*>& ghosts = shownGhosts();
    // A ghost that is hidden leaves the list.
    for (std::size_t i = ghosts.size(); i-- > 0; i = std::min(i, ghosts.size()))
        ghosts[i]->update();
}

template<class Concerns>
void ZenGhost::hideThose(Concerns concerns)
{
    std::vector<ZenGhost*>& ghosts = shownGhosts();
    for (std::size_t i = ghosts.size(); i-- > 0; i = std::min(i, ghosts.size()))
        if (concerns(*ghosts[i]))
            ghosts[i]->hide();
}

void ZenGhost::leave(const ZenActor* actor)
{
    hideThose([=](const ZenGhost& ghost) { return ghost.m_actor.get() == actor || ghost.m_scene.get() == actor; });
}

// A ghost inside the window vanishes with the window, so only the others are hidden.
void ZenGhost::leave(const ZenCast* cast)
{
    hideThose([=](const ZenGhost& ghost) { return ghost.m_cast.get() == cast && ghost.m_floating; });
}

void ZenGhost::update()
{
    if (!m_cast || m_cast->isDying() || !m_actor || m_actor->home() != m_home)
        return hide();
    if (m_draw)
        paint(!m_cast->isBusy());
}

void ZenGhost::paint(bool on)
{
    if (on == m_painted)
        return;
    m_painted = on;
    const ZenUndamaged undamaged;
    m_draw();
}

// The picture holds the pixels that exclusive or has changed. With it, the ghost can be erased even if the actor looks
// different by then.
void ZenGhost::drawActor(ZenCanvas* canvas, ZenActor* actor, const Zen2dMatrix& matrix)
{
    const auto copy = [](ZenCanvas* to, const ZenBitmap* picture, const Zen2dPoint& place) {
        ZenDirector* const director = to->director();
        ZenMakeUp* const look = director->defaultMakeUp();
        look->setMode(ZenDrawXor);
        look->setOverwrite(to == director->rootCanvas());
        const ZenDrawingScope drawing(to);
        to->bitblit(look, picture,
                    {0, 0, static_cast<unsigned int>(picture->width()), static_cast<unsigned int>(picture->height())},
                    place, 0, nullptr);
        look->setMode(ZenDrawCopy);
        look->setOverwrite(0);
    };
    if (m_picture)
        return copy(canvas, m_picture, m_place);

    Zen2dRect area = actor->paintedBox(&matrix).grown(1); // lines cover the right and bottom edges of their boxes
    area.intersection({0, 0, static_cast<unsigned int>(canvas->width()), static_cast<unsigned int>(canvas->height())});
    if (!area.w || !area.h)
        return;
    const ZenUse<ZenBitmap> picture(new ZenBitmap(canvas, area.w, area.h, canvas->depth()));
    copy(picture, picture, {0, 0}); // a picture combined with itself becomes empty
    Zen2dMatrix there = matrix;
    there.shift({-area.x, -area.y});
    const ZenDrawMode mode = actor->makeUp()->mode();
    actor->setMode(ZenDrawXor);
    {
        const ZenDrawingScope drawing(picture);
        actor->draw2d(picture, &there);
    }
    actor->setMode(mode);
    copy(canvas, picture, area);
    if (m_draw) { // otherwise nobody will call hide()
        m_picture = picture;
        m_place = area;
    }
}
