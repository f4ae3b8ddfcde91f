// Needs an X server: xvfb-run -a build/bench/bench/scene_bench
// Mesa's software renderer gives its memory back after each frame, which may take longer than the frame itself. What
// the library costs shows with MALLOC_TRIM_THRESHOLD_=1000000000 MALLOC_TOP_PAD_=100000000.

#include <zen/director.h>
#include <zen/face_set.h>
#include <zen/polyline3d.h>
#include <zen/scene.h>
#include <zen/shape3d.h>
#include <zen/shapes.h>
#include <zen/spline_path3d.h>
#include <zen/stage.h>
#include <zen/theater.h>

#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <sstream>
#include <vector>

// What a 3D view costs while the user works in it.

namespace {

// A window with one lit scene, and the theater whose actors it shows. Benchmarks fill it, change
// something, and then wait on the scene so that the drawing is part of the round. Members are
// built in the order of their declaration, not of the initializer list: the director first, then
// the stages, then the theater and the scene. They go in reverse, so the director outlives what
// was made with it. Keep that order when adding members.
class World {
public:
    World() :
        m_stage(&director, Zen2dRect(0, 0, 800, 600), "Bench", ZenOverrideRedirect, 1), theater(&director),
        scene(new ZenScene(&director, Zen2dRect(0, 0, 800, 600), 1, nullptr))
    {
        scene->add(new ZenDirectionalLight({1, 1, 1}, 1, {1, 2, 3}));
        scene->currentCamera()->perspective(45, 1, 1, 200);
        // The camera gets its place before the scene is first shown.
        turn(0);
        show(scene, m_stage);
    }

    // A second window with the same view.
    void openAnother()
    {
        m_others.push_back(
            std::make_unique<ZenStage>(&director, Zen2dRect(0, 600, 800, 600), "Other", ZenOverrideRedirect, 1));
        // A copy of the first scene, so it begins with the same light and camera. The theater is
        // shared, so the actors are not doubled.
        show(new ZenScene(*scene), *m_others.back());
    }

    // Puts the actors into a block around the origin.
    template<class Make>
    void fill(int count, Make make)
    {
        // The smallest cube with room for all: 100 actors need a side of 5, as 4 * 4 * 4 is only
        // 64.
        const int side = static_cast<int>(std::ceil(std::cbrt(count)));
        // Centres the cells, 2 apart: a side of 5 gives -4, -2, 0, 2, 4, and a single actor stays
        // at 0.
        const auto place = [=](int cell) { return static_cast<float>(2 * cell - side + 1); };
        // Appending is bracketed, so the actors are flushed together at the end and not one by
        // one.
        theater.beginDrawing();
        for (int i = 0; i < count; ++i) {
            Zen3dActor* const actor = make();
            // The number is split into column, row and layer: with a side of 5, actor 37 is in
            // column 2, row 2, layer 1.
            actor->translate(place(i % side), place(i / side % side), place(i / side / side), 0);
            theater.append(actor, 0);
            last = actor;
        }
        theater.flushDrawing(1);
        // Waits here so that the first drawing does not run into the timed loop of the caller.
        scene->wait();
    }

    // Moves the camera on a circle of radius 40 at height 10, with its eye on the origin. The
    // angle is in radians.
    void turn(float angle)
    {
        scene->currentCamera()->lookAt({40 * std::sin(angle), 10, 40 * std::cos(angle)}, {0, 0, 0}, {0, 1, 0});
    }

    ZenDirector director{"Bench"};

private:
    void show(ZenScene* shown, ZenStage& stage)
    {
        theater.connect(shown, &stage, 0);
        // The window may not exist yet, so it is tested before it is asked. Events have to be
        // dispatched meanwhile, or the loop would not learn that the window has appeared.
        while (!shown->window() || !shown->window()->isViewable())
            director.waitAndDispatchEvents();
    }

    ZenStage m_stage;
    std::vector<std::unique_ptr<ZenStage>> m_others;

public:
    ZenTheater theater;
    ZenScene* const scene;
    Zen3dActor* last = nullptr;
};

Zen3dActor* sphere(ZenDirector& director) // with 256 faces
{
    return new Zen3dShape(&director, new ZenSphere({0, 0, 0}, 0.5f, 16), nullptr);
}

void turnTheView(benchmark::State& state)
{
    World world;
    world.fill(static_cast<int>(state.range(0)), [&] { return sphere(world.director); });
    float angle = 0;
    for (auto _ : state) {
        // A full circle takes about 628 rounds, and no two rounds in a row show the same view.
        world.turn(angle += 0.01f);
        world.scene->wait();
    }
}

void turnSelectedActors(benchmark::State& state) // each selected actor has its handles
{
    World world;
    world.fill(1000, [&] {
        Zen3dActor* const actor = sphere(world.director);
        // Selected before fill() appends it, so the handles are there from the first drawing.
        actor->setSelected(1);
        return actor;
    });
    float angle = 0;
    for (auto _ : state) {
        world.turn(angle += 0.01f);
        world.scene->wait();
    }
}

void moveOneActor(benchmark::State& state)
{
    World world;
    world.fill(static_cast<int>(state.range(0)), [&] { return sphere(world.director); });
    for (auto _ : state) {
        // So small a step that 10,000 rounds move the actor by just 1, half the distance to a
        // neighbour.
        world.last->translate(0.0001f, 0, 0, 1);
        world.scene->wait();
    }
}

void pickAnActor(benchmark::State& state)
{
    World world;
    world.fill(static_cast<int>(state.range(0)), [&] { return sphere(world.director); });
    // 137 has no common factor with 800, nor 91 with 600, so the point wanders over the whole
    // scene and repeats only after 2400 rounds. Some points hit an actor and others miss.
    int x = 0, y = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(
            world.theater.contains({x = (x + 137) % 800, y = (y + 91) % 600}, world.scene, 0, nullptr, 0));
}

constexpr int kRows = 250, kColumns = 400;

ZenShare* wavyGround()
{
    constexpr int count = (kRows + 1) * (kColumns + 1);
    auto* const points = new Zen3dPoint[count];
    for (int i = 0; i < count; ++i) {
        // The ground reaches from -10 to 10 in x and from -8 to about 8.7 in y, so it covers the
        // origin, where the camera looks.
        const float x = static_cast<float>(i % (kColumns + 1)) / 20 - 10,
                    y = static_cast<float>(i / (kColumns + 1)) / 15 - 8;
        points[i] = {x, y, std::sin(x) * std::cos(y)};
    }
    return new ZenShare(count, points, 1, 1);
}

void pickAFace(benchmark::State& state) // the mesh has 100,000 faces
{
    World world;
    world.fill(1, [&] {
        auto* const mesh = new ZenSeries(QuadMesh, kRows, kColumns);
        mesh->setNonIndexed(wavyGround(), nullptr, nullptr, nullptr, nullptr);
        return new Zen3dShape(&world.director, mesh, nullptr);
    });
    // The middle of the scene, where the view meets the origin and so the mesh. fill() leaves a
    // single actor in its place.
    for (auto _ : state)
        benchmark::DoNotOptimize(world.theater.contains({400, 300}, world.scene, 0, nullptr, 0));
}

void pickAFaceOfASet(benchmark::State& state) // the set has 100,000 faces, each an object of its own
{
    World world;
    world.fill(1, [&] {
        // One array of points for the whole set, while each face brings its own four indices.
        ZenShare* const ground = wavyGround();
        auto* const set = new ZenFaceSet(0);
        for (unsigned int i = 0; i < kRows * kColumns; ++i) {
            // Skips the extra point at the end of each row. Face 401 is column 1 of row 1 and
            // starts at point 402, so its corners are 402, 403, 804 and 803.
            const unsigned int corner = i / kColumns * (kColumns + 1) + i % kColumns;
            auto* const corners = new unsigned int[4]{corner, corner + 1, corner + kColumns + 2, corner + kColumns + 1};
            auto* const face = new ZenFace;
            face->setIndexed(ground, nullptr, nullptr, nullptr, nullptr);
            face->setIndex(new ZenShare(4, corners, 1, 1));
            set->add(face);
        }
        return new Zen3dActorFaceSet(&world.director, set, nullptr);
    });
    for (auto _ : state)
        benchmark::DoNotOptimize(world.theater.contains({400, 300}, world.scene, 0, nullptr, 0));
}

void drawPolylines(benchmark::State& state) // 2000 polylines, drawn anew
{
    World world;
    Zen3dPoint points[] = {{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 1}};
    world.fill(2000, [&] {
        auto* const line = new Zen3dPolyline(&world.director, 4, points, 1, nullptr);
        line->immediate(1);
        return line;
    });
    for (auto _ : state) {
        // Nothing moves here, so the redrawing has to be asked for in each round.
        world.theater.drawAll(nullptr, 1);
        world.scene->wait();
    }
}

void dragAPointOfACurve(benchmark::State& state) // the curve has 50 points
{
    World world;
    std::vector<Zen3dPoint> points(50);
    for (std::size_t i = 0; i < points.size(); ++i)
        points[i] = {static_cast<float>(i) / 3 - 8, 4 * std::sin(static_cast<float>(i)), 0};
    auto* const path = new Zen3dSplinePath(&world.director, 50, points.data(), 1, nullptr);
    world.theater.append(path, 0);
    world.scene->wait();
    for (auto _ : state) {
        // Swings between two heights, about -0.53 and 4.53, so the point really changes in each
        // round yet the curve does not drift away.
        points[25].y = 4 - points[25].y;
        path->setPoint(25, points[25]);
        world.scene->wait();
    }
}

void turnTexturedActors(benchmark::State& state) // 20 actors, each with a picture of its own
{
    World world;
    ZenDirector& director = world.director;
    constexpr unsigned long side = 512;
    // The constant for the kind of image serves as the number of bytes in a pixel.
    std::vector<unsigned char> pixels(side * side * ZenColorImage);
    unsigned char shade = 0;
    world.fill(20, [&] {
        // Runs from 12 to 240 over the 20 actors without wrapping, so no two pictures are equal.
        // The buffer is refilled for each.
        std::fill(pixels.begin(), pixels.end(), shade += 12);
        ZenImage* const image = director.image(ZenColorImage, side, side, pixels.data(), nullptr, 1);
        ZenTexture* const texture =
            director.textureGeneration(director.textureImage(director.defaultTexture(), image), ZenTextureObjectLinear);
        return new Zen3dShape(&director, new ZenSphere({0, 0, 0}, 0.5f, 16),
                              director.makeUpTexture(director.defaultMakeUp(), texture));
    });
    float angle = 0;
    for (auto _ : state) {
        world.turn(angle += 0.01f);
        world.scene->wait();
    }
}

// Reads a file of 5000 actors into a world that no scene shows.
void readAFile(benchmark::State& state, ZenShape* (*make)(int))
{
    constexpr int count = 5000;
    ZenDirector director("Bench");
    ZenTheater theater(&director);
    for (int i = 0; i < count; ++i)
        theater.append(new Zen3dShape(&director, make(i), nullptr), 0);
    std::ostringstream text;
    theater.save(text);
    // The text keeps the actors. The theater has to be empty before the loop, or the first count
    // would be 10,000.
    theater.empty(1);
    for (auto _ : state) {
        // A new stream for each round, as the last one has been read to its end. Copying the text
        // into it is timed too.
        std::istringstream file(text.str());
        theater.read(file, -1);
        state.PauseTiming();
        // Checked and emptied while the clock stands. Each round has to start with an empty
        // theater for the count to be right.
        if (theater.cardinal() != count)
            state.SkipWithError("actors were lost");
        theater.empty(1);
        state.ResumeTiming();
    }
}

// Ignores the number, so the file holds the same sphere 5000 times, in contrast to anotherBox().
ZenShape* equalSphere(int)
{
    return new ZenSphere({0, 0, 0}, 0.5f, 16);
}

ZenShape* anotherBox(int number)
{
    // The number becomes the third measure, so each box has a shape of its own. Box 0 is flat.
    return new ZenCube({{0, 0, 0}, {1, 1, static_cast<float>(number)}});
}

void drawEachView(benchmark::State& state) // several views show the same 1000 actors
{
    World world;
    world.fill(1000, [&] { return sphere(world.director); });
    // Starts at 1 because the World already has one view: an argument of 2 opens one more window.
    for (long views = 1; views < state.range(0); ++views)
        world.openAnother();
    world.theater.drawAll(nullptr, 1);
    for (auto _ : state) {
        world.theater.drawAll(nullptr, 1);
        world.scene->wait();
    }
}

// Goes by the wall clock, since time spent waiting for the drawing would not show in the processor
// time of this thread.
BENCHMARK(turnTheView)->Arg(100)->Arg(1000)->Unit(benchmark::kMicrosecond)->UseRealTime();
BENCHMARK(turnSelectedActors)->Unit(benchmark::kMicrosecond)->UseRealTime();
BENCHMARK(turnTexturedActors)->Unit(benchmark::kMicrosecond)->UseRealTime();
BENCHMARK(drawEachView)->Arg(1)->Arg(2)->Unit(benchmark::kMicrosecond)->UseRealTime();
BENCHMARK(moveOneActor)->Arg(100)->Arg(1000)->Unit(benchmark::kMicrosecond)->UseRealTime();
// Picking returns its answer directly and waits for no drawing, so processor time will do.
BENCHMARK(pickAnActor)->Arg(100)->Arg(1000)->Unit(benchmark::kMicrosecond);
BENCHMARK(pickAFace)->Unit(benchmark::kMicrosecond);
BENCHMARK(pickAFaceOfASet)->Unit(benchmark::kMicrosecond);
BENCHMARK(drawPolylines)->Unit(benchmark::kMicrosecond)->UseRealTime();
BENCHMARK(dragAPointOfACurve)->Unit(benchmark::kMicrosecond)->UseRealTime();
BENCHMARK_CAPTURE(readAFile, equalSpheres, equalSphere)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(readAFile, differentBoxes, anotherBox)->Unit(benchmark::kMillisecond);

} // namespace
