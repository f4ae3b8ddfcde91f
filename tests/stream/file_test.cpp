/*
 * Checks the text that ZenOStream writes for actors and what ZenIStream makes of such a text.
 * save() and read() carry actors one way and the other, while file() and record() build small
 * texts by hand, so that a test can put a single mistake into them. The tests compare the layout,
 * the order and numbers of records that refer to each other, the messages for bad input, and the
 * actors left alive afterwards. Actors that read() returns are on the stage, so emptying the stage
 * also ends them.
 */
#include <stage/fixture.h>

#include <zen/indexed_set.h>
#include <zen/link_image.h>
#include <zen/report.h>
#include <zen/table.h>

#include <gmock/gmock.h>

#include <memory>
#include <sstream>

using testing::ElementsAre;

namespace {

class FileTest : public StageTest {
protected:
    // Uses a new ZenOStream for each call, so a second save of the same actors starts from
    // nothing. The default size is fixed, which lets tests compare it in the text.
    std::string save(std::vector<const ZenActor*> actors)
    {
        std::ostringstream text;
        ZenOStream out(text);
        out.setDefaultSize({10, 20, 300, 200});
        out.write(static_cast<unsigned int>(actors.size()), actors.data(), 1);
        out.eof();
        return text.str();
    }

    // Returns an empty vector both for a refused text and for one without actors; a test that must
    // tell these apart has to use ZenIStream itself. The unique_ptr owns the array and not the
    // actors in it.
    std::vector<ZenActor*> read(const std::string& text) // the stage owns what it returns
    {
        std::istringstream file(text);
        ZenIStream in(director.get(), file);
        unsigned int count = 0;
        const std::unique_ptr<ZenActor*[]> actors(in.read(count, 1));
        if (!actors)
            return {};
        // The array has one more element than count says, a null pointer that ends it.
        EXPECT_EQ(actors[count], nullptr);
        for (unsigned int i = 0; i < count; ++i)
            stage->append(actors[i], 0);
        // The pointers are copied into the vector before the unique_ptr frees the array.
        return {actors.get(), actors.get() + count};
    }

    // Returns a file with these records and no more than a file needs.
    static std::string file(const std::string& cardinal, const std::string& records)
    {
        // The count is a string, so that a test can also pass something that is no number, such as
        // "x".
        return "% Zentor 1 Mon Jan  6 09:05:01 1997\nZenStream 2d\ndefaultSize = 0 0  9 9 \ncardinal = " + cardinal +
               "\n" + records;
    }
    // No makeUp 7 is defined in these texts, so each record read this far prints the message that
    // noMakeUp holds below.
    static std::string record(const std::string& className, const std::string& fields)
    {
        return className + "  1  {\n makeUp .USE 7 layer 0 properties 1 " + fields + "}\n";
    }
};

// Records within records are indented and so are not found. The header line "ZenStream 2d" starts
// with "Zen" too and comes first in the result.
std::vector<std::string> recordsOf(const std::string& text) // the first line of each record
{
    std::vector<std::string> found;
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);)
        if (line.starts_with("Zen") || line.starts_with("Test"))
            found.push_back(line);
    return found;
}

TEST_F(FileTest, IsTextThatPeopleCanRead)
{
    TestActor* const box = addBox({1, 2, 30, 40}, "red");
    box->setBackground(director->color("white", 0));
    const std::string text = save({box});
    // Compares from the year on, because the clock may move between save() and ZenDate(). In "Mon
    // Jan  6 09:05:01 1997" the year starts at character 20 and fills the last four places of the
    // line.
    EXPECT_EQ(text.substr(text.find('\n') - 4), std::string(ZenDate() + 20) + R"(
ZenStream 2d
defaultSize = 10 20  300 200 
cardinal = 1
TestActor  1  {
	% ZenActor class
	makeUp 1 {
		% foreground
		colorName	"red"
		% background
		colorName	"white"
		pattern		None
		lineStyle	solid
		lineWidth	0
		rasterFont	default
		colorPattern	None
		fillStyle	0
		arcMode		0
		fillRule	0
		smooth		yes
		distinguish	no
		cull		1
		frontStyle	4
		backStyle	4
		markerType	1
		markerScale	2
		pointSize	3
		vfont		default
		texture		None
	}
	layer		0
	properties	1011110000000000001100011000000
	rect2d	1 2  30 40 
}

% Do not modify or delete the last line (Zentor plugins).
% EOF
)");
    EXPECT_TRUE(text.starts_with("% Zentor 1 "));
}

TEST_F(FileTest, HoldsWhatItsActorsReferToOnceAndBeforeThem)
{
    TestActor *const a = addBox({0, 0, 9, 9}), *const b = addBox({50, 0, 9, 9}, "blue");
    auto* const link = new ZenLinkImage(director.get(), a, b, 1, 0.5f, a->makeUp());
    stage->append(link, 0);
    // The link is asked for twice and before its ends, yet three records are written: the two
    // boxes as 1 and 2, then the link as 3.
    const std::string text = save({link, a, link, b});
    EXPECT_THAT(recordsOf(text),
                ElementsAre("ZenStream 2d", "TestActor  1  {", "TestActor  2  {", "ZenLinkImage  3  {"));

    const std::vector<ZenActor*> read = this->read(text);
    ASSERT_EQ(read.size(), 3u);
    const auto* const copy = static_cast<ZenLinkImage*>(read[2]);
    EXPECT_EQ(copy->from(), read[0]);
    EXPECT_EQ(copy->to(), read[1]);
    // The link was made with the makeUp of the first box, and after reading, both must again share
    // one object.
    EXPECT_EQ(copy->makeUp(), a->makeUp());
    EXPECT_EQ(read[1]->makeUp(), b->makeUp());
}

TEST_F(FileTest, EndsOnCirclesAndLongChainsOfReferences)
{
    TestActor* const box = addBox({0, 0, 9, 9});
    auto* last = new ZenLinkImage(director.get(), box, box, 0, 0, nullptr);
    ZenLinkImage* const first = last;
    stage->append(first, 0);
    // The first link, 19,999 more and the box make the 20,001 records expected below. Going down
    // one call for each link would need 20,000 levels of stack.
    constexpr unsigned int length = 20000;
    std::vector<ZenActor*> links;
    for (unsigned int i = 1; i < length; ++i) {
        last = new ZenLinkImage(director.get(), last, box, 0, 0, nullptr);
        links.push_back(last);
    }
    EXPECT_NE(save({last}).find("cardinal = 20001\n"), std::string::npos);
    // Closes the circle: the last link leads back to the first, which now refers to the last. The
    // same actors can be reached, so the count stays the same.
    first->setTo(last);
    EXPECT_NE(save({first}).find("cardinal = 20001\n"), std::string::npos);
    // Opens the circle again, since the first link stays on the stage and must not refer to a link
    // deleted below.
    first->setTo(box);
    for (ZenActor* link : links)
        delete link;
}

TEST_F(FileTest, LeavesOutActorsThatTheApplicationNumbers)
{
    TestActor* const own = addBox({0, 0, 9, 9});
    ZenKey* const key = ZenGetKey("P_num", 1);
    // The property holds the number itself in place of a pointer, so nothing may follow it as an
    // address.
    own->setUserProperty(key, reinterpret_cast<void*>(42));
    auto* const link = new ZenLinkImage(director.get(), own, nullptr, 0, 0, nullptr);
    stage->append(link, 0);
    const std::string text = save({own, link});
    EXPECT_THAT(recordsOf(text), ElementsAre("ZenStream 2d", "ZenLinkImage  1  {"));
    // The number 42 stands for the box, which gets no record, and 0 stands for the missing end.
    EXPECT_NE(text.find("\tfromTo\t 42  0 \n"), std::string::npos);
    EXPECT_TRUE(own->hasUserProperty(key));
}

TEST_F(FileTest, WithoutActorsIsRead)
{
    std::istringstream text(save({}));
    ZenIStream in(director.get(), text);
    // Starts at 9, so that the 0 below proves that read() has set it.
    unsigned int count = 9;
    const std::unique_ptr<ZenActor*[]> actors(in.read(count, 1));
    // No actors still give an array, whereas a refused text gives a null pointer.
    EXPECT_TRUE(actors);
    EXPECT_EQ(count, 0u);
    EXPECT_EQ(in.defaultSize(), Zen2dRect(10, 20, 300, 200));
}

TEST_F(FileTest, HasASizeThatAWindowCanHave)
{
    std::istringstream text("% Zentor 1 now\nZenStream 2d\ndefaultSize = 7 -2000000000  4294967295 9\ncardinal = 0\n");
    ZenIStream in(director.get(), text);
    unsigned int count;
    delete[] in.read(count, 1);
    // Values out of range move to the nearest limit: -2000000000 becomes -32767 and 4294967295
    // becomes 32767, while 7 and 9 stay.
    EXPECT_EQ(in.defaultSize(), Zen2dRect(7, -32767, 32767, 9));
}

TEST_F(FileTest, SaysWhatIsWrongAndKeepsWhatWasReadBefore)
{
    const std::string good = record("TestActor", "rect2d 1 2 3 4");
    const std::string noMakeUp = "ZenIStream : MakeUp not found (.USE 7)\n"; // printed for each record
    // Each case gives the number of actors that must still be returned and the exact messages.
    // With "fewer records" the text promises 4,000,000,000 records and holds one, which is kept.
    const struct {
        const char* what;
        std::string text;
        std::size_t count;
        std::string message;
    } cases[] = {
        {"another first sign", "#" + file("0", "").substr(1), 0, "ZenIStream : header error\n"},
        {"a 3D file", "% Zentor 1 now\nZenStream 3d\n", 0,
         "## ZenIStream : Bad file definition. (2d 3d)\n  ## 2d file expected ...\n"},
        {"no size", "% Zentor 1 now\nZenStream 2d\ncardinal = 0\n", 0,
         "## ZenIStream : size error (defaultSize cardinal)\n"},
        {"no sign", "% Zentor 1 now\nZenStream 2d\ndefaultSize 0 0 9 9\n", 0, "## ZenIStream : size error\n"},
        {"no count", file("x", ""), 0, "## ZenIStream : cardinal error\n"},
        {"comments", file("1", "% one\n" + good + "% two"), 1, noMakeUp},
        {"fewer records", file("4000000000", good), 1,
         noMakeUp + "ZenIStream : Class  not found ...\n## ZenIStream: Bad separator.\n"
                    "## ZenIStream : Bad format in object 1\n"},
        {"an unknown class", file("2", good + record("TestBox", "")), 1,
         noMakeUp + "ZenIStream : Class TestBox not found ...\n## ZenIStream : Bad format in object 1\n"},
        {"no brace", file("1", "TestActor 1 ["), 0,
         "## ZenIStream: Bad separator.\n## ZenIStream : Bad format in object 0\n"},
        {"one field more", file("1", record("TestActor", "rect2d 1 2 3 4 iData 7 ")), 0,
         noMakeUp + "ZenIStream : bad separator.\n## ZenIStream : Bad format in object 0\n"},
        {"references to itself, the next one and none",
         file("2", record("ZenLinkImage", "ulData 0 fData 0 fromTo 1 2 ") +
                       record("ZenLinkImage", "ulData 0 fData 0 fromTo 0 -1 ")),
         2, noMakeUp + noMakeUp},
    };
    const int alive = TestActor::alive;
    for (const auto& c : cases) {
        EXPECT_EQ(read(c.text).size(), c.count) << c.what;
        EXPECT_EQ(messages(), c.message) << c.what;
        stage->empty(1);
        // A record that fails halfway must not leave its actor behind. In "one field more" a
        // TestActor has its rectangle before the wrong field comes, and yet none is returned.
        EXPECT_EQ(TestActor::alive, alive) << c.what;
    }
}

TEST_F(FileTest, LinksInASetMayOutliveTheirEnds)
{
    TestActor* const box = addBox({0, 0, 9, 9});
    auto* const set = new ZenIndexedSet(director.get(), 0, nullptr);
    stage->append(set, 0);
    // Lives on the stack, so nothing may delete it.
    ZenLinkImage link(director.get(), box, box, 0, 0, nullptr);
    set->tree()->add(&link);
    const std::string text = save({box, set});
    // Takes the link out without deleting it; the 1 used further down deletes the actors as well.
    set->tree()->empty(0);
    stage->empty(1);

    const std::vector<ZenActor*> read = this->read(text);
    ASSERT_EQ(read.size(), 2u);
    // Deletes the box at both ends of the link that was read. Drawing the set afterwards must not
    // touch the box.
    stage->remove(read[0], 1);
    stage->drawAll(nullptr, 1);
    // The stage owns the set but not the link in it, so the link has to be deleted here.
    static_cast<ZenIndexedSet*>(read[1])->tree()->empty(1);
}

TEST_F(FileTest, RecordsInRecordsAreIndentedAndNotEndless)
{
    auto* const set = new ZenIndexedSet(director.get(), 0, nullptr);
    TestActor* const box = addBox({0, 0, 9, 9});
    set->tree()->add(box);
    const std::string text = save({set});
    // A record within a record has the number 0 and is indented by one more tab.
    EXPECT_NE(text.find("\n\tTestActor  0  {\n\t\t% ZenActor class\n"), std::string::npos);
    // The set was never given to the stage, while the box in it was, so the set alone is deleted
    // here.
    delete set;

    // Each set says that it holds one actor and opens the next, 100,000 deep and never closed. The
    // reader has to stop at its limit of 200 before the stack runs out.
    std::string deep;
    for (int i = 0; i < 100000; ++i)
        deep += "ZenIndexedSet 0 { makeUp .USE 7 layer 0 properties 1 uiData 1 ";
    EXPECT_TRUE(read(file("1", deep)).empty());
    EXPECT_NE(messages().find("## ZenIStream : More than 200 records in each other.\n"), std::string::npos);
}

} // namespace
