// Needs an X server: xvfb-run -a build/bench/bench/indexed_bench

#include "tile.h"

#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/indexed_set.h>
#include <zen/stage.h>

#include <benchmark/benchmark.h>

#include <memory>
#include <random>
#include <vector>

namespace {

constexpr int kSide = 1000; // the sides of the window

ZenDirector& director()
{
    static ZenDirector* const director = new ZenDirector("Bench");
    return *director;
}

// A window with the given number of dots all over it.
class Map {
public:
    explicit Map(long count) : m_stage(new ZenStage(&director(), Zen2dRect(0, 0, kSide, kSide), "Bench", 0, 1))
    {
        std::mt19937 random(7);
        const auto place = [&] { return static_cast<int>(random() % kSide); };
        for (long i = 0; i < count; ++i)
            m_dots.push_back(std::make_unique<Tile>(&director(), Zen2dRect(place(), place(), 4, 4)));
    }
    ~Map()
    {
        set()->tree()->empty(0);
        delete m_stage;
    }

    ZenStage* stage() { return m_stage; }
    ZenIndexedSet* set() { return m_set; }
    std::vector<std::unique_ptr<Tile>>& dots() { return m_dots; }

    void fill()
    {
        for (const auto& dot : m_dots)
            m_set->tree()->add(dot.get());
        m_set->computeBBox();
    }
    void show()
    {
        fill();
        m_stage->append(m_set, 0);
    }

private:
    ZenStage* m_stage;
    ZenIndexedSet* m_set = new ZenIndexedSet(&director(), 0, nullptr);
    std::vector<std::unique_ptr<Tile>> m_dots;
};

void fill(benchmark::State& state)
{
    Map map(state.range(0));
    for (auto _ : state) {
        map.fill();
        state.PauseTiming();
        map.set()->tree()->empty(0);
        state.ResumeTiming();
    }
    map.stage()->append(map.set(), 0);
}
BENCHMARK(fill)->Arg(10'000)->Arg(100'000)->Arg(1'000'000)->Unit(benchmark::kMillisecond);

void pick(benchmark::State& state)
{
    Map map(state.range(0));
    map.show();
    int i = 0;
    for (auto _ : state) {
        i = (i + 7919) % (kSide * kSide);
        benchmark::DoNotOptimize(map.stage()->contains({i % kSide, i / kSide}, nullptr, 0, nullptr));
    }
}
BENCHMARK(pick)->Arg(10'000)->Arg(100'000)->Arg(1'000'000)->Unit(benchmark::kMicrosecond);

// Does what a drag does: takes an actor out of the set, moves it, puts it back, and redraws both places.
void moveOne(benchmark::State& state)
{
    Map map(state.range(0));
    map.show();
    Tile* const dot = map.dots().front().get();
    const Zen2dMatrix there(Zen2dPoint(3, 0)), back(Zen2dPoint(-3, 0));
    bool away = false;
    for (auto _ : state) {
        map.stage()->beginDrawing();
        map.stage()->invalidate(dot->bbox2d(nullptr));
        map.set()->tree()->remove(dot);
        dot->apply2d(away ? back : there);
        away = !away;
        map.set()->tree()->add(dot);
        map.stage()->invalidate(dot->bbox2d(nullptr));
        map.stage()->flushDrawing(1);
    }
    map.stage()->isViewable(); // the server answers when it has drawn all
}
BENCHMARK(moveOne)->Arg(10'000)->Arg(100'000)->Unit(benchmark::kMicrosecond);

void repairCorner(benchmark::State& state)
{
    Map map(state.range(0));
    map.show();
    const Zen2dRegion corner(Zen2dRect(0, 0, 50, 50));
    for (auto _ : state)
        map.stage()->drawAll(&corner, 1);
    map.stage()->isViewable();
}
BENCHMARK(repairCorner)->Arg(10'000)->Arg(100'000)->Unit(benchmark::kMicrosecond);

// The cost of each step of scrolling when a hundredth of the actors can be seen.
void redrawZoomed(benchmark::State& state)
{
    Map map(state.range(0));
    map.show();
    const Zen2dMatrix zoom(10, 0, 0, 10, -5000, -5000);
    map.stage()->toStage(&zoom);
    for (auto _ : state)
        map.stage()->drawAll(nullptr, 1);
    map.stage()->isViewable();
}
BENCHMARK(redrawZoomed)->Arg(100'000)->Unit(benchmark::kMicrosecond);

} // namespace
