// Needs an X server: xvfb-run -a build/bench/bench/makeup_bench

#include <zen/color.h>
#include <zen/director.h>
#include <zen/makeup.h>

#include <benchmark/benchmark.h>

#include <vector>

namespace {

// Derives a makeup with one other attribute a million times, while the given number of looks exists.
void derive(benchmark::State& state)
{
    constexpr int million = 1000000;
    constexpr int widths = 10;
    static ZenDirector director("Bench"); // an X server starts anew when its last program leaves
    std::vector<ZenColor*> colors;
    for (int i = 0; i < state.range(0) / widths; ++i)
        colors.push_back(director.color(static_cast<float>(i) / 1000, 0.5f, 0, 0));
    for (auto _ : state) {
        ZenMakeUp* makeUp = director.defaultMakeUp();
        for (std::size_t i = 0; i < million / 2; ++i) {
            makeUp = director.makeUpForeground(makeUp, colors[i % colors.size()]);
            makeUp = director.makeUpLineWidth(makeUp, i / colors.size() % widths);
        }
        benchmark::DoNotOptimize(makeUp);
    }
    state.SetItemsProcessed(state.iterations() * million);
}

} // namespace

BENCHMARK(derive)->Arg(100)->Arg(2000)->Arg(10000)->Unit(benchmark::kMillisecond);
