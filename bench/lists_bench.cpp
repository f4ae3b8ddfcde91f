// Needs an X server: xvfb-run -a build/bench/bench/lists_bench

#include <zen/director.h>
#include <zen/frame.h>
#include <zen/outline.h>
#include <zen/stage.h>
#include <zen/string_list.h>

#include <benchmark/benchmark.h>

#include <string>

namespace {

// Has to fit an unsigned short, as scroll() counts rows in one.
constexpr unsigned short kLabels = 10'000;

// The list fills the window of 300 by 600 that the callers open. They keep using the pointer after
// the stage has got the list.
ZenStringList* addList(ZenStage& stage)
{
    auto* const list =
        new ZenStringList(stage.director(), Zen2dRect(0, 0, 300, 600), 0, nullptr, nullptr, ZenRight, 2, 4, nullptr);
    list->showScrollBar(ZenVertical);
    stage.append(list, 0);
    return list;
}

void fill(ZenStringList& list)
{
    // The text is a temporary that lives only until addLabel() returns.
    for (int i = 0; i < kLabels; ++i)
        list.addLabel(("Label " + std::to_string(i)).c_str(), nullptr);
}

void addLabels(benchmark::State& state)
{
    ZenDirector director("Bench");
    ZenStage stage(&director, Zen2dRect(0, 0, 300, 600), "Bench", ZenOverrideRedirect, 1);
    ZenStringList* const list = addList(stage);
    for (auto _ : state) {
        // Emptying and filling stand in one bracket, and the flush at its end is timed along with
        // them.
        stage.beginDrawing();
        // Without this the list would grow by 10,000 rows in each round, and the rounds could not
        // be compared.
        list->empty();
        fill(*list);
        stage.flushDrawing(1);
        stage.isViewable(); // the server answers when it has drawn all
    }
    state.SetItemsProcessed(state.iterations() * kLabels);
}

void scroll(benchmark::State& state)
{
    ZenDirector director("Bench");
    ZenStage stage(&director, Zen2dRect(0, 0, 300, 600), "Bench", ZenOverrideRedirect, 1);
    ZenStringList* const list = addList(stage);
    fill(*list);
    unsigned short first = 0;
    for (auto _ : state) {
        // One row further in each round, and from row 9999 back to row 0.
        list->setFirstItem(first = static_cast<unsigned short>((first + 1) % kLabels));
        // Called after the new first row is set, since the bar has to show that position.
        list->adjustScrollbar();
        stage.isViewable();
    }
}

void sweep(benchmark::State& state) // moves the pointer over the rows
{
    ZenDirector director("Bench");
    ZenStage stage(&director, Zen2dRect(0, 0, 300, 600), "Bench", ZenOverrideRedirect, 1);
    ZenStringList* const list = addList(stage);
    fill(*list);
    int y = 0;
    for (auto _ : state) {
        // Goes down in steps of 20 and starts again at the top after 580, so 30 places take turns
        // and the pointer is at a new one in each round.
        stage.setHighlighted({50, y = (y + 20) % 600}, list);
        stage.isViewable();
    }
}

void resizeFrame(benchmark::State& state) // a frame that holds 200 actors
{
    ZenDirector director("Bench");
    ZenStage stage(&director, Zen2dRect(0, 0, 800, 600), "Bench", ZenOverrideRedirect, 1);
    auto* const frame = new ZenFrame(&director, {0, 0, 500, 400}, 1, nullptr);
    frame->showDecoration(7);
    frame->showTitleBar("Frame", 22);
    frame->showScrollBars(1, 1, ZenBottom, ZenLeft, 16);
    stage.append(frame, 0);
    // 20 columns and 10 rows, 30 apart: the last rectangle ends at 595, 295.
    for (int i = 0; i < 200; ++i)
        frame->getInteriorStage()->append(
            new ZenReliefRectangle(&director, {i % 20 * 30, i / 20 * 30, 25, 25}, 2, nullptr), 0);
    unsigned int step = 0;
    for (auto _ : state) {
        // The frame grows from 500 by 300 to 699 by 499, then springs back, and so stays within
        // the window.
        step = (step + 1) % 200;
        // The matrix leads from the present box to the wanted one, so the box has to be asked for
        // anew after each change.
        frame->apply2d(ZenCompute2dMatrix(frame->bbox2d(nullptr), {0, 0, 500 + step, 300 + step}));
        stage.isViewable();
    }
}

} // namespace

BENCHMARK(addLabels)->Unit(benchmark::kMillisecond);
BENCHMARK(scroll)->Unit(benchmark::kMicrosecond);
BENCHMARK(sweep)->Unit(benchmark::kMicrosecond);
BENCHMARK(resizeFrame)->Unit(benchmark::kMicrosecond);
