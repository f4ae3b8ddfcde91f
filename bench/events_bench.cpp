// Needs an X server: xvfb-run -a build/bench/bench/events_bench

#include <zen/director.h>
#include <zen/loop.h>
#include <zen/timer.h>
#include <zen/view.h>

#include <benchmark/benchmark.h>

#include <X11/Xlib.h>

#include <memory>
#include <vector>

namespace {

// An iteration handles its events in 100 portions of 1,000.
constexpr int kEvents = 100'000;
constexpr int kAtOnce = 1'000; // so many events wait in the queue
constexpr int kTimers = 10'000;

// Thrown by End to leave ZenPlay(), and caught in playIdly().
struct Done {};

class Alarm : public ZenTimer {
public:
    explicit Alarm(ZenDirector* director, int milliseconds = 1) : ZenTimer(director, 0, milliseconds) {}
    void activate() override { ++calls; }

    // Shared by all alarms, so that one number tells how many have gone off. Whoever waits for it
    // must set it back first.
    static inline int calls = 0;
};

class End : public ZenTimer {
public:
    explicit End(int seconds) : ZenTimer(nullptr, seconds, 0) {}
    void activate() override { throw Done(); }
};

// The last argument is the pointer given to onInput(), here that of an int.
void count(ZenView*, const ZenEvent&, void* events)
{
    ++*static_cast<int*>(events);
}

// Keys and motions in turn, so that no motions are joined.
void eventsToACallback(benchmark::State& state)
{
    ZenDirector director("Bench");
    ZenView view(&director, Zen2dRect(0, 0, 100, 100), "Bench", ZenOverrideRedirect, 1);
    // Gets the events of the new window out of the way before the callback is set, so that they
    // are not counted.
    XSync(director.display(), False);
    director.readAndDispatchEvents();
    int events = 0;
    view.onInput(count, &events);

    XEvent key{}, motion{};
    // The fields stand in the order of Xlib's structures. Both events carry the view's window, by
    // which they reach it.
    key.xkey = {KeyPress, 0, False, director.display(), view.drawable(), 0, 0, 0, 5, 5, 5, 5, 0, 38, True};
    motion.xmotion = {MotionNotify, 0, False, director.display(), view.drawable(), 0, 0, 0, 5, 5, 5, 5, 0, 0, True};
    for (auto _ : state) {
        for (int sent = 0; sent < kEvents; sent += kAtOnce) {
            for (int i = 0; i < kAtOnce; i += 2) {
                // Puts events at the head of Xlib's own queue, so nothing passes through the
                // server. The queue comes out in reverse, motion before key, but still in turn.
                // Each pass adds two events, hence the step of 2.
                XPutBackEvent(director.display(), &key);
                XPutBackEvent(director.display(), &motion);
            }
            director.readAndDispatchEvents();
        }
    }
    // Had events been dropped or joined, the time would be that of less work, so the benchmark
    // then fails.
    if (events != kEvents * state.iterations())
        state.SkipWithError("events were lost");
}

void startStopAndFireTimers(benchmark::State& state)
{
    ZenDirector director("Bench");
    for (auto _ : state) {
        std::vector<std::unique_ptr<Alarm>> timers;
        for (int i = 0; i < kTimers; ++i)
            timers.push_back(std::make_unique<Alarm>(&director));
        for (const auto& timer : timers)
            timer->run();
        // Stops the timers before any dispatch, so the second start below is the one that lets
        // them go off.
        for (const auto& timer : timers)
            timer->suspend();
        for (const auto& timer : timers)
            timer->run();
        // Keeps dispatching until 10,000 calls are counted, so the time includes the wait for the
        // last timer's millisecond.
        for (Alarm::calls = 0; Alarm::calls < kTimers;)
            ZenDispatchToTimers();
    }
}

// What an idle application costs: look at the processor time.
void playIdly(benchmark::State& state)
{
    ZenDirector director("Bench");
    ZenView view(&director, Zen2dRect(0, 0, 100, 100), "Bench", ZenOverrideRedirect, 1);
    // Goes off every half second, about 20 times in the ten seconds until End stops the loop.
    Alarm slow(&director, 500);
    slow.setOneShot(0);
    slow.run();
    End end(10);
    for (auto _ : state) {
        end.run();
        // The exception is what ends the loop here, and catching it lets the benchmark go on
        // normally.
        try {
            ZenPlay();
        } catch (Done) {
        }
    }
}

} // namespace

BENCHMARK(eventsToACallback)->Unit(benchmark::kMillisecond);
BENCHMARK(startStopAndFireTimers)->Unit(benchmark::kMillisecond);
// An iteration takes ten seconds whatever the code costs, so one is enough.
BENCHMARK(playIdly)->Unit(benchmark::kMillisecond)->Iterations(1);
