/*
 * Writes shared arrays of each element type, alone and inside a polygon, and reads them back. The
 * writer numbers arrays in the order in which it meets them and writes a known one as a reference,
 * and the reader resolves such numbers among the arrays it has already read. All items of one text
 * must therefore pass through the same stream object, in the same order. Damaged arrays have to
 * give null and a message.
 */
#include "geometry3d/records.h"

namespace {

TEST(SharedArrays, AreItemsWithAllTheirElements)
{
    // A number asks for that many default elements, a list gives them. The further argument 1 for
    // the normals shows up as readOnly in the expected text.
    const ZenUse<ZenShare> points = shareOf<Zen3dPoint>({{0, 0, 0}, {1, 0.5f, 0}}), points4d = shareOf<Zen4dPoint>(1),
                           colors = shareOf<ZenRGB>(1), normals = shareOf<Zen3dVector>({{0, 0, 1}}, 1),
                           edges = shareOf<ZenEdge>(2), textures = shareOf<ZenTextureUV>({{0.25f, 1}}),
                           index = shareOf<unsigned int>({0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10}),
                           none = shareOf<unsigned int>(0);
    // This order decides the numbers 1 to 8 in the expected text.
    const ZenShare* const shares[] = {points, points4d, colors, normals, edges, textures, index, none};
    std::ostringstream text;
    ZenOStream out(text);
    out.deeper();
    for (const ZenShare* share : shares)
        out << share;
    const auto item = [](const char* head, const char* elements) {
        return std::string("\t% Shared data ...\n\tcardinal\t") + head + " [\n" + elements + "\t]\n";
    };
    EXPECT_EQ(text.str(), item("2\treadWrite\n\tsharedPoints 1", "\t\t0 0 0,\n\t\t1 0.5 0\n") +
                              item("1\treadWrite\n\tsharedPoints4d 2", "\t\t0 0 0 1\n") +
                              item("1\treadWrite\n\tsharedColors 3", "\t\t0 0 0\n") +
                              item("1\treadOnly\n\tsharedVectors 4", "\t\t0 0 1\n") +
                              item("2\treadWrite\n\tsharedEdges 5", "\t\t\x01,\n\t\t\x01\n") +
                              item("1\treadWrite\n\tsharedTextures 6", "\t\t0.25 1\n") +
                              item("11\treadWrite\n\tsharedIndex 7", "\t\t0, 1, 2, 3, 4, 5, 6, 7, 8, 9, \n\t\t10 \n") +
                              item("0\treadWrite\n\tsharedIndex 8", "\t\t\n"));

    Reading reading(text.str());
    std::ostringstream again;
    ZenOStream copy(again);
    copy.deeper();
    for (const ZenShare* share : shares) {
        ZenShare* read = nullptr;
        reading.in() >> read;
        ASSERT_TRUE(read);
        EXPECT_EQ(read->type(), share->type());
        copy << read;
    }
    // The second writer counts from 1 again, so equal texts also prove equal numbers and flags.
    EXPECT_EQ(again.str(), text.str());
}

TEST(SharedArrays, AreWrittenOnceWhicheverItemHasThem)
{
    const ZenUse<ZenShare> points = shareOf<Zen3dPoint>(1), colors = shareOf<ZenRGB>(1);
    ZenPolygon polygon;
    polygon.setNonIndexed(points, colors, nullptr, nullptr, nullptr);
    std::ostringstream text;
    ZenOStream out(text);
    const ZenShare *const first = points, *const second = colors;
    // The points come first and get number 1, so the polygon refers to them. The colours are met
    // first inside the polygon as number 2, and the last item refers back to that.
    out << first << polygon << second;
    EXPECT_THAT(text.str(), testing::HasSubstr("\tpoint\t\t.USE 1\n\tcolor 2 [\n"));
    EXPECT_THAT(text.str(), testing::EndsWith("}\nsharedColors\t.USE 2\n"));

    Reading reading(text.str());
    ZenShare *a = nullptr, *b = nullptr;
    reading.in() >> a;
    const auto read = reading.read<ZenPolygon>();
    reading.in() >> b;
    // Sharing survives in both directions: the polygon uses the array read before it, and the
    // array read after it is the polygon's own.
    EXPECT_EQ(a, read->vertexSharedPoints());
    EXPECT_EQ(b, read->vertexSharedColors());

    // This makes the writer forget the arrays it has numbered, so the colours are written in full
    // once more and get number 1. Emptying the text alone would not do that.
    out.clean();
    text.str("");
    out << second;
    EXPECT_THAT(text.str(), testing::HasSubstr("sharedColors 1 [\n"));
}

TEST(SharedArrays, DamagedAreNull)
{
    const struct {
        const char *text, *message;
    } cases[] = {
        {"cardinal 1 readonly", "ZenIStream: ZenShare : Bad flag (readOnly or readWrite - readonly)\n"},
        {"cardinal 1 readOnly sharedThings 2 [ 1 ]", "ZenIStream : ZenShare : Bad key (sharedThings).\n"},
        {"sharedEdges .USE 7", "ZenIStream : readSharedEdges : Can't find shared index.\n"},
        {"sharedColors .USE 1", "ZenIStream : readSharedColors : Can't find shared index.\n"},
        {"sharedIndex 2 { ", "ZenIStream : readSharedIndex : Bad data begin separator. \n"},
        {"sharedIndex 2 [ 1 ]", "ZenIStream : readSharedIndex : Bad data end separator.\n"},
        {"cardinal 2 readOnly sharedPoints 2 [ 0 0 0 0 0 0 ]",
         "ZenIStream : readSharedPoints : Bad comma separator.\n"},
        {"cardinal 4294967295 readOnly sharedTextures 2 [ 0 0, 1 1 ]",
         "ZenIStream : readSharedTextures : Bad comma separator.\n"},
    };
    for (const auto& c : cases) {
        // A good array comes first in every case. It takes number 1 and leaves share not null, so
        // the check at the end proves that the damaged one sets it to null.
        Reading reading(std::string("cardinal 1 readOnly sharedIndex 1 [ 0 ] ") + c.text);
        ZenShare* share = nullptr;
        reading.in() >> share;
        EXPECT_TRUE(share);
        EXPECT_EQ(printedBy([&] { reading.in() >> share; }), c.message);
        EXPECT_EQ(share, nullptr);
    }
    const ZenShare* const none = nullptr;
    EXPECT_EQ(printedBy([&] { EXPECT_EQ(textOf(none), ""); }), "ZenOStream::writeSharedData : Bad arguments. \n");
}

} // namespace
