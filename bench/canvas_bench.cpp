// Needs an X server: xvfb-run -a build/bench/bench/canvas_bench

#include <zen/color.h>
#include <zen/director.h>
#include <zen/makeup.h>
#include <zen/view.h>

#include <benchmark/benchmark.h>

#include <X11/Xlib.h>

#include <vector>

namespace {

// A busy window: 10,000 rectangles and strings in 50 looks, while the clip changes 1,000 times.
constexpr int kLooks = 50;
// Every pass of the outer loop sets one new clip and draws ten shapes under it, so one iteration
// draws 1000 * 10 = 10,000 shapes, in both benchmarks.
constexpr int kClips = 1000;
constexpr int kShapesInAClip = 10;
constexpr unsigned int kWidth = 800, kHeight = 600;
constexpr char kText[] = "Some label";

// The remainders keep x below 600 and y below 400, so a clip of 200 by 200 lies wholly inside the
// window of 800 by 600. Clip 100 starts at 700 % 600 = 100 and 1100 % 400 = 300.
Zen2dRect clipOf(int clip)
{
    return Zen2dRect(clip * 7 % 600, clip * 11 % 400, 200, 200);
}

// Places do not depend on the clip, so a shape may fall outside it. Both benchmarks use the same
// places and therefore let the clip cut off the same shapes.
Zen2dPoint placeOf(int shape)
{
    return Zen2dPoint(shape * 13 % 780, shape * 17 % 580);
}

// Each look adds 5 to red, 3 to green and 1 to blue. The last look, 49, gives 245, 147 and 49, so
// no channel carries into the next; from look 52 on, red would pass 255.
unsigned long rgbOf(int look)
{
    return 0x050301ul * look;
}

void drawOnACanvas(benchmark::State& state)
{
    ZenDirector director("Bench");
    ZenView view(&director, Zen2dRect(0, 0, kWidth, kHeight), "Bench", ZenOverrideRedirect, 1);
    std::vector<ZenMakeUp*> looks;
    for (int i = 0; i < kLooks; ++i) {
        // The director takes channels from 0 to 1: for look 49, red is 245 / 255, or about 0.96.
        const auto channel = [i](int shift) { return float(rgbOf(i) >> shift & 0xff) / 255; };
        looks.push_back(director.makeUpForeground(director.defaultMakeUp(),
                                                  director.color(channel(16), channel(8), channel(0), 0)));
    }
    for (auto _ : state) {
        for (int clip = 0, shape = 0; clip < kClips; ++clip) {
            const Zen2dRegion region(clipOf(clip));
            view.prepare(&region);
            for (int i = 0; i < kShapesInAClip; ++i, ++shape) {
                // Ten shapes in a row have ten different looks, and a look returns after 50
                // shapes, which is five clips later.
                const ZenMakeUp* look = looks[shape % kLooks];
                const Zen2dPoint place = placeOf(shape);
                if (i % 2)
                    view.string(look, place, kText, 0, ZenLeft, -1, nullptr);
                else
                    view.rectangle(look, Zen2dRect(place.x, place.y, 20, 10), 1, nullptr);
            }
            view.end();
        }
        // Waits until the server has worked off the requests, so its drawing is timed and not just
        // their queueing.
        XSync(director.display(), False);
    }
    state.SetItemsProcessed(state.iterations() * kClips * kShapesInAClip);
}

// The least that a program can do for the same picture.
void drawWithXlib(benchmark::State& state)
{
    Display* display = XOpenDisplay(nullptr);
    const Window window = XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, kWidth, kHeight, 0, 0, 0);
    XMapWindow(display, window);
    const Font font = XLoadFont(display, "-adobe-courier-medium-r-normal--12-*-iso8859-1");
    struct Look {
        GC context;
        int clip;
    };
    std::vector<Look> looks;
    for (int i = 0; i < kLooks; ++i) {
        // No clip has the number -1, so the first use of each context sets its clip.
        looks.push_back({XCreateGC(display, window, 0, nullptr), -1});
        XSetForeground(display, looks.back().context, rgbOf(i));
        XSetFont(display, looks.back().context, font);
    }
    for (auto _ : state) {
        for (int clip = 0, shape = 0; clip < kClips; ++clip) {
            const Zen2dRect area = clipOf(clip);
            XRectangle rectangle = {short(area.x), short(area.y), 200, 200};
            for (int i = 0; i < kShapesInAClip; ++i, ++shape) {
                Look& look = looks[shape % kLooks];
                // The clip belongs to the context and not to the window, so each context must
                // learn of a new one. Shapes 0 and 50 share a look but lie in clips 0 and 5.
                if (look.clip != clip) {
                    XSetClipRectangles(display, look.context, 0, 0, &rectangle, 1, YXBanded);
                    look.clip = clip;
                }
                const Zen2dPoint place = placeOf(shape);
                if (i % 2)
                    XDrawString(display, window, look.context, place.x, place.y, kText, sizeof(kText) - 1);
                else
                    XFillRectangle(display, window, look.context, place.x, place.y, 20, 10);
            }
        }
        XSync(display, False);
    }
    state.SetItemsProcessed(state.iterations() * kClips * kShapesInAClip);
    // The window, the contexts and the font go with the connection, so they are not freed one by
    // one.
    XCloseDisplay(display);
}

} // namespace

BENCHMARK(drawOnACanvas)->Unit(benchmark::kMillisecond);
BENCHMARK(drawWithXlib)->Unit(benchmark::kMillisecond);
