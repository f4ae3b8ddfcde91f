/*
 * Times how 3D records are built, written as text and read back: single polygons, a quad mesh and
 * a set of faces. The make functions build the objects, save() or savePolygons() turns them into a
 * string, and readNext() makes objects from that string again. The streams work in memory, so no
 * disk time is counted. The benchmark argument is the number of polygons or faces, and report()
 * derives the rates from it.
 */
#include <zen/face_set.h>
#include <zen/series.h>
#include <zen/stream.h>

#include <benchmark/benchmark.h>

#include <cmath>
#include <memory>
#include <sstream>
#include <string>
#include <vector>

namespace {

constexpr unsigned int kColumns = 100; // faces side by side

// The points of a hilly field with the given number of rows of faces.
ZenShare* makePoints(unsigned int rows)
{
    const unsigned int count = (rows + 1) * (kColumns + 1);
    auto* const points = new Zen3dPoint[count];
    for (unsigned int i = 0; i < count; ++i) {
        // With 101 points to a row, i = 205 is column 3 of row 2, at x = 3/7 and y = 2/7.
        const auto x = static_cast<float>(i % (kColumns + 1)) / 7, y = static_cast<float>(i / (kColumns + 1)) / 7;
        points[i] = {x, y, std::sin(x) * std::cos(y)};
    }
    return new ZenShare(count, points, 0, 1);
}

// The corners of a polygon differ in y alone and so lie on one line: enough to be written and
// read, but no area to draw.
std::vector<std::unique_ptr<ZenPolygon>> makePolygons(long count)
{
    std::vector<std::unique_ptr<ZenPolygon>> polygons;
    for (long i = 0; i < count; ++i) {
        auto* const corners = new Zen3dPoint[4];
        for (int corner = 0; corner < 4; ++corner)
            corners[corner] = {static_cast<float>(i) / 7, static_cast<float>(corner) / 3, 0.5f};
        polygons.push_back(std::make_unique<ZenPolygon>());
        polygons.back()->setNonIndexed(new ZenShare(4, corners, 0, 1), nullptr, nullptr, nullptr, nullptr);
    }
    return polygons;
}

std::unique_ptr<ZenSeries> makeMesh(long vertices)
{
    // The division drops a remainder, so the count should be a multiple of 100. 100,000 gives 1000
    // rows, thus 100,000 faces with 101,101 points.
    const auto rows = static_cast<unsigned int>(vertices) / kColumns;
    auto mesh = std::make_unique<ZenSeries>(QuadMesh, rows, kColumns);
    mesh->setNonIndexed(makePoints(rows), nullptr, nullptr, nullptr, nullptr);
    return mesh;
}

std::vector<ZenFace*> makeFaces(long count)
{
    const auto rows = static_cast<unsigned int>(count) / kColumns;
    // The faces share these points and differ only in their four indices.
    ZenShare* const points = makePoints(rows);
    std::vector<ZenFace*> faces;
    for (unsigned int row = 0; row < rows; ++row)
        for (unsigned int column = 0; column < kColumns; ++column) {
            // The corners go round the face. Column 2 of row 1 has first = 103 and next = 204, so
            // its indices are 103, 104, 205, 204.
            const unsigned int first = row * (kColumns + 1) + column, next = first + kColumns + 1;
            faces.push_back(new ZenFace);
            faces.back()->setIndexed(points, nullptr, nullptr, nullptr, nullptr);
            faces.back()->setIndex(0, 4, first, first + 1, next + 1, next);
        }
    return faces;
}

std::unique_ptr<ZenFaceSet> makeFaceSet(long count)
{
    auto set = std::make_unique<ZenFaceSet>(0);
    for (ZenFace* face : makeFaces(count))
        set->add(face);
    return set;
}

void addFaces(benchmark::State& state, void (ZenFaceSet::*add)(ZenFace*))
{
    for (auto _ : state) {
        state.PauseTiming();
        // Made anew in each round, as those of the round before went into a set that is gone.
        const std::vector<ZenFace*> faces = makeFaces(state.range(0));
        auto set = std::make_unique<ZenFaceSet>(0);
        state.ResumeTiming();
        for (ZenFace* face : faces)
            (*set.*add)(face);
        state.PauseTiming();
        // Destroyed here, while the clock stands. Left to the end of the scope, the set would go
        // after ResumeTiming() and be counted.
        set.reset();
        state.ResumeTiming();
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}

template<class... Items>
std::string save(const Items&... items)
{
    std::ostringstream text;
    ZenOStream out(text);
    (out << ... << items);
    // On an rvalue stream, str() of C++20 moves the text out instead of copying it.
    return std::move(text).str();
}

template<class Item>
std::unique_ptr<Item> readNext(ZenIStream& in)
{
    // The stream sets this pointer, and the caller becomes the owner of the object.
    Item* item = nullptr;
    in >> item;
    return std::unique_ptr<Item>(item);
}

void report(benchmark::State& state, const std::string& text)
{
    state.SetItemsProcessed(state.iterations() * state.range(0));
    state.SetBytesProcessed(state.iterations() * static_cast<long>(text.size()));
}

std::string savePolygons(const std::vector<std::unique_ptr<ZenPolygon>>& polygons)
{
    std::ostringstream text;
    ZenOStream out(text);
    for (const auto& polygon : polygons)
        out << *polygon;
    return std::move(text).str();
}

void writePolygons(benchmark::State& state)
{
    const auto polygons = makePolygons(state.range(0));
    // Outlives the loop because report() takes the size of one round's text from it.
    std::string text;
    for (auto _ : state)
        text = savePolygons(polygons);
    report(state, text);
}

void readPolygons(benchmark::State& state)
{
    const std::string text = savePolygons(makePolygons(state.range(0)));
    for (auto _ : state) {
        std::istringstream file(text);
        ZenIStream in(nullptr, file);
        std::vector<std::unique_ptr<ZenPolygon>> polygons;
        for (long i = 0; i < state.range(0); ++i)
            polygons.push_back(readNext<ZenPolygon>(in));
        // The records follow each other in one stream, so the last one comes out right only if
        // those before it were read to their ends.
        if (polygons.back()->vertexCardinal() != 4)
            state.SkipWithError("a polygon is lost");
    }
    report(state, text);
}

template<class Item>
void write(benchmark::State& state, std::unique_ptr<Item> (*make)(long))
{
    const auto item = make(state.range(0));
    std::string text;
    for (auto _ : state)
        text = save(*item);
    report(state, text);
}

template<class Item>
void read(benchmark::State& state, std::unique_ptr<Item> (*make)(long))
{
    const std::string text = save(*make(state.range(0)));
    for (auto _ : state) {
        std::istringstream file(text);
        ZenIStream in(nullptr, file);
        // The field is 100/7, about 14.3, wide. The object is a temporary of this condition, so
        // destroying it is timed too.
        if (readNext<Item>(in)->bbox3d().size.x < 1)
            state.SkipWithError("nothing was read");
    }
    report(state, text);
}

} // namespace

BENCHMARK_CAPTURE(addFaces, behind, &ZenFaceSet::add)->Arg(100000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(addFaces, inFront, &ZenFaceSet::insert)->Arg(100000)->Unit(benchmark::kMillisecond);
BENCHMARK(writePolygons)->Arg(5000)->Arg(50000)->Unit(benchmark::kMillisecond);
BENCHMARK(readPolygons)->Arg(5000)->Arg(50000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(write, mesh, makeMesh)->Arg(100000)->Arg(1000000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(read, mesh, makeMesh)->Arg(100000)->Arg(1000000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(write, faceSet, makeFaceSet)->Arg(100000)->Arg(1000000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(read, faceSet, makeFaceSet)->Arg(100000)->Arg(1000000)->Unit(benchmark::kMillisecond);
