/*
 * Saves a window with many kinds of actors as text, damages that text and reads it back, checking
 * that no TestActor stays behind and that no large block of memory is asked for. The fixture's
 * constructor builds the stage, keeps its text in m_text and empties the stage again. The tests
 * then cut the text, change its words, or put it behind stream buffers that fail, and use() draws
 * and saves whatever could still be read. The sanitizer's hook feeds largestBlock and taken,
 * against which the limits are checked.
 */
#include "stream/damage.h"
#include <stage/fixture.h>

#include <support/folder.h>

#include <zen/indexed_set.h>
#include <zen/link_image.h>
#include <zen/messages.h>
#include <zen/player.h>
#include <zen/relief.h>
#include <zen/theater.h>

#include <sstream>
#include <streambuf>

// The address sanitizer calls this function for each block of memory that is taken.
extern "C" void __sanitizer_malloc_hook(const volatile void*, std::size_t size);
// Runs inside the allocator, so it must not take memory itself, or it would be called again
// without end. Without the sanitizer both counters stay 0.
extern "C" void __sanitizer_malloc_hook(const volatile void*, std::size_t size)
{
    largestBlock = std::max(largestBlock, size);
    // Freed blocks are not subtracted, so a test has to compare two values of this sum.
    taken += size;
}

namespace {

// The text of a window with one actor of every kind.
class DamageTest : public StageTest {
protected:
    DamageTest()
    {
        ZenDirector* const d = director.get();
        auto* const icon = new ZenBitmap(d->rootCanvas(), 8, 8, 1);
        icon->setName("icon");
        ZenActor* const box = addBox({10, 10, 30, 20}, "blue");
        box->setName("box");
        box->setAttachment(ZenLeft, ZenFixed, 10);
        box->setAttachment(ZenHorizontal, ZenElastic, 0);
        box->setBalloonData("A box", icon, ZenRight, 4);
        box->setTexture(d->textureRotation(d->defaultTexture(), 30));
        auto* const label =
            new ZenReliefLabel(d, Zen2dRect(60, 10, 80, 30), "A \"label\"", icon, ZenLeft, 2, 4, nullptr);
        label->setTexture(d->textureImage(d->defaultTexture(), d->image(ZenColorImage, 2, 2, kPixels, "dots", 0)));
        stage->append(label, 1);
        stage->append(new ZenLinkImage(d, box, label, 1, 0.5f, nullptr), 0);
        // A set in a set gives the text records within records, two levels deep.
        auto *const set = new ZenIndexedSet(d, 0, nullptr), *const inner = new ZenIndexedSet(d, 0, nullptr);
        inner->tree()->add(new TestActor(d, {1, 1, 5, 5}, "red"));
        set->tree()->add(new TestActor(d, {9, 9, 5, 5}, "red"));
        set->tree()->add(inner);
        stage->append(set, 0);
        std::ostringstream text;
        stage->save(text);
        m_text = text.str();
        // The tests expect TestActor::alive to be 0 at their end, so the actors built here have to
        // go first.
        empty();
    }

    // The sets must be emptied while they are still on the stage. Once the stage is empty, nothing
    // leads to the actors in them any more.
    void empty()
    {
        stage->apply(emptySet, nullptr);
        stage->empty(1);
    }
    static void emptySet(ZenActor* actor, void*) // the actors in a set belong to nobody
    {
        if (auto* const set = dynamic_cast<ZenIndexedSet*>(actor)) {
            // Goes down into inner sets first, because emptying this tree takes away the way to
            // their actors.
            set->map(emptySet, nullptr);
            set->tree()->empty(1);
        }
    }

    // Reads the text, and does with its actors all that a user can do.
    void use(const std::string& text)
    {
        std::istringstream file(text);
        if (!stage->read(file, -1))
            return;
        stage->drawAll(nullptr, 1);
        std::ostringstream again;
        stage->save(again);
        // Damage to a few words must not make the actors save as a text of quite another size, as
        // a wrong count could.
        EXPECT_LT(again.str().size(), 10 * m_text.size());
        empty();
    }

    std::string m_text;

private:
    // Two by two pixels of three bytes each make 12.
    static constexpr unsigned char kPixels[12] = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
};

// A file of which only the first part can be read.
struct FailingDisk : std::streambuf {
    explicit FailingDisk(std::string text) : text(std::move(text))
    {
        // The parameter has the same name and has been moved from, so this-> is needed to reach
        // the member. The buffer points into that member, which must not change afterwards.
        setg(this->text.data(), this->text.data(), this->text.data() + this->text.size());
    }
    // Called when the characters are used up. It throws where an ordinary end would return eof;
    // the formatted reads of std::istream catch this and set badbit.
    int_type underflow() override { throw std::ios::failure("Input/output error"); }
    std::string text;
};

// A disk that is full after so many characters.
struct FullDisk : std::streambuf {
    explicit FullDisk(std::size_t room) : room(room) {}
    // No buffer is set, so each character comes here. With room 2, two characters are accepted and
    // the third gets eof, which makes the stream set badbit.
    int_type overflow(int_type character) override { return room ? --room, character : traits_type::eof(); }
    std::size_t room;
};

TEST_F(DamageTest, AnActorInTheLastLayerTakesNoMoreThanAnyOther)
{
    const std::size_t before = taken;
    addBox({10, 10, 30, 20}, "blue", 65535);
    // A table of pointers with a place for each layer up to 65535 would take about 524,000 bytes,
    // far over this limit.
    EXPECT_LT(taken - before, 10'000u);
    EXPECT_EQ(colourAt(20, 20), blue);
}

TEST_F(DamageTest, TextMayEndAnywhere)
{
    for (std::size_t length = 0; length < m_text.size(); ++length) {
        std::istringstream file(m_text.substr(0, length));
        stage->read(file, 0);
        empty();
    }
    messages();
    EXPECT_EQ(TestActor::alive, 0);
}

TEST_F(DamageTest, TheDiskMayFailAnywhere)
{
    // Each text stops before this brace, so the last record is never complete and a message is due
    // every time.
    const std::size_t end = m_text.rfind('}'); // the end of the last record
    for (std::size_t length = 0; length <= end; length += 9) {
        FailingDisk disk(m_text.substr(0, length));
        std::istream file(&disk);
        stage->read(file, 0);
        EXPECT_NE(messages(), "") << length;
        stage->empty(1);
    }
    EXPECT_EQ(TestActor::alive, 0);
}

TEST_F(DamageTest, TheDiskMayBeFullAnywhereForAStreamThatThrows)
{
    std::istringstream file(m_text);
    stage->read(file, 0);
    std::ostringstream whole;
    stage->save(whole);
    // The room is at least one character too small each time, so each save has to fail.
    for (std::size_t room = 0; room < whole.str().size(); room += 9) {
        FullDisk disk(room);
        std::ostream out(&disk);
        // With this mask the stream throws as soon as it sets badbit, in the middle of save().
        out.exceptions(std::ios::badbit);
        EXPECT_THROW(stage->save(out), std::ios::failure) << room;
    }
    empty();
}

// A broken download often goes on with zeros, and any file can be taken for another kind.
TEST_F(DamageTest, AFileOfAnotherKindIsRefusedBeforeItIsReadWhole)
{
    const test::Folder folder;
    const std::string path = folder.path() + "/file";
    ZenTheater theater(director.get());
    // Ends just before the count of records, so that one start below can go on with a count of its
    // own.
    const std::string head = m_text.substr(0, m_text.find("cardinal"));
    for (const std::string& start :
         {std::string(), std::string("% "), std::string("defaultScene = yes\n"), head,
          head + "cardinal = 1\nTestActor 1 {", std::string("# Hershey Font Description :\n"),
          std::string("//ZenEvents\n"), std::string("// ZenMessageDatabase 1\n")}) {
        SCOPED_TRACE(start);
        folder.write("file", start);
        // Makes the file 67,108,864 bytes long, filled up with zeros. A reader that took a block
        // of the file's size would pass the limit of 1,048,576 bytes 64 times over.
        std::filesystem::resize_file(path, 1l << 26);
        largestBlock = 0;
        EXPECT_FALSE(stage->read(path.c_str(), -1));
        EXPECT_FALSE(theater.read(path.c_str(), -1));
        EXPECT_FALSE(director->messages()->read(path.c_str()));
        director->vfont(path.c_str());
        ZenEventPlayer().load(director.get(), path.c_str());
        messages();
        EXPECT_LT(largestBlock, 1u << 20);
    }
}

TEST_F(DamageTest, AnyWordMayBeAnother)
{
    const std::size_t largest = useWithOtherWords(m_text, [this](const std::string& text) { use(text); });
    messages();
    // A count such as 4294967295 must not be believed and memory taken for it before the elements
    // are there.
    EXPECT_LT(largest, 1u << 20);
    EXPECT_EQ(TestActor::alive, 0);
}

TEST_F(DamageTest, WordsMayChangePlaces)
{
    useWithMovedWords(m_text, 2000, [this](const std::string& text) { use(text); });
    messages();
    EXPECT_EQ(TestActor::alive, 0);
}

} // namespace
