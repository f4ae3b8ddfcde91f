/*
 * Measures the handling of shared arrays, the bounding box of a polygon, the walk over triangle
 * strips and the turning of a profile into a surface. Vertices are put into an array, wrapped in a
 * ZenShare and handed to a shape before the timed loop. The benchmarks with shapes compare their
 * result with one worked out by hand from the way the points were laid out.
 */
#include "geometry3d/face_walk.h"

#include <zen/swept_surfaces.h>

#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <vector>

namespace {

constexpr unsigned int kVertices = 100000;

ZenShare* makePoints(unsigned int count)
{
    auto* const points = new Zen3dPoint[count];
    // For 100,000 points, x runs from 0 to 316, y from 0 to 100 and z from 0 to 99,999, which
    // gives the size that measurePolygon expects.
    for (unsigned int i = 0; i < count; ++i)
        points[i] = Zen3dPoint(static_cast<float>(i % 317), static_cast<float>(i % 101), static_cast<float>(i));
    return new ZenShare(count, points, 0, 1);
}

void makeAndDropShares(benchmark::State& state)
{
    std::vector<std::unique_ptr<ZenShare>> shares(static_cast<std::size_t>(state.range()));
    for (auto _ : state) {
        // All shares are made before the first is dropped, so that thousands exist at the same
        // time.
        for (auto& share : shares)
            share = std::make_unique<ZenShare>(4, new Zen3dPoint[4], 0, 1);
        for (auto& share : shares)
            share.reset();
    }
    state.SetItemsProcessed(state.iterations() * state.range());
}

void measurePolygon(benchmark::State& state, bool indexed)
{
    ZenPolygon polygon;
    if (indexed) {
        std::vector<unsigned int> index(kVertices);
        // Names the points from last to first: the box stays the same, but they are reached
        // through the index and backwards.
        for (unsigned int i = 0; i < kVertices; ++i)
            index[i] = kVertices - 1 - i;
        polygon.setIndexed(makePoints(kVertices), nullptr, nullptr, nullptr, nullptr);
        polygon.setIndex(0, kVertices, index.data(), nullptr, nullptr, nullptr, nullptr);
    } else {
        polygon.setNonIndexed(makePoints(kVertices), nullptr, nullptr, nullptr, nullptr);
    }
    for (auto _ : state)
        polygon.computeBBox();
    // Whole numbers this small are exact in floats, so no tolerance is needed.
    if (polygon.bbox3d().size != Zen3dVector(316, 100, kVertices - 1))
        state.SkipWithError("the polygon has another size");
    state.SetItemsProcessed(state.iterations() * kVertices);
}

void walkThroughStrips(benchmark::State& state)
{
    const auto strips = static_cast<unsigned int>(state.range());
    auto* const lengths = new unsigned int[strips];
    // The number of strips must divide kVertices. Three strips would have 33,333 vertices each and
    // leave out the last one, and the check on `last` would fail.
    std::fill_n(lengths, strips, kVertices / strips);
    ZenTriangleStripSet set(new ZenShare(strips, lengths, 0, 1));
    set.setNonIndexed(makePoints(kVertices), nullptr, nullptr, nullptr, nullptr);
    for (auto _ : state) {
        long faces = 0, last = 0;
        for (ZenFaceWalk face(set); face; face.next(), ++faces)
            for (unsigned int corner = 0; corner < 3; ++corner)
                last = std::max(last, face.vertex(corner));
        // A strip of n vertices has n - 2 triangles: 10 strips make 10 * 9,998 = 99,980 faces,
        // 10,000 strips make 10,000 * 8 = 80,000. The rate is therefore given per face.
        if (faces != set.faceCardinal() || last != kVertices - 1)
            state.SkipWithError("a face was missed");
    }
    state.SetItemsProcessed(state.iterations() * set.faceCardinal());
}

void revolveAProfile(benchmark::State& state) // 200 points, turned in 200 steps
{
    auto* const points = new Zen3dPoint[200];
    // x stays between 1 and 3, so the profile never touches x = 0.
    for (int i = 0; i < 200; ++i)
        points[i] = {2 + std::sin(static_cast<float>(i) / 20), static_cast<float>(i) / 50, 0};
    ZenPolygon profile;
    profile.setNonIndexed(new ZenShare(200, points, 0, 1), nullptr, nullptr, nullptr, nullptr);
    // Each round uses a copy and keeps the profile for the next. A full turn shares its first line
    // of points with its last, giving 200 * 200 = 40,000; an open seam would add another 200.
    for (auto _ : state)
        if (ZenRevolution(profile.copy(), 360, ZenRevolutionQuadMesh, 200).vertexPointsCardinal() != 200 * 200)
            state.SkipWithError("the seam is open");
}

} // namespace

BENCHMARK(makeAndDropShares)->Arg(5000)->Arg(50000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(measurePolygon, plain, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(measurePolygon, indexed, true)->Unit(benchmark::kMicrosecond);
BENCHMARK(walkThroughStrips)->Arg(10)->Arg(10000)->Unit(benchmark::kMicrosecond);
BENCHMARK(revolveAProfile)->Unit(benchmark::kMillisecond);
