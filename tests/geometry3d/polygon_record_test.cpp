/*
 * Writes polygons as text and reads them back. An array gets a number when it is first written,
 * and later polygons name it with .USE and that number. The reader remembers the numbered arrays,
 * so polygons that belong together must be read in order from one Reading. The tests cover the
 * exact text, the sharing of arrays, how long they live, and the messages for damaged records and
 * for references that do not fit.
 */
#include "geometry3d/records.h"

#include <zen/polygon.h>

#include <vector>

namespace {

// Each call makes a new share, so polygons have the same points only if a test keeps one share and
// passes it to them.
ZenShare* triangle()
{
    return shareOf<Zen3dPoint>({{0, 0, 0}, {1, 0, 0}, {0, 1, 0}});
}

// Copies the indices into a vector, so that two blocks are compared by their values and not by
// their addresses. The block must have at least this many elements.
std::vector<unsigned int> valuesOf(const unsigned int* block, unsigned int count)
{
    return {block, block + count};
}

TEST(PolygonRecord, HasTheArraysAndWhetherTheyMayBeChanged)
{
    ZenPolygon polygon;
    // The 1 after the colours marks their share as read only. The points are made without it, and
    // the record says so for each array.
    polygon.setNonIndexed(triangle(), shareOf<ZenRGB>({{1, 0, 0}, {0, 0.5f, 0}, {0, 0, 1}}, 1), nullptr, nullptr,
                          nullptr);
    const std::string text = textOf(polygon);
    EXPECT_EQ(text, "polygon\t1 {\n"
                    "\tindexed\t\tno\n"
                    "\trational\tno\n"
                    "\tpointCardinal\t3\treadWrite\n"
                    "\tcolorCardinal\t3\treadOnly\n"
                    "\tnormalCardinal\t0\n"
                    "\ttextureCardinal\t0\n"
                    "\tedgeCardinal\t0\n"
                    "\tpoint 1 [\n"
                    "\t\t0 0 0,\n"
                    "\t\t1 0 0,\n"
                    "\t\t0 1 0\n"
                    "\t]\n"
                    "\tcolor 2 [\n"
                    "\t\t1 0 0,\n"
                    "\t\t0 0.5 0,\n"
                    "\t\t0 0 1\n"
                    "\t]\n"
                    "}\n");
    const auto back = readFrom<ZenPolygon>(text);
    EXPECT_EQ(textOf(*back), text);
    EXPECT_EQ(back->bbox3d(), polygon.bbox3d());
    EXPECT_EQ(back->vertexSharedPoints()->lockCount(), 1); // the reader has released the points
}

TEST(PolygonRecord, HasABlockOfIndicesForEachArray)
{
    ZenPolygon polygon;
    // Points with a weight make the record rational. There are no colours, so no block of colour
    // indices is expected either.
    polygon.setIndexed(shareOf<Zen4dPoint>(10), nullptr, shareOf<Zen3dVector>(10), shareOf<ZenTextureUV>(10),
                       shareOf<ZenEdge>({{0}, {1}, {'\n'}}));
    // Nine indices are one more than fit on a line, so the last one stands on a line of its own.
    // It differs from the others in the normals and textures, which shows whether it arrived.
    const unsigned int points[] = {0, 1, 2, 3, 4, 5, 6, 7, 8}, normals[] = {1, 1, 1, 1, 1, 1, 1, 1, 9},
                       textures[] = {2, 2, 2, 2, 2, 2, 2, 2, 8}, edges[] = {0, 1, 2, 0, 1, 2, 0, 1, 2};
    ASSERT_TRUE(polygon.setIndex(1, 9, points, nullptr, normals, edges, textures));
    const std::string text = textOf(polygon);
    EXPECT_THAT(text, testing::HasSubstr("\tindexed\t\tyes\n\tindexCardinal\t9\treadOnly\n\trational\tyes\n"));
    // The points, normals, textures and edges have taken the numbers 1 to 4, so the point index is
    // number 5. The blocks for the other arrays follow without a number.
    EXPECT_THAT(text, testing::HasSubstr("\tpointIndex 5 [\n"
                                         "\t\t0, 1, 2, 3, 4, 5, 6, 7, \n\t\t8 \n\t]\n"
                                         "\tnormalIndex  [\n"
                                         "\t\t1, 1, 1, 1, 1, 1, 1, 1, \n\t\t9 \n\t]\n"
                                         "\ttextureIndex  [\n"
                                         "\t\t2, 2, 2, 2, 2, 2, 2, 2, \n\t\t8 \n\t]\n"
                                         "\tedgeIndex  [\n"
                                         "\t\t0, 1, 2, 0, 1, 2, 0, 1, \n\t\t2 \n\t]\n}\n"));
    const auto back = readFrom<ZenPolygon>(text);
    ASSERT_EQ(back->vertexCardinal(), 9u);
    EXPECT_EQ(valuesOf(back->vertexTexturesIndex(), 9), valuesOf(textures, 9));
    EXPECT_EQ(valuesOf(back->vertexEdgesIndex(), 9), valuesOf(edges, 9));
    EXPECT_EQ(back->vertexEdges()[0].flag, 0);
    EXPECT_EQ(back->vertexEdges()[2].flag, 1); // any other value of the flag would be white space in the text
}

TEST(PolygonRecord, RefersToArraysThatWereWrittenBefore)
{
    // Keeps the shares in variables, because several polygons must refer to the very same arrays.
    const ZenUse<ZenShare> points = triangle(), index = shareOf<unsigned int>({2, 1, 0});
    ZenPolygon first, same, coloured, indexed, other;
    first.setNonIndexed(points, nullptr, nullptr, nullptr, nullptr);
    same.setNonIndexed(points, nullptr, nullptr, nullptr, nullptr);
    coloured.setNonIndexed(points, shareOf<ZenRGB>(3), nullptr, nullptr, nullptr);
    for (ZenPolygon* polygon : {&indexed, &other}) {
        polygon->setIndexed(points, nullptr, nullptr, nullptr, nullptr);
        polygon->setIndex(index);
    }
    std::string text = textOf(first, same, coloured, indexed, other);
    // Drops the first polygon. It has one tab and a number after its word, while a reference has
    // two tabs, so the search finds the second.
    text.erase(0, text.find("polygon\t\t"));
    EXPECT_THAT(text, testing::StartsWith("polygon\t\t.USE 1 {\n\tindexed\t\tno\n}\npolygon\t2 {\n"));
    // The colours are new, so this polygon is written out, but its points are still only named.
    EXPECT_THAT(text, testing::HasSubstr("\tpoint\t\t.USE 1\n\tcolor 2 [\n"));
    // The first polygon with the index writes it as number 3, after the points and the colours.
    // The next one has the same index and only names it.
    EXPECT_THAT(text, testing::EndsWith("}\npolygon\t\t.USE 1 {\n\tindexed\t\tyes\n\tindexCardinal\t3\treadWrite\n"
                                        "\tpointIndex 3 [\n\t\t2, 1, 0 \n\t]\n}\n"
                                        "polygon\t\t.USE 1 {\n\tindexed\t\tyes\n\tindexCardinal\t3\treadWrite\n"
                                        "\tpointIndex\t.USE 3\n}\n"));

    Reading reading(textOf(first, same, coloured, indexed, other));
    // The variables are initialized from left to right, so a to e hold the polygons in the order
    // of the text.
    const auto a = reading.read<ZenPolygon>(), b = reading.read<ZenPolygon>(), c = reading.read<ZenPolygon>(),
               d = reading.read<ZenPolygon>(), e = reading.read<ZenPolygon>();
    // Makes the reader give up its own hold on the arrays. Without this the count below would
    // include more than the five polygons.
    reading.in().clean();
    for (const auto* polygon : {&b, &c, &d, &e})
        EXPECT_EQ((*polygon)->vertexSharedPoints(), a->vertexSharedPoints());
    EXPECT_EQ(a->vertexSharedPoints()->lockCount(), 5);
    EXPECT_EQ(e->vertexSharedIndex(), d->vertexSharedIndex());
}

TEST(PolygonRecord, PolygonsDeletedAfterWritingKeepTheirOwnPoints)
{
    std::ostringstream text;
    ZenOStream out(text);
    Zen3dPoint points[1];
    // Each polygon is gone before the next is made, so a new one or its share may get the same
    // address. A writer that knew them by address alone would refer to the old points, and x would
    // not come back as 0, 1, 2.
    for (points[0].x = 0; points[0].x < 3; ++points[0].x) {
        ZenPolygon part;
        part.setNonIndexed(new ZenShare(1, points, 0, 0), nullptr, nullptr, nullptr, nullptr);
        out << part;
    }
    Reading reading(text.str());
    for (float x = 0; x < 3; ++x)
        EXPECT_EQ(reading.read<ZenPolygon>()->bbox3d().origin.x, x);
}

TEST(PolygonRecord, RefersOnlyToArraysThatWereWritten)
{
    const ZenUse<ZenShare> points = triangle();
    ZenPolygon withoutIndex, whole;
    // This polygon is set up for an index but has none, so it cannot be written properly and its
    // points must not count as written. The next polygon has the same points and must write them
    // out itself.
    withoutIndex.setIndexed(points, nullptr, nullptr, nullptr, nullptr);
    whole.setNonIndexed(points, nullptr, nullptr, nullptr, nullptr);
    // Used only to keep the messages out of the test output. What they say is not checked.
    printedBy([&] {
        Reading reading(textOf(withoutIndex, whole));
        // The first record has to be read as well to get to the second.
        reading.read<ZenPolygon>();
        EXPECT_EQ(reading.read<ZenPolygon>()->vertexCardinal(), 3u);
    });
}

TEST(PolygonRecord, ArraysMayHaveMoreThanThePointsNeed)
{
    ZenPolygon polygon;
    polygon.setNonIndexed(triangle(), shareOf<ZenRGB>(9), nullptr, nullptr, nullptr);
    const auto back = readFrom<ZenPolygon>(textOf(polygon));
    EXPECT_EQ(back->vertexCardinal(), 3u);
    EXPECT_EQ(back->vertexColorsCardinal(), 9u);
    // Nine colours for three points are more than enough, but two leave the last point without
    // one. The record can be written, and the reader then finds it invalid.
    polygon.setNonIndexed(triangle(), shareOf<ZenRGB>(2), nullptr, nullptr, nullptr);
    EXPECT_EQ(printedBy([&] { EXPECT_FALSE(readFrom<ZenPolygon>(textOf(polygon))->checkValidity()); }),
              "ZenVertexData: Read : Bad file definition.\n");
}

TEST(PolygonRecord, ReferencesOutliveThePolygonThatTheyName)
{
    ZenPolygon polygon;
    polygon.setNonIndexed(triangle(), nullptr, nullptr, nullptr, nullptr);
    // The second and third records only name the points of the first.
    Reading reading(textOf(polygon, polygon, polygon));
    // The polygon is dropped at once, and the second one gets other points below. The third can
    // still find them only because the reader holds the array itself.
    reading.read<ZenPolygon>();
    const auto second = reading.read<ZenPolygon>();
    second->setNonIndexed(shareOf<Zen3dPoint>(1), nullptr, nullptr, nullptr, nullptr);
    EXPECT_EQ(reading.read<ZenPolygon>()->bbox3d(), polygon.bbox3d());
}

TEST(PolygonRecord, WithoutIndicesHasNoIndex)
{
    ZenPolygon polygon;
    polygon.setIndexed(triangle(), nullptr, nullptr, nullptr, nullptr);
    EXPECT_EQ(printedBy([&] { textOf(polygon); }), "ZenVertexData::writeIndexed : Invalid vertex data.\n");
    // A share with no elements counts as an index, unlike no share at all. The polygon is then
    // valid, with zero vertices.
    polygon.setIndex(shareOf<unsigned int>(0));
    Reading reading(textOf(polygon) + "next");
    EXPECT_EQ(printedBy([&] { EXPECT_EQ(reading.read<ZenPolygon>()->vertexCardinal(), 0u); }), "");
    // The reader must stop right after the closing brace and leave what follows.
    EXPECT_EQ(reading.rest(), "next");
}

TEST(PolygonRecord, ADamagedRecordHasNoVertices)
{
    // Pieces for the records below, each with two points. A later piece uses the earlier ones, so
    // their order matters.
    const std::string points = "pointCardinal 2 readWrite ",
                      none = "normalCardinal 0 textureCardinal 0 edgeCardinal 0 ",
                      plain = " { indexed no rational no " + points + "colorCardinal 0 " + none,
                      two = "point 1 [ 0 0 0, 1 1 1 ] ",
                      indexed = " { indexed yes indexCardinal 2 readOnly rational no " + points + "colorCardinal 0 " +
                                none + two;
    // The number 4 was never given to an array, and number 1 belongs to the points, so neither
    // reference can be resolved. Index 2 is one beyond the two points. With an index cardinal of 2
    // a third index stands where the bracket should close. Some damage is reported twice: by the
    // part that finds it, and again by the polygon, which no longer finds its end.
    const struct {
        std::string text;
        const char* messages;
    } cases[] = {
        {"1 [", "ZenPolygon::ZenPolygon : Bad begin separator.\n"},
        {".USE 4 { indexed no }", "ZenPolygon::ZenPolygon : Internal error.\n"},
        {"1" + plain + "point 1 ( 0 0 0", "ZenVertexData::readPoints : Bad data begin separator. \n"
                                          "ZenPolygon::ZenPolygon : Bad end separator.\n"},
        {"1" + plain + "point 1 [ 0 0 0 1 1 1 ] }", "ZenVertexData::readPoints : Bad comma separator.\n"
                                                    "ZenPolygon::ZenPolygon : Bad end separator.\n"},
        {"1" + plain + "point 1 [ 0 0 0, 1 1 1, ] }", "ZenVertexData::readPoints : Bad data end separator.\n"
                                                      "ZenPolygon::ZenPolygon : Bad end separator.\n"},
        {"1" + plain + two, "ZenPolygon::ZenPolygon : Bad end separator.\n"},
        {"1 { indexed no rational no " + points + "colorCardinal 1 readwrite " + none + two + "color 2 [ 1 0 0 ] }",
         "ZenPolygon::ZenPolygon : Bad flag (readOnly or readWrite - readwrite)\n"
         "ZenVertexData: Read : Bad file definition.\n"},
        {"1 { indexed no rational no pointCardinal 0 colorCardinal 0 " + none + "}",
         "ZenPolygon::ZenPolygon : Can't find points array.\n"},
        {"1" + indexed + "pointIndex .USE 1 }", "ZenPolygon::ZenPolygon : Internal error (idx).\n"},
        {"1" + indexed + "pointIndex 2 [ 0, 2 ] }", "ZenVertex::setIndex: Some point index exceed max. of array.\n"},
        {"1" + indexed + "pointIndex 2 ( 0, 1 ] }",
         "ZenVertexData::readIndex : Bad begin separator (index).\n                          --> [ ( \n"},
        {"1" + indexed + "pointIndex 2 [ 0 1 ] }", "ZenVertexData::readIndex : Bad comma separator.\n"},
        {"1" + indexed + "pointIndex 2 [ 0, 1, 1 ] }", "ZenVertexData::readIndex : Bad end separator (index).\n"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.text);
        EXPECT_EQ(printedBy([&] {
                      const auto polygon = readFrom<ZenPolygon>("polygon " + c.text);
                      // Reading gives a polygon even from a damaged record, only without vertices
                      // and with an empty box. If there were none, this would leave the lambda
                      // before it is used.
                      ASSERT_TRUE(polygon);
                      EXPECT_FALSE(polygon->checkValidity());
                      EXPECT_EQ(polygon->bbox3d(), Zen3dVolume());
                  }),
                  c.messages);
    }
}

TEST(PolygonRecord, ReferencesNameOnlyWhatFits)
{
    ZenPolygon small;
    small.setIndexed(triangle(), shareOf<ZenRGB>(9), nullptr, nullptr, nullptr);
    small.setIndex(0, 3, 0U, 8U, 1U, 8U, 2U, 8U); // the points have the indices 0, 1 and 2, and all colours the index 8
    // Begins a second polygon up to its arrays, so that a case chooses only whether it is indexed,
    // the two counts and the references.
    const auto head = [](const char* indexed, const char* points, const char* colors) {
        return std::string("polygon 2 { ") + indexed + " rational no pointCardinal " + points +
               " readOnly colorCardinal " + colors + " normalCardinal 0 textureCardinal 0 edgeCardinal 0 ";
    };
    // In the text of the small polygon the points are number 1, the colours 2 and the index 3. The
    // first case names colours as points, and the second wants four points from an array of three.
    // The index block has six numbers, three for the points and three for the colours, so 7 is too
    // many. Six fit, but then the 8 of the colours is used for a point and is out of range.
    const struct {
        std::string text;
        const char* message;
    } cases[] = {
        {head("indexed no", "3", "0") + "point .USE 2 }", "ZenVertexData::readPoints : Can't find shared index.\n"
                                                          "ZenVertexData: Read : Bad file definition.\n"},
        {head("indexed no", "4", "0") + "point .USE 1 }", "ZenVertexData::readPoints : Can't find shared index.\n"
                                                          "ZenVertexData: Read : Bad file definition.\n"},
        {head("indexed yes indexCardinal 7 readOnly", "3", "0") + "point .USE 1 pointIndex .USE 3 }",
         "ZenPolygon::ZenPolygon : Internal error (idx).\n"},
        {head("indexed yes indexCardinal 6 readOnly", "3", "0") + "point .USE 1 pointIndex .USE 3 }",
         "ZenVertex::setIndex: Some point index exceed max. of array.\n"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.text);
        Reading reading(textOf(small) + c.text);
        // Reads the good polygon first, so that the reader knows the numbers 1 to 3.
        reading.read<ZenPolygon>();
        EXPECT_EQ(printedBy([&] { EXPECT_FALSE(reading.read<ZenPolygon>()->checkValidity()); }), c.message);
    }
}

TEST(PolygonRecord, BeginsWithItsWord)
{
    Reading reading("face 7");
    ZenPolygon* polygon = nullptr;
    // The wrong word is used up, the pointer stays null and the rest can still be read.
    EXPECT_EQ(printedBy([&] { reading.in() >> polygon; }), "ZenIStream : Polygon expected. (polygon face)\n");
    EXPECT_EQ(polygon, nullptr);
    EXPECT_EQ(reading.rest(), "7");
    // The constructor needs fresh text, as the first reading is already past its word. It gives a
    // message of its own, with the word it found before the one it wanted.
    Reading other("face 7");
    EXPECT_EQ(printedBy([&] { const ZenPolygon read(other.in()); }),
              "ZenPolygon : ZenIStream : Bad key (face polygon).\n");
}

} // namespace
