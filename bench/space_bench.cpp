/*
 * Times how fast points, matrices and volumes are worked on in bulk. The helpers at the top build
 * the same input on every run, before the timed loop starts, so that results can be compared.
 * Mapping runs once point by point and once in a single call, over the same points and matrices.
 * After the loop, the other benchmarks test their result against a known value and report an error
 * if it is off, so that a wrong answer cannot count as a fast one.
 */
#include <zen/geometry3d.h>

#include "foundation/mapping3d.h"

#include <benchmark/benchmark.h>

#include <cmath>
#include <random>
#include <vector>

// The work that 3D views do for each vertex and for each actor. For comparison, points are also mapped one by one.

namespace {

constexpr int kMany = 1'000'000;

std::vector<Zen3dPoint> somePoints()
{
    // The fixed seed gives both mapping benchmarks the same points.
    std::mt19937 random(7);
    std::uniform_real_distribution<float> coordinate(-10, 10);
    std::vector<Zen3dPoint> points(kMany);
    for (Zen3dPoint& p : points)
        p = Zen3dPoint(coordinate(random), coordinate(random), coordinate(random));
    return points;
}

Zen3dMatrix view()
{
    Zen3dMatrix matrix;
    matrix.build(Zen3dPoint(1, 2, 3), Zen3dVector(4, 5, -60), 20, 30, 40, Zen3dVector(1, 2, 1));
    return matrix;
}

Zen3dMatrix perspective()
{
    // The row 0, 0, -1, 0 makes the divisor depend on the depth, so mapping a point needs a
    // division that the affine case can do without.
    return Zen3dMatrix(2, 0, 0, 0, 0, 2, 0, 0, 0, 0, -1.2f, -2.2f, 0, 0, -1, 0) * view();
}

// The matrices of a turning view. They differ, so that the processor can foresee neither results nor branches.
std::vector<Zen3dMatrix> someMatrices()
{
    std::vector<Zen3dMatrix> matrices;
    // For i = 0 all angles are 0, so matrices[0] is the plain shift by 1, 2, 3. The shift comes
    // after the turns, so the origin lands on that point whatever the angles; mapVolume relies on
    // this.
    for (int i = 0; i < 1000; ++i)
        matrices.push_back(Zen3dMatrix().rotateX(i * 7, 0).rotateY(i * 11, 1).rotateZ(i * 13, 1).translate(1, 2, 3, 1));
    return matrices;
}

void mapOneByOne(benchmark::State& state, const Zen3dMatrix& matrix)
{
    const std::vector<Zen3dPoint> points = somePoints();
    std::vector<Zen3dPoint> mapped(points.size());
    for (auto _ : state) {
        for (std::size_t i = 0; i < points.size(); ++i) {
            // apply() changes its argument, so a copy is mapped and the source stays the same for
            // the next round.
            Zen3dPoint p = points[i];
            matrix.apply(p);
            mapped[i] = p;
        }
        benchmark::ClobberMemory();
    }
    state.SetItemsProcessed(state.iterations() * kMany);
}

void mapTogether(benchmark::State& state, const Zen3dMatrix& matrix)
{
    const std::vector<Zen3dPoint> points = somePoints();
    std::vector<Zen3dPoint> mapped(points.size());
    for (auto _ : state) {
        ZenMapPoints(matrix, points.data(), mapped.data(), points.size());
        benchmark::ClobberMemory();
    }
    state.SetItemsProcessed(state.iterations() * kMany);
    // Outside the timed loop, maps each point again singly: both ways must give equal points.
    for (std::size_t i = 0; i < points.size(); ++i) {
        Zen3dPoint p = points[i];
        matrix.apply(p);
        if (p != mapped[i])
            return state.SkipWithError("a point went astray");
    }
}

void multiply(benchmark::State& state)
{
    const std::vector<Zen3dMatrix> matrices = someMatrices();
    Zen3dMatrix product;
    for (auto _ : state) {
        for (const Zen3dMatrix& matrix : matrices)
            benchmark::DoNotOptimize(product = matrix * matrices[0]);
    }
    state.SetItemsProcessed(state.iterations() * matrices.size());
    // Turns and shifts keep volumes, so the determinant of any product of them is 1. The tolerance
    // leaves room for rounding in floats.
    if (std::fabs(product.det4() - 1) > 1e-4)
        state.SkipWithError("turning has changed the volume");
}

void invert(benchmark::State& state)
{
    const std::vector<Zen3dMatrix> matrices = someMatrices();
    Zen3dMatrix inverse;
    // Adds up the results of inverse(); the check below expects exactly 1 for each matrix.
    unsigned long done = 0;
    for (auto _ : state)
        for (const Zen3dMatrix& matrix : matrices)
            done += matrix.inverse(inverse);
    state.SetItemsProcessed(state.iterations() * matrices.size());
    if (done != state.iterations() * matrices.size())
        state.SkipWithError("a turn has no inverse");
}

void gatherVolume(benchmark::State& state)
{
    const std::vector<Zen3dPoint> points = somePoints();
    Zen3dVolume volume;
    for (auto _ : state) {
        // Starts afresh in each round. Otherwise the volume would hold all points after the first
        // round, and extendBy() would have nothing left to enlarge.
        volume = Zen3dVolume(points[0], Zen3dVector());
        for (const Zen3dPoint& p : points)
            volume.extendBy(p);
        benchmark::DoNotOptimize(volume);
    }
    state.SetItemsProcessed(state.iterations() * kMany);
    // Coordinates run from -10 to 10, so the box is nearly 20 wide each way and its diagonal
    // nearly sqrt(3 * 20 * 20) = sqrt(1200). The random points may just miss the limits, hence the
    // tolerance.
    if (std::fabs(volume.size.length() - std::sqrt(1200.0)) > 0.01)
        state.SkipWithError("the volume does not fit its points");
}

void mapVolume(benchmark::State& state)
{
    const std::vector<Zen3dMatrix> matrices = someMatrices();
    unsigned long held = 0;
    for (auto _ : state)
        for (const Zen3dMatrix& matrix : matrices) {
            // The centre is the origin: -1 + 2 / 2, -2 + 4 / 2 and -3 + 6 / 2 are all 0. A new
            // volume is needed each time because apply() changes it.
            Zen3dVolume volume(Zen3dPoint(-1, -2, -3), Zen3dVector(2, 4, 6));
            matrix.apply(volume);
            held += volume.contains(Zen3dPoint(1, 2, 3)); // every matrix moves the centre of the volume to this point
        }
    state.SetItemsProcessed(state.iterations() * matrices.size());
    if (held != state.iterations() * matrices.size())
        state.SkipWithError("a volume went astray");
}

BENCHMARK_CAPTURE(mapOneByOne, affine, view())->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(mapOneByOne, perspective, perspective())->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(mapTogether, affine, view())->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(mapTogether, perspective, perspective())->Unit(benchmark::kMillisecond);
BENCHMARK(multiply);
BENCHMARK(invert);
BENCHMARK(gatherVolume)->Unit(benchmark::kMillisecond);
BENCHMARK(mapVolume);

} // namespace
