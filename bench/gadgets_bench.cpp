// Needs an X server: xvfb-run -a build/bench/bench/gadgets_bench

#include <zen/director.h>
#include <zen/scroll_bar.h>
#include <zen/stage.h>
#include <zen/text_field.h>

#include <benchmark/benchmark.h>

#include <memory>
#include <string>

#include <X11/Xlib.h>

namespace {

// Made at the first call and never deleted, so it outlives every stage and gadget of the
// benchmarks.
ZenDirector& director()
{
    static ZenDirector* const director = new ZenDirector("Bench");
    return *director;
}

// A gadget in a window of its own. It gets events as if they came from the server.
class Used {
public:
    explicit Used(ZenActor* gadget) :
        m_stage(std::make_unique<ZenStage>(&director(), Zen2dRect(0, 0, 420, 100), "Bench", ZenOverrideRedirect, 1))
    {
        // The gadget must be on the stage before it gets the focus. The focus sends it the keys,
        // while the pointer events find it by their place.
        m_stage->append(gadget, 0);
        m_stage->setFocus(gadget);
    }

    void send(ZenEventType type, unsigned short code, int x)
    {
        ZenEvent event;
        event.type = type;
        event.code = code;
        // The button counts as held only during a drag; a press and a release are sent without it.
        event.modifiers = type == ZenButtonDragged ? ZenButton1 : 0;
        event.x = x;
        // This height lies inside both gadgets: the field spans 10 to 34 and the scroll bar 10 to
        // 30.
        event.y = 20;
        m_stage->handleInput(event);
    }

    // The question needs an answer from the server, which comes after the drawing requests sent
    // before it.
    void waitUntilDrawn() { m_stage->isViewable(); }

private:
    std::unique_ptr<ZenStage> m_stage;
};

std::string longText()
{
    // The piece has 16 characters, so 625 of them make exactly 10,000. typeThousandKeys() relies
    // on this length for the end of the text.
    std::string text;
    while (text.size() < 10'000)
        text += "words of a text ";
    return text;
}

ZenTextField* longField()
{
    return new ZenTextField(&director(), Zen2dRect(10, 10, 400, 24), longText().c_str(), 2, nullptr);
}

void typeThousandKeys(benchmark::State& state) // at the beginning of the text, or at its end
{
    // The pointer is kept for the calls below, while the field itself is appended to the stage of
    // Used.
    ZenTextField* const field = longField();
    Used used(field);
    for (auto _ : state) {
        state.PauseTiming();
        // Every round adds 1,000 letters, so the text is put back first, outside the measured
        // time; otherwise it would grow from round to round. The cursor is set after the text, and
        // scrolling comes last because it uses the cursor's position.
        field->setText(longText().c_str());
        field->setCursorPosition(state.range(0) ? 10'000 : 0);
        field->ensureVisible(field->cursorPosition());
        state.ResumeTiming();
        for (int key = 0; key < 1'000; ++key)
            used.send(ZenKeyDown, 'e', 20);
        used.waitUntilDrawn();
    }
}
BENCHMARK(typeThousandKeys)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

void selectByDrag(benchmark::State& state) // over the whole field, in 39 steps
{
    Used used(longField());
    for (auto _ : state) {
        // A press, the drags and a release form one complete selection, so each round starts a new
        // one at 15.
        used.send(ZenButtonDown, ZenButton1, 15);
        for (int x = 20; x <= 400; x += 10)
            used.send(ZenButtonDragged, ZenButton1, x);
        used.send(ZenButtonUp, ZenButton1, 400);
        used.waitUntilDrawn();
    }
}
BENCHMARK(selectByDrag)->Unit(benchmark::kMillisecond);

void dragThumbByAStep(benchmark::State& state)
{
    Used used(new ZenScrollBar(&director(), {10, 10, 400, 20}, ZenHorizontal, 2, nullptr));
    // The button goes down once before the loop and up once after it, so that the loop measures
    // nothing but steps of one long drag.
    used.send(ZenButtonDown, ZenButton1, 200);
    int step = 0;
    // Read after the press, so that its requests are not counted.
    const unsigned long before = XNextRequest(director().display());
    for (auto _ : state) {
        // Switches between 210 and 200, so the pointer has moved in every step.
        used.send(ZenButtonDragged, ZenButton1, 200 + ++step % 2 * 10);
        used.waitUntilDrawn();
    }
    // The average also contains the request with which waitUntilDrawn() asks the server.
    const auto requests = static_cast<double>(XNextRequest(director().display()) - before);
    state.counters["requests"] = benchmark::Counter(requests, benchmark::Counter::kAvgIterations);
    used.send(ZenButtonUp, ZenButton1, 200);
}
BENCHMARK(dragThumbByAStep)->Unit(benchmark::kMicrosecond);

} // namespace
