/*
 * Builds square grids of points as walls and joins six of them with a filled box into a room. A
 * wall computes its points in its constructor and keeps them in one mesh, from which both drawing
 * and the bounding volume are taken. The room owns its walls and its box and calls them directly
 * for drawing and measuring. A wall without a mesh, or a room without a box, draws nothing and has
 * an empty volume.
 */
#include <zen/scene.h>
#include <zen/stream.h>
#include <zen/walls3d.h>

#include <algorithm>

static const zeninitZen3dWall wallRegistration("Zen3dWall", "Zen3dActor");
static const zeninitZen3dWalls roomRegistration("Zen3dWalls", "Zen3dActor");

namespace {

// The axis that the plane lacks stays 0: with ZenWallXZ, u = 0.25 and v = 0.5 give {0.25, 0, 0.5}.
Zen3dVector inPlane(ZenWallAxis axis, float u, float v)
{
    switch (axis) {
    case ZenWallXY:
        return {u, v, 0};
    case ZenWallXZ:
        return {u, 0, v};
    case ZenWallYZ:
        return {0, u, v};
    }
    return {};
}

} // namespace

// Walls.

Zen3dWall::Zen3dWall(ZenDirector* director, const Zen3dPoint& origin, unsigned int cells, const float& step,
                     ZenWallAxis axis, ZenMakeUp* makeUp) :
    ZenActorClass(director, makeUp)
{
    cells = std::max(cells, 1u);
    // Each side has one point more than cells: 4 cells need 5 * 5 = 25 points. A count of 0 was
    // raised to 1, so there are at least 4 points.
    const unsigned int count = (cells + 1) * (cells + 1);
    auto* const points = new Zen3dPoint[count];
    Zen3dPoint* point = points;
    float v = 0;
    for (unsigned int row = 0; row <= cells; ++row, v += step) {
        float u = 0;
        for (unsigned int column = 0; column <= cells; ++column, u += step)
            *point++ = origin + inPlane(axis, u, v);
    }
    m_grid = std::make_unique<ZenSeries>(QuadMesh, cells, cells);
    m_grid->setNonIndexed(new ZenShare(count, points, 1, 1), nullptr, nullptr, nullptr, nullptr);
}

Zen3dWall::Zen3dWall(const Zen3dWall& other) :
    ZenActorClass(other), m_grid(other.m_grid ? other.m_grid->copy() : nullptr)
{
}

Zen3dWall::~Zen3dWall()
{
    // Done while m_grid still exists and virtual calls still reach this class.
    leaveContainer();
}

void Zen3dWall::draw3d(const ZenScene* scene) const
{
    if (m_grid)
        scene->series(makeUp(), m_grid.get(), nullptr, nullptr);
}

Zen3dVolume Zen3dWall::bbox3d(unsigned long inWorld) const
{
    return m_grid ? Zen3dActor::inWorld(m_grid->bbox3d(), inWorld) : Zen3dVolume();
}

// Rooms.

Zen3dWalls::Zen3dWalls(ZenDirector* director, unsigned int cells, ZenMakeUp* makeUp) : ZenActorClass(director, makeUp)
{
    constexpr float side = 0.5f;
    // Each axis has one wall at 0 and one at `side`, with opposite culling. In the YZ and XY
    // planes, u and v turn around the positive axis, but in the XZ plane around the negative one.
    // That is why the culling of the XZ pair is the other way round.
    constexpr struct {
        Zen3dPoint origin;
        ZenWallAxis axis;
        ZenCullingMode cull; // hides the wall from outside
    } walls[] = {{{0, 0, 0}, ZenWallYZ, ZenCullBack},     {{side, 0, 0}, ZenWallYZ, ZenCullFront},
                 {{0, side, 0}, ZenWallXZ, ZenCullBack},  {{0, 0, 0}, ZenWallXZ, ZenCullFront},
                 {{0, 0, side}, ZenWallXY, ZenCullFront}, {{0, 0, 0}, ZenWallXY, ZenCullBack}};
    cells = std::max(cells, 1u);
    // The steps must add up to `side`: 5 cells give steps of 0.1. Whoever changes `side` must
    // change the 0.5 here, too.
    const auto step = static_cast<float>(0.5 / cells);
    for (std::size_t i = 0; i < m_walls.size(); ++i) {
        m_walls[i] = std::make_unique<Zen3dWall>(director, walls[i].origin, cells, step, walls[i].axis, makeUp);
        m_walls[i]->setFrontStyle(ZenFaceLines);
        m_walls[i]->setCull(walls[i].cull);
        m_walls[i]->lightOn(0);
    }
    m_box = std::make_unique<Zen3dColoredBox>(director, Zen3dVolume({0, 0, 0}, {side, side, side}), nullptr);
    m_box->setFrontStyle(ZenFaceFilled);
    // Without its front faces, the box shows just the inner faces at the far side, as a background
    // for the lines of the walls.
    m_box->setCull(ZenCullFront);
    m_box->lightOn(0);
    Zen3dActor::lightOn(0);
}

Zen3dWalls::Zen3dWalls(const Zen3dWalls& other) : ZenActorClass(other)
{
    // The box stands for the whole room: without it the walls are not copied either, and the other
    // methods return before they touch a wall.
    if (!other.m_box)
        return;
    m_box = std::make_unique<Zen3dColoredBox>(*other.m_box);
    for (std::size_t i = 0; i < m_walls.size(); ++i)
        m_walls[i] = std::make_unique<Zen3dWall>(*other.m_walls[i]);
}

Zen3dWalls::~Zen3dWalls()
{
    leaveContainer();
}

void Zen3dWalls::draw3d(const ZenScene* scene) const
{
    if (!m_box)
        return;
    m_box->draw3d(scene);
    for (const auto& wall : m_walls)
        wall->draw3d(scene);
}

Zen3dVolume Zen3dWalls::bbox3d(unsigned long inWorld) const
{
    if (!m_box)
        return {};
    // The parts are asked with 0, so that the flag of the caller is applied once, to the joined
    // volume.
    Zen3dVolume box = m_box->bbox3d(0);
    for (const auto& wall : m_walls)
        box.extendBy(wall->bbox3d(0));
    return Zen3dActor::inWorld(box, inWorld);
}
