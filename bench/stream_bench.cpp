// Needs an X server: xvfb-run -a build/bench/bench/stream_bench

#include <zen/color.h>
#include <zen/director.h>
#include <zen/link_image.h>
#include <zen/makeup.h>
#include <zen/relief.h>
#include <zen/stream.h>

#include <benchmark/benchmark.h>

#include <memory>
#include <sstream>
#include <string>
#include <vector>

namespace {

constexpr unsigned short kMakeUps = 20;

ZenDirector& director()
{
    static ZenDirector director("Bench"); // an X server starts anew when its last program leaves
    return director;
}

// The given number of labels, and a link from each fifth label to the next.
std::vector<std::unique_ptr<ZenActor>> makeActors(int labels)
{
    // Twenty make-ups that differ in line width, 0 to 19, are shared out among the labels in turn.
    std::vector<ZenMakeUp*> makeUps;
    for (unsigned short i = 0; i < kMakeUps; ++i)
        makeUps.push_back(director().makeUpLineWidth(director().defaultMakeUp(), i));
    std::vector<std::unique_ptr<ZenActor>> actors;
    for (int i = 0; i < labels; ++i) {
        const std::string text = "Label " + std::to_string(i);
        actors.push_back(std::make_unique<ZenReliefLabel>(
            &director(), Zen2dRect(i % 100 * 90, i / 100 * 30, 80, 25), text.c_str(), nullptr, ZenCentre,
            static_cast<unsigned short>(2), static_cast<unsigned short>(4), makeUps[i % kMakeUps]));
    }
    // Links go behind the labels, so indices below `labels` still mean labels. The condition keeps
    // the second end in range: with 6 labels, 0 is linked to 1, but 5 has no next one. 10,000
    // labels give 2,000 links, thus 12,000 actors.
    for (int i = 0; i + 1 < labels; i += 5)
        actors.push_back(std::make_unique<ZenLinkImage>(&director(), actors[i].get(), actors[i + 1].get(), 1, 0.5f,
                                                        makeUps[i % kMakeUps]));
    return actors;
}

std::string save(const std::vector<std::unique_ptr<ZenActor>>& actors)
{
    std::vector<const ZenActor*> list;
    for (const auto& actor : actors)
        list.push_back(actor.get());
    std::ostringstream text;
    ZenOStream out(text);
    out.write(static_cast<unsigned int>(list.size()), list.data(), 1);
    // Comes before the text is taken, so that whatever it still writes is included.
    out.eof();
    // In C++20, str() on an expiring stream hands over its buffer instead of copying it.
    return std::move(text).str();
}

void report(benchmark::State& state, std::size_t actors, std::size_t bytes)
{
    state.SetItemsProcessed(state.iterations() * static_cast<long>(actors));
    state.SetBytesProcessed(state.iterations() * static_cast<long>(bytes));
}

void saveWindow(benchmark::State& state)
{
    const auto actors = makeActors(static_cast<int>(state.range(0)));
    // Holds the size of one round; report() multiplies it by the number of rounds.
    std::size_t bytes = 0;
    for (auto _ : state)
        bytes = save(actors).size();
    report(state, actors.size(), bytes);
}

void readWindow(benchmark::State& state)
{
    std::string text;
    std::size_t actors = 0;
    {
        // The originals live only in this block. Their text and number are all that the timed loop
        // needs.
        const auto saved = makeActors(static_cast<int>(state.range(0)));
        text = save(saved);
        actors = saved.size();
    }
    for (auto _ : state) {
        // Reading uses the stream up, so each round opens the text anew.
        std::istringstream file(text);
        ZenIStream in(&director(), file);
        unsigned int count = 0;
        // The pointer frees the array alone; the actors have to be deleted one by one below, while
        // the clock stands.
        const std::unique_ptr<ZenActor*[]> read(in.read(count, 1));
        state.PauseTiming();
        if (count != actors)
            state.SkipWithError("Not all actors were read.");
        for (unsigned int i = 0; i < count; ++i)
            delete read[i];
        state.ResumeTiming();
    }
    report(state, actors, text.size());
}

} // namespace

BENCHMARK(saveWindow)->Arg(10000)->Arg(100000)->Arg(200000)->Unit(benchmark::kMillisecond);
BENCHMARK(readWindow)->Arg(10000)->Arg(100000)->Arg(200000)->Unit(benchmark::kMillisecond);
