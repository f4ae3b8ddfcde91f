// Cylinders and cones. Their last points are the middles of their ends: no face here uses them, but an actor that shows
// the ends does.

#include "shapes/merger.h"
#include "shapes/shape_record.h"

#include <numbers>

namespace {

// The axis for shapes made without end points: 2 long, along y, with the origin in its middle.
constexpr Zen3dPoint kLow(0, -1, 0), kHigh(0, 1, 0);

// Circles of one radius around an axis.
class Rim {
public:
    // Finds two directions across the axis, from which at() makes the points of a circle. The
    // direction is chosen by how many parts of the axis are close to zero.
    Rim(const Zen3dPoint& from, const Zen3dPoint& to, float radius) : m_radius(radius)
    {
        const Zen3dVector d = from - to;
        const auto isFlat = [](float value) { return std::fabs(value) < 1e-6f; };
        // Two flat parts mean an axis along x, y or z, and the next coordinate axis is taken.
        // Otherwise one part is worked out to make the dot product 0: for (2, 1, 0) this is (1,
        // -2, 0), as 2 - 2 is 0.
        const int flat = isFlat(d.x) + isFlat(d.y) + isFlat(d.z);
        if (flat == 2)
            m_p = !isFlat(d.x) ? Zen3dVector(0, 1, 0) : !isFlat(d.y) ? Zen3dVector(0, 0, 1) : Zen3dVector(1, 0, 0);
        else if (flat == 3) // both ends of the axis are at the same place
            m_p = {1, 0, 0};
        else
            m_p = ZenUnitVector(isFlat(d.x)   ? Zen3dVector(0, 1, -d.y / d.z)
                                : isFlat(d.y) ? Zen3dVector(1, 0, -d.x / d.z)
                                              : Zen3dVector(1, -d.x / d.y, 0));
        m_q = ZenUnitVector(d.cross(m_p));
    }

    // The angle is in radians. Both ends use the same two directions, so equal angles give points
    // that face each other along the axis.
    Zen3dPoint at(const Zen3dPoint& centre, double angle) const
    {
        return centre +
               (m_p * static_cast<float>(std::cos(angle)) + m_q * static_cast<float>(std::sin(angle))) * m_radius;
    }

private:
    const float m_radius;
    Zen3dVector m_p, m_q; // unit vectors, perpendicular to the axis and to each other
};

// Turns the collected vertices into the shape's shared arrays, and the corners into one index
// array.
void give(ZenPolygon& shape, const ZenVertexMerger& vertices, std::initializer_list<Zen3dPoint> middles,
          const std::vector<ZenTextureUV>& textures, const std::vector<unsigned int>& corners,
          const std::vector<unsigned int>& textureCorners, unsigned long readOnly)
{
    // The middles go after the merged points, so the corner numbers already handed out stay right.
    std::vector<Zen3dPoint> points = vertices.points;
    points.insert(points.end(), middles);
    std::vector<Zen3dVector> normals;
    // Each vertex holds the sum of the normals of the faces around it. Made a unit vector, it is
    // their mean direction, which shades the sides as a smooth curve.
    for (const Zen3dVector& sum : vertices.normals)
        normals.push_back(ZenUnitVector(sum));
    shape.setIndexed(ZenNewShare(points, readOnly), nullptr, ZenNewShare(normals, readOnly),
                     ZenNewShare(textures, readOnly), nullptr);
    // Three runs of equal length follow each other. A cylinder of 6 sides has 24 corners, so its
    // index array holds 72 numbers. The middles have no normals, which is harmless as no corner
    // refers to them.
    std::vector<unsigned int> index = corners; // of points and, the same again, of normals
    index.insert(index.end(), corners.begin(), corners.end());
    index.insert(index.end(), textureCorners.begin(), textureCorners.end());
    shape.setIndex(ZenNewShare(index, readOnly));
}

} // namespace

// At least one side is kept, because make divides by the number of sides.
ZenAxialShape::ZenAxialShape(ZenSeriesType type, unsigned int size, unsigned long readOnly, const Zen3dPoint& from,
                             const Zen3dPoint& to, float radius, unsigned int sides) :
    ZenShape(type, size, 0, readOnly),
    m_from(from), m_to(to), m_radius(radius), m_sides(std::max(sides, 1u))
{
}

void ZenAxialShape::write(ZenOStream& out) const
{
    ZenShape::write(out);
    out << m_from << m_to;
    ZenWriteField(out, "radius", m_radius);
    ZenWriteField(out, "sides", m_sides);
}

unsigned long ZenAxialShape::match(const ZenShape* shape) const
{
    const auto* const other = ZenShape::match(shape) ? static_cast<const ZenAxialShape*>(shape) : nullptr;
    return other && other->m_from == m_from && other->m_to == m_to && other->m_sides == m_sides &&
           other->m_radius == m_radius;
}

// The key holds the values that the points depend on. A new one that changes the shape must be
// added here and to match, or unequal shapes would share arrays.
bool ZenAxialShape::shareSidesOfEqual()
{
    return shareArraysOfEqual(
        {m_from.x, m_from.y, m_from.z, m_to.x, m_to.y, m_to.z, m_radius, static_cast<float>(m_sides)});
}

ZenCylinder::ZenCylinder(const float radius, const unsigned int sides) : ZenCylinder(kLow, kHigh, radius, sides) {}

ZenCylinder::ZenCylinder(const Zen3dPoint& from, const Zen3dPoint& to, const float radius, const unsigned int sides) :
    ZenAxialShape(Faces, 4, 1, from, to, radius, sides)
{
    make();
}

// make comes before takeReplacedArrays, since in the other order it would set its own arrays over
// the ones taken from the other shape.
ZenCylinder::ZenCylinder(const ZenCylinder& other) :
    ZenAxialShape(Faces, 4, other.m_readOnly, other.m_from, other.m_to, other.m_radius, other.m_sides)
{
    make();
    takeReplacedArrays(other);
}

namespace {

bool readAxis(ZenShapeReader& reader, unsigned long& readOnly, Zen3dPoint& from, Zen3dPoint& to, float& radius,
              unsigned int& sides)
{
    if (!reader.begin(readOnly))
        return false;
    reader.in() >> from >> to;
    // A failed radius leaves sides unread. The next line still raises sides to at least 1, so that
    // make can divide by it.
    const bool isWhole = reader.value("radius", radius) && reader.value("sides", sides);
    sides = std::max(sides, 1u);
    return isWhole;
}

} // namespace

ZenCylinder::ZenCylinder(ZenIStream& in) : ZenAxialShape(Reading{in.in()})
{
    ZenShapeReader reader(in, "ZenCylinder");
    const bool isWhole = readAxis(reader, m_readOnly, m_from, m_to, m_radius, m_sides);
    // The sides are made even from a broken record, so that the object has arrays; only a whole
    // record is read to its end.
    make();
    if (isWhole)
        reader.end();
}

const char* ZenCylinder::className() const
{
    return "Cylinder";
}

ZenCylinder* ZenCylinder::copy() const
{
    return new ZenCylinder(*this);
}

void ZenCylinder::make()
{
    if (shareSidesOfEqual())
        return;
    // When reduce returns true, m_sides may have changed, so the work starts again, with a new
    // look for an equal shape to share with.
    if (reduce(m_sides, {&m_sides}))
        return make();
    const Rim rim(m_from, m_to, m_radius);
    const double step = 2 * std::numbers::pi / m_sides;
    // Room for four corners a side, the number if none of them could be merged.
    ZenVertexMerger vertices(std::size_t(4) * m_sides);
    std::vector<ZenTextureUV> textures;
    std::vector<unsigned int> corners, textureCorners;
    double angle = 0;
    for (unsigned int i = 0; i < m_sides; ++i, angle += step) {
        // The texture runs backwards around the cylinder: with 4 sides, u is 1, 0.75, 0.5 and
        // 0.25.
        const float u = 1 - static_cast<float>(i) / static_cast<float>(m_sides);
        textures.insert(textures.end(), {{u, 0}, {u, 1}});
        const Zen3dPoint face[] = {rim.at(m_from, angle), rim.at(m_to, angle), rim.at(m_to, angle + step),
                                   rim.at(m_from, angle + step)};
        // One normal serves all four corners of a side. The merger gives back a number for each
        // corner, which is what the index array needs.
        const Zen3dVector normal = ZenVertexMerger::normalOf(face[0], face[1], face[2], face[3]);
        for (const Zen3dPoint& corner : face)
            corners.push_back(vertices.add(corner, normal));
        // The order is that of the face: low, high, next high, next low. The last of 4 sides uses
        // 6, 7, 9 and 8.
        textureCorners.insert(textureCorners.end(), {2 * i, 2 * i + 1, 2 * i + 3, 2 * i + 2});
    }
    // Closes the texture at the seam with u 0. The first pair cannot be used again, because its u
    // is 1 and the last side would show the texture in reverse.
    textures.insert(textures.end(), {{0, 0}, {0, 1}});
    give(*this, vertices, {m_from, m_to}, textures, corners, textureCorners, m_readOnly);
    rememberMadeArrays();
}

ZenCone::ZenCone(const float radius, const unsigned int sides) : ZenCone(kLow, kHigh, radius, sides) {}

ZenCone::ZenCone(const Zen3dPoint& from, const Zen3dPoint& to, const float radius, const unsigned int sides) :
    ZenAxialShape(TriStrip, 3, 1, from, to, radius, sides)
{
    make();
}

ZenCone::ZenCone(const ZenCone& other) :
    ZenAxialShape(TriStrip, 3, other.m_readOnly, other.m_from, other.m_to, other.m_radius, other.m_sides)
{
    make();
    takeReplacedArrays(other);
}

ZenCone::ZenCone(ZenIStream& in) : ZenAxialShape(Reading{in.in()})
{
    // The constructor for reading is not told the type, so the cone sets the same two values that
    // its other constructors pass on.
    m_type = TriStrip;
    m_data1 = 3;
    ZenShapeReader reader(in, "ZenCone");
    const bool isWhole = readAxis(reader, m_readOnly, m_from, m_to, m_radius, m_sides);
    make();
    if (isWhole)
        reader.end();
}

const char* ZenCone::className() const
{
    return "Cone";
}

ZenCone* ZenCone::copy() const
{
    return new ZenCone(*this);
}

void ZenCone::make()
{
    if (shareSidesOfEqual())
        return;
    if (reduce(m_sides, {&m_sides}))
        return make();
    const Rim rim(m_from, m_to, m_radius);
    const double step = 2 * std::numbers::pi / m_sides;
    // Exactly two vertices for each turn of the loop: 14 for 6 sides.
    ZenVertexMerger vertices(std::size_t(2) * m_sides + 2);
    std::vector<ZenTextureUV> textures;
    std::vector<unsigned int> corners, textureCorners;
    double angle = 0;
    // One turn more than there are sides: the strip goes back and forth between rim and tip, and
    // the last pair returns to the first rim point to close it.
    for (unsigned int i = 0; i <= m_sides; ++i, angle += step) {
        const float u = 1 - static_cast<float>(i) / static_cast<float>(m_sides);
        textures.insert(textures.end(), {{u, 1}, {u, 0}});
        const Zen3dPoint here = rim.at(m_from, angle), next = rim.at(m_from, angle + step);
        Zen3dVector normal = ZenVertexMerger::normalOf(here, m_to, next);
        // A result far from unit length means that this corner gave no usable normal. The same
        // triangle is tried from another corner, in the same direction around, so the normal still
        // points to the same side.
        if (normal.dot(normal) < 0.9f)
            normal = ZenVertexMerger::normalOf(next, here, m_to);
        corners.push_back(vertices.add(here, normal));
        corners.push_back(vertices.add(m_to, normal));
        // The rim gets v 0 and the tip v 1. The pairs were stored the other way round, so the turn
        // with i 2 uses 5 and then 4.
        textureCorners.insert(textureCorners.end(), {2 * i + 1, 2 * i});
    }
    // Only the base has a middle to add, as the tip is already among the points.
    give(*this, vertices, {m_from}, textures, corners, textureCorners, m_readOnly);
    rememberMadeArrays();
}
