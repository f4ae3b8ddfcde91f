// Needs an X server: xvfb-run -a build/bench/bench/contents_bench

#include "tile.h"

#include <zen/director.h>
#include <zen/frame.h>
#include <zen/polyline.h>
#include <zen/polyline3d.h>
#include <zen/scene.h>
#include <zen/stage.h>
#include <zen/theater.h>

#include <benchmark/benchmark.h>

namespace {

// The director is made at the first call and never deleted, so no destructor of it runs when the
// program ends.
ZenDirector& director()
{
    static ZenDirector* const director = new ZenDirector("Bench");
    return *director;
}

// The frame has scroll bars, which follow its contents.
void fillFrame(benchmark::State& state)
{
    ZenStage stage(&director(), Zen2dRect(0, 0, 400, 300), "Bench", ZenOverrideRedirect, 1);
    auto* const frame = new ZenFrame(&director(), {0, 0, 400, 300}, 1, nullptr);
    frame->showScrollBars(1, 1, ZenBottom, ZenLeft, 16);
    stage.append(frame, 0);
    // The tiles go into this inner stage and not into the frame itself.
    ZenStage* const inside = frame->getInteriorStage();
    for (auto _ : state) {
        inside->beginDrawing();
        // Tile 1234 lies at 340, 120. A thousand tiles fill ten rows, and 10,000 fill 1000 by
        // 1000, so the contents are larger than the frame.
        for (int i = 0; i < state.range(0); ++i)
            inside->append(new Tile(&director(), {i % 100 * 10, i / 100 % 100 * 10, 8, 8}), 0);
        // Closing the batch belongs to the measured work; the emptying after it does not, but it
        // lets each round start without tiles.
        inside->flushDrawing(1);
        state.PauseTiming();
        inside->empty(1);
        state.ResumeTiming();
    }
}
BENCHMARK(fillFrame)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMillisecond);

void fillView(benchmark::State& state)
{
    ZenStage stage(&director(), Zen2dRect(0, 0, 400, 300), "Bench", ZenOverrideRedirect, 1);
    auto* const theater = new ZenTheater(&director());
    auto* const scene = new ZenScene(&director(), Zen2dRect(0, 0, 400, 300), 1, nullptr);
    scene->showScrollBars(1, 1, ZenBottom, ZenLeft, 16);
    stage.append(scene, 0);
    theater->connect(scene);
    for (auto _ : state) {
        theater->beginDrawing();
        for (int i = 0; i < state.range(0); ++i) {
            // Each line reaches one unit deeper than the one before, so every append enlarges the
            // space that the contents take up.
            Zen3dPoint ends[] = {{0, 0, 0}, {1, 1, static_cast<float>(i)}};
            theater->append(new Zen3dPolyline(&director(), 2, ends, 1, nullptr), 0);
        }
        // The batch is given up instead of flushed, so that the time is that of appending and not
        // of drawing.
        theater->abortDrawing();
        state.PauseTiming();
        theater->empty(1);
        state.ResumeTiming();
    }
    // The theater was connected to the scene but not appended to the stage, so it is deleted here,
    // while the stage and the scene still exist.
    delete theater;
}
BENCHMARK(fillView)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMillisecond);

void growPolyline(benchmark::State& state)
{
    for (auto _ : state) {
        // The line starts with one point and is built anew in each round, so its making and its
        // end are timed as well. The three sizes below show how the cost of add() grows with the
        // length.
        Zen2dPoint first;
        Zen2dPolyline line(&director(), 1, &first, 1, 0, nullptr);
        for (int i = 0; i < state.range(0); ++i)
            line.add({i, i % 100}, -1);
    }
}
BENCHMARK(growPolyline)->Arg(1'000)->Arg(10'000)->Arg(100'000)->Unit(benchmark::kMillisecond);

} // namespace
