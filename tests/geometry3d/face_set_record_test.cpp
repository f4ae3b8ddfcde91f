/*
 * Writes face sets and single faces as text, reads them back and compares the text of both. A set
 * whose faces use the same arrays is written in an optimized form: the arrays once, then the
 * indices of the faces in one list with -1 after each face, then their colours and normals.
 * Otherwise each face is written whole, and arrays that were written before are named by number.
 * The last tests put one damaged piece into good text and check the message and what survives.
 */
#include "geometry3d/records.h"

#include <zen/face_set.h>

#include <vector>

namespace {

// Makes faces that refer to the same arrays, which the optimized form needs. Colours, normals,
// textures and edges stay empty until a test sets them, and that has to happen before it calls
// face(), which passes on what the members hold at that moment.
class FaceSetRecordTest : public testing::Test {
protected:
    // Returns a face of these points. All its arrays have the same indices.
    ZenFace* face(std::vector<unsigned int> index)
    {
        auto* const face = new ZenFace;
        face->setIndexed(m_points, m_colors, m_normals, m_textures, m_edges);
        // An index is passed even for arrays that are not set. It leaves no trace in the record,
        // where such an array has the index flag "no".
        face->setIndex(0, static_cast<unsigned int>(index.size()), index.data(), index.data(), index.data(),
                       index.data(), index.data());
        return face;
    }

    ZenUse<ZenShare> m_points = shareOf<Zen3dPoint>({{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}});
    ZenUse<ZenShare> m_colors, m_normals, m_textures, m_edges;
};

TEST_F(FaceSetRecordTest, SharedArraysAreWrittenOnce)
{
    ZenFaceSet set(2, face({0, 1, 2}), face({0, 2, 3}));
    std::ostringstream text;
    ZenOStream out(text);
    // Starts one level deeper, so each line of the expected text has one tab more than in the
    // other tests.
    out.deeper();
    out << set;
    // The index cardinal counts the corners, 3 + 3 = 6, but the list has 8 numbers because a -1
    // ends each face. It breaks the line after six numbers. In faceColor and faceNormal a -1
    // stands for a face that has none.
    EXPECT_EQ(text.str(), "\tfaceSet {\n"
                          "\t\tfaceCardinal\t2\n"
                          "\t\toptimized\tyes\n"
                          "\t\tindexCardinal\t6\n"
                          "\t\trational\tno\n"
                          "\t\tpointCardinal\t4\treadWrite\n"
                          "\t\tcolorCardinal\t0\n"
                          "\t\tnormalCardinal\t0\n"
                          "\t\ttextureCardinal\t0\n"
                          "\t\tedgeCardinal\t0\n"
                          "\t\tpointIndex\tyes\n"
                          "\t\tcolorIndex\tno\n"
                          "\t\tnormalIndex\tno\n"
                          "\t\ttextureIndex\tno\n"
                          "\t\tedgeIndex\tno\n"
                          "\t\tpoint 1 [\n"
                          "\t\t\t0 0 0,\n"
                          "\t\t\t1 0 0,\n"
                          "\t\t\t1 1 0,\n"
                          "\t\t\t0 1 0\n"
                          "\t\t]\n"
                          "\t\tpointFIndex  [ \n"
                          "\t\t\t0, 1, 2, -1, 0, 2, \n"
                          "\t\t\t3, -1\n"
                          "\t\t]\n"
                          "\t\tfaceColor [\n"
                          "\t\t\t-1, -1\n"
                          "\t\t]\n"
                          "\t\tfaceNormal [\n"
                          "\t\t\t-1, -1\n"
                          "\t\t]\n"
                          "\t}\n");
    const auto back = readFrom<ZenFaceSet>(text.str());
    // Both sets are written anew here, since the text above is indented by one level more.
    EXPECT_EQ(textOf(*back), textOf(set));
    EXPECT_EQ(back->bbox3d(), set.bbox3d());
    EXPECT_TRUE(back->faces()[1]->vertexSharedIndex()->isReadOnly());
    // The faces that were read share one array of points, as the written ones did.
    EXPECT_EQ(back->faces()[0]->vertexSharedPoints(), back->faces()[1]->vertexSharedPoints());
}

TEST_F(FaceSetRecordTest, EndsBeforeItSaysWhatIsIndexed)
{
    // Captures by hand, since the set is still needed after the capture has ended.
    testing::internal::CaptureStdout();
    // The record stops before the flags and the arrays. The missing index is reported first, and
    // the set stays without faces.
    const auto set = readFrom<ZenFaceSet>("faceSet { faceCardinal 1 optimized yes indexCardinal 3 rational no "
                                          "pointCardinal 3 readOnly }");
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "ZenFaceSet::ZenFaceSet : Index array is not defined.\n");
    EXPECT_TRUE(set->faces().empty());
}

TEST_F(FaceSetRecordTest, KeepsTheIndicesOfEachArray)
{
    // These arrays have nine elements but there are only four points, so an index such as 8 is
    // right for a texture and would be out of range for a point.
    m_textures = shareOf<ZenTextureUV>(9);
    m_edges = shareOf<ZenEdge>(9);
    m_colors = shareOf<ZenRGB>(9);
    auto* const other = new ZenFace;
    // Passes no normals, just as face() does here, since m_normals is empty. Both faces therefore
    // have the same arrays and fit into one optimized record.
    other->setIndexed(m_points, m_colors, nullptr, m_textures, m_edges);
    const unsigned int points[] = {3, 2}, colors[] = {4, 5}, edges[] = {6, 7}, textures[] = {8, 1};
    // Here the edges come before the textures, while setIndexed takes the textures first. The
    // numbers differ in each list, so an exchange would show in the checks below.
    other->setIndex(0, 2, points, colors, nullptr, edges, textures);
    ZenFaceSet set(2, face({0, 1, 2}), other);
    const std::string text = textOf(set);
    EXPECT_THAT(text, testing::ContainsRegex("pointFIndex(.|\n)*colorFIndex(.|\n)*textureFIndex(.|\n)*edgeFIndex"));
    const auto back = readFrom<ZenFaceSet>(text);
    ASSERT_EQ(back->faces().size(), 2u);
    EXPECT_EQ(back->faces()[1]->vertexTexturesIndex()[0], 8u);
    EXPECT_EQ(back->faces()[1]->vertexEdgesIndex()[0], 6u);
    EXPECT_EQ(textOf(*back), text);
}

TEST_F(FaceSetRecordTest, KeepsTheColoursAndNormalsOfFaces)
{
    ZenFaceSet set(0);
    const ZenRGB red(1, 0, 0);
    // This normal begins with -1, the same number that stands for no normal. The reader has to
    // tell "-1 0 0" from a lone -1 by what follows it.
    const Zen3dVector left(-1, 0, 0);
    for (int i = 0; i < 8; ++i) {
        set.add(face({0, 1, 2}));
        // Three faces have a colour and only the last has a normal, so both lists mix values with
        // -1.
        set.faces()[i]->color(i < 3 ? &red : nullptr);
        set.faces()[i]->normal(i == 7 ? &left : nullptr);
    }
    const std::string text = textOf(set);
    // A line has room for six numbers. A colour takes three of them and a -1 takes one: two
    // colours fill the first line, one colour and three times -1 the second.
    EXPECT_THAT(text, testing::HasSubstr("\tfaceColor [\n"
                                         "\t\t1 0 0, 1 0 0, \n"
                                         "\t\t1 0 0, -1, -1, -1, \n"
                                         "\t\t-1, -1\n"
                                         "\t]\n"
                                         "\tfaceNormal [\n"
                                         "\t\t-1, -1, -1, -1, -1, -1, \n"
                                         "\t\t-1, -1 0 0\n"
                                         "\t]\n"));
    const auto back = readFrom<ZenFaceSet>(text);
    EXPECT_EQ(textOf(*back), text);
    EXPECT_EQ(*back->faces()[7]->normal(), left);
}

TEST_F(FaceSetRecordTest, FacesWithOtherArraysAreWrittenWhole)
{
    const ZenRGB red(1, 0, 0);
    // This face uses the same points but without an index, so the two cannot share one index list
    // and the set is written face by face.
    auto* const plain = new ZenFace;
    plain->setNonIndexed(m_points, nullptr, nullptr, nullptr, nullptr);
    plain->color(&red);
    ZenFaceSet set(2, face({0, 1, 2}), plain);
    const std::string text = textOf(set);
    EXPECT_THAT(text, testing::StartsWith("faceSet {\n\tfaceCardinal\t2\n\toptimized\tno\n"
                                          "\t% ... ZenFace description\n\tpolygon\t1 {\n"));
    // The points were written with the first face, so the second names them as number 1 instead of
    // repeating them.
    EXPECT_THAT(text, testing::EndsWith("\t% ... ZenFace description\n\tpolygon\t\t.USE 1 {\n\t\tindexed\t\tno\n\t}\n"
                                        "\tface {\n\t\tfaceColor\t1 0 0\n\t\tfaceNormal\tNone\n\t}\n}\n"));
    EXPECT_EQ(textOf(*readFrom<ZenFaceSet>(text)), text);

    // A set without faces is written in the plain form too, and reading it gives no message.
    const ZenFaceSet none(0);
    EXPECT_EQ(textOf(none), "faceSet {\n\tfaceCardinal\t0\n\toptimized\tno\n}\n");
    EXPECT_EQ(printedBy([&] { EXPECT_TRUE(readFrom<ZenFaceSet>(textOf(none))->faces().empty()); }), "");
}

TEST_F(FaceSetRecordTest, ADamagedRecordKeepsItsWholeFaces)
{
    ZenFaceSet set(2, face({0, 1, 2}), face({0, 2, 3}));
    const std::string text = textOf(set);
    // Damage up to the end of the point indices costs the set all its faces. After that the faces
    // are complete, so damage in their colours, normals or closing brace leaves both in place.
    // With a face cardinal of 3 the reader wants 6 + 3 = 9 numbers and misses a comma after the
    // eighth. Moving the -1 forward leaves the second face only 0 and 2, so the sizes no longer
    // add up. Index 4 is one beyond the four points.
    const struct {
        const char *from, *to;
        std::size_t faces;
        const char* message;
    } cases[] = {
        {"faceSet", "faces", 0, "ZenFaceSet::ZenFaceSet : Bad item  (faceSet faces)\n"},
        {"{", "[", 0, "ZenFaceSet::ZenFaceSet : Bad begin separator.\n"},
        {"\t2\n", "\t3\n", 0, "## ZenIStream : ReadIndexSet : Bad comma separator.\n"},
        {"yes", "no", 0, "ZenFaceSet : ZenIStream : Bad key (indexCardinal polygon).\n"},
        {"Cardinal\t4\treadWrite", "Cardinal\t0", 0, "ZenFaceSet::ZenFaceSet : Points array is not defined.\n"},
        {"pointIndex\tyes", "pointIndex\tno", 0, "ZenFaceSet::ZenFaceSet : Index array is not defined.\n"},
        {"FIndex  [", "FIndex None", 0, "## ZenIStream : ReadIndexSet : Bad data begin separator.\n"},
        {"3, -1", "-1, 3", 0, "ZenFaceSet::ZenFaceSet: Index size not equal.\n"},
        {"3, -1", "-1, -1", 0, "ZenFaceSet::ZenFaceSet: Index size not equal.\n"},
        {"3, -1", "4, -1", 0, "ZenVertex::setIndex: Some point index exceed max. of array.\n"},
        {"faceColor [", "faceColor None", 2, "ZenFaceSet::ZenFaceSet : Bad data begin separator.\n"},
        {"-1, -1\n\t]\n}", "-1; -1\n\t]\n}", 2, "ZenFaceSet::ZenFaceSet : Bad data end separator.\n"},
        {"-1, -1\n\t]\n}", "-1, -1, }", 2, "ZenFaceSet::ZenFaceSet : Bad data end separator.\n"},
        {"]\n}", "]", 2, "ZenFaceSet::ZenFaceSet : Bad end separator.\n"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.message);
        std::string damaged = text;
        // Replaces the first place where the piece occurs, so a piece must be long enough to hit
        // the right one: the closing brace after "-1, -1" picks the normals and not the colours. A
        // piece that does not occur makes replace throw.
        damaged.replace(text.find(c.from), std::string(c.from).size(), c.to);
        EXPECT_EQ(printedBy([&] { EXPECT_EQ(readFrom<ZenFaceSet>(damaged)->faces().size(), c.faces); }), c.message);
    }
}

TEST(FaceRecord, SaysWhatIsDamaged)
{
    ZenFace face;
    face.setNonIndexed(shareOf<Zen3dPoint>(3), nullptr, nullptr, nullptr, nullptr);
    const std::string text = textOf(face);
    // The brace belongs to the first two pieces because "face" alone would also match the start of
    // other words. In the fourth case the normal has two numbers where three are needed, so it is
    // dropped.
    const struct {
        const char *from, *to, *message;
    } cases[] = {
        {"face {", "series {", "ZenFace::ZenFace : Bad item  (face series)\n"},
        {"face {", "face (", "ZenFace::ZenFace : Bad begin separator.\n"},
        {"faceColor", "color", "ZenFace::ZenFace : Not a face color item (faceColor color)\n"},
        {"faceNormal\tNone", "faceNormal\t1 2 }", "ZenFace::ZenFace : Bad end separator.\n"},
        {"faceNormal", "normal", "ZenFace::ZenFace : Not a face normal item (faceNormal normal)\n"},
    };
    for (const auto& c : cases) {
        std::string damaged = text;
        damaged.replace(text.find(c.from), std::string(c.from).size(), c.to);
        EXPECT_EQ(printedBy([&] {
                      const auto read = readFrom<ZenFace>(damaged);
                      // The vertices come before the part that is damaged here, so they are kept
                      // in each case, while the face has no normal.
                      EXPECT_EQ(read->vertexCardinal(), 3u);
                      EXPECT_EQ(read->normal(), nullptr);
                  }),
                  c.message);
    }
}

} // namespace
