/*
 * Records pointer and key input with a ZenEventPlayer, saves it to a file, loads it and plays it
 * back to a window, then checks what arrives there. Recording works through a global slot: while a
 * player is installed with ZenCurrentEventPlayer, dispatching the director's events fills it.
 * Playing goes the other way, by view name, so a loaded file needs a live view of that name. Tests
 * of pace, damage and extreme values write the recording by hand instead. What the slot holds
 * outlives a single test, so the fixture empties it.
 */
#include "input.h"

#include <zen/player.h>
#include <zen/timer.h>

#include <support/folder.h>

#include <gmock/gmock.h>

#include <X11/Xlib.h>
#include <X11/keysym.h>
#include <fcntl.h>
#include <unistd.h>

using testing::ElementsAre;
using testing::MatchesRegex;

namespace {

class PlayerTest : public InputTest {
protected:
    PlayerTest() { window = open(); }
    // Some tests end with a player still installed, and the slot is global. Emptying it here keeps
    // the next test from recording into a player of this one.
    ~PlayerTest() override { ZenCurrentEventPlayer(nullptr); }

    // A press at 10, 10, a drag to 30, 10, and the release there.
    void record(ZenEventPlayer& player)
    {
        // Events enter the recording when they are dispatched, not when the pointer moves. The
        // player must therefore stay installed until after dispatch().
        ZenCurrentEventPlayer(&player);
        pointer.move(110, 110);
        pointer.press();
        pointer.move(130, 110);
        pointer.release();
        dispatch();
        ZenCurrentEventPlayer(nullptr);
        // What arrived live is dropped, so that later checks on the listener see played events
        // only.
        window->events.clear();
    }

    // Returns the played input without the motions that come when the pointer is moved along.
    static std::vector<std::string> playedIn(const Listener& listener)
    {
        std::vector<std::string> input = listener.input();
        // Playing also moves the real pointer, and the server answers with motions of its own.
        // Drags are named differently and stay in the list.
        std::erase_if(input, [](const std::string& event) { return event.starts_with("move"); });
        return input;
    }

    std::unique_ptr<Listener> window;
    const test::Folder folder;
    // Members are initialised in the order of their declaration, so this must come after folder,
    // whose path it uses.
    const std::string file = folder.path() + "/recording";
};

} // namespace

TEST_F(PlayerTest, ARecordingIsSavedAndPlayedAgainWhereTheWindowIsNow)
{
    ZenEventPlayer player;
    record(player);
    ASSERT_EQ(player.save(file.c_str()), 1u);
    const std::string name = window->view->name();
    // The second number of an event is its time, which varies from the second event on and is
    // matched as any digits. The last four are the place on the screen and the place in the
    // window: 110 110 and 10 10 for a window at 100, 100. The 4 above the events is their count.
    EXPECT_THAT(folder.read("recording"),
                MatchesRegex("//ZenEvents\n//[A-Z][^\n]*[0-9]\n4\n< 7 0 110 110 10 10 > " + name +
                             "\n< 3 [0-9]+ 1 0 110 110 10 10 > " + name + "\n< 8 [0-9]+ 1 1 130 110 30 10 > " + name +
                             "\n< 4 [0-9]+ 1 0 130 110 30 10 > " + name + "\n"));

    ZenEventPlayer copy, other;
    ASSERT_EQ(copy.load(director.get(), file.c_str()), 1u);
    // The window moves between saving and playing. The drag to 30, 10 must now come at 300 + 30 =
    // 330 and 300 + 10 = 310 on the screen, not at the recorded 130, 110.
    window->view->move({300, 300});
    ZenCurrentEventPlayer(&other);
    copy.play(director.get(), 0);
    EXPECT_THAT(playedIn(*window), ElementsAre("press 10", "drag 30", "release 30"));
    EXPECT_EQ(window->events.back().rootX, 330);
    EXPECT_EQ(window->events.back().rootY, 310);
    EXPECT_EQ(window->events.back().window, window->view->drawable());
    EXPECT_EQ(director->queryPointer(), Zen2dPoint(330, 310));
    // Playing must leave the slot as it found it, with the player that the caller had installed.
    EXPECT_EQ(ZenCurrentEventPlayer(), &other);
    EXPECT_EQ(ZenGetWorkingEventPlayer(), nullptr);
}

TEST_F(PlayerTest, ADoubleClickIsPlayedAgain)
{
    ZenEventPlayer player, copy;
    // A minute between clicks still counts as a double click, so a slow machine can't split the
    // pair while it is recorded.
    director->setDoubleClickPeriod(60'000);
    ZenCurrentEventPlayer(&player);
    pointer.move(110, 110);
    for (int i = 0; i < 2; ++i)
        pointer.click();
    dispatch();
    ZenCurrentEventPlayer(nullptr);
    ASSERT_EQ(player.save(file.c_str()), 1u);
    ASSERT_EQ(copy.load(director.get(), file.c_str()), 1u);
    window->events.clear();
    copy.play(director.get(), 0);
    const auto clicks = std::count_if(window->events.begin(), window->events.end(), [](const ZenEvent& event) {
        return event.type == ZenMultiClick && event.count == 2 && event.code == ZenButton1 && event.x == 10;
    });
    EXPECT_EQ(clicks, 1);
}

TEST_F(PlayerTest, ARecordingHasItsOwnPace)
{
    const std::string name = window->view->name();
    // Both motions are at the same place, and the second has the time 50. Only the pause between
    // them can make play() last.
    folder.write("recording", "//ZenEvents\n//now\n2\n< 7 0 0 0 7 8 > " + name + "\n< 7 50 0 0 7 8 > " + name + "\n");
    ZenEventPlayer player;
    ASSERT_EQ(player.load(director.get(), file.c_str()), 1u);
    const int begin = ZenGetTime();
    player.play(director.get(), 1000);
    // One less than the recorded 50, because both clock readings are whole numbers and their
    // difference may come out one short.
    EXPECT_GE(ZenGetTime() - begin, 49);
}

TEST_F(PlayerTest, AButtonIsHeldAsLongAsInTheRecordingAndTimersGoOn)
{
    struct Repeat : ZenTimer {
        // Without setOneShot(0) the timer would end after its first activation, and the count
        // could not show that timers go on during the pause.
        explicit Repeat(ZenDirector* director) : ZenTimer(director, 0, 10) { setOneShot(0); }
        void activate() override { ++count; }
        int count = 0;
    } repeat(director.get());
    const std::string name = window->view->name();
    folder.write("recording",
                 "//ZenEvents\n//now\n2\n< 3 0 1 0 0 0 7 8 > " + name + "\n< 4 100 1 0 0 0 7 8 > " + name + "\n");
    ZenEventPlayer player;
    ASSERT_EQ(player.load(director.get(), file.c_str()), 1u);
    // The handler is a plain function that can't capture, so the timer travels through the data
    // pointer. It runs only between the played press and release.
    window->view->onInput(
        [](ZenView*, const ZenEvent& event, void* timer) {
            if (event.type == ZenButtonDown)
                static_cast<Repeat*>(timer)->run();
            if (event.type == ZenButtonUp)
                static_cast<Repeat*>(timer)->suspend();
        },
        &repeat);
    player.play(director.get(), 1000);
    // A period of 10 fits ten times into the recorded 100. Two are enough to prove that timers are
    // served while the button is held, and leave room for a loaded machine.
    EXPECT_GE(repeat.count, 2);
}

TEST_F(PlayerTest, WhatTheProgramReadsMeanwhileDoesNotCutAPauseShort)
{
    int channel[2];
    ASSERT_EQ(pipe(channel), 0);
    // Keeps the real standard input, which the next line replaces by the reading end of the pipe,
    // so that it can be put back at the end.
    const int input = dup(STDIN_FILENO);
    dup2(channel[0], STDIN_FILENO);
    const std::string name = window->view->name();
    folder.write("recording", "//ZenEvents\n//now\n2\n< 7 0 0 0 7 8 > " + name + "\n< 7 50 0 0 7 8 > " + name + "\n");
    ZenEventPlayer player;
    ASSERT_EQ(player.load(director.get(), file.c_str()), 1u);
    // In the first round nobody reads the byte, so standard input stays readable for the whole
    // pause. In the second a handler takes it, which wakes the wait in another way. Neither may
    // shorten the 50.
    for (const bool isRead : {false, true}) {
        SCOPED_TRACE(isRead);
        ASSERT_EQ(write(channel[1], "x", 1), 1);
        char got = 0;
        const auto take = [](int descriptor, void* to) { EXPECT_EQ(read(descriptor, to, 1), 1); };
        if (isRead)
            ZenRegisterInput(STDIN_FILENO, take, &got, nullptr);
        const int begin = ZenGetTime();
        player.play(director.get(), 1000);
        EXPECT_GE(ZenGetTime() - begin, 49);
        EXPECT_EQ(got, isRead ? 'x' : 0);
    }
    // The handler was registered with the address of a variable that lives only within the loop.
    // It has to go before events are dispatched again, and before the real standard input returns
    // under the same descriptor.
    ZenUnRegisterInput(STDIN_FILENO);
    dup2(input, STDIN_FILENO);
    for (const int descriptor : {input, channel[0], channel[1]})
        close(descriptor);
}

TEST_F(PlayerTest, OnlyWhatTheUserDoesIsRecorded)
{
    ZenEventPlayer player;
    ZenCurrentEventPlayer(&player);
    window->view->hide();
    window->view->show();
    dispatch();
    // Hiding and showing cause events for the window, but none that the user made. An empty
    // recording is not saved: save() returns 0 and creates no file.
    EXPECT_EQ(player.events()->length(), 0u);
    EXPECT_EQ(player.save(file.c_str()), 0u);
    EXPECT_FALSE(folder.has("recording"));

    pointer.move(110, 110);
    keyboard.type(XK_a);
    dispatch();
    // One motion, and the press and release of the key.
    EXPECT_EQ(player.events()->length(), 3u);
    player.removeLast();
    EXPECT_EQ(player.events()->length(), 2u);
}

TEST_F(PlayerTest, WhatIsWrongInAFileIsLeftOut)
{
    const std::string name = window->view->name();
    const std::string head = "//ZenEvents\n//now\n", press = "< 3 5 1 0 0 0 7 8 > ";
    const struct {
        const char* what;
        std::string text;
        unsigned long result;
        unsigned int events;
    } cases[] = {
        {"fewer events than announced", head + "3\n" + press + name + "\n" + press + name + "\n", 1, 2},
        {"more events than announced", head + "1\n" + press + name + "\n" + press + name + "\n", 1, 1},
        {"an unknown window", head + "2\n" + press + "nobody\n" + press + name, 1, 1},
        {"a damaged line", head + "2\n< 3 5 one > " + name + "\n" + press + name + "\n", 1, 1},
        {"another kind of file", "ZenEvents\n//now\n1\n" + press + name + "\n", 0, 0},
        {"nothing", "", 0, 0},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        folder.write("recording", test.text);
        ZenEventPlayer player;
        EXPECT_EQ(player.load(director.get(), file.c_str()), test.result);
        EXPECT_EQ(player.events()->length(), test.events);
    }
}

TEST_F(PlayerTest, AFileThatCannotBeUsedIsReported)
{
    ZenEventPlayer player;
    record(player);
    // This device can be opened, but what is written to it fails for lack of space. The error
    // shows up only when the data goes out, unlike the path on the next line, which fails on
    // opening.
    EXPECT_EQ(player.save("/dev/full"), 0u);
    EXPECT_EQ(player.save("/nowhere/file"), 0u);
    EXPECT_EQ(player.load(director.get(), "/nowhere/file"), 0u);
    EXPECT_EQ(messages(), "ZenEventPlayer::save. Couldn't write '/dev/full'"
                          "ZenEventPlayer::save. Couldn't open '/nowhere/file'"
                          "ZenEventPlayer::load. Couldn't open '/nowhere/file'");
}

TEST_F(PlayerTest, ThePlayedEventsMayDeleteAnything)
{
    auto player = std::make_unique<ZenEventPlayer>();
    record(*player);
    auto target = std::make_unique<ZenEventPlayer>();
    ZenCurrentEventPlayer(target.get());
    const std::function<void()> deleteAll = [&] {
        // The installed player goes first, then the one that is playing, then the director, all
        // from within play(). After the handler returns, play() may touch none of them, nor put
        // the deleted target back into the slot.
        target.reset();
        player.reset();
        director.reset();
    };
    window->view->onInput(
        [](ZenView*, const ZenEvent&, void* action) { (*static_cast<const std::function<void()>*>(action))(); },
        const_cast<std::function<void()>*>(&deleteAll));
    player->play(director.get(), 0);
    EXPECT_FALSE(director);
    EXPECT_EQ(ZenCurrentEventPlayer(), nullptr);
    EXPECT_EQ(ZenGetWorkingEventPlayer(), nullptr);
}

TEST_F(PlayerTest, AMenuThatGrabsGetsThePlayedEvents)
{
    ZenEventPlayer player;
    record(player);
    const std::unique_ptr<Listener> menu = open({120, 100, 100, 100});
    director->grab(menu->view);
    player.play(director.get(), 0);
    // The events were recorded for the window but go to the grabbing view, converted to its origin
    // at 120: the press at 110 becomes -10 and the drag to 130 becomes 10.
    EXPECT_THAT(playedIn(*menu), ElementsAre("press -10", "drag 10", "release 10"));
}

TEST_F(PlayerTest, AFileMayHoldPlacesFarOutsideOfAnyScreen)
{
    // The largest and the smallest int. Adding the window's origin of 100 to the first would
    // overflow, so playing has to cope with places that have no exact counterpart on the screen.
    const std::string line = "< 3 0 1 0 0 0 2147483647 -2147483648 > " + std::string(window->view->name()) + "\n";
    folder.write("recording", "//ZenEvents\n//now\n1\n" + line);
    ZenEventPlayer player;
    ASSERT_EQ(player.load(director.get(), file.c_str()), 1u);
    player.play(director.get(), 0);
    EXPECT_THAT(playedIn(*window), ElementsAre("press 2147483647"));
    const std::unique_ptr<Listener> menu = open({120, 100, 100, 100});
    director->grab(menu->view);
    player.play(director.get(), 0);
    // Only the arrival is checked here, as the place in the menu can't be given exactly.
    EXPECT_EQ(playedIn(*menu).size(), 1u);
}

TEST(Pause, AStandardInputAtItsEndDoesNotCutItShort)
{
    // At its end a descriptor counts as readable at once and for good, so a wait that watches
    // standard input is woken immediately. The sleep must still last its 30000 microseconds, that
    // is 30 milliseconds.
    const int input = dup(STDIN_FILENO), nothing = open("/dev/null", O_RDONLY);
    dup2(nothing, STDIN_FILENO);
    const int begin = ZenGetTime();
    EXPECT_EQ(ZenUSleep(30000), 0);
    EXPECT_GE(ZenGetTime() - begin, 29);
    dup2(input, STDIN_FILENO);
    close(input);
    close(nothing);
}
