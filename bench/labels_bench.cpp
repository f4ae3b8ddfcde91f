// Needs an X server: xvfb-run -a build/bench/bench/labels_bench

#include <zen/director.h>
#include <zen/makeup.h>
#include <zen/relief.h>
#include <zen/stage.h>

#include <benchmark/benchmark.h>

#include <X11/Xlib.h>

#include <string>
#include <vector>

namespace {

constexpr int kLabels = 10'000;
constexpr int kColumns = 100;
constexpr int kLooks = 20;

std::vector<ZenMakeUp*> looks(ZenDirector& director)
{
    std::vector<ZenMakeUp*> made;
    for (int i = 0; i < kLooks; ++i) {
        // Runs from 0.5 up to 0.975 for the last look.
        const float shade = 0.5f + 0.5f * float(i) / kLooks;
        made.push_back(director.makeUpBackground(director.defaultMakeUp(), director.color(shade, shade, 0.8f, 0)));
        made.back()->use();
    }
    return made;
}

void addLabels(ZenStage& stage, const std::vector<ZenMakeUp*>& looks)
{
    // The bracket is closed by abortDrawing() and not by flushDrawing(), so no flush follows the
    // appending.
    stage.beginDrawing();
    for (int i = 0; i < kLabels; ++i) {
        // 100 columns and 100 rows that overlap, as a label is 80 wide but the next starts 12
        // further. The last one ends at 1188 + 80 = 1268 and 990 + 20 = 1010, just inside the
        // window of 1270 by 1010.
        const Zen2dRect rect(i % kColumns * 12, i / kColumns * 10, 80, 20);
        const std::string text = "Label " + std::to_string(i);
        stage.append(new ZenReliefLabel(stage.director(), rect, text.c_str(), nullptr, ZenCentre, 2, 4,
                                        looks[static_cast<std::size_t>(i) % looks.size()]),
                     0);
    }
    stage.abortDrawing();
}

void buildLabels(benchmark::State& state)
{
    ZenDirector director("Bench");
    const std::vector<ZenMakeUp*> makeUps = looks(director);
    for (auto _ : state) {
        ZenStage stage(&director, Zen2dRect(0, 0, 1270, 1010), "Bench", ZenOverrideRedirect, 0);
        addLabels(stage, makeUps);
        state.PauseTiming();
        // Removes the labels while the clock stands. Otherwise the destructor of the stage, which
        // runs after ResumeTiming(), would still find 10,000 of them.
        stage.empty(1);
        state.ResumeTiming();
    }
    state.SetItemsProcessed(state.iterations() * kLabels);
}

void drawLabels(benchmark::State& state)
{
    ZenDirector director("Bench");
    ZenStage stage(&director, Zen2dRect(0, 0, 1270, 1010), "Bench", ZenOverrideRedirect, 1);
    addLabels(stage, looks(director));
    for (auto _ : state) {
        stage.drawAll(nullptr, 1);
        // Drawing requests are only queued for the server. XSync() returns when it has processed
        // them, so its work is in the measured time.
        XSync(director.display(), False);
    }
    state.SetItemsProcessed(state.iterations() * kLabels);
}

} // namespace

BENCHMARK(buildLabels)->Unit(benchmark::kMillisecond);
BENCHMARK(drawLabels)->Unit(benchmark::kMillisecond);
