// Needs an X server: xvfb-run -a build/bench/bench/actor_bench

#include <zen/director.h>
#include <zen/makeup.h>
#include <zen/role.h>
#include <zen/stage.h>

#include <benchmark/benchmark.h>

namespace {

ZenDirector& director()
{
    static ZenDirector director("Bench"); // an X server starts anew when its last program leaves
    return director;
}

// An actor on a stage, with a name and a role as most actors have. The batch stays open, so that nothing is drawn while
// the actor's own work is measured.
class Placed {
public:
    Placed() : m_stage(&director(), {0, 0, 100, 100}, "Bench", 0, 0), m_actor(new ZenActor(&director(), nullptr))
    {
        m_actor->setName("actor");
        m_stage.append(m_actor, 0);
        m_actor->setRole("Button");
        m_stage.beginDrawing();
    }
    ~Placed() { m_stage.abortDrawing(); }

    ZenActor& actor() { return *m_actor; }

private:
    ZenStage m_stage;
    ZenActor* m_actor;
};

void bracket(benchmark::State& state)
{
    Placed placed;
    ZenActor& actor = placed.actor();
    for (auto _ : state) {
        actor.beginDrawing(1);
        actor.flushDrawing(1);
    }
}

void recolour(benchmark::State& state)
{
    Placed placed;
    ZenActor& actor = placed.actor();
    ZenColor *const red = director().color("red", 0), *const blue = director().color("blue", 0);
    red->use();
    blue->use();
    for (auto _ : state) {
        actor.setForeground(red);
        actor.setForeground(blue);
    }
    state.SetItemsProcessed(state.iterations() * 2);
}

void highlight(benchmark::State& state)
{
    Placed placed;
    ZenActor& actor = placed.actor();
    actor.allowHighlight(1);
    for (auto _ : state) {
        actor.setHighlighted(1, {}, 1);
        actor.setHighlighted(0, {}, 1);
    }
    state.SetItemsProcessed(state.iterations() * 2);
}

void create(benchmark::State& state)
{
    for (auto _ : state) {
        ZenActor actor(&director(), nullptr);
        benchmark::DoNotOptimize(&actor);
    }
}

void askForClass(benchmark::State& state)
{
    const ZenActor actor(&director(), nullptr);
    for (auto _ : state)
        benchmark::DoNotOptimize(actor.isSubtypeOf("ZenLinkImage"));
}

} // namespace

BENCHMARK(bracket);
BENCHMARK(recolour);
BENCHMARK(highlight);
BENCHMARK(create);
BENCHMARK(askForClass);
