/*
 * Builds a teapot from curved patches of 16 control points each and shows it as many narrow
 * series. init() mirrors the stored patches into the whole body, computes a grid of points on each
 * and turns every row of the grid into a series of its own. It runs once in each constructor,
 * after the grid size and the kind of series are known. Drawing, picking and measuring then simply
 * go through the rows.
 */
#include "actors3d/teapot_patches.h"
#include "scene3d/nearest_hit.h"
#include "shapes/merger.h"

#include <zen/report.h>
#include <zen/scene.h>
#include <zen/stream.h>
#include <zen/teapot3d.h>

#include <array>
#include <cstdlib>
#include <span>

static const zeninitZen3dTeapot registration("Zen3dTeapot", "Zen3dActor");

namespace {

constexpr unsigned int kDefaultGrid = 7;

using Patch = std::array<Zen3dPoint, 16>;

// A patch that is mirrored along one axis only has its columns in the opposite order, so that its front stays outside.
Patch mirrored(std::span<const unsigned char, 16> points, float x, float y)
{
    Patch patch;
    for (unsigned int i = 0; i < patch.size(); ++i) {
        // Reversing the columns turns index 0 into 3 and index 5 into 6. With both axes mirrored
        // the product is positive and the order stays, because two reflections make a rotation.
        const Zen3dPoint& p = kTeapotPoints[points[x * y < 0 ? i / 4 * 4 + 3 - i % 4 : i]];
        patch[i] = {p.x * x, p.y * y, p.z};
    }
    return patch;
}

std::vector<Patch> allPatches()
{
    std::vector<Patch> patches;
    for (unsigned int i = 0; i < std::size(kTeapotPatches); ++i) {
        patches.push_back(mirrored(kTeapotPatches[i], 1, 1));
        patches.push_back(mirrored(kTeapotPatches[i], 1, -1));
        // The first kTeapotQuarters entries cover a quarter of the body and need four copies; the
        // others are mirrored along y only. The table must therefore keep the quarters in front.
        if (i < kTeapotQuarters) {
            patches.push_back(mirrored(kTeapotPatches[i], -1, 1));
            patches.push_back(mirrored(kTeapotPatches[i], -1, -1));
        }
    }
    return patches;
}

// The weights of the four control points of a curve, at equal steps from its start to its end.
std::vector<std::array<float, 4>> weights(unsigned int grid)
{
    std::vector<std::array<float, 4>> weights(grid + 1);
    for (unsigned int i = 0; i <= grid; ++i) {
        // The last step is set to exactly 1, so that rounding cannot move the end of a patch away
        // from its neighbour. At t = 0.5 the weights are 0.125, 0.375, 0.375 and 0.125.
        const float t = i == grid ? 1 : static_cast<float>(i) * (1 / static_cast<float>(grid)), s = 1 - t;
        weights[i] = {s * s * s, 3 * t * s * s, 3 * t * t * s, t * t * t};
    }
    return weights;
}

ZenShare* randomColours(unsigned int count)
{
    auto* const colours = new ZenRGB[count];
    // Gives 0 to 0.99 in steps of 0.01. Each teapot advances the common sequence of std::rand().
    const auto part = [] { return static_cast<float>(std::rand() % 100) / 100; };
    for (unsigned int i = 0; i < count; ++i) {
        colours[i].red = part();
        colours[i].green = part();
        colours[i].blue = part();
    }
    return new ZenShare(count, colours, 1, 1);
}

} // namespace

Zen3dTeapot::Zen3dTeapot(ZenDirector* director, unsigned int grid, unsigned long meshes, ZenMakeUp* makeUp) :
    ZenActorClass(director, makeUp), m_grid(grid), m_meshes(meshes)
{
    init();
}

Zen3dTeapot::Zen3dTeapot(const Zen3dTeapot& other) :
    ZenActorClass(other), m_grid(other.m_grid), m_meshes(other.m_meshes)
{
    // The rows are built again rather than copied, and with new random colours.
    init();
}

Zen3dTeapot::Zen3dTeapot(ZenIStream& in) : ZenActorClass(in)
{
    in >> m_grid >> m_meshes;
    const std::uint64_t lines = std::min(m_grid, 0xFFFFU); // more are refused as well, but would overflow below
    // A refused size becomes 0, which init() reports and replaces by the default.
    if (!ZenMayHaveFaces(in.in(), lines * lines * allPatches().size()))
        m_grid = 0;
    init();
}

Zen3dTeapot::~Zen3dTeapot()
{
    leaveContainer();
}

void Zen3dTeapot::write(ZenOStream& out) const
{
    Zen3dActor::write(out);
    out.writeComments("Zen3dTeapot class", 1);
    out << m_grid << m_meshes;
}

void Zen3dTeapot::init()
{
    if (m_grid < 2) {
        ZenError("Zen3dTeapot::Zen3dTeapot : Grid must be > 1. \n");
        m_grid = kDefaultGrid;
    }
    const unsigned int line = m_grid + 1;
    const std::vector<std::array<float, 4>> weights = ::weights(m_grid);
    // One colour for each point of a row; the rows of all patches use the same share.
    const ZenUse<ZenShare> colours = randomColours(2 * line);
    std::vector<Zen3dPoint> grid(line * line);
    for (const Patch& patch : allPatches()) {
        for (unsigned int j = 0; j < line; ++j)
            for (unsigned int i = 0; i < line; ++i) {
                Zen3dVector sum;
                // The upper index k / 4 follows j and the lower index k % 4 follows i, so each
                // control point is weighted by both directions.
                for (unsigned int k = 0; k < 16; ++k)
                    sum = sum + static_cast<Zen3dVector>(patch[k]) * (weights[j][k / 4] * weights[i][k % 4]);
                grid[j * line + i] = Zen3dPoint(sum);
            }
        for (unsigned int j = 0; j < m_grid; ++j) {
            const Zen3dPoint* const here = &grid[j * line];
            const Zen3dPoint* const next = here + line;
            auto* const points = new Zen3dPoint[2 * line];
            for (unsigned int i = 0; i < line; ++i) {
                // With a grid of 7, a row has 16 points. A mesh stores the near line at 0 to 7 and
                // the next at 8 to 15; a strip alternates between them, beginning with the next
                // line.
                points[m_meshes ? line + i : 2 * i] = next[i];
                points[m_meshes ? i : 2 * i + 1] = here[i];
            }
            auto row = m_meshes ? std::make_unique<ZenSeries>(QuadMesh, 1, m_grid)
                                : std::make_unique<ZenSeries>(TriStrip, 0, 0);
            row->setNonIndexed(new ZenShare(2 * line, points, 1, 1), colours, nullptr, nullptr, nullptr);
            m_rows.push_back(std::move(row));
        }
    }
}

void Zen3dTeapot::draw3d(const ZenScene* scene) const
{
    for (const auto& row : m_rows)
        scene->series(makeUp(), row.get(), nullptr, nullptr);
}

Zen3dVolume Zen3dTeapot::bbox3d(unsigned long inWorld) const
{
    // There is always a first row, as init() raises a grid below 2 to the default.
    Zen3dVolume box = m_rows.front()->bbox3d();
    for (const auto& row : m_rows)
        box.extendBy(row->bbox3d());
    return Zen3dActor::inWorld(box, inWorld);
}

unsigned long Zen3dTeapot::contains3d(const Zen2dPoint& point, const ZenScene* scene) const
{
    if (!ZenActor::contains3d(point, scene))
        return 0;
    ZenNearestHit nearest(scene);
    for (const auto& row : m_rows)
        if (row->pick(point, scene, this))
            nearest.take(this);
    return nearest ? 1 : 0;
}
