#include "display/ghost_pause.h"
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

// The windows around those that change now, where null is the screen. Never deleted either.
std::vector<const ZenView*>& changing()
{
    static std::vector<const ZenView*>* const windows = new std::vector<const ZenView*>;
    return *windows;
}

unsigned long lateChanges = 0;

} // namespace

ZenGhostPause::ZenGhostPause(const ZenView* changed)
{
    lateChanges += changed->isTopLevel() && !(changed->properties() & ZenOverrideRedirect);
    changing().push_back(changed->parent());
    ZenGhost::follow();
}

ZenGhostPause::ZenGhostPause()
{
    changing().push_back(nullptr);
    ZenGhost::follow();
}

ZenGhostPause::~ZenGhostPause()
{
    changing().pop_back();
    ZenGhost::follow();
}

unsigned long ZenGhostPause::late()
{
    return lateChanges;
}

ZenGhost::ZenGhost() = default;

ZenGhost::~ZenGhost()
{
    hide();
}

void ZenGhost::show(ZenStage* stage, ZenActor* actor, std::function<void()> draw, Over over,
                    const std::optional<Zen2dRect>& area)
{
    show(stage, nullptr, actor, std::move(draw), over, area);
}

void ZenGhost::show(ZenCast* cast, ZenActor* scene, ZenActor* actor, std::function<void()> draw, Over over,
                    const std::optional<Zen2dRect>& area)
{
    hide();
    m_cast = cast;
    m_scene = scene;
    m_actor = actor;
    m_home = actor->home();
    m_draw = std::move(draw);
    m_over = over;
    m_area = area;
    m_corners.clear();
    shownGhosts().push_back(this);
    update();
}

void ZenGhost::hide()
{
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

// A ghost inside the window vanishes with the window, so only ghosts on the whole screen are hidden.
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

bool ZenGhost::isInTheWay()
{
    if (m_over == Over::Window)
        return m_cast->isBusy();
    const auto isOverView = [this](const ZenView* view) {
        return !view || !m_area || placeOf(view).intersects(*m_area);
    };
    const auto isOverCast = [&](const ZenCast* cast) {
        if (!cast->isBusy())
            return false;
        const std::vector<ZenView*> views = cast->views();
        return std::any_of(views.begin(), views.end(), isOverView);
    };
    return std::any_of(changing().begin(), changing().end(), isOverView) ||
           std::any_of(ZenCast::all().begin(), ZenCast::all().end(), isOverCast);
}

// On the screen. Windows tell when they move, but not when the window of another program moves that holds them. So the
// server is asked, but only once for each place of the ghost: some views change all the time.
Zen2dRect ZenGhost::placeOf(const ZenView* view)
{
    Zen2dRect place = view->bbox();
    Zen2dPoint corner; // of what is around the view
    if (view->parent()) {
        corner = placeOf(view->parent());
    } else {
        const auto [known, isNew] = m_corners.try_emplace(view);
        if (isNew) {
            const Zen2dRect seen = view->globalBBox();
            known->second = {seen.x - place.x, seen.y - place.y};
        }
        corner = known->second;
    }
    place.x += corner.x;
    place.y += corner.y;
    return place;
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
