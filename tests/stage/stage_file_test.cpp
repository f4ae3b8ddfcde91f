/*
 * Saves stages to files and to the clipboard, reads them back into other stages, and checks that
 * order, layers, roles and the old file survive, also when the system fails half way. To make it
 * fail, fsync, open, rename and pwrite are defined here and obey a few static variables. A test
 * sets such a variable, saves, looks at the messages and the folder, and puts the variable back,
 * because the following tests run in the same process. Tests that end the program in the middle of
 * a save do so in a forked child, whose variables are its own copies.
 */
#include "fixture.h"

#include <zen/hooks.h>
#include <zen/link_image.h>
#include <zen/role.h>
#include <zen/stage_layer.h>

#include <support/folder.h>

#include <gmock/gmock.h>

#include <climits>
#include <cstdarg>
#include <cstring>
#include <map>
#include <memory>
#include <sstream>
#include <stdexcept>
#include <vector>

#include <fcntl.h>
#include <sys/stat.h>
#include <sys/uio.h>
#include <sys/wait.h>
#include <unistd.h>

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;

// Zero lets the call through; another value becomes its errno.
static int diskError = 0, newFileError = 0, renameError = 0;
// Checked before each pwrite: 0 ends the program at the first one, 2 lets two writes through and
// ends it at the third.
static int writesLeft = INT_MAX;                                  // then the program ends
static std::size_t diskRoom = SIZE_MAX, roomOfDeleted = SIZE_MAX; // the second one comes back from a deleted text

extern "C" int fsync(int) // in place of the system's own, which never fails here
{
    // Only the answer is faked: a test sets EIO to learn what a save does when the bytes were
    // taken but could not be made to last.
    errno = diskError;
    return diskError ? -1 : 0;
}

extern "C" int open(const char* name, int flags, ...) // refuses new files when a test says so
{
    mode_t mode = 0;
    // The third argument exists only with O_CREAT; reading it without that flag would be
    // undefined.
    if (flags & O_CREAT) {
        va_list arguments;
        va_start(arguments, flags);
        mode = va_arg(arguments, mode_t);
        va_end(arguments);
    }
    // O_EXCL tells a new file from an old one, so an existing file can still be opened for writing
    // while new ones are refused.
    if (newFileError && flags & O_EXCL) {
        errno = newFileError;
        return -1;
    }
    // openat with AT_FDCWD does what open does, without coming back into this function.
    return openat(AT_FDCWD, name, flags, mode);
}

extern "C" int rename(const char* from, const char* to) noexcept
{
    // A refused rename leaves both names as they are. The real work goes through renameat, since
    // calling rename here would never end.
    errno = renameError;
    return renameError ? -1 : renameat(AT_FDCWD, from, AT_FDCWD, to);
}

extern "C" ssize_t pwrite(int file, const void* data, size_t size, off_t place) // needs room also to write over a text
{
    // _exit runs no destructors and flushes no buffers, so whatever is on the disk at this moment
    // is all that remains.
    if (writesLeft-- == 0)
        _exit(0);
    struct stat now;
    // An empty file is taken for one whose text was just deleted, and its room replaces what was
    // left. With the default SIZE_MAX the disk is then as good as endless.
    if (fstat(file, &now) == 0 && now.st_size == 0)
        diskRoom = roomOfDeleted;
    // Writes as much as fits, as a real disk may: 1000 bytes with room for 50 write 50 and return
    // 50, and the next call finds no room and returns -1 with ENOSPC.
    const iovec part{const_cast<void*>(data), std::min(size, diskRoom)};
    diskRoom -= part.iov_len;
    errno = ENOSPC;
    return part.iov_len ? pwritev(file, &part, 1, place) : -1;
}

namespace {

class StageFileTest : public StageTest {
protected:
    // Lists the boxes of one layer from the lowest actor up, in stage coordinates, so that a
    // comparison checks places and order at once. A layer that the stage does not have gives an
    // empty list.
    static std::vector<Zen2dRect> boxesOf(const ZenStage* stage, unsigned int layer = 0)
    {
        std::vector<Zen2dRect> boxes;
        const ZenStageLayer* const actors = const_cast<ZenStage*>(stage)->layer(layer, 0);
        for (unsigned int i = 0; actors && i < actors->count(); ++i)
            boxes.push_back(actors->actor(i)->bbox2d(nullptr));
        return boxes;
    }

    test::Folder folder;
};

// Counts the calls, so that a test can demand exactly one for a whole operation. It lives on the
// stack of the test, so it must not tell the stage to delete it.
struct ContentsHook : ZenStageHook {
    void contents() override { ++changes; }
    unsigned long deletedByStage() const override { return 0; }
    int changes = 0;
};

constexpr Zen2dRect kA{0, 0, 10, 10}, kB{20, 30, 10, 10}, kC{50, 50, 5, 5};

// Refers to others, as a link does.
class Room : public ZenActorClass<Room, TestActor> {
public:
    explicit Room(ZenDirector* director) : ZenActorClass(director, kA, "red") {}
    Room(const Room& other) = default;
    // The base class reads its part first, as write puts it first. Braces evaluate from left to
    // right, so the two indices come back in the order in which they were written; round brackets
    // would not promise that.
    explicit Room(ZenIStream& in) : ZenActorClass(in), parts{in.readIndex(), in.readIndex()} {}
    // Runs while the object is still a Room, so virtual calls still reach its own methods; from
    // the destructor of a base class they no longer would.
    ~Room() override { leaveContainer(); }

    void write(ZenOStream& out) const override
    {
        TestActor::write(out);
        for (const ZenActor* part : parts)
            out.writeIndex(part);
    }
    // Passes on a part that was never set as well, so the function has to cope with null.
    void mapReferences(void (*function)(ZenActor*, void*), void* data) override
    {
        for (ZenActor* part : parts)
            function(part, data);
    }

    // Pointers to actors that live elsewhere: the destructor does not delete them, and a copied
    // Room at first points to the same parts as its original.
    ZenActor* parts[2] = {};
};

const ZenClassRegistration<Room> roomRegistration("Room", "TestActor");

TEST_F(StageFileTest, AWindowComesBackAsItWas)
{
    // One box has a role of its own and another only a default role. The first must come back with
    // its role, the second with none, so a default must not end up in the file as if it had been
    // set.
    addBox(kA)->setRole(ZenGetRole("Button"));
    // Layer 1 stays empty, which shows that layers keep their numbers and do not close up.
    addBox(kC, "blue", 2);
    addBox(kB)->roleByDefault = "Button";
    const std::string file = folder.path() + "/window.zen";
    stage->save(file.c_str());
    EXPECT_THAT(folder.read("window.zen"), EndsWith("\n% EOF\n"));

    ZenStage* const copy = openStage({500, 100, 100, 100});
    ContentsHook hook;
    copy->install(&hook);
    Zen2dRect size;
    // With -1 the actors return to the layers they were saved from; the later read with 1 puts
    // them all into layer 1, those of the lower layers first.
    EXPECT_EQ(copy->read(file.c_str(), size, -1), 1ul);
    EXPECT_EQ(size, stage->bbox());
    EXPECT_THAT(boxesOf(copy), ElementsAre(kA, kB));
    EXPECT_THAT(boxesOf(copy, 2), ElementsAre(kC));
    EXPECT_EQ(copy->layer(0, 0)->actor(0)->getRole(), ZenGetRole("Button"));
    EXPECT_EQ(copy->layer(0, 0)->actor(1)->getRole(), nullptr);
    // Three actors in two layers still make one call.
    EXPECT_EQ(hook.changes, 1);

    EXPECT_EQ(colourAt(copy, 5, 5), white) << "reading draws nothing";
    copy->drawAll(nullptr, 1);
    EXPECT_EQ(colourAt(copy, 5, 5), red);

    EXPECT_EQ(copy->read(file.c_str(), 1), 1ul);
    EXPECT_THAT(boxesOf(copy, 1), ElementsAre(kA, kB, kC));
}

// Letters are actors, from the lowest up. A link has its ends in round brackets, a room its parts in square ones, and a
// bar begins the next layer.
TEST_F(StageFileTest, WhatLiesOnTopStaysOnTop)
{
    // Builds a stage from such a text in two passes. In "l(bd)x|abcde" the ends b and d come after
    // the link, so the first pass only notes their names, and the second looks them up when every
    // actor exists.
    const auto fill = [this](const std::string& text) {
        std::map<ZenActor*, std::string> references;
        for (std::size_t i = 0, layer = 0; i < text.size(); ++i) {
            if (text[i] == '|') {
                ++layer;
                continue;
            }
            const char name[] = {text[i], '\0'};
            ZenActor* actor = nullptr;
            // For the last letter this reads the terminating zero of the string, which may be read
            // and matches neither bracket.
            if (text[i + 1] == '(')
                actor = new ZenLinkImage(director.get(), nullptr, nullptr, 0, 0, nullptr);
            else if (text[i + 1] == '[')
                actor = new Room(director.get());
            else
                actor = new TestActor(director.get(), kA, "red");
            if (text[i + 1] == '(' || text[i + 1] == '[') {
                references[actor] = text.substr(i + 2, 2);
                // Skips the brackets and the two names; together with the step of the loop that
                // makes the five characters of "l(bd)".
                i += 4;
            }
            actor->setName(name);
            stage->append(actor, static_cast<unsigned int>(layer));
        }
        for (const auto& [actor, names] : references) {
            ZenActor* const first = stage->object(names.substr(0, 1).c_str());
            ZenActor* const second = stage->object(names.substr(1).c_str());
            if (auto* const link = dynamic_cast<ZenLinkImage*>(actor)) {
                link->setFrom(first);
                link->setTo(second);
            } else {
                // Only links and rooms are noted in references, so what is not a link here is a
                // Room.
                auto& parts = static_cast<Room*>(actor)->parts;
                parts[0] = first, parts[1] = second;
            }
        }
    };
    // Writes a stage in the same notation, but without the brackets. It stops at the first number
    // without a layer.
    const auto contents = [](ZenStage* of) {
        std::string text;
        for (unsigned int number = 0; ZenStageLayer* const layer = of->layer(number, 0); ++number) {
            text += number ? "|" : "";
            for (unsigned int i = 0; i < layer->count(); ++i)
                text += layer->actor(i)->getName();
        }
        return text;
    };
    // Here "before" goes to fill, and "after" is what both copies must show. In "xr[cd]ycd" the
    // parts c and d lie above y and come down to just below r, while x stays lowest and y stays on
    // top: "xcdry". In "k(ll)l(ab)ab" the link k waits for l, which waits for a and b: "ablk".
    const struct {
        const char *what, *before, *after;
    } cases[] = {{"ends in another layer", "l(bd)x|abcde", "lx|abcde"},
                 {"a link that lies below its ends comes right behind them", "l(ac)abcd", "abcld"},
                 {"a link to a link", "m(ll)x|l(bb)y|ab", "mx|ly|ab"},
                 {"a link that an end would take along, though it waits for another", "m(aa)x|l(bb)ab", "mx|abl"},
                 {"links below each other's ends", "m(ab)x|l(xa)ab", "mx|abl"},
                 {"a link that other links lie below", "k(ll)l(ab)ab", "ablk"},
                 {"parts of a room come down, so that it covers nothing else", "xr[cd]ycd", "xcdry"},
                 {"a part that is a link brings its ends along", "r[ll]xl(ab)ab", "ablrx"},
                 {"parts in another layer", "r[bb]x|abc", "rx|abc"},
                 {"rooms below each other's parts", "r[bb]xa|s[aa]yb", "arx|syb"},
                 {"a link and a room that wait for the same", "l(cc)r[cl]xc", "clrx"}};
    // Each case goes two ways, through a file and through the clipboard, and both must give the
    // same order.
    for (const auto& c : cases) {
        fill(c.before);
        std::stringstream file;
        stage->save(file);
        unsigned int count;
        // The array belongs to the caller, the actors in it do not.
        const std::unique_ptr<ZenActor*[]> actors(stage->objects(count));
        while (count > 0) // in whichever order they are selected
            actors[--count]->setSelected(1);
        stage->copy();
        ZenStage* const copies[] = {openStage({500, 100, 50, 50}), openStage({600, 100, 50, 50})};
        copies[0]->read(file, -1);
        copies[1]->paste({0, 0}, 0);
        for (ZenStage* const copy : copies) {
            EXPECT_EQ(contents(copy), c.after) << c.what;
            delete copy;
        }
        // The same letters return in the next case, and a leftover actor could be found by name in
        // place of the new one.
        stage->empty(1);
    }

    // The link names b before a, yet the ends keep the order they have on the stage.
    fill("abl(ba)");
    stage->object("l")->setSelected(1); // its ends are copied with it
    stage->copy();
    ZenStage* const copy = openStage({500, 100, 50, 50});
    copy->paste({0, 0}, 0);
    EXPECT_EQ(contents(copy), "abl");
}

TEST_F(StageFileTest, WhatCannotBeReadChangesNothing)
{
    folder.write("text", "Dear Sir or Madam\n");
    Zen2dRect size;
    // The folder itself, a missing file, the folder with a slash behind it, and a file that is no
    // drawing.
    for (const char* name : {"", "/no/such/file", "/", "/text"})
        EXPECT_EQ(stage->read((folder.path() + name).c_str(), size, -1), 0ul) << name;
    // Takes the reports of the failed reads away; their wording does not matter here.
    messages();
    EXPECT_EQ(stage->cardinal(), 0u);
    // A read that gives up must leave this global switch on, or hooks would hear nothing from then
    // on.
    EXPECT_EQ(ZenAllowCallContentsChanged, 1ul);
}

TEST_F(StageFileTest, AFailedSaveIsReportedAndLosesNothing)
{
    const std::string file = folder.path() + "/window";
    folder.write("window", "old");
    // Breaks the stream after a part of the text. Saving under a name has to go through this
    // virtual method and look at the state of the stream afterwards, or the half text would
    // replace the old one.
    struct FullDisk : ZenStage {
        using ZenStage::ZenStage;
        void save(std::ostream& out) override
        {
            out << "half of it";
            out.setstate(std::ios::badbit);
        }
        using ZenStage::save;
    };
    FullDisk full(director.get(), {500, 100, 100, 100}, "Test", ZenOverrideRedirect, 0);
    static_cast<ZenStage&>(full).save(file.c_str());
    EXPECT_EQ(messages(), "ZenStage::save : Can't write " + file + ".\n");
    EXPECT_EQ(folder.read("window"), "old");
    // This device can be opened, but refuses each write for want of room.
    stage->save("/dev/full");
    EXPECT_EQ(messages(), "ZenStage::save : Can't write /dev/full.\n");
    stage->save("/no/such/folder/window");
    EXPECT_EQ(messages(), "ZenStage::save : Can't write /no/such/folder/window.\n");
    stage->save(static_cast<const char*>(nullptr)); // as a file selector answers after "Cancel"
    EXPECT_EQ(messages(), "ZenStage::save : Can't write (null).\n");
    // All bytes were written, yet a failing fsync has to count as a failed save and keep the old
    // text.
    diskError = EIO;
    stage->save(file.c_str());
    diskError = 0;
    EXPECT_EQ(messages(), "ZenStage::save : Can't write " + file + ".\n");
    EXPECT_EQ(folder.read("window"), "old");

    struct Unregistered : ZenActor {
        using ZenActor::ZenActor;
        // Without class information the actor has no name under which it could be read back, so
        // the save must refuse it.
        ZenClassInfo* classInfo() const override { return nullptr; }
    };
    auto* const unregistered = new Unregistered(director.get(), nullptr);
    stage->append(unregistered, 0);
    stage->save(file.c_str());
    stage->remove(unregistered, 1);
    EXPECT_THAT(messages(), StartsWith("ZenOStream::write : The class of an actor is not registered.\n"));
    EXPECT_EQ(folder.read("window"), "old");

    std::filesystem::create_symlink("window", folder.path() + "/link");
    // Narrower rights than a new file usually gets, so a replacement that forgot to copy them
    // would be noticed.
    std::filesystem::permissions(file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
    stage->save((folder.path() + "/link").c_str());
    EXPECT_THAT(folder.read("window"), StartsWith("% Zentor"));
    EXPECT_EQ(std::filesystem::status(file).permissions(),
              std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
    // Only "window" and "link" may be left: neither the failed saves nor the good one may leave a
    // new file beside them.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path()), {}), 2) << "something was left behind";
}

TEST_F(StageFileTest, ASaveThatEndsEarlyLeavesTheOldFileHoweverManyHaveBefore)
{
    // Calls a function of the test in the middle of a save. As a plain pointer it takes only
    // lambdas without captures, and it must be set before the stage is saved.
    struct Unfinished : TestActor {
        using TestActor::TestActor;
        void write(ZenOStream&) const override { end(); }
        void (*end)() = nullptr;
    };
    const std::string file = folder.path() + "/window";
    folder.write("window", "old");
    auto* const unfinished = new Unfinished(director.get(), kA, "red");
    stage->append(unfinished, 0);

    unfinished->end = [] { _exit(0); }; // as if the program was killed
    for (int i = 0; i < 101; ++i) {
        const pid_t program = fork();
        if (program == 0) {
            stage->save(file.c_str());
            // Reached only if the save came to its end. A status of 0 therefore proves that the
            // child ended inside write, and a crash would give another status too.
            _exit(1);
        }
        int status = -1;
        ASSERT_EQ(waitpid(program, &status, 0), program);
        ASSERT_EQ(status, 0);
    }
    const auto countFiles = [this] { return std::distance(std::filesystem::directory_iterator(folder.path()), {}); };
    // The killed children could not clean up, so the folder may hold their files. Only the
    // difference counts: after an exception the save can still remove its own.
    const auto before = countFiles();
    unfinished->end = [] { throw std::runtime_error("unfinished"); };
    EXPECT_THROW(stage->save(file.c_str()), std::runtime_error);
    EXPECT_EQ(folder.read("window"), "old");
    EXPECT_EQ(countFiles(), before) << "something was left behind";
    stage->remove(unfinished, 1);
}

TEST_F(StageFileTest, AFileInAClosedFolderIsWrittenOverByAWholeDrawingOnly)
{
    const std::string file = folder.path() + "/window";
    // Saves with the given errors, where 0 means none. It catches what an actor throws, so that
    // the errors are always switched off again before the folder is examined.
    const auto save = [&](int newFile, int rename, int disk) {
        newFileError = newFile, renameError = rename, diskError = disk;
        try {
            stage->save(file.c_str());
        } catch (const std::runtime_error&) {
        }
        newFileError = renameError = diskError = 0;
    };
    // A folder that refuses a new file or the rename still lets the old file be written over, so
    // the drawing is saved. A full disk or a failing fsync must leave the old text instead.
    const struct {
        const char* what;
        int newFile, rename, disk;
        bool isSaved;
    } cases[] = {{"the disk is full", ENOSPC, 0, 0, false},
                 {"the folder takes no new file", EACCES, 0, 0, true},
                 {"the folder takes no longer name", ENAMETOOLONG, 0, 0, true},
                 {"the folder keeps the old file", 0, EPERM, 0, true},
                 {"the disk fails", EACCES, 0, EIO, false}};
    // The old text comes short and long: if a shorter drawing is written over 10000 bytes, the
    // rest must be cut off, or the text would not end with the last line of the drawing.
    for (const std::string& old : {std::string("old"), std::string(10000, 'x')})
        for (const auto& c : cases) {
            SCOPED_TRACE(testing::Message() << c.what << ", an old text of " << old.size() << " bytes");
            folder.write("window", old);
            save(c.newFile, c.rename, c.disk);
            // There must be a report exactly when nothing was saved.
            EXPECT_NE(messages().ends_with("Can't write " + file + ".\n"), c.isSaved);
            const std::string text = folder.read("window");
            EXPECT_TRUE(c.isSaved ? text.starts_with("% Zentor") && text.ends_with("\n% EOF\n") : text == old) << text;
            EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path()), {}), 1);
        }

    struct Unfinished : TestActor {
        using TestActor::TestActor;
        void write(ZenOStream&) const override { throw std::runtime_error("unfinished"); }
    };
    auto* const unfinished = new Unfinished(director.get(), kA, "red");
    stage->append(unfinished, 0);
    folder.write("window", "old");
    // No new file is possible here, so the old one would be written over directly. It stays whole
    // only if the drawing is complete before its first byte is touched.
    save(EACCES, 0, 0);
    stage->remove(unfinished, 1);
    EXPECT_EQ(folder.read("window"), "old");
}

TEST_F(StageFileTest, ADiskThatNeedsRoomToWriteOverAFileLeavesAWholeDrawing)
{
    const std::string file = folder.path() + "/window";
    // Limits the room only after the old text is in place, and lifts the limit before anything
    // else is written.
    const auto save = [&](const std::string& old, std::size_t room) {
        folder.write("window", old);
        diskRoom = room;
        stage->save(file.c_str());
        diskRoom = SIZE_MAX;
        return messages();
    };
    // Leaves writing over the old file as the only way.
    newFileError = EACCES;
    for (const std::size_t size : {3, 100, 1000})
        for (std::size_t room = 0; room < 2 * size + 500; room += 50) {
            // The variables are set from left to right, so the folder is read after the save.
            const std::string old(size, 'x'), error = save(old, room), text = folder.read("window");
            // Either no report and a whole drawing, or a report and the old text; a mixture of
            // both is never allowed.
            EXPECT_TRUE(error.empty() ? text.starts_with("% Zentor") && text.ends_with("\n% EOF\n") : text == old)
                << "an old text of " << size << " bytes, and room for " << room << ": " << text;
        }
    newFileError = 0;

    renameError = EPERM;
    roomOfDeleted = 0; // another program has taken it
    // Once the old file is empty no room comes back, so neither text fits into it. The new file is
    // then the only whole drawing: it has to stay, and the message has to name it.
    EXPECT_THAT(save(std::string(1000, 'x'), 1050),
                StartsWith("ZenReplaceFile : " + file + " is damaged, the new text is in " + file + ".new0.\n"));
    EXPECT_THAT(folder.read("window.new0"), EndsWith("\n% EOF\n"));
    roomOfDeleted = SIZE_MAX;
    renameError = 0;
}

TEST_F(StageFileTest, AProgramThatEndsWhileItWritesOverAFileLeavesAWholeDrawing)
{
    // Ends the child at its first, second and third write. The new file beside the old one must be
    // whole before the first of them and must not be removed before the last.
    for (int writes = 0; writes < 3; ++writes) {
        folder.write("window", "old");
        const pid_t program = fork();
        if (program == 0) {
            // Set in the child only; the variables of the parent keep their values.
            renameError = EPERM;
            writesLeft = writes;
            stage->save((folder.path() + "/window").c_str());
            _exit(1);
        }
        int status = -1;
        ASSERT_EQ(waitpid(program, &status, 0), program);
        ASSERT_EQ(status, 0);
        EXPECT_THAT(folder.read("window.new0"), EndsWith("\n% EOF\n")) << writes;
        // Otherwise the next round could find this file and pass without having written its own.
        std::filesystem::remove(folder.path() + "/window.new0");
    }
}

TEST_F(StageFileTest, ALinkLeadsToTheSavedFileAlsoWhenThatIsNew)
{
    // The link leads nowhere at first: the first round has to create "window", the second to
    // replace it. Renaming a new file to the name of the link would destroy the link.
    std::filesystem::create_symlink("window", folder.path() + "/link");
    for (int i = 0; i < 2; ++i) {
        stage->save((folder.path() + "/link").c_str());
        EXPECT_TRUE(std::filesystem::is_symlink(folder.path() + "/link"));
        EXPECT_THAT(folder.read("window"), EndsWith("\n% EOF\n"));
    }
}

TEST_F(StageFileTest, ASavedFileKeepsItsOwner)
{
    const bool isRoot = geteuid() == 0; // only root can give files away
    // Root gives the file to somebody else, so a new file would show the wrong owner. Other users
    // may only name themselves, and for them the test proves less.
    const unsigned int owner = isRoot ? 65534 : geteuid(), group = isRoot ? 65534 : getegid();
    const std::string file = folder.path() + "/window";
    folder.write("window", "old");
    ASSERT_EQ(chown(file.c_str(), owner, group), 0);
    stage->save(file.c_str());
    struct stat now;
    ASSERT_EQ(stat(file.c_str(), &now), 0);
    EXPECT_EQ(now.st_uid, owner);
    EXPECT_EQ(now.st_gid, group);
}

TEST_F(StageFileTest, CopiesAppearWhereTheyArePasted)
{
    addBox({100, 100, 10, 10})->setSelected(1);
    addBox({120, 130, 10, 10}, "blue", 1)->setSelected(1);
    stage->copy();
    // The corner of the box around the whole selection, here (100, 100), goes to the given point,
    // so the second actor lands at (20, 30), which is kB.
    stage->paste({0, 0}, 1);
    stage->paste({200, 100}, 1);
    EXPECT_THAT(boxesOf(stage), ElementsAre(Zen2dRect(100, 100, 10, 10), kA, Zen2dRect(200, 100, 10, 10)));
    EXPECT_THAT(boxesOf(stage, 1), ElementsAre(Zen2dRect(120, 130, 10, 10), kB, Zen2dRect(220, 130, 10, 10)));
    // With 1 the new copies become the selection in place of the old one; with 0, as further down,
    // nothing stays selected.
    EXPECT_EQ(stage->selectionList().size(), 2u);
    EXPECT_EQ(stage->selection(0)->bbox2d(nullptr).x, 200);
    EXPECT_EQ(colourAt(225, 135), blue);

    stage->zoom({0, 0}, 2, 2);
    // The point is one of the window: at double size (10, 60) is (5, 30) on the stage.
    stage->paste({10, 60}, 0);
    EXPECT_EQ(boxesOf(stage).back(), Zen2dRect(5, 30, 10, 10));
    EXPECT_EQ(stage->selectionList().size(), 0u);
}

TEST_F(StageFileTest, WhatIsCutCanBePasted)
{
    director->setClipboard("text", 0);
    addBox(kA);
    // Nothing is selected, so nothing may be cut, and the text stays in the clipboard.
    stage->cut();
    stage->paste({0, 0}, 1); // the clipboard holds a text of another program
    messages();
    EXPECT_THAT(boxesOf(stage), ElementsAre(kA));

    ZenActor* const b = addBox(kB);
    b->setSelected(1);
    stage->cut();
    EXPECT_THAT(boxesOf(stage), ElementsAre(kA));
    // Pasted at the corner from which it was cut, so the same box must return.
    stage->paste(kB, 0);
    EXPECT_THAT(boxesOf(stage), ElementsAre(kA, kB));
}

TEST_F(StageFileTest, HooksHearOfACutOnceUnlessTheApplicationSilencesThem)
{
    struct Hook : ZenStageHook {
        void contents() override { ++calls; }
        unsigned long deletedByStage() const override { return 0; }
        int calls = 0;
    } hook;
    stage->install(&hook);
    for (const unsigned long allowed : {1, 0}) {
        for (const Zen2dRect& rect : {kA, kB})
            addBox(rect)->setSelected(1);
        // Counting starts after the boxes were added, so only the cut is counted: one call for two
        // actors, or none.
        hook.calls = 0;
        ZenAllowCallContentsChanged = allowed;
        stage->cut();
        // Checks that the cut left the switch as it found it, and turns it on again for what
        // follows.
        EXPECT_EQ(std::exchange(ZenAllowCallContentsChanged, 1ul), allowed);
        EXPECT_EQ(hook.calls, static_cast<int>(allowed));
    }
    // The hook is a local variable, so the stage must forget it before the test returns.
    stage->remove(&hook);
}

TEST_F(StageFileTest, NothingIsCutThatTheClipboardDoesNotTake)
{
    const std::string name(20'000'000, 'x'); // longer than the server can keep
    TestActor* const actor = addBox(kA);
    actor->setName(name.c_str());
    actor->setSelected(1);
    // The actor may go only after the clipboard has accepted its text, or it would be lost from
    // both places.
    stage->cut();
    EXPECT_THAT(messages(), HasSubstr("too many for the X server"));
    EXPECT_THAT(boxesOf(stage), ElementsAre(kA));
}

} // namespace
