// Spheres and tori.

#include "shapes/merger.h"
#include "shapes/shape_record.h"

#include <numbers>

namespace {

// Read only while a sphere is being made, so a change leaves the existing spheres as they are.
unsigned long usesStrips = 0;

// Parallel arrays with one entry for each corner that is drawn. Corners at the same place are not
// merged, so no index is needed.
struct Vertices {
    std::vector<Zen3dPoint> points;
    std::vector<Zen3dVector> normals;
    std::vector<ZenTextureUV> textures;

    void add(const Zen3dPoint& point, const Zen3dVector& normal, float u, float v)
    {
        points.push_back(point);
        normals.push_back(normal);
        textures.push_back({u, v});
    }

    void giveTo(ZenPolygon& shape, unsigned long readOnly) const
    {
        shape.setNonIndexed(ZenNewShare(points, readOnly), nullptr, ZenNewShare(normals, readOnly),
                            ZenNewShare(textures, readOnly), nullptr);
    }
};

} // namespace

void ZenSphereUseTriangleStrips(unsigned long strips)
{
    usesStrips = strips;
}

unsigned long ZenSphereUseTriangleStrips()
{
    return usesStrips;
}

ZenSphere::ZenSphere(const Zen3dPoint& center, const float radius, const unsigned int resolution,
                     unsigned long readOnly) :
    ZenShape(Faces, 3, 0, readOnly),
    m_radius(radius), m_center(center), m_resolution(resolution)
{
    make();
}

ZenSphere::ZenSphere(const ZenSphere& other) :
    ZenSphere(other.m_center, other.m_radius, other.m_resolution, other.m_readOnly)
{
    takeReplacedArrays(other);
}

ZenSphere::ZenSphere(ZenIStream& in) : ZenShape(Reading{in.in()})
{
    // Reading sets up faces with four corners; those of a sphere have three.
    m_data1 = 3;
    ZenShapeReader reader(in, "ZenSphere");
    // The keys must come in the order in which write() puts them. The first wrong line ends the
    // chain, and make() then works with the values read so far.
    const bool isWhole = reader.begin(m_readOnly) && reader.value("center", m_center) &&
                         reader.value("radius", m_radius) && reader.value("resolution", m_resolution);
    make();
    if (isWhole)
        reader.end();
}

const char* ZenSphere::className() const
{
    return "Sphere";
}

ZenSphere* ZenSphere::copy() const
{
    return new ZenSphere(*this);
}

void ZenSphere::write(ZenOStream& out) const
{
    ZenShape::write(out);
    ZenWriteField(out, "center", m_center);
    ZenWriteField(out, "radius", m_radius);
    ZenWriteField(out, "resolution", m_resolution);
}

unsigned long ZenSphere::match(const ZenShape* shape) const
{
    const auto* const other = ZenShape::match(shape) ? static_cast<const ZenSphere*>(shape) : nullptr;
    // m_type counts because the same parameters give different arrays for strips and for single
    // triangles, and the hash of the parameters does not cover it.
    return other && other->m_type == m_type && other->m_radius == m_radius && other->m_center == m_center &&
           other->m_resolution == m_resolution;
}

// The faces form bands between rings, from the north pole to the south pole; each pole is a ring of radius 0. Normals
// are as long as the radius: OpenGL normalises them.
void ZenSphere::make()
{
    // An even number, so that half the columns give the bands from pole to pole: 7 becomes 8
    // columns and 4 bands, 0 becomes 4 and 2. This comes before the sharing, so spheres asked for
    // with 7 and 8 count as equal.
    m_resolution = std::max(m_resolution + m_resolution % 2, 4u);
    const unsigned int columns = m_resolution, bands = columns / 2;
    // Set before shareArraysOfEqual(), since match() compares m_type. Each band is a row of 2 *
    // columns + 2 vertices: 18 with 8 columns.
    if (usesStrips) {
        m_type = RowsTriStrip;
        m_data1 = 3;
        m_data2 = bands;
    }
    if (shareArraysOfEqual({m_center.x, m_center.y, m_center.z, m_radius, static_cast<float>(m_resolution)}))
        return;
    // Comes after the sharing, since shared arrays add nothing to the faces counted for the file.
    // In 32 bits, 65536 * 65536 would be 0. After a cut to 128 the second run asks for 16384
    // faces, which pass, so it does not recurse again.
    if (reduce(std::uint64_t(m_resolution) * m_resolution, {&m_resolution}))
        return make();

    const double step = 2 * std::numbers::pi / columns;
    Vertices vertices;
    // The last column wraps round to the angle 0 and closes without a seam, while textureColumn
    // goes on, so that u reaches 1. The poles get an exact 0, because the sine of a rounded pi is
    // not 0. With 8 columns, ring 2 and column 2 lie at 90 degrees both ways: the normal is
    // (radius, 0, 0) but for rounding, u is 0.25 and v is 0.5.
    const auto add = [&](unsigned int ring, unsigned int column, unsigned int textureColumn) {
        const double around = (column % columns) * step, down = ring * step;
        const bool isPole = ring == 0 || ring == bands;
        const auto s = isPole ? 0 : static_cast<float>(std::sin(down)), y = static_cast<float>(std::cos(down));
        const Zen3dVector normal(m_radius * static_cast<float>(std::sin(around)) * s, m_radius * y,
                                 m_radius * static_cast<float>(std::cos(around)) * s);
        const float v = static_cast<float>(ring) / static_cast<float>(bands);
        // A negative radius puts ring 0 at the bottom; v still grows upwards.
        vertices.add(m_center + normal, normal, static_cast<float>(textureColumn) / static_cast<float>(columns),
                     m_radius < 0 ? v : 1 - v);
    };
    for (unsigned int upper = 0; upper < bands; ++upper) {
        const unsigned int lower = upper + 1;
        const bool isNorth = upper == 0, isSouth = lower == bands;
        if (usesStrips)
            add(upper, 0, 0);
        // A column has one triangle in a band at a pole and two elsewhere: 8 columns in 4 bands
        // give 8 + 32 + 8 = 48. Strips keep the triangles without an area at the poles, so that
        // all rows are equally long.
        for (unsigned int i = 0; i < columns; ++i) {
            if (usesStrips) {
                add(lower, i, i);
                add(upper, i + 1, i + 1);
            } else if (isNorth) {
                add(upper, i, i);
                add(lower, i, i);
                add(lower, i + 1, i + 1);
            } else if (isSouth) {
                add(upper, i + 1, i + 1);
                add(upper, i, i);
                add(lower, i, i);
            } else {
                add(upper, i, i);
                add(lower, i, i);
                add(upper, i + 1, i + 1);
                add(upper, i + 1, i + 1);
                add(lower, i, i);
                add(lower, i + 1, i + 1);
            }
        }
        if (usesStrips)
            add(lower, columns, columns);
    }
    vertices.giveTo(*this, m_readOnly);
    computeFacesNormals();
    rememberMadeArrays();
}

ZenTorus::ZenTorus(const float outerRadius, const float innerRadius, const unsigned int rings, const unsigned int sides,
                   unsigned long readOnly) :
    ZenShape(Faces, 4, 0, readOnly),
    m_innerRadius(innerRadius), m_outerRadius(outerRadius), m_rings(rings), m_sides(sides)
{
    make();
}

ZenTorus::ZenTorus(const ZenTorus& other) :
    ZenTorus(other.m_outerRadius, other.m_innerRadius, other.m_rings, other.m_sides, other.m_readOnly)
{
    takeReplacedArrays(other);
}

ZenTorus::ZenTorus(ZenIStream& in) : ZenShape(Reading{in.in()})
{
    ZenShapeReader reader(in, "ZenTorus");
    const bool isWhole = reader.begin(m_readOnly) && reader.value("outerRadius", m_outerRadius) &&
                         reader.value("innerRadius", m_innerRadius) && reader.value("rings", m_rings) &&
                         reader.value("sides", m_sides);
    make();
    if (isWhole)
        reader.end();
}

const char* ZenTorus::className() const
{
    return "Torus";
}

ZenTorus* ZenTorus::copy() const
{
    return new ZenTorus(*this);
}

void ZenTorus::write(ZenOStream& out) const
{
    ZenShape::write(out);
    ZenWriteField(out, "outerRadius", m_outerRadius);
    ZenWriteField(out, "innerRadius", m_innerRadius);
    ZenWriteField(out, "rings", m_rings);
    ZenWriteField(out, "sides", m_sides);
}

unsigned long ZenTorus::match(const ZenShape* shape) const
{
    const auto* const other = ZenShape::match(shape) ? static_cast<const ZenTorus*>(shape) : nullptr;
    return other && other->m_innerRadius == m_innerRadius && other->m_outerRadius == m_outerRadius &&
           other->m_rings == m_rings && other->m_sides == m_sides;
}

void ZenTorus::make()
{
    if (shareArraysOfEqual({m_outerRadius, m_innerRadius, static_cast<float>(m_rings), static_cast<float>(m_sides)}))
        return;
    // The max() keeps a 0 from hiding the other number: 0 rings with four billion sides would
    // otherwise ask for 0 faces. Cut to 128 each, they pass in the second run.
    if (reduce(std::uint64_t(std::max(m_rings, 1u)) * std::max(m_sides, 1u), {&m_rings, &m_sides}))
        return make();
    const auto ringStep = static_cast<float>(2 * std::numbers::pi / m_rings),
               sideStep = static_cast<float>(2 * std::numbers::pi / m_sides);
    Vertices vertices;
    // The angle a goes round the Z axis and b round the tube; reach is the distance from the axis.
    // With the radii 3 and 1, it is 4 at b = 0 and 2 half a turn on. The normal has the length 1
    // whatever the radii are.
    const auto add = [&](unsigned int ring, unsigned int side) {
        const float a = static_cast<float>(ring) * ringStep, b = static_cast<float>(side) * sideStep;
        const float reach = m_outerRadius + m_innerRadius * std::cos(b);
        vertices.add({std::cos(a) * reach, -std::sin(a) * reach, m_innerRadius * std::sin(b)},
                     {std::cos(a) * std::cos(b), -std::sin(a) * std::cos(b), std::sin(b)},
                     1 - static_cast<float>(ring) / static_cast<float>(m_rings),
                     static_cast<float>(side) / static_cast<float>(m_sides));
    };
    // With positive radii, the corners run counter-clockwise seen from outside. Without rings or
    // sides nothing is added, and the steps above go unused.
    for (unsigned int i = 0; i < m_rings; ++i)
        for (unsigned int j = 0; j < m_sides; ++j) {
            add(i, j + 1);
            add(i + 1, j + 1);
            add(i + 1, j);
            add(i, j);
        }
    vertices.giveTo(*this, m_readOnly);
    rememberMadeArrays();
}
