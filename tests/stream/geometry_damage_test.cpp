/*
 * Damages the text of polygons, meshes, strips and face sets, and reads every element of whatever
 * comes back. The constructor writes eight records into m_text and reads them once unharmed; the
 * tests then cut the text or change its words and pass it to use(). The overloads of use() go from
 * the text to the objects and down to their vertices, adding values to m_sum, so that an index
 * outside its array leads to a read that the address sanitizer can report. largestBlock is shared
 * with the hook in damage_test.cpp when both are linked into one program.
 */
#include "stream/damage.h"

#include <zen/face_set.h>
#include <zen/series.h>
#include <zen/stream.h>

#include <gtest/gtest.h>

#include <sstream>

namespace {

constexpr unsigned int kVertices = 4;

// The text of records that have everything a record of geometry may have.
class GeometryDamageTest : public testing::Test {
protected:
    GeometryDamageTest()
    {
        const ZenUse<ZenShare> points = new ZenShare(kVertices, new Zen3dPoint[kVertices], 0, 1);
        const ZenUse<ZenShare> colors = new ZenShare(kVertices, new ZenRGB[kVertices], 0, 1);
        const ZenUse<ZenShare> normals = new ZenShare(kVertices, new Zen3dVector[kVertices], 0, 1);
        const ZenUse<ZenShare> textures = new ZenShare(kVertices, new ZenTextureUV[kVertices], 0, 1);
        const ZenUse<ZenShare> edges = new ZenShare(kVertices, new ZenEdge[kVertices], 0, 1);
        const auto index = [&](ZenPolygon& polygon) {
            polygon.setIndexed(points, colors, normals, textures, edges);
            // Three vertices with an index into each of the five arrays need 15 numbers, all below
            // kVertices.
            polygon.setIndex(0, 3, 0U, 1U, 2U, 3U, 0U, 1U, 2U, 3U, 0U, 1U, 2U, 3U, 0U, 1U, 2U);
        };
        ZenPolygon plain, same, rational;
        plain.setNonIndexed(points, colors, normals, textures, edges);
        index(same);
        rational.setNonIndexed(new ZenShare(2, new Zen4dPoint[2], 0, 1), nullptr, nullptr, nullptr, nullptr);
        // A mesh of one by one quads has four vertices and one face, hence four points but a
        // single normal for the faces.
        ZenSeries mesh(QuadMesh, 1, 1);
        mesh.setNonIndexed(points, colors, nullptr, nullptr, nullptr);
        mesh.normals(new ZenShare(1, new Zen3dVector[1], 0, 1));
        // Strips of 1 and 3 vertices use up the four points.
        ZenTriangleStripSet strips(new ZenShare(2, new unsigned int[2]{1, 3}, 0, 1));
        strips.setNonIndexed(points, nullptr, normals, nullptr, nullptr);
        ZenFaceSet shared(0), whole(0);
        const ZenRGB red(1, 0, 0);
        for (int i = 0; i < 2; ++i) {
            auto* const face = new ZenFace;
            index(*face);
            face->color(i == 0 ? &red : nullptr);
            shared.add(face);
        }
        whole.add(new ZenFace(*shared.faces()[0]));
        whole.add(new ZenFace);
        whole.faces()[1]->setNonIndexed(points, nullptr, nullptr, nullptr, nullptr);

        std::ostringstream text;
        ZenOStream out(text);
        // The order must match the reads in use(const std::string&). One polygon is written twice,
        // so the text also has a record whose data came before.
        out << plain << same << same << rational << mesh << strips << shared << whole;
        m_text = text.str();
        use(m_text);
        // The six records before the face sets have 4 + 3 + 3 + 2 + 4 + 4 = 20 vertices, the first
        // face set 3 + 3 and the second 3 + 4. A smaller sum would mean that the unharmed text is
        // not read whole, and the tests would try less than they seem to.
        EXPECT_EQ(m_vertices, 33u);
    }

    void TearDown() override { EXPECT_NE(m_sum, 0); } // uses the sum, so that no compiler leaves out the reading

    // Reads all elements, as drawing and saving do.
    void use(const ZenVertexData& data)
    {
        // Without an index the elements are in the order of the vertices, so vertex i uses element
        // i.
        const auto element = [](unsigned int i, const unsigned int* index) { return index ? index[i] : i; };
        for (unsigned int i = 0; i < data.vertexCardinal(); ++i, ++m_vertices) {
            Zen3dPoint point;
            m_sum += data.point(i, point) ? point.x : 0;
            if (const ZenRGB* const colors = data.vertexColors())
                m_sum += colors[element(i, data.vertexColorsIndex())].blue;
            if (const Zen3dVector* const normals = data.vertexNormals())
                m_sum += normals[element(i, data.vertexNormalsIndex())].z;
            if (const ZenTextureUV* const textures = data.vertexTextures())
                m_sum += textures[element(i, data.vertexTexturesIndex())].v;
            if (const ZenEdge* const edges = data.vertexEdges())
                m_sum += edges[element(i, data.vertexEdgesIndex())].flag;
        }
    }
    void use(const ZenPolygon& polygon)
    {
        // The cast chooses the overload for vertex data; without it this function would call
        // itself without end.
        use(static_cast<const ZenVertexData&>(polygon));
        std::ostringstream text;
        ZenOStream out(text);
        out << polygon;
    }
    void use(const ZenSeries& series)
    {
        use(static_cast<const ZenPolygon&>(series));
        for (unsigned int face = 0; face < series.faceCardinal(); ++face) {
            Zen4dPoint point;
            for (unsigned int corner = 0; corner < series.subFaceVertexCardinal(face); ++corner)
                m_sum += static_cast<float>(series.subFaceVertex(point, face, corner));
            // These normals belong to faces and not to vertices, so they are indexed by face.
            m_sum += series.normals() ? series.normals()->normals()[face].z : 0;
        }
    }
    void use(const ZenFaceSet& faces)
    {
        for (const auto& face : faces.faces())
            use(*face);
        std::ostringstream text;
        ZenOStream out(text);
        out << faces;
    }
    template<class Item>
    void readOne(ZenIStream& in)
    {
        // Stays null if nothing could be read, and deleting null does nothing.
        Item* item = nullptr;
        in >> item;
        if (item)
            use(*item);
        delete item;
    }
    void use(const std::string& text)
    {
        std::istringstream file(text);
        // There is no director, so geometry has to be readable without one. All eight reads share
        // this stream, and those after a damaged record go on from wherever it stopped.
        ZenIStream in(nullptr, file);
        for (int i = 0; i < 4; ++i)
            readOne<ZenPolygon>(in);
        readOne<ZenSeries>(in);
        readOne<ZenTriangleStripSet>(in);
        readOne<ZenFaceSet>(in);
        readOne<ZenFaceSet>(in);
    }

    std::string m_text;
    unsigned long m_vertices = 0;
    float m_sum = 0;
};

TEST_F(GeometryDamageTest, TextMayEndAnywhere)
{
    // Catches the many messages about damaged texts. GoogleTest allows one capture at a time, so
    // each has to be ended before the next begins.
    testing::internal::CaptureStdout();
    for (std::size_t length = 0; length < m_text.size(); ++length)
        use(m_text.substr(0, length));
    testing::internal::GetCapturedStdout();
}

TEST_F(GeometryDamageTest, AnyWordMayBeAnother)
{
    testing::internal::CaptureStdout();
    const std::size_t largest = useWithOtherWords(m_text, [this](const std::string& text) { use(text); });
    // Ends the capture before the check, so that a failure is printed and not swallowed.
    testing::internal::GetCapturedStdout();
    EXPECT_LT(largest, 1u << 20);
}

TEST_F(GeometryDamageTest, WordsMayChangePlaces)
{
    testing::internal::CaptureStdout();
    useWithMovedWords(m_text, 10000, [this](const std::string& text) { use(text); });
    testing::internal::GetCapturedStdout();
}

} // namespace
