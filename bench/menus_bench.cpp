// Needs an X server: xvfb-run -a build/bench/bench/menus_bench

#include <zen/director.h>
#include <zen/popup_menu.h>
#include <zen/stage.h>

#include <benchmark/benchmark.h>

#include <X11/Xlib.h>

namespace {

constexpr int kMotions = 1'000;

// A drag that began in another window goes over the items of an open menu.
void dragOverAMenu(benchmark::State& state)
{
    ZenDirector director("Bench");
    ZenStage stage(&director, Zen2dRect(0, 0, 300, 200), "Bench", ZenOverrideRedirect, 1);
    const char* const labels[] = {"New", "Open", "Save", "Print", "Close", "Quit"};
    ZenPopupMenu menu(&director, 6, labels, 2, nullptr);
    menu.show({400, 300}, 1);
    stage.isViewable(); // the server answers when it has drawn all
    director.readAndDispatchEvents();

    const int height = static_cast<int>(menu.bbox2d(nullptr).h);
    const unsigned long before = XNextRequest(director.display());
    for (auto _ : state)
        for (int i = 0; i < kMotions; ++i) {
            const int y = 300 + i % height;
            XEvent motion{};
            motion.xmotion = {MotionNotify, 0, False, director.display(), stage.drawable(), 0, 0, 0, 410, y, 410, y,
                              Button1Mask,  0, True};
            XPutBackEvent(director.display(), &motion);
            director.readAndDispatchEvents();
        }
    state.counters["requests"] =
        static_cast<double>(XNextRequest(director.display()) - before) / static_cast<double>(state.iterations());
}

} // namespace

BENCHMARK(dragOverAMenu)->Unit(benchmark::kMillisecond);
