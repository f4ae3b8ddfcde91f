/*
 * Builds a box as six quadrilaterals from the volume that describes it. All three constructors run
 * make(), which first looks for an equal cube whose arrays it can share, and otherwise fills the
 * points, normals, textures and their index. A copy then takes over arrays that were replaced in
 * the original.
 */
#include "shapes/merger.h"
#include "shapes/shape_record.h"

ZenCube::ZenCube(const Zen3dVolume& volume) : ZenShape(Faces, 4, 0, 1), m_volume(volume)
{
    make();
}

ZenCube::ZenCube(const ZenCube& other) : ZenShape(Faces, 4, 0, other.m_readOnly), m_volume(other.m_volume)
{
    make();
    takeReplacedArrays(other);
}

ZenCube::ZenCube(ZenIStream& in) : ZenShape(Reading{in.in()})
{
    ZenShapeReader reader(in, "ZenCube");
    const bool isWhole = reader.begin(m_readOnly);
    if (isWhole)
        in >> m_volume;
    make();
    if (isWhole)
        reader.end();
}

const char* ZenCube::className() const
{
    return "Cube";
}

ZenCube* ZenCube::copy() const
{
    return new ZenCube(*this);
}

void ZenCube::write(ZenOStream& out) const
{
    ZenShape::write(out);
    out << m_volume;
}

unsigned long ZenCube::match(const ZenShape* shape) const
{
    // The class names are compared first, so the cast is reached only for another cube.
    return ZenShape::match(shape) && static_cast<const ZenCube*>(shape)->m_volume == m_volume;
}

void ZenCube::make()
{
    if (shareArraysOfEqual({m_volume.origin.x, m_volume.origin.y, m_volume.origin.z, m_volume.size.x, m_volume.size.y,
                            m_volume.size.z}))
        return;
    std::vector<Zen3dPoint> points(8);
    m_volume.getVertex(points.data(), Zen3dMatrix());
    const std::vector<Zen3dVector> normals = {{-1, 0, 0}, {0, 0, -1}, {1, 0, 0}, {0, 0, 1}, {0, 1, 0}, {0, -1, 0}};
    const std::vector<ZenTextureUV> textures = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    constexpr struct {
        unsigned int corners[4], normal;
    } faces[] = {{{4, 7, 6, 5}, 3}, {{3, 0, 1, 2}, 1}, {{0, 4, 5, 1}, 0},
                 {{7, 3, 2, 6}, 2}, {{2, 1, 5, 6}, 4}, {{0, 3, 7, 4}, 5}};
    // Three blocks of 24, one entry for each corner of a face. For i = 5, corner 1 of face 1:
    // index[5] = 0, index[29] = 1 (the normal 0, 0, -1) and index[53] = 1 (the texture 1, 0).
    std::vector<unsigned int> index(3 * 24); // points, normals and textures
    for (unsigned int i = 0; i < 24; ++i) {
        index[i] = faces[i / 4].corners[i % 4];
        index[24 + i] = faces[i / 4].normal;
        index[48 + i] = i % 4;
    }
    setIndexed(ZenNewShare(points, m_readOnly), nullptr, ZenNewShare(normals, m_readOnly),
               ZenNewShare(textures, m_readOnly), nullptr);
    setIndex(ZenNewShare(index, m_readOnly));
    computeFacesNormals();
    // Must stay last: arrays set after this count as replaced, and get() would no longer offer the
    // cube's arrays to others.
    rememberMadeArrays();
}
