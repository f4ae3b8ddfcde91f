/*
 * Times four jobs of 2D geometry that need no window: testing boxes against a region, mapping
 * points through a matrix, flattening Bezier curves and hitting a polygon. Each benchmark makes
 * its input before the timed loop and also checks the answers, so a fast but wrong result ends in
 * SkipWithError. Random input comes from a Scatter made anew in each function, so no benchmark
 * shifts the numbers of another.
 */
#include <zen/geometry2d.h>
#include <zen/outline.h>

#include <benchmark/benchmark.h>

#include <cmath>
#include <numbers>
#include <random>
#include <vector>

namespace {

// Random values, the same in every run, from all over a window that is scrolled and zoomed.
class Scatter {
public:
    int operator()(int least, int most) { return std::uniform_int_distribution<int>(least, most)(m_engine); }
    Zen2dPoint point() { return {(*this)(-2000, 2000), (*this)(-2000, 2000)}; }

private:
    // Default seeded, so each new Scatter repeats the same sequence.
    std::mt19937 m_engine;
};

void testBoxesAgainstRegion(benchmark::State& state)
{
    Scatter scatter;
    Zen2dRegion damage;
    // Goes by the count of the region and not by the number of calls, as one call need not raise
    // it by exactly one.
    while (damage.count < 32)
        damage.extendBy(Zen2dRect(scatter(0, 1200), scatter(0, 900), 10, 10));
    std::vector<Zen2dRect> boxes;
    for (int i = 0; i < 10000; ++i)
        boxes.emplace_back(scatter(-200, 1400), scatter(-200, 1100), scatter(1, 100), scatter(1, 100));

    const auto countHits = [&] {
        unsigned long hits = 0;
        for (const Zen2dRect& box : boxes)
            hits += damage.intersects(box);
        return hits;
    };
    // Found the slow way, rectangle by rectangle. A box counts once however many rectangles it
    // meets, so intersects() of the region has to yield exactly 1 for a hit, or the sums differ.
    unsigned long expected = 0;
    for (const Zen2dRect& box : boxes) {
        bool hit = false;
        for (unsigned short i = 0; i < damage.count; ++i)
            hit |= damage.rectangle(i).intersects(box) != 0;
        expected += hit;
    }
    for (auto _ : state)
        if (countHits() != expected)
            state.SkipWithError("a box was missed");
    state.SetItemsProcessed(state.iterations() * static_cast<long>(boxes.size()));
}

void mapPoints(benchmark::State& state, const Zen2dMatrix& matrix)
{
    Scatter scatter;
    std::vector<Zen2dPoint> points(1000000), mapped(points.size());
    for (Zen2dPoint& p : points)
        p = scatter.point();
    for (auto _ : state) {
        for (std::size_t i = 0; i < points.size(); ++i) {
            // apply() changes its argument, and the originals are needed for the check below.
            mapped[i] = points[i];
            matrix.apply(mapped[i]);
        }
        benchmark::ClobberMemory();
    }
    // Coordinates are whole numbers, so a mapped point has lost its fractions and may come back
    // one off.
    for (std::size_t i = 0; i < points.size(); ++i) {
        Zen2dPoint back = mapped[i];
        matrix.inverse(back);
        if (std::abs(back.x - points[i].x) > 1 || std::abs(back.y - points[i].y) > 1)
            state.SkipWithError("a point does not come back");
    }
    state.SetItemsProcessed(state.iterations() * static_cast<long>(points.size()));
}

void flattenCurves(benchmark::State& state)
{
    Scatter scatter;
    std::vector<Zen2dPoint> control(4 * 10000);
    for (Zen2dPoint& p : control)
        p = {scatter(0, 400), scatter(0, 400)};
    long produced = 0;
    for (auto _ : state) {
        for (std::size_t i = 0; i < control.size(); i += 4) {
            unsigned int count;
            const Zen2dPoint* points = ZenCreateOpenBezier(4, &control[i], count);
            if (points[0] != control[i] || points[count - 1] != control[i + 3])
                state.SkipWithError("a curve misses its ends");
            produced += count;
        }
    }
    // Already summed over the rounds, so it takes no factor of iterations().
    state.SetItemsProcessed(produced);
}

void hitPolygon(benchmark::State& state)
{
    constexpr int radius = 1000;
    std::vector<Zen2dPoint> circle;
    for (int i = 0; i < 1000; ++i) {
        const double angle = i * 2 * std::numbers::pi / 1000;
        circle.emplace_back(ZenRound(radius * std::cos(angle)), ZenRound(radius * std::sin(angle)));
    }
    Scatter scatter;
    std::vector<Zen2dPoint> clicks(10000);
    for (Zen2dPoint& p : clicks)
        p = scatter.point();
    for (auto _ : state) {
        for (const Zen2dPoint& p : clicks) {
            const bool hit = ZenPointInPolygon(p, static_cast<unsigned int>(circle.size()), circle.data()) >= 0;
            const double distance = std::hypot(p.x, p.y);
            // The polygon lies up to 1000 * (1 - cos(pi / 1000)), about 0.005, inside the circle,
            // and rounding moves a corner by up to 0.71. Clicks within 2 of the edge are therefore
            // not judged.
            if (std::fabs(distance - radius) > 2 && hit != (distance < radius))
                state.SkipWithError("a click went astray");
        }
    }
    state.SetItemsProcessed(state.iterations() * static_cast<long>(clicks.size()));
}

} // namespace

BENCHMARK(testBoxesAgainstRegion)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(mapPoints, pan, Zen2dMatrix(Zen2dPoint(130, -70)))->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(mapPoints, zoom, Zen2dMatrix(1.7F, 1.7F))->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(mapPoints, turn, Zen2dMatrix(Zen2dPoint(100, 100), 30))->Unit(benchmark::kMillisecond);
BENCHMARK(flattenCurves)->Unit(benchmark::kMillisecond);
BENCHMARK(hitPolygon)->Unit(benchmark::kMillisecond);
