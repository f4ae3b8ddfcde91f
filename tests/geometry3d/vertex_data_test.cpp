/*
 * Checks how ZenVertexData holds its arrays and its index. A test creates the vertices from shared
 * arrays, with or without an index, then sets, replaces or removes the index and reads the result
 * back. All the arrays share one index, which has a block of vertex numbers per array, so an
 * indexed object has no vertices until setVertexIndex() succeeds. Lock counts show who still holds
 * a share, and printedBy() catches the messages with which calls are refused.
 */
#include "geometry3d/arrays.h"
#include "geometry3d/vertex_kind.h"

#include <zen/polygon.h>

#include <numeric>
#include <vector>

namespace {

// Derives from ZenVertexData only to reach m_kind. Each instance of are() has the same signature,
// so a table can hold pointers to them and name the expected class per case.
class Vertices : public ZenVertexData {
public:
    template<class Kind>
    bool are() const
    {
        // The cast gives null, and thus false, for a different class and also when there is no
        // kind yet.
        return dynamic_cast<const Kind*>(m_kind.get());
    }
};

TEST(VertexData, HasTheArraysThatItIsGiven)
{
    const struct {
        const char* what;
        bool colors, normals, textures, edges, indexed;
        bool (Vertices::*kind)() const;
    } cases[] = {
        {"points", false, false, false, false, false, &Vertices::are<_ZenVertexP_>},
        {"colours and textures", true, false, true, false, false, &Vertices::are<_ZenVertexPCT_>},
        {"normals and edges", false, true, false, true, false, &Vertices::are<_ZenVertexPNE_>},
        {"all", true, true, true, true, false, &Vertices::are<_ZenVertexPCNET_>},
        {"indexed points", false, false, false, false, true, &Vertices::are<_ZenVertexIP_>},
        {"indexed edges and textures", false, false, true, true, true, &Vertices::are<_ZenVertexIPET_>},
        {"all, indexed", true, true, true, true, true, &Vertices::are<_ZenVertexIPCNET_>},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Vertices data;
        ZenShare* const points = shareOf<Zen3dPoint>(10);
        ZenShare* const colors = c.colors ? shareOf<ZenRGB>(10) : nullptr;
        ZenShare* const normals = c.normals ? shareOf<Zen3dVector>(10) : nullptr;
        ZenShare* const textures = c.textures ? shareOf<ZenTextureUV>(10) : nullptr;
        ZenShare* const edges = c.edges ? shareOf<ZenEdge>(10) : nullptr;
        if (c.indexed)
            data.createIndexedVertex(points, colors, normals, textures, edges);
        else
            data.createNonIndexedVertex(points, colors, normals, textures, edges);

        EXPECT_TRUE((data.*c.kind)());
        // The flags count as 0 or 1. Points are always there, so "colours and textures" gives 1 +
        // 1 + 0 + 1 + 0 = 3; an index is not counted.
        EXPECT_EQ(data.dataNumber(), 1u + c.colors + c.normals + c.textures + c.edges);
        // The arrays alone do not make indexed vertices: until an index is set the count is 0 and
        // the data is not valid, although there are 10 points.
        EXPECT_EQ(data.vertexCardinal(), c.indexed ? 0u : 10u);
        EXPECT_EQ(data.checkValidity(), !c.indexed);
        EXPECT_EQ(data.vertexPointsCardinal(), 10u);
        EXPECT_EQ(data.vertexSharedPoints(), points);
        EXPECT_EQ(data.vertexSharedColors(), colors);
        EXPECT_EQ(data.vertexSharedNormals(), normals);
        EXPECT_EQ(data.vertexSharedTextures(), textures);
        EXPECT_EQ(data.vertexSharedEdges(), edges);
        EXPECT_EQ(data.vertexTextures(), textures ? textures->textures() : nullptr);
        // Holds for the indexed cases too, because creating the vertices sets no index.
        EXPECT_EQ(data.vertexIndex(), nullptr);
        EXPECT_EQ(data.vertexColorsIndex(), nullptr);
    }
}

TEST(VertexData, FindsTheBlockOfEachArrayInItsIndex)
{
    ZenVertexData data;
    data.createIndexedVertex(shareOf<Zen3dPoint>(9), shareOf<ZenRGB>(9), shareOf<Zen3dVector>(9),
                             shareOf<ZenTextureUV>(9), shareOf<ZenEdge>(9));
    const unsigned int points[] = {1, 2}, colors[] = {3, 4}, normals[] = {5, 6}, textures[] = {7, 8}, edges[] = {0, 1};
    data.setVertexIndex(1, 2, points, colors, normals, textures, edges);

    EXPECT_EQ(data.vertexCardinal(), 2u);
    EXPECT_TRUE(data.vertexSharedIndex()->isReadOnly());
    const std::vector<unsigned int> index(data.vertexIndex(), data.vertexIndex() + 10);
    // Edges come before textures in the index, although the parameters are in the opposite order.
    // With 2 vertices the blocks start at 0, 2, 4, 6 and 8, so a change of this order must also
    // change the offsets checked below.
    EXPECT_EQ(index, (std::vector<unsigned int>{1, 2, 3, 4, 5, 6, 0, 1, 7, 8}));
    EXPECT_EQ(data.vertexColorsIndex(), data.vertexIndex() + 2);
    EXPECT_EQ(data.vertexNormalsIndex(), data.vertexIndex() + 4);
    EXPECT_EQ(data.vertexEdgesIndex(), data.vertexIndex() + 6);
    EXPECT_EQ(data.vertexTexturesIndex(), data.vertexIndex() + 8);
}

TEST(VertexData, RefusesAnIndexThatLacksAnArrayOrReachesBeyondOne)
{
    // The arrays below have 3 elements, so 2 is the highest valid number and the 3 in bad is the
    // first beyond the end.
    const unsigned int good[] = {0, 1, 2}, bad[] = {0, 1, 3};
    // A missing block is noticed before the old index is touched, so that one stays. A number out
    // of range costs the object its old index as well. With both points and colours bad, only the
    // points are reported: the check ends at the first fault.
    const struct {
        const unsigned int *points, *colors, *normals, *textures, *edges;
        bool keepsOld;
        const char* message;
    } cases[] = {
        {nullptr, good, good, good, good, true, "ZenVertex::setIndex: Vertex (point) index is empty.\n"},
        {good, nullptr, good, good, good, true, "ZenVertex::setIndex: Need vertex color index.\n"},
        {good, good, nullptr, good, good, true, "ZenVertex::setIndex: Need vertex normal index.\n"},
        {good, good, good, nullptr, good, true, "ZenVertex::setIndex: Need vertex texture index.\n"},
        {good, good, good, good, nullptr, true, "ZenVertex::setIndex: Need vertex edge index.\n"},
        {bad, bad, good, good, good, false, "ZenVertex::setIndex: Some point index exceed max. of array.\n"},
        {good, bad, good, good, good, false, "ZenVertex::setIndex: Some color index exceed max. of array.\n"},
        {good, good, bad, good, good, false, "ZenVertex::setIndex: Some normal index exceed max of array.\n"},
        {good, good, good, bad, good, false, "ZenVertex::setIndex: Some texture index exceed max. of array.\n"},
        {good, good, good, good, bad, false, "ZenVertex::setIndex: Some edge index exceed max. of array.\n"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.message);
        ZenVertexData data;
        data.createIndexedVertex(shareOf<Zen3dPoint>(3), shareOf<ZenRGB>(3), shareOf<Zen3dVector>(3),
                                 shareOf<ZenTextureUV>(3), shareOf<ZenEdge>(3));
        // The old index has 2 vertices and the new one would have 3, so the count afterwards tells
        // whether the old one stayed (2), was dropped (0) or was replaced (3).
        data.setVertexIndex(0, 2, good, good, good, good, good);
        EXPECT_EQ(printedBy([&] { data.setVertexIndex(0, 3, c.points, c.colors, c.normals, c.textures, c.edges); }),
                  c.message);
        EXPECT_EQ(data.vertexCardinal(), c.keepsOld ? 2u : 0u);
    }
}

TEST(VertexData, LosesItsIndexWhenAsked)
{
    const unsigned int index[] = {0, 1, 2};
    ZenVertexData data;
    EXPECT_EQ(printedBy([&] { data.cleanIndex(); }), "ZenVertexData::cleanIndex : Not indexed.\n");
    data.createIndexedVertex(shareOf<Zen3dPoint>(3), nullptr, nullptr, nullptr, nullptr);
    data.setVertexIndex(0, 3, index, nullptr, nullptr, nullptr, nullptr);
    // This second lock keeps the index alive when data lets go of it, so that it can be given back
    // later.
    const ZenUse<ZenShare> share = data.vertexSharedIndex();
    // Setting the index that data already holds must not change the number of locks: one of data
    // and one of share.
    data.setVertexIndex(share);
    EXPECT_EQ(share->lockCount(), 2);
    data.cleanIndex();
    EXPECT_EQ(share->lockCount(), 1);
    EXPECT_EQ(data.vertexCardinal(), 0u);

    // The share alone is enough to restore the vertices: 3 entries for one array make 3 vertices.
    data.setVertexIndex(share);
    EXPECT_EQ(data.vertexCardinal(), 3u);
    // A count of zero removes the index without a message, whereas missing point numbers with a
    // count above zero are an error.
    EXPECT_EQ(printedBy([&] { data.setVertexIndex(0, 0, nullptr, nullptr, nullptr, nullptr, nullptr); }), "");
    EXPECT_EQ(data.vertexSharedIndex(), nullptr);
}

TEST(VertexData, KeepsItsArraysWhenItGetsNone)
{
    ZenVertexData data;
    ZenShare* const points = shareOf<Zen3dPoint>(3);
    data.createNonIndexedVertex(points, nullptr, nullptr, nullptr, nullptr);
    EXPECT_EQ(printedBy([&] {
                  // Points are required. Both calls must fail before they release what the object
                  // already has.
                  data.createNonIndexedVertex(nullptr, nullptr, nullptr, nullptr, nullptr);
                  data.createIndexedVertex(nullptr, nullptr, nullptr, nullptr, nullptr);
              }),
              "ZenVertexData::ZenVertexData : Bad arguments.\nZenVertexData::ZenVertexData : Bad arguments (I).\n");
    EXPECT_EQ(data.vertexSharedPoints(), points);

    // The new vertices use the same points.
    data.createNonIndexedVertex(points, shareOf<ZenRGB>(3), nullptr, nullptr, nullptr);
    // The test holds no lock itself, so the new vertices must lock the points before the old ones
    // release them; otherwise the count could fall to zero in between and the array would be gone.
    EXPECT_EQ(points->lockCount(), 1);
}

TEST(VertexData, CopiesUseTheSameArrays)
{
    const unsigned int index[] = {2, 1, 0};
    auto original = std::make_unique<ZenVertexData>();
    original->createIndexedVertex(shareOf<Zen3dPoint>({{1, 0, 0}, {2, 0, 0}, {3, 0, 0}}), nullptr, nullptr, nullptr,
                                  nullptr);
    original->setVertexIndex(0, 3, index, nullptr, nullptr, nullptr, nullptr);
    const ZenVertexData copy(*original);
    EXPECT_EQ(copy.vertexSharedPoints()->lockCount(), 2);
    EXPECT_EQ(copy.vertexSharedIndex()->lockCount(), 2);
    // The copy has its own locks and must stay usable without the original. Its vertex 0 uses
    // point 2, which is (3, 0, 0).
    original.reset();
    Zen3dPoint point;
    EXPECT_TRUE(copy.point(0, point));
    EXPECT_EQ(point, Zen3dPoint(3, 0, 0));
}

TEST(VertexData, GivesPointsOfBothKindsAsEither)
{
    ZenVertexData plain, rational;
    plain.createIndexedVertex(shareOf<Zen3dPoint>({{0, 0, 0}, {1, 2, 3}}), nullptr, nullptr, nullptr, nullptr);
    const unsigned int index[] = {1};
    plain.setVertexIndex(0, 1, index, nullptr, nullptr, nullptr, nullptr);
    rational.createNonIndexedVertex(shareOf<Zen4dPoint>({{2, 4, 6, 2}}), nullptr, nullptr, nullptr, nullptr);
    EXPECT_FALSE(plain.isRationalPoint());
    EXPECT_TRUE(rational.isRationalPoint());

    Zen3dPoint point;
    Zen4dPoint point4d;
    unsigned int element;
    // The type of the second argument selects the result: the number of the point in its array, or
    // the point itself in three or four coordinates.
    EXPECT_TRUE(plain.point(0, element));
    EXPECT_EQ(element, 1u);
    EXPECT_TRUE(plain.point(0, point4d));
    // A plain point gets 1 as its last coordinate. In the other direction (2, 4, 6, 2) is divided
    // by 2 and becomes (1, 2, 3).
    EXPECT_EQ(point4d, Zen4dPoint(1, 2, 3, 1));
    EXPECT_TRUE(rational.point(0, point));
    EXPECT_EQ(point, Zen3dPoint(1, 2, 3));
    EXPECT_TRUE(rational.point(0, point4d));
    EXPECT_EQ(point4d, Zen4dPoint(2, 4, 6, 2));
    // The limit is the number of vertices, not of points: plain has 2 points but only one vertex.
    EXPECT_FALSE(plain.point(1, point));
    EXPECT_FALSE(rational.point(1, element));
}

TEST(VertexData, IsAsLargeAsItsVertices)
{
    ZenVertexData data;
    EXPECT_EQ(data.bbox3d(), Zen3dVolume());
    data.createIndexedVertex(shareOf<Zen3dPoint>({{1, 5, 0}, {9, 9, 9}, {-1, 2, 3}, {0, 0, -2}}), nullptr, nullptr,
                             nullptr, nullptr);
    // Points count only when a vertex uses them, so without an index the volume is still the empty
    // one.
    EXPECT_EQ(data.bbox3d(), Zen3dVolume());
    const unsigned int index[] = {0, 2, 3};
    data.setVertexIndex(0, 3, index, nullptr, nullptr, nullptr, nullptr);
    // Point 1, (9, 9, 9), is not used. The others reach from (-1, 0, -2) to (1, 5, 3), and the
    // volume is given as that corner and the size (2, 5, 5).
    EXPECT_EQ(data.bbox3d(), Zen3dVolume({-1, 0, -2}, {2, 5, 5}));
}

TEST(VertexData, PrintsWhatEachVertexUses)
{
    ZenVertexData data;
    data.createIndexedVertex(shareOf<Zen4dPoint>({{2, 4, 6, 2}, {0, 0, 1, 1}}), shareOf<ZenRGB>({{1, 0, 0}, {0, 1, 0}}),
                             nullptr, nullptr, shareOf<ZenEdge>({{0}, {1}}));
    // The first vertex uses point 1 and edge 1, the second point 0 and edge 0, so the output
    // follows the vertices and not the arrays. The rational point (2, 4, 6, 2) is printed after
    // division, as 1, 2, 3.
    const unsigned int points[] = {1, 0}, colors[] = {0, 0}, edges[] = {1, 0};
    data.setVertexIndex(0, 2, points, colors, nullptr, nullptr, edges);
    EXPECT_EQ(printedBy([&] { data.print(); }),
              " Begin ZenVertexData :\n"
              "  Vertex configuration :\n"
              "       - color   : True\n"
              "       - normal  : False\n"
              "       - edge    : True\n"
              "       - texture : False\n\n"
              "    -->  indexed  (count = 2) : \n"
              "     PCE : <0.000000, 0.000000, 1.000000> <1.000000, 0.000000, 0.000000>  True \n"
              "     PCE : <1.000000, 2.000000, 3.000000> <1.000000, 0.000000, 0.000000>  False \n"
              " End ZenVertexData.\n");
}

} // namespace
