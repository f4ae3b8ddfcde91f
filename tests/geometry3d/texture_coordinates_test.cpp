/*
 * Checks how computeVerticeTextures() derives texture coordinates from the positions of points,
 * first for one polygon and then for a whole face set. The tests build small point arrays with
 * shareOf(), compute, and read the result back through ZenVertexData. The expected values rest on
 * one rule: offsets from the corner of a bounding volume are divided by its longest side, so u and
 * v keep the proportions of the shape.
 */
#include "geometry3d/arrays.h"

#include <zen/face_set.h>

#include <vector>

namespace {

using Textures = std::vector<ZenTextureUV>;

Textures texturesOf(const ZenVertexData& data)
{
    return {data.vertexTextures(), data.vertexTextures() + data.vertexTexturesCardinal()};
}

TEST(TextureCoordinates, LieOnTheTwoLongestSidesInProportion)
{
    // The second triple of a volume is its size, not the opposite corner. For "Z, then Y" the
    // sides are 0, 2 and 4, so u is 1 / 4 and v is (1.5 - 1) / 4 = 0.125. Equal sides are taken in
    // the order X, Y, Z, and a side of length zero gives 0.
    const struct {
        const char* what;
        Zen3dVolume volume;
        ZenTextureUV texture; // of the point (1, 1.5, 1)
    } cases[] = {
        {"a cube", {{0, 0, 0}, {2, 2, 2}}, {0.5f, 0.75f}},
        {"Y before Z", {{0, 0, 0}, {1, 3, 3}}, {0.5f, 1 / 3.0f}},
        {"Y, then X", {{0, 0, 0}, {2, 3, 2}}, {0.5f, 1 / 3.0f}},
        {"Z, then X", {{0, 1, 0}, {2, 2, 4}}, {0.25f, 0.25f}},
        {"Z, then Y", {{0, 1, 0}, {0, 2, 4}}, {0.25f, 0.125f}},
        {"a line", {{0, 0, 0}, {4, 0, 0}}, {0.25f, 0}},
        {"a point", {{0, 0, 0}, {0, 0, 0}}, {0, 0}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        ZenPolygon polygon;
        // Divided by its last coordinate, (2, 3, 2, 2) is the point (1, 1.5, 1) of the table.
        polygon.setNonIndexed(shareOf<Zen4dPoint>({{2, 3, 2, 2}}, 1), nullptr, nullptr, nullptr, nullptr);
        polygon.computeVerticeTextures(&c.volume);
        ASSERT_EQ(polygon.vertexTexturesCardinal(), 1u);
        EXPECT_FLOAT_EQ(polygon.vertexTextures()[0].u, c.texture.u);
        EXPECT_FLOAT_EQ(polygon.vertexTextures()[0].v, c.texture.v);
        EXPECT_TRUE(polygon.vertexSharedTextures()->isReadOnly());
    }
}

TEST(TextureCoordinates, AreThoseOfThePointsThatVerticesUse)
{
    ZenPolygon polygon;
    polygon.computeVerticeTextures(nullptr); // the polygon has no points yet
    ZenShare* const points = shareOf<Zen3dPoint>({{0, 0, 0}, {2, 0, 0}, {2, 1, 0}, {0, 1, 0}});
    polygon.setIndexed(points, nullptr, shareOf<Zen3dVector>(2), nullptr, shareOf<ZenEdge>(2));
    const unsigned int corners[] = {0, 1, 2, 0, 2, 3}, normals[] = {0, 0, 0, 1, 1, 1}, edges[] = {1, 1, 0, 0, 1, 1};
    polygon.setIndex(1, 6, corners, nullptr, normals, edges, nullptr);

    polygon.computeVerticeTextures(nullptr);
    // Without a volume the bounds come from the points, here 2 x 1, so both coordinates are
    // divided by 2.
    EXPECT_EQ(texturesOf(polygon), (Textures{{0, 0}, {1, 0}, {1, 0.5f}, {0, 0.5f}}));
    // Six vertices with four arrays need 24 entries: points, normals, edges, then the new texture
    // block, which repeats the point block.
    const std::vector<unsigned int> index(polygon.vertexIndex(), polygon.vertexIndex() + 24);
    EXPECT_EQ(index,
              (std::vector<unsigned int>{0, 1, 2, 0, 2, 3, 0, 0, 0, 1, 1, 1, 1, 1, 0, 0, 1, 1, 0, 1, 2, 0, 2, 3}));
    EXPECT_TRUE(polygon.vertexSharedIndex()->isReadOnly());
    EXPECT_EQ(points->lockCount(), 1);

    const Zen3dVolume other({0, 0, 0}, {8, 8, 8});
    // Computing again with this volume would turn u of point 1 into 2 / 8 = 0.25.
    polygon.computeVerticeTextures(&other); // the polygon keeps the coordinates that it has
    EXPECT_EQ(texturesOf(polygon)[1], (ZenTextureUV{1, 0}));
}

ZenFace* faceOf(ZenShare* points, ZenShare* textures = nullptr)
{
    auto* const face = new ZenFace;
    face->setIndexed(points, nullptr, nullptr, textures, nullptr);
    // With two arrays the numbers alternate per vertex: a point, then its texture, here 0 for all
    // three.
    if (textures)
        face->setIndex(0, 3, 0U, 0U, 1U, 0U, 2U, 0U);
    else
        face->setIndex(0, 3, 1U, 2U, 3U);
    return face;
}

TEST(TextureCoordinates, GoOnFromFaceToFaceOfASet)
{
    const auto points = [] { return shareOf<Zen3dPoint>({{0, 0, 0}, {2, 0, 0}, {2, 1, 0}, {0, 1, 0}}); };
    ZenShare *const shared = points(), *const poor = points();
    ZenShare* const texture = shareOf<ZenTextureUV>({{0.5f, 0.5f}}); // one element for all vertices
    ZenFace* const faces[] = {faceOf(shared), faceOf(shared), faceOf(poor, texture), faceOf(poor)};
    ZenFace* const far = new ZenFace;
    far->setNonIndexed(shareOf<Zen3dPoint>({{4, 0, 0}, {4, 2, 0}}), nullptr, nullptr, nullptr, nullptr);
    ZenFaceSet set(5, faces[0], faces[1], faces[2], faces[3], far);

    set.computeVerticeTextures(nullptr);
    // The far face widens the common bounds to 4 x 2, so point 1 gets u = 2 / 4 instead of the 1
    // that its own face would give.
    const Textures expected{{0, 0}, {0.5f, 0}, {0.5f, 0.25f}, {0, 0.25f}};
    EXPECT_EQ(texturesOf(*faces[0]), expected);
    EXPECT_EQ(faces[1]->vertexSharedTextures(), faces[0]->vertexSharedTextures());
    EXPECT_EQ(faces[1]->vertexTexturesIndex()[2], 3u);
    EXPECT_EQ(faces[2]->vertexSharedTextures(), texture);
    EXPECT_EQ(texturesOf(*faces[3]), expected); // this face has more vertices than the shared texture
    EXPECT_EQ(texturesOf(*far), (Textures{{1, 0}, {1, 0.5f}}));
}

} // namespace
