/*
 * Writes series and strip sets as text, reads them back and compares the two, then feeds the
 * reader damaged records. A record is a polygon block followed by a block for the series or the
 * strips, and the tests cut the text at the closing braces to look at or replace the second block.
 * Shares are numbered within one stream, so items that refer to each other's shares must be
 * written and read through the same one. A damaged second block leaves the vertices in place but
 * may cost faces or normals.
 */
#include "geometry3d/records.h"

#include <zen/series.h>

namespace {

// Gives the series this number of vertices. Their values do not matter.
template<class Series>
void giveVertices(Series& series, unsigned int count)
{
    series.setNonIndexed(shareOf<Zen3dPoint>(count), nullptr, nullptr, nullptr, nullptr);
}

// Skips the first closing brace and its line end, two characters, so the result starts at the
// second block. The text must contain such a line.
std::string afterPolygon(const std::string& text)
{
    return text.substr(text.find("}\n") + 2);
}

TEST(SeriesRecord, HasItsNumbersAndANormalForEachFace)
{
    // One row of two quads needs (1 + 1) * (2 + 1) = 6 vertices and has two faces, so two normals
    // fit.
    ZenSeries mesh(QuadMesh, 1, 2);
    giveVertices(mesh, 6);
    const std::string head = "% ... ZenSeries description\n"
                             "series {\n"
                             "\t% ... (0 : QuadMesh, 1 : TriStrip, 2 : RowsTriStrip, \n"
                             "\t%      3 : TriFan, 4 : Faces)\n"
                             "\tulData\t\t0\n"
                             "\tseriesData1\t1\n"
                             "\tseriesData2\t2\n";
    EXPECT_EQ(afterPolygon(textOf(mesh)), head + "\tfaceNormal\tNone\n}\n");
    mesh.normals(shareOf<Zen3dVector>({{0, 0, 1}, {0, 1, 0}}));
    EXPECT_EQ(afterPolygon(textOf(mesh)), head + "\tfaceNormal [\n\t\t0 0 1,\n\t\t0 1 0\n\t]\n}\n");

    const auto back = readFrom<ZenSeries>(textOf(mesh));
    EXPECT_EQ(textOf(*back), textOf(mesh));
    ASSERT_TRUE(back->normals());
    EXPECT_EQ(back->normals()->cardinal(), 2u);
    // Normals read from a record come back read-only, although the share written here was not made
    // so.
    EXPECT_TRUE(back->normals()->isReadOnly());
}

// Four vertices make a fan of two faces, so a single normal does not fit and is not written. One
// vertex makes no face at all; the count must come out as 0 there and not wrap below zero.
TEST(SeriesRecord, LeavesOutNormalsThatAreNotOneForEachFace)
{
    ZenSeries fan(TriFan, 0, 0);
    giveVertices(fan, 4);
    fan.normals(shareOf<Zen3dVector>(1));
    EXPECT_EQ(readFrom<ZenSeries>(textOf(fan))->normals(), nullptr);
    giveVertices(fan, 1);
    EXPECT_EQ(readFrom<ZenSeries>(textOf(fan))->normals(), nullptr);
}

TEST(SeriesRecord, StripsShareTheirLengths)
{
    // The strips use 5 + 1 + 3 = 9 vertices and have 3 + 0 + 1 = 4 faces, since a strip of n
    // vertices has n - 2 faces and one shorter than three has none.
    const ZenUse<ZenShare> lengths = shareOf<unsigned int>({5, 1, 3});
    ZenTriangleStripSet first(lengths), second(lengths);
    for (ZenTriangleStripSet* strips : {&first, &second}) {
        giveVertices(*strips, 9);
        strips->normals(shareOf<Zen3dVector>(4)); // strips of equal lengths would have another number of normals
    }
    const std::string text = textOf(first, second);
    EXPECT_THAT(text, testing::HasSubstr("% ... ZenTriangleStripSet description\n"
                                         "triangleStripSet {\n"
                                         "\t% Shared data ...\n"
                                         "\tcardinal\t3\treadWrite\n"
                                         "\tsharedIndex 2 [\n"
                                         "\t\t5, 1, 3 \n"
                                         "\t]\n"
                                         "}\n"));
    // The second set refers to the lengths by the number they got in the first, which works
    // because both go to one stream.
    EXPECT_THAT(text, testing::EndsWith("triangleStripSet {\n\tsharedIndex\t.USE 2\n}\n"));

    Reading reading(text);
    const auto a = reading.read<ZenTriangleStripSet>(), b = reading.read<ZenTriangleStripSet>();
    // The checks that follow use the strips after the reader is cleaned, so they must hold their
    // lengths and normals themselves.
    reading.in().clean();
    // Equal text also shows that both sets share one array of lengths again, as otherwise the
    // second would write its own list.
    EXPECT_EQ(textOf(*a, *b), text);
    EXPECT_EQ(b->faceCardinal(), 4u);
    ASSERT_TRUE(b->normals());
    EXPECT_EQ(b->normals()->cardinal(), 4u);
}

TEST(SeriesRecord, StripsMayHaveNoLengths)
{
    // Null lengths are allowed: the block is written empty, and reading it gives no rows and no
    // message.
    ZenTriangleStripSet strips(nullptr);
    giveVertices(strips, 3);
    EXPECT_THAT(textOf(strips), testing::EndsWith("triangleStripSet {\n}\n"));
    EXPECT_EQ(printedBy([&] { EXPECT_EQ(readFrom<ZenTriangleStripSet>(textOf(strips))->rows(), 0u); }), "");
}

TEST(SeriesRecord, ADamagedRecordHasNoMoreFacesThanVertices)
{
    ZenSeries series(TriStrip, 0, 0);
    giveVertices(series, 4);
    std::string polygon = textOf(series);
    // Keeps just the polygon block with its four vertices, to which each case adds its own second
    // block.
    polygon.erase(polygon.find("}\n") + 2);
    // A mesh of 1 by 4 needs 2 * 5 = 10 vertices, so it loses its faces. 65536 * 65536 is 2^32, a
    // product that becomes 0 in 32 bits and must not pass as small. A fan counts its faces from
    // the vertices, 4 - 2 = 2, whatever seriesData1 says. Normals are kept once there is one for
    // each face, even if the list then ends badly; a shorter list is dropped whole.
    const struct {
        const char* what;
        std::string text;
        unsigned int faces, normals;
        const char* messages;
    } cases[] = {
        {"another block", "face {", 0, 0, "ZenSeries::ZenSeries : Bad item  (series face)\n"},
        {"no brace", "series [", 0, 0, "ZenSeries::ZenSeries : Bad begin separator.\n"},
        {"no such type", "series { ulData 5", 0, 0, "ZenSeries::ZenSeries : Bad item  (ulData 5)\n"},
        {"a mesh without its last row", "series { ulData 0 seriesData1 1 seriesData2 4 faceNormal None }", 0, 0,
         "ZenVertexData: Read : Bad file definition.\n"},
        {"too large a mesh", "series { ulData 0 seriesData1 65536 seriesData2 65536 faceNormal None }", 0, 0,
         "ZenVertexData: Read : Bad file definition.\n"},
        {"too many strips", "series { ulData 2 seriesData1 3 seriesData2 4294967295 faceNormal None }", 0, 0,
         "ZenVertexData: Read : Bad file definition.\n"},
        {"triangles with many corners", "series { ulData 3 seriesData1 4294967295 seriesData2 0 faceNormal None }", 2,
         0, ""},
        {"no list", "series { ulData 1 seriesData1 3 seriesData2 0 faceNormal 0 0 1", 2, 0,
         "ZenSeries::ZenSeries : Bad data separator (normals).\n"},
        {"short list", "series { ulData 1 seriesData1 3 seriesData2 0 faceNormal [ 0 0 1 ] }", 2, 0,
         "ZenSeries::ZenSeries : Bad data end separator (1).\n"},
        {"damaged list", "series { ulData 1 seriesData1 3 seriesData2 0 faceNormal [ 0 0 1; 0 0 1 ] }", 2, 0,
         "ZenSeries::ZenSeries : Bad data end separator (1).\n"},
        {"long list", "series { ulData 1 seriesData1 3 seriesData2 0 faceNormal [ 0 0 1, 0 0 1, ] }", 2, 2,
         "ZenSeries::ZenSeries : Bad data end separator (2).\n"},
        {"no end", "series { ulData 1 seriesData1 3 seriesData2 0 faceNormal None", 2, 0,
         "ZenSeries::ZenSeries : Bad end separator.\n"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        EXPECT_EQ(printedBy([&] {
                      const auto read = readFrom<ZenSeries>(polygon + c.text);
                      // The polygon block is intact in each case, so its vertices must survive
                      // whatever happens to the series.
                      EXPECT_EQ(read->vertexCardinal(), 4u);
                      EXPECT_EQ(read->faceCardinal(), c.faces);
                      EXPECT_EQ(read->normals() ? read->normals()->cardinal() : 0, c.normals);
                  }),
                  c.messages);
    }
}

TEST(SeriesRecord, StripsTakeOnlyLengthsOfTheirVertices)
{
    ZenTriangleStripSet strips(nullptr);
    giveVertices(strips, 4);
    std::string text = textOf(strips);
    // Opens the block again by removing its last brace, so that lengths can be added inside it.
    text.erase(text.rfind('}'));
    // 4 + 4294967295 is 2^32 + 3, which would wrap to 3 in 32 bits and seem to fit the four
    // vertices. The second text refers to points where lengths belong. Both end with no rows.
    for (const char* lengths : {"cardinal 2 readOnly sharedIndex 2 [ 4, 4294967295 ]", "sharedPoints .USE 1"})
        EXPECT_EQ(printedBy([&] { EXPECT_EQ(readFrom<ZenTriangleStripSet>(text + lengths + " }")->rows(), 0u); }),
                  "ZenTriangleStripSet::vertexInTriangleStrip: Bad definition of ZenTriangleStripSet.\n")
            << lengths;
}

TEST(SeriesRecord, AnyUnknownWordMayBeginIt)
{
    ZenSeries series(Faces, 3, 0);
    giveVertices(series, 3);
    std::string text = textOf(series);
    // The new word is longer than the seven characters it replaces, so the reader cannot rely on
    // their number. Three vertices with three to a face still make one face.
    text.replace(0, 7, "Dodecahedron");
    EXPECT_EQ(readFrom<ZenSeries>(text)->faceCardinal(), 1u);
}

} // namespace
