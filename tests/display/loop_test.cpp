/*
 * Exercises the event loop with timers, work procedures, X events and file descriptors, alone and
 * where they get in each other's way. Timer and Job wrap a lambda so that each test can state its
 * action in place. ZenPlay() doesn't return by itself, so tests that use it let a timer throw Done
 * through it; if the awaited thing never happens, such a test hangs instead of failing. Other
 * tests run single passes and count the calls.
 */
#include "input.h"

#include "display/dispatch.h"

#include <X11/Xlib.h>
#include <fcntl.h>
#include <poll.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <csignal>
#include <functional>

#include <zen/timer.h>

namespace {

class Timer : public ZenTimer {
public:
    Timer(ZenDirector* director, int milliseconds, std::function<void(Timer&)> action) :
        ZenTimer(director, 0, milliseconds), m_action(std::move(action))
    {
    }
    void activate() override
    {
        // Counted before the action runs, so that the action sees the number of its own call.
        ++calls;
        m_action(*this);
    }

    int calls = 0;

private:
    std::function<void(Timer&)> m_action;
};

class Job : public ZenWorkProcedure {
public:
    explicit Job(std::function<unsigned long(Job&)> work) : m_work(std::move(work)) {}
    unsigned long doWork(ZenDirector*) override { return m_work(*this); }

private:
    std::function<unsigned long(Job&)> m_work;
};

class LoopTest : public InputTest {
protected:
    struct Done {};

    // ZenPlay() only ends when a timer throws Done.
    void play() { EXPECT_THROW(ZenPlay(), Done); }

    void passUntil(const std::function<bool()>& condition)
    {
        // Serves timers and work procedures but reads no X events.
        EXPECT_TRUE(test::waitUntil(condition, [] { ZenDispatchToTimers(); }));
    }

    // Gives waitUntil() nothing to dispatch, so timers fall due here without being called.
    void letPass(int milliseconds)
    {
        const int begin = ZenGetTime();
        test::waitUntil([&] { return ZenGetTime() - begin >= milliseconds; });
    }
};

struct Pipe {
    Pipe() { EXPECT_EQ(pipe(ends.data()), 0); }
    ~Pipe()
    {
        for (const int end : ends)
            close(end);
    }
    void write() const { EXPECT_EQ(::write(ends[1], "x", 1), 1); }

    std::array<int, 2> ends;
};

// Leaves the byte in the pipe, so the descriptor stays ready for the next pass.
void countCall(int, void* count)
{
    ++*static_cast<int*>(count);
}

} // namespace

TEST_F(LoopTest, ATimerIsCalledOnceOrUntilItIsSuspended)
{
    Timer once(director.get(), 1, [](Timer&) {});
    Timer repeated(director.get(), 1, [](Timer& self) {
        if (self.calls == 3)
            self.suspend();
    });
    Timer stopped(director.get(), 1, [](Timer&) {}), withoutPeriod(director.get(), 0, [](Timer&) {});
    // Marks the end of the wait: when its 20 ms are over, the timers of 1 ms have had their
    // chance, and those that must stay silent can be checked.
    Timer last(director.get(), 20, [](Timer&) {});
    repeated.setOneShot(0);
    for (Timer* timer : {&once, &repeated, &stopped, &withoutPeriod, &last})
        timer->run();
    stopped.suspend();
    passUntil([&] { return repeated.calls == 3 && last.calls == 1; });
    EXPECT_EQ(once.calls, 1);
    EXPECT_EQ(repeated.calls, 3);
    EXPECT_EQ(stopped.calls, 0);
    EXPECT_EQ(withoutPeriod.calls, 0);

    once.run(0, 2);
    EXPECT_EQ(once.period(), 2u);
    passUntil([&] { return once.calls == 2; });
    once.run(60, 5);
    EXPECT_EQ(once.period(), 60'005u);
    // run() takes seconds and milliseconds. Fifty days are 4,320,000 s, and with the 5 ms the
    // period is 4,320,000,005 ms, more than 32 bits can hold.
    once.run(50 * 24 * 60 * 60, 5);
    EXPECT_EQ(once.period(), 4'320'000'005u);
}

TEST_F(LoopTest, ALateCallDoesNotDelayTheNextOne)
{
    constexpr int kPeriod = 60;
    Timer timer(director.get(), kPeriod, [](Timer&) {});
    timer.setOneShot(0);
    // The first call is due at 60 ms but comes at 90. The second stays due at 120, about 30 ms
    // later, whereas counting from the late call would make it 60. Anything below 55 counts as
    // early.
    const auto wasEarly = [&] {
        timer.run();
        letPass(kPeriod + kPeriod / 2);
        ZenDispatchToTimers();
        const int begin = ZenGetTime(), next = timer.calls + 1;
        passUntil([&] { return timer.calls == next; });
        return ZenGetTime() - begin < kPeriod - 5;
    };
    // Tried again for up to five seconds, because a busy machine can spoil a single measurement.
    EXPECT_TRUE(test::waitUntil(
        wasEarly, [] {}, std::chrono::seconds(5)));
}

TEST_F(LoopTest, TheActionOfATimerMayDeleteEveryTimer)
{
    std::vector<std::unique_ptr<Timer>> timers;
    int calls = 0;
    for (int i = 0; i < 3; ++i) {
        timers.push_back(std::make_unique<Timer>(director.get(), 1, [&](Timer&) {
            // Must come before clear(), which destroys this lambda together with its captures.
            ++calls;
            timers.clear();
        }));
        timers.back()->setOneShot(0);
        timers.back()->run();
    }
    // Makes all three timers due before the one dispatch, so the first deletes others that are
    // waiting for their call in the same pass.
    letPass(2);
    ZenDispatchToTimers();
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(timers.empty());
}

TEST_F(LoopTest, JobsMayRemoveEachOtherAndDeleteTheDirector)
{
    std::string calls;
    Job* second = new Job([&](Job&) { return calls += '2', 0; });
    // Removes the job whose turn is next and then itself. It uses its captures afterwards, so a
    // removed job has to stay alive until its work returns.
    Job* first = new Job([&](Job& self) {
        director->remove(second);
        director->remove(&self);
        return calls += '1', 0;
    });
    Job* third = new Job([&](Job&) { return calls += '3', 0; });
    for (Job* job : {first, second, third})
        director->add(job);
    ZenDispatchToWorkProcs();
    EXPECT_EQ(calls, "13");

    third->active = 0;
    // Once this job has deleted the director, the pass must end without touching the remaining
    // jobs, so '5' is never added.
    director->add(new Job([&](Job&) { return director.reset(), calls += '4', 1; }));
    director->add(new Job([&](Job&) { return calls += '5', 0; }));
    ZenDispatchToTimers();
    EXPECT_EQ(calls, "134");
}

TEST_F(LoopTest, AnEventThatAJobHasPulledInIsHandledAtOnce)
{
    const std::unique_ptr<Listener> window = open();
    Timer end(nullptr, 1, [](Timer&) { throw Done(); });
    window->view->onInput([](ZenView*, const ZenEvent&, void* timer) { static_cast<Timer*>(timer)->run(); }, &end);
    // After XSync() the event lies in Xlib's queue and no longer in the socket. A loop that went
    // to sleep on the socket alone would not notice it.
    director->add(new Job([&](Job&) {
        pointer.move(110, 110);
        XSync(director->display(), False); // puts the event into Xlib's own queue
        return 0;
    }));
    play();
}

TEST_F(LoopTest, AJobThatAnotherOneWakesIsNotForgotten)
{
    Timer end(nullptr, 1, [](Timer&) { throw Done(); });
    Job* sleeping = new Job([&](Job&) { return end.run(), 0; });
    sleeping->active = 0;
    director->add(sleeping);
    // Runs after the sleeping job, whose turn in this pass is already over. The loop has to go
    // round once more instead of waiting for events.
    director->add(new Job([&](Job&) { return sleeping->active = 1, 0; }));
    play();
}

TEST_F(LoopTest, AnApplicationsOwnLoopGetsControlBackAfterAnEvent)
{
    const std::unique_ptr<Listener> window = open();
    pointer.move(110, 110);
    XSync(director->display(), False);
    director->waitAndDispatchEvents();
    EXPECT_TRUE(window->got(ZenPointerMoved));
}

TEST_F(LoopTest, BetweenTimersTheProcessSleeps)
{
    // Counts how often this thread gave up the processor of its own accord, which happens each
    // time it goes to sleep.
    const auto wakeUps = [] {
        rusage usage;
        getrusage(RUSAGE_THREAD, &usage);
        return usage.ru_nvcsw;
    };
    // Takes away the events of the start, which would otherwise wake the loop during the
    // measurement.
    director->readAndDispatchEvents();
    Timer end(director.get(), 300, [](Timer&) { throw Done(); });
    end.run();
    const long before = wakeUps();
    play();
    // Looking at the clock every millisecond would make about 300 wake-ups in 300 ms.
    EXPECT_LT(wakeUps() - before, 50);
}

TEST_F(LoopTest, ANestedLoopServesItsDisplayOnly)
{
    const std::unique_ptr<Listener> window = open();
    int calls = 0;
    Timer tick(director.get(), 1, [&](Timer&) { ++calls; });
    tick.run();
    const int begin = ZenGetTime();
    const auto waits = [&] { return !window->got(ZenPointerMoved); };
    for (int i = 0; i < 50; ++i)
        ZenServeDisplay(director.get(), waits);
    // Without an event the 50 calls wait 9 ms each on average, so they neither return at once nor
    // call the timer that has long been due.
    EXPECT_GE(ZenGetTime() - begin, 450);
    EXPECT_EQ(calls, 0);
    pointer.move(110, 110);
    XSync(director->display(), False);
    ZenServeDisplay(director.get(), waits);
    EXPECT_TRUE(window->got(ZenPointerMoved));
}

TEST_F(LoopTest, ADescriptorIsReadWhenSomethingHasCome)
{
    const Pipe pipe;
    pipe.write();
    // Takes a number of at least 100. New descriptors get the lowest free number, so this one
    // isn't soon given out again after the close.
    const int descriptor = fcntl(pipe.ends[0], F_DUPFD, 100);
    int reads = 0, errors = 0;
    ZenRegisterInput(descriptor, countCall, &reads, nullptr);
    director->waitAndDispatchEvents();
    EXPECT_EQ(reads, 1);

    ZenRegisterInput(descriptor, countCall, &reads, [](int, void*) { FAIL() << "replaced"; });
    // Replaces both earlier callbacks. Reading and errors now share one counter, so the final 1
    // means a single call in three passes: the closed descriptor is reported once and then
    // dropped.
    ZenRegisterInput(descriptor, countCall, &errors, countCall);
    close(descriptor);
    Timer tick(director.get(), 1, [](Timer&) {}); // the timer lets each pass end
    for (int pass = 0; pass < 3; ++pass) {
        tick.run();
        director->waitAndDispatchEvents();
    }
    EXPECT_EQ(reads, 1);
    EXPECT_EQ(errors, 1);
}

TEST_F(LoopTest, ADescriptorThatChangesHandsIsNotTakenForReady)
{
    const Pipe first, second;
    first.write();
    second.write();
    // The callbacks are plain function pointers and can't capture anything, but they can reach
    // static variables. The values are assigned separately, since an initializer would run only
    // once if the test is repeated.
    static int number, reads;
    number = second.ends[0];
    reads = 0;
    // Both pipes are ready in the same pass. The first callback registers the second descriptor
    // anew, and what was found for the old registration must not reach the new one before the next
    // pass.
    ZenRegisterInput(
        first.ends[0], [](int, void*) { ZenRegisterInput(number, countCall, &reads, nullptr); }, nullptr, nullptr);
    ZenRegisterInput(
        number, [](int, void*) { FAIL() << "replaced"; }, nullptr, nullptr);
    director->waitAndDispatchEvents();
    EXPECT_EQ(reads, 0);
    // Its byte is still in the pipe, so it would be called again and replace the other
    // registration.
    ZenUnRegisterInput(first.ends[0]);
    director->waitAndDispatchEvents();
    EXPECT_EQ(reads, 1);
    ZenUnRegisterInput(number);
}

TEST(Loop, WithoutADisplayItSaysSoOnceAndSleeps)
{
    const Pipe output;
    const pid_t child = fork();
    // The child stays in ZenPlay() until it is killed, so it never runs the checks below.
    if (child == 0) {
        dup2(output.ends[1], STDOUT_FILENO);
        ZenPlay();
    }
    std::string text(200, '\0');
    text.resize(size_t(read(output.ends[0], text.data(), text.size())));
    EXPECT_EQ(text, "WaitForEvents: No opened display...");
    // Nothing more may come within 50 ms; a loop that didn't sleep would repeat the message.
    pollfd more{output.ends[0], POLLIN, 0};
    EXPECT_EQ(poll(&more, 1, 50), 0);
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
}
