#include <zen/face_set.h>

#include <unordered_map>

namespace {

// Projects a texture onto the two longest sides of a volume. The texture is as wide as the longest side, and is not
// distorted.
class Projection {
public:
    explicit Projection(const Zen3dVolume& volume) :
        m_origin(volume.origin), m_size(volume.size),
        m_first(longer(&Zen3dVector::x, longer(&Zen3dVector::y, &Zen3dVector::z))),
        m_second(m_first == &Zen3dVector::x   ? longer(&Zen3dVector::y, &Zen3dVector::z)
                 : m_first == &Zen3dVector::y ? longer(&Zen3dVector::x, &Zen3dVector::z)
                                              : longer(&Zen3dVector::x, &Zen3dVector::y)),
        m_proportion(ratio(m_size.*m_second, m_size.*m_first))
    {
    }

    ZenTextureUV operator()(const Zen3dPoint& point) const
    {
        const Zen3dVector distance = point - m_origin;
        return {ratio(distance.*m_first, m_size.*m_first), ratio(distance.*m_second, m_size.*m_second) * m_proportion};
    }

private:
    using Axis = float Zen3dVector::*;

    Axis longer(Axis a, Axis b) const { return m_size.*a >= m_size.*b ? a : b; }
    static float ratio(float length, float whole) { return whole > 0 ? length / whole : 0; } // 0 in a flat volume

    Zen3dPoint m_origin;
    Zen3dVector m_size;
    Axis m_first, m_second;
    float m_proportion;
};

} // namespace

void ZenPolygon::computeVerticeTextures(const Zen3dVolume* volume)
{
    const unsigned int count = vertexPointsCardinal();
    if (count == 0 || vertexTextures())
        return;
    const Projection project(volume ? *volume : m_volume);
    const Zen3dPoint* const points = vertexPoints();
    const Zen4dPoint* const points4d = vertexPoints4d();
    auto* const textures = new ZenTextureUV[count];
    for (unsigned int i = 0; i < count; ++i)
        textures[i] = project(points ? points[i] : points4d[i].to3dPoint());
    replaceArray(new ZenShare(count, textures, vertexSharedPoints()->isReadOnly(), 1), vertexPointsIndex());
}

void ZenFaceSet::computeVerticeTextures(const Zen3dVolume* volume)
{
    std::unordered_map<const ZenShare*, ZenShare*> texturesOf; // the coordinates for each array of points
    for (const auto& face : m_faces) {
        if (face->vertexTextures())
            continue; // no other face can share these: there may be fewer or more of them than points
        ZenShare*& textures = texturesOf[face->vertexSharedPoints()];
        if (textures) {
            face->replaceArray(textures, face->vertexPointsIndex());
        } else {
            face->computeVerticeTextures(volume ? volume : &m_volume);
            textures = face->vertexSharedTextures();
        }
    }
}
