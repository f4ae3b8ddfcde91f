// Cones and cylinders with their ends. These are triangle fans, which use the points of the sides.

#include "shapes/merger.h"

#include <zen/report.h>
#include <zen/solids3d.h>
#include <zen/stream.h>

#include <numbers>

static const zeninitZen3dCone coneRegistration("Zen3dCone", "Zen3dShape");
static const zeninitZen3dCylinder cylinderRegistration("Zen3dCylinder", "Zen3dShape");

namespace {

// `middle` and `rim` are numbers of points of the shape.
std::unique_ptr<ZenSeries> makeEnd(const ZenAxialShape& shape, unsigned int middle, std::vector<unsigned int> rim)
{
    std::vector<ZenTextureUV> textures{{0.5f, 0.5f}};
    double angle = 0;
    // Spreads the rim over a circle of radius 0.5 around the middle of the texture. Four points
    // get (1, 0.5), (0.5, 1), (0, 0.5) and (0.5, 0).
    for (std::size_t i = 0; i < rim.size(); ++i, angle += 2 * std::numbers::pi / static_cast<double>(rim.size()))
        textures.push_back(
            {static_cast<float>((std::cos(angle) + 1) / 2), static_cast<float>((std::sin(angle) + 1) / 2)});
    textures.push_back(textures[1]);

    std::vector<unsigned int> index{middle};
    index.insert(index.end(), rim.begin(), rim.end());
    index.push_back(rim[0]);
    const auto corners = static_cast<unsigned int>(index.size());
    // The index has two halves of equal length, first the points and then the textures. A rim of
    // four gives 6 corners, so the textures 0 to 5 follow and the index has 12 entries.
    for (unsigned int i = 0; i < corners; ++i)
        index.push_back(i); // into the textures

    auto end = std::make_unique<ZenSeries>(TriFan, 0, 0);
    const unsigned long readOnly = shape.isReadOnly();
    end->setIndexed(shape.vertexSharedPoints(), nullptr, nullptr, ZenNewShare(textures, readOnly), nullptr);
    end->setIndex(ZenNewShare(index, readOnly));
    end->computeFacesNormals();
    end->computeVerticeNormals(60);
    return end;
}

// A missing end stays missing in the copy; otherwise the new actor owns an end of its own.
std::unique_ptr<ZenSeries> copyOf(const std::unique_ptr<ZenSeries>& end)
{
    return std::unique_ptr<ZenSeries>(end ? end->copy() : nullptr);
}

} // namespace

// Cones.

Zen3dCone::Zen3dCone(ZenDirector* director, unsigned long showBase, const float radius, const unsigned int sides,
                     ZenMakeUp* makeUp) :
    ZenActorClass(director, new ZenCone(radius, sides), makeUp),
    m_showsBase(showBase)
{
    Zen3dCone::buildBase();
}

Zen3dCone::Zen3dCone(ZenDirector* director, const Zen3dPoint& base, const Zen3dPoint& tip, unsigned long showBase,
                     const float radius, const unsigned int sides, ZenMakeUp* makeUp) :
    ZenActorClass(director, new ZenCone(base, tip, radius, sides), makeUp),
    m_showsBase(showBase)
{
    Zen3dCone::buildBase();
}

Zen3dCone::Zen3dCone(const Zen3dCone& other) :
    ZenActorClass(other), m_base(copyOf(other.m_base)), m_showsBase(other.m_showsBase)
{
}

Zen3dCone::Zen3dCone(ZenIStream& in) : ZenActorClass(in)
{
    in >> m_showsBase;
    // The stream holds only the flag, so the base is made again from the series that the base
    // class has read.
    Zen3dCone::buildBase();
}

Zen3dCone::~Zen3dCone()
{
    leaveContainer();
}

void Zen3dCone::write(ZenOStream& out) const
{
    Zen3dShape::write(out);
    out.writeComments("Zen3dCone class ...", 1);
    out << m_showsBase;
}

// Needs the series to be in place already. If it is not a ZenCone, the old base is gone and none
// replaces it, so only the sides remain.
void Zen3dCone::buildBase()
{
    m_base.reset();
    const auto* const cone = dynamic_cast<const ZenCone*>(series());
    if (!cone) {
        ZenError("Zen3dCone::buildBase : Internal error (not a ZenCone).\n");
        return;
    }
    std::vector<unsigned int> rim;
    // The index of the sides has two entries for each side, and the even ones form the rim: 0, 2
    // and 4 for three sides. The last point of the cone serves as the middle.
    for (unsigned int i = 0; i < cone->sides(); ++i)
        rim.push_back(cone->vertexPointsIndex()[2 * i]);
    m_base = makeEnd(*cone, cone->vertexPointsCardinal() - 1, std::move(rim));
}

void Zen3dCone::showBase(unsigned long show)
{
    // The base is built whether it is shown or not, so the flag is all that has to change.
    change(m_showsBase, show);
}

void Zen3dCone::draw3d(const ZenScene* scene) const
{
    drawAll(scene, makeUpIn(scene), {series(), m_showsBase ? m_base.get() : nullptr});
}

unsigned long Zen3dCone::contains3d(const Zen2dPoint& point, const ZenScene* scene) const
{
    // The same list as in draw3d, so that a hidden base cannot be picked.
    return containsAny(point, scene, {series(), m_showsBase ? m_base.get() : nullptr});
}

// Cylinders.

Zen3dCylinder::Zen3dCylinder(ZenDirector* director, unsigned long showTopBottom, const float radius,
                             const unsigned int sides, ZenMakeUp* makeUp) :
    ZenActorClass(director, new ZenCylinder(radius, sides), makeUp),
    m_showsEnds(showTopBottom)
{
    Zen3dCylinder::buildTopBottom();
}

Zen3dCylinder::Zen3dCylinder(ZenDirector* director, const Zen3dPoint& bottom, const Zen3dPoint& top,
                             unsigned long showTopBottom, const float radius, const unsigned int sides,
                             ZenMakeUp* makeUp) :
    ZenActorClass(director, new ZenCylinder(bottom, top, radius, sides), makeUp),
    m_showsEnds(showTopBottom)
{
    Zen3dCylinder::buildTopBottom();
}

Zen3dCylinder::Zen3dCylinder(const Zen3dCylinder& other) :
    ZenActorClass(other), m_top(copyOf(other.m_top)), m_bottom(copyOf(other.m_bottom)), m_showsEnds(other.m_showsEnds)
{
}

Zen3dCylinder::Zen3dCylinder(ZenIStream& in) : ZenActorClass(in)
{
    in >> m_showsEnds;
    Zen3dCylinder::buildTopBottom();
}

Zen3dCylinder::~Zen3dCylinder()
{
    leaveContainer();
}

void Zen3dCylinder::write(ZenOStream& out) const
{
    Zen3dShape::write(out);
    out.writeComments("Zen3dCylinder class ...", 1);
    out << m_showsEnds;
}

void Zen3dCylinder::buildTopBottom()
{
    // Both ends go first, so that a series of another kind leaves none that belongs to older
    // points.
    m_top.reset();
    m_bottom.reset();
    const auto* const cylinder = dynamic_cast<const ZenCylinder*>(series());
    if (!cylinder) {
        ZenError("Zen3dCylinder::buildTopBottom : Internal error (not a ZenCylinder).\n");
        return;
    }
    const unsigned int sides = cylinder->sides(), points = cylinder->vertexPointsCardinal();
    const unsigned int* const corners = cylinder->vertexPointsIndex(); // for each side bottom, top, top, bottom
    std::vector<unsigned int> low, high;
    // With four sides, `low` takes the entries 0, 4, 8 and 12, and `high` takes 1, 13, 9 and 5.
    // The remainder turns side 4, which does not exist, into side 0 when i is 0.
    for (unsigned int i = 0; i < sides; ++i) {
        low.push_back(corners[4 * i]);
        high.push_back(corners[4 * ((sides - i) % sides) + 1]); // in the opposite order, so that the front is outside
    }
    // The last two points of the cylinder are the middles, the bottom one before the top one.
    m_bottom = makeEnd(*cylinder, points - 2, std::move(low));
    m_top = makeEnd(*cylinder, points - 1, std::move(high));
}

unsigned long Zen3dCylinder::showTopBottom() const
{
    return m_showsEnds;
}

void Zen3dCylinder::showTopBottom(unsigned long show)
{
    change(m_showsEnds, show);
}

void Zen3dCylinder::draw3d(const ZenScene* scene) const
{
    const bool ends = m_showsEnds != 0;
    // A hidden end goes in as null, and so does one that could not be built. containsAny gets the
    // same three entries, which keeps picking in step with what is drawn.
    drawAll(scene, makeUpIn(scene), {series(), ends ? m_top.get() : nullptr, ends ? m_bottom.get() : nullptr});
}

unsigned long Zen3dCylinder::contains3d(const Zen2dPoint& point, const ZenScene* scene) const
{
    const bool ends = m_showsEnds != 0;
    return containsAny(point, scene, {series(), ends ? m_top.get() : nullptr, ends ? m_bottom.get() : nullptr});
}
