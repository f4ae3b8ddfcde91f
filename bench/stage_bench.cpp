// Needs an X server: xvfb-run -a build/bench/bench/stage_bench

#include "tile.h"

#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/engine.h>
#include <zen/link_image.h>
#include <zen/stage.h>
#include <zen/stream.h>

#include <benchmark/benchmark.h>

#include <memory>
#include <sstream>
#include <string>
#include <vector>

namespace {

ZenDirector& director()
{
    // Made on the first call and never deleted, so that no destructor runs for it when the program
    // ends.
    static ZenDirector* const director = new ZenDirector("Bench");
    return *director;
}

// Tiles side by side in a window of 1000 x 1000. Of each hundred actors, `links` are links between the two tiles before
// them.
std::unique_ptr<ZenStage> stageOf(long actors, long links = 0)
{
    auto stage = std::make_unique<ZenStage>(&director(), Zen2dRect(0, 0, 1000, 1000), "Bench", 0, 0);
    stage->beginDrawing();
    ZenActor *last = nullptr, *beforeLast = nullptr;
    for (long i = 0; i < actors; ++i) {
        // With links = 50, actors 0 and 1 are still tiles, since a link needs two tiles before it.
        // Actors 2 to 49 then all link these two, 50 to 99 are tiles, and 100 to 149 link tiles 98
        // and 99.
        if (beforeLast && i % 100 < links) {
            stage->append(new ZenLinkImage(&director(), beforeLast, last, 0, 0, nullptr), 0);
            continue;
        }
        // Tiles of 8 x 8 stand 10 apart, a hundred to a row. After 10,000 actors the places
        // repeat: actor 10,000 lies at 0, 0 again, so 100,000 tiles lie ten deep.
        ZenActor* const tile =
            new Tile(&director(), {static_cast<int>(i % 100 * 10), static_cast<int>(i / 100 % 100 * 10), 8, 8});
        stage->append(tile, 0);
        beforeLast = last;
        last = tile;
    }
    stage->abortDrawing();
    return stage;
}

void close(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        // Built while the clock stands, so that only reset() is measured.
        std::unique_ptr<ZenStage> stage = stageOf(state.range(0), state.range(1));
        state.ResumeTiming();
        stage.reset();
    }
}
BENCHMARK(close)
    ->Args({50'000, 0})
    ->Args({50'000, 50})
    ->Args({100'000, 0})
    ->Iterations(5)
    ->Unit(benchmark::kMillisecond);

void closeAnimated(benchmark::State& state) // each actor has an engine
{
    for (auto _ : state) {
        state.PauseTiming();
        std::unique_ptr<ZenStage> stage = stageOf(state.range(0));
        // The engines are also set before the clock runs again.
        stage->apply([](ZenActor* actor, void*) { actor->setEngine(new ZenInverterEngine(actor)); }, nullptr);
        state.ResumeTiming();
        stage.reset();
    }
}
BENCHMARK(closeAnimated)->Arg(10'000)->Arg(20'000)->Iterations(3)->Unit(benchmark::kMillisecond);

void selectAllAndDelete(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        std::unique_ptr<ZenStage> stage = stageOf(state.range(0), state.range(1));
        state.ResumeTiming();
        stage->beginDrawing();
        stage->apply([](ZenActor* actor, void*) { actor->setSelected(1); }, nullptr);
        unsigned int count;
        // The caller owns the array but not the actors in it, which are left to remove().
        const std::unique_ptr<ZenActor*[]> actors(stage->selections(count));
        stage->remove(actors.get(), count, 1);
        // The stage itself is destroyed at the end of the round with the clock running, so that
        // time is included.
        stage->flushDrawing(1);
    }
}
BENCHMARK(selectAllAndDelete)->Args({50'000, 0})->Args({50'000, 50})->Iterations(5)->Unit(benchmark::kMillisecond);

void removeOne(benchmark::State& state) // removes one actor from the middle; those behind it move up
{
    std::unique_ptr<ZenStage> stage;
    std::vector<ZenActor*> actors;
    for (auto _ : state) {
        // With 1,000 actors the stage is built anew 100 times during the 100,000 iterations, with
        // 100,000 actors just once. The old stage goes only when no pointer to its actors is left
        // in the list.
        if (actors.empty()) {
            state.PauseTiming();
            stage = stageOf(state.range(0));
            unsigned int count;
            const std::unique_ptr<ZenActor*[]> all(stage->objects(count));
            // Pairs go in from the ends towards the middle and are taken from the back. Of 1,000
            // actors, 500 goes first, then 499, 501 and 498, so the one removed is always in the
            // middle of those left. The count must be even, or the middle actor would be left out.
            for (unsigned int i = 0; i < count / 2; ++i)
                actors.insert(actors.end(), {all[i], all[count - 1 - i]});
            stage->beginDrawing();
            state.ResumeTiming();
        }
        stage->remove(actors.back(), 1);
        actors.pop_back();
    }
}
BENCHMARK(removeOne)->Arg(1'000)->Arg(100'000)->Iterations(100'000)->Unit(benchmark::kMicrosecond);

void build(benchmark::State& state)
{
    for (auto _ : state) {
        std::unique_ptr<ZenStage> stage = stageOf(state.range(0));
        // Here the building is measured, so the clock stops before the stage is closed.
        state.PauseTiming();
        stage.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(build)->Arg(100'000)->Iterations(5)->Unit(benchmark::kMillisecond);

void empty(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        std::unique_ptr<ZenStage> stage = stageOf(state.range(0));
        state.ResumeTiming();
        // The timing covers emptying the stage and then destroying it at the end of the round.
        stage->empty(1);
    }
}
BENCHMARK(empty)->Arg(100'000)->Iterations(5)->Unit(benchmark::kMillisecond);

void pick(benchmark::State& state)
{
    const std::unique_ptr<ZenStage> stage = stageOf(10'000);
    int i = 0;
    for (auto _ : state) {
        // 7919 has no factor in common with 1,000,000, so every pixel of the window comes up once
        // before any repeats, and neighbouring picks lie apart. The first are 919, 7 and 838, 15.
        i = (i + 7919) % 1'000'000;
        benchmark::DoNotOptimize(stage->contains({i % 1000, i / 1000}, nullptr, 0, nullptr));
    }
}
BENCHMARK(pick)->Iterations(100'000)->Unit(benchmark::kMicrosecond);

void save(benchmark::State& state)
{
    const std::unique_ptr<ZenStage> stage = stageOf(state.range(0));
    for (auto _ : state) {
        // A new stream for each round, or the text would grow from round to round.
        std::ostringstream out;
        stage->save(out);
    }
}
BENCHMARK(save)->Arg(10'000)->Arg(20'000)->Unit(benchmark::kMillisecond);

void read(benchmark::State& state)
{
    std::ostringstream out;
    // The stage that supplies the text lives only until the end of this statement.
    stageOf(state.range(0))->save(out);
    const std::string text = out.str();
    for (auto _ : state) {
        std::istringstream in(text);
        // Released from its pointer so that it can be deleted below while the clock stands. Making
        // the empty stage is part of the measured time.
        ZenStage* const stage = stageOf(0).release();
        stage->read(in, -1);
        state.PauseTiming();
        delete stage;
        state.ResumeTiming();
    }
}
BENCHMARK(read)->Arg(10'000)->Arg(20'000)->Unit(benchmark::kMillisecond);

} // namespace
