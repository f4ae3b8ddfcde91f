// Needs an X server: xvfb-run -a build/bench/bench/editing_bench

#include "tile.h"

#include <zen/director.h>
#include <zen/link_image.h>
#include <zen/select_producers.h>
#include <zen/stage.h>

#include <benchmark/benchmark.h>

#include <memory>
#include <vector>

namespace {

ZenDirector& director()
{
    static ZenDirector* const director = new ZenDirector("Bench");
    return *director;
}

// A tile that is redrawn at its old and at its new place when it moves.
class Piece : public Tile {
public:
    using Tile::Tile;
    ~Piece() override { leaveContainer(); }

    void apply2d(const Zen2dMatrix& matrix) override
    {
        beginDrawing(1);
        Tile::apply2d(matrix);
        flushDrawing(1);
    }
};

// 10,000 pieces side by side in a window of 1000 x 1000.
std::unique_ptr<ZenStage> stageOfTiles(std::vector<ZenActor*>& tiles)
{
    auto stage = std::make_unique<ZenStage>(&director(), Zen2dRect(0, 0, 1000, 1000), "Bench", ZenOverrideRedirect, 1);
    stage->beginDrawing();
    for (int i = 0; i < 10'000; ++i) {
        tiles.push_back(new Piece(&director(), {i % 100 * 10, i / 100 * 10, 8, 8}));
        stage->append(tiles.back(), 0);
    }
    stage->flushDrawing(1);
    return stage;
}

// Drags the given number of selected tiles back and forth, with or without a back buffer.
void dragStep(benchmark::State& state)
{
    std::vector<ZenActor*> tiles;
    const std::unique_ptr<ZenStage> stage = stageOfTiles(tiles);
    stage->useDoubleBuffer(state.range(1));
    for (long i = 0; i < state.range(0); ++i)
        tiles[static_cast<std::size_t>(i * 10'000 / state.range(0))]->setSelected(1);
    auto* const move = new ZenMoveProducer(stage.get());
    stage->setProducer(move);
    ZenEvent event;
    const auto send = [&](ZenEventType type, int x) {
        event.type = type;
        event.code = ZenButton1;
        event.modifiers = type == ZenButtonDown ? 0 : ZenButton1;
        event.x = x;
        event.y = 6;
        stage->handleInput(event);
    };
    send(ZenButtonDown, 6);
    int step = 0;
    for (auto _ : state) {
        send(ZenButtonDragged, 6 + ++step % 2 * 5);
        stage->isViewable(); // the server has drawn it
    }
    send(ZenButtonUp, 6);
}
BENCHMARK(dragStep)->ArgsProduct({{1, 500}, {0, 1}})->Unit(benchmark::kMicrosecond);

void layOut(benchmark::State& state) // a tree in which each actor has the given number of children
{
    std::vector<ZenActor*> tiles;
    const std::unique_ptr<ZenStage> stage = stageOfTiles(tiles);
    stage->beginDrawing();
    for (std::size_t i = 1; i < tiles.size(); ++i)
        stage->append(new ZenLinkImage(&director(), tiles[(i - 1) / static_cast<std::size_t>(state.range(0))], tiles[i],
                                       0, 1, nullptr),
                      0);
    stage->flushDrawing(1);
    unsigned long gap = 0;
    for (auto _ : state) {
        stage->pretty(tiles[0], 10 + ++gap % 2, 2);
        stage->isViewable();
    }
}
BENCHMARK(layOut)->Arg(1)->Arg(4)->Arg(10'000)->Unit(benchmark::kMillisecond);

} // namespace
