// Needs an X server: xvfb-run -a build/bench/bench/drawing_bench

#include "tile.h"

#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/director.h>
#include <zen/makeup.h>
#include <zen/stage.h>

#include <benchmark/benchmark.h>

#include <X11/Xlib.h>

#include <array>
#include <vector>

namespace {

// A window full of tiles, 100 by 100.
constexpr int kColumns = 100, kTiles = 10000;
// A hundred columns of 8 and a hundred rows of 6 make a window of 800 by 600.
constexpr unsigned int kTileWidth = 8, kTileHeight = 6;
constexpr unsigned int kWidth = kColumns * kTileWidth, kHeight = kTiles / kColumns * kTileHeight;
// The names and the values below must keep the same order, since both sides choose by the tile's
// number: tile 2 starts out blue in either picture.
constexpr std::array kColours = {"red", "green", "blue", "yellow"};
constexpr std::array kRgb = {0xff0000ul, 0xff00ul, 0xfful, 0xffff00ul};

// Tiles are numbered row by row: tile 250 is in column 50 of row 2, at 400, 12.
Zen2dRect placeOf(int tile)
{
    return Zen2dRect(tile % kColumns * int(kTileWidth), tile / kColumns * int(kTileHeight), kTileWidth, kTileHeight);
}

// Spreads successive changes over the window: 0, 1, 2 become 0, 7919, 5838. As 7919 has no factor
// in common with 10,000, each tile comes up once in 10,000 calls. The first remainder keeps the
// product below 80 million, so that it fits an int.
int scattered(int i)
{
    return i % kTiles * 7919 % kTiles;
}

// Holds a connection: a server that lost its last client starts anew, and meanwhile accepts no other client.
Display* const keepsServerRunning = XOpenDisplay(nullptr);

class TiledStage {
public:
    TiledStage() : stage(&director, Zen2dRect(0, 0, kWidth, kHeight), "Bench", ZenOverrideRedirect, 1)
    {
        for (const char* name : kColours)
            colours.push_back(director.color(name, 0));
        // One batch around all appends lets the stage draw the tiles together. The XSync() after
        // it gets this drawing over before a benchmark starts to measure.
        stage.beginDrawing();
        for (int i = 0; i < kTiles; ++i) {
            tiles.push_back(new Tile(&director, placeOf(i)));
            tiles.back()->setForeground(colours[size_t(i) % colours.size()]);
            tiles.back()->setRole("Button");
            stage.append(tiles.back(), 0);
        }
        stage.flushDrawing(1);
        XSync(director.display(), False);
    }

    void recolour(int i) // each round over the tiles gives other colours
    {
        // The added i / kTiles shifts the colours by one in each round. Tile 0 gets colour 0 for i
        // = 0 and colour 1 for i = 10,000; without it, 10,000 % 4 = 0 would give the same colour
        // again and nothing would change.
        tiles[size_t(scattered(i))]->setForeground(colours[size_t(i + i / kTiles) % colours.size()]);
    }

    // The director must stay the first member: the stage is constructed with it, and members are
    // destroyed in reverse order, so it outlives the stage.
    ZenDirector director{"Bench"};
    ZenStage stage;
    std::vector<ZenColor*> colours;
    std::vector<Tile*> tiles;
};

// Counts the requests that are sent to the server.
class Requests {
public:
    // NextRequest() gives the serial number of the coming request, so a difference of two such
    // numbers is the count between them. Make this object after the setup and right before the
    // loop, or the setup is counted too.
    explicit Requests(Display* display) : m_display(display), m_first(NextRequest(display)) {}

    void report(benchmark::State& state, int changes) const
    {
        state.SetItemsProcessed(state.iterations() * changes);
        // The count is divided by the changes here and by the iterations in the library. If an
        // iteration with 100 changes sends 300 requests, it reports 3. The request of each XSync()
        // is included.
        state.counters["requests"] =
            benchmark::Counter(double(NextRequest(m_display) - m_first) / changes, benchmark::Counter::kAvgIterations);
    }

private:
    Display* m_display;
    unsigned long m_first;
};

constexpr int kSingleChanges = 100;

void recolourSingleTiles(benchmark::State& state)
{
    TiledStage tiled;
    // Set before the counting starts, so that requests made here for the buffer are left out.
    if (state.range(0))
        tiled.stage.useDoubleBuffer(1);
    const Requests requests(tiled.director.display());
    // Runs on over the iterations, so that recolour() comes to new tiles and, after a full round,
    // to new colours.
    int next = 0;
    for (auto _ : state) {
        // No batch is open here, so each change is drawn for itself; recolourManyTilesAtOnce()
        // measures the other case.
        for (int i = 0; i < kSingleChanges; ++i)
            tiled.recolour(next++);
        XSync(tiled.director.display(), False);
    }
    requests.report(state, kSingleChanges);
}
BENCHMARK(recolourSingleTiles)->ArgName("buffered")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

void recolourManyTilesAtOnce(benchmark::State& state)
{
    constexpr int changes = 1000;
    TiledStage tiled;
    const Requests requests(tiled.director.display());
    int next = 0;
    for (auto _ : state) {
        tiled.stage.beginDrawing();
        for (int i = 0; i < changes; ++i)
            tiled.recolour(next++);
        tiled.stage.flushDrawing(1);
        XSync(tiled.director.display(), False);
    }
    requests.report(state, changes);
}
BENCHMARK(recolourManyTilesAtOnce)->Unit(benchmark::kMicrosecond);

void movePointer(benchmark::State& state)
{
    constexpr int moves = 5000;
    TiledStage tiled;
    const Requests requests(tiled.director.display());
    for (auto _ : state) {
        for (int i = 0; i < moves; ++i) {
            ZenEvent event;
            event.type = ZenPointerMoved;
            // The pointer goes 3 to the right and 2 down at each step and comes back in at the
            // opposite edge: step 300 is at 900 % 800 = 100 and 600 % 600 = 0. The events go
            // straight to the stage, without a trip through the server.
            event.x = i * 3 % int(kWidth);
            event.y = i * 2 % int(kHeight);
            tiled.stage.handleInput(event);
        }
        XSync(tiled.director.display(), False);
    }
    requests.report(state, moves);
}
BENCHMARK(movePointer)->Unit(benchmark::kMicrosecond);

// The least that a program can do for the same pictures. This one keeps a list of which tiles lie where.
class XlibTiles {
public:
    XlibTiles() : display(XOpenDisplay(nullptr))
    {
        window = XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, kWidth, kHeight, 0, 0, 0);
        XMapWindow(display, window);
        // One context for each colour, set once, so that drawing needs no change of colour
        // afterwards.
        for (const unsigned long rgb : kRgb) {
            contexts.push_back(XCreateGC(display, window, 0, nullptr));
            XSetForeground(display, contexts.back(), rgb);
        }
        XSync(display, False);
    }
    // Closing the connection also frees the window and the contexts.
    ~XlibTiles() { XCloseDisplay(display); }

    void draw(int tile)
    {
        // Tiles drawn one after the other use different contexts, in the scattered order too, so
        // Xlib cannot join their rectangles into one request.
        const Zen2dRect place = placeOf(tile);
        XFillRectangle(display, window, contexts[size_t(tile) % contexts.size()], place.x, place.y, kTileWidth,
                       kTileHeight);
    }

    Display* display;
    Window window;
    std::vector<GC> contexts;
};

void drawSingleTilesWithXlib(benchmark::State& state)
{
    XlibTiles tiles;
    const Requests requests(tiles.display);
    int next = 0;
    for (auto _ : state) {
        for (int i = 0; i < kSingleChanges; ++i)
            tiles.draw(scattered(next++));
        XSync(tiles.display, False);
    }
    requests.report(state, kSingleChanges);
}
BENCHMARK(drawSingleTilesWithXlib)->Unit(benchmark::kMicrosecond);

void drawAllTilesWithXlib(benchmark::State& state)
{
    XlibTiles tiles;
    const Requests requests(tiles.display);
    for (auto _ : state) {
        // The window is cleared first, so each round paints the whole picture from an empty
        // background.
        XClearWindow(tiles.display, tiles.window);
        for (int i = 0; i < kTiles; ++i)
            tiles.draw(i);
        XSync(tiles.display, False);
    }
    requests.report(state, kTiles);
}
BENCHMARK(drawAllTilesWithXlib)->Unit(benchmark::kMicrosecond);

} // namespace
