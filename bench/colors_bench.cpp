// Needs an X server: xvfb-run -a build/bench/bench/colors_bench

#include <zen/color.h>
#include <zen/director.h>

#include <benchmark/benchmark.h>

#include <random>
#include <string>
#include <vector>

namespace {

constexpr int kColors = 5000;

ZenDirector& director()
{
    static ZenDirector director("Bench"); // an X server starts anew when its last program leaves
    return director;
}

// The fixed seed gives the same 5,000 colours on each call, so the benchmarks and their repeated
// runs work on equal input.
std::vector<ZenRGB> manyColors()
{
    std::mt19937 random(1);
    std::uniform_real_distribution<float> channel(0, 1);
    std::vector<ZenRGB> colors;
    for (int i = 0; i < kColors; ++i)
        colors.emplace_back(channel(random), channel(random), channel(random));
    return colors;
}

// The pointers stand in the order of the values asked for. Space is reserved first, so that a
// growing vector does not add to the measured time.
std::vector<ZenColor*> find(const std::vector<ZenRGB>& colors)
{
    std::vector<ZenColor*> found;
    found.reserve(colors.size());
    for (const ZenRGB& rgb : colors)
        found.push_back(director().color(rgb.red, rgb.green, rgb.blue, 0));
    return found;
}

void deleteAll(const std::vector<ZenColor*>& colors)
{
    for (const ZenColor* color : colors)
        delete color;
}

void newColorsByValue(benchmark::State& state)
{
    // Opens the connection before the loop, as otherwise the first call of find() would do it in
    // measured time.
    director();
    const std::vector<ZenRGB> colors = manyColors();
    for (auto _ : state) {
        const std::vector<ZenColor*> made = find(colors);
        // The colours must go before the next round, or it would find them instead of making them.
        // Their deletion is measured by deletedColors().
        state.PauseTiming();
        deleteAll(made);
        state.ResumeTiming();
    }
    state.SetItemsProcessed(state.iterations() * kColors);
}

void knownColorsByValue(benchmark::State& state)
{
    const std::vector<ZenRGB> colors = manyColors();
    // These colours live until the loop is over, so each round asks for values that the director
    // already has. The results of the loop are dropped without a delete, since deleteAll() below
    // deals with the colours.
    const std::vector<ZenColor*> made = find(colors);
    for (auto _ : state)
        benchmark::DoNotOptimize(find(colors));
    deleteAll(made);
    state.SetItemsProcessed(state.iterations() * kColors);
}

void nearlyKnownColorsByValue(benchmark::State& state)
{
    std::vector<ZenRGB> colors = manyColors();
    const std::vector<ZenColor*> made = find(colors);
    // Moves red by about three steps of a 16 bit channel, far less than one step of 8 bits. The
    // move goes towards the middle, 0.7 to 0.69995 for example, so red cannot leave the range from
    // 0 to 1.
    for (ZenRGB& rgb : colors)
        rgb.red += rgb.red < 0.5f ? 0.00005f : -0.00005f;
    for (auto _ : state)
        benchmark::DoNotOptimize(find(colors));
    deleteAll(made);
    state.SetItemsProcessed(state.iterations() * kColors);
}

void colorsByName(benchmark::State& state)
{
    const std::vector<ZenColor*> made = find(manyColors());
    // The names are collected before the loop, so that only the search by name is measured.
    std::vector<std::string> names;
    for (const ZenColor* color : made)
        names.emplace_back(color->name());
    for (auto _ : state)
        for (const std::string& name : names)
            benchmark::DoNotOptimize(director().color(name.c_str(), 0));
    deleteAll(made);
    state.SetItemsProcessed(state.iterations() * kColors);
}

// Looks for the nearest of 5,000 colours, as the reading of a picture does for each of its colours.
void nearestColors(benchmark::State& state)
{
    const std::vector<ZenColor*> made = find(manyColors());
    unsigned int asked = 0, distance;
    for (auto _ : state) {
        // A cheap generator whose overflow wraps around, as unsigned arithmetic does. The first
        // value is 1013904223, or 0x3c6ef35f: its upper 16 bits give red 0x3c6e, and the cast
        // after a shift by 8 gives green 0x6ef3. Blue stays the same.
        asked = asked * 1664525 + 1013904223;
        benchmark::DoNotOptimize(director().nearestColor(static_cast<unsigned short>(asked >> 16),
                                                         static_cast<unsigned short>(asked >> 8), 0x8000, &distance));
    }
    deleteAll(made);
}

void deletedColors(benchmark::State& state)
{
    const std::vector<ZenRGB> colors = manyColors();
    for (auto _ : state) {
        // The counterpart of newColorsByValue(): here the making is left out of the time, and each
        // round needs fresh colours to delete.
        state.PauseTiming();
        const std::vector<ZenColor*> made = find(colors);
        state.ResumeTiming();
        deleteAll(made);
    }
    state.SetItemsProcessed(state.iterations() * kColors);
}

} // namespace

BENCHMARK(newColorsByValue)->Unit(benchmark::kMillisecond);
BENCHMARK(knownColorsByValue)->Unit(benchmark::kMillisecond);
BENCHMARK(nearlyKnownColorsByValue)->Unit(benchmark::kMillisecond);
BENCHMARK(colorsByName)->Unit(benchmark::kMillisecond);
BENCHMARK(nearestColors)->Unit(benchmark::kMicrosecond);
BENCHMARK(deletedColors)->Unit(benchmark::kMillisecond);
