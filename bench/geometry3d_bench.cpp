/*
 * Measures how fast vertex normals are computed for a sphere, given as a strip, a fan, a mesh,
 * indexed faces or a set of single faces. spherePoints() makes the vertices, makeShare() puts them
 * into a share, and a series or a face takes that share. The indexed forms add the corners from
 * sphereIndex(), which must be made for the same number of columns as the points. Only
 * computeVerticeNormals() is meant to be timed, so the shapes are built before the loop or while
 * the clock is paused.
 */
#include <zen/face_set.h>
#include <zen/series.h>

#include <benchmark/benchmark.h>

#include <cmath>
#include <memory>
#include <numbers>
#include <vector>

namespace {

// Counts faces: a row of 250 faces has 251 vertices, hence the + 1 wherever vertices are numbered.
constexpr unsigned int kColumns = 250;

// The vertices of a sphere whose faces stand in the given number of rows and columns, row by row.
std::vector<Zen3dPoint> spherePoints(unsigned int rows, unsigned int columns)
{
    // There are (rows + 1) * (columns + 1) points. The last column repeats the first one, and all
    // points of the first row lie at the pole 0, 0, 1.
    std::vector<Zen3dPoint> points;
    for (unsigned int row = 0; row <= rows; ++row)
        for (unsigned int column = 0; column <= columns; ++column) {
            const double latitude = std::numbers::pi * row / rows, longitude = 2 * std::numbers::pi * column / columns;
            points.emplace_back(static_cast<float>(std::sin(latitude) * std::cos(longitude)),
                                static_cast<float>(std::sin(latitude) * std::sin(longitude)),
                                static_cast<float>(std::cos(latitude)));
        }
    return points;
}

ZenShare* makeShare(const std::vector<Zen3dPoint>& points)
{
    // The callers pass a temporary vector, so the points are copied into an array that can live as
    // long as the share. It is not freed here.
    auto* const array = new Zen3dPoint[points.size()];
    std::copy(points.begin(), points.end(), array);
    return new ZenShare(static_cast<unsigned int>(points.size()), array, 0, 1);
}

std::unique_ptr<ZenSeries> makeSeries(ZenSeriesType type, unsigned int vertices)
{
    // Rounds down to whole rows: 100,000 / 251 = 398 rows of vertices, so 397 rows of faces and
    // 99,898 points. Fewer than 251 vertices would make the unsigned result wrap around, and fewer
    // than 502 leave no row of faces.
    const unsigned int rows = vertices / (kColumns + 1) - 1;
    auto series = std::make_unique<ZenSeries>(type, type == QuadMesh ? rows : 1, kColumns);
    series->setNonIndexed(makeShare(spherePoints(rows, kColumns)), nullptr, nullptr, nullptr, nullptr);
    return series;
}

// The corners of all faces of that sphere. The first and the last column of vertices lie at the same points.
std::vector<unsigned int> sphereIndex(unsigned int faces)
{
    std::vector<unsigned int> index;
    for (unsigned int face = 0; face < faces; ++face) {
        // The right side of a row's last face goes back to column 0 instead of using the equal
        // points of column 250. Face 249 gets the corners 249, 500, 251 and 0. Faces that meet
        // there thus share vertices, and no seam is left.
        const unsigned int row = face / kColumns * (kColumns + 1), left = face % kColumns,
                           right = (left + 1) % kColumns;
        const unsigned int next = row + kColumns + 1;
        index.insert(index.end(), {row + left, next + left, next + right, row + right});
    }
    return index;
}

void smooth(benchmark::State& state, ZenSeriesType type)
{
    // The same series is used in all rounds, so the normals are computed again and again for one
    // shape.
    const auto series = makeSeries(type, static_cast<unsigned int>(state.range()));
    for (auto _ : state)
        series->computeVerticeNormals(60);
    if (!series->vertexNormals())
        state.SkipWithError("it has no normals");
    state.SetItemsProcessed(state.iterations() * state.range());
}

void smoothFaces(benchmark::State& state)
{
    const auto faces = static_cast<unsigned int>(state.range());
    const std::vector<unsigned int> index = sphereIndex(faces);
    ZenSeries series(Faces, 4, 0);
    // The index refers to these points, four entries for a face. For 50,000 faces there are 200
    // rows, and so 201 * 251 points.
    series.setIndexed(makeShare(spherePoints(faces / kColumns, kColumns)), nullptr, nullptr, nullptr, nullptr);
    series.setIndex(0, faces * 4, index.data(), nullptr, nullptr, nullptr, nullptr);
    for (auto _ : state)
        series.computeVerticeNormals(60);
    // The index uses 250 vertices in each of rows + 1 rows, which is faces + 250. With one normal
    // for each, 50,000 faces have at most 50,250; more would mean that some vertex got several
    // normals, as at a crease.
    if (series.vertexNormalsCardinal() > faces + kColumns)
        state.SkipWithError("it has creases");
    state.SetItemsProcessed(state.iterations() * state.range());
}

void smoothFaceSet(benchmark::State& state)
{
    const auto faces = static_cast<unsigned int>(state.range());
    const std::vector<unsigned int> index = sphereIndex(faces);
    // Held outside the loop, so that the points survive the face sets, which are made and deleted
    // in every round.
    const ZenUse<ZenShare> points(makeShare(spherePoints(faces / kColumns, kColumns)));
    for (auto _ : state) {
        // A new set in each round means that the normals are computed for faces that have none
        // yet. Building it is not timed.
        state.PauseTiming();
        auto set = std::make_unique<ZenFaceSet>(0);
        for (unsigned int face = 0; face < faces; ++face) {
            auto* const next = new ZenFace;
            next->setIndexed(points, nullptr, nullptr, nullptr, nullptr);
            // Each face takes its own four entries of the index: face 2 starts at entry 8. All
            // faces refer to the same points, which is how neighbours have vertices in common.
            next->setIndex(0, 4, &index[std::size_t(face) * 4], nullptr, nullptr, nullptr, nullptr);
            set->add(next);
        }
        state.ResumeTiming();
        set->computeVerticeNormals(60);
    }
    state.SetItemsProcessed(state.iterations() * state.range());
}

} // namespace

// The captured type turns one function into three benchmarks.
BENCHMARK_CAPTURE(smooth, strip, TriStrip)->Arg(100000)->Arg(1000000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(smooth, fan, TriFan)->Arg(100000)->Arg(1000000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(smooth, mesh, QuadMesh)->Arg(100000)->Arg(1000000)->Unit(benchmark::kMillisecond);
BENCHMARK(smoothFaces)->Arg(50000)->Arg(500000)->Unit(benchmark::kMillisecond);
BENCHMARK(smoothFaceSet)->Arg(50000)->Unit(benchmark::kMillisecond);
