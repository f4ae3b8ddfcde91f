// Needs an X server: xvfb-run -a build/bench/bench/display_bench

#include <zen/director.h>
#include <zen/view.h>

#include <benchmark/benchmark.h>

#include <X11/Xlib.h>

namespace {

// The time from the first line of a program until its window can be seen.
void startToFirstWindow(benchmark::State& state)
{
    Display* other = XOpenDisplay(nullptr); // a server that lost its last client starts anew
    for (auto _ : state) {
        ZenDirector director("Bench");
        ZenView* view = new ZenView(&director, {0, 0, 400, 300}, "First window", 0, 1);
        bool exposed = false;
        view->onExpose([](ZenView*, const Zen2dRegion*, void* seen) { *static_cast<bool*>(seen) = true; }, &exposed);
        while (!exposed)
            director.readAndDispatchEvents();
        state.PauseTiming(); // closing is no part of the start
        director.close();
        state.ResumeTiming();
    }
    XCloseDisplay(other);
}
BENCHMARK(startToFirstWindow)->Unit(benchmark::kMillisecond);

} // namespace
