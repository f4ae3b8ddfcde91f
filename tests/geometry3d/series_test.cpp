/*
 * Lists the faces that each kind of series makes of its vertices, and checks strip lengths and the
 * locks on face normals. The points come from row, which stores each point's number in x, so
 * facesOf can tell whether the coordinates belong to the vertex number returned. It collects the
 * faces by number and again with ZenFaceWalk, and both ways must agree before the result is
 * compared with a table.
 */
#include "geometry3d/arrays.h"
#include "geometry3d/face_walk.h"

#include <memory>
#include <vector>

namespace {

using Corners = std::vector<std::vector<long>>;

// Returns the vertices of all faces.
Corners facesOf(const ZenSeries& series)
{
    Corners faces, walked;
    for (unsigned int face = 0; face < series.faceCardinal(); ++face) {
        faces.emplace_back();
        Zen3dPoint point;
        for (unsigned int corner = 0; corner < series.subFaceVertexCardinal(face); ++corner) {
            faces.back().push_back(series.subFaceVertex(point, face, corner));
            // A vertex the data lacks is given as -1 and has no coordinates to compare.
            if (faces.back().back() >= 0) {
                EXPECT_EQ(point.x, static_cast<float>(faces.back().back()));
            }
        }
    }
    for (ZenFaceWalk face(series); face; face.next()) {
        walked.emplace_back();
        // The walk takes the same number of corners for each face, so equal lists also show that
        // subFaceVertexCardinal agrees with vertexPerFace.
        for (unsigned int corner = 0; corner < series.vertexPerFace(); ++corner)
            walked.back().push_back(face.vertex(corner));
    }
    EXPECT_EQ(walked, faces);
    return faces;
}

// Returns points whose x is their number.
ZenShare* row(unsigned int count)
{
    ZenShare* const share = shareOf<Zen3dPoint>(count);
    for (unsigned int i = 0; i < count; ++i)
        share->points()[i].x = static_cast<float>(i);
    return share;
}

TEST(Series, MakesFacesOfItsVertices)
{
    // In a mesh of 2 by 3 faces a row has 4 points, so face 0 is 0, 1, 1 + 4, 0 + 4. Every second
    // triangle of a strip swaps its last two corners to keep the same turn, and each strip starts
    // this anew. Ten vertices in 2 strips give 5 each, but in 4000000000 strips 0 each. Faces of 4
    // leave two of ten vertices unused, and a size of 0 must give no faces instead of a division
    // by zero.
    const struct {
        const char* what;
        ZenSeriesType type;
        unsigned int a, b, vertices;
        Corners faces;
    } cases[] = {
        {"mesh",
         QuadMesh,
         2,
         3,
         12,
         {{0, 1, 5, 4}, {1, 2, 6, 5}, {2, 3, 7, 6}, {4, 5, 9, 8}, {5, 6, 10, 9}, {6, 7, 11, 10}}},
        {"mesh with too few vertices", QuadMesh, 1, 2, 5, {{0, 1, 4, 3}, {1, 2, -1, 4}}},
        {"strip", TriStrip, 9, 9, 5, {{0, 1, 2}, {1, 3, 2}, {2, 3, 4}}},
        {"strip without a face", TriStrip, 0, 0, 2, {}},
        {"equal strips", RowsTriStrip, 2, 0, 10, {{0, 1, 2}, {1, 3, 2}, {2, 3, 4}, {5, 6, 7}, {6, 8, 7}, {7, 8, 9}}},
        {"no strips", RowsTriStrip, 0, 0, 10, {}},
        {"more strips than vertices", RowsTriStrip, 4000000000, 0, 10, {}},
        {"fan", TriFan, 0, 0, 6, {{0, 1, 2}, {0, 2, 3}, {0, 3, 4}, {0, 4, 5}}},
        {"faces and a rest", Faces, 4, 0, 10, {{0, 1, 2, 3}, {4, 5, 6, 7}}},
        {"faces of nothing", Faces, 0, 0, 10, {}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        ZenSeries series(c.type, c.a, c.b);
        series.setNonIndexed(row(c.vertices), nullptr, nullptr, nullptr, nullptr);
        EXPECT_EQ(facesOf(series), c.faces);
        // The number just past the last face must be refused, also when there are no faces.
        const auto end = static_cast<unsigned int>(c.faces.size());
        EXPECT_EQ(series.subFaceVertexCardinal(end), 0u);
        Zen4dPoint point;
        EXPECT_EQ(series.subFaceVertex(point, end, 0), -1);
    }
}

TEST(Series, StripsOfAnyLengthFollowEachOther)
{
    // Strips without a face still use up their vertices: the lengths 1, 3, 0, 2, 4 start at 0, 1,
    // 4, 4 and 6, so the faces begin at 1 and 6. With 4, 4 and six vertices, only 4 and 5 are left
    // for the second strip, too few for a triangle.
    const struct {
        const char* what;
        std::vector<unsigned int> lengths;
        unsigned int vertices;
        Corners faces;
    } cases[] = {
        {"two", {5, 4}, 9, {{0, 1, 2}, {1, 3, 2}, {2, 3, 4}, {5, 6, 7}, {6, 8, 7}}},
        {"short ones have no face", {1, 3, 0, 2, 4}, 10, {{1, 2, 3}, {6, 7, 8}, {7, 9, 8}}},
        {"longer than the data", {4, 4}, 6, {{0, 1, 2}, {1, 3, 2}}},
        {"none", {}, 5, {}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        ZenShare* const lengths = shareOf<unsigned int>(static_cast<unsigned int>(c.lengths.size()));
        std::ranges::copy(c.lengths, lengths->index());
        ZenTriangleStripSet strips(lengths);
        strips.setNonIndexed(row(c.vertices), nullptr, nullptr, nullptr, nullptr);
        EXPECT_EQ(facesOf(strips), c.faces);
        // The copy must know the lengths as well as the vertices, or its faces would differ.
        const std::unique_ptr<ZenTriangleStripSet> copy(strips.copy());
        EXPECT_EQ(facesOf(*copy), c.faces);
    }
}

TEST(Series, KnowsTheLengthOfItsStrips)
{
    ZenSeries strip(TriStrip, 0, 0), fan(TriFan, 0, 0);
    strip.setNonIndexed(row(7), nullptr, nullptr, nullptr, nullptr);
    EXPECT_EQ(strip.vertexInTriangleStrip(0), 7u);
    // A share of edges holds no lengths, so each strip of it counts as 0 long.
    const ZenTriangleStripSet none(nullptr), wrong(shareOf<ZenEdge>(2));
    EXPECT_EQ(wrong.vertexInTriangleStrip(1), 0u);
    // The two numbers in a message are the strip asked for and the number of strips: 1-1 for a
    // single strip, 0-0 for a fan or a set without lengths.
    EXPECT_EQ(printedBy([&] {
                  EXPECT_EQ(strip.vertexInTriangleStrip(1), 0u);
                  EXPECT_EQ(fan.vertexInTriangleStrip(0), 0u);
                  EXPECT_EQ(none.vertexInTriangleStrip(0), 0u);
              }),
              "ZenSeries::vertexInTriangleStrip : Argument outbounds 1-1.\n"
              "ZenSeries::vertexInTriangleStrip : Argument outbounds 0-0.\n"
              "ZenTriangleStripSet::vertexInTriangleStrip: Argument outbounds 0-0.\n");
}

TEST(Series, HoldsTheNormalsOfItsFaces)
{
    ZenSeries series(Faces, 3, 0);
    ZenShare* const normals = shareOf<Zen3dVector>(1);
    series.normals(normals);
    // Giving the same share again must not add a lock, nor give back the last one on the way,
    // which would delete the share while it is still in use.
    series.normals(normals);
    EXPECT_EQ(normals->lockCount(), 1);
    {
        // The copy takes a lock of its own and returns it at the end of this block.
        const ZenSeries copy(series);
        EXPECT_EQ(copy.normals(), normals);
        EXPECT_EQ(normals->lockCount(), 2);
    }
    // This gives back the last lock, so the share must not be used from here on.
    series.normals(nullptr);
    EXPECT_EQ(series.normals(), nullptr);
}

} // namespace
