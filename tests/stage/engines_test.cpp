/*
 * Runs engines on a box in a window and checks what they do to it, who deletes them, and how they
 * are written to a text and read back. A test starts an engine with a short period and then waits
 * until the effect shows, because the ticks come from the director's timers and not from the call.
 * Reading goes through factories registered by name; the fixture registers three, which note their
 * work in a string that the last test compares.
 */
#include "fixture.h"

#include <zen/engine.h>

#include <gmock/gmock.h>

#include <cstring>
#include <functional>
#include <memory>
#include <sstream>

using testing::HasSubstr;

namespace {

// Calls the given function at each tick and, if given a counter, keeps the number of living
// engines in it. It has no class name of its own, so it is saved as "Engine", for which no factory
// exists. A null action is allowed only as long as the engine never runs, since calling an empty
// std::function throws.
struct ActingEngine : ZenEngine {
    ActingEngine(ZenActor* target, std::function<void()> action, int* alive = nullptr) :
        ZenEngine(target), action(std::move(action)), alive(alive)
    {
        if (alive)
            ++*alive;
    }
    ~ActingEngine() override
    {
        if (alive)
            --*alive;
    }
    void activate2d() override
    {
        const std::function<void()> copy = action; // a copy, because the action may delete the engine
        copy();
    }

    std::function<void()> action;
    int* alive;
};

std::string made; // the factories note here what they make

// The engine starts without a target; whoever reads it must set one. The arguments follow that
// null target in the constructor call.
template<class Engine, class... Arguments>
ZenEngine* make(Arguments... arguments)
{
    auto* const engine = new Engine(nullptr, arguments...);
    made += engine->className() + std::string(" ");
    return engine;
}

class EngineTest : public StageTest {
protected:
    EngineTest() : box(addBox({100, 50, 40, 20}))
    {
        // The string is global and would otherwise still hold the names from the test before.
        made.clear();
        // Registered again for each test, because a test may put its own factory under one of
        // these names.
        ZenRegisterEngine("Inverter", [] { return make<ZenInverterEngine>(); });
        ZenRegisterEngine("Visible", [] { return make<ZenVisibleEngine>(); });
        ZenRegisterEngine("Rotate", [] { return make<ZenRotateEngine>(90.); });
    }

    TestActor* box;
};

TEST_F(EngineTest, ChangesItsTargetAgainAndAgain)
{
    // The box is centred on (120, 60). Turned by 90 degrees about that point, 40 x 20 becomes 20 x
    // 40, with its corner at 120 - 10 = 110 and 60 - 20 = 40.
    const Zen2dRect lying = box->rect, upright(110, 40, 20, 40);
    // The point (120, 60) is inside the box in both positions, while (120, 45) is above the lying
    // box, which begins at 50, and inside the upright one. Red there shows that the turned box was
    // really drawn.
    const struct {
        ZenEngine* engine;
        std::function<bool()> isChanged;
    } cases[] = {
        {new ZenInverterEngine(box), [&] { return box->isInverted() && colourAt(120, 60) != red; }},
        {new ZenVisibleEngine(box), [&] { return !box->isVisible() && colourAt(120, 60) == white; }},
        {new ZenRotateEngine(box, 90), [&] { return box->rect == upright && colourAt(120, 45) == red; }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.engine->className());
        c.engine->run(0, 1);
        EXPECT_TRUE(waitUntil(c.isChanged));
        // A further tick undoes the change: two inversions cancel out, and two turns by 90 degrees
        // give the first rectangle again.
        EXPECT_TRUE(waitUntil([&] { return box->rect == lying && colourAt(120, 60) == red; }));
        delete c.engine;
    }
}

TEST_F(EngineTest, MayDeleteItselfItsActorAndTheWindow)
{
    int alive = 0;
    ZenEngine* engine = nullptr;
    // The functions capture by reference, so they delete whatever engine and box are current when
    // they run. Deleting the stage must come last, as the rounds before it still need a window.
    const std::function<void()> actions[] = {[&] { delete engine; }, [&] { delete box; }, [&] { delete stage; }};
    for (const auto& action : actions) {
        engine = new ActingEngine(box, action, &alive);
        box->setEngine(engine);
        engine->run(0, 1);
        EXPECT_TRUE(waitUntil([&] { return !alive; }));
        // After the first round the box lives on and must have forgotten its engine. After the
        // second it is gone, but the stage is still known to the director and gets a new box.
        // After the third there is nothing left to check.
        if (TestActor::alive)
            EXPECT_EQ(box->getEngine(), nullptr);
        else if (director->findView(stage))
            box = addBox({100, 50, 40, 20});
    }
}

TEST_F(EngineTest, ComesBackWithASavedActor)
{
    box->setEngine(new ZenVisibleEngine(box));
    // No factory makes this engine when the file is read.
    addBox({10, 10, 20, 20})->setEngine(new ActingEngine(nullptr, nullptr));
    // This actor follows the one whose engine can't be made. It is counted below, so the reader
    // must get past the unknown engine without losing its place.
    addBox({50, 10, 20, 20});
    std::stringstream file;
    stage->save(file);

    ZenStage* const copy = openStage({500, 100, 300, 200});
    copy->read(file, -1);
    EXPECT_EQ(messages(), "Engine (Engine) not found ...\n");
    EXPECT_EQ(copy->cardinal(), 3u);
    ZenActor* const read = copy->contains({120, 60}, nullptr, 0, nullptr);
    ASSERT_NE(read, nullptr);
    ASSERT_NE(read->getEngine(), nullptr);
    // The factory made the engine with a null target, so the actor must have been put in while
    // reading.
    EXPECT_EQ(read->getEngine()->target(), read);
    read->getEngine()->run(0, 1);
    EXPECT_TRUE(waitUntil([&] { return !read->isVisible(); }));
}

TEST_F(EngineTest, HasThePeriodOfItsFile)
{
    box->setEngine(new ZenVisibleEngine(box));
    box->getEngine()->run(0, 400);
    std::ostringstream file;
    stage->save(file);
    // It is static so that the factory can set it without a capture.
    static ZenEngine* inner; // a set runs its engines as the factory has set them up
    ZenRegisterEngine("Own", [] {
        auto* const set = new ZenSetOfEngine;
        set->add(inner = new ZenInverterEngine(nullptr));
        inner->run(0, 250);
        return static_cast<ZenEngine*>(set);
    });
    // Each record replaces the one that was saved and leaves its brace open, because the closing
    // one is still in the text. Only a number in a leading uiData counts as the period; otherwise
    // it is 1000, even if a uiData comes later. The brace in the label is quoted and must not end
    // the record.
    const struct {
        const char *what, *record;
        unsigned long period;
    } cases[] = {{"what was saved", "\"Visible\" {\n\t\tuiData\t400\n", 400},
                 {"another period", "\"Visible\" { uiData 500 label \"}\" ", 500},
                 {"nothing", "\"Visible\" {", 1000},
                 {"an application's own fields", "\"Visible\" { ulData 7 uiData 8 ", 1000},
                 {"no number", "\"Visible\" { uiData x ", 1000},
                 {"a set", "\"Own\" { uiData 700 uiData 1 label \"Inverter\" uiData 250 ", 700}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        std::string text = file.str();
        // If save() laid the record out differently, find() would return npos and replace() would
        // throw std::out_of_range.
        text.replace(text.find(cases[0].record), std::strlen(cases[0].record), c.record);
        std::istringstream in(text);
        // Removes the actor of the round before, so that the count below is 1 each time.
        stage->empty(1);
        stage->read(in, -1);
        unsigned int count;
        const std::unique_ptr<ZenActor*[]> actors(stage->objects(count));
        ASSERT_EQ(count, 1u);
        ASSERT_NE(actors[0]->getEngine(), nullptr);
        EXPECT_EQ(actors[0]->getEngine()->period(), c.period);
    }
    EXPECT_EQ(inner->period(), 250u);
}

TEST_F(EngineTest, ARotationIsReadBackWithItsAngle)
{
    std::stringstream text;
    {
        ZenOStream out(text);
        ZenRotateEngine engine(nullptr, 90);
        engine.run(0, 500);
        engine.write(out);
    }
    EXPECT_TRUE(text.str().starts_with("uiData\t500\n")) << "older files have it so";
    ZenIStream in(director.get(), text);
    ZenRotateEngine copy(in);
    EXPECT_EQ(copy.period(), 500u);
    copy.setTarget(box);
    // The period from the text has been checked by now; a short one spares the test the wait.
    copy.run(0, 1);
    EXPECT_TRUE(waitUntil([&] { return box->rect == Zen2dRect(110, 40, 20, 40); }));
}

TEST_F(EngineTest, ASetRunsItsEnginesTogether)
{
    int ticks = 0, alive = 0;
    TestActor* const other = addBox({10, 10, 20, 20});
    auto set = std::make_unique<ZenSetOfEngine>();
    auto* const first = new ActingEngine(
        box, [&] { ++ticks; }, &alive);
    ZenEngine* second = nullptr;
    // The second engine deletes itself in its first tick, while the set is running it. The counter
    // falls from 2 to 1, and the first engine must go on ticking.
    second = new ActingEngine(
        box, [&] { delete second; }, &alive);
    set->add(first);
    set->add(second);
    set->setTarget(other);
    EXPECT_EQ(first->target(), other);
    set->run(0, 1);
    EXPECT_TRUE(waitUntil([&] { return ticks > 2 && alive == 1; }));
    set->suspend();
    // Ticks made before suspend() don't count; any made in the next wait would show up here.
    ticks = 0;
    runFor(10);
    EXPECT_EQ(ticks, 0);
    set.reset();
    EXPECT_EQ(alive, 0);

    set = std::make_unique<ZenSetOfEngine>();
    set->add(new ActingEngine(box, nullptr, &alive));
    // The set is still held by its pointer at this point, yet its engine must already be gone. The
    // set itself is deleted at the end of the test.
    director.reset(); // deletes the director's timers, too
    EXPECT_EQ(alive, 0);
}

TEST_F(EngineTest, AFactoryMayStartTheEnginesOfASet)
{
    ZenRegisterEngine("Visible", [] {
        ZenEngine* const engine = make<ZenVisibleEngine>();
        // The engine is started before it has a target. It gets one when the set does, and the set
        // itself is never run here.
        engine->run(0, 1);
        return engine;
    });
    std::stringstream text;
    {
        ZenSetOfEngine set;
        set.add(new ZenVisibleEngine(nullptr));
        ZenOStream out(text);
        set.write(out);
    }
    ZenIStream in(director.get(), text);
    ZenSetOfEngine set(in);
    set.setTarget(box);
    EXPECT_TRUE(waitUntil([&] { return !box->isVisible(); }));
}

TEST_F(EngineTest, ASetIsReadBackWithAllThatFollows)
{
    ZenSetOfEngine set;
    auto* const inner = new ZenSetOfEngine;
    inner->add(new ZenVisibleEngine(nullptr));
    // No factory is registered for a set inside a set, so this one can't be made. Of the six
    // simple engines written, four names are therefore expected below.
    inner->add(new ZenRotateEngine(nullptr, 30));
    set.add(new ZenInverterEngine(nullptr));
    set.add(new ZenRotateEngine(nullptr, 45));
    set.add(inner);
    set.add(new ZenVisibleEngine(nullptr));
    set.add(new ZenRotateEngine(nullptr, 60));
    std::stringstream text;
    {
        ZenOStream out(text);
        set.write(out);
        // The number marks the place right after the set. Reading it back shows that the reader
        // consumed the whole set, including the part it couldn't make, and nothing beyond it.
        out << 7;
    }
    int next = 0;
    {
        ZenIStream in(director.get(), text);
        const ZenSetOfEngine copy(in);
        in >> next;
    }
    EXPECT_EQ(made, "Inverter Rotate Visible Rotate ");
    EXPECT_EQ(messages(), "Engine (SetOfEngine) not found ...\n");
    EXPECT_EQ(next, 7);
}

} // namespace
